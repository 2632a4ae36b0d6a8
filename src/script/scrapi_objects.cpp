/**
 * The embedding interface, second part: making, reading and changing objects.
 *
 * What a failed function leaves on the stack is part of the interface: most leave their arguments, a few take them.
 */
#include <algorithm>

#include "script/scrapi.h"
#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/scrstack.h"
#include "script/scrtable.h"
#include "script/scruserdata.h"

namespace {

// scr_setfreevariable and scr_bindenv test this first and then only ask whether the type is
// SCRT_CLOSURE; their other branch relies on the value being a native closure.
bool IsFunction(const tagScrObject &value) { return value.type == SCRT_CLOSURE || value.type == SCRT_NATIVECLOSURE; }

/** Replaces the values from the top by one. */
int32_t ReplaceTop(ScrVM *v, int32_t count, const tagScrObject &value)
{
	// The copy is made before the pop, so that the result doesn't depend on the popped slots even
	// if value refers to one of them. A count of 0 makes this a plain push, as scr_clone uses it.
	const ScrObjectPtr held = value;
	v->Pop(count);
	v->Push(held);
	return ScrDone(v);
}

// For the functions that take their arguments even when they fail: count is 1 for a lone key or
// value and 2 for a key with its value. The result can be returned as it is.
int32_t PopAndFail(ScrVM *v, int32_t count, const char *message)
{
	v->Pop(count);
	return scr_throwerror(v, message);
}

// Leaves key and value on the stack, because the callers return from here before their own Pop(2).
// What ScrDone answers is dropped: the outcome is an error in either case.
int32_t FailWithIndex(ScrVM *v, const tagScrObject &key)
{
	v->Raise_IdxError(key);
	ScrDone(v);
	return SCR_ERROR;
}

} // namespace

/* ---- Making objects ---- */

void scr_newtable(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	scr_pushobject(v, ScrObjectPtr(ScrTable::Create(v->_shared_state)));
}

void scr_newarray(ScrVM *v, int32_t size)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// There is no result to report an error with, so a negative size gives an empty array: -3
	// becomes 0. scr_arrayresize refuses such a size instead.
	scr_pushobject(v, ScrObjectPtr(ScrArray::Create(v->_shared_state, std::max(0, size))));
}

int32_t scr_newclass(ScrVM *v, bool has_base)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrClass *base = nullptr;
	if (has_base) {
		// Checked before anything is made or popped, so a value of the wrong type is still on top
		// after the failure.
		if (v->Top().type != SCRT_CLASS) return scr_throwerror(v, "invalid base type");
		base = v->Top().Class();
	}
	const ScrObjectPtr new_class = ScrClass::Create(v->_shared_state, base);
	// The base is popped only now. Until here its stack slot keeps it alive, as the pointer above
	// doesn't count as a hold.
	return ReplaceTop(v, has_base ? 1 : 0, new_class);
}

int32_t scr_createinstance(ScrVM *v, int32_t idx)
{
	tagScrObject value;
	if (!ScrExpect(v, idx, SCRT_CLASS, value)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	scr_pushobject(v, ScrObjectPtr(value.Class()->CreateInstance()));
	return SCR_OK;
}

void *scr_newuserdata(ScrVM *v, int32_t size)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrUserData *data = ScrUserData::Create(v->_shared_state, size);
	// The push gives the new userdata its holder. The bytes returned belong to that object, so the
	// host has to keep it on the stack, in a slot or by scr_addref for as long as it uses them.
	scr_pushobject(v, ScrObjectPtr(data));
	return data->Bytes();
}

void scr_newclosure(ScrVM *v, ScrNativeFunction function, int32_t outer_values)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrNativeClosure *closure = ScrNativeClosure::Create(v->_shared_state, function);
	// Holds the closure while it is filled; it gets its place on the stack only after the outer
	// values have left it.
	const ScrObjectPtr held = closure;
	closure->outer_values.reserve(outer_values);
	// Goes from the top downwards, so the order is turned round: after pushing A, B and C, a count
	// of 3 gives the list C, B, A. Each value is copied into the list before its slot is popped,
	// so it is never without a holder.
	for (; outer_values > 0; outer_values--) {
		closure->outer_values.push_back(v->Top());
		v->Pop();
	}
	scr_pushobject(v, held);
}

