/** Moving pictures of add-ons on tiles. */
#include "newgrf/animation.h"

#include "base/bitmath_func.h"
#include "map/animated_tile.h"
#include "newgrf/sounds.h"
#include "viewport/viewport_func.h"

namespace {

/** The low byte of an answer is a frame, or one of these. */
enum AnimationOrder : uint8_t {
	ANIMATION_AS_BEFORE = 0xFD,
	ANIMATION_GO = 0xFE, ///< starts, or shows the next frame
	ANIMATION_STOP = 0xFF,
};

} // namespace

static void PlaySoundOf(const GRFFile *file, TileIndex tile, uint16_t answer)
{
	// Bits 8 to 14 hold the sound, and 0 means none. In ControlAnimation an answer of 0x05FD thus
	// plays sound 5 and leaves the animation alone.
	const uint16_t sound = GB(answer, 8, 7);
	if (sound != 0) PlayTileSound(file, sound, tile);
}

void ControlAnimation(const AnimationFrames &frames, const GRFFile *file, TileIndex tile, uint16_t answer)
{
	const uint8_t order = GB(answer, 0, 8);
	switch (order) {
		case ANIMATION_AS_BEFORE: break;
		case ANIMATION_GO: AddAnimatedTile(tile); break;
		case ANIMATION_STOP: DeleteAnimatedTile(tile); break;
		default:
			frames.set(tile, order);
			AddAnimatedTile(tile);
			break;
	}
	PlaySoundOf(file, tile, answer);
}

void ShowNextFrame(const AnimationFrames &frames, const GRFFile *file, const AddonAnimation &animation, TileIndex tile,
	std::optional<uint16_t> answer)
{
	// No answer counts as ANIMATION_GO, so the add-on's fixed properties decide.
	const uint8_t order = GB(answer.value_or(ANIMATION_GO), 0, 8);
	const unsigned frame = frames.get(tile);
	if (order != ANIMATION_GO && order != ANIMATION_STOP) {
		frames.set(tile, order);
	} else if (order == ANIMATION_GO && frame < animation.last_frame) {
		frames.set(tile, frame + 1);
	} else if (order == ANIMATION_GO && frame == animation.last_frame && animation.loops) {
		frames.set(tile, 0);
	} else {
		// Reached by a stop, by the last frame of an animation that doesn't loop, and by a frame
		// past the last, such as 5 where last_frame is 3, even if it loops. No frame is set on
		// this way.
		DeleteAnimatedTile(tile);
	}
	if (answer.has_value()) PlaySoundOf(file, tile, *answer);
	MarkTileDirtyByTile(tile);
}
