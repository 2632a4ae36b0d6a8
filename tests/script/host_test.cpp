/*
 * Runs scripts with a budget of instructions, stops them from inside native functions and release
 * hooks, and resumes them. Command and the hook of Mode stop a script by throwing Wait through
 * scr_call up to the test, while Pause uses the engine's own suspension. The fixture registers
 * them as globals; PushCall prepares a call and Call makes one that can't suspend. A suspended
 * script keeps its stack and the register that waits for a result, so both must be intact when
 * scr_resumecatch goes on. The later tests cover error handlers, call stacks, the debug hook and
 * the mathematics library.
 */
#include "script/script_host.h"
#include "script/scrstdaux.h"
#include "script/scrstdmath.h"
#include "script/scrvm.h"

/*
 * What the host relies on while it runs scripts in slices and stops them inside its own functions.
 */
namespace {

/** What the framework for computer players throws to make a script wait for a command. */
struct Wait {};

int32_t Command(ScrVM *v)
{
	// Must come before the throw: with another native function in between, the script could not be
	// continued at this point, so it gets an ordinary error that it can catch.
	if (!scr_can_suspend(v)) return scr_throwerror(v, "not from here");
	throw Wait();
}

int32_t Pause(ScrVM *v)
{
	// scr_suspendvm hands the value on top to whoever started the script, so `Pause(x)` makes that
	// call return x.
	scr_push(v, 2);
	return scr_suspendvm(v);
}

int32_t ThrowWait(void *, int32_t) { throw Wait(); }

/** An object whose release stops the script. */
int32_t Mode(ScrVM *v)
{
	scr_newuserdata(v, 1);
	// The hook runs when the script drops its last reference, which may be in the middle of an
	// assignment or at the end of a function.
	scr_setreleasehook(v, -1, ThrowWait);
	return 1;
}

class ScrHost : public testing::Test, protected ScriptHost {
protected:
	ScrHost()
	{
		AddFunction("Command", Command);
		AddFunction("Pause", Pause);
		AddFunction("Mode", Mode);
		// The library enters its functions into the table on top, so the root table has to be
		// there.
		scr_pushroottable(v);
		scrstd_register_mathlib(v);
		scr_poptop(v);
	}

	void AddFunction(const char *name, ScrNativeFunction function)
	{
		scr_pushroottable(v);
		scr_pushstring(v, name);
		scr_newclosure(v, function, 0);
		scr_setnativeclosurename(v, -1, name);
		// Takes the key and the closure off; the root table is then on top and is dropped next.
		scr_newslot(v, -3, false);
		scr_poptop(v);
	}

	/** Pushes a global function and the root table as its `this`. */
	void PushCall(const char *name)
	{
		scr_pushroottable(v);
		scr_pushstring(v, name);
		// ASSERT leaves just this helper, not the test that called it.
		ASSERT_EQ(scr_get(v, -2), SCR_OK) << name;
		// The function has replaced its name above the root table, so that table is taken out from
		// under it. Function and `this` remain, and further arguments go on top.
		scr_remove(v, -2);
		scr_pushroottable(v);
	}

	/** What a global function returns, called without a chance to suspend. */
	std::string Call(const char *name)
	{
		const int32_t top = scr_gettop(v);
		PushCall(name);
		// The result or the error is read before the stack is cut back. If the function throws
		// Wait instead, the cut doesn't happen and the caller has to clear the stack.
		const std::string result = scr_call(v, 1, true, false, -1) == SCR_OK ? Pop() : Error();
		scr_settop(v, top);
		return result;
	}

	// Writes the result into the register of the waiting frame that the interrupted call would
	// have filled. It must be done before resuming, with the saved target as it was at the stop.
	void Deliver(int32_t result) { v->GetAt(v->_frame_base + v->_saved_target) = result; }
};

TEST_F(ScrHost, AFunctionThatThrowsLeavesTheScriptWaitingForItsResult)
{
	// The first Command waits for a, which becomes 30, and the second for b.x, which becomes 12.
	// Both results are used after a resumption, one as an argument and one in a table.
	ASSERT_TRUE(RunScript("function start(n) { local a = Command(n), b = { x = 1 }; b.x = Command(a); return a + b.x; }"
						  "function save() { return abs(-5) + \"saved\"; }"));
	PushCall("start");
	scr_pushinteger(v, 7);
	EXPECT_THROW(scr_call(v, 2, false, true, 100), Wait);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_SUSPENDED);

