/**
 * Road tiles: streets, level crossings and depots, as the rest of the game sees them.
 *
 * Streets live: near towns they get pavements, lamps and trees, and now and then they are dug up. Invariant: on a tile
 * with road works nobody drives.
 */
#include "road/road_tile.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/autoslope.h"
#include "map/bridge_map.h"
#include "map/land.h"
#include "map/snow_line.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/depot.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_stop.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

/* The ground. */

static Foundation GetFoundation_Road(TileIndex tile, Slope tileh)
{
	// Road and tram share one surface, so the pieces of both decide on the foundation together.
	// Crossings and depots have to be level and get a levelled foundation on every slope that
	// isn't flat.
	if (IsNormalRoad(tile)) return GetRoadFoundation(tileh, GetAllRoadBits(tile));
	return tileh == SLOPE_FLAT ? FOUNDATION_NONE : FOUNDATION_LEVELED;
}

static unsigned GetSlopeZ_Road(TileIndex tile, unsigned x, unsigned y)
{
	unsigned z;
	// This is the slope with the foundation applied, and z is set to match, so heights follow the
	// surface of the road and not the bare land.
	const Slope tileh = GetFoundationSlope(tile, &z);
	return z + GetPartialZ(x % TILE_SIZE, y % TILE_SIZE, tileh);
}

bool CanCrossingLieOnSlope(Slope tileh)
{
	// Bit n stands for slope n, with the corners counted as W 1, S 2, E 4 and N 8. W and E raised
	// give 5, whose bit is set; W and S give 3, whose bit is not, so a crossing can't lie on a
	// plain incline.
	constexpr uint32_t LEVELLED_SLOPES = 0x6CA1; // flat, two opposite corners up, or three
	return HasBit(LEVELLED_SLOPES, tileh);
}

/** Whether the way stays where it is while the land under it changes. */
static bool CanRoadStay(TileIndex tile, unsigned z_new, Slope tileh_new)
{
	unsigned z_old;
	Slope tileh_old = GetTileSlope(tile, &z_old);
	if (!IsNormalRoad(tile)) {
		if (IsSteepSlope(tileh_new)) return false;
		// A levelled foundation puts the surface at the highest corner, one step above z_new on a
		// slope that is neither flat nor steep. It must equal the old top, or the crossing or
		// depot would move up or down.
		const unsigned top = z_new + (tileh_new == SLOPE_FLAT ? 0 : TILE_HEIGHT);
		if (top != GetTileMaxZ(tile)) return false;
		if (IsLevelCrossing(tile)) return CanCrossingLieOnSlope(tileh_new);
		// At least one corner at the exit's edge must be raised, or the depot would open onto a
		// drop along its whole front.
		return tileh_new == SLOPE_FLAT || (InclinedSlope(GetRoadDepotDirection(tile)) & tileh_new) != SLOPE_FLAT;
	}

	const RoadBits pieces = GetAllRoadBits(tile);
	RoadBits grown = pieces;
	// The pieces are tried as if newly built. CheckRoadSlope may add opposite pieces to get a
	// straight road: with W raised, a lone piece 8 grows to 10. That differs from what lies here,
	// so this change of land is refused.
	if (CheckRoadSlope(tileh_new, &grown, ROAD_NONE, ROAD_NONE).Failed() || grown != pieces) return false;
	// Each call also changes the slope it is given to that of the surface on the foundation. The
	// land may differ as long as height and slope of the surface come out the same.
	z_old += ApplyFoundationToSlope(GetRoadFoundation(tileh_old, pieces), &tileh_old);
	z_new += ApplyFoundationToSlope(GetRoadFoundation(tileh_new, pieces), &tileh_new);
	return z_old == z_new && tileh_old == tileh_new;
}

