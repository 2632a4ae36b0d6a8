/*
 * Builds the text of an add-on from pieces, has MakeAddOn turn it into bytes, and puts these into
 * a folder where the game looks for its files. LivingAddOn joins the vehicles and houses with a
 * tram, a station and two industries. InstallLivingAddOn must have filled a folder before
 * BeginLivingGame gets it, as that scans the folder and takes the file by its name.
 * UseLivelyThings writes a file of its own and reloads the running game.
 */
#include "support/living_add_on.h"

#include <memory>
#include <regex>

#include "files/fileio.h"
#include "newgrf/grf_config.h"
#include "newgrf/grf_file.h"
#include "newgrf/reload.h"
#include "road/road_cmd.h"
#include "station/roadstop_cmd.h"
#include "support/add_on.h"
#include "support/busy/business.h"
#include "support/busy_game.h"
#include "support/founder.h"
#include "support/fresh_game.h"
#include "support/temp_directory.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"

// The first of the road vehicles 88..89 in LivingAddOn; both places must change together.
static constexpr uint16_t TRAM = 88; ///< as the file numbers it

/** Each KIND becomes a word. */
static std::string ForKind(const std::string &text, const std::string &kind)
{
	return std::regex_replace(text, std::regex("KIND"), kind);
}

/** 0 1 2 ... */
static std::string CountTo(int end)
{
	std::string numbers;
	// A space comes before each number, so that the list can follow a word directly: CountTo(3) is
	// " 0 1 2".
	for (int i = 0; i < end; i++) numbers += ' ' + std::to_string(i);
	return numbers;
}

std::string LivelyVehicles()
{
	static constexpr struct {
		const char *kind;
		int last;
		int own_pictures; ///< as `sprite_index`
	} KINDS[] = {{"train", 115, 253}, {"road_vehicle", 87, 255}, {"ship", 10, 255}, {"aircraft", 40, 255}};

	std::string text;
	for (const auto &[kind, last, own_pictures] : KINDS) {
		// Holds KIND as well, so it has to go through ForKind with the rest: for trains it becomes
		// "train 0..115", with `last` included.
		const std::string all = "KIND 0.." + std::to_string(last);
		text += ForKind(all + ": sprite_index " + std::to_string(own_pictures) + R"(
sprites KIND:
	empty = 22x8 company at -11 -6 * 8
	half = 22x11 company at -11 -9 * 8
	full = 22x14 company at -11 -12 * 8
	striped = 22x11 white at -11 -9 * 8
	rusty = 22x8 brown at -11 -6 * 8
look KIND plain: empty half full, loading half full
look KIND striped: empty striped full, loading striped
look KIND rusty: rusty half full, loading rusty
random KIND lucky triggers 1: plain * 3 striped
choose KIND aged word: 0xC0, 0..1500 -> lucky, else -> rusty
use )" + all + ": aged\n",
			kind);
	}
	return text;
}

std::string LivelyHouses()
{
	constexpr int HOUSES = 110;
	const std::string all = "house 0.." + std::to_string(HOUSES - 1);
	// House i has i as its substitute and as its override, so both lists need as many numbers as
	// the range, 0 to 109. In `moving`, 0x46 & 3 lies in 0 to 3: 0 is still, 1 small, and both 2
	// and 3 are large.
	return all + ": substitute" + CountTo(HOUSES) + ", override" + CountTo(HOUSES) + R"(
	callback_mask 0x16, animation_frames 0x83, animation_speed 3
sprites house: wall = 40x8 company at -20 18 40x16 company at -20 10 40x28 company at -20 -2 40x34 company at -20 -8
	smoke = 6x4 white * 4, cloud = 10x8 grey * 4
layout house still: ground 1420, building wall recolour 0 at 0 0 0 size 16 16 34
layout house small: ground 1420, building wall recolour 0 at 0 0 0 size 16 16 34, joined smoke at 4 -8
layout house large: ground 1420, building wall recolour 0 at 0 0 0 size 16 16 34, joined cloud at 2 -14
choose house moving: 0x46 & 3, 0 -> still, 1 -> small, else -> large
random house colours: 775 778 780 783
choose house lives: callback
	0x1A -> 0xFE
	0x1B -> 0xFE
	0x1E -> colours
	else -> moving
use )" + all +
		   ": lives\n";
}

