/**
 * What moves on industry tiles: winding gears, pumps, sparks, and the machines of toyland.
 *
 * A tile starts in its turn (the tile loop) and then gets every tick until it leaves the list of animated tiles.
 */
#include "industry/industry_animation.h"

#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "industry/industry.h"
#include "industry/industry_gfx.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "newgrf/industries.h"
#include "sound/sound_func.h"
#include "vehicle/effectvehicle.h"
#include "viewport/viewport_func.h"

/** Whether things that move at every n-th tick do it now. */
static bool IsTickOf(unsigned n) { return _tick_counter % n == 0; }

static void SetFrame(TileIndex tile, unsigned frame)
{
	SetIndustryAnimationFrame(tile, static_cast<uint8_t>(frame));
	MarkTileDirtyByTile(tile);
}

static void ChangeGfx(TileIndex tile, IndustryGfx gfx)
{
	SetIndustryGfx(tile, gfx);
	MarkTileDirtyByTile(tile);
}

/** A new look that stands still. */
static void StandStill(TileIndex tile, IndustryGfx gfx)
{
	SetIndustryCompleted(tile, true);
	SetIndustryConstructionStage(tile, INDUSTRY_COMPLETED);
	SetIndustryGfx(tile, gfx);
	DeleteAnimatedTile(tile);
}

/** A new look that moves, from a frame on. */
static void StartMoving(TileIndex tile, IndustryGfx gfx, uint8_t frame)
{
	SetIndustryGfx(tile, gfx);
	SetIndustryAnimationFrame(tile, frame);
	AddAnimatedTile(tile);
}

/** Goes on by a frame; after the last one the tile stands still with the first. Returns the frame. */
static unsigned Advance(TileIndex tile, unsigned frames)
{
	// The frame wraps: of 7 frames, 6 is followed by 0. A run that begins at 0 thus takes 7 calls,
	// and the 0 it leaves behind is where the next run begins, so those who start the tile again
	// need not reset it.
	const unsigned frame = (GetIndustryAnimationFrame(tile) + 1) % frames;
	SetFrame(tile, frame);
	if (frame == 0) DeleteAnimatedTile(tile);
	return frame;
}

/* Winding gears turn forwards and backwards in a common rhythm of 2048 ticks. */

constexpr uint8_t GEAR_FIRST_FRAME = 0x80;
constexpr uint8_t GEAR_SOUNDED = 0x40; ///< in the frame: heard since it turned forwards
constexpr uint8_t GEAR_POSITIONS = 3;
// Bit 10 is set in ticks 1024 to 2047 of the rhythm, which hold both turns of the gear. Looks are
// therefore swapped only in the resting half, and a gear is not stopped halfway through a turn.
constexpr unsigned GEARS_RUN_BIT = 10; ///< of the tick counter; towers start and stop while it is clear

// Here tick counts from the start of the turn. The gear moves every 8 ticks in the first 32 and
// from 384 on, and every 4 ticks in between, so it gathers speed and slows down again.
static void TurnGearForwards(TileIndex tile, unsigned tick)
{
	const bool slow = tick < 32 || tick >= 384;
	uint8_t frame = GetIndustryAnimationFrame(tile);
	// The bit makes the winding sound play once for each forward turn: it is set here, kept by the
	// steps below and cleared by TurnGearBackwards.
	if (slow && (frame & GEAR_SOUNDED) == 0) {
		SndPlayTileFx(SND_MINE_WINDING_GEAR, tile);
		frame |= GEAR_SOUNDED;
		SetFrame(tile, frame);
	}
	if (tick % (slow ? 8 : 4) != 0) return;

	frame = (frame + 1) | GEAR_SOUNDED;
	// With the sound bit the positions are 0xC0 to 0xC2, so end is 0xC3, and a gear that reaches
	// it goes back to 0xC0.
	const uint8_t end = (GEAR_FIRST_FRAME | GEAR_SOUNDED) + GEAR_POSITIONS;
	SetFrame(tile, frame >= end ? GEAR_FIRST_FRAME | GEAR_SOUNDED : frame);
}

