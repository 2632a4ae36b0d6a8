/**
 * Properties: what add-on files tell of the things that they define or change.
 *
 * Each feature has a source in `newgrf/properties/`, with a row for every property that its things have: the number,
 * how long a value is, and where it goes. `properties/cargos.cpp` is the model.
 *
 *     constexpr Property<HouseSpec> ROWS[] = {
 *         {0x0B, BYTE, FIELD(population)},        // goes into the field as it is
 *         {0x12, WORD, TEXT_OF(building_name)},   // the file's number of a text
 *         {0x0F, BYTE, SetThirdCargo},            // void SetThirdCargo(HouseSpec &house, ByteReader &value)
 *         {0x08, BYTE, DefineHouse},              // void DefineHouse(uint16_t id, ByteReader &value)
 *         {0x20, LIST_OF<1>},                     // is passed over: the game has no use for it
 *     };
 *
 * Functions are for what is more than a field, and may as well stand in the row. The last function of a source is the
 * feature's handler, which has its place in FEATURES (properties.cpp).
 *
 * Invariant: the length in the row alone decides where the next value begins, whatever becomes of this one. So every
 * stage finds its way through all properties, and a function reads nothing but its own value.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <type_traits>

#include "base/math_func.h"
#include "newgrf/loader.h"

enum ChangeInfoResult : uint8_t {
	CIR_APPLIED,
	CIR_NOT_IMPLEMENTED, ///< passed over
	CIR_UNDEFINED_PROPERTY,
	CIR_ID_OUT_OF_RANGE, ///< switches the file off; functions of rows throw it
	CIR_NOTHING_LEFT,    ///< the same, but not by the file's own fault
};

/* How long a value is. */

/** Moves the reader behind a value. */
using ValueLength = void(ByteReader &reader);

template <size_t COUNT>
inline constexpr ValueLength *BYTES = [](ByteReader &reader) { reader.Skip(COUNT); };
inline constexpr ValueLength *BYTE = BYTES<1>;
inline constexpr ValueLength *WORD = BYTES<2>;
inline constexpr ValueLength *DWORD = BYTES<4>;
/** For ByteReader::ReadExtendedByte. */
inline constexpr ValueLength *EXTENDED_BYTE = [](ByteReader &reader) { reader.ReadExtendedByte(); };
/** A byte that counts the elements behind it, each of so many bytes. */
template <size_t SIZE>
inline constexpr ValueLength *LIST_OF = [](ByteReader &reader) { reader.Skip(reader.ReadByte() * SIZE); };

/* Where a value goes. */

/**
 * Puts a text's number in its file into a field. The text itself follows when all files are read; until then the thing
 * stays where it is.
 */
void LetTextWait(StringID &field, ByteReader &value);
/** Puts a text of the file into a field, if it stands further above. */
void SetKnownText(StringID &field, ByteReader &value);
/** Puts a text into a field that may have been waiting for another one. */
void SetText(StringID &field, StringID text);
/** A palette entry, which files always take from the first arrangement of colours. */
uint8_t ReadColour(ByteReader &value);

#define FIELD(path)                                                                                                    \
	[](auto &thing, ByteReader &value) {                                                                               \
		thing.path = static_cast<std::remove_reference_t<decltype(thing.path)>>(value.ReadNumber());                   \
	}
#define TEXT_OF(path) [](auto &thing, ByteReader &value) { LetTextWait(thing.path, value); }
#define KNOWN_TEXT_OF(path) [](auto &thing, ByteReader &value) { SetKnownText(thing.path, value); }
#define COLOUR_OF(path) [](auto &thing, ByteReader &value) { thing.path = ReadColour(value); }

/** A frame lasts 2^speed ticks, and those are counted in 16 bits. */
template <class Thing, uint8_t FASTEST = 0>
void SetAnimationSpeed(Thing &thing, ByteReader &value)
{
	thing.addon.animation.speed = Clamp<uint8_t>(value.ReadByte(), FASTEST, 16);
}

/** For features whose rows know things only by their numbers. */
struct NoRecord {};

/** A row. Most are for the last stage; where it is another one, the row or its whole table says so. */
template <class Thing = NoRecord, GrfLoadingStage STAGE = GRF_STAGE_ACTIVATION>
struct Property {
	/** For what exists already. */
	using Setter = void(Thing &thing, ByteReader &value);
	/** For what is only a number, or becomes a thing by this property. */
	using Definer = void(uint16_t id, ByteReader &value);

