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
	explicit DepthScope(int32_t &depth) : _depth(depth) { _depth++; }
	~DepthScope() { _depth--; }
	DepthScope(const DepthScope &) = delete;
	DepthScope &operator=(const DepthScope &) = delete;

private:
	int32_t &_depth;
};

/** Lets an error handler run, too, when a script has used up all frames. */
class SpareFrames {
public:
	explicit SpareFrames(ScrVM &v)
		: _v(v), _limit(std::exchange(v._frame_limit, SCR_MAX_CALL_FRAMES + SCR_HANDLER_CALL_FRAMES))
	{
	}
	~SpareFrames()
	{
		_v._frame_limit = _limit;
		_v._frame_capacity = std::min(_v._frame_capacity, _limit);
	}
	SpareFrames(const SpareFrames &) = delete;
	SpareFrames &operator=(const SpareFrames &) = delete;

private:
	ScrVM &_v;
	const int32_t _limit;
};

} // namespace

/** Sets up the first frame of a run, or finds the one that was suspended. */
bool ScrVM::StartRun(
	tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base, ExecutionType type)
{
	switch (type) {
		case EXEC_CALL:
			if (!StartCall(callee.Closure(), target, argument_count, stack_base, false)) {
				if (_current_frame == nullptr) CallErrorHandler(_last_error);
				return false;
			}
			_current_frame->_is_root = true;
			return true;

		case EXEC_RESUME_GENERATOR:
			if (!callee.Generator()->Resume(this, target)) return false;
			_current_frame->_is_root = true;
			return true;

		default:
			if (!_is_suspended || _current_frame == nullptr || _current_frame->_instruction == nullptr) return false;
			_is_suspended = false;
			if (type == EXEC_RESUME_BUDGET) return true;
			_current_frame->_is_root = _saved_root;
			_current_frame->_varargs = _saved_varargs;
			return true;
	}
}

bool ScrVM::Execute(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base,
	ScrObjectPtr &result, bool raise_error, ExecutionType type)
{
	if (_native_depth >= SCR_MAX_NATIVE_DEPTH) {
		Raise_Error(SCR_ERROR_NATIVE_DEPTH);
		return false;
	}
	const DepthScope depth(_native_depth);
	if (_native_depth == 1) _stubborn_ops = _shared_state->_account.delay = 0;

	/* The traps above these are those of the run. */
	size_t outer_traps = _exception_traps.size();
	const bool resumes = type >= EXEC_RESUME_VM;
	if (!StartRun(callee, target, argument_count, stack_base, type)) return false;
	if (resumes) outer_traps -= _saved_traps;
	if (type == EXEC_CALL && callee.Closure()->Proto()->_is_generator) {
		const int32_t old_top = _stack_top;
		result = StartGenerator(callee.Closure());
		ClearStack(old_top);
		return true;
	}

	try {
		if (type == EXEC_RESUME_THROW && !HandleError(outer_traps, raise_error)) return false;
		return Run(outer_traps, result, raise_error);
	} catch (...) {
		/* The host has thrown, from a function or a release hook. Only what it called itself can go on later. */
		_temp_value.Null();
		if (_native_depth == 1) {
			NoteSuspension(outer_traps);
		} else {
			_saved_target = -1;
			UnwindFrames();
		}
		throw;
	}
}

void ScrVM::NoteSuspension(size_t outer_traps)
{
	_is_suspended = true;
	_stubborn_ops = 0;
	_saved_traps = static_cast<int32_t>(_exception_traps.size() - outer_traps);
	if (_current_frame == nullptr) return;
	_saved_root = _current_frame->_is_root;
	_saved_varargs = _current_frame->_varargs;
	if (_current_frame->_instruction == nullptr) return;
	/* A call of the engine's own may have left its arguments. */
	const int32_t old_top = _stack_top;
	_stack_top = _frame_base + _current_frame->_closure.Closure()->Proto()->_stack_size;
	ClearStack(old_top);
}

int32_t ScrVM::Suspend()
{
	if (_is_suspended) {
		Raise_Error("cannot suspend an already suspended vm");
		return -1;
	}
	if (_native_depth != 2) {
		Raise_Error("cannot suspend through native calls/metamethods");
		return -1;
	}
	return SCR_SUSPEND;
}

bool ScrVM::Spend(int32_t instructions)
{
	CountSteps(instructions + std::exchange(_shared_state->_account.work, 0));
	if (_stubborn_ops <= SCR_MAX_STUBBORN_OPS) return true;
	Raise_Error(SCR_ERROR_STUBBORN_OPS);
	return false;
}

void ScrVM::CallErrorHandler(tagScrObject error_value)
{
	if (_error_handler.IsNull()) return;
	const SpareFrames spare_frames(*this);
	const ScrObjectPtr handler = _error_handler;
	const ScrObjectPtr held = error_value;
	Push(_root_table);
	Push(held);
	ScrObjectPtr ignored;
	Call(handler, 2, _stack_top - 2, ignored, false, false);
	Pop(2);
}

/** Goes to the innermost handler of the run. Without one the run is over: its frames go, and the answer is false. */
bool ScrVM::HandleError(size_t outer_traps, bool raise_error)
{
	constexpr int32_t ERROR_DELAY = 50;
	_shared_state->_account.Delay(ERROR_DELAY);
	const ScrObjectPtr error = _last_error;
	const int32_t old_top = _stack_top;
	const bool notify_all = _shared_state->_notify_all_exceptions;
	if (notify_all) CallErrorHandler(error);

	if (_exception_traps.size() > outer_traps) {
		while (_current_frame->_trap_count == 0) DropFrame();
		const ScrExceptionTrap trap = _exception_traps.back();
		_exception_traps.pop_back();
		_current_frame->_trap_count--;
		_current_frame->_instruction = trap._handler;
		_frame_base = trap._trap_base;
		_stack_top = trap._trap_top;
		Register(trap._error_register) = error;
		ClearStack(old_top);
		return true;
	}

	if (raise_error && !notify_all) CallErrorHandler(error);
	UnwindFrames();
	ClearStack(old_top);
	_last_error = error;
	return false;
}
