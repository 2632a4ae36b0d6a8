/**
 * Building rail stations: blocks of platforms, on land, over single tracks, or over the company's own platforms.
 *
 * Trains whose paths lead over the new platforms give them back before, and reserve again when all of them lie.
 */
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/economy.h"
#include "map/animated_tile.h"
#include "newgrf/station_spec.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town_func.h"

namespace {

// Refuses what can be judged before a station is chosen. Later steps rely on the ranges checked
// here.
CommandCost CheckWish(const RailStationToBuild &wish, TileIndex tile, DoCommandFlag flags)
{
	const CommandCost authority = CheckIfAuthorityAllowsNewStation(tile, flags);
	if (authority.Failed()) return authority;
	if (!ValParamRailtype(wish.rail_type)) return CMD_ERROR;

	const StationLook &look = wish.look;
	// The class must be known to exist before the next line asks how many looks it has. Waypoint
	// looks are refused, as this command builds stations.
	if (look.sclass >= GetNumStationClasses() || look.sclass == STAT_CLASS_WAYP) return CMD_ERROR;
	if (look.index >= GetNumCustomStations(look.sclass)) return CMD_ERROR;

	const unsigned spread = _settings_game.station.station_spread;
	// Zero must not get through: GetStationLayout and CheckLook subtract 1 from both numbers.
	if (wish.length == 0 || wish.platforms == 0 || wish.length > spread || wish.platforms > spread) return CMD_ERROR;
	return CheckStationToJoin<Station>(wish.join);
}

/** Whether a station can have the new platforms; `area` becomes its whole rail area. */
CommandCost CheckGrowth(const Station *st, Axis axis, TileArea *area)
{
	// A station without rail has no tile here. The block is then its whole rail area and stays as
	// it came in.
	if (st->train_area.tile != INVALID_TILE) {
		if (!_settings_game.station.join_stations) return CommandCost(TXT_ERROR_TOO_CLOSE_TO_RAIL_STATION);
		const CommandCost fits = CanExpandRailStation(st, *area, axis);
		if (fits.Failed()) return fits;
	}
	// The test runs on a copy, so the station keeps its own rectangle whatever the answer is.
	StationRect rect = st->rect;
	return rect.BeforeAddRect(area->tile, area->w, area->h, StationRect::ADD_TEST);
}

/** What the add-on says to a station of this size. */
CommandCost CheckLook(const StationSpec *spec, const RailStationToBuild &wish, Station *st)
{
	if (spec == nullptr) return CommandCost();
	// With false this just asks for a place among the station's looks, and -1 means that none is
	// left. PlatformBuilder makes the same call with true to take the place.
	if (st != nullptr && AllocateSpecToStation(spec, st, false) == -1) {
		return CommandCost(TXT_ERROR_TOO_MANY_STATION_TYPES);
	}
	// Bit 0 stands for 1 and bit 7 for 8, so 3 platforms are refused by bit 2. A number above 8
	// has no bit and passes.
	const auto refuses = [](uint8_t mask, unsigned number) { return number <= 8 && HasBit(mask, number - 1); };
	if (refuses(spec->refused_platform_counts, wish.platforms) || refuses(spec->refused_lengths, wish.length)) {
		return CMD_ERROR;
	}
	return IsStationLookAvailable(spec) ? CommandCost() : CMD_ERROR;
}

// One part of the price grows with the tiles, one with the length alone, and rail is paid per
// tile. Two platforms of length 5 cost 10 times the station price, 5 times the length price and 10
// pieces of rail.
Money GetPrice(const RailStationToBuild &wish)
{
	const Money platforms =
		(_price[BPR_RAIL_STATION_BUILD] * wish.platforms + _price[BPR_RAIL_STATION_LENGTH]) * wish.length;
	return platforms + RailBuildCost(wish.rail_type) * (wish.platforms * wish.length);
}

/** Lays the platforms of a station whose rectangle and rail area hold them already. */
class PlatformBuilder {
public:
	// The look gets its place in the station's list before the first tile is laid, because
	// BuildTile writes that number into each tile. With a built-in look it stays 0.
	PlatformBuilder(Station *st, const RailStationToBuild &wish, std::vector<Train *> &trains)
		: st(st), wish(wish), spec(wish.look.GetSpec()), trains(trains)
	{
		if (this->spec != nullptr) this->spec_index = AllocateSpecToStation(this->spec, st, true);
	}

	// Lays one platform after the other, each from its first tile onwards. The layout is stored in
	// the same order, so a single iterator runs through it: with length 5, the second platform
	// starts at picture 5.
	void Build(TileIndex tile)
	{
		const TileIndexDiff along = TileOffsByDiagDir(AxisToDiagDir(this->wish.axis));
		const TileIndexDiff across = TileOffsByDiagDir(AxisToDiagDir(OtherAxis(this->wish.axis)));
		const std::vector<uint8_t> layout = GetStationLayout(this->wish.platforms, this->wish.length, this->spec);
		auto look = layout.begin();
		for (int platform = 0; platform < this->wish.platforms; platform++) {
			const TileIndex first = tile + across * platform;
			// The tiles just before and just behind the new platform may be platforms of this
			// station that now become part of a longer one.
			this->FreeNeighbour(first - along);
			this->FreeNeighbour(first + along * this->wish.length);
			for (int i = 0; i < this->wish.length; i++) this->BuildTile(first + along * i, *look++, i, platform);
			AddTrackToSignalBuffer(first, AxisToTrack(this->wish.axis), _current_company);
			ZodiNotifyTrackLayoutChange();
			// Paths that end at either end of the platform are given back, too, and their trains
			// join the list for the caller to restore.
			for (TileIndex end : {first, first + along * (this->wish.length - 1)}) {
				for (Train *train : FreePathsTo(end)) this->trains.push_back(train);
			}
		}
	}

private:
	/** A platform that gets longer is reserved again as a whole. */
	void FreeNeighbour(TileIndex tile)
	{
		// A platform at the edge of the map has a neighbour outside it, so the index is checked
		// before the tile is read.
		const bool is_joined = tile < MapSize() && IsRailStationTile(tile) &&
							   GetStationIndex(tile) == this->st->index && GetRailStationAxis(tile) == this->wish.axis;
		Train *const train = is_joined ? FreePathOverPlatform(tile) : nullptr;
		if (train != nullptr) this->trains.push_back(train);
	}

