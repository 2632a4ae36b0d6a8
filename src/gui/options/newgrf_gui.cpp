/**
 * The add-ons of the next game, of the running one, or of a server.
 *
 * The window changes a copy. That of the next game takes its place at once, and the title screen shows it when the
 * window closes; a running game only changes when the player says so, and confirms it.
 */
#include "gui/options/newgrf_gui.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/content.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/newgrf.h"
#include "command/gamelog.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/network/network_gui.h"
#include "gui/options/newgrf_picker.h"
#include "network/network_func.h"
#include "newgrf/grf_presets.h"
#include "newgrf/reload.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "video/frame.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/error.h"
#include "window/query.h"
#include "worldgen/reset.h"

using namespace widgets;

namespace {

enum NewGRFWidgets {
	NGW_PRESET_LIST,
	NGW_PRESET_SAVE,
	NGW_PRESET_DELETE,
	NGW_ADD,
	NGW_REMOVE,
	NGW_MOVE_UP,
	NGW_MOVE_DOWN,
	NGW_FILE_LIST,
	NGW_SCROLLBAR,
	NGW_INFO,
	NGW_SET_PARAMETERS,
	NGW_TOGGLE_PALETTE,
	NGW_APPLY,
	NGW_CONTENT,
};

constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};
constexpr Padding AROUND{2, 10, 2, 10};

constexpr Widgets _nested_newgrf_widgets{
	COLOUR_MAUVE,
	Row{CloseBox{}, Caption{TXT_NEWGRF_WINDOW_CAPTION}},
	Panel{Row{
		COLOUR_YELLOW,
		AROUND,
		Dropdown{NGW_PRESET_LIST, TXT_COMMON_RAW_TEXT, TXT_NEWGRF_TIP_PRESET, WIDE, WIDER},
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{NGW_PRESET_SAVE, TXT_NEWGRF_BUTTON_PRESET_SAVE, TXT_NEWGRF_TIP_PRESET_SAVE, WIDE},
			PushTextButton{NGW_PRESET_DELETE, TXT_NEWGRF_BUTTON_PRESET_DELETE, TXT_NEWGRF_TIP_PRESET_DELETE, WIDE},
		},
	}},
	Panel{Row{
		COLOUR_YELLOW,
		NCF_EQUAL_SIZE,
		AROUND,
		PushTextButton{NGW_ADD, TXT_NEWGRF_BUTTON_ADD, TXT_NEWGRF_TIP_ADD, WIDE, WIDER},
		PushTextButton{NGW_REMOVE, TXT_NEWGRF_BUTTON_REMOVE, TXT_NEWGRF_TIP_REMOVE, WIDE, WIDER},
		PushTextButton{NGW_MOVE_UP, TXT_COMMON_BUTTON_MOVE_UP, TXT_NEWGRF_TIP_MOVE_UP, WIDE, WIDER},
		PushTextButton{NGW_MOVE_DOWN, TXT_COMMON_BUTTON_MOVE_DOWN, TXT_NEWGRF_TIP_MOVE_DOWN, WIDE, WIDER},
	}},
	Row{Panel{NGW_FILE_LIST, Rows{7}}, VScrollbar{NGW_SCROLLBAR}},
	Panel{NGW_INFO, TextLines{10, 4}, WIDE, WIDER},
	Row{
		NCF_EQUAL_SIZE,
		PushTextButton{NGW_SET_PARAMETERS, TXT_NEWGRF_BUTTON_PARAMETERS, TXT_NEWGRF_TIP_PARAMETERS, WIDE, WIDER},
		PushTextButton{NGW_TOGGLE_PALETTE, TXT_NEWGRF_BUTTON_PALETTE, TXT_NEWGRF_TIP_PALETTE, WIDE, WIDER},
		PushTextButton{NGW_APPLY, TXT_NEWGRF_BUTTON_APPLY, TXT_NEWGRF_TIP_APPLY, WIDE, WIDER},
	},
	Row{PushTextButton{NGW_CONTENT, TXT_MENU_INTRO_CONTENT, TXT_MENU_INTRO_TIP_CONTENT, WIDE, WIDER}, ResizeBox{}},
};

