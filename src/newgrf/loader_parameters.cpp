/**
 * Parameters of add-on files: computing them, also from those of other files, reserving what all files share, and
 * writing them into the record that follows.
 *
 * Numbers of engines, cargos and pictures are shared. A file reserves some and gets the first one as a parameter; one
 * that can't do without and comes too late is switched off.
 */
#include <algorithm>
#include <optional>

#include "base/bitmath_func.h"
#include "catalogue/texts/newgrf.h"
#include "files/slots.h"
#include "grid/map.h"
#include "newgrf/global_variables.h"
#include "newgrf/loader.h"
#include "rail/rail.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"

namespace {

/* Variables of the loader itself. */
constexpr uint8_t VAR_STAGE = 0x84;
constexpr uint8_t VAR_FLAGS = 0x85;

/** What the game can do and is set to do, as add-ons ask it: bit by bit, in words of 32. */
uint32_t GetKZOPatchFlags(unsigned word)
{
	const GameSettings &s = _settings_game;
	const auto bit = [](bool value, int position) { return static_cast<uint32_t>(value) << position; };
	switch (word) {
		case 0:
			return 0x680C6000 | bit(s.station.never_expire_airports, 12) | bit(s.construction.longbridges, 15) |
				   bit(s.vehicle.never_expire_vehicles, 22);
		case 1:
			return 0x07DC0200 | bit(s.economy.station_noise_level, 7) | bit(s.vehicle.mammoth_trains, 8) |
				   bit(s.order.gradual_loading, 12) | bit(s.construction.signal_side, 27) |
				   bit(!s.vehicle.disable_elrails, 28);
		case 2:
			return 0x5EDCC00A | bit(s.construction.build_on_slopes, 13) | bit(s.construction.build_on_slopes, 21) |
				   bit(s.vehicle.freight_trains > 1, 24) | bit(s.vehicle.wagon_speed_limits, 29);
		case 3:
			return 0xC0D7B8EA | bit(!s.economy.allow_town_roads && !_generating_world, 2) |
				   bit(s.order.improved_load, 8) | bit(s.station.nonuniform_stations, 14) |
				   bit(s.vehicle.dynamic_engines, 24);
		default: return 0;
	}
}

/* What may stand in the place of an operand. */
constexpr uint8_t OPERAND_DATA = 0xFF;    ///< the number behind the action
constexpr uint8_t OPERAND_SPECIAL = 0xFE; ///< the other operand comes from another file or the game

/* Reservations. */

/** What a file may ask for. */
enum ReservationOperation : uint8_t {
	RESERVE,
	FIND,        ///< like RESERVE, but the numbers stay free
	CHECK_GIVEN, ///< from the target's value on, as the next one
	RESERVE_GIVEN,
	TRY_FIND, ///< like FIND, but the file can do without; the next one, too
	TRY_FIND_ALIAS,
	WHO_RESERVED,
};

constexpr uint8_t FEATURE_SPRITES = 8;
constexpr SpriteID END_OF_RESERVED_SPRITES = 0x3FFF;

/** By number: the add-on that has reserved it, or 0. */
std::array<uint32_t, EngineOverrideManager::NUM_DEFAULT_ENGINES> _grm_engines;
std::array<uint32_t, 2 * NUM_CARGO> _grm_cargos; ///< their places, and the bits by which add-ons know them
/** The first picture of each reservation, from one stage to the next. */
std::map<GRFLocation, SpriteID> _grm_sprites;

/** Returns a number for the file, or nothing when it is off now. */
std::optional<uint32_t> PerformGRM(
	std::span<uint32_t> owners, unsigned count, uint8_t operation, uint8_t target, const char *type_name)
{
	const uint32_t wanted = _cur_grffile->GetParam(target);
	if (operation == WHO_RESERVED) return wanted < owners.size() ? owners[wanted] : 0;

	const bool given = operation == CHECK_GIVEN || operation == RESERVE_GIVEN;
	const size_t begin = given ? std::min<size_t>(wanted, owners.size()) : 0;
	const std::span<uint32_t> choice =
		owners.subspan(begin, given ? std::min<size_t>(count, owners.size() - begin) : std::dynamic_extent);
	const auto first = std::search_n(choice.begin(), choice.end(), count, 0U);
	if (choice.end() - first < static_cast<ptrdiff_t>(count)) {
		if (operation != TRY_FIND && operation != TRY_FIND_ALIAS) {
			grfmsg(0, "ParamSet: GRM: Unable to allocate %u %s, deactivating", count, type_name);
			DisableGrf(*_cur_grfconfig, TXT_NEWGRF_NOTHING_LEFT);
			return {};
		}
		grfmsg(1, "ParamSet: GRM: Unable to allocate %u %s", count, type_name);
		return 0xFFFFFFFF;
	}

	const uint32_t start = static_cast<uint32_t>(begin + (first - choice.begin()));
	if (operation == RESERVE || operation == RESERVE_GIVEN) {
		std::fill_n(first, count, _cur_grffile->grfid);
		grfmsg(2, "ParamSet: GRM: Reserving %u %s at %u", count, type_name, start);
	}
	return start;
}

/** Pictures are set aside before any file loads its own. */
std::optional<uint32_t> ReserveSprites(unsigned count)
{
	if (_cur_spriteid + count > END_OF_RESERVED_SPRITES) {
		grfmsg(0, "ParamSet: GRM: Unable to allocate %u sprites; try changing NewGRF order", count);
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_NOTHING_LEFT);
		return {};
	}
	grfmsg(4, "ParamSet: GRM: Allocated %u sprites at %u", count, _cur_spriteid);
	_grm_sprites[{_cur_grffile->grfid, _nfo_line}] = _cur_spriteid;
	_cur_spriteid += count;
	return 0;
}

