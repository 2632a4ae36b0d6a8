/**
 * The window in which players fund industries, and in which the scenario editor places them.
 *
 * Some types aren't built where the player clicks: he pays for prospecting, and the game looks for a place.
 */
#include <algorithm>
#include <vector>

#include "base/date_type.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/newgrf.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/map/industry_gui.h"
#include "gui/map/industry_texts.h"
#include "gui/map/info_lines.h"
#include "gui/map/place_window.h"
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/window.h"
#include "worldgen/editor.h"

using namespace widgets;

namespace {

enum BuildIndustryWidgets {
	W_TYPES,
	W_SCROLLBAR,
	W_INFO,
	W_BUILD,
};

constexpr Widgets _nested_build_industry_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_INDUSTRY_FUND_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Matrix{W_TYPES, Tip{TXT_INDUSTRY_FUND_TIP_LIST}, Rows{5}},
		VScrollbar{W_SCROLLBAR},
	},
	Panel{W_INFO, Fill{1, 0}, Resize{1, 0}},
	Row{
		TextButton{W_BUILD, TXT_COMMON_ANY_TEXT, Fill{1, 0}, Resize{1, 0}},
		ResizeBox{},
	},
};

constexpr WindowDesc _build_industry_desc{
	.default_width = 170,
	.default_height = 212,
	.cls = WCL_BUILD_INDUSTRY,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_industry_widgets,
};

constexpr IndustryType MANY_RANDOM = INVALID_INDUSTRYTYPE; ///< the editor's entry for industries of all kinds

// Places the industry directly instead of sending a command, so it has to show the error itself.
// The result tells OnPlaceObject whether the tool may be put down.
bool PlaceInEditor(Point pt, TileIndex tile, const IndustryToBuild &wish)
{
	const CommandCost result = PlaceIndustry(tile, wish);
	if (result.Succeeded()) return true;

	const StringID reason = result.GetErrorMessage();
	/* An add-on's text needs all parameters. */
	const bool is_addons = reason != INVALID_STRING_ID && reason >= TXT_NEWGRF_TEXT;
	result.SetTextParameters();
	// The name of the type goes into parameter 0 for the caption, which must happen after
	// SetTextParameters, or that could overwrite it. With a text from an add-on the name is left
	// out, and a caption that doesn't end in HERE is used.
	if (!is_addons) SetDParam(0, GetIndustrySpec(wish.type)->name_text);
	ShowErrorMessage(
		is_addons ? TXT_ERROR_CANT_BUILD_INDUSTRY : TXT_ERROR_CANT_BUILD_INDUSTRY_HERE, reason, pt.x, pt.y);
	return false;
}

struct BuildIndustryWindow : Window {
	// OnInit fills the list of types, which must be there when UpdateWidgetSize measures the names
	// and the panel.
	BuildIndustryWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	/** Also when the running game got another climate or other add-ons. */
	void OnInit() override { this->OnInvalidateData(0); }

	void SetStringParameters(int widget) const override
	{
		if (widget != W_BUILD) return;
		if (_game_mode == GM_EDITOR) {
			SetDParam(0, TXT_INDUSTRY_FUND_BUILD);
		} else {
			SetDParam(0, this->IsProspected() ? TXT_INDUSTRY_FUND_PROSPECT : TXT_INDUSTRY_FUND_FUND);
		}
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		switch (widget) {
			case W_TYPES:
				for (const Entry &entry : this->entries) {
					// A row needs its padding, 11 for the mark, 6 for the gap and 4 to spare: 21
					// pixels on top of padding and name.
					MakeRoomFor(size, {padding.width + MARK_WIDTH + MARK_GAP + 4, 0}, GetName(entry.type));
				}
				// The 4 extra pixels are shared out by DrawRow, which starts 2 below the top of
				// the row.
				resize->height = GetCharacterHeight(FS_NORMAL) + 4;
				break;
			case W_INFO: *size = maxdim(*size, this->GetInfoSize()); break;
			case W_BUILD:
				// Room for the longest of the three labels, since the label changes with the
				// chosen type while the button keeps its size.
				MakeRoomFor(
					size, padding, {TXT_INDUSTRY_FUND_PROSPECT, TXT_INDUSTRY_FUND_BUILD, TXT_INDUSTRY_FUND_FUND});
				break;
			default: break;
		}
	}

