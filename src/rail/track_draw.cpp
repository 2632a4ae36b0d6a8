/**
 * The look of tracks, and of the ground under them.
 *
 * Most built-in pictures show a track together with its ground; only junctions are put together from pieces. Add-ons
 * bring pictures without ground, in an order of their own. Where a foundation lifts one half of the tile, that half is
 * drawn after the rest.
 */
#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "gfx/gfx_type.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/track_func.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/water.h"
#include "newgrf/infrastructure.h"
#include "rail/rail.h"
#include "rail/rail_draw.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "viewport/viewport_func.h"

namespace {

/** The half of a picture that belongs to a corner. */
constexpr SubSprite _halftile_sub_sprite[CORNER_END] = {
	{-1000, -1000, -1, 1000}, {-1000, 7, 1000, 1000}, {2, -1000, 1000, 1000}, {-1000, -1000, 1000, 7}};

/** The only track that lies on each slope as it is; places in the run of RTS_SINGLE. */
constexpr uint8_t _track_sloped_sprites[14] = {14, 15, 22, 13, 0, 21, 17, 12, 23, 0, 18, 20, 19, 16};

/** How a tile's tracks lie: together on one ground, or one of them on a half that is lifted above the rest. */
struct TrackLevels {
	Foundation foundation; ///< under the lower ones
	TrackBits lower;
	Corner lifted = CORNER_INVALID;

	TrackLevels(Slope tileh, TrackBits tracks) : foundation(GetRailFoundation(tileh, tracks)), lower(tracks)
	{
		if (this->foundation == FOUNDATION_STEEP_BOTH) {
			this->lifted = GetHighestSlopeCorner(tileh);
			this->foundation = FOUNDATION_STEEP_LOWER;
		} else if (IsNonContinuousFoundation(this->foundation)) {
			this->lifted = static_cast<Corner>(this->foundation - FOUNDATION_HALFTILE_W);
			this->foundation = FOUNDATION_NONE;
		}
		if (this->lifted != CORNER_INVALID) this->lower &= ~_corner_to_trackbits[this->lifted];
	}
};

/** Which ground of a junction fits: the first edge that no track touches, or 4. */
unsigned GetJunctionGround(TrackBits tracks)
{
	constexpr TrackBits AT_EDGE[] = {TRACK_BIT_3WAY_NE, TRACK_BIT_3WAY_SW, TRACK_BIT_3WAY_NW, TRACK_BIT_3WAY_SE};
	unsigned i = 0;
	while (i < std::size(AT_EDGE) && (tracks & AT_EDGE[i]) != 0) i++;
	return i;
}

/** Land without track. */
void DrawLand(const TileInfo *ti, RailGroundType ground)
{
	switch (ground) {
		case RAIL_GROUND_WATER: DrawShoreTile(ti->tileh); break;
		case RAIL_GROUND_BARREN: DrawClearLandTile(ti, 0); break;
		case RAIL_GROUND_ICE_DESERT: DrawSnowDesertTile(ti, MAX_DENSITY); break;
		default: DrawClearLandTile(ti, MAX_DENSITY); break;
	}
}

/* Pieces without ground. */

/** A run of an add-on's pictures for junctions and reservations; 0 for none. */
SpriteID GetCustomRails(const RailtypeInfo *rti, TileIndex tile, TileContext context)
{
	const bool has_tracks = rti->sprite_groups[RTSG_GROUND] != nullptr;
	return has_tracks ? GetCustomRailSprite(rti, tile, RTSG_OVERLAY, context) : 0;
}

/** Their pictures: x, y, upper, lower, right, left, and the straight ones on slopes up to NE, SE, SW, NW. */
struct PieceSprites {
	SpriteID flat[TRACK_END]; ///< by track
	SpriteID sloped;          ///< by the way up

	explicit PieceSprites(const RailtypeInfo *rti) : sloped(rti->track_sprites[RTS_OVERLAY_SLOPED])
	{
		for (Track track = TRACK_X; track < TRACK_END; ++track) {
			this->flat[track] = rti->track_sprites[RTS_OVERLAY_X + PlaceOf(track)];
		}
	}
	/** A run of an add-on. */
	explicit PieceSprites(SpriteID first) : sloped(first + TRACK_END)
	{
		for (Track track = TRACK_X; track < TRACK_END; ++track) this->flat[track] = first + PlaceOf(track);
	}

