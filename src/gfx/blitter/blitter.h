/**
 * Blitters: everything that knows how a pixel of the screen looks in memory.
 *
 * One is active from the start to the end of the program. It makes its own form of every picture, and only it can draw
 * that form. `video` is always a pixel of `_screen`, and rows lie `_screen.pitch` apart.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "gfx/gfx_type.h"
#include "gfx/sprite/spriteloader.h"

enum BlitterMode : uint8_t {
	BLIT_NORMAL,
	BLIT_COLOUR_REMAP, ///< palette indices go through a colour map; what becomes 0 is not drawn
	BLIT_TRANSPARENT,  ///< the picture shades what lies behind it
};

/** Who shows that colours cycle. */
enum PaletteAnimationKind : uint8_t {
	PAL_ANIM_NONE,
	PAL_ANIM_VIDEO_DRIVER,
	PAL_ANIM_BLITTER,
};

/** Gives the memory for a stored picture. */
using SpriteAllocator = void *(*)(size_t size);

class Blitter {
public:
	/** A picture to draw, cut so that all of it lies inside the target. */
	struct BlitterParams {
		const void *sprite_data;    ///< what Encode put behind the header
		const uint8_t *remap_table; ///< 256 entries

		int skip_columns; ///< in pixels of the zoomed picture
		int skip_rows;
		int draw_width; ///< at least 1 unless the picture is empty, like the height
		int draw_height;
		int full_width; ///< of the picture without zoom
		int full_height;

		int dst_x;
		int dst_y;
		void *dst_buffer;
		int dst_pitch;
	};

	/** Bits of a pixel; 0 for a blitter that shows nothing. */
	virtual int GetScreenDepth() = 0;
	virtual void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) = 0;
	/**
	 * Draws a picture of which nothing is cut, as nearly all are; `offset` is how many pixels its top left corner lies
	 * behind the target's first one. The colour map is `_colour_remap_ptr`.
	 */
	virtual void DrawWhole(const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode);
	/** Recolours a rectangle through a colour map, given as a picture's number. */
	virtual void DrawColourMappingRect(void *dst, int width, int height, PaletteID pal) = 0;
	virtual Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) = 0;
	virtual void *MoveTo(const void *video, int x, int y) = 0;
	virtual void SetPixel(void *video, int x, int y, uint8_t colour) = 0;
	virtual void DrawRect(void *video, int width, int height, uint8_t colour) = 0;
	/** Both ends belong to the line; what lies outside the width and height is not drawn. */
	virtual void DrawLine(
		void *video, int x, int y, int x2, int y2, int screen_width, int screen_height, uint8_t colour);
	virtual void CopyFromBuffer(void *video, const void *src, int width, int height) = 0;
	virtual void CopyToBuffer(const void *video, void *dst, int width, int height) = 0;
	/** Copies pixels alone, for pictures in files. */
	virtual void CopyImageToBuffer(const void *video, void *dst, int width, int height, int dst_pitch) = 0;
	/** Moves a part of the screen and makes the rectangle what received moved pixels. */
	virtual void ScrollBuffer(
		void *video, int &left, int &top, int &width, int &height, int scroll_x, int scroll_y) = 0;
	/** Bytes that CopyToBuffer writes. */
	virtual int BufferSize(int width, int height) = 0;
	virtual void PaletteAnimate(unsigned start, unsigned count) = 0;
	virtual PaletteAnimationKind UsePaletteAnimation() = 0;
	virtual const char *GetName() = 0;
	virtual int GetBytesPerPixel() = 0;
	/** After `_screen` has changed. */
	virtual void PostResize() {}
	virtual ~Blitter() = default;

protected:
	/** Takes memory for a stored picture with this many bytes behind its header, and fills the header. */
	static Sprite *AllocateRecord(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator, size_t data_size);
};
