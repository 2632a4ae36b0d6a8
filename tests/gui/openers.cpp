/** Whoever makes a window adds a row here, and the robot tries it. */
#include "gui/openers.h"

#include <gtest/gtest.h>

#include <cstring>

#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/notice.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/company_news.h"
#include "files/file_to_saveload.h"
#include "files/temp_directory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gfx/screenshot.h"
#include "gui/console/console_func.h"
#include "gui/construction/terraform_gui.h"
#include "gui/main/about_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/main_gui.h"
#include "gui/main/saveload_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/viewport_gui.h"
#include "gui/news/news_type.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/progress_gui.h"
#include "settings/game_mode.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "window/dropdown.h"
#include "window/error.h"
#include "window/query.h"
#include "window/querystring.h"
#include "window/tooltip.h"
#include "window/window.h"
#include "worldgen/reset.h"

namespace {

// Holds a table of windows, each with the function that brings it up, and hands it out through
// GetOpeners. Most rows need a single call, while the functions before the table first build what
// a window shows, such as news, files or a picture. They work through global state, such as the
// text parameters, the game mode, the news and the chosen file, and leave it changed, so each
// expects a fresh game. What a window reads has to be set before it is opened, and that decides
// the order of most steps here.
void OpenEditorToolbar()
{
	HideVitalWindows();
	_game_mode = GM_EDITOR;
	AllocateToolbar();
}

/** News whose turn it is, and whose window has risen. */
template <NewsSubtype SUBTYPE>
void OpenNews()
{
	// Empties the queue, so that the item added below is the next to be shown.
	InitNewsItemStructs();
	auto company = std::make_shared<CompanyNewsInformation>();
	company->FillData(Company::Get(_local_company));
	// These three parameters belong to the text with the company's name, which is the default. The
	// other subtypes choose their own text below.
	SetDParam(0, TXT_NEWS_COMPANY_TROUBLE_TITLE);
	SetDParam(1, TXT_NEWS_COMPANY_TROUBLE);
	SetDParamStr(2, company->company_name);
	StringID text = TXT_NEWS_COMPANY_ONE_LINE;
	if (SUBTYPE == NEWS_SUB_ECONOMY) text = TXT_NEWS_ECONOMY_EURO;
	if (SUBTYPE == NEWS_SUB_ACCIDENT) {
		text = TXT_NEWS_CRASH_TRAINS;
		// The crash needs a number in parameter 0, in place of the title set above.
		SetDParam(0, 42);
	}
	if (SUBTYPE == NEWS_SUB_ACCEPTANCE) text = TXT_COMMON_TIP_SORT_ORDER;
	AddNewsItem(text, SUBTYPE, {NEWS_REF_TILE, TileXY(30, 30)}, {}, company);
	// Opens the window at once, without waiting for the game to come round to it.
	NewsLoop();
	// A newspaper begins below the screen and moves with its ticks. One tick for each row of the
	// screen brings it up entirely, and the window has to exist by then.
	for (int i = 0; i < _screen.height; i++) FindWindowById(WCL_NEWS_WINDOW, 0)->OnTick();
}

/** Full of files whose names are as long as those that the game makes. */
template <SaveLoadDialogMode MODE>
void OpenFileDialog()
{
	ShowSaveLoadDialog(MODE);
	// A heightmap is a picture, so its dialog gets entries of the PNG type; the other modes get
	// ordinary files.
	const FiosType type = MODE == SLD_LOAD_HEIGHTMAP ? FIOS_TYPE_PNG : FIOS_TYPE_FILE;
	// The day serves twice, as a number that differs in each entry and as the end of the name: the
	// last one is 30 and ends in "1950-10-30".
	for (int day = 1; day <= 30; day++) {
		_fios_items.push_back({type, day, "Great Northern Transport, 1950-10-" + std::to_string(day), ""});
	}
}

/** A company's manager says it himself. */
void OpenErrorAboutOwner()
{
	// Comes before the message, because the second text of the message tells the owner's name.
	GetNameOfOwner(_local_company, 0);
	ShowErrorMessage(TXT_ERROR_CANT_CLEAR_AREA, TXT_ERROR_OWNED_BY, 500, 500, true);
}

void OpenDropdown()
{
	// The array is static, so it remains when this function has returned and the menu is still
	// open. INVALID_STRING_ID ends the list, which leaves three entries.
	static constexpr StringID items[] = {
		TXT_GENWORLD_VARIETY_NONE, TXT_GENWORLD_VARIETY_LOW, TXT_GENWORLD_VARIETY_VERY_HIGH, INVALID_STRING_ID};
	Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	ShowDropDownMenu(toolbar, items, 1, WTB_HELP, 0b001, 0, 100);
}

void OpenTooltip()
{
	_right_button_down = true; // as long as it is held
	GuiShowTooltips(TXT_GENWORLD_TIP_SEED);
}

/** With a picture that is twice as wide as high. */
void OpenHeightmapWindow()
{
	// The folder is a local object, so the picture has to be written and loaded before this
	// function ends.
	const TempDirectory folder;
	// Called for some rows at a time. At 8 bits a pixel is one byte, so width * rows bytes fill
	// them, and zeros everywhere give flat land.
	const auto flat = [](void *pixels, unsigned, unsigned width, unsigned rows) {
		std::memset(pixels, 0, width * rows);
	};
	// ShowHeightmapLoad takes no argument and finds the picture through this variable.
	_file_to_saveload = {SL_PNG, folder.path + "hills.png", "Hills and valleys around the old town"};
	// If the picture can't be written, this returns at once and no window is opened.
	ASSERT_TRUE(MakePNGImage(_file_to_saveload.name, {flat, 256, 128, 8, _cur_palette}));
	ShowHeightmapLoad();
}

// An empty function stands for a window that a new game already shows. The fourth value is the
// window's number and is 0 when left out; the landscape windows need it, because three of them
// share one class and differ only in their mode. The lambdas capture nothing, which lets them
// become plain function pointers.
constexpr Opener _openers[] = {
	{"ErrorMessage", [] { ShowErrorMessage(TXT_SCREENSHOT_FAILED, TXT_ERROR_SITE_UNSUITABLE, 0, 0, true); },
		WCL_ERRMSG},
	{"ErrorAboutOwner", OpenErrorAboutOwner, WCL_ERRMSG},
	{"Dropdown", OpenDropdown, WCL_DROPDOWN_MENU},
	{"Tooltip", OpenTooltip, WCL_TOOLTIPS},
	{"TextQuery",
		[] {
			ShowQueryString(
				TXT_COMMON_EMPTY, TXT_COMMON_FILTER_CAPTION, 20, 0, nullptr, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
		},
		WCL_QUERY_STRING},
	{"MainToolbar", [] {}, WCL_MAIN_TOOLBAR},
	{"MainToolbarLowerHalf", [] { ToolbarSwitchClick(FindWindowById(WCL_MAIN_TOOLBAR, 0)); }, WCL_MAIN_TOOLBAR},
	{"EditorToolbar", OpenEditorToolbar, WCL_MAIN_TOOLBAR},
	{"EditorToolbarLowerHalf",
		[] {
			// The switch below acts on the toolbar that is open by then, so the editor's has to
			// replace the game's first.
			OpenEditorToolbar();
			ToolbarSwitchClick(FindWindowById(WCL_MAIN_TOOLBAR, 0));
		},
		WCL_MAIN_TOOLBAR},
	{"StatusBar", [] {}, WCL_STATUS_BAR},
	{"ExtraView", [] { ShowExtraViewPortWindow(); }, WCL_EXTRA_VIEWPORT},
	{"IntroMenu", ShowSelectGameWindow, WCL_SELECT_GAME},
	{"About", ShowAboutWindow, WCL_OPTIONS_DIALOG},
	{"LandInfo",
		[] {
			// Takes the tool in hand, which sets _place_proc. Calling that does what a click on
			// the tile would, and then the tool is put away.
			PlaceLandBlockInfo();
			_place_proc(TileXY(32, 32));
			ResetObjectToPlace();
		},
		WCL_LAND_INFO},
	{"Newspaper", OpenNews<NEWS_SUB_ECONOMY>, WCL_NEWS_WINDOW},
	{"NewspaperWithPicture", OpenNews<NEWS_SUB_ACCIDENT>, WCL_NEWS_WINDOW},
	{"NewspaperAboutCompany", OpenNews<NEWS_SUB_COMPANY_TROUBLE>, WCL_NEWS_WINDOW},
	{"NewspaperAboutVehicle", OpenNews<NEWS_SUB_NEW_VEHICLES>, WCL_NEWS_WINDOW},
	{"SmallNews", OpenNews<NEWS_SUB_ACCEPTANCE>, WCL_NEWS_WINDOW},
	{"MessageHistory",
		[] {
			// Seven of the twenty, at 0, 3 and so on up to 18, tell of a recession.
			for (int i = 0; i < 20; i++) {
				AddNewsItem(i % 3 == 0 ? TXT_NEWS_ECONOMY_RECESSION : TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY);
			}
			_news_type_data[NEWS_TYPE_ECONOMY].display = NEWS_DISPLAY_OFF;
			ShowMessageHistory();
		},
		WCL_MESSAGE_HISTORY},
	{"MessageOptions", ShowMessageOptions, WCL_OPTIONS_DIALOG},
	{"LoadGame", OpenFileDialog<SLD_LOAD_GAME>, WCL_SAVELOAD},
	{"LoadScenario", OpenFileDialog<SLD_LOAD_SCENARIO>, WCL_SAVELOAD},
	{"LoadHeightmap", OpenFileDialog<SLD_LOAD_HEIGHTMAP>, WCL_SAVELOAD},
	{"SaveGame", OpenFileDialog<SLD_SAVE_GAME>, WCL_SAVELOAD},
	{"SaveScenario", OpenFileDialog<SLD_SAVE_SCENARIO>, WCL_SAVELOAD},
	{"Keyboard",
		[] {
			// The keyboard writes into the field of another window, so a question is opened first.
			// The cast below relies on the class of that window.
			ShowQueryString(TXT_COMMON_EMPTY, TXT_COMMON_FILTER_CAPTION, 20, 0, nullptr);
			auto *query = static_cast<QueryStringBaseWindow *>(FindWindowById(WCL_QUERY_STRING, 0));
			query->OnOpenOSKWindow(1);
		},
		WCL_OSK},
	{"Landscaping", [] { ShowTerraformToolbar(); }, WCL_SCEN_LAND_GEN},
	{"WorldGeneration", ShowGenerateLandscape, WCL_GENERATE_LANDSCAPE, GLWM_GENERATE},
	{"HeightmapWorld", OpenHeightmapWindow, WCL_GENERATE_LANDSCAPE, GLWM_HEIGHTMAP},
	{"WorldGenerationProgress", ShowGenerateWorldProgress, WCL_GENERATE_PROGRESS},
	{"Console",
		[] {
			// The commands run before the console opens, so it already has lines to show.
			IConsoleCmdExec("help");
			IConsoleCmdExec("helpme");
			IConsoleCmdExec("help newgame");
			IConsoleSwitch();
		},
		WCL_CONSOLE},
	{"NewScenario", ShowCreateScenario, WCL_GENERATE_LANDSCAPE, GLWM_SCENARIO},
	{"Query", [] { ShowQuery(TXT_NEWGRF_UNPAUSE_CAPTION, TXT_NEWGRF_UNPAUSE_QUESTION, nullptr, nullptr); },
		WCL_CONFIRM_QUERY},
};

} // namespace

// The table has static storage, so the span stays valid for the whole run.
std::span<const Opener> GetOpeners() { return _openers; }
