/*
 * Runs one company's script from loading to its end. The constructor loads the files and makes the
 * main object; the first turn then calls its constructor, `Load` and `Start`, and later turns
 * resume `Start` where it stopped. Script code is entered through Enter, which acts as the company
 * and turns exceptions into a pause or a failure. A failure only marks the engine as crashed; Died
 * then frees it, outside the script, while the instance itself stays.
 */
#include "ai/ai_instance.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "ai/ai_library.h"
#include "ai/ai_scanner.h"
#include "ai/api/ai_log.h"
#include "ai/script_convert.h"
#include "ai/script_data.h"
#include "base/log.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "files/fileio.h"
#include "gui/options/ai_gui.h"
#include "script/scrstack.h"
#include "settings/game_settings.h"
#include "window/error.h"

namespace {

/** Of an error with its calls and variables; else those of a deep recursion would drive all else from the log. */
constexpr int MAX_ERROR_LINES = 40;

/** The first byte of what a script remembers; a table may follow it. */
enum ScriptDataMark : uint8_t { NOTHING_SAVED, TABLE_SAVED };

} // namespace

AIInstance::AIInstance(CompanyID company, const AIInfoPtr &info)
	: info(info), storage(company), loaded_version(info->version)
{
	this->engine =
		std::make_unique<ScriptEngine>([this](bool is_error, const char *text) { this->Print(is_error, text); });
	this->storage.engine = this->engine.get();
	// No commands while the files load; Start allows them once the script is ready.
	this->storage.allow_do_command = false;
	this->Enter([this] { this->LoadScripts(); });
	// An instance may thus be dead as soon as it is made.
	if (this->engine->HasScriptCrashed()) this->Died();
}

// Cleared before the members go, so that nothing released along with the engine finds it through
// the storage.
AIInstance::~AIInstance() { this->storage.engine = nullptr; }

/** Acts as the script's company, and catches whatever comes out. */
void AIInstance::Enter(FunctionRef<void()> step)
{
	const ActAs company(this->storage.company);
	try {
		step();
		// A step may leave a wish to sleep without throwing. It is taken out, so that it counts
		// once.
		if (this->storage.sleep_ticks > 0) this->pause = {std::exchange(this->storage.sleep_ticks, 0), {}};
	} catch (const AI_VMSuspend &pause) {
		this->pause = pause;
		/* While a command is on its way over the network, a turn passes anyway. */
		if (this->storage.awaited) this->pause.sleep_ticks--;
	} catch (const AI_FatalError &error) {
		this->Fail(error.text);
	} catch (const std::exception &error) {
		this->Fail(error.what());
	}
}

/** Takes what the script prints, and what the engine has against it. */
void AIInstance::Print(bool is_error, std::string_view text)
{
	if (!is_error) return AILog::Log(AILogType::PRINT, text);
	// Each new error may fill its own share of lines, however long the last one was.
	if (text.starts_with("Your script made an error")) this->error_lines = 0;
	if (this->error_lines++ < MAX_ERROR_LINES) AILog::Log(AILogType::ENGINE, text);
}

/** Tells where the script was when it made its last mistake. */
void AIInstance::Fail(const char *text)
{
	this->storage.engine = nullptr; // from now on it may only drop what it holds
	this->engine->CrashOccurred();
	// Without a suspended call there is no position to tell, so the text alone is logged.
	if (!this->engine->IsSuspended()) return AILog::Log(AILogType::ENGINE, text);
	// Also reports errors that the script catches itself, as its own `try` may surround the place
	// where it waits.
	scr_notifyallexceptions(this->engine->GetVM(), true);
	try {
		this->engine->ResumeError(text);
	} catch (...) {
		/* It has caught the error and made the next one. */
	}
}

void AIInstance::Died()
{
	DEBUG(ai, 0, "The AI died unexpectedly.");
	// The pointer in the storage goes before the engine that it points to. After this only the
	// instance is left, and `engine` must not be used.
	this->storage.engine = nullptr;
	this->engine.reset();

	// Died is called outside Enter, so the log below needs the company set again.
	const ActAs company(this->storage.company);
	ShowAIDebugWindow(this->storage.company);
	// The dummy is expected to end, so it opens the log but shows no error message.
	if (this->info == GetDummyAIInfo()) return;
	ShowErrorMessage(TXT_ERROR_AI_DIED, INVALID_STRING_ID, 0, 0);
	if (this->info->url.empty()) return;
	AILog::Info("Please report the error to the following URL:");
	AILog::Info(this->info->url);
}

