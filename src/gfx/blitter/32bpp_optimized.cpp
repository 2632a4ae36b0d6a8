/** Turning pictures into runs for each zoom level, and drawing these. */
#include "gfx/blitter/32bpp_optimized.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <span>
#include <vector>

#include "gfx/blitter/factory.h"

using Pixel = SpriteLoader::Pixel;

namespace {

Colour WithAlpha(Colour colour, uint8_t alpha)
{
	return Colour((colour.data & 0xFFFFFF) | static_cast<uint32_t>(alpha) << 24);
}

/* A picture's pixels are palette indices or true colours. This is called for each of them. */

uint8_t IndexOf(uint8_t pixel) { return pixel; }
uint8_t IndexOf(const Pixel &pixel) { return pixel.m; }
uint8_t AlphaOf(uint8_t pixel) { return pixel == 0 ? 0 : 255; }
uint8_t AlphaOf(const Pixel &pixel) { return pixel.a; }
Colour ColourOf(uint8_t pixel) { return LookupPaletteColour(pixel); }
Colour ColourOf(const Pixel &pixel)
{
	if (pixel.m == 0) return Colour(pixel.r, pixel.g, pixel.b, pixel.a);
	const Colour colour = LookupPaletteColour(pixel.m);
	return pixel.a == 255 ? colour : WithAlpha(colour, pixel.a);
}

/** What the pixels of a run have in common: how much they cover, and whether their colours cycle. */
enum Kind : uint8_t {
	// The cover takes the low two bits and CYCLES is a flag beside it: a cycling opaque run is 2 |
	// 4 = 6, in which `kind & OPAQUE` still finds the 2.
	TRANSPARENT,
	PARTIAL,
	OPAQUE,
	CYCLES = 4,
};

int CoverOf(const auto &pixel)
{
	const uint8_t alpha = AlphaOf(pixel);
	return alpha == 0 ? TRANSPARENT : alpha == 255 ? OPAQUE : PARTIAL;
}

int KindOf(const auto &pixel)
{
	const int cover = CoverOf(pixel);
	return cover != TRANSPARENT && IndexOf(pixel) >= PALETTE_ANIM_START ? cover | CYCLES : cover;
}

void CopyIndices(const uint8_t *pixels, int count, int step, uint8_t *indices)
{
	if (step == 1) {
		std::memcpy(indices, pixels, count);
	} else {
		// With a larger step this takes the index of each block's top left pixel, the one by which
		// AddRow also judges the block's kind.
		for (int i = 0; i < count; i++) indices[i] = pixels[i * step];
	}
}

void CopyIndices(const Pixel *pixels, int count, int step, uint8_t *indices)
{
	for (int i = 0; i < count; i++) indices[i] = pixels[i * step].m;
}

/**
 * The colour of a block of 2^zoom x 2^zoom. The top left pixel decides what it is, and all that are as transparent
 * as that one decide its colour, so that woven surfaces keep both their colours.
 */
template <class AnyPixel>
Colour MixBlock(const AnyPixel *corner, int width, int height, int pitch)
{
	const int cover = CoverOf(*corner);
	unsigned r = 0, g = 0, b = 0, count = 0;
	for (int y = 0; y < height; y++) {
		for (int x = 0; x < width; x++) {
			const AnyPixel &pixel = corner[y * pitch + x];
			if (CoverOf(pixel) != cover) continue;
			const Colour colour = ColourOf(pixel);
			r += colour.r();
			g += colour.g();
			b += colour.b();
			count++;
		}
	}
	// The corner matches itself, so count is at least 1. An opaque corner with red 100, an opaque
	// 200 and two transparent pixels give 300 / 2 = 150.
	const Colour mean(
		static_cast<uint8_t>(r / count), static_cast<uint8_t>(g / count), static_cast<uint8_t>(b / count));
	return WithAlpha(mean, AlphaOf(*corner));
}

} // namespace

