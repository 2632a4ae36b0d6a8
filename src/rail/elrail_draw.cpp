/**
 * Catenary: where pylons stand, and which wires hang between them.
 *
 * Pylons stand near the middle of tile edges. Both tiles at an edge look at the same tracks and come to the same
 * answer, and the place of the pylon tells which of them draws it. Nothing is stored.
 */
#include "rail/elrail.h"

#include <algorithm>

#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/track_func.h"
#include "map/bridge.h"
#include "map/tunnel_map.h"
#include "newgrf/infrastructure.h"
#include "newgrf/station_spec.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "station/station_map.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

namespace {

/* A place around the middle of an edge, named by its direction from there; a set of places has a bit for each. */
using Place = uint8_t;
using Places = uint8_t;
constexpr Places ALL_PLACES = 0xFF;

/* By the edge. */
constexpr Places AllowedPPPonPCP[DIAGDIR_END] = {0xDD, 0x77, 0xDD, 0x77};
constexpr Places OwnedPPPonPCP[DIAGDIR_END] = {0x78, 0xE1, 0x87, 0x1E}; ///< drawn by this tile, not by the other one
constexpr Point EDGE_MIDDLE[DIAGDIR_END] = {{0, 8}, {8, 16}, {16, 8}, {8, 0}};

/* By the place. */
constexpr Point PLACE_OFFSET[] = {{-2, -2}, {-4, 0}, {-2, 2}, {0, 4}, {2, 2}, {4, 0}, {2, -2}, {0, -4}};
constexpr uint8_t pylon_sprites[] = {4, 0, 7, 3, 5, 1, 6, 2};

/** The edges that each track touches. */
constexpr DiagDirection PCPpositions[TRACK_END][2] = {{DIAGDIR_NE, DIAGDIR_SW}, {DIAGDIR_SE, DIAGDIR_NW},
	{DIAGDIR_NW, DIAGDIR_NE}, {DIAGDIR_SE, DIAGDIR_SW}, {DIAGDIR_SW, DIAGDIR_NW}, {DIAGDIR_NE, DIAGDIR_SE}};

/** A track that meets an edge, on this side of it or on the other. */
struct TrackAtEdge {
	bool home;
	Track track;
};
constexpr int TRACKS_AT_EDGE = 6;
constexpr TrackAtEdge TracksAtPCP[DIAGDIR_END][TRACKS_AT_EDGE] = {
	{{true, TRACK_X}, {false, TRACK_X}, {true, TRACK_UPPER}, {false, TRACK_LOWER}, {false, TRACK_LEFT},
		{true, TRACK_RIGHT}},
	{{true, TRACK_Y}, {false, TRACK_Y}, {false, TRACK_UPPER}, {true, TRACK_LOWER}, {false, TRACK_LEFT},
		{true, TRACK_RIGHT}},
	{{true, TRACK_X}, {false, TRACK_X}, {false, TRACK_UPPER}, {true, TRACK_LOWER}, {true, TRACK_LEFT},
		{false, TRACK_RIGHT}},
	{{true, TRACK_Y}, {false, TRACK_Y}, {true, TRACK_UPPER}, {false, TRACK_LOWER}, {true, TRACK_LEFT},
		{false, TRACK_RIGHT}},
};

/* By track and edge: where pylons stand best, and where they would stand in the way. */
constexpr Places PreferredPPPofTrackAtPCP[TRACK_END][DIAGDIR_END] = {
	{0x8A, 0xFF, 0xA8, 0xFF},
	{0xFF, 0x2A, 0xFF, 0xA2},
	{0x15, 0xFF, 0xFF, 0x51},
	{0xFF, 0x15, 0x51, 0xFF},
	{0xFF, 0xFF, 0x54, 0x45},
	{0x45, 0x54, 0xFF, 0xFF},
};
constexpr Places DisallowedPPPofTrackAtPCP[TRACK_END][DIAGDIR_END] = {
	{0x22, 0x00, 0x22, 0x00},
	{0x00, 0x88, 0x00, 0x88},
	{0x44, 0x00, 0x00, 0x44},
	{0x00, 0x44, 0x44, 0x00},
	{0x00, 0x00, 0x11, 0x11},
	{0x11, 0x11, 0x00, 0x00},
};

/* Tiles form groups by whether x and y are odd, so that patterns don't depend on where a track begins. */
constexpr int NUM_TILE_GROUPS = 4;
constexpr unsigned GetTileGroup(const TileInfo *ti) { return 2 * (ti->x / TILE_SIZE % 2) + ti->y / TILE_SIZE % 2; }

/** On a straight run these edges go without a pylon, which leaves one at every second edge. */
constexpr Places IgnoredPCP[3][NUM_TILE_GROUPS][DIAGDIR_END] = {
	{{0xFF, 0x22, 0x88, 0xFF}, {0xFF, 0xFF, 0x88, 0x22}, {0x88, 0x22, 0xFF, 0xFF}, {0x88, 0xFF, 0xFF, 0x22}},
	{{0x44, 0xFF, 0xFF, 0x44}, {0xFF, 0x44, 0x44, 0xFF}, {0xFF, 0x44, 0x44, 0xFF}, {0x44, 0xFF, 0xFF, 0x44}},
	{{0x11, 0x11, 0xFF, 0xFF}, {0xFF, 0xFF, 0x11, 0x11}, {0xFF, 0xFF, 0x11, 0x11}, {0x11, 0x11, 0xFF, 0xFF}},
};

/** By edge and group: the order in which the places are tried. */
constexpr Place PPPorder[DIAGDIR_END][NUM_TILE_GROUPS][8] = {
	{{1, 7, 3, 5, 0, 2, 4, 6}, {1, 3, 5, 7, 4, 6, 0, 2}, {5, 7, 1, 3, 4, 6, 0, 2}, {5, 3, 1, 7, 0, 2, 4, 6}},
	{{1, 7, 3, 5, 4, 2, 0, 6}, {1, 3, 5, 7, 0, 6, 4, 2}, {5, 7, 1, 3, 0, 6, 4, 2}, {5, 3, 1, 7, 4, 2, 0, 6}},
	{{1, 7, 3, 5, 4, 6, 0, 2}, {1, 3, 5, 7, 0, 2, 4, 6}, {5, 7, 1, 3, 0, 2, 4, 6}, {5, 3, 1, 7, 4, 6, 0, 2}},
	{{1, 7, 3, 5, 0, 6, 4, 2}, {1, 3, 5, 7, 4, 2, 0, 6}, {5, 7, 1, 3, 4, 2, 0, 6}, {5, 3, 1, 7, 0, 6, 4, 2}},
};

/** A piece of wire: its picture, and its body from the tile's north corner on. */
struct WirePiece {
	uint8_t image;
	int8_t x_offset;
	int8_t y_offset;
	int8_t x_size;
	int8_t y_size;
	int8_t z_offset;
};

constexpr int WIRE_HEIGHT = 10;        ///< above the track
constexpr int WIRE_HEIGHT_RISING = 18; ///< above the lower end of a slope

/** Which pylons hold a wire, by the edges of PCPpositions. */
enum WireEnds : uint8_t {
	HELD_FIRST,
	HELD_SECOND,
	HELD_BOTH,
	WIRE_ENDS,
};

constexpr WirePiece LEVEL_WIRES[TRACK_END][WIRE_ENDS] = {
	{{16, 0, 7, 15, 1, WIRE_HEIGHT}, {8, 0, 7, 15, 1, WIRE_HEIGHT}, {0, 0, 7, 15, 1, WIRE_HEIGHT}},
	{{9, 7, 0, 1, 15, WIRE_HEIGHT}, {17, 7, 0, 1, 15, WIRE_HEIGHT}, {1, 7, 0, 1, 15, WIRE_HEIGHT}},
	{{18, 7, 0, 1, 1, WIRE_HEIGHT}, {10, 7, 0, 1, 1, WIRE_HEIGHT}, {2, 7, 0, 1, 1, WIRE_HEIGHT}},
	{{10, 15, 8, 3, 3, WIRE_HEIGHT}, {18, 15, 8, 3, 3, WIRE_HEIGHT}, {2, 15, 8, 3, 3, WIRE_HEIGHT}},
	{{11, 8, 0, 8, 8, WIRE_HEIGHT}, {19, 8, 0, 8, 8, WIRE_HEIGHT}, {3, 8, 0, 8, 8, WIRE_HEIGHT}},
	{{19, 0, 8, 8, 8, WIRE_HEIGHT}, {11, 0, 8, 8, 8, WIRE_HEIGHT}, {3, 0, 8, 8, 8, WIRE_HEIGHT}},
};
/** On slopes that climb towards an edge there is only track that climbs with them. */
constexpr WirePiece RISING_WIRES[DIAGDIR_END][WIRE_ENDS] = {
	{{20, 0, 7, 15, 8, WIRE_HEIGHT}, {12, 0, 7, 15, 8, WIRE_HEIGHT}, {4, 0, 7, 15, 8, WIRE_HEIGHT}},
	{{13, 7, 0, 8, 15, WIRE_HEIGHT_RISING}, {21, 7, 0, 8, 15, WIRE_HEIGHT_RISING},
		{5, 7, 0, 8, 15, WIRE_HEIGHT_RISING}},
	{{22, 0, 7, 15, 8, WIRE_HEIGHT_RISING}, {14, 0, 7, 15, 8, WIRE_HEIGHT_RISING},
		{6, 0, 7, 15, 8, WIRE_HEIGHT_RISING}},
	{{15, 7, 0, 8, 15, WIRE_HEIGHT}, {23, 7, 0, 8, 15, WIRE_HEIGHT}, {7, 7, 0, 8, 15, WIRE_HEIGHT}},
};

/** The wire in a depot, by the way out, and in a tunnel entrance, by the way in. */
constexpr WirePiece INDOOR_WIRES[DIAGDIR_END] = {{24, 0, 7, 15, 1, WIRE_HEIGHT}, {25, 7, 0, 1, 15, WIRE_HEIGHT},
	{26, 0, 7, 15, 1, WIRE_HEIGHT}, {27, 7, 0, 1, 15, WIRE_HEIGHT}};

SpriteID GetWireBase(RailType rt, TileIndex tile, TileContext context = TCX_NORMAL)
{
	const SpriteID custom = GetCustomRailSprite(GetRailTypeInfo(rt), tile, RTSG_WIRES, context);
	return custom != 0 ? custom : SPR_WIRE;
}

SpriteID GetPylonBase(RailType rt, TileIndex tile, TileContext context = TCX_NORMAL)
{
	const SpriteID custom = GetCustomRailSprite(GetRailTypeInfo(rt), tile, RTSG_PYLONS, context);
	return custom != 0 ? custom : SPR_PYLON;
}

void AddWire(const TileInfo *ti, SpriteID base, const WirePiece &wire, int z)
{
	AddSortableSpriteToDraw(base + wire.image, 0, ti->x + wire.x_offset, ti->y + wire.y_offset, wire.x_size,
		wire.y_size, 1, z + wire.z_offset, IsTransparencySet(TO_CATENARY));
}

void AddPylon(const TileInfo *ti, SpriteID base, DiagDirection edge, Place place, int z)
{
	constexpr int PYLON_HEIGHT = 6;
	const int x = static_cast<int>(ti->x) + EDGE_MIDDLE[edge].x + PLACE_OFFSET[place].x;
	const int y = static_cast<int>(ti->y) + EDGE_MIDDLE[edge].y + PLACE_OFFSET[place].y;
	AddSortableSpriteToDraw(
		base + pylon_sprites[place], 0, x, y, 1, 1, PYLON_HEIGHT, z, IsTransparencySet(TO_CATENARY), -1, -1);
}

/* Which tracks have wires. */

bool HasElectricRails(TileIndex tile)
{
	const RailType rt = GetTileRailType(tile);
	return rt != INVALID_RAILTYPE && HasRailCatenary(rt);
}

/** The tracks of a tile that are electrified. */
TrackBits GetRailTrackBitsUniversal(TileIndex tile)
{
	if (!HasElectricRails(tile)) return TRACK_BIT_NONE;
	switch (GetTileType(tile)) {
		case MP_RAILWAY: return IsPlainRail(tile) ? GetTrackBits(tile) : TRACK_BIT_NONE;
		case MP_ROAD: return GetCrossingRailBits(tile);
		case MP_STATION: return IsStationTileElectrifiable(tile) ? GetRailStationTrackBits(tile) : TRACK_BIT_NONE;
		default: return AxisToTrackBits(GetTunnelBridgeAxis(tile));
	}
}

/** Whether the wires of a tile go on behind an edge. */
bool IsWiredBehind(TileIndex tile, DiagDirection edge)
{
	const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[edge]);
	if (neighbour == INVALID_TILE || !HasElectricRails(neighbour)) return false;
	const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(neighbour, TRANSPORT_RAIL, 0));
	return (tracks & DiagdirReachesTracks(edge)) != TRACK_BIT_NONE;
}

