/**
 * The instructions of the virtual machine.
 *
 * R[n] is register n of the running function (`this` is R[0]), L[n] its literal n. A jump by d counts from the next
 * instruction. Precompiled scripts store these records byte for byte, so neither numbers nor layout may change.
 */
#pragma once

#include <cstdint>

enum ScrOpcode : uint8_t {
	OP_LINE = 0,                  ///< source line B: tell the debug hook
	OP_LOAD = 1,                  ///< R[A] = L[B]
	OP_LOAD_INT = 2,              ///< R[A] = integer B
	OP_LOAD_FLOAT = 3,            ///< R[A] = float with the bits of B
	OP_LOAD_PAIR = 4,             ///< R[A] = L[B], R[C] = L[D]
	OP_TAIL_CALL = 5,             ///< as OP_CALL, reusing the frame for a script function
	OP_CALL = 6,                  ///< R[A] = call R[B] with the D arguments from R[C] on
	OP_PREP_CALL = 7,             ///< R[A] = R[C][R[B]], R[D] = the call's `this`
	OP_PREP_CALL_LITERAL = 8,     ///< R[A] = R[C][L[B]], R[D] = the call's `this`
	OP_GET_LITERAL = 9,           ///< R[A] = R[C][L[B]]
	OP_MOVE = 10,                 ///< R[A] = R[B]
	OP_NEW_SLOT = 11,             ///< R[B][R[C]] <- R[D]; R[A] = R[D]
	OP_DELETE = 12,               ///< R[A] = delete R[B][R[C]]
	OP_SET = 13,                  ///< R[B][R[C]] = R[D]; R[A] = R[D]
	OP_GET = 14,                  ///< R[A] = R[B][R[C]]
	OP_EQ = 15,                   ///< R[A] = R[C] == (D ? L[B] : R[B])
	OP_NE = 16,                   ///< R[A] = R[C] != (D ? L[B] : R[B])
	OP_ARITH = 17,                ///< R[A] = R[C] D R[B], D being the operator's character
	OP_BITWISE = 18,              ///< R[A] = R[C] D R[B], D being a ScrBitwiseOp
	OP_RETURN = 19,               ///< return R[B], or null when A is 255
	OP_LOAD_NULLS = 20,           ///< R[A] .. R[A + B - 1] = null
	OP_LOAD_ROOT = 21,            ///< R[A] = root table
	OP_LOAD_BOOL = 22,            ///< R[A] = B != 0
	OP_MOVE_PAIR = 23,            ///< R[A] = R[B], R[C] = R[D]
	OP_JUMP = 24,                 ///< jump by B
	OP_JUMP_IF_TRUE = 25,         ///< if R[A]: jump by B
	OP_JUMP_IF_FALSE = 26,        ///< if not R[A]: jump by B
	OP_LOAD_OUTER = 27,           ///< R[A] = outer value B of the closure
	OP_VARARG_COUNT = 28,         ///< R[A] = number of extra arguments
	OP_GET_VARARG = 29,           ///< R[A] = extra argument R[B]
	OP_NEW_TABLE = 30,            ///< R[A] = new table for B slots
	OP_NEW_ARRAY = 31,            ///< R[A] = new empty array with room for B elements
	OP_APPEND = 32,               ///< append D ? L[B] : R[B] to the array R[A]
	OP_GET_PARENT = 33,           ///< R[A] = delegate or base of R[B]
	OP_COMPOUND_ARITH = 34,       ///< R[A] = R[B >> 16][R[C]] D= R[B & 0xFFFF]
	OP_COMPOUND_ARITH_LOCAL = 35, ///< R[A] = R[B] D= R[C]
	OP_INC = 36,                  ///< R[A] = R[B][R[C]] += D (signed)
	OP_INC_LOCAL = 37,            ///< R[A] = R[B] += D (signed)
	OP_POST_INC = 38,             ///< as OP_INC, R[A] = the old value
	OP_POST_INC_LOCAL = 39,       ///< as OP_INC_LOCAL, R[A] = the old value
	OP_COMPARE = 40,              ///< R[A] = R[C] D R[B], D being a CmpOP
	OP_EXISTS = 41,               ///< R[A] = R[C] in R[B]
	OP_INSTANCEOF = 42,           ///< R[A] = R[C] instanceof R[B]
	OP_AND = 43,                  ///< if not R[C]: R[A] = R[C], jump by B
	OP_OR = 44,                   ///< if R[C]: R[A] = R[C], jump by B
	OP_NEG = 45,                  ///< R[A] = -R[B]
	OP_NOT = 46,                  ///< R[A] = !R[B]
	OP_BITWISE_NOT = 47,          ///< R[A] = ~R[B]
	OP_CLOSURE = 48,              ///< R[A] = closure of nested function B
	OP_YIELD = 49,                ///< yield R[B], or null when A is 255
	OP_RESUME = 50,               ///< R[A] = resume R[B]
	OP_FOREACH = 51,              ///< one step over R[A] into R[C] (key), R[C + 1] (value), R[C + 2] (state)
	OP_FOREACH_CHECK = 52,        ///< if R[A] is a dead generator: jump by B - 1
	OP_DELEGATE = 53,             ///< R[A] = R[B] after its delegate became R[C]
	OP_CLONE = 54,                ///< R[A] = clone R[B]
	OP_TYPEOF = 55,               ///< R[A] = typeof R[B]
	OP_PUSH_TRAP = 56,            ///< errors from here on go to R[A] and the handler at B
	OP_POP_TRAP = 57,             ///< the last A traps end
	OP_THROW = 58,                ///< throw R[A]
	OP_CLASS = 59,                ///< R[A] = class from R[B] (-1: no base) with attributes R[C] (255: none)
	OP_NEW_MEMBER = 60,           ///< R[B][R[C]] <- R[D] with A: ScrMemberFlag
	OP_CLEAR_SCOPE = 61,          ///< R[A] .. R[B + 1] = null where they lie below the top
	OP_COUNT = 62,
};

struct ScrInstruction {
	int32_t argB = 0;
	ScrOpcode opcode = OP_LINE;
	uint8_t argA = 0;
	uint8_t argC = 0;
	uint8_t argD = 0;
};
static_assert(sizeof(ScrInstruction) == 8);

/** In an 8-bit register operand: no value. */
constexpr uint8_t SCR_NO_REGISTER = 0xFF;

/** In D, where it tells whether B is a literal. */
constexpr uint8_t SCR_LITERAL_OPERAND = 0xFF;

enum ScrBitwiseOp : uint8_t {
	BW_AND = 0,
	BW_OR = 2,
	BW_XOR = 3,
	BW_SHIFT_LEFT = 4,
	BW_SHIFT_RIGHT = 5,
	BW_USHIFT_RIGHT = 6,
};

enum CmpOP : uint8_t {
	CMP_GREATER = 0,
	CMP_GREATER_EQUAL = 2,
	CMP_LESS = 3,
	CMP_LESS_EQUAL = 4,
};

/** What OP_NEW_MEMBER carries in A. */
enum ScrMemberFlag : uint8_t {
	NEW_MEMBER_ATTRIBUTES = 1 << 0, ///< the attributes are in R[C - 1]
	NEW_MEMBER_STATIC = 1 << 1,
};
