/** Sorting bodies by what hides what. */
#include "viewport/body_sort.h"

#include <algorithm>
#include <cstddef>

/** Twice the distance of a box's middle from the far corner of the world. */
static int Nearness(const Body &b) { return b.xmin + b.xmax + b.ymin + b.ymax + b.zmin + b.zmax; }

/** Whether b must be drawn before a, which stands in front of it in the list. */
static bool IsBehind(const Body &b, const Body &a)
{
	if (a.xmax < b.xmin || a.ymax < b.ymin || a.zmax < b.zmin) return false;
	const bool overlap = a.xmin <= b.xmax && a.ymin <= b.ymax && a.zmin <= b.zmax;
	return !overlap || Nearness(a) > Nearness(b);
}

/*
 * "Behind" is no order that a library could sort by: boxes may be behind each other in a circle. So each body in turn
 * lets those pass that are behind it. They keep their order: a part of the view that is drawn again has fewer bodies,
 * and smoke would flicker if these turned others round.
 */
void SortBodies(std::vector<Body *> &list)
{
	for (size_t cursor = 0; cursor < list.size();) {
		Body *const body = list[cursor];
		if (body->compared) {
			cursor++;
			continue;
		}
		body->compared = true;
		size_t place = cursor;

		for (size_t i = cursor + 1; i < list.size(); i++) {
			Body *const other = list[i];
			if (other->compared || !IsBehind(*other, *body)) continue;
			std::move_backward(list.begin() + place, list.begin() + i, list.begin() + i + 1);
			list[place++] = other;
		}
	}
}
