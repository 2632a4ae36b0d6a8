/**
 * Giving commands.
 *
 * Players and the network use DoCommandP, scripts DoCommandPInternal, and command procedures and the game's own
 * actors (towns, the sea, disasters) DoCommand. Invariant: money moves once per outermost command, never in a nested
 * one.
 */
#pragma once

#include <type_traits>

#include "command/commands.h"

extern int _docommand_recursive;        ///< nesting depth; 0 outside any command
extern Money _additional_cash_required; ///< price of the step that a multi-step command could not pay

extern CommandCallback *const _callback_table[];
extern const uint8_t _callback_table_count;

/** The nested command; outside any command it also tests, checks the money and pays. */
CommandCost DoCommand(TileIndex tile, const CommandFields &fields, DoCommandFlag flags, uint32_t cmd);
template <RecordType Record>
CommandCost DoCommand(TileIndex tile, std::type_identity_t<Record> what, DoCommandFlag flags, Command<Record> cmd)
{
	return DoCommand(tile, WriteRecord(what), flags, cmd.word);
}

/** The top-level command of a player or the network. */
CommandCost DoCommandP(const CommandContainer &command, bool my_cmd = true);
template <RecordType Record>
CommandCost DoCommandP(
	TileIndex tile, std::type_identity_t<Record> what, Command<Record> cmd, CommandCallback *callback = nullptr)
{
	return DoCommandP(MakeCommand(tile, what, cmd, callback));
}

/** The top-level command without reactions of the interface, for scripts. */
CommandCost DoCommandPInternal(CommandContainer command, bool estimate_only = false);

bool IsValidCommand(uint32_t cmd);
CommandFlags GetCommandFlags(uint32_t cmd);
const char *GetCommandName(uint32_t cmd);
/** Money of the acting company; without end when no company acts. */
Money GetAvailableMoneyForCommand();
