/** The window of a small text, which closes when the button that it waits for is released, or the pointer moves. */
#include "window/tooltip.h"

#include <algorithm>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "video/frame.h"
#include "window/window.h"

using namespace widgets;

namespace {

constexpr uint32_t MAX_TEXT_WIDTH = 194;
constexpr uint32_t LONG_TEXT = 6 * MAX_TEXT_WIDTH; ///< such ones may be twice as wide
constexpr int LINE_COLOUR = 0;
constexpr int FACE_COLOUR = 68; ///< yellow

constexpr Widgets _nested_tooltips_widgets{
	Panel{COLOUR_GREY, Index{0}, MinSize{200, 32}},
};

constexpr WindowDesc _tool_tips_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_TOOLTIPS,
	.nwid_parts = _nested_tooltips_widgets,
};

enum class ShownWhile { LEFT_BUTTON, RIGHT_BUTTON, POINTER_RESTS };

struct TooltipsWindow : Window {
	TooltipsWindow(StringID string, std::vector<StringParameter> params, ShownWhile shown_while)
		: string(string), params(std::move(params)), shown_while(shown_while)
	{
		this->InitNested(_tool_tips_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
		this->flags |= WFL_OUT_OF_REACH; // a fast pointer runs into the size of what it drags over
	}

	/** Below the pointer, or above it at the lower end of the view. */
	Point OnInitialPosition(const WindowDesc &, int sm_width, int sm_height, int) override
	{
		const int highest = GetMainViewTop() + 2;
		const int lowest = GetMainViewBottom() - 2;
		int y = Clamp(_cursor.pos.y + _cursor.size.y + _cursor.offs.y + 5, highest, lowest);
		if (y + sm_height > lowest) y = std::min(_cursor.pos.y + _cursor.offs.y - 5, lowest) - sm_height;
		return {Clamp(_cursor.pos.x - sm_width / 2, 0, std::max(0, _screen.width - sm_width)), y};
	}

	void UpdateWidgetSize(int, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		this->SetParameters();
		const uint32_t length = GetStringBoundingBox(this->string).width;
		size->width = std::min(length, length > LONG_TEXT ? 2 * MAX_TEXT_WIDTH : MAX_TEXT_WIDTH);
		size->height = GetStringHeight(this->string, size->width) + 4;
		size->width += 6;
	}

	void DrawWidget(const Rect &r, int) const override
	{
		GfxFillRect(r.left, r.top, r.right, r.bottom, LINE_COLOUR);
		GfxFillRect(r.left + 1, r.top + 1, r.right - 1, r.bottom - 1, FACE_COLOUR);
		this->SetParameters();
		DrawStringMultiLine(r.left + 2, r.right - 2, r.top + 1, r.bottom - 1, this->string, TC_BLACK, ALIGN_CENTRE);
	}

	void OnMouseLoop() override
	{
		if (this->shown_while == ShownWhile::POINTER_RESTS) return;
		if (!(this->shown_while == ShownWhile::LEFT_BUTTON ? _left_button_down : _right_button_down)) this->Close();
	}

private:
	void SetParameters() const { std::copy(this->params.begin(), this->params.end(), _decode_parameters.begin()); }

	StringID string;
	std::vector<StringParameter> params;
	ShownWhile shown_while;
};

constexpr Point NOT_YET_SEEN = {-1, -1};

struct {
	Point pos = NOT_YET_SEEN;
	uint32_t since = 0;                ///< in the time of `_realtime_tick`
	bool is_over = false;              ///< nothing more is told before the pointer moves
	const Window *explained = nullptr; ///< whose tooltip is shown; it may have gone
} _rest;

/** Lists are read with a resting pointer, and no explanation may cover them then. */
bool ExplainsItself(const NWidgetCore &nw)
{
	switch (WithoutPush(nw.type)) {
		case WGT_PANEL:
		case WGT_EMPTY: return nw.resize_y == 0; // lists become longer
		case WGT_IMAGE_BTN:
		case WGT_IMAGE_TWIN_BTN:
		case WGT_TEXT_BTN:
		case WGT_TEXT_TWIN_BTN:
		case WGT_DROPDOWN:
		case WGT_DROPDOWN_BTN:
		case WGT_EDIT_BOX:
		case WGT_SHADE_BOX:
		case WGT_STICKY_BOX:
		case WGT_RESIZE_BOX:
		case WGT_CLOSE_BOX: return true;
		default: return false;
	}
}

} // namespace

void GuiShowTooltips(StringID str, std::vector<StringParameter> params, bool use_left_mouse_button)
{
	DeleteWindowById(WCL_TOOLTIPS, 0);
	const ShownWhile shown_while = use_left_mouse_button ? ShownWhile::LEFT_BUTTON : ShownWhile::RIGHT_BUTTON;
	if (str != 0) OpenWindow<TooltipsWindow>(str, std::move(params), shown_while);
}

std::string GetTooltip(const Window &w, const NWidgetCore &nw)
{
	if (nw.tooltip == 0) return {};
	if (nw.index >= 0) w.SetStringParameters(nw.index);
	return GetString(nw.tooltip);
}

void WatchRestOfPointer(bool has_clicked)
{
	const bool is_gone =
		_rest.explained != nullptr && FindWindowFromPt(_cursor.pos.x, _cursor.pos.y) != _rest.explained;
	if (!has_clicked && !is_gone && _cursor.pos == _rest.pos) return;
	if (_rest.explained != nullptr) GuiShowTooltips(0);
	const bool has_moved = _rest.pos != NOT_YET_SEEN; // the menu opens below a pointer that nobody put there
	_rest = {.pos = _cursor.pos, .since = _realtime_tick, .is_over = has_clicked || !has_moved};
}

void ExplainAtRest(const Window &w, const NWidgetCore &nw, Point pt)
{
	constexpr uint32_t REST_TIME = 800; // milliseconds
	if (_rest.is_over || _realtime_tick - _rest.since < REST_TIME) return;
	_rest.is_over = true;
	DrawDirtyBlocks(); // what a list shows may have gone since it was drawn
	std::string text = DropControlCodes(w.GetCutTextAt(nw.index, pt));
	if (text.empty() && ExplainsItself(nw)) text = GetTooltip(w, nw);
	if (text.empty()) return;
	DeleteWindowById(WCL_TOOLTIPS, 0);
	OpenWindow<TooltipsWindow>(
		TXT_COMMON_RAW_TEXT, std::vector{StringParameter(std::move(text))}, ShownWhile::POINTER_RESTS);
	_rest.explained = &w;
}
