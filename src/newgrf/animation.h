/**
 * Moving pictures of add-ons on tiles: houses, industry tiles and stations.
 *
 * An animated tile shows the frame that it keeps. Each step asks the add-on for the speed and the next frame, and goes
 * by what it has told of the thing where it has no answer. What happens at the tile can start and stop it.
 */
#pragma once

#include <optional>

#include "base/date_func.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "grid/tile_type.h"
#include "newgrf/addon_type.h"

/** Where a kind of tile keeps its frame. */
struct AnimationFrames {
	unsigned (*get)(TileIndex tile);
	void (*set)(TileIndex tile, unsigned frame);
};

/** How a kind of tile moves, and how it is asked. */
template <class Question>
struct TileAnimation {
	AnimationFrames frames;
	Question speed;
	Question next_frame;
	uint8_t fastest = 0; ///< speed that the add-on can choose
};

/** Obeys an answer that starts or stops an animation, or sets its frame. It may bring a sound. */
void ControlAnimation(const AnimationFrames &frames, const GRFFile *file, TileIndex tile, uint16_t answer);
/** Shows the frame that an add-on has answered, or else the next one. */
void ShowNextFrame(const AnimationFrames &frames, const GRFFile *file, const AddonAnimation &animation, TileIndex tile,
	std::optional<uint16_t> answer);

/**
 * A step of an animated tile. `ask(question, param1)` asks about it, and gets a random number with the question for the
 * next frame when the thing wants one.
 */
template <class Question, size_t GROUPS, class F>
void AnimateAddonTile(const TileAnimation<Question> &kind, const FromAddon<GROUPS> &addon, TileIndex tile,
	bool wants_random_bits, F &&ask)
{
	constexpr uint16_t SLOWEST = 16; ///< ticks are counted in so many bits
	const std::optional<uint16_t> answer = ask(kind.speed, 0);
	const unsigned speed = answer.has_value() ? Clamp<uint16_t>(*answer, kind.fastest, SLOWEST) : addon.animation.speed;
	if ((_tick_counter & ((1u << speed) - 1)) != 0) return;

	const uint32_t random_bits = wants_random_bits && addon.Answers(kind.next_frame) ? Random() : 0;
	ShowNextFrame(kind.frames, addon.file, addon.animation, tile, ask(kind.next_frame, random_bits));
}
