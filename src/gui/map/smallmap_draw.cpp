/**
 * The picture of the small map.
 *
 * Every cell shows its most important tile, so that no railway gets lost among the fields around it. Looking for that
 * tile is nearly all the work: a picture of the whole world reads every tile of it.
 */
#include <algorithm>
#include <array>
#include <functional>
#include <vector>

#include "catalogue/texts/viewport.h"
#include "company/company_base.h"
#include "gfx/blitter/factory.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "grid/tilearea_type.h"
#include "gui/map/smallmap_window.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/tunnelbridge_map.h"
#include "map/water_map.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/game_rules.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/vehicle.h"
#include "viewport/viewport_func.h"

namespace {

constexpr uint8_t PC_BLACK = 0;
constexpr uint8_t PC_VEHICLE = 15;
constexpr uint8_t PC_VIEW_FRAME = 69;

/** What a tile does to the colour of the land. */
struct AndOr {
	CellColour mor;
	CellColour mand;
	constexpr CellColour Apply(CellColour land) const { return (land & this->mand) | this->mor; }
};

constexpr AndOr KEEP = {0, 0xFFFFFFFF};
/** Only the two pixels in the middle. */
constexpr AndOr Inner(uint8_t colour) { return {FourPixels(colour) & 0x00FFFF00, 0xFF0000FF}; }
constexpr AndOr Whole(uint8_t colour) { return {FourPixels(colour), 0}; }

constexpr AndOr _smallmap_contours_andor[MP_END] = {
	KEEP,        // MP_CLEAR
	Inner(0x0A), // MP_RAILWAY
	Inner(0xD7), // MP_ROAD
	Inner(0xB5), // MP_HOUSE
	KEEP,        // MP_TREES
	Whole(0x98), // MP_STATION
	Whole(0xCA), // MP_WATER
	KEEP,        // MP_VOID
	Whole(0xB5), // MP_INDUSTRY
	KEEP,        // MP_TUNNELBRIDGE
	Inner(0xB5), // MP_UNMOVABLE
};

constexpr AndOr _smallmap_vehicles_andor[MP_END] = {
	KEEP,        // MP_CLEAR
	Inner(0xD7), // MP_RAILWAY
	Inner(0xD7), // MP_ROAD
	Inner(0xB5), // MP_HOUSE
	KEEP,        // MP_TREES
	Inner(0xD7), // MP_STATION
	Whole(0xCA), // MP_WATER
	KEEP,        // MP_VOID
	Whole(0xB5), // MP_INDUSTRY
	KEEP,        // MP_TUNNELBRIDGE
	Inner(0xB5), // MP_UNMOVABLE
};

constexpr uint8_t _vehicle_type_colours[VEH_END] = {184, 191, 152, 15, 215, 184};

/* The most important tile. */

constexpr uint8_t _tiletype_importance[16] = {
	2, // MP_CLEAR
	8, // MP_RAILWAY
	7, // MP_ROAD
	5, // MP_HOUSE
	2, // MP_TREES
	9, // MP_STATION
	2, // MP_WATER
	1, // MP_VOID
	6, // MP_INDUSTRY
	8, // MP_TUNNELBRIDGE; it never comes here
	2, // MP_UNMOVABLE
};

/** Tunnels and bridges count as what they carry. */
TileType GetEffectiveTileType(TileIndex tile)
{
	const TileType type = GetTileType(tile);
	if (type != MP_TUNNELBRIDGE) return type;
	switch (GetTunnelBridgeTransportType(tile)) {
		case TRANSPORT_RAIL: return MP_RAILWAY;
		case TRANSPORT_ROAD: return MP_ROAD;
		default: return MP_WATER;
	}
}

/** What a cell shows. */
struct CellTile {
	TileIndex tile;
	TileType type;
};

/** Looks at every tile: the first one of the highest importance. */
CellTile FindAmongAll(TileIndex first, unsigned w, unsigned h)
{
	CellTile found{first, MP_VOID};
	for (const TileIndex tile : TileArea(first, w, h)) {
		const TileType type = GetEffectiveTileType(tile);
		if (_tiletype_importance[type] > _tiletype_importance[found.type]) found = {tile, type};
	}
	return found;
}

/** Higher than all others: only a closer look tells how important it is. */
constexpr unsigned UNKNOWN_IMPORTANCE = 15;

/** The bit of a tile's importance, by the byte that holds its type and height. */
constexpr std::array<uint16_t, 256> IMPORTANCE_BITS = [] {
	std::array<uint16_t, 256> bits{};
	for (size_t i = 0; i < bits.size(); i++) {
		const size_t type = i >> 4;
		bits[i] = 1 << (type == MP_TUNNELBRIDGE ? UNKNOWN_IMPORTANCE : _tiletype_importance[type]);
	}
	return bits;
}();

/** These few instructions for each tile are most of the work. */
unsigned CollectImportance(const Tile *row, unsigned w)
{
	unsigned bits = 0;
#pragma GCC unroll 4
	for (const Tile *t = row; t != row + w; t++) bits |= IMPORTANCE_BITS[t->type_height];
	return bits;
}

/** The same as FindAmongAll. Finds the row first, so that only its tiles are looked at one by one. */
CellTile FindMostImportantTile(TileIndex first, unsigned w, unsigned h)
{
	unsigned highest = 0;
	TileIndex tile = first;
	for (unsigned y = 0; y < h; y++) {
		const TileIndex row = first + y * MapSizeX();
		const unsigned bits = CollectImportance(&_m[row], w);
		if (bits >> (highest + 1) == 0) continue;
		highest = FindLastBit(bits);
		tile = row;
	}
	if (highest == UNKNOWN_IMPORTANCE) return FindAmongAll(first, w, h);
	while (IMPORTANCE_BITS[_m[tile].type_height] != 1u << highest) tile++;
	return {tile, GetTileType(tile)};
}

/* Colours, by mode. */

CellColour GetContourPixels(const CellTile &cell)
{
	return _smallmap_contours_andor[cell.type].Apply(GetHeightMapScheme().height_colours[TileHeight(cell.tile)]);
}

CellColour GetVehiclePixels(const CellTile &cell)
{
	return _smallmap_vehicles_andor[cell.type].Apply(GetHeightMapScheme().default_colour);
}

CellColour GetIndustryPixels(const CellTile &cell)
{
	TileType type = cell.type;
	if (type == MP_INDUSTRY) {
		const IndustryType industry = GetIndustryType(cell.tile);
		if (IsIndustryShownOnSmallMap(industry)) return FourPixels(GetIndustrySpec(industry)->map_colour);
		type = IsTileOnWater(cell.tile) ? MP_WATER : MP_CLEAR;
	}
	constexpr AndOr TOWN = Inner(0x13); // grey: a town is black with streets, as coal mines are
	const HeightMapColourScheme &scheme = GetHeightMapScheme();
	const AndOr &look = type == MP_ROAD || type == MP_HOUSE ? TOWN : _smallmap_vehicles_andor[type];
	return look.Apply(
		_smallmap_industry_show_heightmap ? scheme.height_colours[TileHeight(cell.tile)] : scheme.default_colour);
}

CellColour GetStationPixels(StationType type)
{
	switch (type) {
		case STATION_RAIL: return FourPixels(0x56);
		case STATION_AIRPORT: return FourPixels(0xB8);
		case STATION_TRUCK: return FourPixels(0xC2);
		case STATION_BUS: return FourPixels(0xBF);
		case STATION_DOCK: return FourPixels(0x98);
		default: return FourPixels(0xFF);
	}
}

CellColour GetRoutePixels(const CellTile &cell)
{
	const CellColour land = GetHeightMapScheme().default_colour;
	switch (cell.type) {
		case MP_STATION: return GetStationPixels(GetStationType(cell.tile));
		case MP_RAILWAY: return Inner(GetRailTypeInfo(GetRailType(cell.tile))->map_colour).Apply(land);
		default: return _smallmap_contours_andor[cell.type].Apply(land);
	}
}

CellColour GetClearPixels(TileIndex tile)
{
	switch (GetClearGround(tile)) {
		case CLEAR_GRASS: return FourPixels(GetClearDensity(tile) < MAX_DENSITY ? 0x37 : 0x54);
		case CLEAR_ROUGH: return FourPixels(0x52);
		case CLEAR_ROCKS: return FourPixels(0x0A);
		case CLEAR_FIELDS: return FourPixels(0x25);
		case CLEAR_SNOW: return FourPixels(0x98);
		case CLEAR_DESERT: return FourPixels(0xC2);
	}
	return FourPixels(0x54);
}

CellColour GetTreePixels(TileIndex tile)
{
	const TreeGround ground = GetTreeGround(tile);
	if (ground != TREE_GROUND_SNOW_DESERT && ground != TREE_GROUND_ROUGH_SNOW) return 0x54575754;
	return GetClimate() == CLIMATE_ARCTIC ? 0x98575798 : 0xC25757C2;
}

CellColour GetVegetationPixels(const CellTile &cell)
{
	switch (cell.type) {
		case MP_CLEAR: return GetClearPixels(cell.tile);
		case MP_TREES: return GetTreePixels(cell.tile);
		case MP_INDUSTRY: {
			const bool is_forest = GetIndustrySpec(GetIndustryType(cell.tile))->check_proc == CHECK_FOREST;
			return FourPixels(is_forest ? 0xD0 : 0xB5);
		}
		default: return _smallmap_vehicles_andor[cell.type].Apply(FourPixels(0x54));
	}
}

constexpr int OWNER_INDUSTRY = OWNER_WATER + 1; ///< industries have none
/** By owner, as tiles keep them. */
std::array<CellColour, 32> _owner_colours;

void FindOwnerColours()
{
	_owner_colours[OWNER_TOWN] = FourPixels(0xB4);
	_owner_colours[OWNER_NONE] = GetHeightMapScheme().default_colour;
	_owner_colours[OWNER_WATER] = FourPixels(0xCA);
	_owner_colours[OWNER_INDUSTRY] = FourPixels(0x20);
	for (const Company *c : Company::Iterate()) {
		_owner_colours[c->index] = FourPixels(_colour_gradient[c->colour][5]);
	}
}

CellColour GetOwnerPixels(const CellTile &cell)
{
	switch (cell.type) {
		case MP_HOUSE: return _owner_colours[OWNER_TOWN];
		case MP_INDUSTRY: return _owner_colours[OWNER_INDUSTRY];
		default: return _owner_colours[GetTileOwner(cell.tile)];
	}
}

using CellColourProc = CellColour(const CellTile &cell);
constexpr CellColourProc *_smallmap_draw_procs[SMT_END] = {
	GetContourPixels, GetVehiclePixels, GetIndustryPixels, GetRoutePixels, GetVegetationPixels, GetOwnerPixels};

struct TownName {
	const Town *town;
	Rect place;

