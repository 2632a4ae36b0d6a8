/**
 * Stand-ins for commands and callbacks that nobody has built yet: every command is refused.
 */
#include "command/command_procs.h"
#include "program/stand_in.h"

#define COMMAND(number, procedure, flags)                                                                              \
	STAND_IN CommandCost procedure(TileIndex, DoCommandFlag, uint32_t, uint32_t, const char *) { return CMD_ERROR; }
#include "command/command_table.inc"

#define CALLBACK(procedure)                                                                                            \
	STAND_IN void procedure(const CommandCost &, TileIndex, uint32_t, uint32_t) {}
#include "command/callback_table.inc"
