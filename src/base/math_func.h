/**
 * Small integer arithmetic.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <numeric>

/** a within [low, high]; low wins when the two cross. */
template <typename T>
constexpr T Clamp(T a, T low, T high)
{
	if (a <= low) return low;
	return a >= high ? high : a;
}

/** A 64-bit value cut to what an int32_t holds. */
constexpr int32_t ClampToI32(int64_t a) { return static_cast<int32_t>(Clamp<int64_t>(a, INT32_MIN, INT32_MAX)); }

/** A 64-bit value cut to what a uint16_t holds. */
constexpr uint16_t ClampToU16(int64_t a) { return static_cast<uint16_t>(Clamp<int64_t>(a, 0, UINT16_MAX)); }

/** The distance between two numbers, also unsigned ones. */
template <typename T>
constexpr T Delta(T a, T b)
{
	return a < b ? b - a : a - b;
}

/** x rounded up to a multiple of n. */
template <typename T>
constexpr T Align(T x, T n)
{
	return (x + n - 1) / n * n;
}

/** Whether x lies in [base, base + size). */
template <typename T>
constexpr bool IsInsideBS(T x, size_t base, size_t size)
{
	return static_cast<size_t>(x) - base < size;
}

/** Whether x lies in [min, max). */
template <typename T>
constexpr bool IsInsideMM(T x, size_t min, size_t max)
{
	return static_cast<size_t>(x) - min < max - min;
}

constexpr int GreatestCommonDivisor(int a, int b) { return std::gcd(a, b); }

constexpr int LeastCommonMultiple(int a, int b) { return std::lcm(a, b); }
