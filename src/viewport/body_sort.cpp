/** Sorting bodies by what hides what. */
#include "viewport/body_sort.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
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
 * Bodies that were not compared yet, by where their boxes begin: in rows from the far corner of the world on, and in
 * columns across the view. What is behind a body begins in its last row or before, and not far beside it, so hardly any
 * others are looked at, however large the view is.
 */
class WaitingBodies {
public:
	/** Boxes begin between these distances from the corner. */
	WaitingBodies(int farthest, int nearest) : start(farthest), rows((nearest - farthest) / ROW_DEPTH + 1)
	{
		Row *next = nullptr;
		for (size_t i = this->rows.size(); i-- > 0;) {
			this->rows[i].next = next;
			this->rows[i].begin = farthest + static_cast<int>(i) * ROW_DEPTH;
			next = &this->rows[i];
		}
		this->first = next;
	}

	void Add(Body *body)
	{
		Row &row = this->RowOf(body);
		const unsigned column = ColumnOf(body);
		body->next_in_cell = std::exchange(row.cells[column], body);
		row.used |= 1u << column;
	}

	void Remove(const Body *body)
	{
		Row &row = this->RowOf(body);
		const unsigned column = ColumnOf(body);
		Body **link = &row.cells[column];
		while (*link != body) link = &(*link)->next_in_cell;
		*link = body->next_in_cell;
		if (row.cells[column] == nullptr) row.used &= ~(1u << column);
	}

	/** Adds all that are behind a body, in no order. */
	void FindBehind(const Body &body, std::vector<Body *> &behind)
	{
		for (Row **link = &this->first; *link != nullptr && (*link)->begin <= body.xmax + body.ymax;) {
			Row &row = **link;
			if (row.used == 0) { // for ever
				*link = row.next;
				continue;
			}
			link = &row.next;
			uint32_t columns = row.used & ColumnsBetween(row.begin - 2 * body.xmax, 2 * body.ymax - row.begin);
			for (; columns != 0; columns &= columns - 1) {
				for (Body *b = row.cells[std::countr_zero(columns)]; b != nullptr; b = b->next_in_cell) {
					if (IsBehind(*b, body)) behind.push_back(b);
				}
			}
		}
	}

private:
	static constexpr int ROW_DEPTH = 16;
	static constexpr int COLUMN_WIDTH = 32;
	static constexpr unsigned COLUMNS = 32; ///< the next one is the first again

	struct Row {
		Row *next;
		int begin;
		uint32_t used = 0; ///< a bit for each cell that isn't empty
		std::array<Body *, COLUMNS> cells{};
	};

	Row &RowOf(const Body *b) { return this->rows[(b->xmin + b->ymin - this->start) / ROW_DEPTH]; }
	static unsigned ColumnAt(int across) { return static_cast<unsigned>(across) / COLUMN_WIDTH % COLUMNS; }
	static unsigned ColumnOf(const Body *b) { return ColumnAt(b->ymin - b->xmin); }
	static uint32_t ColumnsBetween(int left, int right)
	{
		const unsigned more = static_cast<unsigned>(right - (left & -COLUMN_WIDTH)) / COLUMN_WIDTH;
		return more >= COLUMNS - 1 ? ~0u : std::rotl((2u << more) - 1, static_cast<int>(ColumnAt(left)));
	}

	int start;
	std::vector<Row> rows;
	Row *first;
};

} // namespace

/*
 * "Behind" is no order that a library could sort by: boxes may be behind each other in a circle. So each body in turn
 * lets those pass that are behind it. They keep their order: a part of the view that is drawn again has fewer bodies,
 * and smoke would flicker if these turned others round.
 */
void SortBodies(std::vector<Body *> &list)
{
	constexpr int HIGH = 120; ///< aircraft fly there, and wait long; hardly anything on the ground reaches so high

	if (list.empty()) return;
	const auto distance = [](const Body *b) { return b->xmin + b->ymin; };
	const auto [farthest, nearest] = std::ranges::minmax(list, {}, distance);
	WaitingBodies ground(distance(farthest), distance(nearest)), air(distance(farthest), distance(nearest));
	for (size_t i = 0; i < list.size(); i++) {
		list[i]->place = static_cast<int>(i);
		(list[i]->zmin < HIGH ? ground : air).Add(list[i]);
	}

	std::vector<Body *> sorted, passing, behind;
	sorted.reserve(list.size());
	int first_place = 0;
	for (Body *next : list) {
		passing.push_back(next);
		while (!passing.empty()) {
			Body *const body = passing.back();
			if (!body->compared) {
				body->compared = true;
				(body->zmin < HIGH ? ground : air).Remove(body);
				behind.clear();
				ground.FindBehind(*body, behind);
				if (body->zmax >= HIGH) air.FindBehind(*body, behind);
				std::ranges::sort(behind, std::greater(), &Body::place);
				for (Body *other : behind) other->place = --first_place;
				passing.insert(passing.end(), behind.begin(), behind.end());
				if (!behind.empty()) continue;
			}
			passing.pop_back();
			if (!body->placed) sorted.push_back(body); // else others let it pass, too
			body->placed = true;
		}
	}
	list = std::move(sorted);
}
