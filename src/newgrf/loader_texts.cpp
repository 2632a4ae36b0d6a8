/** Texts in add-on files: names of things, texts that the file refers to, and translations of other files. */
#include "base/bitmath_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/newgrf.h"
#include "newgrf/file_numbers.h"
#include "newgrf/loader.h"
#include "newgrf/properties.h"
#include "newgrf/station_spec.h"
#include "newgrf/texts.h"
#include "text/strings_func.h"
#include "town/house.h"
#include "vehicle/engine.h"

namespace {

/** What an action gives names to, and in which language. */
struct Naming {
	uint8_t feature;
	uint8_t language;

	// A single comparison is enough because the vehicle features are the lowest numbers and the
	// field is unsigned.
	bool IsForVehicles() const { return this->feature <= GSF_AIRCRAFT; }

	// Stores the text under the number of the current file, so equal ids from different files
	// don't collide. What comes back is the game's own number for the text, which the caller has
	// to put where the name belongs.
	StringID Add(GRFTextID id, std::string_view text, StringID default_text = TXT_COMMON_UNDEFINED) const
	{
		// The file's version decides how its language byte is understood, so it must be passed
		// along with the language.
		const bool new_scheme = _cur_grffile->grf_version >= 7;
		return AddGRFString(_cur_grffile->grfid, id, this->language, new_scheme, text, default_text);
	}
};

// Renames one engine. The name that it has so far goes along as the default text for the new one.
void NameEngine(const Naming &naming, uint16_t id, std::string_view text)
{
	const bool is_static = (_cur_grfconfig->flags & GRF_FLAG_STATIC) != 0;
	Engine *e = GetNewEngine(_cur_grffile, static_cast<VehicleType>(naming.feature), id, is_static);
	if (e == nullptr) return;
	// The key is the engine's index in the game, not the id from the file, and its kind keeps it
	// apart from texts that go by a plain number.
	const StringID name = naming.Add({GRFTextKind::ENGINE, e->index}, text, e->info.name_text);
	if (name != TXT_COMMON_EMPTY) e->info.name_text = name; // else there is no room, or no such language
}

/** The higher byte of a text's number tells what it names. */
void NameByNumber(const Naming &naming, uint16_t id, std::string_view text)
{
	// An id of 0xC405 splits into block 0xC4 and station 5, so it names the class of station 5;
	// 0xC505 names that station itself.
	constexpr uint8_t STATION_CLASS = 0xC4, STATION = 0xC5, HOUSE = 0xC9;
	const uint8_t block = GB(id, 8, 8);
	// Called only once the named thing has been found, so a text for an undefined station or house
	// takes up no room.
	const auto add = [&] { return naming.Add({.number = id}, text); };
	switch (block) {
		case STATION_CLASS:
		case STATION: {
			StationSpec *station = FindSpec(_cur_grffile->stations, GB(id, 0, 8));
			if (station == nullptr) {
				return grfmsg(1, "FeatureNewName: Attempt to name undefined station 0x%X, ignoring", GB(id, 0, 8));
			}
			if (block == STATION) {
				SetText(station->name, add());
			} else {
				// The lower byte is the id of a station even here: the class is reached through
				// one of its members.
				SetStationClassName(station->sclass, add());
			}
			break;
		}
		case HOUSE: {
			HouseSpec *house = FindSpec(_cur_grffile->house_specs, GB(id, 0, 8));
			if (house == nullptr) {
				return grfmsg(1, "FeatureNewName: Attempt to name undefined house 0x%X, ignoring.", GB(id, 0, 8));
			}
			SetText(house->building_name, add());
			break;
		}
		case 0xD0:
		case 0xD1:
		case 0xD2:
		case 0xD3:
		// These blocks belong to no thing. The text is merely kept under its number, for whoever
		// asks for it later.
		case 0xDC: add(); break;
		default: grfmsg(7, "FeatureNewName: Unsupported ID (0x%04X)", id); break;
	}
}

} // namespace

