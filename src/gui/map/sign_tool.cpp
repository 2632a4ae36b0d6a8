/** Putting up signs with the pointer. */
#include "gui/map/sign_tool.h"

#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/rename.h"
#include "company/sign.h"
#include "gui/map/signs_gui.h"
#include "viewport/tilehighlight.h"

void PlaceProc_Sign(TileIndex tile)
{
	DoCommandP(tile, {}, CMD_PLACE_SIGN | CMD_MSG(TXT_ERROR_CANT_PLACE_SIGN), CcPlaceSign);
}

/** The player writes on the new sign. */
void CcPlaceSign(const CommandCost &result, const CommandContainer &)
{
	if (result.Failed()) return;
	const Sign *sign = Sign::GetIfValid(_new_sign_id);
	if (sign != nullptr) ShowRenameSignWindow(sign);
	if (_place_proc == PlaceProc_Sign) ResetObjectToPlace(); // in a network game he may hold another tool by now
}
