/**
 * What trains look like: in views, where a wagon shows its load, and in windows, where they head west.
 */
#include <iterator>

#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "newgrf/grf_file.h"
#include "newgrf/vehicles.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_looks.h"

namespace {

/** How many directions have a picture of their own. */
enum Views : uint8_t {
	// one picture for each value of Direction, in that order
	EIGHT,
	FOUR,      ///< both ends look alike
	REAR_HEAD, ///< eight, seen from the other end
};

// The pictures of a set lie in a row from `first`, and those of a loaded wagon in the same order
// from `loaded`, so one offset serves both.
struct TrainPictures {
	uint32_t first;
	Views views;
	uint32_t loaded = 0; ///< the first one of a wagon that is at least half full; 0 when it looks the same
};

/** By Vehicle::sprite_set. */
constexpr TrainPictures _train_pictures[] = {
	{SPR_TRAIN_00, EIGHT},
	{SPR_TRAIN_01, EIGHT},
	{SPR_TRAIN_02, EIGHT},
	{SPR_TRAIN_03, EIGHT},
	{SPR_TRAIN_04, FOUR},
	{SPR_TRAIN_05, FOUR},
	{SPR_TRAIN_06, EIGHT},
	{SPR_TRAIN_06, REAR_HEAD},
	{SPR_TRAIN_08, EIGHT},
	{SPR_TRAIN_08, REAR_HEAD},
	{SPR_TRAIN_10, EIGHT},
	{SPR_TRAIN_10, REAR_HEAD},
	{SPR_TRAIN_12, EIGHT},
	{SPR_TRAIN_13, EIGHT},
	{SPR_TRAIN_14, EIGHT},
	{SPR_TRAIN_15, FOUR},
	{SPR_TRAIN_16, EIGHT},
	{SPR_TRAIN_16, REAR_HEAD},
	{SPR_TRAIN_18, FOUR},
	{SPR_TRAIN_19, EIGHT},
	{SPR_TRAIN_20, FOUR},
	{SPR_TRAIN_21, EIGHT},
	{SPR_TRAIN_21, REAR_HEAD},
	{SPR_TRAIN_23, EIGHT},
	{SPR_TRAIN_23, REAR_HEAD},
	{SPR_TRAIN_25, FOUR},
	{SPR_TRAIN_26, EIGHT},
	{SPR_TRAIN_26, REAR_HEAD},
	{SPR_TRAIN_28, FOUR},
	{SPR_TRAIN_29, FOUR},
	{SPR_TRAIN_30, EIGHT},
	{SPR_TRAIN_31, EIGHT},
	{SPR_TRAIN_31, REAR_HEAD},
	{SPR_TRAIN_33, FOUR},
	{SPR_TRAIN_34, FOUR, SPR_TRAIN_34_LOADED},
	{SPR_TRAIN_35, FOUR},
	{SPR_TRAIN_36, FOUR},
	{SPR_TRAIN_37, FOUR},
	{SPR_TRAIN_38, FOUR},
	{SPR_TRAIN_39, FOUR, SPR_TRAIN_39_LOADED},
	{SPR_TRAIN_40, FOUR, SPR_TRAIN_40_LOADED},
	{SPR_TRAIN_41, FOUR, SPR_TRAIN_41_LOADED},
	{SPR_TRAIN_42, FOUR, SPR_TRAIN_42_LOADED},
	{SPR_TRAIN_43, FOUR},
	{SPR_TRAIN_44, FOUR},
	{SPR_TRAIN_42, FOUR, SPR_TRAIN_45_LOADED},
	{SPR_TRAIN_41, FOUR, SPR_TRAIN_46_LOADED},
	{SPR_TRAIN_47, FOUR},
	{SPR_TRAIN_48, FOUR, SPR_TRAIN_48_LOADED},
	{SPR_TRAIN_49, FOUR, SPR_TRAIN_49_LOADED},
	{SPR_TRAIN_50, FOUR, SPR_TRAIN_50_LOADED},
	{SPR_TRAIN_51, FOUR, SPR_TRAIN_51_LOADED},
	{SPR_TRAIN_52, FOUR, SPR_TRAIN_52_LOADED},
	{SPR_TRAIN_53, FOUR, SPR_TRAIN_53_LOADED},
	{SPR_TRAIN_54, FOUR, SPR_TRAIN_54_LOADED},
	{SPR_TRAIN_55, FOUR},
	{SPR_TRAIN_56, FOUR},
	{SPR_TRAIN_57, FOUR, SPR_TRAIN_57_LOADED},
	{SPR_TRAIN_58, FOUR, SPR_TRAIN_58_LOADED},
	{SPR_TRAIN_59, FOUR, SPR_TRAIN_59_LOADED},
	{SPR_TRAIN_60, FOUR},
	{SPR_TRAIN_61, FOUR, SPR_TRAIN_61_LOADED},
	{SPR_TRAIN_62, FOUR},
	{SPR_TRAIN_63, FOUR},
	{SPR_TRAIN_64, FOUR},
	{SPR_TRAIN_65, FOUR},
	{SPR_TRAIN_66, FOUR, SPR_TRAIN_66_LOADED},
	{SPR_TRAIN_67, FOUR, SPR_TRAIN_67_LOADED},
	{SPR_TRAIN_68, FOUR, SPR_TRAIN_68_LOADED},
	{SPR_TRAIN_69, FOUR, SPR_TRAIN_69_LOADED},
	{SPR_TRAIN_70, FOUR},
	{SPR_TRAIN_71, FOUR},
	{SPR_TRAIN_69, FOUR, SPR_TRAIN_72_LOADED},
	{SPR_TRAIN_68, FOUR, SPR_TRAIN_73_LOADED},
};

// A number past the end of the table gives SPR_QUERY instead of a read outside it.
SpriteID GetBuiltInPicture(uint8_t sprite_set, Direction direction, bool is_loaded)
{
	if (sprite_set >= std::size(_train_pictures)) return SPR_QUERY;
	const TrainPictures &pictures = _train_pictures[sprite_set];
	const SpriteID first = is_loaded && pictures.loaded != 0 ? pictures.loaded : pictures.first;
	switch (pictures.views) {
		// Opposite directions are four apart and share a picture: 6 and 2 both give first + 2.
		case FOUR: return first + direction % 4;
		// Such an entry has the same `first` as the one before it in the table, so the rear head
		// is the front one turned round.
		case REAR_HEAD: return first + ReverseDir(direction);
		default: return first + direction;
	}
}

struct Icon {
	SpriteID sprite;
	int y; ///< where it is drawn
};

// An add-on's picture comes first; if it has none, the engine's own built-in set is used. An
// add-on is asked for the rear head by facing it east, while the built-in one keeps west and takes
// the next set.
Icon GetRailIcon(EngineID engine, bool rear_head, int y)
{
	const Engine *e = Engine::Get(engine);
	uint8_t sprite_set = e->rail.sprite_index;
	if (sprite_set >= CUSTOM_VEHICLE_SPRITE) {
		const SpriteID custom = GetCustomEngineSprite(engine, nullptr, rear_head ? DIR_E : DIR_W);
		if (custom != 0) return {custom, y + (e->addon.file == nullptr ? 0 : e->addon.file->train_info_y_offset)};
		sprite_set = e->sprite_index;
	}
	// For a front head in set 6, the rear one is set 7: the same pictures, marked REAR_HEAD, which
	// turns west into east.
	return {GetBuiltInPicture(sprite_set + (rear_head ? 1 : 0), DIR_W, false), y};
}

} // namespace

