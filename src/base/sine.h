/**
 * A sine that is the same on every machine.
 *
 * That of the C library differs in its last bits from machine to machine, and worlds made from one seed must not.
 */
#pragma once

constexpr double HALF_PI = 1.57079632679489661923;

/** The sine of an angle from -pi/2 to pi/2. */
constexpr double Sine(double angle)
{
	constexpr int LAST_POWER = 21; // what follows is smaller than the last bit
	const double square = angle * angle;
	double sum = 1;
	for (int power = LAST_POWER; power > 1; power -= 2) sum = 1 - square / (power * (power - 1)) * sum;
	return angle * sum;
}
