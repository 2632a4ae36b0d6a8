/** Players give engines names. */
#include "command/command_func.h"
#include "command/rename.h"
#include "gfx/gfx_func.h"
#include "vehicle/engine.h"

CommandCost CmdRenameEngine(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t, const char *text)
{
	Engine *e = Engine::GetIfValid(p1);
	if (e == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckNewName<Engine>(text, &Engine::name);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	e->name = text;
	MarkWholeScreenDirty();
	return CommandCost();
}
