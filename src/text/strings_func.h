/**
 * Texts for people: a text's number and its parameters become what is read on the screen.
 *
 * Ask for a text with its parameters; where somebody else asks, as for what is drawn, set them before. A parameter is a
 * number or owns a text; a text from outside (typed names, chat, file names) never brings codes along, because
 * `SetDParamStr` drops them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <set>
#include <span>
#include <string>
#include <string_view>

#include "base/strings_type.h"

/** A value that a text shows. */
struct StringParameter {
	StringParameter() = default;
	StringParameter(uint64_t number) : number(number) {}
	/** A text of the program, whose codes are obeyed. */
	explicit StringParameter(std::string text) : text(std::move(text)) {}

	uint64_t number = 0;
	std::string text;
};

inline constexpr size_t NUM_STRING_PARAMETERS = 20;

/** Windows that show a text again later keep a copy of these. */
extern std::array<StringParameter, NUM_STRING_PARAMETERS> _decode_parameters;

void SetDParam(size_t n, uint64_t value);
uint64_t GetDParam(size_t n);

/** Sets a text from outside; its codes are dropped. */
void SetDParamStr(size_t n, std::string_view text);

/** Sets a text that the program composed; its codes are obeyed. */
void SetDParamComposed(size_t n, std::string text);

/** Makes room for new parameters in front; the last ones are lost. */
void InjectDParam(size_t amount);

/** The text with the parameters that are set. */
std::string GetString(StringID string);

/** The text with parameters of its own, in a grammatical case (0: the usual one). */
std::string GetStringWithArgs(StringID string, std::span<const StringParameter> args, uint8_t text_case = 0);
inline std::string GetString(StringID string, std::initializer_list<StringParameter> args)
{
	return GetStringWithArgs(string, {args.begin(), args.size()});
}

/** The text as it stands in its language pack or add-on, valid until another language is read. */
std::string_view GetStringPtr(StringID string);

/** Puts a text into a composed one; it is looked up when that one is shown. */
void InlineString(std::string &text, StringID string);

/** A text without the program's codes. */
std::string DropControlCodes(std::string_view text);

/** Every character that the texts of the language in use may show. */
std::set<char32_t> GetLanguageCharacters();

/** Whether one text stands before another in a list. */
bool StringIDSorter(StringID a, StringID b);

/** Speeds as the player's units show them, and back. */
uint32_t ConvertSpeedToDisplaySpeed(uint32_t speed);
uint32_t ConvertDisplaySpeedToSpeed(uint32_t speed);
