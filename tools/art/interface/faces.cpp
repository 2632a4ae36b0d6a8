/**
 * Parts of the managers' faces.
 *
 * Every part is drawn on a portrait of its own and then cut out, so that any parts fit together: the head's middle line
 * stands at column 46, eyes lie at row 57, the nose ends at 74, the mouth at 85. Parts follow each other in the order
 * in which the game lays them over the background. Invariant: a part stays inside its frame of the portrait.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/canvas.h"

namespace art {

namespace {

// The size of the canvas on which each part is drawn. The loops over WIDTH * HEIGHT below rely on
// it, taking i % WIDTH as the column and i / WIDTH as the row.
constexpr int WIDTH = 92, HEIGHT = 119;
constexpr double MIDDLE = 46;
constexpr double EYE = 11.5; ///< from the middle line to the middle of an eye
constexpr double EYE_ROW = 57, MOUTH_ROW = 85;

// The drawing functions for head, chin, eyes, nose and mouth take their colours from here, so that
// parts of the same skin match where they meet. `level` is the place on the ramp of fully lit
// skin, and the functions darken from there.
struct Skin {
	std::array<uint8_t, 7> ramp;
	double level;
	uint8_t edge; ///< outline of head, nose and chin
	uint8_t line; ///< mouths and wrinkles
	double shade; ///< how much darker the side away from the light is
};

// Light skin sits at 6, the last entry of its ramp, so a positive change has no effect on it;
// ShadeAt clamps it. Dark skin at 4 has two lighter entries left.
constexpr Skin LIGHT = {{115, 116, 117, 118, 119, 120, 121}, 6, 116, 113, 1.0};
constexpr Skin DARK = {{104, 112, 113, 114, 115, 116, 117}, 4, 112, 104, 0.9};

using Ramps = std::span<const uint8_t>;

// The paint only refers to the ramp inside `skin`, so the skin must live at least as long as the
// paint.
Paint Flesh(const Skin &skin, double change = 0) { return {skin.ramp, skin.level + change}; }

/** Both halves of a shape of which the right one is given, from top to bottom. */
Outline BothSides(const Outline &right)
{
	// The right half is kept and its mirror image added from bottom to top, which makes one ring
	// without a crossing: {60, 17} gets the partner {32, 17}. Points exactly on the middle line
	// are not repeated.
	Outline shape = right;
	for (size_t i = right.size(); i-- > 0;) {
		if (right[i].x != MIDDLE) shape.push_back({2 * MIDDLE - right[i].x, right[i].y});
	}
	return shape;
}

/** Skin with a darker rim on the right. */
void FillSkin(Canvas &canvas, const Outline &shape, const Skin &skin)
{
	// The whole shape is laid down in the darker tone, then a copy whose right half is squeezed to
	// 82 percent is put over it in the lit tone. A point at 72.5 moves to about 67.7, so the rim
	// is nearly 5 pixels wide there and fades towards the middle line.
	canvas.Fill(shape, Flesh(skin, -skin.shade));
	Outline lit = shape;
	for (Point &p : lit) {
		if (p.x > MIDDLE) p.x = MIDDLE + (p.x - MIDDLE) * 0.82;
	}
	canvas.Fill(lit, Flesh(skin));
}

// Strokes the given line and its mirror image, so callers state the right side only.
void StrokeBoth(Canvas &canvas, const Outline &line, double width, uint8_t colour)
{
	canvas.Stroke(line, width, colour);
	canvas.Stroke(MirroredAt(line, MIDDLE), width, colour);
}

// The order builds depth: neck first, then the ears, then the head, which covers the top of the
// neck and the inner halves of the ears. The neck runs down to the lower edge of the portrait, so
// that it can show through a neckline.
void DrawHead(Canvas &canvas, const Skin &skin, bool woman)
{
	// Half the width of the neck, and the distance of the ears from the middle line. The ears'
	// middles lie close to the edge of the head, so about half of each remains visible.
	const double neck = woman ? 9 : 12, ear = woman ? 25.5 : 27;
	canvas.Fill({{MIDDLE - neck, 80}, {MIDDLE + neck, 80}, {MIDDLE + neck + 4, 119}, {MIDDLE - neck - 4, 119}},
		Flesh(skin, -1.5));
	StrokeBoth(canvas, {{MIDDLE + neck, 84}, {MIDDLE + neck, 96}, {MIDDLE + neck + 4, 119}}, 1.2, skin.edge);
	for (double side : {-1.0, 1.0}) {
		// The ear on the right is darker, in keeping with the rim of FillSkin.
		canvas.Draw(Oval(MIDDLE + side * ear, 60, 4.5, woman ? 7 : 8), Flesh(skin, side > 0 ? -1 : -0.3), skin.edge);
		canvas.Stroke(
			SmoothLine({{MIDDLE + side * (ear + 1), 55}, {MIDDLE + side * (ear + 2), 60}, {MIDDLE + side * ear, 64}}),
			1, skin.edge);
	}
	const Outline head = Smooth(BothSides(
		woman ? Outline{{MIDDLE, 14}, {60, 17}, {69, 30}, {70.5, 50}, {69, 65}, {66, 77}, {56, 88}, {MIDDLE, 91}}
			  : Outline{{MIDDLE, 13}, {62, 17}, {71, 31}, {72.5, 50}, {70, 66}, {66, 78}, {57, 88}, {MIDDLE, 91}}));
	FillSkin(canvas, head, skin);
	Outline closed = head;
	closed.push_back(head.front());
	canvas.Stroke(closed, 1.2, skin.edge);
	if (!woman) return;
	for (double side : {-1.0, 1.0}) canvas.Fill(Oval(MIDDLE + side * 15, 72, 4.5, 3), Flesh(skin, -0.5)); // cheeks
}

// The order is the order of the chin sprites for light men, because a variant number is cast
// straight to this type.
enum class Chin { ROUND, SQUARE, POINTED, DOUBLE };

