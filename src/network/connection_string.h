/**
 * Addresses of games as people write them: "host:port#company".
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "grid/owner_type.h"

struct ConnectionString {
	std::string host;
	std::optional<std::string> port;
	std::optional<std::string> company;
};

/** Port and company may follow the host in either order. An IPv6 address with a port stands in brackets. */
ConnectionString ParseConnectionString(std::string_view text);

/* Numbers that were typed; nothing when they are none, or too high. */

std::optional<uint32_t> ParseDecimal(std::string_view text, uint32_t max = UINT32_MAX);
std::optional<uint16_t> ParsePort(std::string_view text);
/** People count companies from 1; 255 stands for those who look on. */
std::optional<CompanyID> ParseCompany(std::string_view text);
