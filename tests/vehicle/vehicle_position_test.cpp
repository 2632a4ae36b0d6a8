/** Vehicles are found where they are. */
#include "vehicle/vehicle_position.h"

#include <algorithm>
#include <map>
#include <set>

#include "catalogue/texts/error.h"
#include "grid/tile_map.h"
#include "support/vehicle_world.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

// Checks the index that finds vehicles by where they are: by tile, by nearness to a point and by
// the part of the view they cover. The tests place vehicles with PlaceAt, or write single fields
// themselves where the gap between a vehicle's fields and the index matters, and then ask the
// lookups. The checks that keep builders off occupied ground and bridge ends are tried on vehicles
// placed the same way. The last test needs no index and only compares directions.
class VehiclePositions : public VehicleWorld {
protected:
	static std::set<Vehicle *> VehiclesOn(TileIndex tile)
	{
		std::set<Vehicle *> found;
		FindVehicleOnPos(tile, [&found](Vehicle *v) { found.insert(v); });
		return found;
	}
};

/** Whatever moves, comes and goes, each tile knows exactly who is on it. */
TEST_F(VehiclePositions, AgreeWithEveryVehicleAfterRandomMoves)
{
	AllocateMap(256, 256);
	// 5 and 133 are equal in their low seven bits, as are 6 and 134, so a lookup that trusted a
	// bucket alone would mix up vehicles 128 tiles apart.
	constexpr unsigned TILES[] = {0, 5, 5 + 128, 6, 6 + 128}; // some share a bucket
	const auto random_tile = [&TILES] {
		const unsigned x = TILES[RandomRange(std::size(TILES))];
		const unsigned y = TILES[RandomRange(std::size(TILES))];
		return TileXY(x, y);
	};

	std::set<Vehicle *> placed;
	for (int i = 0; i < 3000; i++) {
		const unsigned dice = RandomRange(10);
		// With 40 ships afloat, a throw below 3 moves a ship instead of adding one. With none
		// afloat, a throw of 3 or more does nothing, and the empty map is still checked.
		if (placed.size() < 40 && dice < 3) {
			Vehicle *v = Ship::Create();
			PlaceAt(v, random_tile());
			placed.insert(v);
		} else if (!placed.empty()) {
			Vehicle *v = *std::next(placed.begin(), RandomRange(placed.size()));
			if (dice == 9) {
				// The pointer leaves the set before the vehicle is destroyed, so the model built
				// below never reads a vehicle that is gone.
				placed.erase(v);
				v->Destroy();
			} else {
				PlaceAt(v, random_tile());
			}
		}
		if (i == 1500) {
			// Halfway through, the index is reset, and moving each ship on the spot has to list it
			// again. The remaining rounds then work on the rebuilt index.
			ResetVehiclePosHash();
			for (Vehicle *v : placed) VehicleMove(v, false);
		}

		// A plain model made from the tile fields alone. Asking it for a tile without ships yields
		// an empty set, so tiles that should be empty are compared too.
		std::map<TileIndex, std::set<Vehicle *>> expected;
		for (Vehicle *v : placed) expected[v->tile].insert(v);
		for (unsigned x : TILES) {
			for (unsigned y : TILES) ASSERT_EQ(VehiclesOn(TileXY(x, y)), expected[TileXY(x, y)]) << i;
		}
	}
}

TEST_F(VehiclePositions, AreUnknownUntilTheFirstMove)
{
	Vehicle *v = Ship::Create();
	// Writing the field alone tells the index nothing, so the lookup must come back empty even for
	// the ship's own tile.
	v->tile = TileXY(5, 5);
	EXPECT_TRUE(VehiclesOn(v->tile).empty());
}

TEST_F(VehiclePositions, NearAPointSpanTheTilesAround)
{
	Vehicle *v = Ship::Create();
	PlaceAt(v, TileXY(5, 5));
	// Tile 5 covers 80 to 95, and the search reaches 6 units each way. From 74 it touches 80 and
	// from 101 it touches 95, while 73 gets only to 79 and 102 only down to 96.
	const auto is_near = [v](int x, int y) { return HasVehicleOnPosXY(x, y, [v](Vehicle *u) { return u == v; }); };
	EXPECT_TRUE(is_near(80, 80));
	EXPECT_TRUE(is_near(74, 101));
	EXPECT_FALSE(is_near(73, 80));
	EXPECT_FALSE(is_near(80, 102));
}