	/** An add-on may have much to tell. */
	void OnPaint() override
	{
		const auto *panel = this->GetWidget<NWidgetBase>(W_INFO);
		const int needed = GetInfoHeight(this->GetInfoOfSelected(), panel->current_width);
		const int missing = needed - static_cast<int>(panel->current_height);
		// Measured again at each paint, because the choice may have changed. If the text needs 80
		// pixels and the panel has 60, the window grows by 20; it isn't made smaller for a shorter
		// text. A shaded window doesn't show the panel, so it is left alone.
		if (!this->IsShaded() && missing > 0) GrowWindow(this, missing);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_INFO) DrawInfo(r, this->GetInfoOfSelected());
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		constexpr int BLACK = 0;
		constexpr int WHITE = 15;
		const IndustryType type = this->entries[row].type;
		const bool selected = type == this->selected_type;
		r.top += 2;
		const Rect mark = r.TakeStart(MARK_WIDTH, MARK_GAP);
		DrawString(r, GetName(type), MarkRow(r, selected));
		// This entry has no specification and so no map colour; it must leave before
		// GetIndustrySpec is asked.
		if (type == MANY_RANDOM) return;
		GfxFillRect(mark.left, r.top + 1, mark.right, r.top + 7, selected ? WHITE : BLACK);
		// The colour lies one pixel inside the frame on each side: the frame covers 7 lines, from
		// 1 to 7, and the colour 5 of them, from 2 to 6.
		GfxFillRect(mark.left + 1, r.top + 2, mark.right - 1, r.top + 6, GetIndustrySpec(type)->map_colour);
	}

	void OnRowClick(int, int row, int click_count, int) override
	{
		this->selected_type = this->entries[row].type;
		this->SetDirty();
		// If this window's tool is in hand, it must follow the new choice: the marked land gets
		// the size of the new type, or the tool is dropped when that type can't be placed by a
		// click. The choice has to be stored first, because CanBePlaced and MarkRoom read it.
		if (GetCallbackWnd() == this) this->CanBePlaced() ? this->MarkRoom() : ResetObjectToPlace();
		this->UpdateButton();
		// Comes after UpdateButton, since PressButton goes by whether the button is disabled, and
		// that has to fit the new row.
		if (click_count > 1) this->PressButton();
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_BUILD) this->PressButton();
	}

	void OnPlaceObject(Point pt, TileIndex tile) override
	{
		const Entry *selected = this->GetSelected();
		if (selected == nullptr || selected->type == MANY_RANDOM) return;

		IndustryToBuild wish{.type = selected->type, .seed = InteractiveRandom()};
		const size_t layouts = GetIndustrySpec(wish.type)->layouts.size();
		// Each click draws another layout; with 3 layouts the result is 0, 1 or 2.
		wish.layout = static_cast<uint8_t>(InteractiveRandomRange(static_cast<uint32_t>(layouts)));
		const bool placed =
			_game_mode == GM_EDITOR
				? PlaceInEditor(pt, tile, wish)
				: DoCommandP(tile, wish, CMD_BUILD_INDUSTRY | CMD_MSG(TXT_ERROR_CANT_BUILD_INDUSTRY)).Succeeded();
		// The tool stays in hand after a failure or an estimate, as nothing was built, and also
		// when the player wants building tools to persist.
		if (placed && !IsEstimateWanted() && !_settings_client.gui.persistent_buildingtools) ResetObjectToPlace();
	}

	void OnPlaceObjectAbort() override { this->RaiseButtons(); }
	void OnTimeout() override { this->RaiseButtons(); }

	/** Once a day an add-on may change its mind about the chosen type. */
	void OnTick() override
	{
		// The counter stands still while the game is paused, so a day here is one of running time.
		if (_pause_mode != PM_UNPAUSED || _game_mode == GM_EDITOR || !_loaded_newgrf_features.has_newindustries) return;
		if (--this->ticks_until_asked != 0) return;
		this->ticks_until_asked = DAY_TICKS;

		Entry *selected = this->GetSelected();
		if (selected == nullptr || !GetIndustrySpec(selected->type)->enabled) return;
		// Asks about the chosen type alone. The other entries keep the answer they got in
		// ListTypes until the list is made again.
		const bool available = CheckIfCallBackAllowsAvailability(selected->type, IACT_USERCREATION);
		if (available == selected->enabled) return;
		selected->enabled = available;
		this->UpdateButton();
		this->SetDirty();
	}

	/** A setting has changed about what may be built. */
	void OnInvalidateData(int) override
	{
		// ListTypes may move the choice to another type when the old one is gone. The type is
		// remembered first, so that a tool taken up for one industry doesn't silently place
		// another.
		const IndustryType in_hand = this->selected_type;
		this->ListTypes();
		const bool may_stay = this->selected_type == in_hand && this->CanBePlaced();
		if (GetCallbackWnd() == this && !may_stay) ResetObjectToPlace();
		this->UpdateButton();
	}

