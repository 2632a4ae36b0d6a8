/**
 * Pictures that fill the screen, and the views of the climates: made from views of the land.
 *
 * The game writes over the screens: white high scores all over the first, a few large black lines above the windows of
 * the others. Invariant: what lies under text is calm, and dark or light enough for it.
 */
#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/random_func.h"
#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/canvas.h"
#include "world/scene.h"

namespace art {

namespace {

using world::Climate;

constexpr int WIDTH = 640, HEIGHT = 500, STRIPS = 10;

/** Every colour darker and a little bluer, as after sunset. The moving colours of water come to rest. */
ColourMap Night(double light)
{
	constexpr uint8_t CALM_WATER = 128, MOONLIGHT = 130;
	ColourMap map{};
	for (int i = 1; i < 256; i++) {
		const Rgb &c = PALETTE[i];
		const auto part = [light](int value, double tint, int least) {
			return static_cast<int>(value * light * tint) + least;
		};
		map[i] = NearestColour({part(c.r, 1, 0), part(c.g, 1.05, 4), part(c.b, 1.4, 14)});
	}
	for (int i = 217; i < 255; i++) {
		const bool glint = (i >= 222 && i < 227) || i >= 250;
		map[i] = glint ? MOONLIGHT : CALM_WATER;
	}
	return map;
}

/** The screens are stored as strips, so that each fits into a record. */
void PutStrips(Sheet &sheet, uint32_t first, const Picture &screen)
{
	constexpr int STRIP = HEIGHT / STRIPS;
	for (int k = 0; k < STRIPS; k++) {
		Picture strip = Part(screen, 0, k * STRIP, WIDTH, STRIP);
		strip.x = strip.y = 0;
		sheet.Put(SetFile::LOGOS, static_cast<int>(first) + k, std::move(strip));
	}
}

void Stars(Canvas &canvas, int count, int height)
{
	Randomizer random;
	random.SetSeed(7);
	for (int k = 0; k < count; k++) {
		const int column = static_cast<int>(random.Next(WIDTH)), row = static_cast<int>(random.Next(height));
		canvas.picture.Set(column, row, random.Next(4) == 0 ? 15 : 132);
	}
}

/** The valley at night, dark enough for white text everywhere. */
Picture HighScores(const Picture &land)
{
	const auto sky = RampColours(Ramp::SLATE);
	Canvas canvas(WIDTH, HEIGHT);
	canvas.Fill(Box(0, 0, WIDTH, HEIGHT), Paint{sky, 0});
	const Picture night = Recoloured(land, Night(0.27));
	const int top = HEIGHT - night.height;
	for (int row = 0; row < night.height; row++) {
		for (int column = 0; column < WIDTH; column++) {
			// The far end of the valley fades into the dark, woven ever closer.
			const int fade = (column * 7 + row * 13) % 16;
			if (row * 16 / 70 >= fade) canvas.picture.Set(column, top + row, night.At(column, row));
		}
	}
	Stars(canvas, 60, top);
	return canvas.picture;
}

/** A view in a frame of boards. */
void Window(Canvas &canvas, const Picture &view, int left, int top, int right, int bottom, Ramp boards)
{
	const auto wood = RampColours(boards);
	const double level = static_cast<double>(wood.size()) / 2;
	canvas.Fill(Box(left - 12, top - 12, right + 12, bottom + 12), Paint{wood, level - 0.5, -0.5, -1});
	canvas.Stroke({{left - 11.5, bottom + 11.5}, {left - 11.5, top - 11.5}, {right + 11.5, top - 11.5}}, 2,
		wood[wood.size() - 2]);
	canvas.Stroke(
		{{left - 11.5, bottom + 11.5}, {right + 11.5, bottom + 11.5}, {right + 11.5, top - 11.5}}, 2, wood[1]);
	canvas.Fill(Box(left - 2, top - 2, right + 2, bottom + 2), wood[0]);
	canvas.picture.Put(
		Part(view, (view.width - (right - left)) / 2, view.height - (bottom - top) - 20, right - left, bottom - top),
		left, top);
}

/** The company's office: papers and a lamp on the desk, the railway before the window. */
Picture Office(const Picture &land)
{
	const auto wall = RampColours(Ramp::SAND), wood = RampColours(Ramp::WOOD), grey = RampColours(Ramp::WHITE),
			   gold = RampColours(Ramp::GOLD);
	Canvas canvas(WIDTH, HEIGHT);
	canvas.Fill(Box(0, 0, WIDTH, HEIGHT), Paint{wall, 6.5});
	for (int column = 0; column < WIDTH; column += 40)
		canvas.Fill(Box(column, 0, column + 4, HEIGHT), wall[6]); // wallpaper
	canvas.Fill(Box(0, 0, WIDTH, 16), Paint{wood, 4, 0, -2});     // cornice
	canvas.Fill(Box(0, 16, WIDTH, 19), wood[1]);
	Window(canvas, land, 40, 226, 600, 424, Ramp::WOOD);
	for (int column : {226, 412}) canvas.Fill(Box(column, 226, column + 6, 424), Paint{wood, 4, -1, 0});

	canvas.Fill(Box(0, 438, WIDTH, HEIGHT), Paint{wood, 4, 0, -2}); // the desk
	canvas.Fill(Box(0, 438, WIDTH, 441), wood[6]);
	canvas.Draw({{60, 452}, {130, 446}, {142, 470}, {66, 478}}, Paint{grey, 9}, grey[1], 1); // letters
	canvas.Draw({{90, 455}, {164, 452}, {170, 476}, {92, 480}}, Paint{grey, 8}, grey[1], 1);
	for (int row = 459; row < 474; row += 4) canvas.Stroke({{100.0, row + 1.0}, {155.0, row - 1.0}}, 1, 6);
	canvas.Fill(Oval(540, 464, 30, 8), wood[0]); // a lamp
	canvas.Draw(Oval(536, 460, 26, 7), Paint{gold, 4, -2, 0}, gold[0], 1);
	canvas.Stroke({{536, 458}, {536, 406}}, 5, gold[4]);
	canvas.Draw({{506, 408}, {520, 376}, {552, 376}, {566, 408}}, Paint{RampColours(Ramp::MOSS), 3, -2, 0}, 88, 1.5);
	canvas.Fill(Oval(536, 408, 29, 4), gold[9]);
	canvas.Draw(Smooth({{436, 446}, {462, 446}, {460, 470}, {438, 470}}), Paint{RampColours(Ramp::RED), 6, -2, 0}, 179,
		1.2); // a cup
	canvas.Stroke(SmoothLine({{461, 450}, {470, 454}, {461, 464}}), 3, 163);
	return canvas.picture;
}

void Firework(Canvas &canvas, double x, double y, double size, Ramp ramp)
{
	const auto colours = RampColours(ramp);
	constexpr int RAYS = 14;
	for (int ray = 0; ray < RAYS; ray++) {
		const double angle = 2 * 3.14159265 * ray / RAYS, c = std::cos(angle), s = std::sin(angle);
		canvas.Stroke(SmoothLine({{x + c * size * 0.35, y + s * size * 0.35}, {x + c * size * 0.7, y + s * size * 0.68},
						  {x + c * size, y + s * size + size * 0.12}}),
			2, colours[colours.size() - 2]);
		canvas.Fill(Oval(x + c * size, y + s * size + size * 0.12, 2.2, 2.2), 15);
	}
}

/** The city celebrates: fireworks, a golden wheel with wings, and the lights of the whole line. */
Picture Celebration(const Picture &land)
{
	const auto gold = RampColours(Ramp::GOLD);
	Canvas canvas(WIDTH, HEIGHT);
	canvas.Fill(Box(0, 0, WIDTH, HEIGHT), Paint{RampColours(Ramp::SLATE), 0.6, 0, 1.2});
	Stars(canvas, 120, 210);
	for (const auto &[x, y, size, ramp] : {std::tuple{70.0, 50.0, 38.0, Ramp::GOLD}, {560.0, 44.0, 40.0, Ramp::ROSE},
			 {190.0, 40.0, 26.0, Ramp::SEA}, {455.0, 38.0, 24.0, Ramp::LIME}, {320.0, 42.0, 34.0, Ramp::AMBER}}) {
		Firework(canvas, x, y, size, ramp);
	}
	const auto paper = RampColours(Ramp::SAND);
	for (double side : {-1.0, 1.0}) { // the ends of a ribbon for the words
		canvas.Draw({{320 + side * 280, 100}, {320 + side * 318, 100}, {320 + side * 304, 140}, {320 + side * 318, 180},
						{320 + side * 280, 180}},
			Paint{paper, 4}, paper[1], 1.5);
	}
	canvas.Draw(Box(18, 84, WIDTH - 18, 168), Paint{paper, 6.6, 0, -0.6}, paper[1], 2);
	canvas.Stroke({{24, 90}, {WIDTH - 24, 90}, {WIDTH - 24, 162}, {24, 162}, {24, 90}}, 1.5, gold[4]);
	Window(canvas, land, 40, 236, 600, 456, Ramp::GOLD);

	for (double side : {-1.0, 1.0}) { // wings
		for (int feather = 0; feather < 4; feather++) {
			const double y = 196 + feather * 8.0, reach = 96 - feather * 18.0;
			canvas.Draw(Smooth({{320 + side * 18, y + 6}, {320 + side * reach * 0.7, y - 8},
							{320 + side * reach, y - 14}, {320 + side * reach * 0.8, y + 4}}),
				Paint{gold, 5.5 - feather * 0.5, 0, -2}, gold[1]);
		}
	}
	canvas.Draw(Oval(320, 214, 30, 30), Paint{gold, 5, -2, -3}, gold[0], 2);
	canvas.Fill(Oval(320, 214, 21, 21), gold[1]);
	for (int spoke = 0; spoke < 4; spoke++) {
		const double angle = 3.14159265 * spoke / 4, c = std::cos(angle) * 22, s = std::sin(angle) * 22;
		canvas.Stroke({{320 - c, 214 - s}, {320 + c, 214 + s}}, 4, gold[6]);
	}
	canvas.Draw(Oval(320, 214, 7, 7), Paint{gold, 7, -1, -2}, gold[2], 1);
	return canvas.picture;
}

/** A picture at half its size, in the entries nearest to the mean of four pixels. */
Picture Halved(const Picture &picture, const Palette &shown)
{
	Picture half(picture.width / 2, picture.height / 2);
	for (int row = 0; row < half.height; row++) {
		for (int column = 0; column < half.width; column++) {
			Rgb sum{2, 2, 2};
			for (int k = 0; k < 4; k++) {
				const Rgb &c = shown[picture.At(2 * column + k % 2, 2 * row + k / 2)];
				sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b};
			}
			half.Set(column, row, NearestColour({sum.r / 4, sum.g / 4, sum.b / 4}));
		}
	}
	return half;
}

/** The part of a land's view that shows best what the climate is. */
struct Outlook {
	Climate climate;
	int column, row;
};

constexpr Outlook OUTLOOKS[] = {
	{Climate::TEMPERATE, 418, 22}, {Climate::ARCTIC, 490, 28}, {Climate::TROPIC, 140, 0}, {Climate::TOYLAND, 392, 58}};

/** Marks what is chosen: white, and a black line towards the view, which may be white itself. */
void Frame(Picture &icon, int left, int top, int columns, int rows)
{
	constexpr int WHITE = 15, BLACK = 1, WIDTH = 4;
	for (int ring = 0; ring < WIDTH; ring++, left++, top++, columns -= 2, rows -= 2) {
		const int colour = ring < WIDTH - 1 ? WHITE : BLACK;
		icon.Fill(left, top, columns, 1, colour);
		icon.Fill(left, top + rows - 1, columns, 1, colour);
		icon.Fill(left, top, 1, rows, colour);
		icon.Fill(left + columns - 1, top, 1, rows, colour);
	}
}

void PutClimate(Sheet &sheet, int index, const Picture &land)
{
	constexpr int ICON_WIDTH = 74, ICON_HEIGHT = 52, FRAME = 1;
	const Outlook &outlook = OUTLOOKS[index];
	const int width = ICON_WIDTH - 1 - 2 * FRAME, height = ICON_HEIGHT - 1 - 2 * FRAME;
	const Picture view = Halved(Part(land, outlook.column, outlook.row, 2 * width, 2 * height),
		ShownPalette(outlook.climate == Climate::TOYLAND));
	for (int lowered = 0; lowered < 2; lowered++) {
		Picture icon(ICON_WIDTH, ICON_HEIGHT);
		icon.Fill(lowered, lowered, ICON_WIDTH - 1, ICON_HEIGHT - 1, 1);
		icon.Put(view, lowered + FRAME, lowered + FRAME);
		if (lowered != 0) Frame(icon, 1, 1, ICON_WIDTH - 1, ICON_HEIGHT - 1);
		sheet.Put(SetFile::LOGOS, static_cast<int>(SPR_ICON_CLIMATES) + 2 * index + lowered, std::move(icon));
	}
}

const Group screens("screens", [](Sheet &sheet) {
	const Picture land = world::DrawScene(Climate::TEMPERATE);
	PutStrips(sheet, SPR_HIGHSCORE_BACKGROUND, HighScores(land));
	PutStrips(sheet, SPR_END_ORDINARY, Office(land));
	PutStrips(sheet, SPR_END_TOP_SCORE, Celebration(land));
	PutClimate(sheet, 0, land);
});

const Group climates("climates", [](Sheet &sheet) {
	for (int k = 1; k < 4; k++) PutClimate(sheet, k, world::DrawScene(OUTLOOKS[k].climate));
});

} // namespace

} // namespace art
