/**
 * The way to the nearest depot.
 *
 * When a whole fleet is sent there, each vehicle searches the same city. So streets can be remembered from one search
 * to the next, with all that follows at their ends. Invariant: that lasts only while neither roads nor stops change,
 * and all vehicles find what they would have found alone.
 */
#include <array>
#include <optional>
#include <span>

#include "pathfinder/zodi/search.h"
#include "pathfinder/zodi/street.h"
#include "pathfinder/zodi/zodi.h"
#include "road/road_map.h"
#include "vehicle/road/roadveh.h"

namespace {

struct RoadDepotNode;

/** A street, and where it leads. */
struct Street {
	TrackPlace key; ///< where it begins
	Street *hash_next = nullptr;
	Street *place = nullptr;       ///< has the node of all that leave the tile by the same edge
	RoadDepotNode *node = nullptr; ///< in the present search

	bool is_explored = false;
	bool knows_ways = false;
	uint8_t ways_count = 0;
	std::optional<StreetEnd> end;
	std::array<Street *, 3> ways; ///< on from its end
};

/** What matters of a vehicle, and of the settings, to where its streets lead. */
struct RoadVehicleKind {
	Owner owner;
	RoadTypes road_types;
	uint16_t max_speed;
	bool by_trackdir; ///< streets that leave a tile by the same edge have nodes of their own

	bool operator==(const RoadVehicleKind &) const = default;
};

/** All streets that searches have come to. Only as long as roads are known to stay the same, it outlasts a search. */
class StreetMap {
public:
	void BeginSearch(const RoadVehicle *v)
	{
		const RoadVehicleKind wanted{
			v->owner, v->compatible_road_types, v->max_speed, _settings_game.pf.zodi.disable_node_optimization};
		if (!this->keeps_streets || !this->kind || *this->kind != wanted) this->Clear();
		this->kind = wanted;
	}
	void KeepStreets(bool keep)
	{
		this->keeps_streets = keep;
		this->kind = {};
	}

	Street &Get(const TrackPlace &begin)
	{
		Street *street = this->table.Find(begin);
		if (street != nullptr) return *street;
		street = &this->streets.Append();
		*street = {.key = begin};
		this->table.Insert(*street);
		const Trackdir straight = DiagDirToDiagTrackdir(TrackdirToExitdir(begin.td));
		street->place = this->kind->by_trackdir || begin.td == straight ? street : &this->Get({begin.tile, straight});
		return *street;
	}

private:
	void Clear()
	{
		this->table.Clear(this->streets);
		this->streets.Clear();
	}

	SmallArray<Street> streets;
	CHashTableT<Street, 14> table;
	std::optional<RoadVehicleKind> kind;
	bool keeps_streets = false;
};

StreetMap &GetStreetMap()
{
	static StreetMap map;
	return map;
}

struct RoadDepotNode {
	Street *key = nullptr;    ///< the place of its street
	Street *street = nullptr; ///< none for a start
	RoadDepotNode *parent = nullptr;
	int cost = 0;
	int estimate = 0;
	uint32_t heap_slot = 0;
	bool is_closed = false;

	void Set(RoadDepotNode *parent, TileIndex tile, Trackdir td, bool)
	{
		this->key = GetStreetMap().Get({tile, td}).place;
		this->parent = parent;
	}
};

using RoadDepotNodeList = CNodeList_HashTableT<CRememberedNodesT<RoadDepotNode>>;

class CZodiRoadAnyDepot : public CZodiBaseT<CZodiRoadAnyDepot, RoadDepotNodeList> {
	using Base = CZodiBaseT<CZodiRoadAnyDepot, RoadDepotNodeList>;
	friend Base;

public:
	/** Ways that cost more than `max_cost` are not looked for. */
	CZodiRoadAnyDepot(const RoadVehicle *v, uint32_t max_cost) : Base('r'), vehicle(v), max_cost(max_cost)
	{
		GetStreetMap().BeginSearch(v);
	}

private:
	void PfFollowNode(RoadDepotNode &node)
	{
		if (node.street == nullptr) {
			Street start;
			start.end = {{this->vehicle->tile, this->vehicle->GetVehicleTrackdir()}, 0};
			this->FindWays(start);
			return this->FollowWays(node, start);
		}
		if (!node.street->knows_ways) this->FindWays(*node.street);
		this->FollowWays(node, *node.street);
	}

	void FindWays(Street &street) const
	{
		street.knows_ways = true;
		CFollowTrackRoad step(this->vehicle);
		if (!step.Follow(street.end->place.tile, street.end->place.td)) return;
		for (uint8_t td : SetBits(step.new_trackdirs)) {
			street.ways[street.ways_count++] = &GetStreetMap().Get({step.new_tile, static_cast<Trackdir>(td)});
		}
	}

	void FollowWays(RoadDepotNode &node, const Street &street)
	{
		for (Street *way : std::span(street.ways.data(), street.ways_count)) {
			RoadDepotNode &next = this->nodes.CreateNewNode();
			next = {.key = way->place, .street = way, .parent = &node};
			this->statistics.nodes++;
			this->EvaluateNewNode(next, *way);
		}
	}

	bool PfCalcCost(RoadDepotNode &node, const Street &)
	{
		Street &street = *node.street;
		if (!street.is_explored) {
			street.is_explored = true;
			street.end =
				DriveAlong(this->vehicle, street.key, [](TileIndex t, Trackdir) { return IsRoadDepotTile(t); });
			this->statistics.cost_calculations++;
		}
		return street.end && this->SetCost(node, node.parent->cost + street.end->cost);
	}

	static int PfCalcEstimate(const RoadDepotNode &) { return 0; }
	static bool PfIsDestination(const RoadDepotNode &node) { return IsRoadDepotTile(node.street->end->place.tile); }
	/** What is open costs no less. Dear ways are opened all the same: equal ones are sorted by how many there are. */
	bool PfIsTooFar(const RoadDepotNode &node) const { return static_cast<uint32_t>(node.estimate) > this->max_cost; }

	const RoadVehicle *vehicle;
	uint32_t max_cost;
};

} // namespace

void ZodiRememberStreets(bool remember) { GetStreetMap().KeepStreets(remember); }

NearestDepotResult ZodiRoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost)
{
	const Trackdir td = v->GetVehicleTrackdir();
	if (td == INVALID_TRACKDIR || !HasBit(GetStreetTrackdirs(v, v->tile), td)) return {};

	const uint32_t limit = max_cost == 0 ? UINT32_MAX : max_cost;
	CZodiRoadAnyDepot finder(v, limit);
	finder.AddOriginNode(v->tile, td);
	if (!finder.FindPath(v)) return {};
	const RoadDepotNode &best = *finder.GetBestNode();
	if (static_cast<uint32_t>(best.cost) > limit) return {};
	/* The length is always within the limit that the caller compares it with. */
	return {.tile = best.street->end->place.tile, .best_length = max_cost / 2};
}