static CommandCost TerraformTile_Road(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	if (CanBuildOnSlopes() && AutoslopeEnabled() && CanRoadStay(tile, z_new, tileh_new)) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* Clearing. */

static CommandCost ClearStreet(TileIndex tile, DoCommandFlag flags)
{
	const RoadBits road = GetRoadBits(tile, ROADTYPE_ROAD);
	// A lone road piece without trams doesn't count as a structure and may go even under
	// DCF_NO_STRUCTURES.
	const bool single_piece = CountBits(static_cast<uint8_t>(road)) == 1 && !HasTileRoadType(tile, ROADTYPE_TRAM);
	if ((flags & DCF_NO_STRUCTURES) != 0 && !single_piece) return CommandCost(TXT_ERROR_REMOVE_ROAD_FIRST);

	CommandCost total(EXPENSES_CONSTRUCTION);
	// Read before the loop, so that what a removal does to the tile can't change which types are
	// still to go.
	const RoadTypes types = GetRoadTypes(tile);
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
		if (!HasRoadType(types, rt)) continue;
		total.AddCost(RemoveRoad(tile, flags, GetRoadBits(tile, rt), rt, true));
		if (total.Failed()) return total;
	}
	return total;
}

/** Trams go first, since they can't cross without a road. */
static CommandCost ClearCrossing(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_STRUCTURES) return CommandCost(TXT_ERROR_REMOVE_ROAD_FIRST);

	CommandCost total(EXPENSES_CONSTRUCTION);
	const RoadTypes types = GetRoadTypes(tile);
	const RoadBits pieces = GetCrossingRoadBits(tile);
	for (RoadType rt : {ROADTYPE_TRAM, ROADTYPE_ROAD}) {
		if (!HasRoadType(types, rt)) continue;
		// A trial without DCF_EXECUTE leaves the trams in place. With crossing_check the road
		// would then be refused because of trams that are to go as well, so it is false here.
		total.AddCost(RemoveRoad(tile, flags, pieces, rt, false));
		if (total.Failed()) return total;
	}
	// What remains now is cleared by a second command. A trial must not issue it: the crossing
	// would still be there, and the command would lead back into this function.
	if (flags & DCF_EXECUTE) DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	return total;
}

static CommandCost ClearRoadDepot(TileIndex tile, DoCommandFlag flags)
{
	if (flags & DCF_NO_STRUCTURES) return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	// Water may take a depot whoever owns it, but a vehicle on the tile still prevents that.
	const CommandCost owned = _current_company == OWNER_WATER ? CommandCost() : CheckTileOwnership(tile);
	if (owned.Failed()) return owned;
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	if (flags & DCF_EXECUTE) {
		// The depot is looked up by its tile, so it has to go while the tile still is a depot.
		Depot::GetByTile(tile)->Destroy();
		DoClearSquare(tile);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_DEPOT_CLEAR]);
}

static CommandCost ClearTile_Road(TileIndex tile, DoCommandFlag flags)
{
	switch (GetRoadTileType(tile)) {
		case ROAD_TILE_NORMAL: return ClearStreet(tile, flags);
		case ROAD_TILE_CROSSING: return ClearCrossing(tile, flags);
		default: return ClearRoadDepot(tile, flags);
	}
}

/* What others see. */

static StringID GetNameOfRoad(TileIndex tile)
{
	if (IsLevelCrossing(tile)) return TXT_LAND_TILE_LEVEL_CROSSING;
	if (IsRoadDepot(tile)) return TXT_LAND_TILE_ROAD_DEPOT;
	// A street with trams alone is a tramway whatever stands beside it. Roadsides without a name
	// of their own, such as those of road works, fall through to the plain road.
	if (!HasTileRoadType(tile, ROADTYPE_ROAD)) return TXT_LAND_TILE_TRAMWAY;
	switch (GetRoadside(tile)) {
		case ROADSIDE_STREET_LIGHTS: return TXT_LAND_TILE_ROAD_LIGHTS;
		case ROADSIDE_TREES: return TXT_LAND_TILE_ROAD_TREES;
		default: return TXT_LAND_TILE_ROAD;
	}
}

