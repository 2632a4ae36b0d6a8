/**
 * Railway networks: a ring of two tracks, a line across it, and branches to stations in towns and beside industries.
 *
 * Trains keep right. Wherever lines meet there is a crossroads of 2 x 2 tiles, on which a train can go anywhere but
 * back. Invariant: a train that stops at a signal leaves the junction behind it free, so that none wait for each other
 * in a circle.
 */
#include <algorithm>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "map/terraform.h"
#include "map/tree.h"
#include "rail/rail_cmd.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "support/busy/trades.h"
#include "town/town.h"
#include "town/town_cmd.h"

namespace {

constexpr int RIGHT = 1; ///< quarters of a turn
constexpr int LEFT = 3;
constexpr int SHORTEST_LINK = 8;    ///< from crossroads to crossroads
constexpr int SHORTEST_BRANCH = 10; ///< has a depot, too
constexpr int FIRST_SIGNAL = 4;     ///< a train that waits here has left the crossroads behind it
constexpr int SIGNAL_DISTANCE = 5;

/** The piece for a train that enters a tile in one direction and leaves it in another. */
Track FindTrack(DiagDirection enter, DiagDirection leave)
{
	return FindFirstTrack(DiagdirReachesTracks(enter) & DiagdirReachesTracks(ReverseDiagDir(leave)));
}

void LayTrack(TileIndex tile, DiagDirection enter, DiagDirection leave)
{
	Do(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{FindTrack(enter, leave)});
}

/** Whether the map goes on far enough for a station. */
bool IsInside(TileIndex tile, DiagDirection way, int distance)
{
	constexpr int ROOM = 12;
	const TileIndexDiffC step = _tileoffs_by_diagdir[way];
	return TileAddWrap(tile, step.x * (distance + ROOM), step.y * (distance + ROOM)) != INVALID_TILE;
}

bool IsFree(TileIndex tile)
{
	return !IsTileType(tile, MP_RAILWAY) && MayDo(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{TRACK_UPPER});
}

bool IsFlat(const TileArea &ground)
{
	for (TileIndex tile : ground) {
		if (GetTileSlope(tile) != SLOPE_FLAT) return false;
	}
	return true;
}

bool IsFree(const TileArea &ground)
{
	for (TileIndex tile : ground) {
		if (!IsFree(tile)) return false;
	}
	return true;
}

/** Switches need flat land; false when something is in the way. */
bool Level(const TileArea &ground)
{
	if (IsFlat(ground)) return true;
	Do(CMD_LEVEL_LAND, ground.tile + TileXY(ground.w, ground.h), LandToLevel{.reference = ground.tile});
	return IsFlat(ground);
}

bool IsGoodForLine(TileIndex tile, DiagDirection way)
{
	return !IsTileType(tile, MP_RAILWAY) && MayDo(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{DiagDirToDiagTrack(way)});
}

/** Where lines meet, known by its northern tile. */
struct Crossroads {
	TileIndex corner = INVALID_TILE;

	/** The first tile for a train that comes in this direction. */
	TileIndex GetEntry(DiagDirection way) const
	{
		static constexpr int X[DIAGDIR_END] = {1, 1, 0, 0};
		static constexpr int Y[DIAGDIR_END] = {1, 0, 0, 1};
		return this->corner + TileXY(X[way], Y[way]);
	}
	/** The last one for a train that leaves in this direction. */
	TileIndex GetExit(DiagDirection way) const { return this->GetEntry(way) + TileOffsByDiagDir(way); }
	Crossroads Move(DiagDirection way, int tiles) const { return {this->corner + TileOffsByDiagDir(way) * tiles}; }

	bool operator==(const Crossroads &) const = default;

	TileArea GetGround() const { return {this->corner, 2, 2}; }
	/** Whether a line that goes through can get a branch here; signals need room before it. */
	bool FitsOn(DiagDirection line) const
	{
		for (DiagDirection way : {line, ReverseDiagDir(line)}) {
			if (IsTileType(this->GetEntry(way) - TileOffsByDiagDir(way), MP_ROAD)) return false;
		}
		return IsFlat(this->GetGround());
	}