/** The rows of a zoom level. Their memory only grows, and is used again for the next picture. */
class Blitter_32bppOptimized::RowWriter {
public:
	template <class AnyPixel>
	void Write(const SpriteLoader::Sprite *sprite, const AnyPixel *pixels, ZoomLevel zoom)
	{
		// A run of n pixels takes 1 + n + (n + 3) / 4 words, at most 3 for each pixel. The extra
		// column in the size below pays for the run that even an empty row has.
		constexpr size_t MOST_WORDS = 3; // a run of one pixel
		const size_t columns = UnscaleByZoom(sprite->width, zoom);
		const size_t rows = std::max(UnscaleByZoom(sprite->height, zoom), 1);
		if (this->words.size() < rows * (columns + 1) * MOST_WORDS)
			this->words.resize(rows * (columns + 1) * MOST_WORDS);
		// Set only after the resize, which may move the words.
		this->next = this->words.data();
		this->last_filled_row = nullptr;
		const int step = ScaleByZoom(1, zoom);
		int y = GetFirstRow(sprite, step);
		for (size_t row = 0; row < rows; row++, y += step) {
			const int rows_left = sprite->height - y;
			// A start below the top can put the last row past the picture: with 31 rows, step 4
			// and start 3, the eighth begins at 31. Width 0 makes it an empty run.
			const int width = rows_left > 0 ? sprite->width : 0;
			this->AddRow(pixels + static_cast<size_t>(y) * width, width, rows_left, zoom);
		}
		// VisitRows stops here, but VisitCutRows reads on, so empty rows below are stored all the
		// same. HasRowsOfFlatLand needs this flag, so it is set first.
		this->last_filled_row->ends_picture = true;
		StoredRun *first = reinterpret_cast<StoredRun *>(this->words.data());
		first->is_flat_land = HasRowsOfFlatLand(first);
	}

	// Valid until the next Write, which starts again at the front and may move the memory.
	std::span<const uint32_t> Words() const { return {this->words.data(), this->next}; }

private:
	// The largest run takes 1 + 200 + 50 = 251 words; 204 pixels would already need 256. `skipped`
	// has to fit its byte too.
	static constexpr int LONGEST_RUN = 200; ///< its words are counted in a byte

	/**
	 * Where the blocks of `step` rows begin that become one. All pictures cut the world at the same rows, or there
	 * would be holes between the ground and the walls that hold it up. Of low ones too little would be left.
	 */
	static int GetFirstRow(const SpriteLoader::Sprite *sprite, int step)
	{
		// The step is a power of two, so the mask gives the distance to its next multiple: y_offs
		// -31 and step 4 give 31 & 3 = 3, and row 3 lies at -28.
		return sprite->height > 2 * step ? -sprite->y_offs & (step - 1) : 0;
	}

	template <class AnyPixel>
	void AddRow(const AnyPixel *row, int width, int rows_left, ZoomLevel zoom)
	{
		const int step = ScaleByZoom(1, zoom);
		StoredRun *run = nullptr;
		bool is_empty = true;
		for (int x = 0;;) {
			int skipped = 0;
			for (; x < width && skipped < LONGEST_RUN && AlphaOf(row[x]) == 0; x += step) skipped++;
			// Transparent pixels up to the end of the row need no run. The first pass goes on
			// regardless, so that even an empty row has a run to carry ends_row.
			if (x >= width && run != nullptr) break;

			const int first = x;
			// After 200 skipped pixels the next may still be transparent; then a run with no
			// pixels is written and the skipping goes on in another.
			const int kind = x < width ? KindOf(row[x]) : TRANSPARENT;
			if (kind != TRANSPARENT) {
				const int limit = std::min(width, x + LONGEST_RUN * step);
				do x += step;
				while (x < limit && KindOf(row[x]) == kind);
			}
			// x moves in whole steps and may pass the width, so this divides exactly: from 0, a
			// width of 10 and step 4 give x = 12 and 3 blocks.
			const int count = UnscaleByZoomLower(x - first, zoom);

			run = reinterpret_cast<StoredRun *>(this->next);
			uint32_t *const colours = this->next + 1;
			uint8_t *const indices = reinterpret_cast<uint8_t *>(colours + count);
			this->next = colours + count + (count + 3) / 4;
			if (zoom == ZOOM_NORMAL) {
#pragma GCC unroll 4
				for (int i = 0; i < count; i++) colours[i] = ColourOf(row[first + i]).data;
			} else {
				for (int i = 0; i < count; i++) {
					const int left = first + i * step;
					colours[i] =
						MixBlock(row + left, std::min(step, width - left), std::min(step, rows_left), width).data;
				}
			}
			// A run without pixels is marked opaque below, so that DrawRun takes its plain path,
			// which copies nothing for a count of 0.
			CopyIndices(row + first, count, step, indices);
			*run = {static_cast<uint8_t>(skipped), static_cast<uint8_t>(count),
				static_cast<uint8_t>(this->next - &colours[-1]), count == 0 || (kind & OPAQUE) != 0,
				(kind & CYCLES) != 0, false, false, false};
			if (count != 0) is_empty = false;
		}
		run->ends_row = true;
		if (!is_empty || this->last_filled_row == nullptr) this->last_filled_row = run;
	}

