/**
 * What ships know of the water: each tile is asked once, until something changes there.
 *
 * The open sea is drawn as bits, once by rows and once by columns. So how far it goes ahead is read from a word or two.
 * Invariant: what is known agrees with the map; whoever changes something there calls NotifyWaterwayChange.
 */
#pragma once

#include <array>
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
	void Clear() { *this = {}; }
	/** Something has changed on a tile. */
	void Forget(TileIndex tile);

	/** The tracks of ships on a tile. */
	TrackBits GetTracks(TileIndex tile)
	{
		if ((this->tiles[tile] & ARE_TRACKS_KNOWN) == 0) this->LookAt(tile);
		return static_cast<TrackBits>(this->tiles[tile] & TRACK_BIT_ALL);
	}
	TrackBits GetTracksAhead(TileIndex tile, DiagDirection dir)
	{
		return this->GetTracks(tile) & DiagdirReachesTracks(dir);
	}

	/**
	 * How many tiles of open sea follow each other in a direction, from a tile on, up to `most`. On each of them ships
	 * may do what they like, and whoever leaves it has a choice on the next tile, too, or comes to the land.
	 */
	unsigned CountOpenSea(TileIndex tile, DiagDirection dir, unsigned most);

private:
	/* Bits of a tile besides those of its tracks. */
	static constexpr uint8_t ARE_TRACKS_KNOWN = 0x40;
	static constexpr uint8_t IS_SEA_KNOWN = 0x80;
	using Word = size_t; ///< what the machine reads at once
	static constexpr unsigned WORD_BITS = std::numeric_limits<Word>::digits;

	void MakeRoom();
	void LookAt(TileIndex tile);
	void LookAround(TileIndex tile);
	static uint32_t GetPlace(TileIndex tile, Axis along)
	{
		return along == AXIS_X ? tile : TileX(tile) << MapLogY() | TileY(tile);
	}

	std::vector<uint8_t> tiles;
	std::array<std::vector<Word>, AXIS_END> open_sea; ///< bits along both axes
};

extern Chart _chart;
