/**
 * Statements and function definitions, as the compiler reads them.
 *
 * Instructions of different statements are never merged, so a jump may lead to the start of any statement.
 */
#include "script/scrcompiler.h"
#include "script/scrtable.h"
#include "script/scrvm.h"

namespace {

/* Locals of a foreach loop that no script can name. */
constexpr const char *HIDDEN_KEY = "@INDEX@";
constexpr const char *HIDDEN_STATE = "@ITERATOR@";

} // namespace

void ScrCompiler::Statement()
{
	const NestingScope nesting(*this);
	this->function->AddLineInfos(this->lexer.current_line, this->line_info);
	switch (this->token) {
		case ';': this->Lex(); break;
		case '{': this->BlockStatement(); break;
		case TOK_IF: this->IfStatement(); break;
		case TOK_WHILE: this->WhileStatement(); break;
		case TOK_DO: this->DoWhileStatement(); break;
		case TOK_FOR: this->ForStatement(); break;
		case TOK_FOREACH: this->ForEachStatement(); break;
		case TOK_SWITCH: this->SwitchStatement(); break;
		case TOK_LOCAL: this->LocalDeclStatement(); break;
		case TOK_RETURN: this->ReturnStatement(OP_RETURN); break;
		case TOK_YIELD:
			this->function->is_generator = true;
			this->ReturnStatement(OP_YIELD);
			break;
		case TOK_BREAK: this->BreakStatement(); break;
		case TOK_CONTINUE: this->ContinueStatement(); break;
		case TOK_FUNCTION: this->FunctionStatement(); break;
		case TOK_CLASS: this->ClassStatement(); break;
		case TOK_ENUM: this->EnumStatement(); break;
		case TOK_CONST: this->ConstStatement(); break;
		case TOK_TRY: this->TryCatchStatement(); break;
		case TOK_THROW:
			this->Lex();
			this->CommaExpr();
			this->function->AddInstruction(OP_THROW, this->function->PopTarget());
			break;
		default:
			this->CommaExpr();
			this->function->PopTarget();
			break;
	}
	// Keeps the next instruction from being merged into the last one of this statement, where a
	// jump to the next statement would miss it.
	this->function->SnoozeOpt();
}

void ScrCompiler::Statements()
{
	while (this->token != '}' && this->token != TOK_CASE && this->token != TOK_DEFAULT) {
		this->Statement();
		// A block, or a statement that read its own semicolon, is complete: asking again would
		// refuse `{ } a()` on one line.
		if (this->lexer.previous_token != '}' && this->lexer.previous_token != ';') this->OptionalSemicolon();
	}
}

/** A statement ends with a semicolon, a line or its block. */
void ScrCompiler::OptionalSemicolon()
{
	if (this->Accept(';')) return;
	// A closing brace may follow directly, as in `{ a() }`, but `a() b()` on one line is an error.
	if (!this->IsAfterNewline() && this->token != TOK_END && this->token != '}')
		this->Error("end of statement expected (; or lf)");
}

void ScrCompiler::BlockStatement()
{
	const int32_t stack_size = this->function->GetStackSize();
	this->Lex();
	this->Statements();
	this->Expect('}');
	// Has to read the stack size before CleanStack lowers it: with 3 registers in use before the
	// block and two locals inside, the range is 3 to 5.
	this->function->AddInstruction(OP_CLEAR_SCOPE, stack_size, this->function->GetStackSize());
	this->CleanStack(stack_size);
}

/** A chain of `else if` may be longer than anything may be nested. */
void ScrCompiler::IfStatement()
{
	// Goes around once for each condition instead of calling itself. In `if (a) x; else if (b) y;
	// else z;` a false `a` leads to the test of `b`, a false `b` to `z`, and the jumps behind `x`
	// and `y` wait in `ends` for the position behind `z`.
	const int32_t stack_size = this->function->GetStackSize();
	scrvector<int32_t> ends;
	bool has_condition = true;
	while (has_condition) {
		this->Lex();
		const int32_t otherwise = this->Jump(OP_JUMP_IF_FALSE, this->Condition());
		this->Statement();
		// Reads the semicolon of the branch, which would otherwise hide an `else` behind it.
		if (this->token != '}' && this->token != TOK_ELSE) this->OptionalSemicolon();
		this->CleanStack(stack_size);
		if (this->token != TOK_ELSE) {
			this->LandHere(otherwise);
			break;
		}

		// Has to come before LandHere, so that a false condition lands behind this jump, in the
		// else branch, and is not carried to the end.
		ends.push_back(this->Jump(OP_JUMP));
		this->LandHere(otherwise);
		this->Lex();
		has_condition = this->token == TOK_IF;
		if (has_condition) {
			this->function->AddLineInfos(this->lexer.current_line, this->line_info);
		} else {
			this->Statement();
		}
	}

	/* Each `else` ends a statement. */
	for (size_t i = 0; i < ends.size(); i++) this->OptionalSemicolon();
	this->CleanStack(stack_size);
	this->Resolve(ends, 0, this->function->GetCurrentPos());
}

