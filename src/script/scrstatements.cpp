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
	_function->AddLineInfos(_lexer._current_line, _line_info);
	switch (_token) {
		case ';': Lex(); break;
		case '{': BlockStatement(); break;
		case TOK_IF: IfStatement(); break;
		case TOK_WHILE: WhileStatement(); break;
		case TOK_DO: DoWhileStatement(); break;
		case TOK_FOR: ForStatement(); break;
		case TOK_FOREACH: ForEachStatement(); break;
		case TOK_SWITCH: SwitchStatement(); break;
		case TOK_LOCAL: LocalDeclStatement(); break;
		case TOK_RETURN: ReturnStatement(OP_RETURN); break;
		case TOK_YIELD:
			_function->_is_generator = true;
			ReturnStatement(OP_YIELD);
			break;
		case TOK_BREAK: BreakStatement(); break;
		case TOK_CONTINUE: ContinueStatement(); break;
		case TOK_FUNCTION: FunctionStatement(); break;
		case TOK_CLASS: ClassStatement(); break;
		case TOK_ENUM: EnumStatement(); break;
		case TOK_CONST: ConstStatement(); break;
		case TOK_TRY: TryCatchStatement(); break;
		case TOK_THROW:
			Lex();
			CommaExpr();
			_function->AddInstruction(OP_THROW, _function->PopTarget());
			break;
		default:
			CommaExpr();
			_function->PopTarget();
			break;
	}
	_function->SnoozeOpt();
}

void ScrCompiler::Statements()
{
	while (_token != '}' && _token != TOK_CASE && _token != TOK_DEFAULT) {
		Statement();
		if (_lexer._previous_token != '}' && _lexer._previous_token != ';') OptionalSemicolon();
	}
}

/** A statement ends with a semicolon, a line or its block. */
void ScrCompiler::OptionalSemicolon()
{
	if (Accept(';')) return;
	if (!IsAfterNewline() && _token != TOK_END && _token != '}') Error("end of statement expected (; or lf)");
}

void ScrCompiler::BlockStatement()
{
	const int32_t stack_size = _function->GetStackSize();
	Lex();
	Statements();
	Expect('}');
	_function->AddInstruction(OP_CLEAR_SCOPE, stack_size, _function->GetStackSize());
	CleanStack(stack_size);
}

/** A chain of `else if` may be longer than anything may be nested. */
void ScrCompiler::IfStatement()
{
	const int32_t stack_size = _function->GetStackSize();
	scrvector<int32_t> ends;
	bool has_condition = true;
	while (has_condition) {
		Lex();
		const int32_t otherwise = Jump(OP_JUMP_IF_FALSE, Condition());
		Statement();
		if (_token != '}' && _token != TOK_ELSE) OptionalSemicolon();
		CleanStack(stack_size);
		if (_token != TOK_ELSE) {
			LandHere(otherwise);
			break;
		}

		ends.push_back(Jump(OP_JUMP));
		LandHere(otherwise);
		Lex();
		has_condition = _token == TOK_IF;
		if (has_condition) {
			_function->AddLineInfos(_lexer._current_line, _line_info);
		} else {
			Statement();
		}
	}

	/* Each `else` ends a statement. */
	for (size_t i = 0; i < ends.size(); i++) OptionalSemicolon();
	CleanStack(stack_size);
	Resolve(ends, 0, _function->GetCurrentPos());
}

/* ---- Loops ---- */

/**
 * Compiles a loop: `body` compiles everything in which `break` and `continue` belong to it, and returns the position
 * where `continue` goes on.
 */
template <class Body>
void ScrCompiler::Loop(Body body)
{
	const size_t first_break = _function->_unresolved_breaks.size();
	const size_t first_continue = _function->_unresolved_continues.size();
	_function->_break_targets.push_back(0);
	_function->_continue_targets.push_back(0);
	const int32_t continue_position = body();
	Resolve(_function->_unresolved_continues, first_continue, continue_position);
	Resolve(_function->_unresolved_breaks, first_break, _function->GetCurrentPos());
	_function->_break_targets.pop_back();
	_function->_continue_targets.pop_back();
}

void ScrCompiler::LoopBody()
{
	const int32_t stack_size = _function->GetStackSize();
	_function->_body_starts.push_back(stack_size);
	_function->_loop_starts.push_back(stack_size);
	Statement();
	_function->_body_starts.pop_back();
	_function->_loop_starts.pop_back();
	CleanStack(stack_size);
}

