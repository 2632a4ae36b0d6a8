/**
 * Surfaces of walls and roofs.
 *
 * A texture changes ramp and shade of the samples of a face. u counts pixels from the left end of a wall, v pixels
 * upwards from its foot; on roofs u runs along the eaves and v up the slope. Walls begin at whole units and whole
 * pixels, so a window of 2 x 4 covers exactly these pixels.
 */
#pragma once

#include <initializer_list>
#include <utility>

#include "solid.h"

namespace art::world {

/** Whether a pixel of the surface, counted from the left end and the foot, is meant. */
using Spot = std::function<bool(int u, int v)>;

/** One after the other; later ones lie on top. */
Texture Stack(std::vector<Texture> textures);

/** Darker, or with a negative value lighter, in places. */
Texture Dim(Spot where, double by = 0.8);
/** Another colour in places. */
Texture Dots(Spot where, Tone tone);
/** Every second square in another colour. */
Texture Checks(Tone tone, int size = 4);

Texture Bricks();
Texture Boards();
Texture Planks();
Texture Stones();
Texture Plinth(double height = 2, Tone tone = {R::GREY, 6});
/** Shade under the roof. */
Texture Eaves();
/** Courses of tiles, a bright ridge and a dark lower edge. */
Texture Rows(int pitch = 3, double depth = 0.9);
/** Courses of slate, mauve and steel grey in turn; the small screen mixes them. */
Texture Slates(int pitch = 3);
Texture Ribs(int pitch = 4, double depth = 0.8);

struct WindowPlan {
	int u = 2, pitch = 6, width = 2; ///< place of the first, from one to the next, width
	int v = 3, storey = 10, height = 4;
	int count = -1, floors = -1; ///< without a limit as many as the wall holds
	Tone glass = {R::STEEL, 1.0};
	std::optional<Tone> sill = Tone{R::GREY, 12};
	std::optional<Tone> frame = {};
	std::optional<Tone> shutters = {};
	std::vector<std::pair<int, int>> without = {}; ///< windows left out, by count and floor
};
Texture Windows(WindowPlan plan);

struct DoorPlan {
	int u;
	int width = 3, height = 6;
	Tone colour = {R::COMPANY, 3};
	std::optional<Tone> frame = Tone{R::GREY, 12};
};
Texture Door(DoorPlan plan);

/** Rows `from` to below `to`, all along or between two columns. */
Texture Band(int from, int to, Tone tone, int left = 0, int right = 999);

/** Another colour above a height. */
Texture Above(double v, Tone tone);

struct ShopPlan {
	int from = 1, to = 7; ///< rows of the panes
	Tone glass = {R::SEA, 3.5};
	Tone post = {R::GREY, 11};
	int pitch = 8;
};
/** Large panes between slim posts. */
Texture Shop(ShopPlan plan = {});

/** Awnings: strokes two pixels wide. */
Texture Stripes(Tone a, Tone b, int pitch = 2);
/** Dark frame on light plaster. */
Texture Timber(int pitch = 6, int storey = 9, Tone tone = {R::WOOD, 2.2});

} // namespace art::world
