#include "script/script_host.h"

#include <cstdarg>

namespace {

void Print(ScrVM *v, const char *format, ...)
{
	char text[1000];
	va_list arguments;
	va_start(arguments, format);
	std::vsnprintf(text, sizeof(text), format, arguments);
	va_end(arguments);
	static_cast<ScriptHost *>(scr_getforeignptr(v))->printed += text;
}

} // namespace

ScriptHost::ScriptHost()
{
	scr_setforeignptr(v, this);
	scr_setprintfunc(v, Print);
}

ScriptHost::~ScriptHost()
{
	scr_close(v);
	EXPECT_EQ(ScrMemoryInUse(), before);
}

std::string ScriptHost::Error()
{
	scr_getlasterror(v);
	scr_reseterror(v);
	return Pop();
}

std::string ScriptHost::Pop()
{
	if (scr_gettype(v, -1) == SCRT_NULL) {
		scr_poptop(v);
		return "null";
	}
	scr_tostring(v, -1);
	const char *text;
	scr_getstring(v, -1, &text);
	const std::string result = text;
	scr_pop(v, 2);
	return result;
}
