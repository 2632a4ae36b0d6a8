/**
 * Who plays the companies of the next game: how many computer players there are, the script of each, and its settings.
 *
 * The windows keep nothing of their own: what the player changes is the company's choice at once. The settings of a
 * running script are those of the running game.
 */
#include "gui/options/ai_gui.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "ai/ai.h"
#include "ai/ai_config.h"
#include "catalogue/texts/ai.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/setting.h"
#include "command/setting_cmd.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/map/info_lines.h"
#include "network/content_type.h"
#include "settings/changed.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/query.h"

using namespace widgets;

namespace {

// Only the horizontal part is set, so widgets with these share out spare width and keep their
// height.
constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};

/* Rows of the lists, high enough for the steps in which the keys move the pointer. */
uint32_t GetRowHeight() { return GetCharacterHeight(FS_NORMAL) + 4; }
// A row is 4 higher than its text: 3 of that lie above the text and 1 below. Both numbers must
// change together.
constexpr int ABOVE_TEXT = 3;

/* ---- The companies ---- */

enum AIConfigWidgets {
	W_FEWER,
	W_MORE,
	W_NUMBER,
	W_SLOTS,
	W_SLOTS_SCROLLBAR,
	W_MOVE_UP,
	W_MOVE_DOWN,
	W_CHOOSE,
	W_CONFIGURE,
	W_CLOSE,
	W_CONTENT,
};

constexpr MinSize BUTTON{93, 12};

constexpr Widgets _nested_ai_config_widgets{
	COLOUR_MAUVE,
	Row{CloseBox{}, Caption{TXT_AI_CONFIG_CAPTION}},
	Panel{
		Column{
			COLOUR_YELLOW,
			Spacing{4, 4, 4},
			Row{
				Spacing{10, 0, 10},
				ArrowButton{W_FEWER, ARROW_DECREASE},
				ArrowButton{W_MORE, ARROW_INCREASE},
				Spacer{MinSize{6, 0}},
				PlainText{W_NUMBER, TXT_AI_CONFIG_NUMBER, WIDE},
			},
			Row{
				NCF_EQUAL_SIZE,
				Spacing{10, 0, 10},
				PushTextButton{W_MOVE_UP, TXT_COMMON_BUTTON_MOVE_UP, TXT_AI_CONFIG_TIP_MOVE_UP, WIDE},
				PushTextButton{W_MOVE_DOWN, TXT_COMMON_BUTTON_MOVE_DOWN, TXT_AI_CONFIG_TIP_MOVE_DOWN, WIDE},
			},
		},
	},
	Row{Matrix{W_SLOTS, Rows{8}, MinSize{288, 0}, Resize{0, 0}}, VScrollbar{W_SLOTS_SCROLLBAR}},
	Panel{
		Column{
			COLOUR_YELLOW,
			Spacing{6, 4, 6},
			Row{
				NCF_EQUAL_SIZE,
				Spacing{5, 0, 5},
				PushTextButton{W_CHOOSE, TXT_AI_CONFIG_BUTTON_SELECT, TXT_AI_CONFIG_TIP_SELECT, BUTTON, WIDE},
				PushTextButton{W_CONFIGURE, TXT_AI_CONFIG_BUTTON_CONFIGURE, TXT_AI_TIP_CONFIGURE, BUTTON, WIDE},
				PushTextButton{W_CLOSE, TXT_COMMON_OK, TXT_COMMON_TIP_CLOSE_BOX, BUTTON, WIDE},
			},
			Row{
				Spacing{5, 0, 5},
				PushTextButton{W_CONTENT, TXT_MENU_INTRO_CONTENT, TXT_MENU_INTRO_TIP_CONTENT, BUTTON, WIDE},
			},
		},
	},
};

constexpr WindowDesc _ai_config_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_OPTIONS_DIALOG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_ai_config_widgets,
};

