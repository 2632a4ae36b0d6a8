/** Walking through the frames of the stack, and naming their functions. */
#include "program/stacktrace.h"

#if __has_include(<unwind.h>)

#include <cxxabi.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unwind.h>

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace {

/** The program's own file. It also names the functions that are only known within their source. */
const char *OpenOwnFile()
{
	const int fd = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
	struct stat info;
	if (fd < 0 || fstat(fd, &info) != 0) return nullptr;
	void *file = mmap(nullptr, static_cast<size_t>(info.st_size), PROT_READ, MAP_PRIVATE, fd, 0);
	close(fd);
	return file == MAP_FAILED ? nullptr : static_cast<const char *>(file);
}

/** The name of the function at an address; null in libraries, and when the names were taken out of the program. */
const char *FindOwnFunction(uintptr_t address, uintptr_t program_start)
{
	static const char *const file = OpenOwnFile();
	if (file == nullptr) return nullptr;

	const auto *header = reinterpret_cast<const ElfW(Ehdr) *>(file);
	const auto *sections = reinterpret_cast<const ElfW(Shdr) *>(file + header->e_shoff);
	const uintptr_t place = header->e_type == ET_EXEC ? address : address - program_start;
	for (int i = 0; header->e_shoff != 0 && i < header->e_shnum; i++) {
		if (sections[i].sh_type != SHT_SYMTAB) continue;
		const auto *symbols = reinterpret_cast<const ElfW(Sym) *>(file + sections[i].sh_offset);
		const char *names = file + sections[sections[i].sh_link].sh_offset;
		for (size_t k = 0; k < sections[i].sh_size / sizeof(*symbols); k++) {
			const bool is_function = ELF32_ST_TYPE(symbols[k].st_info) == STT_FUNC;
			if (is_function && place - symbols[k].st_value < symbols[k].st_size) return names + symbols[k].st_name;
		}
	}
	return nullptr;
}

/** The function's name with the place in its file, from which tools find the line. */
void DescribeFrame(uintptr_t address, char *text, size_t size)
{
	Dl_info info;
	if (dladdr(reinterpret_cast<void *>(address), &info) == 0) {
		std::snprintf(text, size, "%p", reinterpret_cast<void *>(address));
		return;
	}

	static Dl_info program;
	static const bool knows_program = dladdr(reinterpret_cast<void *>(&DescribeFrame), &program) != 0;
	const uintptr_t start = reinterpret_cast<uintptr_t>(info.dli_fbase);
	const char *name = nullptr;
	if (knows_program && program.dli_fbase == info.dli_fbase) name = FindOwnFunction(address, start);
	if (name == nullptr) name = info.dli_sname != nullptr ? info.dli_sname : "?";

	const char *slash = std::strrchr(info.dli_fname, '/');
	const char *file = slash != nullptr ? slash + 1 : info.dli_fname;
	char *readable = abi::__cxa_demangle(name, nullptr, nullptr, nullptr);
	std::snprintf(text, size, "%s (%s+0x%zx)", readable != nullptr ? readable : name, file, address - start);
	std::free(readable);
}

struct Walk {
	const std::function<void(const char *)> &proc;
	int frames = 0;
};

_Unwind_Reason_Code VisitFrame(_Unwind_Context *context, void *data)
{
	constexpr int MAX_FRAMES = 64;
	Walk &walk = *static_cast<Walk *>(data);

	/* A caller's address is that behind its call, which may belong to the next function. */
	int interrupted = 0;
	uintptr_t address = _Unwind_GetIPInfo(context, &interrupted);
	if (address == 0) return _URC_END_OF_STACK;
	if (interrupted == 0) address--;

	char text[512];
	DescribeFrame(address, text, sizeof(text));
	walk.proc(text);
	return ++walk.frames < MAX_FRAMES ? _URC_NO_REASON : _URC_END_OF_STACK;
}

} // namespace

/** The first walk may load a library, which is too late in a crash. */
void PrepareStacktrace()
{
	_Unwind_Backtrace([](_Unwind_Context *, void *) { return _URC_END_OF_STACK; }, nullptr);
}

bool ForEachStackFrame(const std::function<void(const char *)> &proc)
{
	Walk walk{proc};
	_Unwind_Backtrace(&VisitFrame, &walk);
	return walk.frames > 0;
}

#else

void PrepareStacktrace() {}
bool ForEachStackFrame(const std::function<void(const char *)> &) { return false; }

#endif
