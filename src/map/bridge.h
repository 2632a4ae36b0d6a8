/**
 * What the bridge types are, and the rules of ramps, bridges and tunnels that others need.
 */
#pragma once

#include <array>
#include <vector>

#include "base/date_type.h"
#include "base/strings_type.h"
#include "command/command_record.h"
#include "command/command_type.h"
#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/slope_type.h"
#include "map/bridge_map.h"

struct TileInfo;

constexpr unsigned MAX_BRIDGES = 13;
constexpr unsigned USUAL_MAX_BRIDGE_LENGTH = 16; ///< without the setting that allows longer ones
constexpr int BRIDGE_RAMPS = 2;                  ///< tiles of a bridge that these lengths don't count

/** Pieces that a bridge is drawn with. */
enum BridgePiece : uint8_t {
	BRIDGE_PIECE_NORTH, ///< next to the northern ramp
	BRIDGE_PIECE_SOUTH,
	BRIDGE_PIECE_INNER_EVEN, ///< these two take turns
	BRIDGE_PIECE_INNER_ODD,
	BRIDGE_PIECE_MIDDLE_EVEN, ///< halfway, an even number of tiles from each ramp
	BRIDGE_PIECE_MIDDLE_ODD,
	BRIDGE_PIECE_HEAD, ///< the ramps
	BRIDGE_PIECE_END,
};

/** 32 pictures for each piece: eight for each kind of track. */
using BridgeSpriteTable = std::array<std::vector<PalSpriteID>, BRIDGE_PIECE_END>;

enum BridgeFlags : uint8_t {
	BRIDGE_FLAG_NONE = 0,
	BRIDGE_FLAG_NO_FAR_PILLARS = 1,
};
DECLARE_ENUM_AS_BIT_SET(BridgeFlags)

struct BridgeSpec {
	Year avail_year = 0;
	uint8_t min_length = 0; ///< tiles between the ramps
	uint8_t max_length = 0; ///< a setting lengthens those from 16 on
	uint16_t price = 0;     ///< 256ths of BPR_BRIDGE_BUILD
	uint16_t speed = 0;     ///< limit, in the unit of trains; road vehicles may go twice as fast
	SpriteID sprite = 0;    ///< in the window that offers bridges
	PaletteID pal = 0;
	StringID material = 0;
	StringID transport_name[2] = {0, 0}; ///< of a rail bridge, of a road bridge
	BridgeSpriteTable sprite_table;      ///< an add-on's; empty pieces are the built-in ones
	BridgeFlags flags = BRIDGE_FLAG_NONE;
};

extern BridgeSpec _bridge[MAX_BRIDGES];

inline const BridgeSpec *GetBridgeSpec(BridgeType type) { return &_bridge[type]; }

/** What CMD_BUILD_BRIDGE builds from its tile on. */
struct BridgeToBuild {
	TileIndex end = INVALID_TILE;
	BridgeType type = 0;
	TransportType transport = TRANSPORT_RAIL;
	RailType rail_type = RAILTYPE_RAIL;    ///< only for rails
	RoadTypes road_types = ROADTYPES_NONE; ///< only for roads

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 8, this->type);
		fields.P2(15, 2, this->transport);
		if (this->transport == TRANSPORT_RAIL) fields.P2(8, 4, this->rail_type);
		if (this->transport == TRANSPORT_ROAD) fields.P2(8, 2, this->road_types);
	}
};

/** What CMD_BUILD_TUNNEL digs a tunnel for, from its tile on. */
struct TunnelToBuild {
	TransportType transport = TRANSPORT_RAIL;
	RailType rail_type = RAILTYPE_RAIL;    ///< only for rails
	RoadTypes road_types = ROADTYPES_NONE; ///< only for roads

	void Describe(CommandFields &fields)
	{
		fields.P1(8, 2, this->transport);
		if (this->transport == TRANSPORT_RAIL) fields.P1(0, 4, this->rail_type);
		if (this->transport == TRANSPORT_ROAD) fields.P1(0, 2, this->road_types);
	}
};

/** Only the built-in types; before add-ons are loaded. */
void ResetBridges();

/** How many tiles may lie between the ramps of an aqueduct, or of a bridge whose type isn't chosen yet. */
unsigned GetMaxBridgeLength();
/** The same for bridges of a type. */
unsigned GetMaxBridgeLength(const BridgeSpec *spec);
/** Whether a type can be built now, with this many tiles between the ramps. */
CommandCost CheckBridgeAvailability(BridgeType type, unsigned len, DoCommandFlag flags = DCF_NONE);
/** How many times the price of a piece a bridge of this length costs; long ones cost more than their length. */
int CalcBridgeLenCostFactor(int length);
/** What companies pay for a bridge over so many tiles, with its ramps but without the way on it. */
Money GetBridgePrice(BridgeType type, int tiles);
/** The same with the way, for whoever builds now; what is done to the ground comes on top. */
Money GetBridgePrice(const BridgeToBuild &bridge, int tiles);

Foundation GetBridgeFoundation(Slope tileh, Axis axis);
/** Whether vehicles reach the deck's height before they enter the ramp. */
bool HasBridgeFlatRamp(Slope tileh, Axis axis);
/** The cost of a ramp's foundation, or a failure; slope and height change to those on top. */
CommandCost CheckBridgeSlopeNorth(Axis axis, Slope *tileh, unsigned *z);
CommandCost CheckBridgeSlopeSouth(Axis axis, Slope *tileh, unsigned *z);

/** The far end of the last tunnel that a command built, tested or removed; 0 when it found none. */
extern TileIndex _build_tunnel_endtile;

/** Draws the bridge above a tile, if there is one. Every tile type that can lie under one calls it last. */
void DrawBridgeMiddle(const TileInfo *ti);
