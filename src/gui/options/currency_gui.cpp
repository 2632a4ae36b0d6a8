/** The player's own currency: every change is seen at once in all amounts, and stays when the window closes. */
#include "gui/options/currency_gui.h"

#include <cstdlib>
#include <limits>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/currency.h"
#include "gfx/gfx_func.h"
#include "settings/currency.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum CustomCurrencyWidgets {
	W_RATE_DOWN,
	W_RATE_UP,
	W_RATE,
	W_SEPARATOR_EDIT,
	W_SEPARATOR,
	W_PREFIX_EDIT,
	W_PREFIX,
	W_SUFFIX_EDIT,
	W_SUFFIX,
	W_YEAR_DOWN,
	W_YEAR_UP,
	W_YEAR,
	W_PREVIEW,
};

constexpr int MAX_RATE = std::numeric_limits<uint16_t>::max();
constexpr Year LAST_EURO_YEAR = MAX_YEAR;
// Has five digits, so that even at a rate of 1 the separator of thousands shows in the preview.
constexpr int PREVIEW_AMOUNT = 10'000;

constexpr Fill WIDE{1, 0};
constexpr Fill HIGH{0, 1};
constexpr Spacing AROUND_ROW{10, 0, 5};
constexpr MinSize GAP{5, 0};

constexpr Widgets _nested_cust_currency_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_CURRENCY_CUSTOM_CAPTION}},
	Panel{
		Column{
			NCF_EQUAL_SIZE,
			Spacing{7, 3, 0},
			Row{
				AROUND_ROW,
				ArrowButton{COLOUR_YELLOW, W_RATE_DOWN, ARROW_DECREASE, TXT_CURRENCY_CUSTOM_TIP_RATE_DOWN},
				ArrowButton{COLOUR_YELLOW, W_RATE_UP, ARROW_INCREASE, TXT_CURRENCY_CUSTOM_TIP_RATE_UP},
				Spacer{GAP},
				PlainText{W_RATE, TXT_CURRENCY_CUSTOM_RATE, TXT_CURRENCY_CUSTOM_TIP_RATE, WIDE},
			},
			Row{
				AROUND_ROW,
				PushPanel{COLOUR_DARK_BLUE, W_SEPARATOR_EDIT, TXT_CURRENCY_CUSTOM_TIP_SEPARATOR, HIGH},
				Spacer{GAP},
				PlainText{W_SEPARATOR, TXT_CURRENCY_CUSTOM_SEPARATOR, TXT_CURRENCY_CUSTOM_TIP_SEPARATOR, WIDE},
			},
			Row{
				AROUND_ROW,
				PushPanel{COLOUR_DARK_BLUE, W_PREFIX_EDIT, TXT_CURRENCY_CUSTOM_TIP_PREFIX, HIGH},
				Spacer{GAP},
				PlainText{W_PREFIX, TXT_CURRENCY_CUSTOM_PREFIX, TXT_CURRENCY_CUSTOM_TIP_PREFIX, WIDE},
			},
			Row{
				AROUND_ROW,
				PushPanel{COLOUR_DARK_BLUE, W_SUFFIX_EDIT, TXT_CURRENCY_CUSTOM_TIP_SUFFIX, HIGH},
				Spacer{GAP},
				PlainText{W_SUFFIX, TXT_CURRENCY_CUSTOM_SUFFIX, TXT_CURRENCY_CUSTOM_TIP_SUFFIX, WIDE},
			},
			Row{
				AROUND_ROW,
				ArrowButton{COLOUR_YELLOW, W_YEAR_DOWN, ARROW_DECREASE, TXT_CURRENCY_CUSTOM_TIP_EURO_EARLIER},
				ArrowButton{COLOUR_YELLOW, W_YEAR_UP, ARROW_INCREASE, TXT_CURRENCY_CUSTOM_TIP_EURO_LATER},
				Spacer{GAP},
				PlainText{W_YEAR, TXT_COMMON_ANY_TEXT, TXT_CURRENCY_CUSTOM_TIP_EURO_YEAR, WIDE},
			},
		},
		Label{W_PREVIEW, TXT_CURRENCY_CUSTOM_PREVIEW, Padding{15, 1, 18, 2}, WIDE},
	},
};

