/**
 * The toolbar of the scenario editor: its own tools, and the year in which the scenario begins.
 */
#include "gui/main/editor_toolbar_gui.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/math_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/editor.h"
#include "catalogue/texts/status.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/construction/terraform_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/saveload_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_window.h"
#include "gui/options/music_gui.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "text/strings_func.h"

using namespace widgets;

namespace {

// Lays out the toolbar of the scenario editor, ties keys to its tools and lets the player step
// through the starting year. The year lives in the game settings: a click on an arrow changes it
// there, sets the game's date to match and marks the window dirty. The next paint reads the
// setting again to write the date and to grey out an arrow at either end of the range. Menus and
// the remaining buttons are left to the common toolbar window, from which this one is derived.
constexpr Padding ARROW{5, 0, 5, 0}; // they would be as high as the toolbar

constexpr Widgets _nested_toolb_scen_inner_widgets{
	COLOUR_GREY,
	ImageButton{WTB_PAUSE},
	ImageButton{WTB_FAST_FORWARD},
	ImageButton{WTB_SETTINGS},
	ImageTwinButton{WSC_SAVE},
	Spacer{},
	Panel{WSC_NAME_PANEL},
	Spacer{},
	Panel{
		WSC_DATE_PANEL,
		Row{
			Spacing{3, 2, 3},
			ImageButton{WSC_YEAR_BACK, ARROW},
			Empty{WSC_DATE},
			ImageButton{WSC_YEAR_FORWARD, ARROW},
		},
	},
	Spacer{},
	ImageButton{WSC_MAP},
	Spacer{},
	ImageButton{WTB_ZOOM_IN},
	ImageButton{WTB_ZOOM_OUT},
	Spacer{},
	ImageButton{WSC_LAND},
	ImageButton{WSC_TOWNS},
	ImageButton{WSC_INDUSTRIES},
	ImageButton{WSC_ROADS},
	ImageButton{WSC_WATER},
	ImageButton{WSC_TREES},
	ImageButton{WSC_SIGN},
	Spacer{},
	ImageButton{WTB_MUSIC},
	ImageButton{WTB_HELP},
	ImageButton{WTB_SWITCH},
};

// The buttons are put into a container of their own kind, which is why the description below takes
// them as a subtree made by this function instead of listing them directly.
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
	.flags = WDFL_NO_FOCUS,
	.nwid_parts = _nested_toolb_scen_widgets,
};

// An entry holds either a button or a function to call. F3 goes straight to the dialog for saving,
// while F4 to F10 name buttons of the toolbar.
constexpr ToolbarKey _keys[] = {
	{F(3), [] { ShowSaveLoadDialog(DIALOG_SAVE_SCENARIO); }},
	{F(4), WSC_LAND},
	{F(5), WSC_TOWNS},
	{F(6), WSC_INDUSTRIES},
	{F(7), WSC_ROADS},
	{F(8), WSC_WATER},
	{F(9), WSC_TREES},
	{F(10), WSC_SIGN},
	{F(11), ShowMusicWindow},
	{F(12), PlaceLandBlockInfo},
	{'L', ShowEditorTerraformToolbar},
};

struct ScenarioEditorToolbarWindow : ToolbarWindow {
	ScenarioEditorToolbarWindow() : ToolbarWindow(_keys, ShowEditorTerraformToolbarWithTool)
	{
		this->Init(_toolb_scen_desc);
	}

	void OnPaint() override
	{
		// Worked out at each paint, so whoever changes the year has only to mark the window dirty.
		// The comparisons also hold for a year outside the range.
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
				// Both texts are shown only if two lines leave some room. With a height of 22,
				// lines of 10 pixels go to y 1 and 11; lines of 12 need 24, so the title stands
				// alone at y 5.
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
				// Centred in the whole window rather than in r, whose top isn't added.
				this->DrawCentred(r, (this->height - line) / 2, TXT_STATUS_BAR_DATE_LONG);
				break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			case WSC_NAME_PANEL:
				// Room for the wider of the two texts, as DrawWidget() may show both, and 4 pixels
				// to spare.
				size->width = 4 + std::max(GetStringBoundingBox(TXT_EDITOR_TOOLBAR_PROGRAM_NAME).width,
									  GetStringBoundingBox(TXT_EDITOR_TOOLBAR_TITLE).width);
				break;
			case WSC_DATE:
				// Measured with the last possible year, so the panel needn't grow while the years
				// go by. The day is the first of January, as in DrawWidget().
				SetDParam(0, ConvertYMDToDate(MAX_YEAR, 0, 1));
				*size = GetStringBoundingBox(TXT_STATUS_BAR_DATE_LONG);
				size->height = std::max(size->height, GetSpriteSize(SPR_ICON_SAVE).height + 3);
				break;
			default: break;
		}
	}

	void OnDropdownSelect(int widget, int index) override
	{
		ToolbarWindow::OnDropdownSelect(widget, index);
		SndPlayFx(SND_CLICK);
	}

private:
	// Only the left and right edges of r are used. The caller's y is taken as it is, without
	// r.top.
	static void DrawCentred(const Rect &r, int y, StringID text)
	{
		DrawString(r.left, r.right, y, text, TC_KEEP, ALIGN_CENTRE);
	}
};

} // namespace

void ToolbarScenDateClick(Window *w, int button)
{
	/** The year may change again when its button is about to rise. */
	constexpr int TIMEOUT_FOR_NEXT_YEAR = 1;
	// While the time left for the pressed button is above 1, the click changes nothing. This sets
	// the pace at which the years pass when the button is held.
	if ((w->flags & WFL_TIMEOUT_MASK) <= TIMEOUT_FOR_NEXT_YEAR) {
		w->HandleButtonClick(button);
		w->SetDirty();
		// Each button other than WSC_YEAR_BACK counts as forward.
		const int step = button == WSC_YEAR_BACK ? -1 : 1;
		Year &year = _settings_game.game_creation.starting_year;
		// The inner clamp brings a year from outside the range to its edge first, so the step
		// always starts from a valid year. From five years above MAX_YEAR, one step back gives
		// MAX_YEAR - 1 and not MAX_YEAR. The outer clamp stops the step at the edges.
		year = Clamp(Clamp(year, MIN_YEAR, MAX_YEAR) + step, MIN_YEAR, MAX_YEAR);
		SetDate(ConvertYMDToDate(year, 0, 1));
	}
	// This has to happen for ignored clicks, too, or holding the button would end at the first of
	// them.
	_left_button_clicked = false; // while the button is held, the years go on
}

Window *OpenScenarioToolbar() { return OpenWindow<ScenarioEditorToolbarWindow>(); }