// Draws the lower edge of the face once more, from row 77 down. All four jaws reach below the
// head's own chin at row 91 and so hide it. Only the jaw line is stroked and not the straight
// upper edge, or a line would cross the cheeks.
void DrawChin(Canvas &canvas, const Skin &skin, Chin chin)
{
	constexpr double side = 20.5;
	Outline jaw;
	// A new chin needs its own case: without one `jaw` stays empty, and SmoothLine needs at least
	// one point.
	switch (chin) {
		case Chin::ROUND:
			jaw = {{MIDDLE + side, 77}, {MIDDLE + side - 3.5, 85}, {MIDDLE + 10, 92.5}, {MIDDLE, 95.5}};
			break;
		case Chin::SQUARE:
			jaw = {{MIDDLE + side, 77}, {MIDDLE + side - 1, 86}, {MIDDLE + 13, 94}, {MIDDLE, 95.5}};
			break;
		case Chin::POINTED:
			jaw = {{MIDDLE + side, 77}, {MIDDLE + side - 6, 85}, {MIDDLE + 6.5, 93.5}, {MIDDLE, 96.5}};
			break;
		case Chin::DOUBLE:
			jaw = {{MIDDLE + side, 77}, {MIDDLE + side - 0.5, 87}, {MIDDLE + 13, 95}, {MIDDLE, 97}};
			break;
	}
	const Outline line = SmoothLine(jaw);
	// SmoothLine ends exactly on its last point, which lies on the middle line, so BothSides joins
	// the halves there without doubling it.
	FillSkin(canvas, BothSides(line), skin);
	StrokeBoth(canvas, line, 1.2, skin.edge);
	if (chin == Chin::DOUBLE)
		canvas.Stroke(SmoothLine({{MIDDLE - 10, 90}, {MIDDLE, 93}, {MIDDLE + 10, 90}}), 1, skin.edge);
	if (chin == Chin::SQUARE) canvas.Stroke({{MIDDLE, 90}, {MIDDLE, 92}}, 1, skin.edge); // a dimple
}

// A positive slope raises the outer ends of the brows and a negative one lowers them. The lift is
// counted from the upper lid, so wider eyes push their brows up as well.
struct Eyes {
	double open;        ///< half of an eye's height
	double brow, slope; ///< thickness of the brows, and how much their outer ends lie higher
	double lift;        ///< from eye to brow
	uint8_t brow_colour;
};

// Works from the back to the front for each eye: the white, the iris and pupil, a point of light,
// the lids, and the brow. `side` is -1 for the left eye and 1 for the right, and multiplying by it
// turns inner and outer ends round.
void DrawEyes(Canvas &canvas, const Skin &skin, const Eyes &eyes, bool woman, bool brown)
{
	const std::array<uint8_t, 3> iris =
		brown ? std::array<uint8_t, 3>{112, 114, 116} : std::array<uint8_t, 3>{199, 201, 203};
	for (double side : {-1.0, 1.0}) {
		const double x = MIDDLE + side * EYE, half = woman ? 6.5 : 6;
		// The eye opens upwards by `open` but downwards by only 0.8 of it. Four points are enough,
		// as Smooth rounds them to an almond.
		const Outline lids = Smooth({{x - half, EYE_ROW + 0.3}, {x, EYE_ROW - eyes.open}, {x + half, EYE_ROW + 0.3},
			{x, EYE_ROW + eyes.open * 0.8}});
		canvas.Fill(lids, 15);
		// Iris and pupil are drawn on a canvas of their own, because they are round and may be
		// higher than the eye is open. They are then copied through the white of the eye.
		Canvas ball(WIDTH, HEIGHT);
		ball.Fill(Oval(x, EYE_ROW - 0.2, 3.2, 3.4), iris[1]);
		ball.Fill(Oval(x, EYE_ROW + 1, 2.2, 1.8), iris[2]);
		ball.Fill(Oval(x, EYE_ROW - 0.2, 1.6, 1.7), 1);
		for (int i = 0; i < WIDTH * HEIGHT; i++) { // only between the lids
			const int column = i % WIDTH, row = i / WIDTH;
			// Entry 15 serves as the mask here, so the eye must be filled with exactly this entry
			// beforehand. Changing one of the two without the other would leave the eye blank.
			if (canvas.picture.At(column, row) == 15 && ball.picture.At(column, row) != 0)
				canvas.picture.Set(column, row, ball.picture.At(column, row));
		}
		// Set after the iris has been copied, as it would otherwise be painted over.
		canvas.picture.Set(static_cast<int>(x) - 1, static_cast<int>(EYE_ROW) - 2, 15);
		canvas.Stroke(SmoothLine({{x - half - 0.5, EYE_ROW + 0.5}, {x, EYE_ROW - eyes.open - 0.4},
						  {x + half + 0.5, EYE_ROW + 0.5}}),
			woman ? 2 : 1.4, 1);
		canvas.Stroke(SmoothLine({{x - half + 2, EYE_ROW + eyes.open * 0.7 + 0.4}, {x, EYE_ROW + eyes.open * 0.8 + 0.8},
						  {x + half - 2, EYE_ROW + eyes.open * 0.7 + 0.4}}),
			1, skin.edge);
		if (woman) canvas.Stroke({{x + side * half, EYE_ROW}, {x + side * (half + 2.5), EYE_ROW - 2.5}}, 1.4, 1);
		// For the calmest man's eyes, open by 3.2 with a lift of 4.5, the brow lies at 57 - 7.7 =
		// 49.3.
		const double brow = EYE_ROW - eyes.open - eyes.lift;
		// The line starts at the end near the nose, arches beyond the middle of the eye and ends
		// outside. The slope counts in full at the outer end and by half at the arch.
		canvas.Stroke(SmoothLine({{x - side * 6, brow + 0.5}, {x + side, brow - 1.2 - eyes.slope / 2},
						  {x + side * 7.5, brow + 0.8 - eyes.slope}}),
			eyes.brow, eyes.brow_colour);
	}
}

// `width` is measured from the middle line to a nostril's wing, so it is half of the nose;
// `bottom` is a row of the portrait.
struct Nose {
	double width, bottom;
	bool hooked;
};

// A nose has no filled skin of its own apart from the shaded side; the bridge and the lit side are
// the head showing through. Shadow, hook and base are therefore placed by hand around the middle
// line.
void DrawNose(Canvas &canvas, const Skin &skin, const Nose &nose)
{
	const double w = nose.width, b = nose.bottom;
	canvas.Fill(Smooth({{MIDDLE + 1, 60}, {MIDDLE + 2.5, 66}, {MIDDLE + w, b - 2}, {MIDDLE + 1, b}}),
		Flesh(skin, -skin.shade)); // shaded side
	if (nose.hooked) canvas.Stroke(SmoothLine({{MIDDLE + 2, 59}, {MIDDLE + 4, 64}, {MIDDLE + 3, 69}}), 1, skin.edge);
	// The base line rises at both wings and dips one row below `bottom` at the tip.
	const Outline base = SmoothLine({{MIDDLE - w, b - 3.5}, {MIDDLE - w - 0.3, b - 1}, {MIDDLE - w / 2, b - 0.3},
		{MIDDLE, b + 1}, {MIDDLE + w / 2, b - 0.3}, {MIDDLE + w + 0.3, b - 1}, {MIDDLE + w, b - 3.5}});
	canvas.Stroke(base, 1.2, skin.edge);
	// Nostrils sit at 0.55 of the half width, so they move apart as the nose gets broader.
	for (double side : {-1.0, 1.0}) canvas.Fill(Oval(MIDDLE + side * w * 0.55, b - 0.3, 1.3, 0.9), skin.line);
}

struct Mouth {
	double half, curve; ///< half of its width; how much its corners lie higher than its middle
	double open;        ///< height of the teeth that show
};

