/**
 * The command path: test, money check, hand-off to the network or execution, payment, and the player's feedback.
 *
 * Invariant: a text reaches a procedure only after `str_validate`; whoever gives a command may pass on what was typed.
 */
#include "command/command_func.h"

#include <algorithm>
#include <cassert>

#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/early_end.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "newgrf/storage.h"
#include "rail/signal.h"
#include "settings/game_mode.h"
#include "text/strings_func.h"
#include "town/town_func.h"

/* What commands take. */
#include "command/pause.h"
#include "command/rename.h"
#include "command/setting_cmd.h"
#include "company/company_commands.h"
#include "industry/industry_build.h"
#include "map/bridge.h"
#include "map/land.h"
#include "map/terraform.h"
#include "map/tree.h"
#include "map/water.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "station/port_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station_cmd.h"
#include "town/town_cmd.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

// DoCommandPInternal sets this to 1 before any procedure runs, so a DoCommand inside it counts as
// 2 and neither checks the money nor pays. Only a DoCommand that starts from 0 does both itself.
int _docommand_recursive;
Money _additional_cash_required;
EarlyEnd _early_end;
Owner _current_company = COMPANY_SPECTATOR;
Owner _local_company = COMPANY_SPECTATOR;

// Commands name their callback on the network by its index here, so the order of the include file
// matters. Index 0 means no callback.
CommandCallback *const _callback_table[] = {
	nullptr,
#define CALLBACK(procedure) procedure,
#include "command/callback_table.inc"
#undef CALLBACK
};
// The count is kept in 8 bits, so the table may hold at most 255 entries, the null one included.
const uint8_t _callback_table_count = std::size(_callback_table);

