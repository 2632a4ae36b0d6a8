#include "command/setting_cmd.h"
#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "pathfinder/exhaustive_search.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/pathfinder.h"
#include "pathfinder/zodi/zodi.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/state_hash.h"
#include "settings/find_setting.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

namespace {

class FastTrains : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->dice.SetSeed(7);
		this->train = Train::Create();
		this->train->owner = this->company->index;
		this->train->compat_rail_types = 1 << RAILTYPE_RAIL;
		this->train->parts_max_speed = 100;
	}

	TileIndex AnyTile() { return RandomTile(this->dice, this->side); }

	void PutTrain(TileIndex tile, Trackdir td) const
	{
		this->train->tile = tile;
		this->train->track_bits = TrackToTrackBits(TrackdirToTrack(td));
		this->train->direction = TrackdirToDirection(td);
		UpdateVehiclePosHash(this->train, 0, 0);
	}

	/** Puts the train on any track; false when there is none. */
	bool PutTrainSomewhere()
	{
		const TileIndex tile = this->AnyTile();
		if (!IsPlainRailTile(tile) || GetReservedTrackbits(tile) != TRACK_BIT_NONE) return false;
		const Track track = FindFirstTrack(GetTrackBits(tile));
		this->PutTrain(tile, static_cast<Trackdir>(track | this->dice.Next(2) << 3));
		return true;
	}

	Randomizer dice;
	Train *train = nullptr;
	unsigned side = NETWORK_SIDE; ///< of the square where tracks lie
};

/* Without signals. */

class FastTrainsWithoutSignals : public FastTrains {
protected:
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

	static int CountTracksAt(TileIndex tile, TrackBits at_edge)
	{
		return IsPlainRailTile(tile) ? CountBits<uint8_t>(GetTrackBits(tile) & at_edge) : 0;
	}

	/** The price list, told another way: by the turns of a train. */
	static int Price(const Place &from, const auto &step, const Place &to)
	{
		static constexpr TrackBits AT_EDGE[] = {
			TRACK_BIT_3WAY_NE, TRACK_BIT_3WAY_SE, TRACK_BIT_3WAY_SW, TRACK_BIT_3WAY_NW};
		static constexpr int TURNS[] = {0, 100, 600, 0, 100, 0, 600, 100};
		int cost = TURNS[DirDifference(TrackdirToDirection(from.td), TrackdirToDirection(to.td))];
		const DiagDirection exit = TrackdirToExitdir(from.td);
		const bool from_switch = CountTracksAt(from.tile, AT_EDGE[exit]) > 1;
		if (from_switch && CountTracksAt(to.tile, AT_EDGE[ReverseDiagDir(exit)]) > 1) cost += 100;

		cost += (to.td & 7) < 2 ? 100 : 71;
		cost += (step.is_station ? 1100 : 100) * step.tiles_skipped + (step.is_station ? 1000 : 0);
		if (IsLevelCrossingTile(to.tile)) cost += 300;
		if (IsBridgeTile(to.tile) && GetTunnelBridgeDirection(to.tile) == TrackdirToExitdir(to.td)) cost += 200;
		return from.tile == to.tile ? cost + 5000 : cost;
	}

	/** Of the nearest depot; INT_MAX when there is none. */
	template <class Follower>
	int GetCostToDepot() const
	{
		const auto price = [](const Place &from, const Follower &step, const Place &to) {
			return Price(from, step, to);
		};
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
		_settings_game.pf.forbid_90_deg = std::is_same_v<Follower, CFollowTrackRailNo90>;
		const int cost = this->GetCostToDepot<Follower>();
		const NearestDepotResult any = ZodiTrainFindNearestDepot(this->train, 0);
		if (cost == INT_MAX) {
			EXPECT_TRUE(any.tile == INVALID_TILE || any.reverse) << this->train->tile;
			return;
		}
		this->found++;
		ASSERT_NE(any.tile, INVALID_TILE) << this->train->tile << ", cost " << cost;
		EXPECT_TRUE(IsRailDepotTile(any.tile));
		EXPECT_FALSE(any.reverse);
		const NearestDepotResult in_reach = ZodiTrainFindNearestDepot(this->train, cost);
		EXPECT_NE(in_reach.tile, INVALID_TILE) << this->train->tile << ", cost " << cost;
		EXPECT_EQ(in_reach.best_length, static_cast<uint32_t>(cost) / 2);
		EXPECT_EQ(ZodiTrainFindNearestDepot(this->train, cost - 1).tile, INVALID_TILE) << this->train->tile;
	}