	// The path and the old look must be read first, since MakeRailStation overwrites the tile that
	// tells them.
	void BuildTile(TileIndex tile, uint8_t look, int place, int platform)
	{
		Train *const train = IsRailStationTile(tile) ? FreePathOverPlatform(tile) : nullptr;
		if (train != nullptr) this->trains.push_back(train);
		DeleteAnimatedTile(tile);
		const uint8_t old_spec_index = HasStationTileRail(tile) ? GetCustomStationSpecIndex(tile) : 0;

		MakeRailStation(tile, this->st->owner, this->st->index, this->wish.axis, look, this->wish.rail_type);
		SetCustomStationSpecIndex(tile, this->spec_index); // first: a full list gives out the old one again
		DeallocateSpecFromStation(this->st, old_spec_index);
		SetStationTileRandomBits(tile, GB(Random(), 0, 4));
		if (this->spec != nullptr) this->AskForLook(tile, place, platform);
	}

	// Lets the add-on replace the picture from the layout. No answer is turned into 8, which fails
	// the test below just as an answer that is too large does, and the picture stays.
	void AskForLook(TileIndex tile, int place, int platform)
	{
		constexpr uint16_t LOOKS = 8;
		const uint32_t info =
			GetPlatformInfo(AXIS_X, 0, this->wish.length, this->wish.platforms, place, platform, false);
		const uint16_t look =
			GetStationCallback(CBID_STATION_TILE_LAYOUT, info, 0, this->spec, this->st, tile).value_or(LOOKS);
		// The lowest bit of a picture tells the axis, so the add-on's choice of it is overruled:
		// an answer of 5 becomes 4 along x and stays 5 along y.
		if (look < LOOKS) SetStationGfx(tile, (look & ~1) | this->wish.axis);
		StationAnimationTrigger(this->st, tile, STAT_ANIM_BUILT);
	}

	Station *st;
	// Held by reference, like the list of trains: both must live as long as the builder.
	const RailStationToBuild &wish;
	const StationSpec *spec;
	uint8_t spec_index = 0;
	std::vector<Train *> &trains; ///< those that gave back their paths
};

} // namespace

// The checks come before the DCF_EXECUTE block, which has no way to refuse. Without that flag the
// caller just learns the cost or the reason for a refusal.
CommandCost CmdBuildRailStation(TileIndex tile, DoCommandFlag flags, const RailStationToBuild &wish)
{
	const CommandCost possible = CheckWish(wish, tile, flags);
	if (possible.Failed()) return possible;

	const TileArea block = wish.GetArea(tile);
	// The sides where trains run in and out, one bit for each direction. Along x these are bits 0
	// and 2; shifted by one for y, they are bits 1 and 3, south-east and north-west.
	const unsigned ends = 1 << DIAGDIR_NE | 1 << DIAGDIR_SW;
	StationID existing = INVALID_STATION;
	std::vector<Train *> trains;
	CommandCost cost = CheckFlatLandBelow(tile, block.w, block.h, flags, ends << wish.axis,
		_settings_game.station.nonuniform_stations ? &existing : nullptr, true, wish.rail_type, &trains);
	if (cost.Failed()) return cost;
	cost.AddCost(GetPrice(wish));

	Station *st = nullptr;
	const CommandCost found = FindStationForPart(existing, wish.join, tile, block, &st);
	if (found.Failed()) return found;
	// A copy, because CheckGrowth widens it to the whole rail area while the block must still
	// describe the new platforms alone.
	TileArea rail_area = block;
	const CommandCost fits = st != nullptr ? CheckGrowth(st, wish.axis, &rail_area) : CommandCost();
	if (fits.Failed()) return fits;
	// This has to wait until the station is known, since its list of looks may be full.
	const CommandCost offered = CheckLook(wish.look.GetSpec(), wish, st);
	if (offered.Failed()) return offered;

	if (flags & DCF_EXECUTE) {
		if (st == nullptr) st = FoundStation(tile, STATIONNAMING_RAIL);
		st->train_area = rail_area;
		st->AddFacility(FACILITY_TRAIN, rail_area.tile);
		st->rect.BeforeAddRect(block.tile, block.w, block.h, StationRect::ADD_TRY);

		PlatformBuilder(st, wish, trains).Build(tile);
		RestorePathsOverPlatforms(trains);
		const TileIndexDiff across = TileOffsByDiagDir(AxisToDiagDir(OtherAxis(wish.axis)));
		for (int platform = 0; platform < wish.platforms; platform++) LengthenPathsTo(tile + across * platform);
		st->MarkTilesDirty(false);
		AfterStationPartBuilt(st, SVW_TRAINS);
	}
	return cost;
}
