/**
 * Labels on the map: names of towns and stations, and signs.
 *
 * A label keeps its size on the screen at every zoom level, so its area in the world grows with the distance. From
 * farthest away most plates would hide the land: marks in their owners' colours take their place.
 */
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/string_func.h"
#include "catalogue/texts/viewport.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "text/control_codes.h"
#include "text/strings_func.h"
#include "viewport/transparency.h"
#include "viewport/view_draw.h"
#include "viewport/viewport_func.h"
#include "window/draw.h"

namespace {

constexpr int MARGIN = 1; ///< around the text, on all sides

struct StringSpriteEntry {
	StringID string;
	Colours colour; ///< of the box; INVALID_COLOUR: none
	int x;          ///< top left corner, on the picture of the whole world
	int y;
	uint64_t params[2];
	int width; ///< on the screen
	bool is_mark;
};

std::vector<StringSpriteEntry> _labels;

constexpr int MARK_WIDTH = 12;
constexpr int MARK_HEIGHT = 8;

int GetLabelWidth(const ViewportSign *sign, bool is_mark) { return is_mark ? MARK_WIDTH : sign->width_normal; }

int GetLabelHeight(bool is_mark = false) { return is_mark ? MARK_HEIGHT : GetCharacterHeight(FS_NORMAL) + 2 * MARGIN; }

void DrawLabel(const StringSpriteEntry &label, ZoomLevel zoom)
{
	const bool boxed = label.colour != INVALID_COLOUR;
	const bool is_sign = label.string == TXT_VIEWPORT_SIGN;
	if (boxed && !is_sign && IsInvisibilitySet(TO_SIGNS)) return;

	const int x = UnscaleByZoom(label.x, zoom);
	const int y = SharpRow(UnscaleByZoom(label.y, zoom));
	const int bottom = y + GetLabelHeight(label.is_mark);
	if (label.is_mark) {
		DrawFrameRect(x, y, x + label.width, bottom, label.colour, FRAME_NONE);
		return;
	}
	const bool transparent = IsTransparencySet(TO_SIGNS);
	const bool has_plate = boxed && (is_sign || !transparent);
	TextColour colour = transparent && is_sign ? TC_WHITE : TC_BLACK; // that plate only darkens the ground
	if (has_plate) {
		constexpr int FACE = 5; // shade of plates
		if (!transparent) colour = GetReadableColour(_colour_gradient[label.colour][FACE]);
		DrawFrameRect(x, y, x + label.width, bottom, label.colour, transparent ? FRAME_TRANSPARENT : FRAME_NONE);
	} else if (boxed) {
		colour = static_cast<TextColour>(_colour_gradient[label.colour][6]) | TC_PALETTE_FLAG;
	}

	const std::string text = GetString(label.string, {label.params[0], label.params[1]});
	const int left = x + MARGIN;
	const int right = x + label.width - 1 - MARGIN;
	if (has_plate) {
		DrawString(left, right, y + MARGIN, text, colour, ALIGN_CENTRE);
	} else {
		DrawOutlinedString(left, right, y + MARGIN, text, colour);
	}
}

} // namespace

void DrawOutlinedString(int left, int right, int y, std::string_view text, TextColour colour)
{
	std::string letters;
	for (const WChar c : Utf8View(text)) {
		if (c < SCC_COLOUR || c > SCC_PREVIOUS_COLOUR) Utf8Append(letters, c);
	}
	constexpr Point SIDES[] = {{-LETTER_OUTLINE, 0}, {LETTER_OUTLINE, 0}, {0, -LETTER_OUTLINE}, {0, LETTER_OUTLINE}};
	for (const Point side : SIDES) {
		DrawString(left + side.x, right + side.x, y + side.y, letters, TC_BLACK, ALIGN_CENTRE);
	}
	DrawString(left, right, y, text, colour, ALIGN_CENTRE);
}

LabelRows GetLabelRows(const DrawPixelInfo *dpi)
{
	const int around = ScaleByZoom(LETTER_OUTLINE + 1, dpi->zoom); // places are rounded to pixels of the screen
	return {dpi->top - ScaleByZoom(GetLabelHeight(), dpi->zoom) - around, dpi->top + dpi->height + around};
}

