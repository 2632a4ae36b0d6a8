/**
 * The bridge types, how long bridges may be, and the ground that ramps need.
 */
#include "map/bridge.h"

#include <algorithm>
#include <iterator>

#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/bridge.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "rail/rail.h"
#include "settings/game_settings.h"

// Holds the bridge types in use and works out which bridges are allowed, what they cost and how
// their ramps sit on the land. ResetBridges fills the table from the built-in rows. Availability
// and price combine a type's row with the year, the long-bridge setting and whoever is acting. The
// ramp functions all start from GetBridgeFoundation, so that the check before building and the
// height afterwards agree.
BridgeSpec _bridge[MAX_BRIDGES];

/* The pictures of SPR_BRIDGE_LIST, and the colours in which they are shown. */
static constexpr SpriteID SUSPENSION = SPR_BRIDGE_LIST;
static constexpr SpriteID CANTILEVER = SPR_BRIDGE_LIST + 1;
static constexpr SpriteID WOOD = SPR_BRIDGE_LIST + 2;
static constexpr SpriteID GIRDER = SPR_BRIDGE_LIST + 3;
static constexpr SpriteID STONE_BEAM = SPR_BRIDGE_LIST + 4;
static constexpr SpriteID STEEL_BEAM = SPR_BRIDGE_LIST + 5;
static constexpr SpriteID TUBE = SPR_BRIDGE_LIST + 6;
static constexpr PaletteID RED = SPR_MAP_STRUCTURE;
static constexpr PaletteID WHITE = SPR_MAP_STRUCTURE + 2;
static constexpr PaletteID CONCRETE = SPR_MAP_STRUCTURE + 4;
static constexpr PaletteID GREEN = SPR_MAP_STRUCTURE + 5;
static constexpr PaletteID GREY = SPR_MAP_GREY;

/** The built-in types, by their materials; the tile's name follows the material, too. */
static const BridgeSpec _orig_bridge[MAX_BRIDGES] = {
	/* year, length from, to, price, speed, picture, colours, material, names of a rail and a road bridge */
	{0, 0, 16, 80, 32, WOOD, 0, TXT_BRIDGE_WOODEN,
		{TXT_LAND_TILE_RAIL_BRIDGE_WOODEN, TXT_LAND_TILE_ROAD_BRIDGE_WOODEN}},
	{0, 0, 2, 112, 48, STONE_BEAM, WHITE, TXT_BRIDGE_CONCRETE,
		{TXT_LAND_TILE_RAIL_BRIDGE_CONCRETE, TXT_LAND_TILE_ROAD_BRIDGE_CONCRETE}},
	{1930, 0, 5, 144, 64, GIRDER, 0, TXT_BRIDGE_STEEL_GIRDER,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_GIRDER, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_GIRDER}},
	{0, 2, 10, 168, 80, SUSPENSION, CONCRETE, TXT_BRIDGE_CONCRETE_SUSPENSION,
		{TXT_LAND_TILE_RAIL_BRIDGE_CONCRETE_SUSPENSION, TXT_LAND_TILE_ROAD_BRIDGE_CONCRETE_SUSPENSION}},
	{1930, 3, 16, 185, 96, SUSPENSION, 0, TXT_BRIDGE_STEEL_SUSPENSION,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_SUSPENSION, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_SUSPENSION}},
	{1930, 3, 16, 192, 112, SUSPENSION, GREEN, TXT_BRIDGE_STEEL_SUSPENSION,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_SUSPENSION, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_SUSPENSION}},
	{1930, 3, 7, 224, 160, CANTILEVER, 0, TXT_BRIDGE_STEEL_TRUSS,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_TRUSS, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_TRUSS}},
	{1930, 3, 8, 232, 208, CANTILEVER, RED, TXT_BRIDGE_STEEL_TRUSS,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_TRUSS, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_TRUSS}},
	{1930, 3, 9, 248, 240, CANTILEVER, WHITE, TXT_BRIDGE_STEEL_TRUSS,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_TRUSS, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_TRUSS}},
	{1930, 0, 2, 240, 256, STEEL_BEAM, 0, TXT_BRIDGE_STEEL_GIRDER,
		{TXT_LAND_TILE_RAIL_BRIDGE_STEEL_GIRDER, TXT_LAND_TILE_ROAD_BRIDGE_STEEL_GIRDER}},
	{1995, 2, 16, 255, 320, TUBE, 0, TXT_BRIDGE_VIADUCT_STEEL,
		{TXT_LAND_TILE_RAIL_BRIDGE_VIADUCT, TXT_LAND_TILE_ROAD_BRIDGE_VIADUCT}},
	{2005, 2, 32, 380, 512, TUBE, GREEN, TXT_BRIDGE_VIADUCT_STEEL,
		{TXT_LAND_TILE_RAIL_BRIDGE_VIADUCT, TXT_LAND_TILE_ROAD_BRIDGE_VIADUCT}},
	{2010, 2, 32, 510, 608, TUBE, GREY, TXT_BRIDGE_VIADUCT_COMPOSITE,
		{TXT_LAND_TILE_RAIL_BRIDGE_VIADUCT, TXT_LAND_TILE_ROAD_BRIDGE_VIADUCT}},
};

