/**
 * The execution loop, and how it enters and leaves the functions of a script.
 *
 * The loop itself holds the control flow and, for what scripts do most, shortcuts: numbers, calls of script functions,
 * slots that an object holds itself. Everything else is done by ScrVM::Perform. Invariant: a shortcut does what Perform
 * would have done.
 */
#include <algorithm>

#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrtable.h"
#include "script/scrvm.h"

namespace {

/** Takes a value out of its place, with its reference. */
inline tagScrObject Take(ScrObjectPtr &source) { return std::exchange<tagScrObject>(source, {}); }

/** Adds the reference that a place to come will own. */
inline tagScrObject Hold(const tagScrObject &value)
{
	// The caller must hand the result to Put or otherwise store it as owned, or the reference is
	// lost.
	if (value.IsRefCounted()) value.RefCounted()->AddReference();
	return value;
}

/** Writes a value that was taken or held. True when that has dropped a reference: the alarm may have gone off. */
inline bool Put(ScrObjectPtr &target, tagScrObject value)
{
	// The new value is in place before the old reference is dropped. Dropping it may destroy an
	// object, and whatever that sets off must not find the old value here.
	const tagScrObject old = target;
	target.type = value.type;
	target.word = value.word;
	if (!old.IsRefCounted()) [[likely]]
		return false;
	old.RefCounted()->RemoveReference();
	return true;
}

// Adds the new reference before the old one goes, so assigning a place to itself can't destroy the
// object in between.
inline bool Assign(ScrObjectPtr &target, const tagScrObject &value) { return Put(target, Hold(value)); }

/** Likewise, for a value that is no object. */
inline bool AssignPlain(ScrObjectPtr &target, tagScrObjectType type, uint32_t word)
{
	// Only an old value with a reference takes the slow way, which releases it. True sends the
	// loop to look at the alarm, as with Put.
	if (target.IsRefCounted()) [[unlikely]] {
		target = tagScrObject{type, word};
		return true;
	}
	target.type = type;
	target.word = word;
	return false;
}

/** Drops what the registers from `first` to before `end` refer to. Numbers stay: nobody reads what wasn't written. */
inline void ClearRegisters(ScrObjectPtr *first, ScrObjectPtr *end)
{
	// Goes from the end in pairs, so that one test covers two registers. With five, it looks at 3
	// and 4, then 1 and 2, and the last line clears 0.
	while (end - first >= 2) {
		end -= 2;
		if (((end[0].type | end[1].type) & SCRT_FLAG_REFCOUNTED) == 0) [[likely]]
			continue;
		end[1].Null();
		end[0].Null();
	}
	if (end != first) first->Null();
}

/** Arithmetic on two integers, as far as it can't fail. */
inline bool Calculate(uint8_t op, uint32_t left, uint32_t right, uint32_t &result)
{
	switch (op) {
		// Unsigned numbers wrap, where signed overflow would be undefined: 2147483647 + 1 gives
		// -2147483648 once the bits are read as signed.
		case '+': result = left + right; return true;
		case '-': result = left - right; return true;
		case '*': result = left * right; return true;
		default: break;
	}
	const int32_t a = static_cast<int32_t>(left), b = static_cast<int32_t>(right);
	// A zero divisor is an error, and -2147483648 / -1 doesn't fit into 32 bits. Both divisors are
	// left to Perform, as is any other operator.
	if (b == 0 || b == -1 || (op != '/' && op != '%')) return false;
	result = static_cast<uint32_t>(op == '/' ? a / b : a % b);
	return true;
}

/** The same for two numbers that aren't both integers. */
inline bool Calculate(uint8_t op, const tagScrObject &left, const tagScrObject &right, uint32_t &result)
{
	// Two floats, or a float and an integer that is converted: 7 / 2.0 gives 3.5. Dividing by zero
	// needs no test, since floating point has infinity and NaN for it. A remainder is left to
	// Perform.
	if (!left.IsNumeric() || !right.IsNumeric()) return false;
	const float a = left.ToFloat(), b = right.ToFloat();
	switch (op) {
		case '+': result = std::bit_cast<uint32_t>(a + b); return true;
		case '-': result = std::bit_cast<uint32_t>(a - b); return true;
		case '*': result = std::bit_cast<uint32_t>(a * b); return true;
		case '/': result = std::bit_cast<uint32_t>(a / b); return true;
		default: return false;
	}
}

inline bool Combine(uint8_t op, uint32_t left, uint32_t right, uint32_t &result)
{
	switch (op) {
		case BW_AND: result = left & right; return true;
		case BW_OR: result = left | right; return true;
		case BW_XOR: result = left ^ right; return true;
		default: return false;
	}
}

/** Compares two integers; false for a comparison that there isn't. */
inline bool Compare(uint8_t code, int32_t left, int32_t right, bool &result)
{
	switch (code) {
		case CMP_LESS: result = left < right; return true;
		case CMP_GREATER: result = left > right; return true;
		case CMP_LESS_EQUAL: result = left <= right; return true;
		case CMP_GREATER_EQUAL: result = left >= right; return true;
		default: return false;
	}
}

/**
 * A member of an instance: its own value, or a method of its class, which it can't replace. None for a static member
 * that holds a weak reference, since it reads as such.
 */
ScrObjectPtr *FindMember(ScrInstance *instance, const tagScrObject &key, bool to_replace)
{
	const ScrClass *instance_class = instance->instance_class;
	if (instance_class == nullptr || instance_class->members == nullptr || key.type != SCRT_STRING) return nullptr;
	const ScrTableNode *node = instance_class->members->Find(key);
	if (node == nullptr) return nullptr;
	// The class's member table doesn't hold the value itself but where it lies: a position among
	// the instance's own values, or one among the methods that all instances share.
	const ScrMemberIndex index(node->value);
	if (index.IsField()) return &instance->Values()[index.Position()];
	ScrObjectPtr &shared = instance->instance_class->methods[index.Position()].value;
	return to_replace || shared.type == SCRT_WEAKREF ? nullptr : &shared;
}

/** Where an object itself holds what it has under a key, or null. */
[[gnu::always_inline]] inline ScrObjectPtr *FindPlace(
	const tagScrObject &object, const tagScrObject &key, bool to_replace)
{
	if (object.type == SCRT_TABLE) {
		// The type is compared first because a string can't be null, which spares the most usual
		// key the second test.
		if (key.type != SCRT_STRING && key.IsNull()) return nullptr;
		ScrTableNode *node = object.Table()->Find(key);
		return node == nullptr ? nullptr : &node->value;
	}
	if (object.type == SCRT_ARRAY && key.type == SCRT_INTEGER) {
		scrvector<ScrObjectPtr> &values = object.Array()->values;
		// As an unsigned number, -1 becomes 4294967295, so one comparison refuses negative indexes
		// along with those that are too large.
		const uint32_t index = static_cast<uint32_t>(key.Integer());
		return index < values.size() ? &values[index] : nullptr;
	}
	return object.type == SCRT_INSTANCE ? FindMember(object.Instance(), key, to_replace) : nullptr;
}

/** A method that all values of an object's type have, where no delegate of its own comes first; else null. */
inline const ScrObjectPtr *FindTypeMethod(
	const ScrSharedState &state, const tagScrObject &object, const tagScrObject &name)
{
	const ScrObjectPtr *methods;
	switch (object.type) {
		case SCRT_STRING: methods = &state._string_default_delegate; break;
		case SCRT_ARRAY: methods = &state._array_default_delegate; break;
		case SCRT_TABLE:
			// A delegate is searched before the methods of the type, so a table that has one is
			// left to Perform.
			if (object.Table()->delegate != nullptr) return nullptr;
			methods = &state._table_default_delegate;
			break;
		default: return nullptr;
	}
	const ScrTableNode *node = name.type == SCRT_STRING ? methods->Table()->Find(name) : nullptr;
	return node == nullptr ? nullptr : &node->value;
}

/** Whether `+` makes a text of two values without asking a script. */
inline bool IsPlainText(const tagScrObject &left, const tagScrObject &right)
{
	// True for "a" + "b", "a" + 1 and 1 + "a". False for 1 + 2, which is arithmetic, and for "a" +
	// null.
	return left.type == SCRT_STRING ? right.type == SCRT_STRING || right.IsNumeric()
									: right.type == SCRT_STRING && left.IsNumeric();
}

} // namespace

