/*
 * Builds functions from single instructions, runs them on a script machine and checks results,
 * error texts and what is left of frames, stack and traps. The fixture shares one machine and one
 * result between its helpers: Function wraps instructions in a closure, Run pushes the root table
 * and the arguments and calls it, and Resume continues a run that stopped. A stopped run leaves
 * its arguments on the stack, so a test that goes on has to pop them itself after resuming. The
 * tests of values call the machine's arithmetic, comparison and lookup directly.
 */
#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/script_engine.h"
#include "script/scrtable.h"

/*
 * The machine on its own: functions written instruction by instruction, for what no compiled script shows, and for how
 * the host finds the machine after it stopped.
 */
namespace {

using Code = std::vector<ScrInstruction>;

// Takes the operands as a, b, c, d, though the instruction stores b first. a, c and d are cut to a
// byte, so -1 is stored as 255; b is passed on whole, which is why jump offsets and loaded
// integers go there.
ScrInstruction Op(ScrOpcode opcode, int32_t a = 0, int32_t b = 0, int32_t c = 0, int32_t d = 0)
{
	return {b, opcode, static_cast<uint8_t>(a), static_cast<uint8_t>(c), static_cast<uint8_t>(d)};
}

class ScrMachine : public ScrEngine {
protected:
	// The member initializer of vm runs before this body, so the machine already exists here.
	ScrMachine() { vm->Init(nullptr, 16); }

	// The counts given to Create size the prototype's arrays and the copies only fill them, so
	// both must come from the same vectors. `parameters` includes `this`: 1 means no arguments, 2
	// means one argument, found in register 1.
	ScrClosure *Function(const Code &code, const std::vector<ScrObjectPtr> &literals = {}, int32_t parameters = 1,
		const std::vector<ScrFunctionProto *> &functions = {})
	{
		ScrFunctionProto::Counts counts;
		counts.instructions = static_cast<int32_t>(code.size());
		counts.literals = static_cast<int32_t>(literals.size());
		counts.parameters = parameters;
		counts.functions = static_cast<int32_t>(functions.size());
		ScrFunctionProto *proto = ScrFunctionProto::Create(state, counts);
		// Gives each function registers 0 to 9; code that uses a higher one needs a larger value
		// here.
		proto->stack_size = 10;
		std::copy(code.begin(), code.end(), proto->instructions.begin());
		std::copy(literals.begin(), literals.end(), proto->literals.begin());
		std::copy(functions.begin(), functions.end(), proto->functions.begin());
		return ScrClosure::Create(state, proto);
	}

	/** Calls with the root table as `this`; a budget of 0 or more may suspend. */
	bool Run(const ScrObjectPtr &function, const std::vector<ScrObjectPtr> &arguments = {}, int32_t budget = -1)
	{
		vm->Push(vm->_root_table);
		for (const ScrObjectPtr &argument : arguments) vm->Push(argument);
		const int32_t count = static_cast<int32_t>(arguments.size()) + 1;
		if (budget >= 0) vm->_ops_budget = budget;
		const bool succeeded = vm->Call(function, count, vm->_stack_top - count, result, true, budget >= 0);
		// A suspended run still uses these slots as its registers, so they have to stay. An
		// exception leaves Run before this line and leaves them there as well.
		if (!vm->_is_suspended) vm->Pop(count);
		return succeeded;
	}

	// A negative budget forbids suspending and leaves the old count alone; any other value gives
	// the run a fresh budget.
	bool Resume(int32_t budget, ScrVM::ExecutionType type = ScrVM::EXEC_RESUME_BUDGET)
	{
		vm->_suspend_allowed = budget >= 0;
		if (budget >= 0) vm->_ops_budget = budget;
		return vm->Execute({}, -1, -1, -1, result, true, type);
	}

	// Gives an empty text when the last error is not a string, so a test that throws a number
	// reads _last_error itself.
	std::string Error() { return vm->_last_error.type == SCRT_STRING ? vm->_last_error.String()->Text() : ""; }

