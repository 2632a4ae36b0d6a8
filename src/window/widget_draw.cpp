/**
 * How widgets look.
 *
 * The target of drawing is in the window's coordinates, and all sides of a rectangle belong to it.
 */
#include <algorithm>

#include "catalogue/sprites.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "text/language.h"
#include "viewport/viewport_func.h"
#include "window/draw.h"
#include "window/frame_parts.h"
#include "window/querystring.h"
#include "window/sortlist.h"
#include "window/window.h"

namespace {

// Draws a window by walking its tree of widgets from the root: containers pass the call on to what
// they hold, and leaves, panels and viewports put pixels on the target. A numbered leaf or panel
// first has the window set its text parameters, then draws its common look, and then lets the
// window draw over that. List rows follow, then what a panel holds, and last the pattern of a
// disabled widget, so that it covers the rest. Pressed looks come from the widget's own state or,
// for scrollbars, title boxes and the resize box, from the window's.
constexpr int SCROLL_BUTTON_SIZE = 10; ///< along a scrollbar

/** Letters begin at even pixels, and so may reach one pixel beyond their widget. */
bool IsOutsideTarget(const Rect &r)
{
	// The extra pixel counts at the left and right but not at the top and bottom. With a target
	// that starts at 0 and is 100 wide, a widget whose left is 100 is still drawn, and one at 101
	// is skipped.
	return r.left - 1 >= _cur_dpi->left + _cur_dpi->width || r.right + 1 < _cur_dpi->left ||
		   r.top >= _cur_dpi->top + _cur_dpi->height || r.bottom < _cur_dpi->top;
}

/** The highest line at which a text of this height stands in the middle. */
int MiddleOf(const Rect &r, int height) { return r.top + std::max(0, (r.bottom - r.top - height + 1) / 2); }

// The picture stands in the middle, but at least one pixel from the left and top, so one that is
// too large runs over the right and bottom sides instead. In a width of 20, a picture of 12 starts
// 4 pixels in, or 5 while the button is lowered.
void DrawPictureButton(const Rect &r, Colours colour, SpriteID sprite, bool lowered)
{
	DrawFrameRect(r, colour, Lowered(lowered));
	const Dimension size = GetSpriteSize(sprite);
	const int x = r.left + std::max(1, (r.Width() - static_cast<int>(size.width)) / 2);
	const int y = r.top + std::max(1, (r.Height() - static_cast<int>(size.height)) / 2);
	DrawSprite(sprite, 0, x + lowered, y + lowered);
}

/** Of a text on the face of a widget that doesn't colour itself. */
TextColour GetLabelColour(Colours face) { return GetReadableColour(Shade(face, SHADE_FACE)); }

// `face` is the shade that lies behind the text, not a colour scheme, because the text colour is
// chosen to be readable on it. Both sides move by `lowered`, which shifts the middle by one whole
// pixel along with the pressed button.
void DrawLabel(const Rect &r, uint8_t face, StringID string, bool lowered)
{
	if (string == 0) return;
	const int y = MiddleOf(r, GetStringBoundingBox(string).height) + lowered;
	DrawString(r.left + lowered, r.right + lowered, y, string, GetReadableColour(face), ALIGN_CENTRE);
}

void DrawInset(const Rect &r, Colours colour, StringID string)
{
	DrawFrameRect(r, colour, FRAME_LOWERED | FRAME_DARKENED);
	if (string != 0) DrawString(r.left + 2, r.right - 2, r.top + 1, string, GetLabelColour(colour));
}

/** Columns and rows between engraved lines. */
void DrawMatrix(const Rect &r, Colours colour, bool lowered, uint32_t data)
{
	DrawFrameRect(r, colour, Lowered(lowered));
	// The low byte holds the columns and the next one the rows, as `Grid` packs them: `Grid{3, 2}`
	// gives 0x0203. A zero counts as one, which also keeps the divisions below from dividing by
	// zero.
	const int columns = std::max<int>(data & 0xFF, 1);
	const int rows = std::max<int>(data >> 8 & 0xFF, 1);
	// The division rounds down and the last column takes what is left: a width of 100 in 3 columns
	// puts lines at 33 and 66, and the last column is 34 wide. Whatever finds the cell under a
	// pointer has to round in the same way.
	const int column_width = r.Width() / columns;
	const int row_height = r.Height() / rows;

	// The lighter lines come first, on the borders of the cells, then the dark ones a pixel before
	// them. Drawn in this order, the dark lines stay unbroken where rows and columns cross.
	for (const int offset : {0, -1}) {
		const uint8_t shade = Shade(colour, offset == 0 ? SHADE_LOWERED_FACE : SHADE_GRID_DARK);
		for (int i = 1; i < columns; i++) {
			const int x = r.left + i * column_width + offset;
			GfxFillRect(x, r.top + 1, x, r.bottom - 1, shade);
		}
		for (int i = 1; i < rows; i++) {
			const int y = r.top + i * row_height + offset;
			GfxFillRect(r.left + 1, y, r.right - 1, y, shade);
		}
	}
}

/**
 * An engraved line that the title interrupts. The small display would show a dark line and a light one beside it as
 * grey: the dark ones stand at odd places of the screen, so that it keeps them apart.
 */
void DrawFrame(Rect r, Colours colour, StringID string)
{
	const uint8_t dark = Shade(colour, SHADE_DARK);
	const uint8_t light = Shade(colour, SHADE_LIGHT);
	int dark_y = r.top + 4;
	// Stays at the left side when there is no title, so that in languages read from the left the
	// stretch behind the title then covers the whole top.
	int title_end = r.left;
	if (string != 0) {
		title_end = DrawString(r.left + 6, r.right - 6, r.top, string, GetLabelColour(colour));
		dark_y = r.top + GetCharacterHeight(FS_NORMAL) / 2 - 1;
	}
	// Comes after the title has had its say about the height, so that both cases end on a row that
	// suits the small display. The light line hangs on the dark one and must be worked out after
	// this.
	dark_y = SharpRow(dark_y) + 1;
	const int light_y = dark_y + 1;
	// From here on the dark line of each pair lies left of or above its light one: at the left
	// side they stand at `r.left` and `r.left + 1`, at the right side at `r.right - 1` and
	// `r.right`.
	r.left = SharpColumn(r.left) + 1;
	r.right = SharpColumn(r.right);
	r.bottom = SharpRow(r.bottom);

	if (!IsRightToLeft()) {
		GfxFillRect(r.left, dark_y, r.left + 4, dark_y, dark);
		GfxFillRect(r.left + 1, light_y, r.left + 4, light_y, light);
		GfxFillRect(title_end, dark_y, r.right - 1, dark_y, dark);
		GfxFillRect(title_end, light_y, r.right - 2, light_y, light);
	} else {
		// Here the title stands at the right and `title_end` is taken as its left end, so the long
		// stretch stops two pixels before it. Without a title it runs to where the short stretch
		// at the right begins, and leaves no gap.
		const int line_end = string != 0 ? title_end - 2 : r.right - 5;
		GfxFillRect(r.left, dark_y, line_end, dark_y, dark);
		GfxFillRect(r.left + 1, light_y, line_end, light_y, light);
		GfxFillRect(r.right - 5, dark_y, r.right - 1, dark_y, dark);
		GfxFillRect(r.right - 5, light_y, r.right - 2, light_y, light);
	}

	// The upright lines stop short of the bottom pair, which is drawn last and closes the corners.
	// The inner light line also starts one row lower, to leave the light line at the top whole.
	GfxFillRect(r.left, light_y, r.left, r.bottom - 1, dark);
	GfxFillRect(r.left + 1, light_y + 1, r.left + 1, r.bottom - 2, light);
	GfxFillRect(r.right - 1, light_y, r.right - 1, r.bottom - 2, dark);
	GfxFillRect(r.right, dark_y, r.right, r.bottom - 1, light);
	GfxFillRect(r.left + 1, r.bottom - 1, r.right - 1, r.bottom - 1, dark);
	GfxFillRect(r.left, r.bottom, r.right, r.bottom, light);
}

/** A small box of a title bar; its first picture is that of the lowered one. */
void DrawSwitchBox(const Rect &r, Colours colour, SpriteID pictures, bool lowered)
{
	DrawFrameRect(r, colour, Lowered(lowered));
	DrawSprite(pictures + !lowered, 0, r.left + 2 + lowered, r.top + 3 + lowered);
}

/** Which parts of a scrollbar are pressed. */
struct ScrollbarPresses {
	bool first;
	bool thumb;
	bool second;
};

// The window has one set of flags for pressed parts, shared by its three scrollbars; two more
// flags tell which bar they belong to. With neither of those set it is the first upright one, so a
// new kind of bar needs a case here, or it would leave that one looking pressed.
ScrollbarPresses GetScrollbarPresses(const Window *w, WidgetType type)
{
	const WindowFlags which = w->flags & (WFL_SCROLL2 | WFL_HSCROLL);
	// If both flags were set, the horizontal bar would win, because the second upright one asks
	// for exactly its own flag. At most one bar thus looks pressed.
	const bool in_use = type == WGT_HSCROLLBAR    ? (which & WFL_HSCROLL) != 0
						: type == WGT_VSCROLLBAR2 ? which == WFL_SCROLL2
												  : which == WFL_NONE;
	return {in_use && (w->flags & WFL_SCROLL_UP) != 0, in_use && (w->flags & WFL_SCROLL_THUMB) != 0,
		in_use && (w->flags & WFL_SCROLL_DOWN) != 0};
}

void DrawVerticalScrollbar(const Rect &r, Colours colour, const ScrollbarPresses &pressed, const Scrollbar &scrollbar)
{
	const uint8_t dark = Shade(colour, SHADE_DARK);
	const uint8_t light = Shade(colour, SHADE_LIGHT);
	// The track lies between the buttons, both ends included. A bar from 0 to 99 has its buttons
	// at 0 to 9 and 90 to 99, and the track from 10 to 89.
	const int track_top = r.top + SCROLL_BUTTON_SIZE;
	const int track_bottom = r.bottom - SCROLL_BUTTON_SIZE;

	DrawFrameRect(r.left, r.top, r.right, track_top - 1, colour, Lowered(pressed.first));
	DrawString(r.left + pressed.first, r.right + pressed.first, r.top + pressed.first, UPARROW, TC_BLACK, ALIGN_CENTRE);
	DrawFrameRect(r.left, track_bottom + 1, r.right, r.bottom, colour, Lowered(pressed.second));
	DrawString(r.left + pressed.second, r.right + pressed.second, track_bottom + 1 + pressed.second, DOWNARROW,
		TC_BLACK, ALIGN_CENTRE);

	// The light ground has to be there first, since the checkered fill leaves every other pixel as
	// it was.
	GfxFillRect(r.left, track_top, r.right, track_bottom, light);
	GfxFillRect(r.left, track_top, r.right, track_bottom, dark, FILL_CHECKER);
	for (const int x : {2, 7}) {
		GfxFillRect(r.left + x, track_top, r.left + x, track_bottom, dark);
		GfxFillRect(r.left + x + 1, track_top, r.left + x + 1, track_bottom, light);
	}

	// It is given the ends of the whole bar, buttons included, not those of the track. The thumb
	// is drawn last because it lies on top of the track and its grooves.
	const ScrollbarThumb thumb = GetScrollbarThumb(scrollbar, r.top, r.bottom);
	DrawFrameRect(r.left, thumb.start, r.right, thumb.end, colour, Lowered(pressed.thumb));
}

void DrawHorizontalScrollbar(const Rect &r, Colours colour, const ScrollbarPresses &pressed, const Scrollbar &scrollbar)
{
	const uint8_t dark = Shade(colour, SHADE_DARK);
	const uint8_t light = Shade(colour, SHADE_LIGHT);
	const int track_left = r.left + SCROLL_BUTTON_SIZE;
	const int track_right = r.right - SCROLL_BUTTON_SIZE;

	// The left button shows the left arrow in all languages; unlike those of `GetArrowSprite`,
	// these pictures don't change sides.
	DrawPictureButton({r.left, r.top, track_left - 1, r.bottom}, colour, SPR_ARROW_LEFT_RIGHT, pressed.first);
	DrawPictureButton({track_right + 1, r.top, r.right, r.bottom}, colour, SPR_ARROW_LEFT_RIGHT + 1, pressed.second);

	GfxFillRect(track_left, r.top, track_right, r.bottom, light);
	GfxFillRect(track_left, r.top, track_right, r.bottom, dark, FILL_CHECKER);
	for (const int y : {2, 7}) {
		GfxFillRect(track_left, r.top + y, track_right, r.top + y, dark);
		GfxFillRect(track_left, r.top + y + 1, track_right, r.top + y + 1, light);
	}

	const ScrollbarThumb thumb = GetScrollbarThumb(scrollbar, r.left, r.right);
	DrawFrameRect(thumb.start, r.top, thumb.end, r.bottom, colour, Lowered(pressed.thumb));
}

void DrawScrollbar(const Window *w, const Rect &r, Colours colour, WidgetType type)
{
	const ScrollbarPresses pressed = GetScrollbarPresses(w, type);
	if (type == WGT_HSCROLLBAR) return DrawHorizontalScrollbar(r, colour, pressed, w->hscroll);
	DrawVerticalScrollbar(r, colour, pressed, type == WGT_VSCROLLBAR ? w->vscroll : w->vscroll2);
}

/** It stands in the corner that the player pulls. */
void DrawResizeBox(const Window *w, const Rect &r, Colours colour)
{
	// The side is judged by where the box stands in the window, so a layout that is mirrored gets
	// the right picture without a flag of its own.
	const bool on_left = r.left < w->width / 2;
	const bool sizing = (w->flags & (WFL_SIZING_LEFT | WFL_SIZING_RIGHT)) != 0;
	DrawFrameRect(r, colour, Lowered(sizing));
	DrawSprite(
		on_left ? SPR_RESIZE_LEFT : SPR_RESIZE_RIGHT, 0, r.left + (on_left ? 2 : 3) + sizing, r.top + 3 + sizing);
}

// The picture of the right arrow follows that of the left one, so a truth value can be added to
// choose. `ARROW_DECREASE` adds 0 and points left, or adds 1 and points right where one reads from
// the right. Any unknown kind points right.
SpriteID GetArrowSprite(uint32_t kind)
{
	switch (kind) {
		case ARROW_DECREASE: return SPR_ARROW_LEFT_RIGHT + IsRightToLeft();
		case ARROW_INCREASE: return SPR_ARROW_LEFT_RIGHT + !IsRightToLeft();
		case ARROW_LEFT: return SPR_ARROW_LEFT_RIGHT;
		default: return SPR_ARROW_LEFT_RIGHT + 1;
	}
}

} // namespace