void ScrCompiler::WhileStatement()
{
	const int32_t start = _function->GetCurrentPos();
	Lex();
	const int32_t condition = Condition();
	Loop([&] {
		const int32_t end = Jump(OP_JUMP_IF_FALSE, condition);
		LoopBody();
		JumpBack(OP_JUMP, 0, start);
		LandHere(end);
		return start;
	});
}

void ScrCompiler::DoWhileStatement()
{
	Lex();
	const int32_t start = _function->GetCurrentPos();
	Loop([&] {
		LoopBody();
		Expect(TOK_WHILE);
		const int32_t condition_start = _function->GetCurrentPos();
		JumpBack(OP_JUMP_IF_TRUE, Condition(), start);
		return condition_start;
	});
}

void ScrCompiler::ForStatement()
{
	const int32_t stack_size = _function->GetStackSize();
	Lex();
	Expect('(');
	if (_token == TOK_LOCAL) {
		LocalDeclStatement();
	} else if (_token != ';') {
		CommaExpr();
		_function->PopTarget();
	}
	Expect(';');
	_function->SnoozeOpt();

	const int32_t start = _function->GetCurrentPos();
	const bool has_condition = _token != ';';
	int32_t end = 0;
	if (has_condition) {
		CommaExpr();
		end = Jump(OP_JUMP_IF_FALSE, _function->PopTarget());
	}
	Expect(';');
	_function->SnoozeOpt();

	/* The step stands before the body in the text, and behind it in the code. */
	scrvector<ScrInstruction> &code = _function->_instructions;
	const ptrdiff_t step_start = static_cast<ptrdiff_t>(code.size());
	if (_token != ')') {
		CommaExpr();
		_function->PopTarget();
	}
	Expect(')');
	_function->SnoozeOpt();
	const scrvector<ScrInstruction> step(code.begin() + step_start, code.end());
	code.resize(step_start);

	Loop([&] {
		LoopBody();
		const int32_t body_end = _function->GetCurrentPos();
		for (const ScrInstruction &instruction : step) _function->AppendUnchanged(instruction);
		JumpBack(OP_JUMP, 0, start);
		if (has_condition) LandHere(end);
		return body_end;
	});
	CleanStack(stack_size);
}

void ScrCompiler::ForEachStatement()
{
	Lex();
	Expect('(');
	ScrObjectPtr key = CreateString(HIDDEN_KEY);
	ScrObjectPtr value = Expect(TOK_IDENTIFIER);
	if (Accept(',')) {
		key = value;
		value = Expect(TOK_IDENTIFIER);
	}
	Expect(TOK_IN);
	Expression();
	Expect(')');

	const int32_t container = _function->TopTarget();
	const int32_t first_local = _function->GetStackSize();
	for (const ScrObjectPtr &name : {key, value, CreateString(HIDDEN_STATE)}) {
		_function->AddInstruction(OP_LOAD_NULLS, _function->PushLocalVariable(name), 1);
	}

	Loop([&] {
		const int32_t start = _function->GetCurrentPos();
		_function->AddInstruction(OP_FOREACH, container, 0, first_local);
		_function->AddInstruction(OP_FOREACH_CHECK, container, 0, first_local);
		LoopBody();
		JumpBack(OP_JUMP, 0, start);

		/* Both leave the loop from behind the second one. */
		const int32_t exit = _function->GetCurrentPos() - (start + 1);
		_function->SetIntructionParam(start + 1, OPERAND_B, exit);
		_function->SetIntructionParam(start + 2, OPERAND_B, exit);
		return start;
	});
	CleanStack(first_local);
	_function->PopTarget();
}

void ScrCompiler::BreakStatement()
{
	LeaveBody(_function->_break_targets, _function->_body_starts, _function->_unresolved_breaks,
		"'break' has to be in a loop block");
}

void ScrCompiler::ContinueStatement()
{
	LeaveBody(_function->_continue_targets, _function->_loop_starts, _function->_unresolved_continues,
		"'continue' has to be in a loop block");
}

