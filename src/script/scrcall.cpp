/**
 * Calls of whatever can be called: functions of scripts and of the host, classes, and objects with a metamethod.
 *
 * The arguments of a call are already the first registers of its frame, so a call copies nothing. Invariant: when a
 * call is over, however it ended, the caller's registers are as they were, but for the one that takes the result.
 */
#include <algorithm>

#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrvm.h"

namespace {

/* Whoever calls a class whose constructor is a class calls that one too, and so on. */
constexpr int32_t MAX_CONSTRUCTOR_CHAIN = 100;

/* For ScrAccount::Delay. */
constexpr int32_t NATIVE_CALL_DELAY = 4;
constexpr int32_t METAMETHOD_DELAY = 6;

bool IsAccepted(int32_t parameter_check, int32_t argument_count)
{
	return parameter_check < 0 ? argument_count >= -parameter_check
							   : parameter_check == 0 || argument_count == parameter_check;
}

/** Gives back what the slots behind `this` refer to. Nobody reads the numbers that stay. */
inline void DropArguments(ScrObjectPtr *values, int32_t count)
{
	for (int32_t n = count - 1; n > 0; n--) {
		if (values[n].IsRefCounted()) values[n].Null();
	}
}

/** The frame of a host function. It ends with the block, also when the function throws. */
class NativeFrame {
public:
	NativeFrame(ScrVM *v, ScrVM::CallInfo &frame, ScrNativeClosure *closure, int32_t stack_base, int32_t stack_top)
		: v(v),
		  frame_count(v->_frame_count - 1),
		  base(v->_frame_base),
		  top(v->_stack_top),
		  suspend_allowed(v->_suspend_allowed)
	{
		frame._instruction = nullptr;
		frame._literals = nullptr;
		frame._closure = tagScrObject{SCRT_NATIVECLOSURE, reinterpret_cast<uintptr_t>(closure)};
		frame._varargs = {};
		v->OpenFrame(frame, 0, stack_base, stack_top);
		v->_native_depth++;
		v->_suspend_allowed = false;
	}

	~NativeFrame()
	{
		/* What the function has pushed goes with its arguments. */
		DropArguments(&this->v->_value_stack[this->v->_frame_base], this->v->_stack_top - this->v->_frame_base);

		this->v->_suspend_allowed = this->suspend_allowed;
		this->v->_native_depth--;
		this->v->_frame_base = this->base;
		this->v->_stack_top = this->top;
		while (this->v->_frame_count > this->frame_count + 1) this->v->DropFrame();
		if (this->v->_frame_count > this->frame_count)
			this->v->PopFrame(); // its own has neither extra arguments nor traps
	}

	NativeFrame(const NativeFrame &) = delete;
	NativeFrame &operator=(const NativeFrame &) = delete;

private:
	ScrVM *const v;
	const int32_t frame_count;
	const int32_t base;
	const int32_t top;
	const bool suspend_allowed;
};

} // namespace

/** The function's frame, just set up, becomes a generator, and its caller goes on. */
ScrObjectPtr ScrVM::StartGenerator(ScrClosure *closure)
{
	ScrGenerator *generator = ScrGenerator::Create(this->_shared_state, closure);
	ScrObjectPtr held = generator;
	generator->Yield(this);
	this->_frame_base -= this->_current_frame->_prev_base_offset;
	this->_stack_top = this->_frame_base + this->_current_frame->_prev_top_offset;
	this->DropFrame();
	return held;
}

/** Checks the arguments for a function of the host, and makes room for its frame. False after an error. */
inline bool ScrVM::PrepareNativeCall(const ScrNativeClosure &closure, int32_t argument_count, int32_t stack_base)
{
	if (this->_native_depth >= SCR_MAX_NATIVE_DEPTH) {
		this->Raise_Error(SCR_ERROR_NATIVE_DEPTH);
		return false;
	}
	if (!IsAccepted(closure.parameter_check, argument_count)) {
		this->Raise_Error("wrong number of parameters");
		return false;
	}
	const auto accepts = [&](int32_t i, uint32_t type) {
		if ((closure.type_masks[i] & type) != 0) return true;
		this->Raise_ParamTypeError(i, closure.type_masks[i], type);
		return false;
	};
	const int32_t checked = std::min(argument_count, static_cast<int32_t>(closure.type_masks.size()));
	for (int32_t i = 0; i < checked; i++) {
		if (!accepts(i, this->_value_stack[stack_base + i].type)) return false;
	}
	/* The environment takes the place of `this`. It can be of another type, or gone. */
	const bool is_bound = !closure.environment.IsNull();
	if (is_bound && checked > 0 && !accepts(0, closure.environment.WeakRef()->target.type)) return false;

	if (this->_stack_top + 10 > this->StackSize()) this->GrowStack(20);
	if (this->_frame_count == this->_frame_capacity && !this->GrowCallStack()) return false;
	this->_shared_state->_account.Delay(NATIVE_CALL_DELAY);
	return true;
}