/** Leaves out wires that lead nowhere, as long as the tile keeps one. */
TrackBits MaskWireBits(TileIndex tile, TrackBits tracks)
{
	if (!IsPlainRailTile(tile)) return tracks;

	unsigned dead_ends = 0; // trackdirs that come from an edge without wires
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		if (!IsWiredBehind(tile, edge)) dead_ends |= DiagdirReachesTrackdirs(ReverseDiagDir(edge));
	}
	const TrackBits dead_at_both = static_cast<TrackBits>(dead_ends & dead_ends >> 8 & TRACK_BIT_ALL);
	const TrackBits dead_at_one = static_cast<TrackBits>((dead_ends | dead_ends >> 8) & TRACK_BIT_ALL);

	TrackBits wires;
	const bool apart = CountBits(tracks) <= 1 || tracks == TRACK_BIT_HORZ || tracks == TRACK_BIT_VERT;
	if (tracks == TRACK_BIT_CROSS || apart) {
		wires = tracks & ~(dead_at_both == TRACK_BIT_NONE && apart ? dead_at_one : dead_at_both);
	} else {
		wires = tracks & ~dead_at_one;
		/* Straight tracks are worth keeping when only one end is dead. */
		if (wires == TRACK_BIT_NONE) wires = tracks & ~(dead_at_one & ~(TRACK_BIT_CROSS & ~dead_at_both));
		if (wires == TRACK_BIT_NONE) wires = tracks & ~dead_at_both;
	}
	return wires != TRACK_BIT_NONE ? wires : tracks;
}

