/**
 * The windows in which the player chooses a file: to load a game, a scenario or a heightmap, or to save.
 *
 * They only leave a request; the file is read or written before the next frame. While one of them is open in a game
 * that is played alone, the game stands still.
 */
#include "gui/main/saveload_gui.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/osk.h"
#include "catalogue/texts/saveload.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "files/fileio.h"
#include "files/files_of_game.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/replace_scenario.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/query.h"
#include "window/querystring.h"
#include "window/sortlist.h"

using namespace widgets;

// Lists the files of one kind, lets the player browse, pick, name or delete one, and hands the
// choice on to be loaded or saved. One window class serves loading and saving; its mode chooses
// the layout, the caption, the home directory and the way of listing. The entries are in the
// shared `_fios_items`, which is filled here and freed when the window closes. A click on a row
// goes through OnRowClick to Choose; the buttons for deleting and saving act from OnTimeout, which
// asks a question where one is needed, with `asked_file` carried over to the answer.
static void BuildFileList(SaveLoadDialogMode mode)
{
	WaitTillSaved(); // that file belongs to the list
	// The old entries end here, so whoever still needs one after listing anew must hold a copy.
	FiosFreeSavegameList();
	switch (mode) {
		case DIALOG_LOAD_SCENARIO:
		case DIALOG_SAVE_SCENARIO:
		case DIALOG_SERVER_GAME: FiosGetScenarioList(mode); break;
		case DIALOG_LOAD_HEIGHTMAP: FiosGetHeightmapList(mode); break;
		default: FiosGetSavegameList(mode); break;
	}
}

// There is only one `_fios_items`, so this takes the place of whatever an open window had listed.
BorrowedFileList::BorrowedFileList(SaveLoadDialogMode mode) { BuildFileList(mode); }

BorrowedFileList::~BorrowedFileList()
{
	FiosFreeSavegameList();
	// Reaches OnInvalidateData of an open window, which fills the list again for its own mode.
	InvalidateWindowData(WCL_SAVELOAD, 0);
}

TextColour GetFiosColour(FiosType type)
{
	switch (type) {
		case FIOS_TYPE_DRIVE: return TC_LIGHT_BLUE;
		case FIOS_TYPE_PARENT:
		case FIOS_TYPE_DIR: return TC_DARK_GREEN;
		case FIOS_TYPE_OLDFILE:
		case FIOS_TYPE_OLD_SCENARIO: return TC_LIGHT_BROWN;
		case FIOS_TYPE_BMP: return TC_YELLOW;
		// A type without a case of its own is drawn in orange.
		default: return TC_ORANGE;
	}
}

namespace {

// Both layouts share these numbers, but neither has all of the widgets, so code that touches one
// of the later ones must know which layout is in use.
enum SaveLoadWidgets {
	W_CAPTION,
	W_SORT_BY_NAME,
	W_SORT_BY_DATE,
	W_PATH,
	W_FRAME,
	W_HOME,
	W_FILES,
	W_SCROLLBAR, ///< behind its list, which the mouse wheel turns
	W_CONTENT,
	W_NAME,
	W_DELETE,
	W_SAVE,
	W_CONTENT_PLANES,
};

constexpr Row _sort_buttons{
	NCF_EQUAL_SIZE,
	SortButton{W_SORT_BY_NAME, TXT_SAVELOAD_SORT_NAME, Fill{1, 0}, Resize{1, 0}},
	SortButton{W_SORT_BY_DATE, TXT_SAVELOAD_SORT_DATE, Fill{1, 0}, Resize{1, 0}},
};
constexpr PushImageButton _home_button{W_HOME, SPR_ICON_HOME, TXT_SAVELOAD_TIP_HOME, MinSize{12, 12}};

// The content button lies in planes of its own, so that the constructor can fold it away.
constexpr Widgets _nested_load_dialog_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION}},
	_sort_buttons,
	Panel{W_PATH, Fill{1, 0}, Resize{1, 0}},
	Panel{
		W_FRAME,
		Row{
			Column{
				Inset{W_FILES, Tip{TXT_SAVELOAD_TIP_LIST}, Rows{10}, Padding{2, 1, 2, 2}},
				Planes{
					W_CONTENT_PLANES,
					PushTextButton{
						W_CONTENT, TXT_MENU_INTRO_CONTENT, TXT_MENU_INTRO_TIP_CONTENT, Fill{1, 0}, Resize{1, 0}},
				},
			},
			Column{_home_button, VScrollbar{W_SCROLLBAR}, ResizeBox{}},
		},
	},
};

