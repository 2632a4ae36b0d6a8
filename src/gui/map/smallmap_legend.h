/**
 * What the colours of the small map mean, in each of its modes.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/strings_type.h"
#include "industry/industry_type.h"

enum SmallMapType : uint8_t {
	SMT_CONTOUR,
	SMT_VEHICLES,
	SMT_INDUSTRY,
	SMT_ROUTES,
	SMT_VEGETATION,
	SMT_OWNER,
	SMT_END,
};

struct LegendAndColour {
	uint8_t colour; ///< palette entry
	StringID legend;
	bool col_break = false; ///< it begins another column
	IndustryType type = 0;  ///< in the legend of the industries, as the next one
	bool show_on_map = true;
};

/** The types of this game. The player hides those that he doesn't look for. */
extern std::vector<LegendAndColour> _legend_from_industries;

std::span<const LegendAndColour> GetSmallMapLegend(SmallMapType type);
bool IsIndustryShownOnSmallMap(IndustryType type);

/** Four pixels of land, from the left; the lowest byte is the first one. */
using CellColour = uint32_t;
constexpr CellColour FourPixels(uint8_t colour) { return colour * 0x01010101u; }

/** How land is coloured that nothing else is known of. */
struct HeightMapColourScheme {
	CellColour height_colours[16];
	CellColour default_colour;
};
/** The one that the player has chosen. */
const HeightMapColourScheme &GetHeightMapScheme();

/** Gives the legend of the contours the colours of that scheme. */
void BuildLandLegend();
