/**
 * Bridges from the side, for the window in which players choose one.
 *
 * Structures are drawn in the steel ramp alone, which the game repaints for each type of bridge; river, banks and sky
 * use other entries.
 */
#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/canvas.h"

namespace art {

namespace {

constexpr int WIDTH = 64, HEIGHT = 36;
constexpr double DECK = 19, WATER = 30; ///< rows of the deck's top and of the river
// The right bank is the left one mirrored, so RIGHT must stay WIDTH - LEFT: 64 - 9 = 55.
constexpr double LEFT = 9, RIGHT = 55;  ///< where the banks end

// These lie within 16 to 23, the eight entries that SteelToWood replaces. A shade outside them
// would keep its colour on the wooden bridge.
constexpr uint8_t DARK = 16, SHADE = 18, STEEL = 20, LIGHT = 22, BRIGHT = 23;

// Paints from back to front, and has to run before the bridge is drawn, because it fills the whole
// canvas.
void DrawValley(Canvas &canvas)
{
	const auto sky = RampColours(Ramp::SEA), grass = RampColours(Ramp::LIME);
	canvas.Fill(Box(0, 0, WIDTH, HEIGHT), Paint{sky, 6.6, 0, 0.8});
	canvas.Fill(Smooth({{-8, 24}, {10, 15}, {26, 22}, {44, 16}, {72, 22}, {72, 40}, {-8, 40}}),
		Paint{RampColours(Ramp::FIR), 5.5}); // hills
	canvas.Fill(Box(0, WATER - 3, WIDTH, HEIGHT), 149);
	for (double row : {WATER - 1, WATER + 2.0, WATER + 5.0}) {
		// Starting further right in each lower row shifts the waves against each other: row 29 has
		// them at 23 to 28 and 36 to 41, row 32 at 26 to 31.
		for (double column = 12 + row; column < RIGHT; column += 13)
			canvas.Stroke({{column - 18, row}, {column - 13, row}}, 1, 152);
	}
	const Outline bank = {{0, DECK + 1}, {LEFT, DECK + 1}, {LEFT + 7, HEIGHT}, {0, HEIGHT}};
	for (const Outline &side : {bank, MirroredAt(bank, WIDTH / 2.0)}) canvas.Fill(side, Paint{grass, 3, 0, -1.5});
}

// The thickness includes the dark lowest row, but not the way on top: a deck of 3 takes rows 19 to
// 21, and its way row 18.
void DrawDeck(Canvas &canvas, double thickness)
{
	canvas.Fill(Box(0, DECK, WIDTH, DECK + thickness), STEEL);
	canvas.Fill(Box(0, DECK + thickness - 1, WIDTH, DECK + thickness), DARK);
	canvas.Fill(Box(0, DECK - 1, WIDTH, DECK), 14); // the way itself
}

void DrawPillar(Canvas &canvas, double column, double top)
{
	canvas.Fill(Box(column - 2, top, column + 2, HEIGHT - 2), STEEL);
	canvas.Fill(Box(column + 1, top, column + 2, HEIGHT - 2), SHADE);
	canvas.Fill(Box(column - 2, top, column - 1, HEIGHT - 2), LIGHT);
}

void Suspension(Canvas &canvas)
{
	constexpr double FIRST = 19, SECOND = 45;
	const Outline cables[] = {SmoothLine({{0, 15}, {10, 10}, {FIRST, 3}}),
		SmoothLine({{FIRST, 3}, {26, 12}, {32, 15}, {38, 12}, {SECOND, 3}}),
		SmoothLine({{SECOND, 3}, {54, 10}, {WIDTH, 15}})};
	for (const Outline &cable : cables) {
		// Hangers come before the cable and the deck, which then cover their ends.
		for (size_t i = 4; i < cable.size(); i += 6) canvas.Stroke({cable[i], {cable[i].x, DECK}}, 1, SHADE);
		canvas.Stroke(cable, 1.6, DARK);
	}
	DrawDeck(canvas, 3);
	for (double column : {FIRST, SECOND}) DrawPillar(canvas, column, 2);
}

void Cantilever(Canvas &canvas)
{
	DrawDeck(canvas, 2);
	for (double tower : {17.0, 47.0}) {
		// Each frame reaches 15 to both sides and the towers are 30 apart, so the two meet at 32.
		// The first point is repeated to close the line.
		const Outline frame = {
			{tower - 15, DECK - 3}, {tower, 3}, {tower + 15, DECK - 3}, {tower, WATER - 2}, {tower - 15, DECK - 3}};
		canvas.Stroke(frame, 2, SHADE);
		canvas.Stroke({{tower - 8, 10}, {tower, DECK}, {tower + 8, 10}}, 1.2, STEEL);
		canvas.Stroke({{tower - 8, 23}, {tower, DECK}, {tower + 8, 23}}, 1.2, STEEL);
		DrawPillar(canvas, tower, 3);
	}
}

void Trestle(Canvas &canvas)
{
	// Legs stand at 11, 19.6 and so on up to 54. The last one has no neighbour to be braced with.
	for (double column = LEFT + 2; column < RIGHT; column += 8.6) {
		canvas.Stroke({{column, DECK}, {column - 1, HEIGHT - 2}}, 2, STEEL);
		if (column + 8.6 < RIGHT) {
			canvas.Stroke({{column, DECK + 3}, {column + 8, WATER}}, 1, SHADE);
			canvas.Stroke({{column + 8, DECK + 3}, {column, WATER}}, 1, SHADE);
		}
	}
	DrawDeck(canvas, 3);
	canvas.Fill(Box(0, DECK - 5, WIDTH, DECK - 4), LIGHT); // the rail
	for (double column = 2; column < WIDTH; column += 6) canvas.Fill(Box(column, DECK - 5, column + 1, DECK), STEEL);
}

void Girder(Canvas &canvas)
{
	constexpr double TOP = 7, PANEL = 9;
	DrawDeck(canvas, 3);
	// Makes six panels, from 5 to 59. Each draws only its left post, so the post at the right end
	// is added after the loop.
	for (double column = 5; column + PANEL < 60; column += PANEL) {
		canvas.Stroke({{column, DECK}, {column + PANEL, TOP}}, 1.4, SHADE);
		canvas.Stroke({{column, TOP}, {column + PANEL, DECK}}, 1.4, SHADE);
		canvas.Fill(Box(column - 1, TOP, column + 1, DECK), STEEL);
	}
	canvas.Fill(Box(4, TOP - 1, 60, TOP + 1), LIGHT);
	canvas.Fill(Box(58, TOP, 60, DECK), STEEL);
	for (double column : {15.0, 49.0}) DrawPillar(canvas, column, DECK + 3);
}

void Arches(Canvas &canvas)
{
	canvas.Fill(Box(LEFT - 4, DECK, RIGHT + 4, HEIGHT - 2), Paint{RampColours(Ramp::STEEL), 4.5, 0, -1});
	for (double column : {17.0, 32.0, 47.0}) {
		const Outline arch = {{column - 5, HEIGHT}, {column - 5, WATER - 2}, {column - 3.5, WATER - 5},
			{column, WATER - 6.5}, {column + 3.5, WATER - 5}, {column + 5, WATER - 2}, {column + 5, HEIGHT}};
		// The openings are painted onto the wall, not cut out of it, so the valley doesn't show
		// through. Their entry lies outside the steel ramp.
		canvas.Fill(arch, 147);
		canvas.Stroke(arch, 1, DARK);
	}
	canvas.Fill(Box(0, DECK - 3, WIDTH, DECK), BRIGHT); // parapet
	canvas.Fill(Box(0, DECK, WIDTH, DECK + 1), SHADE);
}

void Beam(Canvas &canvas)
{
	DrawDeck(canvas, 7);
	for (double column = 4; column < WIDTH; column += 7)
		canvas.Fill(Box(column, DECK + 1, column + 1, DECK + 6), SHADE);
	canvas.Fill(Box(0, DECK, WIDTH, DECK + 1), LIGHT);
	for (double column : {20.0, 44.0}) DrawPillar(canvas, column, DECK + 7);
}

void Tube(Canvas &canvas)
{
	constexpr double TOP = 6;
	for (double column : {15.0, 49.0}) DrawPillar(canvas, column, DECK);
	canvas.Fill(Box(2, TOP, 62, DECK + 4), Paint{RampColours(Ramp::STEEL), 4.6, 0, -4});
	canvas.Fill(Box(2, TOP + 4, 62, TOP + 9), 159); // glass
	canvas.Fill(Box(2, TOP + 4, 62, TOP + 5), 161);
	// Ribs come after the glass so that they divide it into panes.
	for (double column = 2; column <= 62; column += 10)
		canvas.Fill(Box(column - 1, TOP - 1, column + 1, DECK + 4), SHADE);
	canvas.Fill(Box(2, TOP, 62, TOP + 1), BRIGHT);
}

/** The game doesn't repaint the wooden bridge. */
ColourMap SteelToWood()
{
	const auto wood = RampColours(Ramp::WOOD);
	ColourMap map = IdentityMap();
	// The remaining entries map to themselves, so the valley around the wooden bridge keeps its
	// colours.
	for (int i = 0; i < 8; i++) map[DARK + i] = wood[i];
	return map;
}

const Group bridge_list("bridge_list", [](Sheet &sheet) {
	int number = SPR_BRIDGE_LIST;
	// The order decides the numbers: Suspension gets SPR_BRIDGE_LIST and Tube the number 6 higher.
	// Swapping two of them would swap their pictures in the game.
	for (const auto draw : {Suspension, Cantilever, Trestle, Girder, Arches, Beam, Tube}) {
		Canvas canvas(WIDTH, HEIGHT);
		DrawValley(canvas);
		draw(canvas);
		canvas.Stroke(
			{{0.5, 0.5}, {WIDTH - 0.5, 0.5}, {WIDTH - 0.5, HEIGHT - 0.5}, {0.5, HEIGHT - 0.5}, {0.5, 0.5}}, 1, 1);
		sheet.Put(
			SetFile::BASE, number++, draw == Trestle ? Recoloured(canvas.picture, SteelToWood()) : canvas.picture);
	}
});

} // namespace

} // namespace art