	constexpr Property(uint8_t number, ValueLength *length) : number(number), length(length) {}
	constexpr Property(uint8_t number, ValueLength *length, Setter *set, GrfLoadingStage stage = STAGE)
		: number(number), length(length), set(set), stage(stage)
	{
	}
	constexpr Property(uint8_t number, ValueLength *length, Definer *define, GrfLoadingStage stage = STAGE)
		: number(number), length(length), define(define), stage(stage)
	{
	}

	uint8_t number;
	ValueLength *length;
	Setter *set = nullptr;
	Definer *define = nullptr;
	GrfLoadingStage stage = STAGE;
};

/** One property for a run of things, whose numbers in the file follow each other. */
struct PropertyRun {
	uint8_t property;
	uint16_t first_id;
	uint8_t num_ids;
	ByteReader &reader; ///< stands at the value of the first one

	unsigned EndID() const { return this->first_id + this->num_ids; }
	/** Whether the feature has too few numbers; `message` tells the end of the run and the limit. */
	bool Exceeds(unsigned limit, const char *message) const;

	/** Reads the values by a feature's rows. `find(id)` returns a thing, or null when the file has not defined it. */
	template <class Thing, GrfLoadingStage STAGE, size_t N, class Find>
	ChangeInfoResult Apply(const Property<Thing, STAGE> (&rows)[N], Find &&find) const
	{
		const auto row = std::ranges::find(rows, this->property, &Property<Thing, STAGE>::number);
		if (row == std::end(rows)) return CIR_UNDEFINED_PROPERTY;

		for (unsigned id = this->first_id; id < this->EndID(); id++) {
			ByteReader value = this->reader.Cut(row->length);
			if (row->stage != _cur_stage) continue;
			if (row->define != nullptr) row->define(static_cast<uint16_t>(id), value);
			if (row->set == nullptr) continue;
			if (Thing *thing = find(id)) row->set(*thing, value);
		}
		const bool has_effect = row->set != nullptr || row->define != nullptr;
		return has_effect ? CIR_APPLIED : CIR_NOT_IMPLEMENTED;
	}
	template <GrfLoadingStage STAGE, size_t N>
	ChangeInfoResult Apply(const Property<NoRecord, STAGE> (&rows)[N]) const
	{
		return this->Apply(rows, [](unsigned) -> NoRecord * { return nullptr; });
	}
};

/*
 * The features. A handler checks that there can be things with these numbers, and applies its rows. When one table does
 * not know a property, nothing is read, and another one may be tried: vehicles share some rows.
 */

using ChangeInfoHandler = ChangeInfoResult(const PropertyRun &run);

ChangeInfoHandler RailVehicleChangeInfo, RoadVehicleChangeInfo, ShipVehicleChangeInfo, AircraftVehicleChangeInfo;
ChangeInfoHandler StationChangeInfo, CanalChangeInfo, BridgeChangeInfo, GlobalVarChangeInfo, SoundEffectChangeInfo;
ChangeInfoHandler TownHouseChangeInfo, IndustriesChangeInfo, IndustrytilesChangeInfo, RailTypeChangeInfo;
ChangeInfoHandler CargoChangeInfo;

/* Texts that wait. */

/** Gives all waiting fields their texts; after the last file. */
void MapWaitingTexts();
void ForgetWaitingTexts();
/** Those of one thing, which begins anew or goes. */
void ForgetWaitingTexts(void *thing, size_t size);

/* Things that files define themselves. */

/** Houses and industry tiles of files with higher numbers can't be told apart in the game, and are left out. */
constexpr uint16_t MAX_LOCAL_ID = 255;

/** A thing by its file's number; null when the file has not defined it. */
template <class Spec>
Spec *FindSpec(const std::vector<std::unique_ptr<Spec>> &specs, size_t id)
{
	return id < specs.size() ? specs[id].get() : nullptr;
}

/** Makes the file's thing a copy of a built-in one, whatever it was before. */
template <class Spec>
Spec &DefineSpec(std::vector<std::unique_ptr<Spec>> &specs, uint16_t id, const Spec &model)
{
	if (id >= specs.size()) specs.resize(id + 1);
	std::unique_ptr<Spec> &spec = specs[id];
	if (spec != nullptr) ForgetWaitingTexts(spec.get(), sizeof(Spec));
	spec = std::make_unique<Spec>(model);
	spec->addon.file = _cur_grffile;
	spec->addon.local_id = id;
	return *spec;
}
