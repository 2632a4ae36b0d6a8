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
CommandCost DoCommand(const CommandContainer &container, DoCommandFlag flags);

/** The top-level command of a player or the network. */
CommandCost DoCommandP(
	TileIndex tile, const CommandFields &fields, uint32_t cmd, CommandCallback *callback = nullptr, bool my_cmd = true);
template <RecordType Record>
CommandCost DoCommandP(
	TileIndex tile, std::type_identity_t<Record> what, Command<Record> cmd, CommandCallback *callback = nullptr)
{
	return DoCommandP(tile, WriteRecord(what), cmd.word, callback);
}
CommandCost DoCommandP(const CommandContainer &container, bool my_cmd = true);

/** The top-level command without reactions of the interface, for scripts. */
CommandCost DoCommandPInternal(
	TileIndex tile, const CommandFields &fields, uint32_t cmd, CommandCallback *callback, bool estimate_only);
template <RecordType Record>
CommandCost DoCommandPInternal(TileIndex tile, std::type_identity_t<Record> what, Command<Record> cmd,
	CommandCallback *callback, bool estimate_only)
{
	return DoCommandPInternal(tile, WriteRecord(what), cmd.word, callback, estimate_only);
}

/*
 * With bare numbers, until all commands are described. The others don't take them where their record is known.
 */

inline CommandFields Bare(CommandParameters p, const char *text) { return {p.p1, p.p2, text == nullptr ? "" : text}; }

inline CommandCost DoCommand(
	TileIndex tile, CommandParameters p, DoCommandFlag flags, uint32_t cmd, const char *text = nullptr)
{
	return DoCommand(tile, Bare(p, text), flags, cmd);
}
inline CommandCost DoCommand(
	TileIndex tile, uint32_t p1, uint32_t p2, DoCommandFlag flags, uint32_t cmd, const char *text = nullptr)
{
	return DoCommand(tile, Bare({p1, p2}, text), flags, cmd);
}
inline CommandCost DoCommandP(TileIndex tile, CommandParameters p, uint32_t cmd, CommandCallback *callback = nullptr,
	const char *text = nullptr, bool my_cmd = true)
{
	return DoCommandP(tile, Bare(p, text), cmd, callback, my_cmd);
}
inline CommandCost DoCommandP(TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd,
	CommandCallback *callback = nullptr, const char *text = nullptr, bool my_cmd = true)
{
	return DoCommandP(tile, Bare({p1, p2}, text), cmd, callback, my_cmd);
}
inline CommandCost DoCommandPInternal(
	TileIndex tile, CommandParameters p, uint32_t cmd, CommandCallback *callback, const char *text, bool estimate_only)
{
	return DoCommandPInternal(tile, Bare(p, text), cmd, callback, estimate_only);
}
inline CommandCost DoCommandPInternal(TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback,
	const char *text, bool estimate_only)
{
	return DoCommandPInternal(tile, Bare({p1, p2}, text), cmd, callback, estimate_only);
}

template <RecordType Record>
void DoCommand(TileIndex, uint32_t, uint32_t, DoCommandFlag, Command<Record>, const char * = nullptr) = delete;
template <RecordType Record>
void DoCommandP(
	TileIndex, uint32_t, uint32_t, Command<Record>, CommandCallback * = nullptr, const char * = nullptr) = delete;

bool IsValidCommand(uint32_t cmd);
CommandFlags GetCommandFlags(uint32_t cmd);
const char *GetCommandName(uint32_t cmd);
/** Money of the acting company; without end when no company acts. */
Money GetAvailableMoneyForCommand();
