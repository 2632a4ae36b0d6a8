/** Cutting addresses into host, port and company. */
#include "network/connection_string.h"

#include <algorithm>
#include <charconv>

// Splits a typed address in one pass over its characters, and turns typed numbers into ports and
// companies, with nothing for what doesn't fit.
ConnectionString ParseConnectionString(std::string_view text)
{
	ConnectionString result;
	std::string *part = &result.host;
	// "::1" stays whole as the host, while "[::1]:3979" gives the host "[::1]", brackets included,
	// and the port "3979".
	bool in_ipv6_address = std::ranges::count(text, ':') > 1;
	for (const char c : text) {
		if (c == '[') in_ipv6_address = true;
		if (c == ']') in_ipv6_address = false;

		if (c == '#') {
			part = &result.company.emplace();
		} else if (c == ':' && !in_ipv6_address) {
			part = &result.port.emplace();
		} else {
			part->push_back(c);
		}
	}
	return result;
}

std::optional<uint32_t> ParseDecimal(std::string_view text, uint32_t max)
{
	const char *const end = text.data() + text.size();
	uint32_t number = 0;
	const auto [stop, error] = std::from_chars(text.data(), end, number);
	// `stop == end` turns down "80x", of which only the start is a number.
	return error == std::errc() && stop == end && number <= max ? std::optional(number) : std::nullopt;
}

std::optional<uint16_t> ParsePort(std::string_view text)
{
	const std::optional<uint32_t> port = ParseDecimal(text, UINT16_MAX);
	return port.has_value() ? std::optional(static_cast<uint16_t>(*port)) : std::nullopt;
}

std::optional<CompanyID> ParseCompany(std::string_view text)
{
	// What is no number becomes 0 and fails the range below, as a typed 0 does.
	const uint32_t number = ParseDecimal(text).value_or(0);
	if (number == COMPANY_SPECTATOR) return COMPANY_SPECTATOR;
	return number >= 1 && number <= MAX_COMPANIES ? std::optional(static_cast<CompanyID>(number - 1)) : std::nullopt;
}