/* ---- Loops ---- */

/**
 * Compiles a loop: `body` compiles everything in which `break` and `continue` belong to it, and returns the position
 * where `continue` goes on.
 */
template <class Body>
void ScrCompiler::Loop(Body body)
{
	// Entries from this index on belong to this loop, earlier ones to enclosing loops. With two
	// outer breaks pending, this loop resolves from index 2 on.
	const size_t first_break = this->function->unresolved_breaks.size();
	const size_t first_continue = this->function->unresolved_continues.size();
	// Counts the traps open inside this loop, which a break or continue has to close.
	// TryCatchStatement keeps the number up to date.
	this->function->break_targets.push_back(0);
	this->function->continue_targets.push_back(0);
	const int32_t continue_position = body();
	this->Resolve(this->function->unresolved_continues, first_continue, continue_position);
	this->Resolve(this->function->unresolved_breaks, first_break, this->function->GetCurrentPos());
	this->function->break_targets.pop_back();
	this->function->continue_targets.pop_back();
}

void ScrCompiler::LoopBody()
{
	// Break and continue clear the registers from this height up. The counter of a `for` lies
	// below it and survives a continue.
	const int32_t stack_size = this->function->GetStackSize();
	this->function->body_starts.push_back(stack_size);
	this->function->loop_starts.push_back(stack_size);
	this->Statement();
	this->function->body_starts.pop_back();
	this->function->loop_starts.pop_back();
	this->CleanStack(stack_size);
}

void ScrCompiler::WhileStatement()
{
	const int32_t start = this->function->GetCurrentPos();
	this->Lex();
	const int32_t condition = this->Condition();
	this->Loop([&] {
		const int32_t end = this->Jump(OP_JUMP_IF_FALSE, condition);
		this->LoopBody();
		this->JumpBack(OP_JUMP, 0, start);
		this->LandHere(end);
		return start;
	});
}

void ScrCompiler::DoWhileStatement()
{
	this->Lex();
	const int32_t start = this->function->GetCurrentPos();
	this->Loop([&] {
		this->LoopBody();
		this->Expect(TOK_WHILE);
		// A continue goes to the condition, not to the start of the body, so that it can still end
		// the loop.
		const int32_t condition_start = this->function->GetCurrentPos();
		this->JumpBack(OP_JUMP_IF_TRUE, this->Condition(), start);
		return condition_start;
	});
}

void ScrCompiler::ForStatement()
{
	const int32_t stack_size = this->function->GetStackSize();
	this->Lex();
	this->Expect('(');
	if (this->token == TOK_LOCAL) {
		this->LocalDeclStatement();
	} else if (this->token != ';') {
		this->CommaExpr();
		this->function->PopTarget();
	}
	this->Expect(';');
	// The condition is the target of the jump back, so its first instruction must not be merged
	// into the initialiser.
	this->function->SnoozeOpt();

	const int32_t start = this->function->GetCurrentPos();
	const bool has_condition = this->token != ';';
	int32_t end = 0;
	if (has_condition) {
		this->CommaExpr();
		end = this->Jump(OP_JUMP_IF_FALSE, this->function->PopTarget());
	}
	this->Expect(';');
	this->function->SnoozeOpt();

	/* The step stands before the body in the text, and behind it in the code. */
	scrvector<ScrInstruction> &code = this->function->instructions;
	const ptrdiff_t step_start = static_cast<ptrdiff_t>(code.size());
	if (this->token != ')') {
		this->CommaExpr();
		this->function->PopTarget();
	}
	this->Expect(')');
	this->function->SnoozeOpt();
	// Takes the step out of the code, to be put back behind the body. `for (local i = 0; i < 3;
	// i++) f(i)` becomes: set i, test i and leave, f(i), i++, jump to the test.
	const scrvector<ScrInstruction> step(code.begin() + step_start, code.end());
	code.resize(step_start);

	this->Loop([&] {
		this->LoopBody();
		// A continue lands here, in front of the step: going to `start` would skip the `i++`.
		const int32_t body_end = this->function->GetCurrentPos();
		for (const ScrInstruction &instruction : step) this->function->AppendUnchanged(instruction);
		this->JumpBack(OP_JUMP, 0, start);
		if (has_condition) this->LandHere(end);
		return body_end;
	});
	this->CleanStack(stack_size);
}