	bool Touches(const Rect &r) const
	{
		return this->place.left <= r.right && r.left <= this->place.right && this->place.top <= r.bottom &&
			   r.top <= this->place.bottom;
	}
};

/** Cells that begin beyond the map's edge are not drawn. */
bool FindCellTile(Point north, int zoom, CellTile &cell)
{
	const unsigned max_x = MapMaxX();
	const unsigned max_y = MapMaxY();
	unsigned x = north.x;
	unsigned y = north.y;
	if (x >= max_x || y >= max_y) return false;

	unsigned w = zoom;
	unsigned h = zoom;
	if (HasFreeformEdges() && (x == 0 || y == 0)) { // there the tiles are void
		if (zoom == 1) return false;
		if (x == 0) x++, w--;
		if (y == 0) y++, h--;
	}
	cell = FindMostImportantTile(TileXY(x, y), std::min(w, max_x + 1 - x), std::min(h, max_y + 1 - y));
	return true;
}

} // namespace

void SmallMapWindow::DrawSmallMap(DrawPixelInfo *dpi) const
{
	const DrawInto map(*dpi);
	GfxFillRect(dpi->left, dpi->top, dpi->left + dpi->width - 1, dpi->top + dpi->height - 1, PC_BLACK);

	if (map_type == SMT_OWNER) FindOwnerColours();
	this->DrawCells(*dpi);
	if (map_type == SMT_CONTOUR || map_type == SMT_VEHICLES) this->DrawVehicles();
	if (show_towns) this->DrawTowns();
	this->DrawMapIndicators();
}

