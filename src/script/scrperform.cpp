/**
 * The instructions, one by one, except for those that only steer the execution loop.
 *
 * Whatever an instruction calls may move the stack and add frames. Invariant: registers are written by number, after
 * everything else has been done.
 */
#include <algorithm>

#include "base/math_func.h"
#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrtable.h"
#include "script/scrvm.h"

/** Finds a function and the `this` that it is to be called with. */
bool ScrVM::PrepareCall(tagScrObject object, tagScrObject key, int32_t function_register, int32_t this_register)
{
	ScrObjectPtr function;
	const ScrObjectPtr held = object;
	bool is_member = true;
	if (!Get(object, key, function, false, true)) {
		is_member = false;
		if (object.type != SCRT_CLASS || !_shared_state->_class_default_delegate.Table()->Get(key, function)) {
			Raise_IdxError(key);
			return false;
		}
	}
	Register(this_register) = object.type == SCRT_CLASS && is_member ? Register(0) : held;
	Register(function_register) = std::move(function);
	return true;
}

bool ScrVM::NewMember(const ScrInstruction &i)
{
	const tagScrObject object = Register(i.argB), key = Register(i.argC), value = Register(i.argD);
	const bool has_attributes = (i.argA & NEW_MEMBER_ATTRIBUTES) != 0;
	const tagScrObject attributes = has_attributes ? Register(i.argC - 1) : tagScrObject();
	if (object.type == SCRT_CLASS && !object.Class()->_metamethods.empty()) {
		const ScrObjectPtr metamethod = object.Class()->_metamethods[SCR_MT_NEWMEMBER];
		ScrObjectPtr ignored;
		if (!metamethod.IsNull()) {
			for (const tagScrObject &argument : {object, key, value, attributes}) Push(argument);
			const bool is_done = Call(metamethod, 4, _stack_top - 4, ignored, false, false);
			Pop(4);
			if (is_done) return true;
		}
	}
	if (!NewSlot(object, key, value, (i.argA & NEW_MEMBER_STATIC) != 0)) return false;
	if (has_attributes && object.type == SCRT_CLASS) object.Class()->SetAttributes(key, attributes);
	return true;
}

/** Takes one step of an iteration; the frame goes on where that leads. */
bool ScrVM::StepThrough(const ScrInstruction &i)
{
	const int32_t first = _frame_base + i.argC;
	ScrObjectPtr key, value, state = _value_stack[first + 2];
	int32_t jump;
	if (!FOREACH_OP(Register(i.argA), key, value, state, i.argC, i.argB, jump)) return false;
	if (jump != i.argB) {
		_value_stack[first] = std::move(key);
		if (jump != 0) _value_stack[first + 1] = std::move(value);
		_value_stack[first + 2] = std::move(state);
	}
	if (jump != 0) _current_frame->_instruction += jump;
	return true;
}

