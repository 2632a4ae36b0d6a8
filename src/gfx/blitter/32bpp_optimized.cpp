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

enum AlphaClass : uint8_t {
	TRANSPARENT,
	PARTIAL,
	OPAQUE,
};

AlphaClass ClassOf(uint8_t alpha) { return alpha == 0 ? TRANSPARENT : alpha == 255 ? OPAQUE : PARTIAL; }

Colour WithAlpha(Colour colour, uint8_t alpha)
{
	return Colour((colour.data & 0xFFFFFF) | static_cast<uint32_t>(alpha) << 24);
}

/** Called for each pixel of each picture that is loaded. */
[[gnu::always_inline]] inline Colour ColourOf(const Pixel &pixel)
{
	if (pixel.m == 0) return Colour(pixel.r, pixel.g, pixel.b, pixel.a);
	const Colour colour = LookupPaletteColour(pixel.m);
	return pixel.a == 255 ? colour : WithAlpha(colour, pixel.a);
}

/**
 * The colour of a block of 2^zoom x 2^zoom. The top left pixel decides what it is, and all that are as transparent
 * as that one decide its colour, so that woven surfaces keep both their colours.
 */
Colour MixBlock(const SpriteLoader::Sprite *sprite, int x, int y, ZoomLevel zoom)
{
	const Pixel &corner = sprite->data[static_cast<size_t>(y) * sprite->width + x];
	const AlphaClass alpha_class = ClassOf(corner.a);
	const int right = std::min(x + ScaleByZoom(1, zoom), static_cast<int>(sprite->width));
	const int bottom = std::min(y + ScaleByZoom(1, zoom), static_cast<int>(sprite->height));
	unsigned r = 0, g = 0, b = 0, count = 0;
	for (int row = y; row < bottom; row++) {
		for (int column = x; column < right; column++) {
			const Pixel &pixel = sprite->data[static_cast<size_t>(row) * sprite->width + column];
			if (ClassOf(pixel.a) != alpha_class) continue;
			const Colour colour = ColourOf(pixel);
			r += colour.r();
			g += colour.g();
			b += colour.b();
			count++;
		}
	}
	const Colour mean(
		static_cast<uint8_t>(r / count), static_cast<uint8_t>(g / count), static_cast<uint8_t>(b / count));
	return WithAlpha(mean, corner.a);
}

/** The two streams of a zoom level. Their memory only grows, and is used again for the next picture. */
class StreamWriter {
public:
	void Begin(size_t rows, size_t columns)
	{
		const size_t longest_run_row = sizeof(uint32_t) + 2 * columns + 3;
		if (this->colours.size() < rows * (1 + columns)) this->colours.resize(rows * (1 + columns));
		if (this->runs.size() < rows * longest_run_row) this->runs.resize(rows * longest_run_row);
		this->next_colour = this->colours.data();
		this->next_run = this->runs.data();
	}

	void AddRow(const SpriteLoader::Sprite *sprite, int y, ZoomLevel zoom)
	{
		const int width = sprite->width;
		const Pixel *row = sprite->data + static_cast<size_t>(y) * width;
		const int step = ScaleByZoom(1, zoom);
		Colour *colour = this->next_colour + 1;
		uint8_t *run = this->next_run + sizeof(uint32_t);

		for (int x = 0; x < width;) {
			const int end = FindEndOfRun(row, x, std::min(width, x + LONGEST_RUN * step), step);
			*run++ = static_cast<uint8_t>(UnscaleByZoom(end - x, zoom));
			if (row[x].a == 0) {
				*run++ = row[x].m;
				*colour++ = Colour();
				x = end;
			}
			for (; x < end; x += step) {
				*run++ = row[x].m;
				*colour++ = zoom == ZOOM_NORMAL ? ColourOf(row[x]) : MixBlock(sprite, x, y, zoom);
			}
		}

		while ((run - this->next_run) % 4 != 0) *run++ = 0;
		*this->next_colour = Colour(static_cast<uint32_t>((colour - this->next_colour) * sizeof(Colour)));
		const uint32_t length = static_cast<uint32_t>(run - this->next_run);
		std::memcpy(this->next_run, &length, sizeof(length));
		this->next_colour = colour;
		this->next_run = run;
	}

	std::span<const uint8_t> Colours() const
	{
		return {reinterpret_cast<const uint8_t *>(this->colours.data()),
			reinterpret_cast<const uint8_t *>(this->next_colour)};
	}
	std::span<const uint8_t> Runs() const { return {this->runs.data(), this->next_run}; }

private:
	static constexpr int LONGEST_RUN = 255;

