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
	: _parent(parent), _shared_state(shared_state), _error(error), _error_target(error_target)
{
}

void ScrFuncState::Error(const char *message) const
{
	_error(_error_target, message);
	NOT_REACHED();
}

/* ---- Registers and targets ---- */

int32_t ScrFuncState::AddSlot(ScrLocalVarInfo slot)
{
	const int32_t position = GetStackSize();
	if (position >= SCR_MAX_FRAME_SLOTS) Error(ERROR_TOO_MANY_LOCALS);
	_slots.push_back(std::move(slot));
	_stack_size = std::max(_stack_size, position + 1);
	return position;
}

int32_t ScrFuncState::AllocStackPos() { return AddSlot({}); }

int32_t ScrFuncState::PushTarget(int32_t position)
{
	_targets.push_back(position != -1 ? position : AllocStackPos());
	return _targets.back();
}

int32_t ScrFuncState::PopTarget()
{
	const int32_t position = _targets.back();
	_targets.pop_back();
	if (!IsLocal(position)) _slots.pop_back();
	return position;
}

void ScrFuncState::SetStackSize(int32_t size)
{
	while (GetStackSize() > size) {
		ScrLocalVarInfo slot = std::move(_slots.back());
		_slots.pop_back();
		if (slot.name.IsNull()) continue;
		slot.end = static_cast<uint32_t>(GetCurrentPos());
		_local_vars.push_back(std::move(slot));
	}
}

bool ScrFuncState::IsLocal(int32_t position) const
{
	return position < GetStackSize() && !_slots[position].name.IsNull();
}

int32_t ScrFuncState::PushLocalVariable(const ScrObjectPtr &name)
{
	const uint32_t start = static_cast<uint32_t>(_instructions.size());
	return AddSlot({name, start, 0, static_cast<uint32_t>(GetStackSize())});
}

void ScrFuncState::AddParameter(const ScrObjectPtr &name)
{
	PushLocalVariable(name);
	_parameters.push_back(name);
}

int32_t ScrFuncState::GetLocalVariable(const tagScrObject &name) const
{
	for (int32_t position = GetStackSize() - 1; position >= 0; position--) {
		if (_slots[position].name.IsSame(name)) return position;
	}
	return -1;
}

/* ---- Captured values ---- */

int32_t ScrFuncState::GetOuterVariable(const tagScrObject &name) const
{
	const auto found = std::ranges::find_if(_outer_values, [&](const ScrOuterVar &o) { return o.name.IsSame(name); });
	return found == _outer_values.end() ? -1 : static_cast<int32_t>(found - _outer_values.begin());
}

void ScrFuncState::AddOuterValue(const ScrObjectPtr &name)
{
	if (_outer_values.size() >= SCR_MAX_FRAME_SLOTS) Error(ERROR_TOO_MANY_LOCALS);
	ScrOuterVar outer{OUTER_BY_NAME, name, name};
	if (_parent != nullptr) {
		if (const int32_t local = _parent->GetLocalVariable(name); local != -1) {
			outer = {OUTER_FROM_LOCAL, name, local};
		} else if (const int32_t index = _parent->GetOuterVariable(name); index != -1) {
			outer = {OUTER_FROM_OUTER, name, index};
		}
	}
	_outer_values.push_back(std::move(outer));
}

/* ---- Literals ---- */

int32_t ScrFuncState::GetConstant(const ScrObjectPtr &value)
{
	return _literals.try_emplace(value, static_cast<int32_t>(_literals.size())).first->second;
}

bool ScrFuncState::IsConstant(const tagScrObject &name, ScrObjectPtr &value) const
{
	return _shared_state->_const_table.Table()->Get(name, value);
}

/* ---- Instructions ---- */

void ScrFuncState::AddInstruction(ScrOpcode opcode, int32_t argA, int32_t argB, int32_t argC, int32_t argD)
{
	AddInstruction({argB, opcode, static_cast<uint8_t>(argA), static_cast<uint8_t>(argC), static_cast<uint8_t>(argD)});
}

void ScrFuncState::AddInstruction(ScrInstruction instruction)
{
	if (std::exchange(_optimize, true) && !_instructions.empty() && Merge(_instructions.back(), instruction)) return;
	AppendUnchanged(instruction);
}

/**
 * The peephole: lets the previous instruction do the work of a new one as well. False when the new one is needed.
 * What the previous one has written may only go elsewhere while it is a temporary, which nobody reads again.
 */