static void GetTileDesc_Road(TileIndex tile, TileDesc *td)
{
	td->text = GetNameOfRoad(tile);
	if (IsLevelCrossing(tile)) td->rail_speed = GetRailTypeInfo(GetRailType(tile))->speed_limit;
	td->owners[0] = GetTileOwner(tile);
	if (IsRoadDepot(tile)) return;

	const struct {
		bool exists;
		Owner owner;
		StringID label;
	} PARTS[] = {
		{IsLevelCrossing(tile), GetTileOwner(tile), TXT_LAND_INFO_RAIL_OWNER},
		{HasTileRoadType(tile, ROADTYPE_ROAD), GetRoadOwner(tile, ROADTYPE_ROAD), TXT_LAND_INFO_ROAD_OWNER},
		{HasTileRoadType(tile, ROADTYPE_TRAM), GetRoadOwner(tile, ROADTYPE_TRAM), TXT_LAND_INFO_TRAM_OWNER},
	};
	Owner first = INVALID_OWNER;
	bool several = false;
	for (const auto &part : PARTS) {
		if (!part.exists) continue;
		// Comparing each part with the one before is enough: if no neighbours in the list differ,
		// all owners are the same. Once set, the flag stays set.
		several |= first != INVALID_OWNER && first != part.owner;
		first = part.owner;
	}
	td->owners[0] = first;
	// With one owner for everything, slot 0 is all that is needed. Otherwise each part keeps its
	// own slot: a street with road of company 1 and trams of company 2 gets INVALID_OWNER, 1 and
	// 2, the first without a label as there are no rails.
	for (unsigned i = 0; i < std::size(PARTS) && several; i++) {
		td->owners[i] = PARTS[i].exists ? PARTS[i].owner : INVALID_OWNER;
		td->owner_labels[i] = PARTS[i].exists ? PARTS[i].label : 0;
	}
}

void DescribeRoadOwners(TileIndex tile, TileDesc *td)
{
	static constexpr StringID LABELS[ROADTYPE_END] = {TXT_LAND_INFO_ROAD_OWNER, TXT_LAND_INFO_TRAM_OWNER};
	const auto is_of_others = [tile](RoadType rt) {
		return HasTileRoadType(tile, rt) && GetRoadOwner(tile, rt) != GetTileOwner(tile);
	};
	if (!is_of_others(ROADTYPE_ROAD) && !is_of_others(ROADTYPE_TRAM)) return;

	// Slot 0 keeps the owner of the whole tile. The types follow without gaps, so trams alone take
	// slot 1, and a type that belongs to the tile's owner is listed too once the other one
	// doesn't.
	unsigned slot = 1;
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
		if (!HasTileRoadType(tile, rt)) continue;
		td->owners[slot] = GetRoadOwner(tile, rt);
		td->owner_labels[slot] = LABELS[rt];
		slot++;
	}
}

static bool ClickTile_Road(TileIndex tile)
{
	if (!IsRoadDepot(tile)) return false;
	ShowDepotWindow(tile, VEH_ROAD);
	return true;
}

/* Ways for vehicles. */

/** The tracks on a street by its pieces. */
static constexpr uint8_t _road_trackbits[] = {
	TRACK_BIT_NONE,
	TRACK_BIT_NONE,
	TRACK_BIT_NONE,
	TRACK_BIT_LEFT,
	TRACK_BIT_NONE,
	TRACK_BIT_Y,
	TRACK_BIT_LOWER,
	TRACK_BIT_Y | TRACK_BIT_LOWER | TRACK_BIT_LEFT,
	TRACK_BIT_NONE,
	TRACK_BIT_UPPER,
	TRACK_BIT_X,
	TRACK_BIT_X | TRACK_BIT_UPPER | TRACK_BIT_LEFT,
	TRACK_BIT_RIGHT,
	TRACK_BIT_Y | TRACK_BIT_UPPER | TRACK_BIT_RIGHT,
	TRACK_BIT_X | TRACK_BIT_LOWER | TRACK_BIT_RIGHT,
	TRACK_BIT_ALL,
};

