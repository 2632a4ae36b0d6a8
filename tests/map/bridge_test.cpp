/*
 * Builds, replaces and clears bridges, aqueducts and tunnels by command, and checks the prices,
 * the errors and what tiles and vehicles look like afterwards. Where flat land will not do, tests
 * write tile heights directly, and they do so before they build. ErrorOf and Test ask what a
 * command would answer, while Do carries it out, so later checks in a test rest on what earlier
 * calls of Do have left on the map. No game loop runs: vehicles are moved by hand, by calling what
 * a tunnel or bridge tile does when a vehicle enters it.
 */
#include "map/bridge.h"

#include "catalogue/texts/error.h"
#include "map/tree_map.h"
#include "map/tunnelbridge_vehicle.h"
#include "map/unmovable_map.h"
#include "map/water.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "support/land_world.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

// These name only what is carried. The far end and the type of bridge are filled in by To().
constexpr BridgeToBuild RAIL = {.transport = TRANSPORT_RAIL};
constexpr BridgeToBuild ELECTRIC_RAIL = {.transport = TRANSPORT_RAIL, .rail_type = RAILTYPE_ELECTRIC};
constexpr BridgeToBuild MAGLEV = {.transport = TRANSPORT_RAIL, .rail_type = RAILTYPE_MAGLEV};
constexpr BridgeToBuild ROAD = {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD};
constexpr BridgeToBuild TRAM = {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_TRAM};
constexpr BridgeToBuild ROAD_AND_TRAM = {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ALL};
constexpr BridgeToBuild AQUEDUCT = {.transport = TRANSPORT_WATER};

// The bridge is taken by value, so the shared constants stay as they are.
BridgeToBuild To(TileIndex end, BridgeToBuild bridge, BridgeType type = 0)
{
	bridge.end = end;
	bridge.type = type;
	return bridge;
}

class Bridges : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		_settings_game.construction.longbridges = false;
		// Maglev is left out on purpose: a test expects it to be refused.
		this->company->rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC;
		this->company->road_types = ROADTYPES_ALL;
	}

	// Returns 0 when the command would succeed. INVALID_STRING_ID therefore still means a failure,
	// one without a message.
	static StringID ErrorOf(auto cmd, TileIndex tile, const auto &what)
	{
		const CommandCost result = DoCommand(tile, what, DCF_NO_STRUCTURES, cmd);
		return result.Failed() ? result.GetErrorMessage() : 0;
	}

	/** A valley along y, a level deep: its slopes are at x = 19 and x = 30. */
	static void DigValley()
	{
		// A tile lies between its own corner and the next. Tile 19 has its corners at heights 1
		// and 0, tile 30 at 0 and 1, and all tiles between them are flat at 0.
		for (TileIndex t = 0; t < MapSize(); t++) SetTileHeight(t, TileX(t) >= 20 && TileX(t) <= 30 ? 0 : 1);
	}
};

TEST_F(Bridges, CostMoreThanTheirLength)
{
	// The steps grow slowly: 1 three times, 2 twice, 3 three times, 4 four times, and so on. From
	// 24 at length 10 this leads to 32 at 12, 57 at 17 and 63 at 18.
	const int factors[] = {0, 1, 2, 3, 5, 7, 10, 13, 16, 20, 24};
	for (int length = 0; length <= 10; length++) EXPECT_EQ(CalcBridgeLenCostFactor(length), factors[length]);
	EXPECT_EQ(CalcBridgeLenCostFactor(18), 63);

	const Money ground = _price[BPR_GRASS_CLEAR] * 2;
	// The bridge covers six tiles with its ramps, and the factor for 6 is 10. Type 0 costs 80 /
	// 256 of the base price. Rails are paid once for each of the six tiles, roads twice.
	const Money bridge = _price[BPR_BRIDGE_BUILD] * 10 * 80 / 256; // four tiles between the ramps
	EXPECT_EQ(Test(CMD_BUILD_BRIDGE, TileXY(10, 10), To(TileXY(15, 10), RAIL)).GetCost(),
		ground + bridge + RailBuildCost(RAILTYPE_RAIL) * 6);
	EXPECT_EQ(Test(CMD_BUILD_BRIDGE, TileXY(10, 10), To(TileXY(15, 10), ROAD)).GetCost(),
		ground + bridge + _price[BPR_ROAD_BUILD] * 12);
	/* Who chooses a type sees what only the ground costs. */
	EXPECT_EQ(
		DoCommand(TileXY(10, 10), To(TileXY(15, 10), RAIL), DCF_NO_MONEY_CHECK, CMD_BUILD_BRIDGE).GetCost(), ground);
}

