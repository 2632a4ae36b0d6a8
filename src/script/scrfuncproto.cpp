/*
 * Lays out a function prototype as one heap block, the object followed by its eight tables, and
 * answers questions about it. TableBytes measures the tables, Create carves them from the block
 * and Release destroys their elements before the block goes back under the same byte count.
 * GetLine and GetLocal only read the tables, to turn an instruction into a source line or a live
 * local.
 */
#include "script/scrfuncproto.h"

#include <algorithm>
#include <iterator>

#include "script/scrstate.h"
#include "script/scrvm.h"

namespace {

/** Makes a table of empty records from the block's next bytes. */
template <class T>
std::span<T> Carve(char *&block, int32_t count)
{
	T *first = reinterpret_cast<T *>(block);
	std::uninitialized_value_construct_n(first, count);
	block += count * sizeof(T);
	return {first, static_cast<size_t>(count)};
}

} // namespace

uint64_t ScrFunctionProto::TableBytes(const Counts &counts)
{
	const std::pair<int32_t, size_t> tables[] = {
		{counts.literals, sizeof(ScrObjectPtr)},
		{counts.parameters, sizeof(ScrObjectPtr)},
		{counts.functions, sizeof(ScrObjectPtr)},
		{counts.outer_values, sizeof(ScrOuterVar)},
		{counts.local_vars, sizeof(ScrLocalVarInfo)},
		{counts.instructions, sizeof(ScrInstruction)},
		{counts.lines, sizeof(ScrLineInfo)},
		{counts.default_params, sizeof(int32_t)},
	};
	uint64_t bytes = 0;
	for (const auto &[count, size] : tables) {
		if (count < 0) return UINT64_MAX;
		// Widening before the multiplication keeps the product from wrapping at 32 bits. Counts
		// must not be negative by the time Create uses the result, since it doesn't test for
		// UINT64_MAX.
		bytes += uint64_t{size} * static_cast<uint32_t>(count);
	}
	return bytes;
}

ScrFunctionProto::Counts ScrFunctionProto::GetCounts() const
{
	const auto size = [](const auto &table) { return static_cast<int32_t>(table.size()); };
	return {.literals = size(this->literals),
		.parameters = size(this->parameters),
		.outer_values = size(this->outer_values),
		.local_vars = size(this->local_vars),
		.lines = size(this->lines),
		.default_params = size(this->default_params),
		.instructions = size(this->instructions),
		.functions = size(this->functions)};
}

ScrFunctionProto *ScrFunctionProto::Create(ScrSharedState *shared_state, const Counts &counts)
{
	const size_t bytes = static_cast<size_t>(TableBytes(counts));
	ScrFunctionProto *proto = ScrNew<ScrFunctionProto>(bytes, shared_state->NextNumber(), bytes);

	/* Tables with pointers first, so that each begins where it may. */
	char *block = reinterpret_cast<char *>(proto + 1);
	// Each call moves `block` past its table, so these lines must cover the same tables as
	// TableBytes.
	proto->literals = Carve<ScrObjectPtr>(block, counts.literals);
	proto->parameters = Carve<ScrObjectPtr>(block, counts.parameters);
	proto->functions = Carve<ScrObjectPtr>(block, counts.functions);
	proto->outer_values = Carve<ScrOuterVar>(block, counts.outer_values);
	proto->local_vars = Carve<ScrLocalVarInfo>(block, counts.local_vars);
	proto->instructions = Carve<ScrInstruction>(block, counts.instructions);
	proto->lines = Carve<ScrLineInfo>(block, counts.lines);
	proto->default_params = Carve<int32_t>(block, counts.default_params);
	return proto;
}

void ScrFunctionProto::Release()
{
	// Spans own nothing, so the references in these five tables have to be dropped by hand. The
	// other three tables hold none.
	std::destroy(this->literals.begin(), this->literals.end());
	std::destroy(this->parameters.begin(), this->parameters.end());
	std::destroy(this->functions.begin(), this->functions.end());
	std::destroy(this->outer_values.begin(), this->outer_values.end());
	std::destroy(this->local_vars.begin(), this->local_vars.end());
	ScrDelete(this, this->table_bytes);
}

int32_t ScrFunctionProto::GetLine(const ScrInstruction *instruction) const
{
	if (this->lines.empty()) return 0;
	const ptrdiff_t position = instruction - this->instructions.data();
	// Needs entries sorted by instruction. Starting at the second one leaves std::prev something
	// to return: with entries at 0, 4 and 9, position 6 stops at 9 and yields the line of 4.
	const auto later =
		std::ranges::lower_bound(this->lines.begin() + 1, this->lines.end(), position, {}, &ScrLineInfo::instruction);
	return std::prev(later)->line;
}

const char *ScrFunctionProto::GetLocal(ScrVM *v, int32_t stack_base, int32_t n, int32_t instruction) const
{
	const uint32_t position = static_cast<uint32_t>(instruction);
	v->_shared_state->_account.Charge(this->local_vars.size());
	for (const ScrLocalVarInfo &info : this->local_vars) {
		if (info.start > position || info.end < position || info.name.type != SCRT_STRING) continue;
		// Counts down live named locals only: n = 1 passes over the first match and takes the
		// second.
		if (n-- > 0) continue;
		v->Push(v->GetAt(stack_base + static_cast<int32_t>(info.position)));
		return info.name.String()->Text();
	}
	return nullptr;
}