/** The player's own company; all others may be played by scripts. */
constexpr int HUMAN_SLOT = 0;
// Lies below every row, so it never counts as past the last player, and no row is drawn as chosen.
constexpr int NO_SLOT = -1;

// One row for each company. Every change ends in InvalidateData, and OnInvalidateData decides
// which buttons work. SetNumber and Move do not check ranges themselves: the disabled buttons keep
// them within bounds.
struct AIConfigWindow : Window {
	explicit AIConfigWindow(const WindowDesc &desc)
	{
		// All companies have a row, also those that will not play, so the count never changes with
		// the number of computer players.
		this->vscroll.SetCount(MAX_COMPANIES);
		this->CreateNestedTree(desc);
		// Disables widgets, so the tree must have been created before.
		this->OnInvalidateData(0);
		this->FinishInitNested(desc);
	}

	void OnInvalidateData(int) override
	{
		// The player holds row 0, so the number of computer players is also the last row that
		// plays. With 3 of them, rows 1 to 3 play. If row 3 is chosen and the number falls to 2,
		// the choice is dropped, because its script would not play.
		const int last = GetNumber();
		if (this->slot > last) this->slot = NO_SLOT;
		const bool has_slot = this->slot != NO_SLOT;
		this->SetWidgetDisabledState(W_FEWER, last == 0);
		// One company is the player's own, which leaves MAX_COMPANIES - 1 for scripts.
		this->SetWidgetDisabledState(W_MORE, last == MAX_COMPANIES - 1);
		this->SetWidgetsDisabledState(!has_slot, W_CHOOSE, W_CONFIGURE);
		// The row above the first computer player is the player's own, and its entry must not
		// change places with a script.
		this->SetWidgetDisabledState(W_MOVE_UP, !has_slot || this->slot == HUMAN_SLOT + 1);
		this->SetWidgetDisabledState(W_MOVE_DOWN, !has_slot || this->slot == last);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_NUMBER) SetDParam(0, GetNumber());
	}

	void UpdateWidgetSize(int widget, Dimension *, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget == W_SLOTS) resize->height = GetRowHeight();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		r.top += ABOVE_TEXT;
		// With 3 computer players, rows 1 to 3 are black, while row 0 and those from 4 on are
		// silver unless chosen. Silver rows still show the script they would have if the number
		// rose.
		const bool plays = row != HUMAN_SLOT && row <= GetNumber();
		const TextColour colour = row == this->slot ? MarkRow(r, true) : plays ? TC_BLACK : TC_SILVER;
		// Names the settings of the next game explicitly, as the rows show these even while
		// another game runs. No info means that no script was picked, which is shown as a random
		// one.
		const AIInfoPtr &script = AIConfig::GetConfig(static_cast<CompanyID>(row), SETTING_SOURCE_NEWGAME).GetInfo();
		if (script != nullptr) {
			SetDParamStr(0, script->name);
			DrawString(r, TXT_COMMON_RAW_TEXT, colour);
		} else {
			DrawString(r, row == HUMAN_SLOT ? TXT_AI_HUMAN_PLAYER : TXT_AI_RANDOM, colour);
		}
	}

	void OnRowClick(int, int row, int click_count, int) override
	{
		// The player's own row cannot be chosen; a click on it clears the choice.
		this->slot = row == HUMAN_SLOT ? NO_SLOT : row;
		this->InvalidateData();
		// Asked after the refresh, since OnInvalidateData drops a row that does not play. With 3
		// computer players, a double click on row 5 opens nothing.
		if (click_count > 1 && this->slot != NO_SLOT) this->OnClick({}, W_CHOOSE, 1);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_FEWER: this->SetNumber(GetNumber() - 1); break;
			case W_MORE: this->SetNumber(GetNumber() + 1); break;
			case W_MOVE_UP: this->Move(-1); break;
			case W_MOVE_DOWN: this->Move(1); break;
			case W_CHOOSE: ShowAIListWindow(static_cast<CompanyID>(this->slot)); break;
			case W_CONFIGURE: ShowAISettingsWindow(static_cast<CompanyID>(this->slot)); break;
			case W_CLOSE: this->Close(); break;
			case W_CONTENT: ShowOnlineContent(CONTENT_AI); break;
			default: break;
		}
	}

