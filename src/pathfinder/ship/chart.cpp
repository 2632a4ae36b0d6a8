/*
 * Keeps for each tile its water tracks and, in one row of bits per direction, whether it lies in
 * open sea. Both are found out when first needed and marked as known. Update forgets what a change
 * has made wrong and counts it by square, so that GetVersion can tell whether a region is still
 * the same. Clear leaves the arrays empty, and MakeRoom must size them before tiles are looked at.
 */
#include "pathfinder/ship/chart.h"

#include <algorithm>

#include "grid/landscape.h"

Chart _chart;

void Chart::MakeRoom()
{
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) this->steps[d] = TileOffsByDiagDir(d);
	this->tiles.assign(MapSize(), 0);
	for (std::vector<Word> &bits : this->open_sea) bits.assign(MapSize() / WORD_BITS, 0);
}

void Chart::Clear()
{
	this->tiles = {};
	this->open_sea = {};
	this->num_changes++;
}

void Chart::Update(TileIndex tile)
{
	// The size is compared first, since after Clear there is no element to read.
	if (this->tiles.size() != MapSize() || (this->tiles[tile] & ARE_TRACKS_KNOWN) == 0) return; // no ship has asked
	const TrackBits before = this->GetTracks(tile);
	// The old tracks must go before the new look, because LookAt only adds bits.
	this->tiles[tile] &= IS_SEA_KNOWN;
	if (this->GetTracks(tile) == before) return;

	this->changes[TileY(tile) >> SQUARE_BITS][TileX(tile) >> SQUARE_BITS]++;
	this->num_changes++;
	const auto forget_sea = [this](TileIndex t) {
		this->tiles[t] &= static_cast<uint8_t>(~IS_SEA_KNOWN);
		for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
			const uint32_t place = GetPlace(t, d);
			this->open_sea[d][place / WORD_BITS] &= ~(Word{1} << place % WORD_BITS);
		}
	};
	// LookAround judges a tile by its four neighbours too, so their answers are out of date as
	// well.
	forget_sea(tile);
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) forget_sea((tile + this->steps[d]) & _map_tile_mask);
}

uint32_t Chart::GetVersion(TileIndex tile, unsigned reach) const
{
	const unsigned x = TileX(tile);
	const unsigned y = TileY(tile);
	const unsigned right = std::min(x + reach, MapMaxX()) >> SQUARE_BITS;
	const unsigned bottom = std::min(y + reach, MapMaxY()) >> SQUARE_BITS;
	uint32_t version = 0;
	// `std::min` keeps the unsigned difference from wrapping: with y = 5 and a reach of 10, the
	// rows begin at 0.
	for (unsigned row = (y - std::min(y, reach)) >> SQUARE_BITS; row <= bottom; row++) {
		for (unsigned column = (x - std::min(x, reach)) >> SQUARE_BITS; column <= right; column++) {
			version += this->changes[row][column];
		}
	}
	return version;
}

void Chart::LookAt(TileIndex tile)
{
	const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0));
	this->tiles[tile] |= tracks | ARE_TRACKS_KNOWN;
}

void Chart::LookAround(TileIndex tile)
{
	bool is_open = this->GetTracks(tile) == TRACK_BIT_ALL;
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END && is_open; ++d) {
		const TileIndex next = (tile + this->steps[d]) & _map_tile_mask;
		is_open = !HasExactlyOneBit(static_cast<uint8_t>(this->GetTracksAhead(next, d)));
	}
	// Set even when the tile isn't open, so that CountFurther can tell a real end from a tile not
	// yet looked at.
	this->tiles[tile] |= IS_SEA_KNOWN;
	if (!is_open) return;
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
		const uint32_t place = GetPlace(tile, d);
		this->open_sea[d][place / WORD_BITS] |= Word{1} << place % WORD_BITS;
	}
}

int Chart::CountFurther(TileIndex tile, DiagDirection dir, int most)
{
	const uint32_t start = GetPlace(tile, dir);
	int count = 0;
	while (count < most) {
		const uint32_t place = start + count;
		const unsigned bit = place % WORD_BITS;
		// Zeros mark open sea here. If the next bits are open, open, open, closed, three zeros are
		// counted; if none is closed, the rest of the word is skipped at once. That may overshoot
		// `most`, which is then returned.
		const Word others = ~this->open_sea[dir][place / WORD_BITS] >> bit;
		if (others == 0) {
			count += static_cast<int>(WORD_BITS - bit);
			continue;
		}
		count += std::countr_zero(others);
		if (count >= most) break;
		const TileIndex end = tile + count * this->steps[dir];
		if (this->IsSeaKnown(end)) return count;
		// The next round reads the same bit again: it either counts on, or finds the tile known
		// and stops.
		this->LookAround(end);
	}
	return most;
}
