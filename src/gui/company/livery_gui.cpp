/** The colours of a company and of groups of its vehicles: the player marks groups, then chooses a colour for them. */
#include "gui/company/livery_gui.h"

#include <algorithm>
#include <bit>
#include <vector>

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/livery.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "gui/map/place_window.h"
#include "newgrf/grf_file.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows the liveries of a company, one class of schemes at a time, and sends the player's changes
// as commands. A class button decides which schemes are listed, a click in the list marks one of
// them, or several with Ctrl, and a colour chosen from a dropdown goes to each marked scheme. The
// marks are bits numbered by scheme, while rows count only the listed ones, so a row must be
// looked up in GetSchemes() first. Liveries are read from the company whenever they are needed;
// the window itself keeps only the class and the marks.
enum LiveryWidgets {
	W_CAPTION,
	W_CLASS_GENERAL, ///< this and the next four in the order of LiveryClass
	W_CLASS_RAIL,
	W_CLASS_ROAD,
	W_CLASS_SHIP,
	W_CLASS_AIRCRAFT,
	W_SCHEMES,
	W_PRIMARY,
	W_SECONDARY,
	W_LIST,
	W_PLANES_SECONDARY,
};

constexpr MinSize CLASS_BUTTON{22, 22};
constexpr MinSize COLOUR_COLUMN{125, 12};
constexpr Fill HIGH{0, 1};

constexpr Widgets _nested_select_company_livery_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_LIVERY_WINDOW_CAPTION}},
	Row{
		ImageButton{W_CLASS_GENERAL, SPR_ICON_COMPANIES, TXT_LIVERY_WINDOW_TIP_GENERAL, CLASS_BUTTON, HIGH},
		ImageButton{W_CLASS_RAIL, SPR_ICON_TRAINS, TXT_LIVERY_WINDOW_TIP_TRAINS, CLASS_BUTTON, HIGH},
		ImageButton{W_CLASS_ROAD, SPR_ICON_ROAD_VEHICLES, TXT_LIVERY_WINDOW_TIP_ROADVEH, CLASS_BUTTON, HIGH},
		ImageButton{W_CLASS_SHIP, SPR_ICON_SHIPS, TXT_LIVERY_WINDOW_TIP_SHIPS, CLASS_BUTTON, HIGH},
		ImageButton{W_CLASS_AIRCRAFT, SPR_ICON_AIRCRAFT, TXT_LIVERY_WINDOW_TIP_AIRCRAFT, CLASS_BUTTON, HIGH},
		Panel{MinSize{90, 22}, Fill{1, 1}},
	},
	Row{
		Panel{W_SCHEMES, MinSize{150, 12}, Fill{1, 1}},
		Dropdown{W_PRIMARY, TXT_COMMON_ANY_TEXT_BLACK, TXT_LIVERY_WINDOW_TIP_PRIMARY, COLOUR_COLUMN, HIGH},
		Planes{
			W_PLANES_SECONDARY,
			Dropdown{W_SECONDARY, TXT_COMMON_ANY_TEXT_BLACK, TXT_LIVERY_WINDOW_TIP_SECONDARY, COLOUR_COLUMN, HIGH},
		},
	},
	Matrix{W_LIST, Tip{TXT_LIVERY_WINDOW_TIP_SCHEMES}, Rows{}, MinSize{275, 0}, Resize{0, 0}},
};

constexpr WindowDesc _select_company_livery_desc{
	.cls = WCL_COMPANY_LIVERY,
	.nwid_parts = _nested_select_company_livery_widgets,
};

enum LiveryClass : uint8_t {
	LC_GENERAL,
	LC_RAIL,
	LC_ROAD,
	LC_SHIP,
	LC_AIRCRAFT,
};

