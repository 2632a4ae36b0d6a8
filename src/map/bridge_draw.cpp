/**
 * Bridges above tiles: each tile under one draws the piece of deck over it, and the pillars that stand on it.
 *
 * What lies behind the vehicles on a deck and what lies before them are two bodies; so trains run between the girders.
 */
#include "map/bridge_draw.h"

#include <array>

#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/tile_draw.h"
#include "newgrf/infrastructure.h"
#include "rail/elrail.h"
#include "rail/rail_map.h"
#include "settings/settings_type.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

/* The pictures of the built-in bridges. */

namespace {

/** For each kind of track a list has eight pictures: back, front, pillar and nothing along x, then the same along y. */
constexpr unsigned SPRITES_PER_WAY = 8;
constexpr unsigned ROAD_SPRITES = SPRITES_PER_WAY;

enum DeckPart : uint8_t {
	DECK_BACK,
	DECK_FRONT,
	DECK_PILLAR,
	DECK_PARTS = 4,
};

/** A kind of deck. Each number begins a pair of pictures: along y, along x. */
struct DeckStyle {
	std::array<SpriteID, 4> backs; ///< with railway, road, monorail, maglev
	SpriteID front;
	SpriteID pillar; ///< its number's parity tells the edge that pillars stand on; 0: none
};

/** The backs of most decks lie side by side. */
constexpr DeckStyle Deck(SpriteID back, SpriteID front, SpriteID pillar)
{
	return {{back, back + 2, back + 4, back + 6}, front, pillar};
}

constexpr DeckStyle WOOD = {
	{SPR_BRIDGE_WOOD_BACK, SPR_BRIDGE_WOOD_BACK_ROAD, SPR_BRIDGE_WOOD_BACK_BEAM, SPR_BRIDGE_WOOD_BACK_BEAM + 2},
	SPR_BRIDGE_WOOD_FRONT, SPR_BRIDGE_WOOD_PILLAR};
constexpr DeckStyle BEAM = Deck(SPR_BRIDGE_BEAM_BACK, SPR_BRIDGE_BEAM_FRONT, SPR_BRIDGE_BEAM_PILLAR);
constexpr DeckStyle BEAM_HANGING = Deck(SPR_BRIDGE_BEAM_BACK, SPR_BRIDGE_BEAM_FRONT, 0);
constexpr DeckStyle GIRDER = Deck(SPR_BRIDGE_GIRDER_BACK, SPR_BRIDGE_GIRDER_FRONT, SPR_BRIDGE_GIRDER_PILLAR);
constexpr DeckStyle TUBE = Deck(SPR_BRIDGE_TUBE_BACK, SPR_BRIDGE_TUBE_FRONT, SPR_BRIDGE_TUBE_PILLAR);
constexpr DeckStyle SUSPENSION_RISE =
	Deck(SPR_BRIDGE_SUSPENSION_BACK, SPR_BRIDGE_SUSPENSION_FRONT, SPR_BRIDGE_SUSPENSION_PILLAR);
constexpr DeckStyle SUSPENSION_FALL = Deck(SPR_BRIDGE_SUSPENSION_BACK + 8, SPR_BRIDGE_SUSPENSION_FRONT + 2, 0);
constexpr DeckStyle SUSPENSION_DIP =
	Deck(SPR_BRIDGE_SUSPENSION_BACK + 16, SPR_BRIDGE_SUSPENSION_FRONT + 4, SPR_BRIDGE_SUSPENSION_PILLAR);
constexpr DeckStyle CANTILEVER_RISE =
	Deck(SPR_BRIDGE_CANTILEVER_BACK, SPR_BRIDGE_CANTILEVER_FRONT, SPR_BRIDGE_GIRDER_PILLAR);
constexpr DeckStyle CANTILEVER_FALL =
	Deck(SPR_BRIDGE_CANTILEVER_BACK + 8, SPR_BRIDGE_CANTILEVER_FRONT + 2, SPR_BRIDGE_GIRDER_PILLAR);

/** The deck's style on each piece, by BridgePiece up to the ramps. */
using BridgeStyle = std::array<const DeckStyle *, BRIDGE_PIECE_HEAD>;

constexpr BridgeStyle Uniform(const DeckStyle *deck) { return {deck, deck, deck, deck, deck, deck}; }
constexpr BridgeStyle WOODEN_BRIDGE = Uniform(&WOOD);
constexpr BridgeStyle BEAM_BRIDGE = Uniform(&BEAM);
constexpr BridgeStyle GIRDER_BRIDGE = Uniform(&GIRDER);
constexpr BridgeStyle TUBE_BRIDGE = Uniform(&TUBE);
constexpr BridgeStyle SUSPENSION_BRIDGE = {
	&SUSPENSION_RISE, &SUSPENSION_FALL, &SUSPENSION_FALL, &SUSPENSION_RISE, &SUSPENSION_DIP, &BEAM_HANGING};
constexpr BridgeStyle CANTILEVER_BRIDGE = {&CANTILEVER_RISE, &CANTILEVER_FALL, &GIRDER, &GIRDER, &GIRDER, &GIRDER};

constexpr PaletteID RED = SPR_MAP_STRUCTURE;
constexpr PaletteID BROWN = SPR_MAP_STRUCTURE + 1;
constexpr PaletteID WHITE = SPR_MAP_STRUCTURE + 2;
constexpr PaletteID CONCRETE = SPR_MAP_STRUCTURE + 4;
constexpr PaletteID GREEN = SPR_MAP_STRUCTURE + 5;

struct BuiltInBridge {
	const BridgeStyle *style;
	PaletteID deck;
	PaletteID ramps;
};

/** By BridgeType. */
constexpr BuiltInBridge _bridge_sprite_table[MAX_BRIDGES] = {
	{&WOODEN_BRIDGE, 0, BROWN},
	{&BEAM_BRIDGE, WHITE, WHITE},
	{&GIRDER_BRIDGE, 0, 0},
	{&SUSPENSION_BRIDGE, CONCRETE, CONCRETE},
	{&SUSPENSION_BRIDGE, 0, 0},
	{&SUSPENSION_BRIDGE, GREEN, GREEN},
	{&CANTILEVER_BRIDGE, 0, 0},
	{&CANTILEVER_BRIDGE, RED, RED},
	{&CANTILEVER_BRIDGE, WHITE, WHITE},
	{&BEAM_BRIDGE, 0, 0},
	{&TUBE_BRIDGE, 0, 0},
	{&TUBE_BRIDGE, GREEN, GREEN},
	{&TUBE_BRIDGE, SPR_MAP_GREY, SPR_MAP_GREY},
};

PalSpriteID GetBuiltInSprite(BridgeType type, BridgePiece piece, unsigned index)
{
	const BuiltInBridge &bridge = _bridge_sprite_table[type];
	if (piece == BRIDGE_PIECE_HEAD) return {SPR_BRIDGE_HEADS + index, bridge.ramps};

	const DeckStyle &deck = *(*bridge.style)[piece];
	const unsigned way = index / SPRITES_PER_WAY;
	const unsigned along_x = index % SPRITES_PER_WAY < DECK_PARTS ? 1 : 0;
	switch (index % DECK_PARTS) {
		case DECK_BACK: return {deck.backs[way] + along_x, bridge.deck};
		case DECK_FRONT: return {deck.front + along_x, bridge.deck};
		case DECK_PILLAR: return deck.pillar != 0 ? PalSpriteID{deck.pillar + along_x, bridge.deck} : PalSpriteID{};
		default: return {};
	}
}

/** The three pictures of a piece of deck; those that are 0 are not drawn. */
struct DeckSprites {
	PalSpriteID back;
	PalSpriteID front;
	PalSpriteID pillar;
};

DeckSprites GetAqueductSprites(Axis axis)
{
	return {{SPR_AQUEDUCT_DECK + axis, 0}, {}, {SPR_AQUEDUCT_PILLAR + axis, 0}};
}

DeckSprites GetDeckSprites(TileIndex ramp, BridgePiece piece, Axis axis)
{
	const BridgeType type = GetBridgeType(ramp);
	const unsigned first = GetBridgeSpriteOffset(ramp) + axis * DECK_PARTS;
	return {GetBridgeSprite(type, piece, first + DECK_BACK), GetBridgeSprite(type, piece, first + DECK_FRONT),
		GetBridgeSprite(type, piece, first + DECK_PILLAR)};
}

/** Towers and cables of long bridges follow from the distance to both ends. */
BridgePiece GetBridgePiece(unsigned north, unsigned south)
{
	if (north == 1) return BRIDGE_PIECE_NORTH;
	if (south == 1) return BRIDGE_PIECE_SOUTH;
	if (north < south) return north % 2 != 0 ? BRIDGE_PIECE_INNER_ODD : BRIDGE_PIECE_INNER_EVEN;
	if (north > south) return south % 2 != 0 ? BRIDGE_PIECE_INNER_EVEN : BRIDGE_PIECE_INNER_ODD;
	return north % 2 != 0 ? BRIDGE_PIECE_MIDDLE_ODD : BRIDGE_PIECE_MIDDLE_EVEN;
}

bool HasPicture(const PalSpriteID &image) { return (image.sprite & SPRITE_MASK) != 0; }

} // namespace

