/**
 * The search of the general pathfinder: leads a vehicle to one of the places that its destination names.
 */
#pragma once

#include "pathfinder/npf/traveller.h"
#include "rail/pbs_type.h"
#include "station/station_type.h"

struct RoadVehicle;
struct Ship;
struct Train;
struct Vehicle;

/** Where a vehicle wants to go. */
class NPFDestination {
public:
	virtual ~NPFDestination() = default;

	virtual bool Contains(const TrackPlace &place) const = 0;
	/** At least what the way from a tile costs. */
	virtual int EstimateWay(TileIndex) const { return 0; }
	virtual void ReportFailure(TileIndex start) const = 0;
};

/** What the vehicle's order names: a station, a waypoint or a tile. */
class NPFStationOrTile : public NPFDestination {
public:
	explicit NPFStationOrTile(const Train *v);
	explicit NPFStationOrTile(const RoadVehicle *v);
	explicit NPFStationOrTile(const Ship *v);

	bool Contains(const TrackPlace &place) const override;
	int EstimateWay(TileIndex from) const override;
	void ReportFailure(TileIndex start) const override;

private:
	void AimAtStation(const Vehicle *v, StationType type);

	TransportType transport;
	TileIndex tile;                      ///< of a station the one that was nearest at the start
	StationID station = INVALID_STATION; ///< takes the place of the tile
	StationType station_type = STATION_RAIL;
	bool fits_in_bays = false;
};

class NPFAnyDepot : public NPFDestination {
public:
	explicit NPFAnyDepot(TransportType transport) : transport(transport) {}

	bool Contains(const TrackPlace &place) const override;
	void ReportFailure(TileIndex start) const override;

private:
	TransportType transport;
};

/** Any place where the train can wait, and nobody else will. */
class NPFAnySafeTile : public NPFDestination {
public:
	explicit NPFAnySafeTile(const Train *v) : train(v) {}

	bool Contains(const TrackPlace &place) const override;
	void ReportFailure(TileIndex start) const override;

private:
	const Train *train;
};

struct NPFTargetResult {
	bool found = false;
	Trackdir best_trackdir = INVALID_TRACKDIR; ///< the way begins with it; it may only lead nearer
	int best_path_cost = 0;
	AyStarNode node; ///< where the way ends, when one was found
	PBSTileInfo reserved;
};

class NPFSearch : private AyStarUser {
public:
	NPFSearch(const NPFTraveller &traveller, const NPFDestination &destination);
	/** A train may take the way that is found. */
	NPFSearch(const NPFTraveller &traveller, const NPFDestination &destination, const Train *v, bool reserve);

	/** A place where the way may begin. `flags` are some of NPFNodeFlag. */
	void AddStart(const TrackPlace &place, uint16_t flags = 0, int cost = 0);
	/** Ways that cost more are not looked for; 0 for no limit. Only where the destination estimates nothing. */
	void SetLimit(uint32_t max_cost) { this->limit = max_cost == 0 ? UINT32_MAX : max_cost; }
	NPFTargetResult Route();

private:
	int64_t CalculateG(AyStarNode *node, const PathNode &parent) override;
	int CalculateH(const AyStarNode &node) override;
	void GetNeighbours(const PathNode &node, std::vector<AyStarNode> *neighbours) override;
	bool EndNodeCheck(const PathNode &node) override;
	void FoundEndNode(const PathNode &node) override;
	/** Then all that is open costs as much. */
	bool IsTooFar(const PathNode &node) const { return static_cast<uint32_t>(node.g) > this->limit; }

	const NPFTraveller &traveller;
	const NPFDestination &destination;
	const Train *train = nullptr;
	bool reserve = false;
	TileIndex start = INVALID_TILE; ///< the first one
	uint32_t limit = UINT32_MAX;
	int best_estimate;
	NPFTargetResult result;
};