bool ScrVM::CallNative(
	ScrNativeClosure *closure, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result, bool &suspend)
{
	suspend = false;
	if (!this->PrepareNativeCall(*closure, argument_count, stack_base)) return false;
	CallInfo *frame = this->PushFrame();
	const NativeFrame native_frame(this, *frame, closure, stack_base, stack_base + argument_count);
	for (const ScrObjectPtr &value : closure->outer_values) this->Push(value);
	if (!closure->environment.IsNull()) this->_value_stack[stack_base] = closure->environment.WeakRef()->target;

	const int32_t outcome = closure->function(this);
	suspend = outcome == SCR_SUSPEND;
	if (outcome < 0 && !suspend) return false;
	if (outcome == 0 || this->_stack_top == this->_frame_base) {
		result.Null();
	} else {
		result = std::move(this->Top());
	}
	return true;
}

/** Carries out a call instruction for a host function. */
ScrVM::CallOutcome ScrVM::CallNativeValue(
	ScrNativeClosure *callee, int32_t target, int32_t argument_count, int32_t stack_base)
{
	bool suspend = false;
	ScrObjectPtr result;
	this->_saved_target = target;
	if (callee->built_in != nullptr) {
		if (!this->PrepareNativeCall(*callee, argument_count, stack_base)) return CallOutcome::FAILED;
		ScrObjectPtr *const arguments = &this->_value_stack[stack_base];
		const bool succeeded = callee->built_in(this, {arguments, static_cast<size_t>(argument_count)}, result);
		DropArguments(arguments, argument_count);
		if (!succeeded) return CallOutcome::FAILED;
	} else if (!this->CallNative(callee, argument_count, stack_base, result, suspend)) {
		return CallOutcome::FAILED;
	}
	if (suspend) [[unlikely]] {
		if (target != -1) this->Register(target).Null(); // until somebody writes an answer
		this->_saved_target = target;
		this->_temp_value = std::move(result);
		return CallOutcome::SUSPENDS;
	}
	if (target != -1) this->Register(target) = std::move(result);
	return CallOutcome::CONTINUES;
}

/** Carries out a call instruction. */
ScrVM::CallOutcome ScrVM::CallValue(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base)
{
	ScrObjectPtr constructor;
	for (int32_t link = 0; link < MAX_CONSTRUCTOR_CHAIN; link++) {
		switch (callee.type) {
			case SCRT_CLOSURE: {
				const int32_t old_top = this->_stack_top;
				if (!this->StartCall(callee.Closure(), target, argument_count, stack_base, false))
					return CallOutcome::FAILED;
				if (callee.Closure()->Proto()->is_generator) {
					ScrObjectPtr generator = this->StartGenerator(callee.Closure());
					if (target != -1) this->Register(target) = std::move(generator);
				}
				this->ClearStack(old_top);
				return CallOutcome::CONTINUES;
			}
			case SCRT_NATIVECLOSURE:
				return this->CallNativeValue(callee.NativeClosure(), target, argument_count, stack_base);
			case SCRT_CLASS: {
				ScrObjectPtr instance, next;
				this->CreateClassInstance(callee.Class(), instance, next);
				if (target != -1) this->Register(target) = instance;
				if (next.IsNull()) return CallOutcome::CONTINUES;
				this->_value_stack[stack_base] = std::move(instance);
				constructor = std::move(next);
				callee = constructor;
				target = -1;
				break;
			}
			case SCRT_TABLE:
			case SCRT_USERDATA:
			case SCRT_INSTANCE: {
				ScrObjectPtr result;
				this->Push(callee);
				for (int32_t i = 0; i < argument_count; i++) this->Push(this->_value_stack[stack_base + i]);
				if (this->CallMetaMethod(callee.Delegable(), SCR_MT_CALL, argument_count + 1, result)) {
					if (target != -1) this->Register(target) = std::move(result);
					return CallOutcome::CONTINUES;
				}
				[[fallthrough]];
			}
			default: this->Raise_Error("attempt to call '%s'", GetTypeName(callee)); return CallOutcome::FAILED;
		}
	}
	this->Raise_Error(SCR_ERROR_NATIVE_DEPTH);
	return CallOutcome::FAILED;
}

