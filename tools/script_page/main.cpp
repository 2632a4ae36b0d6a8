/**
 * Writes the page for those who write scripts: what people have written, and then all classes.
 *
 * usage: script_page WRITTEN FOLDER_OF_HEADERS PAGE
 */
#include <fstream>
#include <iostream>

#include "script_page/reader.h"

namespace {

// Writes one class as Markdown. Its parent is linked only if that has a section on the same page,
// since the link leads to the heading there.
void WriteClass(std::ostream &out, const ScriptClassPage &page, bool has_parent)
{
	out << "\n## " << page.name << "\n\n" << page.comment << '\n';
	if (has_parent) out << "\nIt has all that [" << page.parent << "](#" << page.parent << ") has, too.\n";
	if (!page.methods.empty()) out << '\n';
	for (const ScriptEntry &method : page.methods) {
		// Two spaces before the line break put the comment on a line of its own; two after it keep
		// it within the list item.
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
	if (argc != 4) {
		std::cerr << "usage: script_page WRITTEN FOLDER_OF_HEADERS PAGE\n";
		return 1;
	}
	const std::ifstream written(argv[1]);
	if (!written) {
		std::cerr << argv[1] << " can't be read\n";
		return 1;
	}
	// This comes before the page is opened, which empties it: a folder that can't be listed throws
	// here, and the old page stays.
	const std::vector<ScriptClassPage> classes = ReadScriptClasses(argv[2]);
	std::ofstream out(argv[3]);
	out << written.rdbuf();
	for (const ScriptClassPage &page : classes) {
		bool has_parent = false;
		for (const ScriptClassPage &other : classes) has_parent |= other.name == page.parent;
		WriteClass(out, page, has_parent);
	}
	// Closing writes out what is buffered, so that the check below notices a late failure too.
	out.close();
	if (!out) std::cerr << argv[3] << " can't be written\n";
	return out ? 0 : 1;
}