bool ScrFuncState::Merge(ScrInstruction &previous, const ScrInstruction &next)
{
	const uint8_t written = previous.argA;
	const auto is_temporary = [&](int32_t position) { return written == position && !IsLocal(position); };
	const bool loads_literal = previous.opcode == OP_LOAD;

	switch (next.opcode) {
		case OP_LINE:
			if (previous.opcode != OP_LINE) return false;
			_instructions.pop_back();
			_lines.pop_back();
			return false;
		case OP_LOAD:
			if (!loads_literal || next.argB > UINT8_MAX) return false;
			previous = {previous.argB, OP_LOAD_PAIR, written, next.argA, static_cast<uint8_t>(next.argB)};
			return true;
		case OP_LOAD_NULLS:
			if (previous.opcode != OP_LOAD_NULLS || written + previous.argB != next.argA) return false;
			previous.argB++;
			return true;
		case OP_PREP_CALL:
			if (!loads_literal || !is_temporary(next.argB)) return false;
			previous = {previous.argB, OP_PREP_CALL_LITERAL, next.argA, next.argC, next.argD};
			return true;
		case OP_GET:
			if (!loads_literal || !is_temporary(next.argC)) return false;
			previous = {previous.argB, OP_GET_LITERAL, next.argA, static_cast<uint8_t>(next.argB), 0};
			return true;
		case OP_EQ:
		case OP_NE:
			if (!loads_literal || !is_temporary(next.argB)) return false;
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
					if (!is_temporary(next.argB)) return false;
					previous.argA = next.argA;
					_optimize = false;
					return true;
				case OP_MOVE:
					previous = {previous.argB, OP_MOVE_PAIR, written, next.argA, static_cast<uint8_t>(next.argB)};
					return true;
				default: return false;
			}
		case OP_RETURN: {
			/* Only when the call's result is what the function returns. */
			const bool is_returned =
				next.argA != SCR_NO_REGISTER && written == next.argB && _return_start < GetCurrentPos();
			if (previous.opcode == OP_CALL && _parent != nullptr && is_returned) previous.opcode = OP_TAIL_CALL;
			return false;
		}
		default: return false;
	}
}

void ScrFuncState::SetIntructionParam(int32_t position, ScrOperand which, int32_t value)
{
	ScrInstruction &instruction = _instructions[position];
	switch (which) {
		case OPERAND_A: instruction.argA = static_cast<uint8_t>(value); break;
		case OPERAND_B: instruction.argB = value; break;
		case OPERAND_C: instruction.argC = static_cast<uint8_t>(value); break;
		case OPERAND_D: instruction.argD = static_cast<uint8_t>(value); break;
	}
}

void ScrFuncState::AddLineInfos(int32_t line, bool emit_line, bool force)
{
	if (line == _last_line && !force) return;
	const int32_t position = static_cast<int32_t>(_instructions.size());
	if (emit_line) AddInstruction(OP_LINE, 0, line);
	_lines.push_back({line, position});
	_last_line = line;
}

/* ---- Functions ---- */

ScrFuncState *ScrFuncState::PushChildState()
{
	_child_states.emplace_back(ScrNew<ScrFuncState>(0, _shared_state, this, _error, _error_target));
	return _child_states.back().get();
}

void ScrFuncState::PopChildState() { _child_states.pop_back(); }

ScrFunctionProto *ScrFuncState::BuildProto()
{
	const auto size = [](const auto &list) { return static_cast<int32_t>(list.size()); };
	ScrFunctionProto *proto = ScrFunctionProto::Create(_shared_state, {.literals = size(_literals),
																		  .parameters = size(_parameters),
																		  .outer_values = size(_outer_values),
																		  .local_vars = size(_local_vars),
																		  .lines = size(_lines),
																		  .default_params = size(_default_params),
																		  .instructions = size(_instructions),
																		  .functions = size(_functions)});
	proto->_source_name = _source_name;
	proto->_name = _name;
	proto->_stack_size = _stack_size;
	proto->_is_generator = _is_generator;
	proto->_has_varargs = _has_varargs;

	for (const auto &[value, index] : _literals) proto->_literals[index] = value;
	std::ranges::copy(_parameters, proto->_parameters.begin());
	std::ranges::copy(_functions, proto->_functions.begin());
	std::ranges::copy(_outer_values, proto->_outer_values.begin());
	std::ranges::copy(_local_vars, proto->_local_vars.begin());
	std::ranges::copy(_instructions, proto->_instructions.begin());
	std::ranges::copy(_lines, proto->_lines.begin());
	std::ranges::copy(_default_params, proto->_default_params.begin());
	return proto;
}