constexpr WindowDesc _newgrf_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 300,
	.default_height = 263,
	.cls = WCL_OPTIONS_DIALOG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_newgrf_widgets,
};

// Cannot be an index into the presets. In the dropdown the same value stands for the line that
// empties the list.
constexpr int NO_PRESET = -1;

bool IsMissing(const GRFConfig &config) { return config.status == GRF_STATUS_NOT_FOUND; }
bool IsReplaced(const GRFConfig &config) { return (config.flags & GRF_FLAG_COMPATIBLE) != 0; }

/** Green: it works; blue: it will be loaded; red: it is missing or switched off. */
Colours GetStatusColour(const GRFConfig &config)
{
	// The order of the tests decides. An add-on that failed is red even if it is static, and one
	// that was replaced is orange even when it is activated, so green is left for the exact file
	// that runs.
	if (IsMissing(config) || config.status == GRF_STATUS_DISABLED) return COLOUR_RED;
	if ((config.flags & GRF_FLAG_STATIC) != 0) return COLOUR_GREY;
	if (IsReplaced(config)) return COLOUR_ORANGE;
	return config.status == GRF_STATUS_ACTIVATED ? COLOUR_GREEN : COLOUR_BLUE;
}

/** What a player would look for to have the very files of a list. */
std::vector<ContentInfo> GetWantedContent(const GRFConfigList &list)
{
	constexpr size_t NAME_LENGTH = 32;
	std::vector<ContentInfo> wanted;
	for (const auto &config : list) {
		// Replaced ones are wanted, too: they work, but with another file than the list asks for.
		if (!IsMissing(*config) && !IsReplaced(*config)) continue;
		ContentInfo &content = wanted.emplace_back();
		content.type = CONTENT_NEWGRF;
		content.state = ContentInfo::STATE_UNAVAILABLE;
		content.name = config->name.empty() ? config->filename : config->name;
		Utf8TrimString(content.name, NAME_LENGTH);
		// The number is passed on with its bytes reversed, the same way ShowNewGRFInfo writes it:
		// 0x01020304 becomes 0x04030201.
		content.unique_id = ByteSwap(config->grfid);
		content.md5sum = config->md5sum;
		// For a replaced add-on the gamelog is asked for the checksum of the original file,
		// because that one is sought and not the compatible file in its place.
		if (IsReplaced(*config)) GamelogGetOriginalGRFMD5Checksum(config->grfid, content.md5sum);
	}
	return wanted;
}

/** What a player types or pastes may have blanks and commas wherever he likes. */
std::string PartBySingleBlanks(const std::string &numbers)
{
	std::string parted;
	for (const char c : numbers) {
		// "1,, 2 ,3" becomes "1 2 3": the first separator after a number is kept as a blank, the
		// others are dropped, and so are those before the first number. One blank may remain at
		// the end.
		if (c != ' ' && c != ',') {
			parted += c;
		} else if (!parted.empty() && parted.back() != ' ') {
			parted += ' ';
		}
	}
	return parted;
}

/** An add-on is known by its number, of which a list holds only one. */
struct NewGRFWindow : ChoiceWindow<std::vector<uint32_t>> {
	NewGRFWindow(
		const WindowDesc &desc, bool editable, bool show_parameters, bool apply_to_game, GRFConfigList &target_list)
		: editable(editable), show_parameters(show_parameters), apply_to_game(apply_to_game), target_list(target_list)
	{
		// The copy comes first because OnInvalidateData reads it, and the widgets must exist
		// before that call, which sets their states.
		this->CopyTarget();
		this->CreateNestedTree(desc);
		this->OnInvalidateData(0);
		this->FinishInitNested(desc);
	}