constexpr Widgets _nested_save_dialog_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION}},
	_sort_buttons,
	Panel{W_PATH, Fill{1, 0}, Resize{1, 0}},
	Panel{
		W_FRAME,
		Row{
			Inset{W_FILES, Tip{TXT_SAVELOAD_TIP_LIST}, Rows{10}, Padding{2, 1, 0, 2}},
			Column{_home_button, VScrollbar{W_SCROLLBAR}},
		},
		EditBox{
			W_NAME, TXT_OSK_SAVE_NAME_CAPTION, TXT_SAVELOAD_TIP_NAME, Fill{1, 0}, Resize{1, 0}, Padding{3, 2, 2, 2}},
	},
	Row{
		PushTextButton{W_DELETE, TXT_SAVELOAD_DELETE, TXT_SAVELOAD_TIP_DELETE, Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_SAVE, TXT_SAVELOAD_SAVE, TXT_SAVELOAD_TIP_SAVE, Fill{1, 0}, Resize{1, 0}},
		ResizeBox{},
	},
};

// Both descriptions have the class WCL_SAVELOAD, so ShowSaveLoadDialog finds the open window by
// it, whichever layout that has.
constexpr WindowDesc _load_dialog_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 257,
	.default_height = 294,
	.cls = WCL_SAVELOAD,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_load_dialog_widgets,
};
constexpr WindowDesc _save_dialog_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 257,
	.default_height = 320,
	.cls = WCL_SAVELOAD,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_save_dialog_widgets,
};

constexpr uint16_t NAME_SIZE = 256; ///< bytes, with the ending zero: any file that is listed can be saved to or deleted
constexpr uint16_t NAME_WIDTH = 240; ///< pixels that may be typed

// W_NAME, W_DELETE and W_SAVE exist just where this is true; ask it before using them.
constexpr bool IsForSaving(SaveLoadDialogMode mode) { return mode == DIALOG_SAVE_GAME || mode == DIALOG_SAVE_SCENARIO; }

// Serves also as the title of the question that Choose asks before a file is loaded.
constexpr StringID GetCaption(SaveLoadDialogMode mode)
{
	switch (mode) {
		case DIALOG_LOAD_SCENARIO: return TXT_SAVELOAD_LOAD_SCENARIO_CAPTION;
		case DIALOG_SAVE_GAME: return TXT_SAVELOAD_SAVE_GAME_CAPTION;
		case DIALOG_SAVE_SCENARIO: return TXT_SAVELOAD_SAVE_SCENARIO_CAPTION;
		case DIALOG_LOAD_HEIGHTMAP: return TXT_SAVELOAD_LOAD_HEIGHTMAP_CAPTION;
		default: return TXT_SAVELOAD_LOAD_GAME_CAPTION;
	}
}

// Where W_HOME leads. Loading and saving scenarios share a directory, so what is saved at home is
// found there again.
constexpr Subdirectory GetHome(SaveLoadDialogMode mode)
{
	switch (mode) {
		case DIALOG_LOAD_SCENARIO:
		case DIALOG_SAVE_SCENARIO: return SCENARIO_DIR;
		case DIALOG_LOAD_HEIGHTMAP: return HEIGHTMAP_DIR;
		default: return SAVE_DIR;
	}
}

// Used when the caller gives no name, and again after a saved game has been deleted. The other
// modes begin with an empty text.
std::string GetNameToBeginWith(SaveLoadDialogMode mode)
{
	switch (mode) {
		case DIALOG_SAVE_GAME: return GenerateDefaultSaveName();
		case DIALOG_SAVE_SCENARIO: return "UNNAMED";
		default: return "";
	}
}

/** The last directories of a path, as many as fit: they tell where the player is. */
std::string GetEndOfPath(std::string path, int width)
{
	constexpr std::string_view LEFT_OUT = "...";
	size_t begin = 0;
	// Each round puts the dots in place of one more leading directory: "/data/old/save/" becomes
	// ".../old/save/" and then ".../save/".
	while (static_cast<int>(GetStringBoundingBox(path).width) > width) {
		// The search starts one further on, to pass the slash behind the dots; otherwise it would
		// find that one again, replace the dots by themselves and never end.
		const size_t next = path.find('/', begin + 1);
		// Ends the loop when only the last directory is left, and also when there is no slash at
		// all, since npos is above any size. The result may then still be too wide.
		if (next >= path.size() - 1) break;
		path.replace(0, next, LEFT_OUT);
		begin = LEFT_OUT.size();
	}
	return path;
}

