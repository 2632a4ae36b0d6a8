/** Cutting addresses into host, port and company. */
#include "network/connection_string.h"

#include <algorithm>

ConnectionString ParseConnectionString(std::string_view text)
{
	ConnectionString result;
	std::string *part = &result.host;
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
