/** The blitter that remembers the palette index of each pixel on the screen, so that colours can cycle. */
#include "gfx/blitter/32bpp_anim.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <memory>
#include <span>

#include "catalogue/sprites.h"
#include "gfx/blitter/factory.h"
#include "video/video_driver.h"

void Blitter_32bppAnim::PostResize()
{
	if (this->anim_width == _screen.pitch && this->anim_height == _screen.height) return;
	this->anim_width = _screen.pitch;
	this->anim_height = _screen.height;
	const size_t pixels = static_cast<size_t>(this->anim_width) * this->anim_height;
	this->anim_buffer.assign((pixels + sizeof(uint32_t) - 1) / sizeof(uint32_t), 0);
}

/** Draws a run in other colours. `dst` and `anim` are its first pixel, and the index of that. */
static void DrawRecoloured(auto run, const uint8_t *remap, Colour *dst, uint8_t *anim)
{
	if (run.IsOpaque()) { // nearly always
		for (int i = 0; i < run.count; i++) {
			if (run.Indices()[i] == 0) {
				anim[i] = 0;
				dst[i] = run.Colours()[i];
			} else if (const uint8_t index = remap[run.Indices()[i]]; index != 0) {
				anim[i] = index;
				dst[i] = LookupPaletteColour(index);
			}
		}
		return;
	}
	for (int i = 0; i < run.count; i++) {
		Colour colour = run.Colours()[i];
		uint8_t index = 0;
		if (run.Indices()[i] != 0) {
			index = remap[run.Indices()[i]];
			if (index == 0) continue;
			colour = LookupPaletteColour(index);
		}
		anim[i] = index;
		dst[i] = AlphaBlendColour(colour, run.Colours()[i].a(), dst[i]);
	}
}

void Blitter_32bppAnim::DrawRuns(BlitterMode mode, Colour *first, const uint8_t *remap, auto visit)
{
	uint8_t *indices = this->AnimAt(first);
	switch (mode) {
		case BLIT_COLOUR_REMAP:
			visit([=](Run run) { DrawRecoloured(run, remap, first + run.dst, indices + run.dst); });
			break;

		case BLIT_TRANSPARENT:
			visit([=](Run run) {
				Colour *dst = first + run.dst;
				uint8_t *anim = indices + run.dst;
				for (int i = 0; i < run.count; i++) {
					dst[i] = Darken(run, i, dst[i]);
					anim[i] = remap[anim[i]];
				}
			});
			break;

		default:
			visit([=](Run run) {
				Colour *dst = first + run.dst;
				uint8_t *anim = indices + run.dst;
				if (run.IsPlain()) {
					CopyInBlocks(run.count, [=](auto block, int i) {
						block.Copy(run.Colours() + i, dst + i);
						block.Copy(run.Indices() + i, anim + i);
					});
				} else {
					std::copy_n(run.Indices(), run.count, anim);
					DrawUnusualRun(run, dst);
				}
			});
			break;
	}
}

void Blitter_32bppAnim::Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom)
{
	if (_screen_disable_anim) {
		Blitter_32bppOptimized::Draw(bp, mode, zoom);
		return;
	}
	Colour *first =
		static_cast<Colour *>(bp->dst_buffer) + bp->dst_x + static_cast<ptrdiff_t>(bp->dst_y) * bp->dst_pitch;
	this->DrawRuns(mode, first, bp->remap_table, [bp, zoom](auto draw) { VisitRuns(bp, zoom, draw); });
}

void Blitter_32bppAnim::DrawWhole(const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode)
{
	if (_screen_disable_anim) {
		Blitter_32bppOptimized::DrawWhole(sprite, target, offset, mode);
		return;
	}
	this->DrawRuns(mode, static_cast<Colour *>(target.dst) + offset, _colour_remap_ptr,
		[sprite, &target](auto draw) { VisitAllRuns(sprite, target, draw); });
}

void Blitter_32bppAnim::DrawColourMappingRect(void *dst, int width, int height, PaletteID pal)
{
	Blitter_32bppOptimized::DrawColourMappingRect(dst, width, height, pal);
	if (_screen_disable_anim || (pal != SPR_MAP_TRANSPARENT && pal != SPR_MAP_GREY)) return;
	for (int y = 0; y < height; y++) std::fill_n(this->AnimAt(this->MoveTo(dst, 0, y)), width, 0);
}