static void TurnGearBackwards(TileIndex tile, unsigned tick)
{
	const bool slow = tick < 32 || tick >= 384;
	if (tick % (slow ? 8 : 4) != 0) return;
	// Dropping the sound bit lets the next forward turn be heard. Going back from 0x80 gives 0x7F,
	// which is below the first frame and becomes 0x82, the last position.
	const uint8_t frame = (GetIndustryAnimationFrame(tile) & ~GEAR_SOUNDED) - 1;
	SetFrame(tile, frame < GEAR_FIRST_FRAME ? GEAR_FIRST_FRAME + GEAR_POSITIONS - 1 : frame);
}

// The phase comes from the tick counter alone, so moving towers turn in step with each other:
// forwards in ticks 1024 to 1439 of the rhythm, backwards in 1536 to 1951, and at rest otherwise.
static void AnimateMineTower(TileIndex tile)
{
	constexpr unsigned RHYTHM = 2048;
	constexpr unsigned FORWARDS = 1024;
	constexpr unsigned BACKWARDS = 1536;
	constexpr unsigned DURATION = 416;
	const unsigned tick = _tick_counter % RHYTHM;
	if (tick >= FORWARDS && tick < FORWARDS + DURATION) TurnGearForwards(tile, tick - FORWARDS);
	if (tick >= BACKWARDS && tick < BACKWARDS + DURATION) TurnGearBackwards(tile, tick - BACKWARDS);
}

/* Others. */

static void AnimateSparks(TileIndex tile)
{
	constexpr unsigned FRAMES = 7;
	if (IsTickOf(4)) Advance(tile, FRAMES);
}

static void AnimateOilPump(TileIndex tile, IndustryGfx gfx)
{
	constexpr unsigned FRAMES = 4;
	if (!IsTickOf(8)) return;
	// Drawn at each step, though it is used only when the last look has ended. A draw made only
	// there would change the sequence of random numbers that the rest of the game gets.
	const bool stops = Chance16(1, 7);
	const unsigned frame = (GetIndustryAnimationFrame(tile) + 1) % FRAMES;
	SetFrame(tile, frame);
	if (frame != 0) return;

	// Each look runs through its 4 frames before the next one takes over. After the last look the
	// pump stands still in one case of seven, and otherwise begins again with the first.
	if (gfx < GFX_OIL_PUMP_MOVING_LAST) {
		ChangeGfx(tile, gfx + 1);
	} else if (stops) {
		StandStill(tile, GFX_OIL_PUMP_STILL);
	} else {
		ChangeGfx(tile, GFX_OIL_PUMP_MOVING_FIRST);
	}
}

static void AnimateToyFactory(TileIndex tile)
{
	// A round takes 50 frames of 2 ticks, and the loop counter of the tile counts 8 of them, so a
	// run from frame 0 lasts 800 ticks. It ends on frame 0, ready for the next run.
	constexpr unsigned FRAMES = 50;
	constexpr uint8_t ROUNDS = 8;
	if (!IsTickOf(2)) return;
	const unsigned frame = (GetIndustryAnimationFrame(tile) + 1) % FRAMES;
	SetFrame(tile, frame);
	switch (frame) {
		case 1: SndPlayTileFx(SND_TOY_ON_BELT, tile); break;
		case 23: SndPlayTileFx(SND_TOY_PRESS_FALLS, tile); break;
		case 28: SndPlayTileFx(SND_TOY_PRESS_HITS, tile); break;
		case 0: {
			const uint8_t round = (GetIndustryAnimationLoop(tile) + 1) % ROUNDS;
			SetIndustryAnimationLoop(tile, round);
			if (round == 0) DeleteAnimatedTile(tile);
			break;
		}
		default: break;
	}
}

