/**
 * The virtual machine: one thread of script code with its registers, call frames and exception traps.
 *
 * The frames lie back to back on one value stack; R[n] of the running function is the slot `_frame_base` + n.
 * Invariant: between two instructions, and inside a call of a host function, everything that is needed to go on later
 * lies in the members below, so a run can be left there and resumed. Whatever pushes or calls may move the stack: keep
 * slot numbers across it, not references. Operands are therefore passed as plain values, which their caller keeps
 * alive, and a result never goes straight to a slot.
 */
#pragma once

#include <initializer_list>

#include "base/log.h"
#include "script/scropcodes.h"
#include "script/scrstate.h"

/** What a host function returns to suspend its virtual machine. */
constexpr int32_t SCR_SUSPEND = -666;

/** A float as `%g` shows it with so many digits, the same on every machine. */
std::string_view ScrFormatFloat(char (&buffer)[64], float value, int32_t precision);

/** An active `try`. */
struct ScrExceptionTrap {
	int32_t _trap_base = 0; ///< stack base to restore
	int32_t _trap_top = 0;  ///< stack top to restore
	const ScrInstruction *_handler = nullptr;
	int32_t _error_register = 0;
};

class ScrVM final : public ScrCollectable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_THREAD;

	/** How a run of the execution loop starts. */
	enum ExecutionType {
		EXEC_CALL = 0, ///< call a closure with the arguments on the stack
		EXEC_RESUME_GENERATOR = 1,
		EXEC_RESUME_VM = 2,     ///< go on after a host function that suspended
		EXEC_RESUME_THROW = 3,  ///< the same, throwing the last error at once
		EXEC_RESUME_BUDGET = 4, ///< go on after any suspension
	};

	/** A frame's extra arguments on `_vararg_stack`. */
	struct VarArgs {
		int32_t count = 0;
		int32_t base = 0;
	};

	/** What a call instruction leads to. */
	enum class CallOutcome {
		FAILED,
		CONTINUES, ///< in the frame that is now the current one
		SUSPENDS,
	};

	struct CallInfo {
		const ScrInstruction *_instruction = nullptr; ///< the next one; null for a host function
		const ScrObjectPtr *_literals = nullptr;
		ScrObjectPtr _closure;
		ScrGenerator *_generator = nullptr; ///< whose body runs here, without a reference
		int32_t _trap_count = 0;            ///< active traps of this frame
		int32_t _prev_base_offset = 0;      ///< this frame's base minus the caller's
		int32_t _prev_top_offset = 0;       ///< the caller's top minus the caller's base
		int32_t _target = -1;               ///< the caller's register for the result; -1 drops it
		int32_t _call_count = 0;            ///< 1, and 1 more for every tail call
		bool _is_root = false;              ///< returning from here ends the run
		VarArgs _varargs;
	};

	static ScrVM *Create(ScrSharedState *shared_state);
	explicit ScrVM(ScrSharedState *shared_state);
	~ScrVM() override;
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	/** A friend lends its root table, error handler and debug hook. */
	bool Init(ScrVM *friend_vm, int32_t stack_size);

	/* The value stack. Slots from the top on hold nothing that counts, but may keep an old value for a while. */
	void Push(const tagScrObject &value)
	{
		if (this->_stack_top == this->StackSize()) [[unlikely]] {
			this->PushOnFullStack(value);
		} else {
			this->_value_stack[this->_stack_top++] = value;
		}
	}
	void Pop() { this->_value_stack[--this->_stack_top].Null(); }
	void Pop(int32_t n)
	{
		while (n-- > 0) this->Pop();
	}
	ScrObjectPtr &PopGet() { return this->_value_stack[--this->_stack_top]; }
	ScrObjectPtr &Top() { return this->_value_stack[this->_stack_top - 1]; }
	ScrObjectPtr &GetUp(int32_t n) { return this->_value_stack[this->_stack_top + n]; } ///< n below 0
	ScrObjectPtr &GetAt(int32_t slot) { return this->_value_stack[slot]; }
	ScrObjectPtr &Register(int32_t n) { return this->_value_stack[this->_frame_base + n]; }
	int32_t StackSize() const { return static_cast<int32_t>(this->_value_stack.size()); }
	void GrowStack(int32_t slots) { this->_value_stack.resize(this->_value_stack.size() + slots); }
	void Remove(int32_t n);
	void ClearStack(int32_t last); ///< nulls the slots from `last` down to the top
	void PopVarArgs(const VarArgs &window);

	/** Whether the stack holds a function's registers, and some more for the calls that it makes. */
	bool HasRoom(int32_t stack_base, int32_t registers) const
	{
		return stack_base + 3 * registers <= this->StackSize();
	}

	/* Call frames. */

	/** A new current frame, still to be filled; null after an error: too many nested calls. */
	CallInfo *PushFrame()
	{
		if (this->_frame_count == this->_frame_capacity && !this->GrowCallStack()) return nullptr;
		return this->_current_frame = &this->_frames[this->_frame_count++];
	}
	/** Fills in what all frames have, and makes the frame's registers the current ones. */
	void OpenFrame(CallInfo &frame, int32_t target, int32_t stack_base, int32_t stack_top)
	{
		frame._generator = nullptr;
		frame._trap_count = 0;
		frame._prev_base_offset = stack_base - this->_frame_base;
		frame._prev_top_offset = this->_stack_top - this->_frame_base;
		frame._target = target;
		frame._call_count = 1;
		frame._is_root = false;
		this->_frame_base = stack_base;
		this->_stack_top = stack_top;
	}
	void PopFrame()
	{
		const ScrObjectPtr closure = std::move(this->_frames[--this->_frame_count]._closure);
		this->_current_frame = this->_frame_count == 0 ? nullptr : &this->_frames[this->_frame_count - 1];
	}
	bool GrowCallStack();
	void DropFrame();    ///< pops a frame that won't return, with its extra arguments and traps; ends its generator
	void UnwindFrames(); ///< drops the frames of the latest run and goes back to the registers below them

	/* Running (the budget, suspension and errors). */

	/**
	 * Runs until the frame it starts with returns, an error that it doesn't catch, or a suspension.
	 * False after an error, which is then the last error.
	 */
	bool Execute(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result,
		bool raise_error, ExecutionType type = EXEC_CALL);
	int32_t Suspend();
	/**
	 * Takes instructions from the budget. False after an error: too many have gone by without a chance to suspend.
	 * For host functions whose work grows with what scripts give them.
	 */
	bool Spend(int32_t instructions);
	void CallErrorHandler(tagScrObject error_value);

	/* Calls. An argument count includes `this`, the first argument, which lies at the stack base of the call. */
	bool StartCall(ScrClosure *closure, int32_t target, int32_t argument_count, int32_t stack_base, bool tail_call);
	bool Return(int32_t argA, int32_t argB, ScrObjectPtr &result); ///< true when the frame was root
	bool CallNative(
		ScrNativeClosure *closure, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result, bool &suspend);
	bool Call(tagScrObject callee, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result, bool raise_error,
		bool can_suspend);
	/** Pops the arguments in every case; false when there is no such metamethod or it failed. */
	bool CallMetaMethod(ScrDelegable *object, ScrMetaMethod metamethod, int32_t argument_count, ScrObjectPtr &result);
	/** Pushes the arguments first. False also for an object without a delegate. */
	bool CallMetaMethod(ScrDelegable *object, ScrMetaMethod metamethod, std::initializer_list<tagScrObject> arguments,
		ScrObjectPtr &result);
	bool CreateClassInstance(ScrClass *instance_class, ScrObjectPtr &instance, ScrObjectPtr &constructor);
	void CallDebugHook(int32_t event, int32_t line = 0);

	/* Operations on values. False after an error, or, for lookups, when there is nothing of that name. */
	static bool IsFalse(const tagScrObject &value)
	{
		return value.word == 0 || (value.type == SCRT_FLOAT && value.Float() == 0.0f);
	}
	bool Get(tagScrObject object, tagScrObject key, ScrObjectPtr &result, bool raw, bool root_fallback);
	bool FallBackGet(tagScrObject object, tagScrObject key, ScrObjectPtr &result, bool raw);
	bool Set(tagScrObject object, tagScrObject key, tagScrObject value, bool root_fallback);
	bool NewSlot(tagScrObject object, tagScrObject key, tagScrObject value, bool is_static);
	bool DeleteSlot(tagScrObject object, tagScrObject key, ScrObjectPtr &result);
	bool Clone(tagScrObject object, ScrObjectPtr &result);
	bool TypeOf(tagScrObject object, ScrObjectPtr &result);
	void ToString(tagScrObject object, ScrObjectPtr &result);
	bool StringCat(tagScrObject left, tagScrObject right, ScrObjectPtr &result);
	bool ObjCmp(tagScrObject left, tagScrObject right, int32_t &result);
	bool IsEqual(tagScrObject left, tagScrObject right, bool &result);
	bool CMP_OP(CmpOP code, tagScrObject left, tagScrObject right, ScrObjectPtr &result);
	bool ARITH_OP(char op, ScrObjectPtr &result, tagScrObject left, tagScrObject right);
	bool ArithMetaMethod(char op, tagScrObject left, tagScrObject right, ScrObjectPtr &result);
	bool BW_OP(ScrBitwiseOp op, ScrObjectPtr &result, tagScrObject left, tagScrObject right);
	bool NEG_OP(ScrObjectPtr &result, tagScrObject operand);
	/* These two take the numbers of registers. */
	bool LOCAL_INC(char op, int32_t target, int32_t local, tagScrObject increment);
	bool PLOCAL_INC(char op, int32_t target, int32_t local, tagScrObject increment);
	bool DerefInc(
		char op, ScrObjectPtr &target, tagScrObject object, tagScrObject key, tagScrObject increment, bool postfix);
	bool CLOSURE_OP(ScrObjectPtr &target, ScrFunctionProto *function);
	bool CLASS_OP(ScrObjectPtr &target, int32_t base_register, int32_t attributes_register);
	/**
	 * `jump` becomes 1 when there is a next element, `exit` at the end, and 0 when a generator runs: its frame is then
	 * the current one, and what it yields goes to the register after `key_register`.
	 */
	bool FOREACH_OP(tagScrObject container, ScrObjectPtr &key, ScrObjectPtr &value, ScrObjectPtr &state,
		int32_t key_register, int32_t exit, int32_t &jump);
	bool GETPARENT_OP(tagScrObject object, ScrObjectPtr &result);
	bool DELEGATE_OP(ScrObjectPtr &result, tagScrObject table, tagScrObject delegate);
	bool GETVARGV_OP(ScrObjectPtr &result, tagScrObject index, const CallInfo &frame);

	/* Errors: they set the last error, and the caller then fails. */
	void Raise_Error(const char *format, ...) PRINTF_LIKE(2, 3);
	void Raise_Error(const tagScrObject &error_value);
	void Raise_IdxError(const tagScrObject &key);
	void Raise_CompareError(const tagScrObject &left, const tagScrObject &right);
	void Raise_ParamTypeError(int32_t parameter, int32_t type_mask, uint32_t type);
	/** When an array or table with so many elements refuses to grow. */
	void Raise_GrowthError(int32_t elements);
	ScrObjectPtr PrintObjVal(const tagScrObject &value);

	scrvector<ScrObjectPtr> _value_stack;
	scrvector<ScrObjectPtr> _vararg_stack; ///< frame after frame
	int32_t _stack_top = 0;                ///< the first free slot
	int32_t _frame_base = 0;
	ScrObjectPtr _root_table;
	ScrObjectPtr _last_error;
	ScrObjectPtr _error_handler;
	ScrObjectPtr _debug_hook;
	ScrObjectPtr _temp_value; ///< scratch value of the execution loop
	CallInfo *_frames = nullptr;
	int32_t _frame_count = 0;
	int32_t _frame_capacity = 0;
	int32_t _frame_limit = SCR_MAX_CALL_FRAMES;
	scrvector<CallInfo> _frame_storage;
	scrvector<ScrExceptionTrap> _exception_traps; ///< of all frames, the innermost last
	CallInfo *_current_frame = nullptr;
	void *_foreign_pointer = nullptr; ///< the host's
	int32_t _native_depth = 0;        ///< runs and host functions in progress

	bool _is_suspended = false;
	bool _saved_root = false;
	int32_t _saved_target =
		-1; ///< register for the result of the host function that suspended; -1: nobody waits for it
	int32_t _saved_traps = 0;
	VarArgs _saved_varargs;
	bool _suspend_allowed = false; ///< when the budget runs out
	int64_t _ops_budget = 0;       ///< instructions left; goes on falling where the machine can't be suspended
	int64_t _stubborn_ops = 0;     ///< instructions since the script could last have been suspended

