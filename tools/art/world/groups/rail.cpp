/** Tracks of the three rail types with their ground, fences, signals and wires. */
#include <algorithm>

#include "../textures.h"
#include "tiles.h"

namespace art::world {

namespace {

enum class RailKind { RAIL, MONORAIL, MAGLEV };

/** The numbers of a rail type, each run in the order that all types share. */
struct RailNumbers {
	RailKind kind;
	int piece, flat, junction, slope, pair, snow, piece_slope;
};

constexpr RailNumbers RAIL_NUMBERS[] = {
	{RailKind::RAIL, SPR_RAIL_PIECE, SPR_RAIL_FLAT, SPR_RAIL_JUNCTION, SPR_RAIL_SLOPE, SPR_RAIL_PAIR, SPR_RAIL_SNOW,
		SPR_RAIL_PIECE_SLOPE},
	{RailKind::MONORAIL, SPR_MONORAIL_PIECE, SPR_MONORAIL_FLAT, SPR_MONORAIL_JUNCTION, SPR_MONORAIL_SLOPE,
		SPR_MONORAIL_PAIR, SPR_MONORAIL_SNOW, SPR_MONORAIL_PIECE_SLOPE},
	{RailKind::MAGLEV, SPR_MAGLEV_PIECE, SPR_MAGLEV_FLAT, SPR_MAGLEV_JUNCTION, SPR_MAGLEV_SLOPE, SPR_MAGLEV_PAIR,
		SPR_MAGLEV_SNOW, SPR_MAGLEV_PIECE_SLOPE},
};

Surface Track(RailKind kind, std::vector<Run> runs, Surface ground, bool toy)
{
	switch (kind) {
		case RailKind::MONORAIL: return Beam(std::move(runs), std::move(ground), toy);
		case RailKind::MAGLEV: return Guideway(std::move(runs), std::move(ground), toy);
		default: return Rails(std::move(runs), std::move(ground), toy);
	}
}

/** One piece to be laid over ground that holds other pieces. */
Surface Piece(RailKind kind, Run run, bool toy)
{
	return kind == RailKind::RAIL ? LooseRails(run, toy) : Track(kind, {run}, Nothing, toy);
}

/** Ballast or a plate under the pieces of a junction. */
Surface JunctionBed(RailKind kind, const std::vector<Run> &runs, const Surface &ground, bool toy)
{
	if (toy) return ground;
	return [=](const Ground &g) {
		for (const Run run : runs) {
			if (std::abs(TrackPlace(g, run).off) >= (kind == RailKind::RAIL ? 4.0 : 3.4)) continue;
			if (kind == RailKind::RAIL && !IsWhereTracksMeet(g)) continue; // the piece brings it along, if there is one
			return Woven(CONCRETE, (kind == RailKind::RAIL ? 1.7 : 2.8) + g.light * 2, g);
		}
		return ground(g);
	};
}

struct Laid {
	int slope;
	Run run;
};

/** A single piece on a slope lies on its level half, or rises with a ramp. */
constexpr Laid SLOPED[] = {
	{NORTH, Run::LOWER},
	{EAST, Run::LEFT},
	{WEST, Run::RIGHT},
	{SOUTH, Run::UPPER},
	{SOUTH | EAST | NORTH, Run::RIGHT},
	{WEST | SOUTH | EAST, Run::LOWER},
	{NORTH | WEST | SOUTH, Run::LEFT},
	{EAST | NORTH | WEST, Run::UPPER},
	{RAMP_NE, Run::X},
	{RAMP_SE, Run::Y},
	{RAMP_SW, Run::X},
	{RAMP_NW, Run::Y},
};

/** The 26 pictures that show tracks with their ground. */
void PutTracks(Sheet &sheet, SetFile file, int first, RailKind kind, const Surface &ground, bool toy)
{
	const auto put = [&](std::vector<Run> runs, int slope = 0) {
		sheet.Put(file, first++, DrawTile(Track(kind, std::move(runs), ground, toy), slope));
	};
	for (const Run run : {Run::Y, Run::X, Run::UPPER, Run::LOWER, Run::RIGHT, Run::LEFT}) put({run});
	put({Run::X, Run::Y});
	const std::vector<Run> beds[] = {
		{Run::Y, Run::LOWER, Run::LEFT},  // no piece at the NE edge
		{Run::Y, Run::UPPER, Run::RIGHT}, // SW
		{Run::X, Run::LOWER, Run::RIGHT}, // NW
		{Run::X, Run::UPPER, Run::LEFT},  // SE
		{Run::X, Run::Y, Run::UPPER, Run::LOWER, Run::LEFT, Run::RIGHT},
	};
	for (const std::vector<Run> &bed : beds) sheet.Put(file, first++, DrawTile(JunctionBed(kind, bed, ground, toy)));
	for (const Laid &laid : SLOPED) put({laid.run}, laid.slope);
	put({Run::UPPER, Run::LOWER});
	put({Run::LEFT, Run::RIGHT});
}

void PutPieces(Sheet &sheet, SetFile file, const RailNumbers &numbers, bool toy)
{
	int number = numbers.piece;
	for (const Run run : {Run::X, Run::Y, Run::UPPER, Run::LOWER, Run::RIGHT, Run::LEFT}) {
		sheet.Put(file, number++, Trimmed(DrawTile(Piece(numbers.kind, run, toy))));
	}
}

void DrawTracks(Sheet &sheet, const RailNumbers &numbers)
{
	PutPieces(sheet, SetFile::BASE, numbers, false);
	PutPieces(sheet, SetFile::TOYLAND, numbers, true);
	for (const Climate climate : CLIMATES) {
		const bool toy = climate == Climate::TOYLAND;
		PutTracks(sheet, FileOf(climate), numbers.flat, numbers.kind, Meadow(climate), toy);
	}
	const Surface snow = Covered(SNOW, 5.0, 3, Nothing), desert = Covered(DESERT, 4.0, 3, Nothing);
	PutTracks(sheet, SetFile::BASE, numbers.snow, numbers.kind, snow, false);
	PutTracks(sheet, SetFile::TROPIC, numbers.snow, numbers.kind, desert, false);
	for (int i = 0; i < 4; i++) {
		const Laid &ramp = SLOPED[8 + i];
		sheet.Put(SetFile::EXTRA, numbers.piece_slope + i,
			Trimmed(DrawTile(Piece(numbers.kind, ramp.run, false), ramp.slope)));
	}
}

const Group rail("world rail", [](Sheet &sheet) { DrawTracks(sheet, RAIL_NUMBERS[0]); });
const Group monorail("world monorail", [](Sheet &sheet) { DrawTracks(sheet, RAIL_NUMBERS[1]); });
const Group maglev("world maglev", [](Sheet &sheet) { DrawTracks(sheet, RAIL_NUMBERS[2]); });

// --- fences ----------------------------------------------------------------------------------------------------------

/** Two rails and posts in company colours from one point on the screen to another. */
Picture TrackFence(int from_column, int from_row, int to_column, int to_row)
{
	constexpr int HEIGHT = 5;
	Picture p(68, 44, -34, -24);
	const int steps = std::max(std::abs(to_column - from_column), std::abs(to_row - from_row));
	for (int i = 0; i <= steps; i++) {
		const int column = from_column + (to_column - from_column) * i / steps;
		const int row = from_row + (to_row - from_row) * i / steps;
		const bool lit = to_column < from_column;
		const auto put = [&](int up, int entry) { p.Set(column - p.x, row - up - p.y, static_cast<uint8_t>(entry)); };
		put(HEIGHT - 2, lit ? 108 : 106); // timber: in bright colours, fences would outshine the trains
		for (int up = 0; up < HEIGHT && i % 16 < 2; up++) put(up, i % 16 == 0 ? 204 : 201);
	}
	return Trimmed(p);
}

const Group rail_fences("world rail fences", [](Sheet &sheet) {
	const Picture fences[] = {
		TrackFence(0, 0, -31, 15),
		TrackFence(1, 0, 32, 15),
		TrackFence(0, -15, 0, 14),
		TrackFence(-31, 0, 32, 0),
		TrackFence(0, 0, -31, 15 - LEVEL), // rising to the south
		TrackFence(1, 0, 32, 15 - LEVEL),
		TrackFence(0, -LEVEL, -31, 15), // rising to the north
		TrackFence(1, -LEVEL, 32, 15),
	};
	for (const Climate climate : CLIMATES) {
		for (int i = 0; i < 8; i++) sheet.Put(FileOf(climate), SPR_RAIL_FENCES + i, fences[i]);
	}
});

// --- signals ---------------------------------------------------------------------------------------------------------

/** Where the lamps of a signal lie in its head, and whether its back is seen. */
struct Turned {
	int lamps, width;
	bool back;
};

/** For trains going NE, SW, SE, NW, west, east, north, south. */
constexpr Turned SIGNAL_VIEWS[] = {{1, 4, false}, {4, 3, true}, {1, 3, true}, {3, 4, false}, {4, 3, false},
	{1, 3, false}, {2, 4, false}, {2, 3, true}};

struct SignalLook {
	bool bar_above = false, bar_below = false; ///< of entry and exit signals
	bool path = false, one_way = false;
};

Picture LampSignal(const Turned &view, bool red, const SignalLook &look)
{
	Picture p(8, 20, -3, -18);
	p.Fill(3, 10, 1, 9, 21);
	p.Fill(4, 10, 1, 9, 18);
	p.Fill(1, 0, 6, 10, view.back ? 5 : 1);
	if (view.back) p.Fill(1, 0, 6, 1, 8);
	p.Fill(view.lamps, 1, view.width, 3, red ? 184 : 3);
	p.Fill(view.lamps, 6, view.width, 3, red ? 3 : 208);
	p.Fill(view.lamps, red ? 1 : 6, 2, 1, red ? 165 : 209);
	if (look.bar_above) p.Fill(0, 0, 8, 2, 15);
	if (look.bar_below) p.Fill(0, 9, 8, 2, 15);
	if (look.path) p.Fill(2, 12, 4, 3, 68);
	if (look.one_way) {
		p.Fill(1, 11, 6, 5, 184);
		p.Fill(2, 12, 4, 3, 68);
	}
	p.Fill(2, 18, 4, 2, 17);
	return p;
}

/** An arm that points to one side of the mast: level for red, raised for green. */
Picture ArmSignal(const Turned &view, bool red, const SignalLook &look)
{
	Picture p(16, 22, -8, -20);
	constexpr int MAST = 7;
	p.Fill(MAST, 2, 1, 19, 13);
	p.Fill(MAST + 1, 2, 1, 19, 8);
	const int way = view.lamps >= 3 ? 1 : -1; // the side that the driver's arm is on
	const uint8_t colour = look.path ? 67 : view.back ? 181 : 184, stripe = look.path ? 1 : 15;
	for (int i = 0; i < 7; i++) {
		const int column = way > 0 ? MAST + 2 + i : MAST - 1 - i, row = red ? 4 : 5 - i * 2 / 3;
		p.Fill(column, row, 1, 3, i == 4 || i == 5 ? stripe : colour);
		if (look.bar_above && i == 6) p.Set(column, row + 1, 0);
	}
	const int lamp = way > 0 ? MAST - 2 : MAST + 2;
	p.Fill(lamp, 4, 2, 3, red ? 184 : 208); // tells the state from afar
	if (look.bar_below) p.Fill(MAST - 1, 9, 4, 3, 15);
	if (look.one_way) {
		p.Fill(MAST - 2, 12, 6, 5, 184);
		p.Fill(MAST - 1, 13, 4, 3, 15);
	}
	p.Fill(MAST - 1, 20, 4, 2, 17);
	return p;
}

const Group signals("world signals", [](Sheet &sheet) {
	struct Run16 {
		SetFile file;
		int lamps, arms;
		SignalLook look;
	};
	constexpr Run16 RUNS[] = {
		{SetFile::BASE, SPR_SIGNAL_BLOCK_LIGHT, SPR_SIGNAL_BLOCK_ARM, {}},
		{SetFile::EXTRA, SPR_SIGNAL_ENTRY_LIGHT, SPR_SIGNAL_ENTRY_ARM, {.bar_above = true}},
		{SetFile::EXTRA, SPR_SIGNAL_EXIT_LIGHT, SPR_SIGNAL_EXIT_ARM, {.bar_below = true}},
		{SetFile::EXTRA, SPR_SIGNAL_COMBO_LIGHT, SPR_SIGNAL_COMBO_ARM, {.bar_above = true, .bar_below = true}},
		{SetFile::EXTRA, SPR_SIGNAL_PATH_LIGHT, SPR_SIGNAL_PATH_ARM, {.path = true}},
		{SetFile::EXTRA, SPR_SIGNAL_ONEWAY_LIGHT, SPR_SIGNAL_ONEWAY_ARM, {.path = true, .one_way = true}},
	};
	for (const Run16 &run : RUNS) {
		for (int i = 0; i < 16; i++) {
			const Turned &view = SIGNAL_VIEWS[i / 2];
			const bool red = i % 2 == 0;
			sheet.Put(run.file, run.lamps + i, LampSignal(view, red, run.look));
			sheet.Put(SetFile::EXTRA, run.arms + i, Trimmed(ArmSignal(view, red, run.look)));
		}
	}
});

} // namespace

} // namespace art::world