	int found = 0;
};

TEST_F(FastTrainsWithoutSignals, FindTheNearestDepot)
{
	this->train->parts_max_speed = 0; // no bridge is too slow
	for (int i = 0; i < 4000 && !this->HasFailure(); i++) {
		if (i % 50 == 0) this->LayNetwork();
		if (!this->PutTrainSomewhere()) continue;
		this->LookForDepot<CFollowTrackRail>();
		this->LookForDepot<CFollowTrackRailNo90>();
	}
	EXPECT_GT(this->found, 90);
}

/* With signals: lines as on squared paper, joined wherever they cross. */

class FastTrainsWithSignals : public FastTrains {
protected:
	static constexpr unsigned SIDE = 60;
	static constexpr unsigned LINE = 4; ///< from one junction to the next

	void SetUp() override
	{
		FastTrains::SetUp();
		this->side = SIDE;
	}

	static bool IsJunction(TileIndex tile) { return TileX(tile) % LINE == 0 && TileY(tile) % LINE == 0; }

	void PutSignals(TileIndex tile, Track track, SignalType first, SignalType last)
	{
		const uint8_t places = SignalOnTrack(track);
		const uint8_t any_place = SignalAlongTrackdir(static_cast<Trackdir>(track | this->dice.Next(2) << 3));
		SetHasSignals(tile, true);
		SetPresentSignals(tile, this->dice.Next(4) == 0 ? any_place : places);
		SetSignalStates(tile, this->dice.Next(16) & places);
		SetSignalType(tile, track, static_cast<SignalType>(first + this->dice.Next(last - first + 1)));
	}

	/** A signal between every two junctions, and here and there a depot. */
	void LayLines(SignalType first, SignalType last)
	{
		for (unsigned y = 1; y < SIDE; y++) {
			for (unsigned x = 1; x < SIDE; x++) {
				if (x % LINE != 0 && y % LINE != 0) continue;
				const TileIndex tile = TileXY(x, y);
				const Track track = y % LINE == 0 ? TRACK_X : TRACK_Y;
				MakeRailNormal(tile, this->company->index, IsJunction(tile) ? TRACK_BIT_ALL : TrackToTrackBits(track),
					RAILTYPE_RAIL);
				if (x % LINE == 2 || y % LINE == 2) this->PutSignals(tile, track, first, last);
				if ((x % LINE == 1 || y % LINE == 1) && this->dice.Next(100) == 0) {
					MakeRailDepot(
						tile, this->company->index, 0, track == TRACK_X ? DIAGDIR_NE : DIAGDIR_NW, RAILTYPE_RAIL);
				}
			}
		}
	}
};

struct Journey {
	TileIndex from;
	Trackdir td;
	TileIndex to;
};

struct Answers {
	Track track;
	bool found;
	TileIndex depot;
	bool depot_behind;
	bool reverse;

	bool operator==(const Answers &) const = default;
};

class RememberedCosts : public FastTrainsWithSignals {
protected:
	void PlanJourneys()
	{
		while (this->journeys.size() < 25) {
			const TileIndex from = this->AnyTile();
			const TileIndex to = this->AnyTile();
			if (!IsPlainRailTile(from) || IsJunction(from) || !IsPlainRailTile(to)) continue;
			const Track track = FindFirstTrack(GetTrackBits(from));
			this->journeys.push_back({from, static_cast<Trackdir>(track | this->dice.Next(2) << 3), to});
		}
	}

