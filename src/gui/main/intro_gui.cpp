/**
 * The menu over the title screen, and the questions before a player leaves his game.
 */
#include "catalogue/sprites.h"
#include "catalogue/texts/difficulty.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/network.h"
#include "command/clicked.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/main/saveload_gui.h"
#include "gui/network/network_gui.h"
#include "gui/options/ai_gui.h"
#include "gui/options/newgrf_gui.h"
#include "gui/options/settings_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "network/network_func.h"
#include "saveload/saveload_func.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "video/frame.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/query.h"
#include "window/window.h"
#include "worldgen/genworld.h"

using namespace widgets;

namespace {

// Shows the main menu and turns its buttons into calls that open other windows, start a game or
// the editor, or ask to quit. Choices made here go into the settings for new games, and the menu
// reads them back whenever it is painted, so its climate buttons and the difficulty label follow
// changes made elsewhere. The functions at the end also ask the player before he leaves the
// program or his game; the answer reaches a callback, which acts only on a yes. The order of the
// widgets matters, as clicks are sorted by range and climates are counted from the first of their
// buttons.
enum SelectGameWidgets {
	W_NEW_GAME,
	W_LOAD_GAME,
	W_PLAY_SCENARIO,
	W_PLAY_HEIGHTMAP,
	W_EDIT_SCENARIO,
	W_PLAY_NETWORK,
	W_TEMPERATE, ///< this and the next three in the order of the climates
	W_ARCTIC,
	W_TROPICAL,
	W_TOYLAND,
	W_OPTIONS,
	W_DIFFICULTY,
	W_SETTINGS,
	W_NEWGRF,
	W_CONTENT,
	W_AI,
	W_QUIT,
};

/** Two buttons side by side. */
template <typename Left, typename Right>
constexpr auto Pair(const Left &left, const Right &right)
{
	// Equal size makes both buttons as large as the larger one needs, so the columns stay even
	// when a translation is longer.
	return Row{COLOUR_ORANGE, NCF_EQUAL_SIZE, Spacing{10, 0, 10}, left, right};
}

constexpr MinSize BUTTON{158, 12};
constexpr Fill WIDE{1, 0};
constexpr MinSize PICTURE{77, 55};

// The climates' pictures lie two sprites apart, so the offset is twice the climate's number:
// W_TROPICAL is number 2 and begins at + 4. The pictures must keep the order of the widgets.
constexpr Widgets _nested_select_game_widgets{
	COLOUR_BROWN,
	Caption{TXT_MENU_INTRO_CAPTION},
	Panel{
		Spacer{MinSize{0, 8}},
		Pair(PushTextButton{W_NEW_GAME, TXT_MENU_INTRO_NEW_GAME, TXT_MENU_INTRO_TIP_NEW_GAME, BUTTON, WIDE},
			PushTextButton{W_LOAD_GAME, TXT_MENU_INTRO_LOAD_GAME, TXT_MENU_INTRO_TIP_LOAD_GAME, BUTTON, WIDE}),
		Spacer{MinSize{0, 6}},
		Pair(PushTextButton{W_PLAY_SCENARIO, TXT_MENU_INTRO_SCENARIO, TXT_MENU_INTRO_TIP_SCENARIO, BUTTON, WIDE},
			PushTextButton{W_PLAY_HEIGHTMAP, TXT_MENU_INTRO_HEIGHTMAP, TXT_MENU_INTRO_TIP_HEIGHTMAP, BUTTON, WIDE}),
		Spacer{MinSize{0, 6}},
		Pair(PushTextButton{W_EDIT_SCENARIO, TXT_MENU_INTRO_EDITOR, TXT_MENU_INTRO_TIP_EDITOR, BUTTON, WIDE},
			PushTextButton{W_PLAY_NETWORK, TXT_MENU_INTRO_MULTIPLAYER, TXT_MENU_INTRO_TIP_MULTIPLAYER, BUTTON, WIDE}),
		Spacer{MinSize{0, 7}},
		Row{
			COLOUR_ORANGE,
			Spacer{MinSize{10, 0}, WIDE},
			ImageTwinButton{W_TEMPERATE, SPR_ICON_CLIMATES, TXT_MENU_INTRO_TIP_TEMPERATE, PICTURE},
			Spacer{MinSize{3, 0}, WIDE},
			ImageTwinButton{W_ARCTIC, SPR_ICON_CLIMATES + 2, TXT_MENU_INTRO_TIP_ARCTIC, PICTURE},
			Spacer{MinSize{3, 0}, WIDE},
			ImageTwinButton{W_TROPICAL, SPR_ICON_CLIMATES + 4, TXT_MENU_INTRO_TIP_TROPICAL, PICTURE},
			Spacer{MinSize{3, 0}, WIDE},
			ImageTwinButton{W_TOYLAND, SPR_ICON_CLIMATES + 6, TXT_MENU_INTRO_TIP_TOYLAND, PICTURE},
			Spacer{MinSize{10, 0}, WIDE},
		},
		Spacer{MinSize{0, 7}},
		Pair(PushTextButton{W_OPTIONS, TXT_MENU_INTRO_OPTIONS, TXT_MENU_INTRO_TIP_OPTIONS, BUTTON, WIDE},
			PushTextButton{W_DIFFICULTY, TXT_MENU_INTRO_DIFFICULTY, TXT_MENU_INTRO_TIP_DIFFICULTY, BUTTON, WIDE}),
		Spacer{MinSize{0, 6}},
		Pair(PushTextButton{W_SETTINGS, TXT_MENU_INTRO_SETTINGS, TXT_MENU_INTRO_TIP_SETTINGS, BUTTON, WIDE},
			PushTextButton{W_NEWGRF, TXT_MENU_INTRO_NEWGRF, TXT_MENU_INTRO_TIP_NEWGRF, BUTTON, WIDE}),
		Spacer{MinSize{0, 6}},
		Pair(PushTextButton{W_CONTENT, TXT_MENU_INTRO_CONTENT, TXT_MENU_INTRO_TIP_CONTENT, BUTTON, WIDE},
			PushTextButton{W_AI, TXT_MENU_INTRO_AI, TXT_MENU_INTRO_TIP_AI, BUTTON, WIDE}),
		Spacer{MinSize{0, 6}},
		Row{
			COLOUR_ORANGE,
			Spacer{WIDE},
			PushTextButton{W_QUIT, TXT_MENU_INTRO_QUIT, TXT_MENU_INTRO_TIP_QUIT, MinSize{128, 12}},
			Spacer{WIDE},
		},
		Spacer{MinSize{0, 8}},
	},
};

constexpr WindowDesc _select_game_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_SELECT_GAME,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_select_game_widgets,
};