	/* A call on the suspended machine leaves its arguments and spoils the saved target: the host puts both back. */
	const int32_t top = scr_gettop(v), target = v->_saved_target, budget = v->_ops_budget;
	PushCall("save");
	EXPECT_EQ(scr_call(v, 1, true, false, -1), SCR_OK);
	EXPECT_EQ(Pop(), "5saved");
	// The two extra values are the function and its `this`.
	EXPECT_EQ(scr_gettop(v), top + 2);
	// The inner call had no limit of its own, yet its instructions are taken from the budget of
	// the waiting script.
	EXPECT_LT(v->_ops_budget, budget);
	scr_settop(v, top);
	v->_saved_target = target;

	Deliver(30);
	EXPECT_THROW(scr_resumecatch(v, 100), Wait);
	Deliver(12);
	// True means that the script went on without an error; with nothing left to resume, the call
	// below returns false.
	EXPECT_TRUE(scr_resumecatch(v, 100));
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_IDLE);
	EXPECT_FALSE(scr_resumecatch(v, 100));
}

TEST_F(ScrHost, OnlyTheOutermostScriptCanWait)
{
	ASSERT_TRUE(RunScript("function direct() { Command(); }"
						  "function sorted() { [1, 2].sort(function(a, b) { Command(); }); }"
						  "function paused() { return function() { Pause(1); }.call(this); }"
						  "function constructed() { return C(); } class C { constructor() { ::Command(); } }"));
	EXPECT_THROW(Call("direct"), Wait);
	EXPECT_TRUE(scr_resumecatch(v, -1));
	// Wait left Call before it could restore the stack.
	scr_settop(v, 0);
	// Here sort() and in the next case call() are native functions between the outermost script
	// and the one that wants to wait, so neither script can be suspended.
	EXPECT_EQ(Call("sorted"), "not from here");
	EXPECT_EQ(Call("paused"), "cannot suspend through native calls/metamethods");
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_IDLE);
}

TEST_F(ScrHost, BudgetsCountEveryInstruction)
{
	ASSERT_TRUE(RunScript("count <- 0; function forever() { for (;;) count++; }"
						  "function costly() { local x = sqrt(16.0); return x; }"));
	PushCall("forever");
	// Using up the budget is no error: the call returns SCR_OK, and the state tells that the
	// script isn't finished.
	EXPECT_EQ(scr_call(v, 1, false, true, 10), SCR_OK);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_SUSPENDED);
	EXPECT_EQ(v->_ops_budget, 0);
	for (int32_t slice = 0; slice < 1000; slice++) EXPECT_TRUE(scr_resumecatch(v, 10));

	/* An error from outside ends it, and the host's next call begins afresh. */
	scr_throwerror(v, "enough");
	// False, because the script has no `try` around the loop; the error ends it.
	EXPECT_FALSE(scr_resumeerror(v));
	EXPECT_EQ(Error(), "enough");
	scr_settop(v, 0);
	PushCall("costly");
	EXPECT_EQ(scr_call(v, 1, false, true, 100), SCR_OK);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_SUSPENDED) << "a square root costs 100";
	EXPECT_TRUE(scr_resumecatch(v, 100));
	scr_settop(v, 0);

	// Taking 100 away would end one below INT32_MIN, so the budget is left as it is. A negative
	// cost doesn't raise it either.
	v->_ops_budget = INT32_MIN + 99;
	scr_decreaseops(v, 100);
	scr_decreaseops(v, -5);
	EXPECT_EQ(v->_ops_budget, INT32_MIN + 99);
}

/** Calls the function above `this` with a budget of its own, and passes its result on. */
int32_t CallWithBudget(ScrVM *v)
{
	scr_push(v, 2);
	scr_pushroottable(v);
	// The result of the inner call is on top of the stack, so returning 1 passes it on; SCR_ERROR
	// passes the inner error to the calling script.
	return scr_call(v, 1, true, false, 100) == SCR_OK ? 1 : SCR_ERROR;
}