/* ---- Script functions ---- */

/** Fills in default values or sets extra arguments aside. The window's count becomes that of the extra arguments. */
bool ScrVM::BindArguments(ScrClosure *closure, int32_t argument_count, int32_t stack_base, VarArgs &varargs)
{
	const ScrFunctionProto &proto = *closure->Proto();
	const int32_t parameters = static_cast<int32_t>(proto.parameters.size());
	const int32_t missing = parameters - argument_count;

	if (missing > 0 && missing <= static_cast<int32_t>(proto.default_params.size())) {
		// Default values belong to the last parameters. With four parameters, two defaults and
		// three arguments, one is missing: `first` is 2 - 1 = 1, and the second default goes into
		// the register behind the three arguments.
		const size_t first = proto.default_params.size() - missing;
		for (int32_t j = 0; j < missing; j++) {
			// A closure may hold fewer values than its prototype has default parameters; those
			// without a value become null.
			const bool has_value = first + j < closure->default_params.size();
			this->_value_stack[stack_base + argument_count + j] =
				has_value ? closure->default_params[first + j] : _null_;
		}
		return true;
	}
	// With two parameters and five arguments, registers 2 to 4 move to the vararg stack and the
	// count becomes 3. The caller has noted the base of the window before they are pushed.
	if (missing < 0 && proto.has_varargs) {
		for (int32_t j = parameters; j < argument_count; j++) {
			this->_vararg_stack.push_back(std::move(this->_value_stack[stack_base + j]));
		}
		varargs.count = -missing;
		return true;
	}
	// Reached with too few arguments for the defaults, or too many without varargs. Nothing has
	// been pushed yet, so there is nothing to undo.
	this->Raise_Error("wrong number of parameters");
	return false;
}