// Overwrites the rows in use, so whatever was changed in them is lost.
void ResetBridges() { std::copy(std::begin(_orig_bridge), std::end(_orig_bridge), _bridge); }

/* Length. */

unsigned GetMaxBridgeLength()
{
	constexpr unsigned LONG_BRIDGE = 100;
	// The limit for no particular type.
	return _settings_game.construction.longbridges ? LONG_BRIDGE : USUAL_MAX_BRIDGE_LENGTH;
}

unsigned GetMaxBridgeLength(const BridgeSpec *spec)
{
	// The setting lifts only limits that already reach the usual maximum. A type meant for short
	// spans keeps its own limit.
	const bool any_length = _settings_game.construction.longbridges && spec->max_length >= USUAL_MAX_BRIDGE_LENGTH;
	return any_length ? GetMaxBridgeLength() : spec->max_length;
}

CommandCost CheckBridgeAvailability(BridgeType type, unsigned len, DoCommandFlag flags)
{
	// Must precede GetBridgeSpec, which needs a valid type.
	if (type >= MAX_BRIDGES) return CMD_ERROR;

	unsigned max_length = GetMaxBridgeLength();
	// With DCF_NO_MONEY_CHECK the year and the type's own limits do not count, and only the
	// general maximum is left.
	if ((flags & DCF_NO_MONEY_CHECK) == 0) {
		const BridgeSpec *spec = GetBridgeSpec(type);
		if (_cur_year < spec->avail_year || len < spec->min_length) return CMD_ERROR;
		max_length = GetMaxBridgeLength(spec);
	}
	// Only excess length has a message of its own. The built-in concrete bridge, with a limit of 2
	// and long bridges off, is refused here at length 3.
	return len > max_length ? CommandCost(TXT_ERROR_BRIDGE_TOO_LONG) : CommandCost();
}

int CalcBridgeLenCostFactor(int length)
{
	// Lengths below 2 cost as many pieces as they have tiles.
	if (length < 2) return length;

	/* The third tile costs one, the next two cost two each, the next three cost three each, and so on. */
	int factor = 2;
	int left = length - 2;
	for (int price = 0;; price++) {
		// Length 5 leaves 3: price 1 takes one (factor 3), and price 2 covers the last two, so the
		// result is 3 + 2 * 2 = 7. Length 8 gives 16. Length 2 leaves nothing and returns 2 at
		// once.
		if (left <= price) return factor + left * price;
		factor += price * price;
		left -= price;
	}
}

static Money GetPriceOfPieces(BridgeType type, int pieces)
{
	// The price is in 256ths of the base price. The shift binds weaker than the products, so it
	// rounds only once, at the end: a base of 1000, 7 pieces and a price of 80 make 560000 >> 8 =
	// 2187.
	return _price[BPR_BRIDGE_BUILD] * pieces * GetBridgeSpec(type)->price >> 8;
}

