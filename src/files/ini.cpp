/**
 * Reading and writing text files of groups, keys and values.
 */
#include "files/ini.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "base/log.h"
#include "files/fileio.h"

namespace {

// Turns text into groups of items and back, keeping comments and blank lines in place.
// LoadFromDisk() hands the whole text to Parse(), which trims each line, gives items to
// ParseItem() and attaches the comment lines to the group or item that follows them. Format() puts
// these together again for SaveToDisk(). ParseItem() and FormatItem() must be changed together:
// whatever the first would misread, the second has to quote or refuse.
std::string_view Trim(std::string_view text)
{
	text = text.substr(0, text.find_last_not_of(" \t\r\n") + 1);
	return text.substr(std::min(text.find_first_not_of(" \t"), text.size()));
}

// The line must be trimmed and not empty, which Parse() sees to.
IniItem ParseItem(std::string_view line)
{
	IniItem item;
	if (line[0] == '"') {
		line.remove_prefix(1);
		// Without a closing quote the whole rest is the name.
		const size_t end = std::min(line.find('"'), line.size());
		item.name = line.substr(0, end);
		line.remove_prefix(std::min(end + 1, line.size()));
	} else {
		const size_t end = std::min(line.find_first_of(" \t="), line.size());
		item.name = line.substr(0, end);
		line.remove_prefix(end);
	}

	// All blanks and '=' signs in a row are skipped, so a value that begins with one of them needs
	// quotes.
	line.remove_prefix(std::min(line.find_first_not_of(" \t="), line.size()));
	if (line.starts_with('"')) {
		item.quoted = true;
		line.remove_prefix(1);
	}
	// A quote at the end goes even if none stood at the beginning; those inside the value stay.
	if (line.ends_with('"')) line.remove_suffix(1);
	// `a =` has no value, whereas `a = ""` has an empty one.
	if (item.quoted || !line.empty()) item.value = line;
	return item;
}

bool HoldsLineBreak(std::string_view text) { return text.find_first_of("\r\n") != std::string_view::npos; }

/** The line of an item, or nothing when it could not be read back. */
std::optional<std::string> FormatItem(const IniItem &item)
{
	const std::string &name = item.name;
	// Unquoted, such a name would end too early or its line would be taken for a comment, a group
	// or a quoted name.
	const bool quote_name = name.empty() || name.find_first_of(" \t=") != std::string::npos ||
							std::string_view("#;[\"").find(name[0]) != std::string_view::npos;
	// A quoted name ends at the next quote, so it can't contain one.
	if ((quote_name && name.find('"') != std::string::npos) || HoldsLineBreak(name)) return std::nullopt;

	std::string line = quote_name ? '"' + name + '"' : name;
	line += " = ";
	if (!item.value.has_value()) return line;

	const std::string &value = *item.value;
	if (HoldsLineBreak(value)) return std::nullopt;
	// Quotes protect what reading would strip from the ends. The value "x" with its own quotes is
	// written as ""x"" and loses just the outer pair when read.
	const bool quote_value = item.quoted || value.empty() ||
							 std::string_view(" \t=\"").find(value.front()) != std::string_view::npos ||
							 std::string_view(" \t\"").find(value.back()) != std::string_view::npos;
	return line + (quote_value ? '"' + value + '"' : value);
}

} // namespace

// Parse() keeps repeated keys as separate items; the first one is found here.
IniItem *IniGroup::GetItem(std::string_view name, bool create)
{
	for (IniItem &item : this->items) {
		if (item.name == name) return &item;
	}
	if (!create) return nullptr;
	this->items.push_back({.name = std::string(name)});
	return &this->items.back();
}

IniGroup &IniFile::GetGroup(std::string_view name)
{
	for (IniGroup &group : this->groups) {
		if (group.name == name) return group;
	}
	// The comment puts an empty line before the new group in the file.
	this->groups.push_back({.name = std::string(name), .comment = "\n"});
	return this->groups.back();
}