/** Fills the frame of a script function, and makes its registers the current ones. */
inline void ScrVM::EnterFunction(CallInfo &frame, ScrClosure *closure, int32_t target, int32_t stack_base)
{
	const ScrFunctionProto &proto = *closure->Proto();
	// The frame keeps plain pointers into the prototype. They stay valid because the frame also
	// holds the closure.
	frame._instruction = proto.instructions.data();
	frame._literals = proto.literals.data();
	frame._closure = closure;
	this->OpenFrame(frame, target, stack_base, stack_base + proto.stack_size);
}

/** A call that needs no more than a frame, as most do. False when it needs more; nothing has changed then. */
inline bool ScrVM::StartPlainCall(
	const tagScrObject &callee, int32_t target, int32_t argument_count, int32_t stack_base)
{
	// All conditions are tested before anything is written, so that after false OP_CALL can start
	// over the general way.
	if (callee.type != SCRT_CLOSURE) return false;
	ScrClosure *closure = callee.Closure();
	const ScrFunctionProto &proto = *closure->Proto();
	if (argument_count != static_cast<int32_t>(proto.parameters.size()) || proto.is_generator) return false;
	if (!closure->environment.IsNull() || !this->_debug_hook.IsNull()) return false;
	// Neither the frames nor the stack may grow here, as growing can move them. A call that needs
	// that goes the general way.
	if (this->_frame_count == this->_frame_capacity || !this->HasRoom(stack_base, proto.stack_size)) return false;

	const int32_t old_top = this->_stack_top;
	CallInfo &frame = this->_frames[this->_frame_count++];
	this->_current_frame = &frame;
	this->EnterFunction(frame, closure, target, stack_base);
	// The frame's place has been used by earlier calls, and LeaveFunction reads this count, so it
	// has to be reset.
	frame._varargs = {};
	if (old_top >= this->_stack_top) this->ClearStack(old_top);
	return true;
}

bool ScrVM::StartCall(ScrClosure *closure, int32_t target, int32_t argument_count, int32_t stack_base, bool tail_call)
{
	const ScrFunctionProto &proto = *closure->Proto();
	// Room is made first, because binding arguments writes into registers of the new function.
	// Growing may move the stack, so registers are addressed by index from here on.
	if (!this->HasRoom(stack_base, proto.stack_size)) this->GrowStack(2 * proto.stack_size);

	// The base is the size before BindArguments pushes anything, so it marks the first extra
	// argument of this call.
	VarArgs varargs{0, static_cast<int32_t>(this->_vararg_stack.size())};
	if (argument_count != static_cast<int32_t>(proto.parameters.size()) &&
		!this->BindArguments(closure, argument_count, stack_base, varargs)) {
		return false;
	}
	// A closure bound to an environment gets that as its first argument, whatever the caller has
	// passed there.
	if (!closure->environment.IsNull()) this->_value_stack[stack_base] = closure->environment.WeakRef()->target;

	if (tail_call) {
		/* The caller's caller gets the result, at the place that it chose. */
		const CallInfo old = *this->_current_frame;
		this->EnterFunction(*this->_current_frame, closure, old._target, stack_base);
		// EnterFunction has filled the frame as if the present function were the caller. The old
		// values are put back so that returning leads to the original caller, and a generator or
		// root frame stays one.
		this->_current_frame->_generator = old._generator;
		this->_current_frame->_prev_base_offset = old._prev_base_offset;
		this->_current_frame->_prev_top_offset = old._prev_top_offset;
		// Counts the calls that have shared this frame, so that Return can report an end to the
		// debug hook for each of them.
		this->_current_frame->_call_count = old._call_count + 1;
		this->_current_frame->_is_root = old._is_root;
	} else {
		CallInfo *frame = this->PushFrame();
		if (frame == nullptr) {
			// BindArguments may already have pushed extra arguments. Without a frame nobody else
			// would take them away.
			this->PopVarArgs(varargs);
			return false;
		}
		this->EnterFunction(*frame, closure, target, stack_base);
	}
	this->_current_frame->_varargs = varargs;

	// The hook isn't reported to itself, since its own calls would set it off again without end.
	if (!this->_debug_hook.IsNull() && !this->_debug_hook.IsSame(this->_current_frame->_closure))
		this->CallDebugHook('c');
	return true;
}

/** A call in place of the current one, whose frame it takes over. */
bool ScrVM::StartTailCall(int32_t callee_register, int32_t first_argument, int32_t argument_count)
{
	// Holds the callee, because the arguments may overwrite its register below and the frame gives
	// up its old closure.
	const ScrObjectPtr callee = this->Register(callee_register);
	const int32_t old_top = this->_stack_top;
	CallInfo &frame = *this->_current_frame;
	// The frame lives on with another function, so its extra arguments and traps go now, and both
	// counts are set to zero lest they be removed a second time.
	this->PopVarArgs(std::exchange(frame._varargs, {}));
	this->_exception_traps.resize(this->_exception_traps.size() - std::exchange(frame._trap_count, 0));
	// Goes upwards so that no argument is overwritten before it has moved: from register 1, it
	// copies 1 to 0 and then 2 to 1.
	for (int32_t n = 0; n < argument_count; n++) this->Register(n) = this->Register(first_argument + n);
	// The target of -1 goes unused, since a tail call keeps the target that the frame already has.
	if (!this->StartCall(callee.Closure(), -1, argument_count, this->_frame_base, true)) return false;
	this->ClearStack(old_top);
	return true;
}

