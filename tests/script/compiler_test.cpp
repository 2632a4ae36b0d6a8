/*
 * Compiles short sources without running them and compares the instructions, literals, messages
 * and function descriptions with what is expected. ReadText feeds a source to the compiler
 * character by character, and Report keeps the position of the latest error. The fixture's Errors
 * does the compiling and puts the result into `main`; Code and InnerCode call it and turn the
 * result into text with Listing. `main` is replaced by every compilation, so Main() may be used
 * only after one that succeeded. Constants, however, stay known to the engine from one compilation
 * to the next within a test.
 */
#include <iterator>
#include <string>

#include "script/scrcompiler.h"
#include "script/script_engine.h"
#include "script/scrlimits.h"
#include "script/scrtable.h"

namespace {

/* By ScrOpcode. */
constexpr const char *OPCODE_NAMES[] = {"LINE", "LOAD", "INT", "FLOAT", "LOAD_PAIR", "TAIL_CALL", "CALL", "PREP",
	"PREP_LIT", "GET_LIT", "MOVE", "NEW_SLOT", "DELETE", "SET", "GET", "EQ", "NE", "ARITH", "BITWISE", "RETURN",
	"NULLS", "ROOT", "BOOL", "MOVE_PAIR", "JUMP", "IF", "IF_NOT", "OUTER", "VARGC", "VARGV", "TABLE", "ARRAY", "APPEND",
	"PARENT", "COMPOUND", "COMPOUND_LOCAL", "INC", "INC_LOCAL", "POST_INC", "POST_INC_LOCAL", "COMPARE", "EXISTS",
	"INSTANCEOF", "AND", "OR", "NEG", "NOT", "BITWISE_NOT", "CLOSURE", "YIELD", "RESUME", "FOREACH", "FOREACH_CHECK",
	"DELEGATE", "CLONE", "TYPEOF", "TRAP", "POP_TRAP", "THROW", "CLASS", "MEMBER", "CLEAR"};
// Notices an opcode that was added or removed, but not a changed order: the names must be kept in
// the order of the enumeration by hand.
static_assert(std::size(OPCODE_NAMES) == OP_COUNT);

/** The instructions as "NAME A B C D; ...", without the final return. */
std::string Listing(const ScrFunctionProto &proto)
{
	std::string text;
	// There must be at least one instruction, as the last one is cut off uncounted.
	for (const ScrInstruction &i : proto.instructions.first(proto.instructions.size() - 1)) {
		if (!text.empty()) text += "; ";
		text += OPCODE_NAMES[i.opcode];
		// The narrow operands are unsigned, so a step of -1 is listed as 255, as in `i--`.
		for (const int32_t operand : {int32_t{i.argA}, i.argB, int32_t{i.argC}, int32_t{i.argD}}) {
			text += ' ' + std::to_string(operand);
		}
	}
	return text;
}

// The argument is the address of the caller's pointer, which moves on with each character. At the
// end it stays on the zero, so further reads give 0 again. Bytes above 127 come out negative.
int32_t ReadText(void *pointer)
{
	const char *&text = *static_cast<const char **>(pointer);
	return *text == '\0' ? 0 : static_cast<signed char>(*text++);
}

std::string _reported;

void Report(ScrVM *, const char *message, const char *source_name, int32_t line, int32_t column)
{
	_reported = std::string(source_name) + ':' + std::to_string(line) + ':' + std::to_string(column) + ' ' + message;
}

/** Compiles without running. */
class ScrCompilation : public ScrEngine {
protected:
	// Replaces the engine's handler so that the tests can look at the reported line and column.
	ScrCompilation() { state->_compiler_error_handler = Report; }

	/** Returns the error, or nothing. */
	std::string Errors(const std::string &source, bool line_info = false)
	{
		const char *text = source.c_str();
		// Both are reset, so that neither the code nor the message of an earlier compilation can
		// be taken for the result of this one.
		main.Null();
		vm->_last_error.Null();
		if (Compile(vm, ReadText, &text, "test", main, true, line_info)) return "";
		// A failed compilation must not hand out half a function.
		EXPECT_TRUE(main.IsNull());
		return vm->_last_error.String()->Text();
	}