void ScrCompiler::ForEachStatement()
{
	this->Lex();
	this->Expect('(');
	// In `foreach (v in c)` the only name is the value, and the key gets a hidden local. With two
	// names the first one turns out to be the key.
	ScrObjectPtr key = this->CreateString(HIDDEN_KEY);
	ScrObjectPtr value = this->Expect(TOK_IDENTIFIER);
	if (this->Accept(',')) {
		key = value;
		value = this->Expect(TOK_IDENTIFIER);
	}
	this->Expect(TOK_IN);
	this->Expression();
	this->Expect(')');

	// The container keeps its register for the whole loop, because the loop instructions refer to
	// it in each round.
	const int32_t container = this->function->TopTarget();
	const int32_t first_local = this->function->GetStackSize();
	// Key, value and state have to lie in a row and in this order, since the instructions are told
	// only the first register.
	for (const ScrObjectPtr &name : {key, value, this->CreateString(HIDDEN_STATE)}) {
		this->function->AddInstruction(OP_LOAD_NULLS, this->function->PushLocalVariable(name), 1);
	}

	this->Loop([&] {
		const int32_t start = this->function->GetCurrentPos();
		this->function->AddInstruction(OP_FOREACH, container, 0, first_local);
		this->function->AddInstruction(OP_FOREACH_CHECK, container, 0, first_local);
		this->LoopBody();
		this->JumpBack(OP_JUMP, 0, start);

		/* Both leave the loop from behind the second one. */
		const int32_t exit = this->function->GetCurrentPos() - (start + 1);
		// With `start` at 10 the two instructions stand at 11 and 12. If the jump back is at 18,
		// both get 18 - 11 = 7.
		this->function->SetIntructionParam(start + 1, OPERAND_B, exit);
		this->function->SetIntructionParam(start + 2, OPERAND_B, exit);
		return start;
	});
	this->CleanStack(first_local);
	this->function->PopTarget();
}

void ScrCompiler::BreakStatement()
{
	this->LeaveBody(this->function->break_targets, this->function->body_starts, this->function->unresolved_breaks,
		"'break' has to be in a loop block");
}

void ScrCompiler::ContinueStatement()
{
	// Takes the start of the loop's body, not of the innermost body: in a switch inside a loop,
	// break ends the switch, while continue leaves it and clears its variables too.
	this->LeaveBody(this->function->continue_targets, this->function->loop_starts, this->function->unresolved_continues,
		"'continue' has to be in a loop block");
}

/** Closes the traps and clears the variables of a body, and jumps to where its end will be known. */
void ScrCompiler::LeaveBody(const scrvector<int32_t> &targets, const scrvector<int32_t> &starts,
	scrvector<int32_t> &unresolved, const char *error)
{
	if (targets.empty()) this->Error("%s", error);
	// Closes only the traps opened since the target began: a break within two nested try blocks
	// pops 2, and a try around the loop stays open.
	if (targets.back() > 0) this->function->AddInstruction(OP_POP_TRAP, targets.back());
	// The compiler's own stack keeps its size, as statements behind the break are still compiled
	// with these variables.
	this->function->AddInstruction(OP_CLEAR_SCOPE, starts.back(), this->function->GetStackSize());
	unresolved.push_back(this->Jump(OP_JUMP));
	this->Lex();
}

/* ---- Other control flow ---- */

void ScrCompiler::SwitchStatement()
{
	this->Lex();
	this->Expect('(');
	this->CommaExpr();
	this->Expect(')');
	this->Expect('{');
	const int32_t value = this->function->TopTarget();
	const size_t first_break = this->function->unresolved_breaks.size();
	this->function->break_targets.push_back(0);

	constexpr int32_t NONE = -1;
	int32_t mismatch = NONE;
	while (this->token == TOK_CASE) {
		int32_t fall_through = NONE;
		if (mismatch != NONE) {
			// The previous body jumps over the next test, which makes it fall through: in `case 1:
			// a(); case 2: b();` the value 1 runs both. A failed test of 1 lands behind this jump,
			// on the test of 2.
			fall_through = this->Jump(OP_JUMP);
			this->LandHere(mismatch);
		}
		this->Lex();
		this->Expression();
		this->Expect(':');
		const int32_t candidate = this->function->PopTarget();
		this->Emit(OP_EQ, candidate, value);
		mismatch = this->Jump(OP_JUMP_IF_FALSE, this->function->PopTarget());
		if (fall_through != NONE) this->LandHere(fall_through);
		this->CaseBody();
	}
	// When the last test fails, the code goes on with the default branch or, without one, behind
	// the switch. A default has to stand last, since only the closing brace may follow its body.
	if (mismatch != NONE) this->LandHere(mismatch);
	if (this->Accept(TOK_DEFAULT)) {
		this->Expect(':');
		this->CaseBody();
	}
	this->Expect('}');

	this->function->PopTarget();
	this->Resolve(this->function->unresolved_breaks, first_break, this->function->GetCurrentPos());
	this->function->break_targets.pop_back();
}