TEST_F(Bridges, FollowTheRules)
{
	MakeSea(TileXY(40, 10));
	// Four corners make tile (50, 13) a flat hilltop at level 1. A bridge that ends there has ends
	// of different heights, and one that goes on to x = 53 would run into it.
	SetTileHeight(TileXY(50, 13), 1); // a hill in the way
	SetTileHeight(TileXY(50, 14), 1);
	SetTileHeight(TileXY(51, 13), 1);
	SetTileHeight(TileXY(51, 14), 1);
	MakeUnmovable(TileXY(12, 30), UNMOVABLE_LIGHTHOUSE, OWNER_NONE);
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, TileXY(12, 40), To(TileXY(12, 45), RAIL)).Succeeded());

	// Refusals without a message are for orders that the rules never offer, such as an end outside
	// the map or a type not available. The long aqueduct also lies on flat land, yet its length is
	// reported: that is checked before the slopes.
	const struct {
		TileIndex from;
		TileIndex to;
		BridgeToBuild bridge;
		BridgeType type;
		StringID error;
	} cases[] = {
		{TileXY(10, 10), MapSize(), RAIL, 0, INVALID_STRING_ID},
		{TileXY(10, 10), TileXY(12, 10), MAGLEV, 0, INVALID_STRING_ID},
		{TileXY(10, 10), TileXY(12, 10), ROAD_AND_TRAM, 0, INVALID_STRING_ID},
		{TileXY(10, 10), TileXY(12, 10), RAIL, 13, INVALID_STRING_ID},
		{TileXY(10, 10), TileXY(12, 10), RAIL, 10, INVALID_STRING_ID}, // not invented yet
		{TileXY(10, 10), TileXY(13, 10), RAIL, 4, INVALID_STRING_ID},  // too short
		{TileXY(10, 10), TileXY(14, 10), RAIL, 1, TXT_ERROR_BRIDGE_TOO_LONG},
		{TileXY(10, 10), TileXY(10, 10), RAIL, 0, TXT_ERROR_START_AND_END_SAME_TILE},
		{TileXY(10, 10), TileXY(11, 11), RAIL, 0, TXT_ERROR_START_AND_END_NOT_IN_LINE},
		{TileXY(38, 10), TileXY(40, 10), RAIL, 0, TXT_ERROR_BRIDGE_ENDS_ON_WATER},
		{TileXY(48, 13), TileXY(50, 13), RAIL, 0, TXT_ERROR_BRIDGE_ENDS_DIFFERENT_HEIGHT},
		{TileXY(48, 13), TileXY(53, 13), RAIL, 0, TXT_ERROR_BRIDGE_TOO_LOW},
		{TileXY(10, 10), TileXY(15, 10), AQUEDUCT, 0, TXT_ERROR_LAND_SLOPED_WRONG},
		{TileXY(10, 10), TileXY(28, 10), AQUEDUCT, 0, TXT_ERROR_BRIDGE_TOO_LONG},
		{TileXY(10, 30), TileXY(14, 30), RAIL, 0, TXT_ERROR_OBJECT_IN_THE_WAY},
		{TileXY(10, 42), TileXY(14, 42), RAIL, 0, TXT_ERROR_REMOVE_BRIDGE_FIRST}, // across another one
		{TileXY(10, 40), TileXY(14, 40), RAIL, 0, TXT_ERROR_REMOVE_BRIDGE_FIRST}, // across its ramp
		{TileXY(12, 42), TileXY(12, 50), RAIL, 0, TXT_ERROR_REMOVE_BRIDGE_FIRST}, // lengthwise below
	};
	for (const auto &c : cases) {
		EXPECT_EQ(ErrorOf(CMD_BUILD_BRIDGE, c.from, To(c.to, c.bridge, c.type)), c.error)
			<< TileX(c.from) << ", " << TileY(c.from) << " to " << TileX(c.to) << ", " << TileY(c.to);
	}
	/* A price is asked for types that are not there yet, but not for any that will never be. */
	const auto ask = [](BridgeType type) {
		// With DCF_NO_MONEY_CHECK the command only answers a question about the price, so type 10,
		// refused above between the same tiles, gets an answer.
		return DoCommand(TileXY(10, 10), To(TileXY(12, 10), RAIL, type), DCF_NO_MONEY_CHECK, CMD_BUILD_BRIDGE);
	};
	EXPECT_TRUE(ask(10).Succeeded());
	EXPECT_TRUE(ask(13).Failed());
}