TEST_F(ScrHost, WhatAFunctionOfTheHostCallsRunsToItsEnd)
{
	AddFunction("CallWithBudget", CallWithBudget);
	// count() needs far more than its 100 instructions but comes to an end, so it yields 1000, and
	// 1001 is stored. fail() never ends by itself and is stopped with an error that the script
	// catches.
	ASSERT_TRUE(RunScript("function count() { local n = 0; while (n < 1000) n++; return n; }"
						  "function fail() { while (true) {} }"
						  "function start() { told <- CallWithBudget(count) + 1; try CallWithBudget(fail) catch (e) "
						  "told += e; told += \" caught\"; }"
						  "function tell() { return told; }"));
	PushCall("start");
	int32_t slices = 1;
	EXPECT_EQ(scr_call(v, 1, false, true, 50), SCR_OK);
	for (; scr_getvmstate(v) == SCR_VMSTATE_SUSPENDED; slices++) ASSERT_TRUE(scr_resumecatch(v, 50));
	// The first slice is scr_call itself, hence the counter starts at 1.
	EXPECT_EQ(slices, 3) << "each of the two calls has used up a slice";
	// A script that ends after being suspended leaves its function and `this` behind for the host
	// to remove.
	EXPECT_EQ(scr_gettop(v), 2);
	scr_settop(v, 0);
	EXPECT_EQ(Call("tell"), std::string("1001") + SCR_ERROR_STUBBORN_OPS + " caught");

	/* The same on top of a script that waits. */
	ASSERT_TRUE(RunScript("function wait() { return Command() }"));
	PushCall("wait");
	EXPECT_THROW(scr_call(v, 1, false, true, 50), Wait);
	const int32_t top = scr_gettop(v), target = v->_saved_target;
	PushCall("count");
	EXPECT_EQ(scr_call(v, 1, true, false, 100), SCR_OK);
	EXPECT_EQ(Pop(), "1000");
	// As after any call on top of a waiting script, the stack and the target are put back before
	// it resumes.
	scr_settop(v, top);
	v->_saved_target = target;
	EXPECT_TRUE(scr_resumecatch(v, 50));
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_IDLE);
}

TEST_F(ScrHost, CompilingCostsAScriptNothing)
{
	std::string source = "enum Names {";
	// Thousands of names give the compiler much to do, while an enumeration leaves no instructions
	// behind.
	for (int32_t n = 0; n < 3000; n++) source += "name" + std::to_string(n) + ",";
	source += "}\nreturn [";
	/* Texts whose short hash is the same. */
	for (int32_t n = 0; n < 3000; n++) source += '"' + std::string(70, '-') + std::to_string(n) + "\",";
	source += "].len()";
	ASSERT_EQ(scr_compilebuffer(v, source.data(), static_cast<int32_t>(source.size()), "test", true), SCR_OK);
	scr_pushroottable(v);
	// Each of the 3000 texts takes one instruction to append, which leaves ten for all the rest.
	// Work carried over from the compiler would exceed that and suspend the script.
	EXPECT_EQ(scr_call(v, 1, true, true, 3010), SCR_OK);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_IDLE);
	EXPECT_EQ(Pop(), "3000");
	scr_settop(v, 0);
}

