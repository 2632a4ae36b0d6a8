/**
 * The look of rail tiles: tracks, and what stands beside them.
 */
#include "rail/rail_draw.h"
#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/bridge_draw.h"
#include "newgrf/infrastructure.h"
#include "rail/elrail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "viewport/viewport_func.h"

// Draws a rail tile from the ground up. A depot is drawn as a whole; other tiles get their tracks,
// then fences, overhead wires and signals, and a bridge above comes last in both cases. The steps
// share one TileInfo, which is raised to the top of the foundation while the tracks are drawn, so
// whatever reads its height or slope must come after them. Fences follow from the ground type
// stored in the map, signals from a table that ties each place on a track to its pictures and
// position.
bool AreReservationsShown() { return _game_mode != GM_MENU && _settings_client.gui.show_track_reservation; }

/* Fences. */

static void AddFence(const TileInfo *ti, SpriteID image, int x, int y, int size_x, int size_y, int z)
{
	constexpr int HEIGHT = 4;
	// The offsets count from the tile's corner, but z is already an absolute height.
	AddSortableSpriteToDraw(image, GetCompanyPalette(GetTileOwner(ti->tile)), static_cast<int>(ti->x) + x,
		static_cast<int>(ti->y) + y, size_x, size_y, HEIGHT, z);
}

/** A fence along an edge. The pictures along x come first, the sloped ones by whether the south is high. */
static void DrawTrackFence(const TileInfo *ti, SpriteID first, DiagDirection edge)
{
	constexpr unsigned HIGH_SOUTH = 4, HIGH_NORTH = 6;
	constexpr int NEAR = 1;
	constexpr int FAR = TILE_SIZE - 1;

	SpriteID image = first;
	// With the south corner raised, a fence along the NE edge gets picture 4 + 1 = 5 of the set;
	// on flat land it gets picture 1.
	if (ti->tileh != SLOPE_FLAT) image += (ti->tileh & SLOPE_S) != 0 ? HIGH_SOUTH : HIGH_NORTH;
	// NW and NE are the edges at low coordinates, so their fences stand at 1, the others at the
	// far end of the tile.
	const int distance = edge == DIAGDIR_NW || edge == DIAGDIR_NE ? NEAR : FAR;
	if (DiagDirToAxis(edge) == AXIS_Y) {
		AddFence(ti, image, 0, distance, TILE_SIZE, 1, ti->z);
	} else {
		AddFence(ti, image + 1, distance, 0, 1, TILE_SIZE, ti->z);
	}
}

/** A fence through the tile, at the height of the track around a corner. */
static void DrawTrackFence(const TileInfo *ti, SpriteID first, Corner corner)
{
	constexpr unsigned NORTH_TO_SOUTH = 2, WEST_TO_EAST = 3;
	constexpr int MIDDLE = TILE_SIZE / 2;
	const bool beside_vertical = corner == CORNER_W || corner == CORNER_E;
	// The half-tile part is stripped first, so that the corner's height is looked up on the plain
	// slope.
	const unsigned z = ti->z + GetSlopeZInCorner(RemoveHalftileSlope(ti->tileh), corner);
	AddFence(ti, first + (beside_vertical ? NORTH_TO_SOUTH : WEST_TO_EAST), MIDDLE, MIDDLE, 1, 1, z);
}

static void DrawTrackDetails(const TileInfo *ti)
{
	const TileContext context = IsHalftileSlope(ti->tileh) ? TCX_UPPER_HALFTILE : TCX_NORMAL;
	SpriteID first = GetCustomRailSprite(GetRailTypeInfo(GetRailType(ti->tile)), ti->tile, RTSG_FENCES, context);
	// 0 means that no add-on brings fences for this rail type.
	if (first == 0) first = SPR_RAIL_FENCES;

	const RailGroundType ground = GetRailGroundType(ti->tile);
	// One ground type can stand for fences on two opposite edges, so each edge is tested for its
	// own value and the shared one: RAIL_GROUND_FENCE_SENW passes for both NW and SE.
	const auto has = [ground](RailGroundType one, RailGroundType both) { return ground == one || ground == both; };
	if (has(RAIL_GROUND_FENCE_NW, RAIL_GROUND_FENCE_SENW)) DrawTrackFence(ti, first, DIAGDIR_NW);
	if (has(RAIL_GROUND_FENCE_SE, RAIL_GROUND_FENCE_SENW)) DrawTrackFence(ti, first, DIAGDIR_SE);
	if (has(RAIL_GROUND_FENCE_NE, RAIL_GROUND_FENCE_NESW)) DrawTrackFence(ti, first, DIAGDIR_NE);
	if (has(RAIL_GROUND_FENCE_SW, RAIL_GROUND_FENCE_NESW)) DrawTrackFence(ti, first, DIAGDIR_SW);
	switch (ground) {
		case RAIL_GROUND_FENCE_LEFT: DrawTrackFence(ti, first, CORNER_W); break;
		case RAIL_GROUND_FENCE_RIGHT: DrawTrackFence(ti, first, CORNER_E); break;
		case RAIL_GROUND_FENCE_UPPER: DrawTrackFence(ti, first, CORNER_N); break;
		case RAIL_GROUND_FENCE_LOWER: DrawTrackFence(ti, first, CORNER_S); break;
		// With one half under water, the only fence is the one by the dry corner's track.
		case RAIL_GROUND_WATER:
			if (GetDryCorner(ti->tileh) != CORNER_INVALID) DrawTrackFence(ti, first, GetDryCorner(ti->tileh));
			break;
		default: break;
	}
}

/* Signals. */

