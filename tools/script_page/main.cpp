/**
 * Writes the page for those who write scripts.
 *
 * usage: script_page FOLDER_OF_HEADERS PAGE
 */
#include <fstream>
#include <iostream>

#include "script_page/reader.h"

namespace {

constexpr const char *INTRODUCTION =
	"# What scripts can do\n\n"
	"These are the classes that the script of a computer player finds, with all that they can tell and do. An action "
	"that the game carries out makes the script wait until it is done. One that fails gives back `false`, or a number "
	"that stands for nothing, and `AIError` tells why.\n";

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
