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
	// Get may run script code that replaces what the object's register holds. This reference keeps
	// the object alive until it is written as `this`.
	const ScrObjectPtr held = object;
	bool is_member = true;
	if (!this->Get(object, key, function, false, true)) {
		is_member = false;
		// Classes get a second lookup: a key that Get does not find is searched for in the default
		// delegate of classes, and is_member stays false. For other objects a failed Get is final.
		if (object.type != SCRT_CLASS || !this->_shared_state->_class_default_delegate.Table()->Get(key, function)) {
			this->Raise_IdxError(key);
			return false;
		}
	}
	// A member taken from a class is called with the caller's own `this`, from register 0, so that
	// a method reached through a base class works on the current object. A function from the class
	// delegate gets the class itself, and for objects of other types `this` is the object.
	this->Register(this_register) = object.type == SCRT_CLASS && is_member ? this->Register(0) : held;
	this->Register(function_register) = std::move(function);
	return true;
}

// Offers the new member to the class's own metamethod first, and adds it as a plain slot if there
// is none or if that call fails.
bool ScrVM::NewMember(const ScrInstruction &i)
{
	// These are copies, not references, because the pushes below may move the stack.
	const tagScrObject object = this->Register(i.argB), key = this->Register(i.argC), value = this->Register(i.argD);
	const bool has_attributes = (i.argA & NEW_MEMBER_ATTRIBUTES) != 0;
	// The attributes lie in the register just before the key: with argC 7 they are in register 6.
	const tagScrObject attributes = has_attributes ? this->Register(i.argC - 1) : tagScrObject();
	if (object.type == SCRT_CLASS && !object.Class()->metamethods.empty()) {
		const ScrObjectPtr metamethod = object.Class()->metamethods[SCR_MT_NEWMEMBER];
		ScrObjectPtr ignored;
		if (!metamethod.IsNull()) {
			// Four values are pushed whether or not attributes were given, so the count passed to
			// Call and the Pop after it fit in both cases.
			for (const tagScrObject &argument : {object, key, value, attributes}) this->Push(argument);
			const bool is_done = this->Call(metamethod, 4, this->_stack_top - 4, ignored, false, false);
			this->Pop(4);
			if (is_done) return true;
		}
	}
	if (!this->NewSlot(object, key, value, (i.argA & NEW_MEMBER_STATIC) != 0)) return false;
	// Attributes are stored for classes alone; with other objects they are dropped without an
	// error. The slot has to exist first, hence the place after NewSlot.
	if (has_attributes && object.type == SCRT_CLASS) object.Class()->SetAttributes(key, attributes);
	return true;
}

/** Takes one step of an iteration; the frame goes on where that leads. */
bool ScrVM::StepThrough(const ScrInstruction &i)
{
	// Key, value and state lie side by side: with frame base 40 and argC 5 they are at 45, 46 and
	// 47. The index is absolute because FOREACH_OP may enter another frame, after which Register
	// would count from a different base.
	const int32_t first = this->_frame_base + i.argC;
	ScrObjectPtr key, value, state = this->_value_stack[first + 2];
	int32_t jump;
	if (!this->FOREACH_OP(this->Register(i.argA), key, value, state, i.argC, i.argB, jump)) return false;
	// There are three outcomes. A jump equal to argB leaves the three registers as they were, a
	// jump of 0 stores key and state but not the value, and any other jump stores all three.
	if (jump != i.argB) {
		this->_value_stack[first] = std::move(key);
		if (jump != 0) this->_value_stack[first + 1] = std::move(value);
		this->_value_stack[first + 2] = std::move(state);
	}
	if (jump != 0) this->_current_frame->_instruction += jump;
	return true;
}

