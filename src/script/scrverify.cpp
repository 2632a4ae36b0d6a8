/*
 * Looks for numbers in a function prototype that point outside it: registers beyond the frame,
 * indexes beyond their tables, jumps beyond the instructions. FindFault settles names, parameters
 * and frame size first, then walks the instructions and the nested functions, and stops at the
 * first fault. For each instruction, CodeCheck finds the kinds of its four operands by opcode,
 * tests them singly and then tests what they mean together. Of a nested function it examines only
 * the values taken from this one; the nested code needs a call of its own.
 */
#include "script/scrverify.h"

#include <algorithm>
#include <iterator>

#include "script/scrfuncproto.h"
#include "script/scrlimits.h"

namespace {

// What an operand stands for, and so the bound it is held to. A kind without a case in
// CodeCheck::IsRight fails.
enum class Operand : uint8_t {
	ANY,      ///< a plain number, or checked with the whole instruction
	REGISTER, ///< of the function's frame
	LITERAL,
	VALUE, ///< a register or a literal, as D says
	JUMP,  ///< leads to an instruction
	OUTER, ///< a captured value
	FUNCTION,
	ROOM, ///< elements to make room for, each of which takes an instruction
};
using enum Operand;

struct Operands {
	Operand a, b, c, d;
};

/* By ScrOpcode. */
constexpr Operands OPERANDS[] = {
	{ANY, ANY, ANY, ANY},                     // OP_LINE
	{REGISTER, LITERAL, ANY, ANY},            // OP_LOAD
	{REGISTER, ANY, ANY, ANY},                // OP_LOAD_INT
	{REGISTER, ANY, ANY, ANY},                // OP_LOAD_FLOAT
	{REGISTER, LITERAL, REGISTER, LITERAL},   // OP_LOAD_PAIR
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_TAIL_CALL
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_CALL
	{REGISTER, REGISTER, REGISTER, REGISTER}, // OP_PREP_CALL
	{REGISTER, LITERAL, REGISTER, REGISTER},  // OP_PREP_CALL_LITERAL
	{REGISTER, LITERAL, REGISTER, ANY},       // OP_GET_LITERAL
	{REGISTER, REGISTER, ANY, ANY},           // OP_MOVE
	{REGISTER, REGISTER, REGISTER, REGISTER}, // OP_NEW_SLOT
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_DELETE
	{REGISTER, REGISTER, REGISTER, REGISTER}, // OP_SET
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_GET
	{REGISTER, VALUE, REGISTER, ANY},         // OP_EQ
	{REGISTER, VALUE, REGISTER, ANY},         // OP_NE
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_ARITH
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_BITWISE
	{ANY, ANY, ANY, ANY},                     // OP_RETURN
	{REGISTER, ANY, ANY, ANY},                // OP_LOAD_NULLS
	{REGISTER, ANY, ANY, ANY},                // OP_LOAD_ROOT
	{REGISTER, ANY, ANY, ANY},                // OP_LOAD_BOOL
	{REGISTER, REGISTER, REGISTER, REGISTER}, // OP_MOVE_PAIR
	{ANY, JUMP, ANY, ANY},                    // OP_JUMP
	{REGISTER, JUMP, ANY, ANY},               // OP_JUMP_IF_TRUE
	{REGISTER, JUMP, ANY, ANY},               // OP_JUMP_IF_FALSE
	{REGISTER, OUTER, ANY, ANY},              // OP_LOAD_OUTER
	{REGISTER, ANY, ANY, ANY},                // OP_VARARG_COUNT
	{REGISTER, REGISTER, ANY, ANY},           // OP_GET_VARARG
	{REGISTER, ROOM, ANY, ANY},               // OP_NEW_TABLE
	{REGISTER, ROOM, ANY, ANY},               // OP_NEW_ARRAY
	{REGISTER, VALUE, ANY, ANY},              // OP_APPEND
	{REGISTER, REGISTER, ANY, ANY},           // OP_GET_PARENT
	{REGISTER, ANY, REGISTER, ANY},           // OP_COMPOUND_ARITH
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_COMPOUND_ARITH_LOCAL
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_INC
	{REGISTER, REGISTER, ANY, ANY},           // OP_INC_LOCAL
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_POST_INC
	{REGISTER, REGISTER, ANY, ANY},           // OP_POST_INC_LOCAL
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_COMPARE
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_EXISTS
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_INSTANCEOF
	{REGISTER, JUMP, REGISTER, ANY},          // OP_AND
	{REGISTER, JUMP, REGISTER, ANY},          // OP_OR
	{REGISTER, REGISTER, ANY, ANY},           // OP_NEG
	{REGISTER, REGISTER, ANY, ANY},           // OP_NOT
	{REGISTER, REGISTER, ANY, ANY},           // OP_BITWISE_NOT
	{REGISTER, FUNCTION, ANY, ANY},           // OP_CLOSURE
	{ANY, ANY, ANY, ANY},                     // OP_YIELD
	{REGISTER, REGISTER, ANY, ANY},           // OP_RESUME
	{REGISTER, JUMP, REGISTER, ANY},          // OP_FOREACH
	{REGISTER, ANY, ANY, ANY},                // OP_FOREACH_CHECK
	{REGISTER, REGISTER, REGISTER, ANY},      // OP_DELEGATE
	{REGISTER, REGISTER, ANY, ANY},           // OP_CLONE
	{REGISTER, REGISTER, ANY, ANY},           // OP_TYPEOF
	{REGISTER, JUMP, ANY, ANY},               // OP_PUSH_TRAP
	{ANY, ANY, ANY, ANY},                     // OP_POP_TRAP
	{REGISTER, ANY, ANY, ANY},                // OP_THROW
	{REGISTER, ANY, ANY, ANY},                // OP_CLASS
	{ANY, REGISTER, REGISTER, REGISTER},      // OP_NEW_MEMBER
	{ANY, ANY, ANY, ANY},                     // OP_CLEAR_SCOPE, which stops at the top of the frame
};
// Rows are found by opcode. A forgotten row stops the build here; two rows in the wrong order do
// not, and their operands would be held to the wrong bounds.
static_assert(std::size(OPERANDS) == OP_COUNT);

template <class T>
bool IsIndexOf(int64_t index, const std::span<T> &table)
{
	return index >= 0 && index < static_cast<int64_t>(table.size());
}

bool IsTextOrNull(const tagScrObject &value) { return value.type == SCRT_STRING || value.IsNull(); }

class CodeCheck {
public:
	explicit CodeCheck(const ScrFunctionProto &function) : function(function) {}

