/** How the numbers in add-on files become the game's. */
#include "newgrf/file_numbers.h"

#include <algorithm>
#include <optional>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/newgrf.h"
#include "company/economy.h"
#include "gfx/sprite_type.h"
#include "newgrf/loader.h"
#include "newgrf/spritegroup.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"

// Translates the numbers by which an add-on file means engines, cargoes, rail types, prices and
// sprite flags, and some of them back again. Engines are found through _engine_mngr by type,
// number and the scope from GetEngineScope; cargoes and rail types through the file's own label
// tables, with other rules where a table is empty. ResetEngineData fills _gted by engine index,
// and GetNewEngine extends it with each engine that it creates. TranslateCargo and IsValidGroupID
// work on _cur_grffile, which must be set before.
std::vector<TempEngineGRFData> _gted;
std::map<uint32_t, uint32_t> _grf_id_overrides;

static TempEngineGRFData MakeEngineData(const Engine &e)
{
	return {.railtype_label = e.type == VEH_TRAIN ? GetRailTypeInfo(e.rail.railtype)->label : 0};
}

void ResetEngineData()
{
	_gted.clear();
	for (const Engine *e : Engine::Iterate()) {
		// Keeps each entry at its engine's index: with engines 0 and 2, entry 1 is a default one.
		// This relies on indices that ascend, since a smaller one would cut entries off.
		_gted.resize(e->index + 1);
		_gted.back() = MakeEngineData(*e);
	}
	_grf_id_overrides.clear();
}

/** Whose engines a file means by its numbers: its own, another one's, or those that all files share. */
static uint32_t GetEngineScope(const GRFFile *file)
{
	if (!_settings_game.vehicle.dynamic_engines) return EngineOverrideManager::INVALID_GRFID;
	const auto other = _grf_id_overrides.find(file->grfid);
	// An override to 0 counts as none.
	return other != _grf_id_overrides.end() && other->second != 0 ? other->second : file->grfid;
}

/** Whoever is first to change an engine defines it from then on. */
static Engine *TakeEngine(EngineID engine, const GRFFile *file)
{
	Engine *e = Engine::Get(engine);
	if (e->addon.file == nullptr) e->addon.file = file;
	return e;
}

// Looks for an engine in the file's scope, then for a built-in one, and creates one last. Static
// access neither reserves nor creates, so it can end in null, as does a full pool.
Engine *GetNewEngine(const GRFFile *file, VehicleType type, uint16_t internal_id, bool static_access)
{
	const uint32_t scope = GetEngineScope(file);
	const uint32_t grfid = ByteSwap(file->grfid);
	if (_settings_game.vehicle.dynamic_engines) {
		if (scope != file->grfid) {
			const bool is_loaded = GetFileByGRFID(scope) != nullptr;
			grfmsg(5, "%s from GRFID %x to %x%s", is_loaded ? "Mapping" : "Tried mapping", grfid, ByteSwap(scope),
				is_loaded ? "" : " but target is not loaded");
		}
		const EngineID own = _engine_mngr.GetID(type, internal_id, scope);
		if (own != INVALID_ENGINE) return TakeEngine(own, file);
	}

	// Without dynamic engines the scope is INVALID_GRFID too, so this also finds engines that
	// other files have created.
	const EngineID built_in = _engine_mngr.GetID(type, internal_id, EngineOverrideManager::INVALID_GRFID);
	if (built_in != INVALID_ENGINE) {
		grfmsg(5, "Replaced engine at index %d for GRFID %x, type %d, index %d", built_in, grfid, type, internal_id);
		if (!static_access) _engine_mngr.Reserve(built_in, scope);
		return TakeEngine(built_in, file);
	}

	if (static_access) return nullptr;
	if (!Engine::CanAllocateItem()) {
		grfmsg(0, "There are too many engines, disabling");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_NOTHING_LEFT);
		return nullptr;
	}
	Engine *e = Engine::Create(type, internal_id);
	e->addon.file = file;
	// Numbers beyond the built-in ones are cut to the count: with a count of 50, number 300 gives
	// 50. The count must fit into a byte.
	const uint8_t substitute = static_cast<uint8_t>(std::min<uint16_t>(internal_id, _engine_counts[type]));
	_engine_mngr.Add({scope, internal_id, type, substitute});
	// Never shrinks, as the new engine may have a lower index than the last one.
	_gted.resize(std::max<size_t>(_gted.size(), e->index + 1));
	_gted[e->index] = MakeEngineData(*e);
	grfmsg(5, "Created new engine at index %d for GRFID %x, type %d, index %d", e->index, grfid, type, internal_id);
	return e;
}

// Only looks: it creates nothing, and doesn't go on to built-in engines when the scope has none.
EngineID GetNewEngineID(const GRFFile *file, VehicleType type, uint16_t internal_id)
{
	return _engine_mngr.GetID(type, internal_id, GetEngineScope(file));
}

/** The cargo behind a number of a file's own table; the game may lack it. */
static CargoID FindCargoInTable(const std::vector<CargoLabel> &table, uint8_t number)
{
	// A label of 0 is an empty entry, and is treated like a number past the end.
	return number < table.size() && table[number] != 0 ? GetCargoIDByLabel(table[number]) : INVALID_CARGO;
}

/** The number of a label in a file's own table. */
static std::optional<uint8_t> FindInTable(const std::vector<uint32_t> &table, uint32_t label)
{
	const auto entry = std::ranges::find(table, label);
	if (entry == table.end()) return {};
	return static_cast<uint8_t>(entry - table.begin());
}

