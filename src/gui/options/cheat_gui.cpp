/** What a player may do against the rules, one row each. The game remembers every row that was touched. */
#include "gui/options/cheat_gui.h"

#include <algorithm>
#include <limits>

#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/cheat.h"
#include "catalogue/texts/climate.h"
#include "catalogue/texts/setting.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/gamelog.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "newgrf/reload.h"
#include "settings/changed.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

/* What the rows do. Numbers go up or down by one. */

constexpr int32_t _money_cheat_amount = 10'000'000;

// The direction is 1 or -1, so a click gives or takes 10,000,000. The money changes through a
// command, not by writing to the company here.
void ClickMoneyCheat(int direction) { DoCommandP(0, CheatedMoney{_money_cheat_amount * direction}, CMD_MONEY_CHEAT); }

/** The next company in that direction, if there is one. */
void ClickChangeCompanyCheat(int direction)
{
	// Numbers without a company are skipped. With companies 0, 2 and 5, going up from 2 leads to
	// 5; going up from 5 finds none and changes nothing, as the search does not wrap round.
	for (int company = _local_company + direction; company >= 0 && company < MAX_COMPANIES; company += direction) {
		if (!Company::IsValidID(company)) continue;
		SetLocalCompany(static_cast<CompanyID>(company));
		return;
	}
}

/** Industries show arrows beside what they produce, or hide them. */
void ClickSetProdCheat(int) { SetWindowClassesDirty(WCL_INDUSTRY_VIEW); }

void ClickChangeClimateCheat(int direction)
{
	uint8_t &climate = _settings_game.game_creation.landscape;
	// CLIMATE_END is added so that a step back from climate 0 does not become negative: it gives
	// CLIMATE_END - 1, the last climate. A step up from the last one gives 0.
	climate = static_cast<uint8_t>((climate + CLIMATE_END + direction) % CLIMATE_END);
	DeleteWindowById(WCL_PAYMENT_RATES, 0); // it has a button for each cargo of the old climate

	// The mode and the reload are logged between start and stop, so that the log counts them as
	// parts of one cheat.
	GamelogStartAction(GLAT_CHEAT);
	GamelogMode();
	ReloadNewGRFData();
	GamelogStopAction();
}

void ClickChangeDateCheat(int direction)
{
	// At either end of the calendar nothing happens, and the row keeps its number.
	if (_cur_year == (direction < 0 ? 0 : MAX_YEAR)) return;
	const YearMonthDay today = ConvertDateToYMD(_date);
	SetDate(ConvertYMDToDate(_cur_year + direction, today.month, today.day));
	// The date jumped by a year without the days between being played, so what depends on it is
	// brought up to date by hand from here on.
	EnginesMonthlyLoop();
	AskAddOnsAgain();
	SetWindowDirty(WCL_STATUS_BAR, 0);
	InvalidateWindowClassesData(WCL_BUILD_STATION);
	ResetSignalVariant(0);
}

// A row without get_number is a switch, and on_click is then optional. A row with get_number needs
// on_click as well, since CheatWindow::OnRowClick calls it without asking.
struct CheatRow {
	StringID text;
	Cheat Cheats::*cheat;
	int64_t (*get_number)() = nullptr;         ///< what the row shows; null: it switches the cheat on and off
	void (*on_click)(int direction) = nullptr; ///< 0 for switches
};

