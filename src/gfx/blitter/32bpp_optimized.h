/**
 * The fast blitter for true colours: runs of pixels, prepared for every zoom level that is wanted.
 *
 * A zoom level has two streams. The colour stream holds finished colours, the run stream lengths and palette indices.
 * In both, a row begins with its length in bytes, so that rows can be skipped. A run is 1 to 255 pixels that are all
 * transparent, all opaque, or all in between, and whose colours all cycle or all stand still: a count, then an index
 * for each pixel, and beside it a colour for each. A transparent run has one index and one colour, which is 0.
 */
#pragma once

#include "gfx/blitter/32bpp_simple.h"

class Blitter_32bppOptimized : public Blitter_32bppSimple {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override;
	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override;
	const char *GetName() override { return "32bpp-optimized"; }

protected:
	/** In front of the streams: where those of each zoom level begin, counted from the end of this. */
	struct Header {
		struct {
			uint32_t colours;
			uint32_t runs;
		} stream_offset[ZOOM_END];
	};

	/** A part of a run that lies inside the target. */
	struct Run {
		const Colour *colours;
		const uint8_t *indices;
		int count;
		bool opaque;
		ptrdiff_t dst; ///< pixels from the job's first one

		bool Cycles() const { return this->indices[0] >= PALETTE_ANIM_START; }
	};

	/** Draws a run in its own colours; those that cycle are what the palette says now. */
	static void DrawRun(const Run &run, Colour *dst)
	{
		const bool cycles = run.Cycles();
		if (run.opaque && !cycles) {
			std::copy_n(run.colours, run.count, dst);
			return;
		}
		for (int i = 0; i < run.count; i++) {
			const Colour colour = cycles ? LookupPaletteColour(run.indices[i]) : run.colours[i];
			dst[i] = run.opaque ? colour : AlphaBlendColour(colour, run.colours[i].a(), dst[i]);
		}
	}

	/** What a pixel of a run leaves of the colour below it, where the picture is only a shadow. */
	static Colour Darken(const Run &run, int i, Colour below)
	{
		return run.opaque ? ShadeColour(below, 3, 4) : ShadeColour(below, 1024 - run.colours[i].a(), 1024);
	}

	/** Walks the streams and hands each visible run to `draw`. */
	template <class DrawRun>
	static void VisitRuns(const BlitterParams *bp, ZoomLevel zoom, DrawRun draw)
	{
		const Header *header = static_cast<const Header *>(bp->sprite_data);
		const uint8_t *streams = reinterpret_cast<const uint8_t *>(header + 1);
		const uint8_t *colour_row = streams + header->stream_offset[zoom].colours;
		const uint8_t *run_row = streams + header->stream_offset[zoom].runs;
		const auto next_row = [&]() {
			colour_row += *reinterpret_cast<const uint32_t *>(colour_row);
			run_row += *reinterpret_cast<const uint32_t *>(run_row);
		};
		for (int skip = bp->skip_rows; skip > 0; skip--) next_row();

		ptrdiff_t dst_row = 0;
		for (int y = bp->draw_height; y > 0; y--) {
			const Colour *colours = reinterpret_cast<const Colour *>(colour_row + sizeof(uint32_t));
			const uint8_t *runs = run_row + sizeof(uint32_t);
			for (int x = -bp->skip_columns; x < bp->draw_width;) {
				const int count = *runs++;
				const uint8_t alpha = colours->a();
				if (alpha == 0) {
					colours++;
					runs++;
				} else {
					const int first = x < 0 ? -x : 0;
					const int last = std::min(count, bp->draw_width - x);
					if (first < last) {
						draw(Run{colours + first, runs + first, last - first, alpha == 255, dst_row + x + first});
					}
					colours += count;
					runs += count;
				}
				x += count;
			}
			next_row();
			dst_row += bp->dst_pitch;
		}
	}
};
