/**
 * The console's commands, its log file, and how lines are carried out.
 *
 * Invariant: what a line starts ends with it. Aliases and scripts run lines in lines; when they call each other without
 * an end, all of them stop at a certain depth.
 */
#include "gui/console/console_internal.h"

#include <cstdarg>
#include <vector>

#include "base/os.h"
#include "base/string_func.h"
#include "files/fileio.h"
#include "gui/console/command_line.h"
#include "network/network_func.h"
#include "settings/client_settings.h"

// Both maps take a `string_view` for a lookup without building a string. Their entries stay where
// they are when others are added, so the pointers from `IConsoleCmdGet` and `IConsoleAliasGet`
// outlast later registrations, until `IConsoleFree` clears the maps.
std::map<std::string, IConsoleCmd, std::less<>> _iconsole_cmds;
std::map<std::string, IConsoleAlias, std::less<>> _iconsole_aliases;
// While a client is set here, `IConsolePrint` sends its lines to that client alone: they reach
// neither the log file nor the local console.
ClientID _redirect_console_to_client = INVALID_CLIENT_ID;

static FileHandle _iconsole_output_file;

void IConsoleInit()
{
	_iconsole_output_file.reset();
	_redirect_console_to_client = INVALID_CLIENT_ID;
	IConsoleGUIInit();
	IConsoleStdLibRegister();
}

void IConsoleFree()
{
	// Comes before the GUI is freed, because closing the log prints a last line.
	CloseConsoleLogIfActive();
	IConsoleGUIFree();
	_iconsole_cmds.clear();
	_iconsole_aliases.clear();
}

/* The log file. */

bool OpenConsoleLog(const std::string &path)
{
	// Opens for appending, so earlier contents stay. If that fails, the handle is empty and a log
	// that was open before is closed as well.
	_iconsole_output_file.reset(std::fopen(path.c_str(), "ab"));
	return _iconsole_output_file != nullptr;
}

bool CloseConsoleLogIfActive()
{
	if (_iconsole_output_file == nullptr) return false;
	// Printed while the file is still open, so that the log itself ends with this line.
	IConsolePrint(CC_DEFAULT, "file output complete");
	_iconsole_output_file.reset();
	return true;
}

static void IConsoleWriteToLogFile(const std::string &text)
{
	if (_iconsole_output_file == nullptr) return;
	const std::string line = GetLogPrefix() + text + "\n";
	if (std::fwrite(line.data(), line.size(), 1, _iconsole_output_file.get()) == 1) return;
	// Must be reset before the message is printed: `IConsolePrint` comes back to this function,
	// and only the empty handle keeps it from failing again and again.
	_iconsole_output_file.reset();
	IConsolePrint(CC_DEFAULT, "cannot write to log file");
}

/* Printing. */

void IConsolePrint(ConsoleColour colour, const std::string &text)
{
	std::string line = str_validate(str_strip_colours(text));
	if (_redirect_console_to_client != INVALID_CLIENT_ID) {
		NetworkServerSendRcon(_redirect_console_to_client, colour, line);
		return;
	}

	if (_network_dedicated) {
		std::printf("%s%s\n", GetLogPrefix().c_str(), ForTerminal(line).c_str());
		std::fflush(stdout);
	}
	IConsoleWriteToLogFile(line);
	if (!_network_dedicated) IConsoleGUIPrint(colour, std::move(line));
}

void IConsolePrintF(ConsoleColour colour, const char *format, ...)
{
	// Longer output is cut to 2047 characters and the closing zero.
	char text[2048];
	va_list arguments;
	va_start(arguments, format);
	std::vsnprintf(text, sizeof(text), format, arguments);
	va_end(arguments);
	IConsolePrint(colour, text);
}

void IConsoleError(const std::string &text) { IConsolePrint(CC_ERROR, "ERROR: " + text); }

void IConsoleWarning(const std::string &text)
{
	if (_settings_client.gui.developer > 0) IConsolePrint(CC_WARNING, "WARNING: " + text);
}

void IConsoleDebug(const char *category, const std::string &text)
{
	if (_settings_client.gui.developer > 1) IConsolePrint(CC_DEBUG, std::string("dbg: [") + category + "] " + text);
}

/* Commands and aliases. */

void IConsoleCmdRegister(const std::string &name, const IConsoleCmd &command)
{
	// The first entry with a name stays; a second one changes nothing and is reported.
	if (_iconsole_cmds.try_emplace(name, command).second) return;
	IConsoleError("a command with this name already exists; insertion aborted");
}

