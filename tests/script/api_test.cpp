/*
 * Drives the engine through its stack functions and checks what each call returns, what it leaves
 * on the stack and which error text it sets. Positive indices count from the bottom of the stack
 * and negative ones from the top. GoogleTest builds a new fixture for every test, so each starts
 * with an empty stack; within a test a later index is right only if the earlier calls pushed and
 * popped as expected. Sum, AddBinding and Refuse are native functions that the tests hand to the
 * engine.
 */
#include <stdexcept>

#include "script/script_host.h"

/*
 * What the host does with values and objects on the stack, without a script.
 */
namespace {

class ScrApi : public testing::Test, protected ScriptHost {
protected:
	/** An array of the integers from 1 on. */
	void PushArray(int32_t size)
	{
		scr_newarray(v, 0);
		for (int32_t n = 1; n <= size; n++) {
			scr_pushinteger(v, n);
			// Appending takes the number off the stack, so the array is on top again and -2 fits
			// in the next round too.
			scr_arrayappend(v, -2);
		}
	}

	/** The elements of the array on top, joined. */
	std::string Elements()
	{
		std::string result;
		scr_pushnull(v);
		// A step pushes the key and then the value. Both must be taken off before the next step,
		// which expects the iterator on top and the array right below it.
		while (scr_next(v, -2) == SCR_OK) {
			result += Pop() + ' ';
			scr_poptop(v);
		}
		// At the end just the iterator is left to drop. The array stays for the caller, and [1, 2]
		// has become "1 2 " with a space at the end.
		scr_poptop(v);
		return result;
	}

