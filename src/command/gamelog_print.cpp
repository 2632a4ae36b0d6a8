/**
 * The log of a game as people read it. The wording stays: reports of all versions are searched for the same lines.
 */
#include <algorithm>
#include <cstdlib>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "command/gamelog.h"

namespace {

// Turns the log into lines of text and hands them one by one to a function of the caller.
// `GamelogPrint` writes a heading for each action and below it a line for each change, made by the
// `Describe` that fits the change's type. `GamelogPrintDebug` sends the same lines to the debug
// output. The texts here are indexed by action type, so their order must follow the enum.
constexpr const char *la_text[GLAT_END] = {
	"new game started",
	"game loaded",
	"GRF config changed",
	"cheat was used",
	"settings changed",
	"GRF bug triggered",
	"emergency savegame",
};

/** The name of an add-on's file, when it is installed. */
std::string FileNamePart(uint32_t grfid)
{
	const GRFConfig *config = FindGRFConfig(grfid);
	return config == nullptr ? "" : ", filename: " + config->filename;
}

std::string GRFInfo(const GRFIdentifier &ident)
{
	// The bytes of the ID are swapped for printing, here as in the other lines: a stored
	// 0x01020304 reads 04030201.
	return str_fmt("GRF ID %08X, checksum %s", ByteSwap(ident.grfid), md5sumToString(ident.md5sum).c_str()) +
		   FileNamePart(ident.grfid);
}

std::string Describe(const LoggedMode &change)
{
	return str_fmt("New game mode: %u landscape: %u", change.mode, change.landscape);
}

std::string Describe(const LoggedRevision &change)
{
	constexpr const char *MODIFIED[] = {"not ", "maybe ", ""};
	// Stops at the first 0, or at the end of the array if there is none, so it never reads past
	// the 15 characters.
	const std::string text(change.text.begin(), std::ranges::find(change.text, '\0'));
	// Values above 2 are read as 2, which keeps the index inside the three words.
	return str_fmt("Revision text changed to %s, savegame version %u, %smodified, _quarvex_newgrf_version = 0x%08x",
		text.c_str(), change.savegame_version, MODIFIED[std::min<uint8_t>(change.modified, 2)], change.newgrf);
}

std::string Describe(const LoggedOldVersion &change)
{
	const uint32_t v = change.version;
	switch (change.type) {
		case SGT_KZO: return "Conversion from KZO savegame";
		case SGT_KZOP1:
		case SGT_KZOP2: {
			std::string text =
				str_fmt("Conversion from KZOP savegame, %s format", change.type == SGT_KZOP1 ? "old" : "new");
			if (v != 0)
				text += str_fmt(", KZOP version %u.%u.%u.%u", v >> 24, GB(v, 20, 4), GB(v, 16, 4), GB(v, 0, 16));
			return text;
		}
		case SGT_QVXD:
			// The low 8 bits are the second number: 0x1203 gives "18, 3".
			return str_fmt("Conversion from QVXD savegame without gamelog: version %u, %u", GB(v, 8, 16), GB(v, 0, 8));
		case SGT_KZQ: return "Conversion from KZQ savegame";
		default: return str_fmt("Conversion from savegame of unknown type %u", change.type);
	}
}

std::string Describe(const LoggedSetting &change)
{
	return "Setting changed: " + change.name + str_fmt(" : %d -> %d", change.old_value, change.new_value);
}

std::string Describe(const LoggedGRFAdd &change) { return "Added NewGRF: " + GRFInfo(change.ident); }
std::string Describe(const LoggedGRFCompatible &change) { return "Compatible NewGRF loaded: " + GRFInfo(change.ident); }

std::string Describe(const LoggedGRFRemove &change)
{
	return str_fmt("Removed NewGRF: %08X", ByteSwap(change.grfid)) + FileNamePart(change.grfid);
}

std::string Describe(const LoggedGRFParameters &change)
{
	return str_fmt("GRF parameter changed: %08X", ByteSwap(change.grfid)) + FileNamePart(change.grfid);
}

std::string Describe(const LoggedGRFMove &change)
{
	const bool up = change.offset < 0;
	return str_fmt("GRF order changed: %08X moved %lld places %s", ByteSwap(change.grfid),
			   std::abs(static_cast<long long>(change.offset)), up ? "up" : "down") +
		   FileNamePart(change.grfid);
}

std::string Describe(const LoggedGRFBug &change)
{
	return str_fmt("Rail vehicle changes length outside a depot: GRF ID %08X, internal ID 0x%llX",
			   ByteSwap(change.grfid), static_cast<unsigned long long>(change.data)) +
		   FileNamePart(change.grfid);
}

// The heading of the action says it all, but `std::visit` needs an answer for every alternative.
std::string Describe(const LoggedEmergency &) { return ""; }

} // namespace

void GamelogPrint(const GamelogPrintProc &proc)
{
	constexpr size_t MAX_LINE_LENGTH = 1023;

	proc("---- gamelog start ----");
	for (const LoggedAction &action : _gamelog_action) {
		// The check keeps a type without a text, such as GLAT_NONE, from reading past the table.
		proc(str_fmt("Tick %u: %s", action.tick, action.type < GLAT_END ? la_text[action.type] : "unknown"));
		for (const LoggedChange &change : action.changes) {
			// An alternative added to `LoggedChange` needs its own `Describe`, or this doesn't
			// compile.
			std::string line = "     " + std::visit([](const auto &c) { return Describe(c); }, change);
			// The five blanks in front count towards the limit.
			if (line.size() > MAX_LINE_LENGTH) line.resize(MAX_LINE_LENGTH);
			proc(line);
		}
	}
	proc("---- gamelog end ----");
}

void GamelogPrintDebug(int level)
{
	// Level 0 prints whatever the debug level is. With 5, as at the end of an action, a debug
	// level of 4 prints nothing.
	if (_debug_gamelog_level < level && level != 0) return;
	// The line goes in as an argument, not as the format, since names in it may contain percent
	// signs.
	GamelogPrint([](const std::string &line) { debug("gamelog", "%s", line.c_str()); });
}
