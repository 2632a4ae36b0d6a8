/**
 * The embedding interface, first part: machines, hooks, the stack, plain values, handles and errors.
 */
#include "script/scrapi.h"

#include "script/scrclass.h"
#include "script/scrstack.h"
#include "script/scrtable.h"
#include "script/scruserdata.h"

namespace {

void Push(ScrVM *v, const tagScrObject &value)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	v->Push(value);
	ScrDone(v);
}

/** Takes a function or null from the top as a hook; leaves anything else. */
void TakeFunction(ScrVM *v, ScrObjectPtr &hook)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	const ScrObjectPtr function = v->Top();
	// Another type is left on the stack and the old hook stays, without an error. Null is taken,
	// which removes the hook.
	if (function.type != SCRT_CLOSURE && function.type != SCRT_NATIVECLOSURE && !function.IsNull()) return;
	hook = function;
	v->Pop();
	ScrDone(v);
}

} // namespace

// value is written before the check, so after false it holds something of another type and must
// not be used as the expected one.
bool ScrExpect(ScrVM *v, int32_t idx, tagScrObjectType type, tagScrObject &value)
{
	value = ScrValueAt(v, idx);
	if (value.type == type) return true;
	const ScrAccountScope scope(v->_shared_state->_account);
	// found keeps the text alive while the message is made; %.50s cuts it after 50 characters.
	const ScrObjectPtr found = v->PrintObjVal(value);
	v->Raise_Error("wrong argument type, expected '%s' got '%.50s'", IdType2Name(type), found.String()->Text());
	return false;
}

bool ScrHasValues(ScrVM *v, int32_t count)
{
	if (scr_gettop(v) >= count) return true;
	scr_throwerror(v, "not enough params in the stack");
	return false;
}

int32_t ScrFailToGrow(ScrVM *v, int32_t elements)
{
	v->Raise_GrowthError(elements);
	ScrDone(v);
	return SCR_ERROR;
}

/* ---- Virtual machines ---- */

ScrVM *scr_open(int32_t initial_stack_size)
{
	// The account lies in the state, so the state itself is made before a scope can be opened.
	ScrSharedState *state = ScrNew<ScrSharedState>(0);
	const ScrAccountScope scope(state->_account);
	state->Init();
	ScrVM *v = ScrVM::Create(state);
	state->_root_vm = v;
	v->Init(nullptr, initial_stack_size);
	return v;
}

ScrVM *scr_newthread(ScrVM *friend_vm, int32_t initial_stack_size)
{
	const ScrAccountScope scope(friend_vm->_shared_state->_account);
	ScrVM *v = ScrVM::Create(friend_vm->_shared_state);
	// The friend's stack owns the new thread, and does so before Init. The returned pointer adds
	// no reference, so it is good only while that value or another one holds the thread.
	friend_vm->Push(ScrObjectPtr(v));
	v->Init(friend_vm, initial_stack_size);
	ScrDone(friend_vm);
	return v;
}

void scr_close(ScrVM *v)
{
	ScrSharedState *state = v->_shared_state;
	{
		// The block closes the scope before ScrDelete, as the account goes away with the state.
		// Other machines with this state can't be used afterwards either.
		const ScrAccountScope scope(state->_account);
		state->_root_vm.Collectable()->Finalize();
	}
	ScrDelete(state);
}

void scr_move(ScrVM *destination, ScrVM *source, int32_t idx) { Push(destination, ScrValueAt(source, idx)); }

/* ---- Hooks of the host ---- */

void scr_setforeignptr(ScrVM *v, void *pointer) { v->_foreign_pointer = pointer; }

void *scr_getforeignptr(ScrVM *v) { return v->_foreign_pointer; }

// Kept in the shared state and so valid for each machine that uses it, while the foreign pointer,
// error handler and debug hook belong to one machine.
void scr_setprintfunc(ScrVM *v, ScrPrintFunction function) { v->_shared_state->_print_func = function; }

ScrPrintFunction scr_getprintfunc(ScrVM *v) { return v->_shared_state->_print_func; }

void scr_setcompilererrorhandler(ScrVM *v, ScrCompilerErrorHandler function)
{
	v->_shared_state->_compiler_error_handler = function;
}

void scr_seterrorhandler(ScrVM *v) { TakeFunction(v, v->_error_handler); }

void scr_setdebughook(ScrVM *v) { TakeFunction(v, v->_debug_hook); }

void scr_enabledebuginfo(ScrVM *v, int32_t enable) { v->_shared_state->_debug_info = enable != 0; }

void scr_notifyallexceptions(ScrVM *v, int32_t enable) { v->_shared_state->_notify_all_exceptions = enable != 0; }

/* ---- The stack ---- */

int32_t scr_gettop(ScrVM *v) { return v->_stack_top - v->_frame_base; }