static TrackStatus GetStreetStatus(TileIndex tile, RoadTypes types, DiagDirection side)
{
	/* By what is closed: times a set of tracks, the trackdirs that are open. */
	static constexpr uint16_t drd_to_multiplier[] = {0x101, 0x100, 0x001, 0};

	const RoadType rt = HasRoadType(types, ROADTYPE_ROAD) ? ROADTYPE_ROAD : ROADTYPE_TRAM;
	const RoadBits pieces = GetRoadBits(tile, rt);
	// Road works close the street to everybody, which keeps the invariant after they have begun. A
	// given side must have a piece of its own; INVALID_DIAGDIR asks for the ways from all sides.
	if (HasRoadWorks(tile) || (side != INVALID_DIAGDIR && (pieces & DiagDirToRoadBits(side)) == ROAD_NONE)) return 0;
	// The multiplier copies the set of tracks into the low byte, the high byte, both or neither:
	// tracks 0x01 give 0x101 on an open street, 0x100 in state 1, 0x001 in state 2 and 0 in state
	// 3. Trams ignore closed ways.
	return _road_trackbits[pieces] * drd_to_multiplier[rt == ROADTYPE_TRAM ? ONEWAY_NONE : GetOneWayState(tile)];
}

static TrackStatus GetCrossingStatus(TileIndex tile, DiagDirection side)
{
	const Axis axis = GetCrossingRoadAxis(tile);
	if (side != INVALID_DIAGDIR && DiagDirToAxis(side) != axis) return 0;
	const TrackdirBits ways = TrackToTrackdirBits(AxisToTrack(axis));
	// Barriers don't take the ways out of the first set; they are repeated in the second set while
	// the crossing is barred.
	return CombineTrackStatus(ways, IsCrossingBarred(tile) ? ways : TRACKDIR_BIT_NONE);
}

static TrackStatus GetTileTrackStatus_Road(TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side)
{
	if (mode == TRANSPORT_RAIL && IsLevelCrossing(tile)) {
		return CombineTrackStatus(TrackToTrackdirBits(GetCrossingRailTrack(tile)), TRACKDIR_BIT_NONE);
	}
	// For roads, sub_mode is a set of road types, and one of them on the tile is enough to go on.
	if (mode != TRANSPORT_ROAD || (GetRoadTypes(tile) & sub_mode) == 0) return 0;

	switch (GetRoadTileType(tile)) {
		case ROAD_TILE_NORMAL: return GetStreetStatus(tile, static_cast<RoadTypes>(sub_mode), side);
		case ROAD_TILE_CROSSING: return GetCrossingStatus(tile, side);
		default: {
			const DiagDirection exit = GetRoadDepotDirection(tile);
			if (side != INVALID_DIAGDIR && side != exit) return 0;
			return CombineTrackStatus(TrackToTrackdirBits(DiagDirToDiagTrack(exit)), TRACKDIR_BIT_NONE);
		}
	}
}

/** A road vehicle drives into a depot part by part, each at the same place. */
static uint32_t VehicleEnter_Road(Vehicle *v, TileIndex tile, int, int)
{
	constexpr uint8_t FRAME_INSIDE = 11;
	RoadVehicle *rv = RoadVehicle::From(v);
	if (rv == nullptr || !IsRoadDepot(tile) || rv->frame != FRAME_INSIDE) return VETS_CONTINUE;
	// A vehicle on its way out has the opposite trackdir. Without this check it would be put back
	// into the depot at the same frame.
	if (rv->drive_state != DiagDirToDiagTrackdir(ReverseDiagDir(GetRoadDepotDirection(tile)))) return VETS_CONTINUE;

	rv->drive_state = RVS_IN_DEPOT;
	rv->status |= VS_HIDDEN;
	// Turned round already, so that the part faces the exit when it leaves.
	rv->direction = ReverseDir(rv->direction);
	rv->tile = tile;
	// The parts arrive one after another, so the vehicle as a whole has entered when its last part
	// has, and the depot is told of its first part then.
	if (rv->Next() == nullptr) VehicleEnterDepot(rv->First());
	InvalidateWindowData(WCL_VEHICLE_DEPOT, tile);
	return VETS_ENTERED_WORMHOLE;
}

/* Time goes by. */

/** Of a bridge, the upper end of its ramp counts. */
static bool ReachesSnow(TileIndex tile)
{
	const bool is_ramp = IsTileType(tile, MP_TUNNELBRIDGE) && IsBridge(tile);
	return (is_ramp ? GetTileMaxZ(tile) : GetTileZ(tile)) > GetSnowLine();
}

