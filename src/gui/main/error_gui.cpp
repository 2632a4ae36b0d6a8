/**
 * The window that tells what went wrong, beside the place on the map where that was. It is red; other notes aren't.
 */
#include <algorithm>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/newgrf.h"
#include "command/command_type.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "gui/company/manager_face_gui.h"
#include "newgrf/texts.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/window.h"

using namespace widgets;

namespace {

constexpr int DISTANCE_FROM_EDGES = 20;
constexpr int OWNER_PARAMETER = 2; ///< of the text that tells whom something belongs to

enum ErrorWidgets {
	W_CAPTION,
	W_FACE,
	W_MESSAGE,
};

template <Colours COLOUR>
constexpr Widgets _nested_errmsg_widgets{
	COLOUR,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_ERROR_CAPTION}},
	Panel{
		Empty{W_MESSAGE, MinSize{236, 32}, Padding{0, 2, 0, 2}},
	},
};

constexpr Widgets _nested_errmsg_face_widgets{
	COLOUR_RED,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_ERROR_COMPANY_CAPTION}},
	Panel{
		Row{
			Spacing{2, 1, 2},
			Empty{W_FACE, MinSize{92, 119}, Fill{0, 0}, Padding{2, 0, 1, 0}},
			Empty{W_MESSAGE, MinSize{238, 123}, Fill{0, 0}},
		},
	},
};

constexpr WindowDesc MakeDesc(std::span<const NWidgetPart> widgets)
{
	return {.default_pos = WPOS_MANUAL, .cls = WCL_ERRMSG, .nwid_parts = widgets};
}

constexpr WindowDesc _errmsg_desc = MakeDesc(_nested_errmsg_widgets<COLOUR_RED>);
constexpr WindowDesc _errmsg_face_desc = MakeDesc(_nested_errmsg_face_widgets);
constexpr WindowDesc _note_desc = MakeDesc(_nested_errmsg_widgets<COLOUR_BROWN>);

/**
 * Add-ons keep the values of their error texts apart from those of all others. They have come as the parameters of the
 * refusal, since the registers are empty by now.
 */
struct ErrorTextValues {
	explicit ErrorTextValues(StringID detail)
	{
		SwitchToErrorRefStack();
		if (detail == INVALID_STRING_ID || detail < TXT_NEWGRF_TEXT) return;
		std::array<uint32_t, CommandCost::MAX_PARAMETERS> values;
		for (size_t i = 0; i < values.size(); i++) values[i] = static_cast<uint32_t>(GetDParam(i));
		PrepareTextRefStackUsage(values);
	}
	~ErrorTextValues()
	{
		StopTextRefStackUsage();
		SwitchToNormalRefStack();
	}
};

/** Where a point of the world is on the screen. */
Point GetScreenPosition(const ViewPort &vp, Point place)
{
	const Point pt = RemapCoords(place.x, place.y, GetSlopeZ(place.x, place.y));
	return {UnscaleByZoom(pt.x - vp.virtual_left, vp.zoom) + vp.left,
		UnscaleByZoom(pt.y - vp.virtual_top, vp.zoom) + vp.top};
}

/** How much it costs to lie over a window, or below the news: nobody could read the message there. */
int GetWeight(WindowClass cls)
{
	switch (cls) {
		case WCL_MAIN_WINDOW: return 0;
		case WCL_NEWS_WINDOW: return 200;
		case WCL_BUILD_TOOLBAR:
		case WCL_SCEN_LAND_GEN: return 10;
		default: return 1;
	}
}

/** How much would be hidden if a window lay there: the place on the map counts more than toolbars and other windows. */
int CountHidden(const Rect &r, Point place)
{
	constexpr int ROOM_AROUND_PLACE = 32;
	const auto overlaps = [&r](int left, int top, int right, int bottom) {
		return r.left <= right && r.right >= left && r.top <= bottom && r.bottom >= top;
	};
	int hidden = overlaps(place.x - ROOM_AROUND_PLACE, place.y - ROOM_AROUND_PLACE, place.x + ROOM_AROUND_PLACE,
					 place.y + ROOM_AROUND_PLACE)
					 ? 100
					 : 0;
	for (const Window *w : WindowsFromBack()) {
		if (overlaps(w->left, w->top, w->left + w->width - 1, w->top + w->height - 1)) {
			hidden += GetWeight(w->window_class);
		}
	}
	return hidden;
}

struct ErrmsgWindow : Window {
	ErrmsgWindow(const WindowDesc &desc, StringID summary, StringID detail, Point position, int duration,
		CompanyID face = INVALID_COMPANY)
		: duration(duration),
		  saved_params(_decode_parameters),
		  summary(summary),
		  detail(detail),
		  position(position),
		  face(face)
	{
		this->InitNested(desc);
	}

	/** Until the player closes it. */
	bool Stays() const { return this->duration == 0; }

