/**
 * Flying saucers: a small one that hunts a road vehicle, and a big one that lands on rails until a fighter shoots it.
 *
 * Invariant: the road vehicle and the saucer that somebody is after exist; who goes first releases its hunter.
 */
#include <cstdlib>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "rail/rail_map.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/disaster/steps.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_move.h"

namespace {

// Sends a saucer to a handful of places with Roam and then gives it a target: ChooseRoadVehicle
// for the small one, FindPlayersRails for the big one. Both share these stages, but in the second
// one dest_tile is a vehicle index for the small saucer and still a tile for the big one. Hunt
// follows and wrecks the road vehicle. Land brings the big saucer down, stops the traffic around
// it and calls a fighter, which has stages 0 and 1 of its own, destroys the saucer and bombs the
// ground.
enum Stage : uint16_t {
	ROAMS,
	HUNTS, ///< or looks for rails to land on
	SITS,
};

TileIndex GetCentreOfMap() { return TileXY(MapSizeX() / 2, MapSizeY() / 2); }

/** Visits some places; true when it has seen enough of them. */
bool Roam(DisasterVehicle *v)
{
	constexpr int PLACES = 6;
	const int x = TileX(v->dest_tile) * TILE_SIZE;
	const int y = TileY(v->dest_tile) * TILE_SIZE;
	// Less than a tile away counts as arrived, since steps and turns may not meet the exact point.
	if (GetDistance(v, x, y) >= static_cast<int>(TILE_SIZE)) {
		MoveOneStepTowards(v, x, y);
		return false;
	}
	v->age++;
	// Age counts the places here: the centre of the map, where a new saucer heads first, and five
	// random ones.
	if (v->age >= PLACES) return true;
	v->dest_tile = RandomTile();
	return false;
}

/* The small one. */

bool ChooseRoadVehicle(DisasterVehicle *v)
{
	// Takes the first front vehicle in the order of the pool, not a random one. Other parts are
	// skipped because the hunt needs the vehicle as a whole.
	for (const RoadVehicle *u : RoadVehicle::Iterate()) {
		if (!u->IsRoadVehFront()) continue;
		v->dest_tile = u->index;
		v->BeginStage(HUNTS);
		return true;
	}
	return Vanish(v);
}

void Destroy(RoadVehicle *u)
{
	u->Crash();
	AddVehicleNewsItem(TXT_NEWS_DISASTER_UFO_VEHICLE, NEWS_SUB_ACCIDENT, u->index);
	SendScriptEvent(u->owner,
		{.type = AI_ET_VEHICLE_CRASHED, .vehicle = u->index, .crash_site = u->tile, .crash_reason = CRASH_RV_UFO});
}

bool Hunt(DisasterVehicle *v)
{
	constexpr int TICKS_ABOVE_WRECK = 50;
	// May be looked up without a check: when the vehicle goes, ReleaseDisastersTargetingVehicle
	// ends this stage.
	RoadVehicle *u = RoadVehicle::Get(v->dest_tile);
	const int distance = GetDistance(v, u->x_pos, u->y_pos);
	// Makes the prey break down so that it can be caught, unless it is out of sight or has a
	// breakdown already.
	if (distance < static_cast<int>(TILE_SIZE) && !u->IsHidden() && u->breakdown_counter == 0) {
		u->breakdown_counter = 3;
		u->breakdown_delay = 140;
	}
	// Changing the height alone is enough, as the step below places all parts with it.
	if (distance <= static_cast<int>(TILE_SIZE) && v->z_pos > u->z_pos) v->z_pos--;
	MoveOneStepTowards(v, u->x_pos, u->y_pos);

	// The clock runs only while the saucer is down at its prey and the prey is visible. In a depot
	// or tunnel the prey is spared, and the saucer waits above it.
	if (v->z_pos <= u->z_pos && !u->IsHidden()) {
		v->age++;
		// The wreck stays the target for the remaining ticks, but is destroyed and reported just
		// once.
		if (!u->IsCrashed()) Destroy(u);
	}
	if (v->age <= TICKS_ABOVE_WRECK) return true;
	ShowLargeExplosion(v);
	return Vanish(v);
}

/* The big one. */

/** The next rails of a player from a random place on. */
TileIndex FindPlayersRails()
{
	const TileIndex begin = RandomTile();
	for (TileIndex i = 0; i < MapSize(); i++) {
		// Wraps round at the end of the map, whose size is a power of two: with 65536 tiles, 65530
		// + 10 becomes 4.
		const TileIndex tile = (begin + i) & _map_tile_mask;
		if (!IsPlainRailTile(tile)) continue;
		const Owner owner = GetTileOwner(tile);
		if (Company::IsValidID(owner) && !Company::IsValidAiID(owner)) return tile;
	}
	// Without such rails the saucer lands at the random place itself.
	return begin;
}

void StopTrafficAround(const DisasterVehicle *v)
{
	constexpr int REACH = 12 * TILE_SIZE;
	for (Vehicle *u : Vehicle::Iterate()) {
		if (u->type != VEH_TRAIN && u->type != VEH_ROAD) continue;
		// The distance is the sum along both axes, so the area is a diamond.
		if (GetDistance(v, u->x_pos, u->y_pos) > REACH) continue;
		u->breakdown_counter = 5;
		u->breakdown_delay = 240;
	}
}

bool CallFighter(DisasterVehicle *ufo)
{
	constexpr int BEYOND_MAP = -6 * static_cast<int>(TILE_SIZE);
	// Nothing else would end the saucer's stay, so without room for a fighter it goes at once.
	if (!Vehicle::CanAllocateItem(2)) return Vanish(ufo);
	// It flies along x at the saucer's own y, which leads it straight over the saucer.
	DisasterVehicle *fighter = CreateDisasterFlyer(BEYOND_MAP, ufo->y_pos, DIR_SW, DST_BIG_UFO_DESTROYER);
	fighter->big_ufo_destroyer_target = ufo->index;
	return true;
}

bool Land(DisasterVehicle *v)
{
	constexpr int NEAR = 8;
	const int x = TileX(v->dest_tile) * TILE_SIZE + TILE_SIZE / 2;
	const int y = TileY(v->dest_tile) * TILE_SIZE + TILE_SIZE / 2;
	if (GetDistance(v, x, y) >= NEAR) {
		MoveOneStepTowards(v, x, y);
		return true;
	}
	// A random tile may lie on the unusable edge of the map, where it can't land.
	if (!IsValidTile(v->dest_tile)) return Vanish(v);
	// One unit down in a tick: from 135 to ground at 8 that takes 127 ticks.
	if (GetGroundBelow(v->x_pos, v->y_pos) < v->z_pos) {
		SetDisasterVehiclePos(v, v->x_pos, v->y_pos, v->z_pos - 1);
		return true;
	}

	v->BeginStage(SITS);
	StopTrafficAround(v);
	if (const Town *town = ClosestTownFromTile(v->dest_tile, NO_DISTANCE_LIMIT)) {
		SetDParam(0, town->index);
		AddNewsItem(TXT_NEWS_DISASTER_UFO_LANDED, NEWS_SUB_ACCIDENT, {NEWS_REF_TILE, v->dest_tile});
	}
	// Comes last because it may delete the saucer.
	return CallFighter(v);
}

/* The fighter. */

void BombGround(const DisasterVehicle *fighter)
{
	constexpr int EXPLOSIONS = 80;
	constexpr int REACH = 3;
	for (int i = 0; i < EXPLOSIONS; i++) {
		const uint32_t r = Random();
		const int x = fighter->x_pos + static_cast<int>(GB(r, 0, 6)) - 32;
		const int y = fighter->y_pos + static_cast<int>(GB(r, 5, 6)) - 32;
		CreateEffectVehicleAbove(x, y, 0, EV_EXPLOSION_SMALL);
	}
	for (int dy = -REACH; dy < REACH; dy++) {
		for (int dx = -REACH; dx < REACH; dx++) {
			// Signed, so that the negative steps below give places to the north instead of huge
			// numbers.
			const int side = TILE_SIZE;
			// Steps from -3 to 2 along both axes cover 6 by 6 tiles around the fighter.
			const TileIndex tile = GetTileOnMap(fighter->x_pos + dx * side, fighter->y_pos + dy * side);
			if (tile != INVALID_TILE) DisasterClearSquare(tile);
		}
	}
}

} // namespace

