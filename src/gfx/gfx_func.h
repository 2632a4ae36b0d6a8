/**
 * Drawing: the screen, rectangles, lines, pictures and texts.
 *
 * Everything is drawn into `_cur_dpi` and cut at its edges. Nobody draws whenever he likes: what has changed is marked
 * dirty, and once per frame the windows draw the marked blocks again.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/function_ref.h"
#include "base/strings_type.h"
#include "gfx/gfx_type.h"

struct Sprite;
enum BlitterMode : uint8_t;

extern DrawPixelInfo _screen;     ///< the whole screen; `dst` is null while there is none
extern DrawPixelInfo *_cur_dpi;   ///< where everything is drawn
extern bool _screen_disable_anim; ///< `_screen` is some other picture just now

/** Draws into another target until the end of the block. */
class DrawInto {
public:
	explicit DrawInto(DrawPixelInfo &target) : before(_cur_dpi) { _cur_dpi = &target; }
	~DrawInto() { _cur_dpi = this->before; }
	DrawInto(const DrawInto &) = delete;
	DrawInto &operator=(const DrawInto &) = delete;

private:
	DrawPixelInfo *before;
};

/** The sizes of screen that the player may choose from. */
extern std::vector<Dimension> _resolutions;

/* Shapes. The right and bottom edges belong to them; colours are palette indices. */

void GfxFillRect(int left, int top, int right, int bottom, int colour, FillRectMode mode = FILL_OPAQUE);
/** A line in pixels of the target. */
void GfxDrawLine(int x, int y, int x2, int y2, int colour);
/** The visible edges of a box that three vectors span. */
void DrawBox(int x, int y, int dx1, int dy1, int dx2, int dy2, int dx3, int dy3);

/* Pictures. */

void DrawSprite(SpriteID img, PaletteID pal, int x, int y, const SubSprite *sub = nullptr);
/** Draws a stored picture; the modes that need one take their colour map from `_colour_remap_ptr`. */
void GfxMainBlitter(const Sprite *sprite, int x, int y, BlitterMode mode, const SubSprite *sub = nullptr);
extern const uint8_t *_colour_remap_ptr;
/** How much room a picture needs right of and below the point it is drawn at. */
Dimension GetSpriteSize(SpriteID sprid);

/** Makes `n` the part of the target with this left, top, width and height; false when nothing of it can be seen. */
bool FillDrawPixelInfo(DrawPixelInfo *n, int left, int top, int width, int height);

/*
 * Sharp pixels. The small display makes one pixel of four, so strokes of two pixels are sharp where they begin at an
 * even column and row of the screen. Texts do so by themselves. For everything else these tell the nearest place that
 * is not further right, or below.
 */

/** On the screen. */
constexpr int AtSharpPixel(int place) { return place & ~1; }
/** In what is drawn into. */
int SharpColumn(int x);
int SharpRow(int y);

/* What must be drawn again. Here the right and bottom edges don't belong to the rectangle. */

void SetDirtyBlocks(int left, int top, int right, int bottom);
void MarkWholeScreenDirty();
/** The marked blocks, once per frame. */
void DrawDirtyBlocks();
void RedrawScreenRect(int left, int top, int right, int bottom);
/** Moves a part of the screen; whoever calls it draws what is uncovered. */
void GfxScroll(int left, int top, int width, int height, int dx, int dy);

/** Tells the video driver that pixels have changed. */
void MakeScreenDirty(int left, int top, int width, int height);

/** After `_screen` has got another size. */
void ScreenSizeChanged();
bool ChangeResInGame(int width, int height);
bool ToggleFullScreen(bool fullscreen);
void SortResolutions();

/*
 * Texts. A text given by number takes its parameters from SetDParam; a text itself may hold any byte behind codes that
 * tell positions, so its length counts.
 */

extern FontSize
	_cur_fontsize; ///< the next text that is measured or drawn begins with it; drawing sets it back to normal

/**
 * One line, cut with "..." where it doesn't fit. Tells the end that was drawn: left for right-aligned texts, else
 * right.
 */
int DrawString(int left, int right, int top, StringID str, TextColour colour = TC_KEEP,
	StringAlignment align = ALIGN_LEFT, bool underline = false);
int DrawString(int left, int right, int top, std::string_view str, TextColour colour = TC_KEEP,
	StringAlignment align = ALIGN_LEFT, bool underline = false);
/** At the top of a rectangle. */
template <typename Text>
int DrawString(const Rect &r, const Text &str, TextColour colour = TC_KEEP, StringAlignment align = ALIGN_LEFT)
{
	return DrawString(r.left, r.right, r.top, str, colour, align);
}
/** What a drawing cuts at some column, as a whole; empty when nothing is missing there. Nothing is drawn. */
std::string FindCutText(int x, FunctionRef<void()> draw);
/** As many whole lines as fit. Tells the position below the last one. */
int DrawStringMultiLine(int left, int right, int top, int bottom, StringID str, TextColour colour = TC_KEEP,
	StringAlignment align = ALIGN_LEFT, bool underline = false);
/** One letter with its middle at x. */
void DrawCharCentered(char32_t c, int x, int y, TextColour colour);

Dimension GetStringBoundingBox(std::string_view str);
Dimension GetStringBoundingBox(StringID str);
/** The height of a text whose lines are broken at a width. */
int GetStringHeight(StringID str, int max_width);
/** The suggested width, and the height that the text needs there. */
Dimension GetStringMultiLineBoundingBox(StringID str, const Dimension &suggestion);

struct BrokenText {
	std::vector<std::string> lines;
	FontSize last_size; ///< in force at the end
};
/** Breaks a text into lines of at most a width. */
BrokenText FormatStringLinebreaks(std::string_view str, int max_width);

uint8_t GetCharacterWidth(FontSize size, char32_t c);
uint8_t GetDigitWidth(FontSize size = FS_NORMAL);
/** After letters have changed; windows take their new sizes. */
void LoadStringWidthTable();
