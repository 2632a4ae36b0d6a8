/**
 * Bits and bit fields of integers.
 *
 * Tile bytes, command parameters and savegame words pack several values into one integer; these functions are the only
 * ones that take them apart.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <type_traits>

/** The n bits of x from bit s on. */
template <typename T>
constexpr uint32_t GB(T x, uint8_t s, uint8_t n)
{
	return static_cast<uint32_t>((static_cast<uint64_t>(x) >> s) & ((1ULL << n) - 1));
}

/** Replaces the n bits of x from bit s on by the low bits of d. */
template <typename T>
constexpr T SB(T &x, uint8_t s, uint8_t n, uint64_t d)
{
	const uint64_t mask = ((1ULL << n) - 1) << s;
	return x = static_cast<T>((static_cast<uint64_t>(x) & ~mask) | ((d << s) & mask));
}

template <typename T>
constexpr bool HasBit(T x, uint8_t bit)
{
	return ((static_cast<uint64_t>(x) >> bit) & 1) != 0;
}

template <typename T>
constexpr T SetBit(T &x, uint8_t bit)
{
	return x = static_cast<T>(static_cast<uint64_t>(x) | (1ULL << bit));
}

template <typename T>
constexpr T ClrBit(T &x, uint8_t bit)
{
	return x = static_cast<T>(static_cast<uint64_t>(x) & ~(1ULL << bit));
}

template <typename T>
constexpr T ToggleBit(T &x, uint8_t bit)
{
	return x = static_cast<T>(static_cast<uint64_t>(x) ^ (1ULL << bit));
}

template <typename T>
constexpr int CountBits(T x)
{
	return std::popcount(static_cast<uint64_t>(static_cast<std::make_unsigned_t<T>>(x)));
}

/** True when exactly one bit of x is set. */
template <typename T>
constexpr bool HasExactlyOneBit(T x)
{
	return x != 0 && (x & (x - 1)) == 0;
}

/** x without its lowest set bit. */
template <typename T>
constexpr T KillFirstBit(T x)
{
	return static_cast<T>(x & (x - 1));
}

/** Four letters as a number; the first one is the highest byte. */
constexpr uint32_t LettersToNumber(const char (&letters)[5])
{
	return static_cast<uint32_t>(letters[0]) << 24 | letters[1] << 16 | letters[2] << 8 | letters[3];
}

/** x with its four bytes in the opposite order. */
constexpr uint32_t ByteSwap(uint32_t x) { return __builtin_bswap32(x); }

/** Index of the lowest set bit; 0 when there is none. */
constexpr uint8_t FindFirstBit(uint32_t x) { return x == 0 ? 0 : static_cast<uint8_t>(std::countr_zero(x)); }

/** Index of the highest set bit; 0 when there is none. */
constexpr uint8_t FindLastBit(uint64_t x) { return x == 0 ? 0 : static_cast<uint8_t>(63 - std::countl_zero(x)); }

/** Visits the indices of the set bits, lowest first: for (uint8_t bit : SetBits(mask)). */
class SetBits {
public:
	explicit constexpr SetBits(uint64_t bits) : bits(bits) {}

	class Iterator {
	public:
		explicit constexpr Iterator(uint64_t bits) : bits(bits) {}
		constexpr uint8_t operator*() const { return static_cast<uint8_t>(std::countr_zero(this->bits)); }
		constexpr Iterator &operator++()
		{
			this->bits &= this->bits - 1;
			return *this;
		}
		constexpr bool operator!=(const Iterator &other) const { return this->bits != other.bits; }

	private:
		uint64_t bits;
	};

	constexpr Iterator begin() const { return Iterator(this->bits); }
	constexpr Iterator end() const { return Iterator(0); }

private:
	uint64_t bits;
};
