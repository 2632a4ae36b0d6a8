/** What aircraft look like. */
#include <array>

#include "catalogue/sprites.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "newgrf/vehicles.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_looks.h"

/** The first of eight pictures, by direction. */
static constexpr std::array<SpriteID, 26> _aircraft_sprite = {
	/* clang-format off */
	SPR_AIRCRAFT_00, SPR_AIRCRAFT_01, SPR_AIRCRAFT_02, SPR_AIRCRAFT_03, SPR_AIRCRAFT_04, SPR_AIRCRAFT_05,
	SPR_AIRCRAFT_06, SPR_AIRCRAFT_07, SPR_AIRCRAFT_08, SPR_AIRCRAFT_09, SPR_AIRCRAFT_10, SPR_AIRCRAFT_11,
	SPR_AIRCRAFT_12, SPR_AIRCRAFT_13, SPR_AIRCRAFT_14, SPR_AIRCRAFT_15, SPR_AIRCRAFT_16, SPR_AIRCRAFT_17,
	SPR_AIRCRAFT_18, SPR_AIRCRAFT_19, SPR_AIRCRAFT_20, SPR_AIRCRAFT_21, SPR_AIRCRAFT_22, SPR_AIRCRAFT_23,
	SPR_AIRCRAFT_24, SPR_AIRCRAFT_25,
	/* clang-format on */
};

// An index past the table falls back to the first aircraft: set 30 in DIR_W gives SPR_AIRCRAFT_00
// + DIR_W.
static SpriteID GetBuiltInSprite(uint8_t sprite_set, Direction direction)
{
	/* Add-ons and savegames may name any. */
	return _aircraft_sprite[sprite_set < _aircraft_sprite.size() ? sprite_set : 0] + direction;
}

// Sets from CUSTOM_VEHICLE_SPRITE up are no index into the table. When the add-on yields no
// picture (0), the engine's own sprite_index takes over.
SpriteID Aircraft::GetImage(Direction direction) const
{
	if (this->sprite_set < CUSTOM_VEHICLE_SPRITE) return GetBuiltInSprite(this->sprite_set, direction);
	const SpriteID custom = GetCustomEngineSprite(this->engine, this, direction);
	return custom != 0 ? custom : GetBuiltInSprite(Engine::Get(this->engine)->sprite_index, direction);
}

// Takes the body, not the rotor, and reads the state of the second part behind it. So it needs a
// helicopter, and the rotor's state must be set before the call.
SpriteID GetRotorImage(const Aircraft *v)
{
	const SpriteID custom = v->sprite_set < CUSTOM_VEHICLE_SPRITE ? 0 : GetRotorOverrideSprite(v->engine, v, false);
	return custom != 0 ? custom : SPR_ROTOR + v->Next()->Next()->state;
}

void Aircraft::MarkDirty()
{
	if (!this->IsNormalAircraft()) return; // shadow and rotor follow
	this->UpdateViewport(false, false);
	// The rotor's own call returns early above, so the body refreshes its picture here.
	if (this->subtype == AIR_HELICOPTER) this->Next()->Next()->image = GetRotorImage(this);
}

/** A model as windows show it. */
static SpriteID GetAircraftIcon(EngineID engine)
{
	const Engine *e = Engine::Get(engine);
	if (e->air.sprite_index < CUSTOM_VEHICLE_SPRITE) return GetBuiltInSprite(e->air.sprite_index, DIR_W);
	// There is no vehicle to ask about in a list of models, hence the null.
	const SpriteID custom = GetCustomEngineSprite(engine, nullptr, DIR_W);
	return custom != 0 ? custom : GetBuiltInSprite(e->sprite_index, DIR_W);
}

void DrawAircraftEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal)
{
	// The icon may be shifted to fit between left and right; the rotor below uses the resulting x
	// so that it stays above the cabin.
	const int x = DrawIconBetween(GetAircraftIcon(engine), left, right, preferred_x, y, pal);

	if (Engine::Get(engine)->IsAeroplane()) return;
	const SpriteID custom = GetRotorOverrideSprite(engine, nullptr, true);
	DrawSprite(custom != 0 ? custom : SPR_ROTOR, 0, x, y - HEIGHT_OF_CABIN);
}

// The size is that of the body alone; a helicopter's rotor is not counted.
void GetAircraftSpriteSize(EngineID engine, unsigned &width, unsigned &height)
{
	const Sprite *sprite = GetSprite(GetAircraftIcon(engine));
	width = sprite->width;
	height = sprite->height;
}