namespace {

struct CommandTableEntry {
	CommandProc *proc;
	const char *name;
	CommandFlags flags;
};

/** Between the table and a procedure: what makes no sense is refused here. */
template <class Record, CommandCost (*procedure)(TileIndex, DoCommandFlag, const Record &)>
CommandCost Run(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *text)
{
	static_assert(RecordType<Record>, "Include the header of what the command takes, which describes its fields.");
	// The fields are unpacked afresh for the test and again for the execution. An out-of-range
	// field ends here as a failure without a text, before the procedure sees it.
	const std::optional<Record> what = ReadRecord<Record>(p1, p2, text);
	return what.has_value() ? procedure(tile, flags, *what) : CMD_ERROR;
}

// A command's number is the index of its row, and the procedure is a template argument of Run,
// which gives rows with different records the same signature.
constexpr CommandTableEntry _command_proc_table[] = {
#define COMMAND(name, procedure, record, flags) {Run<record, procedure>, #procedure, flags},
#include "command/command_table.inc"
#undef COMMAND
};
// This compares only the number of rows; it would not notice two rows that changed places.
static_assert(std::size(_command_proc_table) == CMD_END);

/** The latest failure with a text inside the outermost command. It speaks for a later one that has none. */
CommandCost _latest_refusal(INVALID_STRING_ID);

void ForgetRefusals()
{
	// The empty value is itself a failure, so WithText can hand it out without turning a failure
	// into a success.
	_latest_refusal = CommandCost(INVALID_STRING_ID);
	_early_end = {};
}

void RememberRefusal(const CommandCost &result)
{
	// A failure without a text leaves the older one in place. If a nested command is refused with
	// a text and the outer one then returns CMD_ERROR, the player still reads the nested text.
	if (result.GetErrorMessage() != INVALID_STRING_ID) _latest_refusal = result;
}

/** What the outermost command hands to whoever gave it. */
CommandCost WithText(const CommandCost &result)
{
	return result.Failed() && result.GetErrorMessage() == INVALID_STRING_ID ? _latest_refusal : result;
}

void ShowEarlyEnd()
{
	const auto &[tile, obstacle] = _early_end;
	// No text means that nothing stopped the work early.
	if (obstacle.GetErrorMessage() == INVALID_STRING_ID) return;
	obstacle.SetTextParameters();
	ShowCommandError(
		TXT_ERROR_BUILT_UP_TO_HERE, obstacle.GetErrorMessage(), TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE);
}

// Needs a number that IsValidCommand accepts: the mask removes the caption and the flag bits but
// does not compare with CMD_END.
const CommandTableEntry &EntryOf(uint32_t cmd) { return _command_proc_table[cmd & CMDW_NUMBER_MASK]; }

// Only these three properties reach the procedure; the others steer DoCommandPInternal or the
// network.
DoCommandFlag ProcedureFlags(CommandFlags flags)
{
	DoCommandFlag result = DCF_NONE;
	if (flags & CMDF_NO_STRUCTURES) result |= DCF_NO_STRUCTURES;
	if (flags & CMDF_NO_WATER) result |= DCF_NO_WATER;
	if (flags & CMDF_ALL_TILES) result |= DCF_ALL_TILES;
	return result;
}

/** Tile 0 stands for no tile and is always accepted. */
bool IsTileAccepted(TileIndex tile, bool border_allowed)
{
	// The size is compared first because the tile's type may only be read for a tile on the map.
	return tile == 0 || (tile < MapSize() && (border_allowed || !IsTileType(tile, MP_VOID)));
}

/** Runs a procedure's test, during which towns keep their ratings to themselves. */
CommandCost TestProcedure(CommandProc *proc, TileIndex tile, DoCommandFlag flags, const CommandFields &fields)
{
	SetTownRatingTestMode(true);
	// DCF_EXECUTE is taken out here, so callers can pass the flags of the coming execution
	// unchanged.
	const CommandCost result = proc(tile, flags & ~DCF_EXECUTE, fields.p1, fields.p2, fields.text);
	SetTownRatingTestMode(false);
	return result;
}

/** Ends a top-level command; what add-ons stored during it stays only when the command was done. */
CommandCost Finish(const CommandCost &result, bool done)
{
	// Set to 0 rather than counted down, since DoCommandPInternal set it to 1. Each of its returns
	// has to come through here, or the next DoCommand would take itself for a nested one and not
	// pay.
	_docommand_recursive = 0;
	ClearStorageChanges(done);
	return WithText(result);
}

/** The same for one that was executed: its company pays, and the signals hear of new track. */
CommandCost BookAndFinish(const CommandCost &result, TileIndex tile)
{
	// A multi-step command that could not afford even its first step: with a step of 300 and only
	// 200 in hand, the cost is 0 and the missing price 300, which becomes the error's parameter.
	// If some steps were done, the cost isn't 0 and they are paid for below.
	if (_additional_cash_required != 0 && result.GetCost() == 0) {
		UpdateSignalsInBuffer();
		return Finish(CommandCost(TXT_ERROR_NOT_ENOUGH_CASH, {_additional_cash_required}), false);
	}

	Company *c = Company::GetIfValid(_current_company);
	if (c != nullptr && tile != 0) c->last_build_tile = tile;
	SubtractMoneyFromCompany(result);
	UpdateSignalsInBuffer();
	return Finish(result, true);
}

} // namespace

CommandCost::CommandCost(StringID message, std::initializer_list<int64_t> text_parameters)
	: message(message), success(false), parameter_count(static_cast<uint8_t>(text_parameters.size()))
{
	// The parameters are copied into a fixed array, so a longer list would write past its end.
	assert(text_parameters.size() <= MAX_PARAMETERS);
	std::copy(text_parameters.begin(), text_parameters.end(), this->parameters.begin());
}

void CommandCost::AddCost(const CommandCost &other)
{
	// The amount is added even when the other result failed. The first failure keeps its text: a
	// later one adds its cost but does not replace the message. The expense type stays that of
	// this result.
	this->AddCost(other.cost);
	if (!this->success || other.success) return;
	this->success = false;
	this->message = other.message;
	this->parameter_count = other.parameter_count;
	this->parameters = other.parameters;
}