/** Ends the current frame. True when it was root: the result is then that of the run. */
[[gnu::always_inline]] inline bool ScrVM::LeaveFunction(int32_t argA, int32_t argB, ScrObjectPtr &result)
{
	CallInfo &frame = *this->_current_frame;
	// The registers and their end are worked out before the base and the top go back to the
	// caller's. The end is reached by adding to the first element, as it may lie just behind the
	// last one.
	ScrObjectPtr *const registers = &this->_value_stack[this->_frame_base];
	ScrObjectPtr *const end = &this->_value_stack[0] + this->_stack_top;
	ScrObjectPtr *const value = argA == SCR_NO_REGISTER ? nullptr : registers + argB;
	this->_frame_base -= frame._prev_base_offset;
	this->_stack_top = this->_frame_base + frame._prev_top_offset;
	// Most functions have neither extra arguments nor open traps, so one test of both counts skips
	// the cleaning up.
	if ((frame._varargs.count | frame._trap_count) != 0) [[unlikely]] {
		this->PopVarArgs(frame._varargs);
		this->_exception_traps.resize(this->_exception_traps.size() - frame._trap_count);
	}
	this->_current_frame = --this->_frame_count == 0 ? nullptr : &frame - 1;
	// This may destroy the function along with its instructions. The operands were passed by value
	// for that reason, and the loop has to fetch its next instruction from the caller's frame.
	frame._closure.Null();

	// The result is moved out before the registers are cleared. A target of -1 means that nobody
	// wants it, unless the frame is root.
	if (frame._is_root || frame._target != -1) {
		Put(frame._is_root ? result : this->Register(frame._target), value == nullptr ? tagScrObject() : Take(*value));
	}
	ClearRegisters(registers + 1, end);
	return frame._is_root;
}

bool ScrVM::Return(int32_t argA, int32_t argB, ScrObjectPtr &result)
{
	if (!this->_debug_hook.IsNull() && !this->_debug_hook.IsSame(this->_current_frame->_closure)) {
		// A frame that was taken over by tail calls stands for several calls, so after two of them
		// the hook hears of three returns if the count began at one.
		for (int32_t i = 0; i < this->_current_frame->_call_count; i++) this->CallDebugHook('r');
	}
	return this->LeaveFunction(argA, argB, result);
}

/* ---- The loop ---- */

/* The operands of the instruction in progress. */
#define A next[-1].argA
#define B next[-1].argB
#define C next[-1].argC
#define D next[-1].argD

/* The loop keeps the next instruction, the registers and the budget at hand. Before anything that can raise an error,
 * call or throw, it puts them where others look for them; afterwards it reads them again, since the stack may have
 * moved and another frame may be the current one. */
#define LEAVE() (this->_current_frame->_instruction = next, this->CountSteps(granted - steps))
// Has to follow LEAVE, except at the start of a run: otherwise the steps since the last grant
// would go uncounted and `next` would go back to an older instruction.
#define ENTER()                                                                                                        \
	(next = this->_current_frame->_instruction, r = &this->_value_stack[this->_frame_base],                            \
		steps = granted = this->StepsToGo())

/* On to the next instruction, when nothing can have set off the alarm; otherwise by way of `look_up`. */
#define NEXT()                                                                                                         \
	do {                                                                                                               \
		if (--steps < 0) [[unlikely]]                                                                                  \
			goto exhausted;                                                                                            \
		goto *shortcuts[(next++)->opcode];                                                                             \
	} while (false)

/* Where the code of an instruction begins. */
#define CODE(opcode) code_##opcode:
// Two ampersands before a label take its address, a GNU extension that goes with the computed goto
// in NEXT.
#define SHORTCUT(opcode) std::pair<ScrOpcode, const void *>(opcode, &&code_##opcode)