protected:
	void OnClose() override
	{
		// Both windows work on a company chosen here, so they do not outlive this one.
		DeleteWindowByClass(WCL_AI_LIST);
		DeleteWindowByClass(WCL_AI_SETTINGS);
	}

private:
	static int GetNumber() { return _settings_newgame.difficulty.max_no_competitors; }

	// The setting is changed through the settings code, which wants an index and not a name;
	// GetSettingFromName puts that index into row. OnInvalidateData then adapts the buttons and
	// the choice to the new number.
	void SetNumber(int number)
	{
		int row = 0;
		GetSettingFromName("difficulty.max_no_competitors", &row);
		SetSettingValue(row, number);
		this->InvalidateData();
	}

	/** The script changes places with the next one, or the one before. */
	void Move(int step)
	{
		// The step is -1 or 1, and the disabled buttons keep both places between 1 and the last
		// player. From slot 2, a step of -1 exchanges entries 2 and 1 and leaves slot at 1, where
		// moving up is disabled.
		auto &scripts = _settings_newgame.ai_config;
		std::swap(scripts[this->slot], scripts[this->slot + step]);
		this->slot += step;
		// The choice follows the script to its new place, so the list scrolls along and repeated
		// clicks carry the same script further.
		this->vscroll.ScrollTowards(this->slot);
		DeleteWindowByClass(WCL_AI_LIST); // they show what was here before
		DeleteWindowByClass(WCL_AI_SETTINGS);
		this->InvalidateData();
	}

	int slot = NO_SLOT; ///< chosen
};

/* ---- The scripts ---- */

enum AIListWidgets { W_SCRIPTS, W_SCRIPTS_SCROLLBAR, W_ABOUT, W_ACCEPT, W_CANCEL };

constexpr Widgets _nested_ai_list_widgets{
	COLOUR_MAUVE,
	Row{CloseBox{}, Caption{TXT_AI_LIST_CAPTION}},
	Row{Matrix{W_SCRIPTS, Rows{5}, MinSize{188, 0}}, VScrollbar{W_SCRIPTS_SCROLLBAR}},
	Panel{W_ABOUT, TextLines{8, 2}, WIDE, WIDER},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_ACCEPT, TXT_COMMON_OK, TXT_AI_LIST_TIP_ACCEPT, WIDE, WIDER},
			PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, TXT_AI_LIST_TIP_CANCEL, WIDE, WIDER},
		},
		ResizeBox{},
	},
};

constexpr WindowDesc _ai_list_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 200,
	.default_height = 234,
	.cls = WCL_AI_LIST,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_ai_list_widgets,
};

/** The first row, which is no script, leaves the choice to chance. */
struct AIListWindow : ChoiceWindow<std::vector<AIInfoPtr>> {
	// The present script is chosen before the list is filled; otherwise OnInvalidateData would
	// find no choice and take the random row. The list in turn must be filled before InitNested,
	// because the size of the description panel depends on the scripts in it.
	AIListWindow(const WindowDesc &desc, CompanyID slot) : slot(slot)
	{
		this->chosen = AIConfig::GetConfig(slot).GetInfo();
		this->OnInvalidateData(0);
		this->InitNested(desc);
		this->ScrollToChoice();
	}