	Answers Ask(const Journey &journey) const
	{
		this->PutTrain(journey.from, journey.td);
		this->train->dest_tile = journey.to;
		const TrainPath path = ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false);
		const NearestDepotResult depot = ZodiTrainFindNearestDepot(this->train, 0);
		return {path.track, path.found, depot.tile, depot.reverse, ZodiTrainCheckReverse(this->train)};
	}

	/** How many answers were others if nothing had been remembered. */
	int CountWrongAnswers() const
	{
		std::vector<Answers> answers;
		for (const Journey &journey : this->journeys) answers.push_back(this->Ask(journey));
		int wrong = 0;
		for (size_t i = 0; i < answers.size(); i++) {
			NotifyTrackLayoutChange();
			wrong += this->Ask(this->journeys[i]) != answers[i];
		}
		for (const Journey &journey : this->journeys) this->Ask(journey); // to remember much again
		return wrong;
	}

	/** Takes track away behind the pathfinder's back, or as players do it. */
	void RemoveTracks(int tries, bool secretly)
	{
		for (int i = 0; i < tries; i++) {
			const TileIndex tile = this->AnyTile();
			if (!IsPlainRailTile(tile) || IsJunction(tile)) continue;
			if (secretly) {
				DoClearSquare(tile);
			} else {
				Do(CMD_LANDSCAPE_CLEAR, tile);
			}
		}
	}

	std::vector<Journey> journeys;
};