void CommandCost::SetTextParameters() const
{
	for (size_t i = 0; i < this->parameter_count; i++) SetDParam(i, this->parameters[i]);
}

bool IsValidCommand(uint32_t cmd) { return (cmd & CMDW_NUMBER_MASK) < CMD_END; }

CommandFlags GetCommandFlags(uint32_t cmd) { return EntryOf(cmd).flags; }

const char *GetCommandName(uint32_t cmd) { return EntryOf(cmd).name; }

Money GetAvailableMoneyForCommand()
{
	const Company *c = Company::GetIfValid(_current_company);
	return c == nullptr ? Money(Money::MAX) : c->money;
}

CommandCost DoCommand(TileIndex tile, const CommandFields &fields, DoCommandFlag flags, uint32_t cmd)
{
	// Returns before the depth is raised, so there is nothing to count down.
	if (!IsTileAccepted(tile, (flags & DCF_ALL_TILES) != 0)) return CMD_ERROR;

	CommandProc *const proc = EntryOf(cmd).proc;
	// Nested commands keep what was remembered, because the outermost one may still need it as its
	// text.
	if (_docommand_recursive == 0) ForgetRefusals();
	_docommand_recursive++;

	// Every failure after the depth was raised has to leave through this, or the depth would stay
	// too high. Only the outermost command borrows a remembered text; a nested one returns its
	// result as it is.
	const auto fail = [](const CommandCost &result) {
		RememberRefusal(result);
		_docommand_recursive--;
		return _docommand_recursive == 0 ? WithText(result) : result;
	};

	/* Inside an executing command the test was part of the outer one's test. */
	if (_docommand_recursive == 1 || !(flags & DCF_EXECUTE)) {
		CommandCost result = TestProcedure(proc, tile, flags, fields);
		if (result.Failed()) return fail(result);

		const bool check_money = _docommand_recursive == 1 && !(flags & (DCF_NO_MONEY_CHECK | DCF_NO_PAYMENT));
		// A lack of money turns the priced result into a failure, which the next line catches.
		// Nested costs need no check, being part of the total that the outer procedure returns.
		if (check_money) result.AddCost(CheckCompanyHasMoney(result));
		if (result.Failed()) return fail(result);

		if (!(flags & DCF_EXECUTE)) {
			_docommand_recursive--;
			return result;
		}
	}

	const CommandCost result = proc(tile, flags, fields.p1, fields.p2, fields.text);
	if (result.Failed()) return fail(result);

	_docommand_recursive--;
	// The depth is lowered first, so 0 means that this was the outermost command. At depth 2 it
	// falls to 1, and the outer command pays for everything together.
	if (_docommand_recursive == 0 && !(flags & DCF_NO_PAYMENT)) SubtractMoneyFromCompany(result);
	return result;
}

