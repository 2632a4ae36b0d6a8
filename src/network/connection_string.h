/**
 * Addresses of games as people write them: "host:port#company".
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>

struct ConnectionString {
	std::string host;
	std::optional<std::string> port;
	std::optional<std::string> company;
};

/** Port and company may follow the host in either order. An IPv6 address with a port stands in brackets. */
ConnectionString ParseConnectionString(std::string_view text);
