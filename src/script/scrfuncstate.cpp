/*
 * Gathers what the compiler emits for one function and copies it into a finished prototype. The
 * slots mirror the registers in use, the target stack tells which of them hold results still to be
 * consumed, and a new instruction may be folded into the one before it. Names resolve to a slot
 * here or to an outer value found through the parent state. A named local reaches the prototype
 * only after SetStackSize has moved it from the slots to local_vars, so scopes must be closed
 * before BuildProto runs.
 */
#include "script/scrfuncstate.h"

#include <algorithm>

#include "base/log.h"
#include "script/scrstate.h"
#include "script/scrtable.h"

namespace {

constexpr const char *ERROR_TOO_MANY_LOCALS = "internal compiler error: too many locals";

} // namespace

ScrFuncState::ScrFuncState(
	ScrSharedState *shared_state, ScrFuncState *parent, ScrErrorCallback error, void *error_target)
	: parent(parent), _shared_state(shared_state), on_error(error), error_target(error_target)
{
}

void ScrFuncState::Error(const char *message) const
{
	// The callback must leave by other means than returning, such as an exception, because callers
	// go on as if the failed check had held.
	this->on_error(this->error_target, message);
	NOT_REACHED();
}

/* ---- Registers and targets ---- */

int32_t ScrFuncState::AddSlot(ScrLocalVarInfo slot)
{
	// A slot's index is its register number. stack_size keeps the high-water mark, so taking
	// position 4 means that a call needs at least 5 registers, even after the slot is given back.
	const int32_t position = this->GetStackSize();
	if (position >= SCR_MAX_FRAME_SLOTS) this->Error(ERROR_TOO_MANY_LOCALS);
	this->slots.push_back(std::move(slot));
	this->stack_size = std::max(this->stack_size, position + 1);
	return position;
}

int32_t ScrFuncState::AllocStackPos() { return this->AddSlot({}); }

int32_t ScrFuncState::PushTarget(int32_t position)
{
	// An explicit position, such as that of a local, becomes a target without taking a new slot.
	this->targets.push_back(position != -1 ? position : this->AllocStackPos());
	return this->targets.back();
}

int32_t ScrFuncState::PopTarget()
{
	const int32_t position = this->targets.back();
	this->targets.pop_back();
	// A named local keeps its register until its scope ends. For a temporary, pop_back takes the
	// topmost slot without looking at `position`, so targets must be popped in the reverse order
	// of their allocation.
	if (!this->IsLocal(position)) this->slots.pop_back();
	return position;
}

void ScrFuncState::SetStackSize(int32_t size)
{
	// Closes a scope from the top down. A named local ends at the last instruction emitted so far,
	// while temporaries vanish without a record. A size at or above the present one changes
	// nothing.
	while (this->GetStackSize() > size) {
		ScrLocalVarInfo slot = std::move(this->slots.back());
		this->slots.pop_back();
		if (slot.name.IsNull()) continue;
		slot.end = static_cast<uint32_t>(this->GetCurrentPos());
		this->local_vars.push_back(std::move(slot));
	}
}

bool ScrFuncState::IsLocal(int32_t position) const
{
	// The range test comes first because a register already given back has no slot to look at.
	return position < this->GetStackSize() && !this->slots[position].name.IsNull();
}

int32_t ScrFuncState::PushLocalVariable(const ScrObjectPtr &name)
{
	// The local lives from the next instruction to be emitted. Its end stays 0 until SetStackSize
	// fills it in.
	const uint32_t start = static_cast<uint32_t>(this->instructions.size());
	return this->AddSlot({name, start, 0, static_cast<uint32_t>(this->GetStackSize())});
}

void ScrFuncState::AddParameter(const ScrObjectPtr &name)
{
	this->PushLocalVariable(name);
	this->parameters.push_back(name);
}

int32_t ScrFuncState::GetLocalVariable(const tagScrObject &name) const
{
	// Searching from the top lets an inner declaration hide an outer one: with the same name in
	// registers 1 and 4, the answer is 4.
	for (int32_t position = this->GetStackSize() - 1; position >= 0; position--) {
		if (this->slots[position].name.IsSame(name)) return position;
	}
	return -1;
}

/* ---- Captured values ---- */

int32_t ScrFuncState::GetOuterVariable(const tagScrObject &name) const
{
	const auto found =
		std::ranges::find_if(this->outer_values, [&](const ScrOuterVar &o) { return o.name.IsSame(name); });
	return found == this->outer_values.end() ? -1 : static_cast<int32_t>(found - this->outer_values.begin());
}