/* Tiles on both sides of an edge. */

struct WiredTile {
	TrackBits tracks = TRACK_BIT_NONE;
	TrackBits wires = TRACK_BIT_NONE;
	Slope slope = SLOPE_FLAT; ///< as the wires see it

	/** Track round corners only lies on level ground. */
	bool IsLevel() const { return (this->tracks & (TRACK_BIT_HORZ | TRACK_BIT_VERT)) != TRACK_BIT_NONE; }
};

/** Heads of tunnels and bridges look to wires as their track runs, not as the land lies. */
Slope AdjustTileh(TileIndex tile, Slope slope)
{
	if (!IsTileType(tile, MP_TUNNELBRIDGE)) return slope;
	if (IsTunnel(tile)) return SLOPE_STEEP;
	return slope != SLOPE_FLAT ? SLOPE_FLAT : InclinedSlope(GetTunnelBridgeDirection(tile));
}

/** Height of the ground at the middle of an edge, rounded to half a level. */
int GetPCPElevation(TileIndex tile, DiagDirection edge)
{
	constexpr int LAST = TILE_SIZE - 1;
	const unsigned x = TileX(tile) * TILE_SIZE + std::min(EDGE_MIDDLE[edge].x, LAST);
	const unsigned y = TileY(tile) * TILE_SIZE + std::min(EDGE_MIDDLE[edge].y, LAST);
	return static_cast<int>((GetSlopeZ(x, y) + 2) & ~3u);
}

