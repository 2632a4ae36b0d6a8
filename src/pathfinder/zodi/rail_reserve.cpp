/**
 * Takes the way that a search has found for its train: all of it, or nothing.
 */
#include "pathfinder/zodi/rail_reserve.h"

#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

namespace {

constexpr int NEAR_SIGNALS = 2; ///< behind so many signals it no longer matters where the train can wait

/** Adds the places of a node; true when the way can end at the last one. */
bool AddPlaces(const ZodiRailRules &rules, const CZodiRailNode &node, std::vector<TrackPlace> *places)
{
	const bool is_near = node.parent->signals_passed < NEAR_SIGNALS;
	ZodiRailRules::Step step = rules.MakeStep();
	TrackPlace place = node.segment->key;
	while (true) {
		places->push_back(place);
		if (is_near && IsSafeWaitingPosition(rules.train, place.tile, place.td, true, rules.forbid_90deg)) return true;
		if (place == node.segment->last || !rules.Follow(step, place)) return false;
		place = {step.new_tile, FindFirstTrackdir(step.new_trackdirs)};
	}
}

/** The way to a node, up to where the train can wait. */
std::vector<TrackPlace> GetReservableWay(const ZodiRailRules &rules, const CZodiRailNode &end)
{
	std::vector<const CZodiRailNode *> nodes; // from the end to the first one behind the start
	for (const CZodiRailNode *node = &end; node->parent != nullptr; node = node->parent) nodes.push_back(node);

	std::vector<TrackPlace> places;
	places.reserve(64);
	for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) {
		if (AddPlaces(rules, **node, &places)) break;
	}
	return places;
}

/** Gives everything back unless it is kept. */
class Reservation {
public:
	~Reservation()
	{
		for (const TrackPlace &place : this->taken) UnreserveRailTrack(place.tile, TrackdirToTrack(place.td));
	}

	bool Take(const TrackPlace &place)
	{
		if (!TryReserveRailTrack(place.tile, TrackdirToTrack(place.td))) return false;
		this->taken.push_back(place);
		return true;
	}

	/** From its far end back to where the train enters it, or stands. */
	bool TakePlatform(const TrackPlace &end, TileIndex start)
	{
		const TileIndexDiff back = TileOffsByDiagDir(TrackdirToExitdir(ReverseTrackdir(end.td)));
		TileIndex tile = end.tile;
		do {
			if (!this->Take({tile, end.td})) return false;
			tile += back;
		} while (tile != start && IsSamePlatform(tile, end.tile));
		return true;
	}

	void Keep() { this->taken.clear(); }

private:
	std::vector<TrackPlace> taken;
};

} // namespace

PBSTileInfo ReserveZodiPath(const ZodiRailRules &rules, const CZodiRailNode &end)
{
	const std::vector<TrackPlace> way = GetReservableWay(rules, end);
	const TrackPlace &last = way.back();
	PBSTileInfo target{.tile = last.tile, .trackdir = last.td};
	if (!IsWaitingPositionFree(rules.train, last.tile, last.td)) return target;

	const TileIndex start = GetZodiStart(end).segment->key.tile;
	Reservation reservation;
	for (const TrackPlace &place : way) {
		const bool is_free =
			IsRailStationTile(place.tile) ? reservation.TakePlatform(place, start) : reservation.Take(place);
		if (!is_free) return target;
	}
	reservation.Keep();
	target.safe = true;
	return target;
}
