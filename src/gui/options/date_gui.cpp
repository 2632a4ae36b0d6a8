/**
 * The date picker: a day, a month and a year, each chosen from a list.
 *
 * Invariant: there is at most one, and only its button tells the date to whoever asked.
 */
#include "gui/options/date_gui.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/date.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum SetDateWidgets { W_DAY, W_MONTH, W_YEAR, W_SET };

// The list of days is the same for all months, so a day such as 31 stays chosen when the player
// goes on to a shorter month.
constexpr int DAYS = 31;
constexpr int MONTHS = 12;

constexpr Widgets _nested_set_date_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_DATE_PICKER_CAPTION}},
	Panel{
		Column{
			Spacing{6, 6, 6},
			Row{
				NCF_EQUAL_SIZE,
				Spacing{6, 6, 6},
				Dropdown{W_DAY, COLOUR_ORANGE, TXT_COMMON_ANY_TEXT, TXT_DATE_PICKER_TIP_DAY, Fill{1, 0}},
				Dropdown{W_MONTH, COLOUR_ORANGE, TXT_COMMON_ANY_TEXT, TXT_DATE_PICKER_TIP_MONTH, Fill{1, 0}},
				Dropdown{W_YEAR, COLOUR_ORANGE, TXT_COMMON_PLAIN_NUMBER, TXT_DATE_PICKER_TIP_YEAR, Fill{1, 0}},
			},
			Row{
				Spacer{Fill{1, 0}},
				PushTextButton{W_SET, TXT_DATE_PICKER_BUTTON_SET, TXT_DATE_PICKER_TIP_SET, MinSize{100, 12}},
				Spacer{Fill{1, 0}},
			},
		},
	},
};

constexpr WindowDesc _set_date_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_SET_DATE,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_set_date_widgets,
};

// The lists change only the date kept here. Whoever asked hears of it once, when W_SET calls the
// callback; closing the window in any other way tells nothing.
struct SetDateWindow : Window {
	SetDateWindow(Window *parent, int number, Date date, Year min_year, Year max_year, SetDateCallback *callback)
		: callback(callback), min_year(std::max(min_year, MIN_YEAR)), max_year(std::min(max_year, MAX_YEAR))
	{
		// Set before InitNested, because OnInitialPosition reads it to place the window.
		this->parent = parent;
		// A date of 0 stands for today and cannot be asked for as a day of its own.
		this->date = ConvertDateToYMD(date != 0 ? date : _date);
		// The limits were narrowed to the calendar's own in the initialisers. With limits of 1950
		// and 2000, a date in 2010 opens in 2000 with its day and month kept.
		this->date.year = Clamp(this->date.year, this->min_year, this->max_year);
		this->InitNested(_set_date_desc, number);
	}

	/** In the middle of the window that asks. */
	Point OnInitialPosition(const WindowDesc &, int width, int height, int) override
	{
		const Window *w = this->parent;
		// Half of the difference on each side: over a window 400 wide that begins at 100, a picker
		// 200 wide begins at 100 + 200 - 100 = 200.
		return {w->left + w->width / 2 - width / 2, w->top + w->height / 2 - height / 2};
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		Dimension text{};
		switch (widget) {
			// Each field is made wide enough for its longest entry, so the window keeps its size
			// whatever is chosen.
			case W_DAY: text = MeasureTexts(TXT_DATE_DAY_1, DAYS); break;
			case W_MONTH: text = MeasureTexts(TXT_DATE_MONTH_JANUARY, MONTHS); break;
			case W_YEAR:
				/* Digits are equally wide. */
				SetDParam(0, this->max_year);
				text = GetStringBoundingBox(TXT_COMMON_PLAIN_NUMBER);
				break;
			default: return;
		}
		*size = maxdim(*size, {text.width + padding.width, text.height + padding.height});
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			// The texts of the days follow each other from the first. Days count from 1, so the
			// 15th is 14 texts further; months count from 0 and need no correction.
			case W_DAY: SetDParam(0, TXT_DATE_DAY_1 + this->date.day - 1); break;
			case W_MONTH: SetDParam(0, TXT_DATE_MONTH_JANUARY + this->date.month); break;
			case W_YEAR: SetDParam(0, this->date.year); break;
			default: break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			// The fourth argument is the value of the first entry: 1 for days, 0 for months.
			// OnDropdownSelect can therefore store what it gets without converting it.
			case W_DAY: this->OfferTexts(widget, TXT_DATE_DAY_1, DAYS, 1, this->date.day); break;
			case W_MONTH: this->OfferTexts(widget, TXT_DATE_MONTH_JANUARY, MONTHS, 0, this->date.month); break;
			case W_YEAR: this->OfferYears(); break;
			case W_SET:
				// The callback may be null, and then the button only closes. It gets the parent,
				// so that the asker can find its own window again.
				if (this->callback != nullptr) {
					this->callback(this->parent, ConvertYMDToDate(this->date.year, this->date.month, this->date.day));
				}
				this->Close();
				break;
			default: break;
		}
	}

	void OnDropdownSelect(int widget, int value) override
	{
		switch (widget) {
			case W_DAY: this->date.day = value; break;
			case W_MONTH: this->date.month = value; break;
			case W_YEAR: this->date.year = value; break;
			default: break;
		}
		// The fields read the date while drawing, so a repaint shows the choice.
		this->SetDirty();
	}

private:
	void OfferTexts(int widget, StringID first, int count, int first_value, int selected)
	{
		DropDownList list;
		for (int i = 0; i < count; i++) {
			// Text and value go up together: for months, entry 4 shows the fifth name and returns
			// 4.
			list.push_back(std::make_unique<DropDownListStringItem>(first + i, first_value + i));
		}
		ShowDropDownList(this, std::move(list), selected, widget);
	}

	void OfferYears()
	{
		DropDownList list;
		for (Year year = this->min_year; year <= this->max_year; year++) {
			auto item = std::make_unique<DropDownListParamStringItem>(TXT_COMMON_PLAIN_NUMBER, year);
			// Each item carries its own year, since the shared text parameters would hold only one
			// for the whole list.
			item->SetParam(0, year);
			list.push_back(std::move(item));
		}
		ShowDropDownList(this, std::move(list), this->date.year, W_YEAR);
	}

	SetDateCallback *callback;
	YearMonthDay date; ///< its day may be behind the month's end; then it lies in the next one
	Year min_year;
	Year max_year;
};

} // namespace

void ShowSetDateWindow(
	Window *parent, int window_number, Date initial_date, Year min_year, Year max_year, SetDateCallback *callback)
{
	// Closed by class, whatever its number, so a picker opened by another window goes too.
	DeleteWindowByClass(WCL_SET_DATE);
	OpenWindow<SetDateWindow>(parent, window_number, initial_date, min_year, max_year, callback);
}