private:
	static constexpr int MARK_WIDTH = 11; ///< in the colour on the small map
	static constexpr int MARK_GAP = 6;

	struct Entry {
		IndustryType type;
		bool enabled;
	};

	static StringID GetName(IndustryType type)
	{
		return type == MANY_RANDOM ? TXT_INDUSTRY_FUND_MANY_RANDOM : GetIndustrySpec(type)->name_text;
	}

	void ListTypes()
	{
		this->entries.clear();
		const bool in_editor = _game_mode == GM_EDITOR;
		// The entry stays visible when the game is set to have no industries, but its button is
		// disabled.
		if (in_editor) this->entries.push_back({MANY_RANDOM, _settings_game.difficulty.number_industries != 0});
		for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
			const IndustrySpec *spec = GetIndustrySpec(type);
			const bool allowed = in_editor || !spec->IsRawIndustry() ||
								 _settings_game.construction.raw_industry_construction != RAW_FORBIDDEN;
			if (!spec->CanBeBuilt() || !allowed) continue;
			// A type that the callback refuses is still listed, so the player can select it and
			// read about it; only the button is disabled. The editor doesn't ask.
			this->entries.push_back({type, in_editor || CheckIfCallBackAllowsAvailability(type, IACT_USERCREATION)});
		}
		// The choice survives when its type is still listed, otherwise the first entry takes over.
		// With an empty list the old value remains, which is why users go through GetSelected.
		if (this->GetSelected() == nullptr && !this->entries.empty()) this->selected_type = this->entries.front().type;
		this->vscroll.SetCount(static_cast<int>(this->entries.size()));
	}

	/** Null when nothing can be built in this game. */
	const Entry *GetSelected() const
	{
		// The pointer leads into `entries`, so it must not be kept across a call of ListTypes.
		const auto it = std::ranges::find(this->entries, this->selected_type, &Entry::type);
		return it != this->entries.end() ? &*it : nullptr;
	}
	Entry *GetSelected() { return const_cast<Entry *>(std::as_const(*this).GetSelected()); }

	bool IsProspected() const
	{
		// The test for MANY_RANDOM has to come before GetIndustrySpec, as that value is no real
		// type.
		return _game_mode != GM_EDITOR && _settings_game.construction.raw_industry_construction == RAW_BY_PROSPECTING &&
			   this->selected_type != MANY_RANDOM && GetIndustrySpec(this->selected_type)->IsRawIndustry();
	}

	// Decides what the button does: true means that the player picks a tile, false that
	// PressButton acts at once, by prospecting or by placing many.
	bool CanBePlaced() const
	{
		const Entry *selected = this->GetSelected();
		return selected != nullptr && selected->enabled && selected->type != MANY_RANDOM && !this->IsProspected();
	}

	/** The pointer marks as much land as the largest layout takes: where that is level, the industry fits. */
	void MarkRoom() const
	{
		int w = 1;
		int h = 1;
		// The layout is drawn only at the click, so the mark must cover all of them. Width and
		// height are taken separately: layouts of 4 by 1 and 1 by 3 tiles mark 4 by 3. An offset
		// counts from 0, hence the 1 added. Tiles that are merely checked for water aren't built
		// on and don't count.
		for (const IndustryLayout &layout : GetIndustrySpec(this->selected_type)->layouts) {
			for (const auto &[offset, gfx] : layout) {
				if (gfx == GFX_WATERTILE_SPECIALCHECK) continue;
				w = std::max(w, offset.x + 1);
				h = std::max(h, offset.y + 1);
			}
		}
		SetTileSelectSize(w, h);
	}

	StringID GetTipOfButton() const
	{
		if (this->selected_type == MANY_RANDOM) return 0; // the panel above tells all
		return this->IsProspected() ? TXT_INDUSTRY_FUND_TIP_PROSPECT : TXT_INDUSTRY_FUND_TIP_FUND;
	}

	// Has to run after each change of the choice or of an entry's availability, since the button
	// keeps its old state and tip otherwise.
	void UpdateButton()
	{
		const Entry *selected = this->GetSelected();
		this->SetWidgetDisabledState(W_BUILD, selected == nullptr || !selected->enabled);
		this->GetWidget<NWidgetCore>(W_BUILD)->tooltip = this->GetTipOfButton();
	}

	void PressButton()
	{
		// A double click on a row gets here without touching the button, so its state must be
		// checked again.
		if (this->IsWidgetDisabled(W_BUILD)) return;
		if (this->CanBePlaced()) {
			// The size is set only if the tool was really taken up; pressing the button a second
			// time puts it away.
			if (HandlePlacePushButton(this, W_BUILD, SPR_CURSOR_INDUSTRY, HLS_AREA, nullptr)) this->MarkRoom();
			return;
		}
		this->HandleButtonClick(W_BUILD);
		if (this->selected_type == MANY_RANDOM) {
			const CommandCost placed = PlaceManyIndustries();
			if (placed.Failed()) ShowErrorMessage(TXT_ERROR_CANT_CREATE_INDUSTRIES, placed.GetErrorMessage(), 0, 0);
		} else {
			const IndustryToBuild wish{.type = this->selected_type, .seed = InteractiveRandom()};
			// Reached for types that are prospected. The tile is a placeholder and no layout is
			// chosen, because the player points at no place.
			DoCommandP(0, wish, CMD_BUILD_INDUSTRY | CMD_MSG(TXT_ERROR_CANT_BUILD_INDUSTRY));
		}
	}

	/* What it tells. */

	/** The cost, and what it accepts and produces. */
	static std::vector<InfoLine> GetInfo(IndustryType type)
	{
		if (type == MANY_RANDOM) return {{GetString(TXT_INDUSTRY_FUND_MANY_RANDOM_INFO)}};

		const IndustrySpec *spec = GetIndustrySpec(type);
		std::vector<InfoLine> lines;
		if (_game_mode != GM_EDITOR) {
			SetDParam(0, spec->GetConstructionCost());
			lines.push_back({GetString(TXT_INDUSTRY_FUND_COST)});
		}
		const IndustryToDescribe what{CST_FUND, type};
		lines.push_back({GetAcceptedLine(what, std::to_array(spec->accepted_cargo))});
		lines.push_back({GetProducedLine(what, std::to_array(spec->produced_cargo))});
		return lines;
	}

	std::vector<InfoLine> GetInfoOfSelected() const
	{
		if (this->GetSelected() == nullptr) return {};
		std::vector<InfoLine> lines = GetInfo(this->selected_type);
		// Asked for the chosen type only. GetInfo leaves this text out, so GetInfoSize must
		// reserve room for it separately.
		if (this->selected_type != MANY_RANDOM &&
			GetIndustrySpec(this->selected_type)->addon.Answers(CBID_INDUSTRY_FUND_MORE_TEXT)) {
			lines.push_back({GetAddonText(CBID_INDUSTRY_FUND_MORE_TEXT, {CST_FUND, this->selected_type})});
		}
		return lines;
	}

	/** There is room for whatever is chosen; lines that are very long go on below. */
	Dimension GetInfoSize() const
	{
		constexpr int LEAST_WIDTH = 170;
		constexpr int MOST_WIDTH = 300;
		constexpr int ADDON_LINES = 4;
		int width = LEAST_WIDTH;
		for (const Entry &entry : this->entries) {
			if (entry.type != MANY_RANDOM) width = std::max(width, GetInfoWidth(GetInfo(entry.type)));
		}
		// The width must be settled before any height is measured, because narrower lines wrap
		// into more rows. A text 340 wide is held to 300 and makes the panel taller instead.
		width = std::min(width, MOST_WIDTH);
		int height = 0;
		for (const Entry &entry : this->entries) height = std::max(height, GetInfoHeight(GetInfo(entry.type), width));
		if (_loaded_newgrf_features.has_newindustries) height += ADDON_LINES * GetCharacterHeight(FS_NORMAL);
		// The chosen type is measured once more with its add-on's text, which may need more than
		// the reserved lines.
		height = std::max(height, GetInfoHeight(this->GetInfoOfSelected(), width));
		return {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
	}

	std::vector<Entry> entries;
	// Outside the editor this value isn't in the list, so the first ListTypes replaces it with the
	// first entry.
	IndustryType selected_type = MANY_RANDOM;
	uint16_t ticks_until_asked = DAY_TICKS;
};

} // namespace

void ShowBuildIndustryWindow()
{
	if (_game_mode != GM_EDITOR && !Company::IsValidID(_local_company)) return;
	AllocateWindowDescFront<BuildIndustryWindow>(_build_industry_desc, 0);
}