// An empty `lips` means a mouth without colour: it gets a stronger line and a shadow below instead
// of painted lips. Lips come first, and teeth or the closing line go over them.
void DrawMouth(Canvas &canvas, const Skin &skin, const Mouth &mouth, Ramps lips)
{
	const double y = MOUTH_ROW, h = mouth.half, c = mouth.curve;
	// Rows count downwards, so subtracting a positive curve lifts the corners into a smile and a
	// negative one pulls them down.
	const Point left = {MIDDLE - h, y - c}, right = {MIDDLE + h, y - c};
	if (!lips.empty()) {
		const double fullness = 2.4;
		// The upper lip has two peaks with a dip between them, and the lower lip sinks further the
		// wider the mouth is open.
		canvas.Fill(Smooth({left, {MIDDLE - h / 3, y - fullness}, {MIDDLE, y - fullness + 1},
						{MIDDLE + h / 3, y - fullness}, right, {MIDDLE, y + fullness + mouth.open + c * 0.4}}),
			Paint{lips, 2, 0, 1.5});
	}
	if (mouth.open > 0) {
		const Outline gap = Smooth({left, {MIDDLE, y - 0.5 + c * 0.2}, right, {MIDDLE, y + mouth.open + c * 0.4}});
		canvas.Draw(gap, Paint{RampColours(Ramp::WHITE), 8}, skin.line, 1);
	} else {
		canvas.Stroke(SmoothLine({left, {MIDDLE, y + c * 0.3}, right}), lips.empty() ? 1.5 : 1, skin.line);
	}
	// The shadow under the lower lip moves down with `open`, so it keeps its distance from the
	// teeth.
	if (lips.empty())
		canvas.Stroke(SmoothLine({{MIDDLE - h / 2, y + 3.5 + mouth.open}, {MIDDLE, y + 4.2 + mouth.open},
						  {MIDDLE + h / 2, y + 3.5 + mouth.open}}),
			1, skin.edge);
}

// A moustache part brings a nose and a closed mouth along. They are drawn first, so that the hair
// lies over the space between them.
void DrawMoustache(Canvas &canvas, const Skin &skin, int variant, Ramps hair)
{
	DrawNose(canvas, skin, {4.8, 74, false});
	DrawMouth(canvas, skin, {7, 0.5, 0}, {});
	// Right halves from the middle line outwards and back to it; BothSides adds the left. The
	// index is the variant, so these three fit the count of 3 given to Album::Add.
	const Outline shapes[] = {
		{{MIDDLE, 76.5}, {54, 77}, {60, 82}, {61, 88}, {56, 85.5}, {MIDDLE, 83.5}},         // walrus
		{{MIDDLE, 77}, {53, 77.5}, {59, 81}, {63.5, 77}, {62, 83}, {55, 84}, {MIDDLE, 81}}, // turned up
		{{MIDDLE, 78.5}, {53, 79}, {57.5, 82}, {52, 81.5}, {MIDDLE, 81}},                   // thin
	};
	canvas.Draw(Smooth(BothSides(shapes[variant])), Paint{hair, 4, -1.5, -1.5}, hair[1], 1);
}

/** Hair over a skull: the outer line and the line at forehead and temples, right halves from the top. */
struct HairShape {
	// Both lines should end in the same row and close together, as in SHORT_HAIR at {73, 56} and
	// {71, 56}. DrawHair joins the ends by a straight edge that gets no stroke.
	Outline outer, inner;
};

// Fills the band between the two lines as a single shape, so that one run of light spans the whole
// head, and then strokes both lines. The ramp needs at least two entries, because entries 0 and 1
// are the edge colours.
void DrawHair(Canvas &canvas, const HairShape &shape, Ramps hair, double level)
{
	const Outline outer = SmoothLine(shape.outer), inner = SmoothLine(shape.inner);
	const Outline left_outer = MirroredAt(outer, MIDDLE), left_inner = MirroredAt(inner, MIDDLE);
	// One ring is built: up the left outer line, down the right one, back up along the right inner
	// line and down the left inner one. The reversed ranges matter, as any part taken the other
	// way would make the ring cross itself.
	Outline whole(left_outer.rbegin(), left_outer.rend());
	whole.insert(whole.end(), outer.begin(), outer.end());
	whole.insert(whole.end(), inner.rbegin(), inner.rend());
	whole.insert(whole.end(), left_inner.begin(), left_inner.end());
	canvas.Fill(whole, Paint{hair, level, -0.8, -1.6});
	StrokeBoth(canvas, outer, 1.2, hair[0]);
	StrokeBoth(canvas, inner, 1.2, hair[1]);
}

// Fine lines over hair that is already filled; calling this before DrawHair would bury them.
void Strands(Canvas &canvas, const std::vector<Outline> &lines, uint8_t colour)
{
	for (const Outline &line : lines) canvas.Stroke(SmoothLine(line), 1, colour);
}

/** A head of small curls along a line. */
void Curls(Canvas &canvas, const Outline &places, double size, Ramps hair, double level)
{
	// Places are drawn in the order given, and each curl covers part of those before it. The lists
	// therefore mostly begin at the sides and end towards the crown. `size` is a radius.
	for (const Point &p : places) canvas.Draw(Oval(p.x, p.y, size, size), Paint{hair, level, -1, -2}, hair[1], 1);
}

const HairShape SHORT_HAIR = {
	{{MIDDLE, 7}, {64, 11}, {74.5, 26}, {75, 44}, {73, 56}}, {{MIDDLE, 25}, {60, 25}, {67, 34}, {69, 46}, {71, 56}}};

// Seven entries per colour, from dark to light. A level given to DrawHair or Curls is a place on
// them from 0 to 6, and the first entries double as outlines and strands, so the dark end has to
// stay at the front.
const uint8_t BROWN_HAIR[] = {104, 105, 106, 107, 108, 109, 110}, BLACK_HAIR[] = {1, 1, 2, 3, 4, 16, 17},
			  RED_HAIR[] = {72, 73, 61, 62, 63, 64, 192}, GREY_HAIR[] = {4, 6, 8, 10, 12, 13, 14},
			  BLOND_HAIR[] = {33, 34, 35, 36, 37, 38, 39};

