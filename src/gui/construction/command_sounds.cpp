/** What is heard when construction work is done. */
#include "catalogue/sounds.h"
#include "command/command_procs.h"
#include "sound/sound_func.h"

// Both the wish for a sound and the tile come from the finished command: each callback hands its
// result to one helper, which plays at the command's tile on success and stays silent on failure.
static void PlayWhenDone(const CommandCost &result, uint16_t sound, TileIndex tile)
{
	if (result.Succeeded()) SndPlayTileFx(sound, tile);
}

void CcPlaySound10(const CommandCost &result, const CommandContainer &command)
{
	PlayWhenDone(result, SND_EXPLOSION, command.tile);
}

void CcPlaySound1D(const CommandCost &result, const CommandContainer &command)
{
	PlayWhenDone(result, SND_CONSTRUCTION_LAND, command.tile);
}

void CcPlaySound1E(const CommandCost &result, const CommandContainer &command)
{
	PlayWhenDone(result, SND_CONSTRUCTION_RAIL, command.tile);
}
