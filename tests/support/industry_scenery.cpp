/** All layouts of all industries side by side, at any stage of building. */
#include <algorithm>

#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/water_map.h"
#include "support/scenery.h"
#include "town/town.h"

namespace {

/** The extent of a layout's buildings. */
TileArea GetLayoutArea(const IndustryLayout &layout, TileIndex north)
{
	// Begins as the northern tile alone, so the area holds that one whatever the layout says.
	TileArea area(north, 1, 1);
	for (const IndustryTileTable &tile : layout) {
		if (tile.gfx != GFX_WATERTILE_SPECIALCHECK) area.Add(north + ToTileIndexDiff(tile.offset));
	}
	return area;
}

// Sets up the industry by hand, without the checks and costs of a command, so the list by type
// must be filled here as well. Town 0 has to exist.
void BuildLayout(IndustryType type, const IndustryLayout &layout, TileIndex north, unsigned stage)
{
	Industry *i = Industry::Create();
	i->type = type;
	i->town = Town::Get(0);
	i->location = GetLayoutArea(layout, north);
	// Colours repeat after sixteen: industry 17 has colour 1.
	i->random_colour = static_cast<uint8_t>(i->index % 16);
	_industries_of_type[type].push_back(i->index);

	const bool afloat = (GetIndustrySpec(type)->behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0;
	for (const IndustryTileTable &entry : layout) {
		const TileIndex tile = north + ToTileIndexDiff(entry.offset);
		if (entry.gfx == GFX_WATERTILE_SPECIALCHECK) {
			MakeSea(tile);
			continue;
		}
		MakeIndustry(tile, i->index, entry.gfx, 0, afloat ? WATER_CLASS_SEA : WATER_CLASS_INVALID);
		SetIndustryConstructionStage(tile, stage);
		SetIndustryCompleted(tile, stage == INDUSTRY_COMPLETED);
	}
}

} // namespace

// Sets layouts below each other in columns, and starts a new column to the right when one is full.
void MakeFieldOfIndustries(unsigned stage)
{
	constexpr unsigned FIRST = 8; // the oil rig has water around it
	constexpr unsigned DISTANCE = 2;
	MakeFlatLand(0);
	Town::Create(TileXY(1, 1));

	unsigned x = FIRST;
	unsigned y = FIRST;
	unsigned column_width = 0;
	for (IndustryType type = 0; type < NEW_INDUSTRYOFFSET; type++) {
		const IndustrySpec *spec = GetIndustrySpec(type);
		if (!spec->enabled) continue;
		// Water is needed on all sides, so the margin counts twice: a layout 4 tiles high takes
		// 16, and the next begins 18 further down.
		const unsigned margin = (spec->behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0 ? 6 : 0;
		for (const IndustryLayout &layout : spec->layouts) {
			const TileArea area = GetLayoutArea(layout, TileXY(x, y));
			// Only the size of the area is used from here on, so it needn't be worked out again
			// after the move to a new column.
			if (y + area.h + 2 * margin >= MapMaxY()) {
				x += column_width + DISTANCE;
				y = DISTANCE;
				column_width = 0;
			}
			BuildLayout(type, layout, TileXY(x + margin, y + margin), stage);
			y += area.h + 2 * margin + DISTANCE;
			// The widest layout so far decides where the next column may begin without touching
			// this one.
			column_width = std::max<unsigned>(column_width, area.w + 2 * margin);
		}
	}
}

// All industry tiles get the same frame, which has to fit into a byte.
void SetAnimationOfIndustries(unsigned frame)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTileType(tile, MP_INDUSTRY)) SetIndustryAnimationFrame(tile, static_cast<uint8_t>(frame));
	}
}