void ScrFuncState::AddOuterValue(const ScrObjectPtr &name)
{
	if (this->outer_values.size() >= SCR_MAX_FRAME_SLOTS) this->Error(ERROR_TOO_MANY_LOCALS);
	ScrOuterVar outer{OUTER_BY_NAME, name, name};
	if (this->parent != nullptr) {
		// The parent's locals come before its outer values, as a local there hides a captured
		// name. Only the direct parent is asked, so a value from further out must already be an
		// outer value of the parent, or it stays OUTER_BY_NAME. Duplicates are not looked for
		// here; GetOuterVariable tells whether a name is present.
		if (const int32_t local = this->parent->GetLocalVariable(name); local != -1) {
			outer = {OUTER_FROM_LOCAL, name, local};
		} else if (const int32_t index = this->parent->GetOuterVariable(name); index != -1) {
			outer = {OUTER_FROM_OUTER, name, index};
		}
	}
	this->outer_values.push_back(std::move(outer));
}

/* ---- Literals ---- */

int32_t ScrFuncState::GetConstant(const ScrObjectPtr &value)
{
	// The size before insertion becomes the index of a new literal, and a known one keeps its own.
	// With two literals at 0 and 1, repeating the first gives 0 and a third gives 2. Indices thus
	// stay without gaps, which BuildProto relies on.
	return this->literals.try_emplace(value, static_cast<int32_t>(this->literals.size())).first->second;
}

bool ScrFuncState::IsConstant(const tagScrObject &name, ScrObjectPtr &value) const
{
	return this->_shared_state->_const_table.Table()->Get(name, value);
}

/* ---- Instructions ---- */

void ScrFuncState::AddInstruction(ScrOpcode opcode, int32_t argA, int32_t argB, int32_t argC, int32_t argD)
{
	this->AddInstruction(
		{argB, opcode, static_cast<uint8_t>(argA), static_cast<uint8_t>(argC), static_cast<uint8_t>(argD)});
}

void ScrFuncState::AddInstruction(ScrInstruction instruction)
{
	// The flag holds back one instruction only, as reading it sets it again. This has to happen
	// before Merge, which may clear it for the instruction after this one.
	if (std::exchange(this->optimize, true) && !this->instructions.empty() &&
		this->Merge(this->instructions.back(), instruction))
		return;
	this->AppendUnchanged(instruction);
}

/**
 * The peephole: lets the previous instruction do the work of a new one as well. False when the new one is needed.
 * What the previous one has written may only go elsewhere while it is a temporary, which nobody reads again.
 */
bool ScrFuncState::Merge(ScrInstruction &previous, const ScrInstruction &next)
{
	const uint8_t written = previous.argA;
	const auto is_temporary = [&](int32_t position) { return written == position && !this->IsLocal(position); };
	const bool loads_literal = previous.opcode == OP_LOAD;

	switch (next.opcode) {
		case OP_LINE:
			// A line instruction directly followed by another covers no code, so it goes together
			// with its entry in `lines`. The new one must still be appended, hence false;
			// `previous` is gone after the pop.
			if (previous.opcode != OP_LINE) return false;
			this->instructions.pop_back();
			this->lines.pop_back();
			return false;
		case OP_LOAD:
			// The second index has to fit into the 8 bits of argD. Loading literal 7 into register
			// 2 and literal 9 into register 3 becomes argA 2, argB 7, argC 3, argD 9.
			if (!loads_literal || next.argB > UINT8_MAX) return false;
			previous = {previous.argB, OP_LOAD_PAIR, written, next.argA, static_cast<uint8_t>(next.argB)};
			return true;
		case OP_LOAD_NULLS:
			// Extends a run of registers: start 3 with count 2 covers 3 and 4, so a null for
			// register 5 makes the count 3. It grows by one whatever the new instruction's own
			// count is.
			if (previous.opcode != OP_LOAD_NULLS || written + previous.argB != next.argA) return false;
			previous.argB++;
			return true;
		case OP_PREP_CALL:
			if (!loads_literal || !is_temporary(next.argB)) return false;
			previous = {previous.argB, OP_PREP_CALL_LITERAL, next.argA, next.argC, next.argD};
			return true;
		case OP_GET:
			// The loaded operand is argC here, so the register from argB moves to argC and leaves
			// argB to the literal's index.
			if (!loads_literal || !is_temporary(next.argC)) return false;
			previous = {previous.argB, OP_GET_LITERAL, next.argA, static_cast<uint8_t>(next.argB), 0};
			return true;
		case OP_EQ:
		case OP_NE:
			if (!loads_literal || !is_temporary(next.argB)) return false;
			// The mark in argD tells that argB now holds a literal's index and not a register.
			previous = {previous.argB, next.opcode, next.argA, next.argC, SCR_LITERAL_OPERAND};
			return true;
		case OP_APPEND:
			if (!loads_literal || !is_temporary(next.argB)) return false;
			previous = {previous.argB, OP_APPEND, next.argA, SCR_LITERAL_OPERAND, SCR_LITERAL_OPERAND};
			return true;
		case OP_MOVE:
			switch (previous.opcode) {
				case OP_GET:
				case OP_ARITH:
				case OP_BITWISE:
					// Lets the operation write straight to the final register: a result for
					// temporary 5 that is then moved to 1 goes to 1 at once. Clearing the flag
					// keeps the next instruction from merging with this one.
					if (!is_temporary(next.argB)) return false;
					previous.argA = next.argA;
					this->optimize = false;
					return true;
				case OP_MOVE:
					// No test for a temporary is needed, since both moves are still carried out.
					previous = {previous.argB, OP_MOVE_PAIR, written, next.argA, static_cast<uint8_t>(next.argB)};
					return true;
				default: return false;
			}
		case OP_RETURN: {
			/* Only when the call's result is what the function returns. */
			const bool is_returned =
				next.argA != SCR_NO_REGISTER && written == next.argB && this->return_start < this->GetCurrentPos();
			// Turns the call into a tail call in place, and the return is still appended after it.
			// The outermost function, having no parent, keeps its plain call.
			if (previous.opcode == OP_CALL && this->parent != nullptr && is_returned) previous.opcode = OP_TAIL_CALL;
			return false;
		}
		default: return false;
	}
}

