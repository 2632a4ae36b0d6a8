/**
 * Handing the properties in add-on files to their features.
 *
 * An action sets some properties for a run of things. It is read in two stages: when numbers are given out, only by the
 * features whose things others refer to, and when everything else is read.
 */
#include "newgrf/properties.h"

#include <map>

#include "catalogue/texts/common.h"
#include "catalogue/texts/newgrf.h"
#include "gfx/palette.h"
#include "newgrf/texts.h"
#include "text/addon_texts.h"

namespace {

/** Who reads a feature's properties; null: nobody. */
constexpr ChangeInfoHandler *FEATURES[GSF_END] = {
	RailVehicleChangeInfo,
	RoadVehicleChangeInfo,
	ShipVehicleChangeInfo,
	AircraftVehicleChangeInfo,
	StationChangeInfo,
	CanalChangeInfo,
	BridgeChangeInfo,
	TownHouseChangeInfo,
	GlobalVarChangeInfo,
	IndustrytilesChangeInfo,
	IndustriesChangeInfo,
	CargoChangeInfo,
	SoundEffectChangeInfo,
	nullptr,
	nullptr,
	nullptr,
	RailTypeChangeInfo,
};

/** Those that others refer to; they have rows for the stage in which numbers are given out. */
constexpr bool IsReadEarly(uint8_t feature)
{
	return feature == GSF_CARGOS || feature == GSF_GLOBALVAR || feature == GSF_RAILTYPES;
}

/** How an action begins. */
struct Header {
	explicit Header(ByteReader &reader)
		: feature(reader.ReadByte()),
		  num_properties(reader.ReadByte()),
		  num_ids(reader.ReadByte()),
		  first_id(reader.ReadExtendedByte())
	{
	}

	uint8_t feature;
	uint8_t num_properties;
	uint8_t num_ids;
	uint16_t first_id;
};

/** Tells what became of a property; true when that is the end of the file. */
bool HandleChangeInfoResult(const char *caller, ChangeInfoResult result, uint8_t feature, uint8_t property)
{
	const auto disable = [&](const char *fault, StringID message) {
		grfmsg(0, "%s: %s property 0x%02X of feature 0x%02X, disabling", caller, fault, property, feature);
		DisableGrf(*_cur_grfconfig, message);
		return true;
	};
	switch (result) {
		case CIR_APPLIED: return false;
		case CIR_NOT_IMPLEMENTED:
			grfmsg(1, "%s: Ignoring property 0x%02X of feature 0x%02X (not implemented)", caller, property, feature);
			return false;
		case CIR_UNDEFINED_PROPERTY: return disable("Unknown", TXT_NEWGRF_UNKNOWN_PROPERTY);
		case CIR_NOTHING_LEFT: return disable("Nothing left for", TXT_NEWGRF_NOTHING_LEFT);
		default: return disable("Invalid id for", TXT_NEWGRF_INVALID_ID);
	}
}

ChangeInfoResult ReadProperty(ChangeInfoHandler *handler, const PropertyRun &run)
{
	if (run.num_ids == 0) return CIR_APPLIED;
	try {
		return handler(run);
	} catch (ChangeInfoResult result) {
		return result;
	}
}

void ReadProperties(const char *caller, const Header &header, ByteReader &reader)
{
	ChangeInfoHandler *handler = header.feature < GSF_END ? FEATURES[header.feature] : nullptr;
	if (handler == nullptr) return grfmsg(1, "%s: Unsupported feature %d, skipping", caller, header.feature);

	for (unsigned i = 0; i < header.num_properties && reader.HasData(); i++) {
		const PropertyRun run = {reader.ReadByte(), header.first_id, header.num_ids, reader};
		if (HandleChangeInfoResult(caller, ReadProperty(handler, run), header.feature, run.property)) return;
	}
}

/** Whether a file lets others take over engines only from files that are no part of the game's state. */
bool OverridesOnlyStaticFiles(unsigned count, ByteReader &reader)
{
	for (unsigned i = 0; i < count; i++) {
		const GRFConfig *overridden = GetGRFConfig(reader.ReadDWord());
		reader.ReadDWord();
		if (overridden != nullptr && (overridden->flags & GRF_FLAG_STATIC) == 0) return false;
	}
	return true;
}

/** The add-on by whose texts a waiting field is meant. */
std::map<StringID *, uint32_t> _string_to_grf_mapping;

} // namespace

void SafeChangeInfo(ByteReader &reader)
{
	constexpr uint8_t BRIDGE_PICTURES = 0x0D;
	constexpr uint8_t ENGINE_OVERRIDES = 0x11;
	const Header header(reader);
	if (header.num_properties == 1) {
		const uint8_t property = reader.ReadByte();
		if (header.feature == GSF_BRIDGES && property == BRIDGE_PICTURES) return;
		if (header.feature == GSF_GLOBALVAR && property == ENGINE_OVERRIDES &&
			OverridesOnlyStaticFiles(header.num_ids, reader)) {
			return;
		}
	}
	GRFUnsafe(reader);
}

void ReserveChangeInfo(ByteReader &reader)
{
	const Header header(reader);
	if (IsReadEarly(header.feature)) ReadProperties("ReserveChangeInfo", header, reader);
}

void FeatureChangeInfo(ByteReader &reader)
{
	const Header header(reader);
	grfmsg(6, "FeatureChangeInfo: feature %d, %d properties, to apply to %d+%d", header.feature, header.num_properties,
		header.first_id, header.num_ids);
	if (header.feature == GSF_CARGOS) return; // all of it was read early
	if (header.feature < GSF_END) SetBit(_cur_grffile->used_features, header.feature);
	ReadProperties("FeatureChangeInfo", header, reader);
}

bool PropertyRun::Exceeds(unsigned limit, const char *message) const
{
	if (this->EndID() <= limit) return false;
	grfmsg(1, message, this->EndID(), limit);
	return true;
}

uint8_t ReadColour(ByteReader &value) { return MapDosColour(value.ReadByte()); }

void LetTextWait(StringID &field, ByteReader &value)
{
	field = value.ReadWord();
	_string_to_grf_mapping[&field] = _cur_grffile->grfid;
}

void SetKnownText(StringID &field, ByteReader &value)
{
	const StringID text = GetGRFStringID(_cur_grffile->grfid, value.ReadWord());
	if (text != TXT_COMMON_UNDEFINED) field = text;
}

void SetText(StringID &field, StringID text)
{
	field = text;
	_string_to_grf_mapping.erase(&field);
}

void MapWaitingTexts()
{
	for (const auto &[field, grfid] : _string_to_grf_mapping) *field = MapGRFStringID(grfid, *field);
	_string_to_grf_mapping.clear();
}

void ForgetWaitingTexts() { _string_to_grf_mapping.clear(); }

void ForgetWaitingTexts(void *thing, size_t size)
{
	const auto first = static_cast<StringID *>(thing);
	const auto end = first + size / sizeof(StringID);
	_string_to_grf_mapping.erase(_string_to_grf_mapping.lower_bound(first), _string_to_grf_mapping.lower_bound(end));
}