	std::string Code(const std::string &source, bool line_info = false)
	{
		const std::string error = Errors(source, line_info);
		// A source that unexpectedly fails shows its message in place of the listing, where the
		// comparison prints it.
		return error.empty() ? Listing(Main()) : "error: " + error;
	}

	/** The code of the first function defined in the source. */
	std::string InnerCode(const std::string &source)
	{
		// The source must define at least one function, because the first one is taken without a
		// check.
		const std::string error = Errors(source);
		return error.empty() ? Listing(*Main().functions[0].FunctionProto()) : "error: " + error;
	}

	const ScrFunctionProto &Main() const { return *main.FunctionProto(); }

	ScrVM *const vm = CreateMachine();
	// As a member of the derived class it is destroyed before the engine in the base class.
	ScrObjectPtr main;
};

std::string Repeat(const std::string &text, int32_t count)
{
	std::string result;
	for (int32_t i = 0; i < count; i++) result += text;
	return result;
}

TEST_F(ScrCompilation, ReadsNumbersAndTexts)
{
	/* What a constant becomes: its instruction, or its first literal. */
	constexpr std::pair<const char *, int32_t> INTEGERS[] = {{"0", 0}, {"017", 15}, {"0x1F", 31}, {"0x", 0},
		{"2147483647", INT32_MAX}, {"2147483648", INT32_MIN}, {"4294967296", 0}, {"0xFFFFFFFF", -1}, {"'a'", 97},
		{"'\\xff'", -1}, {"'\\''", 39}};
	// Integers wrap at 32 bits: 2147483648 becomes INT32_MIN and 4294967296 becomes 0. A character
	// is a signed byte, so '\xff' is -1.
	for (const auto &[text, value] : INTEGERS) {
		ASSERT_EQ(Errors(std::string("return ") + text), "") << text;
		// An integer is found either in operand B of its instruction or, when that is a LOAD,
		// among the literals.
		const bool is_literal = Main().instructions[0].opcode == OP_LOAD;
		EXPECT_EQ(is_literal ? Main().literals[0].Integer() : Main().instructions[0].argB, value) << text;
	}

	// An exponent needs a decimal point before it: "1.e3" is a number, while "1e5" is among the
	// errors further down.
	constexpr std::pair<const char *, float> FLOATS[] = {
		{"1.5", 1.5f}, {"1.5e3", 1500.0f}, {"1.e3", 1000.0f}, {"1.5E-1", 0.15f}, {"1.2.3", 1.2f}};
	for (const auto &[text, value] : FLOATS) {
		ASSERT_EQ(Errors(std::string("return ") + text), "") << text;
		// Operand B is an integer that carries the bits of the float, not its rounded value.
		EXPECT_EQ(std::bit_cast<float>(Main().instructions[0].argB), value) << text;
	}

	// Of \x4142 the low byte is kept, 0x42 or "B". After @ a backslash is an ordinary character, a
	// doubled quote stands for one, and the text may span lines.
	const std::pair<const char *, std::string> TEXTS[] = {{"\"a\\0b\"", std::string("a\0b", 3)},
		{"\"\\x41\\x4142\\t\"", "AB\t"}, {"@\"say \"\"\\n\"\"\n\"", "say \"\\n\"\n"}, {"\"\"", ""}};
	for (const auto &[text, value] : TEXTS) {
		ASSERT_EQ(Errors(std::string("return ") + text), "") << text;
		EXPECT_EQ(Main().literals[0].String()->View(), value) << text;
	}
}

TEST_F(ScrCompilation, EmitsTheShortestCodeItKnows)
{
	// Register 0 holds `this` and locals follow from 1. For `a.b(1)`, GET_LIT puts `a` into
	// register 1, PREP_LIT puts the function into 1 and its `this` into 2, INT puts the argument
	// into 3, and CALL passes two values from register 2 on. The last operand of ARITH is the
	// character code of the operator, 43 for + and 45 for -. An EQ ending in 255 takes operand B
	// from the literals instead of a register.
	const std::pair<const char *, const char *> ROWS[] = {
		{"local a = b.c + 1", "GET_LIT 1 0 0 0; GET_LIT 1 1 1 0; INT 2 1 0 0; ARITH 1 2 1 43"},
		{"local a = \"x\", b = \"y\"", "LOAD_PAIR 1 0 2 1"},
		{"local a, b, c", "NULLS 1 3 0 0"},
		{"a.b(1)", "GET_LIT 1 0 0 0; PREP_LIT 1 1 1 2; INT 3 1 0 0; CALL 1 1 2 2"},
		{"x = y = 1", "LOAD_PAIR 1 0 2 1; INT 3 1 0 0; SET 2 0 2 3; SET 1 0 1 2"},
		{"local a = 1, b = 2; a = b = 3", "INT 1 1 0 0; INT 2 2 0 0; INT 3 3 0 0; MOVE_PAIR 2 3 1 2"},
		{"return a == \"x\"", "GET_LIT 1 0 0 0; EQ 1 1 1 255; RETURN 1 1 0 0"},
		{"return [1, \"x\" true,]", "ARRAY 1 3 0 0; INT 2 1 0 0; APPEND 1 2 0 0; APPEND 1 0 255 255; BOOL 2 1 0 0; "
									"APPEND 1 2 0 0; RETURN 1 1 0 0"},
		{"x += 2", "LOAD 1 0 0 0; INT 2 2 0 0; COMPOUND 1 2 1 43"},
		{"local i = 0; i--; ++i", "INT 1 0 0 0; POST_INC_LOCAL 2 1 0 255; INC_LOCAL 2 1 0 1"},
		{"return 1 - 2 - 3", "INT 1 1 0 0; INT 2 2 0 0; ARITH 1 2 1 45; INT 2 3 0 0; ARITH 1 2 1 45; RETURN 1 1 0 0"},
		{"local a, b, c; return a | b ^ c & a == b << c",
			"NULLS 1 3 0 0; BITWISE 4 3 2 4; EQ 4 4 1 0; BITWISE 4 4 3 0; BITWISE 4 4 2 3; BITWISE 4 4 1 2; "
			"RETURN 1 4 0 0"},
		{"local a, b; return a || b && a",
			"NULLS 1 2 0 0; OR 3 5 1 0; MOVE 3 1 0 0; AND 4 2 2 0; MOVE 4 2 0 0; MOVE 4 1 0 0; MOVE 3 4 0 0; "
			"RETURN 1 3 0 0"},
		{"local a; return a ? 1 : 2", "NULLS 1 1 0 0; IF_NOT 1 3 0 0; INT 3 1 0 0; MOVE 2 3 0 0; JUMP 0 2 0 0; INT 3 2 "
									  "0 0; MOVE 2 3 0 0; RETURN 1 2 0 0"},
		{"return 1 in t", "INT 1 1 0 0; GET_LIT 2 0 0 0; EXISTS 1 2 1 0; RETURN 1 1 0 0"},
	};
	for (const auto &[source, code] : ROWS) EXPECT_EQ(Code(source), code) << source;
}

TEST_F(ScrCompilation, LeadsJumpsToTheRightPlaces)
{
	// Jumps count from the instruction after them. In `while (a) a--` the JUMP is instruction 3,
	// so -3 leads from 4 back to the test at 1, and the IF_NOT at 1 skips two to the end at 4. In
	// the switch, the body of `case 1` jumps over the comparison of `case 2` straight into its
	// body, which is how cases fall through. CLEAR empties the registers of a scope that ends.
	const std::pair<const char *, const char *> ROWS[] = {
		{"local a; if (a) a = 1", "NULLS 1 1 0 0; IF_NOT 1 2 0 0; INT 2 1 0 0; MOVE 1 2 0 0"},
		{"local a; if (a) a = 1; else a = 2", "NULLS 1 1 0 0; IF_NOT 1 3 0 0; INT 2 1 0 0; MOVE 1 2 0 0; JUMP 0 2 0 0; "
											  "INT 2 2 0 0; MOVE 1 2 0 0"},
		{"local a; while (a) a--", "NULLS 1 1 0 0; IF_NOT 1 2 0 0; POST_INC_LOCAL 2 1 0 255; JUMP 0 -3 0 0"},
		{"local a; do a-- while (a)", "NULLS 1 1 0 0; POST_INC_LOCAL 2 1 0 255; IF 1 -2 0 0"},
		{"for (;;) {}", "CLEAR 1 1 0 0; JUMP 0 -2 0 0"},
		{"for (local i = 0; i; i++) {}",
			"INT 1 0 0 0; IF_NOT 1 3 0 0; CLEAR 2 2 0 0; POST_INC_LOCAL 2 1 0 1; JUMP 0 -4 0 0"},
		{"local a; foreach (x in a) {}",
			"NULLS 1 1 0 0; NULLS 2 3 0 0; FOREACH 1 3 2 0; FOREACH_CHECK 1 3 2 0; CLEAR 5 5 0 0; JUMP 0 -4 0 0"},
		{"local a; switch (a) { case 1: case 2: a = 3; break; default: a = 4 }",
			"NULLS 1 1 0 0; INT 2 1 0 0; EQ 2 2 1 0; IF_NOT 2 1 0 0; JUMP 0 3 0 0; INT 2 2 0 0; EQ 2 2 1 0; "
			"IF_NOT 2 4 0 0; INT 2 3 0 0; MOVE 1 2 0 0; CLEAR 2 2 0 0; JUMP 0 2 0 0; INT 2 4 0 0; MOVE 1 2 0 0"},
		{"try { a() } catch (e) { e }", "TRAP 1 5 0 0; PREP_LIT 1 0 0 2; CALL 1 1 2 1; CLEAR 1 1 0 0; POP_TRAP 1 0 0 "
										"0; JUMP 0 1 0 0; CLEAR 2 2 0 0"},
	};
	for (const auto &[source, code] : ROWS) EXPECT_EQ(Code(source), code) << source;

	// A returned call reuses the frame as a TAIL_CALL, except inside `try`: there it stays a CALL,
	// since the traps have to last until it is over, and POP_TRAP 2 removes both before the
	// RETURN. A line break after `return` ends the statement, and 255 stands for no result. Code
	// after a return is still emitted.
	const std::pair<const char *, const char *> FUNCTIONS[] = {
		{"function f(g) { return g() }", "MOVE 2 0 0 0; TAIL_CALL 2 1 2 1; RETURN 1 2 0 0; CLEAR 2 2 0 0"},
		{"function f(g) { g(); return g }", "MOVE 2 0 0 0; CALL 2 1 2 1; RETURN 1 1 0 0; CLEAR 2 2 0 0"},
		{"function f(g) { try { try { return g() } catch (e) {} } catch (e) {} }",
			"TRAP 2 12 0 0; TRAP 2 7 0 0; MOVE 2 0 0 0; CALL 2 1 2 1; POP_TRAP 2 0 0 0; RETURN 1 2 0 0; CLEAR 2 2 0 0; "
			"POP_TRAP 1 0 0 0; JUMP 0 1 0 0; CLEAR 3 3 0 0; CLEAR 2 2 0 0; POP_TRAP 1 0 0 0; JUMP 0 1 0 0; CLEAR 3 3 0 "
			"0; CLEAR 2 2 0 0"},
		{"function f() { return\n1 }", "RETURN 255 0 0 0; INT 1 1 0 0; CLEAR 1 1 0 0"},
	};
	for (const auto &[source, code] : FUNCTIONS) EXPECT_EQ(InnerCode(source), code) << source;
}

TEST_F(ScrCompilation, ExplainsWhatIsWrong)
{
	// The first part is a std::string because the last rows are built by Repeat. Those nest 1000
	// levels deep in different ways, and each must end in a message before the compiler's own
	// recursion exhausts the stack.
	const std::pair<std::string, const char *> ROWS[] = {
		{"0x123456789", "too many digits for an Hex number"},
		{"018", "invalid octal number"},
		{"1e5", "invalid numeric format"},
		{"1.5e3e2", "invalid numeric format"},
		{"1.5e ", "exponent expected"},
		{"\"a", "unfinished string"},
		{"\"", "error parsing the string"},
		{"\"a\n\"", "newline in a constant"},
		{"\"\\x\"", "hexadecimal number expected"},
		{"\"\\q\"", "unrecognised escaper char"},
		{"''", "empty constant"},
		{"'ab'", "constant too long"},
		{"@x", "string expected"},
		{"a..b", "invalid token '..'"},
		{"\f", "unexpected character(control)"},
		{"/* a", "missing \"*/\" in comment"},
		{"#", "expression expected"},
		{"5 = 1", "can't assign expression"},
		{"x++ = 1", "can't assign expression"},
		{"x + 5 = 1", "can't assign expression"},
		{"const A = 1\nA = 2", "free variables cannot be modified"},
		{"local a; a <- 1", "can't 'create' a local slot"},
		{"delete 5", "can't delete an expression"},
		{"delete x.y++", "can't delete an expression"},
		{"local a; delete a", "cannot delete a local"},
		{"a.parent = 1", "parent cannot be set"},
		{"a\n[1]", "cannot brake deref/or comma needed after [exp]=exp slot declaration"},
		{"f(a,)", "expression expected, found ')'"},
		{"enum E { X }\nE", "expected '.'"},
		{"enum E { X }\nE.Y", "invalid constant [E.Y]"},
		{"const A = -\"x\"", "scalar expected : integer,float"},
		{"const A = null", "scalar expected : integer,float or string"},
		{"x = {", "expected 'IDENTIFIER'"},
		{"if (x) { y() } z()", "end of statement expected (; or lf)"},
		{"if (x) y(); z();", "end of statement expected (; or lf)"},
		{"do x++; while (x < 3)", "expected 'while'"},
		{"try f(); catch (e) {}", "expected 'catch'"},
		{"while (x) { function f() { break } }", "'break' has to be in a loop block"},
		{"switch (x) { case 1: continue }", "'continue' has to be in a loop block"},
		{"switch (x) { default: case 1: }", "expected '}'"},
		{"class 5 {}", "invalid class name"},
		{"local a; class a {}", "cannot create a class in a local with the syntax(class <local>)"},
		{"function f(a, b = 1, c) {}", "expected '='"},
		{"function f(a = 1, ...) {}", "function with default parameters cannot have variable number of parameters"},
		{"function f(..., a) {}", "expected ')'"},
		{"function f(a b) {}", "expected ')' or ','"},
		{"local function f() {}", "expected 'IDENTIFIER'"},
		{"x = { y", "expected '='"},
		{"if (x) { y", "expression expected"},
		{Repeat("(", 1000), SCR_ERROR_SOURCE_NESTING},
		{Repeat("{;", 1000), SCR_ERROR_SOURCE_NESTING},
		{Repeat("!", 1000), SCR_ERROR_SOURCE_NESTING},
		{Repeat("++", 1000), SCR_ERROR_SOURCE_NESTING},
		{Repeat("x||", 1000), SCR_ERROR_SOURCE_NESTING},
	};
	for (const auto &[source, message] : ROWS) EXPECT_EQ(Errors(source), message) << source;

	// An `else if` chain is as long as the deep rows above but must compile, however many links it
	// has here.
	EXPECT_EQ(Errors(Repeat("if (a) b()\nelse ", 1000) + "c()"), "") << "nothing is nested here";

	EXPECT_EQ(Errors("local a\n\n  a = = 1"), "expression expected");
	// Lines and columns count from 1. The second `=` is in column 7, and the compiler has already
	// read past it.
	EXPECT_EQ(_reported, "test:3:8 expression expected");
	// The name alone has 300 characters, so the message is cut to 255.
	EXPECT_EQ(Errors("enum " + std::string(300, 'e') + " {}\n" + std::string(300, 'e') + ".x").size(), 255u);

	/* A table takes long to tell names apart that begin alike. */
	std::string alike = "enum Names {";
	// Adding 100'000 gives every name six digits, so all have 70 characters and differ only near
	// the end. The compiler must give up on such work with an error instead of going on for long.
	for (int32_t i = 0; i < 15'000; i++) alike += std::string(64, 'a') + std::to_string(100'000 + i) + ' ';
	EXPECT_EQ(Errors(alike), SCR_ERROR_SOURCE_WORK);
}

TEST_F(ScrCompilation, CountsItsRegisters)
{
	std::string locals = "local a0";
	// With a0 this makes SCR_MAX_FRAME_SLOTS - 1 locals; `this` takes the remaining register, so
	// one more variable is too many.
	for (int32_t i = 1; i < SCR_MAX_FRAME_SLOTS - 1; i++) locals += ",a" + std::to_string(i);
	EXPECT_EQ(Errors(locals), "");
	EXPECT_EQ(Main().stack_size, SCR_MAX_FRAME_SLOTS);

	constexpr const char *TOO_MANY = "internal compiler error: too many locals";
	EXPECT_EQ(Errors(locals + ", b"), TOO_MANY);
	// Cutting off the six characters of "local " leaves a list that serves as parameters.
	EXPECT_EQ(Errors("function f(" + locals.substr(6) + ", b) {}"), TOO_MANY);
	// The variable of the catch needs a register too, though the source doesn't declare it as a
	// local.
	EXPECT_EQ(Errors(locals + "\ntry {} catch (e) {}"), TOO_MANY);
	EXPECT_EQ(Errors("function f(): (" + Repeat("a,", SCR_MAX_FRAME_SLOTS + 1) + ") {}"), TOO_MANY);
}

TEST_F(ScrCompilation, KnowsConstantsOfEarlierScripts)
{
	// The first line uses A before the constant exists, so it becomes an ordinary lookup in
	// `this`.
	EXPECT_EQ(Code("A\nconst A = -5\nenum E { X, Y = 10, Z, T = \"t\" }"), "GET_LIT 1 0 0 0");
	// Members without a value are counted on their own: X is 0, Y is 10, and Z is 1 rather than
	// 11.
	EXPECT_EQ(Code("E.Z"), "INT 1 1 0 0");
	EXPECT_EQ(Code("A"), "LOAD 1 0 0 0");
	EXPECT_EQ(Main().literals[0].Integer(), -5);
	// Had the enumeration won, `E.q` would be an invalid constant and the source would not
	// compile.
	EXPECT_EQ(Code("function f(E) { E.q }"), "LOAD 1 0 0 0; CLOSURE 2 0 0 0; NEW_SLOT 1 0 1 2") << "a local hides it";
}

/* Each of these once compiled to something else than it says. */
TEST_F(ScrCompilation, MeansWhatIsWritten)
{
	// The registers show the difference. In the row with `case b`, EQ writes its outcome to the
	// spare register 3, so that b in register 2 keeps its value. In `b = a`, the sum goes to
	// register 1 first and is then copied by MOVE, instead of being written to 2 alone.
	const std::pair<const char *, const char *> ROWS[] = {
		/* The step of a loop is never merged with its body. */
		{"local a, b; for (;; a = b[a], b = a) {}",
			"NULLS 1 2 0 0; CLEAR 3 3 0 0; GET 1 2 1 0; MOVE 2 1 0 0; JUMP 0 -4 0 0"},
		/* A variable that is read again must have got its value. */
		{"local a = x + 1, b = a", "GET_LIT 1 0 0 0; INT 2 1 0 0; ARITH 1 2 1 43; MOVE 2 1 0 0"},
		/* Comparing with a variable doesn't change it. */
		{"local a, b; switch (a) { case b: }", "NULLS 1 2 0 0; EQ 3 2 1 0; IF_NOT 3 0 0 0"},
		/* A step on the next line belongs to the next statement. */
		{"local a = x.y\n++a", "GET_LIT 1 0 0 0; GET_LIT 1 1 1 0; INC_LOCAL 2 1 0 1"},
		/* Attributes lie below the key, whatever the key is. */
		{"local k; return class { </ a = 1 /> [k] = 2 }",
			"NULLS 1 1 0 0; CLASS 2 -1 255 0; TABLE 3 1 0 0; LOAD 4 0 0 0; INT 5 1 0 0; MEMBER 0 3 4 5; MOVE 4 1 0 0; "
			"INT 5 2 0 0; MEMBER 1 2 4 5; RETURN 1 2 0 0"},
		/* `continue` clears all that the loop's body has declared. */
		{"while (1) { local a; switch (a) { case 1: continue } }",
			"INT 1 1 0 0; IF_NOT 1 8 0 0; NULLS 1 1 0 0; INT 2 1 0 0; EQ 2 2 1 0; IF_NOT 2 2 0 0; CLEAR 1 2 0 0; "
			"JUMP 0 -8 0 0; CLEAR 1 2 0 0; JUMP 0 -10 0 0"},
	};
	for (const auto &[source, code] : ROWS) EXPECT_EQ(Code(source), code) << source;

	// The call is not the last value of the expression, so it must not become a tail call: g is
	// what is returned.
	EXPECT_EQ(
		InnerCode("function f(g) { return g(), g }"), "MOVE 2 0 0 0; CALL 2 1 2 1; RETURN 1 1 0 0; CLEAR 2 2 0 0");
}

TEST_F(ScrCompilation, DescribesFunctions)
{
	// Line information is switched on here, which puts the OP_LINE checked below in front of the
	// statements.
	ASSERT_EQ(Errors("local l\nfunction f(a, b = 1): (l, x) {\n  local c = function(...): (l) {}\n}\n", true), "");
	const ScrFunctionProto &f = *Main().functions[0].FunctionProto();
	EXPECT_STREQ(Main().name.String()->Text(), "main");
	EXPECT_STREQ(f.name.String()->Text(), "f");
	EXPECT_STREQ(f.source_name.String()->Text(), "test");
	// `this` is counted as the first parameter, followed by a and b.
	ASSERT_EQ(f.parameters.size(), 3u);
	EXPECT_STREQ(f.parameters[0].String()->Text(), "this");
	ASSERT_EQ(f.default_params.size(), 1u);
	EXPECT_EQ(f.default_params[0], 3) << "above l and the function's name";

	ASSERT_EQ(f.outer_values.size(), 2u);
	EXPECT_EQ(f.outer_values[0].kind, OUTER_FROM_LOCAL);
	// The register of l in the enclosing function. Nothing there is called x, so that one is
	// looked up by name when the closure is made.
	EXPECT_EQ(f.outer_values[0].source.Integer(), 1);
	EXPECT_EQ(f.outer_values[1].kind, OUTER_BY_NAME);
	const ScrFunctionProto &inner = *f.functions[0].FunctionProto();
	EXPECT_TRUE(inner.name.IsNull());
	EXPECT_TRUE(inner.has_varargs);
	// For the innermost function l is already an outer value of f, not one of its registers.
	EXPECT_EQ(inner.outer_values[0].kind, OUTER_FROM_OUTER);

	/* Variables are listed as they end; lines are those of the statements. */
	ASSERT_EQ(f.local_vars.size(), 4u);
	// The variable of the body comes first and `this` last, the reverse of the order in which they
	// were declared.
	EXPECT_STREQ(f.local_vars[0].name.String()->Text(), "c");
	EXPECT_STREQ(f.local_vars[3].name.String()->Text(), "this");
	// `this` lives until the final instruction.
	EXPECT_EQ(f.local_vars[3].end, f.instructions.size() - 1);
	EXPECT_EQ(f.instructions[0].opcode, OP_LINE);
	EXPECT_EQ(f.GetLine(&f.instructions[2]), 3);
}

} // namespace