// Variants 0 to 8 are the nine light men's heads of hair. The last one is the default case, so a
// new variant needs a case before it and a higher count in the call of Album::Add.
void DrawManHair(Canvas &canvas, int variant)
{
	switch (variant) {
		case 0: // parted at the side
			DrawHair(canvas, SHORT_HAIR, BROWN_HAIR, 4.5);
			// A lock laid over the short hair, a little lighter, gives the parting; the strands
			// then run from it to the right.
			canvas.Fill(
				Smooth({{34, 12}, {60, 14}, {71, 28}, {70, 38}, {58, 29}, {36, 24}}), Paint{BROWN_HAIR, 5, -1, -2});
			Strands(canvas,
				{{{34, 11}, {35, 18}, {33, 25}}, {{40, 13}, {56, 18}, {68, 32}}, {{38, 17}, {52, 22}, {66, 34}}},
				BROWN_HAIR[1]);
			break;
		case 1: // short and dark
			DrawHair(canvas, SHORT_HAIR, BLACK_HAIR, 3.5);
			break;
		case 2: // grey, receding
			DrawHair(canvas,
				{{{MIDDLE, 8}, {63, 12}, {74, 27}, {75, 44}, {73, 58}},
					{{MIDDLE, 17}, {56, 14}, {64, 22}, {68, 40}, {71, 58}}},
				GREY_HAIR, 4);
			break;
		case 3: // bald with a wreath
			// No hair line is drawn here, only a patch beside each temple, so the skull of the
			// head part stays visible on top.
			for (double side : {-1.0, 1.0}) {
				canvas.Draw(Smooth({{MIDDLE + side * 24, 36}, {MIDDLE + side * 29, 40}, {MIDDLE + side * 29.5, 54},
								{MIDDLE + side * 26, 57}, {MIDDLE + side * 25, 46}}),
					Paint{GREY_HAIR, 3, 0, -1}, GREY_HAIR[0], 1);
			}
			canvas.Stroke(SmoothLine({{33, 20}, {38, 16}, {45, 15}}), 2, 39); // it shines
			break;
		case 4: // red curls
			Curls(canvas,
				{{21, 46}, {71, 46}, {19, 37}, {73, 37}, {22, 28}, {70, 28}, {28, 20}, {64, 20}, {36, 15}, {56, 15},
					{46, 13}, {34, 24}, {58, 24}, {46, 22}},
				6.5, RED_HAIR, 5);
			break;
		case 5: // combed back
			DrawHair(canvas,
				{{{MIDDLE, 8}, {62, 11}, {73, 25}, {74.5, 44}, {73, 60}},
					{{MIDDLE, 20}, {58, 22}, {65, 32}, {69, 46}, {71, 60}}},
				BROWN_HAIR, 3);
			Strands(canvas,
				{{{40, 20}, {41, 14}, {44, 9}}, {{48, 20}, {48, 14}, {48, 8}}, {{56, 22}, {56, 15}, {54, 10}},
					{{33, 23}, {35, 16}, {39, 10}}, {{62, 27}, {63, 20}, {60, 13}}},
				BROWN_HAIR[0]);
			break;
		case 6: // a blond mop
			DrawHair(canvas,
				{{{MIDDLE, 6}, {66, 9}, {77, 26}, {77.5, 48}, {74, 62}},
					{{MIDDLE, 33}, {58, 35}, {68, 38}, {70, 50}, {71, 62}}},
				BLOND_HAIR, 5);
			Strands(canvas,
				{{{44, 8}, {38, 20}, {39, 32}}, {{48, 8}, {54, 20}, {53, 33}}, {{40, 9}, {28, 20}, {25, 36}},
					{{54, 9}, {65, 20}, {67, 36}}},
				BLOND_HAIR[1]);
			break;
		case 7: // cropped
			DrawHair(canvas,
				{{{MIDDLE, 10}, {61, 13}, {72, 27}, {73.5, 42}, {72, 50}},
					{{MIDDLE, 20}, {59, 21}, {67, 30}, {70, 42}, {71, 50}}},
				GREY_HAIR, 2);
			break;
		default: // white and wild
			Curls(canvas, {{17, 52}, {75, 52}, {16, 42}, {76, 42}, {18, 32}, {74, 32}, {23, 23}, {69, 23}}, 7,
				GREY_HAIR, 5.5);
			break;
	}
}

// Hair that falls below the ears leaves the face free because its inner line runs down beside the
// cheeks. Five variants, the last again as the default case.
void DrawWomanHair(Canvas &canvas, int variant)
{
	switch (variant) {
		case 0: // bob
			DrawHair(canvas,
				{{{MIDDLE, 6}, {67, 10}, {78, 30}, {79, 60}, {75, 82}, {67, 80}},
					{{MIDDLE, 27}, {60, 28}, {66, 40}, {67, 58}, {67, 80}}},
				BROWN_HAIR, 4.5);
			Strands(canvas,
				{{{46, 8}, {33, 14}, {27, 34}}, {{46, 8}, {60, 14}, {66, 34}}, {{72, 34}, {74, 54}, {71, 76}},
					{{20, 34}, {18, 54}, {21, 76}}},
				BROWN_HAIR[2]);
			break;
		case 1: // bun
			// The bun is drawn before the hair, which then covers its lower half. In the other
			// order it would float in front of the forehead.
			canvas.Draw(Oval(MIDDLE, 10, 11, 7), Paint{GREY_HAIR, 3.5, -1, -2}, GREY_HAIR[0]);
			DrawHair(canvas,
				{{{MIDDLE, 10}, {62, 13}, {73, 28}, {73.5, 46}, {71.5, 56}},
					{{MIDDLE, 22}, {58, 25}, {66, 36}, {68, 48}, {70, 56}}},
				GREY_HAIR, 3.5);
			break;
		case 2: // long waves
			// The outer line swings out and in three times before it ends at row 101, where the
			// hair is cut off straight. That is also the last row of the frame for this part.
			DrawHair(canvas,
				{{{MIDDLE, 5}, {68, 9}, {80, 30}, {78, 50}, {83, 70}, {79, 90}, {84, 101}, {70, 101}},
					{{MIDDLE, 22}, {59, 26}, {67, 42}, {67, 60}, {65, 80}, {70, 101}}},
				BLOND_HAIR, 5);
			Strands(canvas,
				{{{48, 8}, {64, 16}, {71, 36}}, {{44, 8}, {28, 16}, {21, 36}}, {{74, 40}, {73, 56}, {78, 74}, {75, 96}},
					{{18, 40}, {19, 56}, {14, 74}, {17, 96}}},
				BLOND_HAIR[1]);
			break;
		case 3: // curls
			Curls(canvas,
				{{15, 76}, {77, 76}, {14, 66}, {78, 66}, {15, 55}, {77, 55}, {16, 44}, {76, 44}, {18, 33}, {74, 33},
					{23, 23}, {69, 23}, {31, 15}, {61, 15}, {40, 12}, {52, 12}, {28, 28}, {64, 28}, {36, 21}, {56, 21},
					{46, 19}},
				7, RED_HAIR, 4.5);
			break;
		default: // short cut with a fringe to one side
			DrawHair(canvas,
				{{{MIDDLE, 7}, {65, 10}, {76, 28}, {76, 48}, {70, 62}},
					{{MIDDLE, 24}, {60, 26}, {66, 40}, {67, 52}, {70, 62}}},
				BLACK_HAIR, 3.5);
			// The fringe reaches across the forehead to the left only, so it cannot be given as a
			// HairShape, which is mirrored. It is drawn as a shape of its own on top.
			canvas.Draw(Smooth({{60, 11}, {66, 24}, {52, 33}, {26, 40}, {28, 24}, {40, 12}}),
				Paint{BLACK_HAIR, 4, -1, -2}, BLACK_HAIR[0], 1);
			break;
	}
}

