/** What is heard when construction work is done. */
#include "catalogue/sounds.h"
#include "command/command_procs.h"
#include "sound/sound_func.h"

static void PlayWhenDone(const CommandCost &result, uint16_t sound, TileIndex tile)
{
	if (result.Succeeded()) SndPlayTileFx(sound, tile);
}

void CcPlaySound10(const CommandCost &result, TileIndex tile, uint32_t, uint32_t)
{
	PlayWhenDone(result, SND_EXPLOSION, tile);
}

void CcPlaySound1D(const CommandCost &result, TileIndex tile, uint32_t, uint32_t)
{
	PlayWhenDone(result, SND_CONSTRUCTION_LAND, tile);
}

void CcPlaySound1E(const CommandCost &result, TileIndex tile, uint32_t, uint32_t)
{
	PlayWhenDone(result, SND_CONSTRUCTION_RAIL, tile);
}
