/**
 * What a ship's search learns of the water around it.
 *
 * Searches come to the same tiles again and again, and nothing changes while one ship chooses its track: so each tile
 * is asked once. Tables are small, and forget a tile when another one takes its place.
 */
#pragma once

#include <array>

#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/track_func.h"

/** Spreads numbers of neighbours over a table of 2^bits places. */
constexpr uint32_t GetPlaceInTable(uint32_t number, unsigned bits) { return number * 0x9E37'79B1 >> (32 - bits); }

class Chart {
public:
	/** Another ship wants to know its way. */
	void Clear()
	{
		if (++this->edition != 0) return;
		this->entries = {}; // those of long ago would look new
		this->edition = 1;
	}

	TrackBits GetTracks(TileIndex tile) { return this->Find(tile).tracks; }
	TrackBits GetTracksAhead(TileIndex tile, DiagDirection dir)
	{
		return this->GetTracks(tile) & DiagdirReachesTracks(dir);
	}

	/** Whether ships may do what they like on a tile and on all that border on it. */
	bool IsOpenSea(TileIndex tile)
	{
		const Entry &entry = this->Find(tile);
		if (entry.tracks != TRACK_BIT_ALL) return false;
		if (entry.is_known) return entry.is_open_sea;

		bool is_open_sea = true;
		for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
			is_open_sea &= this->GetTracks((tile + TileOffsByDiagDir(d)) & _map_tile_mask) == TRACK_BIT_ALL;
		}
		Entry &same = this->Find(tile); // a neighbour may have taken its place
		same.is_known = true;
		same.is_open_sea = is_open_sea;
		return is_open_sea;
	}

private:
	static constexpr unsigned SIZE_BITS = 11;
	struct Entry {
		TileIndex tile;
		uint16_t edition;
		TrackBits tracks;
		bool is_known : 1; ///< the next one
		bool is_open_sea : 1;
	};

	Entry &Find(TileIndex tile)
	{
		Entry &entry = this->entries[GetPlaceInTable(tile, SIZE_BITS)];
		if (entry.tile != tile || entry.edition != this->edition)
			entry = {tile, this->edition, TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0))};
		return entry;
	}

	std::array<Entry, 1 << SIZE_BITS> entries = {};
	uint16_t edition = 0;
};
