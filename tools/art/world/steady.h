/**
 * Numbers that are the same on every machine.
 *
 * The sine of a C library may differ in its last bit from one system to the next, and then a pixel changes. These
 * functions use plain arithmetic and the square root only, which all machines round alike.
 */
#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <random>

namespace art::world {

constexpr double PI = 3.14159265358979323846;

double Sine(double angle);
double Cosine(double angle);

/** The angle of the direction (x, y), from -PI to PI. */
double Angle(double y, double x);

inline double Length(double x, double y) { return std::sqrt(x * x + y * y); }

/** The rest of a division that counts downwards below 0: 0 <= result < step. */
template <std::floating_point T>
double Modulo(T value, double step)
{
	const double rest = std::fmod(value, step);
	return rest < 0 ? rest + step : rest;
}

template <std::integral T>
constexpr T Modulo(T value, T step)
{
	return (value % step + step) % step;
}

inline int Floor(double value) { return static_cast<int>(std::floor(value)); }

/** The nearest whole number, the even one of two. */
inline int Nearest(double value) { return static_cast<int>(std::nearbyint(value)); }

/** A fixed sequence of random numbers. */
class Draws {
public:
	explicit Draws(uint32_t seed) : generator(seed) {}

	/** Evenly from `low` up to `high`. */
	double Between(double low, double high)
	{
		const uint32_t upper = this->generator() >> 5, lower = this->generator() >> 6;
		return low + (high - low) * ((upper * 67108864.0 + lower) / 9007199254740992.0);
	}

	/** A whole number, 0 <= result < count. */
	int Below(int count);

private:
	std::mt19937 generator;
};

} // namespace art::world