TEST_F(ScrHost, LongWorkCountsAsManyInstructions)
{
	/* Each of these takes long with something large, and none of them with something small. */
	constexpr const char *STATEMENTS[] = {"array(list.len())", "list.slice(0)", "list.reverse()", "clone list",
		"clone table", "count.acall(list)", "text.find(\"b\")", "text.toupper()", "text.tofloat()", "print(text)",
		"text + 1", "foreach (x in emptied) {}", "made instanceof Other"};
	// With a size of 1 << 4, or 16, each statement must finish within 1000 instructions; with 1 <<
	// 17, or 131072, each must use them up, though it consists of few instructions.
	for (const auto &[doublings, state] : {std::pair(4, SCR_VMSTATE_IDLE), {17, SCR_VMSTATE_SUSPENDED}}) {
		// `emptied` is filled before it is cleared, so that the loop over it finds no element but
		// has many places to look at. The chain of classes has size / 32 links, 4096 for the large
		// size, which `instanceof` follows in vain.
		ASSERT_TRUE(RunScript("size <- 1 << " + std::to_string(doublings) + R"(
			list <- array(size)
			text <- "1"
			table <- {}
			emptied <- {}
			class Other {}
			while (text.len() < size) text = text + text
			for (local i = 0; i < size / 4; i++) emptied[i] <- table[i] <- i
			emptied.clear()
			local last = class {}
			for (local i = 0; i < size / 32; i++) last = class extends last {}
			made <- last()
			function count(...) { return vargc })"))
			<< printed;
		for (const char *statement : STATEMENTS) {
			ASSERT_EQ(
				scr_compilebuffer(v, statement, static_cast<int32_t>(std::strlen(statement)), "test", true), SCR_OK);
			scr_pushroottable(v);
			EXPECT_EQ(scr_call(v, 1, false, true, 1000), SCR_OK) << statement << ": " << Error();
			EXPECT_EQ(scr_getvmstate(v), state) << statement;
			if (state == SCR_VMSTATE_SUSPENDED) {
				// Lets the statement finish without a limit, so that the next one starts on an
				// idle machine.
				EXPECT_TRUE(scr_resumecatch(v, -1));
			}
			scr_settop(v, 0);
		}
	}

	/* So does what is tried in vain. */
	ScrAccount &account = v->_shared_state->_account;
	const int32_t room = 4 << 20;
	// Allows 4 MiB more than what is in use now. The old limit is kept in order to restore it at
	// the end.
	const int32_t usual_limit = std::exchange(account.memory_limit, static_cast<int32_t>(account.memory_used) + room);
	// The loop ends when memory runs out, and `next` is then the first key that didn't fit.
	ASSERT_TRUE(RunScript("full <- {}\nnext <- 0; try { for (;; next++) full[next] <- next } catch (e) {}"));
	ASSERT_EQ(scr_compilebuffer(v, "full[next] <- 0", 15, "test", true), SCR_OK);
	scr_pushroottable(v);
	EXPECT_EQ(scr_call(v, 1, false, true, 1000), SCR_ERROR);
	// The work noted in the account is counted in as well. The failed insertion must have cost
	// more than the whole budget of 1000.
	EXPECT_LT(v->_ops_budget - account.work, 0);
	scr_settop(v, 0);
	account.memory_limit = usual_limit;

	/* Without a chance to suspend, it ends with an error. */
	printed.clear();
	// RunScript gives no chance to suspend, so the endless loop is ended by an error instead of
	// being paused.
	EXPECT_FALSE(RunScript("local a = array(400000); for (;;) a.reverse()"));
	EXPECT_EQ(printed, std::string("error: ") + SCR_ERROR_STUBBORN_OPS + '\n');
}

TEST_F(ScrHost, AnErrorFromOutsideCanBeCaught)
{
	ASSERT_TRUE(
		RunScript("told <- \"\"; function start() { try { Command(); told = \"wrong\"; } catch (e) { told = e; } }"
				  "function tell() { return told; }"));
	PushCall("start");
	EXPECT_THROW(scr_call(v, 1, false, true, 100), Wait);
	// Takes the place of the result that Command was to deliver.
	scr_throwerror(v, "refused");
	// True, because the script catches the error. It has only been led to its `catch` by now and
	// still needs the resumption below to run it.
	EXPECT_TRUE(scr_resumeerror(v));
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_SUSPENDED);
	EXPECT_TRUE(scr_resumecatch(v, 100));
	EXPECT_EQ(Call("tell"), "refused");
}

TEST_F(ScrHost, AReleaseHookThatThrowsStopsTheScript)
{
	ASSERT_TRUE(RunScript("function start() { local mode = Mode(); mode = 5; done <- mode; }"
						  "function drop() { local mode = Mode(); } function tell() { return done; } done <- 0;"));
	PushCall("start");
	EXPECT_THROW(scr_call(v, 1, false, true, 100), Wait);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_SUSPENDED);
	// The assignment has dropped the object, but the statement after it hasn't run yet.
	EXPECT_EQ(Call("tell"), "0");
	EXPECT_TRUE(scr_resumecatch(v, 100));
	// The new value 5 was stored although the hook threw during that same assignment.
	EXPECT_EQ(Call("tell"), "5");
	scr_settop(v, 0);

	/* The last thing that a script does: no instruction follows, and the call itself throws. */
	PushCall("drop");
	EXPECT_THROW(scr_call(v, 1, false, true, 100), Wait);
	EXPECT_EQ(scr_getvmstate(v), SCR_VMSTATE_IDLE);
	scr_settop(v, 0);
}

