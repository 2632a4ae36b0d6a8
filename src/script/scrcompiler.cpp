#include "script/scrcompiler.h"

#include <cstdarg>

#include "script/scrvm.h"

namespace {

/** Ends a compilation. */
struct CompileError {
	char message[256];
};

/** How error messages call a token that is no single character. */
const char *TokenName(int32_t token)
{
	switch (token) {
		case TOK_IDENTIFIER: return "IDENTIFIER";
		case TOK_STRING_LITERAL: return "STRING_LITERAL";
		case TOK_INTEGER: return "INTEGER";
		case TOK_FLOAT: return "FLOAT";
		default: return ScrLexer::Tok2Str(token);
	}
}

} // namespace

bool Compile(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, ScrObjectPtr &result,
	bool raise_error, bool line_info)
{
	return ScrCompiler(v, feed, pointer, source_name, raise_error, line_info).Compile(result);
}

ScrCompiler::ScrCompiler(
	ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, bool raise_error, bool line_info)
	: _lexer(feed, pointer, ThrowError, this), _line_info(line_info), _raise_error(raise_error), _vm(v)
{
	if (source_name != nullptr) _source_name = CreateString(source_name);
}

bool ScrCompiler::Compile(ScrObjectPtr &result)
{
	try {
		CompileMain(result);
		return true;
	} catch (const CompileError &error) {
		const ScrCompilerErrorHandler handler = _vm->_shared_state->_compiler_error_handler;
		if (_raise_error && handler != nullptr) {
			const char *source_name = _source_name.IsNull() ? "unknown" : _source_name.String()->Text();
			handler(_vm, error.message, source_name, _lexer._current_line, _lexer._current_column);
		}
		_vm->_last_error = CreateString(error.message);
		return false;
	}
}

void ScrCompiler::CompileMain(ScrObjectPtr &result)
{
	ScrFuncState main(_vm->_shared_state, nullptr, ThrowError, this);
	_function = &main;
	main._name = CreateString("main");
	main._source_name = _source_name;
	main.AddParameter(CreateString("this"));
	const int32_t stack_size = main.GetStackSize();

	_lexer.Init();
	Lex();
	while (_token != TOK_END) {
		Statement();
		if (_lexer._previous_token != '}') OptionalSemicolon();
	}

	CleanStack(stack_size);
	main.AddLineInfos(_lexer._current_line, _line_info, true);
	main.AddInstruction(OP_RETURN, SCR_NO_REGISTER);
	main.SetStackSize(0);
	result = main.BuildProto();
}

void ScrCompiler::Error(const char *format, ...)
{
	CompileError error;
	va_list arguments;
	va_start(arguments, format);
	vsnprintf(error.message, sizeof(error.message), format, arguments);
	va_end(arguments);
	throw error;
}

void ScrCompiler::ThrowError(void *compiler, const char *message)
{
	static_cast<ScrCompiler *>(compiler)->Error("%s", message);
}

ScrCompiler::NestingScope::NestingScope(ScrCompiler &compiler) : _nesting(compiler._nesting)
{
	if (++_nesting > SCR_MAX_SOURCE_NESTING) compiler.Error(SCR_ERROR_SOURCE_NESTING);
}

ScrObjectPtr ScrCompiler::CreateString(std::string_view text) { return ScrString::Create(_vm->_shared_state, text); }

/* ---- Tokens ---- */

void ScrCompiler::Lex()
{
	const ScrAccount &account = _vm->_shared_state->_account;
	if (!account.CanTake(0)) Error(SCR_ERROR_MEMORY);
	if (account.work + account.delay > SCR_MAX_STUBBORN_OPS) Error(SCR_ERROR_SOURCE_WORK);
	_token = _lexer.Lex();
}

bool ScrCompiler::Accept(int32_t token)
{
	if (_token != token) return false;
	Lex();
	return true;
}

/** Takes a token that has to follow and returns its value, null for one without. */
ScrObjectPtr ScrCompiler::Expect(int32_t token)
{
	/* A constructor may be called by its name. */
	const bool is_name = _token == TOK_CONSTRUCTOR && token == TOK_IDENTIFIER;
	if (_token != token && !is_name) {
		if (token <= UINT8_MAX) Error("expected '%c'", token);
		Error("expected '%s'", TokenName(token));
	}

	ScrObjectPtr value;
	switch (token) {
		case TOK_IDENTIFIER:
		case TOK_STRING_LITERAL: value = CreateString(_lexer._string_value); break;
		case TOK_INTEGER: value = _lexer._integer_value; break;
		case TOK_FLOAT: value = _lexer._float_value; break;
		default: break;
	}
	Lex();
	return value;
}

/** Takes the value of a constant. */
ScrObjectPtr ScrCompiler::ExpectScalar()
{
	if (Accept('-')) {
		if (_token == TOK_INTEGER) return static_cast<int32_t>(0u - static_cast<uint32_t>(Expect(_token).Integer()));
		if (_token == TOK_FLOAT) return -Expect(_token).Float();
		Error("scalar expected : integer,float");
	}
	if (_token != TOK_STRING_LITERAL && _token != TOK_INTEGER && _token != TOK_FLOAT) {
		Error("scalar expected : integer,float or string");
	}
	return Expect(_token);
}

/* ---- Registers and control flow ---- */

void ScrCompiler::Emit(ScrOpcode opcode, int32_t argB, int32_t argC, int32_t argD)
{
	_function->AddInstruction(opcode, _function->PushTarget(), argB, argC, argD);
}

/** Takes the latest result and puts it into a register, unless it lies there. */
void ScrCompiler::MoveTo(int32_t target)
{
	const int32_t source = _function->PopTarget();
	if (source != target) _function->AddInstruction(OP_MOVE, target, source);
}

/** Gives the latest result a register of its own, in line with the temporaries before it. */
void ScrCompiler::MoveLocalToTemporary()
{
	if (_function->IsLocal(_function->TopTarget())) Emit(OP_MOVE, _function->PopTarget());
}

/** Ends the variables that were declared since the function used so many registers. */
void ScrCompiler::CleanStack(int32_t size) { _function->SetStackSize(size); }

/** Compiles a condition in parentheses and returns its register. */
int32_t ScrCompiler::Condition()
{
	Expect('(');
	CommaExpr();
	Expect(')');
	return _function->PopTarget();
}

int32_t ScrCompiler::Jump(ScrOpcode opcode, int32_t argA)
{
	_function->AddInstruction(opcode, argA);
	return _function->GetCurrentPos();
}

void ScrCompiler::LandHere(int32_t jump)
{
	_function->SetIntructionParam(jump, OPERAND_B, _function->GetCurrentPos() - jump);
}

void ScrCompiler::JumpBack(ScrOpcode opcode, int32_t argA, int32_t position)
{
	_function->AddInstruction(opcode, argA, position - _function->GetCurrentPos() - 1);
}

/** Makes the latest jumps of a list lead to a position. */
void ScrCompiler::Resolve(scrvector<int32_t> &jumps, size_t first, int32_t position)
{
	for (; jumps.size() > first; jumps.pop_back()) {
		_function->SetIntructionParam(jumps.back(), OPERAND_B, position - jumps.back());
	}
}
