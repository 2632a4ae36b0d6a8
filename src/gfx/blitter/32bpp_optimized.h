/**
 * The fast blitter for true colours: runs of pixels, prepared for every zoom level that is wanted.
 *
 * A row is a list of runs. A run skips transparent pixels; then it has up to 200 that are all opaque or all in between,
 * and whose colours all cycle or all stand still. Behind the word that tells this lie their finished colours, then
 * their palette indices, filled up to a whole word.
 */
#pragma once

#include <array>
#include <cstring>
#include <iterator>
#include <memory>

#include "gfx/blitter/32bpp_simple.h"

class Blitter_32bppOptimized : public Blitter_32bppSimple {
public:
	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override;
	void DrawWhole(const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode) override;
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
		bool ends_picture : 1; ///< all rows below are empty
		bool is_flat_land : 1; ///< the first of a picture that has those rows

		const Colour *Colours() const { return reinterpret_cast<const Colour *>(this + 1); }
		const uint8_t *Indices() const { return reinterpret_cast<const uint8_t *>(this->Colours() + this->count); }
		const StoredRun *Next() const { return this + this->words; }
	};
	static_assert(sizeof(StoredRun) == sizeof(Colour));

	class RowWriter;

	/** A part of a run that lies inside the target. */
	struct Run {
		const StoredRun *stored;
		int hidden; ///< pixels before it
		int count;
		ptrdiff_t dst; ///< pixels from the job's first one

		const Colour *Colours() const { return this->stored->Colours() + this->hidden; }
		const uint8_t *Indices() const { return this->stored->Indices() + this->hidden; }
		bool IsOpaque() const { return this->stored->opaque; }
		bool Cycles() const { return this->stored->cycles; }
		/** Its colours cover what is below, and stand still: nearly always. */
		bool IsPlain() const { return this->stored->opaque && !this->stored->cycles; }
	};

	/**
	 * Hands a run's pixels to `copy` in blocks of constant size, with the first pixel of each; a block may overlap the
	 * one before. Most runs are short, above all from far away: a loop or a call would cost more than the copying.
	 */
	static void CopyInBlocks(int count, auto copy)
	{
		if (count >= 8) {
			for (int first = 0; first < count - 8; first += 8) copy(Block<8>(), first);
			copy(Block<8>(), count - 8);
		} else if (count >= 4) {
			copy(Block<4>(), 0);
			copy(Block<4>(), count - 4);
		} else if (count >= 2) {
			copy(Block<2>(), 0);
			copy(Block<2>(), count - 2);
		} else if (count == 1) {
			copy(Block<1>(), 0);
		}
	}

	template <int COUNT>
	struct Block {
		static void Copy(const Colour *from, Colour *to)
		{
			constexpr size_t WORD = sizeof(Colour);
			std::memcpy(std::assume_aligned<WORD>(static_cast<void *>(to)),
				std::assume_aligned<WORD>(static_cast<const void *>(from)), COUNT * WORD);
		}
		static void Copy(const uint8_t *from, uint8_t *to) { std::memcpy(to, from, COUNT); }
	};

	/** Draws a run that lets through what is below. */
	[[gnu::noinline]] static void BlendRun(Run run, Colour *dst)
	{
		for (int i = 0; i < run.count; i++) {
			const Colour colour = run.Cycles() ? LookupPaletteColour(run.Indices()[i]) : run.Colours()[i];
			dst[i] = AlphaBlendColour(colour, run.Colours()[i].a(), dst[i]);
		}
	}

	/** Draws such a run, or one whose colours cycle: they are what the palette says. */
	static void DrawUnusualRun(Run run, Colour *dst)
	{
		if (run.IsOpaque()) {
			for (int i = 0; i < run.count; i++) dst[i] = LookupPaletteColour(run.Indices()[i]);
		} else {
			BlendRun(run, dst);
		}
	}

	/** Draws a run as it is. */
	static void DrawRun(Run run, Colour *dst)
	{
		if (run.IsPlain()) {
			CopyInBlocks(run.count, [run, dst](auto block, int i) { block.Copy(run.Colours() + i, dst + i); });
		} else {
			DrawUnusualRun(run, dst);
		}
	}

	/** What a pixel of a run leaves of the colour below it, where the picture is only a shadow. */
	static Colour Darken(Run run, int i, Colour below)
	{
		return run.IsOpaque() ? ShadeColour(below, 3, 4) : ShadeColour(below, 1024 - run.Colours()[i].a(), 1024);
	}

	/** What a row has: transparent pixels, then a single run. */
	struct RowShape {
		int skipped;
		int count;

		constexpr int Words() const { return 1 + this->count + (this->count + 3) / 4; }
	};

	/** Flat land, seen from farthest away: half of all pictures that are drawn then. */
	static constexpr std::array<RowShape, 4> FLAT_LAND = {{{4, 1}, {2, 5}, {1, 7}, {3, 3}}};

	static const StoredRun *GetRows(const void *sprite_data, ZoomLevel zoom)
	{
		const Header *header = static_cast<const Header *>(sprite_data);
		return reinterpret_cast<const StoredRun *>(reinterpret_cast<const uint8_t *>(header + 1) + header->rows[zoom]);
	}

	/** Hands each visible run to `draw`. */
	static void VisitRuns(const BlitterParams *bp, ZoomLevel zoom, auto draw)
	{
		const StoredRun *run = GetRows(bp->sprite_data, zoom);
		for (int skip = bp->skip_rows; skip > 0; skip--) {
			while (!run->ends_row) run = run->Next();
			run = run->Next();
		}
		VisitCutRows(bp, run, draw);
	}

	/** The same for a whole picture. */
	static void VisitAllRuns(const Sprite *sprite, const DrawPixelInfo &target, auto draw)
	{
		const StoredRun *run = GetRows(sprite->Data(), target.zoom);
		if (run->is_flat_land) {
			VisitFlatLand(run, target.pitch, draw);
		} else {
			VisitRows(run, target.pitch, draw);
		}
	}