const PalSpriteID AQUEDUCT_RAMPS[] = {
	{SPR_AQUEDUCT_HEAD, 0}, {SPR_AQUEDUCT_HEAD + 1, 0}, {SPR_AQUEDUCT_HEAD + 2, 0}, {SPR_AQUEDUCT_HEAD + 3, 0}};

unsigned GetBridgeSpriteOffset(TileIndex ramp)
{
	if (GetTunnelBridgeTransportType(ramp) != TRANSPORT_RAIL) return ROAD_SPRITES;
	return GetRailTypeInfo(GetRailType(ramp))->bridge_sprite_offset;
}

PalSpriteID GetBridgeSprite(BridgeType type, BridgePiece piece, unsigned index)
{
	const std::vector<PalSpriteID> &custom = GetBridgeSpec(type)->sprite_table[piece];
	return index < custom.size() ? custom[index] : GetBuiltInSprite(type, piece, index);
}

bool IsCatenaryDrawn(RailType rt)
{
	return HasRailCatenary(rt) && !IsInvisibilitySet(TO_CATENARY) && !_settings_game.vehicle.disable_elrails;
}

/* Trams. */

void DrawBridgeTramBits(int x, int y, int z, unsigned piece, bool with_road, bool on_ramp)
{
	constexpr int DECK_HEIGHT = 40;
	/* By piece. The wires lie on the side that its axis leaves free. */
	static constexpr struct {
		SpriteID tram_only;
		SpriteID with_road;
		SpriteID back_wire;
		SpriteID front_wire;
		Axis axis;
	} PIECES[BRIDGE_TRAM_END] = {
		{SPR_TRAM_BRIDGE, SPR_TRAM_IN_ROAD, SPR_TRAM_BRIDGE_WIRE, SPR_TRAM_BRIDGE_WIRE + 2, AXIS_Y},
		{SPR_TRAM_BRIDGE + 1, SPR_TRAM_IN_ROAD + 1, SPR_TRAM_BRIDGE_WIRE + 1, SPR_TRAM_BRIDGE_WIRE + 3, AXIS_X},
		{SPR_TRAM_BRIDGE + 2, SPR_TRAM_IN_ROAD + 11, SPR_TRAM_BRIDGE_WIRE + 4, SPR_TRAM_BRIDGE_WIRE + 8, AXIS_X},
		{SPR_TRAM_BRIDGE + 3, SPR_TRAM_IN_ROAD + 12, SPR_TRAM_BRIDGE_WIRE + 7, SPR_TRAM_BRIDGE_WIRE + 11, AXIS_Y},
		{SPR_TRAM_BRIDGE + 4, SPR_TRAM_IN_ROAD + 13, SPR_TRAM_BRIDGE_WIRE + 5, SPR_TRAM_BRIDGE_WIRE + 9, AXIS_X},
		{SPR_TRAM_BRIDGE + 5, SPR_TRAM_IN_ROAD + 14, SPR_TRAM_BRIDGE_WIRE + 6, SPR_TRAM_BRIDGE_WIRE + 10, AXIS_Y},
	};
	const auto &sprites = PIECES[piece];
	const bool along_x = sprites.axis == AXIS_X;
	const int size_x = along_x ? TILE_SIZE : 1;
	const int size_y = along_x ? 1 : TILE_SIZE;

	if (on_ramp || !IsInvisibilitySet(TO_BRIDGES)) {
		AddSortableSpriteToDraw(with_road ? sprites.with_road : sprites.tram_only, 0, x, y, size_x, size_y, DECK_HEIGHT,
			z, !on_ramp && IsTransparencySet(TO_BRIDGES));
	}
	const bool wires = !IsInvisibilitySet(TO_CATENARY);
	const bool transparent = IsTransparencySet(TO_CATENARY);
	if (wires) AddSortableSpriteToDraw(sprites.back_wire, 0, x, y, size_x, size_y, DECK_HEIGHT, z, transparent);

	EndSpriteCombine();
	StartSpriteCombine();

	if (wires) {
		const int front_x = along_x ? 0 : TILE_SIZE - 1;
		const int front_y = along_x ? TILE_SIZE - 1 : 0;
		AddSortableSpriteToDraw(sprites.front_wire, 0, x, y, size_x + front_x, size_y + front_y, DECK_HEIGHT, z,
			transparent, front_x, front_y);
	}
}

