/** Texts of add-ons that answer a question, or tell what they find out about a thing. */
#pragma once

#include <gtest/gtest.h>

#include <ios>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

#include "newgrf/storage.h"

/** Answers one question, and leads to a picture where one is wanted. `things` are those that shall do so. */
inline std::string Answering(
	const std::string &things, unsigned question, const std::string &answer, const std::string &picture = "none")
{
	const std::string kind = things.substr(0, things.find(' '));
	return "choose " + kind + " says: callback\n 0 -> " + picture + "\n " + std::to_string(question) + " -> " + answer +
		   "\n else -> none\nuse " + things + ": says\n";
}

/** What a thing, if there is one, makes of an answer: what to look at, and what is seen there with and without it. */
template <typename... Thing>
struct AnswerRow {
	unsigned question;
	const char *answer;
	int (*look)(Thing...);
	int with;
	int without;
};

/** A variable as an add-on asks for it, perhaps with `parent ` before it, and its value; nothing when there is none. */
struct VariableRow {
	std::string variable;
	std::optional<uint32_t> value;
};

/** Stores one of the variables in the first register: the one that the question's first parameter tells. */
template <class Rows>
std::string Telling(const std::string &things, const Rows &rows)
{
	constexpr std::string_view PARENT = "parent ";
	const std::string kind = things.substr(0, things.find(' '));
	std::string text;
	std::string choice = "choose " + kind + " which: callback_param1\n";
	for (size_t i = 0; i < std::size(rows); i++) {
		const bool of_parent = rows[i].variable.starts_with(PARENT);
		const std::string group = "tells" + std::to_string(i);
		text += "choose " + kind + " " + group + (of_parent ? " parent" : "") + ":\n " +
				rows[i].variable.substr(of_parent ? PARENT.size() : 0) + "\n store value 0\n";
		choice += " " + std::to_string(i) + " -> " + group + "\n";
	}
	return text + choice + " else -> none\nuse " + things + ": which\n";
}

/** Calls ask(row), which asks the add-on with that parameter, and compares what it finds. */
template <class Rows, class F>
void ExpectVariables(const Rows &rows, F &&ask)
{
	constexpr int32_t NOTHING = 0x5EC4E7;
	for (size_t i = 0; i < std::size(rows); i++) {
		_temp_store.Store(0, NOTHING);
		ask(static_cast<uint32_t>(i));
		const uint32_t found = _temp_store.Get(0);
		EXPECT_EQ(found, rows[i].value.value_or(NOTHING)) << rows[i].variable << " is 0x" << std::hex << found;
	}
	ClearStorageChanges(false);
}