private:
	/** Gives `visit` what draws a run in this mode. */
	static void DrawRuns(BlitterMode mode, Colour *first, const uint8_t *remap, auto visit);

	/*
	 * Most pictures have short rows that are not cut, so little may be done for each run. Every way to draw has its own
	 * copy of these, in which all it needs stays in registers.
	 */

	[[gnu::noinline, gnu::flatten]] static void VisitRows(const StoredRun *run, int dst_pitch, auto draw)
	{
		ptrdiff_t dst_row = 0, dst = 0;
		for (;; run = run->Next()) {
			dst += run->skipped;
			draw(Run{run, 0, run->count, dst});
			dst += run->count;
			if (!run->ends_row) continue;
			if (run->ends_picture) break;
			dst = dst_row += dst_pitch;
		}
	}

	/** Its rows are known, so nothing is decided while it is drawn. */
	[[gnu::noinline, gnu::flatten]] static void VisitFlatLand(const StoredRun *run, int dst_pitch, auto draw)
	{
		ptrdiff_t dst_row = 0;
#pragma GCC unroll 4
		for (const RowShape row : FLAT_LAND) {
			draw(Run{run, 0, row.count, dst_row + row.skipped});
			run += row.Words();
			dst_row += dst_pitch;
		}
	}

	[[gnu::noinline, gnu::flatten]] static void VisitCutRows(const BlitterParams *bp, const StoredRun *run, auto draw)
	{
		const int left = bp->skip_columns, right = left + bp->draw_width;
		ptrdiff_t dst_row = -left;
		for (int y = bp->draw_height; y > 0; y--, dst_row += bp->dst_pitch) {
			int x = 0;
			for (bool last = false; !last; run = run->Next()) {
				last = run->ends_row;
				const int begin = x + run->skipped;
				x = begin + run->count;
				const int first = std::max(begin, left);
				const int end = std::min(x, right);
				if (first < end) draw(Run{run, first - begin, end - first, dst_row + first});
			}
		}
	}
};
