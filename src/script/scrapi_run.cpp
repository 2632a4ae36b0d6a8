/**
 * The embedding interface, third part: running, suspending, compiling, and looking at calls in progress.
 *
 * A suspended machine keeps the frames and the arguments of its call on the stack; the host leaves them there until the
 * call is over.
 */
#include <algorithm>

#include "script/scrapi.h"
#include "script/scrclosure.h"
#include "script/scrcompiler.h"
#include "script/scrgenerator.h"
#include "script/scrstack.h"

namespace {

constexpr uint8_t PRECOMPILED_MARK = 0xFA; ///< twice at the start of a precompiled script

/** What the next run may spend; with a negative budget it can't be suspended. */
void SetBudget(ScrVM *v, int32_t budget)
{
	// 0 is a real budget and still allows suspension. A negative one leaves the remaining budget
	// as it is, so a nested run goes on spending what the outer call was given.
	v->_suspend_allowed = budget >= 0;
	if (budget >= 0) v->_ops_budget = budget;
}

bool Resume(ScrVM *v, ScrVM::ExecutionType type, ScrObjectPtr &result, bool raise_error)
{
	// No function and no stack positions are given, because a resumed run goes on with the frames
	// that the machine has kept.
	const bool succeeded = v->Execute({}, -1, -1, -1, result, raise_error, type);
	ScrDone(v);
	return succeeded;
}

/** What is done in the block costs a script nothing, unless one is running. The account counts it from 0. */
class FreeWork {
public:
	explicit FreeWork(const ScrVM *v)
		: is_free(v->_frame_count == 0),
		  account(v->_shared_state->_account),
		  work_before(std::exchange(this->account.work, 0)),
		  delay_before(std::exchange(this->account.delay, 0))
	{
	}
	// With 500 units counted before the block and 80 in it, the account ends at 500 when no script
	// was running and at 580 when one was.
	~FreeWork()
	{
		this->account.work = this->work_before + (this->is_free ? 0 : this->account.work);
		this->account.delay = this->delay_before + (this->is_free ? 0 : this->account.delay);
	}
	// A copy would put the account back a second time when it is destroyed.
	FreeWork(const FreeWork &) = delete;
	FreeWork &operator=(const FreeWork &) = delete;

private:
	// Members are set in the order of declaration: the account has to come before the two counts,
	// whose initialisers read and reset it.
	const bool is_free;
	ScrAccount &account;
	const int64_t work_before;
	const int64_t delay_before;
};

struct SourceBuffer {
	const char *text;
	int32_t position;
	int32_t size;
};

int32_t buf_lexfeed(void *pointer)
{
	SourceBuffer &buffer = *static_cast<SourceBuffer *>(pointer);
	// 0 tells the lexer that the text has ended; a zero byte inside the text looks the same to it.
	if (buffer.position >= buffer.size) return 0;
	// The cast makes bytes from 0x80 upwards negative on every platform, whether plain char is
	// signed there or not: 0xE9 comes out as -23.
	return static_cast<signed char>(buffer.text[buffer.position++]);
}

/** The call at a level, or null. */
const ScrVM::CallInfo *FindFrame(const ScrVM *v, int32_t level)
{
	// Frames are stored from the outermost on, levels count from the innermost: of 3 frames, level
	// 0 is at index 2, level 2 at index 0, and level 3 gives null.
	return level < 0 || level >= v->_frame_count ? nullptr : &v->_frames[v->_frame_count - level - 1];
}

const char *TextOr(const tagScrObject &value, const char *otherwise)
{
	return value.type == SCRT_STRING ? value.String()->Text() : otherwise;
}

} // namespace

/* ---- Running ---- */

int32_t scr_call(ScrVM *v, int32_t arguments, bool push_result, bool raise_error, int32_t budget)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	/* What runs inside another call, or on top of one that waits, has to end first: it spends that call's budget. */
	SetBudget(v, v->_frame_count == 0 ? budget : -1);
	ScrObjectPtr result;
	// With 2 arguments the function is at -3 and `this` at -2. The new frame starts at the first
	// argument, so the arguments are used where they lie.
	const bool succeeded = v->Call(
		v->GetUp(-arguments - 1), arguments, v->_stack_top - arguments, result, raise_error, v->_suspend_allowed);
	// A suspended call still works on its arguments. Otherwise they go, even after a failure,
	// while the function itself stays and the result comes on top of it.
	if (!succeeded || !v->_is_suspended) v->Pop(arguments);
	ScrDone(v);
	if (!succeeded) return SCR_ERROR;
	if (push_result) v->Push(result);
	return SCR_OK;
}

