/**
 * One script engine, as the game uses it: classes and calls go in, prints and errors come out.
 *
 * The game's side of every instance is an AIObject. Whoever wants native functions to find more than the engine derives
 * from it. Invariant: a class of the game stays what it is, whatever the script does with its name.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/function_ref.h"
#include "base/log.h"
#include "script/scrtypes.h"

/** Instructions for the top level of a file, and for all else that has to end before the script may play. */
constexpr int32_t SCRIPT_START_BUDGET = 100'000;

class ScriptEngine {
public:
	/** Takes what the script prints (with its line feed) and what the engine tells of its errors. */
	using PrintHandler = std::function<void(bool is_error, const char *text)>;

	explicit ScriptEngine(PrintHandler print_handler);
	~ScriptEngine();
	ScriptEngine(const ScriptEngine &) = delete;
	ScriptEngine &operator=(const ScriptEngine &) = delete;

	static ScriptEngine &Of(ScrVM *v);
	/** For what the functions below don't do. */
	ScrVM *GetVM() { return this->vm; }

	/* ---- What the script finds ---- */

	/** Its parent must be there. */
	void AddClass(const ScriptClass &script_class);
	/** A global function; the mask is that of scr_setparamscheck and counts `this`. */
	void AddMethod(const char *name, ScrNativeFunction function, const char *type_mask);

	/* ---- Instances, for the game's side ---- */

	/** Pushes an instance without the game's side; no constructor runs. */
	void PushInstance(const ScriptClass &script_class);
	/**
	 * Makes an instance of a class that the script has written, around an object that the caller keeps. The handle is
	 * null when there is no such class, and lives as long as the engine.
	 */
	tagScrObject CreateClassInstance(const std::string &class_name, AIObject &object);

	/* ---- Files ---- */

	/**
	 * Compiles a file of the folder for scripts, and runs its top level; `this` is the root table, or the value on top
	 * of the stack. False, once the script's author was told, when that fails; it may also end suspended. What the file
	 * requires must lie in its folder or archive, too.
	 */
	bool LoadScript(const std::string &path, bool use_root = true);
	/* The same for what the game brings along, which requires no other files. */
	bool RunOwnScript(const std::string &path);
	bool RunOwnText(const std::string &text, const char *name);
	/** Pushes a file's top level as a function. */
	bool LoadFile(const std::string &path);

	/* ---- Calls ---- */

	bool MethodExists(tagScrObject object, const char *method);
	/**
	 * Calls a method that may be suspended; `budget` is that of scr_call. False when there is none, or when it fails.
	 * `push_arguments` returns how many it has pushed.
	 */
	bool CallMethod(
		tagScrObject object, const char *method, int32_t budget, FunctionRef<int32_t()> push_arguments = PushNothing);
	/**
	 * Calls a method for its result, which lies on top of the stack for `take_result`. It fails when it takes longer
	 * than its budget. It may be called while the script waits.
	 */
	bool AskMethod(tagScrObject object, const char *method, int32_t budget, FunctionRef<void()> take_result);
	/* The same; nothing also when the result is of another type. */
	std::optional<bool> CallBoolMethod(tagScrObject object, const char *method, int32_t budget);
	std::optional<int32_t> CallIntegerMethod(tagScrObject object, const char *method, int32_t budget);
	std::optional<std::string> CallStringMethod(tagScrObject object, const char *method, int32_t budget);

	/* ---- Waiting ---- */

	bool IsSuspended() const;
	/** Whether the script itself called the function of the game that asks, so that it can wait there. */
	bool CanSuspend() const;
	/** Gives the call that waits its answer. */
	void InsertResult(LateAnswer answer);
	/** Goes on; false when the script has ended, or failed. */
	bool Resume(int32_t budget);
	/** Goes on with an error where the script waits; it is told like any other. */
	void ResumeError(const char *text);

	/** Whether a file didn't compile, or the script has failed after a pause. */
	bool HasScriptCrashed() const { return this->crash_flag; }
	void CrashOccurred() { this->crash_flag = true; }
	void ResetCrashed() { this->crash_flag = false; }

	/** Not while the script runs. */
	void CollectGarbage();

private:
	static int32_t PushNothing() { return 0; }
	static void PrintFunc(ScrVM *v, const char *format, ...) PRINTF_LIKE(2, 3);
	static void ErrorPrintFunc(ScrVM *v, const char *format, ...) PRINTF_LIKE(2, 3);
	static void CompileError(ScrVM *v, const char *description, const char *source, int32_t line, int32_t column);
	static int32_t RunError(ScrVM *v);

	bool PushMethod(tagScrObject object, const char *method);
	bool RefuseFile(const std::string &path, const char *reason);
	bool LoadOnce(const std::string &path);
	bool RunFile(const std::string &path, bool is_required = false);
	std::string FindRequired(const std::string &source, const std::string &file) const;
	static int32_t Require(ScrVM *v);

	ScrVM *const vm;
	const PrintHandler print_handler;
	std::map<const ScriptClass *, tagScrObject> classes;
	std::map<std::string, tagScrObject> required; ///< files by path, as functions
	std::vector<std::string> folders; ///< of the scripts that the game has loaded, each with a '/' at its end
	bool crash_flag = false;
};
