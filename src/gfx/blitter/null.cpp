/**
 * The blitter of runs without a screen: pictures have sizes and nothing else.
 */
#include "gfx/blitter/factory.h"

namespace {

// Fulfils the whole blitter interface without touching a pixel: drawing and copying return at
// once, and sizes and depths are 0. Pictures are still encoded, because their width, height and
// offsets are wanted even when nothing is shown. The static factory object at the end makes the
// class available under its name.
class Blitter_Null : public Blitter {
public:
	int GetScreenDepth() override { return 0; }
	void Draw(BlitterParams *, BlitterMode, ZoomLevel) override {}
	void DrawColourMappingRect(void *, int, int, PaletteID) override {}
	Sprite *Encode(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator) override
	{
		// No bytes follow the header, so Data() of such a picture must not be read.
		return AllocateRecord(sprite, allocator, 0);
	}
	// Null does no harm to this class, whose other methods ignore their video pointer.
	void *MoveTo(const void *, int, int) override { return nullptr; }
	void SetPixel(void *, int, int, uint8_t) override {}
	void DrawRect(void *, int, int, uint8_t) override {}
	void DrawLine(void *, int, int, int, int, int, int, uint8_t) override {}
	void CopyFromBuffer(void *, const void *, int, int) override {}
	void CopyToBuffer(const void *, void *, int, int) override {}
	void CopyImageToBuffer(const void *, void *, int, int, int) override {}
	void ScrollBuffer(void *, int &, int &, int &, int &, int, int) override {}
	int BufferSize(int, int) override { return 0; }
	void PaletteAnimate(unsigned, unsigned) override {}
	PaletteAnimationKind UsePaletteAnimation() override { return PAL_ANIM_NONE; }
	const char *GetName() override { return "null"; }
	int GetBytesPerPixel() override { return 0; }
};

class FBlitter_Null : public BlitterFactory<FBlitter_Null> {
public:
	FBlitter_Null() : BlitterFactory("null") {}
	const char *GetDescription() override { return "Null Blitter (does nothing)"; }
	std::unique_ptr<Blitter> CreateInstance() override { return std::make_unique<Blitter_Null>(); }
} iFBlitter_Null;

} // namespace
