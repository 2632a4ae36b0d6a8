/**
 * Writes the page for those who write scripts.
 *
 * usage: script_page FOLDER_OF_HEADERS PAGE
 */
#include <fstream>
#include <iostream>

#include "script_page/reader.h"

namespace {

constexpr const char *INTRODUCTION = R"(# What scripts can do

These are the classes that the script of a computer player finds, with all that they can tell and do. An action that
the game carries out makes the script wait until it is done. One that fails gives back `false`, or a number that
stands for nothing, and `AIError` tells why.

## A script's files

A script is a folder in `ai/`. Its file `info.nut` says who it is, and which class plays:

```
class Info extends AIInfo {
	function GetAuthor() { return "Me" }
	function GetName() { return "Buses" }
	function GetShortName() { return "BUSS" }
	function GetDescription() { return "Buses from town to town" }
	function GetVersion() { return 1 }
	function GetDate() { return "2027-01-01" }
	function CreateInstance() { return "Buses" }
}
RegisterAI(Info())
```

Its file `main.nut` has that class. `Start` runs the company for as long as the game lasts. What `Save` gives back is
saved with the game, and comes to `Load` before `Start` when the game is loaded:

```
class Buses extends AIController {
	tried = {}
	function Save() { return {tried = this.tried} }
	function Load(version, data) { this.tried = data.tried }
	function Start() { while (true) this.Sleep(100) }
}
```

`Save` gives back a table of integers, texts of at most 253 bytes, `true`, `false`, `null`, arrays and tables, at most 25
deep. `true` comes back as 1, and `false` as 0. `require("other.nut")` runs another file of the script's folder.

## What players can set

An `info.nut` can offer settings, which stand in the window "AI parameters". `AIController.GetSetting("buses")` tells
what the player has chosen:

```
	function GetSettings() {
		AddSetting({name = "buses", description = "How many buses a line has at most", min_value = 1, max_value = 30,
			easy_value = 5, medium_value = 10, hard_value = 20, custom_value = 10, flags = AICONFIG_INGAME})
		AddLabels("buses", {_1 = "only one", _30 = "as many as it needs"})
		AddSetting({name = "trams", description = "Whether there are trams, too",
			easy_value = 0, medium_value = 0, hard_value = 1, custom_value = 1, flags = AICONFIG_BOOLEAN})
	}
```

Each level of difficulty has its own value. At the level "custom" the player decides, before the game or, with the flag
`AICONFIG_INGAME`, also later. `step_size` is how far a click on an arrow goes, and `random_deviation` how far each game
may differ from the player's choice. With `AICONFIG_RANDOM`, chance decides when the script is chosen during a game.

These may stand in an `info.nut`, too:

- `function GetURL()`: where players can tell of mistakes. They read it when the script fails.
- `function MinVersionToLoad()`: the oldest version of the script whose saved data `Load` understands.
- `function UseAsRandomAI()`: `false` for a script that only plays when somebody has chosen it.
- `function GetAPIVersion()`: the version of the game for which it was written, "0.7" or "1.0".

## Libraries

What several scripts use can be a library: a folder in `ai/library/` with a `main.nut`, and a `library.nut` that is
like an `info.nut`, but extends `AILibrary`, has `GetCategory`, too, and ends with `RegisterLibrary`.
`import("route.Roads", "Roads", 1)` at the beginning of a `main.nut` takes the class from version 1 of the library
"Roads" in the category "route". Make an object of it before you call its functions, `local roads = Roads()`: in a
function called by the class's name, `this` is the caller.
)";

void WriteClass(std::ostream &out, const ScriptClassPage &page, bool has_parent)
{
	out << "\n## " << page.name << "\n\n" << page.comment << '\n';
	if (has_parent) out << "\nIt has all that [" << page.parent << "](#" << page.parent << ") has, too.\n";
	if (!page.methods.empty()) out << '\n';
	for (const ScriptEntry &method : page.methods) {
		out << "- `" << method.form << '`' << (method.comment.empty() ? "" : "  \n  " + method.comment) << '\n';
	}
	if (page.constants.empty()) return;
	out << "\n| constant | meaning |\n|---|---|\n";
	for (const ScriptEntry &constant : page.constants) {
		out << "| `" << constant.name << "` | " << constant.comment << " |\n";
	}
}

} // namespace

int main(int argc, char **argv)
{
	if (argc != 3) {
		std::cerr << "usage: script_page FOLDER_OF_HEADERS PAGE\n";
		return 1;
	}
	const std::vector<ScriptClassPage> classes = ReadScriptClasses(argv[1]);
	std::ofstream out(argv[2]);
	out << INTRODUCTION;
	for (const ScriptClassPage &page : classes) {
		bool has_parent = false;
		for (const ScriptClassPage &other : classes) has_parent |= other.name == page.parent;
		WriteClass(out, page, has_parent);
	}
	out.close();
	if (!out) std::cerr << argv[2] << " can't be written\n";
	return out ? 0 : 1;
}
