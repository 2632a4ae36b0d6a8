/**
 * Which place of the world the small map shows where.
 *
 * The map is shown in cells of `zoom` x `zoom` tiles. A cell is a run of four pixels; its neighbour along y lies two
 * pixels right and one down, that along x two left and one down. Whatever is drawn, clicked or scrolled goes through
 * this grid, so that all of it agrees.
 */
#pragma once

#include "base/geometry_type.h"
#include "grid/tile_type.h"

/** A pixel of a cell. Its tile may lie off the map. */
struct SmallMapPlace {
	Point tile; ///< the north one of the cell
	int pixel;  ///< 0 to 3, from the left

	/** What lies under the middle of the pixel, in world units. */
	Point GetWorldPoint(int zoom) const
	{
		const int along = zoom * (2 * this->pixel + 1) * TILE_SIZE / 8; // from the west corner to the east one
		return {(this->tile.x + zoom) * TILE_SIZE - along, this->tile.y * TILE_SIZE + along};
	}
};

struct SmallMapGrid {
	static constexpr int CELL_WIDTH = 4;

	Point corner;      ///< the north tile of the cell at the picture's top left pixel
	int subscroll = 0; ///< how many pixels of that cell lie left of the picture
	int zoom = 1;

	SmallMapPlace CellAtPixel(Point pixel) const
	{
		const int along = pixel.x + this->subscroll;
		Point cell{(pixel.y >> 1) - (along >> 2), (pixel.y >> 1) + (along >> 2)};
		int rest = along & 3;
		if ((pixel.y & 1) != 0) { // every other row is moved by half a cell
			(rest < 2 ? cell.x : cell.y)++;
			rest ^= 2;
		}
		return {{this->corner.x + cell.x * this->zoom, this->corner.y + cell.y * this->zoom}, rest};
	}

	/** The middle of the cell that a tile is in. */
	Point PixelOfTile(Point tile) const
	{
		const int x = this->ToCells(tile.x - this->corner.x);
		const int y = this->ToCells(tile.y - this->corner.y);
		return {2 * (y - x) + CELL_WIDTH / 2 - this->subscroll, x + y};
	}

	/** Scrolls until the cell at a pixel begins with a tile. */
	void ScrollPlacingTileAt(Point tile, Point pixel)
	{
		const Point there = this->CellAtPixel(pixel).tile;
		this->corner = {this->corner.x + tile.x - there.x, this->corner.y + tile.y - there.y};
	}

private:
	/** Rounds down. */
	int ToCells(int tiles) const { return (tiles < 0 ? tiles - this->zoom + 1 : tiles) / this->zoom; }
};
