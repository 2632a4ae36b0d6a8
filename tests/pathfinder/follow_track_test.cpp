/*
 * Checks single steps of the track followers: the tile and trackdirs that a step reaches, what it
 * passes over, or the error with which it is refused. Most tests lay a few tiles by hand, follow
 * them, then change the same tiles and follow again with the same follower, which reads the map
 * afresh at each call. The last test lays random networks instead and demands that steps can be
 * taken back. Results stay in the follower until its next `Follow`.
 */
#include "pathfinder/follow_track.h"

#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

namespace {

// A set with one bit, so that maglev counts as a wrong type below.
constexpr RailTypes ONLY_RAIL = 1 << RAILTYPE_RAIL;

// Gives the tests a company to own the tracks and a tile with free land around. Growing x leads
// south-west, so `tile + 1` is what a train on TRACKDIR_X_SW enters next.
class TrackFollower : public LandWorld {
protected:
	void SetUp() override
	{
		// The company exists only once the base class has set up its world.
		LandWorld::SetUp();
		this->owner = this->company->index;
	}

	void Lay(TileIndex t, TrackBits tracks) const { MakeRailNormal(t, this->owner, tracks, RAILTYPE_RAIL); }

	// The follower is given nothing but the vehicle, so owner and road types have to be set before
	// one is made from it.
	RoadVehicle *MakeRoadVehicle(RoadTypes types) const
	{
		RoadVehicle *const v = RoadVehicle::Create();
		v->owner = this->owner;
		v->compatible_road_types = types;
		return v;
	}

