/*
 * Checks how road vehicles find depots and choose their way. FastLorriesAnywhere lays random roads
 * and holds the path finder to the costs of an exhaustive search. FastLorriesAtStops builds short
 * streets where the costs can be added up by hand, then changes one condition at a time. Both use
 * the one lorry of FastLorries, and PutLorry() has to set the start before a question is asked.
 */
#include "map/bridge_map.h"
#include "pathfinder/exhaustive_search.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/zodi/zodi.h"
#include "road/road_map.h"
#include "station/roadstop.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "support/random_network.h"
#include "vehicle/road/roadveh.h"

namespace {

class FastLorries : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		this->dice.SetSeed(3);
		this->lorry = RoadVehicle::Create();
		this->lorry->owner = this->company->index;
		this->lorry->compatible_road_types = ROADTYPES_ROAD;
	}

	void PutLorry(TileIndex tile, Trackdir td) const
	{
		this->lorry->tile = tile;
		this->lorry->drive_state = td;
		this->lorry->direction = TrackdirToDirection(td);
	}

	Randomizer dice;
	RoadVehicle *lorry = nullptr;
};

/* To depots, on all that dice can lay. */

class FastLorriesAnywhere : public FastLorries {
protected:
	void LayNetwork()
	{
		LayRandomNetwork(this->dice, this->company->index);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const TileType type = GetTileType(tile);
			if (type != MP_RAILWAY && type != MP_STATION && !IsNormalRoadTile(tile)) continue;
			// Next(ROAD_ALL) is 0 to 14, so the remaining third of the tiles gets 1 to 15 and is
			// never left without a road piece.
			const RoadBits pieces =
				this->dice.Next(3) != 0 ? ROAD_ALL : static_cast<RoadBits>(1 + this->dice.Next(ROAD_ALL));
			MakeRoadNormal(tile, pieces, ROADTYPES_ROAD, 0, OWNER_TOWN, OWNER_NONE);
		}
	}

	// Prices each step by the rules that the path finder is held to and lets the exhaustive search
	// go everywhere. INT_MAX means that no depot can be reached.
	int GetCostToDepot() const
	{
		const Place start{this->lorry->tile, this->lorry->GetVehicleTrackdir()};
		const auto price = [&start](const Place &from, const CFollowTrackRoad &step, const Place &to) {
			// Trackdirs 0, 1, 8 and 9 run along an axis: 9 & 7 is 1, hence 100, while 10 & 7 is 2,
			// a curve for 171.
			int cost = (to.td & 7) < 2 ? 100 : 171;
			if (IsLevelCrossingTile(to.tile)) cost += 300;
			/* Ramps cost more, but not right behind a junction. */
			const bool up = IsBridgeTile(to.tile) && !IsBridgeTile(from.tile);
			// A ramp entered straight from the start tile isn't charged either.
			if (up && from != start && HasExactlyOneBit<uint16_t>(step.new_trackdirs)) cost += 200;
			// Tiles that the step leaps over, as on a bridge, are paid at 100 each.
			return cost + 100 * step.tiles_skipped;
		};
		int best = INT_MAX;
		for (const auto &[place, cost] : FindAllCosts<CFollowTrackRoad>(this->lorry, {{start, 0}}, price)) {
			if (IsRoadDepotTile(place.tile)) best = std::min(best, cost);
		}
		return best;
	}
};

TEST_F(FastLorriesAnywhere, FindTheNearestDepot)
{
	int found = 0;
	for (int i = 0; i < 400 && !this->HasFailure(); i++) {
		if (i % 20 == 0) this->LayNetwork();
		const TileIndex tile = RandomTile(this->dice);
		const TrackdirBits trackdirs =
			TrackStatusToTrackdirBits(GetTileTrackStatus(tile, TRANSPORT_ROAD, ROADTYPES_ROAD)) & TRACKDIR_BIT_MASK;
		if (trackdirs == TRACKDIR_BIT_NONE || !IsNormalRoadTile(tile)) continue;
		this->PutLorry(tile, FindFirstTrackdir(trackdirs));
		_settings_game.pf.zodi.disable_node_optimization = i % 2 == 0;

		const int cost = this->GetCostToDepot();
		const TileIndex anywhere = ZodiRoadVehicleFindNearestDepot(this->lorry, 0).tile;
		EXPECT_EQ(anywhere != INVALID_TILE, cost != INT_MAX) << tile;
		if (cost == INT_MAX) continue;
		found++;
		// A limit equal to the cost still reaches the depot and one less must not, which pins the
		// cost down exactly. best_length is half of it, rounded down: 371 gives 185.
		const NearestDepotResult in_reach = ZodiRoadVehicleFindNearestDepot(this->lorry, cost);
		EXPECT_EQ(in_reach.tile, anywhere) << tile << ", cost " << cost;
		EXPECT_EQ(in_reach.best_length, static_cast<uint32_t>(cost) / 2);
		EXPECT_EQ(ZodiRoadVehicleFindNearestDepot(this->lorry, cost - 1).tile, INVALID_TILE) << tile;
	}
	EXPECT_GT(found, 100);
}