void DrawManHairDark(Canvas &canvas, int variant)
{
	// Shared by the first two variants, which differ in colour and level.
	const HairShape cap = {
		{{MIDDLE, 9}, {62, 12}, {73, 27}, {74, 42}, {72, 52}}, {{MIDDLE, 23}, {61, 23}, {67, 31}, {69, 42}, {71, 52}}};
	switch (variant) {
		case 0: DrawHair(canvas, cap, BLACK_HAIR, 2.5); break;
		case 1: DrawHair(canvas, cap, GREY_HAIR, 3); break;
		case 2: // shaved
			// The only mark is a highlight on the bare head, with the same line as for the bald
			// light man but in an entry that suits the darker skin.
			canvas.Stroke(SmoothLine({{33, 20}, {38, 16}, {45, 15}}), 2, 118);
			break;
		case 3:
			Curls(canvas,
				{{21, 44}, {71, 44}, {20, 35}, {72, 35}, {23, 26}, {69, 26}, {29, 19}, {63, 19}, {37, 15}, {55, 15},
					{46, 14}, {35, 23}, {57, 23}, {46, 21}},
				5.5, BLACK_HAIR, 3.5);
			break;
		default: // flat top
			// Given corner by corner and not passed through Smooth, so that the top stays level
			// and the edges sharp.
			canvas.Draw({{23, 9}, {69, 9}, {73, 14}, {74, 48}, {70, 50}, {68, 30}, {60, 23}, {32, 23}, {24, 30},
							{22, 50}, {18, 48}, {19, 14}},
				Paint{BLACK_HAIR, 3, -1, -1.5}, BLACK_HAIR[0]);
			break;
	}
}

// Four variants with the default as the last. The headscarf uses the same DrawHair as real hair,
// with a ramp of cloth in place of a hair colour.
void DrawWomanHairDark(Canvas &canvas, int variant)
{
	switch (variant) {
		case 0: // braids
			DrawHair(canvas,
				{{{MIDDLE, 8}, {63, 12}, {74, 28}, {75, 46}, {72, 56}},
					{{MIDDLE, 22}, {58, 25}, {66, 36}, {68, 46}, {70, 56}}},
				BLACK_HAIR, 3);
			// Each braid is a chain of seven ovals from row 54 to row 96. They are 9 high and 7
			// apart, so neighbours overlap by 2 rows and look plaited, and each lies 0.4 further
			// out than the one above.
			for (double side : {-1.0, 1.0}) {
				for (int k = 0; k < 7; k++)
					canvas.Draw(Oval(MIDDLE + side * (29 + k * 0.4), 54 + k * 7, 4.5, 4.5),
						Paint{BLACK_HAIR, 4, -1, -2}, BLACK_HAIR[0], 1);
			}
			// Lines that draw together towards the crown: the one at 34 passes 36.4 and ends at
			// 40, half as far from the middle as it began.
			for (double x : {34.0, 40.0, 52.0, 58.0})
				canvas.Stroke(
					SmoothLine({{x, 23}, {MIDDLE + (x - MIDDLE) * 0.8, 15}, {MIDDLE + (x - MIDDLE) * 0.5, 9}}), 1, 5);
			break;
		case 1:
			Curls(canvas,
				{{17, 56}, {75, 56}, {15, 46}, {77, 46}, {16, 35}, {76, 35}, {21, 24}, {71, 24}, {29, 16}, {63, 16},
					{38, 12}, {54, 12}, {46, 11}, {29, 27}, {63, 27}, {38, 21}, {54, 21}, {46, 20}},
				6.5, BLACK_HAIR, 3.8);
			break;
		case 2:
			DrawHair(canvas,
				{{{MIDDLE, 7}, {66, 10}, {77, 30}, {78, 60}, {76, 84}, {67, 84}},
					{{MIDDLE, 30}, {59, 31}, {66, 42}, {67, 60}, {67, 84}}},
				BLACK_HAIR, 3.2);
			break;
		default: { // headscarf
			const auto scarf = RampColours(Ramp::AMBER);
			DrawHair(canvas,
				{{{MIDDLE, 5}, {66, 10}, {77, 28}, {77, 48}, {72, 60}},
					{{MIDDLE, 26}, {60, 28}, {67, 38}, {69, 48}, {71, 60}}},
				scarf, 2.5);
			Strands(canvas, {{{24, 24}, {46, 15}, {68, 24}}, {{20, 36}, {46, 21}, {72, 36}}}, scarf[0]);
			canvas.Draw(Oval(72, 20, 6, 5), Paint{scarf, 3, 0, -1}, scarf[0]);
			break;
		}
	}
}

// Draws the coat, then the pattern, the shoulder seam and the lapels. The order keeps the checks
// off the seam and the lapels, which are painted over them.
void DrawJacket(Canvas &canvas, Ramps cloth, double level, bool woman, bool checked)
{
	// Takes the shoulders in: the upper one lies at column 82 for a man and at 78 for a woman.
	const double shoulder = woman ? 6 : 2;
	const Outline half =
		SmoothLine({{MIDDLE + 11, 92}, {64, 97}, {84 - shoulder, 102}, {91 - shoulder / 2, 109}, {92, 119}});
	Outline coat = half;
	// Two more points close the half along the lower edge and up the middle line to row 110. The
	// edge from there back to the collar leaves the opening for shirt and tie.
	coat.push_back({MIDDLE, 119});
	coat.push_back({MIDDLE, 110});
	// Three steps darker than the cloth, but not below the first entry: level 6 gives 3, level 1.5
	// gives 0.
	const uint8_t seam = cloth[static_cast<size_t>(std::max(0.0, level - 3))];
	for (const Outline &side : {coat, MirroredAt(coat, MIDDLE)}) canvas.Fill(side, Paint{cloth, level, -0.6, 0});
	if (checked) {
		for (int i = 0; i < WIDTH * HEIGHT; i++) {
			const int column = i % WIDTH, row = i / WIDTH;
			// Lines in every eighth column and row, on pixels of the coat only, since the rest
			// must stay transparent. The entry below the level is used, so checked cloth needs a
			// level of at least 1.
			if (canvas.picture.At(column, row) != 0 && (column % 8 == 3 || row % 8 == 3))
				canvas.picture.Set(column, row, cloth[static_cast<size_t>(level) - 1]);
		}
	}
	StrokeBoth(canvas, half, 1.4, seam);
	const Outline lapel = {
		{MIDDLE + 11, 92}, {MIDDLE + 21, 100}, {MIDDLE + 17, 104}, {MIDDLE + 19, 107}, {MIDDLE, 112}};
	for (const Outline &side : {lapel, MirroredAt(lapel, MIDDLE)})
		canvas.Draw(side, Paint{cloth, level + 0.8, 0, -0.5}, seam);
}