TEST_F(ScrHost, ThreadsAreWokenWithValues)
{
	ASSERT_TRUE(
		RunScript("function body(first) { local second = Pause(first * 2); throw_or(second); return second + 1; }"
				  "function throw_or(value) { if (value < 0) throw \"negative\"; }"
				  "function use(t) {"
				  "	print(t.getstatus() + \" \" + t.call(4) + \" \" + t.getstatus());"
				  "	print(t.wakeup(9) + \" \" + t.getstatus());"
				  "	try { t.wakeup(); } catch (e) print(e);"
				  "	t.call(1);"
				  "	try { t.wakeup(-1); } catch (e) print(e + \" \" + t.getstatus());"
				  "}"));
	// The new thread is pushed right after `this` and so becomes the argument t, which makes two
	// parameters.
	PushCall("use");
	ScrVM *thread = scr_newthread(v, 4);
	scr_pushroottable(thread);
	scr_pushstring(thread, "body");
	scr_get(thread, 1);
	// The function must be the lowest value on the thread's stack, so the root table is removed
	// from below it.
	scr_remove(thread, 1);
	printed.clear();
	EXPECT_EQ(scr_call(v, 2, false, true, -1), SCR_OK) << Error();
	// call(4) stops at Pause(8) and gives 8; wakeup(9) makes `second` 9 and the function returns
	// 10. In the second run -1 makes it throw, and the error reaches the script that woke the
	// thread.
	EXPECT_EQ(printed, "idle 8 suspended\n10 idle\ncannot wakeup a idle thread\nnegative idle\n");
}

/** Prints the error that it is told of. */
int32_t PrintError(ScrVM *v)
{
	scr_tostring(v, 2);
	const char *text;
	scr_getstring(v, -1, &text);
	// The message goes through "%s" because it may contain percent signs, which would be taken for
	// a format.
	scr_getprintfunc(v)(v, "%s", text);
	return 0;
}

TEST_F(ScrHost, TheHostHearsOfErrorsOnce)
{
	scr_newclosure(v, PrintError, 0);
	scr_seterrorhandler(v);
	const std::string caught = "try { throw \"caught\" } catch (e) {}\n";
	// The error inside _get makes the lookup fail, and the script ends with the message about the
	// missing index in place of "hidden".
	const std::string hidden = "local t = delegate { function _get(key) { throw \"hidden\" } } : {}\nt.x";
	// First the handler hears just of the error that ends the script, then also of those that are
	// caught on the way.
	for (const bool hears_all : {false, true}) {
		scr_notifyallexceptions(v, hears_all);
		printed.clear();
		ASSERT_EQ(scr_compilebuffer(v, (caught + hidden).data(), caught.size() + hidden.size(), "test", true), SCR_OK);
		scr_pushroottable(v);
		EXPECT_EQ(scr_call(v, 1, false, true, -1), SCR_ERROR);
		scr_settop(v, 0);
		EXPECT_EQ(printed, std::string(hears_all ? "caught\nhidden\n" : "") + "the index 'x' does not exist\n");
	}
}

TEST_F(ScrHost, TheHostHearsOfEndlessRecursion)
{
	scr_newclosure(v, PrintError, 0);
	scr_seterrorhandler(v);
	// The `return 1` keeps recur() from being a tail call, which would reuse its frame and go on
	// forever. In negate(), the error of the deepest _unm turns into a failed negation.
	ASSERT_TRUE(RunScript("function recur() { recur(); return 1; }"
						  "function negate() { return -(delegate { function _unm() { return -this } } : {}) }"));
	// Running recur again after the others shows that the frames of a failed call are given back.
	for (const auto &[function, message] : {std::pair("recur", SCR_ERROR_CALL_FRAMES),
			 {"negate", "attempt to negate a table"}, {"recur", SCR_ERROR_CALL_FRAMES}}) {
		printed.clear();
		PushCall(function);
		EXPECT_EQ(scr_call(v, 1, false, true, -1), SCR_ERROR);
		scr_settop(v, 0);
		EXPECT_EQ(printed, std::string(message) + '\n');
		EXPECT_EQ(Error(), message);
	}
	EXPECT_LE(v->_frame_capacity, SCR_MAX_CALL_FRAMES);
}

