/**
 * Conditions in add-on files: a test decides whether records are left out, or where reading goes on.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/math_func.h"
#include "base/version.h"
#include "cargo/cargotype.h"
#include "catalogue/texts.h"
#include "command/outside.h"
#include "files/slots.h"
#include "map/snow_line.h"
#include "newgrf/global_variables.h"
#include "newgrf/loader.h"
#include "rail/rail.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "settings/settings_type.h"

namespace {

constexpr uint8_t FIRST_VARIABLE = 0x80; ///< what files test is a parameter below, a variable of the game from here on
constexpr uint8_t VAR_STAGE = 0x84;
constexpr uint8_t VAR_FLAGS = 0x85;
constexpr uint8_t VAR_GRFID = 0x88;

constexpr Year FIRST_GRF_YEAR = 1920; ///< add-ons count from here

/** Jumps that a file may make in one stage; one that needs more never ends. */
constexpr int MAX_JUMPS = 10'000;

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

uint32_t GetPackedDate()
{
	const YearMonthDay ymd = ConvertDateToYMD(_date);
	const uint32_t day_of_year = static_cast<uint32_t>(_date - ConvertYMDToDate(ymd.year, 0, 1));
	return ymd.month | (ymd.day - 1) << 8 | static_cast<uint32_t>(IsLeapYear(ymd.year)) << 15 | day_of_year << 16;
}

uint32_t GetRailCosts()
{
	const RailType second = _settings_game.vehicle.disable_elrails ? RAILTYPE_MONORAIL : RAILTYPE_ELECTRIC;
	const auto cost = [](RailType type) { return GetRailTypeInfo(type)->cost_multiplier; };
	return (cost(RAILTYPE_RAIL) & 0xFF) | (cost(second) & 0xFF) << 8 | cost(RAILTYPE_MAGLEV) << 16;
}

/** What a condition looks at. `value` is what it is compared with; flags take their word's number out of it. */
uint32_t GetParamVal(uint8_t param, uint32_t &value)
{
	if (param < FIRST_VARIABLE) return _cur_grffile->GetParam(param);
	const std::optional<uint32_t> known = GetGlobalVariable(param - FIRST_VARIABLE, _cur_grffile);
	if (known.has_value()) return *known;
	switch (param) {
		case VAR_STAGE:
			return (_cur_stage > GRF_STAGE_INIT ? 1 : 0) | (_cur_stage == GRF_STAGE_RESERVE ? 1 << 8 : 0) |
				   (_cur_stage == GRF_STAGE_ACTIVATION ? 1 << 9 : 0);
		case VAR_FLAGS: {
			const uint32_t flags = GetKZOPatchFlags(value / 32);
			value %= 32;
			return flags;
		}
		case VAR_GRFID: return 0; // asked about in another way
		default: grfmsg(1, "Unsupported in-game variable 0x%02X", param); return 0xFFFFFFFF;
	}
}

/** What a condition compares with, and which bits count. */
struct Operand {
	uint32_t value;
	uint32_t mask;
};

Operand ReadOperand(ByteReader &reader, uint8_t size)
{
	switch (size) {
		case 1: return {reader.ReadByte(), 0xFF};
		case 2: return {reader.ReadWord(), 0xFFFF};
		case 4: return {reader.ReadDWord(), 0xFFFFFFFF};
		case 8: return {reader.ReadDWord(), reader.ReadDWord()};
		default: return {0, 0};
	}
}

enum class Test : uint8_t { FALSE_, TRUE_, UNKNOWN };
constexpr Test Result(bool value) { return value ? Test::TRUE_ : Test::FALSE_; }

