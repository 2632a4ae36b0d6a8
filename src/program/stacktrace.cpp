#include "program/stacktrace.h"

#if __has_include(<execinfo.h>)

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

/** The first call loads a library, which is too late in a crash. */
void PrepareStacktrace()
{
	void *frame;
	backtrace(&frame, 1);
}

/** The function's name with the place in its file, from which tools find the line. */
static void DescribeFrame(void *address, char *text, size_t size)
{
	Dl_info info;
	if (dladdr(address, &info) == 0) {
		std::snprintf(text, size, "%p", address);
		return;
	}

	const char *slash = std::strrchr(info.dli_fname, '/');
	const char *file = slash != nullptr ? slash + 1 : info.dli_fname;
	const size_t offset = static_cast<char *>(address) - static_cast<char *>(info.dli_fbase);
	char *readable =
		info.dli_sname != nullptr ? abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, nullptr) : nullptr;
	const char *name = readable != nullptr ? readable : info.dli_sname != nullptr ? info.dli_sname : "?";
	std::snprintf(text, size, "%s (%s+0x%zx)", name, file, offset);
	std::free(readable);
}

bool ForEachStackFrame(const std::function<void(const char *)> &proc)
{
	void *frames[64];
	const int count = backtrace(frames, 64);
	for (int i = 1; i < count; i++) {
		char text[512];
		DescribeFrame(frames[i], text, sizeof(text));
		proc(text);
	}
	return count > 1;
}

#else

void PrepareStacktrace() {}
bool ForEachStackFrame(const std::function<void(const char *)> &) { return false; }

#endif
