/**
 * Changing the type of rails that lie.
 *
 * Whatever can't be converted stays as it is, and the command goes on. Invariant: no train is left on rails that it
 * can't run on, nor with a path over rails that give it no power.
 */
#include <algorithm>
#include <vector>

#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "station/station_build.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

namespace {

/** Of one track piece. Between types that can power each other it is cheaper than building anew. */
Money RailConvertCost(RailType from, RailType to)
{
	if (HasPowerOnRail(from, to)) {
		const Money upgrade = (RailBuildCost(to) - RailBuildCost(from)) * 5 >> 2;
		if (upgrade != 0) return upgrade;
	}
	if (HasPowerOnRail(to, from)) {
		const Money downgrade = (RailBuildCost(from) - RailBuildCost(to)) >> 2;
		if (downgrade != 0) return downgrade;
	}
	return RailBuildCost(to) + RailClearCost(from);
}

class RailConverter {
public:
	RailConverter(const TileArea &area, RailType to, DoCommandFlag flags)
		: area(area), to(to), execute((flags & DCF_EXECUTE) != 0)
	{
	}

	/** Returns the cost, or why the tile stays as it is. */
	CommandCost Convert(TileIndex tile);
	/** Trains find out what they stand on. */
	void TellTrains()
	{
		for (Train *v : this->trains_on_track) v->RailtypeChanged();
	}

private:
	const TileArea &area;
	RailType to;
	bool execute;
	std::vector<Train *> trains_on_track; ///< by their front parts
	/* Of the tile that is being converted. */
	std::vector<Train *> trains_without_path;
	std::vector<Train *> trains_without_platform; ///< they have given back that, too

