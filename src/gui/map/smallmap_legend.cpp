/** What the colours of the small map mean, in each of its modes. */
#include "gui/map/smallmap_legend.h"

#include <array>

#include "catalogue/texts/smallmap.h"
#include "industry/industrytype.h"
#include "newgrf/loaded.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "window/window_func.h"

// Keeps the colours and texts of each mode and the choice of industries shown. Most tables are
// constant, but the height colours are copied from the chosen scheme by `BuildLandLegend`, and the
// industry list is filled by `BuildIndustriesLegend` along with the places that lead from a type
// to its entry. Both have to run before their legends are used, and again when the scheme or the
// industry types change.
std::vector<LegendAndColour> _legend_from_industries;

namespace {

constexpr unsigned LEGEND_HEIGHTS[] = {0, 4, 8, 12, 14}; ///< the first entries of the contours

// Not constant, because `BuildLandLegend` fills in the first five colours. Those entries must stay
// in front and in the order of LEGEND_HEIGHTS. A `true` begins a new column.
LegendAndColour _legend_land_contours[] = {
	{0, TXT_SMALLMAP_LEGEND_HEIGHT_0},
	{0, TXT_SMALLMAP_LEGEND_HEIGHT_4},
	{0, TXT_SMALLMAP_LEGEND_HEIGHT_8},
	{0, TXT_SMALLMAP_LEGEND_HEIGHT_12},
	{0, TXT_SMALLMAP_LEGEND_HEIGHT_14},
	{0xD7, TXT_SMALLMAP_LEGEND_ROADS, true},
	{0x0A, TXT_SMALLMAP_LEGEND_RAILWAYS},
	{0x98, TXT_SMALLMAP_LEGEND_STATIONS},
	{0xB5, TXT_SMALLMAP_LEGEND_BUILDINGS},
	{0x0F, TXT_SMALLMAP_LEGEND_VEHICLES},
};

constexpr LegendAndColour _legend_vehicles[] = {
	{0xB8, TXT_SMALLMAP_LEGEND_TRAINS},
	{0xBF, TXT_SMALLMAP_LEGEND_ROADVEH},
	{0x98, TXT_SMALLMAP_LEGEND_SHIPS},
	{0x0F, TXT_SMALLMAP_LEGEND_AIRCRAFT},
	{0xD7, TXT_SMALLMAP_LEGEND_ROUTES, true},
	{0xB5, TXT_SMALLMAP_LEGEND_BUILDINGS},
};

constexpr LegendAndColour _legend_routes[] = {
	{0xD7, TXT_SMALLMAP_LEGEND_ROADS},
	{0x0A, TXT_SMALLMAP_LEGEND_RAILWAYS},
	{0xB5, TXT_SMALLMAP_LEGEND_BUILDINGS},
	{0x56, TXT_SMALLMAP_LEGEND_RAIL_STATIONS, true},
	{0xC2, TXT_SMALLMAP_LEGEND_LORRY_STOPS},
	{0xBF, TXT_SMALLMAP_LEGEND_BUS_STOPS},
	{0xB8, TXT_SMALLMAP_LEGEND_AIRPORTS},
	{0x98, TXT_SMALLMAP_LEGEND_DOCKS},
};

constexpr LegendAndColour _legend_vegetation[] = {
	{0x52, TXT_SMALLMAP_LEGEND_ROUGH_LAND},
	{0x54, TXT_SMALLMAP_LEGEND_GRASS_LAND},
	{0x37, TXT_SMALLMAP_LEGEND_BARE_LAND},
	{0x25, TXT_SMALLMAP_LEGEND_FIELDS},
	{0x57, TXT_SMALLMAP_LEGEND_TREES},
	{0xD0, TXT_SMALLMAP_LEGEND_FORESTS},
	{0x0A, TXT_SMALLMAP_LEGEND_ROCKS, true},
	{0xC2, TXT_SMALLMAP_LEGEND_DESERT},
	{0x98, TXT_SMALLMAP_LEGEND_SNOW},
	{0xD7, TXT_SMALLMAP_LEGEND_ROUTES},
	{0xB5, TXT_SMALLMAP_LEGEND_BUILDINGS},
};

constexpr LegendAndColour _legend_land_owners[] = {
	{0xCA, TXT_SMALLMAP_LEGEND_WATER},
	{0x54, TXT_SMALLMAP_LEGEND_NO_OWNER},
	{0xB4, TXT_SMALLMAP_LEGEND_TOWNS},
	{0x20, TXT_SMALLMAP_LEGEND_INDUSTRIES},
};

/* Two shades side by side are a height between theirs. */

constexpr HeightMapColourScheme _green_map_heights = {
	{
		0x5A5A5A5A, 0x5A5B5A5B, 0x5B5B5B5B, 0x5B5C5B5C, 0x5C5C5C5C, 0x5C5D5C5D, 0x5D5D5D5D, 0x5D5E5D5E, //
		0x5E5E5E5E, 0x5E5F5E5F, 0x5F5F5F5F, 0x5F1F5F1F, 0x1F1F1F1F, 0x1F271F27, 0x27272727, 0x27272727, //
	},
	0x54545454,
};

constexpr HeightMapColourScheme _dark_green_map_heights = {
	{
		0x60606060, 0x60616061, 0x61616161, 0x61626162, 0x62626262, 0x62636263, 0x63636363, 0x63646364, //
		0x64646464, 0x64656465, 0x65656565, 0x65666566, 0x66666666, 0x66676667, 0x67676767, 0x67676767, //
	},
	0x62626262,
};

constexpr HeightMapColourScheme _violet_map_heights = {
	{
		0x80808080, 0x80818081, 0x81818181, 0x81828182, 0x82828282, 0x82838283, 0x83838383, 0x83848384, //
		0x84848484, 0x84858485, 0x85858585, 0x85868586, 0x86868686, 0x86878687, 0x87878787, 0x87878787, //
	},
	0x82828282,
};

// The setting for the land colour is the index, so the order matters and the setting must stay
// within 0 to 2.
constexpr const HeightMapColourScheme *_heightmap_schemes[] = {
	&_green_map_heights, &_dark_green_map_heights, &_violet_map_heights};

/** By industry type: its place in `_legend_from_industries`. */
std::array<uint8_t, NUM_INDUSTRYTYPES> _industry_to_list_pos;

} // namespace