	/** Others are installed now. */
	void OnInvalidateData(int) override
	{
		// Row 0 is a null pointer and stands for a random script. Code that walks the list must
		// therefore expect null.
		this->list = {nullptr};
		for (const auto &[name, script] : AI::GetUniqueInfoList()) this->list.push_back(script);
		this->UpdateList();
		// DrawWidget and OnDoubleClick read the choice without asking whether there is one. This
		// line keeps that true when the list is built anew: without a choice, the random row is
		// taken.
		if (!this->chosen) this->Choose(nullptr);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget == W_SCRIPTS) resize->height = GetRowHeight();
		if (widget != W_ABOUT) return;
		// The panel gets room for the longest description at a fixed width, so it need not grow
		// when another script is chosen. If two scripts need 120 and 400, the height becomes
		// MAX_ABOUT_HEIGHT, 250.
		size->width = ABOUT_WIDTH;
		for (const AIInfoPtr &script : this->list) {
			if (script == nullptr) continue;
			const uint32_t height = GetInfoHeight(Describe(*script), ABOUT_WIDTH);
			size->height = std::max(size->height, std::min(height, MAX_ABOUT_HEIGHT));
		}
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		r.top += ABOVE_TEXT;
		const AIInfoPtr &script = this->list[row];
		// Pointers are compared, so a null choice marks the random row without a case of its own.
		const TextColour colour = MarkRow(r, script == this->chosen);
		if (script != nullptr) SetDParamStr(0, script->name);
		DrawString(r, script != nullptr ? TXT_COMMON_RAW_TEXT : TXT_AI_RANDOM, colour);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// The choice holds a pointer that may be null: the first star takes the pointer, the
		// second the script. The random row has nothing to tell, and the panel stays empty.
		if (widget == W_ABOUT && *this->chosen != nullptr) DrawInfo(r, Describe(**this->chosen));
	}

	void OnClick(Point, int widget, int) override
	{
		// The button does just what a double click on a row does.
		if (widget == W_ACCEPT) return this->OnDoubleClick();
		if (widget == W_CANCEL) this->Close();
	}

protected:
	void OnDoubleClick() override
	{
		const AIInfoPtr &script = *this->chosen;
		AIConfig &config = AIConfig::GetConfig(this->slot);
		// An empty name takes the script away and so leaves the choice to chance. A real one is
		// given with its version, so that exactly the listed script is meant.
		script != nullptr ? config.ChangeAI(script->name, script->version) : config.ChangeAI("");
		DeleteWindowById(WCL_AI_SETTINGS, this->slot); // it shows those of another script
		// The window of companies reads the names while drawing, so a repaint is enough to show
		// the new one.
		SetWindowDirty(WCL_OPTIONS_DIALOG, 0);
		this->Close();
	}

private:
	static constexpr uint32_t ABOUT_WIDTH = 300;
	static constexpr uint32_t MAX_ABOUT_HEIGHT = 250; ///< the window stays on the screen

	/** What a script tells of itself. */
	static std::vector<InfoLine> Describe(const AIInfo &script)
	{
		constexpr int GAP = 2;
		std::vector<InfoLine> lines;
		// Turns the text into a string at once. Each line uses parameter 0 again, so a text
		// resolved later would show the value of a following line.
		const auto add = [&lines](StringID text) { lines.push_back({.text = GetString(text), .gap = GAP}); };
		SetDParamStr(0, script.author);
		add(TXT_AI_LIST_AUTHOR);
		SetDParam(0, script.version);
		add(TXT_AI_LIST_VERSION);
		SetDParamStr(0, script.url);
		if (!script.url.empty()) add(TXT_AI_LIST_URL);
		SetDParamStr(0, script.description);
		add(TXT_COMMON_RAW_TEXT_BLACK);
		return lines;
	}

	const CompanyID slot;
};

/* ---- The settings of a script ---- */

enum AISettingsWidgets { W_SETTINGS, W_SETTINGS_SCROLLBAR, W_DONE, W_RESET };

constexpr Widgets _nested_ai_settings_widgets{
	COLOUR_MAUVE,
	Row{CloseBox{}, Caption{TXT_AI_PARAMETERS_CAPTION}},
	Row{Matrix{W_SETTINGS, Rows{5}, MinSize{188, 0}}, VScrollbar{W_SETTINGS_SCROLLBAR}},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_DONE, TXT_COMMON_OK, TXT_COMMON_TIP_CLOSE_BOX, WIDE, WIDER},
			PushTextButton{W_RESET, TXT_AI_PARAMETERS_BUTTON_RESET, WIDE, WIDER},
		},
		ResizeBox{},
	},
};