/** The slope of a neighbour with its foundation. */
Slope GetNeighbourSlope(TileIndex tile, TrackBits tracks)
{
	Slope slope = GetTileSlope(tile);
	if (IsTileType(tile, MP_STATION)) {
		slope = SLOPE_FLAT;
	} else if (IsTileType(tile, MP_RAILWAY) && tracks != TRACK_BIT_NONE) {
		ApplyFoundationToSlope(GetRailFoundation(slope, tracks), &slope);
	} else if (IsBridgeTile(tile)) {
		ApplyFoundationToSlope(GetBridgeFoundation(slope, GetTunnelBridgeAxis(tile)), &slope);
	}
	return AdjustTileh(tile, IsHalftileSlope(slope) ? SLOPE_FLAT : slope);
}

WiredTile GetNeighbour(TileIndex tile, DiagDirection edge, int elevation)
{
	const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[edge]);
	if (neighbour == INVALID_TILE) return {};

	const bool turned_away = IsTunnelTile(neighbour) && GetTunnelBridgeDirection(neighbour) != edge;
	WiredTile result;
	if (!turned_away && GetPCPElevation(neighbour, ReverseDiagDir(edge)) == elevation) {
		result.tracks = GetRailTrackBitsUniversal(neighbour);
		result.wires = MaskWireBits(neighbour, result.tracks);
	}
	result.slope = GetNeighbourSlope(neighbour, result.tracks);
	return result;
}

