/**
 * Sorting bodies by what hides what.
 *
 * Most bodies keep to their tile, and a view finds them tile by tile from the back on: they stand right already. Only
 * strays have to be compared with them: vehicles, and whatever reaches over to the next tile.
 */
#include "viewport/body_sort.h"

#include <algorithm>
#include <climits>
#include <functional>
#include <iterator>
#include <utility>

#include "base/math_func.h"

/** Whether b begins before a ends, in all directions from the far corner of the world on. */
static inline bool BeginsBefore(const auto &b, const Body &a)
{
	const int least = (a.xmax - b.xmin) | (a.ymax - b.ymin) | (a.zmax - b.zmin); // below 0 if one of them is
	return least >= 0;
}

/** Twice the distance of a box's middle from the far corner of the world. */
static int Nearness(const Body &b) { return b.xmin + b.xmax + b.ymin + b.ymax + b.zmin + b.zmax; }

/** Whether b must be drawn before a, which stands in front of it in the list. */
static inline bool IsBehind(const Body &b, const Body &a)
{
	return BeginsBefore(b, a) && (!BeginsBefore(a, b) || Nearness(a) > Nearness(b));
}

namespace {

constexpr int NONE = -1;

/** What is known of a body while the list is sorted. */
struct Standing {
	int place;               ///< in the list of those that are not placed yet; lower ones come first
	int passing = NONE;      ///< the first in a chain of those that it lets pass, unless others did before
	int next_passing = NONE; ///< in such a chain
	bool stray = false;
	bool high = false;     ///< aircraft may be behind it
	bool compared = false; ///< all that are behind it stand before it
};

/**
 * Bodies that keep to their tile, in the order of a view: in rows from the far corner of the world on, and in each row
 * from left to right. So none has to let a later one pass, unless both stand on the same tile.
 *
 * To find what stands around a tile, rows are divided into cells, a few tiles wide. Strays may stand between them.
 */
class TiledBodies {
public:
	explicit TiledBodies(const std::vector<Body> &list) : list(list.data()), ends(list.size() + 1) {}

	/** Takes the next body, if it continues this order; false for strays. */
	bool Add(int i)
	{
		const Body &body = this->list[i];
		if (((body.xmin ^ body.xmax) | (body.ymin ^ body.ymax)) >> 4 != 0) return false;
		const Tile tile = TileAt(body.xmin, body.ymin);
		if (tile.row < this->last.row || (tile.row == this->last.row && tile.across < this->last.across)) return false;

		if (tile.row != this->last.row || tile.across != this->last.across) this->first_on_tile = i;
		if (tile.row != this->last.row) this->BeginRow(tile);
		this->last = tile;
		const Row &row = this->rows.back();
		this->last_cell = row.first_cell + (tile.across - row.left) / CELL_WIDTH;
		if (this->last_cell >= std::ssize(this->ends)) this->ends.resize(2 * this->last_cell);
		this->ends[this->last_cell] = i + 1;
		return true;
	}

	/** From here on, all but strays stand on the tile of the last one. */
	int FirstOnTile() const { return this->first_on_tile; }

	/** All were added. */
	void Finish()
	{
		this->rows.push_back({this->last_cell + 1, 0});
		this->ends.resize(this->last_cell + 1);
		int end = 0;
		for (int &e : this->ends) e = end = std::max(e, end); // empty cells end where others did
	}

	/** The first of those in front of a body that is wanted. */
	int FindInFront(const Body &body, auto is_wanted) const
	{
		const Tile tile = TileAt(body.xmin, body.ymin);
		for (int row = std::max(tile.row - this->first_row, 0); row < this->NumRows(); row++) {
			const auto [begin, end] = this->GetPart(row, tile.across, row + this->first_row - tile.row);
			for (int i = begin; i < end; i++) {
				if (is_wanted(i)) return i;
			}
		}
		return NONE;
	}

	/** Visits those from the next one on that may be behind a body. */
	void VisitBehind(const Body &body, int next, auto visit) const
	{
		const Tile tile = TileAt(body.xmax, body.ymax);
		for (int row = std::min(tile.row - this->first_row, this->NumRows() - 1); row >= 0; row--) {
			const auto [begin, end] = this->GetPart(row, tile.across, tile.row - this->first_row - row);
			if (end <= next) break;
			for (int i = std::max(begin, next); i < end; i++) visit(i);
		}
	}

private:
	static constexpr int CELL_WIDTH = 8; ///< two for each tile

	struct Tile {
		int row;
		int across; ///< tiles beside each other differ by two
	};
	struct Row {
		int first_cell;
		int left; ///< where that begins
	};

	static Tile TileAt(int x, int y) { return {(x >> 4) + (y >> 4), (y >> 4) - (x >> 4)}; }
	int NumRows() const { return static_cast<int>(this->rows.size()) - 1; }

	/** Each row has a cell, even if nothing stands there. */
	void BeginRow(Tile tile)
	{
		if (this->rows.empty()) this->first_row = tile.row;
		while (std::ssize(this->rows) <= tile.row - this->first_row)
			this->rows.push_back({++this->last_cell, tile.across});
	}