void ScrFuncState::SetIntructionParam(int32_t position, ScrOperand which, int32_t value)
{
	// Patches an instruction that is already emitted. Only argB takes the full value; the others
	// keep the low 8 bits, so 300 would be stored as 44.
	ScrInstruction &instruction = this->instructions[position];
	switch (which) {
		case OPERAND_A: instruction.argA = static_cast<uint8_t>(value); break;
		case OPERAND_B: instruction.argB = value; break;
		case OPERAND_C: instruction.argC = static_cast<uint8_t>(value); break;
		case OPERAND_D: instruction.argD = static_cast<uint8_t>(value); break;
	}
}

void ScrFuncState::AddLineInfos(int32_t line, bool emit_line, bool force)
{
	if (line == this->last_line && !force) return;
	const int32_t position = static_cast<int32_t>(this->instructions.size());
	if (emit_line) this->AddInstruction(OP_LINE, 0, line);
	// Must follow AddInstruction: merging two line instructions removes the last entry of `lines`,
	// which has to be the older one.
	this->lines.push_back({line, position});
	this->last_line = line;
}

/* ---- Functions ---- */

ScrFuncState *ScrFuncState::PushChildState()
{
	// The child is owned here, so the returned pointer is good only until PopChildState.
	this->child_states.emplace_back(
		ScrNew<ScrFuncState>(0, this->_shared_state, this, this->on_error, this->error_target));
	return this->child_states.back().get();
}

void ScrFuncState::PopChildState() { this->child_states.pop_back(); }

ScrFunctionProto *ScrFuncState::BuildProto()
{
	const auto size = [](const auto &list) { return static_cast<int32_t>(list.size()); };
	ScrFunctionProto *proto =
		ScrFunctionProto::Create(this->_shared_state, {.literals = size(this->literals),
														  .parameters = size(this->parameters),
														  .outer_values = size(this->outer_values),
														  .local_vars = size(this->local_vars),
														  .lines = size(this->lines),
														  .default_params = size(this->default_params),
														  .instructions = size(this->instructions),
														  .functions = size(this->functions)});
	proto->source_name = this->source_name;
	proto->name = this->name;
	proto->stack_size = this->stack_size;
	proto->is_generator = this->is_generator;
	proto->has_varargs = this->has_varargs;

	// The map has no useful order, so each literal is put at the index that the instructions
	// already use.
	for (const auto &[value, index] : this->literals) proto->literals[index] = value;
	std::ranges::copy(this->parameters, proto->parameters.begin());
	std::ranges::copy(this->functions, proto->functions.begin());
	std::ranges::copy(this->outer_values, proto->outer_values.begin());
	std::ranges::copy(this->local_vars, proto->local_vars.begin());
	std::ranges::copy(this->instructions, proto->instructions.begin());
	std::ranges::copy(this->lines, proto->lines.begin());
	std::ranges::copy(this->default_params, proto->default_params.begin());
	return proto;
}