/** Whether a bridge above a tile leaves no room for wires under it. */
bool IsBridgeTooLow(TileIndex tile)
{
	return IsBridgeAbove(tile) && GetBridgeHeight(GetNorthernBridgeEnd(tile)) <= GetTileMaxZ(tile) + TILE_HEIGHT;
}

/** An edge at which no pylon stands, because the deck of a bridge or the hill behind a tunnel is there. */
bool IsEdgeTaken(TileIndex tile, DiagDirection edge)
{
	if (IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(tile) == edge &&
		(IsTunnel(tile) || GetTunnelBridgeLength(tile, GetOtherBridgeEnd(tile)) > 0)) {
		return true;
	}
	return IsBridgeTooLow(tile) && DiagDirToAxis(edge) == GetBridgeAxis(tile);
}

/** What the tracks on both sides want of an edge. */
struct EdgeWishes {
	bool in_use = false; ///< a wire ends here
	Places preferred = ALL_PLACES;
	Places allowed;
};

EdgeWishes GetEdgeWishes(TileIndex tile, DiagDirection edge, const WiredTile &home, const WiredTile &neighbour)
{
	const TileIndex other = TileAddWrap(tile, _tileoffs_by_diagdir[edge]);
	/* The deck of a neighbouring bridge has pylons of its own. */
	const bool deck_behind =
		other != INVALID_TILE && IsBridgeTile(other) && GetTunnelBridgeDirection(other) == ReverseDiagDir(edge);

	EdgeWishes wishes;
	wishes.allowed = AllowedPPPonPCP[edge];
	for (const auto &[is_home, track] : TracksAtPCP[edge]) {
		if (!is_home && deck_behind) continue;
		const WiredTile &source = is_home ? home : neighbour;
		DiagDirection seen_from = edge;
		if (HasBit(source.wires, track)) {
			if (!is_home) seen_from = ReverseDiagDir(edge);
			wishes.in_use = true;
			wishes.preferred &= PreferredPPPofTrackAtPCP[track][seen_from];
		}
		if (HasBit(source.tracks, track)) wishes.allowed &= ~DisallowedPPPofTrackAtPCP[track][seen_from];
	}
	if (!wishes.in_use) wishes.preferred = wishes.allowed = 0;
	return wishes;
}

