/**
 * What the headers of `src/ai/api/` tell about the classes that scripts see.
 *
 * The comment above a class or method is its description; whatever has none is not meant for scripts. The headers are
 * read as text, so they must be formatted as everywhere.
 */
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct ScriptEntry {
	std::string name;
	std::string form; ///< of a method: how it is called
	std::string comment;
};

struct ScriptClassPage {
	std::string name;
	std::string parent; ///< may be none that scripts see
	std::string comment;
	std::vector<ScriptEntry> constants;
	std::vector<ScriptEntry> methods;
};

/** By name. */
std::vector<ScriptClassPage> ReadScriptClasses(const std::filesystem::path &folder);