static void AnimateFountain(TileIndex tile, IndustryGfx gfx)
{
	if (!IsTickOf(4)) return;
	// The look itself serves as the frame here, and the cycle has no end of its own.
	ChangeGfx(tile, gfx < GFX_FOUNTAIN_LAST ? gfx + 1 : unsigned{GFX_FOUNTAIN_FIRST});
}

static void AnimateBubbleCatcher(TileIndex tile)
{
	constexpr unsigned FRAMES = 40;
	if (IsTickOf(2)) Advance(tile, FRAMES);
}

uint8_t GetToffeeHammerLift(unsigned frame)
{
	static constexpr uint8_t _industry_anim_offs_toffee[] = {
		TOFFEE_HAMMER_DOWN, 0, 0, 0, 2, 4, 6, 8, 10, 9, 7, 5, 3, 1}; // a blow; there are five in a row
	// The table has 14 entries, so frames 0, 14, 28, 42 and 56 of the quarry's 70 are blows, and
	// frame 22 gives 10, the highest lift.
	return _industry_anim_offs_toffee[frame % std::size(_industry_anim_offs_toffee)];
}

static void AnimateToffeeQuarry(TileIndex tile)
{
	constexpr unsigned FRAMES = 70;
	if (!IsTickOf(4)) return;
	// Asked before the step, so that the blow of frame 0 is heard when a run starts. After the
	// step, the 0 that ends the run would sound instead.
	if (GetToffeeHammerLift(GetIndustryAnimationFrame(tile)) == TOFFEE_HAMMER_DOWN) {
		SndPlayTileFx(SND_TOFFEE_HAMMER, tile);
	}
	Advance(tile, FRAMES);
}

static void AnimateSugarSieve(TileIndex tile)
{
	constexpr unsigned FRAMES = 96;
	if (!IsTickOf(2)) return;
	// The new frame decides: 2, 10, 18 and so on play one sound, 6, 14, 22 and so on the other, 12
	// times each in a run.
	switch (Advance(tile, FRAMES) % 8) {
		case 2: SndPlayTileFx(SND_SUGAR_MINE_A, tile); break;
		case 6: SndPlayTileFx(SND_SUGAR_MINE_B, tile); break;
		default: break;
	}
}

void AnimateTile_Industry(TileIndex tile)
{
	const IndustryGfx gfx = GetIndustryGfx(tile);
	// An add-on's animation takes the place of the built-in one, even for a look that is listed
	// below.
	if (GetIndustryTileSpec(gfx)->addon.animation.exists) {
		AnimateNewIndustryTile(tile);
		return;
	}

	switch (gfx) {
		case GFX_COAL_TOWER_MOVING:
		case GFX_COPPER_TOWER_MOVING:
		case GFX_GOLD_TOWER_MOVING: AnimateMineTower(tile); break;
		case GFX_POWER_SPARKS: AnimateSparks(tile); break;
		case GFX_TOY_PRESS: AnimateToyFactory(tile); break;
		case GFX_BUBBLE_CATCHER: AnimateBubbleCatcher(tile); break;
		case GFX_TOFFEE_HAMMER: AnimateToffeeQuarry(tile); break;
		case GFX_SUGAR_SIEVE: AnimateSugarSieve(tile); break;
		default:
			if (gfx >= GFX_OIL_PUMP_MOVING_FIRST && gfx <= GFX_OIL_PUMP_MOVING_LAST) AnimateOilPump(tile, gfx);
			if (gfx >= GFX_FOUNTAIN_FIRST && gfx <= GFX_FOUNTAIN_LAST) AnimateFountain(tile, gfx);
			break;
	}
}

/* The turn of a tile. */