/* Drawing widgets. */

Rect NWidgetBase::GetCurrentRect() const
{
	// Both ends belong to the rectangle, hence the minus one: at 10 with a width of 20 it reaches
	// from 10 to 29. A width of 0 gives a right side before the left one, so the `Draw` methods
	// that use it for frames test the size first.
	const int left = this->pos_x;
	const int top = this->pos_y;
	return {
		left, top, left + static_cast<int>(this->current_width) - 1, top + static_cast<int>(this->current_height) - 1};
}

/** Draws the frame of a disabled widget's inside in a pattern that lets it shine through. */
void NWidgetCore::DrawDisabled() const
{
	if (!this->IsDisabled()) return;
	const Rect inside = Shrink(this->GetCurrentRect(), 1);
	GfxFillRect(
		inside.left, inside.top, inside.right, inside.bottom, Shade(this->colour, SHADE_DISABLED), FILL_CHECKER);
}

/** Draws what is alike for all leaves of a type; the window adds the rest. */
static void DrawLeaf(const NWidgetLeaf &leaf, const Window *w, const Rect &r)
{
	const bool lowered = leaf.IsLowered();
	// Only the types that show a text may use this; for the others the same number is a picture,
	// an arrow or the size of a grid.
	const StringID string = static_cast<StringID>(leaf.data);
	switch (leaf.type) {
		case WGT_PUSH_PANEL: DrawFrameRect(r, leaf.colour, Lowered(lowered)); break;
		case WGT_IMAGE_BTN:
			DrawPictureButton(r, leaf.colour, leaf.data, lowered);
			if (lowered) DrawChoiceFrame(r);
			break;
		case WGT_PUSH_IMAGE_BTN: DrawPictureButton(r, leaf.colour, leaf.data, lowered); break;
		case WGT_IMAGE_TWIN_BTN: DrawPictureButton(r, leaf.colour, leaf.data + lowered, lowered); break;
		case WGT_ARROW_BTN: DrawPictureButton(r, leaf.colour, GetArrowSprite(leaf.data), lowered); break;
		case WGT_TEXT_BTN:
		case WGT_PUSH_TEXT_BTN:
			// `DrawTextButton` paints the button and returns the shade of its face, which the
			// label needs for a readable colour. As an argument it is done before the label is
			// drawn, so the text ends up on top.
			DrawLabel(r, DrawTextButton(r, leaf.colour, lowered, (leaf.type & WGT_PUSH) == 0), string, lowered);
			break;
		case WGT_TEXT_TWIN_BTN:
			DrawFrameRect(r, leaf.colour, Lowered(lowered));
			DrawLabel(r, Shade(leaf.colour, SHADE_FACE), string + lowered, lowered);
			break;
		case WGT_LABEL: DrawLabel(r, Shade(leaf.colour, SHADE_FACE), string, lowered); break;
		case WGT_PLAIN_TEXT:
			if (string == 0) break;
			DrawString(r.left, r.right, MiddleOf(r, GetStringBoundingBox(string).height), string, leaf.text_colour);
			break;
		case WGT_MATRIX: DrawMatrix(r, leaf.colour, lowered, leaf.data); break;
		case WGT_EDIT_BOX:
			DrawFrameRect(r, leaf.colour, FRAME_LOWERED | FRAME_DARKENED);
			// Only a window that handles typing has a text to put in; in any other the box stays
			// an empty frame.
			if (const auto *typed = dynamic_cast<const QueryStringBaseWindow *>(w)) typed->DrawEditBox(leaf.index);
			break;
		case WGT_VSCROLLBAR:
		case WGT_VSCROLLBAR2:
		case WGT_HSCROLLBAR: DrawScrollbar(w, r, leaf.colour, leaf.type); break;
		case WGT_CAPTION: DrawCaption(r, leaf.colour, w->owner, string); break;
		case WGT_SHADE_BOX: DrawSwitchBox(r, leaf.colour, SPR_SHADE_BOX, w->IsShaded()); break;
		case WGT_STICKY_BOX: DrawSwitchBox(r, leaf.colour, SPR_STICKY_BOX, (w->flags & WFL_STICKY) != 0); break;
		case WGT_RESIZE_BOX: DrawResizeBox(w, r, leaf.colour); break;
		case WGT_CLOSE_BOX:
			DrawFrameRect(r, leaf.colour);
			DrawString(r.left + 2, r.right - 1, r.top + 2, string, TC_BLACK, ALIGN_CENTRE);
			break;
		case WGT_DROPDOWN: DrawButtonDropdown(r, leaf.colour, false, lowered, string); break;
		case WGT_DROPDOWN_BTN:
			// The two halves are pressed apart from each other: the button by the usual lowered
			// state, the arrow by its own display flag while the list is open.
			DrawButtonDropdown(r, leaf.colour, lowered, (leaf.display_flags & DISP_DROPDOWN_ACTIVE) != 0, string);
			break;
		default: break; // the window draws it
	}
}

