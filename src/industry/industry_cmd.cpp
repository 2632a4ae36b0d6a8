/**
 * Building industries.
 *
 * Companies, the game itself and new worlds build through one procedure. Invariant: its checks draw no random numbers
 * and change nothing; only when all of them are passed does the industry come into being.
 */
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/script_event.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industry_news.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "map/water_map.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/window_func.h"

/* Checks. */

/** Whether no industry that a type keeps away from is near. */
static CommandCost CheckConflictingTypes(TileIndex tile, const IndustrySpec *spec)
{
	constexpr unsigned MIN_DISTANCE = 15;
	for (IndustryType type : spec->conflicting_types) {
		// Such an entry names no type, and would index past the end of the lists.
		if (type >= NUM_INDUSTRYTYPES) continue;
		for (IndustryID i : _industries_of_type[type]) {
			// Measured between north tiles by the longer of the two axes: 14 tiles away is
			// refused, 15 is far enough, whatever the size of either industry.
			if (DistanceMax(tile, Industry::Get(i)->location.tile) >= MIN_DISTANCE) continue;
			return CommandCost(TXT_ERROR_TOO_CLOSE_TO_INDUSTRY);
		}
	}
	return CommandCost();
}

/** Whether a town lets an industry of a type be built near it. */
static CommandCost CheckTown(const Town *t, TileIndex tile, IndustryType type)
{
	constexpr uint32_t MIN_POPULATION = 1200;
	constexpr unsigned MAX_DISTANCE = 9;

	if (!_settings_game.economy.multiple_industry_per_town) {
		for (IndustryID i : _industries_of_type[type]) {
			if (Industry::Get(i)->town == t) return CommandCost(TXT_ERROR_ONE_INDUSTRY_PER_TOWN);
		}
	}
	const IndustryBehaviour behaviour = GetIndustrySpec(type)->behaviour;
	// A town of exactly 1200 is large enough, as a distance of exactly 9 is near enough below.
	if ((behaviour & INDUSTRYBEH_TOWN1200_MORE) != 0 && t->population < MIN_POPULATION) {
		return CommandCost(TXT_ERROR_TOWN_TOO_SMALL);
	}
	if ((behaviour & INDUSTRYBEH_ONLY_NEARTOWN) != 0 && DistanceMax(t->centre_tile, tile) > MAX_DISTANCE) {
		return CommandCost(TXT_ERROR_ONLY_NEAR_TOWN);
	}
	return CommandCost();
}

/** The type's own rule about its place, unless an add-on has another one. */
static CommandCost CheckBuiltInRule(const IndustrySite &site)
{
	const IndustrySpec *spec = GetIndustrySpec(site.type);
	if (spec->addon.Answers(CBID_INDUSTRY_LOCATION)) return CommandCost();
	return _check_new_industry_procs[spec->check_proc](site.tile);
}

// The counterpart of CheckBuiltInRule: both ask the same question of the add-on, so for each type
// one of them decides and the other lets the site pass. It runs later, when the tiles are known to
// be free.
static CommandCost CheckAddonRule(const IndustrySite &site)
{
	if (!GetIndustrySpec(site.type)->addon.Answers(CBID_INDUSTRY_LOCATION)) return CommandCost();
	return CheckIfCallBackAllowsCreation(site.tile, site.type, site.layout, site.seed);
}

/* Coming into being. */

/** Fills the cargos of an industry with what its add-on answers, until it has no more. */
template <size_t N>
static void AskAddonForCargos(Industry *i, IndustryCallback callback, std::array<CargoID, N> &cargos)
{
	constexpr uint16_t NO_MORE = 0xFF;
	const FromAddon<> &addon = GetIndustrySpec(i->type)->addon;
	if (!addon.Answers(callback)) return;
	// The answers replace the cargos of the type instead of adding to them: an add-on that names
	// one input and then stops leaves the other slots at INVALID_CARGO.
	cargos.fill(INVALID_CARGO);
	for (size_t slot = 0; slot < N; slot++) {
		const uint16_t answer =
			GetIndustryCallback(callback, static_cast<uint32_t>(slot), 0, i, i->type, INVALID_TILE).value_or(NO_MORE);
		if (answer == NO_MORE) break;
		// Add-ons number cargos in their own way, so the answer means something only together with
		// the file it came from.
		cargos[slot] = GetCargoTranslation(static_cast<uint8_t>(answer), addon.file);
	}
}

