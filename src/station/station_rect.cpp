/**
 * The rectangle around a station's tiles: it grows before tiles are added, and shrinks after they were removed.
 */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "settings/game_settings.h"
#include "station/base_station.h"
#include "station/station_map.h"

// Keeps the bounds of a station in step with the map. Adding takes the union of the old rectangle
// and the new tile and compares its width and height with the station_spread setting. Removing
// moves a side inwards only after a scan of the map finds no tile of the station left along it, so
// the tiles must have changed on the map before that. The methods for whole areas pass two
// opposite corners to those for single tiles. An empty rectangle contains no point.
bool StationRect::PtInExtendedRect(int x, int y, int distance) const
{
	return !this->IsEmpty() && this->left - distance <= x && x <= this->right + distance && this->top - distance <= y &&
		   y <= this->bottom + distance;
}

CommandCost StationRect::BeforeAddTile(TileIndex tile, StationRectMode mode)
{
	const int x = TileX(tile);
	const int y = TileY(tile);
	StationRect grown;
	grown.left = grown.right = x;
	grown.top = grown.bottom = y;
	if (!this->IsEmpty()) {
		// A tile that counts as inside skips the spread check, so a station wider than the present
		// setting can still be filled up.
		if (this->PtInExtendedRect(x, y)) return CommandCost();
		grown.left = std::min(this->left, x);
		grown.top = std::min(this->top, y);
		grown.right = std::max(this->right, x);
		grown.bottom = std::max(this->bottom, y);
		const int spread = _settings_game.station.station_spread;
		if (mode != ADD_FORCE && (grown.Width() > spread || grown.Height() > spread)) {
			return CommandCost(TXT_ERROR_STATION_TOO_SPREAD_OUT);
		}
	}
	if (mode != ADD_TEST) *this = grown;
	return CommandCost();
}

CommandCost StationRect::BeforeAddRect(TileIndex tile, int w, int h, StationRectMode mode)
{
	const int spread = _settings_game.station.station_spread;
	if (mode != ADD_FORCE && (w > spread || h > spread)) return CMD_ERROR;

	StationRect grown = *this; // the far corner is measured together with the near one, also in a test
	// The copy has to grow at the near corner, or the far one would be measured against the old
	// rectangle alone; the station's own rectangle stays as it is.
	const StationRectMode corner_mode = mode == ADD_TEST ? ADD_TRY : mode;
	CommandCost allowed = grown.BeforeAddTile(tile, corner_mode);
	if (allowed.Succeeded()) allowed = grown.BeforeAddTile(tile + TileDiffXY(w - 1, h - 1), corner_mode);
	if (allowed.Succeeded() && mode != ADD_TEST) *this = grown;
	return allowed;
}

bool StationRect::ScanForStationTiles(StationID station, int left, int top, int right, int bottom)
{
	for (TileIndex tile : TileArea(TileXY(left, top), TileXY(right, bottom))) {
		if (IsTileType(tile, MP_STATION) && GetStationIndex(tile) == station) return true;
	}
	return false;
}

bool StationRect::AfterRemoveTile(const BaseStation *station, TileIndex tile)
{
	int x = TileX(tile);
	int y = TileY(tile);
	while (true) {
		const bool column_is_free = (x == this->left || x == this->right) &&
									!ScanForStationTiles(station->index, x, this->top, x, this->bottom);
		const bool row_is_free = (y == this->top || y == this->bottom) &&
								 !ScanForStationTiles(station->index, this->left, y, this->right, y);
		if (!column_is_free && !row_is_free) return false;

		// The coordinate follows the side that moved, so the next round tests the line behind it.
		// With left at 3 and columns 3 and 4 free, left becomes 4, then 5, and a tile found in
		// column 5 ends the shrinking there.
		if (column_is_free) x = x == this->left ? ++this->left : --this->right;
		if (row_is_free) y = y == this->top ? ++this->top : --this->bottom;
		if (this->left > this->right || this->top > this->bottom) {
			this->MakeEmpty();
			return true;
		}
	}
}

bool StationRect::AfterRemoveRect(const BaseStation *station, TileIndex tile, int w, int h)
{
	// True means that the rectangle is empty now, and then there is nothing left to scan for the
	// far corner.
	if (this->AfterRemoveTile(station, tile)) return true;
	return (w > 1 || h > 1) && this->AfterRemoveTile(station, tile + TileDiffXY(w - 1, h - 1));
}