// Has to set the parameters before anything is drawn, as the widget's text is put together from
// them. Widgets without a number are never announced to the window.
void NWidgetLeaf::Draw(const Window *w)
{
	const Rect r = this->GetCurrentRect();
	if (this->current_width == 0 || this->current_height == 0 || IsOutsideTarget(r)) return;
	if (this->index >= 0) w->SetStringParameters(this->index);
	// Written anew at each drawing, so the button names the current criterion without anyone
	// telling it of a change. It overwrites any text from the table, and relies on the window
	// having a `sorted_list`.
	if (this->sort_role == SR_CRITERIA) this->data = w->sorted_list->GetCriteria()[w->sorted_list->GetSortType()];

	DrawLeaf(*this, w, r);
	if (this->sort_role == SR_DIRECTION || this->sort_role == SR_CRITERION) this->DrawSortButtonState(w);
	if (this->index >= 0) w->DrawWidget(r, this->index);
	this->DrawRows(w);
	this->DrawDisabled();
}

void NWidgetBackground::Draw(const Window *w)
{
	const Rect r = this->GetCurrentRect();
	if (this->current_width == 0 || this->current_height == 0 || IsOutsideTarget(r)) return;
	if (this->index >= 0) w->SetStringParameters(this->index);

	const StringID string = static_cast<StringID>(this->data);
	switch (this->type) {
		case WGT_INSET: DrawInset(r, this->colour, string); break;
		case WGT_FRAME: DrawFrame(r, this->colour, string); break;
		default: DrawFrameRect(r, this->colour, Lowered(this->IsLowered())); break;
	}

	if (this->index >= 0) w->DrawWidget(r, this->index);
	this->DrawRows(w);
	// What the panel holds comes after the window's own drawing and the rows, and so lies over
	// them. The disabled pattern below then covers the contents too.
	if (this->child != nullptr) this->child->Draw(w);
	this->DrawDisabled();
}

