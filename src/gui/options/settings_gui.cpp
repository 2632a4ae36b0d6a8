/**
 * The advanced settings: a row for each, with a switch or two arrows. Whoever clicks a number itself can type it.
 */
#include "gui/options/settings_gui.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/money.h"
#include "catalogue/texts/setting.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gui/options/settings_tree.h"
#include "settings/currency.h"
#include "settings/find_setting.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows the advanced settings as rows of a foldable tree and turns clicks and typed numbers into
// new values. The window owns the tree and a flat list of its visible rows; the list points into
// the tree and is made anew when a page is folded or opened. A click goes from OnRowClick to
// ClickSetting, and on to a switch, an arrow or a query, all of which end in Change. The query
// answers later, so the entry it was opened for is remembered until then.
enum GameSettingsWidgets { W_OPTIONS, W_SCROLLBAR };

constexpr Widgets _nested_settings_selection_widgets{
	COLOUR_MAUVE,
	Row{CloseBox{}, Caption{TXT_SETTING_WINDOW_CAPTION}},
	Row{
		Panel{Empty{W_OPTIONS, Rows{5}, MinSize{394, 0}, Fill{1, 1}, Padding{4, 3, 4, 3}}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _settings_selection_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 450,
	.default_height = 397,
	.cls = WCL_OPTIONS_DIALOG,
	.nwid_parts = _nested_settings_selection_widgets,
};

constexpr int LEVEL_WIDTH = 15; ///< pages on pages are moved by this
// Also the height by which the buttons are centred in a row. UpdateWidgetSize lets no row be
// lower, so the buttons never begin above it.
constexpr int LEAST_ROW_HEIGHT = 11;

/** Whether this player may change a setting now. */
bool IsEditable(const SettingDesc &row)
{
	if ((row.flags & SF_NETWORK_GAMES_ONLY) != 0 && !_networking) return false;
	// A company's own settings stay open to a player who follows a server; other synced ones
	// don't.
	const bool is_servers = row.IsSynced() && !IsCompanySetting(row);
	return IsChangeable(row) && !(is_servers && FollowsServer());
}

// Zero may lie outside the range, below the minimum, where it stands for "disabled".
int64_t GetLeastValue(const SettingDesc &row) { return (row.flags & SF_ZERO_DISABLES) != 0 ? 0 : row.minimum; }

/** The value that an arrow leads to. */
int64_t GetNextValue(const SettingDesc &row, int64_t value, bool up)
{
	const int64_t maximum = row.maximum;
	// Without a step of its own, a setting moves by a fiftieth of its range, but by 1 at least: 0
	// to 5000 goes in steps of 100, 0 to 20 in steps of 1.
	const int64_t step = row.step != 0 ? row.step : std::max<int64_t>((maximum - row.minimum) / 50, 1);
	// The minimum is applied last, for the way out of "disabled": with a range from 5 to 100 and a
	// step of 1, up from 0 gives 1, which becomes 5.
	if (up) return std::max<int64_t>(std::min(value + step, maximum), row.minimum);
	// In the same range, down from 5 would be 4, so it leads to 0 if zero disables, and otherwise
	// stays at 5.
	return value - step < row.minimum ? GetLeastValue(row) : value - step;
}

/** The text that shows a number. */
StringID GetValueText(const SettingDesc &row, int64_t value)
{
	if ((row.flags & SF_MONEY) != 0) return TXT_MONEY_AMOUNT;
	// The texts of the values follow the setting's own text in order, the one for the minimum
	// first: with a minimum of 1, value 3 has the text at row.text + 3.
	if ((row.flags & SF_VALUE_TEXTS) != 0) return static_cast<StringID>(row.text + 1 + value - row.minimum);
	return (row.flags & SF_PLAIN_NUMBER) != 0 ? TXT_COMMON_PLAIN_NUMBER : TXT_COMMON_NUMBER_GROUPED;
}

/** The text of a row, whose parameters are set. */
StringID GetRowText(const SettingDesc &row, int64_t value)
{
	// Parameter 0 is the text for the value and parameter 1 the number which that text may show,
	// so both have to be set before the row is drawn.
	SetDParam(1, value);
	if (row.kind == SK_BOOL) {
		SetDParam(0, value != 0 ? TXT_SETTING_ON : TXT_SETTING_OFF);
	} else if (value == 0 && (row.flags & SF_ZERO_DISABLES) != 0) {
		SetDParam(0, TXT_SETTING_VALUE_DISABLED);
		return row.text + 1;
	} else {
		SetDParam(0, GetValueText(row, value));
	}
	return row.text;
}

/** Typed amounts are in the player's currency. */
int64_t GetRate(const SettingDesc &row)
{
	return (row.flags & SF_MONEY) != 0 ? _currency_specs[GetVisibleSettings().locale.currency].rate : 1;
}

struct GameSettingsWindow : Window {
	explicit GameSettingsWindow(const WindowDesc &desc)
	{
		this->vscroll.SetCount(this->rows.size());
		this->InitNested(desc);
	}

	void UpdateWidgetSize(int widget, Dimension *, const Dimension &, Dimension *, Dimension *resize) override
	{
		// Becomes the height of one row, which grows with the font.
		if (widget == W_OPTIONS) resize->height = std::max(LEAST_ROW_HEIGHT, GetCharacterHeight(FS_NORMAL) + 1);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const SettingsRow &shown = this->rows[row];
		DrawLines(shown, r);
		const int buttons_y = r.top + (r.Height() - LEAST_ROW_HEIGHT) / 2;
		if (shown.entry->setting != nullptr) return this->DrawSetting(*shown.entry, r, buttons_y);

		constexpr int MARK_WIDTH = 8;
		const int mark_x = r.TakeStart(MARK_WIDTH, 4).left;
		DrawSprite(SPR_FOLD_MARK + !shown.entry->folded, 0, SharpColumn(mark_x), SharpRow(buttons_y + 1));
		DrawString(r, shown.entry->title);
	}

	void OnRowClick(int, int row, int, int x) override
	{
		const SettingsRow &clicked = this->rows[row];
		// DrawLines takes the same width off a row, one column for each level and one for the row
		// itself, so x now begins where the buttons or the fold mark do. A click on the lines is
		// negative and does nothing.
		x -= (clicked.level + 1) * LEVEL_WIDTH;
		if (x < 0) return;
		if (clicked.entry->setting == nullptr) {
			this->Fold(*clicked.entry);
		} else if (IsEditable(*clicked.entry->setting)) {
			this->ClickSetting(*clicked.entry, x);
		}
	}

	/** The arrow rises again. */
	void OnTimeout() override
	{
		this->pressed_entry = nullptr;
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		if (!answer.has_value()) return;
		const SettingDesc &setting = *this->query_entry->setting;
		// An emptied field brings back the default. A typed amount is divided by the rate, and the
		// rest is dropped: at a rate of 2, 1001 is stored as 500.
		const int64_t value = answer->empty() ? ReadSetting(setting.default_value, setting)
											  : std::strtoll(answer->c_str(), nullptr, 10) / GetRate(setting);
		this->Change(*this->query_entry, value);
	}

private:
	/** The lines that lead from the pages to a row; they take room off its beginning. */
	static void DrawLines(const SettingsRow &row, RowRect &r)
	{
		constexpr int OFFSET = 4;
		const int middle = r.top + r.Height() / 2;
		const uint8_t colour = _colour_gradient[COLOUR_ORANGE][4];
		for (int level = 0; level < row.level; level++) {
			// A page that has ended has no more entries to lead to, so its column stays empty
			// here.
			if (!HasBit(row.ended_pages, level)) GfxDrawLine(r.At(OFFSET), r.top, r.At(OFFSET), r.bottom, colour);
			r.TakeStart(LEVEL_WIDTH);
		}
		// The last entry of a page ends the line at its own middle, which makes a corner instead
		// of a branch.
		GfxDrawLine(r.At(OFFSET), r.top, r.At(OFFSET), row.last ? middle : r.bottom, colour);
		GfxDrawLine(r.At(OFFSET), middle, r.At(LEVEL_WIDTH - OFFSET), middle, colour);
		r.TakeStart(LEVEL_WIDTH);
	}

	void DrawSetting(const SettingEntry &entry, RowRect r, int buttons_y) const
	{
		const SettingDesc &row = *entry.setting;
		const int64_t value = ReadSetting(GetVisibleValue(row), row);
		const bool editable = IsEditable(row);
		const int buttons_x = r.TakeStart(SWITCH_WIDTH, 5).left;
		if (row.kind == SK_BOOL) {
			DrawSwitch(buttons_x, buttons_y, value != 0, editable);
		} else {
			// An arrow is grey at the end of the range. The least value counts as that end, not
			// the minimum, so that "disabled" can still be reached.
			DrawArrowButtons(buttons_x, buttons_y, COLOUR_YELLOW,
				&entry == this->pressed_entry ? this->pressed_arrow : ARROWS_RELEASED,
				editable && value != GetLeastValue(row), editable && value != row.maximum);
		}
		DrawString(r, GetRowText(row, value));
	}

	void Fold(SettingEntry &page)
	{
		page.folded = !page.folded;
		// The old rows show the page as it was, and the scrollbar counts them, so both have to
		// follow the fold at once.
		this->rows = ListSettingsRows(this->tree);
		this->vscroll.SetCount(this->rows.size());
		this->SetDirty();
	}

	/** `x` is counted from the beginning of the buttons. */
	void ClickSetting(const SettingEntry &entry, int x)
	{
		const SettingDesc &row = *entry.setting;
		const int64_t value = ReadSetting(GetVisibleValue(row), row);
		// Beyond the buttons lies the text. Switches and values with names have no number to type,
		// so a click there does nothing for them.
		if (x > SWITCH_WIDTH) {
			if (row.kind != SK_BOOL && (row.flags & SF_VALUE_TEXTS) == 0) this->AskForValue(entry, value);
		} else if (row.kind == SK_BOOL) {
			this->Change(entry, value == 0);
		} else {
			this->ClickArrow(entry, value, x >= SWITCH_WIDTH / 2);
		}
	}

	/** While an arrow is held, the number goes on with every timeout. */
	void ClickArrow(const SettingEntry &entry, int64_t value, bool up)
	{
		// The timeout belongs to the window, so until it has nearly run out, arrows of other rows
		// wait as well.
		if ((this->flags & WFL_TIMEOUT_MASK) > 1) {
			_left_button_clicked = false;
			return;
		}
		const int64_t new_value = GetNextValue(*entry.setting, value, up);
		// At the end of the range nothing is pressed and nothing is sent, even though a grey arrow
		// can be clicked.
		if (new_value == value) return;
		// Values with names skip the timeout and leave the mouse button alone, so holding the
		// arrow doesn't run through them.
		if ((entry.setting->flags & SF_VALUE_TEXTS) == 0) {
			this->pressed_entry = &entry;
			this->pressed_arrow = up != IsRightToLeft() ? ARROWS_RIGHT_PRESSED : ARROWS_LEFT_PRESSED;
			this->flags |= WFL_TIMEOUT_MASK;
			_left_button_clicked = false;
		}
		this->Change(entry, new_value);
	}

	void AskForValue(const SettingEntry &entry, int64_t value)
	{
		constexpr uint16_t DIGITS = 10; // and an end, as the next one
		constexpr uint16_t DIGITS_OF_MONEY = 16;
		this->query_entry = &entry;
		// Multiplied by the same rate by which the answer is divided later.
		SetDParam(0, value * GetRate(*entry.setting));
		ShowQueryString(TXT_COMMON_PLAIN_NUMBER, TXT_SETTING_QUERY_CAPTION,
			(entry.setting->flags & SF_MONEY) != 0 ? DIGITS_OF_MONEY : DIGITS, 100, this, CS_NUMERAL,
			QUERY_SHOW_DEFAULT);
	}

	void Change(const SettingEntry &entry, int64_t value)
	{
		using Limits = std::numeric_limits<int32_t>;
		// Clamped before the cast, as a typed amount of money can be larger than 32 bits hold:
		// 9999999999 becomes 2147483647 instead of wrapping round.
		const int32_t number = static_cast<int32_t>(Clamp<int64_t>(value, Limits::min(), Limits::max()));
		if (IsCompanySetting(*entry.setting)) {
			SetCompanySetting(entry.index, number);
		} else {
			SetSettingValue(entry.index, number);
		}
		this->SetDirty();
	}

	// Must stand before the rows, which are made from it when the window is constructed. Rows and
	// the two entries below point into it, so entries may be folded but not added, moved or
	// removed.
	SettingsPage tree = MakeSettingsTree();
	std::vector<SettingsRow> rows = ListSettingsRows(this->tree);

	const SettingEntry *query_entry = nullptr;   ///< its value is being typed
	const SettingEntry *pressed_entry = nullptr; ///< one of its arrows was clicked a moment ago
	ArrowButtons pressed_arrow = ARROWS_RELEASED;
};

} // namespace

void ShowGameSettings()
{
	// The new window makes its own tree, so its pages are all folded again.
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<GameSettingsWindow>(_settings_selection_desc);
}