TEST_F(VehiclePositions, AreInViewAsLongAsTheirSternIs)
{
	constexpr int BUCKET_END = 127;
	constexpr int SHIP_WIDTH = 78;
	Vehicle *ship = Ship::Create();
	// The ship is filed under its left edge at 127, but its box ends at 127 + 78 = 205, exactly
	// where the view below begins. The search therefore has to start well to the left of the view,
	// and boxes that merely touch it count.
	UpdateVehiclePosHash(ship, BUCKET_END, 0);
	ship->sprite_box = {BUCKET_END, 0, BUCKET_END + SHIP_WIDTH, 30};

	int found = 0;
	FindVehiclesInView({BUCKET_END + SHIP_WIDTH, 0, 500, 30}, [&found](const Vehicle *) { found++; });
	EXPECT_EQ(found, 1);
}

TEST_F(VehiclePositions, BarTheGroundToBuilders)
{
	const TileIndex tile = TileXY(10, 10);
	struct {
		Vehicle *vehicle;
		uint8_t z;
		StringID refusal;
	} const rows[] = {
		{Train::Create(), 0, TXT_ERROR_TRAIN_IN_THE_WAY},
		{RoadVehicle::Create(), 0, TXT_ERROR_ROADVEH_IN_THE_WAY},
		{RoadVehicle::Create(), 8, INVALID_STRING_ID}, // on a bridge
		{Ship::Create(), 0, TXT_ERROR_SHIP_IN_THE_WAY},
		{Aircraft::Create(), 0, TXT_ERROR_AIRCRAFT_IN_THE_WAY},
		{DisasterVehicle::Create(), 0, INVALID_STRING_ID},
	};
	for (const auto &row : rows) {
		row.vehicle->z_pos = row.z;
		PlaceAt(row.vehicle, tile);
		EXPECT_EQ(EnsureNoVehicleOnGround(tile).GetErrorMessage(), row.refusal) << row.vehicle->GetTypeString();
		// Each vehicle leaves before the next one comes, so that a refusal can only be due to the
		// vehicle of its own row.
		PlaceAt(row.vehicle, TileXY(20, 20));
	}

	Aircraft *shadow = Aircraft::Create();
	// Only the subtype sets it apart from the aircraft that was refused above.
	shadow->subtype = AIR_SHADOW;
	PlaceAt(shadow, tile);
	EXPECT_TRUE(EnsureNoVehicleOnGround(tile).Succeeded());
}

/** Smoke and aircraft in the air are listed there, wherever they are. */
TEST_F(VehiclePositions, LeaveTheFirstTileToBuilders)
{
	CreateEffectVehicle(500, 500, 0, EV_SMOKE);
	Aircraft *plane = Aircraft::Create();
	PlaceAt(plane, TileXY(20, 20));
	// Only the tile is changed; whatever else PlaceAt set for (20, 20) stays. Being listed under
	// tile 0 must not be enough to bar it, whereas really being placed there is.
	plane->tile = 0;
	VehicleMove(plane, false);
	EXPECT_TRUE(EnsureNoVehicleOnGround(0).Succeeded());
	PlaceAt(plane, 0);
	EXPECT_TRUE(EnsureNoVehicleOnGround(0).Failed());
}

TEST_F(VehiclePositions, BarBothEndsOfABridge)
{
	const TileIndex end = TileXY(10, 10);
	const TileIndex other_end = TileXY(15, 10);
	Vehicle *train = Train::Create();
	PlaceAt(train, other_end);
	EXPECT_EQ(EnsureNoVehicleOnTunnelBridge(end, other_end).GetErrorMessage(), TXT_ERROR_TRAIN_IN_THE_WAY);
	// The train given as the third argument is the one to ignore, so it does not stand in its own
	// way.
	EXPECT_TRUE(EnsureNoVehicleOnTunnelBridge(end, other_end, train).Succeeded());
}

TEST_F(VehiclePositions, ChangeByAnEighthOfATurnTowardsATarget)
{
	Vehicle *v = Ship::Create();
	v->x_pos = v->y_pos = 100;
	struct {
		Direction from;
		int dx, dy;
		Direction to;
	} const rows[] = {
		{DIR_N, -1, -1, DIR_N},
		{DIR_N, 1, 1, DIR_NE}, // right behind it
		{DIR_N, 1, 0, DIR_NW},
		{DIR_N, 0, 1, DIR_NE},
		{DIR_NW, -1, 0, DIR_N},
		{DIR_SE, -1, 1, DIR_E},
	};
	// The answer is one step from the present direction, not the direction of the target itself.
	// From DIR_N, the targets (1, 0) and (0, 1) give DIR_NW and DIR_NE, one step to either side.
	for (const auto &row : rows) {
		v->direction = row.from;
		EXPECT_EQ(GetDirectionTowards(v, v->x_pos + row.dx, v->y_pos + row.dy), row.to)
			<< int{row.from} << " to " << row.dx << ", " << row.dy;
	}
}

} // namespace
