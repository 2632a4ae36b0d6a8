/**
 * Arrows painted on one-way roads: drawn flat in the units of a tile, then seen as the game sees the land.
 */
#include <cmath>

#include "catalogue.h"
#include "catalogue/sprites.h"

namespace art {

namespace {

constexpr int WIDTH = 24, HEIGHT = 14, X = -12, Y = -7;
constexpr uint8_t PAINT = 15, CLOSED = 163;

enum class Sign : uint8_t { FORWARD, BACKWARD, CLOSED };

/** Whether paint lies at a place along and across the road, in units from the middle of the sign. */
bool IsPainted(Sign sign, double along, double across)
{
	if (sign == Sign::CLOSED) return std::abs(along) < 1 && std::abs(across) < 3.2;
	if (sign == Sign::BACKWARD) along = -along;
	const bool shaft = along > -3.2 && along <= 0.6 && std::abs(across) < 0.8;
	const bool head = along > 0.4 && std::abs(across) < (3.4 - along) * 0.9;
	return shaft || head;
}

Picture DrawSign(Sign sign, bool along_x)
{
	Picture picture(WIDTH, HEIGHT, X, Y);
	for (int row = 0; row < HEIGHT; row++) {
		for (int column = 0; column < WIDTH; column++) {
			const double right = column + 0.5 + X, down = row + 0.5 + Y;
			const double x = (down - right / 2) / 2, y = (down + right / 2) / 2;
			const bool painted = along_x ? IsPainted(sign, x, y) : IsPainted(sign, y, x);
			if (painted) picture.Set(column, row, sign == Sign::CLOSED ? CLOSED : PAINT);
		}
	}
	return picture;
}

const Group road_arrows("road_arrows", [](Sheet &sheet) {
	// x grows towards the south-west, y towards the south-east.
	const int first = SPR_ONE_WAY_ARROWS;
	sheet.Put(SetFile::EXTRA, first, DrawSign(Sign::FORWARD, true));
	sheet.Put(SetFile::EXTRA, first + 1, DrawSign(Sign::BACKWARD, true));
	sheet.Put(SetFile::EXTRA, first + 2, DrawSign(Sign::CLOSED, true));
	sheet.Put(SetFile::EXTRA, first + 3, DrawSign(Sign::BACKWARD, false));
	sheet.Put(SetFile::EXTRA, first + 4, DrawSign(Sign::FORWARD, false));
	sheet.Put(SetFile::EXTRA, first + 5, DrawSign(Sign::CLOSED, false));
});

} // namespace

} // namespace art
