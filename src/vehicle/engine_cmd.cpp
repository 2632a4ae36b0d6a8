/** Players give engines names. */
#include "command/command_type.h"
#include "command/rename.h"
#include "gfx/gfx_func.h"
#include "vehicle/engine.h"

CommandCost CmdRenameEngine(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Engine *e = Engine::GetIfValid(wish.thing);
	if (e == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckNewName<Engine>(wish.name, &Engine::name);
	// A refused name and a mere test both end here, before anything has changed.
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	e->name = wish.name;
	// The name may be on show in any window.
	MarkWholeScreenDirty();
	return CommandCost();
}
