/**
 * What all classes share that scripts see, and the one way from a script to a command.
 *
 * A script waits for each command that is carried out: `DoCommand` doesn't return then, but throws, and the script's
 * call is answered later. Everything here is about the company that acts (`_current_company`).
 */
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <variant>

#include "base/countedobj.h"
#include "command/command_record.h"
#include "command/command_type.h"

struct AIStorage;

/** What a script's call gives back when it had to wait. */
using LateAnswer = std::variant<bool, int32_t>;

/**
 * Finds that answer when the command is done. It may give the next command, which throws again, and captures what that
 * one needs.
 */
using ResumeCallback = std::function<LateAnswer()>;

/** Thrown to make the script wait. */
struct AI_VMSuspend {
	int32_t sleep_ticks;            ///< turns; 1 is the next one
	ResumeCallback resume_callback; ///< empty: the call gives back nothing
};

/** Thrown to end the script; the text tells its author why. */
struct AI_FatalError {
	const char *text;
};

/** The game's side of an object that a script holds. */
class AIObject : public SimpleCountedObject {
public:
	/** Why the script must not let go of the object now, which ends the script; null when it may. */
	virtual const char *WhyNeeded() const { return nullptr; }

	/** Of the company that acts; only scripts and their callbacks may ask. */
	static AIStorage &GetStorage();

	/** Whether the script may wait here, and so give commands. */
	static bool CanSuspend();

	/**
	 * Gives a command for the script's company. False when it is refused, with the reason as the last error; true when
	 * the script only wants to know the price. Otherwise it throws, and `callback` finds what the script's call gives
	 * back: by default whether the command succeeded.
	 */
	template <RecordType Record>
	static bool DoCommand(TileIndex tile, std::type_identity_t<Record> what, Command<Record> cmd,
		const ResumeCallback &callback = DoCommandReturn)
	{
		return DoCommand(MakeCommand(tile, what, cmd), callback);
	}
	/* Callbacks. Those of a failed command find no vehicle, sign or group. */
	static LateAnswer DoCommandReturn();
	static LateAnswer DoCommandReturnVehicleID();
	static LateAnswer DoCommandReturnSignID();
	static LateAnswer DoCommandReturnGroupID();

private:
	static bool DoCommand(CommandContainer command, const ResumeCallback &callback);
};