bool scr_resumecatch(ScrVM *v, int32_t budget)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	SetBudget(v, budget);
	ScrObjectPtr ignored;
	// The result of the script is dropped. Whether it has finished or was suspended again is for
	// scr_getvmstate to tell.
	return Resume(v, ScrVM::EXEC_RESUME_BUDGET, ignored, true);
}

bool scr_resumeerror(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// A positive budget keeps the run suspendable, so a script that catches the error doesn't go
	// on without a limit.
	SetBudget(v, 1);
	ScrObjectPtr ignored;
	return Resume(v, ScrVM::EXEC_RESUME_THROW, ignored, true);
}

int32_t scr_suspendvm(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	return v->Suspend();
}

int32_t scr_wakeupvm(ScrVM *v, bool with_value, bool push_result, bool raise_error, bool throw_error)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	if (!v->_is_suspended) return scr_throwerror(v, "cannot resume a vm that is not running any code");
	ScrObjectPtr value;
	if (with_value) {
		value = v->Top();
		v->Pop();
	}
	// The value becomes the result of the host function that suspended the machine, null if none
	// was given. A target of -1 means that the script didn't want the result.
	if (v->_saved_target != -1) v->Register(v->_saved_target) = value;

	SetBudget(v, -1);
	ScrObjectPtr result;
	if (!Resume(v, throw_error ? ScrVM::EXEC_RESUME_THROW : ScrVM::EXEC_RESUME_VM, result, raise_error)) {
		return SCR_ERROR;
	}
	// Once the whole call is over, this clears what scr_call left for the suspended machine. Only
	// the bottom value stays: with a top of 5, 4 are popped.
	if (!v->_is_suspended && v->_frame_count == 0) v->Pop(v->_stack_top - 1);
	if (push_result) v->Push(result);
	return ScrDone(v);
}

int32_t scr_resume(ScrVM *v, bool push_result, bool raise_error)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject generator = v->Top();
	if (generator.type != SCRT_GENERATOR) return scr_throwerror(v, "only generators can be resumed");
	// Makes room for the value above the generator; the result is written over this null. The
	// generator stays on the stack and can be resumed again.
	v->Push({});
	SetBudget(v, -1);
	ScrObjectPtr value;
	const bool succeeded = v->Execute(generator, -1, -1, -1, value, raise_error, ScrVM::EXEC_RESUME_GENERATOR);
	ScrDone(v);
	if (!succeeded) return SCR_ERROR;
	v->Top() = value;
	if (!push_result) v->Pop();
	return ScrDone(v);
}

ScrVMState scr_getvmstate(ScrVM *v)
{
	// Tested first, as a suspended machine still has frames and would otherwise count as running.
	if (v->_is_suspended) return SCR_VMSTATE_SUSPENDED;
	return v->_frame_count != 0 ? SCR_VMSTATE_RUNNING : SCR_VMSTATE_IDLE;
}

bool scr_can_suspend(ScrVM *v) { return v->_native_depth < 3; }

void scr_decreaseops(ScrVM *v, int32_t amount)
{
	// A negative amount can't give budget back. The budget may drop below 0, as from 10 to -15 for
	// a cost of 25, but a charge that would pass the smallest int32_t is left out whole, because
	// signed overflow is undefined.
	if (amount <= 0 || v->_ops_budget < INT32_MIN + amount) return;
	v->_ops_budget -= amount;
}

int32_t scr_collectgarbage(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const int32_t found = v->_shared_state->CollectGarbage(v);
	ScrDone(v);
	return found;
}

/* ---- Compiling ---- */

int32_t scr_compile(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, bool raise_error)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// Declared after the scope, so it is destroyed first and the account has its old counts back
	// when the scope ends.
	const FreeWork free_work(v);
	ScrObjectPtr function;
	if (!Compile(v, feed, pointer, source_name, function, raise_error, v->_shared_state->_debug_info)) {
		ScrDone(v);
		return SCR_ERROR;
	}
	// Compiling yields only a prototype; the closure around it is what scr_call can run. After a
	// failure nothing is pushed.
	v->Push(ScrObjectPtr(ScrClosure::Create(v->_shared_state, function.FunctionProto())));
	return ScrDone(v);
}

int32_t scr_compilebuffer(ScrVM *v, const char *text, int32_t size, const char *source_name, bool raise_error)
{
	// A local is enough, as the text is read before scr_compile returns. The size limits the
	// reading, so the text needs no zero at its end.
	SourceBuffer buffer{text, 0, size};
	return scr_compile(v, buf_lexfeed, &buffer, source_name, raise_error);
}