CommandCost DoCommandPInternal(CommandContainer command, bool estimate_only)
{
	const TileIndex tile = command.tile;
	const uint32_t cmd = command.cmd;
	// Has to come before the fields are made, as they keep a pointer into this string.
	command.text = str_validate(command.text);
	const CommandFields fields(command.p1, command.p2, command.text.c_str());
	const CommandTableEntry &entry = EntryOf(cmd);
	const DoCommandFlag flags = ProcedureFlags(entry.flags);
	// Worked out now because the current company may be replaced below.
	const bool by_local_player = _current_company == _local_company && !(cmd & CMDW_FROM_NETWORK);

	ForgetRefusals();
	_docommand_recursive = 1;
	_additional_cash_required = 0;
	const StoringCommand storage;

	if (!IsTileAccepted(tile, (entry.flags & CMDF_ALL_TILES) != 0)) return Finish(CMD_ERROR, false);

	if (entry.flags & (CMDF_SERVER | CMDF_SPECTATOR)) {
		// Not set back on return, so a caller that goes on acting for a company has to restore it.
		_current_company = COMPANY_SPECTATOR;
	} else if (_game_mode == GM_NORMAL && !Company::IsValidID(_current_company)) {
		return Finish(CMD_ERROR, false);
	}

	const bool results_may_differ = (entry.flags & CMDF_NO_TEST) != 0;
	const bool skip_test = _networking && (cmd & CMDW_NO_TEST_IN_NETWORK) != 0;

	// An estimate always needs the test, as that is where its price comes from.
	if (estimate_only || !skip_test) {
		CommandCost result = TestProcedure(entry.proc, tile, flags, fields);
		if (result.Failed() || estimate_only) return Finish(result, false);
		// Where the execution may cost something else than the test, the tested price proves
		// nothing, and the procedure watches the money instead.
		if (!results_may_differ) result.AddCost(CheckCompanyHasMoney(result));
		if (result.Failed()) return Finish(result, false);
	}

	if (by_local_player) ForgetCommandError();
	if (_networking && !(cmd & CMDW_FROM_NETWORK)) {
		// Clears bits 8 to 15, the flags that matter only here, and keeps number and caption:
		// 0x12340205 is sent as 0x12340005.
		command.cmd &= ~0xFF00U;
		NetworkSend_Command(command, _current_company);
		// This success only says that the command was sent: it costs nothing, and what add-ons
		// stored during the test is dropped.
		return Finish(CommandCost(), false);
	}

	DEBUG(desync, 1, "cmd: %08x; %02x; %02x; %06x; %08x; %08x; %08x; \"%s\" (%s)", _date, _date_fract, _current_company,
		tile, fields.p1, fields.p2, cmd & ~CMDW_FROM_NETWORK, fields.text, entry.name);

	const CommandCost result = entry.proc(tile, flags | DCF_EXECUTE, fields.p1, fields.p2, fields.text);
	// Without a binding test, a failure here is an ordinary outcome, and nothing is paid.
	if (result.Failed() && (results_may_differ || skip_test)) return Finish(result, false);
	return BookAndFinish(result, tile);
}

CommandCost DoCommandP(const CommandContainer &command, bool my_cmd)
{
	const TileIndex tile = command.tile;
	const uint32_t cmd = command.cmd;
	const bool from_network = (cmd & CMDW_FROM_NETWORK) != 0;
	const bool for_local_player = _local_company == _current_company;
	const bool estimate_only = IsEstimateWanted() && for_local_player && !_generating_world && !from_network &&
							   (cmd & CMDW_NUMBER_MASK) != CMD_PAUSE;
	const bool only_sending = _networking && !from_network;
	const int x = TileX(tile) * TILE_SIZE;
	const int y = TileY(tile) * TILE_SIZE;

	const CommandCost result = DoCommandPInternal(command, estimate_only);

	/* A command without a company has changed the current one, and then the player hears nothing. */
	const bool player_hears = _local_company == _current_company;
	if (result.Failed()) {
		// The caption lies in the upper 16 bits; 0 means that the command fails without a window,
		// except in an estimate.
		const StringID caption = cmd >> 16;
		if (estimate_only || (player_hears && caption != 0 && my_cmd)) {
			result.SetTextParameters();
			ShowCommandError(caption, result.GetErrorMessage(), x, y);
		}
		// A command that was only sent has no outcome yet, so its callback waits until it comes
		// back from the network.
		if (!estimate_only && !only_sending && command.callback != nullptr) command.callback(result, command);
		return result;
	}

	if (estimate_only) {
		ShowEstimatedCostOrIncome(result.GetCost(), x, y);
		return result;
	}
	if (only_sending) return result;

	if (result.GetCost() != 0 && tile != 0 && player_hears && _game_mode != GM_EDITOR) {
		ShowCostOrIncomeAnimation(x, y, GetSlopeZ(x, y), result.GetCost());
	}
	// Comes before the callback, which may give a command of its own and so empty `_early_end`.
	if (player_hears && my_cmd) ShowEarlyEnd();
	if (command.callback != nullptr) command.callback(result, command);
	return result;
}
