/** Railways of every look, side by side. Where the picture shows reserved tracks, some are. */
#include <algorithm>

#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "map/land.h"
#include "map/water.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "support/scenery.h"

namespace {

constexpr Owner OWNER = COMPANY_FIRST;

// The rail tile has to be made before its ground is set, as the ground is a property of a tile
// that already holds rails.
void MakeTracks(TileIndex tile, TrackBits tracks, RailType rt, RailGroundType ground)
{
	MakeRailNormal(tile, OWNER, tracks, rt);
	SetRailGroundType(tile, ground);
}

/** Signals of all types and variants at all places, half of them green. */
void MakeSignals(unsigned x, unsigned y)
{
	constexpr TrackBits TRACKS[] = {TRACK_BIT_X, TRACK_BIT_Y, TRACK_BIT_HORZ, TRACK_BIT_VERT};
	for (unsigned variant = SIG_ELECTRIC; variant <= SIG_SEMAPHORE; variant++) {
		for (SignalType type = SIGTYPE_NORMAL; type < SIGTYPE_END; ++type) {
			for (unsigned i = 0; i < std::size(TRACKS); i++) {
				// The second variant begins 12 tiles further along x, behind the six types of the
				// first: type 2 of variant 1 stands at x + 16.
				const TileIndex tile = TileXY(x + (type + 6 * variant) * 2, y + i * 2);
				MakeTracks(tile, TRACKS[i], RAILTYPE_RAIL, RAIL_GROUND_GRASS);
				SetHasSignals(tile, true);
				// A single track along an axis uses only the upper two signal bits, while a
				// parallel pair uses all four. The states 0b1001 then leave one green and one red
				// signal on each track.
				SetPresentSignals(tile, i < 2 ? 0b1100 : 0b1111);
				SetSignalStates(tile, 0b1001);
				SetSignalType(tile, INVALID_TRACK, type);
				SetSignalVariant(tile, INVALID_TRACK, static_cast<SignalVariant>(variant));
			}
		}
	}
}

/** A station throat as companies build it. */
void MakeYard(unsigned x, unsigned y, RailType rt)
{
	for (unsigned i = 0; i < 10; i++) {
		for (unsigned track = 0; track < 3; track++) {
			const TileIndex tile = TileXY(x + i, y + track);
			const TrackBits branches = track == 1 && i == 4 ? TRACK_BIT_UPPER | TRACK_BIT_LOWER : TRACK_BIT_NONE;
			MakeTracks(tile, TRACK_BIT_X | branches, rt, RAIL_GROUND_GRASS);
			// Depots replace the track just laid at both ends and face into the yard. Their owners
			// are 0 to 2 by row, whereas the rails between belong to OWNER.
			if (i == 9) MakeRailDepot(tile, static_cast<Owner>(track), 0, DIAGDIR_NE, rt);
			if (i == 0) MakeRailDepot(tile, static_cast<Owner>(track), 0, DIAGDIR_SW, rt);
		}
	}
}

} // namespace

