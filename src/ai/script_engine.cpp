/*
 * Wraps one virtual machine: it fills the root table with native classes and functions, calls
 * methods of script objects and passes on what the machine prints. Calls push a method and its
 * `this`, run it under a budget and set the stack back to where it was, unless a call that may
 * wait was suspended. Such a call gets its answer by InsertResult, which has to come before
 * Resume. The machine's callbacks are static and find their engine by the foreign pointer that the
 * constructor sets.
 */
#include "ai/script_engine.h"

#include <algorithm>
#include <cstdarg>

#include "base/log.h"
#include "base/string_func.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrstack.h"
#include "script/scrstdaux.h"
#include "script/scrstdmath.h"
#include "script/scrtable.h"

namespace {

constexpr int32_t STACK_SIZE = 1024;
constexpr int MAX_PRINT = 1021; ///< bytes

std::string Format(const char *format, va_list arguments)
{
	char text[MAX_PRINT + 1];
	std::vsnprintf(text, sizeof(text), format, arguments);
	return text;
}

ScrObjectPtr MakeFunction(ScrSharedState *state, const ScrObjectPtr &name, ScrNativeFunction function, const char *mask)
{
	ScrNativeClosure *closure = ScrNativeClosure::Create(state, function);
	closure->name = name;
	// Without a mask no check is set up, and the function has to look at its arguments itself.
	// With one, the count includes `this`: ".b" gives 2 for a function of one argument.
	if (mask != nullptr) {
		CompileTypemask(closure->type_masks, mask);
		closure->parameter_check = static_cast<int32_t>(closure->type_masks.size());
	}
	return closure;
}

ScrObjectPtr ValueOf(ScrSharedState *state, const ScrObjectPtr &name, const ScriptMember &member)
{
	switch (member.kind) {
		case ScriptMember::METHOD: return MakeFunction(state, name, member.function, member.type_mask);
		case ScriptMember::BOOLEAN: return member.value != 0;
		default: return member.value;
	}
}

int32_t NotifyAllExceptions(ScrVM *v)
{
	int32_t enable = 0;
	scr_getbool(v, 2, &enable);
	scr_notifyallexceptions(v, enable);
	return 0;
}

} // namespace

ScriptEngine::ScriptEngine(PrintHandler print_handler)
	: vm(scr_open(STACK_SIZE)), print_handler(std::move(print_handler))
{
	// Comes first because the handlers set below find the engine through it.
	scr_setforeignptr(this->vm, this);
	if (sizeof(void *) == 4) this->vm->_shared_state->_account.memory_limit = 16 << 20; // the handheld has 64 MB
	scr_setprintfunc(this->vm, PrintFunc);
	scr_setcompilererrorhandler(this->vm, CompileError);
	scr_newclosure(this->vm, RunError, 0);
	scr_seterrorhandler(this->vm);
	scr_notifyallexceptions(this->vm, true);

	this->AddMethod("require", Require, ".s");
	this->AddMethod("notifyallexceptions", NotifyAllExceptions, ".b");
}

ScriptEngine::~ScriptEngine() { scr_close(this->vm); }

ScriptEngine &ScriptEngine::Of(ScrVM *v) { return *static_cast<ScriptEngine *>(scr_getforeignptr(v)); }

/* ---- What the script finds ---- */

void ScriptEngine::AddClass(const ScriptClass &definition)
{
	ScrSharedState *state = this->vm->_shared_state;
	const ScrAccountScope scope(state->_account);
	// `at` throws when the parent hasn't been added, so classes go in from base to derived.
	ScrClass *parent = definition.parent != nullptr ? this->classes.at(definition.parent).Class() : nullptr;
	const ScrObjectPtr made = ScrClass::Create(state, parent);
	for (const ScriptMember &member : definition.members) {
		if (member.kind == ScriptMember::REFUSAL) continue;
		const ScrObjectPtr name = ScrString::Create(state, member.name);
		made.Class()->NewSlot(state, name, ValueOf(state, name, member), true);
	}
	this->vm->_root_table.Table()->NewSlot(ScrString::Create(state, definition.name), made);
	// The map holds a plain handle, which keeps nothing alive. This reference does, even after the
	// script has put something else under the name.
	scr_addref(this->vm, &made);
	this->classes.emplace(&definition, made);
}