namespace {

/** Where a signal stands, and its pictures by the way that trains go: red, then green. */
struct SignalLook {
	Track track;
	uint8_t place; ///< the tile's bit for it
	uint8_t image;
	// Column in SIGNAL_POSITIONS, whose row is the side of the track.
	uint8_t position;
};
// Tracks that can lie side by side, such as upper and lower, use different bits, but upper and
// left share 8 and 4. A bit therefore means nothing without its track.
constexpr SignalLook SIGNAL_LOOKS[] = {
	{TRACK_X, 8, 0, 8},
	{TRACK_X, 4, 2, 9},
	{TRACK_Y, 8, 4, 10},
	{TRACK_Y, 4, 6, 11},
	{TRACK_UPPER, 8, 10, 4},
	{TRACK_UPPER, 4, 8, 5},
	{TRACK_LOWER, 2, 10, 6},
	{TRACK_LOWER, 1, 8, 7},
	{TRACK_LEFT, 4, 14, 0},
	{TRACK_LEFT, 8, 12, 1},
	{TRACK_RIGHT, 1, 14, 2},
	{TRACK_RIGHT, 2, 12, 3},
};

/** Inside the tile; on the left of the track, then on the right. */
constexpr struct {
	uint8_t x, y;
} SIGNAL_POSITIONS[2][12] = {
	{{8, 5}, {14, 1}, {1, 14}, {9, 11}, {1, 0}, {3, 10}, {11, 4}, {14, 14}, {11, 3}, {4, 13}, {3, 4}, {11, 13}},
	{{14, 1}, {12, 10}, {4, 6}, {1, 14}, {10, 4}, {0, 1}, {14, 14}, {5, 12}, {11, 13}, {4, 3}, {13, 4}, {3, 11}},
};

} // namespace

/** The first picture of a type and variant. */
static SpriteID GetSignalSprites(SignalType type, SignalVariant variant)
{
	// The highest image in SIGNAL_LOOKS is 14, and green adds one, so each type takes up pictures
	// 0 to 15.
	constexpr int PICTURES = 16;
	// This one has a base of its own, as the other light signals are counted from SIGTYPE_ENTRY or
	// SIGTYPE_PBS.
	if (type == SIGTYPE_NORMAL && variant == SIG_ELECTRIC) return SPR_SIGNAL_BLOCK_LIGHT;
	if (variant == SIG_SEMAPHORE) {
		return IsPbsSignal(type) ? SPR_SIGNAL_PATH_ARM + (type - SIGTYPE_PBS) * PICTURES
								 : SPR_SIGNAL_BLOCK_ARM + type * PICTURES;
	}
	return IsPbsSignal(type) ? SPR_SIGNAL_PATH_LIGHT + (type - SIGTYPE_PBS) * PICTURES
							 : SPR_SIGNAL_ENTRY_LIGHT + (type - SIGTYPE_ENTRY) * PICTURES;
}

/** Track around a corner is level there, whatever the ground does where the signal stands. */
static unsigned GetHeightOfSignal(Track track, int x, int y)
{
	// Serves as a bit mask, which needs TILE_SIZE to be a power of two: clearing these bits gives
	// the tile's low edge, setting them its high edge. Upper track thus takes its height from the
	// north corner, left track from the west one.
	constexpr int LAST = TILE_SIZE - 1;
	switch (track) {
		case TRACK_UPPER: return GetSlopeZ(x & ~LAST, y & ~LAST);
		case TRACK_LOWER: return GetSlopeZ(x | LAST, y | LAST);
		case TRACK_LEFT: return GetSlopeZ(x | LAST, y & ~LAST);
		case TRACK_RIGHT: return GetSlopeZ(x & ~LAST, y | LAST);
		default: return GetSlopeZ(x, y);
	}
}

static void DrawSingleSignal(const TileInfo *ti, const SignalLook &look)
{
	constexpr int HEIGHT = 6;
	// The right side needs both settings; either one alone leaves signals on the left.
	const bool on_the_right = _settings_game.vehicle.road_side != 0 && _settings_game.construction.signal_side;
	const auto &position = SIGNAL_POSITIONS[on_the_right ? 1 : 0][look.position];
	const int x = static_cast<int>(ti->x) + position.x;
	const int y = static_cast<int>(ti->y) + position.y;
	const bool green = (GetSignalStates(ti->tile) & look.place) != 0;
	const SpriteID first =
		GetSignalSprites(GetSignalType(ti->tile, look.track), GetSignalVariant(ti->tile, look.track));
	// On TRACK_X, the signal at place 4 has image 2, so green shows picture 3 of its type.
	AddSortableSpriteToDraw(
		first + look.image + (green ? 1 : 0), 0, x, y, 1, 1, HEIGHT, GetHeightOfSignal(look.track, x, y));
}

static void DrawSignals(const TileInfo *ti)
{
	for (const SignalLook &look : SIGNAL_LOOKS) {
		// The track must be checked as well, or a signal on upper track would be drawn for left
		// track, too, because they share place bits.
		const bool stands = HasTrack(ti->tile, look.track) && (GetPresentSignals(ti->tile) & look.place) != 0;
		if (stands) DrawSingleSignal(ti, look);
	}
}

void DrawTile_Track(TileInfo *ti)
{
	if (IsRailDepot(ti->tile)) {
		DrawTrainDepot(ti);
	} else {
		// Must come first, since it lifts ti to the height at which the fences are then placed.
		DrawTrackBits(ti, GetTrackBits(ti->tile));
		if (HasBit(_display_opt, DO_FULL_DETAIL)) DrawTrackDetails(ti);
		if (IsCatenaryDrawn(GetRailType(ti->tile))) DrawCatenary(ti);
		if (HasSignals(ti->tile)) DrawSignals(ti);
	}
	DrawBridgeMiddle(ti);
}
