/**
 * The page for those who write scripts has examples. Behind `//` they tell what they print.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>
#include <string>
#include <vector>

#include "script/script_host.h"
#include "script/scrstdmath.h"
#include "support/paths.h"

namespace {

/** The examples below a heading, to the next one of its rank. */
std::vector<std::string> ExamplesBelow(const std::string &heading)
{
	std::istringstream page(ReadFile(std::string(SOURCE_DIR) + "/docs/scripts.md"));
	std::vector<std::string> examples;
	bool is_below = false, is_example = false;
	for (std::string line; std::getline(page, line);) {
		if (line == "```") {
			is_example = !is_example;
			if (is_example && is_below) examples.emplace_back();
		} else if (is_example) {
			if (is_below) examples.back() += line + '\n';
		} else if (line.starts_with("## ")) {
			is_below = line == heading;
		}
	}
	return examples;
}

/** What an example promises, all in one line. */
std::string PromisedBy(const std::string &example)
{
	std::istringstream lines(example);
	std::string promised;
	for (std::string line; std::getline(lines, line);) {
		const size_t comment = line.rfind("// ");
		if (comment != std::string::npos && line.find("print(") < comment) promised += line.substr(comment + 3) + ' ';
	}
	return promised;
}

TEST(ScriptExamples, PrintWhatTheyPromise)
{
	const std::vector<std::string> examples = ExamplesBelow("## The language");
	EXPECT_GT(examples.size(), 10U);
	for (const std::string &example : examples) {
		ScriptHost host;
		scr_pushroottable(host.v);
		scrstd_register_mathlib(host.v);
		scr_poptop(host.v);
		host.RunScript(example);
		std::replace(host.printed.begin(), host.printed.end(), '\n', ' ');
		EXPECT_EQ(host.printed, PromisedBy(example)) << example;
	}
}

} // namespace