void Blitter_32bppAnim::SetPixel(void *video, int x, int y, uint8_t colour)
{
	Colour *pixel = static_cast<Colour *>(this->MoveTo(video, x, y));
	*pixel = LookupPaletteColour(colour);
	if (!_screen_disable_anim) *this->AnimAt(pixel) = colour;
}

void Blitter_32bppAnim::DrawRect(void *video, int width, int height, uint8_t colour)
{
	Blitter_32bppOptimized::DrawRect(video, width, height, colour);
	if (_screen_disable_anim) return;
	for (int y = 0; y < height; y++) std::fill_n(this->AnimAt(this->MoveTo(video, 0, y)), std::max(width, 0), colour);
}

/* Kept rectangles hold the colours of a row, then its indices. */

void Blitter_32bppAnim::CopyToBuffer(const void *video, void *dst, int width, int height)
{
	if (this->anim_buffer.empty()) return;
	uint8_t *kept = static_cast<uint8_t *>(dst);
	for (int y = 0; y < height; y++) {
		const void *row = this->MoveTo(video, 0, y);
		std::memcpy(kept, row, width * sizeof(Colour));
		kept += width * sizeof(Colour);
		kept = std::copy_n(this->AnimAt(row), width, kept);
	}
}

void Blitter_32bppAnim::CopyFromBuffer(void *video, const void *src, int width, int height)
{
	const int anim_end = PALETTE_ANIM_START + PaletteAnimSize(_use_palette);
	const uint8_t *kept = static_cast<const uint8_t *>(src);
	for (int y = 0; y < height; y++) {
		Colour *row = static_cast<Colour *>(this->MoveTo(video, 0, y));
		uint8_t *anim = this->AnimAt(row);
		std::memcpy(static_cast<void *>(row), kept, width * sizeof(Colour));
		kept += width * sizeof(Colour);
		std::copy_n(kept, width, anim);
		kept += width;
		for (int x = 0; x < width; x++) { // colours may have cycled since
			if (anim[x] >= PALETTE_ANIM_START && anim[x] < anim_end) row[x] = LookupPaletteColour(anim[x]);
		}
	}
}

void Blitter_32bppAnim::ScrollBuffer(
	void *video, int &left, int &top, int &width, int &height, int scroll_x, int scroll_y)
{
	int anim_left = left, anim_top = top, anim_columns = width, anim_rows = height;
	ScrollPixels(
		this->AnimAt(video), this->anim_width, anim_left, anim_top, anim_columns, anim_rows, scroll_x, scroll_y);
	Blitter_32bppOptimized::ScrollBuffer(video, left, top, width, height, scroll_x, scroll_y);
}

namespace {

/** The words of a band of rows between which colours cycle. */
struct Stretch {
	int first = INT_MAX;
	int last = -1; ///< -1: none do
};

/**
 * Cycling colours, `count` palette entries from `start` on, in rows of indices that are looked through word by word.
 *
 * Either nothing cycles, so that four words are looked at in one go, or it is the sea, where everything does. Both are
 * seen in whole words: below the highest bit of each byte, an addition sets that bit for indices from a limit on.
 */
class CyclingColours {
public:
	CyclingColours(unsigned start, unsigned count)
		: start(start),
		  count(count),
		  all(start < 0x80),
		  from_start(all ? 0 : EACH_BYTE * (0x100 - start)),
		  from_end(EACH_BYTE * (0x100 - start - count))
	{
	}