std::string LivingAddOn(int version)
{
	// The version stands only in a quoted text of the first line, so versions differ in bytes but
	// not in what they do. The mine keeps its count before it adds what 0x7D(7) gives and takes
	// the remainder: a count of 41 is rich with 0 added (1), and poor with 3 added (44, so 4).
	return "add_on \"LIVE\" \"Living things\" \"Version " + std::to_string(version) + "\"\n" + LivelyVehicles() +
		   LivelyHouses() + R"(
road_vehicle 88..89:
	intro_date 1925-01-01, long_intro_date 1930-06-01, model_life 255, vehicle_life 50, climates 15, load_amount 5
	extra_flags 1, callback_mask 0x90 0, sprite_index 255
	max_speed 100, cost_factor 50, running_cost 10, capacity 20, cargo_type 0
choose road_vehicle parts: callback_param1, 1..2 -> 89, else -> 0xFF
choose road_vehicle moving: 0x46
	store value 7
	0 -> aged
	else -> aged
choose road_vehicle tram: callback, 0x16 -> parts, else -> moving
use road_vehicle 88..89: tram
name road_vehicle 88: any "Tram"

station 0:
	station_class "LIVE", cargo_threshold 200, callback_mask 0x04, animation 3 1, animation_speed 2
	animation_triggers 0x7F
	sprite_layouts [[ground 1012, building @1069 recolour 0 at 0 0 0 size 16 5 8]
		[ground 1011, building @1069 recolour 0 at 0 0 0 size 5 16 8]]
sprites station: bare = 14x6 company at -7 -2, some = 14x12 company at -7 -8, much = 14x20 company at -7 -16
look station heap: bare some much, loading bare some much
choose station grows: callback, 0x140 -> 0xFE, 0x141 -> 0xFE, else -> heap
use station 0: grows

industry 0: substitute 0, override 0, callback_mask 0x04
production poor: takes 0 0 0, makes 6 0, again 0
production rich: takes 0 0 0, makes 30 0, again 0
choose industry mine: 0x7C(0) + 1
	keep value 0
	add 0x7D(7)
	umod value 20
	0..3 -> rich
	else -> poor
use industry 0: mine

industry 1: substitute 1, override 1, callback_mask 0x20, callback_mask_high 0x04
choose industry changes: 0x93, 0..31 -> 2, else -> 1
choose industry accepts: 0x7C(1) + 1
	keep value 1
	else -> 1
choose industry plant: callback, 0x35 -> changes, 0x3D -> accepts, else -> none
use industry 1: plant
)";
}

EngineID FindTramOfLivingAddOn()
{
	// Trains go up to 115 and so have an 88 too, which is why the type is compared as well. Only a
	// match ends the search: the add-on must be in use.
	EngineID engine = 0;
	while (Engine::Get(engine)->type != VEH_ROAD || Engine::Get(engine)->addon.local_id != TRAM) engine++;
	return engine;
}

/** Over flat land with a stop near each end, and two trams. */
static void OpenTramway()
{
	constexpr int LENGTH = 12;
	constexpr StationToJoin NEW_ONE = {NEW_STATION, true};
	const ActAs company(COMPANY_FIRST);
	Randomizer dice;
	dice.SetSeed(2);
	const auto line_from = [](TileIndex tile) {
		return RoadLine{.end = tile + LENGTH, .type = ROADTYPE_TRAM, .whole = true}.Pack();
	};
	const TileIndex depot = FindTile(dice, [&](TileIndex tile) {
		for (TileIndex t = tile; t <= tile + LENGTH; t++) {
			// The line may not run on into the next row: on a map 128 wide, column 114 is the last
			// that passes, as 114 + 13 is 127. This is tested before the slope of a tile is asked.
			if (TileX(tile) + LENGTH + 1 > MapMaxX() || GetTileSlope(t) != SLOPE_FLAT) return false;
		}
		return MayDo(CMD_BUILD_LONG_ROAD, tile + 1, line_from(tile));
	});
	Must(CMD_BUILD_ROAD_DEPOT, depot, RoadDepotToBuild{DIAGDIR_SW, ROADTYPE_TRAM}.Pack());
	Must(CMD_BUILD_LONG_ROAD, depot + 1, line_from(depot));
	// Both stops lie on the line from depot + 1 to depot + 12, with road beyond each, as trams
	// drive through.
	const TileIndex near = depot + 3, far = depot + LENGTH - 2;
	for (const TileIndex tile : {near, far}) {
		const RoadStopToBuild stop = {.drive_through = true, .road_types = ROADTYPES_TRAM, .join = NEW_ONE};
		Must(CMD_BUILD_ROAD_STOP, tile, stop.Pack());
	}
	for (int i = 0; i < 2; i++) Buy(CMD_BUILD_ROAD_VEH, depot, FindTramOfLivingAddOn(), {near, far});
}

void InstallLivingAddOn(const TempDirectory &folder, int version)
{
	folder.Write("data/living.grf", MakeAddOn(LivingAddOn(version)).bytes);
}

std::unique_ptr<BusyGame> BeginLivingGame(const TempDirectory &folder)
{
	StartAfresh();
	// Only the path is kept here, so the caller's folder has to outlive the game.
	_searchpaths[SP_AUTODOWNLOAD_DIR] = folder.path;
	ScanNewGRFFiles();
	// Must come before BusyGame, whose world is to be made with the add-on. The config stays owned
	// by _grfconfig.
	FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("living.grf")).get(), false);
	auto game = std::make_unique<BusyGame>(BusyGame::Options{.map_side = 128, .companies = 2});
	OpenTramway();
	return game;
}

std::shared_ptr<void> UseLivelyThings(const std::string &things)
{
	// Returned as a pointer to void, which still destroys a TempDirectory: the folder lasts as
	// long as the caller holds the result.
	const auto folder = std::make_shared<TempDirectory>();
	_searchpaths[SP_AUTODOWNLOAD_DIR] = folder->path;
	folder->Write("data/lively.grf", MakeAddOn("add_on LIVE \"Lively\" \"\"\n" + things).bytes);
	FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("lively.grf")).get(), false);
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->type < VEH_COMPANY_END) v->sprite_set = CUSTOM_VEHICLE_SPRITE; // as if they had been bought with it
	}
	// Comes last, as the reload is to find the file, its config and the vehicles' new sprite sets.
	ReloadNewGRFData();
	return folder;
}
