/**
 * The window of news: a newspaper, or a small message. It rises from the lower edge and rests on the status bar.
 *
 * When it comes by itself, clicks reach what the player aimed at until it rests, and for a moment after. What he drags
 * meanwhile goes on below it.
 */
#include <algorithm>

#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "company/company_news.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/company/manager_face_gui.h"
#include "gui/map/place_window.h"
#include "gui/news/news_queue.h"
#include "gui/news/news_type.h"
#include "gui/vehicle/engine_gui.h"
#include "industry/industry.h"
#include "sound/sound_func.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "viewport/scene.h"
#include "viewport/viewport_func.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shared by all styles, though each has only some of them. Whoever looks up a widget such as
// W_VIEW or W_COMPANY_TITLE must expect a null pointer.
enum NewsWidgets {
	W_PAPER,
	W_COMPANY_TITLE,
	W_CLOSE,
	W_DATE,
	W_CAPTION,
	W_VIEW,
	W_COMPANY_MESSAGE,
	W_MESSAGE,
	W_FACE,
	W_PRESIDENT,
	W_VEHICLE_TITLE,
	W_VEHICLE_PANEL,
	W_VEHICLE_NAME,
	W_VEHICLE_PICTURE,
	W_VEHICLE_INFO,
};

constexpr PlainText _close_cross{W_CLOSE, TXT_NEWS_CLOSE_CROSS, Padding{0, 0, 0, 1}};

constexpr Row _head_with_date{
	Padding{1, 1, 0, 1},
	_close_cross,
	Spacer{Fill{1, 0}},
	Column{Label{W_DATE, TXT_NEWS_PAPER_DATE}, Spacer{Fill{0, 1}}},
};

constexpr Widgets _nested_normal_news_widgets{
	COLOUR_WHITE,
	Panel{
		W_PAPER,
		_head_with_date,
		Empty{W_MESSAGE, MinSize{428, 154}, Padding{0, 1, 1, 1}},
	},
};

constexpr Widgets _nested_thin_news_widgets{
	COLOUR_WHITE,
	Panel{
		W_PAPER,
		_head_with_date,
		Empty{W_MESSAGE, MinSize{428, 48}, Fill{1, 0}, Padding{0, 1, 0, 1}},
		Viewport{W_VIEW, MinSize{426, 70}, Padding{1, 2, 2, 2}},
	},
};

// The title has no text here: which string it is depends on the news, so the constructor fills it
// in.
constexpr Widgets _nested_company_news_widgets{
	COLOUR_WHITE,
	Panel{
		W_PAPER,
		Row{
			Padding{1, 1, 0, 1},
			Column{_close_cross, Spacer{Fill{0, 1}}},
			Label{W_COMPANY_TITLE, MinSize{410, 20}, Fill{1, 1}},
		},
		Row{
			Padding{0, 1, 1, 1},
			Column{
				Empty{W_FACE, MinSize{93, 119}, Fill{0, 0}, Padding{2, 6, 2, 1}},
				Row{Empty{W_PRESIDENT, MinSize{93, 24}, Fill{0, 0}, Padding{0, 0, 0, 1}}, Spacer{Fill{1, 0}}},
				Spacer{Fill{0, 1}},
			},
			Empty{W_COMPANY_MESSAGE, MinSize{328, 150}},
		},
	},
};

constexpr Widgets _nested_vehicle_news_widgets{
	COLOUR_WHITE,
	Panel{
		W_PAPER,
		Row{
			Padding{1, 1, 0, 1},
			Column{_close_cross, Spacer{Fill{0, 1}}},
			Empty{W_VEHICLE_TITLE, MinSize{419, 55}},
		},
		Panel{
			W_VEHICLE_PANEL,
			Padding{0, 25, 1, 25},
			Empty{W_VEHICLE_NAME, MinSize{369, 33}, Fill{1, 0}},
			Empty{W_VEHICLE_PICTURE, MinSize{369, 32}, Fill{1, 0}},
			Empty{W_VEHICLE_INFO, MinSize{369, 46}, Fill{1, 0}},
		},
	},
};

// The caption is an empty widget that DrawWidget paints; W_CLOSE has the same number as the cross
// of the newspapers.
constexpr Widgets _nested_small_news_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{W_CLOSE}, Empty{W_CAPTION}}, // nobody moves the window
	Panel{
		Inset{Padding{2}, Viewport{W_VIEW, MinSize{274, 47}, Fill{1, 0}, Padding{1}}},
		Empty{W_MESSAGE, MinSize{275, 20}, Fill{1, 0}, Padding{0, 0, 2, 0}},
	},
};