	/** Looks up the colours of a row's pixels again where they cycle, and makes the stretch hold them. */
	void Renew(std::span<const uint32_t> row, Colour *pixels, Stretch *stretch) const
	{
		const uint32_t *begin = row.data();
		const uint32_t *end = begin + row.size();
		const uint32_t *first = nullptr;
		const uint32_t *last = nullptr;
		for (const uint32_t *word = this->Find(begin, end); word != end; word = this->Find(word, end)) {
			const uint32_t *const found = word;
			Colour *pixel = pixels + (word - begin) * sizeof(*word);
			for (; word != end && this->IsSea(*word); word++, pixel += sizeof(*word)) {
				const uint8_t *indices = reinterpret_cast<const uint8_t *>(word);
#pragma GCC unroll 4
				for (size_t i = 0; i < sizeof(*word); i++) pixel[i] = LookupPaletteColour(indices[i]);
			}
			if (word == found && !this->RenewWord(word++, pixel)) continue;
			if (first == nullptr) first = found;
			last = word - 1;
		}
		if (first == nullptr) return;
		stretch->first = std::min(stretch->first, static_cast<int>(first - begin));
		stretch->last = std::max(stretch->last, static_cast<int>(last - begin));
	}

private:
	static constexpr uint32_t EACH_BYTE = 0x01010101;
	static constexpr uint32_t HIGHEST_BITS = EACH_BYTE * 0x80;

	uint32_t Mark(uint32_t indices) const { return ((indices & ~HIGHEST_BITS) + this->from_start) & indices; }

	/** Whether all four colours of a word cycle. */
	bool IsSea(uint32_t indices) const
	{
		const uint32_t too_high = (indices & ~HIGHEST_BITS) + this->from_end;
		return (this->Mark(indices) & ~too_high & HIGHEST_BITS) == HIGHEST_BITS;
	}

	/** The next word with an index from `start` on. */
	const uint32_t *Find(const uint32_t *word, const uint32_t *end) const
	{
		if (this->all) return word;
		for (int missed = 0; word != end && (this->Mark(*word) & HIGHEST_BITS) == 0; word++) {
			if (++missed <= 2) continue; // waves are near each other
			while (end - word > 4 &&
				   ((this->Mark(word[1]) | this->Mark(word[2]) | this->Mark(word[3]) | this->Mark(word[4])) &
					   HIGHEST_BITS) == 0) {
				word += 4;
			}
		}
		return word;
	}

	/** False when none of its colours cycles. */
	bool RenewWord(const uint32_t *word, Colour *pixels) const
	{
		const uint8_t *indices = reinterpret_cast<const uint8_t *>(word);
		bool cycles = false;
#pragma GCC unroll 4
		for (size_t i = 0; i < sizeof(*word); i++) {
			if (indices[i] - this->start >= this->count) continue;
			pixels[i] = LookupPaletteColour(indices[i]);
			cycles = true;
		}
		return cycles;
	}

	unsigned start;
	unsigned count;
	bool all;            ///< words may have one: `start` is too low for the addition
	uint32_t from_start; ///< what the addition takes
	uint32_t from_end;
};

} // namespace

/** Of each band of rows, only the stretch in which something cycles is shown again. */
void Blitter_32bppAnim::PaletteAnimate(unsigned start, unsigned count)
{
	if (start == 0) { // nothing was drawn with it
		start++;
		count--;
	}

	constexpr int BAND = 8;
	constexpr int WORD = sizeof(uint32_t);
	const CyclingColours cycling(start, count);
	const bool rows_begin_with_words = this->anim_width % WORD == 0; // else a band is one long row
	const uint32_t *row = this->anim_buffer.data();
	Colour *pixels = static_cast<Colour *>(_screen.dst);
	for (int top = 0; top < this->anim_height; top += BAND) {
		const int rows = std::min(BAND, this->anim_height - top);
		const int rows_at_once = rows_begin_with_words ? 1 : rows;
		const int words = (rows_at_once * this->anim_width + WORD - 1) / WORD;
		Stretch stretch;
		for (int done = 0; done < rows; done += rows_at_once) {
			cycling.Renew({row, static_cast<size_t>(words)}, pixels, &stretch);
			row += words;
			pixels += words * WORD;
		}
		if (stretch.last < 0) continue;
		const int left = rows_begin_with_words ? stretch.first * WORD : 0;
		const int right = rows_begin_with_words ? (stretch.last + 1) * WORD : _screen.width;
		VideoDriver::Current()->MakeDirty(left, top, right - left, rows);
	}
}

namespace {

class FBlitter_32bppAnim : public BlitterFactory<FBlitter_32bppAnim> {
public:
	FBlitter_32bppAnim() : BlitterFactory("32bpp-anim") {}
	const char *GetDescription() override { return "32bpp Animation Blitter (palette animation)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_32bppAnim>(); }
} iFBlitter_32bppAnim;

} // namespace