// The shirt front is a triangle with its point at row 112, where the lapels meet. Stripes are put
// on before the flaps, which therefore stay plain.
void DrawManCollar(Canvas &canvas, int variant)
{
	const auto linen = RampColours(Ramp::WHITE);
	canvas.Fill({{MIDDLE - 12, 92}, {MIDDLE + 12, 92}, {MIDDLE, 112}}, Paint{linen, 7.5, -1, 0});
	if (variant == 1) {
		for (int i = 0; i < WIDTH * HEIGHT; i++) {
			if (canvas.picture.At(i % WIDTH, i / WIDTH) != 0 && i % WIDTH % 4 == 1)
				canvas.picture.Set(i % WIDTH, i / WIDTH, 152);
		}
	}
	// Variant 3 has flaps that are shorter and lie closer to the neck; the others share one shape.
	const Outline flap = variant == 3
							 ? Outline{{MIDDLE + 3, 95}, {MIDDLE + 11, 89}, {MIDDLE + 12, 95}, {MIDDLE + 7, 99}}
							 : Outline{{MIDDLE + 2, 97}, {MIDDLE + 11, 88}, {MIDDLE + 15, 95}, {MIDDLE + 9, 104}};
	for (const Outline &side : {flap, MirroredAt(flap, MIDDLE)}) canvas.Draw(side, Paint{linen, 9}, 18, 1);
	if (variant == 2) StrokeBoth(canvas, {{MIDDLE + 8.5, 101}, {MIDDLE + 9, 101}}, 1.6, 18);
}

// Variants 0 to 3 are long ties and 4 and 5 are bows. The variant picks the ramp, and the level
// differs because the grey bow is meant dark and the gold one bright.
void DrawTie(Canvas &canvas, int variant)
{
	const Ramp ramps[] = {Ramp::RED, Ramp::BLUE, Ramp::FIR, Ramp::VIOLET, Ramp::GREY, Ramp::GOLD};
	const auto silk = RampColours(ramps[variant]);
	const double level = variant == 4 ? 1.5 : variant == 5 ? 6 : 4;
	if (variant >= 4) { // bow
		for (double side : {-1.0, 1.0})
			canvas.Draw({{MIDDLE, 97.5}, {MIDDLE + side * 10, 93}, {MIDDLE + side * 10, 103}, {MIDDLE, 99.5}},
				Paint{silk, level, 0, -1}, silk[0], 1);
		canvas.Draw(Box(MIDDLE - 2, 96, MIDDLE + 2, 101), Paint{silk, level + 1}, silk[0], 1);
		return;
	}
	// The blade widens from 4 to 12 pixels down to the lower edge. The knot is drawn after the
	// pattern and covers its upper end.
	canvas.Draw({{MIDDLE - 2, 101}, {MIDDLE + 2, 101}, {MIDDLE + 6, 119}, {MIDDLE - 6, 119}}, Paint{silk, level, -1, 0},
		silk[1], 1);
	if (variant == 1) {
		for (double y : {106.0, 111.0, 116.0}) canvas.Stroke({{MIDDLE - 3, y + 2}, {MIDDLE + 3, y - 2}}, 1.5, 153);
	}
	if (variant == 3) {
		for (const auto &[x, y] : {std::pair{45, 105}, {48, 109}, {44, 112}, {47, 115}})
			canvas.picture.Fill(x, y, 2, 2, 143);
	}
	canvas.Draw({{MIDDLE - 5, 96}, {MIDDLE + 5, 96}, {MIDDLE + 3, 102}, {MIDDLE - 3, 102}},
		Paint{silk, level + 0.8, -1, 0}, silk[1], 1);
}

/** A neckline is a hole through which the neck shows, since managers of every skin wear the same clothes. */
void CutNeckline(Canvas &canvas, const Outline &hole, uint8_t seam)
{
	// Filling with entry 0 makes the pixels transparent again, so this must follow the filling of
	// the blouse.
	canvas.Fill(hole, 0);
	Outline edge = hole;
	edge.push_back(hole.front());
	canvas.Stroke(edge, 1.2, seam);
	// Clears rows 0 to 90, which removes the upper part of the seam just stroked. The blouse
	// itself starts at row 91 and is not touched.
	canvas.Fill(Box(0, 0, WIDTH, 91), 0); // no seam across the throat
}

// The blouse is filled first and then cut open or covered, depending on the variant. The first two
// go through CutNeckline, while scarf and frills lie on top of the cloth.
void DrawWomanCollar(Canvas &canvas, int variant)
{
	constexpr uint8_t SEAM = 19;
	const auto linen = RampColours(Ramp::WHITE);
	canvas.Fill({{MIDDLE - 14, 91}, {MIDDLE + 14, 91}, {MIDDLE + 1, 112}, {MIDDLE - 1, 112}}, Paint{linen, 8, -1, 0});
	switch (variant) {
		case 0:
			CutNeckline(
				canvas, Smooth({{MIDDLE - 10, 86}, {MIDDLE + 10, 86}, {MIDDLE + 7, 98}, {MIDDLE - 7, 98}}), SEAM);
			break;
		case 1: CutNeckline(canvas, {{MIDDLE - 12, 87}, {MIDDLE + 12, 87}, {MIDDLE, 106}}, SEAM); break;
		case 2: { // scarf
			const auto silk = RampColours(Ramp::SEA);
			canvas.Draw(Smooth({{MIDDLE - 12, 90}, {MIDDLE, 95}, {MIDDLE + 12, 90}, {MIDDLE + 12, 97}, {MIDDLE, 102},
							{MIDDLE - 12, 97}}),
				Paint{silk, 4, -1, -1}, silk[1], 1);
			canvas.Draw({{MIDDLE - 1, 100}, {MIDDLE + 6, 99}, {MIDDLE + 9, 110}, {MIDDLE + 2, 111}},
				Paint{silk, 4.5, 0, -1}, silk[1], 1);
			break;
		}
		default: // frills
			// Five pairs of ovals close in on the middle line as they go down, from 12 to 2.4
			// pixels away and from row 91 to 107, along the edges of the blouse.
			for (int k = 0; k < 5; k++) {
				for (double side : {-1.0, 1.0})
					canvas.Draw(
						Oval(MIDDLE + side * (12 - k * 2.4), 91 + k * 4, 3.5, 3), Paint{linen, 9, 0, -1}, SEAM, 1);
			}
			break;
	}
}