// The position here is the row in the window. A new row that shows a number also needs its case in
// GetWidestText, which treats the numbers it does not know as climates.
constexpr CheatRow _cheats_ui[] = {
	{TXT_CHEAT_MONEY, &Cheats::money, []() -> int64_t { return _money_cheat_amount; }, ClickMoneyCheat},
	{TXT_CHEAT_COMPANY, &Cheats::switch_company, []() -> int64_t { return _local_company + 1; },
		ClickChangeCompanyCheat},
	{TXT_CHEAT_BULLDOZE, &Cheats::remove_anything},
	{TXT_CHEAT_TUNNELS, &Cheats::crossing_tunnels},
	{TXT_CHEAT_BUILD_PAUSED, &Cheats::build_in_pause},
	{TXT_CHEAT_SMALL_AIRPORTS, &Cheats::no_jet_crash},
	{TXT_CHEAT_PRODUCTION, &Cheats::setup_production, nullptr, ClickSetProdCheat},
	{TXT_CHEAT_CLIMATE, &Cheats::switch_climate, []() -> int64_t { return TXT_CLIMATE_TEMPERATE + GetClimate(); },
		ClickChangeClimateCheat},
	{TXT_CHEAT_DATE, &Cheats::change_date, []() -> int64_t { return _date; }, ClickChangeDateCheat},
};
constexpr int ROWS = std::size(_cheats_ui);

enum CheatWidgets { W_PANEL, W_WARNING, W_LIST };

constexpr Widgets _nested_cheat_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_CHEAT_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		W_PANEL,
		Empty{W_WARNING, Tip{TXT_CHEAT_WINDOW_TIP}},
		Empty{W_LIST, Tip{TXT_CHEAT_WINDOW_TIP}, Rows{ROWS}, Resize{0, 0}, Padding{0, 0, 2, 0}},
	},
};

constexpr WindowDesc _cheats_desc{
	.cls = WCL_CHEATS,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_cheat_widgets,
};

constexpr int BUTTON = 18;     ///< from the beginning of a row
constexpr int ICON_WIDTH = 20; ///< of a company, with the room before it

/** The widest text that a row may ever show. */
uint32_t GetWidestText(const CheatRow &row)
{
	const auto measure = [&row](int64_t value) {
		SetDParam(0, value);
		return GetStringBoundingBox(row.text).width;
	};
	// Switches show the name of a state in place of a number, so both names are measured.
	if (row.get_number == nullptr) return std::max(measure(TXT_SETTING_ON), measure(TXT_SETTING_OFF));
	switch (row.text) {
		case TXT_CHEAT_MONEY: return measure(std::numeric_limits<int64_t>::max());
		// Companies are shown counted from 1, so MAX_COMPANIES is the highest number. The icon
		// that DrawRow puts behind the text needs room too.
		case TXT_CHEAT_COMPANY: return measure(MAX_COMPANIES) + ICON_WIDTH;
		// Months count from 0, so this is 31 December of the last year.
		case TXT_CHEAT_DATE: return measure(ConvertYMDToDate(MAX_YEAR, 11, 31));
		default: break;
	}
	// The climate row shows a name, and any of them may be the longest.
	uint32_t widest = 0;
	for (int climate = 0; climate < CLIMATE_END; climate++) {
		widest = std::max(widest, measure(TXT_CLIMATE_TEMPERATE + climate));
	}
	return widest;
}