// With 3 values and a count of 5 the loop pushes two nulls and then 0 values are popped; with a
// count of 1 the loop does nothing and 2 are popped.
void scr_settop(ScrVM *v, int32_t count)
{
	while (scr_gettop(v) < count) scr_pushnull(v);
	scr_pop(v, scr_gettop(v) - count);
}

void scr_pop(ScrVM *v, int32_t count)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	v->Pop(count);
	ScrDone(v);
}

void scr_poptop(ScrVM *v) { scr_pop(v, 1); }

void scr_remove(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	v->Remove(idx);
	ScrDone(v);
}

void scr_push(ScrVM *v, int32_t idx) { Push(v, ScrValueAt(v, idx)); }

void scr_reservestack(ScrVM *v, int32_t count)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// A top of 20, 10 to reserve and a size of 25 leave 5 missing. At 0 or below there is room
	// already.
	const int32_t missing = v->_stack_top + count - v->StackSize();
	if (missing > 0) v->GrowStack(missing);
}

/* ---- Pushing values ---- */

void scr_pushnull(ScrVM *v) { Push(v, {}); }

void scr_pushinteger(ScrVM *v, int32_t n) { Push(v, tagScrObject::Of(n)); }

void scr_pushfloat(ScrVM *v, float f) { Push(v, tagScrObject::Of(f)); }

void scr_pushbool(ScrVM *v, int32_t b) { Push(v, tagScrObject::Of(b != 0)); }

void scr_pushstring(ScrVM *v, const char *text, int32_t length)
{
	// A null pointer becomes a null value and not an empty string.
	if (text == nullptr) return scr_pushnull(v);
	// Push opens its own scope, but too late for the string, which is created before the call.
	const ScrAccountScope scope(v->_shared_state->_account);
	Push(v, ScrObjectPtr(ScrString::Create(v->_shared_state, text, length)));
}

void scr_pushuserpointer(ScrVM *v, void *pointer) { Push(v, tagScrObject::OfPointer(pointer)); }

void scr_pushobject(ScrVM *v, tagScrObject handle) { Push(v, handle); }

void scr_pushroottable(ScrVM *v) { Push(v, v->_root_table); }

void scr_pushregistrytable(ScrVM *v) { Push(v, v->_shared_state->_registry); }

void scr_pushconsttable(ScrVM *v) { Push(v, v->_shared_state->_const_table); }

int32_t scr_setroottable(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// Null is allowed here, unlike in scr_setconsttable. On an error the value stays on the stack.
	if (v->Top().type != SCRT_TABLE && !v->Top().IsNull()) return scr_throwerror(v, "ivalid type");
	v->_root_table = v->Top();
	v->Pop();
	return ScrDone(v);
}

// Changes the shared state, so the other machines in it get the new table too, whereas the root
// table is set for v alone.
int32_t scr_setconsttable(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	if (v->Top().type != SCRT_TABLE) return scr_throwerror(v, "ivalid type, expected table");
	v->_shared_state->_const_table = v->Top();
	v->Pop();
	return ScrDone(v);
}

/* ---- Reading values ---- */

tagScrObjectType scr_gettype(ScrVM *v, int32_t idx) { return ScrValueAt(v, idx).type; }

int32_t scr_getinteger(ScrVM *v, int32_t idx, int32_t *result)
{
	const ScrObjectPtr &value = ScrValueAt(v, idx);
	// A wrong type sets no error and leaves result untouched; scr_getstring and the others that
	// use ScrExpect raise one.
	if (!value.IsNumeric()) return SCR_ERROR;
	*result = value.ToInteger();
	return SCR_OK;
}

int32_t scr_getfloat(ScrVM *v, int32_t idx, float *result)
{
	const ScrObjectPtr &value = ScrValueAt(v, idx);
	if (!value.IsNumeric()) return SCR_ERROR;
	*result = value.ToFloat();
	return SCR_OK;
}

int32_t scr_getbool(ScrVM *v, int32_t idx, int32_t *result)
{
	const ScrObjectPtr &value = ScrValueAt(v, idx);
	if (value.type != SCRT_BOOL) return SCR_ERROR;
	*result = value.Bool();
	return SCR_OK;
}

// The text belongs to the string object and is good only as long as that lives.
int32_t scr_getstring(ScrVM *v, int32_t idx, const char **result)
{
	tagScrObject value;
	if (!ScrExpect(v, idx, SCRT_STRING, value)) return SCR_ERROR;
	*result = value.String()->Text();
	return SCR_OK;
}

int32_t scr_getuserpointer(ScrVM *v, int32_t idx, void **result)
{
	tagScrObject value;
	if (!ScrExpect(v, idx, SCRT_USERPOINTER, value)) return SCR_ERROR;
	*result = value.UserPointer();
	return SCR_OK;
}

