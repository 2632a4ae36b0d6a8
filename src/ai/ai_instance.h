/**
 * A running computer player.
 *
 * The script gets a turn every few ticks and goes on until its instructions are used up, it sleeps, or it has given a
 * command. A mistake ends it: it says why on its log, and its company stays without one who runs it. Invariant: every
 * way into the script goes through `Enter`.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "ai/ai_info.h"
#include "ai/ai_storage.h"
#include "ai/api/ai_controller.h"
#include "ai/script_engine.h"
#include "base/function_ref.h"

class AIInstance {
public:
	AIInstance(CompanyID company, const AIInfoPtr &info);
	~AIInstance();

	/** What it runs, even if that isn't installed any more. */
	const AIInfo &GetInfo() const { return *this->info; }
	bool HasDied() const { return this->engine == nullptr; }
	/** The bytes that the script holds. */
	size_t GetMemoryInUse() const;
	/** Ends a script that lives. Its log tells why. */
	void End(const char *reason);

	/** One turn. */
	void GameLoop();
	void CollectGarbage();

	/* ---- What the script remembers in savegames ---- */

	/** What it wants to remember; the same until its next turn. */
	std::vector<uint8_t> Save();
	/** The version of the script that has written this. */
	int32_t GetSavedVersion() const { return this->start_done ? this->info->version : this->loaded_version; }
	/** Brings back what `Save` gave, before the first turn. */
	void Load(int32_t version, std::span<const uint8_t> data);

private:
	void Enter(FunctionRef<void()> step);
	void Print(bool is_error, std::string_view text);
	void Fail(const char *text);
	void Died();

	void LoadScripts();
	void LoadCompatibilityScripts();
	void Start();
	void NoteReturn();
	bool CallLoad();
	bool CallFirst(const char *method, const char *too_long, FunctionRef<int32_t()> push_arguments);

	const AIInfoPtr info;
	AIStorage storage;
	AIController controller;
	std::unique_ptr<ScriptEngine> engine; ///< null once the script is dead
	tagScrObject main_object;             ///< of the script's class

	bool start_done = false;
	AI_VMSuspend pause{0, {}}; ///< why the script waits, and for how many turns
	int64_t ops_left = 0;      ///< instructions of this turn; below 0 they are owed, and later turns pay them

	int error_lines = 0; ///< that the last error has taken on the log

	std::vector<uint8_t> saved_data; ///< what Save has given, or what Load is to get; empty when that isn't known
	int32_t loaded_version;
};