	bool IsRight(int32_t position) const
	{
		const ScrInstruction &i = this->function.instructions[position];
		// Has to come before the lookup, which has no row for such a code.
		if (i.opcode >= OP_COUNT) return true; // it does nothing
		const Operands &operands = OPERANDS[i.opcode];
		// Single operands go first: HoldsTogether leaves out what the row has tested, such as argC
		// of OP_FOREACH.
		return this->IsRight(operands.a, i.argA, position) && this->IsRight(operands.b, i.argB, position) &&
			   this->IsRight(operands.c, i.argC, position) && this->IsRight(operands.d, i.argD, position) &&
			   this->HoldsTogether(i, position);
	}

	bool IsRegister(int64_t number) const { return number >= 0 && number < this->function.stack_size; }

private:
	bool IsRight(Operand kind, int32_t value, int32_t position) const
	{
		switch (kind) {
			case ANY: return true;
			case REGISTER: return this->IsRegister(value);
			case LITERAL: return IsIndexOf(value, this->function.literals);
			case VALUE: {
				// The rows with a VALUE leave D as ANY, since here it is a switch: 0 makes the
				// operand a register, anything else a literal.
				const bool is_literal = this->function.instructions[position].argD != 0;
				return this->IsRight(is_literal ? LITERAL : REGISTER, value, position);
			}
			// Jumps count from the next instruction. At position 3 of 10 instructions, 5 leads to
			// the last one, 9, while 6 leads to 10 and fails; -4 leads back to 0.
			case JUMP: return this->IsInstruction(int64_t{position} + 1 + value);
			case OUTER: return IsIndexOf(value, this->function.outer_values);
			case FUNCTION: return IsIndexOf(value, this->function.functions);
			// Keeps a short function from asking for a huge table or array: with 50 instructions,
			// 50 elements pass and 51 fail.
			case ROOM: return value >= 0 && value <= static_cast<int64_t>(this->function.instructions.size());
		}
		return false;
	}