void Disaster_Small_Ufo_Init()
{
	if (!Vehicle::CanAllocateItem(2)) return;
	DisasterVehicle *v = CreateDisasterFlyer(GetRandomColumn(), 0, DIR_SE, DST_SMALL_UFO);
	v->dest_tile = GetCentreOfMap();
}

bool DisasterTick_Ufo(DisasterVehicle *v)
{
	v->tick_counter++;
	// Overrides the usual picture with one of two, which alternate every eight ticks.
	v->image_override = SPR_UFO_SMALL + GB(v->tick_counter, 3, 1);
	if (v->Stage() != ROAMS) return Hunt(v);
	// Goes on while there are places to see. After the last one the result is false if no prey was
	// found and the saucer is gone.
	return !Roam(v) || ChooseRoadVehicle(v);
}

void ReleaseDisastersTargetingVehicle(VehicleID vehicle)
{
	if (DisasterVehicle::count == 0) return;
	for (DisasterVehicle *v : DisasterVehicle::Iterate()) {
		// A roaming saucer has a tile in dest_tile, which may happen to equal the number of the
		// vehicle.
		if (v->subtype != DST_SMALL_UFO || v->Stage() == ROAMS || v->dest_tile != vehicle) continue;
		// Also restarts age, so it visits six more places before it looks for new prey.
		v->BeginStage(ROAMS);
		v->dest_tile = RandomTile();
		v->z_pos = DISASTER_FLYING_HEIGHT;
	}
}

