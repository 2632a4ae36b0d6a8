/*
 * Prints what a script was doing when it failed. Once scrstd_seterrorhandlers has installed both
 * handlers, a runtime error prints its message, then the functions in progress, then their locals,
 * while a compiler error is one line with its position. All output goes through the engine's print
 * function, and without one nothing is printed.
 */
#include "script/scrstdaux.h"

#include <cstring>

#include "script/scrstack.h"

namespace {

constexpr int32_t LEVELS_WITH_LOCALS = 10;
constexpr int32_t VALUES_IN_A_LINE = 50; ///< what a printed line costs a script that fails again and again
constexpr int32_t SHOWN_TEXT = 1000;     ///< bytes; a script may have thousands of variables with megabytes of text

/** Types whose values are not shown, only what they are. */
const char *NameOfKind(tagScrObjectType type)
{
	switch (type) {
		case SCRT_NULL: return "NULL";
		case SCRT_TABLE: return "TABLE";
		case SCRT_ARRAY: return "ARRAY";
		case SCRT_USERPOINTER: return "USERPOINTER";
		case SCRT_CLOSURE: return "CLOSURE";
		case SCRT_NATIVECLOSURE: return "NATIVECLOSURE";
		case SCRT_GENERATOR: return "GENERATOR";
		case SCRT_USERDATA: return "USERDATA";
		case SCRT_THREAD: return "THREAD";
		case SCRT_CLASS: return "CLASS";
		case SCRT_INSTANCE: return "INSTANCE";
		case SCRT_WEAKREF: return "WEAKREF";
		// PrintLocal shows the value itself for the types it knows, and prints nothing for a type
		// that ends up here.
		default: return nullptr;
	}
}

void PrintLocal(ScrVM *v, ScrPrintFunction print, const char *name, const tagScrObject &value)
{
	switch (value.type) {
		case SCRT_INTEGER: print(v, "[%s] %d\n", name, value.Integer()); break;
		case SCRT_FLOAT: print(v, "[%s] %.14g\n", name, static_cast<double>(value.Float())); break;
		case SCRT_BOOL: print(v, "[%s] %s\n", name, value.Bool() ? "true" : "false"); break;
		case SCRT_STRING: print(v, "[%s] \"%.*s\"\n", name, SHOWN_TEXT, value.String()->Text()); break;
		default:
			if (const char *kind = NameOfKind(value.type)) print(v, "[%s] %s\n", name, kind);
			break;
	}
}

} // namespace

const char *scrstd_shortensource(const char *source)
{
	// The result points into `source` and lives only as long: "content/ai/Foo/main.nut" gives
	// "Foo/main.nut". A path without such a folder comes back whole.
	for (const char *folder : {"\\ai\\", "/ai/"}) {
		if (const char *found = std::strstr(source, folder)) return found + std::strlen(folder);
	}
	return source;
}

void scrstd_printcallstack(ScrVM *v)
{
	const ScrPrintFunction print = scr_getprintfunc(v);
	if (print == nullptr) return;

	/* Level 0 is the error handler that asks. */
	print(v, "\nCALLSTACK\n");
	ScrStackLevel info;
	int32_t level = 1;
	for (; scr_stackinfos(v, level, &info) == SCR_OK; level++) {
		const char *function = info.function_name != nullptr ? info.function_name : "unknown";
		const char *source = info.source_name != nullptr ? scrstd_shortensource(info.source_name) : "unknown";
		print(v, "*FUNCTION [%s()] %s line [%d]\n", function, source, info.line);
	}

	print(v, "\nLOCALS\n");
	// `level` is now one more than the functions printed. With 3 functions and 5 locals the count
	// ends at 4 + 5 = 9, which costs 450.
	int32_t lines = level;
	for (level = 0; level < LEVELS_WITH_LOCALS; level++) {
		const char *name;
		// A name means that the value was pushed too, so each round has to pop it. Null ends the
		// level.
		for (int32_t n = 0; (name = scr_getlocal(v, level, n)) != nullptr; n++, lines++) {
			PrintLocal(v, print, name, ScrValueAt(v, -1));
			scr_poptop(v);
		}
	}
	v->_shared_state->_account.Charge(lines * VALUES_IN_A_LINE);
}

int32_t _scrstd_aux_printerror(ScrVM *v)
{
	const ScrPrintFunction print = scr_getprintfunc(v);
	if (print == nullptr || scr_gettop(v) < 1) return 0;
	// The thrown value is argument 2, behind `this`. A script may throw any type, but only a
	// string is shown.
	const bool has_text = scr_gettop(v) >= 2 && scr_gettype(v, 2) == SCRT_STRING;
	const char *text = has_text ? ScrValueAt(v, 2).String()->Text() : "unknown";
	print(v, "\nAN ERROR HAS OCCURED [%.*s]\n", SHOWN_TEXT, text);
	scrstd_printcallstack(v);
	return 0;
}

void _scrstd_compiler_error(ScrVM *v, const char *message, const char *source_name, int32_t line, int32_t column)
{
	const ScrPrintFunction print = scr_getprintfunc(v);
	if (print != nullptr) print(v, "%s line = (%d) column = (%d) : error %s\n", source_name, line, column, message);
}

void scrstd_seterrorhandlers(ScrVM *v)
{
	scr_setcompilererrorhandler(v, _scrstd_compiler_error);
	// The closure goes onto the stack, from where scr_seterrorhandler takes it.
	scr_newclosure(v, _scrstd_aux_printerror, 0);
	scr_seterrorhandler(v);
}