static void AskAddonForLook(Industry *i)
{
	const std::optional<uint16_t> colour =
		GetIndustryCallback(CBID_INDUSTRY_DECIDE_COLOUR, 0, 0, i, i->type, INVALID_TILE);
	// Only the low four bits count: an answer of 0x13 gives colour 3.
	if (colour.has_value()) i->random_colour = GB(*colour, 0, 4);
	AskAddonForCargos(i, CBID_INDUSTRY_INPUT_CARGO_TYPES, i->accepted_cargo);
	AskAddonForCargos(i, CBID_INDUSTRY_OUTPUT_CARGO_TYPES, i->produced_cargo);
}

static IndustryConstructionKind GetConstructionKind()
{
	// Asked first, so that what is placed while the editor generates land still counts as the
	// editor's.
	if (_game_mode == GM_EDITOR) return ICT_SCENARIO_EDITOR;
	return _generating_world ? ICT_MAP_GENERATION : ICT_NORMAL_GAMEPLAY;
}

/** Fills the record; the draws have this order. */
static void InitializeIndustry(Industry *i, const IndustrySite &site, Town *town)
{
	const IndustrySpec *spec = GetIndustrySpec(site.type);
	// A single tile to begin with; BuildTile widens it with each tile it puts up.
	i->location = TileArea(site.tile, 1, 1);
	i->type = site.type;
	// From here on the checks of later sites find this industry. The destructor takes the entry
	// out again, and an entry left behind would make them look up an industry that is gone.
	_industries_of_type[site.type].push_back(i->index);
	std::ranges::copy(spec->produced_cargo, i->produced_cargo.begin());
	std::ranges::copy(spec->accepted_cargo, i->accepted_cargo.begin());
	std::ranges::copy(spec->production_rate, i->production_rate.begin());
	if (IsProductionSmooth(spec)) {
		for (uint8_t &rate : i->production_rate) {
			// The factor lies between 128 and 383 in 256ths, about half to one and a half: a rate
			// of 20 becomes 10 to 29. A rate of 200 could reach 299, which does not fit into a
			// byte, hence the limit.
			rate = static_cast<uint8_t>(std::min<uint32_t>((rate * (RandomRange(256) + 128)) >> 8, 255));
		}
	}

	i->town = town;
	i->owner = OWNER_NONE;
	// One draw is split into parts that do not overlap: 4 bits of colour, 12 of counter (0 to
	// 4095) and 16 for add-ons.
	const uint32_t r = Random();
	i->random_colour = GB(r, 0, 4);
	i->counter = GB(r, 4, 12);
	i->random_bits = GB(r, 16, 16);
	i->last_production_year = _cur_year;
	i->founder = site.founder;
	// After the draws, because the add-on's colour replaces the random one. The callbacks receive
	// the record as it is now, with town, founder and random bits but without date, kind and
	// layout, so moving this call changes what they can see.
	AskAddonForLook(i);

	i->construction_date = _date;
	i->construction_kind = GetConstructionKind();
	i->selected_layout = static_cast<uint8_t>(site.layout + 1);
	i->production_level = PRODLEVEL_DEFAULT;
	if (!_generating_world) return;
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		// A new world has no month behind it, so a full one is assumed: a rate of 18 gives 144
		// units.
		i->last_month_production[slot] = i->production_rate[slot] * UNITS_PER_RATE;
	}
}