	/** From each line that comes here to each other one. */
	void Join(const std::vector<DiagDirection> &lines) const
	{
		for (DiagDirection from : lines) {
			for (DiagDirection to : lines) {
				if (from != to) this->Lay(ReverseDiagDir(from), to);
			}
		}
	}

private:
	void Lay(DiagDirection enter, DiagDirection leave) const
	{
		const TileIndex end = this->GetExit(leave);
		TileIndex tile = this->GetEntry(enter);
		while (tile != end && tile != this->GetEntry(leave)) {
			LayTrack(tile, enter, enter);
			tile += TileOffsByDiagDir(enter);
		}
		LayTrack(tile, enter, leave);
		if (tile != end) LayTrack(end, leave, leave);
	}
};

/** Two tracks from one crossroads straight to the next. */
struct Link {
	Crossroads from;
	DiagDirection way;
	int length; ///< from corner to corner

	Crossroads GetEnd() const { return this->from.Move(this->way, this->length); }

	/** Visits the tiles of both tracks in the order of their trains, with the way they go and the place on the track.
	 */
	template <typename Visit>
	bool All(Visit visit) const
	{
		const std::pair<Crossroads, DiagDirection> tracks[] = {
			{this->from, this->way}, {this->GetEnd(), ReverseDiagDir(this->way)}};
		for (const auto &[begin, way] : tracks) {
			TileIndex tile = begin.GetExit(way);
			for (int i = 0; i < this->CountTiles(); i++) {
				tile += TileOffsByDiagDir(way);
				if (!visit(tile, way, i)) return false;
			}
		}
		return true;
	}
	int CountTiles() const { return this->length - 2; }

	/** Signals stand at both ends, and not on roads. */
	bool Fits() const
	{
		return this->All([this](TileIndex tile, DiagDirection way, int i) {
			const bool is_end = i == 0 || i == this->CountTiles() - 1;
			return IsGoodForLine(tile, way) && !(is_end && IsTileType(tile, MP_ROAD));
		});
	}
	void Build() const
	{
		this->All([](TileIndex tile, DiagDirection way, int) {
			LayTrack(tile, way, way);
			return true;
		});
	}
	/** For one way only: path signals around crossroads and depots, others between. */
	void BuildSignals() const
	{
		this->All([this](TileIndex tile, DiagDirection way, int i) {
			const int to_end = this->CountTiles() - 1 - i;
			if (i < FIRST_SIGNAL || to_end % SIGNAL_DISTANCE != 0) return true;
			const bool is_near = to_end <= SIGNAL_DISTANCE || i < FIRST_SIGNAL + SIGNAL_DISTANCE;
			const Trackdir trackdir = DiagDirToDiagTrackdir(way);
			const SignalToBuild signal = {.track = TrackdirToTrack(trackdir),
				.type = is_near ? SIGTYPE_PBS_ONEWAY : SIGTYPE_NORMAL,
				.places = SignalAlongTrackdir(trackdir)};
			Do(CMD_BUILD_SINGLE_SIGNAL, tile, signal);
			return true;
		});
	}
};

/** A station with four platforms at the end of a line, and a depot beside the track that leads there. */
struct Terminus {
	static constexpr int PLATFORMS = 4;
	static constexpr int PLATFORM_LENGTH = 4;
	static constexpr int EXIT_SIGNALS = 4; ///< places from the end of the platforms on
	static constexpr int FAN = 5;
	static constexpr int SWITCHES = 6; ///< two tiles, as crossroads have
	static constexpr int DEPOT = 10;

	Crossroads switches;
	DiagDirection out; ///< leads away from the platforms

	/** Trains leave on row 0 and arrive on row 1; platforms lie on both, and on one more at each side. */
	TileIndex At(int along, int row) const
	{
		return this->switches.GetEntry(this->out) + TileOffsByDiagDir(this->out) * (along - SWITCHES) +
			   TileOffsByDiagDir(ChangeDiagDir(this->out, LEFT)) * row;
	}
	TileArea GetPlatforms() const { return {this->At(0, -1), this->At(PLATFORM_LENGTH - 1, 2)}; }
	TileIndex GetDepot() const { return this->At(DEPOT, 2); }