TEST_F(Bridges, LeaveUnderThemWhatIsLow)
{
	const TileIndex tree = TileXY(12, 10);
	const TileIndex rails = TileXY(13, 10);
	MakeTree(tree, TREE_TEMPERATE, 1, TREE_GROWTH_FULL, TREE_GROUND_GRASS, 3);
	MakeRailNormal(rails, this->company->index, TRACK_BIT_Y, RAILTYPE_RAIL);
	// The order starts at the southern end. The ends must be put in order by the command, as the
	// directions and the other end below do not depend on who came first.
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, TileXY(15, 10), To(TileXY(10, 10), RAIL)).Succeeded());

	EXPECT_EQ(GetTunnelBridgeDirection(TileXY(10, 10)), DIAGDIR_SW);
	EXPECT_EQ(GetOtherBridgeEnd(TileXY(15, 10)), TileXY(10, 10));
	EXPECT_TRUE(IsTileType(tree, MP_CLEAR));
	EXPECT_TRUE(IsTileType(rails, MP_RAILWAY));
	EXPECT_TRUE(IsBridgeAbove(tree) && IsBridgeAbove(rails));
	EXPECT_EQ(GetBridgeHeight(TileXY(10, 10)), TILE_HEIGHT);

	const Money price = _price[BPR_BRIDGE_CLEAR] * 6;
	// DCF_NO_STRUCTURES protects the bridge. Without it, clearing either ramp takes away the whole
	// bridge, and six tiles are paid for.
	EXPECT_EQ(ErrorOf(CMD_LANDSCAPE_CLEAR, TileXY(10, 10), NoFields{}), TXT_ERROR_REMOVE_BRIDGE_FIRST);
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, TileXY(15, 10)).GetCost(), price);
	for (unsigned x = 10; x <= 15; x++) EXPECT_FALSE(IsBridgeAbove(TileXY(x, 10)));
	EXPECT_TRUE(IsTileType(TileXY(10, 10), MP_CLEAR));
}

TEST_F(Bridges, AreReplacedByBetterOnes)
{
	const TileIndex north = TileXY(10, 10);
	const TileIndex south = TileXY(13, 10);
	const Owner other = static_cast<Owner>(5);
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, north, To(south, ROAD)).Succeeded());
	EXPECT_EQ(ErrorOf(CMD_BUILD_BRIDGE, north, To(south, ROAD)), TXT_ERROR_ALREADY_BUILT);
	// The old bridge counts as 3, one less than its four tiles. The new one has factor 5 for
	// length 4, at 112 / 256 for type 1. Only the tram is paid for, two pieces on each tile, since
	// the road is there already.
	EXPECT_EQ(Do(CMD_BUILD_BRIDGE, north, To(south, TRAM, 1)).GetCost(),
		_price[BPR_BRIDGE_CLEAR] * 3 + _price[BPR_BRIDGE_BUILD] * 5 * 112 / 256 + _price[BPR_ROAD_BUILD] * 8);
	EXPECT_EQ(GetBridgeType(south), 1);
	EXPECT_EQ(GetRoadTypes(south), ROADTYPES_ALL);

	/* Everybody keeps what was theirs. */
	for (TileIndex ramp : {north, south}) SetRoadOwner(ramp, ROADTYPE_TRAM, other);
	// Rebuilding goes through although the tram tracks belong to somebody else, because the road
	// is still the company's. Once the ramps themselves change hands, it is refused.
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, north, To(south, ROAD)).Succeeded());
	EXPECT_EQ(GetRoadOwner(north, ROADTYPE_TRAM), other);
	EXPECT_EQ(GetRoadOwner(north, ROADTYPE_ROAD), this->company->index);

	for (TileIndex ramp : {north, south}) SetTileOwner(ramp, other);
	EXPECT_EQ(ErrorOf(CMD_BUILD_BRIDGE, north, To(south, ROAD, 1)), TXT_ERROR_OWNED_BY_ANOTHER_COMPANY);

	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, TileXY(10, 20), To(TileXY(13, 20), RAIL)).Succeeded());
	// A better type of bridge does not help here: rails of another kind cannot be laid by
	// replacing the bridge.
	EXPECT_EQ(
		ErrorOf(CMD_BUILD_BRIDGE, TileXY(10, 20), To(TileXY(13, 20), ELECTRIC_RAIL, 1)), TXT_ERROR_REMOVE_BRIDGE_FIRST);
}