	/** Where in the list the cells of a row begin and end that are not farther from a place than this. */
	std::pair<int, int> GetPart(int row, int across, int distance) const
	{
		const auto [first, left] = this->rows[row];
		const int last = this->rows[row + 1].first_cell - 1;
		return {this->ends[Clamp(first + (across - distance - left) / CELL_WIDTH, first, last) - 1],
			this->ends[Clamp(first + (across + distance - left) / CELL_WIDTH, first, last)]};
	}

	const Body *list;
	std::vector<int> ends; ///< of the cells, in the list
	std::vector<Row> rows;
	int first_row = 0;
	Tile last = {INT_MIN, 0};
	int last_cell = 0;
	int first_on_tile = 0;
};

/**
 * Strays that were not compared yet. What is behind a body begins no farther in front than the body ends, and most of
 * that was compared long ago: so those that begin farther in front are kept apart.
 */
class WaitingStrays {
public:
	void Add(const Body &body, int i) { this->strays.push_back({body.xmin, body.ymin, body.zmin, i}); }

	/** All were added. */
	void Finish() { std::ranges::sort(this->strays, std::greater(), Start); }

	/** Adds all that are behind a body, in no order, and takes out the body itself, if it is here. */
	void TakeBehind(const std::vector<Body> &bodies, int index, std::vector<int> &behind)
	{
		const Body &body = bodies[index];
		for (; !this->strays.empty() && Start(this->strays.back()) <= body.xmax + body.ymax; this->strays.pop_back()) {
			this->near.push_back(this->strays.back());
		}
		Stray *self = nullptr;
		for (Stray &s : this->near) {
			if (!BeginsBefore(s, body)) continue;
			if (s.index == index) self = &s;
			if (IsBehind(bodies[s.index], body)) behind.push_back(s.index); // never the body itself
		}
		if (self == nullptr) return;
		*self = this->near.back();
		this->near.pop_back();
	}

private:
	/** Where a box begins nearly always tells enough, and there may be thousands. */
	struct Stray {
		int xmin, ymin, zmin;
		int index;
	};

	static int Start(const Stray &s) { return s.xmin + s.ymin; }

	std::vector<Stray> strays; ///< the farthest is the last one
	std::vector<Stray> near;
};

} // namespace

/*
 * "Behind" is no order that a library could sort by: boxes may be behind each other in a circle. So each body in turn
 * lets those pass that are behind it. They keep their order: a part of the view that is drawn again has fewer bodies,
 * and smoke would flicker if these turned others round.
 */
std::vector<int> SortBodies(const std::vector<Body> &bodies)
{
	constexpr int HIGH = 120; ///< aircraft fly there, and wait long; hardly anything on the ground reaches so high

	const int size = static_cast<int>(bodies.size());
	std::vector<Standing> standings(size);
	const auto let_pass = [&](int i, int passing) {
		standings[passing].next_passing = std::exchange(standings[i].passing, passing);
	};

	TiledBodies tiled(bodies);
	std::vector<int> strays;
	for (int i = 0; i < size; i++) {
		standings[i].place = i;
		standings[i].stray = !tiled.Add(i);
		if (standings[i].stray) {
			strays.push_back(i);
			continue;
		}
		standings[i].high = bodies[i].zmax >= HIGH;
		for (int other = tiled.FirstOnTile(); other != i; other++) {
			if (!IsBehind(bodies[i], bodies[other]) || standings[other].stray) continue;
			let_pass(other, i);
			break;
		}
	}
	tiled.Finish();

	WaitingStrays ground, air;
	for (int stray : strays) {
		const Body &body = bodies[stray];
		if (body.zmin >= HIGH) {
			air.Add(body, stray);
			continue;
		}
		ground.Add(body, stray);
		const auto lets_pass = [&](int i) { return IsBehind(body, bodies[i]) && !standings[i].stray; };
		if (const int i = tiled.FindInFront(body, lets_pass); i != NONE) let_pass(i, stray);
	}
	ground.Finish();
	air.Finish();

	std::vector<int> sorted, passing;
	sorted.reserve(size);
	const auto comes_later = [&](int a, int b) { return standings[a].place > standings[b].place; };
	int first_place = 0;
	for (int next = 0; next < size; next++) {
		if (standings[next].compared) continue;
		if (standings[next].passing == NONE && !standings[next].stray && !standings[next].high) {
			sorted.push_back(next);
			continue;
		}
		passing.push_back(next);
		while (!passing.empty()) {
			const int body = passing.back();
			passing.pop_back();
			if (body < 0) { // all that are behind it were placed
				sorted.push_back(~body);
				continue;
			}
			if (std::exchange(standings[body].compared, true)) continue; // others let it pass, too

			passing.push_back(~body); // to be placed after those
			const auto behind = std::ssize(passing);
			if (body == next && !standings[body].stray) { // they were noted with it
				for (int i = standings[body].passing; i != NONE; i = standings[i].next_passing) {
					if (!standings[i].compared) passing.push_back(i);
				}
			} else {
				tiled.VisitBehind(bodies[body], next, [&](int i) {
					if (standings[i].compared || standings[i].stray) return;
					if (IsBehind(bodies[i], bodies[body])) passing.push_back(i);
				});
				ground.TakeBehind(bodies, body, passing);
			}
			if (bodies[body].zmax >= HIGH) air.TakeBehind(bodies, body, passing);
			std::sort(passing.begin() + behind, passing.end(), comes_later);
			for (auto i = behind; i < std::ssize(passing); i++) standings[passing[i]].place = --first_place;
		}
	}
	return sorted;
}