	/** From the end of the platforms to the depot. */
	TileArea GetGround() const { return {this->At(0, -1), this->At(DEPOT, 2)}; }
	/** On land that has been levelled. False when the town refuses it. */
	bool BuildStation() const
	{
		const RailStationToBuild station = {.axis = DiagDirToAxis(this->out),
			.platforms = PLATFORMS,
			.length = PLATFORM_LENGTH,
			.look = ChooseStationLook()};
		return Do(CMD_BUILD_RAIL_STATION, this->GetPlatforms().tile, station).Succeeded();
	}

	/** After the station and the line. */
	void BuildTracks() const
	{
		for (int row = -1; row < PLATFORMS - 1; row++) this->BuildExit(row);
		this->ChangeRow(FAN, -1, 0);
		this->ChangeRow(FAN, 2, 1);
		for (int row : {0, 1}) {
			for (int along : {FAN, SWITCHES, SWITCHES + 1}) LayTrack(this->At(along, row), this->out, this->out);
			this->ChangeRow(SWITCHES + row, row, 1 - row);
		}

		const DiagDirection in = ReverseDiagDir(this->out);
		const DiagDirection to_depot = ChangeDiagDir(in, RIGHT);
		Do(CMD_BUILD_TRAIN_DEPOT, this->GetDepot(), TrainDepotToBuild{.exit = ReverseDiagDir(to_depot)});
		LayTrack(this->At(DEPOT, 1), in, to_depot);
		LayTrack(this->At(DEPOT, 1), ReverseDiagDir(to_depot), in);
	}

private:
	void BuildExit(int row) const
	{
		const Trackdir trackdir = DiagDirToDiagTrackdir(this->out);
		const SignalToBuild signal = {
			.track = TrackdirToTrack(trackdir), .type = SIGTYPE_PBS, .places = SignalAlongTrackdir(trackdir)};
		LayTrack(this->At(EXIT_SIGNALS, row), this->out, this->out);
		Do(CMD_BUILD_SINGLE_SIGNAL, this->At(EXIT_SIGNALS, row), signal);
	}
	/** On the way out. */
	void ChangeRow(int along, int from, int to) const
	{
		const DiagDirection side = ChangeDiagDir(this->out, to > from ? LEFT : RIGHT);
		LayTrack(this->At(along, from), this->out, side);
		LayTrack(this->At(along, to), side, this->out);
	}
};

bool ServesPeople(const TileArea &platforms)
{
	constexpr int CATCHMENT = 4;
	constexpr unsigned ENOUGH = 8;
	return GetAcceptanceAroundTiles(platforms.tile, platforms.w, platforms.h, CATCHMENT)[CARGO_PASSENGERS] >= ENOUGH;
}

class Network {
public:
	explicit Network(Randomizer &dice) : dice(dice) {}

	/** A ring of four sides. */
	bool BuildRing()
	{
		constexpr int SHORTEST = 35;
		constexpr int LONGEST = 80;
		constexpr int MARGIN = 10;
		constexpr size_t TOWNS = 5; ///< in reach
		const TileIndex north = FindTile(this->dice, [&](TileIndex tile) {
			const int width = SHORTEST + static_cast<int>(this->dice.Next(LONGEST - SHORTEST));
			const int height = SHORTEST + static_cast<int>(this->dice.Next(LONGEST - SHORTEST));
			if (std::min(TileX(tile), TileY(tile)) < MARGIN || TileX(tile) + width + MARGIN > MapMaxX() ||
				TileY(tile) + height + MARGIN > MapMaxY())
				return false;
			const Crossroads corner{tile};
			this->links = {{corner, DIAGDIR_SW, width}, {corner.Move(DIAGDIR_SE, height), DIAGDIR_SW, width},
				{corner, DIAGDIR_SE, height}, {corner.Move(DIAGDIR_SW, width), DIAGDIR_SE, height}};
			const auto fits = [](const Link &l) {
				return IsFree(l.from.GetGround()) && IsFree(l.GetEnd().GetGround()) && l.Fits();
			};
			return std::ranges::all_of(this->links, fits) && this->FindShortCut() && this->CountTowns() >= TOWNS;
		});
		if (north == INVALID_TILE) return false;
		for (const Link &l : this->links) {
			if (!Level(l.from.GetGround()) || !Level(l.GetEnd().GetGround())) return false;
		}
		if (!std::ranges::all_of(this->links, &Link::Fits)) return false;
		for (const Link &l : this->links) l.Build();
		for (const Link &row : {this->links[0], this->links[1]}) {
			for (const Crossroads &end : {row.from, row.GetEnd()}) this->Join(end);
		}
		return true;
	}

