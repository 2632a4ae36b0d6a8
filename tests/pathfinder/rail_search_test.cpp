/*
 * Runs the train searches of each pathfinder and compares them with costs worked out independently
 * or with outcomes known from a small layout. On random networks the price functions feed an
 * exhaustive search, and the cheapest depot it finds is held against the answer of
 * TrainFindNearestDepot. On lines with path signals, trains pile up reservations, and a search has
 * to take a path as a whole or leave the map as it was. The remaining tests lay a few tracks by
 * hand. Tiles are written straight into the map, so where tracks change between two searches of a
 * test, ZodiNotifyTrackLayoutChange comes before the second.
 */
#include <climits>

#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "pathfinder/each_pathfinder.h"
#include "pathfinder/exhaustive_search.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/trains_on_network.h"
#include "road/road_map.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"

namespace {

/* To depots, without signals. */

int CountTracksAt(TileIndex tile, TrackBits at_edge)
{
	// Anything but plain rail counts as no track, so depots, stations and crossings never pass for
	// a switch below.
	return IsPlainRailTile(tile) ? CountBits<uint8_t>(GetTrackBits(tile) & at_edge) : 0;
}

/** The price list of the fast pathfinder, told another way: by the turns of a train. */
int GetFastPrice(const Place &from, const auto &step, const Place &to)
{
	// Indexed by the exit direction: the tracks that touch the edge by which a tile is left. More
	// than one on both sides of that edge makes a double switch, which costs 100.
	static constexpr TrackBits AT_EDGE[] = {TRACK_BIT_3WAY_NE, TRACK_BIT_3WAY_SE, TRACK_BIT_3WAY_SW, TRACK_BIT_3WAY_NW};
	// Indexed by the difference in eighths of a turn: 1 or 7 is a gentle bend for 100, 2 or 6 a
	// right angle for 600, and 4 a reversal.
	static constexpr int TURNS[] = {0, 100, 600, 0, 100, 0, 600, 100};
	int cost = TURNS[DirDifference(TrackdirToDirection(from.td), TrackdirToDirection(to.td))];
	const DiagDirection exit = TrackdirToExitdir(from.td);
	const bool from_switch = CountTracksAt(from.tile, AT_EDGE[exit]) > 1;
	if (from_switch && CountTracksAt(to.tile, AT_EDGE[ReverseDiagDir(exit)]) > 1) cost += 100;

	// The low three bits of a trackdir are its track. Tracks 0 and 1 run from edge to edge; the
	// others cut a corner, hence 71 instead of 100.
	cost += (to.td & 7) < 2 ? 100 : 71;
	// A platform is crossed in one step. One of five tiles skips four and costs 100 + 4 * 1100 +
	// 1000 = 5500 with the line above, which is 1100 for each tile.
	cost += (step.is_station ? 1100 : 100) * step.tiles_skipped + (step.is_station ? 1000 : 0);
	if (IsLevelCrossingTile(to.tile)) cost += 300;
	// Only the head by which a train goes onto the bridge points the way it travels, so the 200 is
	// paid once per crossing.
	if (IsBridgeTile(to.tile) && GetTunnelBridgeDirection(to.tile) == TrackdirToExitdir(to.td)) cost += 200;
	return from.tile == to.tile ? cost + 5000 : cost;
}

/** The same of the general one. */
int GetGeneralPrice(const Place &from, const auto &step, const Place &to)
{
	const int curve = TrackdirToDirection(from.td) == TrackdirToDirection(to.td) ? 0 : 100;
	// A platform of five tiles skips four and costs 200 * 5 = 1000. Tunnels are counted in the
	// same way at 100 a tile, with the curve on top.
	if (step.is_station) return curve + 200 * (step.tiles_skipped + 1);
	if (IsTunnelTile(to.tile)) return curve + 100 * (step.tiles_skipped + 1);
	/* Both heads of a bridge cost the way between them. */
	if (IsBridgeTile(to.tile)) return curve + 100 * GetTunnelBridgeLength(to.tile, GetOtherBridgeEnd(to.tile));
	return curve + ((to.td & 7) < 2 ? 100 : 70);
}

class TrainsWithoutSignals : public OfEachPathfinder<TrainsOnNetwork> {
protected:
	// Roads become tracks too, which gives the trains more ways. Then all plain tracks are made
	// anew without signals, because neither price list has a price for them.
	void LayNetwork()
	{
		LayRandomNetwork(this->dice, this->company->index);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const bool is_road = IsNormalRoadTile(tile);
			if (is_road) LayRandomTracks(this->dice, tile, this->company->index, SIGTYPE_NORMAL, SIGTYPE_NORMAL);
			if (!IsPlainRailTile(tile)) continue;
			MakeRailNormal(tile, this->company->index, GetTrackBits(tile), RAILTYPE_RAIL);
		}
	}