std::optional<uint32_t> GetReservedSprites(uint8_t operation)
{
	switch (operation) {
		case RESERVE: {
			const auto reserved = _grm_sprites.find({_cur_grffile->grfid, _nfo_line});
			const SpriteID first = reserved != _grm_sprites.end() ? reserved->second : 0;
			grfmsg(4, "ParamSet: GRM: Using pre-allocated sprites at %u", first);
			return first;
		}
		case FIND: return _cur_spriteid;
		default: grfmsg(1, "ParamSet: GRM: Unsupported operation %d for general sprites", operation); return {};
	}
}

std::optional<uint32_t> ReserveNumbers(uint8_t feature, unsigned count, uint8_t operation, uint8_t target)
{
	if (_cur_stage == GRF_STAGE_RESERVE && feature == FEATURE_SPRITES && operation == RESERVE) {
		return ReserveSprites(count);
	}
	if (_cur_stage != GRF_STAGE_ACTIVATION) return 0;

	switch (feature) {
		case GSF_TRAINS:
		case GSF_ROADVEHICLES:
		case GSF_SHIPS:
		case GSF_AIRCRAFT: {
			if (_settings_game.vehicle.dynamic_engines) { // each file has numbers of its own
				return operation == CHECK_GIVEN || operation == RESERVE_GIVEN ? _cur_grffile->GetParam(target) : 0;
			}
			const auto engines = std::span(_grm_engines).subspan(_engine_offsets[feature], _engine_counts[feature]);
			return PerformGRM(engines, count, operation, target, "vehicles");
		}
		case FEATURE_SPRITES: return GetReservedSprites(operation);
		case GSF_CARGOS: return PerformGRM(_grm_cargos, count, operation, target, "cargos");
		default: grfmsg(1, "ParamSet: GRM: Unsupported feature 0x%X", feature); return {};
	}
}

/* Where numbers come from. */

/** The map's size, for add-ons that know it by its logarithms from 64 tiles on. */
uint32_t GetPackedMapSize()
{
	constexpr unsigned MIN_MAP_LOG = 6;
	const unsigned x = MapLogX() - MIN_MAP_LOG, y = MapLogY() - MIN_MAP_LOG;
	return (x + y) | y << 8 | x << 12 | std::max(x, y) << 16 | std::min(x, y) << 20 | (x == y ? 1U << 24 : 0) |
		   (y > x ? 1U << 25 : 0);
}

uint32_t GetPatchVariable(uint8_t variable)
{
	constexpr SpriteID COLOUR_MAPS_WITH_TWO_COLOURS = 5641;
	switch (variable) {
		case 0x0B:
			return static_cast<uint32_t>(std::max(_settings_game.game_creation.starting_year - ORIGINAL_BASE_YEAR, 0));
		case 0x0E: return _settings_game.vehicle.freight_trains;
		case 0x0F: return 0;
		case 0x10: // how much faster aircraft fly than the slowest ones
			switch (_settings_game.vehicle.plane_speed) {
				case 1: return 4;
				case 2:
				case 3: return 2;
				default: return 1;
			}
		case 0x11: return COLOUR_MAPS_WITH_TWO_COLOURS;
		case 0x13: return GetPackedMapSize();
		default: grfmsg(2, "ParamSet: Unknown Patch variable 0x%02X.", variable); return 0;
	}
}

