/**
 * The letters of the game's name on its title screen: gold, raised from a dark edge.
 */
#include <algorithm>
#include <cmath>

#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/canvas.h"

namespace art {

namespace {

constexpr int SIZE = 40;
constexpr double STROKE = 9;
constexpr int BEVEL = 4; ///< width of the slanted rim

/** How far a pixel lies from the letter's edge, up to the width of the rim. */
double Depth(const Picture &mask, int column, int row)
{
	// A pixel that is empty itself gives 0; one whose nearest empty pixel is 2 columns and 1 row
	// away gives 2.24; with none nearer than BEVEL it stays 4.
	double nearest = BEVEL;
	for (int dy = -BEVEL; dy <= BEVEL; dy++) {
		for (int dx = -BEVEL; dx <= BEVEL; dx++) {
			if (mask.At(column + dx, row + dy) == 0) nearest = std::min(nearest, std::hypot(dx, dy));
		}
	}
	return nearest;
}

Picture Raised(const Picture &mask)
{
	constexpr uint8_t GOLD[] = {62, 63, 64, 65, 66, 67, 68, 69};
	Picture letter(mask.width, mask.height);
	for (int row = 0; row < mask.height; row++) {
		for (int column = 0; column < mask.width; column++) {
			if (mask.At(column, row) == 0) continue;
			const double across = Depth(mask, column + 1, row) - Depth(mask, column - 1, row);
			const double down = Depth(mask, column, row + 1) - Depth(mask, column, row - 1);
			const double light = 0.9 * across + 1.3 * down; // it falls from the upper left
			// The last term darkens a letter by up to 1.2 levels towards its foot.
			letter.Set(column, row, ShadeAt(GOLD, 4.6 + light - 1.2 * row / mask.height, column, row));
		}
	}
	return Outlined(Outlined(letter, 60), 1);
}

Picture DrawLetter(char name)
{
	// These are 4.5, 31.5 and 18, so a stroke 9 wide along LOW or HIGH just touches the rim of the
	// 36 pixel canvas. Points beyond it, such as -5 or SIZE, make a stroke run over the edge,
	// which cuts its end.
	constexpr double LOW = STROKE / 2, HIGH = SIZE - 4 - LOW, MIDDLE = (LOW + HIGH) / 2;
	Canvas canvas(SIZE - 4, SIZE - 4);
	const auto stroke = [&](const Outline &line) { canvas.Stroke(line, STROKE, 1); };
	const auto ring = [&] {
		Outline oval = Oval(MIDDLE, MIDDLE, MIDDLE - LOW, MIDDLE - LOW);
		// A stroke is an open line; the first point again closes the ring.
		oval.push_back(oval.front());
		stroke(oval);
	};
	switch (name) {
		case 'Q':
			ring();
			stroke({{MIDDLE + 4, MIDDLE + 4}, {HIGH, HIGH}});
			break;
		case 'U':
			stroke(SmoothLine({{LOW, 0}, {LOW, MIDDLE + 3}, {LOW + 5, HIGH - 2}, {MIDDLE, HIGH}, {HIGH - 5, HIGH - 2},
				{HIGH, MIDDLE + 3}, {HIGH, 0}}));
			break;
		case 'A':
			stroke({{LOW - 1, SIZE}, {MIDDLE, LOW - 2}, {HIGH + 1, SIZE}});
			canvas.Stroke({{LOW + 4, MIDDLE + 8}, {HIGH - 4, MIDDLE + 8}}, 7, 1);
			break;
		case 'R':
			stroke({{LOW, -5}, {LOW, SIZE}});
			stroke(SmoothLine(
				{{LOW, LOW}, {MIDDLE + 3, LOW}, {HIGH - 1, LOW + 7}, {MIDDLE + 3, LOW + 15}, {LOW, LOW + 15}}));
			stroke({{MIDDLE, MIDDLE + 2}, {HIGH, SIZE}});
			break;
		case 'V': stroke({{LOW - 1, -4}, {MIDDLE, HIGH + 2}, {HIGH + 1, -4}}); break;
		case 'E':
			stroke({{LOW, -5}, {LOW, SIZE}});
			for (double y : {LOW, HIGH}) stroke({{LOW, y}, {HIGH - 6, y}});
			canvas.Stroke({{LOW, MIDDLE}, {HIGH - 9, MIDDLE}}, 7, 1);
			break;
		// Any name without a case becomes the cross, here only 'X'.
		default:
			stroke({{LOW - 2, -2}, {HIGH + 2, SIZE - 2}});
			stroke({{HIGH + 2, -2}, {LOW - 2, SIZE - 2}});
			break;
	}
	Picture letter = Raised(canvas.picture);
	// The empty margin goes, so 'E', which ends short of the right side, comes out narrower.
	letter = Trimmed(letter);
	letter.x = letter.y = 0;
	return letter;
}

const Group title("title", [](Sheet &sheet) {
	const auto put = [&](SetFile file, uint32_t number, char name) {
		sheet.Put(file, static_cast<int>(number), DrawLetter(name));
	};
	put(SetFile::LOGOS, SPR_TITLE_Q, 'Q');
	put(SetFile::LOGOS, SPR_TITLE_U, 'U');
	put(SetFile::EXTRA, SPR_TITLE_A, 'A');
	put(SetFile::LOGOS, SPR_TITLE_R, 'R');
	put(SetFile::LOGOS, SPR_TITLE_V, 'V');
	put(SetFile::LOGOS, SPR_TITLE_E, 'E');
	put(SetFile::EXTRA, SPR_TITLE_X, 'X');
});

} // namespace

} // namespace art