/** Asks how another add-on is doing. */
Test TestGrfStatus(uint8_t condition, uint32_t grfid, uint32_t mask)
{
	GRFConfig *config = GetGRFConfig(grfid, mask);
	if (config != nullptr && (config->flags & GRF_FLAG_STATIC) != 0 && (_cur_grfconfig->flags & GRF_FLAG_STATIC) == 0 &&
		_networking) {
		DisableStaticNewGRFInfluencingNonStaticNewGRFs(*config);
		config = nullptr;
	}
	if (condition != 0x0A && config == nullptr) {
		grfmsg(7, "SkipIf: GRFID 0x%08X unknown, skipping test", ByteSwap(grfid));
		return Test::UNKNOWN;
	}
	switch (condition) {
		case 0x06: return Result(config->status == GRF_STATUS_ACTIVATED);
		case 0x07: return Result(config->status != GRF_STATUS_ACTIVATED);
		case 0x08: return Result(config->status == GRF_STATUS_INITIALISED);
		case 0x09: return Result(config->status == GRF_STATUS_INITIALISED || config->status == GRF_STATUS_ACTIVATED);
		case 0x0A:
			return Result(
				config == nullptr || config->status == GRF_STATUS_DISABLED || config->status == GRF_STATUS_NOT_FOUND);
		default: grfmsg(1, "SkipIf: Unsupported GRF condition type %02X. Ignoring", condition); return Test::UNKNOWN;
	}
}

Test TestValue(uint8_t condition, uint32_t param, uint32_t value, uint32_t mask)
{
	switch (condition) {
		case 0x00: return Result((param >> value % 32 & 1) != 0);
		case 0x01: return Result((param >> value % 32 & 1) == 0);
		case 0x02: return Result((param & mask) == value);
		case 0x03: return Result((param & mask) != value);
		case 0x04: return Result((param & mask) < value);
		case 0x05: return Result((param & mask) > value);
		case 0x0B: return Result(GetCargoIDByLabel(ByteSwap(value)) == INVALID_CARGO);
		case 0x0C: return Result(GetCargoIDByLabel(ByteSwap(value)) != INVALID_CARGO);
		case 0x0D: return Result(GetRailTypeByLabel(ByteSwap(value)) == INVALID_RAILTYPE);
		case 0x0E: return Result(GetRailTypeByLabel(ByteSwap(value)) != INVALID_RAILTYPE);
		default: grfmsg(1, "SkipIf: Unsupported condition type %02X. Ignoring", condition); return Test::UNKNOWN;
	}
}

/** The next label of a number behind the record that is read, else the first one; null when there is none. */
const GRFLabel *FindLabel(uint8_t number)
{
	const GRFLabel *first = nullptr;
	for (const GRFLabel &label : _cur_grffile->labels) {
		if (label.label != number) continue;
		if (label.line > _nfo_line) return &label;
		if (first == nullptr) first = &label;
	}
	return first;
}

void JumpTo(const GRFLabel &label)
{
	if (++_cur_grffile->jumps > MAX_JUMPS) {
		grfmsg(0, "SkipIf: The file never ends, disabling");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_READ_PAST_END);
		return;
	}
	grfmsg(2, "SkipIf: Jumping to label 0x%0X at line %u, test was true", label.label, label.line);
	FioSeekTo(label.position, SEEK_SET);
	_nfo_line = label.line;
}

void SkipRecords(uint8_t count)
{
	grfmsg(2, "SkipIf: Skipping %d sprites, test was true", count);
	_skip_sprites = count;
	if (count != 0) return;

	/* Nothing more is read; a file that has not said who it is by now takes no part. */
	_skip_sprites = SKIP_REST_OF_FILE;
	const GRFConfigStatus done = _cur_stage < GRF_STAGE_RESERVE ? GRF_STATUS_INITIALISED : GRF_STATUS_ACTIVATED;
	if (_cur_grfconfig->status != done) DisableGrf(*_cur_grfconfig);
}

} // namespace