	/** Of the nearest depot; INT_MAX when there is none. */
	template <class Follower>
	int GetCostToDepot() const
	{
		const auto price = [](const Place &from, const Follower &step, const Place &to) {
			return GetParam() == VPF_NPF ? GetGeneralPrice(from, step, to) : GetFastPrice(from, step, to);
		};
		// The track under the train is the start at cost 0, so it is not paid for itself.
		const Place start{this->train->tile, this->train->GetVehicleTrackdir()};
		int best = INT_MAX;
		for (const auto &[place, cost] : FindAllCosts<Follower>(this->train, {{start, 0}}, price)) {
			if (IsRailDepotTile(place.tile)) best = std::min(best, cost);
		}
		return best;
	}

	template <class Follower>
	void LookForDepot()
	{
		// The setting has to agree with the follower about turns of 90 degrees, or the two costs
		// would belong to different sets of ways.
		_settings_game.pf.forbid_90_deg = std::is_same_v<Follower, CFollowTrackRailNo90>;
		// The setting was written without a command, so the pathfinder must be told by hand that
		// what it remembers may no longer hold.
		ZodiNotifyTrackLayoutChange();
		const int cost = this->GetCostToDepot<Follower>();
		const NearestDepotResult any = TrainFindNearestDepot(this->train, 0);
		if (cost == INT_MAX) {
			// The exhaustive search only looks ahead of the train. A depot may still lie behind
			// it, and then the answer must say so with reverse.
			EXPECT_TRUE(any.tile == INVALID_TILE || any.reverse) << this->train->tile;
			return;
		}
		this->found++;
		ASSERT_NE(any.tile, INVALID_TILE) << this->train->tile << ", cost " << cost;
		EXPECT_TRUE(IsRailDepotTile(any.tile));
		EXPECT_FALSE(any.reverse);
		this->ExpectCostToDepot(TrainFindNearestDepot, this->train, cost);
	}

	int found = 0;
};

TEST_P(TrainsWithoutSignals, FindTheNearestDepot)
{
	this->train->parts_max_speed = 0; // no bridge is too slow
	for (int i = 0; i < 4000 && !this->HasFailure(); i++) {
		if (i % 50 == 0) this->LayNetwork();
		if (!this->PutTrainSomewhere()) continue;
		this->LookForDepot<CFollowTrackRail>();
		this->LookForDepot<CFollowTrackRailNo90>();
	}
	// Keeps the test from passing on networks where hardly a train reaches a depot. Both followers
	// count, so one placement can add two.
	EXPECT_GT(this->found, 90);
}
INSTANTIATE_TEST_SUITE_P(, TrainsWithoutSignals, EACH_PATHFINDER);

/* Paths that are taken. */

class ReservingTrains : public OfEachPathfinder<TrainsOnLines> {
protected:
	/** Path signals, and a station with platforms all over the land. */
	void LayLinesWithPlatforms()
	{
		this->LayLines(SIGTYPE_PBS, SIGTYPE_PBS_ONEWAY);
		this->station = Station::Create(TileXY(LINE, LINE));
		for (int i = 0; i < 15; i++) {
			// Multiplying a tile index by LINE multiplies both coordinates: TileXY(2, 3) becomes
			// TileXY(2 * LINE, 3 * LINE). So the start lies on a point of the grid with that
			// spacing.
			const TileIndex start = (TileXY(1, 1) + RandomTile(this->dice, 14)) * LINE;
			const Axis axis = static_cast<Axis>(this->dice.Next(AXIS_END));
			// Running from 1 to LINE - 1 leaves the grid points at both ends of the platform as
			// they are.
			for (unsigned t = 1; t < LINE; t++) {
				const TileIndex tile = start + TileOffsByDiagDir(AxisToDiagDir(axis)) * t;
				MakeRailStation(tile, this->company->index, this->station->index, axis, 0, RAILTYPE_RAIL);
				this->station->train_area.Add(tile);
			}
		}
	}