void UpdateSnowOrDesert(TileIndex tile)
{
	const bool covered = IsOnSnowOrDesert(tile);
	switch (GetClimate()) {
		case CLIMATE_ARCTIC:
			// Arctic snow comes and goes with the snow line, so any mismatch is put right. In the
			// tropics a tile is covered once and stays so.
			if (covered == ReachesSnow(tile)) return;
			break;
		case CLIMATE_TROPIC:
			if (covered || GetTropicZone(tile) != TROPICZONE_DESERT) return;
			break;
		default: return;
	}
	// Whoever gets here has the wrong state, so flipping it is right for snow and desert alike.
	SetOnSnowOrDesert(tile, !covered);
	MarkTileDirtyByTile(tile);
}

static void ContinueRoadWorks(TileIndex tile)
{
	// The counter starts at 0 and the works end when it reaches 15, thus on the fifteenth visit.
	if (!IncreaseRoadWorksCounter(tile)) return;

	// The works end before pieces are removed, while the tile is certain to be a street whose
	// roadside and counter can be written.
	TerminateRoadWorks(tile);
	if (_settings_game.economy.mod_road_rebuild) {
		const RoadBits pieces = GetRoadBits(tile, ROADTYPE_ROAD);
		// Pieces that join nothing beyond their edge: of pieces 11, where CleanUpRoadBits leaves
		// 10, piece 1 is useless. Tram pieces are left alone.
		const RoadBits useless = pieces & ~CleanUpRoadBits(tile, pieces);
		const DoCommandFlag flags = DCF_EXECUTE | DCF_NO_STRUCTURES | DCF_NO_WATER;
		if (useless != ROAD_NONE) RemoveRoad(tile, flags, useless, ROADTYPE_ROAD, true);
	}
	MarkTileDirtyByTile(tile);
}

/** Digs the road up, when somebody pays the town for it and the dice agree. */
static bool TryStartRoadWorks(TileIndex tile, const Town *t, unsigned zone)
{
	constexpr unsigned NEAR_CENTRE = 7;
	constexpr int MIDDLE = TILE_SIZE / 2 - 1;
	if (t->road_works_months == 0) return false;
	// Zone 0 is also what a tile outside all zones gets, so there the distance to the centre
	// decides.
	if (zone == 0 && DistanceManhattan(t->centre_tile, tile) > NEAR_CENTRE) return false;
	if (!IsNormalRoad(tile) || CountBits(static_cast<uint8_t>(GetAllRoadBits(tile))) <= 1) return false;
	// Works begin on an empty tile; from then on GetStreetStatus offers no ways onto it.
	if (GetFoundationSlope(tile) != SLOPE_FLAT || EnsureNoVehicleOnGround(tile).Failed()) return false;
	// The dice come last, so a random number is drawn just for roads that qualify. Moving this
	// line would change the random numbers that everything later gets.
	if (!Chance16(1, 40)) return false;

	StartRoadWorks(tile);
	SndPlayTileFx(SND_ROAD_WORKS, tile);
	CreateEffectVehicleAbove(TileX(tile) * TILE_SIZE + MIDDLE, TileY(tile) * TILE_SIZE + MIDDLE, 0, EV_BULLDOZER);
	MarkTileDirtyByTile(tile);
	return true;
}

namespace {

/** What stands beside a road in a zone, and what comes before it. */
struct RoadsideOfZone {
	// Once reached, the roadside stays like this while the zone is the same.
	Roadside final;
	// The step from bare ground; equal to the final one where no step between is needed.
	Roadside before;
};

} // namespace