void ScrCompiler::CaseBody()
{
	const int32_t stack_size = this->function->GetStackSize();
	this->function->body_starts.push_back(stack_size);
	this->Statements();
	this->function->body_starts.pop_back();
	this->CleanStack(stack_size);
}

void ScrCompiler::ReturnStatement(ScrOpcode opcode)
{
	this->Lex();
	// The value has to begin on the same line: a `return` alone on its line returns nothing,
	// whatever follows below.
	const bool has_value =
		!this->IsAfterNewline() && this->token != TOK_END && this->token != ';' && this->token != '}';
	const int32_t start = this->function->GetCurrentPos() + 1;
	if (has_value) this->CommaExpr();

	// The traps close only after the value is computed, so that an error in it can still be
	// caught. A yield leaves them open, because the function goes on later.
	if (opcode == OP_RETURN && this->function->trap_count > 0) {
		this->function->AddInstruction(OP_POP_TRAP, this->function->trap_count);
	}
	this->function->return_start = has_value ? start : -1;
	if (has_value) {
		this->function->AddInstruction(opcode, 1, this->function->PopTarget());
	} else {
		this->function->AddInstruction(opcode, SCR_NO_REGISTER);
	}
}

void ScrCompiler::TryCatchStatement()
{
	this->Lex();
	// Handled like a jump, as the position of the handler is not known yet. The register for the
	// exception is filled in later still.
	const int32_t trap = this->Jump(OP_PUSH_TRAP);
	// A return closes the traps of the whole function, a break or continue those inside its
	// target. Counting for the innermost target is enough, since no jump goes further out.
	const auto count_trap = [&](int32_t change) {
		this->function->trap_count += change;
		if (!this->function->break_targets.empty()) this->function->break_targets.back() += change;
		if (!this->function->continue_targets.empty()) this->function->continue_targets.back() += change;
	};
	count_trap(1);
	this->Statement();
	// In the catch block this trap is gone already, so jumps out of it must not count it.
	count_trap(-1);
	this->function->AddInstruction(OP_POP_TRAP, 1);
	const int32_t end = this->Jump(OP_JUMP);
	this->LandHere(trap);

	this->Expect(TOK_CATCH);
	this->Expect('(');
	const ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
	this->Expect(')');
	const int32_t stack_size = this->function->GetStackSize();
	this->function->SetIntructionParam(trap, OPERAND_A, this->function->PushLocalVariable(name));
	this->Statement();
	this->LandHere(end);
	this->CleanStack(stack_size);
}

/* ---- Declarations ---- */

void ScrCompiler::LocalDeclStatement()
{
	do {
		this->Lex();
		const ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
		if (this->Accept('=')) {
			this->Expression();
			// A temporary gives up its register and the variable gets the same one, without a
			// move. The value of another variable is copied: with `a` in register 2 and 4
			// registers in use, `local b = a` moves register 2 to 4.
			const int32_t value = this->function->PopTarget();
			const int32_t target = this->function->PushTarget();
			if (value != target) this->function->AddInstruction(OP_MOVE, target, value);
		} else {
			this->Emit(OP_LOAD_NULLS, 1);
		}
		/* The variable takes over the register. */
		this->function->PopTarget();
		// The name is known only from here on, so the right side of `local a = a` means an earlier
		// `a`.
		this->function->PushLocalVariable(name);
	} while (this->token == ',');
}

/** Makes a function a member of `this`, or of the object that its name leads to: function a::b::name(). */
void ScrCompiler::FunctionStatement()
{
	this->Lex();
	ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
	// Register 0 holds `this`, which CreateFunction adds as the first parameter. Each `::`
	// replaces the object by its member: a::b::name ends as the slot `name` in `this.a.b`.
	this->function->PushTarget(0);
	this->LoadConstant(name);
	while (this->Accept(TOK_DOUBLE_COLON)) {
		this->GetMember();
		name = this->Expect(TOK_IDENTIFIER);
		this->LoadConstant(name);
	}
	this->Expect('(');
	this->FunctionExp(name);
	this->SetMember(OP_NEW_SLOT);
	this->function->PopTarget();
}