constexpr WindowDesc _ai_settings_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 600,
	.default_height = 208,
	.cls = WCL_AI_SETTINGS,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_ai_settings_widgets,
};

constexpr int BUTTONS_HEIGHT = 11;

// One row for each setting that the script offers. Values are read from the company's AIConfig at
// every drawing and written back by Change at every click, so the button W_DONE has nothing to
// save and only closes.
struct AISettingsWindow : Window {
	AISettingsWindow(const WindowDesc &desc, CompanyID slot) : slot(slot)
	{
		// Counted once. This holds because the window is closed when its company gets another
		// script, in AIListWindow as well as in AIConfigWindow::Move.
		this->vscroll.SetCount(this->GetItems().size());
		this->CreateNestedTree(desc);
		// A reset would also touch settings that may not change during a game, so it is offered in
		// the menu only.
		this->SetWidgetDisabledState(W_RESET, _game_mode != GM_MENU);
		this->FinishInitNested(desc, slot);
	}

	void UpdateWidgetSize(int widget, Dimension *, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget == W_SETTINGS) resize->height = GetRowHeight();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const AIConfigItem &item = this->GetItems()[row];
		const int value = this->GetConfig().GetSetting(item.name);
		const bool editable = IsEditable(item);
		// Centres the buttons: in a row 14 high, (14 - 11) / 2 puts them 1 below its top.
		const int buttons_y = r.top + (r.Height() - BUTTONS_HEIGHT) / 2;
		const int buttons_x = r.TakeStart(SWITCH_WIDTH, 4).left;
		r.top += ABOVE_TEXT;
		if ((item.flags & AICONFIG_BOOLEAN) != 0) {
			DrawSwitch(buttons_x, buttons_y + 1, value != 0, editable);
		} else {
			// Besides settings that are locked, an arrow is disabled when the value already stands
			// at the limit it leads to.
			DrawArrowButtons(buttons_x, buttons_y, COLOUR_YELLOW,
				row == this->pressed_row ? this->pressed_arrow : ARROWS_RELEASED, editable && value > item.min_value,
				editable && value < item.max_value);
			// A value may have a name. Then the name replaces the number in parameter 0, and the
			// text must change to one that prints a string.
			const auto label = item.labels.find(value);
			SetDParam(0, value);
			if (label != item.labels.end()) SetDParamStr(0, label->second);
			const StringID text = label != item.labels.end() ? TXT_COMMON_RAW_TEXT : TXT_COMMON_PLAIN_NUMBER;
			const int width = std::max<int>(GetStringBoundingBox(text).width, LEAST_VALUE_WIDTH);
			DrawString(r.TakeStart(width, 5), text, TC_WHITE);
		}
		SetDParamStr(0, item.description);
		DrawString(r, TXT_COMMON_RAW_TEXT_BLACK);
	}

	/** A click beside the buttons lets the player type a number. */
	void OnRowClick(int, int row, int, int x) override
	{
		const AIConfigItem &item = this->GetItems()[row];
		if (!IsEditable(item)) return;
		const int value = this->GetConfig().GetSetting(item.name);
		if ((item.flags & AICONFIG_BOOLEAN) != 0) {
			if (x < SWITCH_WIDTH) this->Change(row, value == 0);
		} else if (x < SWITCH_WIDTH) {
			// The half nearer the beginning of the row lowers the value, the other raises it. In
			// languages written from right to left the raising arrow is drawn on the left, so the
			// pressed picture is swapped while the meaning of x stays.
			const bool up = x >= SWITCH_WIDTH / 2;
			this->pressed_row = row;
			this->pressed_arrow = up != IsRightToLeft() ? ARROWS_RIGHT_PRESSED : ARROWS_LEFT_PRESSED;
			this->flags |= WFL_TIMEOUT_MASK;
			// Reckoned in 64 bits, so a step beyond the range of int cannot overflow before Change
			// clamps it. With a value of 95, a step of 10 and a maximum of 100, the 105 becomes
			// 100.
			this->Change(row, int64_t{value} + (up ? item.step_size : -int64_t{item.step_size}));
		} else {
			constexpr uint16_t LONGEST_NUMBER = 12; // with its sign and an end
			// The answer comes later, in OnQueryTextFinished, which does not say what it belongs
			// to.
			this->typed_row = row;
			SetDParam(0, value);
			ShowQueryString(TXT_COMMON_PLAIN_NUMBER, TXT_SETTING_QUERY_CAPTION, LONGEST_NUMBER, 100, this, CS_NUMERAL);
		}
	}

	/** The arrow rises again. */
	void OnTimeout() override
	{
		this->pressed_row = -1;
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// A cancelled or empty answer leaves the value alone. Numbers too long for 64 bits end at
		// the limit of strtoll, and Change clamps them to the range of the setting.
		if (answer && !answer->empty()) this->Change(this->typed_row, std::strtoll(answer->c_str(), nullptr, 10));
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_DONE) return this->Close();
		if (widget != W_RESET) return;
		this->GetConfig().ResetSettings();
		this->SetDirty();
	}

