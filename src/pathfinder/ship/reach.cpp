/**
 * Whether water leads from a ship to another place.
 *
 * A search straight towards it mostly gets there soon. When it doesn't, the ship's whole sea is looked through once,
 * and remembered until a waterway changes. Invariant: the answer is that of a search that visits everything.
 */
#include <cstdint>
#include <functional>
#include <queue>
#include <unordered_set>
#include <utility>
#include <vector>

#include "grid/tile_map.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/pathfinder.h"
#include "pathfinder/ship/chart.h"
#include "vehicle/ship/ship.h"

namespace {

/** The water behind an edge of a tile, or INVALID_TILE when ships don't get there. */
TileIndex GetWaterBehind(TileIndex tile, DiagDirection edge)
{
	if (_chart.GetTracksAhead(tile, ReverseDiagDir(edge)) == TRACK_BIT_NONE) return INVALID_TILE;
	const auto is_head = [](TileIndex t) { return IsTileType(t, MP_TUNNELBRIDGE); };
	if (is_head(tile) && GetTunnelBridgeDirection(tile) == edge) return GetOtherTunnelBridgeEnd(tile);

	const TileIndex next = (tile + _chart.GetStep(edge)) & _map_tile_mask;
	if (_chart.GetTracksAhead(next, edge) == TRACK_BIT_NONE) return INVALID_TILE;
	return is_head(next) && GetTunnelBridgeDirection(next) != edge ? INVALID_TILE : next;
}

/** Whether a ship gets to a place when it always goes on from where that is nearest, and doesn't try for long. */
bool IsSoonReached(TileIndex start, TileIndex goal)
{
	constexpr size_t MANY = 2000;
	using Place = std::pair<unsigned, TileIndex>; // with its distance from the goal
	std::priority_queue<Place, std::vector<Place>, std::greater<>> open;
	std::unordered_set<TileIndex> seen;
	const auto see = [&](TileIndex tile) {
		if (seen.insert(tile).second) open.emplace(DistanceManhattan(tile, goal), tile);
	};

	see(start);
	while (!open.empty() && seen.size() < MANY) {
		const TileIndex tile = open.top().second;
		open.pop();
		if (tile == goal) return true;
		for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
			const TileIndex next = GetWaterBehind(tile, edge);
			if (next != INVALID_TILE) see(next);
		}
	}
	return false;
}

/** Which waters hang together, as far as somebody has asked. */
class Seas {
public:
	/** A ship is about to ask. */
	void Open()
	{
		if (this->version == _chart.GetVersion() && this->numbers.size() == MapSize()) return;
		this->version = _chart.GetVersion();
		this->Forget();
	}
	bool IsKnown(TileIndex tile) const { return this->numbers[tile] != UNKNOWN; }
	bool IsSame(TileIndex a, TileIndex b) const { return this->numbers[a] == this->numbers[b]; }

	/** Gives a number to all that hangs together with a tile. */
	void LookThrough(TileIndex tile)
	{
		if (this->last_number == UINT8_MAX) this->Forget();
		this->last_number++;
		std::queue<TileIndex> rim;
		const auto see = [this, &rim](TileIndex t) {
			this->numbers[t] = this->last_number;
			rim.push(t);
		};
		for (see(tile); !rim.empty(); rim.pop()) {
			for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
				const TileIndex next = GetWaterBehind(rim.front(), edge);
				if (next != INVALID_TILE && !this->IsKnown(next)) see(next);
			}
		}
	}

private:
	static constexpr uint8_t UNKNOWN = 0;

	void Forget()
	{
		this->numbers.assign(MapSize(), UNKNOWN);
		this->last_number = UNKNOWN;
	}

	std::vector<uint8_t> numbers; ///< of each tile's sea
	uint8_t last_number = UNKNOWN;
	uint32_t version = 0; ///< of the chart
};
Seas _seas;

} // namespace

bool CanShipReach(const Ship *v, TileIndex tile)
{
	_chart.Open();
	_seas.Open();
	if (!_seas.IsKnown(v->tile) && !_seas.IsKnown(tile)) {
		if (IsSoonReached(v->tile, tile)) return true;
		_seas.LookThrough(v->tile);
	}
	return _seas.IsSame(v->tile, tile);
}