	static PieceSprites Rails(const RailtypeInfo *rti, TileIndex tile, TileContext context)
	{
		const SpriteID custom = GetCustomRails(rti, tile, context);
		return custom != 0 ? PieceSprites(custom) : PieceSprites(rti);
	}

	static unsigned PlaceOf(Track track)
	{
		constexpr uint8_t PLACES[TRACK_END] = {0, 1, 2, 3, 5, 4};
		return PLACES[track];
	}
};

/** Moves the picture of a track around a corner to the height of that corner. */
void DrawTrackSprite(SpriteID sprite, PaletteID pal, const TileInfo *ti, Slope corner)
{
	DrawGroundSprite(sprite, pal, nullptr, 0, (ti->tileh & corner) != 0 ? -static_cast<int>(TILE_HEIGHT) : 0);
}

void DrawPieces(const TileInfo *ti, const PieceSprites &sprites, TrackBits tracks, PaletteID pal = 0)
{
	const DiagDirection up = GetInclinedSlopeDirection(ti->tileh);
	while (tracks != TRACK_BIT_NONE) {
		const Track track = RemoveFirstTrack(&tracks);
		if (!IsDiagonalTrack(track)) {
			const Corner corner = GetCornerOfTrack(TrackToTrackBits(track));
			DrawTrackSprite(sprites.flat[track], pal, ti, SlopeWithOneCornerRaised(corner));
		} else {
			DrawGroundSprite(up == INVALID_DIAGDIR ? sprites.flat[track] : sprites.sloped + up, pal);
		}
	}
}

/* The built-in looks. */

SpriteID GetSlopedTrack(const RailtypeInfo *rti, Slope tileh)
{
	return rti->track_sprites[RTS_SINGLE] + _track_sloped_sprites[tileh - 1];
}

/** Tracks with their ground; of a junction only the ground. */
SpriteID GetTrackWithGround(const RailtypeInfo *rti, Slope tileh, TrackBits tracks)
{
	if (tileh != SLOPE_FLAT) return GetSlopedTrack(rti, tileh);
	const SpriteID single = rti->track_sprites[RTS_SINGLE];
	switch (tracks) {
		case TRACK_BIT_Y: return single;
		case TRACK_BIT_X: return single + 1;
		case TRACK_BIT_UPPER: return single + 2;
		case TRACK_BIT_LOWER: return single + 3;
		case TRACK_BIT_RIGHT: return single + 4;
		case TRACK_BIT_LEFT: return single + 5;
		case TRACK_BIT_CROSS: return single + 6;
		case TRACK_BIT_HORZ: return rti->track_sprites[RTS_PAIR];
		case TRACK_BIT_VERT: return rti->track_sprites[RTS_PAIR] + 1;
		default: return rti->track_sprites[RTS_JUNCTION] + GetJunctionGround(tracks);
	}
}

void DrawLowerTracks(const TileInfo *ti, const RailtypeInfo *rti, TrackBits tracks, RailGroundType ground)
{
	if (tracks == TRACK_BIT_NONE) {
		DrawLand(ti, ground);
		return;
	}
	const Corner dry = ground == RAIL_GROUND_WATER ? GetDryCorner(ti->tileh) : CORNER_INVALID;
	if (dry != CORNER_INVALID) DrawLand(ti, ground);

	SpriteID image = GetTrackWithGround(rti, ti->tileh, tracks);
	if (ground == RAIL_GROUND_ICE_DESERT) image += rti->snow_sprite_offset;
	DrawGroundSprite(image, ground == RAIL_GROUND_BARREN ? SPR_MAP_GRASS_TO_BARE : 0,
		dry != CORNER_INVALID ? &_halftile_sub_sprite[dry] : nullptr);

	const bool junction = TracksOverlap(tracks) && tracks != TRACK_BIT_CROSS;
	if (junction) DrawPieces(ti, PieceSprites(rti), tracks);
}

/** The picture of a slope whose other corner is low has the light of level ground at this one. */
void DrawLiftedTrack(const RailtypeInfo *rti, Corner lifted, RailGroundType ground)
{
	SpriteID image = GetSlopedTrack(rti, SlopeWithThreeCornersRaised(lifted));
	if (ground == RAIL_GROUND_ICE_DESERT || ground == RAIL_GROUND_HALF_SNOW) image += rti->snow_sprite_offset;
	DrawGroundSprite(image, ground == RAIL_GROUND_BARREN ? SPR_MAP_GRASS_TO_BARE : 0, &_halftile_sub_sprite[lifted]);
}

/* Those of add-ons; `bed` is the first picture. */

void DrawLowerTracksOfAddon(
	const TileInfo *ti, const RailtypeInfo *rti, SpriteID bed, TrackBits tracks, RailGroundType ground)
{
	constexpr unsigned CROSSING_PICTURE = 10;
	constexpr unsigned JUNCTION_PICTURES = 11;
	DrawLand(ti, ground);
	if (tracks == TRACK_BIT_NONE) return;

	if (tracks == TRACK_BIT_CROSS) {
		DrawGroundSprite(bed + CROSSING_PICTURE, 0);
	} else if (!TracksOverlap(tracks)) {
		DrawPieces(ti, PieceSprites(bed), tracks);
	} else {
		DrawGroundSprite(bed + JUNCTION_PICTURES + GetJunctionGround(tracks), 0);
		DrawPieces(ti, PieceSprites::Rails(rti, ti->tile, TCX_NORMAL), tracks);
	}
}

void DrawLiftedTrackOfAddon(const TileInfo *ti, SpriteID bed, Corner lifted, RailGroundType ground)
{
	SpriteID land = SPR_GRASS_FULL;
	if (ground == RAIL_GROUND_BARREN) land = SPR_BARE_LAND;
	if (ground == RAIL_GROUND_ICE_DESERT || ground == RAIL_GROUND_HALF_SNOW) land = SPR_SNOW_FULL;
	land += _tileh_to_sprite[SlopeWithThreeCornersRaised(lifted)];
	DrawGroundSprite(land, 0, &_halftile_sub_sprite[lifted]);
	DrawPieces(ti, PieceSprites(bed), _corner_to_trackbits[lifted]);
}

/** Marks what trains have reserved. */
void DrawReservedTracks(const TileInfo *ti, const RailtypeInfo *rti, TrackBits tracks, TileContext context)
{
	if (!AreReservationsShown()) return;
	const TrackBits reserved = tracks & GetRailReservationTrackBits(ti->tile);
	if (reserved != TRACK_BIT_NONE) {
		DrawPieces(ti, PieceSprites::Rails(rti, ti->tile, context), reserved, SPR_MAP_CRASHED);
	}
}

} // namespace

