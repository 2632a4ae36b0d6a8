/** Turning pictures into runs for each zoom level, and drawing these. */
#include "gfx/blitter/32bpp_optimized.h"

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

Colour ColourOf(const Pixel &pixel)
{
	return pixel.m != 0 ? LookupPaletteColour(pixel.m) : Colour(pixel.r, pixel.g, pixel.b);
}

/** A pixel of a zoom level. */
struct LevelPixel {
	Colour colour; ///< with the pixel's alpha
	uint8_t index;
};

/**
 * Makes one pixel of a block of 2^zoom x 2^zoom. The top left one decides what it is, and all that are as transparent
 * as that one decide its colour, so that woven surfaces keep both their colours.
 */
LevelPixel MakeLevelPixel(const SpriteLoader::Sprite *sprite, int x, int y, ZoomLevel zoom)
{
	const Pixel &corner = sprite->data[static_cast<size_t>(y) * sprite->width + x];
	if (corner.a == 0) return {Colour(), corner.m};
	if (zoom == ZOOM_NORMAL) { // a block of one, and three of four pixels of a picture
		const Colour colour = ColourOf(corner);
		return {Colour(colour.r(), colour.g(), colour.b(), corner.a), corner.m};
	}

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
	return {Colour(static_cast<uint8_t>(r / count), static_cast<uint8_t>(g / count), static_cast<uint8_t>(b / count),
				corner.a),
		corner.m};
}

/** Writes the two streams of a zoom level. */
class StreamWriter {
public:
	std::vector<Colour> colours;
	std::vector<uint8_t> runs;

	void Clear()
	{
		this->colours.clear();
		this->runs.clear();
	}

	void BeginRow()
	{
		this->colour_row = this->colours.size();
		this->colours.emplace_back();
		this->run_row = this->runs.size();
		this->runs.resize(this->run_row + sizeof(uint32_t));
		this->count_at = 0;
	}

	void Add(const LevelPixel &pixel)
	{
		const AlphaClass alpha_class = ClassOf(pixel.colour.a());
		const bool cycles = alpha_class != TRANSPARENT && pixel.index >= PALETTE_ANIM_START;
		const bool same_run = this->count_at != 0 && alpha_class == this->run_class && cycles == this->run_cycles &&
							  this->runs[this->count_at] != 255;
		if (!same_run) {
			this->count_at = this->runs.size();
			this->run_class = alpha_class;
			this->run_cycles = cycles;
			this->runs.push_back(0);
		}
		this->runs[this->count_at]++;
		if (same_run && alpha_class == TRANSPARENT) return;
		this->colours.push_back(pixel.colour);
		this->runs.push_back(pixel.index);
	}

	void EndRow()
	{
		this->colours[this->colour_row] =
			Colour(static_cast<uint32_t>((this->colours.size() - this->colour_row) * sizeof(Colour)));
		this->runs.resize((this->runs.size() + 3) & ~size_t{3});
		const uint32_t length = static_cast<uint32_t>(this->runs.size() - this->run_row);
		std::memcpy(&this->runs[this->run_row], &length, sizeof(length));
	}

private:
	size_t colour_row = 0; ///< where the row's lengths go
	size_t run_row = 0;
	size_t count_at = 0; ///< where the open run's count is; 0: none is open
	AlphaClass run_class = TRANSPARENT;
	bool run_cycles = false;
};

} // namespace

Sprite *Blitter_32bppOptimized::Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator)
{
	static std::array<StreamWriter, ZOOM_END> levels; // their memory is used again for the next picture

	Header header;
	uint32_t size = 0;
	for (ZoomLevel zoom = ZOOM_NORMAL; zoom < ZOOM_END; ++zoom) {
		StreamWriter &writer = levels[zoom];
		writer.Clear();
		for (int y = 0; y < sprite->height; y += ScaleByZoom(1, zoom)) {
			writer.BeginRow();
			for (int x = 0; x < sprite->width; x += ScaleByZoom(1, zoom))
				writer.Add(MakeLevelPixel(sprite, x, y, zoom));
			writer.EndRow();
		}
		header.stream_offset[zoom].colours = size;
		size += static_cast<uint32_t>(writer.colours.size() * sizeof(Colour));
		header.stream_offset[zoom].runs = size;
		size += static_cast<uint32_t>(writer.runs.size());
	}

	Sprite *record = AllocateRecord(sprite, allocator, sizeof(Header) + size);
	std::memcpy(record->Data(), &header, sizeof(Header));
	uint8_t *streams = static_cast<uint8_t *>(record->Data()) + sizeof(Header);
	for (const StreamWriter &writer : levels) {
		streams = std::copy_n(
			reinterpret_cast<const uint8_t *>(writer.colours.data()), writer.colours.size() * sizeof(Colour), streams);
		streams = std::copy(writer.runs.begin(), writer.runs.end(), streams);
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
				for (int i = 0; i < run.count; i++) {
					dst[i] =
						run.opaque ? ShadeColour(dst[i], 3, 4) : ShadeColour(dst[i], 1024 - run.colours[i].a(), 1024);
				}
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