TEST_F(ScrHost, AnErrorLeavesItsCallStack)
{
	scrstd_seterrorhandlers(v);
	const std::string source = R"(function inner(x) {
	local text = "t", half = 0.5, list = [];
	return x.y;
}
function outer(n) {
	inner.call(this, n);
}
outer(3);
)";
	// The call stack below shows just the last directory and the file of this path.
	scr_compilebuffer(v, source.data(), static_cast<int32_t>(source.size()), "/home/ai/mine/main.nut", true);
	scr_pushroottable(v);
	printed.clear();
	EXPECT_EQ(scr_call(v, 1, false, true, -1), SCR_ERROR);

	/* The handler hears of it where it happened, and again outside the function of the host that passed it on. */
	const size_t second_report = printed.rfind("\nAN ERROR HAS OCCURED [the index 'y' does not exist]");
	std::string lines;
	for (size_t i = 0; i < second_report; i++) {
		// Keeps one line break of several in a row and none at the very start, so that the
		// expected text needs no empty lines.
		if (printed[i] != '\n' || (i > 0 && printed[i - 1] != '\n')) lines += printed[i];
	}
	EXPECT_EQ(lines, R"(AN ERROR HAS OCCURED [the index 'y' does not exist]
CALLSTACK
*FUNCTION [inner()] mine/main.nut line [3]
*FUNCTION [call()] NATIVE line [-1]
*FUNCTION [outer()] mine/main.nut line [6]
*FUNCTION [main()] mine/main.nut line [8]
LOCALS
[list] ARRAY
[half] 0.5
[text] "t"
[x] 3
[this] TABLE
[n] 3
[this] TABLE
[this] TABLE
)");

	/* Nobody reads a megabyte. */
	const std::string long_text = "local text = \"x\"; for (local i = 0; i < 20; i++) text += text\nthrow text";
	scr_compilebuffer(v, long_text.data(), static_cast<int32_t>(long_text.size()), "mine", true);
	scr_pushroottable(v);
	printed.clear();
	EXPECT_EQ(scr_call(v, 1, false, true, -1), SCR_ERROR);
	EXPECT_LT(printed.size(), 3000u);

	printed.clear();
	EXPECT_EQ(scr_compilebuffer(v, "a =", 3, "mine", true), SCR_ERROR);
	EXPECT_EQ(printed, "mine line = (1) column = (3) : error expression expected\n\n");
}

/** Tells who called it, as a function does that loads another file from beside the caller's. */
int32_t WhoCalls(ScrVM *v)
{
	ScrFunctionDesc caller;
	// Level 0 would be this function itself and 1 is its caller.
	if (scr_getfunctioninfo(v, 1, &caller) != SCR_OK) return SCR_ERROR;
	scr_pushstring(v, (std::string(caller.source_name) + ' ' + caller.function_name).c_str());
	return 1;
}

std::string _events;

int32_t NoteEvent(ScrVM *v)
{
	int32_t event, line;
	const char *function;
	scr_getinteger(v, 2, &event);
	scr_getinteger(v, 4, &line);
	if (scr_getstring(v, 5, &function) != SCR_OK) return SCR_ERROR;
	_events += static_cast<char>(event) + std::to_string(line) + function + ' ';
	return 0;
}

TEST_F(ScrHost, CallsAndLinesCanBeWatched)
{
	AddFunction("WhoCalls", WhoCalls);
	// Adding "" keeps the first call from being a tail call, so `ask` still has its frame. In the
	// second, the caller is the native call(), about which there is nothing to tell.
	EXPECT_FALSE(RunScript("function ask() { return WhoCalls() + \"\" } print(ask())\nWhoCalls.call(this)"));
	EXPECT_EQ(printed, "test ask\nerror: the object is not a closure\n");

	_events.clear();
	// Has to precede the compilation, as the line events come from instructions that the compiler
	// puts in.
	scr_enabledebuginfo(v, 1);
	scr_newclosure(v, NoteEvent, 0);
	scr_setdebughook(v);
	ASSERT_TRUE(RunScript("function last() {\n return 1 }\nfunction first() {\n return last() }\nfirst()"));
	/* The second function runs in the frame of the first, which is left for both. */
	EXPECT_EQ(_events, "c1main l1main l3main l5main c4first l4first c2last l2last r2last r2last l5main r5main ");
	// A null takes the hook away again, and is itself taken off the stack.
	scr_pushnull(v);
	scr_setdebughook(v);
	EXPECT_EQ(scr_gettop(v), 0);
}

TEST_F(ScrHost, Mathematics)
{
	// abs() gives an integer, so -3.7 becomes 3, while floor() stays a float. The lowest integer
	// has no positive counterpart in 32 bits and is returned unchanged. The root of -1 is not a
	// number and equals nothing.
	RunScript("print(abs(-3.7) + \" \" + fabs(-3) + \" \" + typeof floor(2.5) + ceil(2.5) + \" \" + pow(2, 10));\n"
			  "print(atan2(0, 1) + \" \" + abs(-2147483647 - 1) + \" \" + PI + \" \" + (sqrt(-1) == 1));\n"
			  "pow(2)");
	EXPECT_EQ(printed, "3 3 float3 1024\n0 -2147483648 3.14159 false\nerror: wrong number of parameters\n");
}

} // namespace