void Disaster_Big_Ufo_Init()
{
	if (!Vehicle::CanAllocateItem(2)) return;
	const int y = MapMaxY() * TILE_SIZE - 1;
	DisasterVehicle *v = CreateDisasterFlyer(GetRandomColumn(), y, DIR_NW, DST_BIG_UFO);
	v->dest_tile = GetCentreOfMap();
}

bool DisasterTick_Big_Ufo(DisasterVehicle *v)
{
	v->tick_counter++;
	if (v->Stage() == HUNTS) return Land(v);
	// In the last stage it just sits there until the fighter comes.
	if (v->Stage() != ROAMS || !Roam(v)) return true;
	v->dest_tile = FindPlayersRails();
	v->BeginStage(HUNTS);
	return true;
}

bool DisasterTick_Big_Ufo_Destroyer(DisasterVehicle *v)
{
	v->tick_counter++;
	MoveOneStep(v);
	if (v->x_pos > static_cast<int>(MapSizeX() * TILE_SIZE) + DISASTER_WAY_OUT) return Vanish(v);
	if (v->Stage() != 0) return true;

	/* In a damaged game another one may have been faster. */
	DisasterVehicle *ufo = DisasterVehicle::GetIfValid(v->big_ufo_destroyer_target);
	// Comparing x is enough, as both have the same y.
	if (ufo == nullptr || std::abs(v->x_pos - ufo->x_pos) > static_cast<int>(TILE_SIZE)) return true;
	// Leaves stage 0, so that it shoots and bombs once.
	v->BeginStage(1);
	// Needs the saucer's position, hence before it is deleted.
	ShowLargeExplosion(ufo);
	ufo->Destroy();
	BombGround(v);
	return true;
}
