/**
 * A rectangle of tiles.
 */
#pragma once

#include "grid/map.h"

struct TileArea {
	TileIndex tile = INVALID_TILE; ///< the north corner, that is the smallest x and y
	uint16_t w = 0;                ///< along x
	uint16_t h = 0;                ///< along y

	TileArea() = default;
	TileArea(TileIndex tile, uint16_t w, uint16_t h) : tile(tile), w(w), h(h) {}
	/** The rectangle between two corners in any order. */
	TileArea(TileIndex start, TileIndex end);

	/** Grows to hold the tile, too. */
	void Add(TileIndex to_add);
	bool Intersects(const TileArea &other) const;
	bool Contains(TileIndex tile) const;
	/** Cuts what lies beyond the map. */
	void ClampToMap();
	void Clear() { *this = TileArea(); }

	/** Visits the tiles row by row, x running first: for (TileIndex tile : area). */
	class Iterator {
	public:
		Iterator(TileIndex tile, unsigned w, unsigned h) : tile(tile), w(w), x(w), y(h) {}
		TileIndex operator*() const { return this->tile; }
		Iterator &operator++()
		{
			this->tile++;
			if (--this->x == 0) {
				this->x = this->w;
				this->y--;
				this->tile += MapSizeX() - this->w;
			}
			return *this;
		}
		bool operator!=(const Iterator &other) const { return this->y != other.y; }

	private:
		TileIndex tile;
		unsigned w;
		unsigned x;
		unsigned y;
	};

	Iterator begin() const { return Iterator(this->tile, this->w, this->w == 0 ? 0 : this->h); }
	Iterator end() const { return Iterator(this->tile, this->w, 0); }
};
