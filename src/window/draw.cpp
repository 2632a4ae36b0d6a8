/**
 * Frames, buttons and marks that windows and widgets share. All sides of a rectangle belong to it.
 */
#include "window/draw.h"

#include <utility>

#include "catalogue/sprites.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "text/language.h"
#include "window/frame_parts.h"
#include "window/outside.h"

// Draws the frames, buttons, captions and marks that windows share, and measures the room their
// texts need. DrawFrameRect lays light and dark edges around a face, and the buttons, switches and
// captions are built on it. Where a background's colour varies, its palette entry or a matching
// text colour is worked out first, so that the text drawn over it can be read; the background
// therefore has to be drawn before the text. Nothing is kept between calls.
void DrawFrameRect(int left, int top, int right, int bottom, Colours colour, FrameFlags flags)
{
	// What is already on the screen is only recoloured, so the colour and the other flags have no
	// effect here.
	if ((flags & FRAME_TRANSPARENT) != 0) {
		GfxFillRect(left, top, right, bottom, SPR_MAP_TRANSPARENT, FILL_RECOLOUR);
		return;
	}

	const uint8_t dark = Shade(colour, SHADE_DARK);
	const uint8_t light = Shade(colour, SHADE_LIGHT);
	uint8_t interior = Shade(colour, SHADE_FACE);
	if ((flags & FRAME_LOWERED) != 0) {
		// The four lines share no pixel. Raised or lowered, the dark sides take the top right and
		// the bottom left corner.
		GfxFillRect(left, top, left, bottom, dark);
		GfxFillRect(left + 1, top, right, top, dark);
		GfxFillRect(right, top + 1, right, bottom - 1, light);
		GfxFillRect(left + 1, bottom, right, bottom, light);
		if ((flags & FRAME_DARKENED) == 0) interior = Shade(colour, SHADE_LOWERED_FACE);
	} else {
		GfxFillRect(left, top, left, bottom - 1, light);
		GfxFillRect(left + 1, top, right - 1, top, light);
		GfxFillRect(right, top, right, bottom - 1, dark);
		GfxFillRect(left, bottom, right, bottom, dark);
	}
	if ((flags & FRAME_BORDER_ONLY) == 0) GfxFillRect(left + 1, top + 1, right - 1, bottom - 1, interior);
}

// Returns the palette entry from which the caller derives a readable text colour with
// GetReadableColour.
uint8_t DrawTextButton(const Rect &r, Colours colour, bool lowered, bool stays_pressed)
{
	DrawFrameRect(r, colour, Lowered(lowered));
	if (!lowered || !stays_pressed) return Shade(colour, SHADE_FACE);
	// One pixel is left out on each side, so that the lowered edges stay visible around the dark
	// face.
	const Rect inside = Shrink(r, 1);
	GfxFillRect(inside.left, inside.top, inside.right, inside.bottom, Shade(colour, SHADE_DISABLED));
	return Shade(colour, SHADE_DISABLED);
}

void DrawButtonDropdown(const Rect &r, Colours colour, bool button_pressed, bool arrow_pressed, StringID string)
{
	const bool rtl = IsRightToLeft();
	// For r from 0 to 99 the arrow takes 88 to 99 and the button 0 to 87; from right to left the
	// arrow takes 0 to 11 and the button 12 to 99.
	const Rect arrow = rtl ? Rect{r.left, r.top, r.left + ARROW_WIDTH - 1, r.bottom}
						   : Rect{r.right - ARROW_WIDTH + 1, r.top, r.right, r.bottom};
	const Rect button = rtl ? Rect{r.left + ARROW_WIDTH, r.top, r.right, r.bottom}
							: Rect{r.left, r.top, r.right - ARROW_WIDTH, r.bottom};

	const uint8_t face = DrawTextButton(button, colour, button_pressed, true);
	DrawFrameRect(arrow, colour, Lowered(arrow_pressed));
	DrawString(arrow.left + arrow_pressed, arrow.right, r.top + 1 + arrow_pressed, DOWNARROW, TC_BLACK, ALIGN_CENTRE);
	if (string != 0) {
		// A pressed part counts as 1 here, which moves its text a pixel down and to the right with
		// the button.
		DrawString(button.left + 2 + button_pressed, button.right - 2 + button_pressed, r.top + 1 + button_pressed,
			string, GetReadableColour(face));
	}
}

