/**
 * The window that tells everything about a tile. What it says is written once, when it opens.
 */
#include "gui/main/land_info.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/log.h"
#include "base/string_func.h"
#include "cargo/cargo_type.h"
#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "gui/map/cargo_list.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/tilehighlight.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum LandInfoWidgets { W_TEXT };

constexpr Widgets _nested_land_info_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_LAND_INFO_CAPTION}},
	Panel{W_TEXT},
};

constexpr WindowDesc _land_info_desc{
	.default_pos = WPOS_AUTO,
	.cls = WCL_LAND_INFO,
	.nwid_parts = _nested_land_info_widgets,
};

constexpr int MARGIN = 6;
constexpr int LINE_GAP = 2;
constexpr int TITLE_GAP = 6;          ///< below the first line
constexpr int ACCEPTANCE_WIDTH = 300; ///< a longer list of cargo is broken into lines

/** What clearing a tile would cost or bring; for this the company has all the money of the world. */
std::string GetClearingLine(TileIndex tile)
{
	// Without a valid local company there is no money to test the clearing with, so the answer is
	// the same as for a tile that can't be cleared.
	Company *c = Company::GetIfValid(_local_company);
	if (c == nullptr) return GetString(TXT_LAND_INFO_CLEAR_IMPOSSIBLE);

	// With the real sum, a poor company would see "impossible" where it only lacks money. The sum
	// goes back right after the call and before the first return; a return in between would leave
	// the company its endless fortune.
	const Money money = std::exchange(c->money, Money::MAX);
	const CommandCost result = DoCommand(tile, {}, DCF_NONE, CMD_LANDSCAPE_CLEAR);
	c->money = money;
	if (result.Failed()) return GetString(TXT_LAND_INFO_CLEAR_IMPOSSIBLE);

	const Money cost = result.GetCost();
	// A negative cost is an income. The number is shown without its sign and the text tells which
	// it is: -500 becomes 500 with the income text.
	SetDParam(0, cost < 0 ? -cost : cost);
	return GetString(cost < 0 ? TXT_LAND_INFO_CLEAR_INCOME : TXT_LAND_INFO_CLEAR_COST);
}

std::string GetPlaceLine(TileIndex tile)
{
	// The index is written with at least four hexadecimal digits, so tile 31 reads 0x001F; larger
	// indices just get longer.
	return GetString(
		TXT_LAND_INFO_PLACE, {TileX(tile), TileY(tile), TileHeight(tile), StringParameter(str_fmt("0x%.4X", tile))});
}

std::string GetAuthorityLine(TileIndex tile)
{
	// The authority text takes another text as its parameter: either the one for no authority, or
	// that for a town's name, which in turn uses the index after it.
	const Town *t = ClosestTownFromTile(tile, _settings_game.economy.dist_local_authority);
	if (t == nullptr) return GetString(TXT_LAND_INFO_AUTHORITY, {TXT_LAND_INFO_NO_AUTHORITY});
	return GetString(TXT_LAND_INFO_AUTHORITY, {TXT_COMMON_NAME_OF_TOWN, t->index});
}

/** The cargo that is accepted, in eighths where it isn't all; empty when there is none. */
std::string GetAcceptance(TileIndex tile)
{
	// A type of tile may have no such function; the empty string then makes the window leave the
	// cargo out.
	const auto add_accepted_cargo = _tile_type_procs[GetTileType(tile)]->add_accepted_cargo;
	if (add_accepted_cargo == nullptr) return {};
	CargoArray accepted;
	CargoTypes always_accepted = 0;
	add_accepted_cargo(tile, accepted, &always_accepted);

	// An amount of 0 gives an empty string, FULL_ACCEPTANCE or more the bare name, and what lies
	// between the amount with the name, such as 3 and the cargo.
	const std::string list = ListCargos([&accepted](CargoID cargo) -> std::string {
		if (accepted[cargo] == 0) return {};
		const StringID name = CargoSpec::Get(cargo)->name;
		if (accepted[cargo] >= FULL_ACCEPTANCE) return GetString(name);
		return GetString(TXT_LAND_INFO_ACCEPTS_PART, {accepted[cargo], name});
	});
	// The heading is added only to a list with something in it, since UpdateWidgetSize and
	// DrawWidget take an empty string as the sign that nothing is accepted.
	return list.empty() ? list : GetString(TXT_LAND_INFO_ACCEPTS) + list;
}

void LogTile(TileIndex tile)
{
	const Tile &t = _m[tile];
	DEBUG(misc, 1, "TILE: %#x (%i,%i)", tile, TileX(tile), TileY(tile));
	DEBUG(misc, 1, "type_height  = %#x", t.type_height);
	DEBUG(misc, 1, "m1           = %#x", t.m1);
	DEBUG(misc, 1, "m2           = %#x", t.m2);
	DEBUG(misc, 1, "m3           = %#x", t.m3);
	DEBUG(misc, 1, "m4           = %#x", t.m4);
	DEBUG(misc, 1, "m5           = %#x", t.m5);
	DEBUG(misc, 1, "m6           = %#x", t.m6);
	DEBUG(misc, 1, "m7           = %#x", _me[tile].m7);
}

