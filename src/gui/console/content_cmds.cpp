/*
 * Turns the words of a `content` line into calls of the one shared `_network_content_client`. The
 * second word chooses the action, and a third one narrows it to a type or to one item. The command
 * returns without waiting for the server; what happens on the connection later reaches the player
 * through a callback that prints it. Listing and selecting work on the infos that the client has
 * at that moment, so `update` has to come first.
 */
#include "gui/console/content_cmds.h"

#include <optional>

#include "base/string_func.h"
#include "network/connection_string.h"
#include "network/content.h"

using Words = std::span<const std::string>;

namespace {

struct TypeWords {
	const char *name;
	const char *keyword; ///< for `content update`
};
// Indexed by `type - CONTENT_BASE_GRAPHICS`, so the rows must keep the order of ContentType. The
// last two have no keyword, because the search in `StringToContentType` ends before them.
constexpr TypeWords _types[] = {
	{"Base graphics", "base"},
	{"NewGRF", "newgrf"},
	{"AI", "ai"},
	{"AI library", "ailib"},
	{"Scenario", "scenario"},
	{"Heightmap", "heightmap"},
	{"Base sound", ""},
	{"Base music", ""},
};

struct StateWords {
	const char *name;
	ConsoleColour colour;
};
// Indexed directly by the state of a ContentInfo; a new state needs its row at the same place.
constexpr StateWords _states[] = {
	{"Not selected", CC_COMMAND},
	{"Selected", CC_INFO},
	{"Dep Selected", CC_INFO},
	{"Installed", CC_WHITE},
	{"Unknown", CC_ERROR},
};

/** Any other word means all of them. */
ContentType StringToContentType(const std::string &word)
{
	// Walks the types in step with the rows: "ai" stops at the third row and gives
	// CONTENT_BASE_GRAPHICS + 2. Without a match the loop ends at CONTENT_BASE_SOUNDS, which
	// stands for "not found" below.
	int type = CONTENT_BASE_GRAPHICS;
	while (type < CONTENT_BASE_SOUNDS && !StrEqualsIgnoreCase(word, _types[type - CONTENT_BASE_GRAPHICS].keyword))
		type++;
	return type < CONTENT_BASE_SOUNDS ? static_cast<ContentType>(type) : CONTENT_ALL_TYPES;
}

class ConsoleContentCallback : public ContentCallback {
public:
	void OnConnect(bool success) override
	{
		IConsolePrintF(CC_DEFAULT, "Content server connection %s", success ? "established" : "failed");
	}
	void OnDisconnect(bool) override { IConsolePrint(CC_DEFAULT, "Content server connection closed"); }
	void OnDownloadComplete(ContentID id) override { IConsolePrintF(CC_DEFAULT, "Completed download of %d", id); }
	void OnDownloadEnd(bool success) override
	{
		// Success needs no line here, as `OnDownloadComplete` reports the finished items.
		if (!success) IConsoleError("The download failed; what is missing is still selected.");
	}
};

void ListContent()
{
	IConsolePrint(CC_WHITE, "id, type, state, name");
	for (const ContentInfo &ci : _network_content_client.Infos()) {
		const StateWords &state = _states[ci.state];
		IConsolePrintF(state.colour, "%d, %s, %s, %s", ci.id, _types[ci.type - CONTENT_BASE_GRAPHICS].name, state.name,
			ci.name.c_str());
	}
}

/** Selects something, or the contrary. */
bool ChooseContent(Words argv, bool select)
{
	// Must come before argv[2] is read. Returning false makes the console show the help after the
	// error.
	if (argv.size() < 3) {
		IConsoleError("You must enter the id.");
		return false;
	}
	ClientNetworkContentSocketHandler &client = _network_content_client;
	if (StrEqualsIgnoreCase(argv[2], "all")) {
		select ? client.SelectAll() : client.UnselectAll();
	} else if (const std::optional<ContentID> id = ParseDecimal(argv[2])) {
		select ? client.Select(*id) : client.Unselect(*id);
	}
	return true;
}

} // namespace

bool ConContent(Words argv)
{
	// Static, because the client is given its address and reports to it after this call has ended.
	static ConsoleContentCallback callback;
	_network_content_client.AddCallback(&callback);

	if (argv.size() < 2) {
		return Help("Query, select and download content. Usage: 'content update|upgrade|select [all|id]|unselect "
					"[all|id]|state|download'",
			"  update: get a new list of downloadable content; must be run first",
			"  upgrade: select all items that are upgrades",
			"  select: select a specific item given by its id or 'all' to select all",
			"  unselect: unselect a specific item given by its id or 'all' to unselect all",
			"  state: show the download/select state of all downloadable content",
			"  download: download all content you've selected");
	}
	const auto is = [&argv](const char *word) { return StrEqualsIgnoreCase(argv[1], word); };
	if (is("update")) {
		_network_content_client.RequestContentList(argv.size() > 2 ? StringToContentType(argv[2]) : CONTENT_ALL_TYPES);
	} else if (is("upgrade")) {
		_network_content_client.SelectUpgrade();
	} else if (is("select") || is("unselect")) {
		return ChooseContent(argv, is("select"));
	} else if (is("state")) {
		ListContent();
	} else if (is("download")) {
		const ContentDownload download = _network_content_client.DownloadSelectedContent();
		IConsolePrintF(CC_DEFAULT, "Downloading %d file(s) (%llu bytes)", download.files,
			static_cast<unsigned long long>(download.bytes));
	} else {
		return false;
	}
	return true;
}
