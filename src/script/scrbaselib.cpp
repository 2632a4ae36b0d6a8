/*
 * Each function reads its frame as a host function does: `this` at index 1, the arguments from 2 on. Their number and
 * types have been checked against the tables at the end of the file.
 */
#include "script/scrbaselib.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "base/math_func.h"
#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrgenerator.h"
#include "script/scrsort.h"
#include "script/scrstack.h"
#include "script/scrtable.h"

namespace {

/** Host functions return this with their result on top of the stack. */
constexpr int32_t HAS_RESULT = 1;

// Lets a host function end with its value in one statement. Functions without a result return 0
// instead and push nothing.
int32_t Return(ScrVM *v, const tagScrObject &value)
{
	v->Push(value);
	return HAS_RESULT;
}

/** The result of an interface function that pushed something, or its error. */
int32_t ReturnTop(int32_t outcome) { return outcome == SCR_OK ? HAS_RESULT : SCR_ERROR; }

// The top of the frame is also the index of the last argument given. After array(5) it is 2, so
// index 3 counts as absent.
bool HasArgument(ScrVM *v, int32_t idx) { return scr_gettop(v) >= idx; }

// A view of the frame, not a copy. Its elements count from 0, so `this` is element 0 and the
// argument at index 2 of the frame is element 1.
std::span<const ScrObjectPtr> Arguments(ScrVM *v) { return {&v->Register(0), static_cast<size_t>(scr_gettop(v))}; }

/** A built-in function as the host's are: it reads its arguments from its frame. */
template <ScrBuiltIn FUNCTION>
int32_t Framed(ScrVM *v)
{
	// Starts as null and is returned even when FUNCTION leaves it alone. That is how a search
	// without a match gives null to the script.
	ScrObjectPtr result;
	return FUNCTION(v, Arguments(v), result) ? Return(v, result) : SCR_ERROR;
}

/** For built-in functions. */
bool Fail(ScrVM *v, const char *message)
{
	// The false makes `return Fail(...)` possible in a built-in function; Framed turns it into
	// SCR_ERROR.
	scr_throwerror(v, message);
	return false;
}

/** Whether a text of that length still fits, with the buffer that it is built in. */
bool CanBuildText(ScrVM *v, size_t length)
{
	// On refusal the error is raised here, so callers only have to pass the failure on.
	if (v->_shared_state->_account.CanTake(3 * length)) return true;
	v->Raise_Error(SCR_ERROR_MEMORY);
	return false;
}

/* ---- Global functions ---- */

int32_t base_assert(ScrVM *v) { return ScrVM::IsFalse(ScrValueAt(v, 2)) ? scr_throwerror(v, "assertion failed") : 0; }

int32_t base_print(ScrVM *v)
{
	ScrObjectPtr text;
	v->ToString(ScrValueAt(v, 2), text);
	v->_shared_state->_account.ChargeText(text.String()->length);
	// The text is an argument of "%s" and not the format itself, so a percent sign in it is
	// printed as it stands.
	if (v->_shared_state->_print_func != nullptr) v->_shared_state->_print_func(v, "%s", text.String()->Text());
	return 0;
}

int32_t base_array(ScrVM *v)
{
	const int32_t size = ScrValueAt(v, 2).ToInteger();
	if (size < 0) return scr_throwerror(v, "negative size");
	// Created empty and filled by Resize, which tests the limits before it reserves memory. All
	// places get the same fill: with a table as the fill, they all refer to that one table.
	const ScrObjectPtr array = ScrArray::Create(v->_shared_state);
	const ScrObjectPtr fill = HasArgument(v, 3) ? ScrValueAt(v, 3) : _null_;
	if (!array.Array()->Resize(size, fill)) return ScrFailToGrow(v, size);
	return Return(v, array);
}

int32_t base_type(ScrVM *v)
{
	scr_pushstring(v, GetTypeName(ScrValueAt(v, 2)));
	return HAS_RESULT;
}

/* ---- Methods of several kinds of values ---- */

bool default_delegate_len(ScrVM *, std::span<const ScrObjectPtr> arguments, ScrObjectPtr &result)
{
	const tagScrObject value = arguments[0];
	// Only strings, arrays and tables list this function in their delegates, so the default case
	// is a table.
	switch (value.type) {
		case SCRT_STRING: result = value.String()->length; return true;
		case SCRT_ARRAY: result = value.Array()->Size(); return true;
		default: result = value.Table()->CountUsed(); return true;
	}
}

int32_t default_delegate_tostring(ScrVM *v)
{
	scr_tostring(v, 1);
	return HAS_RESULT;
}

int32_t obj_delegate_weakref(ScrVM *v)
{
	scr_weakref(v, 1);
	return HAS_RESULT;
}

int32_t obj_clear(ScrVM *v) { return scr_clear(v, 1); }

int32_t container_rawexists(ScrVM *v)
{
	const tagScrObject object = ScrValueAt(v, 1), key = ScrValueAt(v, 2);
	bool exists = false;
	switch (object.type) {
		// A null key is answered with false, without a lookup.
		case SCRT_TABLE: exists = !key.IsNull() && object.Table()->Find(key) != nullptr; break;
		case SCRT_CLASS: exists = object.Class()->FindMember(key) != nullptr; break;
		case SCRT_INSTANCE: {
			// An instance is asked through its class, where the member names are found. Without a
			// class the answer stays false.
			const ScrClass *instance_class = object.Instance()->instance_class;
			exists = instance_class != nullptr && instance_class->FindMember(key) != nullptr;
			break;
		}
		default: break;
	}
	return Return(v, tagScrObject::Of(exists));
}

/* ---- Tables ---- */

int32_t table_rawget(ScrVM *v) { return ReturnTop(scr_rawget(v, 1)); }

// The outcome is passed on without ReturnTop, since there is no value to hand to the script.
int32_t table_rawset(ScrVM *v) { return scr_rawset(v, 1); }

int32_t table_rawdelete(ScrVM *v) { return ReturnTop(scr_rawdeleteslot(v, 1, true)); }

/* ---- Numbers and texts ---- */

/** Reads the number that a text begins with: a float when there is a point anywhere in it, else an integer. */
bool str2num(const char *text, tagScrObject &result)
{
	char *end;
	// The point alone decides: "2.5" becomes a float, but "1e3" has none and is read as the
	// integer 1, as strtoll stops at the letter. Text after the number is ignored, so "7 apples"
	// gives 7.
	if (std::strchr(text, '.') != nullptr) {
		const double number = std::strtod(text, &end);
		// Nothing was consumed, so the text doesn't begin with a number. `result` is left
		// untouched.
		if (end == text) return false;
		result = tagScrObject::Of(static_cast<float>(number));
		return true;
	}
	// The base is fixed at 10: "0x10" gives 0 and "010" gives 10.
	const long long number = std::strtoll(text, &end, 10);
	if (end == text) return false;
	// Values beyond 32 bits stop at the nearest limit instead of wrapping: "3000000000" gives
	// 2147483647.
	result = tagScrObject::Of(static_cast<int32_t>(Clamp<long long>(number, INT32_MIN, INT32_MAX)));
	return true;
}

/** The number that `this` is or tells. */
bool ReadNumber(ScrVM *v, tagScrObject &number)
{
	// `number` is input and output at once. The text pointer is taken from it before str2num
	// replaces it with the parsed value. Numbers and booleans pass through unchanged.
	number = ScrValueAt(v, 1);
	if (number.type != SCRT_STRING) return true;
	v->_shared_state->_account.ChargeText(number.String()->length);
	if (str2num(number.String()->Text(), number)) return true;
	scr_throwerror(v, "cannot convert the string");
	return false;
}

int32_t default_delegate_tointeger(ScrVM *v)
{
	tagScrObject number;
	return ReadNumber(v, number) ? Return(v, tagScrObject::Of(number.ToInteger())) : SCR_ERROR;
}

int32_t default_delegate_tofloat(ScrVM *v)
{
	// A text without a point has gone through the integer limits first: "5000000000" is cut to
	// 2147483647 before it becomes a float.
	tagScrObject number;
	return ReadNumber(v, number) ? Return(v, tagScrObject::Of(number.ToFloat())) : SCR_ERROR;
}

int32_t number_delegate_tochar(ScrVM *v)
{
	// Only the low eight bits count, so 321 gives the same letter as 65, "A".
	const char letter = static_cast<char>(ScrValueAt(v, 1).ToInteger());
	// The length is given because no NUL follows the letter. For the same reason 0 makes a text of
	// length 1.
	scr_pushstring(v, &letter, 1);
	return HAS_RESULT;
}

/** What a slice takes of a text or array of that length. The start may still lie before the first element. */
bool get_slice_params(ScrVM *v, std::span<const ScrObjectPtr> arguments, int32_t length, int32_t &start, int32_t &end)
{
	// Missing arguments mean the whole length, negative ones count from the end. For length 5,
	// (-3, -1) becomes start 2 and end 4, which takes two elements.
	start = arguments.size() > 1 ? arguments[1].ToInteger() : 0;
	end = arguments.size() > 2 ? arguments[2].ToInteger() : length;
	if (start < 0) start += length;
	if (end < 0) end += length;
	// Equal indexes are allowed and give an empty slice. With the next test, start <= end <=
	// length holds on success. Both may still be negative: for length 5, (-9, -7) becomes -4 and
	// -2. Callers have to deal with that.
	if (end < start) return Fail(v, "wrong indexes");
	return end <= length || Fail(v, "slice out of range");
}

bool string_slice(ScrVM *v, std::span<const ScrObjectPtr> arguments, ScrObjectPtr &result)
{
	const std::string_view text = arguments[0].String()->View();
	int32_t start, end;
	if (!get_slice_params(v, arguments, static_cast<int32_t>(text.size()), start, end)) return false;
	// Places before the text are dropped, not padded: "abc" from -5 gives start -2, which becomes
	// 0, and the whole text is taken. Clamping both ends keeps start <= end, so the length can't
	// turn negative.
	start = std::max(0, start);
	end = std::max(0, end);
	if (!CanBuildText(v, end - start)) return false;
	result = ScrString::Create(v->_shared_state, text.substr(start, end - start));
	return true;
}

bool string_find(ScrVM *v, std::span<const ScrObjectPtr> arguments, ScrObjectPtr &result)
{
	const ScrString *string = arguments[0].String();
	const int32_t start = arguments.size() > 2 ? arguments[2].ToInteger() : 0;
	// Outside the text there is nothing to find, which is no error: the result stays null. An
	// empty text always ends here.
	if (start < 0 || start >= string->length) return true;
	/* Both end at their first NUL. Most scripts look for a letter in a short text, which costs them the same wherever
	 * it ends. For all others strstr won't do: it can take minutes for texts that repeat themselves. */
	constexpr int32_t SHORT = 256;
	const char *const text = string->Text() + start;
	const std::string_view wanted = arguments[1].String()->Text();
	const bool is_quick = wanted.size() == 1 && string->length - start < SHORT;
	// The quick way saves the strlen. Its size serves only for the charges, while memmem needs the
	// exact length up to the NUL.
	const size_t size = is_quick ? string->length - start : std::strlen(text);
	v->_shared_state->_account.ChargeText(size + wanted.size());
	v->_shared_state->_account.Delay((size + wanted.size()) / 2); // when many places look promising
	const void *found = is_quick ? std::strchr(text, wanted[0]) : memmem(text, size, wanted.data(), wanted.size());
	// Counted from the beginning of the whole text, not from `start`: looking for "a" in "banana"
	// from 2 finds it one place further on and gives 3.
	if (found != nullptr) result = static_cast<int32_t>(static_cast<const char *>(found) - string->Text());
	return true;
}

/** A copy of `this` with the letters from `first` to `first` + 25 moved into the other case. */
int32_t ChangeCase(ScrVM *v, char first)
{
	// In ASCII the two cases of a letter differ in this bit alone: 0x41 is "A", 0x61 is "a".
	// Flipping it works in both directions, and `first` selects which letters are flipped. Bytes
	// outside that range, such as those of UTF-8 sequences, stay as they are.
	constexpr char CASE_BIT = 0x20;
	const std::string_view text = ScrValueAt(v, 1).String()->View();
	if (!CanBuildText(v, text.size())) return SCR_ERROR;
	v->_shared_state->_account.ChargeText(text.size());
	const int32_t length = static_cast<int32_t>(text.size());
	// The scratch pad belongs to the shared state, so nothing else may ask for it until the string
	// has been created from it.
	char *changed = v->_shared_state->GetScratchPad(length);
	std::transform(text.begin(), text.end(), changed,
		[first](char letter) -> char { return letter >= first && letter < first + 26 ? letter ^ CASE_BIT : letter; });
	return Return(v, ScrObjectPtr(ScrString::Create(v->_shared_state, std::string_view(changed, text.size()))));
}

int32_t string_tolower(ScrVM *v) { return ChangeCase(v, 'A'); }

int32_t string_toupper(ScrVM *v) { return ChangeCase(v, 'a'); }

/* ---- Arrays ---- */

bool array_append(ScrVM *v, std::span<const ScrObjectPtr> arguments, ScrObjectPtr &)
{
	ScrArray *array = arguments[0].Array();
	// A refused append leaves the array as it was, so the size given to the error is that of the
	// unchanged array.
	if (array->Append(arguments[1])) return true;
	v->Raise_GrowthError(array->Size());
	return false;
}

int32_t array_extend(ScrVM *v)
{
	ScrArray *array = ScrValueAt(v, 1).Array();
	return array->Extend(*ScrValueAt(v, 2).Array()) ? 0 : ScrFailToGrow(v, array->Size());
}

int32_t array_pop(ScrVM *v) { return ReturnTop(scr_arraypop(v, 1, true)); }

int32_t array_top(ScrVM *v)
{
	const ScrArray *array = ScrValueAt(v, 1).Array();
	// Must come first, as back() isn't defined for an empty vector.
	if (array->Size() == 0) return scr_throwerror(v, "top() on a empty array");
	return Return(v, array->values.back());
}

// Only the position is passed on. The value is the last argument and so already lies on top of the
// stack for the interface function.
int32_t array_insert(ScrVM *v) { return scr_arrayinsert(v, 1, ScrValueAt(v, 2).ToInteger()); }

int32_t array_remove(ScrVM *v)
{
	ScrArray *array = ScrValueAt(v, 1).Array();
	const int32_t position = ScrValueAt(v, 2).ToInteger();
	// ScrArray::Remove doesn't test its position, so this is the place that keeps it within the
	// array.
	if (position < 0 || position >= array->Size()) return scr_throwerror(v, "idx out of range");
	// Pushed before the removal, because afterwards the position holds the next element: removing
	// 1 from [a, b, c] returns b and leaves [a, c].
	v->Push(ScrRealValue(array->values[position]));
	array->Remove(position);
	array->ShrinkIfNeeded();
	return HAS_RESULT;
}

int32_t array_resize(ScrVM *v)
{
	ScrArray *array = ScrValueAt(v, 1).Array();
	const int32_t size = ScrValueAt(v, 2).ToInteger();
	if (size < 0) return scr_throwerror(v, "negative size");
	if (!array->Resize(size, HasArgument(v, 3) ? ScrValueAt(v, 3) : _null_)) return ScrFailToGrow(v, size);
	// Resize never lowers the capacity by itself. Cut from 100 elements to 10 at capacity 100, the
	// array is below a quarter and gives memory back.
	array->ShrinkIfNeeded();
	return 0;
}

int32_t array_reverse(ScrVM *v) { return scr_arrayreverse(v, 1); }

int32_t array_sort(ScrVM *v)
{
	// Null tells ScrSort that the script gave no function to compare with.
	const tagScrObject compare = HasArgument(v, 2) ? ScrValueAt(v, 2) : _null_;
	return ScrSort(v, ScrValueAt(v, 1).Array(), compare) ? 0 : SCR_ERROR;
}

int32_t array_slice(ScrVM *v)
{
	const ScrArray *array = ScrValueAt(v, 1).Array();
	int32_t start, end;
	if (!get_slice_params(v, Arguments(v), array->Size(), start, end)) return SCR_ERROR;
	// Needs 64 bits, since the start may lie far below zero. With length 10 and start -2147483648,
	// the start becomes -2147483638 and the size 2147483648, one more than 32 bits can hold.
	const int64_t size = int64_t{end} - start;
	if (size > SCR_MAX_ELEMENTS || !ScrArray::CanHold(v->_shared_state, static_cast<int32_t>(size))) {
		// Capped so that the size in the error fits into 32 bits.
		return ScrFailToGrow(v, static_cast<int32_t>(std::min<int64_t>(size, SCR_MAX_ELEMENTS)));
	}
	v->_shared_state->_account.Charge(2 * size);
	v->_shared_state->_account.Delay(2 * size); // the elements may lie far apart
	/* The places before the first element stay null. */
	ScrArray *slice = ScrArray::Create(v->_shared_state, static_cast<int32_t>(size));
	// Unlike a text, an array keeps the places before its start: [a, b, c] from -5 gives start -2
	// and size 5, and the copy begins at slice index 2, for [null, null, a, b, c].
	for (int32_t n = std::max(0, start); n < end; n++) slice->values[n - start] = ScrRealValue(array->values[n]);
	return Return(v, ScrObjectPtr(slice));
}

/* ---- Functions ---- */

/** Calls `this` with the values above it. */
int32_t CallWithArguments(ScrVM *v, int32_t count, bool raise_error)
{
	// The first of the values becomes `this` of the called function, so at least one is needed
	// even for a function without parameters.
	if (count < 1) return scr_throwerror(v, "wrong number of parameters");
	return ReturnTop(scr_call(v, count, true, raise_error, -1));
}

// The function itself is at index 1 and isn't counted: f.call(env, 7) has a top of 3 and passes 2
// values.
int32_t closure_call(ScrVM *v) { return CallWithArguments(v, scr_gettop(v) - 1, true); }

// Differs from call in `raise_error` alone. A failure still comes back to the script as an error.
int32_t closure_pcall(ScrVM *v) { return CallWithArguments(v, scr_gettop(v) - 1, false); }

int32_t CallWithArray(ScrVM *v, bool raise_error)
{
	// A reference of its own, because the array is popped below while its elements are still being
	// read.
	const ScrObjectPtr arguments = ScrValueAt(v, 2);
	const int32_t count = arguments.Array()->Size();
	if (!ScrArray::CanHold(v->_shared_state, 2 * count)) return ScrFailToGrow(v, count);
	v->_shared_state->_account.Charge(4 * count);
	// The array has to leave the stack so that its elements come to lie directly above the
	// function. [env, 1, 2] then acts like call(env, 1, 2), and an empty array fails for want of a
	// `this`.
	scr_poptop(v);
	for (int32_t n = 0; n < count; n++) v->Push(arguments.Array()->values[n]);
	return CallWithArguments(v, count, raise_error);
}

int32_t closure_acall(ScrVM *v) { return CallWithArray(v, true); }

int32_t closure_pacall(ScrVM *v) { return CallWithArray(v, false); }

int32_t closure_bindenv(ScrVM *v) { return ReturnTop(scr_bindenv(v, 1)); }

int32_t closure_getinfos(ScrVM *v)
{
	ScrSharedState *state = v->_shared_state;
	const ScrObjectPtr infos = ScrTable::Create(state, 4);
	const auto add = [&](const char *name, const ScrObjectPtr &value) {
		infos.Table()->NewSlot(ScrObjectPtr(ScrString::Create(state, name)), value);
	};
	// Holds the parameter names of a script function, or the type masks of a native one.
	const ScrObjectPtr list = ScrArray::Create(state);
	const tagScrObject function = ScrValueAt(v, 1);
	if (function.type == SCRT_CLOSURE) {
		const ScrFunctionProto &proto = *function.Closure()->Proto();
		for (const ScrObjectPtr &parameter : proto.parameters) list.Array()->Append(parameter);
		// Variable arguments show up twice: as a last parameter "..." and in the "varargs" slot.
		if (proto.has_varargs) list.Array()->Append(ScrObjectPtr(ScrString::Create(state, "...")));
		add("native", false);
		add("name", proto.name);
		add("src", proto.source_name);
		add("parameters", list);
		add("varargs", proto.has_varargs);
	} else {
		const ScrNativeClosure &native = *function.NativeClosure();
		for (const int32_t mask : native.type_masks) list.Array()->Append(tagScrObject::Of(mask));
		add("native", true);
		add("name", native.name);
		add("paramscheck", native.parameter_check);
		// Null, rather than an empty array, says that the function was registered without a type
		// mask.
		add("typecheck", native.type_masks.empty() ? _null_ : list);
	}
	return Return(v, infos);
}

/* ---- Generators and threads ---- */

int32_t generator_getstatus(ScrVM *v)
{
	// Indexed by the generator's state, so the order has to follow the values of that enumeration.
	constexpr const char *NAMES[] = {"running", "suspended", "dead"};
	scr_pushstring(v, NAMES[ScrValueAt(v, 1).Generator()->state]);
	return HAS_RESULT;
}

int32_t thread_getstatus(ScrVM *v)
{
	// The order has to follow the SCR_VMSTATE values that scr_getvmstate returns.
	constexpr const char *NAMES[] = {"idle", "running", "suspended"};
	scr_pushstring(v, NAMES[scr_getvmstate(ScrValueAt(v, 1).Thread())]);
	return HAS_RESULT;
}

/** Takes over what a thread has returned, or the value that it suspended with. */
int32_t ReturnFromThread(ScrVM *v, ScrVM *thread)
{
	// Copied before it is popped. The pop keeps results from piling up on the thread's stack.
	scr_move(v, thread, -1);
	scr_poptop(thread);
	return HAS_RESULT;
}

// The error was recorded in the thread, and the caller has a state of its own, so it is thrown
// again there.
int32_t FailFromThread(ScrVM *v, ScrVM *thread) { return scr_aux_throwobject(v, thread->_last_error); }

int32_t thread_call(ScrVM *v)
{
	ScrVM *thread = ScrValueAt(v, 1).Thread();
	// The function lies at the bottom of the thread's stack, where the calls below leave it for
	// the next use.
	if (scr_gettop(thread) == 0) return scr_throwerror(v, "the thread has no function");
	// The count fits although the thread at index 1 isn't moved, because the root table takes its
	// place as `this`. t.call(5, 6) has a top of 3 and passes the root table, 5 and 6.
	const int32_t count = scr_gettop(v);
	scr_pushroottable(thread);
	for (int32_t idx = 2; idx <= count; idx++) scr_move(thread, v, idx);
	// Errors aren't raised within the thread, as FailFromThread hands them to the caller.
	if (scr_call(thread, count, true, false, -1) != SCR_OK) return FailFromThread(v, thread);
	return ReturnFromThread(v, thread);
}

int32_t thread_wakeup(ScrVM *v)
{
	ScrVM *thread = ScrValueAt(v, 1).Thread();
	// Only a suspended thread has a place to go on from; the other states end in an error before
	// its stack is touched.
	switch (scr_getvmstate(thread)) {
		case SCR_VMSTATE_IDLE: return scr_throwerror(v, "cannot wakeup a idle thread");
		case SCR_VMSTATE_RUNNING: return scr_throwerror(v, "cannot wakeup a running thread");
		case SCR_VMSTATE_SUSPENDED: break;
	}
	const bool with_value = HasArgument(v, 2);
	if (with_value) scr_move(thread, v, 2);
	if (scr_wakeupvm(thread, with_value, true, true, false) != SCR_OK) {
		// Drops what the failed run left behind, down to the function, so that the thread can be
		// called again.
		scr_settop(thread, 1);
		return FailFromThread(v, thread);
	}
	// The result must be taken over before the stack is cut, or it would be lost with the rest.
	ReturnFromThread(v, thread);
	// Idle means that the function has run to its end, so only the function is kept. If it has
	// suspended again, its stack is still needed and stays.
	if (scr_getvmstate(thread) == SCR_VMSTATE_IDLE) scr_settop(thread, 1);
	return HAS_RESULT;
}

/* ---- Classes, instances and weak references ---- */

int32_t class_getattributes(ScrVM *v) { return ReturnTop(scr_getattributes(v, 1)); }

int32_t class_setattributes(ScrVM *v) { return ReturnTop(scr_setattributes(v, 1)); }

int32_t class_instance(ScrVM *v) { return ReturnTop(scr_createinstance(v, 1)); }

int32_t instance_getclass(ScrVM *v) { return ReturnTop(scr_getclass(v, 1)); }

int32_t weakref_ref(ScrVM *v) { return Return(v, ScrValueAt(v, 1).WeakRef()->target); }

/* What scripts call most often is called without a frame. */
constexpr std::pair<ScrNativeFunction, ScrBuiltIn> BUILT_IN[] = {
	{Framed<default_delegate_len>, default_delegate_len},
	{Framed<string_slice>, string_slice},
	{Framed<string_find>, string_find},
	{Framed<array_append>, array_append},
};

// The number of arguments includes `this`; a negative one is a minimum. So "array" with -2 needs a
// size and may take a fill value as well. Without a type mask the types aren't checked. The empty
// row ends the table, as the loops stop at a null name.
constexpr tagScrRegFunction base_funcs[] = {
	/* name, function, arguments, type mask */
	{"assert", base_assert, 2, nullptr},
	{"print", base_print, 2, nullptr},
	{"array", base_array, -2, ".n"},
	{"type", base_type, 2, nullptr},
	{},
};

} // namespace

