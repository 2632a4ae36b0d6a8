/** What ships look and sound like. */
#include <array>

#include "catalogue/sprites.h"
#include "gfx/spritecache.h"
#include "newgrf/vehicles.h"
#include "sound/sound_func.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_looks.h"
#include "window/window_func.h"

/** The first of eight pictures, by direction. */
static constexpr std::array<SpriteID, 4> _ship_sprites = {SPR_SHIP_00, SPR_SHIP_01, SPR_SHIP_02, SPR_SHIP_03};

// A set outside the table falls back to the first: 3 is the last valid one, and 4 gives the same
// pictures as 0. The direction is added unchecked, so it must be a valid one.
static SpriteID GetBuiltInSprite(uint8_t sprite_set, Direction direction)
{
	/* Add-ons and savegames may name any. */
	return _ship_sprites[sprite_set < _ship_sprites.size() ? sprite_set : 0] + direction;
}

SpriteID Ship::GetImage(Direction direction) const
{
	if (this->sprite_set < CUSTOM_VEHICLE_SPRITE) return GetBuiltInSprite(this->sprite_set, direction);
	const SpriteID custom = GetCustomEngineSprite(this->engine, this, direction);
	// An add-on may have no picture to give. The set then comes from the engine's general
	// sprite_index, because the ship's own sprite_set only says here that the picture is custom.
	return custom != 0 ? custom : GetBuiltInSprite(Engine::Get(this->engine)->sprite_index, direction);
}

void Ship::MarkDirty() { this->UpdateViewport(false, false); }

void Ship::UpdateDeltaXY(Direction direction) { TurnBox(this, direction, {-3, 6}, {-16, 32}); }

// Direction, state and visibility must be set before the call, as LeaveDepot does, because the
// picture is worked out from them. The depot window of the ship's tile is redrawn as well.
void RecalcShipStuff(Ship *v)
{
	v->UpdateViewport(false, true);
	SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
}

void PlayShipSound(const Ship *v)
{
	// The model's own sound is heard only if PlayVehicleSound reports that it has played none for
	// the start event.
	if (!PlayVehicleSound(v, VSE_START)) SndPlayVehicleFx(Engine::Get(v->engine)->ship.sound_effect, v);
}

void Ship::PlayLeaveStationSound() const { PlayShipSound(this); }

/** A model as windows show it. */
static SpriteID GetShipIcon(EngineID engine)
{
	// The same choice as in Ship::GetImage, but for a model of which there may be no ship yet: the
	// set is read from the engine, no vehicle is passed on, and the direction is fixed to DIR_W.
	const Engine *e = Engine::Get(engine);
	if (e->ship.sprite_index < CUSTOM_VEHICLE_SPRITE) return GetBuiltInSprite(e->ship.sprite_index, DIR_W);
	const SpriteID custom = GetCustomEngineSprite(engine, nullptr, DIR_W);
	return custom != 0 ? custom : GetBuiltInSprite(e->sprite_index, DIR_W);
}

void DrawShipEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal)
{
	DrawIconBetween(GetShipIcon(engine), left, right, preferred_x, y, pal);
}

void GetShipSpriteSize(EngineID engine, unsigned &width, unsigned &height)
{
	// Measures the very picture that DrawShipEngine draws, so that the space a window leaves for
	// it fits, with custom pictures too.
	const Sprite *sprite = GetSprite(GetShipIcon(engine));
	width = sprite->width;
	height = sprite->height;
}
