/**
 * What every tile writer leaves in the map. These bytes are a stored format.
 */
#include <ostream>
#include <vector>

#include <gtest/gtest.h>

#include "industry/industry_map.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/tunnel_map.h"
#include "map/unmovable_map.h"
#include "station/station_map.h"
#include "town/town_map.h"

namespace {

constexpr Owner COMPANY = static_cast<Owner>(3);
constexpr Owner OTHER = static_cast<Owner>(5);
// Four different digits, so that a lost or swapped half of the 16 bits in m2 shows.
constexpr uint16_t NUMBER = 0x1234;

// The bytes of one tile, widened to int so that they print as numbers and not as characters. The
// first holds type and height together, as type_height does.
struct Bytes {
	int type, m1, m2, m3, m4, m5, m6, m7;

	bool operator==(const Bytes &) const = default;
	friend std::ostream &operator<<(std::ostream &out, const Bytes &b)
	{
		// The base sticks to the stream, so it has to be set back to decimal after the last byte.
		out << std::hex;
		for (int byte : {b.type, b.m1, b.m2, b.m3, b.m4, b.m5, b.m6, b.m7}) out << byte << ' ';
		return out << std::dec;
	}
};

Bytes Read(TileIndex t)
{
	// The byte m7 lives in the second array, _me, under the same index.
	return {_m[t].type_height, _m[t].m1, _m[t].m2, _m[t].m3, _m[t].m4, _m[t].m5, _m[t].m6, _me[t].m7};
}

/** An old tile with something in every byte, height 5, in the desert, and a bridge along y above. */
void MakeOldTile(TileIndex t)
{
	// Bits left over from here betray a writer that forgets a byte. In 0xBD the bits 0x81 are
	// desert and bridge, which have to survive, and 0x3C is litter that has to go.
	_m[t] = Tile{
		MP_RAILWAY << 4 | 5,
		0xFF,
		0xFFFF,
		0xFF,
		0xFF,
		0xFF,
		0xBD,
	};
	_me[t].m7 = 0xFF;
}

TEST(TileBytes, AreWrittenOneWay)
{
	AllocateMap(64, 64);
	// The makers below are plain function pointers, so their lambdas cannot capture. A static can
	// be used without a capture.
	static TileIndex t;
	t = TileXY(20, 20);
	// Each row holds the raw bytes after one writer has run. Some arguments are split or shifted:
	// house 0x102 leaves 2 in m4 and its ninth bit as 0x40 in m3, while the ninth bit of an
	// industry's 0x102 becomes the 4 in m6. Three trees are stored as 2, so m5 is 2 << 6 | 6 =
	// 0x86. A tram owner gets four bits, so OWNER_NONE, which is 16, is written as 15 and gives
	// 0xF0 in m3.
	const struct {
		const char *name;
		// Headquarters and dock are made at t - 1, so that the tile read back at t is a further
		// part of them and not the one they start from.
		void (*make)();
		Bytes expected; ///< without height, desert and bridge
	} cases[] = {
		{"grass", [] { MakeClear(t, CLEAR_GRASS, 3); }, {0x00, 16, 0, 0, 0, 3, 0, 0}},
		{"desert", [] { MakeClear(t, CLEAR_DESERT, 1); }, {0x00, 16, 0, 0, 0, 0x15, 0, 0}},
		{"field", [] { MakeField(t, 8, NUMBER, 5); }, {0x00, 16, NUMBER, 8, 0, 0xAF, 0, 0}},
		{"trees", [] { MakeTree(t, TREE_CACTUS, 3, 6, TREE_GROUND_SHORE, 2); }, {0x40, 16, 0xE0, 27, 0, 0x86, 0, 0}},
		{"sea", [] { MakeSea(t); }, {0x60, 17, 0, 0, 0, 0, 0, 0}},
		{"shore", [] { MakeShore(t); }, {0x60, 17, 0, 0, 0, 1, 0, 0}},
		{"river", [] { MakeRiver(t, 0x77); }, {0x60, 17, 0, 2, 0x77, 0, 0, 0}},
		{"canal", [] { MakeCanal(t, COMPANY, 0x77); }, {0x60, 3, 0, 1, 0x77, 0, 0, 0}},
		{"lock", [] { MakeLockTile(t, COMPANY, LOCK_PART_UPPER, DIAGDIR_NW, WATER_CLASS_RIVER); },
			{0x60, 3, 0, 2, 0, 0x1B, 0, 0}},
		{"ship depot", [] { MakeShipDepot(t, COMPANY, NUMBER, DEPOT_PART_SOUTH, AXIS_Y, WATER_CLASS_CANAL); },
			{0x60, 3, NUMBER, 1, 0, 0x83, 0, 0}},
		{"lighthouse", [] { MakeUnmovable(t, UNMOVABLE_LIGHTHOUSE, OWNER_NONE); }, {0xA0, 16, 0, 0, 0, 1, 0, 0}},
		{"statue", [] { MakeStatue(t, COMPANY, NUMBER); }, {0xA0, 3, NUMBER, 0, 0, 2, 0, 0}},
		{"headquarters, west", [] { MakeCompanyHQ(t - 1, COMPANY); }, {0xA0, 3, 0, 2, 0, 4, 0, 0}},
		{"rail", [] { MakeRailNormal(t, COMPANY, TRACK_BIT_HORZ, RAILTYPE_MAGLEV); }, {0x10, 3, 0, 3, 0, 12, 0, 0}},
		{"rail depot", [] { MakeRailDepot(t, COMPANY, NUMBER, DIAGDIR_SW, RAILTYPE_ELECTRIC); },
			{0x10, 3, NUMBER, 1, 0, 0xC2, 0, 0}},
		{"town road", [] { MakeRoadNormal(t, ROAD_X, ROADTYPES_ROAD, NUMBER, OWNER_TOWN, OWNER_NONE); },
			{0x20, 15, NUMBER, 0xF0, 0, 10, 0, 0x40}},
		{"road and tram", [] { MakeRoadNormal(t, ROAD_Y, ROADTYPES_ALL, NUMBER, COMPANY, OTHER); },
			{0x20, 3, NUMBER, 0x55, 0, 5, 0, 0xC0}},
		{"crossing",
			[] { MakeRoadCrossing(t, OWNER_TOWN, OTHER, COMPANY, AXIS_Y, RAILTYPE_MONORAIL, ROADTYPES_ALL, NUMBER); },
			{0x20, 3, NUMBER, 0x52, 0, 0x41, 0, 0xCF}},
		{"tram depot", [] { MakeRoadDepot(t, COMPANY, NUMBER, DIAGDIR_NW, ROADTYPE_TRAM); },
			{0x20, 3, NUMBER, 0x30, 0, 0x83, 0, 0x83}},
		{"building site", [] { MakeHouseTile(t, NUMBER, 5, 2, 0x102, 0x77, 9); },
			{0x30, 0x77, NUMBER, 0x40, 2, 0x15, 0, 9}},
		{"house", [] { MakeHouseTile(t, NUMBER, 5, 3, 4, 0x77, 9); }, {0x30, 0x77, NUMBER, 0x80, 4, 0, 0, 9}},
		{"industry", [] { MakeIndustry(t, NUMBER, 0x102, 0x77, WATER_CLASS_INVALID); },
			{0x80, 0x60, NUMBER, 0, 0, 2, 4, 0x77}},
		{"platform", [] { MakeRailStation(t, COMPANY, NUMBER, AXIS_Y, 6, RAILTYPE_ELECTRIC); },
			{0x50, 3, NUMBER, 1, 0, 7, 0, 0}},
		{"waypoint", [] { MakeRailWaypoint(t, COMPANY, NUMBER, AXIS_X, 0, RAILTYPE_ELECTRIC); },
			{0x50, 3, NUMBER, 1, 0, 0, 0x38, 0}},
		{"bus bay", [] { MakeRoadStop(t, COMPANY, NUMBER, ROADSTOP_BUS, ROADTYPES_ROAD, DIAGDIR_SW); },
			{0x50, 3, NUMBER, 0x30, 0, 2, 0x18, 0x43}},
		{"lorry stop on a town's road",
			[] {
				// Stop and road have different owners: the company goes to m1 as 3, the town to
				// the low half of m7 as 15, next to the road type bit 0x40.
				MakeDriveThroughRoadStop(
					t, COMPANY, OWNER_TOWN, OWNER_NONE, NUMBER, ROADSTOP_TRUCK, ROADTYPES_ROAD, AXIS_Y);
			},
			{0x50, 3, NUMBER, 0xF0, 0, 5, 0x10, 0x4F}},
		{"dock, in the water", [] { MakeDock(t - 1, COMPANY, NUMBER, DIAGDIR_SW, WATER_CLASS_CANAL); },
			{0x50, 3, NUMBER, 1, 0, 4, 0x28, 0}},
		{"buoy", [] { MakeBuoy(t, OWNER_WATER, NUMBER, WATER_CLASS_RIVER); }, {0x50, 17, NUMBER, 2, 0, 0, 0x30, 0}},
		{"oil rig", [] { MakeOilRig(t, NUMBER, WATER_CLASS_SEA); }, {0x50, 16, NUMBER, 0, 0, 0, 0x20, 0}},
		{"rail bridge", [] { MakeBridgeRamp(t, COMPANY, 12, DIAGDIR_SE, TRANSPORT_RAIL, RAILTYPE_MONORAIL); },
			{0x90, 3, 0, 2, 0, 0x81, 0x30, 0}},
		{"road bridge", [] { MakeRoadBridgeRamp(t, COMPANY, 1, DIAGDIR_NW, ROADTYPES_ALL); },
			{0x90, 3, 0, 0x30, 0, 0x87, 4, 0xC3}},
		{"town bridge", [] { MakeRoadBridgeRamp(t, OWNER_TOWN, 1, DIAGDIR_NW, ROADTYPES_ROAD); },
			{0x90, 15, 0, 0, 0, 0x87, 4, 0x4F}},
		{"rail tunnel", [] { MakeRailTunnel(t, COMPANY, DIAGDIR_SW, RAILTYPE_MAGLEV); }, {0x90, 3, 0, 3, 0, 2, 0, 0}},
		{"road tunnel", [] { MakeRoadTunnel(t, COMPANY, DIAGDIR_SW, ROADTYPES_ROAD); },
			{0x90, 3, 0, 0x30, 0, 6, 0, 0x43}},
	};
	for (const auto &c : cases) {
		// The litter is laid afresh for each row, or a writer could profit from what the one
		// before it had cleared.
		MakeOldTile(t);
		c.make();
		Bytes expected = c.expected;
		// Height 5 and the bits 0x81 belong to the place and not to what stands on it, so the
		// writers have to keep them. Grass thus ends with 0x05 in the first byte and 0x81 in m6.
		expected.type |= 5;
		expected.m6 |= 0x81;
		EXPECT_EQ(Read(t), expected) << c.name;
	}

	/* Where a bridge cannot be, its bits mean something else and must not become one. */
	MakeOldTile(t);
	// Changing the type alone leaves the bridge bits of the old tile in m6. MakeClear() has to
	// drop them here, although it kept them in the loop above, where the old tile was a railway.
	SetTileType(t, MP_HOUSE);
	MakeClear(t, CLEAR_GRASS, 0);
	EXPECT_FALSE(IsBridgeAbove(t));
}

TEST(TileBytes, KeepSignalsOfParallelTracksApart)
{
	AllocateMap(64, 64);
	const TileIndex t = TileXY(20, 20);
	MakeRailNormal(t, COMPANY, TRACK_BIT_HORZ, RAILTYPE_RAIL);
	SetHasSignals(t, true);
	SetSignalType(t, TRACK_UPPER, SIGTYPE_PBS);
	SetSignalType(t, TRACK_LOWER, SIGTYPE_COMBO);
	SetSignalVariant(t, TRACK_LOWER, SIG_SEMAPHORE);
	// The upper track gets a signal for one direction and the lower track for both, which are the
	// starting points of the cycles at the end.
	SetPresentSignals(t, SignalAlongTrackdir(TRACKDIR_UPPER_E) | SignalOnTrack(TRACK_LOWER));
	SetSignalStateByTrackdir(t, TRACKDIR_LOWER_W, SIGNAL_STATE_GREEN);

	EXPECT_EQ(GetSignalType(t, TRACK_UPPER), SIGTYPE_PBS);
	EXPECT_EQ(GetSignalType(t, TRACK_LOWER), SIGTYPE_COMBO);
	// The semaphore was set for the lower track and must not spill over to the upper one.
	EXPECT_EQ(GetSignalVariant(t, TRACK_UPPER), SIG_ELECTRIC);
	EXPECT_TRUE(HasSignalOnTrackdir(t, TRACKDIR_UPPER_E));
	EXPECT_FALSE(HasSignalOnTrackdir(t, TRACKDIR_UPPER_W));
	// Just the westward signal was turned green, so the eastward one on the same track stays red.
	EXPECT_EQ(GetSignalStateByTrackdir(t, TRACKDIR_LOWER_E), SIGNAL_STATE_RED);
	EXPECT_EQ(GetSignalStateByTrackdir(t, TRACKDIR_LOWER_W), SIGNAL_STATE_GREEN);

	/* Block signals turn through both ways, one, and the other; path signals face one way only. */
	std::vector<int> sides;
	// The lower track uses the bits 1 and 2 and begins with both, 3, so it runs through 2, 1 and
	// 3. The upper track uses 4 and 8, begins with 8, and swaps between the two without ever
	// showing 12.
	for (int i = 0; i < 3; i++) CycleSignalSide(t, TRACK_LOWER), sides.push_back(GetPresentSignals(t) & 3);
	for (int i = 0; i < 3; i++) CycleSignalSide(t, TRACK_UPPER), sides.push_back(GetPresentSignals(t) & 12);
	EXPECT_EQ(sides, (std::vector<int>{2, 1, 3, 4, 8, 4}));
}

TEST(TileBytes, HoldReservationsOfParallelTracks)
{
	AllocateMap(64, 64);
	const TileIndex t = TileXY(20, 20);
	MakeRailNormal(t, COMPANY, TRACK_BIT_ALL, RAILTYPE_RAIL);
	EXPECT_TRUE(TryReserveTrack(t, TRACK_LOWER));
	EXPECT_FALSE(TryReserveTrack(t, TRACK_LOWER));
	// The track along x crosses the reserved lower one, whereas the upper one runs beside it and
	// may be held at the same time.
	EXPECT_FALSE(TryReserveTrack(t, TRACK_X));
	EXPECT_TRUE(TryReserveTrack(t, TRACK_UPPER));
	// The pair is not the sum of two flags: the lower track alone is 0x400, a bit that is not set
	// in 0xB00. Releasing one of the two therefore has to rewrite the field for the track that
	// remains.
	EXPECT_EQ(_m[t].m2, 0xB00);
	UnreserveTrack(t, TRACK_UPPER);
	EXPECT_EQ(GetRailReservationTrackBits(t), TRACK_BIT_LOWER);
	EXPECT_EQ(_m[t].m2, 0x400);
}

TEST(TileBytes, TellTheRoadOnEveryKindOfTile)
{
	AllocateMap(64, 64);
	const TileIndex t = TileXY(20, 20);
	// Asks about one road type at a time, since road and tram bits on a tile are independent.
	const auto road = [&](RoadType rt, bool straight = false) { return GetAnyRoadBits(t, rt, straight); };

	MakeRoadNormal(t, ROAD_X, ROADTYPES_ROAD, 0, OWNER_TOWN, OWNER_NONE);
	EXPECT_EQ(road(ROADTYPE_ROAD), ROAD_X);
	EXPECT_EQ(road(ROADTYPE_TRAM), ROAD_NONE);
	// The four bits for this owner hold 15, which has to be read back as nobody and not as the
	// town.
	EXPECT_EQ(GetRoadOwner(t, ROADTYPE_TRAM), OWNER_NONE);
	EXPECT_TRUE(HasTownOwnedRoad(t));
	MakeRoadDepot(t, COMPANY, 0, DIAGDIR_SE, ROADTYPE_ROAD);
	EXPECT_EQ(road(ROADTYPE_ROAD), ROAD_SE);
	// The owners are given in the order road, tram, rail, and the axis is that of the road, so the
	// rails run across it, along y.
	MakeRoadCrossing(t, OTHER, OTHER, COMPANY, AXIS_X, RAILTYPE_RAIL, ROADTYPES_ALL, 0);
	EXPECT_EQ(road(ROADTYPE_TRAM), ROAD_X);
	EXPECT_EQ(GetRoadOwner(t, ROADTYPE_ROAD), OTHER);
	EXPECT_EQ(GetCrossingRailTrack(t), TRACK_Y);
	MakeDriveThroughRoadStop(t, COMPANY, OTHER, OTHER, 0, ROADSTOP_BUS, ROADTYPES_ROAD, AXIS_Y);
	EXPECT_EQ(road(ROADTYPE_ROAD), ROAD_Y);
	MakeRoadStop(t, COMPANY, 0, ROADSTOP_BUS, ROADTYPES_ROAD, DIAGDIR_NE);
	EXPECT_EQ(road(ROADTYPE_ROAD), ROAD_NE);
	MakeRoadTunnel(t, COMPANY, DIAGDIR_SE, ROADTYPES_ROAD);
	// A tunnel that leads to the southeast is entered from the northwest, so the tile has road on
	// that half alone. Asked for straight road, it reports both halves.
	EXPECT_EQ(road(ROADTYPE_ROAD), ROAD_NW);
	EXPECT_EQ(road(ROADTYPE_ROAD, true), ROAD_Y);
	// A road tunnel has the same tile type as a rail tunnel, so the question for its rails must be
	// answered with none.
	EXPECT_EQ(GetTileRailType(t), INVALID_RAILTYPE);
}

} // namespace
