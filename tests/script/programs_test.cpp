/*
 * Runs each `.nut` program of a directory in fresh hosts and compares what it prints with the
 * `.txt` file beside it, first from source in several slice sizes, then after a trip through the
 * binary stream form. The other tests damage what goes in: cut or altered streams must be refused
 * with a given message, and randomly spoilt ones may do anything short of bringing the process
 * down. The helpers hand a function to each other on top of a host's stack, so it has to be
 * compiled or loaded there before it is written or run.
 */
#include <algorithm>
#include <filesystem>
#include <random>
#include <vector>

#include "script/scrclosure.h"
#include "script/script_host.h"
#include "support/paths.h"

/*
 * Whole programs, one for each group of language features, each beside the text that it prints.
 */
namespace {

std::vector<std::filesystem::path> Programs()
{
	std::vector<std::filesystem::path> paths;
	for (const auto &entry :
		std::filesystem::directory_iterator(std::filesystem::path(SOURCE_DIR) / "tests/script/programs")) {
		if (entry.path().extension() == ".nut") paths.push_back(entry.path());
	}
	// A directory is listed in no particular order. The mutants of all programs draw from one
	// random sequence, so only a sorted list gives each program the same mutants again.
	std::sort(paths.begin(), paths.end());
	return paths;
}

// The path comes by value because replace_extension changes it in place: `a.nut` becomes `a.txt`
// here and stays `a.nut` for the caller.
std::string ExpectedOutput(std::filesystem::path program) { return ReadFile(program.replace_extension(".txt")); }

bool CompileSource(ScriptHost &host, const std::string &source)
{
	return scr_compilebuffer(host.v, source.data(), static_cast<int32_t>(source.size()), "program", true) == SCR_OK;
}

/* ---- Precompiled programs ---- */

struct Stream {
	std::string bytes;
	// Counts the bytes already read. Writing appends and leaves it alone.
	size_t position = 0;
};

int32_t WriteStream(void *pointer, const void *data, int32_t size)
{
	static_cast<Stream *>(pointer)->bytes.append(static_cast<const char *>(data), size);
	return size;
}

// Near the end it gives fewer bytes than asked: with 10 bytes and position 8, a request for 4
// returns 2, and the next one 0. The position never passes the size, which copy() would answer
// with an exception.
int32_t ReadStream(void *pointer, void *buffer, int32_t size)
{
	Stream &stream = *static_cast<Stream *>(pointer);
	const size_t count = stream.bytes.copy(static_cast<char *>(buffer), size, stream.position);
	stream.position += count;
	return static_cast<int32_t>(count);
}

/** Writes the function on top, and takes it. */
std::string Precompile(ScriptHost &host)
{
	Stream stream;
	// An ASSERT can't stand in a function that returns a value, so after a failure this goes on
	// with whatever was written.
	EXPECT_EQ(scr_writeclosure(host.v, WriteStream, &stream), SCR_OK) << host.Error();
	scr_poptop(host.v);
	return stream.bytes;
}

std::string Precompile(const std::string &source)
{
	ScriptHost host;
	EXPECT_TRUE(CompileSource(host, source)) << host.Error();
	return Precompile(host);
}

bool Load(ScriptHost &host, const std::string &bytes)
{
	Stream stream{bytes};
	return scr_readclosure(host.v, ReadStream, &stream) == SCR_OK;
}

/* ---- Programs that nobody has written ---- */

/** Changes a few bytes, as a bad disk would. */
std::string SpoilBytes(std::string bytes, std::mt19937 &random)
{
	// One to three changes. The bytes must not be empty, or the remainder below would divide by
	// zero. A byte may also be replaced by its own value.
	for (size_t changes = 1 + random() % 3; changes > 0; changes--) {
		bytes[random() % bytes.size()] = static_cast<char>(random());
	}
	return bytes;
}

/** Changes a few places of a text as slips of the hand would. */
std::string SpoilText(std::string text, std::mt19937 &random)
{
	// Erasing can leave the text empty, and a remainder by zero is undefined, so an empty range
	// gives 0, which is still a valid position for erase, insert and substr.
	const auto below = [&](size_t limit) { return limit == 0 ? 0 : random() % limit; };
	for (size_t changes = 1 + below(3); changes > 0; changes--) {
		// The length, 1 to 12, may reach past the end: erase, substr and replace stop there by
		// themselves.
		const size_t at = below(text.size()), length = 1 + below(12);
		switch (below(4)) {
			case 0: text.erase(at, length); break;
			case 1: text.insert(below(text.size()), text.substr(at, length)); break;
			case 2: text.replace(below(text.size()), length, text.substr(at, length)); break;
			default:
				// Half of the new characters come from the text itself, so that more of the
				// mutants still look like a program to the compiler. An empty text has no
				// character to overwrite.
				if (!text.empty()) text[at] = static_cast<char>(below(2) == 0 ? random() : text[below(text.size())]);
				break;
		}
	}
	return text;
}

/** Runs the function on top for a while, wherever that leads. */
void Try(ScriptHost &host)
{
	constexpr int32_t SLICE = 2000;
	scr_pushroottable(host.v);
	bool succeeded = scr_call(host.v, 1, false, true, SLICE) == SCR_OK;
	// One call and at most three resumptions make 4 * 2000 = 8000 instructions, so a mutant that
	// loops for ever is simply dropped. Errors are as welcome as success, and nothing is reported.
	for (int32_t i = 0; i < 3 && succeeded && scr_getvmstate(host.v) == SCR_VMSTATE_SUSPENDED; i++) {
		succeeded = scr_resumecatch(host.v, SLICE);
	}
}

TEST(ScrPrograms, PrintTheSameHoweverTheyAreSliced)
{
	for (const std::filesystem::path &path : Programs()) {
		// -1 runs the program in one piece. The small sizes put the breaks at many different
		// instructions, so a state that is lost on suspension shows in the output.
		for (const int32_t slice : {-1, 2, 3, 7, 100}) {
			ScriptHost host;
			EXPECT_TRUE(host.RunScript(ReadFile(path), slice));
			EXPECT_EQ(host.printed, ExpectedOutput(path)) << path.filename() << " in slices of " << slice;
		}
	}
}

TEST(ScrPrograms, RunPrecompiled)
{
	for (const std::filesystem::path &path : Programs()) {
		const std::string bytes = Precompile(ReadFile(path));
		ScriptHost host;
		ASSERT_TRUE(Load(host, bytes)) << path.filename() << ": " << host.Error();
		// Precompile takes the function that it writes, and RunTop needs one as well, hence the
		// second copy on the stack.
		scr_push(host.v, -1);
		// Writing what was read must give the same bytes, or something was lost or altered on the
		// way.
		EXPECT_EQ(Precompile(host), bytes) << path.filename();
		EXPECT_TRUE(host.RunTop());
		EXPECT_EQ(host.printed, ExpectedOutput(path)) << path.filename();
	}
}

TEST(ScrPrograms, AreRefusedWhenTheirFileIsBroken)
{
	// The source has a local variable, an inner function, a default parameter and an outer value,
	// because the rows below each need one of these to spoil.
	const std::string bytes = Precompile("local a = \"text\"\nfunction f(b = 1): (a) { return a + b }\n");
	// Tries each proper beginning of the stream, from no bytes to all but the last. The message
	// has to start with "io error", which is what a find() result of 0 means.
	for (size_t size = 0; size < bytes.size(); size++) {
		ScriptHost host;
		EXPECT_FALSE(Load(host, bytes.substr(0, size))) << size;
		EXPECT_EQ(host.Error().find("io error"), 0u) << size;
	}

	/* What is changed in the main function before it is written, and why it is refused. */
	const std::pair<void (*)(ScrFunctionProto &), const char *> ROWS[] = {
		{[](ScrFunctionProto &f) { f.instructions[0].argA = 200; }, "an instruction leads out of its function"},
		{[](ScrFunctionProto &f) { f.instructions[0].argB = 200; }, "an instruction leads out of its function"},
		{[](ScrFunctionProto &f) {
			 f.instructions[0] = {1000, OP_JUMP};
		 },
			"an instruction leads out of its function"},
		{[](ScrFunctionProto &f) {
			 // Two places back from the first instruction is before the start, whether the jump
			 // counts from itself or from the instruction after it.
			 f.instructions[0] = {-2, OP_JUMP};
		 },
			"an instruction leads out of its function"},
		{[](ScrFunctionProto &f) {
			 f.instructions[0] = {1, OP_CALL, 1, 1, 0};
		 },
			"an instruction leads out of its function"},
		/* The function would be among its arguments, the container among the variables of its loop. */
		{[](ScrFunctionProto &f) {
			 f.instructions[0] = {2, OP_CALL, 1, 2, 1};
		 },
			"an instruction leads out of its function"},
		{[](ScrFunctionProto &f) {
			 f.instructions[0] = {1, OP_FOREACH, 1, 1};
		 },
			"an instruction leads out of its function"},
		{[](ScrFunctionProto &f) { f.instructions.back().opcode = OP_MOVE; }, "a function doesn't end with a return"},
		{[](ScrFunctionProto &f) { f.stack_size = 1000; }, "a function has a wrong number of registers"},
		{[](ScrFunctionProto &f) { f.stack_size = 0; }, "a function has a wrong number of registers"},
		{[](ScrFunctionProto &f) { f.name = 5; }, "a function's name is no text"},
		{[](ScrFunctionProto &f) { f.local_vars[0].position = 99; }, "a variable is out of place"},
		{[](ScrFunctionProto &f) { f.functions[0].FunctionProto()->default_params[0] = 99; },
			"a function takes values from where there are none"},
		{[](ScrFunctionProto &f) { f.functions[0].FunctionProto()->outer_values[0].source = 99; },
			"a function takes values from where there are none"},
	};
	for (const auto &[spoil, reason] : ROWS) {
		ScriptHost host;
		ASSERT_TRUE(Load(host, bytes));
		tagScrObject closure;
		scr_getstackobj(host.v, -1, &closure);
		// Changes the loaded function in place while the stack still holds it, so Precompile
		// writes the damage out. Precompile expects the writing to succeed: the refusal has to
		// come from the reader.
		spoil(*closure.Closure()->Proto());
		const std::string spoilt = Precompile(host);
		EXPECT_FALSE(Load(host, spoilt));
		EXPECT_EQ(host.Error(), std::string("invalid or corrupted closure stream: ") + reason);
	}
}

TEST(ScrPrograms, DoNoHarmWhenTheyAreSpoilt)
{
	constexpr int32_t MUTANTS = 100;
	// With a fixed seed the standard generator gives the same sequence on each run, so a failure
	// can be repeated.
	std::mt19937 random(1);
	for (const std::filesystem::path &path : Programs()) {
		const std::string source = ReadFile(path);
		const std::string bytes = Precompile(source);
		for (int32_t i = 0; i < MUTANTS; i++) {
			ScriptHost text_host;
			if (CompileSource(text_host, SpoilText(source, random))) Try(text_host);
			ScriptHost stream_host;
			if (Load(stream_host, SpoilBytes(bytes, random))) Try(stream_host);
		}
	}
}

} // namespace