/** Finds out about an edge and draws its pylon, if this tile is the one to do so. True when a pylon holds the wires. */
bool DrawPylonAtEdge(const TileInfo *ti, DiagDirection edge, const WiredTile &home, SpriteID pylon_base)
{
	const unsigned group = GetTileGroup(ti);
	const int elevation = GetPCPElevation(ti->tile, edge);
	const WiredTile neighbour = GetNeighbour(ti->tile, edge, elevation);
	EdgeWishes wishes = GetEdgeWishes(ti->tile, edge, home, neighbour);

	if (home.slope == neighbour.slope || (home.IsLevel() && neighbour.IsLevel())) {
		for (const auto &ignored : IgnoredPCP) {
			if (wishes.preferred == ignored[group][edge]) wishes.in_use = false;
		}
	}
	if (!wishes.in_use) return false;

	if ((wishes.allowed & wishes.preferred) != 0) wishes.allowed &= wishes.preferred;
	if (IsEdgeTaken(ti->tile, edge)) return true;
	for (const Place place : PPPorder[edge][group]) {
		if (!HasBit(wishes.allowed, place)) continue;
		if (HasBit(OwnedPPPonPCP[edge], place)) {
			AddPylon(ti, pylon_base, edge, place, elevation);
			break;
		}
		if (neighbour.tracks != TRACK_BIT_NONE) break; // the neighbour draws it
	}
	return true;
}

const WirePiece &GetWirePiece(Slope slope, Track track, WireEnds ends)
{
	const DiagDirection up = GetInclinedSlopeDirection(slope);
	return up != INVALID_DIAGDIR ? RISING_WIRES[up][ends] : LEVEL_WIRES[track][ends];
}

void DrawCatenaryRailway(const TileInfo *ti)
{
	/* By the lifted corner: the track that runs there. */
	static constexpr Track HALFTILE_TRACK[CORNER_END] = {TRACK_LEFT, TRACK_LOWER, TRACK_RIGHT, TRACK_UPPER};

	const TileIndex tile = ti->tile;
	const RailType rt = GetRailType(tile);
	const bool halftile = IsHalftileSlope(ti->tileh);
	const Corner lifted = halftile ? GetHalftileSlopeCorner(ti->tileh) : CORNER_INVALID;

	WiredTile home;
	home.tracks = GetRailTrackBitsUniversal(tile);
	home.wires = MaskWireBits(tile, home.tracks);
	home.slope = AdjustTileh(tile, halftile ? SLOPE_FLAT : ti->tileh);

	bool held[DIAGDIR_END];
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		const bool on_half = halftile && (InclinedSlope(edge) & SlopeWithOneCornerRaised(lifted)) != 0;
		held[edge] = DrawPylonAtEdge(ti, edge, home, GetPylonBase(rt, tile, on_half ? TCX_UPPER_HALFTILE : TCX_NORMAL));
	}

	if (IsTunnelTile(tile)) return; // its wire hangs in the entrance
	if (IsBridgeTooLow(tile) && !IsTransparencySet(TO_CATENARY)) return;

	for (Track track = TRACK_X; track < TRACK_END; ++track) {
		if (!HasBit(home.wires, track)) continue;
		const bool first = held[PCPpositions[track][0]];
		const bool second = held[PCPpositions[track][1]];
		const WireEnds ends = first == second ? HELD_BOTH : first ? HELD_FIRST : HELD_SECOND;
		const WirePiece &wire = GetWirePiece(home.slope, track, ends);
		const bool on_half = halftile && track == HALFTILE_TRACK[lifted];
		AddWire(ti, GetWireBase(rt, tile, on_half ? TCX_UPPER_HALFTILE : TCX_NORMAL), wire,
			static_cast<int>(GetSlopeZ(ti->x + wire.x_offset, ti->y + wire.y_offset)));
	}
}

} // namespace

