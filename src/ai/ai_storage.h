/**
 * What the game keeps of a company's script between its calls: how commands run, what became of the last one, and what
 * the script has not read yet. It goes with the script; savegames don't have it.
 *
 * Invariant: a company has one storage at most, found by its number.
 */
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>

#include "base/money.h"
#include "command/command_type.h"
#include "command/script_event.h"
#include "company/sign.h"
#include "rail/rail_type.h"
#include "road/road_type.h"
#include "script/scrtypes.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

class AIObject;
class ScriptEngine;

/** Who has written a line of the log. */
enum class AILogType : uint8_t {
	ENGINE,  ///< about a mistake in the script
	ERROR,   ///< the script or the game
	PRINT,   ///< what the script prints
	WARNING, ///< the script or the game
	INFO,
};

struct AILogLine {
	static constexpr int DELAY = 250; ///< for ScrAccount::Delay: it may go to a terminal or a file, too

	AILogType type;
	std::string text;
};

/** A command that went out to the network and has not come back. */
struct AwaitedCommand {
	TileIndex tile;
	uint32_t p1;
	uint32_t p2;

	bool operator==(const AwaitedCommand &) const = default;
};

struct AIStorage {
	explicit AIStorage(CompanyID company);
	~AIStorage();
	AIStorage(const AIStorage &) = delete;
	AIStorage &operator=(const AIStorage &) = delete;

	/** Null when no script runs the company. */
	static AIStorage *Find(CompanyID company);

	const CompanyID company;
	/** The script's; null before it lives, and again before the engine closes: a dead script may drop everything. */
	ScriptEngine *engine = nullptr;

	/* How commands run. */
	bool execute_commands = true;          ///< else they only tell their price
	const AIObject *mode_object = nullptr; ///< has said so last
	bool allow_do_command = true;          ///< not in the script's constructor, Load, Save and valuators
	uint32_t do_command_delay = 1;         ///< turns that the script sleeps after each command
	int32_t sleep_ticks = 0;               ///< turns for which the script has just fallen asleep by itself
	std::optional<AwaitedCommand> awaited; ///< the script goes on when it is done

	/* What became of them. */
	Money do_command_costs = 0; ///< of all since an accounting began
	uint32_t last_error = 0;    ///< AIError tells what it means
	bool last_command_res = true;
	VehicleID new_vehicle_id = INVALID_VEHICLE;
	SignID new_sign_id = INVALID_SIGN;
	GroupID new_group_id = INVALID_GROUP;

	/* What the script builds with, until it chooses something else. */
	RoadType road_type = INVALID_ROADTYPE;
	RailType rail_type = INVALID_RAILTYPE;

	uint32_t tick_count = 0;                       ///< turns that the script has had
	std::map<std::string, tagScrObject> libraries; ///< classes that hold what was imported, by path

	std::deque<ScriptEvent> events; ///< the oldest first
	std::deque<AILogLine> log;      ///< the oldest first
};
