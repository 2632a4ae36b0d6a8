/**
 * The compiler: makes a function prototype of a source text in one pass.
 *
 * There is no syntax tree: each construct emits its instructions as soon as it is recognised, and jumps are completed
 * when their targets are known. An expression leaves the register of its result on the function's target stack. One
 * that ends with a member of an object, with an assignment to follow, leaves the object and the key instead.
 */
#pragma once

#include <string_view>

#include "base/log.h"
#include "script/scrfuncstate.h"
#include "script/scrlexer.h"

/**
 * Compiles a source text; `result` becomes the prototype of its main function.
 * False after a compile error, which is then the machine's last error; with `raise_error` the host's handler hears of
 * it.
 */
bool Compile(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, ScrObjectPtr &result,
	bool raise_error, bool line_info);

/* What an expression denotes, unless it is a register. */
constexpr int32_t LVALUE_NONE = -1;  ///< a value that can't be assigned to
constexpr int32_t LVALUE_FIELD = -2; ///< a member of an object

struct ScrExprInfo {
	bool no_get = false;   ///< the last member is wanted as a place, not read
	bool readonly = false; ///< the register is a copy of a captured value or a constant
	int32_t lvalue = LVALUE_NONE;
};

class ScrCompiler {
public:
	ScrCompiler(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, bool raise_error, bool line_info);

	bool Compile(ScrObjectPtr &result);

private:
	/** Counts how deep the source is nested. Whatever may contain itself opens one. */
	class NestingScope {
	public:
		explicit NestingScope(ScrCompiler &compiler);
		~NestingScope() { this->nesting--; }
		NestingScope(const NestingScope &) = delete;
		NestingScope &operator=(const NestingScope &) = delete;

	private:
		int32_t &nesting;
	};

	/* Tokens and errors. */
	void CompileMain(ScrObjectPtr &result);
	[[noreturn]] void Error(const char *format, ...) PRINTF_LIKE(2, 3);
	[[noreturn]] static void ThrowError(void *compiler, const char *message);
	void Lex();
	bool Accept(int32_t token); ///< takes the token if it is the current one
	ScrObjectPtr Expect(int32_t token);
	ScrObjectPtr ExpectScalar();
	bool IsAfterNewline() const { return this->lexer.previous_token == '\n'; }
	ScrObjectPtr CreateString(std::string_view text);

	/* Expressions, from the loosest binding to the tightest. */
	void CommaExpr();
	void Expression();
	void Assignment();
	void Conditional();
	void LogicalOrExp();
	void LogicalAndExp();
	void ShortCircuit(ScrOpcode opcode, void (ScrCompiler::*right_side)());
	void BinaryExp(int32_t loosest);
	void PrefixedExpr();
	ScrExprInfo PlaceExpr(); ///< the same, for what is to be changed and not read
	void Factor();

	/* Members and calls. */
	bool NeedGet() const;
	void GetMember();
	void FinishMember();
	void SetMember(ScrOpcode opcode);
	void MemberAccess();
	void IndexAccess();
	void Call();
	void FunctionCallArgs();

	/* Factors. */
	void NameExp();
	void ConstantExp(const ScrObjectPtr &name, const ScrObjectPtr &value);
	void LoadConstant(const ScrObjectPtr &value);
	void UnaryOP(ScrOpcode opcode);
	void StepExp();
	void EmitStep(int32_t token, const ScrExprInfo &place, ScrOpcode member_opcode, ScrOpcode local_opcode);
	void DeleteExp();
	void DelegateExp();
	void ArrayExp();
	void TableExp(int32_t terminator);
	int32_t ParseTableOrClass(int32_t separator, int32_t terminator);
	void TableEntry(bool has_attributes);
	void ClassExp();
	void FunctionExp(const ScrObjectPtr &name);

	/* Statements. */
	void Statement();
	void Statements();
	void OptionalSemicolon();
	void BlockStatement();
	void IfStatement();
	void WhileStatement();
	void DoWhileStatement();
	void ForStatement();
	void ForEachStatement();
	void SwitchStatement();
	void LocalDeclStatement();
	void ReturnStatement(ScrOpcode opcode);
	void BreakStatement();
	void ContinueStatement();
	void LeaveBody(const scrvector<int32_t> &targets, const scrvector<int32_t> &starts, scrvector<int32_t> &unresolved,
		const char *error);
	void FunctionStatement();
	void ClassStatement();
	void EnumStatement();
	void ConstStatement();
	void DefineConstant(const ScrObjectPtr &name, const ScrObjectPtr &value);
	void TryCatchStatement();

	/* Functions. */
	void CreateFunction(const ScrObjectPtr &name);
	void Parameters(ScrFuncState &function);
	void OuterValues(ScrFuncState &function);

	/* Registers and control flow. A position is that of the last instruction so far; going there means going on behind
	 * it. */
	void Emit(ScrOpcode opcode, int32_t argB = 0, int32_t argC = 0, int32_t argD = 0); ///< into a new target
	void MoveTo(int32_t target);
	void MoveLocalToTemporary();
	void CleanStack(int32_t size);
	int32_t Condition();
	int32_t Jump(ScrOpcode opcode, int32_t argA = 0); ///< to where LandHere says; returns the jump's position
	void LandHere(int32_t jump);
	void JumpBack(ScrOpcode opcode, int32_t argA, int32_t position);
	void Resolve(scrvector<int32_t> &jumps, size_t first, int32_t position);
	void LoopBody();
	void CaseBody();
	template <class Body>
	void Loop(Body body);

	int32_t token = TOK_END;
	ScrFuncState *function = nullptr; ///< the one being compiled
	ScrObjectPtr source_name;
	ScrLexer lexer;
	const bool line_info;
	const bool raise_error;
	scrvector<ScrExprInfo> expression_infos; ///< of the expressions in progress, the innermost last
	ScrVM *const vm;
	int32_t nesting = 0;
};
