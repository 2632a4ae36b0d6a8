import("company.Fleet", "Fleet", 1)

/* Builds airports at the largest towns, and flies between them. */
class Aircraft extends AIController {
	static PASSENGERS = 0 // in every climate
	static NEAREST = 45 // tiles between two airports
	static OUTSKIRTS = 12 // how far from a town's centre an airport may lie
	fleet = null
	tried = null // towns

	constructor()
	{
		this.fleet = Fleet(6)
		this.tried = {}
	}
	function Save() { return {tried = this.tried} }
	function Load(version, data) { this.tried = data.tried }

	function Start()
	{
		this.fleet.Begin("Cloud Company")
		while (true) {
			this.fleet.Care()
			local type = this.ChooseAirport()
			local plane = type == null ? null : this.ChoosePlane(type)
			if (plane != null && this.fleet.IsProven(AIVehicleList()) &&
				this.fleet.GetMoney() > 2 * (AIAirport.GetPrice(type) + AIEngine.GetPrice(plane))) this.BeginLine(type, plane)
			this.fleet.Rest(500)
		}
	}

	/* The cheapest with a runway. */
	function ChooseAirport()
	{
		local best = null
		foreach (type in [AIAirport.AT_SMALL, AIAirport.AT_COMMUTER, AIAirport.AT_LARGE]) {
			if (!AIAirport.IsValidAirportType(type)) continue
			if (best == null || AIAirport.GetPrice(type) < AIAirport.GetPrice(best)) best = type
		}
		return best
	}

	/* One that can land there. */
	function ChoosePlane(airport)
	{
		local planes = AIEngineList(AIVehicle.VT_AIR)
		planes.Valuate(AIEngine.GetPlaneType)
		planes.RemoveValue(AIAirport.PT_HELICOPTER)
		if (airport != AIAirport.AT_LARGE) planes.RemoveValue(AIAirport.PT_BIG_PLANE)
		return this.fleet.ChooseEngine(planes, PASSENGERS)
	}

	/* Joins two towns that are far enough from each other, the largest that haven't been tried. */
	function BeginLine(type, plane)
	{
		local towns = AITownList()
		towns.Valuate(AITown.GetPopulation)
		local first = null
		foreach (town, _ in towns) {
			if (town in this.tried) continue
			if (first != null && AITown.GetDistanceManhattanToTile(town, first) < NEAREST) continue
			this.tried[town] <- true
			local airport = this.BuildAirport(town, type)
			if (airport == null) {
				AILog.Info("No airport for " + AITown.GetName(town) + ": " + AIError.GetLastErrorString())
			} else if (first == null) {
				first = airport
			} else {
				local hangar = AIAirport.GetHangarOfAirport(first)
				local leader = this.fleet.Buy(hangar, plane, PASSENGERS, [first, airport], AIOrder.AIOF_NONE)
				this.Sleep(500)
				return leader != null && this.fleet.Add(leader)
			}
		}
		if (first != null) AIAirport.RemoveAirport(first)
	}

	/* Where it reaches most houses, of those places that need no work. */
	function BuildAirport(town, type)
	{
		local width = AIAirport.GetAirportWidth(type)
		local height = AIAirport.GetAirportHeight(type)
		local tiles = AITileList()
		local reach = OUTSKIRTS * (AIMap.GetMapSizeX() + 1)
		tiles.AddRectangle(AITown.GetLocation(town) - reach, AITown.GetLocation(town) + reach)
		tiles.Valuate(AITile.IsBuildableRectangle, width, height)
		tiles.KeepValue(1)
		tiles.Valuate(AITile.GetCargoAcceptance, PASSENGERS, width, height, AIAirport.GetAirportCoverageRadius(type))
		tiles.KeepAboveValue(20)
		foreach (tile, _ in tiles) {
			if (AIAirport.BuildAirport(tile, type, AIStation.STATION_NEW)) return tile
			local why = AIError.GetLastError()
			if (why == AIError.ERR_LOCAL_AUTHORITY_REFUSES || why == AIStation.ERR_STATION_TOO_MANY_STATIONS_IN_TOWN) break
		}
		return null
	}
}