// Throws inside Enter, so that the script ends the same way as by a fatal error of its own. It
// must still be alive, as Fail uses the engine.
void AIInstance::End(const char *reason)
{
	this->Enter([reason] { throw AI_FatalError{reason}; });
	this->Died();
}

size_t AIInstance::GetMemoryInUse() const
{
	return this->HasDied() ? 0 : this->engine->GetVM()->_shared_state->_account.memory_used;
}

/* ---- The beginning ---- */

void AIInstance::LoadScripts()
{
	// The order matters: compatibility scripts build on the API, and the main script may use both
	// as soon as it is loaded.
	this->engine->AddMethod("import", ImportLibrary, ".ssi");
	RegisterAPI(*this->engine);
	this->LoadCompatibilityScripts();

	const bool loaded = this->info == GetDummyAIInfo() ? this->engine->RunOwnText(MakeDummyAI(AI::GetFaults()), "dummy")
													   : this->engine->LoadScript(this->info->main_script_path);
	if (this->engine->IsSuspended()) AILog::Error("This AI took too long to load script. AI is not started.");
	if (loaded && !this->engine->IsSuspended()) {
		// This only makes the object; its constructor is called in the first turn, by Start.
		this->main_object = this->engine->CreateClassInstance(this->info->instance_name, this->controller);
		if (this->main_object.IsNull()) AILog::Error("The script has no class '" + this->info->instance_name + "'.");
	}
	// Catches all ways to fail above: a file that doesn't load, takes too long or lacks the class.
	if (this->main_object.IsNull()) this->engine->CrashOccurred();
}

/** Scripts find what has changed since the version of the game that they were written for. */
void AIInstance::LoadCompatibilityScripts()
{
	const std::optional<std::string> path = FioFindFullPath(AI_DIR, "compat_" + this->info->api_version + ".nut");
	// A missing file only costs a warning, while one that doesn't run ends the script.
	if (!path) return AILog::Warning("API compatibility script not found");
	if (this->engine->RunOwnScript(*path)) return;
	this->engine->CrashOccurred();
	AILog::Error("Failed to load API compatibility script");
	DEBUG(ai, 0, "Error compiling / running API compatibility script: %s", path->c_str());
}

/** Calls a method that has to end before the script may play. */
bool AIInstance::CallFirst(const char *method, const char *too_long, FunctionRef<int32_t()> push_arguments)
{
	// The budget is separate from that of a turn. A call that doesn't finish within it counts as
	// failed, as it isn't continued in a later turn.
	if (!this->engine->CallMethod(this->main_object, method, SCRIPT_START_BUDGET, push_arguments)) return false;
	if (this->engine->IsSuspended()) AILog::Error(too_long);
	return !this->engine->IsSuspended();
}

void AIInstance::Start()
{
	// Stops at the first failure: `Load` is called only after the constructor has ended, and
	// `Start` only after both.
	const bool ready = (!this->engine->MethodExists(this->main_object, "constructor") ||
						   this->CallFirst("constructor", "This AI took too long to initialize. AI is not started.",
							   [] { return 0; })) &&
					   this->CallLoad();
	// Both are set before `Start` is called, because a pause can leave that call by an exception.
	// The next turn then resumes instead of starting over.
	this->start_done = true;
	this->storage.allow_do_command = true;
	if (ready && !this->engine->MethodExists(this->main_object, "Start")) {
		AILog::Error("The script has no function 'Start'.");
	} else if (ready && this->engine->CallMethod(this->main_object, "Start", static_cast<int32_t>(this->ops_left))) {
		// The usual case: the operations of this turn are used up, and the next one goes on from
		// here.
		if (this->engine->IsSuspended()) return;
		this->NoteReturn();
	}
	// Reached when something failed or `Start` has returned; either way the script is over, and
	// GameLoop buries it.
	this->engine->CrashOccurred();
}

void AIInstance::NoteReturn()
{
	if (this->info != GetDummyAIInfo()) AILog::Error("The script has ended: its function 'Start' has returned.");
}

/* ---- Turns ---- */

