/**
 * Whoever writes a script has nothing to read but the comments above what he calls.
 */
#include <algorithm>
#include <filesystem>

#include <gtest/gtest.h>

#include "ai/script_class.h"
#include "script_page/reader.h"
#include "support/paths.h"

namespace {

const ScriptEntry *Find(const std::vector<ScriptEntry> &entries, const std::string &name)
{
	const auto found =
		std::find_if(entries.begin(), entries.end(), [&](const ScriptEntry &entry) { return entry.name == name; });
	return found != entries.end() ? &*found : nullptr;
}

/** A class itself, and a constructor without a comment, are told by the comment above the class. */
TEST(ScriptComments, DescribeAllThatScriptsSee)
{
	const std::vector<ScriptClassPage> pages = ReadScriptClasses(std::filesystem::path(SOURCE_DIR) / "src/ai/api");
	for (const ApiClass *api_class : ApiClass::GetAll()) {
		const auto page = std::find_if(
			pages.begin(), pages.end(), [&](const ScriptClassPage &page) { return page.name == api_class->name; });
		if (page == pages.end()) {
			ADD_FAILURE() << api_class->name << " has no comment";
			continue;
		}
		for (const ScriptMember &member : api_class->members) {
			if (member.kind == ScriptMember::REFUSAL || member.name == std::string("constructor")) continue;
			const bool is_method = member.kind == ScriptMember::METHOD;
			EXPECT_NE(Find(is_method ? page->methods : page->constants, member.name), nullptr)
				<< api_class->name << '.' << member.name << " has no comment";
		}
		for (const ScriptEntry &method : page->methods) {
			const auto member = std::find_if(api_class->members.begin(), api_class->members.end(),
				[&](const ScriptMember &member) { return member.name != nullptr && member.name == method.name; });
			EXPECT_NE(member, api_class->members.end())
				<< api_class->name << '.' << method.name << " is described, but scripts don't find it";
		}
	}
}

} // namespace
