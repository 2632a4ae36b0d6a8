/*
 * Ties a script engine to a C++ string: the constructor stores the host as the machine's foreign
 * pointer, and Print follows that pointer back to `printed`. RunScript compiles and leaves the
 * function on the stack for RunTop, which runs it slice by slice. Both add a failure to the same
 * text by way of Error and Pop.
 */
#include "script/script_host.h"

#include <cstdarg>
#include <cstdio>
#include <fstream>
#include <sstream>

namespace {

/** Each call is a line, as in the log of a computer player. */
void Print(ScrVM *v, const char *format, ...)
{
	std::string &printed = static_cast<ScriptHost *>(scr_getforeignptr(v))->printed;
	va_list arguments, again;
	va_start(arguments, format);
	// The first vsnprintf measures and uses up its argument list, so the second, which writes,
	// needs a copy.
	va_copy(again, arguments);
	std::string text(std::vsnprintf(nullptr, 0, format, arguments), '\0');
	std::vsnprintf(text.data(), text.size() + 1, format, again);
	va_end(again);
	va_end(arguments);
	printed += text + '\n';
}

void PrintPlace(ScrVM *v, const char *, const char *, int32_t line, int32_t column)
{
	Print(v, "line %d, column %d", line, column);
}

} // namespace

ScriptHost::ScriptHost()
{
	scr_setforeignptr(v, this);
	scr_setprintfunc(v, Print);
	scr_setcompilererrorhandler(v, PrintPlace);
}

ScriptHost::~ScriptHost() { scr_close(v); }

bool ScriptHost::RunScript(const std::string &source, int32_t slice)
{
	if (scr_compilebuffer(v, source.data(), static_cast<int32_t>(source.size()), "test", true) == SCR_OK) {
		return RunTop(slice);
	}
	printed += "error: " + Error() + '\n';
	return false;
}

bool ScriptHost::RunTop(int32_t slice)
{
	constexpr int32_t SLICES_BETWEEN_COLLECTIONS = 37; // out of step with the scripts' loops
	const int32_t top = scr_gettop(v);
	scr_pushroottable(v);
	bool succeeded = scr_call(v, 1, false, false, slice) == SCR_OK;
	for (int32_t n = 0; succeeded && scr_getvmstate(v) == SCR_VMSTATE_SUSPENDED; n++) {
		// Collects before resumptions 0, 37, 74 and so on, while the script is suspended.
		if (n % SLICES_BETWEEN_COLLECTIONS == 0) scr_collectgarbage(v);
		succeeded = scr_resumecatch(v, slice);
	}
	// `top` still counts the function, so one less removes it together with whatever the call left
	// above it, after a failure too.
	scr_settop(v, top - 1);
	if (!succeeded) printed += "error: " + Error() + '\n';
	return succeeded;
}

std::string ScriptHost::Error()
{
	scr_getlasterror(v);
	scr_reseterror(v);
	return Pop();
}

std::string ScriptHost::Pop()
{
	std::string result = "null";
	// For any other type scr_tostring puts a text above the value, so there are two to pop. The
	// text is copied first, as its pointer belongs to the string on the stack.
	if (scr_gettype(v, -1) != SCRT_NULL) {
		scr_tostring(v, -1);
		const char *text;
		scr_getstring(v, -1, &text);
		result = text;
		scr_poptop(v);
	}
	scr_poptop(v);
	return result;
}

std::string ReadFile(const std::string &path)
{
	// A file that can't be opened gives an empty string.
	std::ostringstream text;
	text << std::ifstream(path, std::ios::binary).rdbuf();
	return text.str();
}