void scr_weakref(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const ScrObjectPtr value = ScrValueAt(v, idx);
	// Only counted objects can be referred to weakly. Null, numbers and other plain values are
	// pushed as they are, so the caller gets one new value in both cases.
	if (value.IsRefCounted()) {
		scr_pushobject(v, ScrObjectPtr(value.RefCounted()->GetWeakRef(value.type)));
	} else {
		scr_pushobject(v, value);
	}
}

int32_t scr_clone(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject source = ScrValueAt(v, idx);
	ScrObjectPtr copy;
	if (!v->Clone(source, copy)) return scr_aux_invalidtype(v, source.type);
	// With a count of 0 nothing is popped: the original stays at its place and the copy comes on
	// top.
	return ReplaceTop(v, 0, copy);
}

int32_t scr_getdefaultdelegate(ScrVM *v, tagScrObjectType type)
{
	const ScrSharedState &state = *v->_shared_state;
	// Set in each case that reaches the push below, as the default case returns. Integers and
	// floats share one delegate, and so do script and native functions.
	const ScrObjectPtr *delegate;
	switch (type) {
		case SCRT_TABLE: delegate = &state._table_default_delegate; break;
		case SCRT_ARRAY: delegate = &state._array_default_delegate; break;
		case SCRT_STRING: delegate = &state._string_default_delegate; break;
		case SCRT_INTEGER:
		case SCRT_FLOAT: delegate = &state._number_default_delegate; break;
		case SCRT_GENERATOR: delegate = &state._generator_default_delegate; break;
		case SCRT_CLOSURE:
		case SCRT_NATIVECLOSURE: delegate = &state._closure_default_delegate; break;
		case SCRT_THREAD: delegate = &state._thread_default_delegate; break;
		case SCRT_CLASS: delegate = &state._class_default_delegate; break;
		case SCRT_INSTANCE: delegate = &state._instance_default_delegate; break;
		case SCRT_WEAKREF: delegate = &state._weakref_default_delegate; break;
		default: return scr_throwerror(v, "the type doesn't have a default delegate");
	}
	scr_pushobject(v, *delegate);
	return SCR_OK;
}

/* ---- Slots ---- */

int32_t scr_get(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrObjectPtr value;
	// The index is resolved while the key still lies on top, so an object right below the key is
	// -2. With the table and the key on the stack, success leaves the table and the value, and
	// failure only the table: the key is gone either way.
	if (!v->Get(ScrValueAt(v, idx), v->Top(), value, false, false)) {
		return PopAndFail(v, 1, "the index doesn't exist");
	}
	return ReplaceTop(v, 1, value);
}

int32_t scr_rawget(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// These plain copies hold nothing. They stay usable because the stack slots behind them are
	// left alone until ReplaceTop or PopAndFail runs.
	const tagScrObject object = ScrValueAt(v, idx);
	const tagScrObject key = v->Top();
	ScrObjectPtr value;
	bool found;
	switch (object.type) {
		case SCRT_TABLE: found = object.Table()->Get(key, value); break;
		// Arrays go the same way as in scr_get; the other three types are asked directly, which
		// passes by the machine's own lookup.
		case SCRT_ARRAY: found = v->Get(object, key, value, false, false); break;
		case SCRT_CLASS: found = object.Class()->Get(key, value); break;
		case SCRT_INSTANCE: found = object.Instance()->Get(key, value); break;
		default: return PopAndFail(v, 1, "rawget works only on array/table/instance and class");
	}
	return found ? ReplaceTop(v, 1, value) : PopAndFail(v, 1, "the index doesn't exist");
}

int32_t scr_set(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// The key lies below the value, so an object right under both is -3. Unlike scr_get, a failure
	// here leaves both arguments on the stack, and the caller has to pop them.
	const tagScrObject key = v->GetUp(-2);
	if (!v->Set(ScrValueAt(v, idx), key, v->Top(), false)) return FailWithIndex(v, key);
	v->Pop(2);
	return ScrDone(v);
}