void SmallMapWindow::DrawCells(const DrawPixelInfo &dpi) const
{
	Blitter *const blitter = BlitterFactoryBase::CurrentBlitter();
	CellColourProc *const get_colour = _smallmap_draw_procs[map_type];
	for (int y = 0; y < dpi.height; y++) {
		SmallMapPlace place = this->grid.CellAtPixel({dpi.left, dpi.top + y});
		for (int x = -place.pixel; x < dpi.width; x += SmallMapGrid::CELL_WIDTH) {
			CellTile cell;
			if (FindCellTile(place.tile, this->grid.zoom, cell)) {
				const CellColour colour = get_colour(cell);
				const int end = std::min(x + SmallMapGrid::CELL_WIDTH, dpi.width);
				for (int column = std::max(x, 0); column < end; column++) {
					blitter->SetPixel(dpi.dst, column, y, static_cast<uint8_t>(colour >> 8 * (column - x)));
				}
			}
			place.tile = {place.tile.x - this->grid.zoom, place.tile.y + this->grid.zoom};
		}
	}
}

void SmallMapWindow::DrawVehicles() const
{
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type == VEH_EFFECT || (v->status & (VS_HIDDEN | VS_UNCLICKABLE)) != 0) continue;
		const Point at = this->grid.PixelOfTile({v->x_pos / TILE_SIZE, v->y_pos / TILE_SIZE});
		GfxFillRect(at.x - 1, at.y, at.x, at.y, map_type == SMT_VEHICLES ? _vehicle_type_colours[v->type] : PC_VEHICLE);
	}
}