void MakeFieldOfRails()
{
	MakeFlatLand(0);
	constexpr RailGroundType GROUNDS[] = {RAIL_GROUND_BARREN, RAIL_GROUND_GRASS, RAIL_GROUND_ICE_DESERT};
	for (unsigned tracks = 1; tracks <= TRACK_BIT_ALL; tracks++) {
		// Combination 35 lands at 8x6 with rail type 3, and its copy at 8x14 on ice desert. Four
		// rows, two tiles apart, end at y 8, so the copies start clear of them at y 10.
		const TileIndex tile = TileXY(2 + tracks % 16 * 2, 2 + tracks / 16 * 2);
		MakeTracks(tile, static_cast<TrackBits>(tracks), static_cast<RailType>(tracks % 4), RAIL_GROUND_GRASS);
		MakeTracks(tile + TileDiffXY(0, 8), static_cast<TrackBits>(tracks), RAILTYPE_RAIL, GROUNDS[tracks % 3]);
	}
	MakeSignals(2, 20);
	for (unsigned i = 0; i < 32; i++) {
		const TileIndex tile = TileXY(2 + i % 16 * 2, 30 + i / 16 * 3);
		const DiagDirection exit = static_cast<DiagDirection>(i % 4);
		// Sixteen depots in a row pair the four exits with the four rail types; the second row
		// repeats them on ice desert. Depot 21 is at 12x33, with exit 1, type 1 and owner 6.
		MakeRailDepot(tile, static_cast<Owner>(i % 15), 0, exit, static_cast<RailType>(i / 4 % 4));
		if (i >= 16) SetRailGroundType(tile, RAIL_GROUND_ICE_DESERT);
	}
	for (unsigned ground = RAIL_GROUND_BARREN; ground <= RAIL_GROUND_ICE_DESERT; ground++) {
		// Indexed by the ground's value, so that fences get a track running alongside; the order
		// must follow the enum.
		constexpr TrackBits BESIDE[] = {TRACK_BIT_X, TRACK_BIT_X, TRACK_BIT_X, TRACK_BIT_X, TRACK_BIT_X, TRACK_BIT_Y,
			TRACK_BIT_Y, TRACK_BIT_Y, TRACK_BIT_LEFT, TRACK_BIT_RIGHT, TRACK_BIT_UPPER, TRACK_BIT_LOWER, TRACK_BIT_X};
		MakeTracks(TileXY(2 + ground * 2, 38), BESIDE[ground], RAILTYPE_RAIL, static_cast<RailGroundType>(ground));
	}
	for (Track track = TRACK_X; track < TRACK_END; ++track) { // one way over a junction is reserved
		const TileIndex tile = TileXY(2 + track * 2, 41);
		MakeTracks(tile, TRACK_BIT_ALL, RAILTYPE_RAIL, RAIL_GROUND_GRASS);
		SetTrackReservation(tile, TrackToTrackBits(track));
	}
	for (RailType rt = RAILTYPE_RAIL; rt <= RAILTYPE_MAGLEV; ++rt) MakeYard(40, 4 + rt * 6, rt);
}

void MakeSlopesWithRails(RailGroundType ground, RailType rt)
{
	constexpr TrackBits TRACKS[] = {TRACK_BIT_X, TRACK_BIT_Y, TRACK_BIT_UPPER, TRACK_BIT_LOWER, TRACK_BIT_LEFT,
		TRACK_BIT_RIGHT, TRACK_BIT_HORZ, TRACK_BIT_VERT, TRACK_BIT_CROSS, TRACK_BIT_3WAY_NE, TRACK_BIT_3WAY_SE,
		TRACK_BIT_3WAY_SW, TRACK_BIT_3WAY_NW, TRACK_BIT_X | TRACK_BIT_UPPER, TRACK_BIT_ALL};
	// Water needs the land at sea level, or the flooding and the search for height 0 below would
	// find nothing.
	MakeFieldOfSlopes(std::size(TRACKS), ground == RAIL_GROUND_WATER ? 0 : 1);
	for (unsigned i = 0; i < NUM_SLOPES; i++) {
		for (unsigned row = 0; row < std::size(TRACKS); row++) {
			const TileIndex tile = SlopeAt(i, row);
			if (GetRailFoundation(GetTileSlope(tile), TRACKS[row]) == FOUNDATION_INVALID) continue;
			MakeTracks(tile, TRACKS[row], rt, ground);
			// Overlapping tracks can't be reserved together, so junctions stay free, but both
			// tracks of a parallel pair are reserved.
			SetTrackReservation(tile, TracksOverlap(TRACKS[row]) ? TRACK_BIT_NONE : TRACKS[row]);
			if (ground != RAIL_GROUND_WATER) continue;
			// Grass comes first because the flooding itself decides which tiles get water.
			SetRailGroundType(tile, RAIL_GROUND_GRASS);
			FloodHalftile(tile);
		}
	}
	// Runs only for water, and after the rails, so that just the tiles left clear become sea or
	// shore.
	for (TileIndex tile = 0; tile < MapSize() && ground == RAIL_GROUND_WATER; tile++) {
		if (!IsTileType(tile, MP_CLEAR) || GetTileZ(tile) != 0) continue;
		if (GetTileSlope(tile) == SLOPE_FLAT) {
			MakeSea(tile);
		} else {
			MakeShore(tile);
		}
	}
}
