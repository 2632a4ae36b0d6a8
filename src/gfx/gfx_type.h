/**
 * The small types of everything that is drawn.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "base/geometry_type.h"
#include "gfx/sprite_type.h"

/** How far the view is away: at level z one pixel of the screen stands for 2^z x 2^z pixels of pictures. */
enum ZoomLevel : uint8_t {
	ZOOM_NORMAL,
	ZOOM_OUT_2X,
	ZOOM_OUT_4X,
	ZOOM_OUT_8X,
	ZOOM_END,
};
DECLARE_ENUM_INCREMENT(ZoomLevel)

/** From pixels of the screen to pixels of the world. */
constexpr int ScaleByZoom(int value, ZoomLevel zoom) { return value * (1 << zoom); }
/** From pixels of the world to pixels of the screen, rounded up. */
constexpr int UnscaleByZoom(int value, ZoomLevel zoom) { return (value + (1 << zoom) - 1) >> zoom; }
/** The same, rounded down. */
constexpr int UnscaleByZoomLower(int value, ZoomLevel zoom) { return value >> zoom; }

/** A colour as the 32-bit screen holds it: blue in the lowest byte, then green, red and alpha. */
struct Colour {
	uint32_t data = 0;

	constexpr Colour() = default;
	constexpr explicit Colour(uint32_t data) : data(data) {}
	constexpr Colour(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 0xFF)
		: data(static_cast<uint32_t>(a) << 24 | static_cast<uint32_t>(r) << 16 | static_cast<uint32_t>(g) << 8 | b)
	{
	}

	constexpr uint8_t b() const { return static_cast<uint8_t>(this->data); }
	constexpr uint8_t g() const { return static_cast<uint8_t>(this->data >> 8); }
	constexpr uint8_t r() const { return static_cast<uint8_t>(this->data >> 16); }
	constexpr uint8_t a() const { return static_cast<uint8_t>(this->data >> 24); }

	constexpr bool operator==(const Colour &) const = default;
};

/** A target of drawing: a part of the screen, or any other picture in the blitter's format. */
struct DrawPixelInfo {
	void *dst = nullptr; ///< first pixel; moved with the blitter's MoveTo
	int left = 0;        ///< position and size in the coordinates of what is drawn into it
	int top = 0;
	int width = 0;
	int height = 0;
	int pitch = 0; ///< pixels from one row to the next
	ZoomLevel zoom = ZOOM_NORMAL;
	Point on_screen{}; ///< where its coordinates begin, in pixels of the screen
};

/** A window onto a picture, around its anchor point; all four sides belong to it. */
struct SubSprite {
	int left;
	int top;
	int right;
	int bottom;
};

enum FillRectMode : uint8_t {
	FILL_OPAQUE,
	FILL_CHECKER, ///< every second pixel
	FILL_RECOLOUR ///< what is there, seen through a colour map, which is given in place of the colour
};

enum FontSize : uint8_t {
	FS_NORMAL,
	FS_SMALL,
	FS_LARGE,
	FS_END,
};
DECLARE_ENUM_INCREMENT(FontSize)

/** The colours of texts; codes inside a text change them. */
enum TextColour : uint16_t {
	TC_BLUE,
	TC_SILVER,
	TC_GOLD,
	TC_RED,
	TC_PURPLE,
	TC_LIGHT_BROWN,
	TC_ORANGE,
	TC_GREEN,
	TC_YELLOW,
	TC_DARK_GREEN,
	TC_CREAM,
	TC_BROWN,
	TC_WHITE,
	TC_LIGHT_BLUE,
	TC_GREY,
	TC_DARK_BLUE,
	TC_BLACK,
	TC_END,
	TC_KEEP = 255,           ///< the colour that is in force
	TC_PALETTE_FLAG = 0x100, ///< the low eight bits are a palette index
};
DECLARE_ENUM_AS_BIT_SET(TextColour)

/** Left and right change sides in languages that are read from the right, unless forced. */
enum StringAlignment : uint8_t {
	ALIGN_LEFT,
	ALIGN_CENTRE, ///< texts of several lines also stand in the middle between top and bottom
	ALIGN_RIGHT,
	ALIGN_MASK = 3,
	ALIGN_FORCE = 4,
	ALIGN_STRIP = 8, ///< positions that the text brings along are ignored
};
DECLARE_ENUM_AS_BIT_SET(StringAlignment)

/** A frame of a moving cursor. A sequence ends with END_SPRITE. */
struct AnimCursor {
	static constexpr SpriteID END_SPRITE = 0xFFFF'FFFF;

	SpriteID sprite;
	uint8_t ticks; ///< how long it stays
};

/** The pointer, which is a picture that the game draws itself. */
struct CursorState {
	Point pos;       ///< the point that it points at
	Point size;      ///< of its picture
	Point offs;      ///< of the picture's top left corner from `pos`
	Point delta;     ///< movement since the windows looked last; keys leave it 0
	Point draw_pos;  ///< the part of the screen that it covers
	Point draw_size; ///< its size
	int sprite_x_shift = 0;

	SpriteID sprite = 0;
	PaletteID palette = 0;

	int wheel = 0;
	int wheel_v = 0;
	int wheel_h = 0;

	const AnimCursor *anim_sequence = nullptr;
	const AnimCursor *anim_next = nullptr;
	unsigned anim_countdown = 0; ///< ticks left for this frame; 0: it doesn't move

	bool drawn = false; ///< it is on the screen, and what it covers is kept
	bool dirty = false; ///< it must be drawn again
	bool pinned = false;
	bool in_window = false;
	bool vehicle_chain = false; ///< a vehicle that is dragged takes those behind it along
};