/** Where names would lie on each other, that of the largest town is seen. */
void SmallMapWindow::DrawTowns() const
{
	const Dimension size = this->GetPictureSize();
	const Rect picture = {0, 0, static_cast<int>(size.width) - 1, static_cast<int>(size.height) - 1};
	std::vector<TownName> names;
	for (const Town *t : Town::Iterate()) {
		const Point at =
			this->grid.PixelOfTile({static_cast<int>(TileX(t->centre_tile)), static_cast<int>(TileY(t->centre_tile))});
		const int left = at.x - t->label.width_normal / 2;
		const int top = at.y + 1;
		const TownName name = {t, {left, top, left + t->label.width_normal, top + GetCharacterHeight(FS_NORMAL) - 1}};
		if (name.Touches(picture)) names.push_back(name);
	}
	std::ranges::stable_sort(names, std::greater(), [](const TownName &name) { return name.town->population; });

	std::vector<TownName> drawn;
	for (TownName &name : names) {
		const std::string text = GetString(TXT_VIEWPORT_TOWN_SMALL, {name.town->index});
		const int room = name.place.Width() - static_cast<int>(GetStringBoundingBox(text).width);
		name.place.left += room / 2; // the label tells the population, too
		name.place.right -= room / 2;
		if (std::ranges::any_of(drawn, [&name](const TownName &other) { return other.Touches(name.place); })) continue;
		DrawOutlinedString(name.place.left, name.place.right, name.place.top, text);
		drawn.push_back(name);
	}
}

/** The corners of what the main view shows. */
void SmallMapWindow::DrawMapIndicators() const
{
	constexpr int LENGTH = 4;
	const Window *main = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (main == nullptr || main->viewport == nullptr) return;
	const ViewPort &vp = *main->viewport;
	const auto pixel_of = [this](int x, int y) { return this->grid.PixelOfTile({(2 * y - x) >> 6, (2 * y + x) >> 6}); };
	const Point first = pixel_of(vp.virtual_left, vp.virtual_top);
	const Point last = pixel_of(vp.virtual_left + vp.virtual_width, vp.virtual_top + vp.virtual_height);

	for (const int x : {first.x, last.x}) {
		GfxFillRect(x, first.y, x, first.y + LENGTH - 1, PC_VIEW_FRAME);
		GfxFillRect(x, last.y - LENGTH + 1, x, last.y, PC_VIEW_FRAME);
	}
	for (const int y : {first.y, last.y}) {
		GfxFillRect(first.x, y, first.x + LENGTH - 1, y, PC_VIEW_FRAME);
		GfxFillRect(last.x - LENGTH + 1, y, last.x, y, PC_VIEW_FRAME);
	}
}