void IConsoleAliasRegister(const std::string &name, const std::string &cmdline)
{
	if (_iconsole_aliases.try_emplace(name, IConsoleAlias{cmdline}).second) return;
	IConsoleError("an alias with this name already exists; insertion aborted");
}

const IConsoleCmd *IConsoleCmdGet(std::string_view name)
{
	const auto found = _iconsole_cmds.find(name);
	return found == _iconsole_cmds.end() ? nullptr : &found->second;
}

IConsoleAlias *IConsoleAliasGet(std::string_view name)
{
	const auto found = _iconsole_aliases.find(name);
	return found == _iconsole_aliases.end() ? nullptr : &found->second;
}

/* Lines. */

namespace {

constexpr int MAX_DEPTH = 20;
int _depth;
// Set when the depth is exceeded. It stays set while the nested lines return, so that no alias on
// the way out starts its next line, and is cleared when the outermost line ends.
bool _giving_up;

/** A line that is being carried out. */
class RunningLine {
public:
	RunningLine() { _depth++; }
	~RunningLine()
	{
		if (--_depth == 0) _giving_up = false;
	}
	RunningLine(const RunningLine &) = delete;
	RunningLine &operator=(const RunningLine &) = delete;
};

void RunCommand(const IConsoleCmd &command, std::span<const std::string> argv)
{
	// A hook that refuses has printed its reason, so no usage text follows. A command that returns
	// false is called once more without words, which is how it is asked for its usage.
	if (command.hook != nullptr && !command.hook()) return;
	if (!command.proc(argv)) command.proc({});
}

void RunAlias(const std::string &name, const std::string &cmdline, std::span<const std::string> arguments)
{
	DEBUG(console, 6, "Requested command is an alias; parsing...");
	const std::optional<std::vector<std::string>> lines = ExpandAlias(cmdline, arguments);
	if (!lines.has_value()) {
		IConsoleError("too many or wrong amount of parameters passed to alias, aborting");
		IConsolePrint(CC_WARNING, "Usage of alias '" + name + "': " + HidePasswordsOfAlias(cmdline));
		return;
	}
	for (const std::string &line : *lines) {
		// Checked before each line, since the one before may have run too deep.
		if (_giving_up) return;
		IConsoleCmdExec(line);
	}
}

bool HoldsControlCharacters(const std::string &line)
{
	for (const char c : line) {
		// The cast matters where `char` is signed: bytes of UTF-8 text above 127 would be negative
		// there and pass for control characters.
		if (static_cast<unsigned char>(c) < ' ') return true;
	}
	return false;
}

} // namespace

bool IsConsoleGivingUp() { return _giving_up; }

void IConsoleCmdExec(const std::string &line)
{
	if (line.starts_with('#')) return;
	if (HoldsControlCharacters(line)) {
		IConsoleError("command contains malformed characters, aborting");
		IConsolePrint(CC_ERROR, "ERROR: command was: '" + HidePasswords(line) + "'");
		return;
	}

	// Lives until the function returns, so every way out below lowers the depth again. The line
	// itself is counted before the check: lines at depth 1 to 20 run, and the one at 21 gives up.
	const RunningLine running;
	if (_depth > MAX_DEPTH) {
		_giving_up = true;
		IConsoleError("aliases or scripts call each other without an end, aborting");
		return;
	}

	DEBUG(console, 4, "Executing cmdline: '%s'", HidePasswords(line).c_str());
	std::vector<std::string> argv;
	for (TypedWord &word : SplitCommandLine(line)) argv.push_back(std::move(word.text));
	if (argv.empty()) return;
	if (_debug_console_level >= 8) {
		int number = 0;
		// Split anew from the hidden text and not taken from `argv`, which holds passwords as they
		// were typed.
		for (const TypedWord &word : SplitCommandLine(HidePasswords(line))) {
			DEBUG(console, 8, "Token %d is: '%s'", number++, word.text.c_str());
		}
	}

	// A command wins over an alias of the same name.
	if (const IConsoleCmd *command = IConsoleCmdGet(argv[0])) {
		RunCommand(*command, argv);
	} else if (const IConsoleAlias *alias = IConsoleAliasGet(argv[0])) {
		RunAlias(argv[0], std::string(alias->cmdline), std::span(argv).subspan(1)); // it may redefine itself
	} else {
		IConsoleError("command not found");
	}
}
