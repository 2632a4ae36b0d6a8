/**
 * The execution loop: runs instructions until the function that it began with returns, fails or is suspended.
 *
 * The loop keeps the next instruction and the registers at hand. Invariant: before anything that can raise an error,
 * call or throw, the frame is told the next instruction (`leave`), and afterwards both are read again (`enter`), since
 * the stack may have moved and another frame may be the current one.
 */
#include <algorithm>

#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrtable.h"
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

/** Writes a number or bool: most registers hold nothing that would have to be released. */
inline void SetPlain(ScrObjectPtr &target, const tagScrObject &value)
{
	if (target.IsRefCounted()) [[unlikely]] {
		target = value;
	} else {
		target.type = value.type;
		target.word = value.word;
	}
}

/** Arithmetic on two integers, as far as it can't fail. */
inline bool Calculate(uint8_t op, int32_t left, int32_t right, int32_t &result)
{
	const uint32_t a = static_cast<uint32_t>(left);
	const uint32_t b = static_cast<uint32_t>(right);
	switch (op) {
		case '+': result = static_cast<int32_t>(a + b); return true;
		case '-': result = static_cast<int32_t>(a - b); return true;
		case '*': result = static_cast<int32_t>(a * b); return true;
		default: return false;
	}
}

inline bool Compare(uint8_t code, int32_t left, int32_t right)
{
	switch (code) {
		case CMP_LESS: return left < right;
		case CMP_GREATER: return left > right;
		case CMP_LESS_EQUAL: return left <= right;
		default: return left >= right;
	}
}

/** What an object holds under a key without asking anybody else, or null. */
inline const tagScrObject *FindOwn(const tagScrObject &object, const tagScrObject &key)
{
	if (object.type == SCRT_TABLE) {
		if (key.IsNull()) return nullptr;
		const ScrTableNode *node = object.Table()->Find(key);
		return node == nullptr ? nullptr : &ScrRealValue(node->value);
	}
	if (object.type == SCRT_ARRAY && key.type == SCRT_INTEGER) {
		const scrvector<ScrObjectPtr> &values = object.Array()->_values;
		const uint32_t index = static_cast<uint32_t>(key.Integer());
		return index < values.size() ? &ScrRealValue(values[index]) : nullptr;
	}
	return nullptr;
}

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
	if (_native_depth == 1) _stubborn_ops = 0;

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

bool ScrVM::SpendInstruction()
{
	if (_ops_budget > INT32_MIN) _ops_budget--;
	if (_ops_budget >= 1 || ++_stubborn_ops <= SCR_MAX_STUBBORN_OPS) return true;
	Raise_Error(SCR_ERROR_STUBBORN_OPS);
	return false;
}

