/**
 * The console's commands for scripts, which are files with a command on each line, and for the log of what it prints.
 */
#include "gui/console/script_cmds.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "files/fileio.h"
#include "gui/console/file_cmds.h"

namespace {

bool _script_running; ///< one for all scripts: the end of one also ends the one that has called it

void RunScript(FILE *script)
{
	constexpr int LINE_SIZE = 1024;
	char buffer[LINE_SIZE];
	while (_script_running && std::fgets(buffer, LINE_SIZE, script) != nullptr) {
		std::string line = buffer;
		line.resize(std::min(line.find_first_of("\r\n"), line.size()));
		IConsoleCmdExec(line);
		if (IsConsoleGivingUp()) break;
	}
	if (std::ferror(script) != 0) IConsoleError("Encountered errror while trying to read from script file");
}

} // namespace

bool ConExec(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Execute a local script file. Usage: 'exec <script> <?>'");
	if (argv.size() < 2) return false;

	/* Never one in an archive: what was downloaded gives no orders. */
	const bool may_read = !argv[1].empty() && IsBelow(argv[1]);
	const std::optional<std::string> path = may_read ? FioFindOrders(argv[1]) : std::nullopt;
	const FileHandle script = path.has_value() ? FioFOpenFile(*path, "r", NO_DIRECTORY) : nullptr;
	if (script == nullptr) {
		const bool quiet = argv.size() > 2 && std::atoi(argv[2].c_str()) == 0;
		if (!quiet) IConsoleError("script file not found");
		return true;
	}
	_script_running = true;
	RunScript(script.get());
	_script_running = false;
	return true;
}

bool ConReturn(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Stop executing a running script. Usage: 'return'");
	_script_running = false;
	return true;
}

bool ConScript(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("Start or stop logging console output to a file. Usage: 'script <filename>'",
			"If filename is omitted, a running log is stopped if it is active");
	}
	if (CloseConsoleLogIfActive()) return true;
	if (argv.size() < 2) return false;
	if (!IsPlainFileName(argv[1])) {
		IConsoleError("could not open file");
		return true;
	}
	IConsolePrint(CC_DEFAULT, "file output started to: " + argv[1]);
	if (!OpenConsoleLog(_personal_dir + argv[1])) IConsoleError("could not open file");
	return true;
}
