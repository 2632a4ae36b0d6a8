/**
 * What the pickers of station parts tell of the place below the pointer: which cargos it would accept and supply.
 */
#include <cstdint>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/station.h"
#include "gfx/fontcache.h"
#include "gui/construction/select_station.h"
#include "gui/map/cargo_list.h"
#include "station/station_func.h"
#include "viewport/tilehighlight.h"
#include "window/window.h"

namespace {

// Lists the cargos that a station at the marked tiles would accept or supply, and tells a window
// when that list is out of date. The text function reads the marked area from `_thd`, gathers
// amounts around it, and returns where the next line may start, so calls can be stacked.
// `CheckRedrawStationCoverage` consumes the change bit that belongs to the station pickers.
constexpr uint8_t STATION_PICKER_SAW_CHANGE = 1 << 0; ///< their bit of `_thd.changed`

bool IsCovered(CargoID cargo, StationCoverageType type)
{
	if (type == SCT_ALL) return true;
	const bool passengers = (CargoSpec::Get(cargo)->classes & CC_PASSENGERS) != 0;
	// For the remaining types a cargo counts when being passengers agrees with what is asked; mail
	// is thus left out for SCT_PASSENGERS_ONLY.
	return passengers == (type == SCT_PASSENGERS_ONLY);
}

} // namespace

int DrawStationCoverageAreaText(int left, int right, int top, StationCoverageType type, int radius, bool supplies)
{
	if (_thd.style == HLS_NONE) return top + GetCharacterHeight(FS_NORMAL); // the pointer isn't on the map
	const unsigned x = _thd.origin.x / TILE_SIZE;
	const unsigned y = _thd.origin.y / TILE_SIZE;
	// The sign is tested on the origin itself, because a small negative coordinate can be divided
	// down to 0 and pass for a tile.
	if (_thd.origin.x < 0 || _thd.origin.y < 0 || x >= MapSizeX() || y >= MapSizeY()) return top;

	const TileIndex tile = TileXY(x, y);
	const int w = _thd.size.x / TILE_SIZE;
	const int h = _thd.size.y / TILE_SIZE;
	const CargoArray amounts =
		supplies ? GetProductionAroundTiles(tile, w, h, radius) : GetAcceptanceAroundTiles(tile, w, h, radius);
	// One unit is enough to be supplied, but acceptance must add up to FULL_ACCEPTANCE.
	const unsigned least = supplies ? 1 : FULL_ACCEPTANCE;

	CargoTypes cargos = 0;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		if (amounts[cargo] >= least && IsCovered(cargo, type)) SetBit(cargos, cargo);
	}
	return DrawCargoListText(
		cargos, {left, top, right, INT32_MAX}, supplies ? TXT_STATION_SUPPLIES : TXT_STATION_ACCEPTS);
}

void CheckRedrawStationCoverage(const Window *w)
{
	if ((_thd.changed & STATION_PICKER_SAW_CHANGE) == 0) return;
	// Cleared so that one change causes one redraw; the other bits stay.
	_thd.changed &= ~STATION_PICKER_SAW_CHANGE;
	w->SetDirty();
}
