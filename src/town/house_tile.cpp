/**
 * The life of houses: they are built, their people travel and write letters, and growing towns replace them.
 */
#include "town/house_tile.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/random_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/animated_tile.h"
#include "map/autoslope.h"
#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "newgrf/texts.h"
#include "settings/game_rules.h"
#include "station/station_func.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "viewport/viewport_func.h"

namespace {

// Answers the map's questions about house tiles through the procedure table at the end.
// TileLoop_Town drives a house's life: an unfinished building grows by a stage, while a completed
// one hands over cargo and may then be replaced. Many answers come from an add-on through
// AskAddOn, and an empty one leaves the values of the HouseSpec in force. Lifts need two
// procedures: the tile loop puts a house on the list of animated tiles, and AnimateTile_Town moves
// its lift and takes it off the list on arrival.
const HouseSpec *GetSpec(TileIndex tile) { return HouseSpec::Get(GetHouseType(tile)); }

std::optional<uint16_t> AskAddOn(TileIndex tile, HouseCallback callback, uint32_t param1 = 0, uint32_t param2 = 0)
{
	return GetHouseCallback(callback, param1, param2, GetHouseType(tile), Town::GetByTile(tile), tile);
}

/* The ground. */

unsigned GetSlopeZ_Town(TileIndex tile, unsigned, unsigned) { return GetTileMaxZ(tile); }

Foundation GetFoundation_Town(TileIndex tile, Slope tileh)
{
	if (tileh == SLOPE_FLAT) return FOUNDATION_NONE;
	// An empty answer does not equal 0, so a house without an add-on's opinion gets its levelled
	// foundation.
	return AskAddOn(tile, CBID_HOUSE_DRAW_FOUNDATIONS) == 0 ? FOUNDATION_NONE : FOUNDATION_LEVELED;
}

/** Whether the house stays where it is when the land below changes. */
bool CanStandOn(TileIndex tile, unsigned z_new, Slope tileh_new)
{
	HouseID north = GetHouseType(tile);
	// Changes the ID in place to that of the north part, whose flags hold for the whole building.
	GetHouseNorthPart(north);
	if ((HouseSpec::Get(north)->building_flags & BUILDING_NEEDS_FLAT_LAND) != 0 || IsSteepSlope(tileh_new))
		return false;
	// The top of the tile must keep its height, as the house stands on it. If the old top is z,
	// flat land passes with z_new equal to z, and a slope with z_new one TILE_HEIGHT lower. Steep
	// slopes rise further and were refused above.
	if (z_new + (tileh_new == SLOPE_FLAT ? 0 : TILE_HEIGHT) != GetTileMaxZ(tile)) return false;
	return AskAddOn(tile, CBID_HOUSE_AUTOSLOPE).value_or(0) == 0;
}

CommandCost TerraformTile_Town(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	// A house that stays costs a foundation and nothing on the map changes here; otherwise the
	// tile is cleared under the same flags, with all the checks of ClearTile_Town.
	if (AutoslopeEnabled() && CanStandOn(tile, z_new, tileh_new)) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* Clearing. */

CommandCost ClearTile_Town(TileIndex tile, DoCommandFlag flags)
{
	if ((flags & DCF_NO_STRUCTURES) != 0) return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	if (!CanDeleteHouse(tile)) return CMD_ERROR;

	Town *t = Town::GetByTile(tile);
	const HouseSpec *spec = GetSpec(tile);
	// The rating is checked before it is lowered, so a refusal leaves it as it was.
	const CommandCost allowed = CheckTownRating(flags, t, spec->remove_rating_decrease);
	if (allowed.Failed()) return allowed;

	ChangeTownRating(t, -spec->remove_rating_decrease, RATING_MINIMUM, flags);
	if ((flags & DCF_EXECUTE) != 0) ClearTownHouse(t, tile);
	// The spec was fetched before clearing and belongs to the house type. Asking for it by tile
	// here would fail, since the house may be gone.
	return CommandCost(EXPENSES_CONSTRUCTION, spec->GetRemovalCost());
}

/* Cargo. */

void AddAcceptedCargo_Town(TileIndex tile, CargoArray &acceptance, uint32_t *always_accepted)
{
	const HouseSpec *spec = GetSpec(tile);
	CargoID cargos[HOUSE_NUM_CARGOS];
	std::copy(std::begin(spec->accepts_cargo), std::end(spec->accepts_cargo), cargos);
	// Amounts are added, so two slots with the same cargo count together. Unused slots and zero
	// amounts leave no bit in always_accepted.
	const auto accept = [&](CargoID cargo, unsigned eighths) {
		if (cargo == INVALID_CARGO || eighths == 0) return;
		acceptance[cargo] += eighths;
		SetBit(*always_accepted, cargo);
	};

	// The types must be settled before the amounts, which refer to them by slot. Five bits name
	// the cargo of a slot: 0x0443 gives 3, 2 and 1, which the add-on's own translation turns into
	// cargos.
	if (const std::optional<uint16_t> types = AskAddOn(tile, CBID_HOUSE_ACCEPT_CARGO)) {
		for (unsigned i = 0; i < HOUSE_NUM_CARGOS; i++) {
			cargos[i] = GetCargoTranslation(GB(*types, i * 5, 5), spec->addon.file);
		}
	}

	// Four bits hold the eighths of a slot: 0x0148 gives 8, 4 and 1. Outside the temperate
	// climate, bit 12 turns the third amount into food, whatever its slot says.
	if (const std::optional<uint16_t> amounts = AskAddOn(tile, CBID_HOUSE_CARGO_ACCEPTANCE)) {
		const bool food = GetClimate() != CLIMATE_TEMPERATE && HasBit(*amounts, 12);
		accept(cargos[0], GB(*amounts, 0, 4));
		accept(cargos[1], GB(*amounts, 4, 4));
		accept(food ? CARGO_FOOD : cargos[2], GB(*amounts, 8, 4));
		return;
	}
	for (unsigned i = 0; i < HOUSE_NUM_CARGOS; i++) accept(cargos[i], spec->cargo_acceptance[i]);
}

/** Calls produce(cargo, amount) for all that an add-on lets a house produce. */
template <class F>
void ForEachAddOnCargo(TileIndex tile, uint32_t random_bits, F &&produce)
{
	// Also stands in for an empty answer, so a house whose add-on is silent ends the loop at once.
	constexpr uint16_t NOTHING_MORE = 0x20FF;
	// The add-on is asked with a rising index and the same random bits until it has no more; the
	// bound ends the loop for one that never says so.
	for (unsigned i = 0; i < 256; i++) {
		const uint16_t answer = AskAddOn(tile, CBID_HOUSE_PRODUCE_CARGO, i, random_bits).value_or(NOTHING_MORE);
		if (answer == NOTHING_MORE) return;
		// Bits 8 to 14 are the cargo and the low byte is the amount: 0x0510 is 16 of the add-on's
		// cargo 5. An unknown cargo is skipped, and the next index is still asked.
		const CargoID cargo = GetCargoTranslation(GB(answer, 8, 7), GetSpec(tile)->addon.file);
		if (cargo != INVALID_CARGO) produce(cargo, GB(answer, 0, 8));
	}
}

void AddProducedCargo_Town(TileIndex tile, CargoArray &produced)
{
	const HouseSpec *spec = GetSpec(tile);
	if (spec->addon.Answers(CBID_HOUSE_PRODUCE_CARGO)) {
		// Counts kinds of cargo, not amounts, so even an answer with amount 0 adds one.
		ForEachAddOnCargo(tile, 0, [&](CargoID cargo, unsigned) { produced[cargo]++; });
		return;
	}
	if (spec->population > 0) produced[CARGO_PASSENGERS]++;
	if (spec->mail_generation > 0) produced[CARGO_MAIL]++;
}

/** Hands over what a house produces in this tile loop, and counts it for its town. */
void ProduceCargo(Town *t, TileIndex tile, uint32_t r)
{
	StationFinder stations(TileArea(tile, 1, 1));
	const auto move = [&](CargoID cargo, unsigned amount, TownEffect effect) {
		const unsigned moved = MoveGoodsToStation(cargo, amount, ST_TOWN, t->index, stations.GetStations());
		// The whole amount counts as produced, even where stations took less or nothing.
		if (effect == TE_PASSENGERS) {
			t->pass_produced += amount;
			t->pass_moved += moved;
		} else if (effect == TE_MAIL) {
			t->mail_produced += amount;
			t->mail_moved += moved;
		}
	};

	const HouseSpec *spec = GetSpec(tile);
	if (spec->addon.Answers(CBID_HOUSE_PRODUCE_CARGO)) {
		ForEachAddOnCargo(tile, r, [&](CargoID cargo, unsigned amount) {
			if (amount > 0) move(cargo, amount, CargoSpec::Get(cargo)->town_effect);
		});
		return;
	}
	const unsigned share = _economy.IsRecession() ? 16 : 8;
	// The low byte decides both whether and how much. With a population of 100, a byte of 50 gives
	// 50 / 8 + 1 = 7 passengers, or 4 in a recession; a byte of 100 or more gives none. Mail does
	// the same with the next byte.
	if (GB(r, 0, 8) < spec->population) move(CARGO_PASSENGERS, GB(r, 0, 8) / share + 1, TE_PASSENGERS);
	if (GB(r, 8, 8) < spec->mail_generation) move(CARGO_MAIL, GB(r, 8, 8) / share + 1, TE_MAIL);
}

/* The tile loop. */

/** Builds on at all tiles of a building. */
void BuildOn(TileIndex north) { ForEachHouseTile(north, GetSpec(north)->building_flags, MakeSingleHouseBigger); }

/** Now and then a growing town wants something new in place of a house. */
void ReplaceHouse(Town *t, TileIndex tile, uint32_t r)
{
	constexpr unsigned SHORTEST_WAIT = 192;
	constexpr unsigned CHANCE_OF_A_GAP = 12; // of 256

	const HouseSpec *spec = GetSpec(tile);
	// The size flag is set on the north tile, so a building of several tiles is considered once
	// per round.
	if ((spec->building_flags & BUILDING_HAS_SIZE) == 0 || !t->IsGrowing() || !CanDeleteHouse(tile)) return;
	// The order matters: the countdown falls just for houses that passed all the tests before it,
	// old enough ones included.
	if (GetHouseAge(tile) < spec->minimum_life || --t->rebuild_countdown != 0) return;

	// The next wait is 192 to 447 such houses.
	t->rebuild_countdown = static_cast<uint16_t>(GB(r, 16, 8) + SHORTEST_WAIT);
	const auto zones = t->zone_radius_sq;
	ClearTownHouse(t, tile);
	// On a gap the zones stay as ClearTownHouse left them.
	if (GB(r, 24, 8) < CHANCE_OF_A_GAP) return;
	t->zone_radius_sq = zones; // a house less for a moment must not push the place out of its zone
	BuildTownHouse(t, tile);
	// Puts the zones back in line with the number of houses after the borrowed ones.
	UpdateTownRadius(t);
}

void TileLoop_Town(TileIndex tile)
{
	const HouseID house = GetHouseType(tile);
	if (house >= NEW_HOUSE_OFFSET && !NewHouseTileLoop(tile)) return;
	const BuildingFlags flags = HouseSpec::Get(house)->building_flags;
	if (!IsHouseCompleted(tile)) {
		// Tiles without the size flag wait for their north tile, so that all parts of a building
		// advance together.
		if ((flags & BUILDING_HAS_SIZE) != 0) BuildOn(tile);
		return;
	}
	if (house < NEW_HOUSE_OFFSET && (flags & BUILDING_ANIMATED) != 0 && !LiftHasDestination(tile) && Chance16(1, 2)) {
		AddAnimatedTile(tile);
	}

	// One draw serves the whole visit: the low two bytes for passengers and mail, the third for
	// the next wait, the highest for the gap.
	const uint32_t r = Random();
	Town *t = Town::GetByTile(tile);
	ProduceCargo(t, tile, r);
	_current_company = OWNER_TOWN;
	// Comes after the cargo because the house may be gone afterwards; clearing and building are
	// done in the town's name.
	ReplaceHouse(t, tile, r);
	_current_company = OWNER_NONE; // whoever acted before: the next tile is visited for nobody
}

/* The lift. */

/** Some floor but the first, and not the one where the lift is. */
unsigned DrawLiftDestination(TileIndex tile, unsigned steps)
{
	constexpr unsigned FLOORS = 7;
	for (;;) {
		const unsigned floor = RandomRange(FLOORS);
		// At most two of the seven floors are refused, so the loop finds one. With 6 steps per
		// floor, position 12 rules out floor 2.
		if (floor != 1 && floor * steps != GetLiftPosition(tile)) return floor;
	}
}

void AnimateTile_Town(TileIndex tile)
{
	constexpr unsigned TICKS_PER_STEP = 4;
	constexpr unsigned STEPS_PER_FLOOR = 6;

	const HouseID house = GetHouseType(tile);
	if (house >= NEW_HOUSE_OFFSET) {
		AnimateNewHouseTile(tile);
		return;
	}
	// Add-on houses were handled above and are not held to this pace.
	if (_tick_counter % TICKS_PER_STEP != 0) return;
	// The tile may still be on the list although its present house has no lift.
	if ((HouseSpec::Get(house)->building_flags & BUILDING_ANIMATED) == 0) {
		DeleteAnimatedTile(tile);
		return;
	}

	if (!LiftHasDestination(tile)) SetLiftDestination(tile, DrawLiftDestination(tile, STEPS_PER_FLOOR));
	const unsigned destination = GetLiftDestination(tile) * STEPS_PER_FLOOR;
	// One step towards the goal: from 0 to floor 3 takes 18 steps, or 72 ticks. The drawn floor
	// differs from the position, so the lift does not overshoot.
	const unsigned position = GetLiftPosition(tile) + (GetLiftPosition(tile) < destination ? 1 : -1);
	SetLiftPosition(tile, position);
	if (position == destination) {
		HaltLift(tile);
		DeleteAnimatedTile(tile);
	}
	MarkTileDirtyByTile(tile);
}

/* What others see. */

void GetTileDesc_Town(TileIndex tile, TileDesc *td)
{
	const HouseSpec *spec = GetSpec(tile);
	const bool completed = IsHouseCompleted(tile);
	const StringID name = GetTextOfAnswer(spec->addon.file, AskAddOn(tile, CBID_HOUSE_CUSTOM_NAME, completed))
							  .value_or(spec->building_name);
	td->grf_name = GetAddonName(spec->addon.file);
	td->text = completed ? name : TXT_LAND_TILE_UNDER_CONSTRUCTION;
	// The text for a building site takes the name as its parameter.
	if (!completed) td->text_params[0] = name;
	td->owners[0] = OWNER_TOWN;
}

TrackStatus GetTileTrackStatus_Town(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

void ChangeTileOwner_Town(TileIndex, Owner, Owner) {} // they belong to their town

} // namespace

// A const object is local to its file unless declared extern. The table is how other files reach
// the handlers above.
extern const TileTypeProcs _tile_type_town_procs = {
	.draw_tile = DrawTile_Town,
	.get_slope_z = GetSlopeZ_Town,
	.clear_tile = ClearTile_Town,
	.add_accepted_cargo = AddAcceptedCargo_Town,
	.get_tile_desc = GetTileDesc_Town,
	.get_tile_track_status = GetTileTrackStatus_Town,
	.click_tile = nullptr,
	.animate_tile = AnimateTile_Town,
	.tile_loop = TileLoop_Town,
	.change_tile_owner = ChangeTileOwner_Town,
	.add_produced_cargo = AddProducedCargo_Town,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Town,
	.terraform_tile = TerraformTile_Town,
};
