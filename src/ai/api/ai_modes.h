#pragma once

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/money.h"

/* Decides how commands run, as long as the script holds the object. */
class AIMode : public AIObject {
public:
	AIMode(bool execute_commands, const char *needed);
	~AIMode() override;
	const char *WhyNeeded() const override;

private:
	AIStorage &storage;
	const char *const needed; ///< what a script hears that lets go of it while there is a later one
	const bool saved_mode;
	const AIObject *const saved_object;
};

/**
 * As long as the script holds such an object, its actions do nothing: they succeed when the game would let them, and
 * an `AIAccounting` tells what they would cost. Modes have to end in the opposite order to that in which they began.
 */
class AITestMode : public AIMode {
public:
	static const ApiClass script_class;

	AITestMode();
};

/** Within an `AITestMode`: as long as the script holds such an object, its actions are carried out all the same. */
class AIExecMode : public AIMode {
public:
	static const ApiClass script_class;

	AIExecMode();
};

/** Adds up what actions cost while the object lives. When it goes, an earlier one counts on without them. */
class AIAccounting : public AIObject {
public:
	static const ApiClass script_class;

	AIAccounting();
	~AIAccounting() override;

	/** The costs until now; negative when money came in. */
	Money GetCosts();
	/** Begins again at 0. */
	void ResetCosts();

private:
	AIStorage &storage;
	const Money saved_costs;
};