// The bare bridge, without rails, road or water, and with the rising count of pieces whoever is
// acting.
Money GetBridgePrice(BridgeType type, int tiles) { return GetPriceOfPieces(type, CalcBridgeLenCostFactor(tiles)); }

Money GetBridgePrice(const BridgeToBuild &bridge, int tiles)
{
	// Only companies pay the rising price for length. For anyone else each tile is one piece, so 8
	// tiles count 8 instead of 16.
	const int pieces = Company::IsValidID(_current_company) ? CalcBridgeLenCostFactor(tiles) : tiles;
	const Money price = GetPriceOfPieces(bridge.type, pieces);
	switch (bridge.transport) {
		case TRANSPORT_RAIL: return price + RailBuildCost(bridge.rail_type) * tiles;
		case TRANSPORT_ROAD: return price + _price[BPR_ROAD_BUILD] * 2 * tiles;
		// Rails and roads are charged by the real number of tiles, but water by pieces, so its
		// share rises with length as well.
		default: return price + _price[BPR_WATER_CLEAR] * pieces;
	}
}

/* Ramps. */

Foundation GetBridgeFoundation(Slope tileh, Axis axis)
{
	tileh = RemoveHalftileSlope(tileh);
	const DiagDirection up = GetInclinedSlopeDirection(tileh);
	// Land that slopes along the bridge needs no foundation, whichever way it climbs.
	// CheckBridgeSlope later refuses the wrong way.
	const bool slopes_along_bridge = up != INVALID_DIAGDIR && DiagDirToAxis(up) == axis;
	if (tileh == SLOPE_FLAT || slopes_along_bridge) return FOUNDATION_NONE;

	// Steep land and land with one raised corner can be made into an incline along the axis. Other
	// slopes are levelled.
	const bool can_be_ramp = IsSteepSlope(tileh) || IsSlopeWithOneCornerRaised(tileh);
	return can_be_ramp ? InclinedFoundation(axis) : FOUNDATION_LEVELED;
}

bool HasBridgeFlatRamp(Slope tileh, Axis axis)
{
	ApplyFoundationToSlope(GetBridgeFoundation(tileh, axis), &tileh);
	// The ramp lies flat where the land, with its foundation, still slopes and so does the
	// climbing itself. On level land the ramp has to climb, and the answer is false. `tileh` is a
	// copy, so the caller's slope stays unchanged.
	return tileh != SLOPE_FLAT;
}

/** A ramp may lie level, or climb away from the bridge towards `outside`. */
static CommandCost CheckBridgeSlope(Axis axis, DiagDirection outside, Slope *tileh, unsigned *z)
{
	// Chosen before the next step overwrites the slope on which it depends.
	const Foundation f = GetBridgeFoundation(*tileh, axis);
	*z += ApplyFoundationToSlope(f, tileh);
	// `tileh` and `z` already include the foundation, even when the ramp is refused, so a caller
	// must not take them for the bare land after an error.
	if (*tileh != SLOPE_FLAT && *tileh != InclinedSlope(outside)) return CMD_ERROR;
	return f == FOUNDATION_NONE ? CommandCost() : CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
}

// The two ends differ only in the direction that counts as outside.
CommandCost CheckBridgeSlopeNorth(Axis axis, Slope *tileh, unsigned *z)
{
	return CheckBridgeSlope(axis, XYNSToDiagDir(axis, false), tileh, z);
}

CommandCost CheckBridgeSlopeSouth(Axis axis, Slope *tileh, unsigned *z)
{
	return CheckBridgeSlope(axis, XYNSToDiagDir(axis, true), tileh, z);
}

unsigned GetBridgeHeight(TileIndex ramp)
{
	unsigned z;
	Slope tileh = GetTileSlope(ramp, &z);
	// Needs a tile that already holds the ramp, since the axis is read from it. The foundation is
	// the one that was checked for building.
	z += ApplyFoundationToSlope(GetBridgeFoundation(tileh, GetTunnelBridgeAxis(ramp)), &tileh);
	// One level above the ground with its foundation: on level land the ramp climbs that level, on
	// an incline the land does.
	return z + TILE_HEIGHT;
}
