/**
 * The procedures of the command table and the callbacks that travel with commands.
 */
#pragma once

#include "command/command_type.h"

#define COMMAND(name, procedure, record, flags) CommandCost procedure(TileIndex, DoCommandFlag, const record &);
#include "command/command_table.inc"
#undef COMMAND

#define CALLBACK(procedure) CommandCallback procedure;
#include "command/callback_table.inc"
#undef CALLBACK
