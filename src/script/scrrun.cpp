/**
 * Runs of the execution loop: how one starts, is suspended, goes on later and ends with an error.
 *
 * Runs nest, since host functions and metamethods call scripts. Only the outermost can be left and resumed. Invariant:
 * a run that ends leaves frames, traps and stack to the one around it as it found them.
 */
#include <algorithm>

#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrvm.h"

namespace {

/** Counts the runs and host functions in progress. */
class DepthScope {
public:
	explicit DepthScope(int32_t &depth) : depth(depth) { this->depth++; }
	~DepthScope() { this->depth--; }
	DepthScope(const DepthScope &) = delete;
	DepthScope &operator=(const DepthScope &) = delete;

private:
	int32_t &depth;
};

/** Lets an error handler run, too, when a script has used up all frames. */
class SpareFrames {
public:
	explicit SpareFrames(ScrVM &v)
		: v(v), limit(std::exchange(v._frame_limit, SCR_MAX_CALL_FRAMES + SCR_HANDLER_CALL_FRAMES))
	{
	}
	~SpareFrames()
	{
		this->v._frame_limit = this->limit;
		this->v._frame_capacity = std::min(this->v._frame_capacity, this->limit);
	}
	SpareFrames(const SpareFrames &) = delete;
	SpareFrames &operator=(const SpareFrames &) = delete;

private:
	ScrVM &v;
	const int32_t limit;
};

} // namespace

/** Sets up the first frame of a run, or finds the one that was suspended. */
bool ScrVM::StartRun(
	tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base, ExecutionType type)
{
	switch (type) {
		case EXEC_CALL:
			if (!this->StartCall(callee.Closure(), target, argument_count, stack_base, false)) {
				if (this->_current_frame == nullptr) this->CallErrorHandler(this->_last_error);
				return false;
			}
			this->_current_frame->_is_root = true;
			return true;

		case EXEC_RESUME_GENERATOR:
			if (!callee.Generator()->Resume(this, target)) return false;
			this->_current_frame->_is_root = true;
			return true;

		default:
			if (!this->_is_suspended || this->_current_frame == nullptr ||
				this->_current_frame->_instruction == nullptr)
				return false;
			this->_is_suspended = false;
			if (type == EXEC_RESUME_BUDGET) return true;
			this->_current_frame->_is_root = this->_saved_root;
			this->_current_frame->_varargs = this->_saved_varargs;
			return true;
	}
}

bool ScrVM::Execute(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base,
	ScrObjectPtr &result, bool raise_error, ExecutionType type)
{
	if (this->_native_depth >= SCR_MAX_NATIVE_DEPTH) {
		this->Raise_Error(SCR_ERROR_NATIVE_DEPTH);
		return false;
	}
	const DepthScope depth(this->_native_depth);
	if (this->_native_depth == 1) this->_stubborn_ops = this->_shared_state->_account.delay = 0;

	/* The traps above these are those of the run. */
	size_t outer_traps = this->_exception_traps.size();
	const bool resumes = type >= EXEC_RESUME_VM;
	if (!this->StartRun(callee, target, argument_count, stack_base, type)) return false;
	if (resumes) outer_traps -= this->_saved_traps;
	if (type == EXEC_CALL && callee.Closure()->Proto()->is_generator) {
		const int32_t old_top = this->_stack_top;
		result = this->StartGenerator(callee.Closure());
		this->ClearStack(old_top);
		return true;
	}

	try {
		if (type == EXEC_RESUME_THROW && !this->HandleError(outer_traps, raise_error)) return false;
		return this->Run(outer_traps, result, raise_error);
	} catch (...) {
		/* The host has thrown, from a function or a release hook. Only what it called itself can go on later. */
		this->_temp_value.Null();
		if (this->_native_depth == 1) {
			this->NoteSuspension(outer_traps);
		} else {
			this->_saved_target = -1;
			this->UnwindFrames();
		}
		throw;
	}
}

void ScrVM::NoteSuspension(size_t outer_traps)
{
	this->_is_suspended = true;
	this->_stubborn_ops = 0;
	this->_saved_traps = static_cast<int32_t>(this->_exception_traps.size() - outer_traps);
	if (this->_current_frame == nullptr) return;
	this->_saved_root = this->_current_frame->_is_root;
	this->_saved_varargs = this->_current_frame->_varargs;
	if (this->_current_frame->_instruction == nullptr) return;
	/* A call of the engine's own may have left its arguments. */
	const int32_t old_top = this->_stack_top;
	this->_stack_top = this->_frame_base + this->_current_frame->_closure.Closure()->Proto()->stack_size;
	this->ClearStack(old_top);
}

int32_t ScrVM::Suspend()
{
	if (this->_is_suspended) {
		this->Raise_Error("cannot suspend an already suspended vm");
		return -1;
	}
	if (this->_native_depth != 2) {
		this->Raise_Error("cannot suspend through native calls/metamethods");
		return -1;
	}
	return SCR_SUSPEND;
}

bool ScrVM::Spend(int32_t instructions)
{
	this->CountSteps(instructions + std::exchange(this->_shared_state->_account.work, 0));
	if (this->_stubborn_ops <= SCR_MAX_STUBBORN_OPS) return true;
	this->Raise_Error(SCR_ERROR_STUBBORN_OPS);
	return false;
}

void ScrVM::CallErrorHandler(tagScrObject error_value)
{
	if (this->_error_handler.IsNull()) return;
	const SpareFrames spare_frames(*this);
	const ScrObjectPtr handler = this->_error_handler;
	const ScrObjectPtr held = error_value;
	this->Push(this->_root_table);
	this->Push(held);
	ScrObjectPtr ignored;
	this->Call(handler, 2, this->_stack_top - 2, ignored, false, false);
	this->Pop(2);
}

/** Goes to the innermost handler of the run. Without one the run is over: its frames go, and the answer is false. */
bool ScrVM::HandleError(size_t outer_traps, bool raise_error)
{
	constexpr int32_t ERROR_DELAY = 50;
	this->_shared_state->_account.Delay(ERROR_DELAY);
	const ScrObjectPtr error = this->_last_error;
	const int32_t old_top = this->_stack_top;
	const bool notify_all = this->_shared_state->_notify_all_exceptions;
	if (notify_all) this->CallErrorHandler(error);

	if (this->_exception_traps.size() > outer_traps) {
		while (this->_current_frame->_trap_count == 0) this->DropFrame();
		const ScrExceptionTrap trap = this->_exception_traps.back();
		this->_exception_traps.pop_back();
		this->_current_frame->_trap_count--;
		this->_current_frame->_instruction = trap._handler;
		this->_frame_base = trap._trap_base;
		this->_stack_top = trap._trap_top;
		this->Register(trap._error_register) = error;
		this->ClearStack(old_top);
		return true;
	}

	if (raise_error && !notify_all) this->CallErrorHandler(error);
	this->UnwindFrames();
	this->ClearStack(old_top);
	this->_last_error = error;
	return false;
}