struct CheatWindow : Window {
	CheatWindow(const WindowDesc &desc, int number)
	{
		this->vscroll.SetCount(ROWS);
		this->InitNested(desc, number);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget == W_LIST) resize->height = GetCharacterHeight(FS_NORMAL) + 2;
		if (widget != W_WARNING) return;
		// The widest row decides the width of the window, with 60 more for what stands beside its
		// text. The warning is measured at only 56 more, because DrawWidget leaves 2 free on
		// either side.
		uint32_t width = 0;
		for (const CheatRow &row : _cheats_ui) width = std::max(width, GetWidestText(row));
		*size = {
			width + 60, static_cast<uint32_t>(GetStringHeight(TXT_CHEAT_WARNING, static_cast<int>(width) + 56) + 8)};
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_WARNING) return;
		DrawStringMultiLine(
			r.left + 2, r.right - 2, r.top + 1, r.bottom + 1, TXT_CHEAT_WARNING, TC_BLACK, ALIGN_CENTRE);
	}

	void OnRowClick(int, int row, int, int x) override
	{
		// Counted from the button on; clicks on the tick box before it or the text behind it do
		// nothing.
		x -= BUTTON;
		if (x < 0 || x >= SWITCH_WIDTH) return;
		const CheatRow &clicked_row = _cheats_ui[row];
		Cheat &cheat = _cheats.*clicked_row.cheat;
		// Set before anything is done, so the row counts as touched even if the click changes
		// nothing, such as a step past the last year.
		cheat.been_used = true;
		if (clicked_row.get_number == nullptr) {
			cheat.value = !cheat.value;
			if (clicked_row.on_click != nullptr) clicked_row.on_click(0);
		} else {
			const bool more = x >= SWITCH_WIDTH / 2;
			const int64_t before = clicked_row.get_number();
			clicked_row.on_click(more ? 1 : -1);
			// An arrow goes down only if its click had an effect. The money row always shows the
			// same amount, so its number cannot tell and it is let through by name.
			if (clicked_row.get_number() != before || clicked_row.on_click == ClickMoneyCheat) {
				// In row 3 this gives 7 for the left arrow and 8 for the right. In languages
				// written from right to left the increasing arrow is the left one, hence the
				// comparison.
				this->clicked = row * 2 + 1 + (more != IsRightToLeft());
			}
		}
		this->flags |= WFL_TIMEOUT_MASK; // the arrow rises again in a moment
		this->SetDirty();
	}

	void OnTimeout() override
	{
		this->clicked = 0;
		this->SetDirty();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const CheatRow &shown = _cheats_ui[row];
		const Cheat &cheat = _cheats.*shown.cheat;
		constexpr int TICK_BOX_WIDTH = 8;
		RowRect text = r;
		text.top++;
		// The 3 skipped here, the 8 of the tick box and the 7 behind it add up to BUTTON, where
		// OnRowClick expects the button to begin.
		text.TakeStart(BUTTON - TICK_BOX_WIDTH - 7);
		// The ticked picture follows the empty one, so been_used, as 0 or 1, selects it.
		DrawSprite(SPR_TICK_BOX + cheat.been_used, 0, text.TakeStart(TICK_BOX_WIDTH, 7).left, r.top + 2);
		const int button = text.TakeStart(SWITCH_WIDTH, 10).left;
		if (shown.get_number == nullptr) {
			DrawFrameRect(button, text.top, button + SWITCH_WIDTH - 1, r.top + GetCharacterHeight(FS_NORMAL) - 1,
				cheat.value ? COLOUR_GREEN : COLOUR_RED, cheat.value ? FRAME_LOWERED : FRAME_NONE);
			SetDParam(0, cheat.value ? TXT_SETTING_ON : TXT_SETTING_OFF);
		} else {
			// Only the pressed row gets 1 or 2. With clicked at 7, row 3 gets 1, row 2 gets 3 and
			// row 4 gets -1; the 0 at rest gives no row a pressed arrow.
			const int arrow = this->clicked - row * 2;
			DrawArrowButtons(button, r.top, COLOUR_YELLOW,
				arrow == 1 || arrow == 2 ? static_cast<ArrowButtons>(arrow) : ARROWS_RELEASED, true, true);
			SetDParam(0, shown.get_number());
		}
		text.BeginAfter(DrawString(text, shown.text, TC_BLACK), ICON_WIDTH / 2);
		// There may be no local company, and then there is no icon to draw.
		if (shown.cheat == &Cheats::switch_company && Company::IsValidID(_local_company)) {
			DrawCompanyIcon(_local_company, text.TakeStart(14).left, r.top + 2);
		}
	}

private:
	int clicked = 0; ///< the pressed arrow: twice its row, and 1 for the left or 2 for the right one as drawn
};

} // namespace

void ShowCheatWindow()
{
	DeleteWindowById(WCL_CHEATS, 0);
	OpenWindow<CheatWindow>(_cheats_desc, 0);
}