/** Holds the game for this window, or lets it go; what else has paused it still counts. */
void PauseForSaveLoad(bool pause)
{
	// A network game can't stand still for one player's window, and the menu and the editor are
	// left alone as well.
	if (!_networking && _game_mode == GM_NORMAL) DoCommandP(0, PauseChange{PM_PAUSED_SAVELOAD, pause}, CMD_PAUSE);
}

/** Sorts the files; directories stay before them, and drives behind. */
void SortFiles()
{
	const auto is_file = [](const FiosItem &item) {
		return item.type != FIOS_TYPE_PARENT && item.type != FIOS_TYPE_DIR && item.type != FIOS_TYPE_DRIVE;
	};
	// Cuts out the one unbroken run of files, which needs a list that comes as directories, files,
	// drives. Of parent, b, a, drive only b and a change places; without files the range is empty
	// and nothing happens.
	const auto first = std::find_if(_fios_items.begin(), _fios_items.end(), is_file);
	const auto last = std::find_if_not(first, _fios_items.end(), is_file);
	std::stable_sort(first, last, IsFiosItemBefore);
}

/** Shows `_savegame_sort_order` on the buttons. */
struct FileSorting : SortableList {
	FileSorting()
	{
		// The position here is the sort type, 0 for the date and 1 for the name, so the test for
		// SORT_BY_NAME can be stored as it is. OnSortingChanged reads it back the same way.
		this->criteria = {TXT_SAVELOAD_SORT_DATE, TXT_SAVELOAD_SORT_NAME};
		this->sort_type = (_savegame_sort_order & SORT_BY_NAME) != 0;
		this->SetFlag(GLF_DESCENDING, (_savegame_sort_order & SORT_DESCENDING) != 0);
	}
};

struct SaveLoadWindow : QueryStringBaseWindow {
	SaveLoadWindow(SaveLoadDialogMode mode, const std::string &name) : QueryStringBaseWindow(NAME_SIZE), mode(mode)
	{
		// Comes before the layout is made, because UpdateWidgetSize reads the pixel width of this
		// text.
		InitializeTextBuffer(&this->text_buffer, name.empty() ? GetNameToBeginWith(mode) : name, NAME_SIZE, NAME_WIDTH);
		this->sorted_list = &this->sorting;

		const WindowDesc &desc = IsForSaving(mode) ? _save_dialog_desc : _load_dialog_desc;
		this->CreateNestedTree(desc);
		if (mode == DIALOG_LOAD_GAME) {
			// Has to be chosen before FinishInitNested, so that the window is laid out without the
			// button's height.
			this->GetWidget<NWidgetStacked>(W_CONTENT_PLANES)->SetDisplayedPlane(PLANE_ZERO_HEIGHT);
		}
		this->GetWidget<NWidgetCore>(W_CAPTION)->data = GetCaption(mode);
		this->FinishInitNested(desc);
		this->SetWidgetLoweredState(W_FILES, true);
		if (IsForSaving(mode)) this->SetFocusedWidget(W_NAME);

		// OnClose takes this back.
		PauseForSaveLoad(true);

		// Shows that the program is busy while the directory is read; the reset afterwards also
		// means that a building tool chosen earlier is no longer active.
		SetObjectToPlace(SPR_CURSOR_BUSY, 0, HLS_NONE, WCL_MAIN_WINDOW, 0);
		this->ListFiles();
		ResetObjectToPlace();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_PATH: {
				const int line_height = GetCharacterHeight(FS_NORMAL);
				DrawString(r.left + 2, r.right - 2, r.top + 1, GetEndOfPath(this->path, r.Width() - 4), TC_BLACK);
				SetDParam(0, this->free_space);
				DrawString(r.left + 2, r.right - 2, r.top + line_height + 1, this->free_space_text, TC_BLACK);
				break;
			}
			case W_FILES: GfxFillRect(r.left + 1, r.top + 1, r.right, r.bottom, TEXT_FIELD_COLOUR); break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		constexpr unsigned ROOM_AFTER_NAME = 12; // with less, the box would scroll, and hide how the name begins
		// Room for two lines, the path and the free space; with characters 10 pixels high that
		// makes 22.
		if (widget == W_PATH) size->height = 2 * (GetCharacterHeight(FS_NORMAL) + 1);
		if (widget == W_NAME) size->width = std::max(size->width, this->text_buffer.pixel_width + ROOM_AFTER_NAME);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const FiosItem &item = _fios_items[row];
		DrawString(r, item.title, GetFiosColour(item.type));
	}

