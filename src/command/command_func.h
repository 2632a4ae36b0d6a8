/**
 * Giving commands.
 *
 * Players and the network use DoCommandP, scripts DoCommandPInternal, and command procedures and the game's own
 * actors (towns, the sea, disasters) DoCommand. Invariant: money moves once per outermost command, never in a nested
 * one.
 */
#pragma once

#include "command/command_type.h"

extern int _docommand_recursive;        ///< nesting depth; 0 outside any command
extern Money _additional_cash_required; ///< price of the step that a multi-step command could not pay

extern CommandCallback *const _callback_table[];
extern const uint8_t _callback_table_count;

/** The company that acts now. */
extern Owner _current_company;
/** The company that this player plays. */
extern Owner _local_company;

/** Acts as somebody else until the end of the block. */
class ActAs {
public:
	explicit ActAs(Owner owner) : before(_current_company) { _current_company = owner; }
	~ActAs() { _current_company = this->before; }
	ActAs(const ActAs &) = delete;
	ActAs &operator=(const ActAs &) = delete;

private:
	Owner before;
};

/** The nested command; outside any command it also tests, checks the money and pays. */
CommandCost DoCommand(
	TileIndex tile, uint32_t p1, uint32_t p2, DoCommandFlag flags, uint32_t cmd, const char *text = nullptr);
inline CommandCost DoCommand(
	TileIndex tile, CommandParameters p, DoCommandFlag flags, uint32_t cmd, const char *text = nullptr)
{
	return DoCommand(tile, p.p1, p.p2, flags, cmd, text);
}
CommandCost DoCommand(const CommandContainer &container, DoCommandFlag flags);

/** The top-level command without reactions of the interface, for scripts. */
CommandCost DoCommandPInternal(TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback,
	const char *text, bool estimate_only);

inline CommandCost DoCommandPInternal(
	TileIndex tile, CommandParameters p, uint32_t cmd, CommandCallback *callback, const char *text, bool estimate_only)
{
	return DoCommandPInternal(tile, p.p1, p.p2, cmd, callback, text, estimate_only);
}

/** The top-level command of a player or the network. */
CommandCost DoCommandP(TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback = nullptr,
	const char *text = nullptr, bool my_cmd = true);
inline CommandCost DoCommandP(TileIndex tile, CommandParameters p, uint32_t cmd, CommandCallback *callback = nullptr,
	const char *text = nullptr, bool my_cmd = true)
{
	return DoCommandP(tile, p.p1, p.p2, cmd, callback, text, my_cmd);
}
CommandCost DoCommandP(const CommandContainer &container, bool my_cmd = true);

bool IsValidCommand(uint32_t cmd);
CommandFlags GetCommandFlags(uint32_t cmd);
const char *GetCommandName(uint32_t cmd);
/** Money of the acting company; without end when no company acts. */
Money GetAvailableMoneyForCommand();