/* name, function, arguments, type mask */

const tagScrRegFunction ScrSharedState::_table_default_delegate_funcz[] = {
	{"len", Framed<default_delegate_len>, 1, "t"},
	{"rawget", table_rawget, 2, "t"},
	{"rawset", table_rawset, 3, "t"},
	{"rawdelete", table_rawdelete, 2, "t"},
	{"rawin", container_rawexists, 2, "t"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{"clear", obj_clear, 1, "."},
	{},
};

// "append" and "push" are the same function. Masks also cover optional arguments: "slice" needs
// just the array, but indexes that are given must be numbers.
const tagScrRegFunction ScrSharedState::_array_default_delegate_funcz[] = {
	{"len", Framed<default_delegate_len>, 1, "a"},
	{"append", Framed<array_append>, 2, "a"},
	{"extend", array_extend, 2, "aa"},
	{"push", Framed<array_append>, 2, "a"},
	{"pop", array_pop, 1, "a"},
	{"top", array_top, 1, "a"},
	{"insert", array_insert, 3, "an"},
	{"remove", array_remove, 2, "an"},
	{"resize", array_resize, -2, "an"},
	{"reverse", array_reverse, 1, "a"},
	{"sort", array_sort, -1, "ac"},
	{"slice", array_slice, -1, "ann"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{"clear", obj_clear, 1, "."},
	{},
};

// "find" requires the text to look for; the position to start from is optional.
const tagScrRegFunction ScrSharedState::_string_default_delegate_funcz[] = {
	{"len", Framed<default_delegate_len>, 1, "s"},
	{"tointeger", default_delegate_tointeger, 1, "s"},
	{"tofloat", default_delegate_tofloat, 1, "s"},
	{"tostring", default_delegate_tostring, 1, "."},
	{"slice", Framed<string_slice>, -1, " s n  n"},
	{"find", Framed<string_find>, -2, "s s n "},
	{"tolower", string_tolower, 1, "s"},
	{"toupper", string_toupper, 1, "s"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{},
};

// Serves booleans as well, hence the "n|b" in the masks.
const tagScrRegFunction ScrSharedState::_number_default_delegate_funcz[] = {
	{"tointeger", default_delegate_tointeger, 1, "n|b"},
	{"tofloat", default_delegate_tofloat, 1, "n|b"},
	{"tostring", default_delegate_tostring, 1, "."},
	{"tochar", number_delegate_tochar, 1, "n|b"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{},
};

// "call" and "pcall" take their values one by one, "acall" and "pacall" exactly one array of them.
// "bindenv" accepts an instance, a class or a table.
const tagScrRegFunction ScrSharedState::_closure_default_delegate_funcz[] = {
	{"call", closure_call, -1, "c"},
	{"pcall", closure_pcall, -1, "c"},
	{"acall", closure_acall, 2, "ca"},
	{"pacall", closure_pacall, 2, "ca"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{"bindenv", closure_bindenv, 2, "c x|y|t"},
	{"getinfos", closure_getinfos, 1, "c"},
	{},
};

const tagScrRegFunction ScrSharedState::_generator_default_delegate_funcz[] = {
	{"getstatus", generator_getstatus, 1, "g"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{},
};

// "wakeup" reads one value at most; further arguments are accepted and ignored.
const tagScrRegFunction ScrSharedState::_thread_default_delegate_funcz[] = {
	{"call", thread_call, -1, "v"},
	{"wakeup", thread_wakeup, -1, "v"},
	{"getstatus", thread_getstatus, 1, "v"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{},
};

const tagScrRegFunction ScrSharedState::_class_default_delegate_funcz[] = {
	{"getattributes", class_getattributes, 2, "y."},
	{"setattributes", class_setattributes, 3, "y.."},
	{"rawin", container_rawexists, 2, "y"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{"instance", class_instance, 1, "y"},
	{},
};

// "rawin" answers from the members of the class, so it tells nothing about the values in the
// instance.
const tagScrRegFunction ScrSharedState::_instance_default_delegate_funcz[] = {
	{"getclass", instance_getclass, 1, "x"},
	{"rawin", container_rawexists, 2, "x"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{},
};

const tagScrRegFunction ScrSharedState::_weakref_default_delegate_funcz[] = {
	{"ref", weakref_ref, 1, "r"},
	{"weakref", obj_delegate_weakref, 1, nullptr},
	{"tostring", default_delegate_tostring, 1, "."},
	{},
};

/* ---- Registration ---- */

ScrObjectPtr CreateNativeFunction(ScrSharedState *shared_state, const tagScrRegFunction &row)
{
	ScrNativeClosure *closure = ScrNativeClosure::Create(shared_state, row.function);
	// Taken at once, so that the closure has an owner during the steps below and is let go of when
	// the mask turns out to be wrong.
	const ScrObjectPtr held = closure;
	closure->parameter_check = row.parameter_check;
	closure->name = ScrString::Create(shared_state, row.name);
	// The rows name the framed form, so its address finds the frameless one. Both forms have to be
	// listed in BUILT_IN, or the function is called with a frame.
	for (const auto &[framed, built_in] : BUILT_IN) {
		if (framed == row.function) closure->built_in = built_in;
	}
	// A mask that doesn't compile gives a null object, which the caller can test for.
	if (row.type_mask != nullptr && !CompileTypemask(closure->type_masks, row.type_mask)) return {};
	return held;
}

ScrObjectPtr CreateDefaultDelegate(ScrSharedState *shared_state, const tagScrRegFunction *functions)
{
	const ScrObjectPtr delegate = ScrTable::Create(shared_state);
	for (; functions->name != nullptr; functions++) {
		const ScrObjectPtr function = CreateNativeFunction(shared_state, *functions);
		// One bad row gives up the whole delegate, so the caller gets either a complete table or
		// null.
		if (function.IsNull()) return {};
		delegate.Table()->NewSlot(function.NativeClosure()->name, function);
	}
	return delegate;
}

void RegisterFunctions(ScrVM *v, const tagScrRegFunction *functions)
{
	for (; functions->name != nullptr; functions++) {
		const ScrObjectPtr function = CreateNativeFunction(v->_shared_state, *functions);
		// Writes into whatever is on top of the stack, so the caller has to push the target first,
		// and the loop must leave the stack level.
		v->NewSlot(v->Top(), function.NativeClosure()->name, function, false);
	}
}

void scr_base_register(ScrVM *v)
{
	const auto add = [v](const char *name, const ScrObjectPtr &value) {
		v->NewSlot(v->Top(), ScrObjectPtr(ScrString::Create(v->_shared_state, name)), value, false);
	};
	// Stays on top until the end, because both RegisterFunctions and `add` store into the top
	// value.
	scr_pushroottable(v);
	RegisterFunctions(v, base_funcs);
	add("_version_", ScrString::Create(v->_shared_state, "Quarvex script 2.2.4 stable"));
	// The sizes are in bytes and match the char, int32_t and float that the functions above work
	// with.
	add("_charsize_", 1);
	add("_intsize_", 4);
	add("_floatsize_", 4);
	scr_poptop(v);
}