// All styles have one class, so the queue finds and closes the window without knowing its style.
constexpr WindowDesc MakeDesc(std::span<const NWidgetPart> parts)
{
	return {.default_pos = WPOS_MANUAL, .cls = WCL_NEWS_WINDOW, .nwid_parts = parts};
}

// Indexed by NewsStyle, so the order must be that of the enum.
constexpr WindowDesc _news_descs[NEWS_STYLE_END] = {
	MakeDesc(_nested_normal_news_widgets),
	MakeDesc(_nested_thin_news_widgets),
	MakeDesc(_nested_company_news_widgets),
	MakeDesc(_nested_vehicle_news_widgets),
	MakeDesc(_nested_small_news_widgets),
};

// NewsLoop counts this down from the opening on, so the time of rising is part of it.
constexpr int TICKS_OPEN = 555;
constexpr int RISE = 4;                 ///< pixels each tick
constexpr int TICKS_UNTIL_CLICKED = 20; ///< after it has risen
constexpr int TEXT_MARGIN = 2;
constexpr int COLOUR_PAPER = 15; ///< colours of the palette
constexpr int COLOUR_PAPER_EDGE = 215;
constexpr int COLOUR_VEHICLE_PANEL = 10;
constexpr Dimension FACE_SIZE{92, 119};

/** Where something is; INVALID_TILE when it has no place of its own, or is gone. */
TileIndex GetTileOf(const NewsReference &reference)
{
	// A station, industry or town may have gone since the news were added, hence the lookups that
	// may fail. Vehicles end in the default case, as they have no fixed tile; for the first
	// reference the callers deal with them on their own.
	switch (reference.type) {
		case NEWS_REF_TILE: return reference.ref;
		case NEWS_REF_STATION:
			if (const Station *st = Station::GetIfValid(reference.ref)) return st->sign_tile;
			break;
		case NEWS_REF_INDUSTRY:
			if (const Industry *i = Industry::GetIfValid(reference.ref)) return i->location.tile + TileDiffXY(1, 1);
			break;
		case NEWS_REF_TOWN:
			if (const Town *t = Town::GetIfValid(reference.ref)) return t->centre_tile;
			break;
		default: break;
	}
	return INVALID_TILE;
}

// Starts below the screen, rises in OnTick and stays until the player or the queue closes it. It
// points to the item in the queue's list instead of copying it; a std::list doesn't move its items
// when others come or go.
struct NewsWindow : Window {
	NewsWindow(const NewsItem &item, bool is_wished)
		: item(&item), chat_height(GetWindowHeight(WCL_CHAT)), statusbar_height(GetWindowHeight(WCL_STATUS_BAR))
	{
		const WindowDesc &desc = _news_descs[_news_subtype_data[item.subtype].style];
		this->flags |= WFL_NO_VP_SCROLL;
		// News that the player asked for can be clicked at once; for the others OnTick takes the
		// flag away later.
		if (!is_wished) this->flags |= WFL_OUT_OF_REACH;
		this->CreateNestedTree(desc);
		// Only the company style has this widget. Its first parameter is the title's string, which
		// must be in place before FinishInitNested completes the window.
		if (auto *title = this->GetWidget<NWidgetCore>(W_COMPANY_TITLE)) title->data = item.params[0].number;
		this->FinishInitNested(desc);
		this->InitializeView();
	}

