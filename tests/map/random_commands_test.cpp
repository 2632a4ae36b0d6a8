/**
 * Thousands of random commands on small worlds.
 *
 * Half of them make sense, the others are any numbers at all. Whatever they are, testing one changes nothing, doing it
 * costs what the test said, and the land stays whole. A new command is a row in the table.
 */
#include <map>

#include "base/bitmath_func.h"
#include "map/bridge.h"
#include "map/tree.h"
#include "map/tunnel_map.h"
#include "map/unmovable_map.h"
#include "map/water.h"
#include "rail/rail.h"
#include "saveload/state_hash.h"
#include "settings/settings_type.h"
#include "station/depot.h"
#include "support/land_world.h"

namespace {

/** Draws for the test, so that the game's own numbers stay part of what is compared. */
Randomizer _dice;

unsigned Dice(unsigned sides) { return _dice.Next(sides); }

struct Parameters {
	TileIndex tile;
	uint32_t p1 = 0;
	uint32_t p2 = 0;

	Parameters() = default;
	explicit Parameters(TileIndex tile, uint32_t p1 = 0, uint32_t p2 = 0) : tile(tile), p1(p1), p2(p2) {}
	Parameters(TileIndex tile, CommandParameters p) : tile(tile), p1(p.p1), p2(p.p2) {}
};

/** A tile up to `reach` tiles away along both axes. */
TileIndex Nearby(TileIndex tile, unsigned reach)
{
	const unsigned dx = Dice(reach + 1);
	const unsigned dy = Dice(reach + 1);
	return TileXY((TileX(tile) + dx) % MapMaxX(), (TileY(tile) + dy) % MapMaxY());
}

/** The next tile that suits, or the given one when there is none. */
template <typename Suits>
TileIndex NextTile(TileIndex tile, Suits suits)
{
	for (unsigned i = 0; i < MapSize(); i++) {
		const TileIndex t = (tile + i) & _map_tile_mask;
		if (suits(t)) return t;
	}
	return tile;
}

TreeType AnyTree()
{
	const unsigned climate = _settings_game.game_creation.landscape;
	if (Dice(2) == 0) return TREE_INVALID;
	return static_cast<TreeType>(_tree_base_by_landscape[climate] + Dice(_tree_count_by_landscape[climate]));
}

/** Commands, and how to give one that may succeed; t is any tile within the border. */
const struct {
	Commands cmd;
	Parameters (*plausible)(TileIndex t);
} COMMANDS[] = {
	{CMD_LANDSCAPE_CLEAR, [](TileIndex t) { return Parameters{t}; }},
	{CMD_CLEAR_AREA,
		[](TileIndex t) {
			return Parameters{t, Nearby(t, 3)};
		}},
	{CMD_TERRAFORM_LAND,
		[](TileIndex t) {
			return Parameters{t, CornersToMove{static_cast<Slope>(1 + Dice(15)), Dice(2) != 0}.Pack()};
		}},
	{CMD_LEVEL_LAND,
		[](TileIndex t) {
			return Parameters{t, LandToLevel{Nearby(t, 4), static_cast<int8_t>(Dice(3) - 1)}.Pack()};
		}},
	{CMD_PLANT_TREE,
		[](TileIndex t) {
			return Parameters{t, TreesToPlant{Nearby(t, 2), AnyTree()}.Pack()};
		}},
	{CMD_PURCHASE_LAND_AREA, [](TileIndex t) { return Parameters{t}; }},
	{CMD_SELL_LAND_AREA,
		[](TileIndex t) {
			return Parameters{NextTile(t, [](TileIndex i) { return IsUnmovableTile(i, UNMOVABLE_OWNED_LAND); })};
		}},
	{CMD_BUILD_COMPANY_HQ, [](TileIndex t) { return Parameters{t}; }},
	{CMD_BUILD_CANAL,
		[](TileIndex t) {
			return Parameters{t, WaterwayToDig{Dice(2) == 0 ? t + Dice(4) : t}.Pack()};
		}},
	{CMD_BUILD_LOCK,
		[](TileIndex t) {
			return Parameters{NextTile(
				t, [](TileIndex i) { return DoCommand(i, 0, 0, DCF_NO_STRUCTURES, CMD_BUILD_LOCK).Succeeded(); })};
		}},
	{CMD_BUILD_SHIP_DEPOT,
		[](TileIndex t) {
			return Parameters{NextTile(t, IsWaterTile), Dice(2)};
		}},
	{CMD_BUILD_BRIDGE,
		[](TileIndex t) {
			static constexpr BridgeToBuild WAYS[] = {{.transport = TRANSPORT_RAIL},
				{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD},
				{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_TRAM}, {.transport = TRANSPORT_WATER}};
			const DiagDirection dir = Dice(2) == 0 ? DIAGDIR_SW : DIAGDIR_SE;
			const TileIndexDiff to_end = TileOffsByDiagDir(dir) * (1 + Dice(8));
			BridgeToBuild bridge = WAYS[Dice(4)];
			bridge.type = Dice(MAX_BRIDGES);
			const auto from = [&](TileIndex start) {
				bridge.end = start + to_end;
				return bridge.Pack();
			};
			const TileIndex start = NextTile(
				t, [&](TileIndex i) { return DoCommand(i, from(i), DCF_NO_STRUCTURES, CMD_BUILD_BRIDGE).Succeeded(); });
			return Parameters(start, from(start));
		}},
	{CMD_BUILD_TUNNEL,
		[](TileIndex t) {
			static constexpr TunnelToBuild WAYS[] = {
				{.transport = TRANSPORT_RAIL}, {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD}};
			const CommandParameters way = WAYS[Dice(2)].Pack();
			return Parameters{
				NextTile(t,
					[way](TileIndex i) { return DoCommand(i, way, DCF_NO_STRUCTURES, CMD_BUILD_TUNNEL).Succeeded(); }),
				way};
		}},
};

class RandomCommands : public LandWorld, public testing::WithParamInterface<Climate> {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		this->company->rail_types = 1 << RAILTYPE_RAIL;
		this->company->road_types = ROADTYPES_ALL;
	}

