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
