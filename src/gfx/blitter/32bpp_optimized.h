/**
 * The fast blitter for true colours: runs of pixels, prepared for every zoom level that is wanted.
 *
 * A row is a list of runs. A run skips transparent pixels; then it has up to 200 that are all opaque or all in between,
 * and whose colours all cycle or all stand still. Behind the word that tells this lie their finished colours, then
 * their palette indices, filled up to a whole word.
 */
#pragma once

#include <cstring>

#include "gfx/blitter/32bpp_simple.h"

class Blitter_32bppOptimized : public Blitter_32bppSimple {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override;
	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override;
	const char *GetName() override { return "32bpp-optimized"; }

protected:
	/** In front of the rows: where those of each zoom level begin, in bytes from the end of this. */
	struct Header {
		uint32_t rows[ZOOM_END];
	};

	struct StoredRun {
		uint8_t skipped; ///< transparent pixels before it
		uint8_t count;   ///< may be 0
		uint8_t words;   ///< from here to the next one
		bool opaque : 1;
		bool cycles : 1;
		bool ends_row : 1;

		const Colour *Colours() const { return reinterpret_cast<const Colour *>(this + 1); }
		const uint8_t *Indices() const { return reinterpret_cast<const uint8_t *>(this->Colours() + this->count); }
		const StoredRun *Next() const { return this + this->words; }
	};
	static_assert(sizeof(StoredRun) == sizeof(Colour));

	class RowWriter;

	/** A part of a run that lies inside the target. */
	struct Run {
		const Colour *colours;
		const uint8_t *indices;
		int count;
		bool opaque;
		bool cycles;
		ptrdiff_t dst; ///< pixels from the job's first one
	};

	/** Draws a run in its own colours. */
	static void DrawRun(const Run &run, Colour *dst)
	{
		if (run.opaque && !run.cycles) {
			std::memcpy(static_cast<void *>(dst), run.colours, run.count * sizeof(Colour));
		} else {
			DrawUnusualRun(run, dst);
		}
	}

	/** The same for runs that let through what is below, and for colours that cycle: they are what the palette says. */
	static void DrawUnusualRun(const Run &run, Colour *dst)
	{
		if (run.opaque) {
			for (int i = 0; i < run.count; i++) dst[i] = LookupPaletteColour(run.indices[i]);
			return;
		}
		for (int i = 0; i < run.count; i++) {
			const Colour colour = run.cycles ? LookupPaletteColour(run.indices[i]) : run.colours[i];
			dst[i] = AlphaBlendColour(colour, run.colours[i].a(), dst[i]);
		}
	}

	/** What a pixel of a run leaves of the colour below it, where the picture is only a shadow. */
	static Colour Darken(const Run &run, int i, Colour below)
	{
		return run.opaque ? ShadeColour(below, 3, 4) : ShadeColour(below, 1024 - run.colours[i].a(), 1024);
	}

	/** Hands each visible run to `draw`. */
	static void VisitRuns(const BlitterParams *bp, ZoomLevel zoom, auto draw)
	{
		const Header *header = static_cast<const Header *>(bp->sprite_data);
		const uint8_t *rows = reinterpret_cast<const uint8_t *>(header + 1) + header->rows[zoom];
		const StoredRun *run = reinterpret_cast<const StoredRun *>(rows);
		for (int skip = bp->skip_rows; skip > 0; skip--) {
			while (!run->ends_row) run = run->Next();
			run = run->Next();
		}
		if (bp->draw_width < UnscaleByZoom(bp->full_width, zoom)) {
			VisitRows<true>(bp, run, draw);
		} else {
			VisitRows<false>(bp, run, draw);
		}
	}

private:
	/**
	 * Most pictures have short rows that are not cut, so little may be done for each run. Every way to draw has its own
	 * copy of this, in which all it needs stays in registers.
	 */
	template <bool CUT>
	[[gnu::noinline, gnu::flatten]] static void VisitRows(const BlitterParams *bp, const StoredRun *run, auto draw)
	{
		const int left = bp->skip_columns, right = left + bp->draw_width, pitch = bp->dst_pitch;
		ptrdiff_t dst_row = -left;
		for (int y = bp->draw_height; y > 0; y--, dst_row += pitch) {
			int x = 0;
			for (bool last = false; !last; run = run->Next()) {
				last = run->ends_row;
				const int begin = x + run->skipped;
				x = begin + run->count;
				const int first = CUT ? std::max(begin, left) : begin;
				const int end = CUT ? std::min(x, right) : x;
				if (CUT && first >= end) continue;
				const int hidden = first - begin;
				draw(Run{run->Colours() + hidden, run->Indices() + hidden, end - first, run->opaque, run->cycles,
					dst_row + first});
			}
		}
	}
};