	/** Something was picked, or downloaded. */
	void OnInvalidateData(int message) override
	{
		// The picker has already put the add-on into working_list. ListChanged invalidates the
		// window in turn, and that second call does the rebuilding below.
		if (message == NEWGRF_WAS_PICKED) return this->ListChanged();
		if (message == NEWGRF_WAS_DOWNLOADED) this->FindDownloaded();
		this->list.clear();
		for (const auto &config : this->working_list) this->list.push_back(config->grfid);
		this->UpdateList();
		this->ShowWhatIsPossible();
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		constexpr int ICON_HEIGHT = 10;
		switch (widget) {
			// A line must hold both the icons and the text, plus one pixel between lines: letters
			// 6 high give 11, letters 14 high give 15.
			case NGW_FILE_LIST: resize->height = std::max(ICON_HEIGHT, GetCharacterHeight(FS_NORMAL)) + 1; break;
			case NGW_PRESET_LIST:
				for (const std::string &preset : this->presets) {
					SetDParamStr(0, preset);
					MakeRoomFor(size, padding, TXT_COMMON_RAW_TEXT);
				}
				MakeRoomFor(size, padding, TXT_NEWGRF_PRESET_NONE);
				break;
			case NGW_CONTENT:
				// ShowWhatIsPossible swaps the text of this button, so there must be room for
				// both.
				MakeRoomFor(size, padding, {TXT_MENU_INTRO_CONTENT, TXT_NEWGRF_BUTTON_FIND_MISSING});
				break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		// Without a preset the dropdown shows a text that needs no parameter, and NO_PRESET must
		// not be used as an index.
		if (widget == NGW_PRESET_LIST && this->preset_index != NO_PRESET)
			SetDParamStr(0, this->presets[this->preset_index]);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const GRFConfig &config = *this->working_list[row];
		const int icon_y = SharpRow(r.top + 1);
		const int status_x = SharpColumn(r.TakeStart(15).left);
		DrawSprite(SPR_COLOUR_SQUARE, SPR_MAP_COMPANY + GetStatusColour(config), status_x, icon_y);
		// The warning takes its column only if there is an error, so the name of such an add-on
		// begins further in than the others.
		if (config.error) DrawSprite(SPR_WARNING, 0, SharpColumn(r.TakeStart(15).left), icon_y);
		SetDParamStr(0, config.name.empty() ? config.filename : config.name);
		DrawString(r, TXT_COMMON_RAW_TEXT, MarkRow(r, config.grfid == this->chosen));
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// GetChosen needs a chosen row, hence the test before it.
		if (widget == NGW_INFO && this->chosen) ShowNewGRFInfo(r, this->GetChosen(), this->show_parameters);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case NGW_PRESET_LIST: this->ShowPresets(); break;
			case NGW_PRESET_SAVE: this->Ask(widget, TXT_COMMON_EMPTY, TXT_NEWGRF_QUERY_PRESET_CAPTION); break;
			case NGW_PRESET_DELETE:
				// ShowWhatIsPossible disables this button while preset_index is NO_PRESET, so that
				// the index is valid here.
				if (!DeleteGRFPresetFromConfig(this->presets[this->preset_index])) ShowThatPresetsStay();
				this->ReadPresets("");
				break;
			// The picker gets working_list itself, not a copy, and appends to it;
			// NEWGRF_WAS_PICKED then tells this window.
			case NGW_ADD: ShowNewGRFPicker(this, this->working_list); break;
			case NGW_REMOVE: this->Remove(); break;
			case NGW_MOVE_UP: this->Move(-1); break;
			case NGW_MOVE_DOWN: this->Move(1); break;
			case NGW_SET_PARAMETERS: this->OnDoubleClick(); break;
			case NGW_TOGGLE_PALETTE:
				this->GetChosen().windows_palette = !this->GetChosen().windows_palette;
				this->ListChanged();
				break;
			case NGW_APPLY:
				if (this->apply_to_game) {
					// The answer arrives later in NewGRFConfirmationCallback, which gets this
					// window back as its parent. Until then the running game keeps its list.
					ShowQuery(TXT_NEWGRF_APPLY_CAPTION, TXT_NEWGRF_APPLY_QUESTION, this, NewGRFConfirmationCallback);
				} else {
					this->ShowOnTitleScreen();
				}
				break;
			case NGW_CONTENT: this->FindOnline(); break;
			default: break;
		}
	}