private:
	void PushOnFullStack(tagScrObject value);
	bool Join(std::string_view first, std::string_view second, ScrObjectPtr &result);
	std::string_view TextOf(const tagScrObject &value, char (&buffer)[64], ScrObjectPtr &told);
	bool StartRun(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base, ExecutionType type);
	bool Run(size_t outer_traps, ScrObjectPtr &result, bool raise_error);
	bool HandleError(size_t outer_traps, bool raise_error);
	void NoteSuspension(size_t outer_traps);
	/** How many instructions the run may execute before it has to stop. */
	int64_t StepsToGo() const
	{
		return this->_suspend_allowed ? this->_ops_budget - 1 : SCR_MAX_STUBBORN_OPS - this->_stubborn_ops;
	}
	void CountSteps(int64_t steps)
	{
		this->_ops_budget -= steps;
		steps += std::exchange(this->_shared_state->_account.delay, 0);
		this->_stubborn_ops = this->_suspend_allowed ? 0 : this->_stubborn_ops + steps;
	}
	bool Perform(const ScrInstruction &i);
	bool PrepareCall(tagScrObject object, tagScrObject key, int32_t function_register, int32_t this_register);
	bool NewMember(const ScrInstruction &i);
	bool StepThrough(const ScrInstruction &i);

	bool BindArguments(ScrClosure *closure, int32_t argument_count, int32_t stack_base, VarArgs &varargs);
	void EnterFunction(CallInfo &frame, ScrClosure *closure, int32_t target, int32_t stack_base);
	bool StartPlainCall(const tagScrObject &callee, int32_t target, int32_t argument_count, int32_t stack_base);
	bool LeaveFunction(int32_t argA, int32_t argB, ScrObjectPtr &result);
	bool StartTailCall(int32_t callee_register, int32_t first_argument, int32_t argument_count);
	ScrObjectPtr StartGenerator(ScrClosure *closure);
	bool CallClass(
		ScrClass *called, int32_t argument_count, int32_t stack_base, ScrObjectPtr &result, bool raise_error);
	bool PrepareNativeCall(const ScrNativeClosure &closure, int32_t argument_count, int32_t stack_base);
	CallOutcome CallNativeValue(ScrNativeClosure *callee, int32_t target, int32_t argument_count, int32_t stack_base);
	CallOutcome CallValue(tagScrObject callee, int32_t target, int32_t argument_count, int32_t stack_base);
};