uint32_t GetParamOfFile(uint32_t grfid, uint8_t number)
{
	const GRFConfig *config = GetGRFConfigToAsk(grfid);
	const GRFFile *file = GetFileByGRFID(grfid);
	if (config == nullptr || config->status == GRF_STATUS_DISABLED || file == nullptr) return 0;
	return file->GetParam(number);
}

/** Nothing when the action ends here. */
std::optional<uint32_t> GetSpecialOperand(uint8_t number, uint8_t target, uint32_t data)
{
	constexpr uint32_t FROM_GAME = 0xFFFF;
	constexpr uint8_t RESERVATION = 0xFF;
	if (data == FROM_GAME) return GetPatchVariable(number);
	if (GB(data, 0, 8) == RESERVATION) return ReserveNumbers(GB(data, 8, 8), GB(data, 16, 16), number, target);
	return GetParamOfFile(data, number);
}

/* What becomes of them. */

std::optional<uint32_t> Compute(uint8_t operation, uint32_t a, uint32_t b)
{
	const int64_t signed_a = static_cast<int32_t>(a), signed_b = static_cast<int32_t>(b);
	const unsigned left = b % 32, right = -b % 32;
	switch (operation) {
		case 0x00: return a;
		case 0x01: return a + b;
		case 0x02: return a - b;
		case 0x03:
		case 0x04: return a * b;
		case 0x05: return signed_b >= 0 ? a << left : a >> right;
		case 0x06: return signed_b >= 0 ? a << left : static_cast<uint32_t>(signed_a >> right);
		case 0x07: return a & b;
		case 0x08: return a | b;
		case 0x09: return b != 0 ? a / b : a;
		case 0x0A: return b != 0 ? static_cast<uint32_t>(signed_a / signed_b) : a;
		case 0x0B: return b != 0 ? a % b : a;
		case 0x0C: return b != 0 ? static_cast<uint32_t>(signed_a % signed_b) : a;
		default: return {};
	}
}

/** Takes a cost from each byte, in eighths of plain rail. */
void SetRailCosts(uint32_t costs)
{
	const uint8_t rail = GB(costs, 0, 8), second = GB(costs, 8, 8), third = GB(costs, 16, 8);
	const bool no_wires = _settings_game.vehicle.disable_elrails;
	_railtypes[RAILTYPE_RAIL].cost_multiplier = rail;
	_railtypes[RAILTYPE_ELECTRIC].cost_multiplier = no_wires ? rail : second;
	_railtypes[RAILTYPE_MONORAIL].cost_multiplier = no_wires ? second : third;
	_railtypes[RAILTYPE_MAGLEV].cost_multiplier = third;
}

void SetMiscFeatures(uint8_t features)
{
	const bool wide = HasBit(features, GMB_TRAIN_WIDTH_32_PIXELS);
	_cur_grffile->train_info_width = wide ? 32 : 29;
	_misc_grf_features = ClrBit(features, GMB_TRAIN_WIDTH_32_PIXELS);
}

void StoreResult(uint8_t target, uint32_t result)
{
	if (target < FIRST_VARIABLE) {
		_cur_grffile->param[target] = result;
		_cur_grffile->param_count = std::max<uint32_t>(_cur_grffile->param_count, target + 1);
		return;
	}
	switch (target) {
		case 0x8E: _cur_grffile->train_info_y_offset = static_cast<int16_t>(result); break;
		case 0x8F: SetRailCosts(result); break;
		case 0x9E: SetMiscFeatures(static_cast<uint8_t>(result)); break;
		default: grfmsg(7, "ParamSet: Skipping unknown target 0x%02X", target); break;
	}
}

} // namespace