void ScriptEngine::AddMethod(const char *name, ScrNativeFunction function, const char *type_mask)
{
	ScrSharedState *state = this->vm->_shared_state;
	const ScrAccountScope scope(state->_account);
	const ScrObjectPtr key = ScrString::Create(state, name);
	this->vm->_root_table.Table()->NewSlot(key, MakeFunction(state, key, function, type_mask));
}

/* ---- Instances ---- */

void ScriptEngine::PushInstance(const ScriptClass &script_class)
{
	// Taken from the map and not by name, as the script may have changed the root table.
	scr_pushobject(this->vm, this->classes.at(&script_class));
	scr_createinstance(this->vm, -1);
	scr_remove(this->vm, -2);
}

tagScrObject ScriptEngine::CreateClassInstance(const std::string &class_name, AIObject &object)
{
	const int32_t top = scr_gettop(this->vm);
	tagScrObject instance;
	scr_pushroottable(this->vm);
	scr_pushstring(this->vm, class_name.c_str());
	if (scr_get(this->vm, -2) != SCR_OK) {
		DEBUG(misc, 0, "[script] Failed to find class by the name '%s'", class_name.c_str());
	} else if (scr_createinstance(this->vm, -1) != SCR_OK) {
		DEBUG(misc, 0, "[script] Failed to create instance for class '%s'", class_name.c_str());
	} else {
		scr_setinstanceup(this->vm, -1, &object);
		scr_getstackobj(this->vm, -1, &instance);
		// The reference has to be taken before the stack is set back, which drops the one there.
		// It isn't given back here, so the handle stays valid.
		scr_addref(this->vm, &instance);
	}
	scr_settop(this->vm, top);
	return instance;
}

/* ---- Calls ---- */

/** Pushes a method and its `this`; nothing when there is none. */
bool ScriptEngine::PushMethod(tagScrObject object, const char *method)
{
	scr_pushobject(this->vm, object);
	scr_pushstring(this->vm, method);
	// The lookup takes the name off the stack either way: on success the method replaces it, on
	// failure just the object is left to pop.
	if (scr_get(this->vm, -2) != SCR_OK) {
		scr_poptop(this->vm);
		return false;
	}
	scr_remove(this->vm, -2);
	scr_pushobject(this->vm, object);
	return true;
}

bool ScriptEngine::MethodExists(tagScrObject object, const char *method)
{
	if (!this->PushMethod(object, method)) return false;
	scr_pop(this->vm, 2);
	return true;
}

bool ScriptEngine::CallMethod(
	tagScrObject object, const char *method, int32_t budget, FunctionRef<int32_t()> push_arguments)
{
	const int32_t top = scr_gettop(this->vm);
	if (!this->PushMethod(object, method)) {
		DEBUG(misc, 0, "[script] Could not find '%s' in the class", method);
		return false;
	}
	// The arguments are pushed while the call's own are worked out, thus on top of the method and
	// `this`. The 1 counts `this`, so two arguments make 3.
	const bool succeeded = scr_call(this->vm, 1 + push_arguments(), false, true, budget) == SCR_OK;
	/* A suspended machine still needs what lies there. */
	if (!this->IsSuspended()) scr_settop(this->vm, top);
	return succeeded;
}

bool ScriptEngine::AskMethod(tagScrObject object, const char *method, int32_t budget, FunctionRef<void()> take_result)
{
	const bool was_suspended = this->IsSuspended();
	// The call below may overwrite the register in which a waiting call expects its answer, so it
	// is kept and put back at the end; otherwise InsertResult would write to the wrong place.
	const int32_t waiting_register = this->vm->_saved_target;
	const int32_t top = scr_gettop(this->vm);
	if (!this->PushMethod(object, method)) {
		DEBUG(misc, 0, "[script] Could not find '%s' in the class", method);
		return false;
	}
	bool succeeded = scr_call(this->vm, 1, true, true, budget) == SCR_OK;
	// Only a machine that wasn't waiting before shows by its state that this call ran out of
	// budget. The error ends the method, since the caller wants its result now.
	if (!was_suspended && this->IsSuspended()) {
		scr_poptop(this->vm);
		this->ResumeError("the function takes too long");
		succeeded = false;
	}
	// Runs while the result is still on the stack; the next line takes it away.
	if (succeeded) take_result();
	scr_settop(this->vm, top);
	this->vm->_saved_target = waiting_register;
	return succeeded;
}