// Reads the setting at each call, so a new choice counts at once here, but not in the colours
// already copied into the legend.
const HeightMapColourScheme &GetHeightMapScheme()
{
	return *_heightmap_schemes[_settings_client.gui.smallmap_land_colour];
}

// Gives a view of the tables, not a copy. The one for industries becomes invalid when
// `BuildIndustriesLegend` refills the list.
std::span<const LegendAndColour> GetSmallMapLegend(SmallMapType type)
{
	switch (type) {
		case SMT_CONTOUR: return _legend_land_contours;
		case SMT_VEHICLES: return _legend_vehicles;
		case SMT_INDUSTRY: return _legend_from_industries;
		case SMT_ROUTES: return _legend_routes;
		case SMT_VEGETATION: return _legend_vegetation;
		default: return _legend_land_owners;
	}
}

bool IsIndustryShownOnSmallMap(IndustryType type)
{
	const size_t place = _industry_to_list_pos[type];
	// Before the list is built, the places are all 0 and the list is empty; the comparison then
	// makes the answer false instead of reading past the end.
	return place < _legend_from_industries.size() && _legend_from_industries[place].show_on_map;
}

void BuildLandLegend()
{
	for (size_t i = 0; i < std::size(LEGEND_HEIGHTS); i++) {
		// An entry of the scheme holds four pixels, and the cast keeps the lowest byte. The
		// heights listed have a single shade in each scheme, so nothing is lost: height 4 of the
		// green one, 0x5C5C5C5C, becomes 0x5C.
		_legend_land_contours[i].colour = static_cast<uint8_t>(GetHeightMapScheme().height_colours[LEGEND_HEIGHTS[i]]);
	}
}

// Starts afresh, so choices made in the old legend are dropped and each entry gets the default for
// `show_on_map`.
void BuildIndustriesLegend()
{
	_legend_from_industries.clear();
	for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
		const IndustrySpec *spec = GetIndustrySpec(type);
		if (!spec->enabled) continue;
		// The size before the entry is added is its place. If type 1 is disabled, types 0 and 2
		// get the places 0 and 1. The list has no gaps, so a place is not the same as a type.
		_industry_to_list_pos[type] = static_cast<uint8_t>(_legend_from_industries.size());
		_legend_from_industries.push_back({.colour = spec->map_colour, .legend = spec->name_text, .type = type});
	}
}

bool RedrawSmallmap(int32_t)
{
	// The legend holds copies of the height colours, so they are renewed along with the repaint;
	// otherwise the legend would still show the old scheme beside the new map.
	BuildLandLegend();
	SetWindowClassesDirty(WCL_SMALLMAP);
	return true;
}
