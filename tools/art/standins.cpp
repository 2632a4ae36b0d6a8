/*
 * Draws simple placeholder pictures for numbers without a real drawing, from what the catalogue
 * says about them. SpriteTable reads the catalogue into runs and indexes them by file and first
 * number. DrawStandIn looks up the run, reads its size text and name, and picks a shape: ground,
 * building, tree or outlined thing. ColumnOf gives the tile geometry that ground and buildings
 * share. WriteSet's threads draw from one table at once, which works because nothing changes it
 * after construction.
 */
#include "standins.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <regex>

namespace art {

namespace {

constexpr int TILE_WIDTH = 64;
constexpr int TILE_X = -31;
constexpr int LEVEL = 8; ///< pixels of a height level

/** The climates' files by the words of the catalogue. */
constexpr std::pair<const char *, SetFile> FILES[] = {
	{"base", SetFile::BASE},
	{"logos", SetFile::LOGOS},
	{"arctic", SetFile::ARCTIC},
	{"tropic", SetFile::TROPIC},
	{"toyland", SetFile::TOYLAND},
	{"extra", SetFile::EXTRA},
};

struct Frame {
	int width = 1, height = 1, x = 0, y = 0;
};

/** The sizes that a text gives a run's pictures, in its order. */
std::vector<Frame> ParseFrames(std::string size)
{
	for (const char *aside : {", in a", ", together"}) size = size.substr(0, size.find(aside));
	static const std::regex FRAME(R"((\d+)x(\d+)(?: at \((-?\d+),(-?\d+)\))?)");
	std::vector<Frame> frames;
	// "20x16 at (-10,-8), 28x15" gives {20, 16, -10, -8} and {28, 15, 0, 0}. A text without sizes
	// gives one frame of 1x1, so the result is never empty.
	for (std::sregex_iterator it(size.begin(), size.end(), FRAME), end; it != end; ++it) {
		const auto number = [&](int group) { return (*it)[group].matched ? std::stoi((*it)[group]) : 0; };
		frames.push_back({number(1), number(2), number(3), number(4)});
	}
	if (frames.empty()) frames.emplace_back();
	return frames;
}

/** The height levels of a tile's corners. */
struct Corners {
	int west, south, east, north;
};

/** Slopes as the game's pictures count them: 0 to 14 by raised corners, then steep with the top at N, S, W, E. */
Corners CornersOf(int slope)
{
	// The corners are west, south, east, north: the top has 2 levels, its neighbours 1 and the
	// opposite corner 0.
	constexpr Corners STEEP[] = {{1, 0, 1, 2}, {1, 2, 1, 0}, {2, 1, 0, 1}, {0, 1, 2, 1}};
	if (slope >= 15) return STEEP[(slope - 15) % 4];
	// Bit 0 is west, bit 1 south, bit 2 east and bit 3 north: slope 3 raises west and south.
	return {slope & 1, slope >> 1 & 1, slope >> 2 & 1, slope >> 3 & 1};
}

/** The first and last row of a tile in one column, counted from its drawing point. */
std::pair<int, int> ColumnOf(const Corners &corners, int column)
{
	// A tile's edge moves one row for every two columns. On flat land column 0 has only row 15,
	// and columns 31 and 32 go from 0 to 30.
	const int along = column % 32 / 2;
	// Height of an edge, interpolated between its corners; adding 7 rounds to the nearest pixel.
	// From level 0 to 1, at along = 7, it is (56 + 7) / 15 = 4.
	const auto lift = [&](int from, int to) { return (LEVEL * (from * (15 - along) + to * along) + 7) / 15; };
	if (column < 32) {
		return {15 - along - lift(corners.west, corners.north), 15 + along - lift(corners.west, corners.south)};
	}
	return {along - lift(corners.north, corners.east), 30 - along - lift(corners.south, corners.east)};
}

Picture DrawGround(int slope, uint8_t colour, bool outline_only)
{
	const Corners corners = CornersOf(slope);
	Picture picture(TILE_WIDTH, 48, TILE_X, -16);
	for (int column = 0; column < TILE_WIDTH; column++) {
		const auto [top, bottom] = ColumnOf(corners, column);
		for (int row = top; row <= bottom; row++) {
			const bool edge = row == top || row == bottom;
			if (edge || !outline_only) picture.Set(column, row - picture.y, colour);
		}
	}
	return Trimmed(picture);
}

/** A plain body with a lit left face, a dark right face and a bright roof. */
Picture DrawBuilding(const Frame &frame, std::span<const uint8_t> ramp)
{
	Picture picture(frame.width, frame.height, frame.x, frame.y);
	// How far the picture reaches above the tile's drawing point is taken as the building's
	// height. With y = -40, column 0 gets rows -25 to 15: one of roof and 40 of wall.
	const int height = std::max(0, -frame.y);
	const Corners flat = CornersOf(0);
	for (int column = 0; column < frame.width; column++) {
		const int tile_column = column + frame.x - TILE_X;
		if (tile_column < 0 || tile_column >= TILE_WIDTH) continue;
		const auto [top, bottom] = ColumnOf(flat, tile_column);
		for (int row = top - height; row <= bottom; row++) {
			const bool roof = row <= bottom - height;
			const int shade = roof ? 6 : tile_column < 32 ? 4 : 2;
			picture.Set(column, row - frame.y, ramp[shade]);
		}
	}
	return picture;
}

Picture DrawTree(const Frame &frame, int stage)
{
	const int size = std::min(stage, 3) + 1;
	const int radius = 3 * size, trunk = 2 + size;
	// The offsets keep the foot of the trunk at row 7 at every stage: stage 1 has radius 6 and
	// trunk 4, so it is 17 high, starts at row -9 and ends at 7.
	Picture picture(2 * radius + 1, 2 * radius + 1 + trunk, -radius, 7 - 2 * radius - trunk);
	picture.Fill(radius - 1, 2 * radius, 2, trunk + 1, RampColours(Ramp::WOOD)[3]);
	const auto greens = RampColours(stage < 4 ? Ramp::MOSS : Ramp::WOOD);
	for (int row = 0; row <= 2 * radius; row++) {
		for (int column = 0; column <= 2 * radius; column++) {
			const int dx = column - radius, dy = row - radius;
			if (dx * dx + dy * dy > radius * radius) continue;
			picture.Set(column, row, greens[dx + dy < -radius / 2 ? 5 : dx + dy < radius / 2 ? 3 : 2]);
		}
	}
	return frame.width == 0 ? Picture(1, 1) : picture;
}

/** Rounded and outlined, in the colours of its owner. */
Picture DrawThing(const Frame &frame, std::span<const uint8_t> ramp)
{
	Picture picture(frame.width, frame.height, frame.x, frame.y);
	picture.Fill(1, 0, frame.width - 2, frame.height, 1);
	picture.Fill(0, 1, frame.width, frame.height - 2, 1);
	picture.Fill(1, 1, frame.width - 2, frame.height - 2, ramp[4]);
	picture.Fill(1, 1, frame.width - 2, (frame.height - 2) / 2, ramp[6]);
	return picture;
}

bool Contains(const std::string &text, const char *part) { return text.find(part) != std::string::npos; }

uint8_t GroundColour(const std::string &name, int offset)
{
	// The first match wins, so the order matters for names with two of these words: one with both
	// SNOW and FIELD gets the white.
	if (Contains(name, "WATER") || Contains(name, "SHORE")) return 219;
	if (Contains(name, "SNOW")) return RampColours(Ramp::WHITE)[5];
	if (Contains(name, "DESERT")) return RampColours(Ramp::SAND)[5];
	if (Contains(name, "BARE") || Contains(name, "SITE")) return RampColours(Ramp::WOOD)[5];
	if (Contains(name, "ROAD") || Contains(name, "GROUND") || Contains(name, "ROCK")) return RampColours(Ramp::GREY)[7];
	if (Contains(name, "FIELD")) return RampColours(Ramp::KHAKI)[2 + offset / 19 % 6];
	return RampColours(Ramp::GRASS)[4];
}

} // namespace

SpriteTable::SpriteTable(const std::string &path)
{
	const catalogue::Table table(path);
	for (const catalogue::Row &row : table.rows) {
		Run run{row["name"], row["file"], row["size"], row["used_by"], static_cast<int>(row.Number("first")),
			static_cast<int>(row.Number("count"))};
		if (run.file == "none") continue;
		// "arctic+tropic" is held by the first file it names, arctic.
		const std::string word = run.file.substr(0, run.file.find_first_of("+:"));
		const auto file =
			std::find_if(std::begin(FILES), std::end(FILES), [&](const auto &f) { return word == f.first; });
		if (file == std::end(FILES))
			throw catalogue::SourceError(row.place, "no file '" + word + "' in a set of pictures");
		run.holder = file->second;
		if (row["file"].starts_with("extra:")) {
			const int type = static_cast<int>(catalogue::ParseNumber(run.file.substr(6), row.place));
			for (int k = 0; k < run.count; k++) this->extra_numbers[run.first + k] = type;
		}
		// An index, not a pointer, because the vector may move its runs as it grows; it must be
		// taken before push_back.
		this->by_number[{file->second, run.first}] = this->runs.size();
		this->runs.push_back(std::move(run));
	}
}

const SpriteTable::Run *SpriteTable::Find(SetFile file, int number) const
{
	// The run before the first one that starts later is the only candidate. It may belong to
	// another file or end too early: a run from 100 with 19 numbers holds 118 but not 119.
	const auto next = this->by_number.upper_bound({file, number});
	if (next == this->by_number.begin()) return nullptr;
	const auto &[key, index] = *std::prev(next);
	const Run &run = this->runs[index];
	return key.first == file && number < run.first + run.count ? &run : nullptr;
}

Drawing DrawStandIn(const SpriteTable &table, SetFile file, int number)
{
	const SpriteTable::Run *run = table.Find(file, number);
	const bool as_base = run != nullptr && run->size.starts_with("as ");
	// A size starting with "as " refers to the base file's run at the same number; the offset
	// below then counts from that run.
	if (run == nullptr || as_base) run = table.Find(SetFile::BASE, number);
	if (run == nullptr || run->name == "FREE") return Picture(1, 1);

	const std::string &size = run->size;
	const int offset = number - run->first;
	if (Contains(size, "257 bytes")) return IdentityMap();

	const bool marks = Contains(size, "TILE_OUTLINE") || Contains(run->name, "OUTLINE");
	if (Contains(size, "heights by slope") || Contains(size, "ramps as") || marks) {
		// CornersOf knows 19 shapes, 15 by raised corners and 4 steep; runs whose length is no
		// multiple of that are drawn flat.
		const int slope = run->count % 19 == 0 ? offset % 19 : 0;
		return DrawGround(slope, marks ? 15 : GroundColour(run->name, offset), marks);
	}
	const std::vector<Frame> frames = ParseFrames(size);
	if (size.starts_with("N/S")) {
		// With three sizes, the second serves both diagonals, views 1 and 3.
		constexpr int WITH_ONE_DIAGONAL[] = {0, 1, 2, 1};
		const int view = offset % 4;
		return DrawThing(frames[frames.size() == 3 ? WITH_ONE_DIAGONAL[view] : view], RampColours(Ramp::COMPANY));
	}
	// The last size also serves all pictures after it.
	const Frame &frame = frames[std::min<size_t>(offset, frames.size() - 1)];
	if (Contains(size, "foot of the trunk")) return DrawTree(frame, offset);
	if (frame.width == TILE_WIDTH && frame.x == TILE_X) {
		if (frame.y == 0) return DrawGround(0, GroundColour(run->name, offset), false);
		constexpr Ramp WALLS[] = {Ramp::BRICK, Ramp::SAND, Ramp::STEEL, Ramp::TILE, Ramp::KHAKI};
		return DrawBuilding(frame, RampColours(WALLS[run->first % 5]));
	}
	return DrawThing(frame, RampColours(frame.x == 0 ? Ramp::GREY : Ramp::STEEL));
}

} // namespace art