void Train::MarkDirty()
{
	for (Train *u = this; u != nullptr; u = u->Next()) u->UpdateViewport(false, false);
	this->CargoChanged();
	this->UpdateAcceleration();
}

void Train::UpdateDeltaXY(Direction direction) { TurnBox(this, direction, {-1, 3}, {-3, 7}); }

// A flipped part is turned before either source is asked, so add-on and built-in pictures agree.
// The half is rounded down: with a capacity of 25, a wagon looks loaded from 12 units on.
SpriteID Train::GetImage(Direction direction) const
{
	if ((this->rail_flags & TF_FLIPPED) != 0) direction = ReverseDir(direction);
	const SpriteID custom = GetAddOnPicture(this, direction);
	if (custom != 0) return custom;
	return GetBuiltInPicture(GetBuiltInPictures(this), direction, this->cargo.Count() >= this->cargo_capacity / 2U);
}

// The width shrinks with the length of the part, but the offset is taken from the full width. A
// built-in part of half the full length is 29 / 2 = 14 wide, and its x offset is 14 as well.
int Train::GetDisplayImageWidth(Point *offset) const
{
	const GRFFile *file = this->sprite_set >= CUSTOM_VEHICLE_SPRITE ? GetEngineGRF(this->engine) : nullptr;
	const int width = file != nullptr ? file->train_info_width : 29;
	constexpr int BUILT_IN_Y = 4; // these pictures stand on their point, those of add-ons lie around it
	if (offset != nullptr) *offset = {width / 2, file != nullptr ? file->train_info_y_offset : BUILT_IN_Y};
	return width * this->part_length / FULL_PART_LENGTH;
}

void DrawTrainEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal)
{
	const Icon front = GetRailIcon(engine, false, y);
	if (Engine::Get(engine)->rail.rail_kind != RAILVEH_MULTIHEAD) {
		DrawIconBetween(front.sprite, left, right, preferred_x, front.y, pal);
		return;
	}

	/* Both heads, buffer to buffer. */
	constexpr int TO_FRONT = 14;
	// Together with TO_FRONT this sets the heads 29 apart, the full width of a built-in part in
	// GetDisplayImageWidth.
	constexpr int TO_REAR = 15;
	const Icon rear = GetRailIcon(engine, true, y);
	// Both are copied, so the front's measures don't depend on what fetching the rear one does to
	// the sprite cache.
	const Sprite front_sprite = *GetSprite(front.sprite);
	const Sprite rear_sprite = *GetSprite(rear.sprite);
	// The lower limit keeps the front's left edge at `left` or beyond, the upper one the rear's
	// right edge within `right`. With left = 0 and a front x_offs of -14, x is at least 28: the
	// front is drawn at 28 - 14 = 14, and its edge falls on 0.
	const int x = Clamp(
		preferred_x, left - front_sprite.x_offs + TO_FRONT, right - rear_sprite.width - rear_sprite.x_offs - TO_REAR);
	DrawSprite(front.sprite, pal, x - TO_FRONT, front.y);
	DrawSprite(rear.sprite, pal, x + TO_REAR, rear.y);
}