// The place (0, 0) means nowhere on the map: the message then appears in the middle of the screen,
// or above an open question. Without a second text it consists of the headline alone.
void ShowNetworkError() { ShowErrorMessage(TXT_NETWORK_ERROR_NOT_AVAILABLE, INVALID_STRING_ID, 0, 0); }

struct SelectGameWindow : Window {
	SelectGameWindow()
	{
		// The widgets must exist before one of them can be shown as pressed.
		this->InitNested(_select_game_desc);
		this->SetLandscapeButtons();
	}

	void SetStringParameters(int widget) const override
	{
		// The names of the levels must follow each other in the order of the levels, since the
		// number is simply added: level 0 gives TXT_DIFFICULTY_LEVEL_EASY.
		if (widget == W_DIFFICULTY) SetDParam(0, TXT_DIFFICULTY_LEVEL_EASY + _settings_newgame.difficulty.diff_level);
	}

	/** There is room for each of the levels. */
	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (widget != W_DIFFICULTY) return;
		for (StringID level = TXT_DIFFICULTY_LEVEL_EASY; level <= TXT_DIFFICULTY_LEVEL_CUSTOM; level++) {
			// The label contains the level's name as its parameter, so it must be set before each
			// measurement. MakeRoomFor() is called once for each name, because the longest one
			// differs between languages.
			SetDParam(0, level);
			MakeRoomFor(size, padding, TXT_MENU_INTRO_DIFFICULTY);
		}
	}

	void OnClick(Point, int widget, int) override
	{
		// The first five buttons lead to a game without a server, so a choice left over from the
		// network windows must not live on. W_PLAY_NETWORK lies just outside the range; a button
		// put in between would be covered by it, too.
		if (widget >= W_NEW_GAME && widget <= W_EDIT_SCENARIO) _is_network_server = false;

		switch (widget) {
			case W_NEW_GAME:
				// With Ctrl the questions about the new world are skipped, and a game starts at
				// once with a new seed.
				if (_ctrl_pressed) {
					StartNewGameWithoutGUI(GENERATE_NEW_SEED);
				} else {
					ShowGenerateLandscape();
				}
				break;
			case W_LOAD_GAME: ShowSaveLoadDialog(DIALOG_LOAD_GAME); break;
			case W_PLAY_SCENARIO: ShowSaveLoadDialog(DIALOG_LOAD_SCENARIO); break;
			case W_PLAY_HEIGHTMAP: ShowSaveLoadDialog(DIALOG_LOAD_HEIGHTMAP); break;
			case W_EDIT_SCENARIO: StartScenarioEditor(); break;

			case W_PLAY_NETWORK:
				if (_network_available) {
					ShowNetworkGameWindow();
				} else {
					ShowNetworkError();
				}
				break;
			// No check for the network is needed here, as ShowOnlineContent() makes it itself.
			case W_CONTENT: ShowOnlineContent(CONTENT_ALL_TYPES); break;

			case W_TEMPERATE:
			case W_ARCTIC:
			case W_TROPICAL:
			case W_TOYLAND:
				// The distance from the first climate button is the number of the climate:
				// W_TEMPERATE gives 0, W_TOYLAND 3.
				_settings_newgame.game_creation.landscape = static_cast<uint8_t>(widget - W_TEMPERATE);
				this->SetLandscapeButtons();
				SetWindowClassesDirty(WCL_SELECT_GAME);
				break;

			case W_OPTIONS: ShowGameOptions(); break;
			case W_DIFFICULTY: ShowGameDifficulty(); break;
			case W_SETTINGS: ShowGameSettings(); break;
			case W_NEWGRF: ShowNewGRFSettings(true, true, false, _grfconfig_newgame); break;
			case W_AI: ShowAIConfigWindow(); break;
			case W_QUIT: HandleExitGameRequest(); break;
			default: break;
		}
	}

	void OnPaint() override
	{
		this->SetLandscapeButtons(); // other windows choose the climate, too
		this->DrawWidgets();
	}