private:
	static constexpr int LEAST_VALUE_WIDTH = 24; ///< the descriptions of small numbers stand below each other

	AIConfig &GetConfig() const { return AIConfig::GetConfig(this->slot); }
	const std::vector<AIConfigItem> &GetItems() const { return this->GetConfig().GetConfigList(); }

	static bool IsEditable(const AIConfigItem &item)
	{
		// In the menu everything may be set; in a game only what the script marks as changeable
		// there.
		return _game_mode == GM_MENU || (item.flags & AICONFIG_INGAME) != 0;
	}

	// Steps, switches and typed numbers all pass through here, so this is the one place that
	// clamps. Callers may hand over values outside the range.
	void Change(int row, int64_t value)
	{
		const AIConfigItem &item = this->GetItems()[row];
		this->GetConfig().SetSetting(item.name, item.Clamp(value));
		LeaveDifficultyLevel();
		this->SetDirty();
	}

	/** Only the level "custom" has settings of its own. A game has one level for all its players. */
	static void LeaveDifficultyLevel()
	{
		if (_game_mode == GM_MENU) {
			// In the menu this is left to DifficultyChange. In a game the level is a setting of
			// its own, written only if it is not custom yet, so further clicks do not set it
			// again.
			DifficultyChange(0);
		} else if (_settings_game.difficulty.diff_level != DIFFICULTY_LEVEL_CUSTOM) {
			int row = 0;
			GetSettingFromName("difficulty.diff_level", &row);
			SetSettingValue(row, DIFFICULTY_LEVEL_CUSTOM);
		}
	}

	const CompanyID slot;
	int typed_row = 0;    ///< its value is being typed
	int pressed_row = -1; ///< one of its arrows was clicked a moment ago
	ArrowButtons pressed_arrow = ARROWS_RELEASED;
};

} // namespace

void ShowAIConfigWindow()
{
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<AIConfigWindow>(_ai_config_desc);
}

void ShowAIListWindow(CompanyID slot)
{
	// One list at a time: a second one could be open for another company and leave unclear whose
	// script is being chosen.
	DeleteWindowByClass(WCL_AI_LIST);
	OpenWindow<AIListWindow>(_ai_list_desc, slot);
}

void ShowAISettingsWindow(CompanyID slot)
{
	// The list is closed too, since a choice made there could replace the script whose settings
	// are about to be shown.
	DeleteWindowByClass(WCL_AI_LIST);
	DeleteWindowByClass(WCL_AI_SETTINGS);
	OpenWindow<AISettingsWindow>(_ai_settings_desc, slot);
}
