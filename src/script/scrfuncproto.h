/**
 * Function prototypes: what the compiler makes of a function and the virtual machine runs.
 *
 * A prototype never changes once it is built. It is one block: the object, its instructions and its tables.
 */
#pragma once

#include <span>

#include "script/scrobject.h"
#include "script/scropcodes.h"

/** A named local, and the instructions between which it lives. */
struct ScrLocalVarInfo {
	ScrObjectPtr name; ///< null for a temporary
	uint32_t start = 0;
	uint32_t end = 0;      ///< the last one, still included
	uint32_t position = 0; ///< register
};

struct ScrLineInfo {
	int32_t line = 0;
	int32_t instruction = 0; ///< the first one of that line
};

/** Where a closure finds a captured value when it is created. */
enum OuterKind : uint32_t {
	OUTER_FROM_LOCAL = 0, ///< source: a register of the enclosing function
	OUTER_BY_NAME = 1,    ///< source: a name to look up in `this`
	OUTER_FROM_OUTER = 2, ///< source: the index of an outer value of the enclosing closure
};

struct ScrOuterVar {
	OuterKind kind = OUTER_FROM_LOCAL;
	ScrObjectPtr name;
	ScrObjectPtr source;
};

class ScrFunctionProto final : public ScrRefCounted {
public:
	static constexpr tagScrObjectType TYPE = SCRT_FUNCPROTO;

	/** In the order in which precompiled scripts store the counts. */
	struct Counts {
		int32_t literals = 0;
		int32_t parameters = 0;
		int32_t outer_values = 0;
		int32_t local_vars = 0;
		int32_t lines = 0;
		int32_t default_params = 0;
		int32_t instructions = 0;
		int32_t functions = 0;
	};

	/** What tables of these sizes take; more than anybody has when a count is negative. */
	static uint64_t TableBytes(const Counts &counts);
	Counts GetCounts() const;

	/** A prototype with tables of these sizes, still to be filled. */
	static ScrFunctionProto *Create(ScrSharedState *shared_state, const Counts &counts);
	void Release() override;

	/** The source line of an instruction; 0 without line entries. */
	int32_t GetLine(const ScrInstruction *instruction) const;

	/**
	 * Pushes the n-th local that lives at an instruction, counted in the order of the table, and returns its name.
	 * Null, and nothing pushed, when there is none.
	 */
	const char *GetLocal(ScrVM *v, int32_t stack_base, int32_t n, int32_t instruction) const;

	bool Save(ScrVM *v, void *pointer, ScrWriteFunction write) const;
	static bool Load(ScrVM *v, void *pointer, ScrReadFunction read, ScrObjectPtr &result);

	ScrObjectPtr source_name;
	ScrObjectPtr name;      ///< null for a function without one
	int32_t stack_size = 0; ///< registers that a call needs
	bool is_generator = false;
	bool has_varargs = false;
	std::span<ScrInstruction> instructions;
	std::span<ScrObjectPtr> literals;
	std::span<ScrObjectPtr> parameters; ///< their names, "this" first
	std::span<ScrObjectPtr> functions;  ///< the prototypes of the functions defined inside
	std::span<ScrOuterVar> outer_values;
	std::span<ScrLineInfo> lines;
	std::span<ScrLocalVarInfo> local_vars;
	std::span<int32_t> default_params; ///< registers of the enclosing function that hold the default values

private:
	template <class T, class... Args>
	friend T *ScrNew(size_t extra, Args &&...args);

	ScrFunctionProto(uint32_t number, size_t table_bytes) : ScrRefCounted(number), table_bytes(table_bytes) {}

	const size_t table_bytes;
};
