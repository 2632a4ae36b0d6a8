/*
 * Runs a compilation from the first token to the finished prototype, and holds the helpers that
 * the parsing methods share. ScrCompiler::Compile calls CompileMain, which opens the state of the
 * main function, reads one token ahead and takes statements until the input ends. The current
 * token waits in `token`; Accept and Expect compare it and move on through Lex. An error leaves as
 * a CompileError exception, which Compile catches and turns into false, so the parsing methods
 * return no error codes. The helpers at the end pass registers along on the function's target
 * stack and fill in jump distances once the target is known.
 */
#include "script/scrcompiler.h"

#include <cstdarg>

#include "script/scrvm.h"

namespace {

/** Ends a compilation. */
struct CompileError {
	// A longer message is cut to 255 characters. The text lies in the exception itself, so it
	// outlives the stack frames that the throw unwinds.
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
	: lexer(feed, pointer, ThrowError, this), line_info(line_info), raise_error(raise_error), vm(v)
{
	// Without a name the member stays null, and error messages then say "unknown".
	if (source_name != nullptr) this->source_name = this->CreateString(source_name);
}

bool ScrCompiler::Compile(ScrObjectPtr &result)
{
	try {
		this->CompileMain(result);
		return true;
	} catch (const CompileError &error) {
		const ScrCompilerErrorHandler handler = this->vm->_shared_state->_compiler_error_handler;
		if (this->raise_error && handler != nullptr) {
			const char *source_name = this->source_name.IsNull() ? "unknown" : this->source_name.String()->Text();
			// The position is where the lexer stands. As one token is read ahead, that can be
			// behind the place that caused the error.
			handler(this->vm, error.message, source_name, this->lexer.current_line, this->lexer.current_column);
		}
		this->vm->_last_error = this->CreateString(error.message);
		return false;
	}
}

void ScrCompiler::CompileMain(ScrObjectPtr &result)
{
	ScrFuncState main(this->vm->_shared_state, nullptr, ThrowError, this);
	this->function = &main;
	main.name = this->CreateString("main");
	main.source_name = this->source_name;
	main.AddParameter(this->CreateString("this"));
	// Taken after `this` has been added, so that CleanStack below ends the script's own variables
	// and leaves the parameter alone.
	const int32_t stack_size = main.GetStackSize();

	this->lexer.Init();
	this->Lex();
	while (this->token != TOK_END) {
		this->Statement();
		// A statement that ended with a brace needs nothing to separate it from the next one.
		if (this->lexer.previous_token != '}') this->OptionalSemicolon();
	}

	this->CleanStack(stack_size);
	main.AddLineInfos(this->lexer.current_line, this->line_info, true);
	// SCR_NO_REGISTER makes the function return null.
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
	// The message is passed as an argument and not as the format, so a percent sign in it stays
	// plain text.
	static_cast<ScrCompiler *>(compiler)->Error("%s", message);
}

// Nested source makes the parser call itself, so this limit also bounds how deep the C++ stack
// gets.
ScrCompiler::NestingScope::NestingScope(ScrCompiler &compiler) : nesting(compiler.nesting)
{
	if (++this->nesting > SCR_MAX_SOURCE_NESTING) compiler.Error(SCR_ERROR_SOURCE_NESTING);
}

ScrObjectPtr ScrCompiler::CreateString(std::string_view text)
{
	return ScrString::Create(this->vm->_shared_state, text);
}

/* ---- Tokens ---- */

void ScrCompiler::Lex()
{
	// Compiling doesn't pass through the execution loop with its checks, so memory and work are
	// checked here, once for each token.
	const ScrAccount &account = this->vm->_shared_state->_account;
	if (!account.CanTake(0)) this->Error(SCR_ERROR_MEMORY);
	if (account.work + account.delay > SCR_MAX_STUBBORN_OPS) this->Error(SCR_ERROR_SOURCE_WORK);
	this->token = this->lexer.Lex();
}

bool ScrCompiler::Accept(int32_t token)
{
	if (this->token != token) return false;
	this->Lex();
	return true;
}

/** Takes a token that has to follow and returns its value, null for one without. */
ScrObjectPtr ScrCompiler::Expect(int32_t token)
{
	/* A constructor may be called by its name. */
	const bool is_name = this->token == TOK_CONSTRUCTOR && token == TOK_IDENTIFIER;
	if (this->token != token && !is_name) {
		if (token <= UINT8_MAX) this->Error("expected '%c'", token);
		this->Error("expected '%s'", TokenName(token));
	}

	ScrObjectPtr value;
	// Chosen by the token that was asked for, so a constructor's name is read like any identifier.
	// The value has to be taken before Lex goes on to the next token.
	switch (token) {
		case TOK_IDENTIFIER:
		case TOK_STRING_LITERAL: value = this->CreateString(this->lexer.string_value); break;
		case TOK_INTEGER: value = this->lexer.integer_value; break;
		case TOK_FLOAT: value = this->lexer.float_value; break;
		default: break;
	}
	this->Lex();
	return value;
}

/** Takes the value of a constant. */
ScrObjectPtr ScrCompiler::ExpectScalar()
{
	if (this->Accept('-')) {
		// Negated as an unsigned number, which wraps where a signed one would overflow: 5 becomes
		// 0 - 5, which is -5 as an int32_t.
		if (this->token == TOK_INTEGER)
			return static_cast<int32_t>(0u - static_cast<uint32_t>(this->Expect(this->token).Integer()));
		if (this->token == TOK_FLOAT) return -this->Expect(this->token).Float();
		this->Error("scalar expected : integer,float");
	}
	if (this->token != TOK_STRING_LITERAL && this->token != TOK_INTEGER && this->token != TOK_FLOAT) {
		this->Error("scalar expected : integer,float or string");
	}
	return this->Expect(this->token);
}

/* ---- Registers and control flow ---- */

void ScrCompiler::Emit(ScrOpcode opcode, int32_t argB, int32_t argC, int32_t argD)
{
	this->function->AddInstruction(opcode, this->function->PushTarget(), argB, argC, argD);
}

/** Takes the latest result and puts it into a register, unless it lies there. */
void ScrCompiler::MoveTo(int32_t target)
{
	const int32_t source = this->function->PopTarget();
	if (source != target) this->function->AddInstruction(OP_MOVE, target, source);
}

/** Gives the latest result a register of its own, in line with the temporaries before it. */
void ScrCompiler::MoveLocalToTemporary()
{
	// If the latest result is local register 2, it is popped, Emit pushes a new target, and the
	// instruction copies register 2 there.
	if (this->function->IsLocal(this->function->TopTarget())) this->Emit(OP_MOVE, this->function->PopTarget());
}

/** Ends the variables that were declared since the function used so many registers. */
void ScrCompiler::CleanStack(int32_t size) { this->function->SetStackSize(size); }

/** Compiles a condition in parentheses and returns its register. */
int32_t ScrCompiler::Condition()
{
	this->Expect('(');
	this->CommaExpr();
	this->Expect(')');
	return this->function->PopTarget();
}

int32_t ScrCompiler::Jump(ScrOpcode opcode, int32_t argA)
{
	this->function->AddInstruction(opcode, argA);
	return this->function->GetCurrentPos();
}

void ScrCompiler::LandHere(int32_t jump)
{
	// The loop already points behind the jump when it adds the distance. A jump at 10 with the
	// last instruction at 14 gets 4, and 11 + 4 leads to 15.
	this->function->SetIntructionParam(jump, OPERAND_B, this->function->GetCurrentPos() - jump);
}

void ScrCompiler::JumpBack(ScrOpcode opcode, int32_t argA, int32_t position)
{
	// The extra 1 is for the jump itself, which isn't counted yet. Back to position 10 with the
	// last instruction at 14, the jump lies at 15 and gets -5; 16 - 5 leads to 11, right behind
	// 10.
	this->function->AddInstruction(opcode, argA, position - this->function->GetCurrentPos() - 1);
}

/** Makes the latest jumps of a list lead to a position. */
void ScrCompiler::Resolve(scrvector<int32_t> &jumps, size_t first, int32_t position)
{
	// Stops at `first`, so jumps that were in the list before, such as those of an outer loop,
	// stay unresolved.
	for (; jumps.size() > first; jumps.pop_back()) {
		this->function->SetIntructionParam(jumps.back(), OPERAND_B, position - jumps.back());
	}
}
