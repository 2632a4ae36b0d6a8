/*
 * Checks the numeric helpers against fixed values: the random sequence for a given seed, money
 * that stops at its bounds instead of wrapping, bit access, and the sine against the standard
 * library.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "base/money.h"
#include "base/random_func.h"
#include "base/sine.h"

TEST(Random, FollowsItsSequence)
{
	SetRandomSeed(0);
	EXPECT_EQ(Random(), 0xFFFFFFFFu);
	EXPECT_EQ(_random.state[0], 0xFE2468ADu);

	SetRandomSeed(42);
	std::vector<uint32_t> numbers;
	for (int i = 0; i < 5; i++) numbers.push_back(RandomRange(1000));
	EXPECT_EQ(numbers, (std::vector<uint32_t>{250, 958, 578, 429, 507}));
	EXPECT_EQ(RandomRange(0), 0u);
}

TEST(Money, StopsAtItsBounds)
{
	const Money max = Money::MAX;
	const Money min = Money::MIN;
	EXPECT_EQ(max + 1, max);
	EXPECT_EQ(min - 1, min);
	EXPECT_EQ(max * 2, max);
	EXPECT_EQ(max * -2, min);
	EXPECT_EQ(min * -1, max);
	EXPECT_EQ(min * 2, min);
	EXPECT_EQ(-min, max);
	EXPECT_EQ(Money(0) - min, max);
	EXPECT_EQ(Money(5) * 0, Money(0));
	EXPECT_EQ(Money(100) - 30 * Money(2), Money(40));
}

TEST(Bits, AreReadAndWrittenInPlace)
{
	uint16_t x = 0xFFFF;
	// The low 8 bits of the value count, so 0x23 replaces bits 4 to 11 and the outer F digits
	// stay.
	SB(x, 4, 8, 0x123);
	EXPECT_EQ(x, 0xF23F);
	EXPECT_EQ(GB(x, 4, 8), 0x23u);
	EXPECT_EQ(FindFirstBit(0x80000000), 31);
	EXPECT_EQ(FindLastBit(uint64_t{1} << 40), 40);
	// No bit is set, yet the answer is the same as for bit 0.
	EXPECT_EQ(FindLastBit(0), 0);

	int sum = 0;
	// Bits 0, 2 and 15 in rising order: (0 * 100 + 2) * 100 + 15 = 215.
	for (uint8_t bit : SetBits(0x8005)) sum = sum * 100 + bit;
	EXPECT_EQ(sum, 215);
	EXPECT_EQ(LeastCommonMultiple(4, 6), 12);
	EXPECT_EQ(LeastCommonMultiple(0, 5), 0);
}

TEST(Sine, IsExactToTheLastBits)
{
	for (double angle = -HALF_PI; angle <= HALF_PI; angle += 0.01) EXPECT_NEAR(Sine(angle), std::sin(angle), 5e-16);
}
