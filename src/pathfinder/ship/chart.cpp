#include "pathfinder/ship/chart.h"

#include <algorithm>
#include <bit>

#include "grid/landscape.h"
#include "pathfinder/pathfinder.h"

Chart _chart;

void Chart::MakeRoom()
{
	this->tiles.assign(MapSize(), 0);
	for (std::vector<Word> &bits : this->open_sea) bits.assign(MapSize() / WORD_BITS, 0);
}

void Chart::Forget(TileIndex tile)
{
	if (this->tiles.size() != MapSize()) return; // no ship has asked
	const auto forget_sea = [this](TileIndex t) {
		this->tiles[t] &= static_cast<uint8_t>(~IS_SEA_KNOWN);
		for (const Axis along : {AXIS_X, AXIS_Y}) {
			const uint32_t place = GetPlace(t, along);
			ClrBit(this->open_sea[along][place / WORD_BITS], place % WORD_BITS);
		}
	};
	this->tiles[tile] = 0;
	forget_sea(tile);
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) forget_sea((tile + TileOffsByDiagDir(d)) & _map_tile_mask);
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
		const TileIndex next = (tile + TileOffsByDiagDir(d)) & _map_tile_mask;
		is_open = !HasExactlyOneBit(static_cast<uint8_t>(this->GetTracksAhead(next, d)));
	}
	this->tiles[tile] |= IS_SEA_KNOWN;
	for (const Axis along : {AXIS_X, AXIS_Y}) {
		const uint32_t place = GetPlace(tile, along);
		if (is_open) SetBit(this->open_sea[along][place / WORD_BITS], place % WORD_BITS);
	}
}

unsigned Chart::CountOpenSea(TileIndex tile, DiagDirection dir, unsigned most)
{
	const Axis along = DiagDirToAxis(dir);
	const bool forwards = dir == DIAGDIR_SW || dir == DIAGDIR_SE;
	const std::vector<Word> &open = this->open_sea[along];
	const uint32_t start = GetPlace(tile, along);
	unsigned count = 0;
	while (count < most) {
		const uint32_t place = forwards ? start + count : start - count;
		const unsigned bit = place % WORD_BITS;
		const Word other = ~open[place / WORD_BITS];
		const Word other_ahead = forwards ? other >> bit : other << (WORD_BITS - 1 - bit);
		if (other_ahead == 0) {
			count += forwards ? WORD_BITS - bit : bit + 1;
			continue;
		}
		const int before = forwards ? std::countr_zero(other_ahead) : std::countl_zero(other_ahead);
		count += before;
		if (count >= most) break;
		const TileIndex end = tile + static_cast<int>(count) * TileOffsByDiagDir(dir);
		if ((this->tiles[end] & IS_SEA_KNOWN) != 0) return count;
		this->LookAround(end);
	}
	return std::min(count, most);
}