int32_t scr_getthread(ScrVM *v, int32_t idx, ScrVM **result)
{
	tagScrObject value;
	if (!ScrExpect(v, idx, SCRT_THREAD, value)) return SCR_ERROR;
	*result = value.Thread();
	return SCR_OK;
}

void scr_tobool(ScrVM *v, int32_t idx, int32_t *result) { *result = !ScrVM::IsFalse(ScrValueAt(v, idx)); }

void scr_tostring(ScrVM *v, int32_t idx)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	ScrObjectPtr text;
	v->ToString(ScrValueAt(v, idx), text);
	Push(v, text);
}

int32_t scr_cmp(ScrVM *v)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// Stays 0 if ObjCmp sets nothing. The top is compared with the value below it, and both remain
	// on the stack.
	int32_t order = 0;
	v->ObjCmp(v->GetUp(-1), v->GetUp(-2), order);
	ScrDone(v);
	return order;
}

/* ---- Handles ---- */

int32_t scr_getstackobj(ScrVM *v, int32_t idx, tagScrObject *handle)
{
	*handle = ScrValueAt(v, idx);
	return SCR_OK;
}

void scr_resetobject(tagScrObject *handle) { *handle = {}; }

// scr_getstackobj gives a bare copy without a reference. A host that keeps it beyond the life of
// the stack value must add one here and give it back with scr_release.
void scr_addref(ScrVM *v, const tagScrObject *handle)
{
	if (!handle->IsRefCounted()) return;
	const ScrAccountScope scope(v->_shared_state->_account);
	v->_shared_state->_ref_table.AddRef(*handle);
}

bool scr_release(ScrVM *v, const tagScrObject *handle)
{
	// Plain values such as integers have no count, so there is nothing to give back.
	if (!handle->IsRefCounted()) return true;
	const ScrAccountScope scope(v->_shared_state->_account);
	const bool was_last = v->_shared_state->_ref_table.Release(*handle);
	ScrDone(v);
	return was_last;
}

const char *scr_objtostring(const tagScrObject *handle)
{
	return handle->type == SCRT_STRING ? handle->String()->Text() : nullptr;
}

// 0 also stands for a wrong type, so ask for the type first where that matters.
int32_t scr_objtointeger(const tagScrObject *handle) { return handle->IsNumeric() ? handle->ToInteger() : 0; }

float scr_objtofloat(const tagScrObject *handle) { return handle->IsNumeric() ? handle->ToFloat() : 0.0f; }

bool scr_objtobool(const tagScrObject *handle) { return handle->type == SCRT_BOOL && handle->Bool(); }

int32_t scr_getobjtypetag(const tagScrObject *handle, void **type_tag)
{
	switch (handle->type) {
		case SCRT_CLASS: *type_tag = handle->Class()->type_tag; return SCR_OK;
		case SCRT_USERDATA: *type_tag = handle->UserData()->type_tag; return SCR_OK;
		case SCRT_INSTANCE:
			// An instance can be without its class; then type_tag is left as it was.
			if (handle->Instance()->instance_class == nullptr) return SCR_ERROR;
			*type_tag = handle->Instance()->instance_class->type_tag;
			return SCR_OK;
		default: return SCR_ERROR;
	}
}

/* ---- Errors ---- */

int32_t scr_throwerror(ScrVM *v, const char *message)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	return scr_aux_throwobject(v, ScrObjectPtr(ScrString::Create(v->_shared_state, message)));
}

// Stores the value for scr_getlasterror and returns SCR_ERROR, so that a failing function can pass
// the result straight on.
int32_t scr_aux_throwobject(ScrVM *v, const tagScrObject &value)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	v->_last_error = value;
	ScrDone(v);
	return SCR_ERROR;
}

int32_t scr_aux_invalidtype(ScrVM *v, tagScrObjectType type)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	v->Raise_Error("unexpected type %s", IdType2Name(type));
	ScrDone(v);
	return SCR_ERROR;
}

void scr_getlasterror(ScrVM *v) { Push(v, v->_last_error); }

// Null as the last error means none; the SCR_ERROR that comes back is dropped.
void scr_reseterror(ScrVM *v) { scr_aux_throwobject(v, {}); }

/* ---- Memory ---- */

void *scr_malloc(size_t size) { return scr_vm_malloc(size); }

// The caller has to remember the size of a block, as both this and scr_free hand it on.
void *scr_realloc(void *block, size_t old_size, size_t size) { return scr_vm_realloc(block, old_size, size); }

void scr_free(void *block, size_t size) { scr_vm_free(block, size); }

char *scr_getscratchpad(ScrVM *v, int32_t minimum_size)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	// The pad belongs to the shared state: don't free it, and expect another call, from any of its
	// machines, to reuse it.
	return v->_shared_state->GetScratchPad(minimum_size);
}