// Both earrings hang from row 68, at columns 20 and 72, just below the ears of a woman's head.
void DrawEarrings(Canvas &canvas, int shape)
{
	for (double side : {-1.0, 1.0}) {
		const double x = MIDDLE + side * 26, y = 68;
		switch (shape) {
			case 0: canvas.Draw(Oval(x, y + 2, 2.3, 2.3), Paint{RampColours(Ramp::WHITE), 9}, 18, 1); break; // pearl
			case 1:
				canvas.Stroke(Oval(x, y + 5, 3, 4), 1.6, 67);
				canvas.picture.Set(static_cast<int>(x), static_cast<int>(y), 67);
				break; // ring
			default:
				canvas.Draw(Smooth({{x, y}, {x + 2.4, y + 7}, {x, y + 9}, {x - 2.4, y + 7}}),
					Paint{RampColours(Ramp::SEA), 5}, 155, 1);
				break; // drop
		}
	}
}

// Only lines are drawn and the lenses stay transparent, so the eyes show through. `second_group`
// changes the colour of the frame and nothing else.
void DrawGlasses(Canvas &canvas, int variant, bool second_group)
{
	const uint8_t frame = second_group ? (variant == 0 ? 66 : 14) : (variant == 0 ? 7 : 1);
	const double width = variant == 0 ? 1.2 : 2.6;
	for (double side : {-1.0, 1.0}) {
		const double x = MIDDLE + side * EYE;
		Outline glass =
			variant == 0
				? Oval(x, EYE_ROW, 8, 7)
				: Smooth({{x - 8, EYE_ROW - 6}, {x + 8, EYE_ROW - 6}, {x + 7, EYE_ROW + 6}, {x - 7, EYE_ROW + 6}});
		// Stroke does not close a line by itself, so the first point is repeated.
		glass.push_back(glass.front());
		canvas.Stroke(glass, width, frame);
		canvas.Stroke({{x + side * 8, EYE_ROW - 2}, {x + side * 16, EYE_ROW - 3}}, width, frame);
	}
	canvas.Stroke(
		SmoothLine({{MIDDLE - 4, EYE_ROW - 1}, {MIDDLE, EYE_ROW - 2.5}, {MIDDLE + 4, EYE_ROW - 1}}), width, frame);
}

// Three layers, each lighter and smaller than the one before, make a glow at the upper left, the
// side from which the faces are lit. The colours come from the company ramp.
void DrawBackground(Canvas &canvas)
{
	const auto wall = RampColours(Ramp::COMPANY);
	canvas.Fill(Box(0, 0, WIDTH, HEIGHT), Paint{wall, 3.5, 0, -2.5});
	canvas.Fill(Oval(30, 30, 46, 40), Paint{wall, 4.6, 0, -1});
	canvas.Fill(Oval(28, 26, 28, 22), Paint{wall, 5.2, 0, -0.8});
	canvas.Stroke(
		{{0.5, 0.5}, {WIDTH - 0.5, 0.5}, {WIDTH - 0.5, HEIGHT - 0.5}, {0.5, HEIGHT - 0.5}, {0.5, 0.5}}, 1, wall[1]);
}

/** Where a part may draw: its frame of the portrait. */
struct Frame {
	int x, y, width, height;
};

constexpr Frame WHOLE = {0, 0, WIDTH, HEIGHT};

// Gives each variant an empty canvas, so no part sees another, and stores it under the first
// number plus the variant. Whatever is drawn outside the frame is lost when the part is cut out.
class Album {
public:
	explicit Album(Sheet &sheet) : sheet(sheet) {}

	/** Draws `count` variants, numbered from `first` on. */
	template <typename Draw>
	void Add(uint32_t first, int count, const Frame &frame, Draw draw)
	{
		for (int variant = 0; variant < count; variant++) {
			Canvas canvas(WIDTH, HEIGHT);
			draw(canvas, variant);
			// Cut to the frame first and trimmed afterwards, so frames may be generous.
			this->sheet.Put(SetFile::BASE, static_cast<int>(first) + variant,
				Trimmed(Part(canvas.picture, frame.x, frame.y, frame.width, frame.height)));
		}
	}

private:
	Sheet &sheet;
};

/** Sixteen pairs of eyes from a few features; the first ones are the calmest. */
Eyes EyesOf(int variant, bool woman, const uint8_t (&brows)[4])
{
	constexpr double OPEN[] = {3.2, 2.4, 3.8, 2.9}, SLOPE[] = {0.5, 2, -1.5, 3};
	const double thickness = woman ? 1.2 + 0.4 * (variant / 8) : 1.8 + 0.8 * (variant / 4 % 3);
	return {
		OPEN[variant % 4], thickness, SLOPE[(variant + variant / 4) % 4], woman ? 5.5 : 4.5, brows[variant / 4 % 4]};
}

// Shared by both skins and by men and women, who use the first 12, 10 or 9 entries. A change here
// shows in several groups of sprites, and the longest needs all twelve.
constexpr Mouth MOUTHS[] = {{7, 0.8, 0}, {8, 1.8, 0}, {7, -0.7, 0}, {9, 2.2, 2.6}, {6, 1, 0}, {8.5, 2.6, 0},
	{7.5, 1.4, 2}, {9, 0.4, 0}, {6.5, 0, 0}, {10, 2.8, 3.4}, {7, 2, 1.4}, {8, -1.3, 0}};