/** Runs until the root frame returns. The traps above `outer_traps` are those of this run. */
bool ScrVM::Run(size_t outer_traps, ScrObjectPtr &result, bool raise_error)
{
	static const void *shortcuts[256];
	// Labels have addresses only inside their function, so the table is filled by the first run.
	// Opcodes that aren't listed keep the way to `perform`.
	if (shortcuts[0] == nullptr) {
		std::fill(std::begin(shortcuts), std::end(shortcuts), &&perform);
		const std::pair<ScrOpcode, const void *> written[] = {SHORTCUT(OP_LOAD), SHORTCUT(OP_LOAD_INT),
			SHORTCUT(OP_LOAD_FLOAT), SHORTCUT(OP_LOAD_PAIR), SHORTCUT(OP_LOAD_NULLS), SHORTCUT(OP_LOAD_BOOL),
			SHORTCUT(OP_LOAD_OUTER), SHORTCUT(OP_MOVE), SHORTCUT(OP_MOVE_PAIR), SHORTCUT(OP_CLEAR_SCOPE),
			SHORTCUT(OP_JUMP), SHORTCUT(OP_JUMP_IF_TRUE), SHORTCUT(OP_JUMP_IF_FALSE), SHORTCUT(OP_AND), SHORTCUT(OP_OR),
			SHORTCUT(OP_NOT), SHORTCUT(OP_EQ), SHORTCUT(OP_NE), SHORTCUT(OP_COMPARE), SHORTCUT(OP_ARITH),
			SHORTCUT(OP_BITWISE), SHORTCUT(OP_COMPOUND_ARITH_LOCAL), SHORTCUT(OP_INC_LOCAL),
			SHORTCUT(OP_POST_INC_LOCAL), SHORTCUT(OP_GET), SHORTCUT(OP_GET_LITERAL), SHORTCUT(OP_SET),
			SHORTCUT(OP_NEW_SLOT), SHORTCUT(OP_PREP_CALL_LITERAL), SHORTCUT(OP_EXISTS), SHORTCUT(OP_INC),
			SHORTCUT(OP_POST_INC), SHORTCUT(OP_FOREACH), SHORTCUT(OP_CALL), SHORTCUT(OP_TAIL_CALL), SHORTCUT(OP_RETURN),
			SHORTCUT(OP_YIELD)};
		for (const auto &[opcode, shortcut] : written) shortcuts[opcode] = shortcut;
	}

	ScrAccount &account = this->_shared_state->_account;
	const ScrInstruction *next;
	ScrObjectPtr *r;
	int64_t steps, granted; // instructions until the run has to stop, now and when it was last asked
	ENTER();

look_up:
	if (!account.alarm) [[likely]] {
		NEXT();
	}
	// Reset before the reasons are looked at, so an alarm that goes off in the meantime is still
	// seen at the next look_up.
	account.alarm = false;
	LEAVE();
	if (this->_shared_state->HasKept()) {
		this->_saved_target = -1;
		this->_shared_state->ThrowKept();
	}
	if (account.memory_used > account.memory_limit) {
		this->Raise_Error(SCR_ERROR_MEMORY);
		goto failed;
	}
	// Work done outside the loop is charged like instructions. It is set to zero as it is counted,
	// and ENTER then grants what is left.
	this->CountSteps(std::exchange(account.work, 0));
	ENTER();
	NEXT();

exhausted:
	// The next instruction hasn't begun, so its position is what LEAVE stores and a resumed run
	// starts with it. A suspension counts as success and returns true.
	LEAVE();
	if (this->_suspend_allowed) {
		this->NoteSuspension(outer_traps);
		return true;
	}
	this->Raise_Error(SCR_ERROR_STUBBORN_OPS);
	goto failed;

perform:
	// Shortcuts also come here when a case isn't theirs. They must not have changed anything by
	// then, because Perform does the whole instruction from the beginning.
	LEAVE();
	if (!this->Perform(next[-1])) goto failed;
	ENTER();
	goto look_up;

failed_here:
	// For shortcuts that fail before they have called LEAVE. Those that have called it go to
	// `failed`, or their steps would be counted twice.
	LEAVE();
failed:
	// After true the run goes on wherever the current frame now points, so everything is read
	// again. False ends the run with the error.
	if (!this->HandleError(outer_traps, raise_error)) return false;
	ENTER();
	goto look_up;

	/* ---- Loads and moves ---- */

	CODE(OP_LOAD)
	{
		if (Assign(r[A], this->_current_frame->_literals[B])) goto look_up;
		NEXT();
	}
	CODE(OP_LOAD_INT)
	{
		if (AssignPlain(r[A], SCRT_INTEGER, B)) goto look_up;
		NEXT();
	}
	CODE(OP_LOAD_FLOAT)
	{
		// The operand holds the bits of the float and not its value, so no conversion takes place.
		if (AssignPlain(r[A], SCRT_FLOAT, B)) goto look_up;
		NEXT();
	}
	CODE(OP_LOAD_BOOL)
	{
		if (AssignPlain(r[A], SCRT_BOOL, B != 0)) goto look_up;
		NEXT();
	}
	CODE(OP_LOAD_PAIR)
	{
		Assign(r[A], this->_current_frame->_literals[B]);
		Assign(r[C], this->_current_frame->_literals[D]);
		goto look_up;
	}
	CODE(OP_LOAD_NULLS)
	{
		for (int32_t n = 0; n < B; n++) AssignPlain(r[A + n], SCRT_NULL, 0);
		goto look_up;
	}
	CODE(OP_LOAD_OUTER)
	{
		const scrvector<ScrObjectPtr> &values = this->_current_frame->_closure.Closure()->outer_values;
		// A closure may hold fewer captured values than the instruction asks for, and then gives
		// null.
		Assign(r[A], static_cast<size_t>(B) < values.size() ? values[B] : _null_);
		goto look_up;
	}
	CODE(OP_MOVE)
	{
		if (Assign(r[A], r[B])) goto look_up;
		NEXT();
	}
	CODE(OP_MOVE_PAIR)
	{
		Assign(r[A], r[B]);
		// Reads after the first move has written: if D is the same register as A, the new value is
		// passed on.
		Assign(r[C], r[D]);
		goto look_up;
	}
	CODE(OP_CLEAR_SCOPE)
	{
		// Register B + 1 is the last to be cleared and has to be inside the frame. With ten
		// registers B may be 8 at most, which clears up to register 9.
		if (B < this->_stack_top - this->_frame_base - 1) {
			ScrObjectPtr *const first = r + A;
			for (ScrObjectPtr *value = r + B + 1; value >= first; value--) AssignPlain(*value, SCRT_NULL, 0);
		}
		goto look_up;
	}

	/* ---- Conditions ---- */

	CODE(OP_JUMP)
	{
		// `next` already points behind the jump, so a distance of 0 simply goes on. NEXT charges a
		// step here as well, so an endless empty loop uses up its budget.
		next += B;
		NEXT();
	}
	CODE(OP_JUMP_IF_TRUE)
	{
		if (!IsFalse(r[A])) next += B;
		NEXT();
	}
	CODE(OP_JUMP_IF_FALSE)
	{
		if (IsFalse(r[A])) next += B;
		NEXT();
	}
	CODE(OP_AND)
	{
		// A true left side leaves everything to the right side, whose code follows. A false one is
		// itself the result, and the jump skips the right side.
		if (!IsFalse(r[C])) NEXT();
		Assign(r[A], r[C]);
		// Moved last, because the operands are read through `next` and would then be those of
		// another instruction.
		next += B;
		goto look_up;
	}
	CODE(OP_OR)
	{
		if (IsFalse(r[C])) NEXT();
		Assign(r[A], r[C]);
		next += B;
		goto look_up;
	}
	CODE(OP_NOT)
	{
		if (AssignPlain(r[A], SCRT_BOOL, IsFalse(r[B]))) goto look_up;
		NEXT();
	}

	/* ---- Numbers ---- */

	CODE(OP_ARITH)
	{
		const ScrObjectPtr &left = r[C], &right = r[B];
		uint32_t number;
		if (left.type == SCRT_INTEGER && right.type == SCRT_INTEGER) {
			if (!Calculate(D, left.word, right.word, number)) goto perform;
			if (AssignPlain(r[A], SCRT_INTEGER, number)) goto look_up;
			NEXT();
		}
		// Reached when at least one side is no integer; 1 + 2.5 is calculated in floats and gives
		// 3.5. Values that aren't numbers fall through to the texts.
		if (Calculate(D, left, right, number)) {
			if (AssignPlain(r[A], SCRT_FLOAT, number)) goto look_up;
			NEXT();
		}
		if (D != '+' || !IsPlainText(left, right)) goto perform;
		// Built apart from the registers, since the target may be one of the two operands.
		ScrObjectPtr text;
		if (!this->StringCat(left, right, text)) goto failed_here;
		r[A] = std::move(text);
		goto look_up;
	}
	CODE(OP_COMPOUND_ARITH_LOCAL)
	{
		ScrObjectPtr &local = r[B];
		const ScrObjectPtr &value = r[C];
		uint32_t number;
		if (local.type == SCRT_INTEGER && value.type == SCRT_INTEGER) {
			if (!Calculate(D, local.word, value.word, number)) goto perform;
			local.word = number;
			if (AssignPlain(r[A], SCRT_INTEGER, number)) goto look_up;
			NEXT();
		}
		if (D != '+' || !IsPlainText(local, value)) goto perform;
		ScrObjectPtr text;
		if (!this->StringCat(local, value, text)) goto failed_here;
		// Both the local variable and the target get the text, as the value of a compound
		// assignment is that of its variable.
		r[A] = text;
		r[B] = std::move(text);
		goto look_up;
	}
	CODE(OP_INC_LOCAL)
	{
		ScrObjectPtr &local = r[B];
		if (local.type != SCRT_INTEGER) goto perform;
		// The operand is a signed step in a byte, which lets one instruction count up and down:
		// 255 means -1, and 5 becomes 4. Adding as unsigned wraps at the ends of the range.
		const uint32_t number = static_cast<uint32_t>(local.word) + static_cast<int8_t>(D);
		local.word = number;
		if (AssignPlain(r[A], SCRT_INTEGER, number)) goto look_up;
		NEXT();
	}
	CODE(OP_POST_INC_LOCAL)
	{
		ScrObjectPtr &local = r[B];
		if (local.type != SCRT_INTEGER) goto perform;
		const uint32_t number = static_cast<uint32_t>(local.word);
		local.word = number + static_cast<int8_t>(D);
		// The target gets the number from before the step: a local 5 becomes 6 and the result is
		// 5. Should both be the same register, the old number remains, since it is written last.
		if (AssignPlain(r[A], SCRT_INTEGER, number)) goto look_up;
		NEXT();
	}
	CODE(OP_COMPARE)
	{
		const ScrObjectPtr &left = r[C], &right = r[B];
		bool is_true;
		if (left.type != SCRT_INTEGER || right.type != SCRT_INTEGER) goto perform;
		if (!Compare(D, left.Integer(), right.Integer(), is_true)) goto perform;
		if (AssignPlain(r[A], SCRT_BOOL, is_true)) goto look_up;
		NEXT();
	}
	CODE(OP_EQ)
	{
		const ScrObjectPtr &left = r[C], &right = D != 0 ? this->_current_frame->_literals[B] : r[B];
		// An integer and a float can be equal though their types differ, so that comparison is
		// left to Perform. With D set, B is the index of a literal and not a register.
		if (left.type != right.type && left.IsNumeric() && right.IsNumeric()) goto perform;
		if (AssignPlain(r[A], SCRT_BOOL, left.IsSame(right))) goto look_up;
		NEXT();
	}
	CODE(OP_NE)
	{
		const ScrObjectPtr &left = r[C], &right = D != 0 ? this->_current_frame->_literals[B] : r[B];
		if (left.type != right.type && left.IsNumeric() && right.IsNumeric()) goto perform;
		if (AssignPlain(r[A], SCRT_BOOL, !left.IsSame(right))) goto look_up;
		NEXT();
	}

	CODE(OP_BITWISE)
	{
		const ScrObjectPtr &left = r[C], &right = r[B];
		uint32_t bits;
		if (left.type != SCRT_INTEGER || right.type != SCRT_INTEGER) goto perform;
		if (!Combine(D, left.word, right.word, bits)) goto perform;
		if (AssignPlain(r[A], SCRT_INTEGER, bits)) goto look_up;
		NEXT();
	}

	/* ---- Slots ---- */

	CODE(OP_GET)
	{
		const ScrObjectPtr *found = FindPlace(r[B], r[C], false);
		// A slot that the object doesn't hold itself may still come from elsewhere or be an error,
		// which Perform finds out.
		if (found == nullptr) goto perform;
		Assign(r[A], ScrRealValue(*found));
		goto look_up;
	}
	CODE(OP_GET_LITERAL)
	{
		const ScrObjectPtr *found = FindPlace(r[C], this->_current_frame->_literals[B], false);
		if (found == nullptr) goto perform;
		Assign(r[A], ScrRealValue(*found));
		goto look_up;
	}
	CODE(OP_SET)
	{
		// Asks for a place to replace, so a method that the instance shares with its class isn't
		// found and can't be overwritten for all other instances.
		ScrObjectPtr *place = FindPlace(r[B], r[C], true);
		if (place == nullptr) goto perform;
		Assign(*place, r[D]);
		if (A != D) Assign(r[A], r[D]);
		goto look_up;
	}
	CODE(OP_NEW_SLOT)
	{
		const ScrObjectPtr &object = r[B];
		if (object.type != SCRT_TABLE || r[C].IsNull() || object.Table()->delegate != nullptr) goto perform;
		// Fails when the table can't grow, and the number of used slots then chooses the message.
		if (!object.Table()->NewSlot(r[C], r[D])) {
			this->Raise_GrowthError(object.Table()->CountUsed());
			goto failed_here;
		}
		if (A != D) Assign(r[A], r[D]);
		goto look_up;
	}
	CODE(OP_EXISTS)
	{
		const ScrObjectPtr &object = r[B];
		if (object.type != SCRT_TABLE || r[C].IsNull() || object.Table()->delegate != nullptr) goto perform;
		AssignPlain(r[A], SCRT_BOOL, object.Table()->Find(r[C]) != nullptr);
		goto look_up;
	}
	CODE(OP_INC)
	{
		ScrObjectPtr *place = FindPlace(r[B], r[C], true);
		if (place == nullptr || place->type != SCRT_INTEGER) goto perform;
		if (account.alarm) [[unlikely]]
			FindPlace(r[B], r[C], true); // reading and writing: a long search counts twice
		const uint32_t number = static_cast<uint32_t>(place->word) + static_cast<int8_t>(D);
		place->word = number;
		AssignPlain(r[A], SCRT_INTEGER, number);
		goto look_up;
	}
	CODE(OP_POST_INC)
	{
		ScrObjectPtr *place = FindPlace(r[B], r[C], true);
		if (place == nullptr || place->type != SCRT_INTEGER) goto perform;
		if (account.alarm) [[unlikely]]
			FindPlace(r[B], r[C], true);
		const uint32_t number = static_cast<uint32_t>(place->word);
		place->word = number + static_cast<int8_t>(D);
		AssignPlain(r[A], SCRT_INTEGER, number);
		goto look_up;
	}
	CODE(OP_FOREACH)
	{
		const ScrObjectPtr &container = r[A];
		ScrObjectPtr &key = r[C], &value = r[C + 1], &state = r[C + 2];
		if (container.type == SCRT_ARRAY) {
			const scrvector<ScrObjectPtr> &values = container.Array()->values;
			// The index is compared with the present size on each turn, so an array that shrinks
			// inside the loop just ends it early.
			const uint32_t index = static_cast<uint32_t>(TranslateIndex(state));
			if (index >= values.size()) {
				next += B;
				NEXT();
			}
			AssignPlain(key, SCRT_INTEGER, index);
			Assign(value, ScrRealValue(values[index]));
			// The state holds the index for the next turn. With two elements, state 1 gives key 1
			// and leaves 2, and the next turn ends the loop.
			AssignPlain(state, SCRT_INTEGER, index + 1);
			// An element skips the instruction behind this one, while the end of the container
			// takes the distance in B.
			next++;
			goto look_up;
		}
		if (container.type != SCRT_TABLE) goto perform;
		// Fills in the key and the value itself and returns the position to go on from, or -1 when
		// no slot is left.
		const int32_t position = container.Table()->Next(false, state, key, value);
		if (position != -1) AssignPlain(state, SCRT_INTEGER, position);
		next += position != -1 ? 1 : B;
		goto look_up;
	}

	/* ---- Functions ---- */

	CODE(OP_PREP_CALL_LITERAL)
	{
		const ScrObjectPtr &object = r[C];
		const ScrObjectPtr &name = this->_current_frame->_literals[B];
		// What the object itself holds under the name comes before the methods of its type. A
		// string has no slots of its own, so that search is left out.
		const ScrObjectPtr *found = object.type == SCRT_STRING ? nullptr : FindPlace(object, name, false);
		if (found == nullptr) found = FindTypeMethod(*this->_shared_state, object, name);
		if (found == nullptr) goto perform;
		const tagScrObject function = Hold(ScrRealValue(*found)); // the next line may drop the last other reference
		// The object goes to its place as the first argument before A is written, because A may be
		// the register that it lies in.
		Assign(r[D], object);
		Put(r[A], function);
		goto look_up;
	}
	CODE(OP_TAIL_CALL)
	{
		// Only a plain script function can take over the frame. For anything else the code runs on
		// into OP_CALL, which reads the operands in the same way.
		if (r[B].type == SCRT_CLOSURE && !r[B].Closure()->Proto()->is_generator) {
			LEAVE();
			if (!this->StartTailCall(B, C, D)) goto failed;
			ENTER();
			goto look_up;
		}
	}
	CODE(OP_CALL)
	{
		// Stored while the caller's frame is still the current one, since that is where the caller
		// goes on after the return. The budget simply runs on through a plain call, so no steps
		// are counted yet.
		this->_current_frame->_instruction = next;
		if (this->StartPlainCall(r[B], A, D, this->_frame_base + C)) {
			next = this->_current_frame->_instruction;
			r = &this->_value_stack[this->_frame_base];
			goto look_up; // the new frame may have covered old values
		}
		LEAVE();
		const ScrObjectPtr &callee = r[B];
		switch (callee.type == SCRT_NATIVECLOSURE
					? this->CallNativeValue(callee.NativeClosure(), A, D, this->_frame_base + C)
					: this->CallValue(callee, A, D, this->_frame_base + C)) {
			case CallOutcome::FAILED: goto failed;
			case CallOutcome::CONTINUES: break;
			case CallOutcome::SUSPENDS:
				this->NoteSuspension(outer_traps);
				// The value for the host waits in _temp_value while the run is suspended, and
				// becomes the result of this run.
				result = std::move(this->_temp_value);
				return true;
		}
		ENTER();
		goto look_up;
	}
	CODE(OP_RETURN)
	{
		if (this->_current_frame->_generator == nullptr && this->_debug_hook.IsNull()) {
			if (this->LeaveFunction(A, B, result)) {
				// Leaving the frame by hand: LEAVE would write to the current frame, which is
				// another one by now or none.
				this->CountSteps(granted - steps);
				return true;
			}
			next = this->_current_frame->_instruction;
			r = &this->_value_stack[this->_frame_base];
			goto look_up;
		}
		LEAVE();
		if (this->_current_frame->_generator != nullptr) this->_current_frame->_generator->Kill();
		if (this->Return(A, B, result)) return true;
		ENTER();
		goto look_up;
	}
	CODE(OP_YIELD)
	{
		LEAVE();
		if (this->_current_frame->_generator == nullptr) {
			this->Raise_Error(
				"trying to yield a '%s',only genenerator can be yielded", GetTypeName(this->_current_frame->_closure));
			goto failed;
		}
		const uint8_t no_value = A;
		const int32_t value_register = B;
		// The value waits in _temp_value while Yield works, and goes back into its register
		// because Return takes the result from there.
		if (no_value != SCR_NO_REGISTER) this->_temp_value = r[value_register];
		if (!this->_current_frame->_generator->Yield(this)) goto failed;
		if (no_value != SCR_NO_REGISTER) r[value_register] = std::move(this->_temp_value);
		// To the caller a yield looks like a return: the frame ends and the value goes to its
		// target.
		if (this->Return(no_value, value_register, result)) return true;
		ENTER();
		goto look_up;
	}
}

#undef A
#undef B
#undef C
#undef D
#undef LEAVE
#undef ENTER
#undef NEXT
#undef CODE
#undef SHORTCUT