	ScrVM *const vm = CreateMachine();
	ScrObjectPtr result;
};

/** Adds the numbers from 1 to its argument. */
const Code SUM = {
	Op(OP_LOAD_INT, 2, 0),
	Op(OP_JUMP_IF_FALSE, 1, 3),
	Op(OP_COMPOUND_ARITH_LOCAL, 3, 2, 1, '+'),
	Op(OP_INC_LOCAL, 3, 1, 0, -1),
	Op(OP_JUMP, 0, -4),
	Op(OP_RETURN, 1, 2),
	Op(OP_RETURN, 0xFF),
};

// Jump offsets count from the following instruction: the jump by -4 in SUM leads back to its
// OP_JUMP_IF_FALSE, which makes four instructions a round.
TEST_F(ScrMachine, ABudgetStopsBetweenTwoInstructions)
{
	const ScrObjectPtr sum = Function(SUM, {}, 2);
	EXPECT_TRUE(Run(sum, {10}));
	EXPECT_EQ(result.Integer(), 55);

	/* 1 + 10 * 4 + 1 + 1 instructions, N - 1 of them with a budget of N. */
	for (const int32_t slice : {2, 3, 7, 100}) {
		int32_t runs = 1;
		EXPECT_TRUE(Run(sum, {10}, slice));
		for (; vm->_is_suspended; runs++) EXPECT_TRUE(Resume(slice));
		EXPECT_EQ(result.Integer(), 55);
		// This is 43 / (slice - 1) rounded up: a slice of 3 runs two instructions at a time and
		// needs 44 / 2 = 22 runs, a slice of 100 needs 141 / 99 = 1.
		EXPECT_EQ(runs, (43 + slice - 2) / (slice - 1));
		EXPECT_EQ(vm->_frame_count, 0);
		// Run popped nothing if it was suspended, so the stack is emptied before the next slice.
		vm->Pop(vm->_stack_top);
	}
	EXPECT_FALSE(Resume(5)) << "nothing is left to resume";
}

TEST_F(ScrMachine, NoScriptRunsForever)
{
	// Run without a budget leaves this count as it is, so the loop starts from the lowest value.
	// The jump by -1 leads to itself and can end only with an error.
	vm->_ops_budget = INT32_MIN;
	EXPECT_FALSE(Run(Function({Op(OP_JUMP, 0, -1)})));
	EXPECT_EQ(Error(), SCR_ERROR_STUBBORN_OPS);

	/* A function that calls itself, once with and once without keeping its frame. */
	const std::vector<ScrObjectPtr> name = {Text("f")};
	// The tail call comes first and expects no error text, so the one from the loop above has to
	// go.
	vm->_last_error.Null();
	for (const ScrOpcode call : {OP_TAIL_CALL, OP_CALL}) {
		// Register 1 counts down, 3 takes the function found under "f", 4 and 5 are its `this` and
		// its argument. At 0 the first jump skips four instructions to the return.
		const ScrObjectPtr f =
			Function({Op(OP_JUMP_IF_FALSE, 1, 4), Op(OP_INC_LOCAL, 2, 1, 0, -1), Op(OP_PREP_CALL_LITERAL, 3, 0, 0, 4),
						 Op(OP_MOVE, 5, 1), Op(call, 3, 3, 4, 2), Op(OP_RETURN, 0, 1)},
				name, 2);
		vm->_root_table.Table()->NewSlot(name[0], f);
		EXPECT_TRUE(Run(f, {9'000}));
		// OP_CALL keeps a frame for each level: 9,000 of them fit, 50,000 do not. The tail call
		// manages both depths.
		EXPECT_EQ(Run(f, {50'000}), call == OP_TAIL_CALL);
		EXPECT_EQ(Error(), call == OP_CALL ? SCR_ERROR_CALL_FRAMES : "");
		EXPECT_EQ(vm->_frame_count, 0);
		EXPECT_EQ(vm->_stack_top, 0);
	}

	/* A constructor that is its own class. */
	const ScrObjectPtr endless = ScrClass::Create(state);
	// Making an instance calls the constructor, which makes the next instance, and so on until the
	// limit on nested native calls ends it.
	endless.Class()->NewSlot(state, state->_constructor_name, endless, false);
	EXPECT_FALSE(Run(endless));
	EXPECT_EQ(Error(), SCR_ERROR_NATIVE_DEPTH);
	// The class holds itself through its constructor, so dropping `endless` would not be enough to
	// free it.
	endless.Class()->Finalize();
}

TEST_F(ScrMachine, AnInstructionThatMovesALotCountsAsMany)
{
	const ScrObjectPtr large = ScrArray::Create(state, 100'000);
	EXPECT_TRUE(Run(Function({Op(OP_CLONE, 2, 1), Op(OP_JUMP, 0, -2)}, {}, 2), {large}, 1'000'000));
	EXPECT_TRUE(vm->_is_suspended);
	// Cloning 100,000 elements costs 25,000 on top of the two instructions of a round. After 39
	// rounds 24,922 are left; the 40th brings the budget to -80 and the machine suspends.
	EXPECT_EQ(vm->_ops_budget, 1'000'000 - 40 * 25'000 - 40 * 2);
}

TEST_F(ScrMachine, TheInstructionsNobodyWritesChangeNothing)
{
	// Register 1 holds 7 and must reach the return unchanged, past unknown opcodes, a pop of 200
	// traps where none was set and an append to an integer.
	const Code code = {
		Op(static_cast<ScrOpcode>(62), 1, 2, 3, 4),
		Op(static_cast<ScrOpcode>(255), 1, 2, 3, 4),
		Op(OP_LOAD_NULLS, 1, 0),
		Op(OP_CLEAR_SCOPE, 1, 100),
		Op(OP_POP_TRAP, 200),
		Op(OP_APPEND, 1, 1),
		Op(OP_RETURN, 0, 1),
	};
	EXPECT_TRUE(Run(Function(code, {}, 2), {7}));
	EXPECT_EQ(result.Integer(), 7);
	EXPECT_FALSE(Run(Function({Op(OP_BITWISE, 1, 1, 1, 1)}, {}, 2), {7}));
	EXPECT_EQ(Error(), "internal vm error bitwise op failed");
	EXPECT_FALSE(Run(Function({Op(OP_YIELD, 0, 0)})));
	EXPECT_EQ(Error(), "trying to yield a 'function',only genenerator can be yielded");
}

/* ---- Functions of the host ---- */

int32_t Twice(ScrVM *v)
{
	// The slot at _frame_base is `this`, so the first argument lies one above it.
	v->Push(ScrObjectPtr(v->GetAt(v->_frame_base + 1).Integer() * 2));
	return 1;
}

int32_t Suspends(ScrVM *v)
{
	v->Push(_one_);
	return v->Suspend();
}

int32_t Throws(ScrVM *) { throw std::runtime_error("the host has to wait"); }

int32_t ThrowingHook(void *, int32_t) { throw std::runtime_error("dropped out of order"); }

TEST_F(ScrMachine, AHostFunctionMayStopTheMachine)
{
	/* return native(21) + 1 */
	const Code code = {
		Op(OP_PREP_CALL_LITERAL, 1, 0, 0, 2),
		Op(OP_LOAD_INT, 3, 21),
		Op(OP_CALL, 1, 1, 2, 2),
		Op(OP_INC_LOCAL, 1, 1, 0, 1),
		Op(OP_RETURN, 0, 1),
	};
	const ScrObjectPtr name = Text("native");
	const ScrObjectPtr function = Function(code, {name});
	// The script function looks "native" up each time it runs, so replacing the slot changes what
	// the same closure calls.
	const auto install = [&](ScrNativeFunction native) {
		vm->_root_table.Table()->NewSlot(name, ScrNativeClosure::Create(state, native));
	};

	install(Twice);
	EXPECT_TRUE(Run(function));
	EXPECT_EQ(result.Integer(), 43);

	for (const ScrNativeFunction native : {Suspends, Throws}) {
		install(native);
		if (native == Throws) {
			EXPECT_THROW(Run(function), std::runtime_error);
		} else {
			EXPECT_TRUE(Run(function));
		}
		EXPECT_TRUE(vm->_is_suspended);
		EXPECT_EQ(vm->_native_depth, 0);
		EXPECT_EQ(vm->_frame_count, 1);
		// The host supplies the missing result itself: 5 goes into the register that waits for the
		// call, and the increment makes it 6.
		vm->Register(vm->_saved_target) = 5;
		EXPECT_TRUE(Resume(-1, native == Throws ? ScrVM::EXEC_RESUME_BUDGET : ScrVM::EXEC_RESUME_VM));
		EXPECT_EQ(result.Integer(), 6);
		// Takes off the root table, which Run left on the stack when it was stopped.
		vm->Pop(1);
		EXPECT_EQ(vm->_stack_top, 0);
	}

	/* Not from inside a metamethod: what it called is gone, and the instruction fails or the host hears of it. */
	const ScrObjectPtr object = ScrTable::Create(state), delegate = ScrTable::Create(state);
	object.Table()->SetDelegate(delegate.Table());
	// The metamethod runs with the object as its `this` and looks "native" up there, so the object
	// needs a slot of that name too.
	delegate.Table()->NewSlot(Text("_unm"), function);
	const ScrObjectPtr negate = Function({Op(OP_NEG, 1, 1), Op(OP_RETURN, 0, 1)}, {}, 2);
	install(Suspends);
	object.Table()->NewSlot(name, ScrNativeClosure::Create(state, Suspends));
	EXPECT_FALSE(Run(negate, {object}));
	object.Table()->NewSlot(name, ScrNativeClosure::Create(state, Throws));
	EXPECT_THROW(Run(negate, {object}), std::runtime_error);
	// Only the frame of `negate` is left, and no register waits for a value.
	EXPECT_EQ(vm->_frame_count, 1);
	EXPECT_EQ(vm->_saved_target, -1);
	// Goes on behind the negation; running it once more would throw again.
	EXPECT_TRUE(Resume(-1));
	vm->Pop(2);
	EXPECT_EQ(vm->_stack_top, 0);
}

TEST_F(ScrMachine, WhatAReleaseHookThrowsStopsTheScriptBeforeItsNextInstruction)
{
	const ScrObjectPtr made_of = ScrClass::Create(state);
	ScrObjectPtr instance = made_of.Class()->CreateInstance();
	instance.Instance()->release_hook = ThrowingHook;
	vm->_root_table.Table()->NewSlot(_one_, instance);
	// Leaves the root table as the only holder of the instance.
	instance.Null();

	// OP_DELETE puts the instance into register 2, so loading 8 there drops its last reference.
	// The hook throws during that load, which still has to complete.
	const ScrObjectPtr drop = Function({Op(OP_LOAD_INT, 1, 1), Op(OP_DELETE, 2, 0, 1), Op(OP_LOAD_INT, 2, 8),
		Op(OP_INC_LOCAL, 2, 2, 0, 1), Op(OP_RETURN, 0, 2)});
	EXPECT_THROW(Run(drop), std::runtime_error);
	EXPECT_TRUE(vm->_is_suspended);
	EXPECT_EQ(vm->Register(2).Integer(), 8);
	EXPECT_TRUE(Resume(-1));
	EXPECT_EQ(result.Integer(), 9);
	vm->Pop(1);
}

/* ---- Generators and traps ---- */

TEST_F(ScrMachine, AGeneratorTakesItsTrapsAlong)
{
	/* try { yield this; throw 3 } catch (e) { yield e } */
	const ScrObjectPtr generator = Function({
		Op(OP_PUSH_TRAP, 2, 4),
		Op(OP_YIELD, 1, 0),
		Op(OP_LOAD_INT, 1, 3),
		Op(OP_THROW, 1),
		Op(OP_RETURN, 0xFF),
		Op(OP_YIELD, 1, 2),
		Op(OP_RETURN, 0xFF),
	});
	// Makes a call return a generator instead of running the code.
	generator.Closure()->Proto()->is_generator = true;

	/* g = f(); resume g; in(g): resume g, deeper on the stack than before; resume g; resume g fails */
	const ScrObjectPtr inner = Function({Op(OP_RESUME, 5, 1), Op(OP_RETURN, 0, 5)}, {}, 2);
	const ScrObjectPtr outer =
		Function({Op(OP_MOVE, 3, 0), Op(OP_CALL, 3, 1, 3, 1), Op(OP_RESUME, 4, 3), Op(OP_MOVE, 5, 0), Op(OP_MOVE, 6, 3),
					 Op(OP_CALL, 4, 2, 5, 2), Op(OP_RESUME, 5, 3), Op(OP_FOREACH_CHECK, 3, 2), Op(OP_RETURN, 0xFF),
					 Op(OP_JUMP_IF_TRUE, 5, 1), Op(OP_RETURN, 0, 4), Op(OP_RESUME, 5, 3)},
			{}, 3);
	EXPECT_TRUE(Run(outer, {generator, inner}));
	// Register 4 keeps the 3 that g yielded inside `inner`. It is returned only if
	// OP_FOREACH_CHECK finds g finished and jumps over the empty return.
	EXPECT_EQ(result.type, SCRT_INTEGER);
	EXPECT_EQ(result.Integer(), 3);
	EXPECT_TRUE(vm->_exception_traps.empty());

	EXPECT_TRUE(Run(generator));
	// Keeps the generator alive, as the resumes below overwrite `result`.
	const ScrObjectPtr held = result;
	// The first resume yields `this`, the second the caught 3, and the third runs to the end,
	// which still counts as success.
	for (const bool works : {true, true, true, false}) {
		EXPECT_EQ(vm->Execute(held, -1, 0, vm->_stack_top, result, false, ScrVM::EXEC_RESUME_GENERATOR), works);
	}
	EXPECT_EQ(Error(), "resuming dead generator");
}

TEST_F(ScrMachine, ErrorsGoToTheInnermostTrapOfTheRun)
{
	/* try { f() } catch (e) { return e } */
	const ScrObjectPtr catches = Function({Op(OP_PUSH_TRAP, 3, 4), Op(OP_MOVE, 4, 0), Op(OP_CALL, 2, 1, 4, 1),
											  Op(OP_POP_TRAP, 1), Op(OP_RETURN, 0, 2), Op(OP_RETURN, 0, 3)},
		{}, 2);
	const ScrObjectPtr fails = Function({Op(OP_LOAD_INT, 1, 7), Op(OP_THROW, 1)});
	EXPECT_TRUE(Run(catches, {fails}));
	EXPECT_EQ(result.Integer(), 7);
	EXPECT_FALSE(Run(fails));
	EXPECT_EQ(vm->_last_error.Integer(), 7);

	/* A tail call takes the frame's traps away, as their handlers go with the function. */
	const ScrObjectPtr tail = Function({Op(OP_PUSH_TRAP, 3, 2), Op(OP_MOVE, 4, 0), Op(OP_TAIL_CALL, 2, 1, 4, 1),
										   Op(OP_RETURN, 0, 2), Op(OP_RETURN, 0, 3)},
		{}, 2);
	// Had the trap of `tail` outlived its frame, it would have caught the 7 and Run would have
	// succeeded.
	EXPECT_FALSE(Run(tail, {fails}));
	EXPECT_TRUE(vm->_exception_traps.empty());
	EXPECT_EQ(vm->_stack_top, 0);
}

/* ---- Values ---- */

TEST_F(ScrMachine, Arithmetic)
{
	struct Case {
		ScrObjectPtr left;
		char op;
		ScrObjectPtr right;
		ScrObjectPtr expected; ///< null for an error
	};
	// Integers wrap at 32 bits: 65536 * 65537 is 2^32 + 65536, which leaves 65536. INT32_MIN / -1
	// has a result that does not fit, and plain C++ leaves that division undefined.
	const Case cases[] = {
		{INT32_MAX, '+', 1, INT32_MIN},
		{65536, '*', 65537, 65536},
		{-7, '/', 2, -3},
		{-7, '%', 2, -1},
		{INT32_MIN, '/', -1, INT32_MIN},
		{INT32_MIN, '%', -1, 0},
		{1, '/', 0, {}},
		{1, '%', 0, {}},
		{7.0f, '/', 2, 3.5f},
		{5.5f, '%', 2, 1.5f},
		{Text("x"), '+', 1, Text("x1")},
		{1.5f, '+', Text("x"), Text("1.5x")},
		{_true_, '+', Text(""), Text("true")},
		{Text("x"), '-', Text("x"), {}},
		{_null_, '+', 1, {}},
	};
	for (const Case &c : cases) {
		const std::string name = vm->PrintObjVal(c.left).String()->Text() + std::string(1, c.op);
		// A failed operation must leave this null untouched, since null is what the error cases
		// expect.
		result.Null();
		EXPECT_EQ(vm->ARITH_OP(c.op, result, c.left, c.right), !c.expected.IsNull()) << name;
		EXPECT_TRUE(result.IsSame(c.expected)) << name;
	}
	EXPECT_EQ(Error(), "arith op + on between 'null' and 'integer'");

	// The count is taken modulo 32, so 33 shifts by 1. The unsigned shift turns 0xFFFFFFF8 into
	// 0x7FFFFFFC.
	const std::pair<ScrBitwiseOp, int32_t> shifts[] = {
		{BW_SHIFT_LEFT, -16}, {BW_SHIFT_RIGHT, -4}, {BW_USHIFT_RIGHT, 0x7FFFFFFC}};
	for (const auto &[op, expected] : shifts) {
		EXPECT_TRUE(vm->BW_OP(op, result, ScrObjectPtr(-8), ScrObjectPtr(33)));
		EXPECT_EQ(result.Integer(), expected);
	}
}

TEST_F(ScrMachine, Comparison)
{
	struct Case {
		ScrObjectPtr left, right;
		int32_t order;
		bool is_equal;
	};
	// 0.0 and -0.0, equal in C++, are different values here. Text compares by unsigned bytes, or
	// 0xE9 would be negative and come before "a".
	const Case cases[] = {
		{1, 1.0f, 0, true},
		{0.0f, -0.0f, 1, false},
		{_null_, 1, -1, false},
		{Text("a"), Text("\xE9"), -1, false},
		{Text("ab"), Text("a"), 1, false},
	};
	for (const Case &c : cases) {
		int32_t order;
		bool is_equal;
		EXPECT_TRUE(vm->ObjCmp(c.left, c.right, order));
		// Only the sign of the order has a meaning, so it is reduced to -1, 0 or 1.
		EXPECT_EQ((order > 0) - (order < 0), c.order);
		EXPECT_TRUE(vm->IsEqual(c.left, c.right, is_equal));
		EXPECT_EQ(is_equal, c.is_equal);
	}
	int32_t order;
	EXPECT_FALSE(vm->ObjCmp(vm->_root_table, _one_, order));
	EXPECT_EQ(Error(), "comparsion between 'table' and '1'");
}

TEST_F(ScrMachine, LookupsGoFromTheObjectOutwards)
{
	const ScrObjectPtr text = Text("abc"), key = Text("key");
	// An expected 0 stands for a failed lookup: -1 counts from the end and finds 'c', while 3 and
	// -3 are both refused.
	for (const auto &[index, expected] : {std::pair(-1, int32_t{'c'}), {3, 0}, {-3, 0}}) {
		result = 0;
		EXPECT_EQ(vm->Get(text, ScrObjectPtr(index), result, false, false), expected != 0);
		EXPECT_EQ(result.Integer(), expected);
	}

	/* A long chain of delegates, of which the last but one has a metamethod for what nobody knows. */
	const ScrObjectPtr chain = ScrTable::Create(state);
	ScrObjectPtr last = chain;
	// With 200,000 links, a nested C++ call for each one could exhaust the stack.
	for (int32_t i = 0; i < 200'000; i++) {
		const ScrObjectPtr table = ScrTable::Create(state);
		last.Table()->SetDelegate(table.Table());
		last = table;
	}
	last.Table()->NewSlot(Text("_get"), Function({Op(OP_RETURN, 0, 1)}, {}, 2));
	last.Table()->NewSlot(key, 5);
	EXPECT_TRUE(vm->Get(chain, key, result, false, false) && result.Integer() == 5);
	// No table has this key, so `_get` is asked, and it returns its argument, the key itself.
	EXPECT_TRUE(vm->Get(chain, text, result, false, false) && result.IsSame(text));
	// A raw lookup does not ask the metamethod.
	EXPECT_FALSE(vm->Get(chain, text, result, true, false));
	// Setting an existing key changes the table down the chain that owns it, not the one it was
	// called on.
	EXPECT_TRUE(vm->Set(chain, key, _one_, false));
	EXPECT_TRUE(last.Table()->Get(key, result) && result.Integer() == 1);
	EXPECT_FALSE(vm->Set(chain, text, _one_, false));
}

TEST_F(ScrMachine, GreedyScriptsAreStopped)
{
	/* Doubles a string, or fills a table with new tables, for as long as it can. */
	const ScrObjectPtr doubles = Function({Op(OP_ARITH, 1, 1, 1, '+'), Op(OP_JUMP, 0, -2)}, {}, 2);
	EXPECT_FALSE(Run(doubles, {Text("x")}));
	EXPECT_EQ(Error(), SCR_ERROR_STRING_LENGTH);

	// The jump by -4 returns to the second OP_NEW_TABLE, so the table in register 1 stays and
	// gains one entry a round.
	const ScrObjectPtr fills = Function({Op(OP_NEW_TABLE, 1), Op(OP_LOAD_INT, 2), Op(OP_NEW_TABLE, 3),
		Op(OP_NEW_SLOT, 3, 1, 2, 3), Op(OP_INC_LOCAL, 4, 2, 0, 1), Op(OP_JUMP, 0, -4)});
	constexpr int32_t LIMIT = SCR_MAX_MEMORY / 4; // filling all of it with small tables takes too long
	state->_account.memory_limit = LIMIT;
	EXPECT_FALSE(Run(fills));
	EXPECT_EQ(Error(), SCR_ERROR_MEMORY);
	vm->_last_error.Null();
	// What the script built has to be released once its run has failed.
	EXPECT_LT(state->_account.memory_used, LIMIT / 4);
}

} // namespace