	/** A preset, or an empty list. */
	void OnDropdownSelect(int, int value) override
	{
		this->working_list = value == NO_PRESET ? GRFConfigList() : LoadGRFPresetFromConfig(this->presets[value]);
		this->ListChanged();
		// ListChanged forgets the preset, so the new one can only be set after it. The buttons
		// were brought up to date in between, without a preset, and therefore need it once more.
		this->preset_index = value;
		this->ShowWhatIsPossible();
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// No value means that the player cancelled; an empty answer is still an answer and takes
		// effect.
		if (!answer) return;
		if (this->query_button == NGW_PRESET_SAVE) {
			if (!SaveGRFPresetToConfig(*answer, this->working_list)) ShowThatPresetsStay();
			this->ReadPresets(*answer);
		} else if (this->chosen) {
			SetGRFParameters(this->GetChosen(), PartBySingleBlanks(*answer));
			this->ListChanged();
		}
	}

protected:
	void OnChoice() override
	{
		DeleteWindowById(WCL_QUERY_STRING, 0); // it asks for the parameters of another one
		this->ShowWhatIsPossible();
	}

	void OnDoubleClick() override
	{
		// A double click on a line does not go through the button, so whether parameters may be
		// changed has to be checked here.
		if (this->IsWidgetDisabled(NGW_SET_PARAMETERS)) return;
		SetDParamStr(0, GRFBuildParamList(this->GetChosen()));
		this->Ask(NGW_SET_PARAMETERS, TXT_COMMON_RAW_TEXT, TXT_NEWGRF_QUERY_PARAMETERS_CAPTION);
	}

	void OnClose() override
	{
		// When another mode is requested or the program ends, the title screen is about to go, and
		// loading the files for it would be wasted time.
		const bool is_seen = RequestedSwitch().mode == SWITCH_NONE && !_exit_game;
		if (this->is_title_old && is_seen) LoadForTitleScreen();
	}

private:
	// There must be a chosen add-on: without one the row is negative and no index. Callers check
	// the choice or rely on their button being disabled.
	GRFConfig &GetChosen() const { return *this->working_list[this->GetChosenRow()]; }

	void CopyTarget()
	{
		CopyGRFConfigList(this->working_list, this->target_list, false);
		// In the other cases the target itself is taken as it is, with its status and errors.
		if (!this->editable || this->apply_to_game) return;
		/* What became of them when the title screen loaded them. */
		for (const auto &config : this->working_list) {
			const GRFConfig *loaded = GetGRFConfig(config->grfid);
			// The loaded add-on may have the same number and yet be another file. Its status and
			// error say nothing about the one in the list then.
			if (loaded == nullptr || loaded->md5sum != config->md5sum) continue;
			config->status = loaded->status;
			config->error = loaded->error;
		}
	}

	void ShowWhatIsPossible()
	{
		const int row = this->GetChosenRow();
		// False also when nothing is chosen. The tests below put it first, so that
		// working_list[row] is not reached with a negative row.
		const bool can_change = this->editable && row >= 0;
		const int last = static_cast<int>(this->working_list.size()) - 1;
		const bool is_missing = std::ranges::any_of(this->working_list, [](const auto &c) { return IsMissing(*c); });
		const bool is_replaced = std::ranges::any_of(this->working_list, [](const auto &c) { return IsReplaced(*c); });

		this->SetWidgetsDisabledState(!this->editable, NGW_PRESET_LIST, NGW_ADD, NGW_APPLY);
		this->SetWidgetDisabledState(NGW_REMOVE, !can_change || this->working_list[row]->IsQuarvexBaseGRF());
		this->SetWidgetDisabledState(NGW_MOVE_UP, !can_change || row == 0);
		// With three add-ons last is 2, so the one in row 2 cannot go down. Move relies on this
		// and on the test for row 0, as it does not check its bounds.
		this->SetWidgetDisabledState(NGW_MOVE_DOWN, !can_change || row == last);
		this->SetWidgetDisabledState(NGW_SET_PARAMETERS, !can_change || !this->show_parameters);
		this->SetWidgetDisabledState(NGW_TOGGLE_PALETTE, !can_change);
		this->SetWidgetDisabledState(NGW_PRESET_SAVE, is_missing);
		this->SetWidgetDisabledState(NGW_PRESET_DELETE, this->preset_index == NO_PRESET);

		auto *content = this->GetWidget<NWidgetCore>(NGW_CONTENT);
		if (is_missing || is_replaced) {
			content->SetDataTip(TXT_NEWGRF_BUTTON_FIND_MISSING, TXT_NEWGRF_TIP_FIND_MISSING);
		} else {
			content->SetDataTip(TXT_MENU_INTRO_CONTENT, TXT_MENU_INTRO_TIP_CONTENT);
		}
		// Must fit SetStringParameters, which sets the name only if there is a preset.
		this->GetWidget<NWidgetCore>(NGW_PRESET_LIST)->data =
			this->preset_index == NO_PRESET ? TXT_NEWGRF_PRESET_NONE : TXT_COMMON_RAW_TEXT;
		this->SetDirty();
	}