CargoID TranslateCargo(uint8_t feature, uint8_t ctype)
{
	// Special numbers are sorted out before the range check. 0xFE is one for stations only;
	// elsewhere it is an ordinary number.
	if (feature == GSF_STATIONS && ctype == 0xFE) return CT_DEFAULT_NA;
	if (ctype == 0xFF) return CT_PURCHASE;

	const std::vector<CargoLabel> &table = _cur_grffile->cargo_list;
	const char *kind = table.empty() ? "bitnum" : "type";
	const size_t count = table.empty() ? NUM_CARGO : table.size();
	if (ctype >= count) {
		grfmsg(1, "TranslateCargo: Cargo %s %d out of range (max %zu), skipping.", kind, ctype, count - 1);
		return INVALID_CARGO;
	}
	const CargoID cargo = table.empty() ? GetCargoIDByBitnum(ctype) : FindCargoInTable(table, ctype);
	if (cargo == INVALID_CARGO) {
		grfmsg(5, "TranslateCargo: Cargo %s %d not available in this climate, skipping.", kind, ctype);
	} else {
		grfmsg(6, "TranslateCargo: Cargo %s %d mapped to cargo type %d.", kind, ctype, cargo);
	}
	return cargo;
}

CargoID GetCargoTranslation(uint8_t cargo, const GRFFile *grffile, bool usebit)
{
	const bool has_new_numbers = grffile->grf_version >= 7;
	if (has_new_numbers && !grffile->cargo_list.empty()) return FindCargoInTable(grffile->cargo_list, cargo);
	// Older files without usebit give the game's own number: 5 stays 5. With usebit, or in newer
	// files without a table, 5 is looked up as a bitnum.
	if (!has_new_numbers && !usebit) return cargo < NUM_CARGO ? cargo : INVALID_CARGO;
	return GetCargoIDByBitnum(cargo);
}

uint8_t GetReverseCargoTranslation(CargoID cargo, const GRFFile *grffile)
{
	const CargoSpec *cs = CargoSpec::Get(cargo);
	// A label that the table lacks falls back to the bitnum, where MapCargos notes INVALID_CARGO.
	return FindInTable(grffile->cargo_list, cs->label).value_or(cs->bitnum);
}

uint8_t GetReverseRailTypeTranslation(RailType railtype, const GRFFile *grffile)
{
	// Without a table the number stays as it is; a table that lacks the label gives
	// INVALID_RAILTYPE.
	if (grffile->railtype_list.empty()) return railtype;
	return FindInTable(grffile->railtype_list, GetRailTypeInfo(railtype)->label).value_or(INVALID_RAILTYPE);
}

// Fills the map from the table as it stands now, so it has to run again if the table or the
// cargoes change.
void MapCargos(GRFFile &file)
{
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		const CargoSpec *cs = CargoSpec::Get(cargo);
		uint8_t &number = file.cargo_map[cargo];
		if (!cs->IsValid()) {
			number = INVALID_CARGO;
		} else if (file.cargo_list.empty()) {
			number = cs->bitnum;
		} else {
			number = FindInTable(file.cargo_list, cs->label).value_or(INVALID_CARGO);
		}
	}
}

void ConvertKZOBasePrice(uint32_t base_pointer, const char *error_location, Price *price)
{
	constexpr uint32_t FIRST_ADDRESS = 0x4B34; ///< in the predecessor's memory
	constexpr uint32_t PRICE_LENGTH = 6;
	// For 0x4B40 the offset is 12, which gives price 2; 0x4B35 leaves a remainder and is refused.
	// Below FIRST_ADDRESS the subtraction wraps round, but the conditions refuse such pointers
	// before they look at the offset.
	const uint32_t offset = base_pointer - FIRST_ADDRESS;
	// Zero is a valid way to say that there is no price. A refused pointer leaves *price
	// untouched.
	if (base_pointer == 0) {
		*price = INVALID_PRICE;
	} else if (base_pointer < FIRST_ADDRESS || offset % PRICE_LENGTH != 0 || offset / PRICE_LENGTH >= BPR_END) {
		grfmsg(1, "%s: Unsupported running cost base 0x%04X, ignoring", error_location, base_pointer);
	} else {
		*price = static_cast<Price>(offset / PRICE_LENGTH);
	}
}

void MapSpriteMappingRecolour(PalSpriteID *image)
{
	const auto replace = [image](uint32_t &word, uint8_t bit, SpriteID modifier) {
		if (!HasBit(word, bit)) return;
		// The file's flag must go, or it would count as part of the number: a sprite word of
		// 0x8123 becomes 0x0123 plus the recolour modifier. Cleared first, because the modifier
		// may go into the same word.
		ClrBit(word, bit);
		image->sprite |= modifier;
	};
	replace(image->pal, 14, SPRITE_MODIFIER_OPAQUE);
	replace(image->sprite, 14, SPRITE_MODIFIER_TRANSPARENT);
	replace(image->sprite, 15, SPRITE_MODIFIER_RECOLOUR);
}

bool IsValidGroupID(uint16_t group, const char *function)
{
	const std::vector<const SpriteGroup *> &groups = _cur_grffile->group_table;
	// The size is tested first to keep the index in range. A number within the table can still
	// have no group.
	if (group < groups.size() && groups[group] != nullptr) return true;
	grfmsg(1, "%s: Spriteset 0x%04X out of range (maximum 0x%02zX) or empty, skipping.", function, group,
		groups.size() - 1);
	return false;
}
