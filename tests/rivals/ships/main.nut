import("company.Fleet", "Fleet", 1)

/* Carries what is made near one coast to another coast, also people. */
class Ships extends AIController {
	static PASSENGERS = 0 // in every climate
	static NEAREST = 20 // tiles between two docks
	static FARTHEST = 90
	static BETWEEN_BUOYS = 20
	static MOST_TILES = 8000 // that a way is looked for on
	fleet = null
	tried = null // lines
	steps = null // to the neighbours of a tile

	constructor()
	{
		this.fleet = Fleet(5)
		this.tried = {}
		this.steps = [1, -1, AIMap.GetMapSizeX(), -AIMap.GetMapSizeX()]
	}
	function Save() { return {tried = this.tried} }
	function Load(version, data) { this.tried = data.tried }

	function Start()
	{
		this.fleet.Begin("Seven Seas")
		while (true) {
			this.fleet.Care()
			local line = this.fleet.GetMoney() > 50000 ? this.ChooseLine() : null
			if (line != null && !this.BeginLine(line)) AILog.Info("No " + line.name + ": " + AIError.GetLastErrorString())
			this.fleet.Rest(500)
		}
	}

	/* The line that would earn most, of those that haven't been tried. */
	function ChooseLine()
	{
		local best = null
		local most = 0
		foreach (cargo, _ in AICargoList()) {
			if (cargo != PASSENGERS && !AICargo.IsFreight(cargo)) continue
			local sources = cargo == PASSENGERS ? this.FindTowns() : this.FindMakers(cargo)
			local goals = cargo == PASSENGERS ? sources : this.FindTakers(cargo)
			foreach (from in sources) foreach (to in goals) {
				local distance = AIMap.DistanceManhattan(from.dock, to.dock)
				local name = AICargo.GetCargoLabel(cargo) + " from " + from.name + " to " + to.name
				if (distance < NEAREST || distance > FARTHEST || name in this.tried) continue
				local income = from.amount * AICargo.GetCargoIncome(cargo, distance, distance)
				if (income <= most) continue
				most = income
				best = {from = from, to = to, cargo = cargo, name = name}
			}
		}
		return best
	}

	function FindTowns()
	{
		local places = []
		local radius = AIStation.GetCoverageRadius(AIStation.STATION_DOCK)
		local reach = 10 * (AIMap.GetMapSizeX() + 1)
		foreach (town, _ in AITownList()) {
			local tiles = AITileList()
			tiles.AddRectangle(AITown.GetLocation(town) - reach, AITown.GetLocation(town) + reach)
			tiles.Valuate(AITile.IsCoastTile)
			tiles.KeepValue(1)
			tiles.Valuate(AITile.GetCargoAcceptance, PASSENGERS, 1, 1, radius)
			tiles.KeepAboveValue(15)
			this.AddPlace(places, tiles, AITown.GetName(town), AITown.GetPopulation(town) / 10)
		}
		return places
	}

	function FindMakers(cargo)
	{
		local places = []
		foreach (maker, _ in AIIndustryList_CargoProducing(cargo)) {
			local tiles = AITileList_IndustryProducing(maker, AIStation.GetCoverageRadius(AIStation.STATION_DOCK))
			this.AddPlace(places, tiles, AIIndustry.GetName(maker), AIIndustry.GetLastMonthProduction(maker, cargo))
		}
		return places
	}

	function FindTakers(cargo)
	{
		local places = []
		foreach (taker, _ in AIIndustryList_CargoAccepting(cargo)) {
			local tiles = AITileList_IndustryAccepting(taker, AIStation.GetCoverageRadius(AIStation.STATION_DOCK))
			this.AddPlace(places, tiles, AIIndustry.GetName(taker), 0)
		}
		return places
	}

	/* The first of some tiles where a dock could stand, with the open water in front of it. */
	function AddPlace(places, tiles, name, amount)
	{
		local trying = AITestMode()
		foreach (tile, _ in tiles) {
			if (!AITile.IsCoastTile(tile) || !AIMarine.BuildDock(tile, AIStation.STATION_NEW)) continue
			foreach (step in this.steps) {
				if (!AITile.IsWaterTile(tile + step) || !AITile.IsWaterTile(tile + 2 * step)) continue
				return places.append({dock = tile, water = tile + 2 * step, name = name, amount = amount})
			}
		}
	}

	function BeginLine(line)
	{
		this.tried[line.name] <- true
		local way = this.FindWay(line.from.water, line.to.water)
		local engine = this.fleet.ChooseEngine(AIEngineList(AIVehicle.VT_WATER), line.cargo)
		if (way == null || engine == null) return false
		local depot = this.BuildDepot(way)
		if (depot == null) return false
		foreach (place in [line.from, line.to]) if (!AIMarine.BuildDock(place.dock, AIStation.STATION_NEW)) return false
		local buoys = this.BuildBuoys(way)
		local stops = [line.from.dock]
		stops.extend(buoys)
		stops.append(line.to.dock)
		buoys.reverse()
		stops.extend(buoys)
		local loading = line.cargo == PASSENGERS ? AIOrder.AIOF_NONE : AIOrder.AIOF_FULL_LOAD
		return this.fleet.Buy(depot, engine, line.cargo, stops, loading) != null
	}

	/* The tiles of a short way on the water, or null. */
	function FindWay(from, to)
	{
		local open = AIList()
		open.Sort(AIAbstractList.SORT_BY_VALUE, AIAbstractList.SORT_ASCENDING)
		open.AddItem(from, 0)
		local came_from = {}
		came_from[from] <- null
		local lengths = {}
		lengths[from] <- 0
		while (!open.IsEmpty() && lengths.len() < MOST_TILES) {
			local tile = open.Begin()
			open.RemoveTop(1)
			if (tile == to) {
				local way = []
				for (; tile != null; tile = came_from[tile]) way.append(tile)
				way.reverse()
				return way
			}
			foreach (step in this.steps) {
				local next = tile + step
				if (next in lengths || !AITile.IsWaterTile(next) || AITile.IsStationTile(next)) continue
				came_from[next] <- tile
				lengths[next] <- lengths[tile] + 1
				open.AddItem(next, lengths[next] + AIMap.DistanceManhattan(next, to))
			}
		}
		return null
	}

	/* A depot beside the way, with one end towards it. */
	function BuildDepot(way)
	{
		local taken = {}
		foreach (tile in way) taken[tile] <- true
		for (local i = 3; i < way.len() - 3; i++) foreach (step in this.steps) {
			local near = way[i] + step
			local far = near + step
			if (near in taken || far in taken) continue
			local tile = step > 0 ? near : far
			if (AIMarine.BuildWaterDepot(tile, step > 0 ? far : near)) return tile
		}
		return null
	}

	/* Ships lose their way when the next stop is far. */
	function BuildBuoys(way)
	{
		local buoys = []
		for (local i = BETWEEN_BUOYS; i < way.len() - BETWEEN_BUOYS / 2; i += BETWEEN_BUOYS) {
			if (AIMarine.IsBuoyTile(way[i]) || AIMarine.BuildBuoy(way[i])) buoys.append(way[i])
		}
		return buoys
	}
}