	/** A line from one side of the ring to the other, so that trains have more to choose from. */
	void BuildShortCut()
	{
		const std::optional<Link> line = this->FindShortCut();
		if (!line) return;
		line->Build();
		for (size_t side : {0, 1}) this->Split(side, TileX(line->from.corner) - TileX(this->links[side].from.corner));
		this->links.push_back(*line);
		for (const Crossroads &end : {line->from, line->GetEnd()}) this->Join(end);
	}

	/** A branch to a new station, if `suits` likes its platforms; it is told, too, what ground the branch takes. */
	template <typename Suits>
	std::optional<Terminus> BuildBranch(Suits suits)
	{
		constexpr int TRIES = 100'000;
		for (int i = 0; i < TRIES; i++) {
			const std::optional<Branch> branch = this->ChooseBranch();
			if (!branch) continue;
			const auto &[trunk, line, end] = *branch;
			if (!suits(end.GetPlatforms(), TileArea(end.At(0, -1), line.from.corner))) continue;
			if (!Level(end.GetGround()) || !line.Fits() || !end.BuildStation()) continue;

			line.Build();
			end.BuildTracks();
			this->Split(trunk, DistanceManhattan(this->links[trunk].from.corner, line.from.corner));
			this->links.push_back(line);
			this->Join(line.from);
			return end;
		}
		return std::nullopt;
	}

	void BuildSignals() const
	{
		for (const Link &l : this->links) l.BuildSignals();
	}

private:
	struct Branch {
		size_t trunk; ///< the link that it leaves
		Link line;
		Terminus end;
	};

	/** Any that is not in the way of others. */
	std::optional<Branch> ChooseBranch()
	{
		constexpr int LONGEST = 45;
		const size_t number = this->dice.Next(this->links.size());
		const Link &trunk = this->links[number];
		const int place = static_cast<int>(this->dice.Next(trunk.length));
		const DiagDirection way = ChangeDiagDir(trunk.way, this->dice.Next(2) == 0 ? LEFT : RIGHT);
		const int length = SHORTEST_BRANCH + static_cast<int>(this->dice.Next(LONGEST - SHORTEST_BRANCH));
		if (std::min(place, trunk.length - place) < SHORTEST_LINK) return std::nullopt;
		const Link line{trunk.from.Move(trunk.way, place), way, length};
		const Terminus end{line.GetEnd(), ReverseDiagDir(way)};
		if (!IsInside(line.from.corner, way, length) || !line.from.FitsOn(trunk.way) || !IsFree(end.GetGround()) ||
			!line.Fits())
			return std::nullopt;
		return Branch{number, line, end};
	}

	/** To which a branch could lead. */
	size_t CountTowns()
	{
		constexpr int TRIES = 20'000;
		std::set<const Town *> towns;
		for (int i = 0; i < TRIES; i++) {
			const std::optional<Branch> branch = this->ChooseBranch();
			if (!branch || !ServesPeople(branch->end.GetPlatforms())) continue;
			towns.insert(CalcClosestTownFromTile(branch->end.GetPlatforms().tile));
		}
		return towns.size();
	}

	/** While the ring has nothing but its four sides. */
	std::optional<Link> FindShortCut() const
	{
		const Link &side = this->links[0];
		for (int place = SHORTEST_LINK; place <= side.length - SHORTEST_LINK; place++) {
			const Link line{side.from.Move(side.way, place), DIAGDIR_SE, this->links[2].length};
			if (line.from.FitsOn(side.way) && line.GetEnd().FitsOn(side.way) && line.Fits()) return line;
		}
		return std::nullopt;
	}

	void Split(size_t number, int place)
	{
		Link &before = this->links[number];
		const Link behind{before.from.Move(before.way, place), before.way, before.length - place};
		before.length = place;
		this->links.push_back(behind);
	}
	void Join(const Crossroads &place) const
	{
		std::vector<DiagDirection> lines;
		for (const Link &l : this->links) {
			if (l.from == place) lines.push_back(l.way);
			if (l.GetEnd() == place) lines.push_back(ReverseDiagDir(l.way));
		}
		place.Join(lines);
	}

