/**
 * Sorting bodies by what hides what.
 *
 * Most bodies keep to their tile, and a view finds them tile by tile from the back on: they stand right already. Only
 * strays have to be compared with them: vehicles, and whatever reaches over to the next tile.
 */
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
 * Bodies that keep to their tile, in the order of a view: in rows from the far corner of the world on, and in each row
 * from left to right. So none has to let a later one pass, unless both stand on the same tile.
 */
class TiledBodies {
public:
	/** Takes a body that continues this order; false for others. */
	bool Add(Body *body)
	{
		const int x = TileAt(body->xmin), y = TileAt(body->ymin);
		if (TileAt(body->xmax) != x || TileAt(body->ymax) != y) return false;
		if (this->bodies.empty()) this->first_row = x + y;
		const int row = this->RowOf(x, y), last_row = this->NumRows() - 1;
		if (row < last_row || (row == last_row && y < this->bodies.back().y)) return false;

		if (row == last_row && y == this->bodies.back().y) this->LetPass(body); // on its own tile
		this->rows.resize(row + 1, this->bodies.size());
		this->bodies.push_back({y, body});
		return true;
	}

	/** Notes a body with the first one that it is behind, which will let it pass. */
	void LetPass(Body *body) const
	{
		const int x = TileAt(body->xmin), y = TileAt(body->ymin);
		const auto let_pass = [body](Body *other) {
			if (!IsBehind(*body, *other)) return false;
			body->next_passing = std::exchange(other->passing, body);
			return true;
		};
		int row = std::max(this->RowOf(x, y), 0);
		while (row < this->NumRows() && !this->VisitRow(row, y, row + this->first_row - x, let_pass)) row++;
	}

	/** All before this one have been compared. */
	void GoOnTo(const Body *next) { this->row_of_next = this->RowOf(TileAt(next->xmin), TileAt(next->ymin)); }

	/** Adds all that are behind a body and were not compared yet. */
	void FindBehind(const Body &body, std::vector<Body *> &behind) const
	{
		const int x = TileAt(body.xmax), y = TileAt(body.ymax);
		const int end = std::min(this->RowOf(x, y) + 1, this->NumRows());
		for (int row = this->row_of_next; row < end; row++) {
			this->VisitRow(row, row + this->first_row - x, y, [&](Body *other) {
				if (!other->compared && IsBehind(*other, body)) behind.push_back(other);
				return false;
			});
		}
	}

private:
	struct Entry {
		int y; ///< of the tile
		Body *body;
	};

	static int TileAt(int place) { return place >> 4; }
	int RowOf(int x, int y) const { return x + y - this->first_row; }
	int NumRows() const { return static_cast<int>(this->rows.size()); }

	/** Visits the bodies of a row from one tile's y to another's, until one is what the visitor looks for. */
	bool VisitRow(int row, int first_y, int last_y, auto visit) const
	{
		const auto end =
			this->bodies.begin() + (row + 1 < this->NumRows() ? this->rows[row + 1] : std::ssize(this->bodies));
		auto entry = std::lower_bound(
			this->bodies.begin() + this->rows[row], end, first_y, [](const Entry &e, int y) { return e.y < y; });
		for (; entry != end && entry->y <= last_y; ++entry) {
			if (visit(entry->body)) return true;
		}
		return false;
	}

	std::vector<Entry> bodies;
	std::vector<ptrdiff_t> rows; ///< where each begins
	int first_row = 0;           ///< the sum of its tiles' coordinates
	int row_of_next = 0;
};

/**
 * Strays that were not compared yet, by where their boxes begin: in rows from the far corner of the world on, and in
 * columns across the view. What is behind a body begins in its last row or before, and not far beside it, so hardly any
 * others are looked at, however large the view is.
 */
class WaitingStrays {
public:
	/** Makes room for all strays. */
	explicit WaitingStrays(const std::vector<Body *> &strays)
	{
		if (strays.empty()) return;
		const auto distance = [](const Body *b) { return b->xmin + b->ymin; };
		const auto [farthest, nearest] = std::ranges::minmax(strays, {}, distance);
		this->start = distance(farthest);
		this->rows.resize((distance(nearest) - this->start) / ROW_DEPTH + 1);
		Row *next = nullptr;
		for (size_t i = this->rows.size(); i-- > 0;) {
			this->rows[i].next = next;
			this->rows[i].begin = this->start + static_cast<int>(i) * ROW_DEPTH;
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

	int start = 0;
	std::vector<Row> rows;
	Row *first = nullptr;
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

	TiledBodies tiled;
	std::vector<Body *> strays;
	for (size_t i = 0; i < list.size(); i++) {
		list[i]->place = static_cast<int>(i);
		list[i]->tiled = tiled.Add(list[i]);
		if (!list[i]->tiled) strays.push_back(list[i]);
	}
	WaitingStrays ground(strays), air(strays);
	const auto strays_at = [&](int z) -> WaitingStrays & { return z < HIGH ? ground : air; };
	for (Body *stray : strays) {
		strays_at(stray->zmin).Add(stray);
		if (stray->zmin < HIGH) tiled.LetPass(stray);
	}

	std::vector<Body *> sorted, passing, behind;
	sorted.reserve(list.size());
	int first_place = 0;
	for (Body *next : list) {
		if (next->tiled) tiled.GoOnTo(next);
		passing.push_back(next);
		while (!passing.empty()) {
			Body *const body = passing.back();
			if (!body->compared) {
				body->compared = true;
				behind.clear();
				if (body == next && body->tiled) { // they were noted with it
					for (Body *other = body->passing; other != nullptr; other = other->next_passing) {
						if (!other->compared) behind.push_back(other);
					}
				} else {
					if (!body->tiled) strays_at(body->zmin).Remove(body);
					tiled.FindBehind(*body, behind);
					ground.FindBehind(*body, behind);
				}
				if (body->zmax >= HIGH) air.FindBehind(*body, behind);
				if (!behind.empty()) {
					std::ranges::sort(behind, std::greater(), &Body::place);
					for (Body *other : behind) other->place = --first_place;
					passing.insert(passing.end(), behind.begin(), behind.end());
					continue;
				}
			}
			passing.pop_back();
			if (!body->placed) sorted.push_back(body); // else others let it pass, too
			body->placed = true;
		}
	}
	list = std::move(sorted);
}