int32_t scr_readclosure(ScrVM *v, ScrReadFunction read, void *pointer)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	uint8_t mark[2];
	// Reading the mark here moves the stream on, so Load begins right after it, just as
	// scr_writeclosure writes the mark before Save.
	if (read(pointer, mark, sizeof(mark)) != sizeof(mark)) return scr_throwerror(v, "io error");
	if (mark[0] != PRECOMPILED_MARK || mark[1] != PRECOMPILED_MARK) return scr_throwerror(v, "invalid stream");
	const FreeWork free_work(v);
	ScrObjectPtr closure;
	if (!ScrClosure::Load(v, pointer, read, closure)) return SCR_ERROR;
	v->Push(closure);
	return ScrDone(v);
}

int32_t scr_writeclosure(ScrVM *v, ScrWriteFunction write, void *pointer)
{
	tagScrObject closure;
	if (!ScrExpect(v, -1, SCRT_CLOSURE, closure)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	const uint8_t mark[2] = {PRECOMPILED_MARK, PRECOMPILED_MARK};
	if (write(pointer, mark, sizeof(mark)) != sizeof(mark)) return scr_throwerror(v, "io error");
	return closure.Closure()->Save(v, pointer, write) ? SCR_OK : SCR_ERROR;
}

/* ---- Calls in progress ---- */

int32_t scr_stackinfos(ScrVM *v, int32_t level, ScrStackLevel *result)
{
	const ScrVM::CallInfo *frame = FindFrame(v, level);
	if (frame == nullptr) return SCR_ERROR;
	*result = {};
	const tagScrObject &function = frame->_closure;
	// Script functions may come back with null texts, native ones never do and have line -1. For
	// anything else the result stays zeroed, still with SCR_OK.
	if (function.type == SCRT_CLOSURE) {
		const ScrFunctionProto &proto = *function.Closure()->Proto();
		*result = {TextOr(proto.name, nullptr), TextOr(proto.source_name, nullptr), proto.GetLine(frame->_instruction)};
	} else if (function.type == SCRT_NATIVECLOSURE) {
		*result = {TextOr(function.NativeClosure()->name, "unknown"), "NATIVE", -1};
	}
	return SCR_OK;
}

int32_t scr_getfunctioninfo(ScrVM *v, int32_t level, ScrFunctionDesc *result)
{
	const ScrVM::CallInfo *frame = FindFrame(v, level);
	if (frame == nullptr || frame->_closure.type != SCRT_CLOSURE) {
		return scr_throwerror(v, "the object is not a closure");
	}
	// The prototype serves as the identity, so two closures made from the same source function
	// count as one function.
	const ScrFunctionProto *proto = frame->_closure.Closure()->Proto();
	*result = {proto, TextOr(proto->name, "unknown"), TextOr(proto->source_name, "unknown")};
	return SCR_OK;
}

const char *scr_getlocal(ScrVM *v, int32_t level, int32_t n)
{
	const ScrVM::CallInfo *frame = FindFrame(v, level);
	if (frame == nullptr || frame->_closure.type != SCRT_CLOSURE || n < 0) return nullptr;
	const ScrAccountScope scope(v->_shared_state->_account);
	const ScrClosure &closure = *frame->_closure.Closure();
	const ScrFunctionProto &proto = *closure.Proto();
	const int32_t outer_values = static_cast<int32_t>(std::min(closure.outer_values.size(), proto.outer_values.size()));
	// Captured values come first in the numbering: with 2 of them, n = 3 means the local with
	// number 1.
	if (n < outer_values) {
		v->Push(closure.outer_values[n]);
		return TextOr(proto.outer_values[n].name, "");
	}

	// Each frame stores only its distance from the frame before it, so the base is found by
	// walking outwards: from 40 with distances 12 and 8, level 2 starts at 20.
	int32_t stack_base = v->_frame_base;
	for (int32_t inner = 0; inner < level; inner++) stack_base -= FindFrame(v, inner)->_prev_base_offset;
	/* The frame goes on after the instruction that it is at. */
	const int32_t next = static_cast<int32_t>(frame->_instruction - proto.instructions.data());
	// The saved pointer is one past the instruction in progress, hence the step back; a frame that
	// hasn't started yet stays at 0.
	const int32_t instruction = std::max(0, next - 1);
	return proto.GetLocal(v, stack_base, n - outer_values, instruction);
}