void ScrCompiler::ClassStatement()
{
	this->Lex();
	const ScrExprInfo place = this->PlaceExpr();
	if (place.lvalue == LVALUE_NONE) this->Error("invalid class name");
	if (place.lvalue != LVALUE_FIELD) this->Error("cannot create a class in a local with the syntax(class <local>)");
	this->ClassExp();
	this->SetMember(OP_NEW_SLOT);
	this->function->PopTarget();
}

/** Constants and enums belong to all scripts of the engine, from here on. */
void ScrCompiler::DefineConstant(const ScrObjectPtr &name, const ScrObjectPtr &value)
{
	// Happens while compiling, not when the script runs: a constant in a branch that never runs is
	// defined all the same.
	if (!this->vm->_shared_state->_const_table.Table()->NewSlot(name, value)) this->Error(SCR_ERROR_MEMORY);
}

void ScrCompiler::EnumStatement()
{
	this->Lex();
	const ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
	this->Expect('{');
	const ScrObjectPtr members = ScrTable::Create(this->vm->_shared_state);
	// Counts only the members without a value of their own: in `enum E { a, b = 10, c }` a is 0, b
	// is 10 and c is 1.
	int32_t next_value = 0;
	while (this->token != '}') {
		const ScrObjectPtr member = this->Expect(TOK_IDENTIFIER);
		const ScrObjectPtr value = this->Accept('=') ? this->ExpectScalar() : ScrObjectPtr(next_value++);
		if (!members.Table()->NewSlot(member, value)) this->Error(SCR_ERROR_MEMORY);
		this->Accept(',');
	}
	this->DefineConstant(name, members);
	this->Lex();
}

void ScrCompiler::ConstStatement()
{
	this->Lex();
	const ScrObjectPtr name = this->Expect(TOK_IDENTIFIER);
	this->Expect('=');
	const ScrObjectPtr value = this->ExpectScalar();
	this->OptionalSemicolon();
	this->DefineConstant(name, value);
}

/* ---- Functions ---- */

/** Compiles the function whose parameters begin here; it becomes the latest nested function of the current one. */
void ScrCompiler::CreateFunction(const ScrObjectPtr &name)
{
	ScrFuncState *const enclosing = this->function;
	ScrFuncState *const function = enclosing->PushChildState();
	function->name = name;
	function->source_name = this->source_name;
	function->AddParameter(this->CreateString("this"));
	this->Parameters(*function);
	this->OuterValues(*function);

	// Until here the enclosing function was the current one, so the code of the default values
	// went there. From here on instructions go into the new function.
	this->function = function;
	this->Statement();
	// The lexer is one token ahead. If that token stands on a new line, the function ended on the
	// line of the token before it.
	const int32_t last_line = this->IsAfterNewline() ? this->lexer.last_token_line : this->lexer.current_line;
	function->AddLineInfos(last_line, this->line_info, true);
	function->AddInstruction(OP_RETURN, SCR_NO_REGISTER);
	function->SetStackSize(0);
	this->function = enclosing;
	enclosing->functions.push_back(function->BuildProto());
	enclosing->PopChildState();
}

/** Default values are evaluated where the function is defined, and wait there in registers for its closure. */
void ScrCompiler::Parameters(ScrFuncState &function)
{
	while (this->token != ')') {
		// Behind the first default each parameter needs one: `(a, b = 1, c)` is an error.
		const bool has_defaults = !function.default_params.empty();
		if (this->token == TOK_ELLIPSIS) {
			if (has_defaults) this->Error("function with default parameters cannot have variable number of parameters");
			function.has_varargs = true;
			this->Lex();
			if (this->token != ')') this->Error("expected ')'");
			break;
		}
		function.AddParameter(this->Expect(TOK_IDENTIFIER));
		if (this->Accept('=')) {
			this->Expression();
			// The register stays taken, so that the next default gets another one. They are all
			// popped together at the end.
			function.default_params.push_back(this->function->TopTarget());
		} else if (has_defaults) {
			this->Error("expected '='");
		}
		if (!this->Accept(',') && this->token != ')') this->Error("expected ')' or ','");
	}
	this->Lex();
	for (size_t i = 0; i < function.default_params.size(); i++) this->function->PopTarget();
}

/** The names that the function captures: ": (a, b)". */
void ScrCompiler::OuterValues(ScrFuncState &function)
{
	if (!this->Accept(':')) return;
	this->Expect('(');
	while (this->token != ')') {
		function.AddOuterValue(this->Expect(TOK_IDENTIFIER));
		if (!this->Accept(',') && this->token != ')') this->Error("expected ')' or ','");
	}
	this->Lex();
}
