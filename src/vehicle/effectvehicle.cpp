/**
 * Smoke, sparks, explosions, the bulldozer and bubbles.
 *
 * Each kind counts its ticks in `progress` and does something only every few of them. Invariant: a procedure that
 * answers false has destroyed its vehicle.
 */
#include "vehicle/effectvehicle.h"

#include <algorithm>
#include <array>
#include <span>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "industry/industry_gfx.h"
#include "industry/industry_map.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "sound/sound_func.h"
#include "vehicle/vehicle_move.h"

namespace {

// Callers return this answer at once, because `v` must not be touched after Destroy.
bool Vanish(EffectVehicle *v)
{
	v->Destroy();
	return false;
}

/** It stays on the tile that stands for all smoke. */
bool MoveOn(EffectVehicle *v)
{
	VehicleMoveOnTile(v);
	return true;
}

/** The next picture of a series; after the last one the vehicle vanishes. */
bool ShowNextImage(EffectVehicle *v, SpriteID last)
{
	// The test is for equality, so a series has to start at or below `last` and climb one picture
	// at a time. The last picture is still shown for its full time; only the change after it ends
	// the vehicle.
	if (v->image == last) return Vanish(v);
	v->image++;
	return MoveOn(v);
}

/** What floats may leave the map. */
bool IsAboveIndustry(const EffectVehicle *v)
{
	// The comparison with MapSize has to come first: a position outside the map gives a tile that
	// must not be looked up.
	const TileIndex tile = TileVirtXY(v->x_pos, v->y_pos);
	return tile < MapSize() && IsTileType(tile, MP_INDUSTRY);
}

/* Smoke. */

constexpr SpriteID LAST_CHIMNEY_SMOKE = SPR_CHIMNEY_SMOKE + 7;

void ChimneySmokeInit(EffectVehicle *v)
{
	const uint32_t r = Random();
	// Three bits give 0 to 7, just the eight pictures up to LAST_CHIMNEY_SMOKE. With the random
	// delay below, chimneys built together do not puff in step.
	v->image = SPR_CHIMNEY_SMOKE + GB(r, 0, 3);
	v->progress = GB(r, 16, 3);
}

// Here `progress` counts down instead of up. From 7 it takes seven ticks to reach 0 and the eighth
// changes the picture. The series goes round for ever, so the smoke ends only when its industry is
// gone, which is noticed at the next change of picture.
bool ChimneySmokeTick(EffectVehicle *v)
{
	constexpr uint8_t TICKS_PER_IMAGE = 7;
	if (v->progress > 0) {
		v->progress--;
		return true;
	}
	if (!IsAboveIndustry(v)) return Vanish(v);
	v->image = v->image == LAST_CHIMNEY_SMOKE ? SPR_CHIMNEY_SMOKE : v->image + 1;
	v->progress = TICKS_PER_IMAGE;
	return MoveOn(v);
}

void SteamSmokeInit(EffectVehicle *v)
{
	v->image = SPR_STEAM;
	// RisingSmokeTick changes the picture when the count is 4 modulo 16. From 12 that is first at
	// 20, so the first picture lasts 8 ticks and the later ones 16. Steam with its five pictures
	// is gone after 8 + 4 * 16 = 72 ticks.
	v->progress = 12;
}

/** Rises every few ticks, and changes every 16. */
bool RisingSmokeTick(EffectVehicle *v, unsigned ticks_to_rise, SpriteID last)
{
	v->progress++;
	const bool rises = v->progress % ticks_to_rise == 0;
	if (rises) v->z_pos++;
	// A rise in the same tick needs no move of its own: ShowNextImage moves the vehicle too, or
	// destroys it.
	if (v->progress % 16 == 4) return ShowNextImage(v, last);
	return rises ? MoveOn(v) : true;
}

bool SteamSmokeTick(EffectVehicle *v) { return RisingSmokeTick(v, 8, SPR_STEAM + 4); }

void SmokeInit(EffectVehicle *v)
{
	v->image = SPR_SMELTER_SMOKE;
	v->progress = 12;
}

bool SmokeTick(EffectVehicle *v) { return RisingSmokeTick(v, 4, SPR_SMELTER_SMOKE + 4); }

void DieselSmokeInit(EffectVehicle *v) { v->image = SPR_DIESEL_SMOKE; }

bool DieselSmokeTick(EffectVehicle *v)
{
	v->progress++;
	if (v->progress % 4 == 0) {
		v->z_pos++;
		return MoveOn(v);
	}
	// Rising falls on multiples of 4 and a new picture on 1 modulo 8, so the two never meet: it
	// rises at 8 and changes at 9.
	return v->progress % 8 == 1 ? ShowNextImage(v, SPR_DIESEL_SMOKE + 5) : true;
}

void BreakdownSmokeInit(EffectVehicle *v) { v->image = SPR_BREAKDOWN_SMOKE; }

// The pictures go round, and `animation_state` alone ends the smoke. Whoever creates it has to set
// that count before the first tick: 1 vanishes at once, while 0 wraps to 65535 and lasts 65536
// ticks.
bool BreakdownSmokeTick(EffectVehicle *v)
{
	constexpr SpriteID LAST = SPR_BREAKDOWN_SMOKE + 3;
	v->progress++;
	if (v->progress % 8 == 0) {
		v->image = v->image == LAST ? SPR_BREAKDOWN_SMOKE : v->image + 1;
		VehicleMoveOnTile(v);
	}
	v->animation_state--;
	return v->animation_state == 0 ? Vanish(v) : true;
}

/* Sparks and explosions. */

void ElectricSparkInit(EffectVehicle *v)
{
	v->image = SPR_WIRE_SPARKS;
	// Starting at 1 makes the first picture last two ticks. After each change the count restarts
	// at 0, so the others last three, and the six pictures take 2 + 5 * 3 = 17 ticks.
	v->progress = 1;
}

bool ElectricSparkTick(EffectVehicle *v)
{
	if (v->progress < 2) {
		v->progress++;
		return true;
	}
	v->progress = 0;
	return ShowNextImage(v, SPR_WIRE_SPARKS + 5);
}

// Each picture stays for four ticks. The large explosion has 16 pictures and the small one 12.
bool ExplosionTick(EffectVehicle *v, SpriteID last)
{
	v->progress++;
	return v->progress % 4 == 0 ? ShowNextImage(v, last) : true;
}

void ExplosionLargeInit(EffectVehicle *v) { v->image = SPR_EXPLOSION_LARGE; }
bool ExplosionLargeTick(EffectVehicle *v) { return ExplosionTick(v, SPR_EXPLOSION_LARGE + 15); }
void ExplosionSmallInit(EffectVehicle *v) { v->image = SPR_EXPLOSION_SMALL; }
bool ExplosionSmallTick(EffectVehicle *v) { return ExplosionTick(v, SPR_EXPLOSION_SMALL + 11); }

/* The bulldozer. */

struct BulldozerMovement {
	uint8_t direction;
	// The way it faces. Where this differs from `direction` it is the opposite one, and the
	// bulldozer backs off: {2, 2, 7} pushes forward and {0, 2, 7} returns over the same distance.
	uint8_t image;
	uint8_t duration; ///< in 8 ticks
};

constexpr std::array<BulldozerMovement, 20> _bulldozer_movement = {{
	/* dir image duration */
	{0, 0, 4},
	{3, 3, 4},
	{2, 2, 7},
	{0, 2, 7},
	{1, 1, 3},
	{2, 2, 7},
	{0, 2, 7},
	{1, 1, 3},
	{2, 2, 7},
	{0, 2, 7},
	{3, 3, 6},
	{2, 2, 6},
	{1, 1, 7},
	{3, 1, 7},
	{0, 0, 3},
	{1, 1, 7},
	{3, 1, 7},
	{0, 0, 3},
	{1, 1, 7},
	{3, 1, 7},
}};

// Directions 0 and 2 are opposite along x, 1 and 3 along y.
constexpr Point _inc_by_dir[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};

void BulldozerInit(EffectVehicle *v) { v->image = SPR_BULLDOZER; }

bool BulldozerTick(EffectVehicle *v)
{
	v->progress++;
	if (v->progress % 8 != 0) return true;

	// The index stays inside the table because the vehicle vanishes as soon as the state reaches
	// its size; for loaded vehicles IsSound checks it.
	const BulldozerMovement &step = _bulldozer_movement[v->animation_state];
	v->image = SPR_BULLDOZER + step.image;
	v->x_pos += _inc_by_dir[step.direction].x;
	v->y_pos += _inc_by_dir[step.direction].y;
	v->animation_substate++;
	// A duration of 7 gives seven moves of one unit, which take 56 ticks. The state advances after
	// the move, so the next step begins 8 ticks later.
	if (v->animation_substate >= step.duration) {
		v->animation_substate = 0;
		v->animation_state++;
		if (v->animation_state == _bulldozer_movement.size()) return Vanish(v);
	}
	return MoveOn(v);
}

/* Bubbles. */

struct BubbleMovement {
	enum Kind : uint8_t {
		MOVE,
		END,
		LOOP,
		CAUGHT, ///< a bubble catcher gets it
	};
	int8_t x;
	int8_t y;
	int8_t z;
	uint8_t image;
	// Rows that give only four numbers are therefore moves.
	Kind kind = MOVE;
};
constexpr BubbleMovement BUBBLE_END = {0, 0, 0, 0, BubbleMovement::END};
constexpr BubbleMovement BUBBLE_LOOP = {0, 0, 0, 0, BubbleMovement::LOOP};
constexpr BubbleMovement BUBBLE_CAUGHT = {0, 0, 0, 0, BubbleMovement::CAUGHT};

// One round of a floating table is four steps: 4 up and 2 sideways. BUBBLE_LOOP at its end is the
// only place where a floating bubble may burst.
constexpr BubbleMovement _bubble_float_sw[] = {{0, 0, 1, 0}, {1, 0, 1, 1}, {0, 0, 1, 0}, {1, 0, 1, 2}, BUBBLE_LOOP};
constexpr BubbleMovement _bubble_float_ne[] = {{0, 0, 1, 0}, {-1, 0, 1, 1}, {0, 0, 1, 0}, {-1, 0, 1, 2}, BUBBLE_LOOP};
constexpr BubbleMovement _bubble_float_se[] = {{0, 0, 1, 0}, {0, 1, 1, 1}, {0, 0, 1, 0}, {0, 1, 1, 2}, BUBBLE_LOOP};
constexpr BubbleMovement _bubble_float_nw[] = {{0, 0, 1, 0}, {0, -1, 1, 1}, {0, 0, 1, 0}, {0, -1, 1, 2}, BUBBLE_LOOP};
constexpr BubbleMovement _bubble_burst[] = {{0, 0, 1, 2}, {0, 0, 1, 7}, {0, 0, 1, 8}, {0, 0, 1, 9}, BUBBLE_END};

/* clang-format off */
constexpr BubbleMovement _bubble_wobble[] = {{0, 0, 1, 0}, {0, 0, 1, 1}, {0, 0, 1, 0}, {0, 0, 1, 2}};
// From first to last this leads 16 along x, 7 along y and 32 up, so changing a row moves the place
// where the bubble is caught. A move must follow BUBBLE_CAUGHT, as BubbleTick goes straight on to
// the next row.
constexpr BubbleMovement _bubble_drift_to_catcher[] = {
	{0, 0, 1, 0}, {0, 0, 1, 1},
	{2, 1, 3, 0}, {1, 1, 3, 1}, {2, 1, 3, 0}, {1, 1, 3, 2}, {2, 1, 3, 0}, {1, 1, 3, 1}, {2, 1, 3, 0},
	{1, 0, 1, 2}, {0, 0, 1, 0}, {1, 0, 1, 1}, {0, 0, 1, 0}, {1, 0, 1, 2}, {0, 0, 1, 0}, {1, 0, 1, 1}, {0, 0, 1, 0},
	{1, 0, 1, 2},
	BUBBLE_CAUGHT,
	{0, 0, 0, 10}, {0, 0, 0, 11}, {0, 0, 0, 12}, {0, 0, 0, 13}, {0, 0, 0, 14},
	BUBBLE_END,
};
/* clang-format on */

/** It wobbles upwards for a while, and then drifts to the catcher. */
constexpr auto _bubble_absorb = [] {
	// Fifteen rounds of four steps lift the bubble by 60 in 240 ticks, before it drifts.
	constexpr size_t WOBBLES = 15;
	std::array<BubbleMovement, WOBBLES * std::size(_bubble_wobble) + std::size(_bubble_drift_to_catcher)> table{};
	auto at = table.begin();
	for (size_t i = 0; i < WOBBLES; i++) at = std::copy(std::begin(_bubble_wobble), std::end(_bubble_wobble), at);
	std::copy(std::begin(_bubble_drift_to_catcher), std::end(_bubble_drift_to_catcher), at);
	return table;
}();

/** A bubble's `sprite_set` names its table. */
enum BubbleTable : uint8_t {
	BUBBLE_GROWS, ///< no table yet
	BUBBLE_FLOATS_SW,
	BUBBLE_FLOATS_NE,
	BUBBLE_FLOATS_SE,
	BUBBLE_FLOATS_NW,
	BUBBLE_BURSTS,
	BUBBLE_IS_ABSORBED,
};

// The order is that of BubbleTable. The empty first table is never read, because BubbleTick picks
// another one before it looks anything up.
constexpr std::span<const BubbleMovement> _bubble_movement[] = {
	{},
	_bubble_float_sw,
	_bubble_float_ne,
	_bubble_float_se,
	_bubble_float_nw,
	_bubble_burst,
	_bubble_absorb,
};

void BubbleInit(EffectVehicle *v) { v->image = SPR_BUBBLE_BORN; }

/** The place where bubbles are caught begins to move. */
void GiveToCatcher(EffectVehicle *v)
{
	SndPlayVehicleFx(SND_BUBBLE_CAUGHT, v);
	const TileIndex tile = TileVirtXY(v->x_pos, v->y_pos);
	// The bubble may be off the map or over other land, so the industry is asked for only after
	// IsAboveIndustry.
	if (IsAboveIndustry(v) && GetIndustryGfx(tile) == GFX_BUBBLE_CATCHER) AddAnimatedTile(tile);
}

/** High bubbles burst, and some others. */
bool MustBurst(const EffectVehicle *v)
{
	constexpr uint8_t HIGHEST = 180;
	// This is asked once a round, every 16 ticks. An absorbed bubble never gets here, since its
	// table has no loop.
	return v->z_pos > HIGHEST || Chance16(1, 96);
}

// `animation_state` is the row shown last and always names a move. Every table ends with a loop or
// an end, so the row after it exists. For example, a floating bubble at row 3 finds the loop at
// row 4 and goes on at row 0, of its own table or of the bursting one.
bool BubbleTick(EffectVehicle *v)
{
	v->progress++;
	if (v->progress % 4 != 0) return true;

	unsigned entry = v->animation_state + 1;
	if (v->sprite_set == BUBBLE_GROWS) {
		v->image++;
		if (v->image < SPR_BUBBLE_BORN + 3) return MoveOn(v);
		v->sprite_set = BUBBLE_IS_ABSORBED;
		// `animation_substate` is read only now, so the creator can still set it after
		// CreateEffectVehicle. The two random bits add 0 to 3, which needs the four floating
		// tables to stay next to each other in BubbleTable.
		if (v->animation_substate != 0) v->sprite_set = BUBBLE_FLOATS_SW + GB(Random(), 0, 2);
		entry = 0;
	}

	const BubbleMovement *movement = &_bubble_movement[v->sprite_set][entry];
	if (movement->kind == BubbleMovement::END) return Vanish(v);
	if (movement->kind == BubbleMovement::LOOP) {
		if (MustBurst(v)) {
			v->sprite_set = BUBBLE_BURSTS;
			SndPlayVehicleFx(SND_BUBBLE_BURSTS, v);
		}
		entry = 0;
	}
	if (movement->kind == BubbleMovement::CAUGHT) {
		GiveToCatcher(v);
		entry++;
	}
	// Looked up again, because the table or the row may have changed above. What is found now is a
	// move in every case.
	movement = &_bubble_movement[v->sprite_set][entry];

	v->animation_state = entry;
	v->x_pos += movement->x;
	v->y_pos += movement->y;
	v->z_pos += movement->z;
	v->image = SPR_BUBBLE + movement->image;
	return MoveOn(v);
}

struct EffectProcs {
	void (*init)(EffectVehicle *v);
	bool (*tick)(EffectVehicle *v);
};

// Rows are in the order of EffectVehicleType, whose value is the index.
constexpr EffectProcs _effect_procs[EV_END] = {
	{ChimneySmokeInit, ChimneySmokeTick},
	{SteamSmokeInit, SteamSmokeTick},
	{DieselSmokeInit, DieselSmokeTick},
	{ElectricSparkInit, ElectricSparkTick},
	{SmokeInit, SmokeTick},
	{ExplosionLargeInit, ExplosionLargeTick},
	{BreakdownSmokeInit, BreakdownSmokeTick},
	{ExplosionSmallInit, ExplosionSmallTick},
	{BulldozerInit, BulldozerTick},
	{BubbleInit, BubbleTick},
};

} // namespace