	/** A train that holds only the track below it; null when somebody else is too near. */
	Train *AddTrain()
	{
		this->train = Train::Create();
		this->train->owner = this->company->index;
		this->train->compat_rail_types = 1 << RAILTYPE_RAIL;
		if (this->PutTrainSomewhere() && !IsJunction(this->train->tile)) {
			const Trackdir td = this->train->GetVehicleTrackdir();
			// Both directions are checked before anything is reserved, and the reservation comes
			// last, so a train that is turned down has nothing to give back.
			const bool is_alone = IsWaitingPositionFree(this->train, this->train->tile, td) &&
								  IsWaitingPositionFree(this->train, this->train->tile, ReverseTrackdir(td));
			if (is_alone && TryReserveRailTrack(this->train->tile, TrackdirToTrack(td))) return this->train;
		}
		this->train->Destroy();
		return nullptr;
	}

	/** By its order, or to anywhere; where the path ends, which is only safe when the train has got it. */
	PBSTileInfo TakePath(Train *v)
	{
		// The three kinds of search are equally likely: a third goes to any safe place, and the
		// other two thirds are halved between a station and a tile.
		if (this->dice.Next(3) == 0) {
			const bool has_path = TryReserveSafeTrack(v, v->tile, v->GetVehicleTrackdir(), false);
			return has_path ? FollowTrainReservation(v) : PBSTileInfo{};
		}
		if (this->dice.Next(2) == 0) {
			v->current_order.MakeGoToStation(this->station->index);
		} else {
			v->dest_tile = this->AnyTile();
		}
		return DoTrainPathfind(v, 0, DIAGDIR_NE, TRACK_BIT_NONE, true).target;
	}

	Station *station = nullptr;
};

TEST_P(ReservingTrains, GetTheWholePathOrNothing)
{
	this->LayLinesWithPlatforms();
	std::map<Train *, PBSTileInfo> paths;
	int refusals = 0;
	for (int i = 0; i < 600; i++) {
		Train *const v = this->AddTrain();
		if (v == nullptr) continue;
		std::vector<TrackBits> before;
		// Taken after AddTrain, so it already includes the track under the new train.
		for (TileIndex tile = 0; tile < MapSize(); tile++) before.push_back(GetReservedTrackbits(tile));

		const PBSTileInfo end = this->TakePath(v);
		if (end.safe) {
			// Trains that succeed stay on the map with their paths. The land fills up, and that is
			// what brings about the refusals counted below.
			paths[v] = FollowTrainReservation(v);
			EXPECT_EQ(paths[v].tile, end.tile);
			EXPECT_EQ(paths[v].trackdir, end.trackdir);
			continue;
		}
		refusals++;
		for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), before[tile]) << tile;
		// This track was reserved by AddTrain and not by the search, so the comparison above still
		// expects it. It must be freed before the train goes, or it would block others with no
		// owner left.
		UnreserveRailTrack(v->tile, TrackdirToTrack(v->GetVehicleTrackdir()));
		v->Destroy();
	}
	for (const auto &[v, end] : paths) EXPECT_EQ(FollowTrainReservation(v), end) << "nobody else has taken it";
	int platforms = 0;
	for (TileIndex tile : this->station->train_area) {
		// The area is one rectangle around scattered platforms, so it also takes in tiles that are
		// no station and cannot be asked for a station reservation.
		platforms += IsRailStationTile(tile) && HasStationReservation(tile);
	}
	EXPECT_GT(paths.size(), 50u);
	EXPECT_GT(platforms, 5);
	EXPECT_GT(refusals, 20);
}

INSTANTIATE_TEST_SUITE_P(, ReservingTrains, EACH_PATHFINDER);

/* Orders. */

using TrainsOfEachPathfinder = OfEachPathfinder<TrainsOnNetwork>;

