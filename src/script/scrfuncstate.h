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
	int32_t TopTarget() const { return this->_targets.back(); }
	int32_t GetStackSize() const { return static_cast<int32_t>(this->_slots.size()); }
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
	void AppendUnchanged(const ScrInstruction &instruction) { this->_instructions.push_back(instruction); }
	void SetIntructionParam(int32_t position, ScrOperand which, int32_t value);
	int32_t GetCurrentPos() const { return static_cast<int32_t>(this->_instructions.size()) - 1; } ///< of the last one
	void SnoozeOpt() { this->_optimize = false; } ///< the next instruction is not merged
	void AddLineInfos(int32_t line, bool emit_line, bool force = false);

	/* Functions. */
	ScrFuncState *PushChildState();
	void PopChildState();
	ScrFunctionProto *BuildProto();

	int32_t _return_start = 0; ///< where the value of the latest return begins; -1 for none
	scrvector<ScrLocalVarInfo> _slots;
	scrvector<int32_t> _targets;
	int32_t _stack_size = 0; ///< the most registers in use at any time
	bool _has_varargs = false;
	bool _is_generator = false;
	scrvector<int32_t> _unresolved_breaks;
	scrvector<int32_t> _unresolved_continues;
	scrvector<ScrObjectPtr> _functions;
	scrvector<ScrObjectPtr> _parameters;
	scrvector<ScrOuterVar> _outer_values;
	scrvector<ScrInstruction> _instructions;
	scrvector<ScrLocalVarInfo> _local_vars; ///< those that have ended
	LiteralMap _literals;
	ScrObjectPtr _name;
	ScrObjectPtr _source_name;
	scrvector<ScrLineInfo> _lines;
	ScrFuncState *_parent;
	scrvector<int32_t> _break_targets;    ///< for each loop or switch, the traps opened in it
	scrvector<int32_t> _continue_targets; ///< for each loop, the traps opened in it
	scrvector<int32_t> _default_params;
	scrvector<int32_t> _body_starts; ///< for each loop or case body, the registers in use before it
	scrvector<int32_t> _loop_starts; ///< the same for loop bodies alone
	int32_t _last_line = 0;
	int32_t _trap_count = 0;
	bool _optimize = true;
	ScrSharedState *_shared_state;
	scrvector<ScrOwned<ScrFuncState>> _child_states;

private:
	[[noreturn]] void Error(const char *message) const;
	int32_t AddSlot(ScrLocalVarInfo slot);
	bool Merge(ScrInstruction &previous, const ScrInstruction &next);

	const ScrErrorCallback _error;
	void *const _error_target;
};