/* To stops. */

class FastLorriesAtStops : public FastLorries {
protected:
	void SetUp() override
	{
		FastLorries::SetUp();
		this->company->road_types = ROADTYPES_ROAD;
		this->lorry->cargo_type = 1; // coal: it is no bus
	}

	void LayStreet(TileIndex tile, int length, RoadBits pieces = ROAD_X) const
	{
		for (int i = 0; i < length; i++) {
			MakeRoadNormal(tile + i, pieces, ROADTYPES_ROAD, 0, this->company->index, OWNER_NONE);
		}
	}

	/** All belong to one station. */
	static RoadStop *BuildStop(TileIndex tile, bool drive_through, DiagDirection direction = DIAGDIR_NE)
	{
		// The first stop founds station 0; later ones find it there and join it.
		const RoadStopToBuild stop{
			.type = ROADSTOP_TRUCK,
			.drive_through = drive_through,
			.direction = direction,
			.join = {.station = Station::IsValidID(0) ? StationID{0} : INVALID_STATION},
		};
		EXPECT_TRUE(Do(CMD_BUILD_ROAD_STOP, tile, stop.Pack()).Succeeded());
		return RoadStop::GetByTile(tile, ROADSTOP_TRUCK);
	}
};

TEST_F(FastLorriesAtStops, RatherPassNone)
{
	const TileIndex start = TileXY(20, 20);
	this->LayStreet(start, 4);
	for (int i = 1; i <= 3; i++) BuildStop(start + i, true);
	MakeRoadDepot(start + 4, this->company->index, 0, DIAGDIR_NE, ROADTYPE_ROAD);
	RoadStop::Entry *const queue = RoadStop::GetByTile(start + 1, ROADSTOP_TRUCK)->west_entry.get();
	queue->occupied = queue->length / 2;

	this->PutLorry(start, TRACKDIR_X_SW);
	// The start tile is free, so the depot is the fourth tile to pay for: 400 + 2400 + 400 = 3200.
	// The last part is for the half-full queue at the first stop.
	constexpr uint32_t COST = 4 * 100 + 3 * 800 + 800 / 2; // tiles, stops, half a queue
	EXPECT_EQ(ZodiRoadVehicleFindNearestDepot(this->lorry, COST).tile, start + 4);
	EXPECT_EQ(ZodiRoadVehicleFindNearestDepot(this->lorry, COST - 1).tile, INVALID_TILE);
}

TEST_F(FastLorriesAtStops, ChooseOneThatIsFreeAndFits)
{
	const TileIndex junction = TileXY(30, 30);
	this->LayStreet(junction - 1, 8);
	this->LayStreet(junction, 1, ROAD_ALL);
	// The bays open to the northwest, towards the junction, while the drive-through stop lies five
	// tiles straight on. So the bays win as long as they can be used.
	RoadStop *const bays = BuildStop(junction + TileXY(0, 1), false, DIAGDIR_NW);
	BuildStop(junction + 5, true);
	const auto choose = [&] {
		return ZodiRoadVehicleChooseTrack(this->lorry, junction, DIAGDIR_SW, DiagdirReachesTrackdirs(DIAGDIR_SW));
	};
	constexpr Trackdir TO_BAYS = TRACKDIR_RIGHT_S;
	constexpr Trackdir TO_DRIVE_THROUGH = TRACKDIR_X_SW;

	this->PutLorry(junction - 1, TRACKDIR_X_SW);
	this->lorry->current_order.MakeGoToStation(0);
	EXPECT_EQ(choose(), TO_BAYS);
	// Clearing a flag takes that bay; one free bay is still enough.
	bays->status &= ~ROADSTOP_BAY1_FREE;
	EXPECT_EQ(choose(), TO_BAYS);
	bays->status &= ~ROADSTOP_BAY0_FREE;
	EXPECT_EQ(choose(), TO_DRIVE_THROUGH) << "somebody stands in both bays";

	// Both bays are free again, so only the trailer can turn the choice.
	bays->status |= ROADSTOP_BAYS_FREE;
	RoadVehicle *const trailer = RoadVehicle::Create();
	trailer->subtype = RVST_ARTICULATED_PART;
	this->lorry->SetNext(trailer);
	EXPECT_EQ(choose(), TO_DRIVE_THROUGH) << "it is too long for bays";

	// Without an order dest_tile decides, and the trailer no longer keeps the lorry from the bays.
	this->lorry->current_order.Free();
	this->lorry->dest_tile = junction + TileXY(0, 1);
	EXPECT_EQ(choose(), TO_BAYS);
	this->lorry->dest_tile = junction;
	EXPECT_EQ(choose(), TRACKDIR_X_SW) << "it is there";
}

} // namespace