uint32_t GetParamVal(uint8_t param, uint32_t *value)
{
	if (param < FIRST_VARIABLE) return _cur_grffile->GetParam(param);
	const std::optional<uint32_t> known = GetGlobalVariable(param - FIRST_VARIABLE, _cur_grffile);
	if (known.has_value()) return *known;
	switch (param) {
		case VAR_STAGE:
			return (_cur_stage > GRF_STAGE_INIT ? 1 : 0) | (_cur_stage == GRF_STAGE_RESERVE ? 1 << 8 : 0) |
				   (_cur_stage == GRF_STAGE_ACTIVATION ? 1 << 9 : 0);
		case VAR_FLAGS: {
			if (value == nullptr) return 0;
			const unsigned word = *value / 32;
			*value %= 32;
			return GetKZOPatchFlags(word);
		}
		case VAR_GRFID: return 0; // asked about in another way
		default: grfmsg(1, "Unsupported in-game variable 0x%02X", param); return 0xFFFFFFFF;
	}
}

void ForgetReservations()
{
	_grm_engines.fill(0);
	_grm_cargos.fill(0);
	_grm_sprites.clear();
}

void SafeParamSet(ByteReader &reader)
{
	if (reader.ReadByte() >= FIRST_VARIABLE) GRFUnsafe(reader);
}

void ParamSet(ByteReader &reader)
{
	constexpr uint8_t UNLESS_DEFINED = 0x80;
	const uint8_t target = reader.ReadByte();
	uint8_t operation = reader.ReadByte();
	const uint8_t source1 = reader.ReadByte();
	const uint8_t source2 = reader.ReadByte();
	const uint32_t data = reader.Remaining() >= sizeof(uint32_t) ? reader.ReadDWord() : 0;

	if ((operation & UNLESS_DEFINED) != 0 && target < FIRST_VARIABLE && target < _cur_grffile->param_count) {
		return grfmsg(7, "ParamSet: Param %u already defined, skipping", target);
	}
	operation &= ~UNLESS_DEFINED;

	const auto operand = [data](uint8_t source) { return source == OPERAND_DATA ? data : GetParamVal(source); };
	const bool special = source2 == OPERAND_SPECIAL;
	const std::optional<uint32_t> first = special ? GetSpecialOperand(source1, target, data) : operand(source1);
	if (!first.has_value()) return;
	const uint32_t second = special ? OPERAND_SPECIAL : operand(source2);

	const std::optional<uint32_t> result = Compute(operation, *first, second);
	if (!result.has_value()) return grfmsg(0, "ParamSet: Unknown operation %d, skipping", operation);
	StoreResult(target, *result);
}

/**
 * Writes parameters into the next record. Its changed copy is what is read, in this stage and all later ones; whatever
 * is added to it is added again in each.
 */
void CfgApply(ByteReader &reader)
{
	constexpr uint8_t END_OF_LIST = 0xFF;
	constexpr uint8_t ADD = 0x80;

	const size_t next_record = FioGetPos();
	std::vector<uint8_t> original;
	const bool is_action = ReadAction(original);
	FioSeekTo(next_record, SEEK_SET);
	if (!is_action) return grfmsg(2, "CfgApply: Ignoring (next sprite is real, unsupported)");
	const GRFLocation place = {_cur_grfconfig->grfid, _nfo_line + 1};
	std::vector<uint8_t> &record =
		_grf_line_to_action6_sprite_override.try_emplace(place, std::move(original)).first->second;

	for (uint8_t param = reader.ReadByte(); param != END_OF_LIST; param = reader.ReadByte()) {
		const uint8_t mode = reader.ReadByte();
		const unsigned size = mode & ~ADD;
		const unsigned offset = reader.ReadExtendedByte();

		const unsigned last_param = param + (size - 1) / 4; // without a size, none that exists
		if (param < FIRST_VARIABLE && last_param >= _cur_grffile->param_count) {
			return grfmsg(2, "CfgApply: Ignoring (param %u not set)", last_param);
		}
		grfmsg(8, "CfgApply: Applying %u bytes from parameter 0x%02X at offset 0x%04X", size, param, offset);

		unsigned carry = 0;
		for (unsigned i = 0; i < size && offset + i < record.size(); i++) {
			uint8_t &byte = record[offset + i];
			const unsigned value = GB(GetParamVal(static_cast<uint8_t>(param + i / 4)), i % 4 * 8, 8);
			const unsigned sum = (mode & ADD) != 0 ? byte + value + carry : value;
			byte = static_cast<uint8_t>(sum);
			carry = sum >> 8;
		}
	}
}
