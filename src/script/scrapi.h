/**
 * The embedding interface: all that the host needs to run scripts.
 *
 * The host and a script exchange values on the virtual machine's stack. An index counts from 1 upwards from the bottom
 * of the current frame (in a host function, 1 is `this`) or from -1 downwards from the top; it is not checked.
 * Functions that can fail return SCR_OK or SCR_ERROR, and the reason is the machine's last error.
 *
 * What a host's function or release hook throws comes out of the scr_ call in progress and leaves the machine
 * suspended.
 */
#pragma once

#include <cstddef>

#include "script/scrtypes.h"

constexpr int32_t SCR_OK = 0;
constexpr int32_t SCR_ERROR = -1;

/** For scr_setparamscheck: as many parameters as the type mask has entries. */
constexpr int32_t SCR_MATCHTYPEMASKSTRING = -99999;

enum ScrVMState : int32_t {
	SCR_VMSTATE_IDLE = 0,
	SCR_VMSTATE_RUNNING = 1,
	SCR_VMSTATE_SUSPENDED = 2,
};

/** A call in progress. The texts live as long as the function. */
struct ScrStackLevel {
	const char *function_name;
	const char *source_name;
	int32_t line;
};

struct ScrFunctionDesc {
	const void *function; ///< tells two functions apart
	const char *function_name;
	const char *source_name;
};

/* ---- Virtual machines ---- */

/** Starts an engine and returns its first machine. */
ScrVM *scr_open(int32_t initial_stack_size);
/** Another machine on the same engine; it shares the globals and is pushed on its friend's stack. */
ScrVM *scr_newthread(ScrVM *friend_vm, int32_t initial_stack_size);
/** Ends the engine with all its machines. */
void scr_close(ScrVM *v);
/** Pushes a copy of the source's value at idx on the destination. */
void scr_move(ScrVM *destination, ScrVM *source, int32_t idx);
ScrVMState scr_getvmstate(ScrVM *v);

/* ---- Hooks of the host ---- */

void scr_setforeignptr(ScrVM *v, void *pointer);
void *scr_getforeignptr(ScrVM *v);
void scr_setprintfunc(ScrVM *v, ScrPrintFunction function);
ScrPrintFunction scr_getprintfunc(ScrVM *v);
void scr_setcompilererrorhandler(ScrVM *v, ScrCompilerErrorHandler function);
void scr_seterrorhandler(ScrVM *v); ///< pops a function or null; anything else stays
void scr_setdebughook(ScrVM *v);    ///< likewise
void scr_enabledebuginfo(ScrVM *v, int32_t enable);
void scr_notifyallexceptions(ScrVM *v, int32_t enable);

/* ---- The stack ---- */

int32_t scr_gettop(ScrVM *v);             ///< the number of values in the current frame
void scr_settop(ScrVM *v, int32_t count); ///< pops values or pushes nulls
void scr_pop(ScrVM *v, int32_t count);
void scr_poptop(ScrVM *v);
void scr_remove(ScrVM *v, int32_t idx);
void scr_push(ScrVM *v, int32_t idx); ///< a copy of the value at idx
void scr_reservestack(ScrVM *v, int32_t count);

/* ---- Pushing values ---- */

void scr_pushnull(ScrVM *v);
void scr_pushinteger(ScrVM *v, int32_t n);
void scr_pushfloat(ScrVM *v, float f);
void scr_pushbool(ScrVM *v, int32_t b);
void scr_pushstring(ScrVM *v, const char *text, int32_t length = -1); ///< null for a null pointer
void scr_pushuserpointer(ScrVM *v, void *pointer);
void scr_pushobject(ScrVM *v, tagScrObject handle);
void scr_pushroottable(ScrVM *v);
void scr_pushregistrytable(ScrVM *v);
void scr_pushconsttable(ScrVM *v);
int32_t scr_setroottable(ScrVM *v);  ///< pops a table or null
int32_t scr_setconsttable(ScrVM *v); ///< pops a table

/* ---- Reading the value at idx ---- */