void DrawCatenary(const TileInfo *ti)
{
	switch (GetTileType(ti->tile)) {
		case MP_RAILWAY:
			if (IsRailDepot(ti->tile)) {
				const WirePiece &wire = INDOOR_WIRES[GetRailDepotDirection(ti->tile)];
				AddWire(
					ti, GetWireBase(GetRailType(ti->tile), ti->tile), wire, static_cast<int>(GetTileMaxZ(ti->tile)));
				break;
			}
			[[fallthrough]];
		case MP_ROAD:
		case MP_STATION:
		case MP_TUNNELBRIDGE: DrawCatenaryRailway(ti); break;
		default: break;
	}
}

void DrawCatenaryOnTunnel(const TileInfo *ti)
{
	constexpr int ENTRANCE_HEIGHT = 8;
	constexpr int ROOF = 7; ///< the wire's body begins there, to be before the trains

	const DiagDirection dir = GetTunnelBridgeDirection(ti->tile);
	const WirePiece &wire = INDOOR_WIRES[dir];
	/* The body fills the entrance. */
	const int x_min = DiagDirToAxis(dir) == AXIS_X ? 0 : 1;
	const int y_min = 1 - x_min;
	const int x_max = TILE_SIZE - x_min;
	const int y_max = TILE_SIZE - y_min;
	AddSortableSpriteToDraw(GetWireBase(GetRailType(ti->tile), ti->tile) + wire.image, 0, ti->x + wire.x_offset,
		ti->y + wire.y_offset, x_max - wire.x_offset, y_max - wire.y_offset, ENTRANCE_HEIGHT - wire.z_offset,
		static_cast<int>(ti->z) + wire.z_offset, IsTransparencySet(TO_CATENARY), x_min - wire.x_offset,
		y_min - wire.y_offset, ROOF - wire.z_offset);
}

void DrawCatenaryOnBridge(const TileInfo *ti)
{
	const TileIndex end = GetSouthernBridgeEnd(ti->tile);
	const TileIndex start = GetOtherBridgeEnd(end);
	const unsigned length = DistanceManhattan(start, end);
	const unsigned number = DistanceManhattan(start, ti->tile);
	const bool last = number == length - 1;
	const Axis axis = GetBridgeAxis(ti->tile);
	const bool along_x = axis == AXIS_X;
	const RailType rt = GetRailType(end);
	const int z = static_cast<int>(GetBridgeHeight(end));

	/* Pylons stand behind every odd tile, and at the southern end. */
	WireEnds ends = number % 2 != 0 ? HELD_FIRST : HELD_SECOND;
	if (!along_x)
		ends = ends == HELD_FIRST ? HELD_SECOND : HELD_FIRST; // the first edge of that track is the southern one
	if (last && length % 2 == 0) ends = HELD_BOTH;
	AddWire(ti, GetWireBase(rt, end, TCX_ON_BRIDGE), LEVEL_WIRES[AxisToTrack(axis)][ends], z);

	const unsigned across = (along_x ? ti->y : ti->x) / TILE_SIZE;
	Place place = along_x ? DIR_NW : DIR_NE;
	if (across % 2 != 0) place = ReverseDir(static_cast<Direction>(place));
	const SpriteID pylon_base = GetPylonBase(rt, end, TCX_ON_BRIDGE);
	if (number % 2 != 0) AddPylon(ti, pylon_base, along_x ? DIAGDIR_NE : DIAGDIR_NW, place, z);
	if (last) AddPylon(ti, pylon_base, along_x ? DIAGDIR_SW : DIAGDIR_SE, place, z);
}
