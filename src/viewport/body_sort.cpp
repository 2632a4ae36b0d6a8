/** Sorting bodies by what hides what. */
#include "viewport/body_sort.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>

/** Twice the distance of a box's middle from the far corner of the world. */
static int Nearness(const Body &b) { return b.xmin + b.xmax + b.ymin + b.ymax + b.zmin + b.zmax; }

/** Whether b must be drawn before a, which stands in front of it in the list. */
static bool IsBehind(const Body &b, const Body &a)
{
	if (a.xmax < b.xmin || a.ymax < b.ymin || a.zmax < b.zmin) return false;
	const bool overlap = a.xmin <= b.xmax && a.ymin <= b.ymax && a.zmin <= b.zmax;
	return !overlap || Nearness(a) > Nearness(b);
}

namespace {

/**
 * The bodies that were not compared yet, in rows from the far corner of the world on. What is behind a body begins in
 * its last row or before, where few are left.
 */
class WaitingBodies {
public:
	explicit WaitingBodies(const std::vector<Body *> &list)
	{
		const auto [farthest, nearest] = std::ranges::minmax(list, {}, Distance);
		this->start = Distance(farthest);
		this->rows.assign(this->RowAt(Distance(nearest)) + 1, nullptr);
		for (Body *b : list) {
			Body *&row = this->rows[this->RowAt(Distance(b))];
			b->next_in_row = row;
			row = b;
		}
	}

	/** Calls with each that is behind a body, in no order. */
	void ForAllBehind(const Body &body, auto visit)
	{
		const size_t end = std::min(this->RowAt(body.xmax + body.ymax) + 1, this->rows.size());
		while (this->first < end && this->rows[this->first] == nullptr) this->first++;
		for (size_t row = this->first; row < end; row++) {
			for (Body **link = &this->rows[row]; *link != nullptr;) {
				Body *const other = *link;
				if (other->compared) {
					*link = other->next_in_row;
					continue;
				}
				if (IsBehind(*other, body)) visit(other);
				link = &other->next_in_row;
			}
		}
	}

private:
	static int Distance(const Body *b) { return b->xmin + b->ymin; }
	size_t RowAt(int distance) const { return static_cast<size_t>(distance - this->start) / 16; }

	std::vector<Body *> rows;
	size_t first = 0; ///< no row before it has any
	int start;
};

} // namespace

/*
 * "Behind" is no order that a library could sort by: boxes may be behind each other in a circle. So each body in turn
 * lets those pass that are behind it. They keep their order: a part of the view that is drawn again has fewer bodies,
 * and smoke would flicker if these turned others round.
 */
void SortBodies(std::vector<Body *> &list)
{
	if (list.empty()) return;
	WaitingBodies waiting(list);
	for (size_t i = 0; i < list.size(); i++) list[i]->place = static_cast<int>(i);

	std::vector<Body *> sorted, passing, behind;
	sorted.reserve(list.size());
	int first_place = 0;
	for (Body *next : list) {
		passing.push_back(next);
		while (!passing.empty()) {
			Body *const body = passing.back();
			if (body->compared) {
				passing.pop_back();
				if (!body->placed) sorted.push_back(body); // else others let it pass, too
				body->placed = true;
				continue;
			}
			body->compared = true;
			behind.clear();
			waiting.ForAllBehind(*body, [&behind](Body *other) { behind.push_back(other); });
			std::ranges::sort(behind, std::greater(), &Body::place);
			for (Body *other : behind) other->place = --first_place;
			passing.insert(passing.end(), behind.begin(), behind.end());
		}
	}
	list = std::move(sorted);
}