	/**
	 * What several operands say together, and those that are out of line. The function that is called and the object
	 * that is iterated lie below the registers that change meanwhile, and so live as long.
	 */
	bool HoldsTogether(const ScrInstruction &i, int32_t position) const
	{
		switch (i.opcode) {
			case OP_CALL:
			// The arguments fill argD registers from argC on, at least one because "this" counts:
			// argC 5 and argD 3 need 5, 6 and 7.
			case OP_TAIL_CALL: return i.argD > 0 && i.argB < i.argC && this->IsRegister(i.argC + i.argD - 1);
			case OP_RETURN:
			case OP_YIELD: return i.argA == SCR_NO_REGISTER || this->IsRegister(i.argB);
			// argB counts registers from argA on: 3 of them from 4 reach up to 6. The sum is made
			// in 64 bits, so a huge count fails instead of overflowing.
			case OP_LOAD_NULLS: return i.argB <= 0 || this->IsRegister(int64_t{i.argA} + i.argB - 1);
			// Two registers share argB: 0x00030007 means 3 and 7. A negative argB gives a negative
			// upper half, which fails.
			case OP_COMPOUND_ARITH: return this->IsRegister(i.argB >> 16) && this->IsRegister(i.argB & 0xFFFF);
			case OP_FOREACH:
				// Three registers from argC on must exist; the row has tested the first, so
				// testing the third settles the second too.
				return i.argA < i.argC && this->IsRegister(i.argC + 2) && this->IsInstruction(position + 2);
			// Counts from this instruction itself, not from the next as a JUMP does: at position
			// 8, 2 leads to 10.
			case OP_FOREACH_CHECK: return this->IsInstruction(int64_t{position} + i.argB);
			case OP_CLASS:
				return (i.argB == -1 || this->IsRegister(i.argB)) &&
					   (i.argC == SCR_NO_REGISTER || this->IsRegister(i.argC));
			// With attributes, a register must lie below argC too, so argC can't be 0.
			case OP_NEW_MEMBER: return (i.argA & NEW_MEMBER_ATTRIBUTES) == 0 || i.argC > 0;
			default: return true;
		}
	}

	bool IsInstruction(int64_t position) const { return IsIndexOf(position, this->function.instructions); }

	const ScrFunctionProto &function;
};

/** Whether a nested function takes its captured and default values from where this one has any. */
bool FitsInto(const ScrFunctionProto &nested, const ScrFunctionProto &function)
{
	const CodeCheck check(function);
	return std::ranges::all_of(nested.default_params, [&](int32_t position) {
		return check.IsRegister(position);
	}) && std::ranges::all_of(nested.outer_values, [&](const ScrOuterVar &outer) {
		switch (outer.kind) {
			// The type comes first, since Integer() would read part of a pointer from a string's
			// word.
			case OUTER_FROM_LOCAL: return outer.source.type == SCRT_INTEGER && check.IsRegister(outer.source.Integer());
			case OUTER_BY_NAME: return outer.source.type == SCRT_STRING;
			case OUTER_FROM_OUTER:
				return outer.source.type == SCRT_INTEGER && IsIndexOf(outer.source.Integer(), function.outer_values);
		}
		return false;
	});
}

} // namespace

const char *FindFault(const ScrFunctionProto &function)
{
	const auto is_text = [](const tagScrObject &value) { return value.type == SCRT_STRING; };
	if (!IsTextOrNull(function.name) || !IsTextOrNull(function.source_name)) return "a function's name is no text";
	if (!std::ranges::all_of(function.parameters, is_text)) return "a parameter's name is no text";

	const int32_t parameters = static_cast<int32_t>(function.parameters.size());
	// "this" is a parameter too, so there is at least one. Defaults must be fewer than parameters:
	// three parameters allow two at most.
	if (parameters == 0 || static_cast<int32_t>(function.default_params.size()) >= parameters) {
		return "a function has a wrong number of parameters";
	}
	if (function.stack_size < parameters || function.stack_size > SCR_MAX_FRAME_SLOTS) {
		return "a function has a wrong number of registers";
	}

	const CodeCheck check(function);
	for (const ScrLocalVarInfo &variable : function.local_vars) {
		if (!IsTextOrNull(variable.name) || !check.IsRegister(variable.position)) return "a variable is out of place";
	}
	// Without a return at the end, execution could run on behind the last instruction. Emptiness
	// is tested first because back() needs an element.
	if (function.instructions.empty() || function.instructions.back().opcode != OP_RETURN) {
		return "a function doesn't end with a return";
	}
	for (int32_t position = 0; position < static_cast<int32_t>(function.instructions.size()); position++) {
		if (!check.IsRight(position)) return "an instruction leads out of its function";
	}
	for (const ScrObjectPtr &nested : function.functions) {
		// FunctionProto() doesn't look at the type, so whoever fills the list must put only
		// prototypes there.
		if (!FitsInto(*nested.FunctionProto(), function)) return "a function takes values from where there are none";
	}
	return nullptr;
}