Corner GetDryCorner(Slope tileh)
{
	if (IsHalftileSlope(tileh)) return GetHalftileSlopeCorner(tileh);
	if (!IsSlopeWithThreeCornersRaised(tileh)) return CORNER_INVALID;
	return OppositeCorner(GetHighestSlopeCorner(ComplementSlope(tileh)));
}

SpriteID GetStraightRails(const RailtypeInfo *rti, TileIndex tile, Axis axis)
{
	const SpriteID custom = GetCustomRails(rti, tile, TCX_NORMAL);
	return (custom != 0 ? custom : rti->track_sprites[RTS_OVERLAY_X]) + axis;
}

void DrawTrackBits(TileInfo *ti, TrackBits tracks)
{
	const RailtypeInfo *rti = GetRailTypeInfo(GetRailType(ti->tile));
	const RailGroundType ground = GetRailGroundType(ti->tile);
	const TrackLevels levels(ti->tileh, tracks);

	DrawFoundation(ti, levels.foundation);
	const SpriteID bed = GetCustomRailSprite(rti, ti->tile, RTSG_GROUND);
	if (bed != 0) {
		DrawLowerTracksOfAddon(ti, rti, bed, levels.lower, ground);
	} else {
		DrawLowerTracks(ti, rti, levels.lower, ground);
	}
	DrawReservedTracks(ti, rti, levels.lower, TCX_NORMAL);
	if (levels.lifted == CORNER_INVALID) return;

	DrawFoundation(ti, HalftileFoundation(levels.lifted));
	const SpriteID lifted_bed = GetCustomRailSprite(rti, ti->tile, RTSG_GROUND, TCX_UPPER_HALFTILE);
	if (lifted_bed != 0) {
		DrawLiftedTrackOfAddon(ti, lifted_bed, levels.lifted, ground);
	} else {
		DrawLiftedTrack(rti, levels.lifted, ground);
	}
	DrawReservedTracks(ti, rti, _corner_to_trackbits[levels.lifted] & tracks, TCX_UPPER_HALFTILE);
}