constexpr WindowDesc _cust_currency_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_CUSTOM_CURRENCY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_cust_currency_widgets,
};

// A reference into the table that amounts are formatted from, not a copy. What is written through
// it takes effect at once, and there is nothing to undo when the window closes.
CurrencySpec &Custom() { return _currency_specs[CUSTOM_CURRENCY_ID]; }

/** Years before the euro mean never. */
Year ToEuroYear(int64_t year)
{
	// The upper end is clamped, the lower is not: a year below FIRST_EURO_YEAR becomes CF_NOEURO,
	// so typing 0 switches the euro off.
	return year < FIRST_EURO_YEAR ? CF_NOEURO : static_cast<Year>(std::min<int64_t>(year, LAST_EURO_YEAR));
}

// Arrows and typed answers change the currency through Custom(), and ShowChange then adapts the
// arrows and repaints. Typing takes two steps: Ask notes the field in query_target, and
// OnQueryTextFinished puts the answer there.
struct CustomCurrencyWindow : Window {
	CustomCurrencyWindow(const WindowDesc &desc, Window *parent)
	{
		this->parent = parent;
		this->InitNested(desc);
		// Comes after InitNested, which creates the arrows.
		this->DisableUselessArrows();
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			case W_SEPARATOR_EDIT:
			case W_PREFIX_EDIT:
			case W_SUFFIX_EDIT: // as wide as the arrows above
				// Relies on the arrows having their size already; they stand in a row before these
				// buttons.
				size->width = this->GetWidget<NWidgetBase>(W_RATE_DOWN)->smallest_width +
							  this->GetWidget<NWidgetBase>(W_RATE_UP)->smallest_width;
				break;
			case W_RATE:
				// Room for a very large amount, so the row still fits when the rate is raised
				// while the window is open.
				SetDParam(0, 1);
				SetDParam(1, std::numeric_limits<int32_t>::max());
				MakeRoomFor(size, {}, TXT_CURRENCY_CUSTOM_RATE);
				break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case W_RATE:
				// The first number is printed as it is and the second as money, so the row reads
				// as what 1 is worth in the player's currency.
				SetDParam(0, 1);
				SetDParam(1, 1);
				break;
			case W_SEPARATOR: SetDParamStr(0, Custom().separator); break;
			case W_PREFIX: SetDParamStr(0, Custom().prefix); break;
			case W_SUFFIX: SetDParamStr(0, Custom().suffix); break;
			case W_YEAR:
				// The first parameter is itself a text. The one for a switch takes the year from
				// the second parameter.
				SetDParam(0, Custom().to_euro == CF_NOEURO ? TXT_CURRENCY_EURO_NEVER : TXT_CURRENCY_EURO_SWITCH);
				SetDParam(1, Custom().to_euro);
				break;
			case W_PREVIEW: SetDParam(0, PREVIEW_AMOUNT); break;
			default: break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		CurrencySpec &custom = Custom();
		switch (widget) {
			case W_RATE_DOWN:
			case W_RATE_UP: this->SetRate(custom.rate + (widget == W_RATE_UP ? 1 : -1)); break;
			// One step below FIRST_EURO_YEAR ends at CF_NOEURO, through ToEuroYear.
			case W_YEAR_DOWN: this->SetEuroYear(custom.to_euro - 1); break;
			// Coming from CF_NOEURO, one more would still lie before the first euro year and mean
			// never again. The maximum makes the first click land on FIRST_EURO_YEAR.
			case W_YEAR_UP: this->SetEuroYear(std::max(custom.to_euro + 1, FIRST_EURO_YEAR)); break;
			case W_RATE: this->AskForNumber(widget, custom.rate, 5); break;
			case W_YEAR: this->AskForNumber(widget, custom.to_euro, 7); break;
			case W_SEPARATOR_EDIT:
			// The small button and the text beside it ask for the same thing, so both pass the
			// widget of the text, the only one that OnQueryTextFinished knows.
			case W_SEPARATOR: this->AskForText(W_SEPARATOR, custom.separator, 1); break;
			case W_PREFIX_EDIT:
			case W_PREFIX: this->AskForText(W_PREFIX, custom.prefix, 12); break;
			case W_SUFFIX_EDIT:
			case W_SUFFIX: this->AskForText(W_SUFFIX, custom.suffix, 12); break;
			default: break;
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// Nothing comes back if the player cancels. An empty answer does count: it removes a
		// separator, prefix or suffix, sets the rate to 1 and the euro to never.
		if (!answer.has_value()) return;
		switch (this->query_target) {
			case W_RATE: this->SetRate(std::atoi(answer->c_str())); break;
			case W_YEAR: this->SetEuroYear(std::atoi(answer->c_str())); break;
			case W_SEPARATOR: Custom().separator = *answer; break;
			case W_PREFIX: Custom().prefix = *answer; break;
			case W_SUFFIX: Custom().suffix = *answer; break;
			default: break;
		}
		// Needed for the three texts, which are written directly; the two numbers have already
		// shown their change in their setters.
		this->ShowChange();
	}

private:
	void SetRate(int rate)
	{
		// A rate of 0 would make every amount nothing, so 1 is the least. The upper limit of 65535
		// keeps the number from wrapping round in its 16 bits.
		Custom().rate = static_cast<uint16_t>(Clamp(rate, 1, MAX_RATE));
		this->ShowChange();
	}

	void SetEuroYear(Year year)
	{
		Custom().to_euro = ToEuroYear(year);
		this->ShowChange();
	}

	void AskForNumber(int widget, int value, uint16_t digits)
	{
		SetDParam(0, value);
		this->Ask(widget, TXT_COMMON_PLAIN_NUMBER, digits, CS_NUMERAL);
	}

	void AskForText(int widget, const std::string &text, uint16_t length)
	{
		SetDParamStr(0, text);
		this->Ask(widget, TXT_COMMON_RAW_TEXT, length, CS_ALPHANUMERAL);
	}

	void Ask(int widget, StringID text, uint16_t length, CharSetFilter filter)
	{
		// Must be noted with each question, as the answer comes without the widget it was meant
		// for.
		this->query_target = widget;
		// One more than the length, for the end of the text: the 5 digits of a rate ask for 6.
		ShowQueryString(text, TXT_CURRENCY_CUSTOM_QUERY_CAPTION, length + 1, 250, this, filter);
	}

	void DisableUselessArrows()
	{
		// Each arrow is disabled where its click could no longer change the value. CF_NOEURO is
		// the lowest state of the year, below the first euro year.
		this->SetWidgetDisabledState(W_RATE_DOWN, Custom().rate <= 1);
		this->SetWidgetDisabledState(W_RATE_UP, Custom().rate >= MAX_RATE);
		this->SetWidgetDisabledState(W_YEAR_DOWN, Custom().to_euro == CF_NOEURO);
		this->SetWidgetDisabledState(W_YEAR_UP, Custom().to_euro >= LAST_EURO_YEAR);
	}

	/** All amounts on the screen change. */
	void ShowChange()
	{
		this->DisableUselessArrows();
		MarkWholeScreenDirty();
	}

	int query_target = W_RATE; ///< what is being typed
};

} // namespace

void ShowCustomCurrencyWindow(Window *parent)
{
	DeleteWindowById(WCL_CUSTOM_CURRENCY, 0);
	OpenWindow<CustomCurrencyWindow>(_cust_currency_desc, parent);
}