bool ScrVM::Call(tagScrObject callee, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result,
	bool raise_error, bool can_suspend)
{
	switch (callee.type) {
		case SCRT_CLOSURE: {
			const bool could_suspend = std::exchange(this->_suspend_allowed, can_suspend);
			const bool succeeded = this->Execute(
				callee, this->_stack_top - argument_count, argument_count, stack_base, result, raise_error);
			this->_suspend_allowed = could_suspend;
			return succeeded;
		}
		case SCRT_NATIVECLOSURE: {
			/* Should it throw, then no register waits for its result. */
			this->_saved_target = -1;
			bool suspend;
			return this->CallNative(callee.NativeClosure(), argument_count, stack_base, result, suspend);
		}
		case SCRT_CLASS: return this->CallClass(callee.Class(), argument_count, stack_base, result, raise_error);
		default: return false;
	}
}

/** Makes an instance and calls its constructor, which is a class itself in some scripts. */
bool ScrVM::CallClass(
	ScrClass *called, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result, bool raise_error)
{
	ScrObjectPtr instance, constructor, ignored;
	this->CreateClassInstance(called, instance, constructor);
	result = instance;
	for (int32_t link = 0; constructor.type == SCRT_CLASS; link++) {
		if (link == MAX_CONSTRUCTOR_CHAIN) {
			this->Raise_Error(SCR_ERROR_NATIVE_DEPTH);
			return false;
		}
		const ScrObjectPtr next = std::move(constructor);
		this->CreateClassInstance(next.Class(), instance, constructor);
	}
	if (constructor.IsNull()) return true;
	this->_value_stack[stack_base] = std::move(instance);
	return this->Call(constructor, argument_count, stack_base, ignored, raise_error, false);
}

bool ScrVM::CallMetaMethod(ScrDelegable *object, ScrMetaMethod metamethod, int32_t argument_count, ScrObjectPtr &result)
{
	this->_shared_state->_account.Delay(METAMETHOD_DELAY);
	ScrObjectPtr function;
	const bool succeeded =
		object->GetMetaMethod(this, metamethod, function) &&
		this->Call(function, argument_count, this->_stack_top - argument_count, result, false, false);
	this->Pop(argument_count);
	return succeeded;
}

bool ScrVM::CallMetaMethod(
	ScrDelegable *object, ScrMetaMethod metamethod, std::initializer_list<tagScrObject> arguments, ScrObjectPtr &result)
{
	this->_shared_state->_account.Delay(METAMETHOD_DELAY);
	ScrObjectPtr function;
	if (object->delegate == nullptr || !object->GetMetaMethod(this, metamethod, function)) return false;
	const int32_t count = static_cast<int32_t>(arguments.size());
	for (const tagScrObject &argument : arguments) this->Push(argument);
	const bool succeeded = this->Call(function, count, this->_stack_top - count, result, false, false);
	this->Pop(count);
	return succeeded;
}

bool ScrVM::CreateClassInstance(ScrClass *instance_class, ScrObjectPtr &instance, ScrObjectPtr &constructor)
{
	instance = instance_class->CreateInstance();
	if (!instance_class->Get(this->_shared_state->_constructor_name, constructor)) constructor.Null();
	return true;
}

void ScrVM::CallDebugHook(int32_t event, int32_t line)
{
	const ScrFunctionProto &proto = *this->_current_frame->_closure.Closure()->Proto();
	if (line == 0) line = proto.GetLine(this->_current_frame->_instruction);
	const ScrObjectPtr name = proto.name;
	const ScrObjectPtr source_name = proto.source_name;
	const ScrObjectPtr hook = this->_debug_hook;
	this->Push(this->_root_table);
	this->Push(ScrObjectPtr(event));
	this->Push(source_name);
	this->Push(ScrObjectPtr(line));
	this->Push(name);
	ScrObjectPtr ignored;
	this->Call(hook, 5, this->_stack_top - 5, ignored, false, false);
	this->Pop(5);
}