int32_t scr_rawset(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject object = ScrValueAt(v, idx);
	const tagScrObject key = v->GetUp(-2), value = v->Top();
	// The failures differ in what they leave: a null key, a refused index or a table that can't
	// grow keeps key and value on the stack, while an object of the wrong type costs both.
	if (key.IsNull()) return scr_throwerror(v, "null key");
	switch (object.type) {
		case SCRT_TABLE:
			if (!object.Table()->NewSlot(key, value)) return ScrFailToGrow(v, object.Table()->CountUsed());
			break;
		case SCRT_ARRAY:
			if (!v->Set(object, key, value, false)) return FailWithIndex(v, key);
			break;
		case SCRT_CLASS: object.Class()->NewSlot(v->_shared_state, key, value, false); break;
		case SCRT_INSTANCE:
			// A false from the instance means that it didn't accept the key, which is reported as
			// an index error and not as a failure to grow.
			if (!object.Instance()->Set(key, value)) return FailWithIndex(v, key);
			break;
		default: return PopAndFail(v, 2, "rawset works only on array/table/class and instance");
	}
	v->Pop(2);
	return ScrDone(v);
}

int32_t scr_newslot(ScrVM *v, int32_t idx, bool is_static)
{
	// Three values are the object, the key and the new value; GetUp(-2) and Top below count on the
	// last two.
	if (!ScrHasValues(v, 3)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_TABLE && object.type != SCRT_CLASS) return SCR_OK;
	const tagScrObject key = v->GetUp(-2);
	if (key.IsNull()) return scr_throwerror(v, "null is not a valid key");
	v->NewSlot(object, key, v->Top(), is_static);
	v->Pop(2);
	return ScrDone(v);
}