	Randomizer &dice;
	std::vector<Link> links;
};

bool Connect(const Terminus &from, const Terminus &to, CargoID cargo, int trains)
{
	return StartTrains(
		cargo, trains, {from.GetDepot(), from.GetPlatforms().tile, to.GetDepot(), to.GetPlatforms().tile});
}

/** Towns would refuse stations to those who have felled so many trees. */
void PlantTreesAroundTowns()
{
	constexpr int REACH = 10;
	for (const Town *t : Town::Iterate()) {
		const TileIndex begin = TileAddWrap(t->centre_tile, -REACH, -REACH);
		const TileIndex end = TileAddWrap(t->centre_tile, REACH, REACH);
		if (t->ratings[_current_company] < 0 && begin != INVALID_TILE && end != INVALID_TILE)
			Do(CMD_PLANT_TREE, begin, TreesToPlant{end});
	}
}

/** A station beside industries. */
struct Yard {
	Terminus end;
	int industries = 0;
};

/** Founds an industry beside a station that has not much to do; a new one, if there is room. */
std::optional<Terminus> FoundIndustry(Network &network, std::vector<Yard> &yards, IndustryType type)
{
	constexpr int MOST_INDUSTRIES = 3; ///< else trains stand in each other's way
	const std::optional<Terminus> end = network.BuildBranch([&](const TileArea &platforms, const TileArea &ground) {
		return FindSite(type, platforms, ground) != INVALID_TILE;
	});
	if (end) yards.insert(yards.begin(), {*end});
	for (Yard &yard : yards) {
		if (yard.industries == MOST_INDUSTRIES) continue;
		const TileIndex site = FindSite(type, yard.end.GetPlatforms(), yard.end.GetGround());
		if (site == INVALID_TILE) continue;
		FundIndustry(type, site);
		yard.industries++;
		return yard.end;
	}
	return std::nullopt;
}

struct Freight {
	Terminus source;
	Terminus works;
	CargoID cargo;
};

bool OpenNetwork(Randomizer &dice)
{
	constexpr int TOWNS = 4;
	constexpr size_t TRADES = 8;
	constexpr int TRIES = 40; ///< not all trades find a place
	constexpr int TRAINS = 4; ///< of each line
	constexpr int TRAINS_FOR_PEOPLE = 2;
	Network network(dice);
	if (!network.BuildRing()) return false;
	network.BuildShortCut();

	std::vector<Terminus> towns;
	std::set<const Town *> served;
	for (int i = 0; i < TOWNS; i++) {
		PlantTreesAroundTowns();
		const auto is_other_town = [&](const TileArea &platforms, const TileArea &) {
			return ServesPeople(platforms) && !served.contains(CalcClosestTownFromTile(platforms.tile));
		};
		const std::optional<Terminus> town = network.BuildBranch(is_other_town);
		if (!town) continue;
		towns.push_back(*town);
		served.insert(CalcClosestTownFromTile(town->GetPlatforms().tile));
	}
	std::vector<Yard> yards;
	for (const Terminus &town : towns) yards.push_back({town});
	std::vector<Freight> freights;
	for (int i = 0; i < TRIES && freights.size() < TRADES; i++) {
		PlantTreesAroundTowns();
		const Trade trade = Trade::Choose(dice);
		const std::optional<Terminus> source = FoundIndustry(network, yards, trade.source);
		const std::optional<Terminus> works = FoundIndustry(network, yards, trade.works);
		if (source && works) freights.push_back({*source, *works, trade.cargo});
	}
	network.BuildSignals();
	for (size_t i = 0; i < towns.size(); i++) {
		for (size_t other = 0; other < i; other++) Connect(towns[other], towns[i], CARGO_PASSENGERS, TRAINS_FOR_PEOPLE);
	}
	for (const Freight &f : freights) Connect(f.source, f.works, f.cargo, TRAINS);
	return true;
}

const Business _railway_networks("railway networks", 0, OpenNetwork);

} // namespace