	/** What the pixels of a run have in common: their class, and whether their colours cycle. */
	static int KindOf(const Pixel &pixel)
	{
		constexpr int CYCLES = 4;
		if (pixel.a == 0) return TRANSPARENT;
		return ClassOf(pixel.a) | (pixel.m >= PALETTE_ANIM_START ? CYCLES : 0);
	}

	/** The first pixel from `x` on that is of another kind, or `limit`. */
	static int FindEndOfRun(const Pixel *row, int x, int limit, int step)
	{
		const int kind = KindOf(row[x]);
		const auto find = [row, x, limit, step](auto is_like_first) {
			int end = x + step;
			while (end < limit && is_like_first(row[end])) end += step;
			return std::min(end, limit);
		};
		switch (kind) { // nearly all pixels are of the first two kinds
			case TRANSPARENT: return find([](const Pixel &p) { return p.a == 0; });
			case OPAQUE: return find([](const Pixel &p) { return p.a == 255 && p.m < PALETTE_ANIM_START; });
			default: return find([kind](const Pixel &p) { return KindOf(p) == kind; });
		}
	}

	std::vector<Colour> colours;
	std::vector<uint8_t> runs;
	Colour *next_colour = nullptr;
	uint8_t *next_run = nullptr;
};

} // namespace

Sprite *Blitter_32bppOptimized::Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator)
{
	static std::array<StreamWriter, ZOOM_END> levels;

	Header header{};
	uint32_t size = 0;
	for (ZoomLevel zoom = sprite->nearest; zoom <= sprite->farthest; ++zoom) {
		StreamWriter &writer = levels[zoom];
		writer.Begin(UnscaleByZoom(sprite->height, zoom), UnscaleByZoom(sprite->width, zoom));
		for (int y = 0; y < sprite->height; y += ScaleByZoom(1, zoom)) writer.AddRow(sprite, y, zoom);
		header.stream_offset[zoom].colours = size;
		size += static_cast<uint32_t>(writer.Colours().size());
		header.stream_offset[zoom].runs = size;
		size += static_cast<uint32_t>(writer.Runs().size());
	}

	Sprite *record = AllocateRecord(sprite, allocator, sizeof(Header) + size);
	std::memcpy(record->Data(), &header, sizeof(Header));
	uint8_t *streams = static_cast<uint8_t *>(record->Data()) + sizeof(Header);
	for (ZoomLevel zoom = sprite->nearest; zoom <= sprite->farthest; ++zoom) {
		for (const std::span<const uint8_t> stream : {levels[zoom].Colours(), levels[zoom].Runs()}) {
			std::memcpy(streams, stream.data(), stream.size());
			streams += stream.size();
		}
	}
	return record;
}

void Blitter_32bppOptimized::Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom)
{
	Colour *first =
		static_cast<Colour *>(bp->dst_buffer) + bp->dst_x + static_cast<ptrdiff_t>(bp->dst_y) * bp->dst_pitch;

	switch (mode) {
		case BLIT_COLOUR_REMAP:
			VisitRuns(bp, zoom, [first, remap = bp->remap_table](const Run &run) {
				Colour *dst = first + run.dst;
				for (int i = 0; i < run.count; i++) {
					Colour colour = run.colours[i];
					if (run.indices[i] != 0) {
						const uint8_t index = remap[run.indices[i]];
						if (index == 0) continue;
						colour = LookupPaletteColour(index);
					}
					dst[i] = run.opaque ? colour : AlphaBlendColour(colour, run.colours[i].a(), dst[i]);
				}
			});
			break;

		case BLIT_TRANSPARENT:
			VisitRuns(bp, zoom, [first](const Run &run) {
				Colour *dst = first + run.dst;
				for (int i = 0; i < run.count; i++) dst[i] = Darken(run, i, dst[i]);
			});
			break;

		default: VisitRuns(bp, zoom, [first](const Run &run) { DrawRun(run, first + run.dst); }); break;
	}
}

namespace {

class FBlitter_32bppOptimized : public BlitterFactory<FBlitter_32bppOptimized> {
public:
	FBlitter_32bppOptimized() : BlitterFactory("32bpp-optimized") {}
	const char *GetDescription() override { return "32bpp Optimized Blitter (no palette animation)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_32bppOptimized>(); }
} iFBlitter_32bppOptimized;

} // namespace