int32_t scr_deleteslot(ScrVM *v, int32_t idx, bool push_value)
{
	tagScrObject object;
	if (!ScrHasValues(v, 2) || !ScrExpect(v, idx, SCRT_TABLE, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	if (v->Top().IsNull()) return scr_throwerror(v, "null is not a valid key");
	ScrObjectPtr value;
	// A failed deletion leaves the key on the stack. On success the key is replaced by the old
	// value or just popped, so the height stays the same with push_value and drops by one without
	// it.
	if (!v->DeleteSlot(object, v->Top(), value)) {
		ScrDone(v);
		return SCR_ERROR;
	}
	if (push_value) return ReplaceTop(v, 1, value);
	v->Pop();
	return ScrDone(v);
}

int32_t scr_rawdeleteslot(ScrVM *v, int32_t idx, bool push_value)
{
	tagScrObject object;
	if (!ScrHasValues(v, 2) || !ScrExpect(v, idx, SCRT_TABLE, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrObjectPtr value;
	// An absent key is no error here: the value stays null, and with push_value that null is what
	// the caller gets. The value is read first so that it has a holder when the slot is removed.
	if (object.Table()->Get(v->Top(), value)) object.Table()->Remove(v->Top());
	if (push_value) return ReplaceTop(v, 1, value);
	v->Pop();
	return ScrDone(v);
}

int32_t scr_next(ScrVM *v, int32_t idx)
{
	// Handed to FOREACH_OP as the jump for a finished iteration; finding it again in the jump that
	// comes back is how the end is recognised.
	constexpr int32_t EXIT = 2;
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject container = ScrValueAt(v, idx);
	if (container.type == SCRT_GENERATOR) return scr_throwerror(v, "cannot iterate a generator");
	// The position is worked on as a copy and written back only after success, so a failed step
	// leaves the stack as it was. The container's index counts with the position on top.
	ScrObjectPtr key, value, position = v->Top();
	int32_t jump;
	// The end of the iteration and a real error both give SCR_ERROR, so a loop of the host can't
	// tell them apart by the result alone.
	if (!v->FOREACH_OP(container, key, value, position, 0, EXIT, jump) || jump == EXIT) {
		ScrDone(v);
		return SCR_ERROR;
	}
	// Written before the pushes, because Top means another slot after them. A step turns the
	// position into position, key and value; the caller pops two values before the next step, so
	// that the position is on top again.
	v->Top() = position;
	v->Push(key);
	v->Push(value);
	return ScrDone(v);
}

int32_t scr_getsize(ScrVM *v, int32_t idx)
{
	const tagScrObject value = ScrValueAt(v, idx);
	switch (value.type) {
		case SCRT_STRING: return value.String()->length;
		case SCRT_ARRAY: return value.Array()->Size();
		// Counts the slots in use, not the room that the table has. Sizes come back as the
		// function's result, so a caller tells a failure by its negative value.
		case SCRT_TABLE: return value.Table()->CountUsed();
		case SCRT_USERDATA: return value.UserData()->size;
		default: return scr_aux_invalidtype(v, value.type);
	}
}

int32_t scr_clear(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject value = ScrValueAt(v, idx);
	switch (value.type) {
		case SCRT_TABLE: value.Table()->Clear(); return ScrDone(v);
		// Removes the elements but, unlike scr_arrayresize, doesn't ask the array to shrink
		// afterwards. The container itself stays on the stack in both cases.
		case SCRT_ARRAY: value.Array()->Truncate(0); return ScrDone(v);
		default: return scr_throwerror(v, "clear only works on table and array");
	}
}

/* ---- Arrays ---- */

int32_t scr_arrayappend(ScrVM *v, int32_t idx)
{
	tagScrObject array;
	if (!ScrHasValues(v, 2) || !ScrExpect(v, idx, SCRT_ARRAY, array)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	// When the array can't grow, the value stays on the stack; scr_arrayinsert pops it in the same
	// situation.
	if (!array.Array()->Append(v->Top())) return ScrFailToGrow(v, array.Array()->Size());
	v->Pop();
	return ScrDone(v);
}

int32_t scr_arraypop(ScrVM *v, int32_t idx, bool push_value)
{
	tagScrObject object;
	if (!ScrHasValues(v, 1) || !ScrExpect(v, idx, SCRT_ARRAY, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrArray *array = object.Array();
	// Also guards the back() and the Size() - 1 below, neither of which works on an empty array.
	if (array->Size() == 0) return scr_throwerror(v, "empty array");
	// Pushed before the array lets go of it, so the value always has a holder. The object was
	// looked up earlier, so the push can't shift what a negative index means.
	if (push_value) v->Push(array->values.back());
	array->Truncate(array->Size() - 1);
	array->ShrinkIfNeeded();
	return ScrDone(v);
}

int32_t scr_arrayresize(ScrVM *v, int32_t idx, int32_t size)
{
	tagScrObject array;
	if (!ScrHasValues(v, 1) || !ScrExpect(v, idx, SCRT_ARRAY, array)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	if (size < 0) return scr_throwerror(v, "negative size");
	// Reports the size asked for, while append and insert report the size that the array has.
	if (!array.Array()->Resize(size)) return ScrFailToGrow(v, size);
	array.Array()->ShrinkIfNeeded();
	return ScrDone(v);
}

int32_t scr_arrayreverse(ScrVM *v, int32_t idx)
{
	tagScrObject array;
	if (!ScrHasValues(v, 1) || !ScrExpect(v, idx, SCRT_ARRAY, array)) return SCR_ERROR;
	// std::reverse works on the elements directly, so the cost is charged by hand: one unit for
	// each element, 1000 for an array of 1000.
	v->_shared_state->_account.Charge(array.Array()->Size());
	std::reverse(array.Array()->values.begin(), array.Array()->values.end());
	return SCR_OK;
}

int32_t scr_arrayremove(ScrVM *v, int32_t idx, int32_t position)
{
	tagScrObject array;
	if (!ScrHasValues(v, 1) || !ScrExpect(v, idx, SCRT_ARRAY, array)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	// The last valid position is the size less one: an array of 3 takes 0 to 2.
	if (position < 0 || position >= array.Array()->Size()) return scr_throwerror(v, "index out of range");
	array.Array()->Remove(position);
	array.Array()->ShrinkIfNeeded();
	return ScrDone(v);
}

int32_t scr_arrayinsert(ScrVM *v, int32_t idx, int32_t position)
{
	tagScrObject object;
	if (!ScrHasValues(v, 1) || !ScrExpect(v, idx, SCRT_ARRAY, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrArray *array = object.Array();
	// One position more than for removal is valid: in an array of 3, position 3 adds the value at
	// the end. A position out of range still takes the value from the stack.
	if (position < 0 || position > array->Size()) return PopAndFail(v, 1, "index out of range");
	// The outcome is kept in a variable because the value has to be popped on both paths, and only
	// after Insert has read it from the top.
	const bool has_grown = array->Insert(position, v->Top());
	v->Pop();
	return has_grown ? ScrDone(v) : ScrFailToGrow(v, array->Size());
}

/* ---- Delegates ---- */

int32_t scr_setdelegate(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject object = ScrValueAt(v, idx);
	const tagScrObject delegate = v->Top();
	if ((object.type != SCRT_TABLE && object.type != SCRT_USERDATA) ||
		(delegate.type != SCRT_TABLE && !delegate.IsNull())) {
		return scr_aux_invalidtype(v, object.type);
	}
	// Null takes the delegate away. A refusal is reported as a cycle, as when A already delegates
	// to B and B is now to delegate to A; the new delegate then stays on the stack.
	if (!object.Delegable()->SetDelegate(delegate.IsNull() ? nullptr : delegate.Table())) {
		return scr_throwerror(v, "delagate cycle");
	}
	v->Pop();
	return ScrDone(v);
}

int32_t scr_getdelegate(ScrVM *v, int32_t idx)
{
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_TABLE && object.type != SCRT_USERDATA) return scr_throwerror(v, "wrong type");
	// An object without a delegate gives a null and still succeeds, so the caller has one value to
	// pop after SCR_OK.
	scr_pushobject(v, ScrObjectOrNull(object.Delegable()->delegate));
	return SCR_OK;
}

/* ---- Classes, instances, userdata ---- */

int32_t scr_getclass(ScrVM *v, int32_t idx)
{
	tagScrObject instance;
	if (!ScrExpect(v, idx, SCRT_INSTANCE, instance)) return SCR_ERROR;
	scr_pushobject(v, ScrObjectOrNull(instance.Instance()->instance_class));
	return SCR_OK;
}

int32_t scr_getbase(ScrVM *v, int32_t idx)
{
	tagScrObject value;
	if (!ScrExpect(v, idx, SCRT_CLASS, value)) return SCR_ERROR;
	// A class without a base gives a null, which lets the host walk up the bases until it meets
	// one.
	scr_pushobject(v, ScrObjectOrNull(value.Class()->base));
	return SCR_OK;
}

int32_t scr_instanceof(ScrVM *v)
{
	const tagScrObject instance = v->GetUp(-1), wanted = v->GetUp(-2);
	if (instance.type != SCRT_INSTANCE || wanted.type != SCRT_CLASS) return scr_throwerror(v, "invalid param type");
	// The answer is 1 or 0, and 0 is also SCR_OK, so a caller has to compare with 1 instead of
	// testing for success. Both values stay on the stack.
	return instance.Instance()->InstanceOf(wanted.Class());
}

int32_t scr_setinstanceup(ScrVM *v, int32_t idx, void *pointer)
{
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_INSTANCE) return scr_throwerror(v, "the object is not a class instance");
	object.Instance()->user_pointer = pointer;
	return SCR_OK;
}

int32_t scr_getinstanceup(ScrVM *v, int32_t idx, void **pointer, void *type_tag)
{
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_INSTANCE) return scr_throwerror(v, "the object is not a class instance");
	*pointer = object.Instance()->user_pointer;
	// A null tag asks for no check. The pointer has been stored already, so after a failed check
	// the caller must go by the result and not by the pointer.
	if (type_tag == nullptr) return SCR_OK;
	// A tag on any class up the chain is enough: for an instance of C, derived from B, derived
	// from A, the tag of A is found at the third step. That lets host code for a base class accept
	// instances of derived ones.
	for (const ScrClass *parent = object.Instance()->instance_class; parent != nullptr; parent = parent->base) {
		if (parent->type_tag == type_tag) return SCR_OK;
	}
	return scr_throwerror(v, "invalid type tag");
}

int32_t scr_setclassudsize(ScrVM *v, int32_t idx, int32_t size)
{
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_CLASS) return scr_throwerror(v, "the object is not a class");
	// The size belongs to the class and can be set only until the class is locked.
	if (object.Class()->locked) return scr_throwerror(v, "the class is locked");
	object.Class()->user_data_size = size;
	return SCR_OK;
}

int32_t scr_settypetag(ScrVM *v, int32_t idx, void *type_tag)
{
	const tagScrObject object = ScrValueAt(v, idx);
	switch (object.type) {
		// Tags are compared as pointers and never read through. scr_getinstanceup also finds a tag
		// set here from the instances of derived classes.
		case SCRT_CLASS: object.Class()->type_tag = type_tag; return SCR_OK;
		case SCRT_USERDATA: object.UserData()->type_tag = type_tag; return SCR_OK;
		default: return scr_throwerror(v, "invalid object type");
	}
}

int32_t scr_gettypetag(ScrVM *v, int32_t idx, void **type_tag)
{
	// The handle function does the reading; what is added here is the last error that the other
	// functions on the stack's values leave.
	if (scr_getobjtypetag(&ScrValueAt(v, idx), type_tag) == SCR_OK) return SCR_OK;
	return scr_throwerror(v, "invalid object type");
}

void scr_setreleasehook(ScrVM *v, int32_t idx, ScrReleaseHook hook)
{
	// With no result to fail with, an empty frame is passed over in silence, and so are the types
	// that can't have a hook.
	if (scr_gettop(v) < 1) return;
	const tagScrObject object = ScrValueAt(v, idx);
	switch (object.type) {
		case SCRT_USERDATA: object.UserData()->release_hook = hook; break;
		case SCRT_INSTANCE: object.Instance()->release_hook = hook; break;
		case SCRT_CLASS: object.Class()->release_hook = hook; break;
		default: break;
	}
}

int32_t scr_getuserdata(ScrVM *v, int32_t idx, void **bytes, void **type_tag)
{
	tagScrObject data;
	if (!ScrExpect(v, idx, SCRT_USERDATA, data)) return SCR_ERROR;
	*bytes = data.UserData()->Bytes();
	// The tag is optional, the bytes are not: that pointer is written without a test.
	if (type_tag != nullptr) *type_tag = data.UserData()->type_tag;
	return SCR_OK;
}

int32_t scr_getattributes(ScrVM *v, int32_t idx)
{
	tagScrObject object;
	if (!ScrExpect(v, idx, SCRT_CLASS, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	// Starts as the attributes of the class itself, which is the answer for a null key; for any
	// other key GetAttributes has to replace it. A key that isn't a member stays on the stack
	// after the error.
	ScrObjectPtr attributes = object.Class()->attributes;
	if (!v->Top().IsNull() && !object.Class()->GetAttributes(v->Top(), attributes)) {
		return scr_throwerror(v, "wrong index");
	}
	return ReplaceTop(v, 1, attributes);
}

int32_t scr_setattributes(ScrVM *v, int32_t idx)
{
	tagScrObject object;
	if (!ScrExpect(v, idx, SCRT_CLASS, object)) return SCR_ERROR;
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject key = v->GetUp(-2);
	// Holds the old attributes while they are overwritten. They then take the place of both
	// arguments, so the stack ends up one value shorter.
	ScrObjectPtr old = object.Class()->attributes;
	if (key.IsNull()) {
		object.Class()->attributes = v->Top();
	} else {
		// Reads the old attributes and, by failing, also keeps SetAttributes from being reached
		// with a key that the class doesn't have.
		if (!object.Class()->GetAttributes(key, old)) return scr_throwerror(v, "wrong index");
		object.Class()->SetAttributes(key, v->Top());
	}
	return ReplaceTop(v, 2, old);
}

/* ---- Functions ---- */

int32_t scr_setparamscheck(ScrVM *v, int32_t parameter_check, const char *type_mask)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	if (v->Top().type != SCRT_NATIVECLOSURE) return scr_throwerror(v, "native closure expected");
	ScrNativeClosure *closure = v->Top().NativeClosure();
	closure->parameter_check = parameter_check;
	scrvector<int32_t> masks;
	// A null mask compiles to nothing and so clears the masks that the function had before.
	if (type_mask != nullptr && !CompileTypemask(masks, type_mask)) return scr_throwerror(v, "invalid typemask");
	closure->type_masks = std::move(masks);
	// Done after the masks are in place, as their number is the answer: a mask with three entries
	// makes the check 3, a null mask makes it 0. The count is read from the closure because the
	// local list has been moved from.
	if (parameter_check == SCR_MATCHTYPEMASKSTRING) {
		closure->parameter_check = static_cast<int32_t>(closure->type_masks.size());
	}
	return SCR_OK;
}

int32_t scr_setnativeclosurename(ScrVM *v, int32_t idx, const char *name)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_NATIVECLOSURE) return scr_throwerror(v, "the object is not a nativeclosure");
	object.NativeClosure()->name = ScrString::Create(v->_shared_state, name);
	return SCR_OK;
}

int32_t scr_getclosureinfo(ScrVM *v, int32_t idx, int32_t *parameters, int32_t *outer_values)
{
	const tagScrObject object = ScrValueAt(v, idx);
	if (object.type != SCRT_CLOSURE) return scr_throwerror(v, "the object is not a closure");
	*parameters = static_cast<int32_t>(object.Closure()->Proto()->parameters.size());
	*outer_values = static_cast<int32_t>(object.Closure()->outer_values.size());
	return SCR_OK;
}

const char *scr_getfreevariable(ScrVM *v, int32_t idx, int32_t n)
{
	const tagScrObject object = ScrValueAt(v, idx);
	// Only script functions have a prototype that names their outer values. A null result means
	// that nothing was pushed, so the caller pops only after getting a name.
	if (object.type != SCRT_CLOSURE || n < 0) return nullptr;
	const ScrClosure &closure = *object.Closure();
	const size_t index = static_cast<size_t>(n);
	// Both lists are tested, as the value comes from the closure and its name from the prototype.
	if (index >= closure.outer_values.size() || index >= closure.Proto()->outer_values.size()) return nullptr;
	scr_pushobject(v, closure.outer_values[index]);
	return scr_objtostring(&closure.Proto()->outer_values[index].name);
}

int32_t scr_setfreevariable(ScrVM *v, int32_t idx, int32_t n)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject object = ScrValueAt(v, idx);
	if (!IsFunction(object)) return scr_aux_invalidtype(v, object.type);
	// Unlike scr_getfreevariable, this takes native functions too. For one made by scr_newclosure,
	// index 0 is the value that was pushed last.
	scrvector<ScrObjectPtr> &values =
		object.type == SCRT_CLOSURE ? object.Closure()->outer_values : object.NativeClosure()->outer_values;
	if (n < 0 || static_cast<size_t>(n) >= values.size()) return scr_throwerror(v, "invalid free var index");
	values[n] = v->Top();
	v->Pop();
	return ScrDone(v);
}

int32_t scr_bindenv(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const tagScrObject function = ScrValueAt(v, idx);
	const tagScrObject target = v->Top();
	if (!IsFunction(function)) return scr_throwerror(v, "the target is not a closure");
	if (target.type != SCRT_TABLE && target.type != SCRT_CLASS && target.type != SCRT_INSTANCE) {
		return scr_throwerror(v, "invalid environment");
	}

	// The function refers to its `this` only weakly, so binding doesn't keep the object alive. It
	// also avoids a ring of counts when a table stores a function that is bound to the table
	// itself.
	const ScrObjectPtr environment = target.RefCounted()->GetWeakRef(target.type);
	ScrObjectPtr bound;
	if (function.type == SCRT_CLOSURE) {
		const ScrClosure &original = *function.Closure();
		ScrClosure *copy = ScrClosure::Create(v->_shared_state, original.Proto());
		// The copy gets a holder before its lists are filled. The outer values are copied into a
		// list of its own, so a later scr_setfreevariable on one function leaves the other as it
		// was.
		bound = copy;
		copy->environment = environment;
		copy->outer_values = original.outer_values;
		copy->default_params = original.default_params;
	} else {
		const ScrNativeClosure &original = *function.NativeClosure();
		ScrNativeClosure *copy = ScrNativeClosure::Create(v->_shared_state, original.function);
		bound = copy;
		copy->environment = environment;
		copy->outer_values = original.outer_values;
		copy->name = original.name;
		// The checks go along with the function, so the bound copy accepts the same arguments as
		// the original.
		copy->parameter_check = original.parameter_check;
		copy->type_masks = original.type_masks;
	}
	// Takes only the environment from the stack; the original function stays at its index,
	// unchanged.
	return ReplaceTop(v, 1, bound);
}