// The constructor collects all texts; UpdateWidgetSize measures them and DrawWidget draws them,
// without asking the tile again. Both must use the same margins and gaps, or the text won't fit
// the panel.
struct LandInfoWindow : Window {
	explicit LandInfoWindow(TileIndex tile)
	{
		// The texts come before InitNested, because the size of the panel is worked out from them.
		this->Describe(tile);
		this->acceptance = GetAcceptance(tile);
		this->InitNested(_land_info_desc);
		LogTile(tile);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_TEXT) return;

		// The loop counts LINE_GAP below every line, but the first has TITLE_GAP, so the
		// difference is added here. Five lines of height 10 need 16 + 5 * 12 = 76, which is also
		// where DrawWidget ends with its lower margin.
		size->height = 2 * MARGIN + TITLE_GAP - LINE_GAP;
		for (const std::string &line : this->lines) {
			size->width = std::max(size->width, GetStringBoundingBox(line).width + 2 * MARGIN);
			size->height += GetCharacterHeight(FS_NORMAL) + LINE_GAP;
		}
		if (this->acceptance.empty()) return;

		// The list alone widens the panel to ACCEPTANCE_WIDTH at most, though a longer line above
		// can make it wider. A list of 420 wants 432, gets 300 and is broken at 288.
		const uint32_t whole = GetStringBoundingBox(this->acceptance).width + 2 * MARGIN;
		size->width = std::max(size->width, std::min<uint32_t>(whole, ACCEPTANCE_WIDTH));
		// The height comes last, as it depends on the final width, and the raw text needs its
		// parameter before it can be measured.
		SetDParamComposed(0, this->acceptance);
		size->height += GetStringHeight(TXT_COMMON_RAW_TEXT, size->width - 2 * MARGIN);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_TEXT) return;

		int y = r.top + MARGIN;
		for (const std::string &line : this->lines) {
			// The address is compared and not the text, so a later line that happens to read the
			// same isn't taken for the title.
			const bool title = &line == &this->lines.front();
			DrawString(r.left + MARGIN, r.right - MARGIN, y, line, TC_BLACK, ALIGN_CENTRE);
			y += GetCharacterHeight(FS_NORMAL) + (title ? TITLE_GAP : LINE_GAP);
		}
		if (this->acceptance.empty()) return;
		SetDParamComposed(0, this->acceptance);
		DrawStringMultiLine(
			r.left + MARGIN, r.right - MARGIN, y, r.bottom - MARGIN, TXT_COMMON_RAW_TEXT, TC_BLACK, ALIGN_CENTRE);
	}

private:
	void Describe(TileIndex tile)
	{
		TileDesc td;
		// Set before GetTileDesc, so that what it writes takes precedence. Owners whose label is
		// still 0 afterwards get no line.
		td.owner_labels[0] = TXT_LAND_INFO_OWNER;
		GetTileDesc(tile, &td);

		this->lines.push_back(GetString(td.text, {td.text_params[0], td.text_params[1]}));

		for (size_t i = 0; i < std::size(td.owners); i++) {
			if (td.owner_labels[i] == 0) continue;
			// This stays the parameter for tiles of nobody and of water; for other owners
			// GetNameOfOwner puts the name in its place.
			SetDParam(0, TXT_LAND_INFO_NO_OWNER);
			if (td.owners[i] != OWNER_NONE && td.owners[i] != OWNER_WATER) GetNameOfOwner(td.owners[i], tile);
			this->lines.push_back(GetString(td.owner_labels[i]));
		}

		this->lines.push_back(GetClearingLine(tile));
		this->lines.push_back(GetPlaceLine(tile));
		this->lines.push_back(GetAuthorityLine(tile));

		// Each value has its own sign for "unknown", INVALID_DATE for the date and 0 for the
		// others, so the caller decides whether the line appears.
		const auto add = [this](StringID text, uint64_t value, bool known) {
			if (known) this->lines.push_back(GetString(text, {value}));
		};
		add(TXT_LAND_INFO_BUILT, td.build_date, td.build_date != INVALID_DATE);
		add(TXT_LAND_INFO_STATION_CLASS, td.station_class, td.station_class != 0);
		add(TXT_LAND_INFO_STATION_TYPE, td.station_name, td.station_name != 0);
		add(TXT_LAND_INFO_RAIL_SPEED, td.rail_speed, td.rail_speed != 0);
		if (!td.grf_name.empty()) {
			SetDParamStr(0, td.grf_name);
			this->lines.push_back(GetString(TXT_LAND_INFO_NEWGRF));
		}
	}

	std::vector<std::string> lines;
	std::string acceptance; ///< drawn in several lines
};

/** The tool stays in hand for the next tile. */
void Place_LandInfo(TileIndex tile)
{
	// The old window goes first, so that at most one is open, about the last tile clicked.
	DeleteWindowById(WCL_LAND_INFO, 0);
	OpenWindow<LandInfoWindow>(tile);
}

} // namespace

void PlaceLandBlockInfo()
{
	// The cursor's picture is the only record that the tool is in hand, so a second call puts it
	// away.
	if (_cursor.sprite == SPR_CURSOR_QUERY) {
		ResetObjectToPlace();
		return;
	}
	SetObjectToPlace(SPR_CURSOR_QUERY, 0, HLS_AREA, WCL_MAIN_TOOLBAR, 0);
	_place_proc = Place_LandInfo;
}