	/** By the player, who may begin the next game before he closes the window. */
	void ListChanged()
	{
		// A changed list is no longer the preset it came from.
		this->preset_index = NO_PRESET;
		// For a running game target_list stays untouched until the player has confirmed; otherwise
		// it follows at once.
		if (!this->apply_to_game) {
			CopyGRFConfigList(this->target_list, this->working_list, true);
			this->is_title_old = true;
		}
		this->InvalidateData();
	}

	void Remove()
	{
		const int row = this->GetChosenRow();
		this->working_list.erase(this->working_list.begin() + row);
		this->ListChanged();
		// The add-on that moved up into the gap is chosen next, or the new last one. With four
		// add-ons, removing row 1 chooses row 1 again; removing row 3 leaves three, and the
		// smaller of 3 and 2 is row 2. For an empty list size() - 1 would wrap round, so it is
		// left out.
		if (!this->list.empty()) this->Choose(this->list[std::min<size_t>(row, this->list.size() - 1)]);
	}

	void Move(int step)
	{
		const int row = this->GetChosenRow();
		// The choice needs no change, since it is the number of the add-on; the list only has to
		// scroll after it.
		std::swap(this->working_list[row], this->working_list[row + step]);
		this->ListChanged();
		this->ScrollToChoice();
	}

	/* Presets. */

	static void ShowThatPresetsStay()
	{
		ShowErrorMessage(TXT_CONTENT_ERROR_NOT_WRITTEN, INVALID_STRING_ID, 0, 0, true);
	}

	void ReadPresets(const std::string &used)
	{
		this->presets = GetGRFPresetList();
		const auto found = std::ranges::find(this->presets, used);
		// The place of a preset may change when one is saved or deleted, so it is looked up by
		// name. If the name is not there, for instance because saving failed, no preset is shown.
		this->preset_index = found != this->presets.end() ? static_cast<int>(found - this->presets.begin()) : NO_PRESET;
		this->ShowWhatIsPossible();
		this->ReInit(); // for the name that is shown now
	}

	void ShowPresets()
	{
		DropDownList items;
		items.push_back(std::make_unique<DropDownListStringItem>(TXT_NEWGRF_PRESET_NONE, NO_PRESET));
		// The value of a line is its index in presets, which OnDropdownSelect uses to load it. The
		// presets must not be read again in between, or the index could mean another one.
		for (size_t i = 0; i < this->presets.size(); i++) {
			items.push_back(std::make_unique<DropDownListCharStringItem>(this->presets[i], static_cast<int>(i)));
		}
		ShowDropDownList(this, std::move(items), this->preset_index, NGW_PRESET_LIST);
	}

	void Ask(int widget, StringID text, StringID caption)
	{
		constexpr uint16_t PRESET_SIZE = 32;
		// Enough for the greatest number of parameters, each as long as the longest 32-bit number,
		// which takes 11 characters, and a blank: 12 times MAX_GRF_PARAMS.
		constexpr uint16_t PARAMETERS_SIZE = MAX_GRF_PARAMS * std::string_view("-2147483648 ").size();
		// Both questions are answered in the same OnQueryTextFinished, which tells them apart by
		// this.
		this->query_button = widget;
		if (widget == NGW_PRESET_SAVE) {
			ShowQueryString(text, caption, PRESET_SIZE, 100, this);
		} else {
			ShowQueryString(text, caption, PARAMETERS_SIZE, 0, this, CS_NUMERAL_SPACE);
		}
	}

