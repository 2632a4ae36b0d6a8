/** Where a vehicle is heard. */
#include "sound/sound_func.h"
#include "vehicle/vehicle.h"

void SndPlayVehicleFx(uint16_t sound, const Vehicle *v) { SndPlayScreenCoordFx(sound, v->sprite_box); }
