/**
 * The toolbar of the scenario editor: its own tools, and the year in which the scenario begins.
 */
#include "gui/main/editor_toolbar_gui.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/math_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/industry_gui.h"
#include "gui/map/town_gui.h"
#include "gui/options/music_gui.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"
#include "sound/sound_func.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

constexpr Padding ARROW{5, 0, 5, 0}; // they would be as high as the toolbar

constexpr Widgets _nested_toolb_scen_inner_widgets{
	COLOUR_GREY,
	ImageButton{WTB_PAUSE, SPR_ICON_PAUSE, TXT_TOOLBAR_TIP_PAUSE},
	ImageButton{WTB_FAST_FORWARD, SPR_ICON_FAST_FORWARD, TXT_TOOLBAR_TIP_FAST_FORWARD},
	ImageButton{WTB_SETTINGS, SPR_ICON_SETTINGS, TXT_TOOLBAR_TIP_OPTIONS},
	ImageTwinButton{WTB_SAVE, SPR_ICON_SAVE, TXT_TOOLBAR_TIP_EDITOR_SAVE_LOAD},
	Spacer{},
	Panel{WSC_NAME_PANEL},
	Spacer{},
	Panel{
		WSC_DATE_PANEL,
		Row{
			Spacing{3, 2, 3},
			ImageButton{WSC_YEAR_BACK, SPR_ARROW_DOWN_UP, TXT_TOOLBAR_TIP_EDITOR_YEAR_BACK, ARROW},
			Empty{WSC_DATE},
			ImageButton{WSC_YEAR_FORWARD, SPR_ARROW_DOWN_UP + 1, TXT_TOOLBAR_TIP_EDITOR_YEAR_FORWARD, ARROW},
		},
	},
	Spacer{},
	ImageButton{WSC_MAP, SPR_ICON_MAP, TXT_TOOLBAR_TIP_EDITOR_MAP},
	Spacer{},
	PushImageButton{WSC_ZOOM_IN, SPR_ICON_ZOOM_IN, TXT_TOOLBAR_TIP_ZOOM_IN},
	PushImageButton{WSC_ZOOM_OUT, SPR_ICON_ZOOM_OUT, TXT_TOOLBAR_TIP_ZOOM_OUT},
	Spacer{},
	PushImageButton{WSC_LAND, SPR_ICON_LANDSCAPING, TXT_TOOLBAR_TIP_EDITOR_LANDSCAPE},
	PushImageButton{WSC_TOWNS, SPR_ICON_TOWNS, TXT_TOOLBAR_TIP_EDITOR_TOWNS},
	PushImageButton{WSC_INDUSTRIES, SPR_ICON_INDUSTRIES, TXT_TOOLBAR_TIP_EDITOR_INDUSTRIES},
	PushImageButton{WSC_ROADS, SPR_ICON_BUILD_ROAD, TXT_TOOLBAR_TIP_EDITOR_ROADS},
	PushImageButton{WSC_WATER, SPR_ICON_BUILD_WATER, TXT_TOOLBAR_TIP_BUILD_WATERWAYS},
	PushImageButton{WSC_TREES, SPR_ICON_TREES, TXT_TOOLBAR_TIP_EDITOR_TREES},
	PushImageButton{WSC_SIGN, SPR_ICON_SIGN, TXT_TOOLBAR_TIP_EDITOR_SIGN},
	Spacer{},
	ImageButton{WTB_MUSIC, SPR_ICON_MUSIC, TXT_TOOLBAR_TIP_MUSIC},
	ImageButton{WTB_HELP, SPR_QUERY, TXT_TOOLBAR_TIP_HELP},
	ImageButton{WTB_SWITCH, SPR_ICON_SWITCH_TOOLBAR, TXT_TOOLBAR_TIP_SWITCH},
};

std::unique_ptr<NWidgetBase> MakeScenarioToolbar(int *biggest_index)
{
	return MakeNWidgets(
		_nested_toolb_scen_inner_widgets, biggest_index, std::make_unique<NWidgetScenarioToolbarContainer>());
}

constexpr Widgets _nested_toolb_scen_widgets{Subtree{MakeScenarioToolbar}};