void ScrVM::CallErrorHandler(tagScrObject error_value)
{
	if (_error_handler.IsNull()) return;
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

/** Runs until the root frame returns. The traps above `outer_traps` are those of this run. */
bool ScrVM::Run(size_t outer_traps, ScrObjectPtr &result, bool raise_error)
{
	ScrAccount &account = _shared_state->_account;
	const ScrInstruction *next;
	ScrObjectPtr *r;
	const auto enter = [&] {
		next = _current_frame->_instruction;
		r = &_value_stack[_frame_base];
	};
	const auto leave = [&] { _current_frame->_instruction = next; };

	enter();
	for (;;) {
		if (account.alarm) [[unlikely]] {
			account.alarm = false;
			leave();
			if (_shared_state->HasKept()) {
				_saved_target = -1;
				_shared_state->ThrowKept();
			}
			if (account.memory_used > SCR_MAX_MEMORY) {
				Raise_Error(SCR_ERROR_MEMORY);
				goto failed;
			}
		}
		if (_ops_budget > 1) [[likely]] {
			_ops_budget--;
		} else {
			leave();
			if (_suspend_allowed) {
				_ops_budget = std::max(_ops_budget, INT32_MIN + 1) - 1;
				NoteSuspension(outer_traps);
				return true;
			}
			if (!SpendInstruction()) goto failed;
		}

		{
			const ScrInstruction &i = *next++;
			switch (i.opcode) {
					/* ---- Loads and moves ---- */

				case OP_LOAD: r[i.argA] = _current_frame->_literals[i.argB]; continue;
				case OP_LOAD_INT: SetPlain(r[i.argA], tagScrObject::Of(i.argB)); continue;
				case OP_LOAD_FLOAT: SetPlain(r[i.argA], {SCRT_FLOAT, static_cast<uint32_t>(i.argB)}); continue;
				case OP_LOAD_PAIR:
					r[i.argA] = _current_frame->_literals[i.argB];
					r[i.argC] = _current_frame->_literals[i.argD];
					continue;
				case OP_MOVE: r[i.argA] = r[i.argB]; continue;
				case OP_MOVE_PAIR:
					r[i.argA] = r[i.argB];
					r[i.argC] = r[i.argD];
					continue;
				case OP_LOAD_NULLS:
					for (int32_t n = 0; n < i.argB; n++) SetPlain(r[i.argA + n], {});
					continue;
				case OP_LOAD_ROOT: r[i.argA] = _root_table; continue;
				case OP_LOAD_BOOL: SetPlain(r[i.argA], tagScrObject::Of(i.argB != 0)); continue;
				case OP_LOAD_OUTER: {
					const scrvector<ScrObjectPtr> &values = _current_frame->_closure.Closure()->_outer_values;
					r[i.argA] = static_cast<size_t>(i.argB) < values.size() ? values[i.argB] : _null_;
					continue;
				}
				case OP_VARARG_COUNT: SetPlain(r[i.argA], tagScrObject::Of(_current_frame->_varargs.count)); continue;
				case OP_GET_VARARG:
					leave();
					if (!GETVARGV_OP(_temp_value, r[i.argB], *_current_frame)) goto failed;
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_CLEAR_SCOPE:
					if (i.argB >= _stack_top - _frame_base - 1) continue;
					for (int32_t n = i.argB + 1; n >= i.argA; n--) SetPlain(r[n], {});
					continue;

					/* ---- Calls and returns ---- */

				case OP_PREP_CALL:
				case OP_PREP_CALL_LITERAL: {
					const ScrObjectPtr &key = i.opcode == OP_PREP_CALL ? r[i.argB] : _current_frame->_literals[i.argB];
					const ScrObjectPtr &object = r[i.argC];
					if (const tagScrObject *found = FindOwn(object, key)) {
						ScrObjectPtr function = *found;
						r[i.argD] = object;
						r[i.argA] = std::move(function);
						continue;
					}
					leave();
					const tagScrObject object_value = object, key_value = key;
					bool is_method_of_class = false;
					if (!Get(object_value, key_value, _temp_value, false, true)) {
						is_method_of_class =
							object_value.type == SCRT_CLASS &&
							_shared_state->_class_default_delegate.Table()->Get(key_value, _temp_value);
						if (!is_method_of_class) {
							Raise_IdxError(key_value);
							goto failed;
						}
					}
					enter();
					r[i.argD] = object_value.type == SCRT_CLASS && !is_method_of_class ? r[0] : object_value;
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_TAIL_CALL: {
					const ScrObjectPtr &callee = r[i.argB];
					if (callee.type == SCRT_CLOSURE && !callee.Closure()->Proto()->_is_generator) {
						leave();
						const ScrObjectPtr held = callee;
						CallInfo &frame = *_current_frame;
						const int32_t old_top = _stack_top;
						PopVarArgs(std::exchange(frame._varargs, {}));
						_exception_traps.resize(_exception_traps.size() - std::exchange(frame._trap_count, 0));
						for (int32_t n = 0; n < i.argD; n++) r[n] = r[i.argC + n];
						if (!StartCall(held.Closure(), frame._target, i.argD, _frame_base, true)) goto failed;
						ClearStack(old_top);
						enter();
						continue;
					}
					[[fallthrough]];
				}
				case OP_CALL:
					leave();
					switch (CallValue(r[i.argB], i.argA, i.argD, _frame_base + i.argC)) {
						case CallOutcome::FAILED: goto failed;
						case CallOutcome::CONTINUES: break;
						case CallOutcome::SUSPENDS:
							NoteSuspension(outer_traps);
							result = std::move(_temp_value);
							return true;
					}
					enter();
					continue;
				case OP_RETURN:
					leave();
					if (_current_frame->_generator != nullptr) _current_frame->_generator->Kill();
					if (Return(i.argA, i.argB, result)) return true;
					enter();
					continue;
				case OP_YIELD: {
					leave();
					if (_current_frame->_generator == nullptr) {
						Raise_Error("trying to yield a '%s',only genenerator can be yielded",
							GetTypeName(_current_frame->_closure));
						goto failed;
					}
					const uint8_t argA = i.argA;
					const int32_t argB = i.argB;
					if (argA != SCR_NO_REGISTER) _temp_value = r[argB];
					if (!_current_frame->_generator->Yield(this)) goto failed;
					if (argA != SCR_NO_REGISTER) r[argB] = std::move(_temp_value);
					if (Return(argA, argB, result)) return true;
					enter();
					continue;
				}
				case OP_RESUME:
					leave();
					if (r[i.argB].type != SCRT_GENERATOR) {
						Raise_Error("trying to resume a '%s',only genenerator can be resumed", GetTypeName(r[i.argB]));
						goto failed;
					}
					if (!r[i.argB].Generator()->Resume(this, i.argA)) goto failed;
					enter();
					continue;

					/* ---- Objects ---- */

				case OP_GET:
				case OP_GET_LITERAL: {
					const bool is_literal = i.opcode == OP_GET_LITERAL;
					const ScrObjectPtr &object = r[is_literal ? i.argC : i.argB];
					const ScrObjectPtr &key = is_literal ? _current_frame->_literals[i.argB] : r[i.argC];
					if (const tagScrObject *found = FindOwn(object, key)) {
						r[i.argA] = *found;
						continue;
					}
					leave();
					const tagScrObject key_value = key;
					if (!Get(object, key_value, _temp_value, false, true)) {
						Raise_IdxError(key_value);
						goto failed;
					}
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_SET: {
					const tagScrObject key = r[i.argC];
					leave();
					if (!Set(r[i.argB], key, r[i.argD], true)) {
						Raise_IdxError(key);
						goto failed;
					}
					enter();
					if (i.argA != i.argD) r[i.argA] = r[i.argD];
					continue;
				}
				case OP_NEW_SLOT:
					leave();
					if (!NewSlot(r[i.argB], r[i.argC], r[i.argD], false)) goto failed;
					enter();
					if (i.argA != i.argD) r[i.argA] = r[i.argD];
					continue;
				case OP_NEW_MEMBER: {
					leave();
					const tagScrObject object = r[i.argB], key = r[i.argC], value = r[i.argD];
					const bool has_attributes = (i.argA & NEW_MEMBER_ATTRIBUTES) != 0;
					const tagScrObject attributes = has_attributes ? r[i.argC - 1] : tagScrObject();
					if (object.type == SCRT_CLASS && !object.Class()->_metamethods.empty() &&
						!object.Class()->_metamethods[SCR_MT_NEWMEMBER].IsNull()) {
						const ScrObjectPtr metamethod = object.Class()->_metamethods[SCR_MT_NEWMEMBER];
						for (const tagScrObject &argument : {object, key, value, attributes}) Push(argument);
						const bool is_done = Call(metamethod, 4, _stack_top - 4, _temp_value, false, false);
						_temp_value.Null();
						Pop(4);
						enter();
						if (is_done) continue;
					}
					if (!NewSlot(object, key, value, (i.argA & NEW_MEMBER_STATIC) != 0)) goto failed;
					if (has_attributes && object.type == SCRT_CLASS) object.Class()->SetAttributes(key, attributes);
					enter();
					continue;
				}
				case OP_DELETE:
					leave();
					if (!DeleteSlot(r[i.argB], r[i.argC], _temp_value)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_EXISTS: {
					const bool exists = Get(r[i.argB], r[i.argC], _temp_value, true, false);
					_temp_value.Null();
					SetPlain(r[i.argA], tagScrObject::Of(exists));
					continue;
				}
				case OP_NEW_TABLE: {
					leave();
					const int32_t size = std::clamp(i.argB, 0, SCR_MAX_ELEMENTS);
					if (!account.CanTake(2 * size * sizeof(ScrTableNode))) {
						Raise_GrowthError(size);
						goto failed;
					}
					r[i.argA] = ScrTable::Create(_shared_state, size);
					continue;
				}
				case OP_NEW_ARRAY: {
					leave();
					const int32_t size = i.argB <= 0 ? 4 : i.argB;
					if (!ScrArray::CanHold(_shared_state, size)) {
						Raise_GrowthError(size);
						goto failed;
					}
					ScrArray *array = ScrArray::Create(_shared_state);
					r[i.argA] = array;
					array->_values.reserve(size);
					continue;
				}
				case OP_APPEND: {
					const ScrObjectPtr &value = i.argD != 0 ? _current_frame->_literals[i.argB] : r[i.argB];
					if (r[i.argA].type != SCRT_ARRAY) continue;
					ScrArray *array = r[i.argA].Array();
					if (array->Append(value)) continue;
					leave();
					Raise_GrowthError(array->Size());
					goto failed;
				}
				case OP_GET_PARENT:
					leave();
					if (!GETPARENT_OP(r[i.argB], _temp_value)) goto failed;
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_DELEGATE:
					leave();
					if (!DELEGATE_OP(_temp_value, r[i.argB], r[i.argC])) goto failed;
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_CLONE: {
					leave();
					const tagScrObject source = r[i.argB];
					if (!Clone(source, _temp_value)) {
						Raise_Error("cloning a %s", GetTypeName(source));
						goto failed;
					}
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_TYPEOF:
					leave();
					TypeOf(r[i.argB], _temp_value);
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_INSTANCEOF: {
					const ScrObjectPtr &wanted = r[i.argB], &object = r[i.argC];
					if (wanted.type != SCRT_CLASS || object.type != SCRT_INSTANCE) {
						leave();
						Raise_Error(
							"cannot apply instanceof between a %s and a %s", GetTypeName(wanted), GetTypeName(object));
						goto failed;
					}
					SetPlain(r[i.argA], tagScrObject::Of(object.Instance()->InstanceOf(wanted.Class())));
					continue;
				}

					/* ---- Arithmetic, comparison and logic ---- */

				case OP_ARITH: {
					const ScrObjectPtr &left = r[i.argC], &right = r[i.argB];
					int32_t number;
					if (left.type == SCRT_INTEGER && right.type == SCRT_INTEGER &&
						Calculate(i.argD, left.Integer(), right.Integer(), number)) {
						SetPlain(r[i.argA], tagScrObject::Of(number));
						continue;
					}
					leave();
					if (!ARITH_OP(i.argD, _temp_value, left, right)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_BITWISE:
					leave();
					if (!BW_OP(static_cast<ScrBitwiseOp>(i.argD), _temp_value, r[i.argC], r[i.argB])) goto failed;
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_NEG:
					leave();
					if (!NEG_OP(_temp_value, r[i.argB])) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_BITWISE_NOT:
					if (r[i.argB].type != SCRT_INTEGER) {
						leave();
						Raise_Error("attempt to perform a bitwise op on a %s", GetTypeName(r[i.argB]));
						goto failed;
					}
					SetPlain(r[i.argA], tagScrObject::Of(~r[i.argB].Integer()));
					continue;
				case OP_NOT: SetPlain(r[i.argA], tagScrObject::Of(IsFalse(r[i.argB]))); continue;
				case OP_EQ:
				case OP_NE: {
					const ScrObjectPtr &left = r[i.argC];
					const ScrObjectPtr &right = i.argD != 0 ? _current_frame->_literals[i.argB] : r[i.argB];
					bool is_equal = left.word == right.word;
					if (left.type != right.type) IsEqual(left, right, is_equal);
					SetPlain(r[i.argA], tagScrObject::Of(is_equal == (i.opcode == OP_EQ)));
					continue;
				}
				case OP_COMPARE: {
					const ScrObjectPtr &left = r[i.argC], &right = r[i.argB];
					if (left.type == SCRT_INTEGER && right.type == SCRT_INTEGER && i.argD <= CMP_LESS_EQUAL) {
						SetPlain(r[i.argA], tagScrObject::Of(Compare(i.argD, left.Integer(), right.Integer())));
						continue;
					}
					leave();
					if (!CMP_OP(static_cast<CmpOP>(i.argD), left, right, _temp_value)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_AND:
				case OP_OR:
					if (IsFalse(r[i.argC]) != (i.opcode == OP_AND)) continue;
					r[i.argA] = r[i.argC];
					next += i.argB;
					continue;
				case OP_COMPOUND_ARITH: {
					leave();
					const uint32_t registers = static_cast<uint32_t>(i.argB);
					const tagScrObject object = r[registers >> 16], value = r[registers & 0xFFFF];
					if (!DerefInc(i.argD, _temp_value, object, r[i.argC], value, false)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_COMPOUND_ARITH_LOCAL: {
					ScrObjectPtr &local = r[i.argB];
					const ScrObjectPtr &value = r[i.argC];
					int32_t number;
					if (local.type == SCRT_INTEGER && value.type == SCRT_INTEGER &&
						Calculate(i.argD, local.Integer(), value.Integer(), number)) {
						local.word = static_cast<uint32_t>(number);
						SetPlain(r[i.argA], tagScrObject::Of(number));
						continue;
					}
					leave();
					if (!LOCAL_INC(i.argD, i.argA, i.argB, value)) goto failed;
					enter();
					continue;
				}
				case OP_INC:
				case OP_POST_INC: {
					leave();
					const tagScrObject step = tagScrObject::Of(int32_t{static_cast<int8_t>(i.argD)});
					if (!DerefInc('+', _temp_value, r[i.argB], r[i.argC], step, i.opcode == OP_POST_INC)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_INC_LOCAL:
				case OP_POST_INC_LOCAL: {
					const int32_t step = static_cast<int8_t>(i.argD);
					ScrObjectPtr &local = r[i.argB];
					if (local.type == SCRT_INTEGER) {
						const int32_t old = local.Integer();
						const uint32_t number = static_cast<uint32_t>(old) + static_cast<uint32_t>(step);
						local.word = number;
						SetPlain(
							r[i.argA], {SCRT_INTEGER, i.opcode == OP_INC_LOCAL ? number : static_cast<uint32_t>(old)});
						continue;
					}
					leave();
					const tagScrObject increment = tagScrObject::Of(step);
					if (!(i.opcode == OP_INC_LOCAL ? LOCAL_INC('+', i.argA, i.argB, increment)
												   : PLOCAL_INC('+', i.argA, i.argB, increment))) {
						goto failed;
					}
					enter();
					continue;
				}

					/* ---- Control flow ---- */

				case OP_JUMP: next += i.argB; continue;
				case OP_JUMP_IF_TRUE:
					if (!IsFalse(r[i.argA])) next += i.argB;
					continue;
				case OP_JUMP_IF_FALSE:
					if (IsFalse(r[i.argA])) next += i.argB;
					continue;
				case OP_LINE:
					if (_debug_hook.IsNull() || _debug_hook.IsSame(_current_frame->_closure)) continue;
					leave();
					CallDebugHook('l', i.argB);
					enter();
					continue;

					/* ---- Functions, classes, iteration and exceptions ---- */

				case OP_CLOSURE: {
					leave();
					const ScrFunctionProto *proto = _current_frame->_closure.Closure()->Proto();
					if (!CLOSURE_OP(_temp_value, proto->_functions[i.argB].FunctionProto())) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				}
				case OP_CLASS:
					leave();
					if (!CLASS_OP(_temp_value, i.argB, i.argC)) goto failed;
					enter();
					r[i.argA] = std::move(_temp_value);
					continue;
				case OP_FOREACH: {
					leave();
					const int32_t registers = _frame_base + i.argC;
					const tagScrObject container = r[i.argA];
					ScrObjectPtr key, value, state = r[i.argC + 2];
					int32_t jump;
					if (!FOREACH_OP(container, key, value, state, i.argC, i.argB, jump)) goto failed;
					if (jump != i.argB) {
						_value_stack[registers] = std::move(key);
						if (jump != 0) _value_stack[registers + 1] = std::move(value);
						_value_stack[registers + 2] = std::move(state);
					}
					if (jump != 0) _current_frame->_instruction += jump;
					enter();
					continue;
				}
				case OP_FOREACH_CHECK:
					if (r[i.argA].type == SCRT_GENERATOR && r[i.argA].Generator()->_state == GENERATOR_DEAD) {
						next += i.argB - 1;
					}
					continue;
				case OP_PUSH_TRAP:
					_exception_traps.push_back({_frame_base, _stack_top, next + i.argB, i.argA});
					_current_frame->_trap_count++;
					continue;
				case OP_POP_TRAP: {
					const int32_t count = std::min<int32_t>(i.argA, _current_frame->_trap_count);
					_exception_traps.resize(_exception_traps.size() - count);
					_current_frame->_trap_count -= count;
					continue;
				}
				case OP_THROW:
					leave();
					Raise_Error(r[i.argA]);
					goto failed;

				default: continue;
			}
		}

	failed:
		if (!HandleError(outer_traps, raise_error)) return false;
		enter();
	}
}