	void OnRowClick(int, int row, int, int) override
	{
		this->FocusName();
		this->Choose(FiosItem(_fios_items[row])); // a copy, since a directory brings another list
	}

	void OnSortingChanged() override
	{
		this->FocusName();
		const uint8_t key = this->sorting.GetSortType() != 0 ? SORT_BY_NAME : SORT_BY_DATE;
		// This needs SORT_BY_DATE to be 0, which is what the mask leaves when the name's bit isn't
		// set.
		const bool is_other_key = key != (_savegame_sort_order & SORT_BY_NAME);
		// From the date descending, a click on the name gives the name ascending. If the key stays
		// the same, so does the direction that the button has set.
		if (is_other_key && this->sorting.IsDescending()) this->sorting.FlipSortOrder(); // it begins with the first
		// Must be stored before SortFiles, whose comparison goes by it. It outlives the window,
		// and the next one begins with it.
		_savegame_sort_order = key | (this->sorting.IsDescending() ? SORT_DESCENDING : 0);
		SortFiles();
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		this->FocusName();
		switch (widget) {
			case W_HOME:
				// An entry made by hand, which leads straight home from wherever the player has
				// browsed to.
				FiosBrowseTo({.type = FIOS_TYPE_DIRECT, .name = FioGetDirectory(GetHome(this->mode))});
				this->ListFiles();
				break;

			case W_CONTENT:
				ShowOnlineContent(this->mode == DIALOG_LOAD_HEIGHTMAP ? CONTENT_HEIGHTMAP : CONTENT_SCENARIO);
				break;

			default: break;
		}
	}

	/** Its buttons act while they are still pressed. */
	void OnTimeout() override
	{
		// The load layout has neither of the two buttons that are asked about below.
		if (!IsForSaving(this->mode)) return;
		if (this->IsWidgetLowered(W_DELETE)) {
			this->AskToDelete();
		} else if (this->IsWidgetLowered(W_SAVE)) {
			this->AskToSave();
		}
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// Taken before the edit box gets the key, so that it closes the window when saving as well
		// as when loading.
		if (keycode == WKC_ESC) {
			this->Close();
			return ES_HANDLED;
		}
		EventState state = ES_NOT_HANDLED;
		if (IsForSaving(this->mode) && this->HandleEditBoxKey(W_NAME, key, keycode, state) == EBK_CONFIRM) {
			// Enter presses the button instead of saving directly, so both ways run through
			// OnTimeout and AskToSave.
			this->HandleButtonClick(W_SAVE);
		}
		return state;
	}

	/** New files have arrived. */
	void OnInvalidateData(int) override { this->ListFiles(); }

protected:
	void OnClose() override
	{
		PauseForSaveLoad(false);
		FiosFreeSavegameList();
	}

private:
	// Has to follow each change of the directory or of its files, since count, path and free space
	// are only brought up to date here.
	void ListFiles()
	{
		BuildFileList(this->mode);
		// Rows are used as indices into `_fios_items` without another check, so the count must
		// change together with the list.
		this->vscroll.SetCount(_fios_items.size());
		this->free_space_text = FiosGetDescText(this->path, this->free_space);
		this->SetDirty();
	}

	/** Whatever was clicked, keys go into the name. */
	void FocusName()
	{
		if (IsForSaving(this->mode)) this->SetFocusedWidget(W_NAME);
	}