void NWidgetViewport::Draw(const Window *w)
{
	// The setting is global, so it is put back right after the viewport is drawn; otherwise
	// whatever is drawn next would lose its transparency as well.
	const uint32_t transparency = _transparency_opt;
	if ((this->display_flags & DISP_NO_TRANSPARENCY) != 0) _transparency_opt = 0;
	DrawWindowViewport(w);
	_transparency_opt = transparency;

	if ((this->display_flags & (DISP_SHADE_GREY | DISP_SHADE_DIMMED)) == 0) return;
	const Rect r = this->GetCurrentRect();
	// If both flags are set, dimming wins over grey.
	const bool dimmed = (this->display_flags & DISP_SHADE_DIMMED) != 0;
	GfxFillRect(r.left, r.top, r.right, r.bottom, dimmed ? SPR_MAP_TRANSPARENT : SPR_MAP_GREY, FILL_RECOLOUR);
}

void NWidgetSpacer::Draw(const Window *) {}

// There is no test against the target here; the children make their own.
void NWidgetPIPContainer::Draw(const Window *w)
{
	for (const auto &child : this->children) child->Draw(w);
}

void NWidgetStacked::Draw(const Window *w)
{
	if (!this->IsHidden()) this->children.at(this->displayed_plane)->Draw(w);
}

void Window::DrawWidgets() const
{
	this->nested_root->Draw(this);
	// Comes after the tree, because the border lies over the widgets at the window's edge.
	if ((this->flags & WFL_WHITE_BORDER_MASK) != 0) {
		DrawFrameRect(0, 0, this->width - 1, this->height - 1, COLOUR_WHITE, FRAME_BORDER_ONLY);
	}
}

// Turns the place in the window into one on the screen. Unlike in `GetCurrentRect`, the right and
// bottom ends lie one past the last pixel: 20 wide at 10, in a window at 100, gives 110 to 130.
void NWidgetBase::SetDirty(const Window *w) const
{
	const int left = w->left + this->pos_x;
	const int top = w->top + this->pos_y;
	SetDirtyBlocks(left, top, left + this->current_width, top + this->current_height);
}

// A spacer draws nothing, so there is nothing of it to draw again.
void NWidgetSpacer::SetDirty(const Window *) const {}