void IniFile::RemoveGroup(std::string_view name)
{
	this->groups.remove_if([name](const IniGroup &group) { return group.name == name; });
}

bool IniFile::LoadFromDisk(const std::string &filename, Subdirectory subdir)
{
	size_t size = 0;
	FileHandle file;
	if (subdir == NO_DIRECTORY) {
		file.reset(std::fopen(filename.c_str(), "rb"));
		// A missing file counts as an empty one; any other failure is reported, so that the caller
		// can tell them apart.
		if (file == nullptr) return errno == ENOENT;
		// The length isn't known here, so reading goes on until nothing more comes.
		size = SIZE_MAX;
	} else {
		file = FioFOpenFile(filename, "rb", subdir, &size);
		if (file == nullptr) return true;
	}

	/* A file in an archive ends before the archive does. */
	std::string text;
	char buffer[4096];
	while (text.size() < size) {
		// With a size of 5000 this reads 4096 bytes, then at most 904, and never what follows in
		// the archive.
		const size_t read = std::fread(buffer, 1, std::min(sizeof(buffer), size - text.size()), file.get());
		if (read == 0) break;
		text.append(buffer, read);
	}
	// Checked before parsing, so that half a file changes nothing.
	if (std::ferror(file.get()) != 0) return false;

	this->Parse(text);
	return true;
}

// Adds to the groups that are already there.
void IniFile::Parse(std::string_view text)
{
	constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF"; // some editors begin every file with it
	if (text.starts_with(BYTE_ORDER_MARK)) text.remove_prefix(BYTE_ORDER_MARK.size());

	std::string pending; // comment lines that belong to what follows
	IniGroup *group = nullptr;
	while (!text.empty()) {
		const size_t end = std::min(text.find('\n'), text.size());
		const std::string_view line = Trim(text.substr(0, end));
		text.remove_prefix(std::min(end + 1, text.size()));

		if (line.empty() || line[0] == '#' || line[0] == ';') {
			pending.append(line) += '\n';
		} else if (line[0] == '[') {
			const bool closed = line.ends_with(']');
			if (!closed) ShowInfoF("ini: invalid group name '%s'", std::string(line).c_str());
			// `closed` counts as 1 or 0: "[a]" and "[a" both give the name "a".
			this->groups.push_back(
				{.name = std::string(line.substr(1, line.size() - 1 - closed)), .comment = std::move(pending)});
			// A string that was moved from may still hold something.
			pending.clear();
			group = &this->groups.back();
		} else if (group == nullptr) {
			// The line is dropped, but comments before it stay pending for the next group.
			ShowInfoF("ini: '%s' outside of group", std::string(line).c_str());
		} else {
			group->items.push_back(ParseItem(line));
			group->items.back().comment = std::move(pending);
			pending.clear();
		}
	}
	this->comment += pending;
}

std::string IniFile::Format() const
{
	std::string text;
	for (const IniGroup &group : this->groups) {
		// Read back, the rest of such a name would become lines of its own.
		if (HoldsLineBreak(group.name)) {
			ShowInfoF("ini: a group whose name has several lines is not saved");
			continue;
		}
		text += group.comment + '[' + group.name + "]\n";
		for (const IniItem &item : group.items) {
			// An item that is refused takes its comment with it.
			if (const std::optional<std::string> line = FormatItem(item)) {
				text += item.comment + *line + '\n';
			} else {
				ShowInfoF("ini: '%s' of group '%s' cannot be written and is not saved", item.name.c_str(),
					group.name.c_str());
			}
		}
	}
	return text + this->comment;
}

bool IniFile::SaveToDisk(const std::string &filename) const
{
	if (FioReplaceFile(filename, this->Format())) return true;
	ShowInfoF("Cannot write '%s': %s. The old file is kept", filename.c_str(), std::strerror(errno));
	return false;
}