constexpr WindowDesc _toolb_scen_desc{
	.default_pos = WPOS_MANUAL,
	.default_width = 640,
	.default_height = 22,
	.cls = WCL_MAIN_TOOLBAR,
	.flags = WDFL_NO_FOCUS | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_toolb_scen_widgets,
};

/** The year may change again when its button is about to rise. */
constexpr int TIMEOUT_FOR_NEXT_YEAR = 1;

void ChangeStartingYear(Window *w, int button, int by)
{
	if ((w->flags & WFL_TIMEOUT_MASK) <= TIMEOUT_FOR_NEXT_YEAR) {
		w->HandleButtonClick(button);
		w->SetDirty();
		Year &year = _settings_game.game_creation.starting_year;
		year = Clamp(Clamp(year, MIN_YEAR, MAX_YEAR) + by, MIN_YEAR, MAX_YEAR);
		SetDate(ConvertYMDToDate(year, 0, 1));
	}
	_left_button_clicked = false; // while the button is held, the years go on
}

void ToolbarScenDateBackward(Window *w) { ChangeStartingYear(w, WSC_YEAR_BACK, -1); }
void ToolbarScenDateForward(Window *w) { ChangeStartingYear(w, WSC_YEAR_FORWARD, 1); }

void ToolbarScenSaveOrLoad(Window *w) { PopupMainToolbMenu(w, WTB_SAVE, TXT_MENU_EDITOR_SAVE, 6); }
void ToolbarScenMapTownDir(Window *w) { PopupMainToolbMenu(w, WSC_MAP, TXT_MENU_MAP_SMALLMAP, 4); }

/** A button that opens a window or takes a tool. */
template <int BUTTON, void (*OPEN)()>
void ToolbarScenTool(Window *w)
{
	w->HandleButtonClick(BUTTON);
	SndPlayFx(SND_CLICK);
	OPEN();
}
constexpr ToolbarButtonProc *ToolbarScenGenLand = ToolbarScenTool<WSC_LAND, ShowEditorTerraformToolbar>;
constexpr ToolbarButtonProc *ToolbarScenGenTown = ToolbarScenTool<WSC_TOWNS, ShowFoundTownWindow>;
constexpr ToolbarButtonProc *ToolbarScenGenIndustry = ToolbarScenTool<WSC_INDUSTRIES, ShowBuildIndustryWindow>;
constexpr ToolbarButtonProc *ToolbarScenBuildRoad = ToolbarScenTool<WSC_ROADS, ShowBuildRoadScenToolbar>;
constexpr ToolbarButtonProc *ToolbarScenBuildDocks = ToolbarScenTool<WSC_WATER, ShowBuildDocksScenToolbar>;
constexpr ToolbarButtonProc *ToolbarScenPlantTrees = ToolbarScenTool<WSC_TREES, ShowBuildTreesToolbar>;
constexpr ToolbarButtonProc *ToolbarScenPlaceSign = ToolbarScenTool<WSC_SIGN, SelectSignTool>;

/** By number; null where nothing happens. */
constexpr ToolbarButtonProc *_scen_toolbar_button_procs[TOOLBAR_WIDGETS] = {
	ToolbarPauseClick,
	ToolbarFastForwardClick,
	ToolbarOptionsClick,
	ToolbarScenSaveOrLoad,
	nullptr, // the panel with the name
	nullptr, // the date
	ToolbarScenDateBackward,
	ToolbarScenDateForward,
	ToolbarScenMapTownDir,
	ToolbarZoomInClick,
	ToolbarZoomOutClick,
	ToolbarScenGenLand,
	ToolbarScenGenTown,
	ToolbarScenGenIndustry,
	ToolbarScenBuildRoad,
	ToolbarScenBuildDocks,
	ToolbarScenPlantTrees,
	ToolbarScenPlaceSign,
	nullptr, // the panel with the date
	nullptr,
	nullptr,
	nullptr,
	nullptr,
	nullptr,
	ToolbarMusicClick,
	nullptr,
	ToolbarHelpClick,
	ToolbarSwitchClick,
};

/** Those that the game's toolbar doesn't know. */
constexpr ToolbarKey _keys[] = {
	{F(4), ToolbarScenGenLand},
	{F(5), ToolbarScenGenTown},
	{F(6), ToolbarScenGenIndustry},
	{F(7), ToolbarScenBuildRoad},
	{F(8), ToolbarScenBuildDocks},
	{F(9), ToolbarScenPlantTrees},
	{F(10), ToolbarScenPlaceSign},
	{F(11), [](Window *) { ShowMusicWindow(); }},
	{F(12), [](Window *) { PlaceLandBlockInfo(); }},
	{'L', [](Window *) { ShowEditorTerraformToolbar(); }},
};

