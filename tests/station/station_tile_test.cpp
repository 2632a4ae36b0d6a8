/**
 * Station tiles: the ways through them, the land under them, and their owners.
 */
#include "catalogue/texts/land.h"
#include "company/economy.h"
#include "station/airport.h"
#include "station/roadstop_cmd.h"
#include "support/station_world.h"

namespace {

// The tests shape one tile at (10, 10) anew with the map's own functions, while the station they
// name is founded apart, at (30, 10).
class StationTiles : public StationWorld {
protected:
	void SetUp() override
	{
		StationWorld::SetUp();
		this->st = this->FoundStation(TileXY(30, 10), this->company->index);
	}

	// Directions of travel are reduced to tracks, so a result tells where a vehicle may go, but
	// not which way along it.
	static TrackBits GetTracks(
		TileIndex tile, TransportType mode, unsigned types = 0, DiagDirection side = INVALID_DIAGDIR)
	{
		return TrackdirBitsToTrackBits(TrackStatusToTrackdirBits(GetTileTrackStatus(tile, mode, types, side)));
	}

	const TileIndex tile = TileXY(10, 10);
	Station *st = nullptr;
};

TEST_F(StationTiles, LetVehiclesThroughAlongTheirAxis)
{
	const Owner owner = this->company->index;
	MakeRoadStop(tile, owner, st->index, ROADSTOP_BUS, ROADTYPES_ROAD, DIAGDIR_SE);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_ROAD), TRACK_BIT_Y);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_ROAD, DIAGDIR_SE), TRACK_BIT_Y);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_ROAD, DIAGDIR_NW), TRACK_BIT_NONE) << "its back wall";
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_TRAM), TRACK_BIT_NONE);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_RAIL), TRACK_BIT_NONE);
	MakeDriveThroughRoadStop(tile, owner, owner, owner, st->index, ROADSTOP_TRUCK, ROADTYPES_ALL, AXIS_X);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_TRAM, DIAGDIR_NE), TRACK_BIT_X);
	EXPECT_EQ(GetTracks(tile, TRANSPORT_ROAD, ROADTYPES_TRAM, DIAGDIR_SE), TRACK_BIT_NONE);

	// Each of the six tracks is a bit, together 63. At x = 0 the bits 1, 4 and 32 are missing,
	// which leaves 26; at y = 0 it is 2, 4 and 16, which leaves 41. The corner keeps what both
	// have: 26 & 41 = 8.
	static constexpr struct {
		unsigned x, y, tracks;
	} BUOYS[] = {{5, 5, 63}, {0, 5, 26}, {5, 0, 41}, {0, 0, 8}};
	for (const auto &buoy : BUOYS) {
		MakeBuoy(TileXY(buoy.x, buoy.y), OWNER_NONE, st->index, WATER_CLASS_SEA);
		EXPECT_EQ(GetTracks(TileXY(buoy.x, buoy.y), TRANSPORT_WATER), buoy.tracks);
	}
}

TEST_F(StationTiles, StayWhileTheLandReachesTheirEntrances)
{
	const Owner owner = this->company->index;
	// Takes the new lowest height and the slope. One level down, the corners that the slope raises
	// by one level are back at the height the tile has now.
	const auto reshape = [this](Slope tileh, unsigned levels_down) {
		const unsigned z = GetTileZ(tile) - levels_down * TILE_HEIGHT;
		return _tile_type_station_procs.terraform_tile(tile, DCF_NO_STRUCTURES, z, tileh);
	};
	// Success alone isn't enough: the price has to be that of one foundation, so a change at any
	// other cost doesn't count as staying.
	const auto stays = [&](Slope tileh, unsigned levels_down = 1) {
		const CommandCost cost = reshape(tileh, levels_down);
		return cost.Succeeded() && cost.GetCost() == _price[BPR_FOUNDATION_BUILD];
	};
	MakeRailStation(tile, owner, st->index, AXIS_X, 0, RAILTYPE_RAIL);
	EXPECT_TRUE(stays(SLOPE_ENW));
	EXPECT_TRUE(stays(SLOPE_NW)) << "a bank along the track";
	EXPECT_FALSE(stays(SLOPE_NE)) << "it ends in the air";
	EXPECT_FALSE(stays(SLOPE_ENW, 0)) << "higher than before";
	EXPECT_FALSE(stays(SLOPE_STEEP_N));
	// This stop has one entrance, so the north-east edge has to keep its height; with SLOPE_SW
	// that is the low edge.
	MakeRoadStop(tile, owner, st->index, ROADSTOP_BUS, ROADTYPES_ROAD, DIAGDIR_NE);
	EXPECT_TRUE(stays(SLOPE_NE));
	EXPECT_FALSE(stays(SLOPE_SW));
	// No entrance needs support here, so a single raised corner is enough.
	MakeStation(tile, owner, st->index, STATION_AIRPORT, 0);
	EXPECT_TRUE(stays(SLOPE_W));
	_settings_game.construction.autoslope = false;
	EXPECT_FALSE(stays(SLOPE_W));
}

/** A company leaves whose stop stands on a rival's road. */
TEST_F(StationTiles, LeaveTheRoadToItsOwner)
{
	const Owner rival = DoStartupNewCompany(false)->index;
	const Owner owner = this->company->index;
	this->company->road_types = ROADTYPES_ALL;
	_current_company = owner;
	MakeRoadNormal(tile, ROAD_X, ROADTYPES_ROAD, this->town->index, rival, OWNER_NONE);
	RoadStopToBuild stop;
	stop.drive_through = true;
	ASSERT_TRUE(Do(CMD_BUILD_ROAD_STOP, tile, stop).Succeeded());

	TileDesc desc;
	GetTileDesc(tile, &desc);
	EXPECT_EQ(desc.text, TXT_LAND_TILE_BUS_STOP);
	EXPECT_EQ(desc.owners[0], owner);
	EXPECT_EQ(desc.owner_labels[1], TXT_LAND_INFO_ROAD_OWNER);
	EXPECT_EQ(desc.owners[1], rival);

	// With INVALID_OWNER nobody takes over, so the stop goes and the road stays. With a real new
	// owner, as below, the tile just changes hands.
	ChangeTileOwner(tile, owner, INVALID_OWNER);
	ASSERT_TRUE(IsNormalRoadTile(tile));
	EXPECT_EQ(GetRoadOwner(tile, ROADTYPE_ROAD), rival);

	ChangeTileOwner(st->sign_tile, owner, rival);
	EXPECT_EQ(GetTileOwner(st->sign_tile), rival);
}

TEST_F(StationTiles, TurnTheRadarsOfAirports)
{
	constexpr uint8_t RADAR = 31;
	MakeStation(tile, this->company->index, st->index, STATION_AIRPORT, RADAR);
	// This enters the tile among the animated ones; otherwise AnimateAnimatedTiles would pass it
	// by.
	_tile_type_station_procs.tile_loop(tile);
	const auto run = [](int ticks) {
		for (; ticks > 0; ticks--) {
			_tick_counter++;
			AnimateAnimatedTiles();
		}
	};
	// From 0 on, the frame moves at multiples of 4: tick 4 gives 1, tick 47 gives 44 / 4 = 11, and
	// at tick 48 the twelfth step wraps to 0.
	_tick_counter = 0;
	run(4);
	EXPECT_EQ(GetStationAnimationFrame(tile), 1);
	run(43);
	EXPECT_EQ(GetStationAnimationFrame(tile), 11);
	run(1);
	EXPECT_EQ(GetStationAnimationFrame(tile), 0);
}

} // namespace