	/** A ridge along y, up to height 3, with the sea at its foot. */
	static void MakeWorld(unsigned climate)
	{
		_settings_game.game_creation.landscape = climate;
		_settings_game.construction.freeform_edges = climate % 2 == 0;
		InitializeDepots();
		AllocateMap(64, 64);
		InitializeLandscape();
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const int x = TileX(tile);
			if (_settings_game.construction.freeform_edges && (x == 0 || TileY(tile) == 0)) MakeVoid(tile);
			SetTileHeight(tile, Clamp(std::min(x - 12, 48 - x), 0, 3));
		}
		ConvertGroundTilesIntoWaterTiles();
		GenerateClearTile();
	}

	/** What holds for every tile. */
	static void CheckTile(TileIndex tile)
	{
		if (IsTileType(tile, MP_VOID)) return;
		for (DiagDirection side : {DIAGDIR_SW, DIAGDIR_SE}) {
			const int difference = TileHeight(tile) - TileHeight(TileAddByDiagDir(tile, side));
			ASSERT_LE(std::abs(difference), 1) << "a cliff at " << tile;
		}
		if (IsLockTile(tile) && GetLockPart(tile) == LOCK_PART_MIDDLE) {
			const DiagDirection up = GetLockDirection(tile);
			ASSERT_EQ(GetInclinedSlopeDirection(GetTileSlope(tile)), up) << tile;
			ASSERT_TRUE(IsLockTile(TileAddByDiagDir(tile, up))) << tile;
			ASSERT_TRUE(IsLockTile(TileAddByDiagDir(tile, ReverseDiagDir(up)))) << tile;
		}
		if (IsShipDepotTile(tile)) {
			ASSERT_TRUE(IsShipDepotTile(GetOtherShipDepotTile(tile))) << tile;
			ASSERT_EQ(Depot::GetByTile(tile)->tile, GetShipDepotNorthTile(tile));
		}
		if (IsTileType(tile, MP_TUNNELBRIDGE)) {
			const TileIndex end = GetOtherTunnelBridgeEnd(tile);
			ASSERT_TRUE(IsTileType(end, MP_TUNNELBRIDGE)) << tile;
			ASSERT_EQ(IsBridge(end), IsBridge(tile)) << tile;
			ASSERT_EQ(GetOtherTunnelBridgeEnd(end), tile);
		}
		if (IsBridgeAbove(tile)) {
			ASSERT_EQ(GetOtherTunnelBridgeEnd(GetNorthernBridgeEnd(tile)), GetSouthernBridgeEnd(tile)) << tile;
		}
	}

	/** Gives a command and returns whether it succeeded. */
	bool Give(Commands cmd, const Parameters &p)
	{
		SCOPED_TRACE(testing::Message() << GetCommandName(cmd) << " " << p.tile << " " << p.p1 << " " << p.p2);
		const auto run = [&](bool only_test) {
			return DoCommandPInternal(p.tile, p.p1, p.p2, cmd, nullptr, nullptr, only_test);
		};
		const CommandCost price = run(true);
		EXPECT_EQ(StateHash(), this->hash) << "the test has changed the world";
		if (price.Failed()) return false;

		const Money money = this->company->money;
		const CommandCost cost = run(false);
		if ((GetCommandFlags(cmd) & CMDF_NO_TEST) == 0) {
			EXPECT_TRUE(cost.Succeeded());
			EXPECT_EQ(cost.GetCost(), price.GetCost());
		}
		EXPECT_EQ(this->company->money, money - cost.GetCost());
		this->LetTimePass();
		return cost.Succeeded();
	}

	/** The land lives, and the company gets new money. */
	void LetTimePass()
	{
		{
			const ActAs nobody(OWNER_NONE);
			for (int tick = 0; tick < 16; tick++) RunTileLoop();
		}
		this->company->money = 1'000'000'000;
		this->hash = StateHash();
	}

	uint64_t hash = 0; ///< of the world as it is
};

TEST_P(RandomCommands, LeaveTheWorldWhole)
{
	constexpr int COMMANDS_TO_GIVE = 2500;
	_dice.SetSeed(7 + this->GetParam());
	std::map<Commands, int> succeeded;
	MakeWorld(this->GetParam());
	this->LetTimePass();
	for (int i = 0; i < COMMANDS_TO_GIVE; i++) {
		const auto &row = COMMANDS[i % std::size(COMMANDS)];
		Parameters p;
		if (Dice(2) == 0) {
			p = row.plausible(Nearby(0, 62));
		} else {
			p.tile = _dice.Next() >> Dice(32);
			p.p1 = _dice.Next() >> Dice(32);
			p.p2 = _dice.Next() >> Dice(32);
		}
		if (this->Give(row.cmd, p)) succeeded[row.cmd]++;
		for (TileIndex tile = 0; tile < MapSize() && i % 16 == 0; tile++) CheckTile(tile);
		if (this->HasFailure()) return;
	}
	for (const auto &row : COMMANDS) EXPECT_GE(succeeded[row.cmd], 25) << GetCommandName(row.cmd);
}

INSTANTIATE_TEST_SUITE_P(InEveryClimate, RandomCommands,
	testing::Values(CLIMATE_TEMPERATE, CLIMATE_ARCTIC, CLIMATE_TROPIC, CLIMATE_TOYLAND));

} // namespace