/** Does what an instruction says. The next one is that of the current frame, which may be another one then. */
bool ScrVM::Perform(const ScrInstruction &i)
{
	const auto literal = [this](int32_t n) -> const ScrObjectPtr & { return _current_frame->_literals[n]; };
	ScrObjectPtr value;

	switch (i.opcode) {
			/* ---- Values that lie ready ---- */

		case OP_LOAD_ROOT: value = _root_table; break;
		case OP_VARARG_COUNT: value = _current_frame->_varargs.count; break;
		case OP_GET_VARARG:
			if (!GETVARGV_OP(value, Register(i.argB), *_current_frame)) return false;
			break;

			/* ---- Objects ---- */

		case OP_PREP_CALL: return PrepareCall(Register(i.argC), Register(i.argB), i.argA, i.argD);
		case OP_PREP_CALL_LITERAL: return PrepareCall(Register(i.argC), literal(i.argB), i.argA, i.argD);
		case OP_GET:
		case OP_GET_LITERAL: {
			const bool is_literal = i.opcode == OP_GET_LITERAL;
			const tagScrObject object = Register(is_literal ? i.argC : i.argB);
			const tagScrObject key = is_literal ? literal(i.argB) : Register(i.argC);
			if (!Get(object, key, value, false, true)) {
				Raise_IdxError(key);
				return false;
			}
			break;
		}
		case OP_SET: {
			const tagScrObject key = Register(i.argC);
			if (!Set(Register(i.argB), key, Register(i.argD), true)) {
				Raise_IdxError(key);
				return false;
			}
			if (i.argA == i.argD) return true;
			value = Register(i.argD);
			break;
		}
		case OP_NEW_SLOT:
			if (!NewSlot(Register(i.argB), Register(i.argC), Register(i.argD), false)) return false;
			if (i.argA == i.argD) return true;
			value = Register(i.argD);
			break;
		case OP_NEW_MEMBER: return NewMember(i);
		case OP_DELETE:
			if (!DeleteSlot(Register(i.argB), Register(i.argC), value)) return false;
			break;
		case OP_EXISTS: value = Get(Register(i.argB), Register(i.argC), value, true, false); break;
		case OP_NEW_TABLE: {
			const size_t size = Clamp(i.argB, 0, SCR_MAX_ELEMENTS);
			if (!_shared_state->_account.CanTake(2 * size * sizeof(ScrTableNode))) {
				Raise_Error(SCR_ERROR_MEMORY);
				return false;
			}
			value = ScrTable::Create(_shared_state, static_cast<int32_t>(size));
			break;
		}
		case OP_NEW_ARRAY: {
			const int32_t size = i.argB <= 0 ? 4 : i.argB;
			if (!ScrArray::CanHold(_shared_state, size)) {
				Raise_GrowthError(size);
				return false;
			}
			ScrArray *array = ScrArray::Create(_shared_state);
			value = array;
			array->_values.reserve(size);
			break;
		}
		case OP_APPEND: {
			if (Register(i.argA).type != SCRT_ARRAY) return true;
			ScrArray *array = Register(i.argA).Array();
			if (array->Append(i.argD != 0 ? literal(i.argB) : Register(i.argB))) return true;
			Raise_GrowthError(array->Size());
			return false;
		}
		case OP_GET_PARENT:
			if (!GETPARENT_OP(Register(i.argB), value)) return false;
			break;
		case OP_DELEGATE:
			if (!DELEGATE_OP(value, Register(i.argB), Register(i.argC))) return false;
			break;
		case OP_CLONE: {
			const tagScrObject source = Register(i.argB);
			if (!Clone(source, value)) {
				Raise_Error("cloning a %s", GetTypeName(source));
				return false;
			}
			break;
		}
		case OP_TYPEOF: TypeOf(Register(i.argB), value); break;
		case OP_INSTANCEOF: {
			const ScrObjectPtr &wanted = Register(i.argB), &object = Register(i.argC);
			if (wanted.type != SCRT_CLASS || object.type != SCRT_INSTANCE) {
				Raise_Error("cannot apply instanceof between a %s and a %s", GetTypeName(wanted), GetTypeName(object));
				return false;
			}
			value = object.Instance()->InstanceOf(wanted.Class());
			break;
		}

			/* ---- Arithmetic and comparison ---- */

		case OP_ARITH:
			if (!ARITH_OP(i.argD, value, Register(i.argC), Register(i.argB))) return false;
			break;
		case OP_BITWISE:
			if (!BW_OP(static_cast<ScrBitwiseOp>(i.argD), value, Register(i.argC), Register(i.argB))) return false;
			break;
		case OP_NEG:
			if (!NEG_OP(value, Register(i.argB))) return false;
			break;
		case OP_BITWISE_NOT:
			if (Register(i.argB).type != SCRT_INTEGER) {
				Raise_Error("attempt to perform a bitwise op on a %s", GetTypeName(Register(i.argB)));
				return false;
			}
			value = ~Register(i.argB).Integer();
			break;
		case OP_EQ:
		case OP_NE: {
			bool is_equal;
			IsEqual(Register(i.argC), i.argD != 0 ? literal(i.argB) : Register(i.argB), is_equal);
			value = is_equal == (i.opcode == OP_EQ);
			break;
		}
		case OP_COMPARE:
			if (!CMP_OP(static_cast<CmpOP>(i.argD), Register(i.argC), Register(i.argB), value)) return false;
			break;
		case OP_COMPOUND_ARITH: {
			const tagScrObject object = Register(static_cast<uint32_t>(i.argB) >> 16);
			const tagScrObject operand = Register(i.argB & 0xFFFF);
			if (!DerefInc(i.argD, value, object, Register(i.argC), operand, false)) return false;
			break;
		}
		case OP_INC:
		case OP_POST_INC: {
			const ScrObjectPtr step = int32_t{static_cast<int8_t>(i.argD)};
			const bool postfix = i.opcode == OP_POST_INC;
			if (!DerefInc('+', value, Register(i.argB), Register(i.argC), step, postfix)) return false;
			break;
		}
		case OP_COMPOUND_ARITH_LOCAL: return LOCAL_INC(i.argD, i.argA, i.argB, Register(i.argC));
		case OP_INC_LOCAL:
			return LOCAL_INC('+', i.argA, i.argB, tagScrObject::Of(int32_t{static_cast<int8_t>(i.argD)}));
		case OP_POST_INC_LOCAL:
			return PLOCAL_INC('+', i.argA, i.argB, tagScrObject::Of(int32_t{static_cast<int8_t>(i.argD)}));

			/* ---- Functions, classes and iteration ---- */

		case OP_CLOSURE: {
			const ScrFunctionProto *proto = _current_frame->_closure.Closure()->Proto();
			if (!CLOSURE_OP(value, proto->_functions[i.argB].FunctionProto())) return false;
			break;
		}
		case OP_CLASS:
			if (!CLASS_OP(value, i.argB, i.argC)) return false;
			break;
		case OP_FOREACH: return StepThrough(i);
		case OP_FOREACH_CHECK:
			if (Register(i.argA).type == SCRT_GENERATOR && Register(i.argA).Generator()->_state == GENERATOR_DEAD) {
				_current_frame->_instruction += i.argB - 1;
			}
			return true;
		case OP_RESUME:
			if (Register(i.argB).type != SCRT_GENERATOR) {
				Raise_Error("trying to resume a '%s',only genenerator can be resumed", GetTypeName(Register(i.argB)));
				return false;
			}
			return Register(i.argB).Generator()->Resume(this, i.argA);

			/* ---- Errors and the debug hook ---- */

		case OP_PUSH_TRAP:
			_exception_traps.push_back({_frame_base, _stack_top, _current_frame->_instruction + i.argB, i.argA});
			_current_frame->_trap_count++;
			return true;
		case OP_POP_TRAP: {
			const int32_t count = std::min<int32_t>(i.argA, _current_frame->_trap_count);
			_exception_traps.resize(_exception_traps.size() - count);
			_current_frame->_trap_count -= count;
			return true;
		}
		case OP_THROW: Raise_Error(Register(i.argA)); return false;
		case OP_LINE:
			if (!_debug_hook.IsNull() && !_debug_hook.IsSame(_current_frame->_closure)) CallDebugHook('l', i.argB);
			return true;

		default: return true;
	}

	Register(i.argA) = std::move(value);
	return true;
}
