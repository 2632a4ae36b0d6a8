/**
 * The fast blitter for palette indices: runs of pixels, prepared for every zoom level.
 *
 * A row is a list of pairs (transparent pixels, coloured pixels), each followed by its coloured pixels, and ends with
 * the pair (0, 0). Both counts are one byte: longer stretches are several pairs, of which one count is 0.
 */
#include <vector>

#include "gfx/blitter/8bpp_base.h"
#include "gfx/blitter/factory.h"

namespace {

/** In front of the rows: where those of each zoom level begin, counted from the end of this. */
struct Header {
	uint32_t zoom_offset[ZOOM_END];
};

/** Reused from picture to picture. */
std::vector<uint8_t> encode_scratch;

/** Writes one row of pairs. */
class RowWriter {
public:
	void Add(uint8_t colour)
	{
		if (colour == 0) {
			this->transparent++;
			this->count_at = 0;
			return;
		}
		if (this->count_at == 0 || encode_scratch[this->count_at] == 255) this->OpenRun();
		encode_scratch[this->count_at]++;
		encode_scratch.push_back(colour);
	}

	void End()
	{
		encode_scratch.push_back(0);
		encode_scratch.push_back(0);
	}

private:
	void OpenRun()
	{
		for (; this->transparent > 255; this->transparent -= 255) {
			encode_scratch.push_back(255);
			encode_scratch.push_back(0);
		}
		encode_scratch.push_back(static_cast<uint8_t>(this->transparent));
		this->transparent = 0;
		this->count_at = encode_scratch.size();
		encode_scratch.push_back(0);
	}

	int transparent = 0;
	size_t count_at = 0; ///< where the open run's count is; 0: no run is open
};

/** The last coloured pixel among those that make one pixel of a zoom level. */
uint8_t PickColour(const SpriteLoader::Pixel *src, int count)
{
	for (int i = count - 1; i >= 0; i--) {
		if (src[i].m != 0) return src[i].m;
	}
	return 0;
}

class Blitter_8bppOptimized : public Blitter_8bppBase {
public:
	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override
	{
		Header header{};
		encode_scratch.assign(sizeof(Header), 0);
		const SpriteLoader::Pixel *pixels = sprite->Pixels();
		for (ZoomLevel zoom = sprite->nearest; zoom <= sprite->farthest; ++zoom) {
			header.zoom_offset[zoom] = static_cast<uint32_t>(encode_scratch.size() - sizeof(Header));
			const int step = ScaleByZoom(1, zoom);
			for (int y = 0; y < sprite->height; y += step) {
				const SpriteLoader::Pixel *row = pixels + static_cast<size_t>(y) * sprite->width;
				RowWriter writer;
				for (int x = 0; x < sprite->width; x += step) {
					writer.Add(PickColour(row + x, std::min(step, sprite->width - x)));
				}
				writer.End();
			}
		}
		std::memcpy(encode_scratch.data(), &header, sizeof(Header));

		Sprite *record = AllocateRecord(sprite, allocator, encode_scratch.size());
		std::copy(encode_scratch.begin(), encode_scratch.end(), static_cast<uint8_t *>(record->Data()));
		return record;
	}

	void Draw(BlitterParams *bp, BlitterMode mode, ZoomLevel zoom) override
	{
		const Header *header = static_cast<const Header *>(bp->sprite_data);
		const uint8_t *src = reinterpret_cast<const uint8_t *>(header + 1) + header->zoom_offset[zoom];
		for (int skip = bp->skip_rows; skip > 0; skip--) src = NextRow(src);

		uint8_t *dst = static_cast<uint8_t *>(bp->dst_buffer) + bp->dst_x + bp->dst_y * bp->dst_pitch;
		for (int y = 0; y < bp->draw_height; y++) {
			src = DrawRow(src, dst, bp, mode);
			dst += bp->dst_pitch;
		}
	}

	const char *GetName() override { return "8bpp-optimized"; }

private:
	static const uint8_t *NextRow(const uint8_t *src)
	{
		while (src[0] != 0 || src[1] != 0) src += 2 + src[1];
		return src + 2;
	}

	/** Draws a row and returns the next one. */
	static const uint8_t *DrawRow(const uint8_t *src, uint8_t *dst, const BlitterParams *bp, BlitterMode mode)
	{
		int x = -bp->skip_columns; // of the next pixel, from the first one that is drawn
		while (src[0] != 0 || src[1] != 0) {
			x += src[0];
			const int count = src[1];
			const int first = std::max(-x, 0);
			const int last = std::min(count, bp->draw_width - x);
			if (first < last) DrawRun(src + 2 + first, dst + x + first, last - first, bp->remap_table, mode);
			x += count;
			src += 2 + count;
		}
		return src + 2;
	}

	static void DrawRun(const uint8_t *src, uint8_t *dst, int count, const uint8_t *remap, BlitterMode mode)
	{
		switch (mode) {
			case BLIT_COLOUR_REMAP:
				for (int i = 0; i < count; i++) {
					if (remap[src[i]] != 0) dst[i] = remap[src[i]];
				}
				break;
			case BLIT_TRANSPARENT:
				for (int i = 0; i < count; i++) dst[i] = remap[dst[i]];
				break;
			default: std::copy_n(src, count, dst); break;
		}
	}
};

class FBlitter_8bppOptimized : public BlitterFactory<FBlitter_8bppOptimized> {
public:
	FBlitter_8bppOptimized() : BlitterFactory("8bpp-optimized") {}
	const char *GetDescription() override { return "8bpp Optimized Blitter (compression + all-ZoomLevel cache)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_8bppOptimized>(); }
} iFBlitter_8bppOptimized;

} // namespace