	/* Taking effect. */

	static void LoadForTitleScreen()
	{
		// The list in use has to be set before the reload, which would otherwise load the old one
		// again.
		ResetGRFConfig(false);
		ReloadNewGRFData();
	}

	void ShowOnTitleScreen()
	{
		// Spares OnClose from loading the same list a second time.
		this->is_title_old = false;
		LoadForTitleScreen();
		// Loading has settled the status and errors, which are fetched for display here. No change
		// is lost, as ListChanged has already put the list into the target.
		this->CopyTarget();
		this->InvalidateData();
	}

	static void NewGRFConfirmationCallback(Window *parent, bool confirmed)
	{
		if (!confirmed) return;
		auto &w = static_cast<NewGRFWindow &>(*parent);
		GamelogStartAction(GLAT_GRF);
		// Has to come before the copy, while the old list can still be compared with the new one.
		// The reload stays inside the same gamelog action.
		GamelogGRFUpdate(_grfconfig, w.working_list);
		CopyGRFConfigList(w.target_list, w.working_list, false);
		ReloadNewGRFData();
		GamelogStopAction();
		// Brings back what the reload found out about the add-ons, so that the lines get their new
		// colours.
		w.CopyTarget();
		w.InvalidateData();
	}

	/* Online. */

	void FindOnline()
	{
		std::vector<ContentInfo> wanted = GetWantedContent(this->working_list);
		// Without anything to look for, or without a network, the general list of add-ons is
		// opened.
		if (wanted.empty() || !_network_available) return ShowOnlineContent(CONTENT_NEWGRF);
		ShowNetworkContentListWindow(std::move(wanted));
	}

	void FindDownloaded()
	{
		for (const auto &config : this->working_list) {
			// Number and checksum must both match, so another version of the same add-on does not
			// count as the missing one.
			const GRFConfig *found = IsMissing(*config) ? FindGRFConfig(config->grfid, &config->md5sum) : nullptr;
			if (found == nullptr) continue;
			config->filename = found->filename;
			config->name = found->name;
			config->info = found->info;
			// No longer counts as missing: the square loses its red, and the list can be saved as
			// a preset if nothing else is missing.
			config->status = GRF_STATUS_UNKNOWN;
		}
	}

	const bool editable;
	const bool show_parameters;
	const bool apply_to_game; ///< the running one, after a question
	// Belongs to the caller and has to live as long as the window, which writes to it after
	// changes.
	GRFConfigList &target_list;
	GRFConfigList working_list;
	// Read before the body of the constructor runs, so the names are there when the dropdown is
	// measured.
	std::vector<std::string> presets = GetGRFPresetList();
	int preset_index = NO_PRESET;       ///< that the list is
	int query_button = NGW_PRESET_LIST; ///< the button whose question is open
	bool is_title_old = false;          ///< the title screen shows what was chosen before
};

} // namespace

void ShowNewGRFSettings(bool editable, bool show_params, bool exec_changes, GRFConfigList &config)
{
	// An open window is closed first, and its OnClose may load the title screen anew before the
	// next window copies its list.
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<NewGRFWindow>(_newgrf_desc, editable, show_params, exec_changes, config);
}

void ShowNewGRFError()
{
	for (const auto &config : _grfconfig) {
		if (!config->error || config->error->severity != TXT_NEWGRF_FATAL) continue;
		// Made before the parameters are set below, since GetNewGRFErrorText uses the same ones
		// and would overwrite them.
		const std::string text = GetNewGRFErrorText(*config);
		SetDParam(0, TXT_COMMON_RAW_TEXT);
		SetDParamComposed(1, text);
		// Ends the loop: only the first fatal error is shown, even if several add-ons have one.
		return ShowErrorMessage(TXT_NEWGRF_FATAL_ERROR, INVALID_STRING_ID, 0, 0, true);
	}
}
