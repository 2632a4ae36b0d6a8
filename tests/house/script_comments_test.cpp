/**
 * Whoever writes a script has nothing to read but the comments above what he calls.
 */
#include <algorithm>
#include <filesystem>
#include <set>
#include <string>

#include <gtest/gtest.h>

#include "ai/script_class.h"
#include "script_page/reader.h"
#include "support/paths.h"

namespace {

using Names = std::set<std::string>;

Names NamesOf(const std::vector<ScriptEntry> &entries)
{
	Names names;
	for (const ScriptEntry &entry : entries) names.insert(entry.name);
	return names;
}

// With methods true this returns the members of kind METHOD, with false whatever is neither METHOD
// nor REFUSAL. Refusals land in neither set, so they need no comment.
Names NamesOf(const ScriptClass &script_class, bool methods)
{
	Names names;
	for (const ScriptMember &member : script_class.members) {
		const bool is_method = member.kind == ScriptMember::METHOD;
		if (member.kind != ScriptMember::REFUSAL && is_method == methods) names.insert(member.name);
	}
	return names;
}

// Takes both sets by value, since it adds "constructor" to each. That entry may therefore stand on
// one side alone, while any other name must be in both.
void Compare(const std::string &class_name, Names described, Names found)
{
	/* The comment above a class is also about making one. */
	described.insert("constructor");
	for (const std::string &name : found) {
		EXPECT_TRUE(described.contains(name)) << class_name << '.' << name << " has no comment";
	}
	found.insert("constructor");
	for (const std::string &name : described) {
		EXPECT_TRUE(found.contains(name)) << class_name << '.' << name << " is described, but scripts don't find it";
	}
}

TEST(ScriptComments, DescribeAllThatScriptsSee)
{
	const std::vector<ScriptClassPage> pages = ReadScriptClasses(std::filesystem::path(SOURCE_DIR) / "src/ai/api");
	for (const ApiClass *api_class : ApiClass::GetAll()) {
		const std::string name(api_class->name);
		const auto page =
			std::find_if(pages.begin(), pages.end(), [&](const ScriptClassPage &page) { return page.name == name; });
		if (page == pages.end()) {
			ADD_FAILURE() << name << " has no comment";
			continue;
		}
		// Methods and constants are compared apart, so a constant described among the methods
		// fails twice: as a method that scripts don't find, and as a constant without a comment.
		Compare(name, NamesOf(page->methods), NamesOf(*api_class, true));
		Compare(name, NamesOf(page->constants), NamesOf(*api_class, false));
	}
}

} // namespace
