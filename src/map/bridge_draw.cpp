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
#include "settings/client_settings.h"
#include "settings/game_settings.h"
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
	constexpr int BODY_HEIGHT = 40;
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
		AddSortableSpriteToDraw(with_road ? sprites.with_road : sprites.tram_only, 0, x, y, size_x, size_y, BODY_HEIGHT,
			z, !on_ramp && IsTransparencySet(TO_BRIDGES));
	}
	const bool wires = !IsInvisibilitySet(TO_CATENARY);
	const bool transparent = IsTransparencySet(TO_CATENARY);
	if (wires) AddSortableSpriteToDraw(sprites.back_wire, 0, x, y, size_x, size_y, BODY_HEIGHT, z, transparent);

	EndSpriteCombine();
	StartSpriteCombine();

	if (wires) {
		const int front_x = along_x ? 0 : TILE_SIZE - 1;
		const int front_y = along_x ? TILE_SIZE - 1 : 0;
		AddSortableSpriteToDraw(sprites.front_wire, 0, x, y, size_x + front_x, size_y + front_y, BODY_HEIGHT, z,
			transparent, front_x, front_y);
	}
}

/* Decks. */

namespace {

constexpr int DECK_BELOW_WAY = 3; ///< pictures of decks begin there
constexpr int DECK_HEIGHT = 40;

/** The piece of bridge above a tile. */
struct BridgeMiddle {
	const TileInfo *ti;
	TileIndex ramp; ///< the southern one, which tells what the bridge is and carries
	Axis axis;
	TransportType transport;
	DeckSprites deck;
	int way_z; ///< where vehicles run
	bool transparent;

	explicit BridgeMiddle(const TileInfo *ti)
		: ti(ti),
		  ramp(GetSouthernBridgeEnd(ti->tile)),
		  axis(GetBridgeAxis(ti->tile)),
		  transport(GetTunnelBridgeTransportType(this->ramp)),
		  way_z(static_cast<int>(GetBridgeHeight(this->ramp))),
		  transparent(IsTransparencySet(TO_BRIDGES))
	{
		const unsigned to_north = DistanceManhattan(ti->tile, GetNorthernBridgeEnd(ti->tile));
		const BridgePiece piece = GetBridgePiece(to_north, DistanceManhattan(ti->tile, this->ramp));
		const bool aqueduct = this->transport == TRANSPORT_WATER;
		this->deck = aqueduct ? GetAqueductSprites(this->axis) : GetDeckSprites(this->ramp, piece, this->axis);
	}

