/**
 * The difficulty of the game: a ready level, or each value by itself. The window changes a copy, which becomes the
 * game's when the player accepts it.
 */
#include <algorithm>

#include "ai/ai.h"
#include "catalogue/texts/ai.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/difficulty.h"
#include "command/clicked.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "company/economy.h"
#include "gfx/gfx_func.h"
#include "gui/company/highscore_gui.h"
#include "settings/difficulty.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Edits the difficulty on a private copy of the settings and hands the result on when the player
// accepts. The index of a setting in the table fixes the numbers of its three widgets, and
// OnClick, UpdateWidgetSize and SetStringParameters divide a widget number back into that index.
// Clicks change the copy, then ShowValues brings buttons and arrows in line with it. Accept passes
// on the level and the values that differ through SetSettingValue. The order of the numbers
// matters: the levels start at 0, and W_ROWS has to stay last.
enum GameDifficultyWidgets {
	W_EASY, ///< this and the next three in the order of the levels
	W_MEDIUM,
	W_HARD,
	W_CUSTOM,
	W_HIGHSCORES,
	W_ACCEPT,
	W_CANCEL,
	W_ROWS, ///< from here on three for each setting
};

// RW_END is the number of widgets in a row, by which widget numbers are multiplied and divided, so
// it has to stay last.
enum RowWidgets {
	RW_DECREASE,
	RW_INCREASE,
	RW_VALUE,
	RW_END,
};

/** The first rows of all settings are those of the difficulty; some are only left of old games. */
constexpr int DIFFICULTY_ROWS = OLD_DIFFICULTY_VALUES;

// Row 2 has its value at 7 + 2 * 3 + 2 = 15. Back again, (15 - 7) / 3 gives row 2 and (15 - 7) % 3
// gives RW_VALUE.
constexpr int GetRowWidget(int row, RowWidgets part) { return W_ROWS + row * RW_END + part; }

std::unique_ptr<NWidgetBase> MakeDifficultyOptionsWidgets(int *biggest_index)
{
	constexpr int GAP_BEFORE_TEXT = 5;
	constexpr int GAP_BETWEEN_ROWS = 2;
	auto column = std::make_unique<NWidgetVertical>();
	StringID label = TXT_DIFFICULTY_LABEL_COMPETITORS;
	for (int i = 0; i < DIFFICULTY_ROWS; i++) {
		// A row left out keeps its widget numbers unused, so the others still match the settings
		// table. The label does not move on for it, so the label texts have to follow each other
		// in the order of the current settings alone.
		if (!_settings[i].IsCurrent()) continue;
		auto row = std::make_unique<NWidgetHorizontal>();
		const auto add = [&](WidgetType type, RowWidgets part, uint32_t data) {
			auto widget = std::make_unique<NWidgetLeaf>(type, COLOUR_YELLOW, GetRowWidget(i, part), data);
			if (part == RW_VALUE) widget->SetFill(1, 0);
			row->Add(std::move(widget));
		};
		add(WGT_ARROW_BTN, RW_DECREASE, ARROW_DECREASE);
		add(WGT_ARROW_BTN, RW_INCREASE, ARROW_INCREASE);
		row->Add(std::make_unique<NWidgetSpacer>(GAP_BEFORE_TEXT, 0));
		add(WGT_PLAIN_TEXT, RW_VALUE, label++);
		column->Add(std::move(row));
		column->Add(std::make_unique<NWidgetSpacer>(0, GAP_BETWEEN_ROWS));
	}
	*biggest_index = GetRowWidget(DIFFICULTY_ROWS - 1, RW_VALUE);
	return column;
}

constexpr MinSize LEVEL_BUTTON{40, 12};
constexpr Fill WIDE{1, 0};

constexpr Widgets _nested_game_difficulty_widgets{
	COLOUR_MAUVE,
	Caption{TXT_DIFFICULTY_WINDOW_CAPTION},
	Panel{
		Spacer{MinSize{0, 2}},
		Row{
			NCF_EQUAL_SIZE,
			COLOUR_YELLOW,
			Spacing{10, 0, 10},
			TextButton{W_EASY, TXT_DIFFICULTY_LEVEL_EASY, LEVEL_BUTTON, WIDE},
			TextButton{W_MEDIUM, TXT_DIFFICULTY_LEVEL_MEDIUM, LEVEL_BUTTON, WIDE},
			TextButton{W_HARD, TXT_DIFFICULTY_LEVEL_HARD, LEVEL_BUTTON, WIDE},
			TextButton{W_CUSTOM, TXT_DIFFICULTY_LEVEL_CUSTOM, LEVEL_BUTTON, WIDE},
		},
		Row{
			Spacing{10, 0, 10},
			PushTextButton{COLOUR_GREEN, W_HIGHSCORES, TXT_DIFFICULTY_WINDOW_BUTTON_HIGHSCORES, MinSize{0, 12}, WIDE},
		},
		Spacer{MinSize{0, 2}},
	},
	Panel{Subtree{MakeDifficultyOptionsWidgets, Padding{3, 5, 1, 5}}},
	Panel{
		Row{
			NCF_EQUAL_SIZE,
			COLOUR_YELLOW,
			Spacer{WIDE},
			PushTextButton{W_ACCEPT, TXT_COMMON_OK, MinSize{81, 12}, WIDE},
			PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, MinSize{81, 12}, WIDE},
			Spacer{WIDE},
		},
	},
};

constexpr WindowDesc _game_difficulty_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_OPTIONS_DIALOG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_game_difficulty_widgets,
};