void ViewportAddString(const DrawPixelInfo *dpi, ZoomLevel small_from, const ViewportSign *sign, StringID string_normal,
	StringID string_small, StringID string_small_shadow, uint64_t params_1, uint64_t params_2, Colours colour,
	bool mark_from_afar)
{
	const bool small = dpi->zoom >= small_from;
	const bool is_mark = mark_from_afar && dpi->zoom == ZOOM_OUT_8X;
	const int width = GetLabelWidth(sign, is_mark);
	const int half_width = ScaleByZoom(width / 2, dpi->zoom);
	const int left = sign->center - half_width;
	const int around = ScaleByZoom(LETTER_OUTLINE + 1, dpi->zoom);
	if (!GetLabelRows(dpi).Have(*sign) || left - around > dpi->left + dpi->width ||
		sign->center + half_width + around < dpi->left) {
		return;
	}

	const auto AddStringToDraw = [&](StringID string, int x, int y, Colours box) {
		_labels.push_back({string, box, x, y, {params_1, params_2}, width, is_mark});
	};
	if (!small) {
		AddStringToDraw(string_normal, left, sign->top, colour);
		return;
	}
	int top = sign->top;
	if (string_small_shadow != 0) {
		constexpr int SHADOW_OFFSET = 4; ///< a pixel of the screen where small texts begin
		AddStringToDraw(string_small_shadow, left + SHADOW_OFFSET, top, INVALID_COLOUR);
		top -= SHADOW_OFFSET;
	}
	AddStringToDraw(string_small, left, top, colour);
}

void DrawLabels(const DrawPixelInfo *view)
{
	if (_labels.empty()) return;

	/* In a large town, plates of stations would hide its name, and marks would hide both. */
	std::ranges::stable_sort(_labels, {}, [](const StringSpriteEntry &label) {
		return label.is_mark ? 0 : label.colour != INVALID_COLOUR ? 1 : 2;
	});

	DrawPixelInfo target = *view;
	target.zoom = ZOOM_NORMAL;
	target.left = UnscaleByZoom(view->left, view->zoom);
	target.top = UnscaleByZoom(view->top, view->zoom);
	target.width = UnscaleByZoom(view->width, view->zoom);
	target.height = UnscaleByZoom(view->height, view->zoom);

	const DrawInto unscaled(target);
	for (const StringSpriteEntry &label : _labels) DrawLabel(label, view->zoom);
	_labels.clear();
}

bool CheckClickOnViewportSign(const ViewPort *vp, int x, int y, const ViewportSign *sign, bool mark_from_afar)
{
	const bool is_mark = mark_from_afar && vp->zoom == ZOOM_OUT_8X;
	const int half_width = ScaleByZoom(GetLabelWidth(sign, is_mark) / 2, vp->zoom);
	const int height = ScaleByZoom(GetLabelHeight(is_mark), vp->zoom);

	x = ScaleByZoom(x - vp->left, vp->zoom) + vp->virtual_left;
	y = ScaleByZoom(y - vp->top, vp->zoom) + vp->virtual_top;
	return y >= sign->top && y < sign->top + height && x >= sign->center - half_width && x < sign->center + half_width;
}

void ViewportSign::UpdatePosition(int center, int top, StringID text)
{
	if (this->width_normal != 0) this->MarkDirty();

	this->center = center;
	this->top = top;
	this->width_normal = static_cast<uint16_t>(AtSharpPixel(GetStringBoundingBox(text).width + 1) + 2 * MARGIN);
	this->MarkDirty();
}

/** What the label may cover from farthest away. */
void ViewportSign::MarkDirty() const
{
	const int half_width = ScaleByZoom(this->width_normal / 2 + 1, ZOOM_OUT_8X);
	const int height = ScaleByZoom(GetCharacterHeight(FS_NORMAL) + 3, ZOOM_OUT_8X);
	MarkAllViewportsDirty(this->center - half_width, this->top - ScaleByZoom(1, ZOOM_OUT_8X), this->center + half_width,
		this->top + height);
}