tagScrObjectType scr_gettype(ScrVM *v, int32_t idx);
int32_t scr_getinteger(ScrVM *v, int32_t idx, int32_t *result); ///< of any number; no last error
int32_t scr_getfloat(ScrVM *v, int32_t idx, float *result);     ///< of any number; no last error
int32_t scr_getbool(ScrVM *v, int32_t idx, int32_t *result);    ///< of a bool; no last error
int32_t scr_getstring(ScrVM *v, int32_t idx, const char **result);
int32_t scr_getuserpointer(ScrVM *v, int32_t idx, void **result);
int32_t scr_getthread(ScrVM *v, int32_t idx, ScrVM **result);
int32_t scr_getsize(ScrVM *v, int32_t idx); ///< of a string, array, table or userdata
void scr_tobool(ScrVM *v, int32_t idx, int32_t *result);
void scr_tostring(ScrVM *v, int32_t idx); ///< pushes the value as a text
int32_t scr_cmp(ScrVM *v);                ///< the top value against the one below: negative, 0 or positive

/* ---- Handles: values that the host keeps; scr_addref keeps their objects alive ---- */

int32_t scr_getstackobj(ScrVM *v, int32_t idx, tagScrObject *handle);
void scr_resetobject(tagScrObject *handle);
void scr_addref(ScrVM *v, const tagScrObject *handle);
bool scr_release(ScrVM *v, const tagScrObject *handle); ///< true when the last hold went
const char *scr_objtostring(const tagScrObject *handle);
int32_t scr_objtointeger(const tagScrObject *handle);
float scr_objtofloat(const tagScrObject *handle);
bool scr_objtobool(const tagScrObject *handle);
int32_t scr_getobjtypetag(const tagScrObject *handle, void **type_tag);

/* ---- Errors: host functions fail by returning what these return ---- */

int32_t scr_throwerror(ScrVM *v, const char *message);
int32_t scr_aux_throwobject(ScrVM *v, const tagScrObject &value);
int32_t scr_aux_invalidtype(ScrVM *v, tagScrObjectType type);
void scr_getlasterror(ScrVM *v); ///< pushes it
void scr_reseterror(ScrVM *v);

/* ---- Making objects; each is pushed ---- */

void scr_newtable(ScrVM *v);
void scr_newarray(ScrVM *v, int32_t size);
int32_t scr_newclass(ScrVM *v, bool has_base);     ///< pops the base
int32_t scr_createinstance(ScrVM *v, int32_t idx); ///< of the class at idx, without calling its constructor
void *scr_newuserdata(ScrVM *v, int32_t size);     ///< returns the bytes
/** Pops the outer values; the first of them is the one that lay on top. */
void scr_newclosure(ScrVM *v, ScrNativeFunction function, int32_t outer_values);
void scr_weakref(ScrVM *v, int32_t idx);
int32_t scr_clone(ScrVM *v, int32_t idx);
int32_t scr_getdefaultdelegate(ScrVM *v, tagScrObjectType type);

/* ---- Slots of the object at idx; the key lies on top, or below the value ---- */

int32_t scr_get(ScrVM *v, int32_t idx);                     ///< the value replaces the key
int32_t scr_rawget(ScrVM *v, int32_t idx);                  ///< without metamethods and delegates
int32_t scr_set(ScrVM *v, int32_t idx);                     ///< changes a slot; pops key and value
int32_t scr_rawset(ScrVM *v, int32_t idx);                  ///< without metamethods and delegates
int32_t scr_newslot(ScrVM *v, int32_t idx, bool is_static); ///< of a table or class; pops key and value
int32_t scr_deleteslot(ScrVM *v, int32_t idx, bool push_value);
int32_t scr_rawdeleteslot(ScrVM *v, int32_t idx, bool push_value);
/** One step of an iteration: updates the position on top, null at first, and pushes key and value; fails at the end. */
int32_t scr_next(ScrVM *v, int32_t idx);
int32_t scr_clear(ScrVM *v, int32_t idx);

/* ---- Arrays ---- */

int32_t scr_arrayappend(ScrVM *v, int32_t idx); ///< pops the value
int32_t scr_arraypop(ScrVM *v, int32_t idx, bool push_value);
int32_t scr_arrayresize(ScrVM *v, int32_t idx, int32_t size);
int32_t scr_arrayreverse(ScrVM *v, int32_t idx);
int32_t scr_arrayremove(ScrVM *v, int32_t idx, int32_t position);
int32_t scr_arrayinsert(ScrVM *v, int32_t idx, int32_t position); ///< pops the value

/* ---- Delegates, classes, instances, userdata ---- */