/** Puts up a building site; in a new world it is finished with the next turn of the tile. */
static void BuildTile(Industry *i, TileIndex tile, IndustryGfx gfx)
{
	constexpr DoCommandFlag FLAGS = DCF_EXECUTE | DCF_NO_TOWN_RATING_TEST | DCF_NO_TOWN_RATING_CHANGE;

	i->location.Add(tile);
	// Read before the tile is cleared, which would lose it. The industry tile keeps it, so that
	// the same kind of water can come back when the industry goes.
	const WaterClass water = IsWaterTile(tile) ? GetWaterClass(tile) : WATER_CLASS_INVALID;
	DoCommand(tile, {}, FLAGS, CMD_LANDSCAPE_CLEAR);

	MakeIndustry(tile, i->index, gfx, static_cast<uint8_t>(Random()), water);
	if (_generating_world) {
		SetIndustryConstructionCounter(tile, 3);
		SetIndustryConstructionStage(tile, 2);
	}
	const IndustryTileSpec *spec = GetIndustryTileSpec(GetTranslatedIndustryGfx(gfx));
	if (spec->addon.animation.exists) AddAnimatedTile(tile);
	MarkTileDirtyByTile(tile);
}

static void BuildLayout(Industry *i, const IndustrySite &site)
{
	const IndustrySpec *spec = GetIndustrySpec(site.type);
	for (const IndustryTileTable &entry : spec->layouts[site.layout]) {
		// Such an entry gets no tile and does not widen the location.
		if (entry.gfx == GFX_WATERTILE_SPECIALCHECK) continue;
		BuildTile(i, site.tile + ToTileIndexDiff(entry.offset), entry.gfx);
	}
	// Fields are placed around the middle of the location, which has its full size only after the
	// last tile.
	PlantFirstFields(i);
}

// Every refusal comes before the first change and leaves *built as it was, so callers can tell
// success by the pointer alone. The order of the checks also decides which error the player gets
// to read.
CommandCost CreateNewIndustryHelper(const IndustrySite &site, DoCommandFlag flags, Industry **built)
{
	// CheckTown reads the nearest town without asking whether there is one.
	if (Town::GetNumItems() == 0) return CommandCost(TXT_ERROR_NO_TOWN_YET);
	/* Many places are drawn at random until one fits, and this refuses most of them at once. */
	const CommandCost built_in_rule = CheckBuiltInRule(site);
	if (built_in_rule.Failed()) return built_in_rule;
	bool custom_shape;
	const CommandCost free = CheckIfIndustryTilesAreFree(site, &custom_shape);
	if (free.Failed()) return free;
	const CommandCost addon_rule = CheckAddonRule(site);
	if (addon_rule.Failed()) return addon_rule;
	const CommandCost apart = CheckConflictingTypes(site.tile, GetIndustrySpec(site.type));
	if (apart.Failed()) return apart;
	Town *const town = ClosestTownFromTile(site.tile, NO_DISTANCE_LIMIT);
	const CommandCost welcome = CheckTown(town, site.tile, site.type);
	if (welcome.Failed()) return welcome;

	/* This takes longest, so it comes last. */
	const bool must_be_levelled = !custom_shape && IsGroundLevelledAtCreation();
	// A trial without DCF_EXECUTE; the ground is moved further down, when nothing can refuse the
	// site any more.
	if (must_be_levelled && !CheckIfCanLevelIndustryPlatform(site, DCF_NO_WATER)) {
		return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	}
	if (!Industry::CanAllocateItem()) return CMD_ERROR;
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	Industry *const i = Industry::Create();
	if (!custom_shape) CheckIfCanLevelIndustryPlatform(site, DCF_NO_WATER | DCF_EXECUTE);
	// The record comes before the tiles: BuildTile widens the location that is set here, and
	// starting the location afresh later would lose them.
	InitializeIndustry(i, site, town);
	BuildLayout(i, site);
	InvalidateWindowData(WCL_INDUSTRY_DIRECTORY, 0);
	UpdateIndustriesNear(i->location);
	if (built != nullptr) *built = i;
	return CommandCost();
}

Industry *CreateNewIndustry(TileIndex tile, IndustryType type)
{
	IndustrySite site{.tile = tile, .type = type};
	site.seed = Random();
	// Gives 0 to the number of layouts less one. Seed and layout are drawn in separate statements,
	// which fixes the order of the two draws.
	site.layout = RandomRange(static_cast<uint32_t>(GetIndustrySpec(type)->layouts.size()));
	Industry *built = nullptr;
	CreateNewIndustryHelper(site, DCF_EXECUTE, &built);
	return built;
}

/* The command. */

