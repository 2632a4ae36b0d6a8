/*
 * Tests how lorries find depots and choose among stops, once for each pathfinder. On random roads
 * the cost of the nearest depot is worked out by an exhaustive search with prices that depend on
 * the pathfinder, and RoadVehicleFindNearestDepot has to agree. On hand-made streets the expected
 * cost or turn is known beforehand. The lorry of the common fixture never drives: PutLorry sets
 * its tile, state and direction, and each search starts from there. Debug levels are global, so
 * tests that raise one set it back to 0 right after the search.
 */
#include <climits>
#include <optional>

#include "base/log.h"
#include "map/bridge_map.h"
#include "pathfinder/each_pathfinder.h"
#include "pathfinder/exhaustive_search.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/npf/aystar.h"
#include "road/road_map.h"
#include "station/roadstop.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/industry_world.h"
#include "support/random_network.h"
#include "vehicle/road/roadveh.h"

namespace {

class LorriesOfEachPathfinder : public OfEachPathfinder<IndustryWorld> {
protected:
	void SetUp() override
	{
		OfEachPathfinder::SetUp();
		// A fixed seed gives the same networks in each run, so a failure can be repeated.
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

/** The general pathfinder turns vehicles also where the next road does not join theirs. */
struct TurningFollower : CFollowTrackRoad {
	using CFollowTrackRoad::CFollowTrackRoad;

	// Where the normal step fails, the lorry comes back into the same tile over the edge it meant
	// to leave by. On a straight road, TRACKDIR_X_SW is thus followed by TRACKDIR_X_NE. It fails
	// only when the tile has no road from that edge. This hides the inherited method without
	// overriding it, so it works only for callers that know the type, as the template argument of
	// FindAllCosts does.
	bool Follow(TileIndex tile, Trackdir td)
	{
		if (this->CFollowTrackRoad::Follow(tile, td)) return true;
		const TrackStatus ways = GetTileTrackStatus(tile, TRANSPORT_ROAD, ROADTYPES_ROAD);
		this->new_tile = tile;
		this->new_trackdirs =
			TrackStatusToTrackdirBits(ways) & DiagdirReachesTrackdirs(ReverseDiagDir(TrackdirToExitdir(td)));
		this->tiles_skipped = 0;
		return this->new_trackdirs != TRACKDIR_BIT_NONE;
	}
};

class LorriesAnywhere : public LorriesOfEachPathfinder {
protected:
	void LayNetwork()
	{
		LayRandomNetwork(this->dice, this->company->index);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const TileType type = GetTileType(tile);
			if (type != MP_RAILWAY && type != MP_STATION && !IsNormalRoadTile(tile)) continue;
			// Two tiles in three become full crossroads. The others get a value from 1 to
			// ROAD_ALL, since a road tile without any pieces would be no road.
			const RoadBits pieces =
				this->dice.Next(3) != 0 ? ROAD_ALL : static_cast<RoadBits>(1 + this->dice.Next(ROAD_ALL));
			MakeRoadNormal(tile, pieces, ROADTYPES_ROAD, 0, OWNER_TOWN, OWNER_NONE);
		}
	}

	int GetPrice(const Place &from, const CFollowTrackRoad &step, const Place &to) const
	{
		const bool is_general = GetParam() == VPF_NPF;
		// Straight pieces cost 100 for both. A curve is 200 for the general pathfinder and 71 +
		// 100 for the fast one.
		int cost = (to.td & 7) < 2 ? 100 : is_general ? 200 : 171;
		if (IsLevelCrossingTile(to.tile)) cost += 300;
		if (is_general) {
			if (!IsBridgeTile(to.tile)) return cost + 100 * step.tiles_skipped;
			/* Both heads of a bridge cost the way between them. */
			return 100 * GetTunnelBridgeLength(to.tile, GetOtherBridgeEnd(to.tile));
		}
		/* Ramps cost more, but not right behind a junction. */
		const bool up = IsBridgeTile(to.tile) && !IsBridgeTile(from.tile);
		// The step away from the lorry's own place is exempt from the price of a ramp. Otherwise
		// going up costs 100 + 200, and crossing to a far head with three tiles between costs 100
		// + 300.
		const bool is_start = from.tile == this->lorry->tile && from.td == this->lorry->GetVehicleTrackdir();
		if (up && !is_start && HasExactlyOneBit<uint16_t>(step.new_trackdirs)) cost += 200;
		return cost + 100 * step.tiles_skipped;
	}

	template <class Follower>
	int GetCostToDepot(const std::map<Place, int> &starts) const
	{
		const auto price = [this](const Place &from, const CFollowTrackRoad &step, const Place &to) {
			return this->GetPrice(from, step, to);
		};
		int best = INT_MAX;
		for (const auto &[place, cost] : FindAllCosts<Follower>(this->lorry, starts, price)) {
			if (IsRoadDepotTile(place.tile)) best = std::min(best, cost);
		}
		return best;
	}

	int GetCostToDepot() const
	{
		const Place ahead{this->lorry->tile, this->lorry->GetVehicleTrackdir()};
		const Place behind{ahead.tile, ReverseTrackdir(ahead.td)};
		// Only the general pathfinder may also set off backwards, and it does so for free, hence
		// two starts at cost 0.
		if (GetParam() == VPF_ZODI) return this->GetCostToDepot<CFollowTrackRoad>({{ahead, 0}});
		return this->GetCostToDepot<TurningFollower>({{ahead, 0}, {behind, 0}});
	}
};

TEST_P(LorriesAnywhere, FindTheNearestDepot)
{
	int found = 0;
	std::optional<UnchangedRoads> unchanged;
	for (int i = 0; i < 400 && !this->HasFailure(); i++) {
		// Each network serves 20 rounds, and on every other one the roads are declared unchanged.
		// That declaration has to end before new roads are laid, or searches would rely on what
		// they learned from the old ones.
		if (i % 20 == 0) {
			unchanged.reset();
			this->LayNetwork();
			if (i % 40 == 0) unchanged.emplace(); // all that follow learn from each other
		}
		const TileIndex tile = RandomTile(this->dice);
		const TrackdirBits trackdirs =
			TrackStatusToTrackdirBits(GetTileTrackStatus(tile, TRANSPORT_ROAD, ROADTYPES_ROAD)) & TRACKDIR_BIT_MASK;
		if (trackdirs == TRACKDIR_BIT_NONE || !IsNormalRoadTile(tile)) continue;
		this->PutLorry(tile, FindFirstTrackdir(trackdirs));
		// Alternates within each network, so that both ways of searching are held against the
		// exact cost.
		_settings_game.pf.zodi.disable_node_optimization = i % 2 == 0;

		const int cost = this->GetCostToDepot();
		const TileIndex anywhere = RoadVehicleFindNearestDepot(this->lorry, 0).tile;
		EXPECT_EQ(anywhere != INVALID_TILE, cost != INT_MAX) << tile;
		if (cost == INT_MAX) continue;
		found++;
		this->ExpectCostToDepot(RoadVehicleFindNearestDepot, this->lorry, cost);
	}
	EXPECT_GT(found, 100);
}

/** Between crossroads all over the place, none of which leads to a depot. */
TEST_P(LorriesAnywhere, LookNoFartherThanTheyMayGo)
{
	for (TileIndex tile : TileArea(TileXY(1, 1), 40, 40)) {
		MakeRoadNormal(tile, ROAD_ALL, ROADTYPES_ROAD, 0, OWNER_TOWN, OWNER_NONE);
	}
	this->PutLorry(TileXY(20, 20), TRACKDIR_X_NE);
	// Returns how much a search has looked at. The general pathfinder leaves that in a counter;
	// for the other it is read from the log, which is why the debug level is raised after the
	// capture starts and before the search.
	const auto count_rounds = [this](uint32_t max_cost) {
		testing::internal::CaptureStderr();
		_debug_zodi_level = 3;
		EXPECT_EQ(RoadVehicleFindNearestDepot(this->lorry, max_cost).tile, INVALID_TILE);
		_debug_zodi_level = 0;
		const std::string log = testing::internal::GetCapturedStderr();
		if (GetParam() == VPF_NPF) return static_cast<int>(_aystar_stats_closed_size);
		// The number begins right behind the five characters of the mark, and stoi stops at the
		// first character that is no digit.
		return std::stoi(log.substr(log.find("us - ") + 5));
	};
	constexpr int NEAR = 4 * 5 * 5; // a way comes to each crossroads from four sides
	// At 100 for a straight tile, a limit of 500 is used up after five. A limit of 0 means none,
	// so that search has to spread over more than 1000 places.
	EXPECT_LT(count_rounds(500), NEAR);
	EXPECT_GT(count_rounds(0), 10 * NEAR);
}

INSTANTIATE_TEST_SUITE_P(, LorriesAnywhere, EACH_PATHFINDER);

/* To stops. */

class LorriesAtStops : public LorriesOfEachPathfinder {
protected:
	void SetUp() override
	{
		LorriesOfEachPathfinder::SetUp();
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
		// The first stop founds station 0 and later ones join it. Orders in these tests go to
		// station 0 for that reason.
		const RoadStopToBuild stop{
			.type = ROADSTOP_TRUCK,
			.drive_through = drive_through,
			.direction = direction,
			.join = {.station = Station::IsValidID(0) ? StationID{0} : INVALID_STATION},
		};
		EXPECT_TRUE(Do(CMD_BUILD_ROAD_STOP, tile, stop).Succeeded());
		return RoadStop::GetByTile(tile, ROADSTOP_TRUCK);
	}
};

TEST_P(LorriesAtStops, RatherPassNone)
{
	const TileIndex start = TileXY(20, 20);
	this->LayStreet(start, 4);
	for (int i = 1; i <= 3; i++) BuildStop(start + i, true);
	MakeRoadDepot(start + 4, this->company->index, 0, DIAGDIR_NE, ROADTYPE_ROAD);
	RoadStop::Entry *const queue = RoadStop::GetByTile(start + 1, ROADSTOP_TRUCK)->west_entry.get();
	queue->occupied = queue->length / 2;

	this->PutLorry(start, TRACKDIR_X_SW);
	// That is 400 + 2400 + 400 = 3200. The depot is the fourth tile, so the three stops cannot be
	// avoided.
	constexpr uint32_t COST = 4 * 100 + 3 * 800 + 800 / 2; // tiles, stops, half a queue
	this->ExpectCostToDepot(RoadVehicleFindNearestDepot, this->lorry, COST);
}

TEST_P(LorriesAtStops, ChooseOneThatIsFreeAndFits)
{
	// The bays are next to the junction and the drive-through stop is five tiles on, so distance
	// alone speaks for the bays.
	const TileIndex junction = TileXY(30, 30);
	this->LayStreet(junction - 1, 8);
	this->LayStreet(junction, 1, ROAD_ALL);
	RoadStop *const bays = BuildStop(junction + TileXY(0, 1), false, DIAGDIR_NW);
	BuildStop(junction + 5, true);
	const auto choose = [&] {
		return RoadVehicleChooseTrack(this->lorry, junction, DIAGDIR_SW, DiagdirReachesTrackdirs(DIAGDIR_SW));
	};
	constexpr Trackdir TO_BAYS = TRACKDIR_RIGHT_S;
	constexpr Trackdir TO_DRIVE_THROUGH = TRACKDIR_X_SW;

	this->PutLorry(junction - 1, TRACKDIR_X_SW);
	this->lorry->current_order.MakeGoToStation(0);
	EXPECT_EQ(choose(), TO_BAYS);
	bays->status &= ~ROADSTOP_BAY1_FREE;
	EXPECT_EQ(choose(), TO_BAYS);
	bays->status &= ~ROADSTOP_BAY0_FREE;
	EXPECT_EQ(choose(), TO_DRIVE_THROUGH) << "somebody stands in both bays";

	// Both bays are free again, so only the trailer can change the choice.
	bays->status |= ROADSTOP_BAYS_FREE;
	RoadVehicle *const trailer = RoadVehicle::Create();
	trailer->subtype = RVST_ARTICULATED_PART;
	this->lorry->SetNext(trailer);
	EXPECT_EQ(choose(), TO_DRIVE_THROUGH) << "it is too long for bays";

	this->lorry->current_order.Free();
	// With a plain tile as destination there is no stop to choose, and the lorry goes to the bays
	// in spite of its trailer.
	this->lorry->dest_tile = junction + TileXY(0, 1);
	EXPECT_EQ(choose(), TO_BAYS);
	this->lorry->dest_tile = junction;
	EXPECT_EQ(choose(), TRACKDIR_X_SW) << "it is there";
}

TEST_P(LorriesAtStops, LeaveTracesOnlyWhenTheSearchIsLogged)
{
	const TileIndex start = TileXY(20, 40);
	this->LayStreet(start, 4);
	SetRoadside(start + 1, ROADSIDE_GRASS);
	MakeRoadDepot(start + 4, this->company->index, 0, DIAGDIR_NE, ROADTYPE_ROAD);
	this->PutLorry(start, TRACKDIR_X_SW);

	EXPECT_EQ(RoadVehicleFindNearestDepot(this->lorry, 0).tile, start + 4);
	EXPECT_EQ(GetRoadside(start + 1), ROADSIDE_GRASS);
	// Only the general pathfinder heeds this level: it marks the tiles it has searched by making
	// their roadside bare.
	_debug_npf_level = 1;
	RoadVehicleFindNearestDepot(this->lorry, 0);
	_debug_npf_level = 0;
	EXPECT_EQ(GetRoadside(start + 1), GetParam() == VPF_NPF ? ROADSIDE_BARREN : ROADSIDE_GRASS);
}

INSTANTIATE_TEST_SUITE_P(, LorriesAtStops, EACH_PATHFINDER);

} // namespace