int32_t scr_setdelegate(ScrVM *v, int32_t idx); ///< pops a table or null
int32_t scr_getdelegate(ScrVM *v, int32_t idx);
int32_t scr_getclass(ScrVM *v, int32_t idx);
int32_t scr_getbase(ScrVM *v, int32_t idx);
int32_t scr_instanceof(ScrVM *v); ///< 1 when the instance on top is of the class below it
int32_t scr_setinstanceup(ScrVM *v, int32_t idx, void *pointer);
int32_t scr_getinstanceup(ScrVM *v, int32_t idx, void **pointer, void *type_tag);
int32_t scr_setclassudsize(ScrVM *v, int32_t idx, int32_t size);
int32_t scr_settypetag(ScrVM *v, int32_t idx, void *type_tag);
int32_t scr_gettypetag(ScrVM *v, int32_t idx, void **type_tag);
void scr_setreleasehook(ScrVM *v, int32_t idx, ScrReleaseHook hook);
int32_t scr_getuserdata(ScrVM *v, int32_t idx, void **bytes, void **type_tag);
int32_t scr_getattributes(ScrVM *v, int32_t idx); ///< of a member, or of the class for a null key
int32_t scr_setattributes(ScrVM *v, int32_t idx); ///< the old ones replace key and value

/* ---- Functions ---- */

int32_t scr_setparamscheck(ScrVM *v, int32_t parameter_check, const char *type_mask); ///< of the function on top
int32_t scr_setnativeclosurename(ScrVM *v, int32_t idx, const char *name);
int32_t scr_getclosureinfo(ScrVM *v, int32_t idx, int32_t *parameters, int32_t *outer_values);
const char *scr_getfreevariable(ScrVM *v, int32_t idx, int32_t n);
int32_t scr_setfreevariable(ScrVM *v, int32_t idx, int32_t n);
int32_t scr_bindenv(ScrVM *v, int32_t idx); ///< a copy of the function whose `this` is the object on top

/* ---- Running scripts ---- */

/**
 * Calls the function below its arguments, of which the first is `this`. A budget of 0 or more suspends the machine
 * after so many instructions, unless another call is in progress; a negative one never does. Pops the arguments, unless
 * the machine is suspended.
 */
int32_t scr_call(ScrVM *v, int32_t arguments, bool push_result, bool raise_error, int32_t budget);
/** Goes on after a suspension by budget or by an exception of the host. False when the script has failed. */
bool scr_resumecatch(ScrVM *v, int32_t budget);
/** The same, throwing the last error where the script stopped. */
bool scr_resumeerror(ScrVM *v);
/** For a host function to return: suspends the machine until scr_wakeupvm. */
int32_t scr_suspendvm(ScrVM *v);
int32_t scr_wakeupvm(ScrVM *v, bool with_value, bool push_result, bool raise_error, bool throw_error);
int32_t scr_resume(ScrVM *v, bool push_result, bool raise_error); ///< the generator on top
/** Whether the script code in progress was called by the host alone. */
bool scr_can_suspend(ScrVM *v);
/** Charges a host function's cost. */
void scr_decreaseops(ScrVM *v, int32_t amount);
/** Frees what only refers to itself; returns how many objects were found. Not from inside a running script. */
int32_t scr_collectgarbage(ScrVM *v);

/* ---- Compiling; the function is pushed ---- */

int32_t scr_compile(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, bool raise_error);
int32_t scr_compilebuffer(ScrVM *v, const char *text, int32_t size, const char *source_name, bool raise_error);
int32_t scr_readclosure(ScrVM *v, ScrReadFunction read, void *pointer);
int32_t scr_writeclosure(ScrVM *v, ScrWriteFunction write, void *pointer); ///< the function on top, which stays

/* ---- Calls in progress; level 0 is the innermost ---- */

int32_t scr_stackinfos(ScrVM *v, int32_t level, ScrStackLevel *result);
int32_t scr_getfunctioninfo(ScrVM *v, int32_t level, ScrFunctionDesc *result);
/** Pushes the n-th captured value or local and returns its name; null when there is none. */
const char *scr_getlocal(ScrVM *v, int32_t level, int32_t n);

/* ---- Memory ---- */

void *scr_malloc(size_t size);
void *scr_realloc(void *block, size_t old_size, size_t size);
void scr_free(void *block, size_t size);
char *scr_getscratchpad(ScrVM *v, int32_t minimum_size);
