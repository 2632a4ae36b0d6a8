/** Texts as tests write them. */
#pragma once

#include <string>
#include <string_view>

#include "base/string_func.h"

/** A control code as UTF-8, with the bytes behind it. */
inline std::string Code(char32_t code, std::string_view bytes = {})
{
	std::string text;
	Utf8Append(text, code);
	return text.append(bytes);
}