/** A bubble leaves one of four pipes. */
static void TileLoopIndustry_BubbleGenerator(TileIndex tile)
{
	static constexpr struct {
		int8_t x;
		int8_t y;
		uint8_t z;
	} _bubble_spawn_location[] = {{11, -4, 49}, {0, -10, 59}, {-4, -4, 60}, {-14, 1, 65}};

	SndPlayTileFx(SND_BUBBLE_RELEASED, tile);
	const uint8_t direction = GB(Random(), 0, 2);
	// The row number also becomes the substate of the bubble, so reordering the rows would pair
	// the pipes with other substates.
	const auto &at = _bubble_spawn_location[direction];
	const int x = static_cast<int>(TileX(tile) * TILE_SIZE) + at.x;
	const int y = static_cast<int>(TileY(tile) * TILE_SIZE) + at.y;
	EffectVehicle *const bubble = CreateEffectVehicleAbove(x, y, at.z, EV_BUBBLE);
	if (bubble != nullptr) bubble->animation_substate = direction;
}

static void StartMineTower(TileIndex tile, IndustryGfx moving)
{
	if (!HasBit(_tick_counter, GEARS_RUN_BIT) && Chance16(1, 2)) StartMoving(tile, moving, GEAR_FIRST_FRAME);
}

static void StopMineTower(TileIndex tile, IndustryGfx still)
{
	// Unlike the start, this is not left to chance: a moving tower stops at its turn in the
	// resting half, and may start again at a later one. The state it has when the bit is set lasts
	// through both turns of the gear.
	if (!HasBit(_tick_counter, GEARS_RUN_BIT)) StandStill(tile, still);
}

static void StartToyFactory(TileIndex tile)
{
	Industry *const i = Industry::GetByTile(tile);
	if (i->cargo_delivered == 0) return;
	// The count belongs to the whole industry, so the first press to have its turn uses it up, and
	// others wait for new cargo. A press that is still running gets its rounds reset and goes on
	// for eight more.
	i->cargo_delivered = 0;
	SetIndustryAnimationLoop(tile, 0);
	AddAnimatedTile(tile);
}

void StartIndustryTileWork(TileIndex tile)
{
	// The look is read once, so a tower that starts in this turn is not stopped again by the cases
	// for moving ones.
	switch (GetIndustryGfx(tile)) {
		case GFX_COAL_TOWER_STILL: StartMineTower(tile, GFX_COAL_TOWER_MOVING); break;
		case GFX_COPPER_TOWER_STILL: StartMineTower(tile, GFX_COPPER_TOWER_MOVING); break;
		case GFX_GOLD_TOWER_STILL: StartMineTower(tile, GFX_GOLD_TOWER_MOVING); break;
		case GFX_COAL_TOWER_MOVING: StopMineTower(tile, GFX_COAL_TOWER_STILL); break;
		case GFX_COPPER_TOWER_MOVING: StopMineTower(tile, GFX_COPPER_TOWER_STILL); break;
		case GFX_GOLD_TOWER_MOVING: StopMineTower(tile, GFX_GOLD_TOWER_STILL); break;

		case GFX_POWER_SPARKS:
			if (!Chance16(1, 3)) break;
			SndPlayTileFx(SND_POWER_STATION_CRACKLE, tile);
			AddAnimatedTile(tile);
			break;
		case GFX_OIL_PUMP_STILL:
			if (Chance16(1, 6)) StartMoving(tile, GFX_OIL_PUMP_MOVING_FIRST, 0);
			break;
		case GFX_COPPER_SMELTER:
			CreateEffectVehicleAbove(TileX(tile) * TILE_SIZE + 6, TileY(tile) * TILE_SIZE + 6, 43, EV_SMOKE);
			break;
		case GFX_TOY_PRESS: StartToyFactory(tile); break;
		case GFX_BUBBLE_ORGAN: TileLoopIndustry_BubbleGenerator(tile); break;
		case GFX_TOFFEE_HAMMER: AddAnimatedTile(tile); break;
		case GFX_SUGAR_SIEVE:
			if (Chance16(1, 3)) AddAnimatedTile(tile);
			break;
		default: break;
	}
}
