/**
 * The tools that build tunnels. The command finds the other end, also when it is only a test or refuses.
 */
#include "gui/construction/tunnel_tool.h"

#include "catalogue/sounds.h"
#include "command/command_func.h"
#include "gui/construction/construction_toolbar.h"
#include "map/bridge.h"
#include "sound/sound_func.h"

void MarkTunnelFrom(TileIndex tile, const TunnelToBuild &tunnel)
{
	DoCommand(tile, tunnel, DCF_NO_STRUCTURES, CMD_BUILD_TUNNEL);
	VpSetPresizeRange(tile, _build_tunnel_endtile == 0 ? tile : _build_tunnel_endtile);
}

void AfterTunnel(const CommandCost &result, TileIndex tile, PlaceProc *tool)
{
	if (result.Failed()) {
		SetRedErrorSquare(_build_tunnel_endtile == 0 ? INVALID_TILE : _build_tunnel_endtile);
		return;
	}
	SndPlayTileFx(SND_CONSTRUCTION_RAIL, tile);
	PutAwayAfterUse(tool);
}
