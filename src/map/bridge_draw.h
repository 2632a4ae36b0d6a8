/**
 * What the ramps of bridges and their decks have in common when they are drawn.
 */
#pragma once

#include "map/bridge.h"

/** Where the pictures of a way begin in each piece's list. */
unsigned GetBridgeSpriteOffset(TileIndex ramp);
/** A picture of a bridge, from an add-on or built in; `index` is its place in the piece's list. */
PalSpriteID GetBridgeSprite(BridgeType type, BridgePiece piece, unsigned index);

extern const PalSpriteID AQUEDUCT_RAMPS[4];

/** The pieces of tram track on bridges; ramps that climb follow, by their direction. */
enum BridgeTramPiece : uint8_t {
	BRIDGE_TRAM_LEVEL_Y,
	BRIDGE_TRAM_LEVEL_X,
	BRIDGE_TRAM_RAMP,
	BRIDGE_TRAM_END = BRIDGE_TRAM_RAMP + DIAGDIR_END,
};

/** Draws a piece with its wires: those behind the trams now, and the others as the next body. */
void DrawBridgeTramBits(int x, int y, int z, unsigned piece, bool with_road, bool on_ramp);

/** Whether the wires above rails of a type are to be seen. */
bool IsCatenaryDrawn(RailType rt);
