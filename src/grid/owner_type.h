/**
 * Who owns a tile, a vehicle or a sign, and who acts.
 */
#pragma once

#include <cstdint>

/** A company's number, or one of the owners that are no company. */
enum Owner : uint8_t {
	COMPANY_FIRST = 0,
	MAX_COMPANIES = 15,
	OWNER_TOWN = 15,           ///< a town acts, or owns
	OWNER_NONE = 16,           ///< nobody
	OWNER_WATER = 17,          ///< the sea acts, or owns
	COMPANY_NEW_COMPANY = 254, ///< a player who joins to found one
	INVALID_OWNER = 255,
	INVALID_COMPANY = 255,
	COMPANY_SPECTATOR = 255, ///< a player without a company
};

using CompanyID = Owner;

/** A set of companies, one bit each. */
using CompanyMask = uint16_t;

constexpr Owner &operator++(Owner &owner) { return owner = static_cast<Owner>(owner + 1); }
