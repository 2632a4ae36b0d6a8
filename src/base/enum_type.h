/**
 * Operators for enumerations that are sets of flags, or that are counted through.
 */
#pragma once

#include <type_traits>

/** Lets the values of an enumeration be combined, tested and removed like bits. */
#define DECLARE_ENUM_AS_BIT_SET(E)                                                                                     \
	constexpr E operator|(E a, E b)                                                                                    \
	{                                                                                                                  \
		return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) | static_cast<std::underlying_type_t<E>>(b));  \
	}                                                                                                                  \
	constexpr E operator&(E a, E b)                                                                                    \
	{                                                                                                                  \
		return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) & static_cast<std::underlying_type_t<E>>(b));  \
	}                                                                                                                  \
	constexpr E operator^(E a, E b)                                                                                    \
	{                                                                                                                  \
		return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) ^ static_cast<std::underlying_type_t<E>>(b));  \
	}                                                                                                                  \
	constexpr E operator~(E a) { return static_cast<E>(~static_cast<std::underlying_type_t<E>>(a)); }                  \
	constexpr E &operator|=(E &a, E b) { return a = a | b; }                                                           \
	constexpr E &operator&=(E &a, E b) { return a = a & b; }                                                           \
	constexpr E &operator^=(E &a, E b) { return a = a ^ b; }

/** Lets a loop count through the values of an enumeration. */
#define DECLARE_ENUM_INCREMENT(E)                                                                                      \
	constexpr E &operator++(E &e) { return e = static_cast<E>(static_cast<std::underlying_type_t<E>>(e) + 1); }
