/**
 * How languages count: which form of a word stands beside a number.
 */
#pragma once

#include <cstdint>

inline constexpr int PLURAL_RULES = 13;

/** How many forms a word has under each rule. */
inline constexpr uint8_t PLURAL_FORMS[PLURAL_RULES] = {2, 1, 2, 3, 5, 3, 3, 3, 4, 2, 3, 2, 4};

/** The form for a number; an unknown rule has one form only. */
constexpr int GetPluralForm(int rule, uint64_t n)
{
	const uint64_t ones = n % 10;
	const uint64_t hundreds = n % 100;
	const bool like_one = ones == 1 && hundreds != 11; // 1, 21, 31
	const bool teens = hundreds >= 10 && hundreds <= 19;

	switch (rule) {
		case 0: return n == 1 ? 0 : 1;
		case 1: return 0;
		case 2: return n <= 1 ? 0 : 1;
		case 3: return like_one ? 0 : n != 0 ? 1 : 2;
		case 4: return n == 1 ? 0 : n == 2 ? 1 : n < 7 ? 2 : n < 11 ? 3 : 4;
		case 5: return like_one ? 0 : ones >= 2 && !teens ? 1 : 2;
		case 6: return like_one ? 0 : ones >= 2 && ones <= 4 && !teens ? 1 : 2;
		case 7: return n == 1 ? 0 : ones >= 2 && ones <= 4 && !teens ? 1 : 2;
		case 8: return hundreds == 1 ? 0 : hundreds == 2 ? 1 : hundreds == 3 || hundreds == 4 ? 2 : 3;
		case 9: return like_one ? 0 : 1;
		case 10: return n == 1 ? 0 : n >= 2 && n <= 4 ? 1 : 2;
		case 11: return ones == 2 || ones == 4 || ones == 5 || ones == 9 ? 1 : 0;
		case 12:
			if (n == 1) return 0;
			if (n == 0 || (hundreds >= 2 && hundreds <= 10)) return 1;
			return hundreds >= 11 && hundreds <= 19 ? 2 : 3;
		default: return 0;
	}
}