	// Leaves the key below the value, as the slot functions want them, so a table that was on top
	// is now at -3.
	void PushSlot(const char *key, int32_t value)
	{
		scr_pushstring(v, key);
		scr_pushinteger(v, value);
	}
};

int32_t Sum(ScrVM *v)
{
	int32_t sum = 0;
	// Index 1 is `this`. Outer values lie above the arguments and are added as well: with 1 and 20
	// bound, an argument of 300 gives 321.
	for (int32_t idx = 2; idx <= scr_gettop(v); idx++) {
		int32_t n;
		if (scr_getinteger(v, idx, &n) != SCR_OK) return scr_throwerror(v, "not a number");
		sum += n;
	}
	scr_pushinteger(v, sum);
	return 1;
}

int32_t Refuse(void *, int32_t) { throw std::runtime_error("out of order"); }

TEST_F(ScrApi, ValuesGoToTheStackAndBack)
{
	scr_pushfloat(v, -2.75f);
	scr_pushinteger(v, 42);
	scr_pushbool(v, 2);
	// The length is given because the text contains a zero character, which would otherwise end
	// it.
	scr_pushstring(v, "a\0b", 3);
	scr_pushstring(v, nullptr);
	int32_t n = 0;
	float f = 0;
	const char *text = nullptr;
	EXPECT_EQ(scr_getinteger(v, 1, &n), SCR_OK);
	EXPECT_EQ(n, -2);
	EXPECT_EQ(scr_getfloat(v, 2, &f), SCR_OK);
	EXPECT_EQ(f, 42.0f);
	EXPECT_EQ(scr_getbool(v, 3, &n), SCR_OK);
	EXPECT_EQ(n, 1);
	// A number is not converted to a bool here, although a float was converted to an integer
	// above, losing its fraction.
	EXPECT_EQ(scr_getbool(v, 2, &n), SCR_ERROR);
	EXPECT_EQ(scr_getsize(v, 4), 3);
	EXPECT_EQ(scr_gettype(v, -1), SCRT_NULL);
	EXPECT_EQ(Error(), "null") << "reading numbers and bools leaves no error";

	EXPECT_EQ(scr_getstring(v, 2, &text), SCR_ERROR);
	// The message quotes a number's value, but for a table it names the type.
	EXPECT_EQ(Error(), "wrong argument type, expected 'string' got '42'");
	scr_pushroottable(v);
	EXPECT_EQ(scr_getstring(v, -1, &text), SCR_ERROR);
	EXPECT_EQ(Error(), "wrong argument type, expected 'string' got 'table'");

	// Growing from 6 to 8 values fills up with nulls. Removing the lowest value then moves 42 from
	// index 2 to 1, where it outlasts the cut to one value.
	scr_settop(v, 8);
	EXPECT_EQ(scr_gettype(v, 8), SCRT_NULL);
	scr_remove(v, 1);
	scr_settop(v, 1);
	EXPECT_EQ(Pop(), "42");
}

TEST_F(ScrApi, SlotsOfTables)
{
	scr_newtable(v);
	scr_newtable(v);
	PushSlot("known", 5);
	EXPECT_EQ(scr_newslot(v, -3, false), SCR_OK);
	// The upper table becomes the delegate of the lower one and leaves the stack.
	EXPECT_EQ(scr_setdelegate(v, 1), SCR_OK);
	EXPECT_EQ(scr_gettop(v), 1);

	scr_pushstring(v, "known");
	// Raw access doesn't ask the delegate, and takes the key off even when it fails. The plain
	// scr_get below finds 5 through the delegate.
	EXPECT_EQ(scr_rawget(v, 1), SCR_ERROR);
	EXPECT_EQ(Error(), "the index doesn't exist");
	EXPECT_EQ(scr_gettop(v), 1);
	scr_pushstring(v, "known");
	EXPECT_EQ(scr_get(v, 1), SCR_OK);
	EXPECT_EQ(Pop(), "5");

	PushSlot("unknown", 6);
	// Setting can't create a slot. The key and value stay on the stack after this failure, and
	// scr_rawset below uses the same pair.
	EXPECT_EQ(scr_set(v, 1), SCR_ERROR);
	EXPECT_EQ(Error(), "the index 'unknown' does not exist");
	EXPECT_EQ(scr_rawset(v, 1), SCR_OK);
	EXPECT_EQ(scr_getsize(v, 1), 1);

	scr_pushnull(v);
	scr_pushnull(v);
	EXPECT_EQ(scr_rawset(v, 1), SCR_ERROR);
	EXPECT_EQ(Error(), "null key");
	scr_settop(v, 1);

	for (const char *expected : {"6", "null"}) {
		scr_pushstring(v, "unknown");
		// Deleting pushes the old value. The second round finds no slot and still succeeds, with
		// null.
		EXPECT_EQ(scr_rawdeleteslot(v, 1, true), SCR_OK);
		EXPECT_EQ(Pop(), expected);
	}

	scr_push(v, 1);
	EXPECT_EQ(scr_setdelegate(v, 1), SCR_ERROR);
	EXPECT_EQ(Error(), "delagate cycle");
	EXPECT_EQ(scr_newslot(v, 1, false), SCR_ERROR);
	EXPECT_EQ(Error(), "not enough params in the stack");
}

TEST_F(ScrApi, Arrays)
{
	PushArray(3);
	EXPECT_EQ(scr_arrayreverse(v, 1), SCR_OK);
	EXPECT_EQ(Elements(), "3 2 1 ");
	scr_pushinteger(v, 9);
	// An index equal to the size appends: [3, 2, 1] becomes [3, 2, 1, 9]. With four elements,
	// index 5 is refused below, yet the value is taken off.
	EXPECT_EQ(scr_arrayinsert(v, 1, 3), SCR_OK);
	scr_pushinteger(v, 9);
	EXPECT_EQ(scr_arrayinsert(v, 1, 5), SCR_ERROR);
	EXPECT_EQ(scr_gettop(v), 1);
	EXPECT_EQ(scr_arrayremove(v, 1, 0), SCR_OK);
	EXPECT_EQ(scr_arrayremove(v, 1, 3), SCR_ERROR);
	EXPECT_EQ(scr_arrayresize(v, 1, 4), SCR_OK);
	EXPECT_EQ(Elements(), "2 1 9 null ");
	EXPECT_EQ(scr_arrayresize(v, 1, -1), SCR_ERROR);
	EXPECT_EQ(Error(), "negative size");
	EXPECT_EQ(scr_clear(v, 1), SCR_OK);
	EXPECT_EQ(scr_arraypop(v, 1, true), SCR_ERROR);
	EXPECT_EQ(Error(), "empty array");
}

TEST_F(ScrApi, ClassesCarryTheHostsPointers)
{
	// These serve as distinct addresses; the test reads none of their values.
	int base_tag, tag, other_tag, object;
	scr_newclass(v, false);
	scr_settypetag(v, -1, &base_tag);
	// The base class is taken off the stack and replaced by the class derived from it.
	EXPECT_EQ(scr_newclass(v, true), SCR_OK);
	EXPECT_EQ(scr_gettop(v), 1);
	scr_settypetag(v, -1, &tag);
	PushSlot("field", 4);
	EXPECT_EQ(scr_newslot(v, 1, false), SCR_OK);

	EXPECT_EQ(scr_createinstance(v, 1), SCR_OK);
	// Compares the instance on top with the class below it.
	EXPECT_EQ(scr_instanceof(v), 1);
	EXPECT_EQ(scr_setinstanceup(v, -1, &object), SCR_OK);
	void *pointer = nullptr;
	// An instance answers to the tag of its class, to that of the base class, and to null, which
	// skips the comparison.
	for (void *accepted : {static_cast<void *>(&base_tag), static_cast<void *>(&tag), static_cast<void *>(nullptr)}) {
		EXPECT_EQ(scr_getinstanceup(v, -1, &pointer, accepted), SCR_OK);
		EXPECT_EQ(pointer, &object);
	}
	EXPECT_EQ(scr_getinstanceup(v, -1, &pointer, &other_tag), SCR_ERROR);
	EXPECT_EQ(Error(), "invalid type tag");
	EXPECT_EQ(scr_setclassudsize(v, 1, 8), SCR_ERROR);
	EXPECT_EQ(Error(), "the class is locked");

	scr_pushstring(v, "field");
	EXPECT_EQ(scr_get(v, 2), SCR_OK);
	EXPECT_EQ(Pop(), "4");
}

TEST_F(ScrApi, HostFunctionsHaveOuterValuesAndChecks)
{
	scr_pushinteger(v, 1);
	scr_pushinteger(v, 20);
	scr_newclosure(v, Sum, 2);
	EXPECT_EQ(scr_gettop(v), 1);
	// The count is taken from the mask: any `this` and one number, so two parameters.
	EXPECT_EQ(scr_setparamscheck(v, SCR_MATCHTYPEMASKSTRING, ".n"), SCR_OK);

	scr_pushroottable(v);
	scr_pushinteger(v, 300);
	EXPECT_EQ(scr_call(v, 2, true, false, -1), SCR_OK);
	EXPECT_EQ(Pop(), "321");
	EXPECT_EQ(scr_gettop(v), 1);

	scr_pushroottable(v);
	scr_pushstring(v, "x");
	EXPECT_EQ(scr_call(v, 2, true, false, -1), SCR_ERROR);
	EXPECT_EQ(Error(), "parameter 1 has an invalid type 'string' ; expected: 'integer|float'");
	scr_pushroottable(v);
	EXPECT_EQ(scr_call(v, 1, true, false, -1), SCR_ERROR);
	EXPECT_EQ(Error(), "wrong number of parameters");

	scr_pushstring(v, "x");
	EXPECT_EQ(scr_setfreevariable(v, 1, 0), SCR_OK);
	// Without the check the call with `this` alone gets through, and it is Sum itself that
	// stumbles over the bound "x".
	scr_setparamscheck(v, 0, nullptr);
	scr_pushroottable(v);
	EXPECT_EQ(scr_call(v, 1, true, false, -1), SCR_ERROR);
	EXPECT_EQ(Error(), "not a number");

	scr_pushinteger(v, 5);
	EXPECT_EQ(scr_bindenv(v, 1), SCR_ERROR);
	EXPECT_EQ(Error(), "invalid environment");
	// The closure and the refused 5 are left, so the failed calls above have removed their
	// arguments.
	EXPECT_EQ(scr_gettop(v), 2);
}

/** Adds the number of its binding, which lies above the arguments. */
int32_t AddBinding(ScrVM *v)
{
	void *bytes, *tag;
	int32_t n;
	// The binding was bound as an outer value and is the topmost one. It carries no type tag, so a
	// tag means foreign data.
	if (scr_getuserdata(v, scr_gettop(v), &bytes, &tag) != SCR_OK || tag != nullptr) return SCR_ERROR;
	scr_getinteger(v, 2, &n);
	scr_pushinteger(v, n + *static_cast<int32_t *>(bytes));
	return 1;
}

TEST_F(ScrApi, OneHostFunctionServesManyBindings)
{
	for (const int32_t binding : {100, 200}) {
		*static_cast<int32_t *>(scr_newuserdata(v, sizeof(int32_t))) = binding;
		scr_newclosure(v, AddBinding, 1);
		scr_newtable(v);
		// The bound copy is pushed on top of the original, so the call below runs the copy.
		EXPECT_EQ(scr_bindenv(v, -2), SCR_OK) << "a copy is bound to the same";
		scr_pushroottable(v);
		scr_pushinteger(v, 5);
		EXPECT_EQ(scr_call(v, 2, true, true, -1), SCR_OK);
		EXPECT_EQ(Pop(), std::to_string(binding + 5));
	}
}

TEST_F(ScrApi, ValuesAreComparedCopiedAndConverted)
{
	scr_pushinteger(v, 3);
	scr_pushfloat(v, 2.5f);
	// The value on top is compared with the one below it: 2.5 is less than 3.
	EXPECT_LT(scr_cmp(v), 0);
	int32_t truth;
	scr_tobool(v, -1, &truth);
	EXPECT_EQ(truth, 1);

	tagScrObject handle;
	scr_getstackobj(v, -1, &handle);
	EXPECT_EQ(scr_objtointeger(&handle), 2);
	EXPECT_EQ(scr_objtofloat(&handle), 2.5f);
	EXPECT_EQ(scr_objtostring(&handle), nullptr);
	// The handle functions convert between numbers but not to a bool, unlike scr_tobool above.
	EXPECT_FALSE(scr_objtobool(&handle));
	EXPECT_EQ(scr_clone(v, -1), SCR_ERROR);
	EXPECT_EQ(Error(), "unexpected type float");

	PushArray(2);
	EXPECT_EQ(scr_clone(v, -1), SCR_OK);
	// Empties the original; the clone above it must keep its elements.
	scr_clear(v, -2);
	EXPECT_EQ(Elements(), "1 2 ");

	scr_reservestack(v, 1000);
	scr_pushuserpointer(v, &handle);
	void *pointer;
	EXPECT_EQ(scr_getuserpointer(v, -1, &pointer), SCR_OK);
	EXPECT_EQ(pointer, &handle);
}

TEST_F(ScrApi, TheHostMayReplaceTheGlobals)
{
	scr_pushinteger(v, 1);
	EXPECT_EQ(scr_setroottable(v), SCR_ERROR);
	EXPECT_EQ(Error(), "ivalid type");
	EXPECT_EQ(scr_setconsttable(v), SCR_ERROR);
	EXPECT_EQ(Error(), "ivalid type, expected table");
	for (const auto &[name, set] : {std::pair("global", &scr_setroottable), {"CONSTANT", &scr_setconsttable}}) {
		scr_newtable(v);
		PushSlot(name, 7);
		scr_newslot(v, -3, false);
		EXPECT_EQ(set(v), SCR_OK);
	}
	// Both names stand for 7, one looked up at run time and one by the compiler. `print` is gone
	// because the new root table holds nothing but `global`.
	EXPECT_TRUE(RunScript("if (global != CONSTANT || \"print\" in this) throw 1")) << printed;
	scr_pushnull(v);
	EXPECT_EQ(scr_setroottable(v), SCR_OK);
	EXPECT_FALSE(RunScript("global"));
	EXPECT_EQ(printed, "error: the index 'global' does not exist\n");
}

TEST_F(ScrApi, FunctionsAndGeneratorsOfAScript)
{
	ASSERT_TRUE(RunScript("local captured = 4\n"
						  "function outer(a, b) : (captured) { yield captured; yield a + b }"));
	scr_pushroottable(v);
	scr_pushstring(v, "outer");
	EXPECT_EQ(scr_get(v, -2), SCR_OK);
	int32_t parameters, outer_values;
	EXPECT_EQ(scr_getclosureinfo(v, -1, &parameters, &outer_values), SCR_OK);
	EXPECT_EQ(parameters, 3);
	EXPECT_EQ(outer_values, 1);
	// Returns the name and pushes the value. An index past the last one gives null and pushes
	// nothing, so the function is still on top for the call below.
	EXPECT_STREQ(scr_getfreevariable(v, -1, 0), "captured");
	EXPECT_EQ(Pop(), "4");
	EXPECT_EQ(scr_getfreevariable(v, -1, 1), nullptr);

	scr_pushroottable(v);
	scr_pushinteger(v, 1);
	scr_pushinteger(v, 2);
	EXPECT_EQ(scr_call(v, 3, true, true, 100), SCR_OK);
	// Two yields, 4 and then 1 + 2, and the end of the function, which gives null.
	for (const char *expected : {"4", "3", "null"}) {
		EXPECT_EQ(scr_resume(v, true, true), SCR_OK);
		EXPECT_EQ(Pop(), expected);
	}
	EXPECT_EQ(scr_resume(v, true, true), SCR_ERROR);
	EXPECT_EQ(Error(), "resuming dead generator");
	// The failed attempt has left something else than the generator on top, hence the other
	// message.
	EXPECT_EQ(scr_resume(v, true, true), SCR_ERROR);
	EXPECT_EQ(Error(), "only generators can be resumed");
}

TEST_F(ScrApi, HandlesKeepObjectsAlive)
{
	tagScrObject handle;
	PushArray(2);
	scr_getstackobj(v, 1, &handle);
	scr_addref(v, &handle);
	scr_addref(v, &handle);
	scr_poptop(v);
	// Two references were added, so one remains and keeps the array alive off the stack. Giving
	// back the last one returns true.
	EXPECT_FALSE(scr_release(v, &handle));
	scr_pushobject(v, handle);
	EXPECT_TRUE(scr_release(v, &handle));
	EXPECT_FALSE(scr_release(v, &handle)) << "only the stack holds it now";
	EXPECT_EQ(Elements(), "1 2 ");
}

TEST_F(ScrApi, WhatAReleaseHookThrowsLeavesTheCallThatDroppedTheObject)
{
	scr_newuserdata(v, 4);
	scr_setreleasehook(v, 1, Refuse);
	scr_pushinteger(v, 1);
	// The exception passes through scr_settop, but the stack has been cut by then and stays
	// usable.
	EXPECT_THROW(scr_settop(v, 0), std::runtime_error);
	EXPECT_EQ(scr_gettop(v), 0);
	scr_pushinteger(v, 1);
	EXPECT_EQ(Pop(), "1");

	/* A closing engine goes on to its end. */
	scr_newuserdata(v, 4);
	// The object is left on the stack, so its hook throws while the fixture is being torn down.
	scr_setreleasehook(v, 1, Refuse);
}

TEST_F(ScrApi, ThreadsShareTheGlobals)
{
	ScrVM *thread = scr_newthread(v, 16);
	scr_pushroottable(thread);
	scr_pushstring(thread, "answer");
	scr_pushinteger(thread, 42);
	EXPECT_EQ(scr_newslot(thread, 1, false), SCR_OK);
	scr_pushroottable(v);
	scr_pushstring(v, "answer");
	EXPECT_EQ(scr_get(v, -2), SCR_OK);
	EXPECT_EQ(Pop(), "42");
	EXPECT_EQ(scr_wakeupvm(thread, false, false, false, false), SCR_ERROR);
	// Copies the root table from the bottom of the thread's stack to this one.
	scr_move(v, thread, 1);
	EXPECT_EQ(scr_gettype(v, -1), SCRT_TABLE);
}

} // namespace
