import("route.Roads", "Roads", 1)
import("company.Fleet", "Fleet", 1)

/* Joins towns by roads, and lets more and more buses run between them. */
class Buses extends AIController {
	static PASSENGERS = 0 // in every climate
	static NEAREST = 20 // tiles between two towns
	static FARTHEST = 60
	fleet = null
	tried = null // pairs of towns

	constructor()
	{
		this.fleet = Fleet(12)
		this.tried = {}
	}
	function Save() { return {tried = this.tried} }
	function Load(version, data) { this.tried = data.tried }

	function Start()
	{
		this.fleet.Begin("Wheels & Sons")
		AIRoad.SetCurrentRoadType(AIRoad.ROADTYPE_ROAD)
		while (true) {
			this.fleet.Care()
			local pair = this.fleet.GetMoney() > 50000 ? this.ChooseTowns() : null
			if (pair != null && !this.BeginLine(pair)) {
				AILog.Info("No buses for " + pair.name + ": " + AIError.GetLastErrorString())
			}
			this.fleet.Rest(300)
		}
	}

	/* The largest towns that are near enough, and haven't been tried. */
	function ChooseTowns()
	{
		local best = null
		local most = 0
		local towns = AITownList()
		local others = AITownList()
		foreach (from, _ in towns) foreach (to, _ in others) {
			local distance = AITown.GetDistanceManhattanToTile(from, AITown.GetLocation(to))
			if (from >= to || distance < NEAREST || distance > FARTHEST) continue
			local name = AITown.GetName(from) + " and " + AITown.GetName(to)
			local people = AITown.GetPopulation(from) * AITown.GetPopulation(to)
			if (people <= most || name in this.tried) continue
			most = people
			best = {from = AITown.GetLocation(from), to = AITown.GetLocation(to), name = name}
		}
		return best
	}

	function BeginLine(pair)
	{
		this.tried[pair.name] <- true
		local roads = Roads()
		local way = roads.Find(pair.from, pair.to)
		if (way == null || !roads.Build(way)) return false
		local first = this.BuildStop(way)
		local depot = this.BuildDepot(way)
		way.reverse()
		local second = this.BuildStop(way)
		if (first == null || second == null || depot == null) return false

		local engines = AIEngineList(AIVehicle.VT_ROAD)
		engines.Valuate(AIEngine.GetRoadType)
		engines.KeepValue(AIRoad.ROADTYPE_ROAD)
		local engine = this.fleet.ChooseEngine(engines, PASSENGERS)
		if (engine == null) return false
		local bus = this.fleet.Buy(depot, engine, PASSENGERS, [first, second], AIOrder.AIOF_NONE)
		if (bus == null) return false
		this.Sleep(500)
		this.fleet.Add(bus)
		return true
	}

	/* A stop on the way, as near to its beginning as the road allows. */
	function BuildStop(way)
	{
		for (local i = 1; i < way.len() / 3; i++) {
			local tile = way[i]
			if (AIRoad.IsDriveThroughRoadStationTile(tile) && AICompany.IsMine(AITile.GetOwner(tile))) return tile
			if (way[i + 1] - tile != tile - way[i - 1]) continue
			if (AITile.GetCargoAcceptance(tile, PASSENGERS, 1, 1, AIStation.GetCoverageRadius(AIStation.STATION_BUS_STOP)) < 8) continue
			if (AIRoad.BuildDriveThroughRoadStation(tile, way[i + 1], AIRoad.ROADVEHTYPE_BUS, AIStation.STATION_NEW)) return tile
		}
		return null
	}

	/* A depot beside the way. */
	function BuildDepot(way)
	{
		local size = AIMap.GetMapSizeX()
		for (local i = 2; i < way.len() - 2; i++) {
			local front = way[i]
			if (AITile.GetSlope(front) != AITile.SLOPE_FLAT || !AIRoad.IsRoadTile(front) || AITile.IsStationTile(front)) continue
			foreach (side in [1, -1, size, -size]) {
				local tile = front + side
				if (!AITile.IsBuildable(tile) || AIRoad.IsRoadTile(tile) || !AIRoad.BuildRoadDepot(tile, front)) continue
				if (AIRoad.BuildRoad(tile, front)) return tile
				AIRoad.RemoveRoadDepot(tile)
			}
		}
		return null
	}
}