/* Decks. */

/** Pillars from a deck down to the ground on both sides of the bridge. */
static void DrawPillars(const TileInfo *ti, const PalSpriteID &pillar, Axis axis, bool far_pillars, int x, int y, int z)
{
	constexpr int WIDTH = 9; ///< from the near pillars to the far ones
	constexpr int THICKNESS = 2;
	constexpr int BELOW_DECK = -5;
	const bool along_x = axis == AXIS_X;

	DiagDirection edge = AxisToDiagDir(axis);
	if (((pillar.sprite & 1) != 0) != (axis == AXIS_Y)) edge = ReverseDiagDir(edge);
	int front_height = static_cast<int>(ti->z);
	int back_height = front_height;
	GetSlopeZOnEdge(ti->tileh, edge, &front_height, &back_height);

	const auto add = [&](int pillar_x, int pillar_y, int pillar_z) {
		AddSortableSpriteToDraw(pillar.sprite, pillar.pal, pillar_x, pillar_y, along_x ? TILE_SIZE : THICKNESS,
			along_x ? THICKNESS : TILE_SIZE, 1, pillar_z, IsTransparencySet(TO_BRIDGES), 0, 0, BELOW_DECK);
	};
	for (int cur = z; cur >= front_height || cur >= back_height; cur -= TILE_HEIGHT) {
		if (cur >= front_height) add(x, y, cur);
		// the highest far pillar would stand before the deck
		if (far_pillars && cur >= back_height && cur < z - static_cast<int>(TILE_HEIGHT)) {
			add(along_x ? x : x - WIDTH, along_x ? y - WIDTH : y, cur);
		}
	}
}