private:
	void SetLandscapeButtons()
	{
		for (int i = 0; i < CLIMATE_END; i++) {
			// Every button is set, not just the chosen one, so the one pressed before comes up
			// again. A climate number without a button would leave all of them raised.
			this->SetWidgetLoweredState(W_TEMPERATE + i, _settings_newgame.game_creation.landscape == i);
		}
	}
};

void AskExitGameCallback(Window *, bool confirmed)
{
	// Only a flag is set, so the callback still returns in the usual way. A no leaves it as it
	// was, and the program goes on.
	if (confirmed) _exit_game = true;
}

void AskExitToGameMenuCallback(Window *, bool confirmed)
{
	// The way back to the menu begins here and not in AskExitToGameMenu(), which has long returned
	// when the player answers.
	if (confirmed) RequestSwitch({SWITCH_MENU});
}

} // namespace

void ShowSelectGameWindow() { OpenWindow<SelectGameWindow>(); }

void ShowOnlineContent(ContentType type)
{
	// The check stands here and not in the menu, so every caller gets the same message instead of
	// a list that can't be filled.
	if (!_network_available) return ShowNetworkError();
	ShowNetworkContentListWindow(type);
}

void AskExitGame()
{
	// The parameter belongs to the text of the question and has to be set before the question is
	// shown.
	SetDParam(0, TXT_MENU_QUIT_TO_SYSTEM);
	ShowQuery(TXT_MENU_QUIT_CAPTION, TXT_MENU_QUIT_QUESTION, nullptr, AskExitGameCallback);
}

void AskExitToGameMenu()
{
	// If this gives false, no question appears and the game goes on; the player has to choose the
	// command again.
	if (!WaitTillSaved()) return;
	// The question differs because in the editor it is a scenario that would be given up. The
	// answer is handled alike in both cases.
	ShowQuery(TXT_MENU_ABANDON_CAPTION,
		_game_mode == GM_EDITOR ? TXT_MENU_ABANDON_SCENARIO_QUESTION : TXT_MENU_ABANDON_GAME_QUESTION, nullptr,
		AskExitToGameMenuCallback);
}