TEST_F(Bridges, CarryShipsFromSlopeToSlope)
{
	DigValley();
	const TileIndex north = TileXY(19, 10);
	const TileIndex south = TileXY(30, 10);
	// An aqueduct has no types, so the 200 is ignored and stored as 0, and asking for type 5 later
	// meets the same bridge. It covers 12 tiles, for which the factor is 32.
	const Money cost = Do(CMD_BUILD_BRIDGE, north, To(south, AQUEDUCT, 200)).GetCost();
	EXPECT_EQ(cost, _price[BPR_GRASS_CLEAR] * 2 + _price[BPR_BRIDGE_BUILD] * CalcBridgeLenCostFactor(12) * 80 / 256 +
						_price[BPR_WATER_CLEAR] * CalcBridgeLenCostFactor(12));
	EXPECT_EQ(GetBridgeHeight(north), TILE_HEIGHT);
	EXPECT_EQ(GetBridgeType(north), 0);
	EXPECT_EQ(ErrorOf(CMD_BUILD_BRIDGE, north, To(south, AQUEDUCT, 5)), TXT_ERROR_ALREADY_BUILT);
	// Ships enter the ramp from its outer side and find the track along x in both directions, bits
	// 0 and 8. From the side below the deck there is no way in.
	EXPECT_EQ(GetTileTrackStatus(north, TRANSPORT_WATER, 0, DIAGDIR_NE), 0x0101u);
	EXPECT_EQ(GetTileTrackStatus(north, TRANSPORT_WATER, 0, DIAGDIR_SW), 0u);
}

TEST_F(Bridges, StayWhenTheLandBelowIsFilledUp)
{
	DigValley();
	_settings_game.construction.autoslope = true;
	_settings_game.construction.build_on_slopes = true;
	const TileIndex ramp = TileXY(19, 10);
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, ramp, To(TileXY(30, 10), RAIL)).Succeeded());
	/* Raising one foot of the slope would tilt the ramp's ground, which a foundation levels again only higher up. */
	EXPECT_EQ(Test(CMD_TERRAFORM_LAND, ramp, Raise(SLOPE_W)).GetErrorMessage(), TXT_ERROR_REMOVE_BRIDGE_FIRST);
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, TileXY(25, 10), Raise(SLOPE_N)).Failed()) << "the deck is one level up";

	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, TileXY(40, 10), To(TileXY(45, 10), RAIL)).Succeeded());
	// On flat land the ramp's highest corner stays at 1 when one corner sinks, and a foundation
	// makes up for it. Raising a corner to 2 would lift the ramp.
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, TileXY(40, 10), Lower(SLOPE_N)).Succeeded());
	EXPECT_TRUE(Test(CMD_TERRAFORM_LAND, TileXY(40, 10), Raise(SLOPE_N)).Failed());
}

/** A ridge along y, two levels high, with its slopes at x = 20, 21, 25 and 26. */
class Tunnels : public Bridges {
protected:
	void SetUp() override
	{
		Bridges::SetUp();
		for (TileIndex t = 0; t < MapSize(); t++) {
			const int x = TileX(t);
			// Heights along x = 20 to 27 are 0, 1, 2, 2, 2, 2, 1, 0. The lowest slopes, tiles 20
			// and 26, face each other and can take the two heads.
			SetTileHeight(t, Clamp(std::min(x - 20, 27 - x), 0, 2));
		}
	}

	const TunnelToBuild rail{.transport = TRANSPORT_RAIL};
	const TunnelToBuild road{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD};
};