	void Choose(const FiosItem &item)
	{
		const std::optional<std::string> path = FiosBrowseTo(item);
		// No path means that the entry was a directory or a drive and not a file; the window stays
		// open and shows what is there.
		if (!path.has_value()) {
			this->ListFiles();
			return;
		}
		if (IsForSaving(this->mode)) {
			this->SetName(std::filesystem::path(*path).filename()); // its title may be another, or shorter
			return;
		}

		if (this->mode == DIALOG_LOAD_HEIGHTMAP) {
			// Closing frees `_fios_items`; `item` can still be read afterwards because OnRowClick
			// has passed a copy.
			this->Close();
			ShowHeightmapLoad(GetFileToLoad(item)); // it asks when the land is made
			return;
		}
		// Kept in the window, since the answer comes later, when `item` is gone, and the callback
		// captures nothing and is only given the window.
		this->chosen = GetFileToLoad(item);
		AskToReplaceScenario(GetCaption(this->mode), this, [](Window *w, bool confirmed) {
			if (!confirmed) return;
			// Decided when the question is answered, by where the player is and not by the
			// dialog's mode: in the editor the file is opened for editing, elsewhere it is played.
			const SwitchMode mode = _game_mode == GM_EDITOR ? SWITCH_EDIT_SCENARIO : SWITCH_LOAD_GAME;
			RequestSwitch({.mode = mode, .file = static_cast<SaveLoadWindow *>(w)->chosen});
			w->Close();
		});
	}

	void SetName(std::string name)
	{
		this->text_buffer.text = std::move(name);
		// The sizes are kept beside the text and would still be those of the old name.
		UpdateTextBufferSize(&this->text_buffer);
		SetTextDirty(this, W_NAME);
	}

	/** Asks about `asked_file`; `act` works on it, whatever is typed meanwhile. */
	void Ask(StringID caption, StringID question, QueryCallbackProc *act)
	{
		SetDParamStr(0, std::filesystem::path(this->asked_file).filename().string());
		ShowQuery(caption, question, this, act);
	}

	void AskToDelete()
	{
		const std::optional<std::string> path = FiosMakeSavegameName(this->text_buffer.text);
		// A name that makes no path, or one without a file, is refused before the player is asked
		// anything.
		if (!path.has_value() || !FileExists(*path)) {
			ShowErrorMessage(TXT_ERROR_CANT_DELETE_FILE, INVALID_STRING_ID, 0, 0);
			return;
		}
		this->asked_file = *path;
		this->Ask(TXT_SAVELOAD_DELETE, TXT_SAVELOAD_DELETE_QUESTION, [](Window *w, bool confirmed) {
			if (confirmed) static_cast<SaveLoadWindow *>(w)->Delete();
		});
	}

	void Delete()
	{
		if (!FiosDelete(std::filesystem::path(this->asked_file).filename())) {
			ShowErrorMessage(TXT_ERROR_CANT_DELETE_FILE, INVALID_STRING_ID, 0, 0);
			return;
		}
		this->ListFiles();
		// The box would otherwise go on showing the name of the deleted game; a scenario's name is
		// left as it was typed.
		if (this->mode == DIALOG_SAVE_GAME) this->SetName(GetNameToBeginWith(this->mode));
	}

	/** The player is only asked about another game's file. */
	void AskToSave()
	{
		const std::optional<std::string> path = FiosMakeSavegameName(this->text_buffer.text);
		if (!path.has_value()) {
			SetDParam(0, TXT_SAVELOAD_REASON_UNWRITABLE);
			ShowErrorMessage(TXT_ERROR_SAVE_FAILED, INVALID_STRING_ID, 0, 0, true);
			return;
		}
		// Set for both ways below, as Save takes the file from here and not from the box.
		this->asked_file = *path;
		if (!FileExists(*path) || _files_of_game.contains(*path)) return this->Save();
		this->Ask(TXT_SAVELOAD_SAVE, TXT_SAVELOAD_REPLACE_QUESTION, [](Window *w, bool confirmed) {
			if (confirmed) static_cast<SaveLoadWindow *>(w)->Save();
		});
	}

	void Save()
	{
		RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = this->asked_file}});
		if (_game_mode == GM_EDITOR) StartupEngines();
	}

	SaveLoadDialogMode mode;
	FileSorting sorting;
	FileToLoad chosen;
	std::string asked_file; ///< that is deleted or replaced, with its path
	std::string path;
	uint64_t free_space = 0;
	StringID free_space_text = TXT_SAVELOAD_DRIVE_UNREADABLE;
};

} // namespace

void ShowSaveLoadDialog(SaveLoadDialogMode mode, const std::string &name)
{
	if (!WaitTillSaved()) return; // if the player has named that file, this window is open for it again
	// The old window has to go first: its closing frees the shared list and ends the pause, and
	// would undo what the new window has just set up.
	DeleteWindowById(WCL_SAVELOAD, 0);
	OpenWindow<SaveLoadWindow>(mode, name);
}
