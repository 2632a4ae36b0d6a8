/*
 * Turns a set into a text of sections and stores it beside the files it lists. Those files must be
 * in the folder already, for each is read and summed while the text grows. One unreadable file
 * ends the work before anything is written, so an older description stays as it was.
 */
#include "description.h"

#include <cstdio>
#include <fstream>
#include <optional>
#include <sstream>

#include "base/md5.h"
#include "record.h"

namespace pack {

namespace {

std::optional<std::string> SumOfFile(const std::string &path)
{
	std::ifstream file(path, std::ios::binary);
	if (!file) return std::nullopt;
	std::ostringstream content;
	content << file.rdbuf();
	Md5 md5;
	md5.Append(content.str().data(), content.str().size());
	std::string hex;
	// Two digits for each byte, the high half first: 0x3A adds "3a".
	for (uint8_t byte : md5.Finish()) {
		for (int digit : {byte >> 4, byte & 15}) hex += "0123456789abcdef"[digit];
	}
	return hex;
}

} // namespace

bool WriteDescription(const SetDescription &set, const std::string &folder, const std::string &file_name)
{
	std::string metadata = "[metadata]\nname = " + set.name + "\nshortname = " + set.short_name +
						   "\nversion = " + std::to_string(set.version) + "\ndescription = " + set.description + "\n";
	if (!set.palette.empty()) metadata += "palette = " + set.palette + "\n";

	std::string files = "\n[files]\n", sums = "\n[md5s]\n", names = "\n[names]\n";
	bool titled = false;
	for (const SetDescription::File &file : set.files) {
		files += file.role + " = " + file.name + "\n";
		// A role without a file keeps its line with an empty value, but there is nothing to sum or
		// to name.
		if (file.name.empty()) continue;
		const std::optional<std::string> sum = SumOfFile(folder + "/" + file.name);
		if (!sum) {
			std::fprintf(stderr, "Cannot read '%s/%s', which '%s' lists\n", folder.c_str(), file.name.c_str(),
				file_name.c_str());
			return false;
		}
		sums += file.name + " = " + *sum + "\n";
		if (file.title.empty()) continue;
		names += file.name + " = " + file.title + "\n";
		titled = true;
	}
	const std::string text =
		metadata + files + sums + (titled ? names : "") + "\n[origin]\ndefault = " + set.origin + "\n";
	if (WriteFile(folder + "/" + file_name, {reinterpret_cast<const uint8_t *>(text.data()), text.size()})) return true;
	std::fprintf(stderr, "Cannot write '%s/%s'\n", folder.c_str(), file_name.c_str());
	return false;
}

} // namespace pack