void DrawBridgeMiddle(const TileInfo *ti)
{
	constexpr int DECK_BELOW_WAY = 3; ///< pictures of decks begin there
	constexpr int DECK_HEIGHT = 40;
	constexpr int FRONT = 12; ///< where the near railing stands
	constexpr int RAILING = 4;

	if (!IsBridgeAbove(ti->tile)) return;

	const TileIndex north_end = GetNorthernBridgeEnd(ti->tile);
	const TileIndex south_end = GetSouthernBridgeEnd(ti->tile);
	const Axis axis = GetBridgeAxis(ti->tile);
	const bool along_x = axis == AXIS_X;
	const TransportType transport = GetTunnelBridgeTransportType(south_end);
	const BridgePiece piece =
		GetBridgePiece(DistanceManhattan(ti->tile, north_end), DistanceManhattan(ti->tile, south_end));
	const DeckSprites deck =
		transport == TRANSPORT_WATER ? GetAqueductSprites(axis) : GetDeckSprites(south_end, piece, axis);
	const bool far_pillars = transport == TRANSPORT_WATER ||
							 (GetBridgeSpec(GetBridgeType(south_end))->flags & BRIDGE_FLAG_NO_FAR_PILLARS) == 0;

	int x = static_cast<int>(ti->x);
	int y = static_cast<int>(ti->y);
	const int way_z = static_cast<int>(GetBridgeHeight(south_end));
	const int z = way_z - DECK_BELOW_WAY;
	const bool visible = !IsInvisibilitySet(TO_BRIDGES);
	const bool transparent = IsTransparencySet(TO_BRIDGES);

	// an empty body keeps what is under the bridge apart from what is on it
	AddSortableSpriteToDraw(SPR_EMPTY_BOX, 0, x, y, TILE_SIZE, TILE_SIZE, 1, way_z - 1);
	if (transport != TRANSPORT_WATER) StartSpriteCombine();

	if (visible) {
		AddSortableSpriteToDraw(deck.back.sprite, deck.back.pal, x, y, along_x ? TILE_SIZE : 1, along_x ? 1 : TILE_SIZE,
			DECK_HEIGHT, z, transparent, 0, 0, DECK_BELOW_WAY);
	}

	if (transport == TRANSPORT_ROAD) {
		if (HasTileRoadType(south_end, ROADTYPE_TRAM)) {
			DrawBridgeTramBits(x, y, way_z, along_x ? BRIDGE_TRAM_LEVEL_X : BRIDGE_TRAM_LEVEL_Y,
				HasTileRoadType(south_end, ROADTYPE_ROAD), false);
		} else {
			EndSpriteCombine();
			StartSpriteCombine();
		}
	} else if (transport == TRANSPORT_RAIL) {
		const RailType rt = GetRailType(south_end);
		const SpriteID overlay = GetCustomRailSprite(GetRailTypeInfo(rt), south_end, RTSG_BRIDGE, TCX_ON_BRIDGE);
		if (overlay != 0 && visible) {
			AddSortableSpriteToDraw(overlay + axis, 0, x, y, TILE_SIZE, TILE_SIZE, 0, way_z, transparent);
		}
		EndSpriteCombine();
		if (IsCatenaryDrawn(rt)) DrawCatenaryOnBridge(ti);
	}

	// the near railing, with everything from there on
	(along_x ? y : x) += FRONT;
	if (visible && HasPicture(deck.front)) {
		const int before_x = along_x ? 0 : DECK_BELOW_WAY;
		const int before_y = along_x ? DECK_BELOW_WAY : 0;
		AddSortableSpriteToDraw(deck.front.sprite, deck.front.pal, x, y, along_x ? TILE_SIZE : RAILING,
			along_x ? RAILING : TILE_SIZE, DECK_HEIGHT, z, transparent, before_x, before_y, DECK_BELOW_WAY);
	}
	if (transport == TRANSPORT_ROAD) EndSpriteCombine();

	if (!visible || !HasPicture(deck.pillar)) return;
	if (way_z == static_cast<int>(ti->z + TILE_HEIGHT)) {
		// too low for anything to pass behind the pillars
		SpriteID image = deck.pillar.sprite;
		PaletteID pal = deck.pillar.pal;
		if (transparent) {
			image |= SPRITE_MODIFIER_TRANSPARENT;
			pal = SPR_MAP_TRANSPARENT;
		}
		DrawGroundSpriteAt(
			image, pal, x - static_cast<int>(ti->x), y - static_cast<int>(ti->y), z - static_cast<int>(ti->z));
	} else if (_settings_client.gui.bridge_pillars) {
		DrawPillars(ti, deck.pillar, axis, far_pillars, x, y, z);
	}
}