EffectVehicle *CreateEffectVehicle(int x, int y, int z, EffectVehicleType type)
{
	if (!Vehicle::CanAllocateItem()) return nullptr;
	EffectVehicle *v = EffectVehicle::Create();
	v->subtype = type;
	v->x_pos = x;
	v->y_pos = y;
	v->z_pos = z;
	v->UpdateDeltaXY(INVALID_DIR);
	v->status = VS_UNCLICKABLE;
	// The procedure gives the first picture, so it runs before the vehicle is put in its place and
	// drawn.
	_effect_procs[type].init(v);
	VehicleMove(v, false);
	MarkSingleVehicleDirty(v);
	return v;
}

EffectVehicle *CreateEffectVehicleAbove(int x, int y, int z, EffectVehicleType type)
{
	return CreateEffectVehicle(x, y, z + GetGroundBelow(x, y), type);
}

EffectVehicle *CreateEffectVehicleRel(const Vehicle *v, int x, int y, int z, EffectVehicleType type)
{
	return CreateEffectVehicle(v->x_pos + x, v->y_pos + y, v->z_pos + z, type);
}

void EffectVehicle::UpdateDeltaXY(Direction)
{
	this->box_x_offset = this->box_y_offset = 0;
	this->box_x_extent = this->box_y_extent = this->box_z_extent = 1;
}

// After false the vehicle no longer exists. The subtype is not checked here.
bool EffectVehicle::Tick() { return _effect_procs[this->subtype].tick(this); }

static bool IsSoundBubble(const EffectVehicle *v)
{
	// A growing bubble has to be accepted first, as its table is empty and would fail the test
	// below.
	if (v->sprite_set == BUBBLE_GROWS) return true;
	if (v->sprite_set >= std::size(_bubble_movement)) return false;
	const std::span<const BubbleMovement> table = _bubble_movement[v->sprite_set];
	// Only a move will do: BubbleTick starts from the next row, and behind a loop or an end there
	// may be none.
	return v->animation_state < table.size() && table[v->animation_state].kind == BubbleMovement::MOVE;
}

bool EffectVehicle::IsSound() const
{
	switch (this->subtype) {
		case EV_CHIMNEY_SMOKE: return TileVirtXY(this->x_pos, this->y_pos) < MapSize();
		case EV_BULLDOZER: return this->animation_state < _bulldozer_movement.size();
		case EV_BUBBLE: return IsSoundBubble(this);
		// A greater subtype would read past the end of `_effect_procs`.
		default: return this->subtype < EV_END;
	}
}
