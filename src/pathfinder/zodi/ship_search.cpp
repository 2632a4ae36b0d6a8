/**
 * The fast pathfinder on water: every tile is a node, and nothing is remembered.
 */
#include "grid/landscape.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/zodi/search.h"
#include "pathfinder/zodi/zodi.h"
#include "vehicle/ship/ship.h"

namespace {

// Adds nothing to the base, but hands it its own type, so that `parent` and `hash_next` point to
// whole ship nodes.
template <class Key>
struct CZodiShipNodeT : CZodiNodeT<CZodiShipNodeT<Key>, Key> {
};

template <class Key, int Bits>
using ShipNodeList = CNodeList_HashTableT<CHashTableT<CZodiShipNodeT<Key>, Bits>>;

template <class NodeList, class Follower>
class CZodiShip : public CZodiBaseT<CZodiShip<NodeList, Follower>, NodeList> {
	using Base = CZodiBaseT<CZodiShip, NodeList>;
	// The base calls the private hooks below through Self().
	friend Base;
	using typename Base::Node;

public:
	explicit CZodiShip(const Ship *v) : Base('w'), ship(v), destination(v->dest_tile, TRANSPORT_WATER) {}

	/** The trackdir on the tile ahead, or INVALID_TRACKDIR when the ship can't go on. */
	Trackdir ChooseShipTrack(TileIndex tile, DiagDirection enterdir, TrackBits tracks)
	{
		// With the destination just ahead there is nothing to search: the first track that can be
		// entered from this side will do.
		if (tile == this->destination.tile) {
			return FindFirstTrackdir(TrackBitsToTrackdirBits(tracks) & DiagdirReachesTrackdirs(enterdir));
		}
		// The search begins on the tile behind `tile`, with the ship's present trackdir, so that
		// the first step of each way lies on the tile ahead.
		this->AddOriginNode(TileAddByDiagDir(tile, ReverseDiagDir(enterdir)), this->ship->GetVehicleTrackdir());
		this->FindPath(this->ship);

		const Node *const best = this->GetBestNode();
		// The best node always has a parent, which GetZodiFirstStep needs: start nodes never pass
		// through EvaluateNewNode, where best nodes are chosen. Null means that not even one step
		// was possible.
		return best == nullptr ? INVALID_TRACKDIR : GetZodiFirstStep(*best).key.td;
	}

private:
	void PfFollowNode(Node &node)
	{
		Follower follower(this->ship);
		if (follower.Follow(node.key.tile, node.key.td)) this->AddMultipleNodes(node, follower);
	}

	bool PfCalcCost(Node &node, const Follower &follower)
	{
		// A straight tile reached after 3 skipped ones costs 100 + 300 = 400.
		int cost = this->GetTrackLength(node.key.td) + follower.tiles_skipped * ZODI_TILE_LENGTH;
		// A corner track that is not the straight continuation of the parent's costs 71 + 100 =
		// 171.
		const bool is_curve = node.key.td != NextTrackdir(node.parent->key.td);
		if (is_curve) cost += ZODI_TILE_LENGTH;
		return this->SetCost(node, int64_t{node.parent->cost} + cost);
	}

	int PfCalcEstimate(const Node &node) const
	{
		// Curves are left out, since the estimate must not exceed the real cost: FindPath stops as
		// soon as no open node promises less than the way it has.
		return this->EstimateWay(node.key.tile, node.key.td, this->destination.tile);
	}

	bool PfIsDestination(const Node &node) const { return this->destination.Contains(node.key.tile, node.key.td); }

	const Ship *ship;
	ZodiTileDestination destination;
};

using CZodiShip1 = CZodiShip<ShipNodeList<CZodiNodeKeyTrackDir, 20>, CFollowTrackWater>;
using CZodiShip2 = CZodiShip<ShipNodeList<CZodiNodeKeyExitDir, 16>, CFollowTrackWater>;
using CZodiShip3 = CZodiShip<ShipNodeList<CZodiNodeKeyTrackDir, 20>, CFollowTrackWaterNo90>;

} // namespace

Track ZodiShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	const auto choose = [&](auto finder) {
		const Trackdir td = finder.ChooseShipTrack(tile, enterdir, tracks);
		return td == INVALID_TRACKDIR ? INVALID_TRACK : TrackdirToTrack(td);
	};
	// Asked first, so that `disable_node_optimization` makes no difference while turns of 90
	// degrees are forbidden.
	if (_settings_game.pf.forbid_90_deg) return choose(CZodiShip3(v));
	if (_settings_game.pf.zodi.disable_node_optimization) return choose(CZodiShip1(v));
	return choose(CZodiShip2(v));
}