void AIInstance::GameLoop()
{
	if (this->HasDied()) return;
	if (this->engine->HasScriptCrashed()) return this->Died(); // while it was to save
	this->storage.tick_count++;
	// What Save has kept is out of date once the script runs on. Before the start it is loaded
	// data that still waits for CallLoad.
	if (this->start_done) this->saved_data.clear();

	// Debts are carried over, savings aren't: with 10000 per turn, -2500 left gives 7500, but 300
	// left gives 10000. At -12000 the script misses this turn.
	this->ops_left = std::min<int64_t>(this->ops_left, 0) + _settings_game.ai.ai_max_opcode_till_suspend;
	if (this->pause.sleep_ticks > 0) this->pause.sleep_ticks--;
	if (this->pause.sleep_ticks > 0 || this->storage.awaited || this->ops_left <= 0) return;

	this->Enter([this] {
		if (!this->start_done) return this->Start();
		// Taken out of the pause, so that it is called once. Its result becomes the value of the
		// call that the script waits in, and must be there before it resumes.
		const ResumeCallback find_answer = std::exchange(this->pause.resume_callback, {});
		if (find_answer) this->engine->InsertResult(find_answer());
		if (this->engine->Resume(static_cast<int32_t>(this->ops_left))) return;
		// Resume is also false after an error, which has been logged already.
		if (!this->engine->HasScriptCrashed()) this->NoteReturn();
		this->engine->CrashOccurred();
	});
	// May be below zero after a costly call. It has to be read before Died frees the engine.
	this->ops_left = this->engine->GetVM()->_ops_budget;
	if (this->engine->HasScriptCrashed()) this->Died();
}

void AIInstance::CollectGarbage()
{
	// Goes through Enter because freeing objects may run code that needs the company.
	if (this->start_done && !this->HasDied()) this->Enter([this] { this->engine->CollectGarbage(); });
}

/* ---- What it remembers ---- */

std::vector<uint8_t> AIInstance::Save()
{
	if (this->HasDied() || this->engine->HasScriptCrashed()) return {NOTHING_SAVED};
	// Saving twice in the same turn gives the same answer without asking again. Loaded data that
	// the script hasn't received yet is also passed on unchanged, which is why this comes before
	// the test for the start.
	if (!this->saved_data.empty()) return this->saved_data;
	if (!this->start_done) return {NOTHING_SAVED};

	// Stays like this if the script has no `Save` or fails in it.
	this->saved_data = {NOTHING_SAVED};
	this->Enter([this] {
		if (!this->engine->MethodExists(this->main_object, "Save")) {
			return AILog::Warning("Save function is not implemented");
		}
		// Saving must not change the game, so commands are barred meanwhile.
		const bool allowed = std::exchange(this->storage.allow_do_command, false);
		const bool succeeded = this->engine->AskMethod(this->main_object, "Save", -1, [this] {
			try {
				const std::vector<uint8_t> table = PackScriptData(ScrValueAt(this->engine->GetVM(), -1));
				// The mark comes first and the packed table follows; CallLoad skips this byte
				// again.
				this->saved_data = {TABLE_SAVED};
				this->saved_data.insert(this->saved_data.end(), table.begin(), table.end());
			} catch (const ScriptError &error) {
				AILog::Error(error.text);
			}
		});
		this->storage.allow_do_command = allowed;
		// A `Save` that fails or returns something that can't be packed ends the script, at its
		// next turn.
		if (!succeeded || this->saved_data[0] == NOTHING_SAVED) this->engine->CrashOccurred();
	});
	return this->saved_data;
}

void AIInstance::Load(int32_t version, std::span<const uint8_t> data)
{
	if (this->HasDied() || data.empty() || data[0] == NOTHING_SAVED) return;
	// Only kept here; Start hands it over. It has to come before the first turn, as later ones
	// clear it.
	this->saved_data.assign(data.begin(), data.end());
	this->loaded_version = version;
}

/** Hands the script what an earlier one has saved; false when that ends it. */
bool AIInstance::CallLoad()
{
	const std::vector<uint8_t> data = std::exchange(this->saved_data, {});
	if (data.empty()) return true;
	if (!this->engine->MethodExists(this->main_object, "Load")) {
		AILog::Warning(
			"Loading failed: there was data for the AI to load, but the AI does not have a Load() function.");
		// Data that nobody takes, or that is broken, doesn't stop the script; it starts as if new.
		return true;
	}
	ScrVM *v = this->engine->GetVM();
	if (!PushScriptData(v, std::span(data).subspan(1))) {
		AILog::Warning("Loading failed: the data that the AI has saved is broken. It starts without.");
		return true;
	}
	tagScrObject table;
	// The table stays on the stack during the call, which keeps it alive.
	scr_getstackobj(v, -1, &table);
	const bool succeeded =
		this->CallFirst("Load", "This AI took too long in the Load function. AI is not started.", [&] {
			scr_pushinteger(v, this->loaded_version);
			scr_pushobject(v, table);
			// The number of arguments pushed: the version that saved the data, then the table.
			return 2;
		});
	// After a failure the stack is left as it is, since the engine goes with the script.
	if (succeeded) scr_poptop(v);
	return succeeded;
}