TEST_F(RememberedCosts, NeverChangeTheWay)
{
	const Owner rival = DoStartupNewCompany(false)->index;
	this->LayLines(SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
	for (unsigned y = 1; y < SIDE; y++) SetTileOwner(TileXY(LINE * 7, y), rival);
	this->PlanJourneys();
	EXPECT_EQ(this->CountWrongAnswers(), 0);

	this->RemoveTracks(20, false);
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after tracks were removed";

	int penalty = -1;
	GetSettingFromName("pf.zodi.rail_curve45_penalty", &penalty);
	ASSERT_TRUE(Do(CMD_CHANGE_SETTING, 0, NewSettingValue{static_cast<uint32_t>(penalty), 3000}.Pack()).Succeeded());
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after a setting was changed";

	ChangeOwnershipOfCompanyItems(rival, this->company->index);
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after a takeover";

	this->RemoveTracks(200, true);
	EXPECT_GT(this->CountWrongAnswers(), 0) << "nothing was remembered at all";
}

/* Paths that are taken. */

class ReservingTrains : public FastTrainsWithSignals {
protected:
	/** Path signals, and a station with platforms all over the land. */
	void LayLinesWithPlatforms()
	{
		this->LayLines(SIGTYPE_PBS, SIGTYPE_PBS_ONEWAY);
		this->station = Station::Create(TileXY(LINE, LINE));
		for (int i = 0; i < 15; i++) {
			const TileIndex start = TileXY(LINE * (1 + this->dice.Next(14)), LINE * (1 + this->dice.Next(14)));
			const Axis axis = static_cast<Axis>(this->dice.Next(AXIS_END));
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
		if (this->dice.Next(3) == 0) {
			const bool has_path = ZodiTrainFindNearestSafeTile(v, v->tile, v->GetVehicleTrackdir(), false);
			return has_path ? FollowTrainReservation(v) : PBSTileInfo{};
		}
		if (this->dice.Next(2) == 0) {
			v->current_order.MakeGoToStation(this->station->index);
		} else {
			v->dest_tile = this->AnyTile();
		}
		return ZodiTrainChooseTrack(v, 0, DIAGDIR_NE, TRACK_BIT_NONE, true).target;
	}

	Station *station = nullptr;
};

TEST_F(ReservingTrains, GetTheWholePathOrNothing)
{
	this->LayLinesWithPlatforms();
	std::map<Train *, PBSTileInfo> paths;
	int refusals = 0;
	for (int i = 0; i < 600; i++) {
		Train *const v = this->AddTrain();
		if (v == nullptr) continue;
		std::vector<TrackBits> before;
		for (TileIndex tile = 0; tile < MapSize(); tile++) before.push_back(GetReservedTrackbits(tile));

		const PBSTileInfo end = this->TakePath(v);
		if (end.safe) {
			paths[v] = FollowTrainReservation(v);
			EXPECT_EQ(paths[v].tile, end.tile);
			EXPECT_EQ(paths[v].trackdir, end.trackdir);
			continue;
		}
		refusals++;
		for (TileIndex tile = 0; tile < MapSize(); tile++) EXPECT_EQ(GetReservedTrackbits(tile), before[tile]) << tile;
		UnreserveRailTrack(v->tile, TrackdirToTrack(v->GetVehicleTrackdir()));
		v->Destroy();
	}
	for (const auto &[v, end] : paths) EXPECT_EQ(FollowTrainReservation(v), end) << "nobody else has taken it";
	int platforms = 0;
	for (TileIndex tile : this->station->train_area) {
		platforms += IsRailStationTile(tile) && HasStationReservation(tile);
	}
	EXPECT_GT(paths.size(), 50u);
	EXPECT_GT(platforms, 5);
	EXPECT_GT(refusals, 20);
}

/* What trains prefer. */

class TrainsWithOrders : public FastTrains {
protected:
	void Lay(TileIndex tile, TrackBits tracks) const
	{
		MakeRailNormal(tile, this->company->index, tracks, RAILTYPE_RAIL);
	}

	void LayPlatform(const Station *st, TileIndex tile, int length) const
	{
		for (int i = 0; i < length; i++) {
			MakeRailStation(tile + i, this->company->index, st->index, AXIS_X, 0, RAILTYPE_RAIL);
		}
	}

	Track Choose() const { return ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false).track; }
};

TEST_F(TrainsWithOrders, ChooseThePlatformThatFits)
{
	Station *const st = Station::Create(TileXY(13, 20));
	st->train_area = TileArea(TileXY(13, 20), 5, 2);
	this->Lay(TileXY(11, 20), TRACK_BIT_X);
	this->Lay(TileXY(12, 20), TRACK_BIT_X | TRACK_BIT_RIGHT);
	this->Lay(TileXY(12, 21), TRACK_BIT_LEFT);
	this->LayPlatform(st, TileXY(13, 20), 5);
	this->LayPlatform(st, TileXY(13, 21), 3);

	this->PutTrain(TileXY(11, 20), TRACKDIR_X_SW);
	this->train->current_order.MakeGoToStation(st->index);
	this->train->consist_length = 3 * TILE_SIZE;
	EXPECT_EQ(this->Choose(), TRACK_RIGHT);
	this->train->consist_length = 3 * TILE_SIZE + 1;
	EXPECT_EQ(this->Choose(), TRACK_X);
}

TEST_F(TrainsWithOrders, TurnWhenTheWayIsShorterFromTheirEnd)
{
	for (unsigned x = 5; x < 30; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
	this->PutTrain(TileXY(15, 20), TRACKDIR_X_SW);
	const TileIndex behind = TileXY(4, 20);
	MakeRailDepot(behind, this->company->index, 0, DIAGDIR_SW, RAILTYPE_RAIL);
	EXPECT_TRUE(ZodiTrainFindNearestDepot(this->train, 0).reverse);
	const TileIndex ahead = TileXY(30, 20);
	MakeRailDepot(ahead, this->company->index, 0, DIAGDIR_NE, RAILTYPE_RAIL);
	EXPECT_EQ(ZodiTrainFindNearestDepot(this->train, 0).tile, ahead) << "though it is farther";

	this->train->dest_tile = ahead;
	EXPECT_FALSE(ZodiTrainCheckReverse(this->train));
	this->train->dest_tile = behind;
	EXPECT_TRUE(ZodiTrainCheckReverse(this->train));
	this->train->dest_tile = TileXY(10, 30);
	EXPECT_FALSE(ZodiTrainCheckReverse(this->train)) << "no way at all";
}

TEST_F(TrainsWithOrders, FindWaypointsOnTracksThatRunInACircle)
{
	const TileIndex corner = TileXY(20, 20);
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
	EXPECT_TRUE(ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false).found);
}

} // namespace
