/**
 * A plugin for the emulator that counts the instructions of the device's program, and the memory it uses.
 *
 * The program marks the end of a frame by asking for its parent process (see frame_player.cpp). What comes before the
 * first mark is the start. At the end one line tells, separated by spaces: the instructions of the start, those of a
 * frame on average, those of the dearest frame, and the largest memory in kilobytes. Two lists tell the instructions by
 * function, or by library.
 */
#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <map>
#include <numeric>
#include <sstream>
#include <string>
#include <vector>

#include <sys/prctl.h>

/* What the emulator offers; its packages come without a header. */
extern "C" {
struct qemu_plugin_tb;
struct qemu_plugin_insn;
size_t qemu_plugin_tb_n_insns(const qemu_plugin_tb *);
uint64_t qemu_plugin_tb_vaddr(const qemu_plugin_tb *);
qemu_plugin_insn *qemu_plugin_tb_get_insn(const qemu_plugin_tb *, size_t index);
const char *qemu_plugin_insn_symbol(const qemu_plugin_insn *);
void qemu_plugin_register_vcpu_tb_trans_cb(uint64_t id, void (*)(uint64_t id, qemu_plugin_tb *));
void qemu_plugin_register_vcpu_tb_exec_inline(qemu_plugin_tb *, int operation, void *number, uint64_t operand);
void qemu_plugin_register_vcpu_syscall_cb(
	uint64_t id, void (*)(uint64_t id, unsigned cpu, int64_t call, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t,
					 uint64_t, uint64_t, uint64_t));
void qemu_plugin_register_atexit_cb(uint64_t id, void (*)(uint64_t id, void *), void *);

extern int qemu_plugin_version;
int qemu_plugin_install(uint64_t id, const void *machine, int argc, char **argv);
}
constexpr int ADD = 0; ///< the only operation

namespace {

/** The device's numbers of the calls that mark a frame or give memory back. */
enum SystemCall { BRK = 4045, GETPPID = 4064, MUNMAP = 4091, MREMAP = 4167, MADVISE = 4218 };

std::string _output;                           ///< the file of the line; those of the lists follow its name
uint64_t _base;                                ///< the program's address 0
std::map<std::string, uint64_t> _instructions; ///< of each function since the last list
std::vector<uint64_t> _marks;                  ///< instructions since the last list, at each mark
uint64_t _start;
size_t _memory;

/** Calls with each line that the kernel has about the program's own memory, and the file that it belongs to. */
template <class Visitor>
void ForMemoryOfProgram(Visitor visit)
{
	constexpr uint64_t SIZE = uint64_t{1} << 32;
	std::ifstream maps("/proc/self/smaps");
	uint64_t begin = 0, end = 0;
	std::string file;
	for (std::string line; std::getline(maps, line);) {
		char name[256] = "";
		if (std::sscanf(line.c_str(), "%lx-%lx %*s %*s %*s %*s %255s", &begin, &end, name) >= 2) file = name;
		if (begin >= _base && begin < _base + SIZE) visit(begin - _base, end - _base, file, line);
	}
}

/** Memory that has been touched; what is only reserved costs nothing. */
void MeasureMemory()
{
	size_t sum = 0;
	ForMemoryOfProgram([&sum](uint64_t, uint64_t, const std::string &, const std::string &line) {
		size_t kilobytes;
		if (std::sscanf(line.c_str(), "Rss: %zu kB", &kilobytes) == 1) sum += kilobytes;
	});
	_memory = std::max(_memory, sum);
}

/** Functions of libraries have no names here. */
const std::string &NameLibrary(uint64_t address)
{
	static std::map<uint64_t, std::string> pages;
	std::string &name = pages[address >> 12];
	if (name.empty()) {
		ForMemoryOfProgram([&](uint64_t begin, uint64_t end, const std::string &file, const std::string &) {
			if (address >= begin && address < end) name = file.substr(file.rfind('/') + 1);
		});
	}
	return name;
}

uint64_t CountAll()
{
	return std::accumulate(_instructions.begin(), _instructions.end(), uint64_t{0},
		[](uint64_t sum, const auto &function) { return sum + function.second; });
}

void WriteList(const std::string &phase)
{
	std::ofstream list(_output + phase);
	for (auto &[function, count] : _instructions) {
		if (count > 0) list << count << ' ' << function << '\n';
		count = 0;
	}
}

void OnTranslation(uint64_t, qemu_plugin_tb *block)
{
	const char *symbol = qemu_plugin_insn_symbol(qemu_plugin_tb_get_insn(block, 0));
	const bool is_named = symbol != nullptr && *symbol != '\0';
	uint64_t &count = _instructions[is_named ? symbol : NameLibrary(qemu_plugin_tb_vaddr(block))];
	qemu_plugin_register_vcpu_tb_exec_inline(block, ADD, &count, qemu_plugin_tb_n_insns(block));
}

void OnSystemCall(
	uint64_t, unsigned, int64_t call, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t)
{
	if (call == BRK || call == MUNMAP || call == MREMAP || call == MADVISE) MeasureMemory();
	if (call != GETPPID) return;
	if (_marks.empty()) {
		_start = CountAll();
		WriteList(".start");
	}
	_marks.push_back(CountAll());
}

void OnExit(uint64_t, void *)
{
	MeasureMemory();
	WriteList(".frames");
	uint64_t dearest = 0;
	for (size_t i = 1; i < _marks.size(); i++) dearest = std::max(dearest, _marks[i] - _marks[i - 1]);
	const uint64_t average = _marks.size() > 1 ? _marks.back() / (_marks.size() - 1) : 0;
	std::ofstream(_output) << _start << ' ' << average << ' ' << dearest << ' ' << _memory << '\n';
}

} // namespace

int qemu_plugin_version = 1;

/** Arguments: the file for the results, and where the emulator puts the program's address 0. */
int qemu_plugin_install(uint64_t id, const void *, int argc, char **argv)
{
	if (argc != 2) return -1;
	_output = std::string(argv[0]).substr(std::string("output=").size());
	_base = std::stoull(std::string(argv[1]).substr(std::string("base=").size()), nullptr, 0);
	prctl(PR_SET_THP_DISABLE, 1, 0, 0, 0); // the device has small pages only
	qemu_plugin_register_vcpu_tb_trans_cb(id, OnTranslation);
	qemu_plugin_register_vcpu_syscall_cb(id, OnSystemCall);
	qemu_plugin_register_atexit_cb(id, OnExit, nullptr);
	return 0;
}