	Point OnInitialPosition(const WindowDesc &, int sm_width, int, int) override
	{
		// The first row below the screen, so nothing is seen until OnTick lifts the window. Across
		// it is centred: 430 pixels on a screen of 1024 begin at 297.
		return {(_screen.width - sm_width) / 2, _screen.height};
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_DATE) SetDParam(0, this->item->date);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		// This also sets the global parameters that the measuring below reads, so no other text
		// may be prepared in between.
		const StringID text = this->GetText(widget);
		if (text == 0) return;
		const uint32_t frame = padding.width + 2 * TEXT_MARGIN;
		// The widths are unsigned, so the subtraction must not go below zero. With a padding of 2
		// the frame is 2 + 2 * 2 = 6, and a width of 428 leaves 422 for the text; a width of 4
		// leaves 0. The result can only enlarge the widget: a long text makes it higher.
		const Dimension room{size->width - std::min(size->width, frame), size->height};
		const Dimension block = GetStringMultiLineBoundingBox(text, room);
		*size = maxdim(*size, {block.width + frame, block.height + padding.height});
	}

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		if (keycode != WKC_DELETE) return ES_NOT_HANDLED;
		this->Close(); // and no other window
		return ES_HANDLED;
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_PAPER:
				// The edge colour fills everything, then the paper covers all but a border of one
				// pixel.
				GfxFillRect(r.left, r.top, r.right, r.bottom, COLOUR_PAPER_EDGE);
				GfxFillRect(r.left + 1, r.top + 1, r.right - 1, r.bottom - 1, COLOUR_PAPER);
				break;
			case W_CAPTION: DrawCaption(r, COLOUR_LIGHT_BLUE, this->owner, TXT_NEWS_SMALL_CAPTION); break;
			case W_VEHICLE_PANEL: GfxFillRect(r.left, r.top, r.right, r.bottom, COLOUR_VEHICLE_PANEL); break;
			case W_FACE: {
				// News of the company style must have been added with company information, as the
				// pointer isn't checked here.
				const CompanyNewsInformation &company = *this->item->company;
				DrawCompanyManagerFace(company.face, company.colour, r.left, r.top);
				const Dimension size = FACE_SIZE;
				// Recolours the pixels that are there already, so it must follow the drawing of
				// the face. Both ends belong to the rectangle, hence the - 1: from 10 to 101 are
				// 92 pixels.
				GfxFillRect(
					r.left, r.top, r.left + size.width - 1, r.top + size.height - 1, SPR_MAP_GREY, FILL_RECOLOUR);
				break;
			}
			case W_VEHICLE_PICTURE: {
				const EngineID engine = this->GetEngine();
				DrawVehicleEngine(r.left, r.right, (r.left + r.right) / 2, (r.top + r.bottom) / 2, engine,
					GetEnginePalette(engine, _local_company));
				GfxFillRect(r.left, r.top, r.right, r.bottom, SPR_MAP_GREY, FILL_RECOLOUR);
				break;
			}
			default:
				if (const StringID text = this->GetText(widget)) {
					// GetString must use up the parameters that GetText has set before the
					// finished text replaces the first of them.
					SetDParamComposed(0, str_strip_colours(GetString(text))); // reasons are white, for red windows
					DrawStringMultiLine(r.left + TEXT_MARGIN, r.right - TEXT_MARGIN, r.top, r.bottom,
						TXT_COMMON_RAW_TEXT, TC_BLACK, ALIGN_CENTRE);
				}
				break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_CLOSE: this->Close(); break;
			case W_CAPTION:
			case W_VIEW: break;
			// The paper, the message and the rest all lead to the place; the window stays open.
			default: this->GoToSubject(); break;
		}
	}

	void OnTick() override
	{
		const int rest = _screen.height - this->height - this->statusbar_height - this->chat_height;
		const int before = this->top;
		// The maximum keeps the last step from going too far. On a screen of 600, with a height of
		// 130, a status bar of 12 and no chat, rest is 458; if 459 is a sharp pixel, the window
		// goes from 600 to 459 in 36 ticks, the last step being a single pixel.
		this->MoveTo(std::max(AtSharpPixel(rest + 1), this->top - RISE));
		// Ticks count only while the window stands still and the left button is up, so a drag
		// begun earlier delays the moment when clicks reach the window. A later move interrupts
		// the count but doesn't restart it.
		if (this->top != before || _left_button_down) return;
		if (++this->ticks_at_rest == TICKS_UNTIL_CLICKED) this->flags &= ~WFL_OUT_OF_REACH;
	}

	/** The line of the chat has another height. */
	void OnInvalidateData(int new_chat_height) override
	{
		// Moves by the difference, so it also works while the window is still rising: from 0 to 30
		// lifts it by 30. The new height must be kept, or OnTick would aim at the old resting
		// place.
		const int rise = new_chat_height - this->chat_height;
		this->chat_height = new_chat_height;
		this->MoveTo(this->top - rise);
	}

protected:
	// However the window closes, the queue's countdown ends and the wished news are forgotten.
	void OnClose() override { NewsWindowClosed(); }