TEST_P(TrainsOfEachPathfinder, TurnWhenTheWayIsShorterFromTheirEnd)
{
	for (unsigned x = 5; x < 30; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
	this->PutTrain(TileXY(15, 20), TRACKDIR_X_SW);
	const TileIndex behind = TileXY(4, 20);
	MakeRailDepot(behind, this->company->index, 0, DIAGDIR_SW, RAILTYPE_RAIL);
	EXPECT_TRUE(TrainFindNearestDepot(this->train, 0).reverse);
	// It is 15 tiles to this depot and 11 to the one behind; the four tiles saved do not make up
	// for turning round.
	const TileIndex ahead = TileXY(30, 20);
	MakeRailDepot(ahead, this->company->index, 0, DIAGDIR_NE, RAILTYPE_RAIL);
	ZodiNotifyTrackLayoutChange();
	EXPECT_EQ(TrainFindNearestDepot(this->train, 0).tile, ahead) << "though it is farther";

	this->train->dest_tile = ahead;
	EXPECT_FALSE(TrainCheckReverse(this->train));
	this->train->dest_tile = behind;
	EXPECT_TRUE(TrainCheckReverse(this->train));
	this->train->dest_tile = TileXY(10, 30);
	EXPECT_FALSE(TrainCheckReverse(this->train)) << "no way at all";
}

TEST_P(TrainsOfEachPathfinder, FindWaypointsOnTracksThatRunInACircle)
{
	const TileIndex corner = TileXY(20, 20);
	// The train leaves (21, 21) by (22, 21) and (22, 20) for the waypoint at (21, 20), and the
	// ring closes over (20, 20) and (20, 21). On its way it crosses (22, 20), which lies in the
	// waypoint's area without being a waypoint tile.
	const TrackBits ring[2][3] = {
		{TRACK_BIT_LOWER, TRACK_BIT_X, TRACK_BIT_RIGHT}, {TRACK_BIT_LEFT, TRACK_BIT_X, TRACK_BIT_UPPER}};
	for (int y = 0; y < 2; y++) {
		for (int x = 0; x < 3; x++) this->Lay(corner + TileXY(x, y), ring[y][x]);
	}
	Waypoint *const wp = Waypoint::Create(corner + 1);
	wp->facilities |= FACILITY_TRAIN;
	wp->train_area = TileArea(corner + 1, 2, 1); // it has another track somewhere
	MakeRailWaypoint(corner + 1, this->company->index, wp->index, AXIS_X, 0, RAILTYPE_RAIL);

	this->PutTrain(corner + TileXY(1, 1), TRACKDIR_X_SW);
	this->train->current_order.MakeGoToWaypoint(wp->index);
	EXPECT_TRUE(DoTrainPathfind(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false).found);
}

TEST_P(TrainsOfEachPathfinder, NeverWaitBehindSignalsThatTheyCannotPass)
{
	for (unsigned x = 10; x < 20; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
	const auto put_signal = [](TileIndex tile, Trackdir td, SignalType type) {
		SetHasSignals(tile, true);
		SetPresentSignals(tile, SignalAlongTrackdir(td));
		SetSignalType(tile, TRACK_X, type);
	};
	// This signal faces the other way, so the train cannot pass it. The path signal one tile
	// further would be a fine place to wait, but it must not be accepted, since it cannot be
	// reached.
	put_signal(TileXY(14, 20), TRACKDIR_X_NE, SIGTYPE_NORMAL);
	put_signal(TileXY(15, 20), TRACKDIR_X_SW, SIGTYPE_PBS);
	this->PutTrain(TileXY(10, 20), TRACKDIR_X_SW);
	EXPECT_FALSE(TryReserveSafeTrack(this->train, this->train->tile, TRACKDIR_X_SW, false));
}

TEST_P(TrainsOfEachPathfinder, PayForClimbs)
{
	_settings_game.pf.npf.npf_rail_slope_penalty = 150;
	_settings_game.pf.zodi.rail_slope_penalty = 150;
	// Raises the edge between tiles 14 and 15, so the train climbs on one and descends on the
	// next. Only the climb is charged: ten tiles and 150 make 1150.
	for (unsigned y = 20; y <= 21; y++) SetTileHeight(TileXY(15, y), 1);
	for (unsigned x = 10; x < 20; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
	MakeRailDepot(TileXY(20, 20), this->company->index, 0, DIAGDIR_NE, RAILTYPE_RAIL);
	this->PutTrain(TileXY(10, 20), TRACKDIR_X_SW);
	this->ExpectCostToDepot(TrainFindNearestDepot, this->train, 10 * 100 + 150);
}

INSTANTIATE_TEST_SUITE_P(, TrainsOfEachPathfinder, EACH_PATHFINDER);

/** Two tracks lead to the destination; the straight one is shorter. */
class TrainsWithTwoWays : public OfEachPathfinder<TrainsOnNetwork> {
protected:
	void SetUp() override
	{
		OfEachPathfinder::SetUp();
		// Between the two switches the straight way has seven tiles for 700. The siding has five
		// for 500 and four corner pieces for about 284, and four bends on top, so it is taken only
		// when something else makes the straight way worse.
		for (unsigned x = 11; x < 20; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
		for (unsigned x = 13; x <= 17; x++) this->Lay(TileXY(x, 21), TRACK_BIT_X);
		this->Lay(TileXY(12, 20), TRACK_BIT_X | TRACK_BIT_RIGHT);
		this->Lay(TileXY(12, 21), TRACK_BIT_LEFT);
		this->Lay(TileXY(18, 21), TRACK_BIT_UPPER);
		this->Lay(TileXY(18, 20), TRACK_BIT_X | TRACK_BIT_LOWER);
		MakeRailDepot(TileXY(20, 20), this->company->index, 0, DIAGDIR_NE, RAILTYPE_RAIL);
		this->PutTrain(TileXY(11, 20), TRACKDIR_X_SW);
		this->train->dest_tile = TileXY(20, 20);
	}

	static void PutSignal(SignalType type, Trackdir facing)
	{
		const TileIndex tile = TileXY(15, 20);
		SetHasSignals(tile, true);
		SetPresentSignals(tile, SignalAlongTrackdir(facing));
		SetSignalType(tile, TRACK_X, type);
	}
};

TEST_P(TrainsWithTwoWays, AvoidWhatHoldsThemUp)
{
	const auto pass_nothing = [] {};
	const auto pass_red_signal = [] { PutSignal(SIGTYPE_NORMAL, TRACKDIR_X_SW); };
	const auto pass_signal_from_behind = [] { PutSignal(SIGTYPE_PBS, TRACKDIR_X_NE); };
	// A one-way signal cannot be passed from behind, so here the siding is the only way left, not
	// merely the cheaper one.
	const auto pass_closed_signal = [] { PutSignal(SIGTYPE_PBS_ONEWAY, TRACKDIR_X_NE); };
	const auto cross_path = [] {
		// No train stands behind this reservation; the reserved tracks alone have to put the
		// search off.
		for (unsigned x = 13; x <= 17; x++) TryReserveRailTrack(TileXY(x, 20), TRACK_X);
	};
	const auto pass_platform = [this] {
		const Station *const st = Station::Create(TileXY(13, 20));
		for (unsigned x = 13; x <= 17; x++) {
			MakeRailStation(TileXY(x, 20), this->company->index, st->index, AXIS_X, 0, RAILTYPE_RAIL);
		}
	};
	const struct {
		const char *name;
		std::function<void()> prepare;
		Track choice;
	} cases[] = {
		{"nothing", pass_nothing, TRACK_X},
		{"red signal", pass_red_signal, TRACK_RIGHT},
		{"signal from behind", pass_signal_from_behind, TRACK_RIGHT},
		{"closed signal", pass_closed_signal, TRACK_RIGHT},
		{"reserved track", cross_path, TRACK_RIGHT},
		{"platform", pass_platform, TRACK_RIGHT},
	};
	for (const auto &c : cases) {
		// Lays the straight way again, so that each obstacle is judged by itself and not together
		// with the previous one. The siding stays as SetUp made it.
		for (unsigned x = 13; x <= 17; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
		c.prepare();
		ZodiNotifyTrackLayoutChange();
		// Asks at the switch itself, where TRACK_X goes straight on and TRACK_RIGHT leads into the
		// siding.
		const TrainPath path = DoTrainPathfind(this->train, TileXY(12, 20), DIAGDIR_SW, TRACK_BIT_ALL, false);
		EXPECT_EQ(path.track, c.choice) << c.name;
		EXPECT_TRUE(path.found) << c.name;
	}
}
INSTANTIATE_TEST_SUITE_P(, TrainsWithTwoWays, EACH_PATHFINDER);

} // namespace