std::optional<uint32_t> GetGlobalVariable(uint8_t variable, const GRFFile *file)
{
	constexpr uint8_t WIDE_TRAINS = 1 << GMB_TRAIN_WIDTH_32_PIXELS;
	constexpr uint32_t KZOPATCH_VERSION = 0x02610566;
	constexpr uint32_t TICK_FRACTION = 885; ///< of a day's 65536 parts

	const bool arctic = _settings_game.game_creation.landscape == CLIMATE_ARCTIC;
	switch (variable) {
		case 0x00: return static_cast<uint32_t>(std::max<Date>(_date - ConvertYMDToDate(FIRST_GRF_YEAR, 0, 1), 0));
		case 0x01: return static_cast<uint32_t>(Clamp<Year>(_cur_year - FIRST_GRF_YEAR, 0, 170));
		case 0x02: return GetPackedDate();
		case 0x03: return _settings_game.game_creation.landscape;
		case 0x06: return _settings_game.vehicle.road_side << 4;
		case 0x09: return _date_fract * TICK_FRACTION;
		case 0x0A: return _tick_counter;
		case 0x0B: return KZOPATCH_VERSION;
		case 0x0D: return file != nullptr && file->windows_palette ? 1 : 0;
		case 0x0E: return file != nullptr ? static_cast<uint32_t>(file->train_info_y_offset) : 0;
		case 0x0F: return GetRailCosts();
		case 0x11: return 0;
		case 0x12: return _game_mode;
		case 0x1A: return 0xFFFFFFFF;
		case 0x1B: return _networking ? 0 : _display_opt & 0x3F; // all players must get the same answer
		case 0x1D: return 1;
		case 0x1E: return _misc_grf_features | (file != nullptr && file->train_info_width == 32 ? WIDE_TRAINS : 0);
		case 0x20: return arctic ? GetSnowLine() : 0xFF;
		case 0x21: return _quarvex_newgrf_version;
		case 0x22: return _settings_game.difficulty.diff_level;
		case 0x23: return static_cast<uint32_t>(_date);
		case 0x24: return static_cast<uint32_t>(_cur_year);
		default: return {};
	}
}

void DisableStaticNewGRFInfluencingNonStaticNewGRFs(GRFConfig &config)
{
	DisableGrf(config, TXT_NEWGRF_STATIC_CONFLICT);
	config.error->extra_text = _cur_grfconfig->name;
}

void DefineGotoLabel(ByteReader &reader)
{
	const uint8_t label = reader.ReadByte();
	_cur_grffile->labels.push_back({label, _nfo_line, FioGetPos()});
	grfmsg(2, "DefineGotoLabel: GOTO target with label 0x%02X", label);
}

void SkipIf(ByteReader &reader)
{
	const uint8_t param_num = reader.ReadByte();
	uint8_t param_size = reader.ReadByte();
	const uint8_t condition = reader.ReadByte();
	if (condition < 2) param_size = 1; // bits are told by their number

	auto [value, mask] = ReadOperand(reader, param_size);
	if (param_num < FIRST_VARIABLE && param_num >= _cur_grffile->param_count) {
		grfmsg(7, "SkipIf: Param %d undefined, skipping test", param_num);
		return;
	}
	const uint32_t param = GetParamVal(param_num, value);
	grfmsg(7, "SkipIf: Test condtype %d, param 0x%08X, condval 0x%08X", condition, param, value);

	const bool by_label = condition >= 0x0B && condition <= 0x0E;
	const Test test = param_num == VAR_GRFID && !by_label ? TestGrfStatus(condition, value, mask)
														  : TestValue(condition, param, value, mask);
	if (test == Test::UNKNOWN) return;
	if (test == Test::FALSE_) {
		grfmsg(2, "SkipIf: Not skipping sprites, test was false");
		return;
	}

	const uint8_t count_or_label = reader.ReadByte();
	if (const GRFLabel *label = FindLabel(count_or_label)) {
		JumpTo(*label);
	} else {
		SkipRecords(count_or_label);
	}
}