// Indexed by LiveryScheme, so the order must be the same; a scheme without an entry would count as
// LC_GENERAL, which is 0. The road schemes stand in two places, and therefore GetSchemes()
// searches the whole table.
constexpr LiveryClass _livery_class[LS_END] = {
	LC_GENERAL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_RAIL,
	LC_ROAD,
	LC_ROAD,
	LC_SHIP,
	LC_SHIP,
	LC_AIRCRAFT,
	LC_AIRCRAFT,
	LC_AIRCRAFT,
	LC_ROAD,
	LC_ROAD,
};

constexpr int ROOM_FOR_PICTURE = 13; ///< before each text of the list

// The texts must stand in the order of Colours, as the colour is simply added to the first.
StringID GetColourName(Colours colour) { return TXT_LIVERY_COLOUR_DARK_BLUE + colour; }

/** A colour in the list below a button, with a sample of it. */
struct DropDownListColourItem : DropDownListItem {
	using DropDownListItem::DropDownListItem;

	bool Selectable() const override { return true; }
	int Height(int) const override { return std::max<int>(GetCharacterHeight(FS_NORMAL), LEAST_HEIGHT); }

	void Draw(int left, int right, int top, int, bool sel, Colours) const override
	{
		constexpr int ROOM_FOR_SAMPLE = 32;
		const Colours colour = static_cast<Colours>(this->value);
		// Moves a small text down towards the lower edge of the sample: with letters 10 pixels
		// high it begins 14 - 1 - 10 = 3 pixels lower. Letters of 13 pixels or more begin at the
		// top.
		RowRect row({left, top + std::max(0, LEAST_HEIGHT - 1 - GetCharacterHeight(FS_NORMAL)), right, top});
		// The middle of the sample lies 16 pixels into the row, half of the room that is then
		// taken off before the text.
		DrawColourSample(COLOUR_SAMPLE_LEVEL, colour, row.At(ROOM_FOR_SAMPLE / 2), top + LEAST_HEIGHT / 2);
		row.TakeStart(ROOM_FOR_SAMPLE);
		row.TakeEnd(2);
		DrawString(row, GetColourName(colour), sel ? TC_WHITE : TC_BLACK);
	}

private:
	static constexpr int LEAST_HEIGHT = 14;
};

struct SelectCompanyLiveryWindow : Window {
	SelectCompanyLiveryWindow(const WindowDesc &desc, int company)
	{
		this->owner = static_cast<Owner>(company);
		this->CreateNestedTree(desc);
		// The button is a part of the tree, so the tree has to be made first.
		this->SetWidgetLoweredState(W_CLASS_GENERAL + this->livery_class, true);
		// Has to be known before the window gets its size, since UpdateWidgetSize() makes the list
		// as high as this count.
		this->vscroll.SetCount(this->GetSchemes().size());
		this->FinishInitNested(desc, company);
	}

	void OnInit() override
	{
		// Without vehicles that use a second colour its column shrinks to no width. DrawRow() asks
		// for the same condition and leaves out the cell.
		this->GetWidget<NWidgetStacked>(W_PLANES_SECONDARY)
			->SetDisplayedPlane(_loaded_newgrf_features.uses_2cc ? 0 : PLANE_ZERO_WIDTH);
	}
	void OnInvalidateData(int) override { GrowWindow(this, 0); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		switch (widget) {
			case W_SCHEMES:
				// Measures the schemes of all classes, not only the listed ones, so the column
				// keeps its width when another class is shown. The 17 pixels are the room for the
				// picture and 4 more.
				size->width = std::max(size->width, MeasureTexts(TXT_LIVERY_DEFAULT, LS_END).width + 17);
				break;
			case W_PRIMARY:
			case W_SECONDARY:
				size->width = std::max(size->width, MeasureTexts(TXT_LIVERY_COLOUR_DARK_BLUE, COLOUR_END).width + 34);
				break;
			case W_LIST:
				// Two pixels above the text and two below; DrawRow() begins its cells 2 pixels
				// down to match.
				resize->height = GetCharacterHeight(FS_NORMAL) + 4;
				// All rows are visible at once, so the window's height depends on the class.
				size->height = this->vscroll.count * resize->height;
				break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget != W_PRIMARY && widget != W_SECONDARY) return;
		SetDParam(0, GetColourName(this->GetShownColour(widget)));
	}