// Stores the whole album of parts. The count in each call has to match the table or switch behind
// it, because the variant is used as an index without a check.
const Group faces("faces", [](Sheet &sheet) {
	Album album(sheet);
	album.Add(SPR_PORTRAIT_BACKGROUND, 1, WHOLE, [](Canvas &c, int) { DrawBackground(c); });

	// Both heads of a skin are single sprites. Capturing the skin by reference is fine, since Add
	// draws before it returns.
	const auto heads = [&](const Skin &skin, uint32_t man, uint32_t woman) {
		album.Add(man, 1, WHOLE, [&](Canvas &c, int) { DrawHead(c, skin, false); });
		album.Add(woman, 1, WHOLE, [&](Canvas &c, int) { DrawHead(c, skin, true); });
	};
	heads(LIGHT, SPR_FACE_MAN_1, SPR_FACE_WOMAN_1);
	heads(DARK, SPR_FACE_MAN_2, SPR_FACE_WOMAN_2);

	constexpr Frame CHIN = {24, 76, 44, 22};
	album.Add(SPR_CHIN_MAN_1, 4, CHIN, [](Canvas &c, int v) { DrawChin(c, LIGHT, static_cast<Chin>(v)); });
	album.Add(
		SPR_CHIN_MAN_2, 2, CHIN, [](Canvas &c, int v) { DrawChin(c, DARK, v == 0 ? Chin::ROUND : Chin::SQUARE); });
	album.Add(
		SPR_CHIN_WOMAN_2, 2, CHIN, [](Canvas &c, int v) { DrawChin(c, DARK, v == 0 ? Chin::ROUND : Chin::POINTED); });

	constexpr Frame EYES = {22, 46, 48, 18};
	// Four brow colours per skin; EyesOf moves on to the next after every four variants.
	constexpr uint8_t BROWS[] = {106, 104, 62, 6}, BLACK_BROWS[] = {1, 104, 2, 5};
	album.Add(
		SPR_EYES_MAN_1, 12, EYES, [&](Canvas &c, int v) { DrawEyes(c, LIGHT, EyesOf(v, false, BROWS), false, false); });
	album.Add(
		SPR_EYES_WOMAN_1, 16, EYES, [&](Canvas &c, int v) { DrawEyes(c, LIGHT, EyesOf(v, true, BROWS), true, false); });
	album.Add(SPR_EYES_MAN_2, 11, EYES,
		[&](Canvas &c, int v) { DrawEyes(c, DARK, EyesOf(v, false, BLACK_BROWS), false, true); });
	album.Add(SPR_EYES_WOMAN_2, 16, EYES,
		[&](Canvas &c, int v) { DrawEyes(c, DARK, EyesOf(v, true, BLACK_BROWS), true, true); });

	constexpr Frame MOUSTACHE = {27, 54, 38, 40};
	album.Add(SPR_MOUSTACHE_MAN_1, 3, MOUSTACHE,
		[](Canvas &c, int v) { DrawMoustache(c, LIGHT, v, v == 0 ? Ramps(GREY_HAIR) : Ramps(BROWN_HAIR)); });
	album.Add(SPR_MOUSTACHE_MAN_2, 3, MOUSTACHE,
		[](Canvas &c, int v) { DrawMoustache(c, DARK, v, v == 0 ? Ramps(GREY_HAIR) : Ramps(BLACK_HAIR)); });

	constexpr Nose NOSES[] = {{5.5, 74, false}, {6.5, 75, false}, {5, 76, true}, {4, 73, false}, {3.6, 74, false},
		{4.4, 74, false}, {4, 75, true}, {7, 74, false}};
	constexpr Nose BROAD_NOSES[] = {{6.5, 74, false}, {7.5, 75, false}, {6, 75, true}, {7, 73, false}};
	constexpr Nose SOFT_NOSES[] = {
		{5, 73, false}, {5.8, 74, false}, {5.4, 74, false}, {6.3, 73, false}, {4.6, 74, false}};
	// The frames of the three groups differ in width but are centred on column 46, wide enough for
	// the broadest nose in their table.
	album.Add(SPR_NOSE_1, 8, {37, 54, 18, 24}, [&](Canvas &c, int v) { DrawNose(c, LIGHT, NOSES[v]); });
	album.Add(SPR_NOSE_MAN_2, 4, {35, 54, 22, 24}, [&](Canvas &c, int v) { DrawNose(c, DARK, BROAD_NOSES[v]); });
	album.Add(SPR_NOSE_WOMAN_2, 5, {36, 54, 20, 24}, [&](Canvas &c, int v) { DrawNose(c, DARK, SOFT_NOSES[v]); });

	// Static, so that the lambdas below can refer to it without capturing anything. The remainder
	// by 3 passes through the colours in turn while the mouths change.
	static constexpr uint8_t LIPSTICK[][4] = {{179, 180, 162, 163}, {42, 43, 45, 46}, {122, 124, 125, 126}};
	album.Add(SPR_LIPS_MAN_1, 12, {32, 80, 28, 12}, [](Canvas &c, int v) { DrawMouth(c, LIGHT, MOUTHS[v], {}); });
	album.Add(SPR_LIPS_WOMAN_1, 10, {33, 80, 26, 12},
		[](Canvas &c, int v) { DrawMouth(c, LIGHT, MOUTHS[v], LIPSTICK[v % 3]); });
	album.Add(SPR_LIPS_MAN_2, 9, {31, 79, 30, 14}, [](Canvas &c, int v) { DrawMouth(c, DARK, MOUTHS[v], {}); });
	album.Add(SPR_LIPS_WOMAN_2, 9, {32, 79, 28, 14},
		[](Canvas &c, int v) { DrawMouth(c, DARK, MOUTHS[v], LIPSTICK[v % 3]); });

	// The hair functions already take a canvas and a variant, so they are passed as they are.
	album.Add(SPR_HAIR_MAN_1, 9, {8, 4, 76, 66}, DrawManHair);
	album.Add(SPR_HAIR_WOMAN_1, 5, {4, 2, 84, 100}, DrawWomanHair);
	album.Add(SPR_HAIR_MAN_2, 5, {8, 4, 76, 62}, DrawManHairDark);
	album.Add(SPR_HAIR_WOMAN_2, 4, {4, 2, 84, 100}, DrawWomanHairDark);

	constexpr Frame JACKET = {0, 83, 92, 36}, COLLAR = {24, 86, 44, 26};
	album.Add(SPR_JACKET_MAN, 3, JACKET, [](Canvas &c, int v) {
		constexpr Ramp CLOTH[] = {Ramp::STEEL, Ramp::BLUE, Ramp::WOOD};
		// Steel, blue and wood cloth; blue is taken darker, at 1.5, and only the third jacket is
		// checked.
		DrawJacket(c, RampColours(CLOTH[v]), v == 1 ? 1.5 : 3, false, v == 2);
	});
	album.Add(SPR_JACKET_WOMAN, 3, JACKET, [](Canvas &c, int v) {
		constexpr Ramp CLOTH[] = {Ramp::PLUM, Ramp::BLUE, Ramp::SAND};
		DrawJacket(c, RampColours(CLOTH[v]), v == 0 ? 2 : v == 1 ? 1.5 : 6, true, false);
	});
	album.Add(SPR_COLLAR_MAN, 4, COLLAR, DrawManCollar);
	album.Add(SPR_COLLAR_WOMAN, 4, COLLAR, DrawWomanCollar);
	album.Add(SPR_TIE_MAN, 6, {34, 91, 24, 28}, DrawTie);

	// Same shapes in another order: ring, drop, pearl. The table maps the variant to the shape
	// that DrawEarrings knows.
	constexpr int SECOND_EARRINGS[] = {1, 2, 0};
	album.Add(SPR_EARRING_WOMAN_1, 3, {13, 66, 66, 12}, DrawEarrings);
	album.Add(SPR_EARRING_WOMAN_2, 3, {13, 66, 66, 14}, [&](Canvas &c, int v) { DrawEarrings(c, SECOND_EARRINGS[v]); });
	album.Add(SPR_GLASSES_1, 2, {18, 47, 56, 18}, [](Canvas &c, int v) { DrawGlasses(c, v, false); });
	album.Add(SPR_GLASSES_2, 2, {18, 47, 56, 18}, [](Canvas &c, int v) { DrawGlasses(c, v, true); });
});

} // namespace

} // namespace art
