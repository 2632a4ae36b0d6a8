/*
 * Finds a way for a road between two tiles, and builds it:
 *
 *     import("route.Roads", "Roads", 1)
 *     local roads = Roads()
 *     local way = roads.Find(from, to)
 *     if (way != null && roads.Build(way)) ...
 *
 * A way is an array of tiles. Where two of them aren't neighbours, a bridge lies between them.
 */
class Roads {
	static COST_OLD = 1 // of a tile that has a road already
	static COST_NEW = 3
	static COST_BRIDGE = 6
	static LONGEST_BRIDGE = 9
	static MOST_TILES = 10000

	function Find(from, to)
	{
		local steps = [1, -1, AIMap.GetMapSizeX(), -AIMap.GetMapSizeX()]
		local nodes = []
		local open = AIList()
		open.Sort(AIAbstractList.SORT_BY_VALUE, AIAbstractList.SORT_ASCENDING)
		local add = function(tile, back, cost): (nodes, open, to) {
			nodes.append({tile = tile, back = back, cost = cost})
			open.AddItem(nodes.len() - 1, cost + AIMap.DistanceManhattan(tile, to))
		}
		add(from, null, 0)
		local seen = {}
		while (!open.IsEmpty() && seen.len() < MOST_TILES) {
			local node = nodes[open.Begin()]
			open.RemoveTop(1)
			local tile = node.tile
			if (tile == to) return Trace(node)

			local came = node.back == null ? 0 : tile - node.back.tile
			local key = tile + " " + came
			if (key in seen) continue
			seen[key] <- true
			local crossed = node.back != null && AIMap.DistanceManhattan(node.back.tile, tile) > 1
			foreach (step in steps) {
				if (step == -came || (crossed && !IsAhead(came, step))) continue
				local next = tile + step
				if (!AIMap.IsValidTile(next) || AIBridge.IsBridgeTile(next) || AITunnel.IsTunnelTile(next)) continue
				if (AIRoad.AreRoadTilesConnected(tile, next)) {
					add(next, node, node.cost + COST_OLD)
					continue
				}
				if (!crossed && came != 0 && AIRoad.CanBuildConnectedRoadPartsHere(tile, tile - came, next) <= 0) continue
				if (CanLeadOver(next)) add(next, node, node.cost + COST_NEW)
				else if (came == step && AITile.IsBuildable(tile)) {
					local end = FindBridge(tile, step)
					if (end != null) add(end, node, node.cost + COST_BRIDGE * AIMap.DistanceManhattan(tile, end))
				}
			}
		}
		return null
	}

	/* Builds what is missing of a way. Waits where vehicles or road works are on it. */
	function Build(way)
	{
		for (local i = 1; i < way.len(); i++) {
			for (local tries = 0; !Join(way[i - 1], way[i]); tries++) {
				local why = AIError.GetLastError()
				if (why != AIError.ERR_VEHICLE_IN_THE_WAY && why != AIRoad.ERR_ROAD_WORKS_IN_PROGRESS) return false
				if (tries == 100) return false
				AIController.Sleep(20)
			}
		}
		return true
	}

	function Join(from, to)
	{
		local length = AIMap.DistanceManhattan(from, to) + 1
		if (length > 2) {
			return AIBridge.GetOtherBridgeEnd(from) == to ||
				AIBridge.BuildBridge(AIVehicle.VT_ROAD, AIBridgeList_Length(length).Begin(), from, to)
		}
		return AIRoad.AreRoadTilesConnected(from, to) || AIRoad.BuildRoad(from, to) ||
			AIError.GetLastError() == AIError.ERR_ALREADY_BUILT
	}

	function Trace(node)
	{
		local way = []
		for (; node != null; node = node.back) way.append(node.tile)
		way.reverse()
		return way
	}

	/* Whether a step leads on in the direction of a longer one. */
	function IsAhead(came, step)
	{
		local along_x = came > -AIMap.GetMapSizeX() && came < AIMap.GetMapSizeX()
		return along_x == (step == 1 || step == -1) && (came > 0) == (step > 0)
	}

	function CanLeadOver(tile)
	{
		if (AITile.IsStationTile(tile)) return false
		return AITile.IsBuildable(tile) || AIRoad.IsRoadTile(tile)
	}

	/* The other end of the shortest bridge from a tile, or null. */
	function FindBridge(start, step)
	{
		local trying = AITestMode()
		for (local length = 3; length <= LONGEST_BRIDGE; length++) {
			local end = start + (length - 1) * step
			if (!AIMap.IsValidTile(end)) return null
			local types = AIBridgeList_Length(length)
			if (!AITile.IsBuildable(end) || types.IsEmpty()) continue
			if (AIBridge.BuildBridge(AIVehicle.VT_ROAD, types.Begin(), start, end)) return end
		}
		return null
	}
}