/** Closes the traps and clears the variables of a body, and jumps to where its end will be known. */
void ScrCompiler::LeaveBody(const scrvector<int32_t> &targets, const scrvector<int32_t> &starts,
	scrvector<int32_t> &unresolved, const char *error)
{
	if (targets.empty()) Error("%s", error);
	if (targets.back() > 0) _function->AddInstruction(OP_POP_TRAP, targets.back());
	_function->AddInstruction(OP_CLEAR_SCOPE, starts.back(), _function->GetStackSize());
	unresolved.push_back(Jump(OP_JUMP));
	Lex();
}

/* ---- Other control flow ---- */

void ScrCompiler::SwitchStatement()
{
	Lex();
	Expect('(');
	CommaExpr();
	Expect(')');
	Expect('{');
	const int32_t value = _function->TopTarget();
	const size_t first_break = _function->_unresolved_breaks.size();
	_function->_break_targets.push_back(0);

	constexpr int32_t NONE = -1;
	int32_t mismatch = NONE;
	while (_token == TOK_CASE) {
		int32_t fall_through = NONE;
		if (mismatch != NONE) {
			fall_through = Jump(OP_JUMP);
			LandHere(mismatch);
		}
		Lex();
		Expression();
		Expect(':');
		const int32_t candidate = _function->PopTarget();
		Emit(OP_EQ, candidate, value);
		mismatch = Jump(OP_JUMP_IF_FALSE, _function->PopTarget());
		if (fall_through != NONE) LandHere(fall_through);
		CaseBody();
	}
	if (mismatch != NONE) LandHere(mismatch);
	if (Accept(TOK_DEFAULT)) {
		Expect(':');
		CaseBody();
	}
	Expect('}');

	_function->PopTarget();
	Resolve(_function->_unresolved_breaks, first_break, _function->GetCurrentPos());
	_function->_break_targets.pop_back();
}

void ScrCompiler::CaseBody()
{
	const int32_t stack_size = _function->GetStackSize();
	_function->_body_starts.push_back(stack_size);
	Statements();
	_function->_body_starts.pop_back();
	CleanStack(stack_size);
}

void ScrCompiler::ReturnStatement(ScrOpcode opcode)
{
	Lex();
	const bool has_value = !IsAfterNewline() && _token != TOK_END && _token != ';' && _token != '}';
	const int32_t start = _function->GetCurrentPos() + 1;
	if (has_value) CommaExpr();

	if (opcode == OP_RETURN && _function->_trap_count > 0) {
		_function->AddInstruction(OP_POP_TRAP, _function->_trap_count);
	}
	_function->_return_start = has_value ? start : -1;
	if (has_value) {
		_function->AddInstruction(opcode, 1, _function->PopTarget());
	} else {
		_function->AddInstruction(opcode, SCR_NO_REGISTER);
	}
}

void ScrCompiler::TryCatchStatement()
{
	Lex();
	const int32_t trap = Jump(OP_PUSH_TRAP);
	const auto count_trap = [&](int32_t change) {
		_function->_trap_count += change;
		if (!_function->_break_targets.empty()) _function->_break_targets.back() += change;
		if (!_function->_continue_targets.empty()) _function->_continue_targets.back() += change;
	};
	count_trap(1);
	Statement();
	count_trap(-1);
	_function->AddInstruction(OP_POP_TRAP, 1);
	const int32_t end = Jump(OP_JUMP);
	LandHere(trap);

	Expect(TOK_CATCH);
	Expect('(');
	const ScrObjectPtr name = Expect(TOK_IDENTIFIER);
	Expect(')');
	const int32_t stack_size = _function->GetStackSize();
	_function->SetIntructionParam(trap, OPERAND_A, _function->PushLocalVariable(name));
	Statement();
	LandHere(end);
	CleanStack(stack_size);
}

/* ---- Declarations ---- */

void ScrCompiler::LocalDeclStatement()
{
	do {
		Lex();
		const ScrObjectPtr name = Expect(TOK_IDENTIFIER);
		if (Accept('=')) {
			Expression();
			const int32_t value = _function->PopTarget();
			const int32_t target = _function->PushTarget();
			if (value != target) _function->AddInstruction(OP_MOVE, target, value);
		} else {
			Emit(OP_LOAD_NULLS, 1);
		}
		/* The variable takes over the register. */
		_function->PopTarget();
		_function->PushLocalVariable(name);
	} while (_token == ',');
}

