/** Where a vehicle is heard. */
#include "sound/sound_func.h"
#include "vehicle/vehicle_move.h"

void SndPlayVehicleFx(uint16_t sound, const Vehicle *v) { SndPlayScreenCoordFx(sound, GetPictureBoxNow(v)); }
