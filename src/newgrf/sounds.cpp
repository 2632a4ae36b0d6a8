/** Playing sounds that add-ons choose. */
#include "newgrf/sounds.h"

#include "catalogue/sounds.h"
#include "newgrf/grf_file.h"
#include "newgrf/storage.h"
#include "newgrf/vehicles.h"
#include "sound/sound_func.h"
#include "sound/sound_pool.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"

// Translates the sound numbers that add-on files use into the game's own, and plays them at a tile
// or for a vehicle. Both ways of playing pass the number through MapGRFSound first, and stay
// silent when the outcome isn't below GetNumSounds. For vehicles the add-on is asked by callback
// which sound fits the event.
uint16_t MapGRFSound(const GRFFile *file, uint16_t sound_id)
{
	constexpr uint16_t BUILTIN_SOUNDS = std::size(SOUND_SOURCES);
	if (sound_id < BUILTIN_SOUNDS) return sound_id;
	// With 70 built-in sounds and an offset of 100, the file's 72 becomes 102. Built-in numbers
	// return earlier, so they need no file.
	return static_cast<uint16_t>(sound_id + file->sound_offset - BUILTIN_SOUNDS);
}

void PlayTileSound(const GRFFile *file, uint16_t sound_id, TileIndex tile)
{
	const uint16_t sound = MapGRFSound(file, sound_id);
	if (sound < GetNumSounds()) SndPlayTileFx(sound, tile);
}

[[gnu::noinline]] static bool PlaySoundOfAddon(const Vehicle *v, const Engine *e, VehicleSoundEvent event)
{
	/* The answer may go by what no saved game knows. */
	const LocalQuestion question;
	const std::optional<uint16_t> answer = GetVehicleCallback(CBID_VEHICLE_SOUND_EFFECT, event, 0, v->engine, v);
	if (!answer.has_value()) return false;
	const uint16_t sound = MapGRFSound(e->addon.file, *answer);
	if (sound < GetNumSounds()) SndPlayVehicleFx(sound, v);
	// An answer counts even when its number was out of range and nothing was played.
	return true;
}

bool PlayVehicleSound(const Vehicle *v, VehicleSoundEvent event)
{
	const Engine *e = Engine::GetIfValid(v->engine);
	const bool may_answer = e != nullptr && e->addon.file != nullptr && e->addon.Answers(CBID_VEHICLE_SOUND_EFFECT);
	return may_answer && PlaySoundOfAddon(v, e, event); // most vehicles are asked in every tick, and have none
}