/** Makes a function a member of `this`, or of the object that its name leads to: function a::b::name(). */
void ScrCompiler::FunctionStatement()
{
	Lex();
	ScrObjectPtr name = Expect(TOK_IDENTIFIER);
	_function->PushTarget(0);
	LoadConstant(name);
	while (Accept(TOK_DOUBLE_COLON)) {
		GetMember();
		name = Expect(TOK_IDENTIFIER);
		LoadConstant(name);
	}
	Expect('(');
	FunctionExp(name);
	SetMember(OP_NEW_SLOT);
	_function->PopTarget();
}

void ScrCompiler::ClassStatement()
{
	Lex();
	const ScrExprInfo place = PlaceExpr();
	if (place.lvalue == LVALUE_NONE) Error("invalid class name");
	if (place.lvalue != LVALUE_FIELD) Error("cannot create a class in a local with the syntax(class <local>)");
	ClassExp();
	SetMember(OP_NEW_SLOT);
	_function->PopTarget();
}

/** Constants and enums belong to all scripts of the engine, from here on. */
void ScrCompiler::DefineConstant(const ScrObjectPtr &name, const ScrObjectPtr &value)
{
	if (!_vm->_shared_state->_const_table.Table()->NewSlot(name, value)) Error(SCR_ERROR_MEMORY);
}

void ScrCompiler::EnumStatement()
{
	Lex();
	const ScrObjectPtr name = Expect(TOK_IDENTIFIER);
	Expect('{');
	const ScrObjectPtr members = ScrTable::Create(_vm->_shared_state);
	int32_t next_value = 0;
	while (_token != '}') {
		const ScrObjectPtr member = Expect(TOK_IDENTIFIER);
		const ScrObjectPtr value = Accept('=') ? ExpectScalar() : ScrObjectPtr(next_value++);
		if (!members.Table()->NewSlot(member, value)) Error(SCR_ERROR_MEMORY);
		Accept(',');
	}
	DefineConstant(name, members);
	Lex();
}

void ScrCompiler::ConstStatement()
{
	Lex();
	const ScrObjectPtr name = Expect(TOK_IDENTIFIER);
	Expect('=');
	const ScrObjectPtr value = ExpectScalar();
	OptionalSemicolon();
	DefineConstant(name, value);
}

/* ---- Functions ---- */

/** Compiles the function whose parameters begin here; it becomes the latest nested function of the current one. */
void ScrCompiler::CreateFunction(const ScrObjectPtr &name)
{
	ScrFuncState *const enclosing = _function;
	ScrFuncState *const function = enclosing->PushChildState();
	function->_name = name;
	function->_source_name = _source_name;
	function->AddParameter(CreateString("this"));
	Parameters(*function);
	OuterValues(*function);

	_function = function;
	Statement();
	const int32_t last_line = IsAfterNewline() ? _lexer._last_token_line : _lexer._current_line;
	function->AddLineInfos(last_line, _line_info, true);
	function->AddInstruction(OP_RETURN, SCR_NO_REGISTER);
	function->SetStackSize(0);
	_function = enclosing;
	enclosing->_functions.push_back(function->BuildProto());
	enclosing->PopChildState();
}

/** Default values are evaluated where the function is defined, and wait there in registers for its closure. */
void ScrCompiler::Parameters(ScrFuncState &function)
{
	while (_token != ')') {
		const bool has_defaults = !function._default_params.empty();
		if (_token == TOK_ELLIPSIS) {
			if (has_defaults) Error("function with default parameters cannot have variable number of parameters");
			function._has_varargs = true;
			Lex();
			if (_token != ')') Error("expected ')'");
			break;
		}
		function.AddParameter(Expect(TOK_IDENTIFIER));
		if (Accept('=')) {
			Expression();
			function._default_params.push_back(_function->TopTarget());
		} else if (has_defaults) {
			Error("expected '='");
		}
		if (!Accept(',') && _token != ')') Error("expected ')' or ','");
	}
	Lex();
	for (size_t i = 0; i < function._default_params.size(); i++) _function->PopTarget();
}

/** The names that the function captures: ": (a, b)". */
void ScrCompiler::OuterValues(ScrFuncState &function)
{
	if (!Accept(':')) return;
	Expect('(');
	while (_token != ')') {
		function.AddOuterValue(Expect(TOK_IDENTIFIER));
		if (!Accept(',') && _token != ')') Error("expected ')' or ','");
	}
	Lex();
}