/** Looks for a place on the whole map, and may find none. */
static Industry *ProspectIndustry(const IndustryToBuild &wish, Owner founder)
{
	constexpr int TRIES = 5000;
	const IndustrySpec *spec = GetIndustrySpec(wish.type);
	const ActAs town(OWNER_TOWN); // the founder's own land is spared
	// The chance is a share of all 32-bit numbers: 0x3FFFFFFF lets one search in four go on,
	// 0xFFFFFFFF each one. It is drawn once, before the search, which can still fail after it.
	if (Random() > spec->prospecting_chance) return nullptr;

	Industry *built = nullptr;
	for (int i = 0; i < TRIES && built == nullptr; i++) {
		IndustrySite site{.type = wish.type, .seed = wish.seed, .founder = founder};
		site.tile = RandomTile();
		site.layout = RandomRange(static_cast<uint32_t>(spec->layouts.size()));
		// The result is not needed: a try that fails leaves built null, and the loop goes on.
		CreateNewIndustryHelper(site, DCF_EXECUTE, &built);
	}
	return built;
}

/** Its price is gone, so the player must hear of it. */
static void TellOfVainSearch()
{
	// The command may be another company's, whose bad luck is not shown to this player.
	if (_local_company != _current_company) return;
	ShowErrorMessage(TXT_ERROR_PROSPECTED_IN_VAIN, INVALID_STRING_ID, 0, 0);
}

/** Builds the first layout whose tiles are free. */
static CommandCost BuildAnyLayout(TileIndex tile, const IndustryToBuild &wish, DoCommandFlag flags, Industry **built)
{
	const unsigned count = static_cast<unsigned>(GetIndustrySpec(wish.type)->layouts.size());
	IndustrySite site{tile, wish.type, wish.layout, wish.seed, _current_company};
	CommandCost free;
	for (unsigned tried = 0; tried < count; tried++) {
		// Counts down and wraps, so the layout asked for comes last: of 3 layouts, a wish for 1
		// tries 0, 2 and 1.
		site.layout = (site.layout == 0 ? count : site.layout) - 1;
		bool custom_shape;
		free = CheckIfIndustryTilesAreFree(site, &custom_shape);
		// Only the tiles decide which layout is taken. If one has free tiles but fails another
		// check, that error is returned and the remaining layouts are not tried.
		if (free.Succeeded()) return CreateNewIndustryHelper(site, flags, built);
	}
	// This is the refusal of the layout asked for, as it was tried last. There is at least one,
	// because CmdBuildIndustry has checked the wish against the number of layouts.
	return free;
}

CommandCost CmdBuildIndustry(TileIndex tile, DoCommandFlag flags, const IndustryToBuild &wish)
{
	const IndustrySpec *spec = GetIndustrySpec(wish.type);
	if (!spec->CanBeBuilt()) return CMD_ERROR;

	const bool in_editor = _game_mode == GM_EDITOR;
	const uint8_t raw_rule = _settings_game.construction.raw_industry_construction;
	const bool under_raw_rule = !in_editor && spec->IsRawIndustry();
	if (under_raw_rule && raw_rule == RAW_FORBIDDEN) return CMD_ERROR;
	if (!in_editor && !CheckIfCallBackAllowsAvailability(wish.type, IACT_USERCREATION)) return CMD_ERROR;

	Industry *built = nullptr;
	if (under_raw_rule && raw_rule == RAW_BY_PROSPECTING) {
		// A test run does not search, so it tells the price and not whether anything will be
		// found. Tile and layout of the wish play no part in prospecting.
		if (flags & DCF_EXECUTE) {
			built = ProspectIndustry(wish, _current_company);
			if (built == nullptr) TellOfVainSearch();
		}
	} else {
		if (wish.layout >= spec->layouts.size()) return CMD_ERROR;
		const CommandCost done = BuildAnyLayout(tile, wish, flags, &built);
		if (done.Failed()) return done;
	}
	// After a test run built is still null, so nothing is announced.
	if (built != nullptr && !in_editor) AnnounceNewIndustry(built);
	// Reached after a vain search as well, which therefore costs as much as a successful one.
	return CommandCost(EXPENSES_OTHER, spec->GetConstructionCost());
}