struct GameDifficultyWindow : Window {
	explicit GameDifficultyWindow(const WindowDesc &desc) : edited_settings(GetVisibleSettings())
	{
		this->CreateNestedTree(desc);
		// Outside the menu a whole level can't be chosen, but single rows can still be changed
		// where IsChangeable allows it.
		this->SetWidgetsDisabledState(_game_mode != GM_MENU, W_EASY, W_MEDIUM, W_HARD, W_CUSTOM);
		this->SetWidgetDisabledState(W_HIGHSCORES, _game_mode == GM_EDITOR || _networking);
		this->SetWidgetDisabledState(W_ACCEPT, FollowsServer());
		this->ShowValues();
		this->FinishInitNested(desc);
	}

	/** There is room for every value. */
	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget < W_ROWS || (widget - W_ROWS) % RW_END != RW_VALUE) return;
		const SettingDesc &row = _settings[(widget - W_ROWS) / RW_END];
		const StringID label = static_cast<StringID>(this->GetWidget<NWidgetCore>(widget)->data);
		// The value itself is added to the first text, not its distance from the minimum. With a
		// range from 1 to 3 and a step of 1, the texts + 1, + 2 and + 3 are measured. A step of 0
		// would keep the loop from ending.
		for (int64_t value = row.minimum; value <= row.maximum; value += row.step) {
			SetDParam(0, row.text + value);
			MakeRoomFor(size, {}, label);
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget < W_ROWS) return;
		const int row = (widget - W_ROWS) / RW_END;
		SetDParam(0, _settings[row].text + this->GetValue(row));
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_EASY:
			case W_MEDIUM:
			case W_HARD:
			case W_CUSTOM: this->SetLevel(widget - W_EASY); break;
			case W_HIGHSCORES: ShowHighscoreTable(this->edited_settings.difficulty.diff_level); break;
			case W_ACCEPT: this->Accept(); break;
			case W_CANCEL: this->Close(); break;
			default:
				if (widget >= W_ROWS && !FollowsServer()) { // the server's settings can only be looked at
					this->ClickRow((widget - W_ROWS) / RW_END, static_cast<RowWidgets>((widget - W_ROWS) % RW_END));
				}
				break;
		}
	}

private:
	int64_t GetValue(int row) const
	{
		return ReadSetting(_settings[row].address(const_cast<GameSettings *>(&this->edited_settings)), _settings[row]);
	}

	void ShowValues()
	{
		for (int level = W_EASY; level <= W_CUSTOM; level++) {
			this->SetWidgetLoweredState(level, level - W_EASY == this->edited_settings.difficulty.diff_level);
		}
		for (int i = 0; i < DIFFICULTY_ROWS; i++) {
			const SettingDesc &row = _settings[i];
			if (!row.IsCurrent()) continue;
			const bool locked = !IsChangeable(row);
			const int64_t value = this->GetValue(i);
			// At an end of the range the arrow is switched off: at 3 in a range from 0 to 3, just
			// the decreasing one stays usable.
			this->SetWidgetDisabledState(GetRowWidget(i, RW_DECREASE), locked || value <= row.minimum);
			this->SetWidgetDisabledState(GetRowWidget(i, RW_INCREASE), locked || value >= row.maximum);
		}
		this->SetDirty();
	}

	void SetLevel(int level)
	{
		SetDifficultyLevel(level, this->edited_settings.difficulty);
		this->ShowValues();
	}

	void ClickRow(int number, RowWidgets part)
	{
		if (part == RW_VALUE) return;
		const SettingDesc &row = _settings[number];
		const int64_t value = this->GetValue(number) + (part == RW_INCREASE ? row.step : -row.step);
		Write_ValidateSetting(row.address(&this->edited_settings), row, static_cast<int32_t>(value));
		// A changed value makes the level custom, even when it goes back to what a ready level
		// has. This also refreshes the arrows, so it has to come after the write.
		this->SetLevel(DIFFICULTY_LEVEL_CUSTOM);

		// Relies on the first row being the number of competitors. Going from 2 to 1 warns as
		// well, and the value is kept in spite of the message.
		const bool wants_competitors = number == 0 && this->edited_settings.difficulty.max_no_competitors != 0;
		if (wants_competitors && AI::GetInfoList().empty()) {
			ShowErrorMessage(TXT_AI_NONE_INSTALLED, INVALID_STRING_ID, 0, 0, true);
		}
	}

	/** The level comes first: it brings its values along, and only what differs from them follows. */
	void Accept()
	{
		this->Close();
		int level_row = 0;
		GetSettingFromName("difficulty.diff_level", &level_row);
		SetSettingValue(level_row, this->edited_settings.difficulty.diff_level);
		for (int i = 0; i < DIFFICULTY_ROWS; i++) {
			const SettingDesc &row = _settings[i];
			if (!row.IsCurrent()) continue;
			const int64_t value = this->GetValue(i);
			// Compared after the level was handed on, so a value that the level has already
			// brought counts as equal and is not sent a second time.
			if (value != ReadSetting(GetVisibleValue(row), row)) SetSettingValue(i, static_cast<int32_t>(value));
		}
		if (_game_mode == GM_EDITOR) StartupEconomy();
	}

	GameSettings edited_settings; ///< only the difficulty is changed
};

} // namespace

// This window and the game options share the class and the number 0, so one replaces the other. A
// new window copies the game's settings again, and changes not accepted in the old one are lost.
void ShowGameDifficulty()
{
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<GameDifficultyWindow>(_game_difficulty_desc);
}