std::optional<bool> ScriptEngine::CallBoolMethod(tagScrObject object, const char *method, int32_t budget)
{
	std::optional<bool> result;
	this->AskMethod(object, method, budget, [&] {
		int32_t value;
		if (scr_getbool(this->vm, -1, &value) == SCR_OK) result = value != 0;
	});
	return result;
}

std::optional<int32_t> ScriptEngine::CallIntegerMethod(tagScrObject object, const char *method, int32_t budget)
{
	std::optional<int32_t> result;
	this->AskMethod(object, method, budget, [&] {
		if (scr_gettype(this->vm, -1) == SCRT_INTEGER) result = ScrValueAt(this->vm, -1).Integer();
	});
	return result;
}

std::optional<std::string> ScriptEngine::CallStringMethod(tagScrObject object, const char *method, int32_t budget)
{
	std::optional<std::string> result;
	this->AskMethod(object, method, budget, [&] {
		// Copies the text, as the string may be freed once the stack is set back.
		if (scr_gettype(this->vm, -1) == SCRT_STRING) result = ScrValueAt(this->vm, -1).String()->View();
	});
	return result;
}

/* ---- Waiting ---- */

bool ScriptEngine::IsSuspended() const { return scr_getvmstate(this->vm) == SCR_VMSTATE_SUSPENDED; }

bool ScriptEngine::CanSuspend() const { return scr_can_suspend(this->vm); }

void ScriptEngine::InsertResult(LateAnswer answer)
{
	// No register waits for an answer, so it is dropped.
	if (this->vm->_saved_target == -1) return;
	const ScrAccountScope scope(this->vm->_shared_state->_account);
	std::visit([this](auto value) { this->vm->Register(this->vm->_saved_target) = tagScrObject::Of(value); }, answer);
}

bool ScriptEngine::Resume(int32_t budget)
{
	// Set anew each time. False from this function means ended or failed, and just the flag tells
	// which.
	this->crash_flag = !scr_resumecatch(this->vm, budget);
	return this->IsSuspended();
}

void ScriptEngine::ResumeError(const char *text)
{
	scr_throwerror(this->vm, text);
	scr_resumeerror(this->vm);
}

void ScriptEngine::CollectGarbage() { scr_collectgarbage(this->vm); }

/* ---- What the script and the engine say ---- */

void ScriptEngine::PrintFunc(ScrVM *v, const char *format, ...)
{
	va_list arguments;
	va_start(arguments, format);
	// The line feed is added after the cut, so it survives in long texts.
	const std::string text = Format(format, arguments) + '\n';
	va_end(arguments);
	Of(v).print_handler(false, text.c_str());
}

void ScriptEngine::ErrorPrintFunc(ScrVM *v, const char *format, ...)
{
	va_list arguments;
	va_start(arguments, format);
	const std::string text = Format(format, arguments);
	va_end(arguments);
	Of(v).print_handler(true, text.c_str());
}

void ScriptEngine::CompileError(ScrVM *v, const char *description, const char *source, int32_t line, int32_t column)
{
	Of(v).CrashOccurred();
	ErrorPrintFunc(v, "Error %s:%d/%d: %s", scrstd_shortensource(source), line, column, description);
}

/** The error handler. */
int32_t ScriptEngine::RunError(ScrVM *v)
{
	const bool has_text = scr_gettop(v) >= 1 && scr_gettype(v, -1) == SCRT_STRING;
	const char *text = has_text ? ScrValueAt(v, -1).String()->Text() : "unknown error";
	const ScrPrintFunction print = scr_getprintfunc(v);
	// The call stack is printed through the machine's print function. Swapped for a moment, it
	// sends those lines to the handler as errors, while what the script prints later goes the
	// usual way.
	scr_setprintfunc(v, ErrorPrintFunc);
	// The prefix takes 27 of Format's 1021 bytes, which leaves 994 for a long text.
	ErrorPrintFunc(v, "Your script made an error: %.*s\n", MAX_PRINT, text); // it may have megabytes
	scrstd_printcallstack(v);
	scr_setprintfunc(v, print);
	return 0;
}