/** Does what an instruction says. The next one is that of the current frame, which may be another one then. */
bool ScrVM::Perform(const ScrInstruction &i)
{
	const auto literal = [this](int32_t n) -> const ScrObjectPtr & { return this->_current_frame->_literals[n]; };
	// Cases that break leave their result here for the write to register argA at the end. Those
	// that return true have nothing to store or have seen to their registers already.
	ScrObjectPtr value;

	switch (i.opcode) {
			/* ---- Values that lie ready ---- */

		case OP_LOAD_ROOT: value = this->_root_table; break;
		case OP_VARARG_COUNT: value = this->_current_frame->_varargs.count; break;
		case OP_GET_VARARG:
			if (!this->GETVARGV_OP(value, this->Register(i.argB), *this->_current_frame)) return false;
			break;

			/* ---- Objects ---- */

		case OP_PREP_CALL: return this->PrepareCall(this->Register(i.argC), this->Register(i.argB), i.argA, i.argD);
		case OP_PREP_CALL_LITERAL: return this->PrepareCall(this->Register(i.argC), literal(i.argB), i.argA, i.argD);
		case OP_GET:
		case OP_GET_LITERAL: {
			const bool is_literal = i.opcode == OP_GET_LITERAL;
			// The two forms swap their operands: the literal one has the object in argC and the
			// key's index in argB, the other has the object in argB and the key in argC.
			const tagScrObject object = this->Register(is_literal ? i.argC : i.argB);
			const tagScrObject key = is_literal ? literal(i.argB) : this->Register(i.argC);
			if (!this->Get(object, key, value, false, true)) {
				this->Raise_IdxError(key);
				return false;
			}
			break;
		}
		case OP_SET: {
			const tagScrObject key = this->Register(i.argC);
			if (!this->Set(this->Register(i.argB), key, this->Register(i.argD), true)) {
				this->Raise_IdxError(key);
				return false;
			}
			// No copy is needed when the result is wanted in the register that already holds the
			// value. Otherwise argD is read again by number, as Set may have moved the stack.
			if (i.argA == i.argD) return true;
			value = this->Register(i.argD);
			break;
		}
		case OP_NEW_SLOT:
			if (!this->NewSlot(this->Register(i.argB), this->Register(i.argC), this->Register(i.argD), false))
				return false;
			if (i.argA == i.argD) return true;
			value = this->Register(i.argD);
			break;
		case OP_NEW_MEMBER: return this->NewMember(i);
		case OP_DELETE:
			if (!this->DeleteSlot(this->Register(i.argB), this->Register(i.argC), value)) return false;
			break;
		// Get fills value with the slot's content, which the assignment then replaces by whether
		// the key was found. A missing key is an answer here, not an error.
		case OP_EXISTS: value = this->Get(this->Register(i.argB), this->Register(i.argC), value, true, false); break;
		case OP_NEW_TABLE: {
			// A negative size counts as 0 and a huge one is cut to the maximum, so the product
			// below stays bounded. The account is asked for twice as many nodes: a size of 100
			// needs room for 200.
			const size_t size = Clamp(i.argB, 0, SCR_MAX_ELEMENTS);
			if (!this->_shared_state->_account.CanTake(2 * size * sizeof(ScrTableNode))) {
				this->Raise_Error(SCR_ERROR_MEMORY);
				return false;
			}
			value = ScrTable::Create(this->_shared_state, static_cast<int32_t>(size));
			break;
		}
		case OP_NEW_ARRAY: {
			const int32_t size = i.argB <= 0 ? 4 : i.argB;
			if (!ScrArray::CanHold(this->_shared_state, size)) {
				this->Raise_GrowthError(size);
				return false;
			}
			ScrArray *array = ScrArray::Create(this->_shared_state);
			// The array is held before memory is reserved, so that it is freed if reserve throws.
			value = array;
			array->values.reserve(size);
			break;
		}
		case OP_APPEND: {
			// Appending to something other than an array is passed over without an error.
			if (this->Register(i.argA).type != SCRT_ARRAY) return true;
			ScrArray *array = this->Register(i.argA).Array();
			// argD tells what argB means: the index of a literal if it isn't 0, else a register.
			if (array->Append(i.argD != 0 ? literal(i.argB) : this->Register(i.argB))) return true;
			this->Raise_GrowthError(array->Size());
			return false;
		}
		case OP_GET_PARENT:
			if (!this->GETPARENT_OP(this->Register(i.argB), value)) return false;
			break;
		case OP_DELEGATE:
			if (!this->DELEGATE_OP(value, this->Register(i.argB), this->Register(i.argC))) return false;
			break;
		case OP_CLONE: {
			// The type name is still needed after Clone, when the register may have moved.
			const tagScrObject source = this->Register(i.argB);
			if (!this->Clone(source, value)) {
				this->Raise_Error("cloning a %s", GetTypeName(source));
				return false;
			}
			break;
		}
		case OP_TYPEOF: this->TypeOf(this->Register(i.argB), value); break;
		case OP_INSTANCEOF: {
			const ScrObjectPtr &wanted = this->Register(i.argB), &object = this->Register(i.argC);
			// Operands of the wrong type raise an error instead of giving false, as an integer on
			// the left side does.
			if (wanted.type != SCRT_CLASS || object.type != SCRT_INSTANCE) {
				this->Raise_Error(
					"cannot apply instanceof between a %s and a %s", GetTypeName(wanted), GetTypeName(object));
				return false;
			}
			value = object.Instance()->InstanceOf(wanted.Class());
			break;
		}

			/* ---- Arithmetic and comparison ---- */

		case OP_ARITH:
			if (!this->ARITH_OP(i.argD, value, this->Register(i.argC), this->Register(i.argB))) return false;
			break;
		case OP_BITWISE:
			if (!this->BW_OP(static_cast<ScrBitwiseOp>(i.argD), value, this->Register(i.argC), this->Register(i.argB)))
				return false;
			break;
		case OP_NEG:
			if (!this->NEG_OP(value, this->Register(i.argB))) return false;
			break;
		case OP_BITWISE_NOT:
			// Floats are refused, not converted. For the integer 5 the result is -6.
			if (this->Register(i.argB).type != SCRT_INTEGER) {
				this->Raise_Error("attempt to perform a bitwise op on a %s", GetTypeName(this->Register(i.argB)));
				return false;
			}
			value = ~this->Register(i.argB).Integer();
			break;
		case OP_EQ:
		case OP_NE: {
			bool is_equal;
			this->IsEqual(this->Register(i.argC), i.argD != 0 ? literal(i.argB) : this->Register(i.argB), is_equal);
			// One expression serves both opcodes: for 3 and 3 is_equal is true, which gives true
			// for OP_EQ (true == true) and false for OP_NE (true == false).
			value = is_equal == (i.opcode == OP_EQ);
			break;
		}
		case OP_COMPARE:
			if (!this->CMP_OP(static_cast<CmpOP>(i.argD), this->Register(i.argC), this->Register(i.argB), value))
				return false;
			break;
		case OP_COMPOUND_ARITH: {
			// argB packs two register numbers: 0x00030007 means the object in 3 and the operand in
			// 7. The unsigned cast makes the shift bring in zeros even when the top bit is set.
			const tagScrObject object = this->Register(static_cast<uint32_t>(i.argB) >> 16);
			const tagScrObject operand = this->Register(i.argB & 0xFFFF);
			if (!this->DerefInc(i.argD, value, object, this->Register(i.argC), operand, false)) return false;
			break;
		}
		case OP_INC:
		case OP_POST_INC: {
			// The step is a signed byte, so '+' serves for counting down, too: 0x01 is 1, and 0xFF
			// is read as -1.
			const ScrObjectPtr step = int32_t{static_cast<int8_t>(i.argD)};
			const bool postfix = i.opcode == OP_POST_INC;
			if (!this->DerefInc('+', value, this->Register(i.argB), this->Register(i.argC), step, postfix))
				return false;
			break;
		}
		// The local forms are given the register numbers and store their results themselves, so
		// they bypass the write at the end.
		case OP_COMPOUND_ARITH_LOCAL: return this->LOCAL_INC(i.argD, i.argA, i.argB, this->Register(i.argC));
		case OP_INC_LOCAL:
			return this->LOCAL_INC('+', i.argA, i.argB, tagScrObject::Of(int32_t{static_cast<int8_t>(i.argD)}));
		case OP_POST_INC_LOCAL:
			return this->PLOCAL_INC('+', i.argA, i.argB, tagScrObject::Of(int32_t{static_cast<int8_t>(i.argD)}));

			/* ---- Functions, classes and iteration ---- */

		case OP_CLOSURE: {
			// Nested functions are kept in the prototype of the one around them; argB is an index
			// into those of the running function.
			const ScrFunctionProto *proto = this->_current_frame->_closure.Closure()->Proto();
			if (!this->CLOSURE_OP(value, proto->functions[i.argB].FunctionProto())) return false;
			break;
		}
		case OP_CLASS:
			if (!this->CLASS_OP(value, i.argB, i.argC)) return false;
			break;
		case OP_FOREACH: return this->StepThrough(i);
		case OP_FOREACH_CHECK:
			if (this->Register(i.argA).type == SCRT_GENERATOR &&
				this->Register(i.argA).Generator()->state == GENERATOR_DEAD) {
				// The frame already points at the next instruction, hence the 1 less: an argB of 6
				// skips five instructions. Anything but a dead generator goes on to the next one.
				this->_current_frame->_instruction += i.argB - 1;
			}
			return true;
		case OP_RESUME:
			if (this->Register(i.argB).type != SCRT_GENERATOR) {
				this->Raise_Error(
					"trying to resume a '%s',only genenerator can be resumed", GetTypeName(this->Register(i.argB)));
				return false;
			}
			// Resume makes the generator's frame the current one, so there is no value to store
			// yet; argA goes along as the target.
			return this->Register(i.argB).Generator()->Resume(this, i.argA);

			/* ---- Errors and the debug hook ---- */

		case OP_PUSH_TRAP:
			// This is the state that HandleError restores: frame base, stack top, where to go on,
			// and the register that receives the error. The handler's place is counted from the
			// next instruction.
			this->_exception_traps.push_back(
				{this->_frame_base, this->_stack_top, this->_current_frame->_instruction + i.argB, i.argA});
			// This count must keep step with _exception_traps: HandleError drops frames until it
			// meets one whose count isn't 0, and takes the last trap to be that frame's.
			this->_current_frame->_trap_count++;
			return true;
		case OP_POP_TRAP: {
			// A frame can remove no more traps than it has set itself, so those of its callers
			// stay: with argA 3 and a count of 2, two go.
			const int32_t count = std::min<int32_t>(i.argA, this->_current_frame->_trap_count);
			this->_exception_traps.resize(this->_exception_traps.size() - count);
			this->_current_frame->_trap_count -= count;
			return true;
		}
		case OP_THROW: this->Raise_Error(this->Register(i.argA)); return false;
		case OP_LINE:
			// The hook is not told of its own lines, since each of them would otherwise call it
			// again without end.
			if (!this->_debug_hook.IsNull() && !this->_debug_hook.IsSame(this->_current_frame->_closure))
				this->CallDebugHook('l', i.argB);
			return true;

		default: return true;
	}

	this->Register(i.argA) = std::move(value);
	return true;
}