	static bool HasRowsOfFlatLand(const StoredRun *run)
	{
		// By reference, since the last row is recognised by its address. ends_picture must come
		// exactly there: fewer or more filled rows fail, while empty ones below do not matter.
		for (const RowShape &row : FLAT_LAND) {
			if (run->skipped != row.skipped || run->count != row.count || !run->ends_row || !run->opaque) return false;
			if (run->ends_picture) return &row == &FLAT_LAND.back();
			run = run->Next();
		}
		return false;
	}

	std::vector<uint32_t> words;
	uint32_t *next = nullptr;
	StoredRun *last_filled_row = nullptr; ///< the end of it
};

Sprite *Blitter_32bppOptimized::Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator)
{
	// Each level has its own writer, as all must hold their rows until the record's full size is
	// known. Being static, they are shared by all blitters of this class, so two pictures must not
	// be encoded at once.
	static std::array<RowWriter, ZOOM_END> levels;

	Header header{};
	size_t size = 0;
	for (ZoomLevel zoom = sprite->nearest; zoom <= sprite->farthest; ++zoom) {
		RowWriter &writer = levels[zoom];
		if (sprite->indices != nullptr) {
			writer.Write(sprite, sprite->indices, zoom);
		} else {
			writer.Write(sprite, sprite->data, zoom);
		}
		header.rows[zoom] = static_cast<uint32_t>(size);
		size += writer.Words().size_bytes();
	}

	Sprite *record = AllocateRecord(sprite, allocator, sizeof(Header) + size);
	std::memcpy(record->Data(), &header, sizeof(Header));
	uint8_t *rows = static_cast<uint8_t *>(record->Data()) + sizeof(Header);
	for (ZoomLevel zoom = sprite->nearest; zoom <= sprite->farthest; ++zoom) {
		const std::span<const uint32_t> words = levels[zoom].Words();
		std::memcpy(rows, words.data(), words.size_bytes());
		rows += words.size_bytes();
	}
	return record;
}

void Blitter_32bppOptimized::DrawRuns(BlitterMode mode, Colour *first, const uint8_t *remap, auto visit)
{
	switch (mode) {
		case BLIT_COLOUR_REMAP:
			visit([first, remap](Run run) {
				Colour *dst = first + run.dst;
				for (int i = 0; i < run.count; i++) {
					Colour colour = run.Colours()[i];
					// Index 0 is a true colour and stays as it is. Others are mapped, and a result
					// of 0 leaves the screen alone; the alpha still comes from the stored colour.
					if (run.Indices()[i] != 0) {
						const uint8_t index = remap[run.Indices()[i]];
						if (index == 0) continue;
						colour = LookupPaletteColour(index);
					}
					dst[i] = run.IsOpaque() ? colour : AlphaBlendColour(colour, run.Colours()[i].a(), dst[i]);
				}
			});
			break;

		case BLIT_TRANSPARENT:
			visit([first](Run run) {
				Colour *dst = first + run.dst;
				for (int i = 0; i < run.count; i++) dst[i] = Darken(run, i, dst[i]);
			});
			break;

		default: visit([first](Run run) { DrawRun(run, first + run.dst); }); break;
	}
}

void Blitter_32bppOptimized::Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom)
{
	Colour *first =
		static_cast<Colour *>(bp->dst_buffer) + bp->dst_x + static_cast<ptrdiff_t>(bp->dst_y) * bp->dst_pitch;
	DrawRuns(mode, first, bp->remap_table, [bp, zoom](auto draw) { VisitRuns(bp, zoom, draw); });
}

void Blitter_32bppOptimized::DrawWhole(
	const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode)
{
	// Nothing is cut, so the caller must know that the picture lies wholly inside the target. The
	// map comes from _colour_remap_ptr, as there are no BlitterParams here.
	DrawRuns(mode, static_cast<Colour *>(target.dst) + offset, _colour_remap_ptr,
		[sprite, &target](auto draw) { VisitAllRuns(sprite, target, draw); });
}

namespace {

class FBlitter_32bppOptimized : public BlitterFactory<FBlitter_32bppOptimized> {
public:
	FBlitter_32bppOptimized() : BlitterFactory("32bpp-optimized") {}
	const char *GetDescription() override { return "32bpp Optimized Blitter (no palette animation)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_32bppOptimized>(); }
} iFBlitter_32bppOptimized;

} // namespace