void DrawArrowButtons(int x, int y, Colours colour, ArrowButtons pressed, bool can_become_less, bool can_become_more)
{
	constexpr int WIDTH = SWITCH_WIDTH / 2;
	constexpr int HEIGHT = 9;
	// From right to left the left button makes the value more. Only the limits are swapped,
	// because `pressed` names a side and not a meaning.
	if (IsRightToLeft()) std::swap(can_become_less, can_become_more);

	for (int i = 0; i < 2; i++) {
		const Rect r{x + i * WIDTH, y + 1, x + i * WIDTH + WIDTH - 1, y + HEIGHT};
		DrawFrameRect(r, colour, Lowered(pressed == ARROWS_LEFT_PRESSED + i));
		DrawSprite(SPR_ARROW_LEFT_RIGHT + i, 0, r.left + 1, r.top);
		// The checker pattern goes over the finished button and its arrow, and only where the
		// value can't go further that way.
		if (i == 0 ? can_become_less : can_become_more) continue;
		GfxFillRect(r.left + 1, r.top, r.right, r.bottom - 1, Shade(colour, SHADE_DISABLED), FILL_CHECKER);
	}
}

void DrawSwitch(int x, int y, bool on, bool can_change)
{
	constexpr int HEIGHT = 9;
	// First index: on; second: can be changed. A switch that is off and fixed is cream, one that
	// is on and fixed dark green.
	constexpr Colours COLOURS[2][2] = {{COLOUR_CREAM, COLOUR_RED}, {COLOUR_DARK_GREEN, COLOUR_GREEN}};
	DrawFrameRect(x, y, x + SWITCH_WIDTH - 1, y + HEIGHT - 1, COLOURS[on][can_change], Lowered(on));
}

TextColour GetReadableColour(uint8_t background)
{
	constexpr int DARK = 120; ///< of 255
	const Colour &c = _cur_palette[background];
	// Weighted brightness: pure green gives 255 * 6 / 10 = 153 and so black text, pure red gives
	// 76 and so white text.
	return (c.r() * 3 + c.g() * 6 + c.b()) / 10 < DARK ? TC_WHITE : TC_BLACK;
}

// Has to be called before the row's texts are drawn, as the bar would cover them. It is one line
// of normal text high.
TextColour MarkRow(int left, int right, int top, bool is_chosen)
{
	constexpr uint8_t BLACK = 0;
	if (!is_chosen) return TC_BLACK;
	GfxFillRect(left, top, right, top + GetCharacterHeight(FS_NORMAL) - 1, BLACK);
	return TC_WHITE;
}

void DrawChoiceFrame(const Rect &r)
{
	constexpr uint8_t WHITE = 15;
	GfxFillRect(r.left, r.top, r.right, r.top + 1, WHITE);
	GfxFillRect(r.left, r.bottom - 1, r.right, r.bottom, WHITE);
	GfxFillRect(r.left, r.top, r.left + 1, r.bottom, WHITE);
	GfxFillRect(r.right - 1, r.top, r.right, r.bottom, WHITE);
}

void DrawCaption(const Rect &r, Colours colour, Owner owner, StringID string)
{
	uint8_t face = Shade(colour, SHADE_FACE);
	DrawFrameRect(r, colour, FRAME_BORDER_ONLY);
	if (owner == INVALID_OWNER) {
		// The darkened inside has the shade SHADE_FACE, the same that `face` holds for choosing
		// the text colour below.
		DrawFrameRect(Shrink(r, 1), colour, FRAME_LOWERED | FRAME_DARKENED);
	} else {
		const Rect inside = Shrink(r, 2);
		face = Shade(GetCompanyColour(owner), SHADE_OWNER);
		// Only the border is drawn, since the company's colour fills the inside, two pixels in
		// from the edge.
		DrawFrameRect(Shrink(r, 1), colour, FRAME_LOWERED | FRAME_DARKENED | FRAME_BORDER_ONLY);
		GfxFillRect(inside.left, inside.top, inside.right, inside.bottom, face);
	}
	if (string != 0) DrawString(r.left + 2, r.right - 2, r.top + 2, string, GetReadableColour(face), ALIGN_CENTRE);
}

// Only ever enlarges the size, width and height each on their own, so calls for several texts can
// follow in any order.
void MakeRoomFor(Dimension *size, const Dimension &padding, StringID text)
{
	const Dimension room = GetStringBoundingBox(text);
	*size = maxdim(*size, {room.width + padding.width, room.height + padding.height});
}

void MakeRoomFor(Dimension *size, const Dimension &padding, std::span<const StringID> texts)
{
	for (const StringID text : texts) {
		if (text == INVALID_STRING_ID) return;
		MakeRoomFor(size, padding, text);
	}
}

Dimension MeasureTexts(StringID first, int count)
{
	Dimension size;
	for (int i = 0; i < count; i++) MakeRoomFor(&size, {}, first + i);
	return size;
}
