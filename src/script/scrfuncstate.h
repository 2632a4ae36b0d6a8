/**
 * A function while it is being compiled: its registers, its instructions and everything they refer to.
 *
 * Expressions hand their results on through the target stack of registers. Temporaries are taken and given back in
 * stack order, so the temporary popped last is always the topmost register.
 */
#pragma once

#include <unordered_map>

#include "script/scrfuncproto.h"
#include "script/scrmem.h"

/** The operands of an instruction, as SetIntructionParam counts them. */
enum ScrOperand : int32_t {
	OPERAND_A = 0,
	OPERAND_B = 1,
	OPERAND_C = 2,
	OPERAND_D = 3,
};

class ScrFuncState {
public:
	/** From a literal to its index. A source may hold tens of thousands, and their texts may begin alike. */
	struct LiteralHash {
		size_t operator()(const tagScrObject &value) const { return ScrOrderOf(value); }
	};
	struct IsSameLiteral {
		bool operator()(const tagScrObject &a, const tagScrObject &b) const { return a.IsSame(b); }
	};
	using LiteralMap = std::unordered_map<ScrObjectPtr, int32_t, LiteralHash, IsSameLiteral,
		ScrAllocator<std::pair<const ScrObjectPtr, int32_t>>>;

	ScrFuncState(ScrSharedState *shared_state, ScrFuncState *parent, ScrErrorCallback error, void *error_target);
	ScrFuncState(const ScrFuncState &) = delete;
	ScrFuncState &operator=(const ScrFuncState &) = delete;

	/* Registers and targets. */
	int32_t AllocStackPos();
	int32_t PushTarget(int32_t position = -1); ///< -1 takes a new temporary
	int32_t PopTarget();
	int32_t TopTarget() const { return this->targets.back(); }
	int32_t GetStackSize() const { return static_cast<int32_t>(this->slots.size()); }
	void SetStackSize(int32_t size);
	bool IsLocal(int32_t position) const;
	int32_t PushLocalVariable(const ScrObjectPtr &name);
	void AddParameter(const ScrObjectPtr &name);
	int32_t GetLocalVariable(const tagScrObject &name) const; ///< -1 when there is none

	/* Captured values. */
	int32_t GetOuterVariable(const tagScrObject &name) const; ///< -1 when there is none
	void AddOuterValue(const ScrObjectPtr &name);

	/* Literals and named constants. */
	int32_t GetConstant(const ScrObjectPtr &value);                       ///< the literal's index; null is no literal
	bool IsConstant(const tagScrObject &name, ScrObjectPtr &value) const; ///< of the script's named constants

	/* Instructions. */
	void AddInstruction(ScrOpcode opcode, int32_t argA = 0, int32_t argB = 0, int32_t argC = 0, int32_t argD = 0);
	void AddInstruction(ScrInstruction instruction); ///< may merge it with the one before
	void AppendUnchanged(const ScrInstruction &instruction) { this->instructions.push_back(instruction); }
	void SetIntructionParam(int32_t position, ScrOperand which, int32_t value);
	int32_t GetCurrentPos() const { return static_cast<int32_t>(this->instructions.size()) - 1; } ///< of the last one
	void SnoozeOpt() { this->optimize = false; } ///< the next instruction is not merged
	void AddLineInfos(int32_t line, bool emit_line, bool force = false);

	/* Functions. */
	ScrFuncState *PushChildState();
	void PopChildState();
	ScrFunctionProto *BuildProto();

	int32_t return_start = 0; ///< where the value of the latest return begins; -1 for none
	scrvector<ScrLocalVarInfo> slots;
	scrvector<int32_t> targets;
	int32_t stack_size = 0; ///< the most registers in use at any time
	bool has_varargs = false;
	bool is_generator = false;
	scrvector<int32_t> unresolved_breaks;
	scrvector<int32_t> unresolved_continues;
	scrvector<ScrObjectPtr> functions;
	scrvector<ScrObjectPtr> parameters;
	scrvector<ScrOuterVar> outer_values;
	scrvector<ScrInstruction> instructions;
	scrvector<ScrLocalVarInfo> local_vars; ///< those that have ended
	LiteralMap literals;
	ScrObjectPtr name;
	ScrObjectPtr source_name;
	scrvector<ScrLineInfo> lines;
	ScrFuncState *parent;
	scrvector<int32_t> break_targets;    ///< for each loop or switch, the traps opened in it
	scrvector<int32_t> continue_targets; ///< for each loop, the traps opened in it
	scrvector<int32_t> default_params;
	scrvector<int32_t> body_starts; ///< for each loop or case body, the registers in use before it
	scrvector<int32_t> loop_starts; ///< the same for loop bodies alone
	int32_t last_line = 0;
	int32_t trap_count = 0;
	bool optimize = true;
	ScrSharedState *_shared_state;
	scrvector<ScrOwned<ScrFuncState>> child_states;

private:
	[[noreturn]] void Error(const char *message) const;
	int32_t AddSlot(ScrLocalVarInfo slot);
	bool Merge(ScrInstruction &previous, const ScrInstruction &next);

	const ScrErrorCallback on_error;
	void *const error_target;
};
