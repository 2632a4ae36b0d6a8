/**
 * Commands: the one way by which the game state changes.
 *
 * A command is a number, a tile, two parameters and perhaps a text. Its procedure runs twice: a test that checks
 * everything, prices the work and changes nothing, and the execution, which does the work for the same price.
 */
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>

#include "base/enum_type.h"
#include "base/money.h"
#include "base/strings_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"

/** What a cost is booked under; the row of a company's yearly expenses. */
enum ExpensesType : uint8_t {
	EXPENSES_CONSTRUCTION,
	EXPENSES_NEW_VEHICLES,
	EXPENSES_TRAIN_RUN,
	EXPENSES_ROADVEH_RUN,
	EXPENSES_AIRCRAFT_RUN,
	EXPENSES_SHIP_RUN,
	EXPENSES_PROPERTY,
	EXPENSES_TRAIN_INC,
	EXPENSES_ROADVEH_INC,
	EXPENSES_AIRCRAFT_INC,
	EXPENSES_SHIP_INC,
	EXPENSES_LOAN_INT,
	EXPENSES_OTHER,
	EXPENSES_END,
	INVALID_EXPENSES = 255,
};

/**
 * The result of a command's test or execution, and of every check that may refuse: a price, or a failure that brings
 * the text for the player along with the text's parameters:
 *
 *     if (!Sign::CanAllocateItem()) return CommandCost(TXT_ERROR_TOO_MANY_SIGNS);
 *     const CommandCost owned = CheckTileOwnership(tile);
 *     if (owned.Failed()) return owned;
 */
class CommandCost {
public:
	static constexpr size_t MAX_PARAMETERS = 4;

	/** A success that costs nothing. */
	CommandCost() = default;
	/** A failure; INVALID_STRING_ID lets an earlier refusal inside the same command speak for it. */
	explicit CommandCost(StringID message, std::initializer_list<int64_t> text_parameters = {});
	explicit CommandCost(ExpensesType type) : expense_type(type) {}
	/** A success; a negative cost is income. */
	CommandCost(ExpensesType type, Money cost) : expense_type(type), cost(cost) {}

	void AddCost(Money amount) { this->cost += amount; }
	/** Adds another result's cost; its failure becomes this one's, with text and parameters. */
	void AddCost(const CommandCost &other);
	void MultiplyCost(int factor) { this->cost *= factor; }

	Money GetCost() const { return this->cost; }
	ExpensesType GetExpensesType() const { return this->expense_type; }
	/** The text of a failure; INVALID_STRING_ID when it has none of its own. */
	StringID GetErrorMessage() const { return this->success ? INVALID_STRING_ID : this->message; }
	/** Sets the parameters of the failure's text, just before it is shown; the others stay. */
	void SetTextParameters() const;

	bool Succeeded() const { return this->success; }
	bool Failed() const { return !this->success; }

private:
	ExpensesType expense_type = INVALID_EXPENSES;
	Money cost = 0;
	StringID message = INVALID_STRING_ID;
	bool success = true;
	uint8_t parameter_count = 0;
	std::array<int64_t, MAX_PARAMETERS> parameters = {};
};

/** A failure without a text of its own. */
inline const CommandCost CMD_ERROR{INVALID_STRING_ID};

/** How a command procedure shall run. */
enum DoCommandFlag : uint32_t {
	DCF_NONE = 0x000,
	DCF_EXECUTE = 0x001,               ///< do it; without this flag only test and price
	DCF_NO_STRUCTURES = 0x002,         ///< clearing a tile refuses to remove buildings
	DCF_NO_MONEY_CHECK = 0x004,        ///< only the price is wanted
	DCF_NO_WATER = 0x008,              ///< clearing water fails
	DCF_NO_TRACK_OVERLAP = 0x010,      ///< no rail over existing track, but for the parallel pairs
	DCF_NO_TOWN_RATING_TEST = 0x020,   ///< the local authority cannot refuse
	DCF_NO_PAYMENT = 0x040,            ///< a company's property is being removed: no money moves
	DCF_REPLACING = 0x080,             ///< a vehicle takes the place of another
	DCF_ALL_TILES = 0x100,             ///< the border of the map may be the command's tile
	DCF_NO_TOWN_RATING_CHANGE = 0x200, ///< towns do not mind
};
DECLARE_ENUM_AS_BIT_SET(DoCommandFlag)

/** Properties of a row of the command table. */
enum CommandFlags : uint8_t {
	CMDF_NONE = 0x00,
	CMDF_SERVER = 0x01,        ///< only the server may send it; runs without a company
	CMDF_SPECTATOR = 0x02,     ///< may be sent without a company; runs without one
	CMDF_OFFLINE = 0x04,       ///< refused when it comes over the network
	CMDF_NO_STRUCTURES = 0x08, ///< gives DCF_NO_STRUCTURES
	CMDF_ALL_TILES = 0x10,     ///< gives DCF_ALL_TILES
	CMDF_NO_TEST = 0x20,       ///< test and execution may differ: the procedure watches the money itself
	CMDF_NO_WATER = 0x40,      ///< gives DCF_NO_WATER
};
DECLARE_ENUM_AS_BIT_SET(CommandFlags)

/** Bits of the command word above the number; the caption's text lies in bits 16 to 31. */
enum CommandWord : uint32_t {
	CMDW_NUMBER_MASK = 0xFF,
	CMDW_FROM_NETWORK = 0x100,       ///< comes from the network's queue and runs now
	CMDW_NO_TEST_IN_NETWORK = 0x200, ///< relies on a command that is still on its way
};

/** A command word whose failure opens an error window with this caption. */
constexpr uint32_t CMD_MSG(StringID caption) { return static_cast<uint32_t>(caption) << 16; }

/** `text` is never null; without one it is empty. */
using CommandProc = CommandCost(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *text);

struct CommandContainer;

/**
 * Called after a top-level command, on the network by its index in `_callback_table`. It reads what was done with
 * `ReadCommand`, since a server can name any callback with any command.
 */
using CommandCallback = void(const CommandCost &result, const CommandContainer &command);

/** A complete command, stored for later or sent. */
struct CommandContainer {
	TileIndex tile = 0;
	uint32_t p1 = 0;
	uint32_t p2 = 0;
	uint32_t cmd = 0;
	CommandCallback *callback = nullptr;
	std::string text;
};