	Point OnInitialPosition(const WindowDesc &, int w, int h, int) override
	{
		const ViewPort *view = GetMainView();
		if (this->position == Point{} || view == nullptr) {
			const Window *question = FindWindowById(WCL_CONFIRM_QUERY, 0); // the message may help to answer it
			const int top = question != nullptr ? std::max(question->top - h, 0) : (_screen.height - h) / 2;
			return {(_screen.width - w) / 2, top};
		}

		/* In a corner: the farthest from the place, unless another one hides less of what the player works with. */
		int left = DISTANCE_FROM_EDGES;
		int right = _screen.width - w - DISTANCE_FROM_EDGES;
		int top = GetMainViewTop() + DISTANCE_FROM_EDGES;
		int bottom = GetMainViewBottom() - DISTANCE_FROM_EDGES - h;
		const Point pt = GetScreenPosition(*view, this->position);
		if (pt.x < _screen.width / 2) std::swap(left, right);
		if (pt.y < _screen.height / 2) std::swap(top, bottom);
		const Point corners[] = {{left, top}, {right, top}, {left, bottom}, {right, bottom}};
		return *std::ranges::min_element(corners, {}, [=](Point corner) {
			return CountHidden({corner.x, corner.y, corner.x + w - 1, corner.y + h - 1}, pt);
		});
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) _decode_parameters = this->saved_params;
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_MESSAGE) return;
		_decode_parameters = this->saved_params;
		const ErrorTextValues values(this->detail);

		const int text_width = std::max(0, static_cast<int>(size->width) - 12);
		this->summary_height = GetStringHeight(this->summary, text_width);
		this->detail_height = this->detail == INVALID_STRING_ID ? 0 : GetStringHeight(this->detail, text_width);
		const int needed = this->summary_height + (this->detail_height == 0 ? 2 : this->detail_height + 10);
		size->height = std::max<uint32_t>(size->height, needed);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_FACE:
				if (const Company *c = Company::GetIfValid(this->face)) {
					DrawCompanyManagerFace(c->manager_face, c->colour, r.left, r.top);
				}
				break;
			case W_MESSAGE: this->DrawMessage(r); break;
			default: break;
		}
	}

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		if (keycode != WKC_SPACE && keycode != WKC_DELETE) return ES_NOT_HANDLED;
		this->Close();
		return ES_HANDLED;
	}

	void OnMouseLoop() override
	{
		if (_right_button_down && !this->Stays()) this->Close();
	}

	void OnHundredthTick() override
	{
		if (!this->Stays() && --this->duration == 0) this->Close();
	}

	void OnInvalidateData(int) override
	{
		if (this->face != INVALID_COMPANY && !Company::IsValidID(this->face)) this->Close();
	}

protected:
	void OnClose() override { SetRedErrorSquare(INVALID_TILE); }

private:
	void DrawMessage(const Rect &r) const
	{
		_decode_parameters = this->saved_params;
		const ErrorTextValues values(this->detail);

		const int left = r.left + 6;
		const int right = r.right - 6;
		const int top = r.top + 1;
		const int bottom = r.bottom - 1;
		if (this->detail == INVALID_STRING_ID) {
			DrawStringMultiLine(left, right, top, bottom, this->summary, TC_WHITE, ALIGN_CENTRE);
			return;
		}

		const int extra = (r.bottom - r.top - this->summary_height - this->detail_height - 7) / 2;
		DrawStringMultiLine(
			left, right, top, top + this->summary_height + extra, this->summary, TC_WHITE, ALIGN_CENTRE);
		DrawStringMultiLine(
			left, right, bottom - this->detail_height - extra, bottom, this->detail, TC_WHITE, ALIGN_CENTRE);
	}

	int duration; ///< hundredth ticks until it closes; 0: it stays
	std::array<StringParameter, NUM_STRING_PARAMETERS> saved_params;
	StringID summary;
	StringID detail;
	int summary_height = 0;
	int detail_height = 0;
	Point position; ///< in world units; (0, 0): nowhere
	CompanyID face; ///< whose manager speaks
};

/** Who has to say something when a tool meets his property. */
CompanyID GetSpeaker(StringID detail)
{
	if (detail != TXT_ERROR_OWNED_BY) return INVALID_COMPANY;
	const uint64_t owner = GetDParam(OWNER_PARAMETER);
	return owner < MAX_COMPANIES ? static_cast<CompanyID>(owner) : INVALID_COMPANY;
}

/** The mark of a failure is on the map without a message, too, if the player wants none. */
void MakeWayForMessage()
{
	DeleteWindowById(WCL_ERRMSG, 0);
	SetRedErrorSquare(INVALID_TILE);
}

void ShowNoteFor(int duration, StringID text, int x, int y)
{
	MakeWayForMessage();
	if (duration != 0) OpenWindow<ErrmsgWindow>(_note_desc, text, INVALID_STRING_ID, Point{x, y}, duration);
}

} // namespace

void ShowErrorMessage(StringID summary, StringID detail, int x, int y, bool stay)
{
	MakeWayForMessage();
	const int duration = _settings_client.gui.errmsg_duration;
	if (duration == 0 && !stay) return;

	if (detail == summary) detail = INVALID_STRING_ID; // some refusals say no more than their headline
	if (summary == 0) summary = TXT_COMMON_EMPTY;
	const CompanyID face = GetSpeaker(detail);
	OpenWindow<ErrmsgWindow>(face == INVALID_COMPANY ? _errmsg_desc : _errmsg_face_desc, summary, detail, Point{x, y},
		stay ? 0 : duration, face);
}

void ShowNote(StringID text, int x, int y) { ShowNoteFor(_settings_client.gui.errmsg_duration, text, x, y); }

void ForgetCommandError()
{
	const auto *w = static_cast<const ErrmsgWindow *>(FindWindowById(WCL_ERRMSG, 0));
	if (w != nullptr && !w->Stays()) DeleteWindowById(WCL_ERRMSG, 0);
	SetRedErrorSquare(INVALID_TILE); // it is there without a message, too, if the player wants none
}

/** The player has asked for it, even if he wants no messages. */
void ShowEstimatedCostOrIncome(Money cost, int x, int y)
{
	int duration = _settings_client.gui.errmsg_duration;
	if (duration == 0) duration = ClientSettings().gui.errmsg_duration;
	SetDParam(0, cost < 0 ? -cost : cost);
	ShowNoteFor(duration, cost < 0 ? TXT_COMMON_ESTIMATED_INCOME : TXT_COMMON_ESTIMATED_COST, x, y);
}