	void OnPaint() override
	{
		// Ctrl can take away the last mark, and then there is no scheme that a colour could go to.
		// The window may also show a company other than the player's own.
		const bool can_paint = this->selection != 0 && this->window_number == _local_company;
		this->SetWidgetsDisabledState(!can_paint, W_PRIMARY, W_SECONDARY);
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const LiveryScheme scheme = this->GetSchemes()[row];
		const Livery &livery = this->GetLivery(scheme);
		const bool selected = HasBit(this->selection, scheme);
		const int y = r.top + 2;
		// The default scheme has no box; 0 tells DrawCell() to draw no picture. For the others
		// `in_use` chooses between two sprites that follow each other.
		this->DrawCell(W_SCHEMES, y, scheme == LS_DEFAULT ? 0 : SPR_TICK_BOX + livery.in_use, 0,
			TXT_LIVERY_DEFAULT + scheme, selected);
		this->DrawCell(
			W_PRIMARY, y, SPR_COLOUR_SQUARE, SPR_MAP_COMPANY + livery.colour1, GetColourName(livery.colour1), selected);
		if (!_loaded_newgrf_features.uses_2cc) return;
		this->DrawCell(W_SECONDARY, y, SPR_COLOUR_SQUARE, SPR_MAP_COMPANY + livery.colour2,
			GetColourName(livery.colour2), selected);
	}

	void OnRowClick(int, int row, int, int x) override
	{
		const LiveryScheme scheme = this->GetSchemes()[row];
		// A click on the box turns the scheme on or off and, as the code goes on, also marks its
		// row.
		if (x < ROOM_FOR_PICTURE) this->Change({scheme, LP_IN_USE, !this->GetLivery(scheme).in_use});
		if (_ctrl_pressed) {
			ToggleBit(this->selection, scheme);
		} else {
			// Replaces the earlier marks, whereas Ctrl adds or removes a single one.
			this->selection = 1u << scheme;
		}
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_CLASS_GENERAL:
			case W_CLASS_RAIL:
			case W_CLASS_ROAD:
			case W_CLASS_SHIP:
			// The distance from the first button is the class, which holds only while both enums
			// have the same order.
			case W_CLASS_AIRCRAFT: this->ShowClass(static_cast<LiveryClass>(widget - W_CLASS_GENERAL)); break;
			case W_PRIMARY:
			case W_SECONDARY: this->ShowColours(widget); break;
			default: break;
		}
	}

	void OnDropdownSelect(int widget, int colour) override
	{
		const LiveryPart part = widget == W_PRIMARY ? LP_COLOUR1 : LP_COLOUR2;
		// Each marked scheme gets a command of its own; with three marks, three are sent.
		for (const int scheme : SetBits(this->selection)) {
			this->Change({static_cast<LiveryScheme>(scheme), part, static_cast<uint8_t>(colour)});
		}
	}

