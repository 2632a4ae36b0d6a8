/**
 * Every source includes the standard headers of the names that it uses, itself or through headers of ours. What one
 * version of the standard library brings along besides, the next one may not: then the game can't be built there.
 *
 * `standard_names.txt` tells in which headers a name is. Any of them will do; the first is proposed.
 */
#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

#include <gtest/gtest.h>

#include "support/paths.h"

namespace fs = std::filesystem;

namespace {

struct Source {
	std::string code;                    ///< comments and quoted texts are blank
	std::set<std::string> headers;       ///< of the standard library that it includes itself
	std::vector<const Source *> sources; ///< of ours that it includes itself
};

using Sources = std::map<fs::path, Source>;
using Headers = std::vector<std::string>;

std::string Read(const fs::path &file)
{
	std::ifstream in(file);
	return std::string(std::istreambuf_iterator<char>(in), {});
}

bool IsOfWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0 || c == '_'; }

/** The end of the comment or quotation that begins at \a at, or \a at itself if none does. */
size_t EndOfAside(std::string_view code, size_t at)
{
	const std::string_view rest = code.substr(at);
	const char before = at == 0 ? '\n' : code[at - 1];
	if (rest.starts_with("//")) return code.find('\n', at);
	if (rest.starts_with("/*")) return code.find("*/", at) + 2;
	if (rest.starts_with("\"(") && before == 'R') return code.find(")\"", at) + 2;
	if (rest[0] != '"' && (rest[0] != '\'' || IsOfWord(before))) return at;
	size_t end = at + 1;
	while (code[end] != rest[0]) end += code[end] == '\\' ? 2 : 1;
	return end + 1;
}

std::string WithoutAsides(std::string code)
{
	for (size_t at = 0; at < code.size();) {
		const size_t end = std::min(EndOfAside(code, at), code.size());
		std::replace_if(
			code.begin() + at, code.begin() + end, [](char c) { return c != '\n'; }, ' ');
		at = std::max(at + 1, end);
	}
	return code;
}

const fs::path ROOT = SOURCE_DIR;
const fs::path MADE = fs::path(BUILD_DIR) / "generated"; ///< headers that the build writes

/** Finds a header of ours as the compiler does: beside the source, then in the folders that the build names. */
const Source *FindHeader(const Sources &sources, const fs::path &folder, const std::string &name)
{
	for (const fs::path &place :
		{folder, ROOT, ROOT / "src", ROOT / "tests", ROOT / "tools", ROOT / "tools/art", MADE}) {
		const auto found = sources.find((place / name).lexically_normal());
		if (found != sources.end()) return &found->second;
	}
	return nullptr;
}

Sources ReadSources()
{
	Sources sources;
	for (const fs::path &folder : {ROOT / "src", ROOT / "tests", ROOT / "tools", MADE}) {
		for (const fs::directory_entry &entry : fs::recursive_directory_iterator(folder)) {
			const std::string extension = entry.path().extension();
			if (extension == ".cpp" || extension == ".h" || extension == ".inc") sources[entry.path()];
		}
	}
	for (auto &[path, source] : sources) {
		const std::string text = Read(path);
		source.code = WithoutAsides(text);
		std::istringstream lines(text);
		for (std::string line; std::getline(lines, line);) {
			if (!line.starts_with("#include ")) continue;
			const std::string name = line.substr(10, line.find_first_of("\">", 10) - 10);
			if (line[9] == '<') {
				source.headers.insert(name.ends_with(".h") ? "c" + name.substr(0, name.size() - 2) : name);
			} else if (const Source *header = FindHeader(sources, path.parent_path(), name)) {
				source.sources.push_back(header);
			}
		}
	}
	return sources;
}

void AddHeaders(const Source &source, std::set<const Source *> &seen, std::set<std::string> &headers)
{
	if (!seen.insert(&source).second) return;
	headers.insert(source.headers.begin(), source.headers.end());
	for (const Source *other : source.sources) AddHeaders(*other, seen, headers);
}

/** The headers of each name. Names begin with "std::", but for macros and types of C. */
std::map<std::string, Headers> ReadStandardNames()
{
	std::map<std::string, Headers> names;
	std::ifstream in(fs::path(SOURCE_DIR) / "tests/house/standard_names.txt");
	Headers headers;
	std::string space;
	for (std::string line, word; std::getline(in, line);) {
		if (!line.starts_with('\t')) {
			headers.clear();
			space.clear();
		}
		for (std::istringstream words(line); words >> word;) {
			if (word == "std::") {
				space = word;
			} else if (word.starts_with('<')) {
				headers.push_back(word.substr(1, word.size() - 2));
			} else {
				Headers &all = names[space + word];
				all.insert(all.end(), headers.begin(), headers.end());
			}
		}
	}
	return names;
}

/** Words that may be standard names, each with the line where it is used first. */
std::map<std::string, int> WordsIn(std::string_view code)
{
	std::map<std::string, int> words;
	int line = 1;
	for (size_t at = 0; at < code.size(); at++) {
		if (code[at] == '\n') line++;
		if (!IsOfWord(code[at])) continue;
		const std::string_view before = code.substr(0, at), rest = code.substr(at);
		const std::string word(rest.begin(), std::find_if_not(rest.begin(), rest.end(), IsOfWord));
		if (before.ends_with("std::") || before.ends_with("std::ranges::")) {
			words.emplace("std::" + word, line);
		} else if (!before.ends_with("::") && !before.ends_with('.') && !before.ends_with("->")) {
			words.emplace(word, line);
		}
		at += word.size() - 1;
	}
	return words;
}

TEST(StandardHeaders, AreIncludedWhereverTheirNamesAreUsed)
{
	const std::map<std::string, Headers> names = ReadStandardNames();
	for (const auto &[path, source] : ReadSources()) {
		if (path.extension() == ".inc") continue;
		std::set<const Source *> seen;
		std::set<std::string> included;
		AddHeaders(source, seen, included);
		for (const auto &[word, line] : WordsIn(source.code)) {
			auto name = names.find(word);
			if (name == names.end() && (word.ends_with("_t") || word.ends_with("_v"))) {
				name = names.find(word.substr(0, word.size() - 2));
			}
			if (name != names.end()) {
				const Headers &headers = name->second;
				const bool found = std::any_of(headers.begin(), headers.end(),
					[&](const std::string &header) { return included.contains(header); });
				if (!found) ADD_FAILURE_AT(path.c_str(), line) << word << " needs <" << headers[0] << '>';
			} else if (word.starts_with("std::")) {
				ADD_FAILURE_AT(path.c_str(), line) << "tests/house/standard_names.txt has no header for " << word;
			}
		}
	}
}

} // namespace
