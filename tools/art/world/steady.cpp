/*
 * Computes sine, cosine and angles from short series after shrinking the argument, and draws whole
 * numbers from the generator's raw bits. The standard fixes the output of std::mt19937 but not
 * that of its distributions, hence the own method in Below.
 */
#include "steady.h"

namespace art::world {

namespace {

/** Sum of the series 1 - x/(a(a+1)) + x²/(a(a+1)(a+2)(a+3)) ..., which sine and cosine share. */
double AlternatingSeries(double square, int first)
{
	double sum = 0;
	// Ten terms, nested from the smallest outwards.
	for (int k = first + 18; k >= first; k -= 2) sum = (1 - sum) * square / (k * (k + 1));
	return 1 - sum;
}

} // namespace

double Sine(double angle)
{
	// Leaves a rest within an eighth turn. For 3, quarters is 2 and the rest -0.1416; quadrant 2
	// negates its sine to 0.1411.
	const double quarters = std::nearbyint(angle / (PI / 2));
	// a quarter turn in two parts, so that large angles keep their last digits
	const double rest = (angle - quarters * 1.5707963267341256) - quarters * 6.077100506506192e-11;
	const int quadrant = Modulo(static_cast<int>(quarters), 4);
	const double value =
		quadrant % 2 == 0 ? rest * AlternatingSeries(rest * rest, 2) : AlternatingSeries(rest * rest, 1);
	return quadrant < 2 ? value : -value;
}

double Cosine(double angle)
{
	const double quarters = std::nearbyint(angle / (PI / 2));
	const double rest = (angle - quarters * 1.5707963267341256) - quarters * 6.077100506506192e-11;
	const int quadrant = Modulo(static_cast<int>(quarters), 4);
	const double value =
		quadrant % 2 == 1 ? rest * AlternatingSeries(rest * rest, 2) : AlternatingSeries(rest * rest, 1);
	return quadrant == 0 || quadrant == 3 ? value : -value;
}

double Angle(double y, double x)
{
	const double length = Length(x, y);
	if (length == 0) return 0;
	// Turned by half a circle, because length + x would nearly cancel here. The second call has x
	// > 0 and goes no deeper.
	if (x < 0 && std::abs(y) < -x) return y < 0 ? -PI + Angle(-y, -x) : PI + Angle(-y, -x);
	double tangent = y / (length + x);                                        // of half the angle
	for (int i = 0; i < 2; i++) tangent = tangent / (1 + Length(1, tangent)); // of an eighth
	const double square = tangent * tangent;
	double sum = 0;
	for (int k = 21; k >= 1; k -= 2) sum = 1.0 / k - square * sum;
	return 8 * tangent * sum;
}

int Draws::Below(int count)
{
	if (count <= 1) return 0;
	// The smallest run of one bits that covers count - 1. For 6 the mask is 7, and draws of 6 and
	// 7 are repeated, which keeps the results even.
	uint32_t mask = 1;
	while (mask < static_cast<uint32_t>(count - 1)) mask = mask << 1 | 1;
	uint32_t draw;
	do {
		draw = this->generator() & mask;
	} while (draw >= static_cast<uint32_t>(count));
	return static_cast<int>(draw);
}

} // namespace art::world