TEST_F(Tunnels, RunStraightThroughHills)
{
	const TileIndex east = TileXY(20, 30);
	const TileIndex west = TileXY(26, 30);
	/* Each tile adds an eighth of all before it. */
	Money digging = 0;
	for (int tile = 0; tile < 5; tile++) {
		// The eighth is cut to a whole number at every tile, so the sum must be built up in the
		// same order. At a price of 64, the first tile makes 72 and the second (72 + 64) + 17 =
		// 153.
		digging += _price[BPR_TUNNEL_BUILD];
		digging += digging >> 3;
	}
	EXPECT_EQ(Do(CMD_BUILD_TUNNEL, east, this->rail).GetCost(),
		digging + _price[BPR_TUNNEL_BUILD] * 2 + _price[BPR_GRASS_CLEAR] * 2 + RailBuildCost(RAILTYPE_RAIL) * 7);
	// The command is given only the start. It looks for the far end itself and leaves it in this
	// variable.
	EXPECT_EQ(_build_tunnel_endtile, west);
	EXPECT_EQ(GetOtherTunnelBridgeEnd(west), east);
	EXPECT_EQ(GetTunnelBridgeDirection(west), DIAGDIR_NE);

	EXPECT_EQ(ErrorOf(CMD_BUILD_TUNNEL, TileXY(22, 30), this->rail), TXT_ERROR_TUNNEL_START_UNSUITABLE);
	EXPECT_EQ(ErrorOf(CMD_BUILD_TUNNEL, east, this->road), TXT_ERROR_REMOVE_TUNNEL_FIRST);
	EXPECT_EQ(ErrorOf(CMD_TERRAFORM_LAND, TileXY(23, 30), Lower(SLOPE_N)), 0) << "there is still earth above it";
	EXPECT_EQ(Do(CMD_LANDSCAPE_CLEAR, west).GetCost(), _price[BPR_TUNNEL_CLEAR] * 7);
	EXPECT_TRUE(IsTileType(east, MP_CLEAR));

	MakeUnmovable(west, UNMOVABLE_LIGHTHOUSE, OWNER_NONE);
	EXPECT_EQ(ErrorOf(CMD_BUILD_TUNNEL, east, this->road), TXT_ERROR_OBJECT_IN_THE_WAY);
	// The lighthouse is still there as well, and now the slope is what gets reported.
	SetTileHeight(TileXY(27, 30), 1); // and now the slope is no good, either
	EXPECT_EQ(ErrorOf(CMD_BUILD_TUNNEL, east, this->road), TXT_ERROR_TUNNEL_END_UNSUITABLE);
	// With the tile free, the command can reshape the end by itself: the corner just raised to 1
	// goes back to 0, which gives SLOPE_NE again.
	MakeClear(west, CLEAR_GRASS, 3);
	ASSERT_TRUE(Do(CMD_BUILD_TUNNEL, east, this->road).Succeeded());
	EXPECT_EQ(GetTileSlope(west), SLOPE_NE);

	// Now the land rises at tile 40 and never falls again, so the search for an exit runs to the
	// edge of the map.
	for (TileIndex t = 0; t < MapSize(); t++) SetTileHeight(t, TileX(t) > 40 ? 1 : 0);
	EXPECT_EQ(ErrorOf(CMD_BUILD_TUNNEL, TileXY(40, 10), this->road), TXT_ERROR_TUNNEL_LEAVES_MAP);
}

template <class T>
struct OnTile {
	T *v = T::Create();
	OnTile(TileIndex tile, unsigned x, unsigned y, Direction dir)
	{
		this->v->direction = dir;
		this->Drive(tile, x, y);
	}
	// The vehicle goes with the helper, so none is left on the map when a test ends.
	~OnTile() { this->v->Destroy(); }

	// Coordinates count from the tile's northern corner and become map coordinates here. The
	// height is set first, so that the vehicle arrives at the level of the ground. Position and
	// tile are not written here: what the tile's procedure does to the vehicle is what the tests
	// look at.
	uint32_t Drive(TileIndex tile, unsigned x, unsigned y)
	{
		x += TileX(tile) * TILE_SIZE;
		y += TileY(tile) * TILE_SIZE;
		this->v->z_pos = GetSlopeZ(x, y);
		return _tile_type_tunnelbridge_procs.vehicle_enter_tile(this->v, tile, x, y);
	}
};