	bool IsAlongX() const { return this->axis == AXIS_X; }
	int DeckZ() const { return this->way_z - DECK_BELOW_WAY; }
	/** From the tile's north corner to the near railing, with which everything before the vehicles begins. */
	Point ToNearRailing() const { return this->IsAlongX() ? Point{0, 12} : Point{12, 0}; }
};

void DrawDeckBack(const BridgeMiddle &b)
{
	const PalSpriteID &back = b.deck.back;
	AddSortableSpriteToDraw(back.sprite, back.pal, b.ti->x, b.ti->y, b.IsAlongX() ? TILE_SIZE : 1,
		b.IsAlongX() ? 1 : TILE_SIZE, DECK_HEIGHT, b.DeckZ(), b.transparent, 0, 0, DECK_BELOW_WAY);
}

/** The tracks and wires on a deck. With them ends the body that lies behind the vehicles. */
void DrawWayOnDeck(const BridgeMiddle &b, bool visible)
{
	const int x = static_cast<int>(b.ti->x);
	const int y = static_cast<int>(b.ti->y);
	if (b.transport == TRANSPORT_ROAD) {
		if (HasTileRoadType(b.ramp, ROADTYPE_TRAM)) {
			DrawBridgeTramBits(x, y, b.way_z, b.IsAlongX() ? BRIDGE_TRAM_LEVEL_X : BRIDGE_TRAM_LEVEL_Y,
				HasTileRoadType(b.ramp, ROADTYPE_ROAD), false);
		} else {
			EndSpriteCombine();
			StartSpriteCombine();
		}
	} else if (b.transport == TRANSPORT_RAIL) {
		const RailType rt = GetRailType(b.ramp);
		const SpriteID overlay = GetCustomRailSprite(GetRailTypeInfo(rt), b.ramp, RTSG_BRIDGE, TCX_ON_BRIDGE);
		if (overlay != 0 && visible) {
			AddSortableSpriteToDraw(overlay + b.axis, 0, x, y, TILE_SIZE, TILE_SIZE, 0, b.way_z, b.transparent);
		}
		EndSpriteCombine();
		if (IsCatenaryDrawn(rt)) DrawCatenaryOnBridge(b.ti);
	}
}

void DrawDeckFront(const BridgeMiddle &b)
{
	constexpr int RAILING = 4;
	const PalSpriteID &front = b.deck.front;
	if (!HasPicture(front)) return;

	const Point at = b.ToNearRailing();
	const int before_x = b.IsAlongX() ? 0 : DECK_BELOW_WAY;
	const int before_y = b.IsAlongX() ? DECK_BELOW_WAY : 0;
	AddSortableSpriteToDraw(front.sprite, front.pal, b.ti->x + at.x, b.ti->y + at.y, b.IsAlongX() ? TILE_SIZE : RAILING,
		b.IsAlongX() ? RAILING : TILE_SIZE, DECK_HEIGHT, b.DeckZ(), b.transparent, before_x, before_y, DECK_BELOW_WAY);
}

/** Pillars on the ground itself: the bridge is too low for anything to pass behind them. */
void DrawLowPillars(const BridgeMiddle &b)
{
	const Point at = b.ToNearRailing();
	const int z = b.DeckZ() - static_cast<int>(b.ti->z);
	if (b.transparent) {
		DrawGroundSpriteAt(b.deck.pillar.sprite | SPRITE_MODIFIER_TRANSPARENT, SPR_MAP_TRANSPARENT, at.x, at.y, z);
	} else {
		DrawGroundSpriteAt(b.deck.pillar.sprite, b.deck.pillar.pal, at.x, at.y, z);
	}
}

/** Pillars from a deck down to the ground on both sides of the bridge. */
void DrawHighPillars(const BridgeMiddle &b)
{
	constexpr int WIDTH = 9; ///< from the near pillars to the far ones
	constexpr int THICKNESS = 2;
	constexpr int BELOW_DECK = -5;
	const PalSpriteID &pillar = b.deck.pillar;
	const bool far_pillars = b.transport == TRANSPORT_WATER ||
							 (GetBridgeSpec(GetBridgeType(b.ramp))->flags & BRIDGE_FLAG_NO_FAR_PILLARS) == 0;

	DiagDirection edge = AxisToDiagDir(b.axis);
	if (((pillar.sprite & 1) != 0) != (b.axis == AXIS_Y)) edge = ReverseDiagDir(edge);
	int front_height = static_cast<int>(b.ti->z);
	int back_height = front_height;
	GetSlopeZOnEdge(b.ti->tileh, edge, &front_height, &back_height);

	const Point at = b.ToNearRailing();
	const int x = static_cast<int>(b.ti->x) + at.x;
	const int y = static_cast<int>(b.ti->y) + at.y;
	const auto add = [&b, &pillar](int pillar_x, int pillar_y, int pillar_z) {
		AddSortableSpriteToDraw(pillar.sprite, pillar.pal, pillar_x, pillar_y, b.IsAlongX() ? TILE_SIZE : THICKNESS,
			b.IsAlongX() ? THICKNESS : TILE_SIZE, 1, pillar_z, b.transparent, 0, 0, BELOW_DECK);
	};
	const int top = b.DeckZ();
	for (int z = top; z >= front_height || z >= back_height; z -= TILE_HEIGHT) {
		if (z >= front_height) add(x, y, z);
		/* The highest far pillar would stand before the deck. */
		if (far_pillars && z >= back_height && z < top - TILE_HEIGHT) {
			add(b.IsAlongX() ? x : x - WIDTH, b.IsAlongX() ? y - WIDTH : y, z);
		}
	}
}

void DrawPillars(const BridgeMiddle &b)
{
	if (!HasPicture(b.deck.pillar)) return;
	if (b.way_z == static_cast<int>(b.ti->z + TILE_HEIGHT)) {
		DrawLowPillars(b);
	} else if (_settings_client.gui.bridge_pillars) {
		DrawHighPillars(b);
	}
}

} // namespace

[[gnu::noinline]] static void DrawBridgeOver(const TileInfo *ti)
{
	const BridgeMiddle bridge(ti);
	const bool visible = !IsInvisibilitySet(TO_BRIDGES);

	/* An empty body keeps what is under the bridge apart from what is on it. */
	AddSortableSpriteToDraw(SPR_EMPTY_BOX, 0, ti->x, ti->y, TILE_SIZE, TILE_SIZE, 1, bridge.way_z - 1);
	if (bridge.transport != TRANSPORT_WATER) StartSpriteCombine();
	if (visible) DrawDeckBack(bridge);
	DrawWayOnDeck(bridge, visible);
	if (visible) DrawDeckFront(bridge);
	if (bridge.transport == TRANSPORT_ROAD) EndSpriteCombine();
	if (visible) DrawPillars(bridge);
}

void DrawBridgeMiddle(const TileInfo *ti)
{
	if (IsBridgeAbove(ti->tile)) DrawBridgeOver(ti); // hardly ever, and nearly every tile asks
}
