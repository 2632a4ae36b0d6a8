/**
 * Stand-ins for sounds and what moves over the view: there is nothing.
 */
#include <iterator>

#include "catalogue/sounds.h"
#include "program/stand_in.h"
#include "sound/sound_pool.h"
#include "sound/sound_set.h"

STAND_IN void InitializeSound() {}
STAND_IN void SndCopyToPool()
{
	for (size_t i = 0; i < std::size(SOUND_SOURCES); i++) AllocateSound();
}

