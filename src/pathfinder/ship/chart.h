/**
 * What ships know of the water: each tile is asked once, until something changes there.
 *
 * The open sea is drawn as bits, once for each direction. So how far it goes ahead is mostly read from one word.
 * Invariant: what is known agrees with the map; whoever changes something there calls NotifyWaterwayChange then.
 */
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/track_func.h"

class Chart {
public:
	/** A ship is about to ask. */
	void Open()
	{
		if (this->tiles.size() != MapSize()) this->MakeRoom();
	}
	/** Forgets everything: there is another map. */
	void Clear();
	/** Something may have changed on a tile. */
	void Update(TileIndex tile);
	/** Another number than before: known tracks have changed at most `reach` tiles from here, or not far behind. */
	uint32_t GetVersion(TileIndex tile, unsigned reach) const;
	/** The same for the whole map. */
	uint32_t GetVersion() const { return this->num_changes; }

	/** From a tile to the next one. */
	TileIndexDiff GetStep(DiagDirection dir) const { return this->steps[dir]; }
	/** The tracks of ships on a tile. */
	TrackBits GetTracks(TileIndex tile)
	{
		if ((this->tiles[tile] & ARE_TRACKS_KNOWN) == 0) this->LookAt(tile);
		return static_cast<TrackBits>(this->tiles[tile] & TRACK_BIT_ALL);
	}
	TrackBits GetTracksAhead(TileIndex tile, DiagDirection dir)
	{
		static constexpr TrackBits REACHED[DIAGDIR_END] = {
			TRACK_BIT_X | TRACK_BIT_LOWER | TRACK_BIT_LEFT,
			TRACK_BIT_Y | TRACK_BIT_UPPER | TRACK_BIT_LEFT,
			TRACK_BIT_X | TRACK_BIT_UPPER | TRACK_BIT_RIGHT,
			TRACK_BIT_Y | TRACK_BIT_LOWER | TRACK_BIT_RIGHT,
		};
		return this->GetTracks(tile) & REACHED[dir];
	}

	/**
	 * How many tiles of open sea follow each other in a direction, from a tile on, up to `most`. On each of them ships
	 * may do what they like, and whoever leaves it has a choice on the next tile, too, or comes to the land.
	 */
	int CountOpenSea(TileIndex tile, DiagDirection dir, int most)
	{
		const uint32_t place = GetPlace(tile, dir);
		const Word others = ~this->open_sea[dir][place / WORD_BITS] >> place % WORD_BITS;
		if (others != 0) {
			const int count = std::countr_zero(others);
			if (count >= most) return most;
			if (this->IsSeaKnown(tile + count * this->steps[dir])) return count;
		}
		return this->CountFurther(tile, dir, most);
	}

private:
	/* Bits of a tile besides those of its tracks. */
	static constexpr uint8_t ARE_TRACKS_KNOWN = 0x40;
	static constexpr uint8_t IS_SEA_KNOWN = 0x80;
	using Word = size_t; ///< what the machine reads at once
	static constexpr unsigned WORD_BITS = std::numeric_limits<Word>::digits;

	bool IsSeaKnown(TileIndex tile) const { return (this->tiles[tile] & IS_SEA_KNOWN) != 0; }
	void MakeRoom();
	void LookAt(TileIndex tile);
	void LookAround(TileIndex tile);
	int CountFurther(TileIndex tile, DiagDirection dir, int most);
	/** The number of a tile when they are counted in a direction, row by row. */
	static uint32_t GetPlace(TileIndex tile, DiagDirection dir)
	{
		const uint32_t place = DiagDirToAxis(dir) == AXIS_X ? tile : TileX(tile) << MapLogY() | TileY(tile);
		const bool is_backwards = dir == DIAGDIR_NE || dir == DIAGDIR_NW;
		return place ^ (_map_tile_mask & -uint32_t{is_backwards});
	}

	std::array<TileIndexDiff, DIAGDIR_END> steps = {}; ///< of this map
	std::vector<uint8_t> tiles;
	/* Changes are counted for squares of the map. */
	static constexpr unsigned SQUARE_BITS = 6;
	static constexpr unsigned MOST_SQUARES = MAX_MAP_SIZE >> SQUARE_BITS; ///< along a side
	std::array<std::array<uint32_t, MOST_SQUARES>, MOST_SQUARES> changes = {};
	uint32_t num_changes = 0; ///< of the whole map
	std::array<std::vector<Word>, DIAGDIR_END> open_sea;
};

extern Chart _chart;