private:
	const Livery &GetLivery(LiveryScheme scheme) const { return Company::Get(this->window_number)->liveries[scheme]; }

	/** The command would change the player's present company, which may be another one by now. */
	void Change(const LiveryChange &change) const
	{
		if (this->window_number == _local_company) DoCommandP(0, change, CMD_SET_COMPANY_COLOUR);
	}

	/** Those that are listed. */
	std::vector<LiveryScheme> GetSchemes() const
	{
		std::vector<LiveryScheme> schemes;
		// Schemes come in ascending order, so the rows keep their places and the front one is the
		// lowest of the class.
		for (LiveryScheme scheme = LS_DEFAULT; scheme < LS_END; ++scheme) {
			if (_livery_class[scheme] == this->livery_class) schemes.push_back(scheme);
		}
		return schemes;
	}

	/** The colour that a button shows: that of the first selected scheme. */
	Colours GetShownColour(int widget) const
	{
		// With bits 2 and 3 set this is scheme 2. For an empty mask countr_zero() would give 32,
		// which is no scheme, so the default one stands in.
		const int first = this->selection == 0 ? LS_DEFAULT : std::countr_zero(this->selection);
		const Livery &livery = this->GetLivery(static_cast<LiveryScheme>(first));
		return widget == W_PRIMARY ? livery.colour1 : livery.colour2;
	}

	/** A picture and a text, below a widget of the row above the list. */
	void DrawCell(int column, int y, SpriteID picture, PaletteID palette, StringID text, bool selected) const
	{
		// Left and right come from the widget above and the height from the row, so that the cells
		// stay in line with the buttons.
		RowRect cell = RowRect::Inside(this->GetWidget<NWidgetBase>(column)->GetCurrentRect());
		cell.top = y;
		// Takes the room from a copy: the text begins after ROOM_FOR_PICTURE whatever the width of
		// the picture, and also where there is none.
		if (picture != 0) DrawSprite(picture, palette, RowRect(cell).TakeStart(GetSpriteSize(picture).width).left, y);
		cell.TakeStart(ROOM_FOR_PICTURE);
		DrawString(cell, text, MarkRow(cell, selected));
	}

	void ShowClass(LiveryClass shown)
	{
		// Must come before `livery_class` changes, since that alone tells which button is down.
		this->SetWidgetLoweredState(W_CLASS_GENERAL + this->livery_class, false);
		this->SetWidgetLoweredState(W_CLASS_GENERAL + shown, true);
		this->livery_class = shown;
		// GetSchemes() already goes by the new class here. Marks of the former class are dropped,
		// or a colour would also go to schemes that are no longer listed. The class must have at
		// least one scheme, as front() needs one.
		this->selection = 1u << this->GetSchemes().front();
		// The count comes before GrowWindow(), because the new height of the list follows from it.
		this->vscroll.SetCount(this->GetSchemes().size());
		GrowWindow(this, 0);
	}

	void ShowColours(int widget)
	{
		uint32_t taken = 0; // as a company's colour
		// Only the first colour of the default scheme is compared with those of other companies; a
		// second colour or that of another scheme may be the same as theirs.
		if (widget == W_PRIMARY && HasBit(this->selection, LS_DEFAULT)) {
			for (const Company *c : Company::Iterate()) {
				// The player's own colour isn't counted as taken.
				if (c->index != _local_company) SetBit(taken, c->colour);
			}
		}
		DropDownList list;
		for (int colour = 0; colour < COLOUR_END; colour++) {
			list.push_back(std::make_unique<DropDownListColourItem>(colour, HasBit(taken, colour)));
		}
		ShowDropDownList(this, std::move(list), this->GetShownColour(widget), widget);
	}

	// Has 32 bits, so LS_END may not grow beyond that.
	uint32_t selection = 1 << LS_DEFAULT; ///< a bit for each scheme
	LiveryClass livery_class = LC_GENERAL;
};

} // namespace

Dimension GetColourSampleSize(SpriteID sample)
{
	const Sprite *bus = GetSprite(sample);
	return {bus->width, bus->height};
}

void DrawColourSample(SpriteID sample, Colours colour, int x, int y)
{
	const Sprite *bus = GetSprite(sample);
	// A sprite is drawn away from its point by its own offsets, so they are subtracted here. With
	// a width of 20, an offset of -10 and x = 100 the corner is 100 - 10 + 10 = 100, and the
	// picture covers 90 to 110.
	const Point corner{x - bus->width / 2 - bus->x_offs, y - bus->height / 2 - bus->y_offs};
	DrawSprite(sample, SPR_MAP_COMPANY + colour, corner.x, corner.y);
}

void ShowCompanyLiveryWindow(CompanyID company)
{
	AllocateWindowDescFront<SelectCompanyLiveryWindow>(_select_company_livery_desc, company);
}