// Reads one run of names with consecutive ids. The header gives feature, language, count and first
// id; the texts follow without ids of their own, so each one read moves the id on by one.
void FeatureNewName(ByteReader &reader)
{
	constexpr uint8_t BY_TEXT_NUMBER = 0x80;
	const uint8_t feature = reader.ReadByte();
	const uint8_t language = reader.ReadByte();
	// The top bit isn't part of the language: 0x9F means language 0x1F with ids that are text
	// numbers.
	const Naming naming = {feature, static_cast<uint8_t>(language & ~BY_TEXT_NUMBER)};
	const bool by_text_number = (language & BY_TEXT_NUMBER) != 0;
	const uint8_t num = reader.ReadByte();
	unsigned next = 0;
	// The width of the first id depends on the flag and the feature. A wrong choice here would
	// shift the reading of all texts behind it.
	if (by_text_number) {
		next = reader.ReadWord();
	} else {
		next = naming.IsForVehicles() ? reader.ReadExtendedByte() : reader.ReadByte();
	}
	const unsigned end = next + num;
	grfmsg(6, "FeatureNewName: About to rename engines %u..%u (feature %d) in language 0x%02X", next, end, feature,
		language);

	// The skip state is looked at before each text, so no further name is set once the rest of the
	// file is to be left out. Data that ends early just ends the run.
	for (; next < end && reader.HasData() && _skip_sprites != SKIP_REST_OF_FILE; next++) {
		const uint16_t id = static_cast<uint16_t>(next);
		const std::string_view text = reader.ReadString();
		grfmsg(8, "FeatureNewName: 0x%04X <- %s", id, std::string(text).c_str());
		// Vehicles with the flag set don't rename an engine: their texts are stored by number
		// only, as are those of industries.
		if (naming.IsForVehicles() && !by_text_number) {
			NameEngine(naming, id, text);
		} else if (naming.IsForVehicles() || feature == GSF_INDUSTRIES) {
			naming.Add({.number = id}, text);
		} else {
			NameByNumber(naming, id, text);
		}
	}
}

// Adds texts on behalf of another file, which must have been initialised or activated already.
// They are stored under that file's number, not under that of the file being read.
void TranslateGRFStrings(ByteReader &reader)
{
	const uint32_t grfid = reader.ReadDWord();
	const GRFConfig *config = GetGRFConfigToAsk(grfid);
	if (config == nullptr || (config->status != GRF_STATUS_INITIALISED && config->status != GRF_STATUS_ACTIVATED)) {
		return grfmsg(7, "TranslateGRFStrings: GRFID 0x%08x unknown, skipping action 13", ByteSwap(grfid));
	}
	if (config->status == GRF_STATUS_INITIALISED) { // its own texts would take the place of these later
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_MESSAGE_LOAD_AFTER);
		// This has to follow the disabling, since the error that it adds to must exist by then.
		_cur_grfconfig->error->extra_text = GetString(TXT_NEWGRF_THE_TRANSLATED_FILE);
		return;
	}

	const uint8_t num_strings = reader.ReadByte();
	const uint16_t first_id = reader.ReadWord();
	const unsigned end_id = first_id + num_strings;
	const bool in_first_range = first_id >= 0xD000 && end_id < 0xD400;
	const bool in_second_range = first_id >= 0xDC00 && end_id < 0xDD00;
	// The run must fit into one range as a whole. One that starts at 0xD3F0 with 32 texts would
	// end at 0xD410, so all of it is refused, not just the part that sticks out.
	if (!in_first_range && !in_second_range) {
		return grfmsg(7,
			"TranslateGRFStrings: Attempting to set out-of-range string IDs in action 13 (first: 0x%4X, number: 0x%2X)",
			first_id, num_strings);
	}

	for (unsigned id = first_id; id < end_id && reader.HasData(); id++) {
		const std::string_view text = reader.ReadString();
		if (text.empty()) {
			grfmsg(7, "TranslateGRFString: Ignoring empty string.");
			// An empty text still uses up its number, so a file can leave a gap without shifting
			// the ones behind it.
			continue;
		}
		// The texts count for any language and by the new scheme, whatever the version of the file
		// that brings them.
		AddGRFString(grfid, {.number = static_cast<uint16_t>(id)}, LANGUAGE_ANY, true, text, TXT_COMMON_UNDEFINED);
	}
}