	const TileIndex tile = TileXY(20, 20);
	Owner owner = INVALID_OWNER;
};

TEST_F(TrackFollower, KnowsWhereTrainsCanGo)
{
	CFollowTrackRail step(this->owner, ONLY_RAIL);
	this->Lay(tile, TRACK_BIT_X);
	EXPECT_FALSE(step.Follow(tile, TRACKDIR_X_SW)) << "the end of the line";
	EXPECT_EQ(step.error, FOLLOW_ERR_NO_WAY);

	// The new tile is entered by its north-east side. The three tracks of the first set touch that
	// side, the lower one does not and must be missing from the result.
	this->Lay(tile + 1, TRACK_BIT_3WAY_NE | TRACK_BIT_LOWER);
	ASSERT_TRUE(step.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(step.new_tile, tile + 1);
	EXPECT_EQ(step.new_trackdirs, DiagdirReachesTrackdirs(DIAGDIR_SW));

	// Rails of somebody else are no way at all, while own rails of a wrong type have an error of
	// their own.
	SetTileOwner(tile + 1, OWNER_NONE);
	EXPECT_FALSE(step.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(step.error, FOLLOW_ERR_NO_WAY);
	MakeRailNormal(tile + 1, this->owner, TRACK_BIT_X, RAILTYPE_MAGLEV);
	EXPECT_FALSE(step.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(step.error, FOLLOW_ERR_RAIL_TYPE);

	MakeRailDepot(tile + 1, this->owner, 0, DIAGDIR_NE, RAILTYPE_RAIL);
	EXPECT_TRUE(step.Follow(tile, TRACKDIR_X_SW));
	// The trackdir leads into the depot, and the step out of it stays on the tile with the
	// opposite trackdir and exit direction.
	ASSERT_TRUE(step.Follow(tile + 1, TRACKDIR_X_SW)) << "it turns round inside";
	EXPECT_EQ(step.new_tile, tile + 1);
	EXPECT_EQ(step.new_trackdirs, TrackdirToTrackdirBits(TRACKDIR_X_NE));
	EXPECT_EQ(step.exit_direction, DIAGDIR_NE);
	// Now the depot opens to the south-east, so its north-east side is closed to the train.
	MakeRailDepot(tile + 1, this->owner, 0, DIAGDIR_SE, RAILTYPE_RAIL);
	EXPECT_FALSE(step.Follow(tile, TRACKDIR_X_SW)) << "a depot's wall";
}

TEST_F(TrackFollower, PassesTunnelsAndBridgesInOneStep)
{
	MakeBridgeRamp(tile, this->owner, 0, DIAGDIR_SW, TRANSPORT_RAIL, RAILTYPE_RAIL);
	// Ramps at 0 and 4 leave three tiles between them to skip. The two mouths of the tunnel lie
	// side by side, so there it is none.
	MakeBridgeRamp(tile + 4, this->owner, 0, DIAGDIR_NE, TRANSPORT_RAIL, RAILTYPE_RAIL);
	MakeRailTunnel(tile + 5, this->owner, DIAGDIR_SW, RAILTYPE_RAIL);
	MakeRailTunnel(tile + 6, this->owner, DIAGDIR_NE, RAILTYPE_RAIL);
	CFollowTrackRail step(this->owner, ONLY_RAIL);
	ASSERT_TRUE(step.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(step.new_tile, tile + 4);
	EXPECT_TRUE(step.is_bridge);
	EXPECT_EQ(step.tiles_skipped, 3);
	EXPECT_EQ(step.StepSpeedLimit(), 32);
	ASSERT_TRUE(step.Follow(tile + 4, TRACKDIR_X_SW));
	EXPECT_EQ(step.new_tile, tile + 5);
	ASSERT_TRUE(step.Follow(tile + 5, TRACKDIR_X_SW));
	EXPECT_TRUE(step.is_tunnel);
	EXPECT_EQ(step.tiles_skipped, 0);

	// This track leads to the ramp at `tile + 4` from the side of the bridge, where the ramp can
	// be entered from the bridge only.
	this->Lay(tile + 3, TRACK_BIT_X);
	EXPECT_FALSE(step.Follow(tile + 3, TRACKDIR_X_SW)) << "under the bridge, behind its ramp";
}

TEST_F(TrackFollower, RefusesSharpTurnsAndReservedTracks)
{
	// The upper track leaves by the north-east side. From there the left track turns by 90
	// degrees, and as it is the only one on the tile, the stricter follower has nothing left.
	const TileIndex next = TileAddByDiagDir(tile, TrackdirToExitdir(TRACKDIR_UPPER_E));
	this->Lay(tile, TRACK_BIT_UPPER);
	this->Lay(next, TRACK_BIT_LEFT);
	EXPECT_TRUE(CFollowTrackRail(this->owner, ONLY_RAIL).Follow(tile, TRACKDIR_UPPER_E));
	CFollowTrackRailNo90 no_90(this->owner, ONLY_RAIL);
	EXPECT_FALSE(no_90.Follow(tile, TRACKDIR_UPPER_E));
	EXPECT_EQ(no_90.error, FOLLOW_ERR_90DEG);

	// From the south-west side a train can take X, lower and left. A reserved X crosses them all.
	// A reserved upper track leaves the lower one, which runs beside it. A reserved lower track
	// leaves none, for the upper one, though free, does not touch the side of entry.
	static constexpr struct {
		Track reserved;
		TrackdirBits left;
	} CASES[] = {{TRACK_X, TRACKDIR_BIT_NONE}, {TRACK_UPPER, TrackdirToTrackdirBits(TRACKDIR_LOWER_E)},
		{TRACK_LOWER, TRACKDIR_BIT_NONE}};
	this->Lay(next, TRACK_BIT_ALL);
	for (const auto &c : CASES) {
		SetTrackReservation(next, TrackToTrackBits(c.reserved));
		CFollowTrackFreeRail free(this->owner, ONLY_RAIL);
		// The step succeeds in spite of the reservation, which counts only when
		// `DropReservedTrackdirs` narrows `new_trackdirs` and tells whether any is left.
		ASSERT_TRUE(free.Follow(tile, TRACKDIR_UPPER_E));
		EXPECT_EQ(free.DropReservedTrackdirs(), c.left != TRACKDIR_BIT_NONE);
		EXPECT_EQ(free.new_trackdirs, c.left) << static_cast<int>(c.reserved);
	}
}

TEST_F(TrackFollower, TurnsRoadVehiclesRoundWhereTheyCan)
{
	CFollowTrackRoad bus(this->MakeRoadVehicle(ROADTYPES_ROAD));
	CFollowTrackRoad tram(this->MakeRoadVehicle(ROADTYPES_TRAM));
	MakeRoadNormal(tile, ROAD_X, ROADTYPES_ALL, 0, this->owner, this->owner);
	// There is no road ahead, so the bus turns on its tile. The tram cannot do so on a piece that
	// goes straight through.
	ASSERT_TRUE(bus.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(bus.new_tile, tile);
	EXPECT_EQ(bus.new_trackdirs, TrackdirToTrackdirBits(TRACKDIR_X_NE));
	EXPECT_FALSE(tram.Follow(tile, TRACKDIR_X_SW));

	// Half a road is the end of a line: the tram can enter it and turns there with its next step.
	MakeRoadNormal(tile + 1, ROAD_NE, ROADTYPES_ALL, 0, this->owner, this->owner);
	ASSERT_TRUE(tram.Follow(tile, TRACKDIR_X_SW)) << "the end of the tram line";
	EXPECT_EQ(tram.new_tile, tile + 1);
	ASSERT_TRUE(tram.Follow(tile + 1, TRACKDIR_X_SW));
	EXPECT_EQ(tram.new_tile, tile + 1);
	EXPECT_EQ(tram.new_trackdirs, TrackdirToTrackdirBits(TRACKDIR_X_NE));
	EXPECT_EQ(tram.exit_direction, DIAGDIR_NE);

	// The depot belongs to nobody, and a vehicle may enter only those of its owner.
	MakeRoadDepot(tile + 1, OWNER_NONE, 0, DIAGDIR_NE, ROADTYPE_ROAD);
	EXPECT_FALSE(bus.Follow(tile, TRACKDIR_X_SW));
	EXPECT_EQ(bus.error, FOLLOW_ERR_OWNER);
}

TEST_F(TrackFollower, PassesPlatformsInOneStep)
{
	const Station *const st = Station::Create(tile);
	// The platform covers `tile + 1` to `tile + 4`. A step enters it at the first of them and ends
	// at the last, with three skipped.
	for (int x = 1; x <= 4; x++) MakeRailStation(tile + x, this->owner, st->index, AXIS_X, 0, RAILTYPE_RAIL);
	this->Lay(tile, TRACK_BIT_X);
	this->Lay(tile + 5, TRACK_BIT_X);

	CFollowTrackFreeRail step(this->owner, ONLY_RAIL);
	ASSERT_TRUE(step.Follow(tile, TRACKDIR_X_SW));
	EXPECT_TRUE(step.is_station);
	EXPECT_EQ(step.new_tile, tile + 4);
	EXPECT_EQ(step.tiles_skipped, 3);
	EXPECT_TRUE(step.DropReservedTrackdirs());
	// The reservation lies neither where the step enters nor where it ends, so the whole platform
	// has to be looked at.
	SetRailStationReservation(tile + 2, true);
	EXPECT_FALSE(step.DropReservedTrackdirs()) << "somebody stands on its way";
	EXPECT_EQ(step.error, FOLLOW_ERR_RESERVED);

	ASSERT_TRUE(step.Follow(tile + 4, TRACKDIR_X_SW));
	EXPECT_EQ(step.new_tile, tile + 5);
	EXPECT_FALSE(step.is_station);
	// The tile beside the platform's second one; its track runs across the axis of the station.
	this->Lay(tile + TileDiffXY(2, 1), TRACK_BIT_Y);
	EXPECT_FALSE(step.Follow(tile + TileDiffXY(2, 1), TRACKDIR_Y_NW)) << "a platform's side";
}

/** The tile that a step enters first; a train goes on from there to the end of the platform. */
template <class Follower>
TileIndex GetTileEntered(const Follower &step)
{
	// A step onto the platform above ends at `tile + 4` with 3 skipped, which gives `tile + 1`.
	// Bridges and tunnels skip tiles too, but there the way back starts at the far end, so nothing
	// is taken off.
	const int skipped = step.is_station ? step.tiles_skipped : 0;
	return step.new_tile - TileOffsByDiagDir(step.exit_direction) * skipped;
}

/** Takes every step of a network, and each of them back. Those that turn round on their tile are no steps. */
template <class Follower>
void ExpectStepsToLeadBack(Follower step, TransportType transport, RoadTypes types)
{
	int steps = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		for (uint8_t td : SetBits(TrackStatusToTrackdirBits(GetTileTrackStatus(tile, transport, types)))) {
			const Trackdir from = static_cast<Trackdir>(td);
			if (!step.Follow(tile, from) || step.new_tile == tile) continue;
			// The way back uses `step` again and would overwrite the trackdirs that the loop runs
			// through.
			const Follower there = step;
			for (uint8_t reached : SetBits(there.new_trackdirs)) {
				steps++;
				const TileIndex entered = GetTileEntered(there);
				EXPECT_TRUE(step.Follow(entered, ReverseTrackdir(static_cast<Trackdir>(reached))));
				// On the way back the step may itself run along a platform. From `tile + 5` it
				// ends at `tile + 1`, yet it entered `tile + 4`, where the way out began.
				EXPECT_EQ(GetTileEntered(step), tile) << "from " << entered;
				EXPECT_TRUE(HasBit(step.new_trackdirs, ReverseTrackdir(from))) << tile;
			}
		}
	}
	// A network with hardly any steps would pass without showing anything.
	EXPECT_GT(steps, 30);
}

TEST_F(TrackFollower, CanTakeEveryStepBack)
{
	const RoadVehicle *const bus = this->MakeRoadVehicle(ROADTYPES_ROAD);
	const RoadVehicle *const tram = this->MakeRoadVehicle(ROADTYPES_TRAM);
	Randomizer dice;
	// A fixed seed gives the same networks in each run, so a failure can be repeated.
	dice.SetSeed(3);
	for (int i = 0; i < 20 && !this->HasFailure(); i++) {
		LayRandomNetwork(dice, this->owner);
		ExpectStepsToLeadBack(CFollowTrackRail(this->owner, ONLY_RAIL), TRANSPORT_RAIL, ROADTYPES_NONE);
		ExpectStepsToLeadBack(CFollowTrackRailNo90(this->owner, ONLY_RAIL), TRANSPORT_RAIL, ROADTYPES_NONE);
		ExpectStepsToLeadBack(CFollowTrackRoad(bus), TRANSPORT_ROAD, ROADTYPES_ROAD);
		ExpectStepsToLeadBack(CFollowTrackRoad(tram), TRANSPORT_ROAD, ROADTYPES_TRAM);
	}
}

} // namespace
