/**
 * What the list of servers and the lobby tell of a game, line by line.
 */
#pragma once

#include <string_view>
#include <type_traits>

#include "base/strings_type.h"
#include "gui/map/info_lines.h"
#include "text/strings_func.h"

struct NetworkGameInfo;

/** A text with its parameters: numbers, and texts that come from others. */
template <typename... Parameters>
InfoLine TellInfo(StringID text, const Parameters &...parameters)
{
	size_t n = 0;
	const auto set = [&n](const auto &parameter) {
		if constexpr (std::is_convertible_v<decltype(parameter), std::string_view>) {
			SetDParamStr(n++, parameter);
		} else {
			SetDParam(n++, parameter);
		}
	};
	(set(parameters), ...);
	return {GetString(text)};
}

InfoLine TellPlayersAndCompanies(const NetworkGameInfo &info);