struct ScenarioEditorToolbarWindow : Window {
	ScenarioEditorToolbarWindow()
	{
		this->InitNested(_toolb_scen_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
		this->SetWidgetLoweredState(WTB_SWITCH, _toolbar_mode == TB_LOWER);
	}

	void OnPaint() override
	{
		const Year year = _settings_game.game_creation.starting_year;
		this->SetWidgetDisabledState(WSC_YEAR_BACK, year <= MIN_YEAR);
		this->SetWidgetDisabledState(WSC_YEAR_FORWARD, year >= MAX_YEAR);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const int line = GetCharacterHeight(FS_NORMAL);
		switch (widget) {
			case WSC_NAME_PANEL: {
				const int height = r.bottom - r.top;
				if (2 * line >= height) {
					this->DrawCentred(r, (height - line) / 2, TXT_EDITOR_TOOLBAR_TITLE);
				} else {
					this->DrawCentred(r, (height + 1) / 2 - line, TXT_EDITOR_TOOLBAR_PROGRAM_NAME);
					this->DrawCentred(r, (height + 1) / 2, TXT_EDITOR_TOOLBAR_TITLE);
				}
				break;
			}
			case WSC_DATE:
				SetDParam(0, ConvertYMDToDate(_settings_game.game_creation.starting_year, 0, 1));
				this->DrawCentred(r, (this->height - line) / 2, TXT_STATUS_BAR_DATE_LONG);
				break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			case WSC_NAME_PANEL:
				size->width = 4 + std::max(GetStringBoundingBox(TXT_EDITOR_TOOLBAR_PROGRAM_NAME).width,
									  GetStringBoundingBox(TXT_EDITOR_TOOLBAR_TITLE).width);
				break;
			case WSC_DATE:
				SetDParam(0, ConvertYMDToDate(MAX_YEAR, 0, 1));
				*size = GetStringBoundingBox(TXT_STATUS_BAR_DATE_LONG);
				size->height = std::max(size->height, GetSpriteSize(SPR_ICON_SAVE).height + 3);
				break;
			default: break;
		}
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		switch (keycode) {
			case 'D':
			case 'E':
			case 'Q':
			case 'W': ShowEditorTerraformToolbarWithTool(key, keycode); return ES_HANDLED;
			default: break;
		}
		const bool handled =
			PressToolbarKey(this, _shared_toolbar_keys, keycode) || PressToolbarKey(this, _keys, keycode);
		return handled ? ES_HANDLED : ES_NOT_HANDLED;
	}

	void OnClick(Point, int widget, int) override
	{
		if (_game_mode == GM_MENU || widget < 0) return;
		if (ToolbarButtonProc *click = _scen_toolbar_button_procs[widget]) click(this);
	}

	void OnDropdownSelect(int widget, int index) override
	{
		_menu_clicked_procs[widget == WSC_MAP ? +WTB_MAP : widget](index);
		SndPlayFx(SND_CLICK);
	}

	void OnPlaceObject(Point, TileIndex tile) override { _place_proc(tile); }

	void OnTick() override { UpdateTimeButtons(this); }

	void OnTimeout() override
	{
		this->SetWidgetsLoweredState(false, WSC_YEAR_BACK, WSC_YEAR_FORWARD);
		this->SetWidgetDirty(WSC_YEAR_BACK);
		this->SetWidgetDirty(WSC_YEAR_FORWARD);
	}

	void OnInvalidateData(int) override
	{
		const Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
		if (main_window == nullptr || main_window->viewport == nullptr) return;
		HandleZoomMessage(this, main_window->viewport.get(), WSC_ZOOM_IN, WSC_ZOOM_OUT);
	}

private:
	static void DrawCentred(const Rect &r, int y, StringID text)
	{
		DrawString(r.left, r.right, y, text, TC_KEEP, ALIGN_CENTRE);
	}
};

} // namespace

Window *OpenScenarioToolbar() { return OpenWindow<ScenarioEditorToolbarWindow>(); }
