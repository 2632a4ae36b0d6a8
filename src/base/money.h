/**
 * Money: a signed 64-bit amount that stops at its bounds instead of wrapping round.
 *
 * Additions, subtractions and multiplications saturate; shifts and divisions work on the plain value.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <limits>

/* Keeps one plain number, on which the compound operators do the work; the binary ones change
   their copy of an operand and return it. Overflow is noticed by compiler builtins, and the signs
   of the operands then tell which bound to take. A stopped amount isn't marked as such: MAX + 5 -
   5 gives MAX - 5. Conversion to int64_t is implicit, and arithmetic on the converted number no
   longer saturates. */
class OverflowSafeInt {
public:
	static constexpr int64_t MAX = std::numeric_limits<int64_t>::max();
	static constexpr int64_t MIN = std::numeric_limits<int64_t>::min();

	constexpr OverflowSafeInt() = default;
	constexpr OverflowSafeInt(int64_t value) : value(value) {}

	constexpr operator int64_t() const { return this->value; }

	constexpr OverflowSafeInt &operator+=(OverflowSafeInt other)
	{
		/* The builtin stores the wrapped sum even when it overflows, so the sign must come from
		   other. That is enough, since a sum overflows only when both signs agree. */
		if (__builtin_add_overflow(this->value, other.value, &this->value)) this->value = other.value < 0 ? MIN : MAX;
		return *this;
	}

	constexpr OverflowSafeInt &operator-=(OverflowSafeInt other)
	{
		/* Here the bounds are swapped: taking away a negative number can only overflow upwards, so
		   0 - MIN gives MAX. */
		if (__builtin_sub_overflow(this->value, other.value, &this->value)) this->value = other.value < 0 ? MAX : MIN;
		return *this;
	}

	constexpr OverflowSafeInt &operator*=(int64_t factor)
	{
		/* Must be worked out before the multiplication overwrites value. MAX * -2 has unlike signs
		   and stops at MIN. */
		const bool negative = (this->value < 0) != (factor < 0);
		if (__builtin_mul_overflow(this->value, factor, &this->value)) this->value = negative ? MIN : MAX;
		return *this;
	}

	constexpr OverflowSafeInt &operator/=(int64_t divisor)
	{
		/* MIN / -1 is the one quotient that doesn't fit. The divisor must not be 0. */
		this->value = this->value == MIN && divisor == -1 ? MAX : this->value / divisor;
		return *this;
	}

	constexpr OverflowSafeInt &operator<<=(int shift)
	{
		/* Bits pushed out at the top are lost, so MAX << 1 gives -2. The shift must lie within 0
		   to 63. */
		this->value = static_cast<int64_t>(static_cast<uint64_t>(this->value) << shift);
		return *this;
	}

	constexpr OverflowSafeInt &operator>>=(int shift)
	{
		/* Rounds down where division rounds towards zero: -5 >> 1 is -3, but -5 / 2 is -2. */
		this->value >>= shift;
		return *this;
	}

	constexpr OverflowSafeInt operator-() const { return this->value == MIN ? MAX : -this->value; }

	friend constexpr OverflowSafeInt operator+(OverflowSafeInt a, OverflowSafeInt b) { return a += b; }
	friend constexpr OverflowSafeInt operator-(OverflowSafeInt a, OverflowSafeInt b) { return a -= b; }
	friend constexpr bool operator==(OverflowSafeInt a, OverflowSafeInt b) { return a.value == b.value; }
	friend constexpr auto operator<=>(OverflowSafeInt a, OverflowSafeInt b) { return a.value <=> b.value; }

/* With a plain number on one side the compiler would hesitate between money and its plain value. */
#define MONEY_WITH(T)                                                                                                  \
	friend constexpr OverflowSafeInt operator+(OverflowSafeInt a, T b) { return a += static_cast<int64_t>(b); }        \
	friend constexpr OverflowSafeInt operator+(T a, OverflowSafeInt b) { return b += static_cast<int64_t>(a); }        \
	friend constexpr OverflowSafeInt operator-(OverflowSafeInt a, T b) { return a -= static_cast<int64_t>(b); }        \
	friend constexpr OverflowSafeInt operator*(OverflowSafeInt a, T b) { return a *= static_cast<int64_t>(b); }        \
	friend constexpr OverflowSafeInt operator*(T a, OverflowSafeInt b) { return b *= static_cast<int64_t>(a); }        \
	friend constexpr OverflowSafeInt operator/(OverflowSafeInt a, T b) { return a /= static_cast<int64_t>(b); }        \
	friend constexpr bool operator==(OverflowSafeInt a, T b) { return a.value == static_cast<int64_t>(b); }            \
	friend constexpr auto operator<=>(OverflowSafeInt a, T b) { return a.value <=> static_cast<int64_t>(b); }
	MONEY_WITH(int)
	MONEY_WITH(unsigned)
	MONEY_WITH(long)
	MONEY_WITH(unsigned long)
	MONEY_WITH(long long)
#undef MONEY_WITH

	friend constexpr OverflowSafeInt operator<<(OverflowSafeInt a, int shift) { return a <<= shift; }
	friend constexpr OverflowSafeInt operator>>(OverflowSafeInt a, int shift) { return a >>= shift; }

private:
	int64_t value = 0;
};

using Money = OverflowSafeInt;