TEST_F(Tunnels, HideTheirVehicles)
{
	const TileIndex east = TileXY(20, 30);
	const TileIndex west = TileXY(26, 30);
	ASSERT_TRUE(Do(CMD_BUILD_TUNNEL, east, this->road).Succeeded());
	OnTile<RoadVehicle> bus(east, 0, 9, DIR_SW);
	EXPECT_FALSE(bus.v->IsHidden());
	EXPECT_EQ(bus.Drive(east, 8, 9), VETS_ENTERED_WORMHOLE);
	EXPECT_TRUE(bus.v->IsHidden());
	EXPECT_EQ(bus.v->tile, east);
	EXPECT_EQ(bus.v->drive_state, RVS_WORMHOLE);

	// Coming out gives the same answer as going in, so only the vehicle's state tells them apart.
	// Two units into the far tile it is visible again, and its frame is that distance.
	EXPECT_EQ(bus.Drive(west, 2, 9), VETS_ENTERED_WORMHOLE);
	EXPECT_FALSE(bus.v->IsHidden());
	EXPECT_EQ(bus.v->tile, west);
	EXPECT_EQ(bus.v->drive_state, TRACKDIR_X_SW);
	EXPECT_EQ(bus.v->frame, 2);
}

/** A savegame may tell of a vehicle that would never meet the other head. */
TEST_F(Tunnels, LetOutWhoIsOnTheWay)
{
	const TileIndex tunnel = TileXY(20, 30);
	const TileIndex bridge = TileXY(35, 30);
	ASSERT_TRUE(Do(CMD_BUILD_TUNNEL, tunnel, this->road).Succeeded());
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, bridge, To(TileXY(41, 30), RAIL)).Succeeded());
	// The offsets count from the head, 16 to a tile, so 50 lies in the third tile after it and 120
	// in the seventh, one past the far head of the tunnel.
	const auto comes_out = [](auto *v, TileIndex head, int x, int y, int z) {
		v->tile = head;
		v->x_pos = TileX(head) * TILE_SIZE + x;
		v->y_pos = TileY(head) * TILE_SIZE + y;
		v->z_pos = static_cast<uint8_t>(z);
		const bool result = IsBetweenHeads(v);
		v->tile = 0;
		return result;
	};
	RoadVehicle *bus = RoadVehicle::Create();
	Train *train = Train::Create();
	EXPECT_TRUE(comes_out(bus, tunnel, 50, 5, 0));
	EXPECT_TRUE(comes_out(bus, tunnel, 50, 9, 0));
	EXPECT_FALSE(comes_out(bus, tunnel, 50, 8, 0)) << "between the lanes";
	EXPECT_FALSE(comes_out(bus, tunnel, 50, 9, 8)) << "in the earth above";
	EXPECT_FALSE(comes_out(bus, tunnel, 120, 9, 0)) << "behind the tunnel";
	EXPECT_TRUE(comes_out(train, bridge, 50, 8, 8));
	EXPECT_FALSE(comes_out(train, bridge, 50, 9, 8)) << "beside the rails";
	EXPECT_FALSE(comes_out(train, bridge, 50, 8, 0)) << "below the bridge";
}

TEST_F(Bridges, SlowTheirVehiclesDown)
{
	const TileIndex north = TileXY(10, 10);
	const TileIndex south = TileXY(10, 15);
	ASSERT_TRUE(Do(CMD_BUILD_BRIDGE, north, To(south, RAIL)).Succeeded());
	OnTile<Train> train(north, 8, 0, DIR_SE);
	train.v->subtype = TS_FRONT;
	// More than this bridge allows, so the limit of 32 shows on the ramp already, before the train
	// is on the deck.
	train.v->speed = 100;
	train.v->rail_flags = TF_GOING_UP;
	EXPECT_EQ(train.Drive(north, 8, 14), VETS_CONTINUE);
	EXPECT_EQ(train.v->speed, 32);
	// The ramp is left at its last unit, where it is level with the deck. The climb ends there, so
	// the flag for going up has to go too.
	EXPECT_EQ(train.Drive(north, 8, 15), VETS_ENTERED_WORMHOLE);
	EXPECT_EQ(train.v->track_bits, TRACK_BIT_WORMHOLE);
	EXPECT_EQ(train.v->rail_flags, TF_NONE);
	EXPECT_EQ(train.v->z_pos, TILE_HEIGHT);
	EXPECT_EQ(train.Drive(south, 8, 0), VETS_ENTERED_WORMHOLE);
	EXPECT_EQ(train.v->tile, south);
	EXPECT_EQ(train.v->track_bits, TRACK_BIT_Y);
}

} // namespace