// Indexed by the zone from GetTownRadiusGroup. Lamps are put up on a finished pavement, hence the
// different first step in the last row.
static constexpr RoadsideOfZone _town_road_types[NUM_HOUSE_ZONES] = {
	{ROADSIDE_GRASS, ROADSIDE_GRASS},
	{ROADSIDE_PAVED, ROADSIDE_PAVED},
	{ROADSIDE_PAVED, ROADSIDE_PAVED},
	{ROADSIDE_TREES, ROADSIDE_TREES},
	{ROADSIDE_STREET_LIGHTS, ROADSIDE_PAVED},
};
// No trees here; lamps begin at zone 2 instead of 4.
static constexpr RoadsideOfZone _town_road_types_2[NUM_HOUSE_ZONES] = {
	// toyland
	{ROADSIDE_GRASS, ROADSIDE_GRASS},
	{ROADSIDE_PAVED, ROADSIDE_PAVED},
	{ROADSIDE_STREET_LIGHTS, ROADSIDE_PAVED},
	{ROADSIDE_STREET_LIGHTS, ROADSIDE_PAVED},
	{ROADSIDE_STREET_LIGHTS, ROADSIDE_PAVED},
};

static void DevelopRoadside(TileIndex tile, unsigned zone)
{
	const bool toyland = GetClimate() == CLIMATE_TOYLAND;
	const RoadsideOfZone &wanted = (toyland ? _town_road_types_2 : _town_road_types)[zone];
	const Roadside now = GetRoadside(tile);
	if (now == wanted.final) return;

	if (now == wanted.before) {
		SetRoadside(tile, wanted.final);
	} else {
		// One step a visit, and a roadside that doesn't fit is torn up first. In zone 4 outside
		// toyland, grass becomes barren, then paved, then gets street lights, which takes three
		// visits.
		SetRoadside(tile, now == ROADSIDE_BARREN ? wanted.before : ROADSIDE_BARREN);
	}
	MarkTileDirtyByTile(tile);
}

static void TileLoop_Road(TileIndex tile)
{
	UpdateSnowOrDesert(tile);
	if (IsRoadDepot(tile)) return;
	if (HasRoadWorks(tile)) {
		ContinueRoadWorks(tile);
		// The roadside value also tells that works are going on. DevelopRoadside would replace it
		// and so end them early, which is why it is skipped here and after works have just begun.
		return;
	}
	const Town *t = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	const unsigned zone = t == nullptr ? 0 : GetTownRadiusGroup(t, tile);
	if (t != nullptr && TryStartRoadWorks(tile, t, zone)) return;
	DevelopRoadside(tile, zone);
}

/* Owners. */

static void ChangeTileOwner_Road(TileIndex tile, Owner old_owner, Owner new_owner)
{
	const bool nobody_follows = new_owner == INVALID_OWNER;
	const DoCommandFlag flags = DCF_EXECUTE | DCF_NO_PAYMENT;
	if (IsRoadDepot(tile) && nobody_follows) {
		// The depot goes as a whole, so there are no owners left to change afterwards.
		if (IsTileOwner(tile, old_owner)) DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
		return;
	}

	/* Also of a type that isn't there, whose owner can be that of the whole tile. */
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
		if (GetRoadOwner(tile, rt) == old_owner) SetRoadOwner(tile, rt, nobody_follows ? OWNER_NONE : new_owner);
	}
	// On a street the tile's owner is the road's owner, in the same byte, and the loop has dealt
	// with it. Crossings and depots keep the two apart.
	if (IsNormalRoad(tile) || !IsTileOwner(tile, old_owner)) return;
	if (nobody_follows) {
		// Depots without a successor have returned above, so this is a crossing whose rails lose
		// their owner. The rails are taken out and the road can stay for its own owners.
		DoCommand(tile, TrackPiece{GetCrossingRailTrack(tile)}, flags, CMD_REMOVE_SINGLE_RAIL);
	} else {
		SetTileOwner(tile, new_owner);
	}
}

// A const object is local to its source file by default, so extern is needed for the table to be
// reached from elsewhere. The entries must stay in the order in which TileTypeProcs declares them.
extern const TileTypeProcs _tile_type_road_procs = {
	.draw_tile = DrawTile_Road,
	.get_slope_z = GetSlopeZ_Road,
	.clear_tile = ClearTile_Road,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Road,
	.get_tile_track_status = GetTileTrackStatus_Road,
	.click_tile = ClickTile_Road,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Road,
	.change_tile_owner = ChangeTileOwner_Road,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = VehicleEnter_Road,
	.get_foundation = GetFoundation_Road,
	.terraform_tile = TerraformTile_Road,
};