private:
	// Only meaningful in the vehicle style, whose first reference must be an engine.
	EngineID GetEngine() const { return this->item->references[0].ref; }

	/** The text that the window draws into a widget, with its parameters set; 0: none. */
	StringID GetText(int widget) const
	{
		const auto &params = this->item->params;
		switch (widget) {
			case W_MESSAGE:
				// The global parameters may have been used for other texts since the news were
				// added, so the item's own copy goes back each time.
				std::copy(params.begin(), params.end(), _decode_parameters.begin());
				return this->item->string;
			case W_COMPANY_MESSAGE: // the first two are title and message
				// The message counts its parameters from 0, so params[2] of the item becomes its
				// first one.
				std::copy(params.begin() + 2, params.end(), _decode_parameters.begin());
				return params[1].number;
			case W_PRESIDENT: SetDParamStr(0, this->item->company->president_name); return TXT_COMMON_RAW_TEXT;
			case W_VEHICLE_TITLE:
				SetDParam(0, GetEngineCategoryName(this->GetEngine()));
				return TXT_NEWS_NEW_VEHICLE_TITLE;
			case W_VEHICLE_NAME: SetDParam(0, this->GetEngine()); return TXT_NEWS_NEW_VEHICLE_NAME;
			case W_VEHICLE_INFO: return GetEngineInfoString(this->GetEngine());
			default: return 0;
		}
	}

	void InitializeView()
	{
		auto *view = this->GetWidget<NWidgetViewport>(W_VIEW);
		// The normal, company and vehicle styles have no picture of a place.
		if (view == nullptr) return;

		const NewsReference &subject = this->item->references[0];
		const TileIndex tile = GetTileOf(subject);
		const bool follows = subject.type == NEWS_REF_VEHICLE;
		// A vehicle is followed as it moves; a place is a fixed tile. Without either, the view
		// falls back on tile 0.
		view->InitializeViewport(this,
			follows                ? VIEWPORT_FOLLOW_VEHICLE | subject.ref
			: tile != INVALID_TILE ? tile
								   : 0,
			ZOOM_NORMAL);

		const NewsFlags look = this->item->flags;
		const bool coloured = (look & NEWS_FLAG_IN_COLOUR) != 0;
		view->SetDisplayFlag(DISP_NO_TRANSPARENCY, (look & NEWS_FLAG_NO_TRANSPARENCY) != 0);
		// Grey and dimmed exclude each other. An accident is grey before the year of coloured news
		// and dimmed from then on; advice is in colour without being shaded, so it gets neither.
		view->SetDisplayFlag(DISP_SHADE_GREY, !coloured);
		view->SetDisplayFlag(DISP_SHADE_DIMMED, coloured && (look & NEWS_FLAG_SHADED) != 0);
	}

	/** Shows on the map what the news are about; where that are two places, one after the other. */
	void GoToSubject() const
	{
		const auto &[first, second] = this->item->references;
		if (first.type == NEWS_REF_VEHICLE) {
			int x, y, z;
			if (GetVehiclePosition(first.ref, &x, &y, &z)) ScrollMainWindowTo(x, y, z);
			// A vehicle alone decides: even when its position isn't found, the second reference
			// isn't tried.
			return;
		}

		const TileIndex tile1 = GetTileOf(first);
		const TileIndex tile2 = GetTileOf(second);
		if (tile1 != INVALID_TILE) {
			GoToTile(tile1, tile2);
		} else if (tile2 != INVALID_TILE) {
			GoToTile(tile2);
		}
	}

	void MoveTo(int new_top)
	{
		if (new_top == this->top) return;
		// Both the old and the new place are drawn again, or a strip of the window would stay
		// behind. From 500 to 496 with a height of 100 that is 496 to 600.
		const int above = std::min(this->top, new_top);
		const int below = std::max(this->top, new_top) + this->height;
		// The viewport has its own position on the screen and must move along. This comes before
		// the assignment, as it needs the old top.
		if (this->viewport != nullptr) this->viewport->top += new_top - this->top;
		this->top = new_top;
		SetDirtyBlocks(this->left, above, this->left + this->width, below);
	}

	const NewsItem *item; ///< whoever deletes it closes the window before
	int chat_height;
	int statusbar_height;
	int ticks_at_rest = 0;
};

} // namespace

void ShowNewspaper(const NewsItem &item, bool is_wished)
{
	if (const uint16_t sound = GetNewsType(item).sound) SndPlayFx(sound);
	// The queue closes the former window before it calls this. Were that one closed later, its
	// NewsWindowClosed would set the count back to 0.
	_news_window_ticks = TICKS_OPEN;
	OpenWindow<NewsWindow>(item, is_wished);
}