	CommandCost CheckTile(TileIndex tile) const;
	CommandCost ConvertOneTile(TileIndex tile);
	CommandCost ConvertTunnelBridge(TileIndex tile);
	void FreePaths(TileIndex tile);
	void FreePlatforms(TileIndex tile);
	void RenewPaths(TileIndex tile);
	void ChangeType(TileIndex tile);
	void UpdateTrainPowerProc(Vehicle *v);
	bool CanTrainsStay(TileIndex tile) const { return IsCompatibleRail(GetRailType(tile), this->to); }
};

CommandCost RailConverter::CheckTile(TileIndex tile) const
{
	const RailType from = GetTileRailType(tile);
	if (from == INVALID_RAILTYPE) return CMD_ERROR;
	if (IsTileType(tile, MP_ROAD) && (GetRailTypeInfo(this->to)->type_flags & RTF_NO_LEVEL_CROSSING) != 0) {
		return CommandCost(TXT_ERROR_RAIL_TYPE_ALLOWS_NO_CROSSING);
	}
	/* Without electric trains, the two types are the same to the player. */
	const bool same = _settings_game.vehicle.disable_elrails && from == RAILTYPE_ELECTRIC && this->to == RAILTYPE_RAIL;
	if (from == this->to || same) return CMD_ERROR;
	return CheckTileOwnership(tile);
}

void RailConverter::UpdateTrainPowerProc(Vehicle *v)
{
	if (v->type != VEH_TRAIN) return;
	Train *const front = Train::From(v)->First();
	auto &trains = this->trains_on_track;
	if (std::find(trains.begin(), trains.end(), front) == trains.end()) trains.push_back(front);
}

/** Trains that would have no power on the new rails give back their paths over them. */
void RailConverter::FreePaths(TileIndex tile)
{
	for (TrackBits reserved = GetReservedTrackbits(tile); reserved != TRACK_BIT_NONE;) {
		Train *const v = GetTrainForReservation(tile, RemoveFirstTrack(&reserved));
		if (v == nullptr || HasPowerOnRail(v->rail_type, this->to)) continue;
		FreeTrainTrackReservation(v);
		this->trains_without_path.push_back(v);
	}
}

/** Types that don't go together cut a platform, or join its parts: what is then one platform is reserved as one. */
void RailConverter::FreePlatforms(TileIndex tile)
{
	if (!IsRailStationTile(tile) || this->CanTrainsStay(tile)) return;
	const Axis axis = GetRailStationAxis(tile);
	const TileIndexDiff along = TileOffsByDiagDir(AxisToDiagDir(axis));
	for (TileIndex part : {tile, tile - along, tile + along}) {
		const bool is_part = part < MapSize() && IsRailStationTile(part) && GetRailStationAxis(part) == axis &&
							 GetStationIndex(part) == GetStationIndex(tile);
		Train *const v = is_part ? FreePathOverPlatform(part) : nullptr;
		if (v != nullptr) this->trains_without_platform.push_back(v);
	}
}

void RailConverter::RenewPaths(TileIndex tile)
{
	/* Also those of trains that couldn't go there before; they must not lead over platforms that others stand on. */
	const TileIndex end = IsTileType(tile, MP_TUNNELBRIDGE) ? GetOtherTunnelBridgeEnd(tile) : tile;
	for (TileIndex t : {tile, end}) {
		for (Train *v : FreePathsTo(t)) this->trains_without_path.push_back(v);
	}
	RestorePathsOverPlatforms(this->trains_without_platform);
	for (Train *v : this->trains_without_path) TryPathReserve(v, true);
	this->trains_without_path.clear();
	this->trains_without_platform.clear();
}

void RailConverter::ChangeType(TileIndex tile)
{
	SetRailType(tile, this->to);
	MarkTileDirtyByTile(tile);
	FindVehicleOnPos(tile, [this](Vehicle *v) { this->UpdateTrainPowerProc(v); });
}

CommandCost RailConverter::ConvertOneTile(TileIndex tile)
{
	const CommandCost free = this->CanTrainsStay(tile) ? CommandCost() : EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	const int pieces = IsPlainRailTile(tile) ? CountBits(static_cast<uint8_t>(GetTrackBits(tile))) : 1;
	const CommandCost cost(EXPENSES_CONSTRUCTION, RailConvertCost(GetRailType(tile), this->to) * pieces);
	if (this->execute) {
		this->FreePlatforms(tile);
		this->FreePaths(tile);
		this->ChangeType(tile);
		if (IsRailDepotTile(tile)) {
			InvalidateWindowData(WCL_VEHICLE_DEPOT, tile);
			InvalidateWindowData(WCL_BUILD_VEHICLE, tile);
		}
	}
	return cost;
}

CommandCost RailConverter::ConvertTunnelBridge(TileIndex tile)
{
	const TileIndex other = GetOtherTunnelBridgeEnd(tile);
	if (other < tile && this->area.Contains(other)) return CMD_ERROR; // it was converted from there
	const CommandCost free = this->CanTrainsStay(tile) ? CommandCost() : EnsureNoVehicleOnTunnelBridge(tile, other);
	if (free.Failed()) return free;

	const int tiles = static_cast<int>(DistanceManhattan(tile, other)) + 1;
	const CommandCost cost(EXPENSES_CONSTRUCTION, RailConvertCost(GetRailType(tile), this->to) * tiles);
	if (this->execute) {
		this->FreePaths(tile);
		this->ChangeType(tile);
		this->ChangeType(other);
		for (TileIndex t : TileArea(tile, other)) {
			if (IsBridge(tile)) MarkTileDirtyByTile(t);
		}
	}
	return cost;
}

CommandCost RailConverter::Convert(TileIndex tile)
{
	const CommandCost allowed = this->CheckTile(tile);
	if (allowed.Failed()) return allowed;

	const CommandCost cost =
		IsTileType(tile, MP_TUNNELBRIDGE) ? this->ConvertTunnelBridge(tile) : this->ConvertOneTile(tile);
	if (cost.Succeeded() && this->execute) {
		ZodiNotifyTrackLayoutChange();
		this->RenewPaths(tile);
	}
	return cost;
}

} // namespace

CommandCost CmdConvertRail(TileIndex tile, DoCommandFlag flags, const RailConversion &wish)
{
	if (!ValParamRailtype(wish.to)) return CMD_ERROR;

	const TileArea area(tile, wish.end);
	RailConverter converter(area, wish.to, flags);
	CommandCost total(EXPENSES_CONSTRUCTION);
	CommandCost refusal(TXT_ERROR_NO_SUITABLE_TRACK);
	bool changed = false;
	for (unsigned x = 0; x < area.w; x++) {
		for (unsigned y = 0; y < area.h; y++) {
			const CommandCost cost = converter.Convert(area.tile + TileDiffXY(x, y));
			if (cost.Succeeded()) {
				total.AddCost(cost);
				changed = true;
			} else if (cost.GetErrorMessage() != INVALID_STRING_ID) {
				refusal = cost;
			}
		}
	}
	converter.TellTrains();
	return changed ? total : refusal;
}
