import("company.Fleet", "Fleet", 1)

/*
 * Brings coal and other freight to where it is wanted. Each line is a single track between two stations of two
 * platforms, with signals where the platforms meet, so that up to three trains wait for each other there.
 */
class CoalTrains extends AIController {
	static NEAREST = 20 // tiles between two industries
	static FARTHEST = 70
	static PLATFORM = 4 // tiles
	static WAGONS = 6 // as many as fit on it
	static THROAT = 3 // tiles in front of the platforms where their tracks meet
	static MOST_TILES = 6000 // that a way is looked for on
	fleet = null
	tried = null // lines

	constructor()
	{
		this.fleet = Fleet(3)
		this.tried = {}
	}
	function Save() { return {tried = this.tried} }
	function Load(version, data) { this.tried = data.tried }

	function Start()
	{
		this.fleet.Begin("Coal & Cousins")
		while (true) {
			AIRail.SetCurrentRailType(AIRailTypeList().Begin())
			this.fleet.Care()
			local line = this.fleet.GetMoney() > 60000 ? this.ChooseLine() : null
			if (line != null && !this.BeginLine(line)) AILog.Info("No " + line.name + ": " + AIError.GetLastErrorString())
			this.fleet.Rest(300)
		}
	}

	/* The line that would earn most, of those that haven't been tried. */
	function ChooseLine()
	{
		local best = null
		local most = 0
		foreach (cargo, _ in AICargoList()) {
			if (!AICargo.IsFreight(cargo)) continue
			foreach (maker, _ in AIIndustryList_CargoProducing(cargo)) {
				if (AIIndustry.IsBuiltOnWater(maker) || AIIndustry.GetAmountOfStationsAround(maker) > 0) continue
				foreach (taker, _ in AIIndustryList_CargoAccepting(cargo)) {
					local distance = AIIndustry.GetDistanceManhattanToTile(maker, AIIndustry.GetLocation(taker))
					if (distance < NEAREST || distance > FARTHEST) continue
					local name = AICargo.GetCargoLabel(cargo) + " from " + AIIndustry.GetName(maker) + " to " + AIIndustry.GetName(taker)
					local income = AIIndustry.GetLastMonthProduction(maker, cargo) * AICargo.GetCargoIncome(cargo, distance, distance / 2)
					if (income <= most || name in this.tried) continue
					most = income
					best = {maker = maker, taker = taker, cargo = cargo, name = name}
				}
			}
		}
		return best
	}

	function BeginLine(line)
	{
		this.tried[line.name] <- true
		local radius = AIStation.GetCoverageRadius(AIStation.STATION_TRAIN)
		local from = this.FindSite(AITileList_IndustryProducing(line.maker, radius), AIIndustry.GetLocation(line.taker))
		local to = this.FindSite(AITileList_IndustryAccepting(line.taker, radius), AIIndustry.GetLocation(line.maker))
		if (from == null || to == null) return false
		local way = this.FindWay(from, to)
		if (way == null) return false

		local depot = null
		if (this.BuildStation(from) && this.BuildStation(to) && this.BuildTrack(way)) depot = this.BuildDepot(way)
		local train = depot == null ? null : this.BuyTrain(depot, line.cargo)
		if (train == null || !this.fleet.Send(train, depot, [from.platform, to.platform], AIOrder.AIOF_FULL_LOAD)) {
			local why = AIError.GetLastErrorString()
			foreach (tile in way) AITile.DemolishTile(tile)
			foreach (site in [from, to]) AITile.DemolishTile(site.platform)
			AILog.Info("Gave up: " + why)
			return false
		}
		this.Sleep(500)
		this.fleet.Add(train)
		return true
	}

	/*
	 * Flat land for two platforms and their throat, which points to a goal. The platforms end at `platform` and
	 * `platform + side`; from there `out` leads to the line.
	 */
	function FindSite(tiles, goal)
	{
		local best = null
		local least = 1000
		local size = AIMap.GetMapSizeX()
		tiles.Valuate(AITile.GetSlope)
		tiles.KeepValue(AITile.SLOPE_FLAT)
		foreach (platform, _ in tiles) foreach (out in [1, -1, size, -size]) {
			local side = abs(out) == 1 ? size : 1
			local distance = AIMap.DistanceManhattan(platform + 8 * out, goal)
			if (distance >= least || !this.IsFree(platform, out, side)) continue
			least = distance
			best = {platform = platform, out = out, side = side}
		}
		return best
	}

	function IsFree(platform, out, side)
	{
		for (local i = 1 - PLATFORM; i <= THROAT; i++) foreach (tile in [platform + i * out, platform + i * out + side]) {
			if (!AITile.IsBuildable(tile) || AITile.GetSlope(tile) != AITile.SLOPE_FLAT) return false
		}
		return true
	}

	/* The tiles from one platform to the other. Where two of them aren't neighbours, a bridge lies between them. */
	function FindWay(from, to)
	{
		local closed = {}
		foreach (site in [from, to]) for (local i = 1 - PLATFORM; i < THROAT; i++) {
			closed[site.platform + i * site.out] <- true
			closed[site.platform + i * site.out + site.side] <- true
		}
		local size = AIMap.GetMapSizeX()
		local goal = to.platform + THROAT * to.out
		local nodes = []
		local open = AIList()
		open.Sort(AIAbstractList.SORT_BY_VALUE, AIAbstractList.SORT_ASCENDING)
		local add = function(tile, step, back, cost): (nodes, open, goal) {
			nodes.append({tile = tile, step = step, back = back, cost = cost})
			open.AddItem(nodes.len() - 1, cost + 2 * AIMap.DistanceManhattan(tile, goal))
		}
		add(from.platform + THROAT * from.out, from.out, null, 0)
		local seen = {}
		while (!open.IsEmpty() && seen.len() < MOST_TILES) {
			local node = nodes[open.Begin()]
			open.RemoveTop(1)
			local key = node.tile + " " + node.step
			if (key in seen) continue
			seen[key] <- true
			if (node.tile == goal && node.step != to.out) return this.Trace(from, node, to)

			local crossed = node.back != null && AIMap.DistanceManhattan(node.tile, node.back.tile) > 1
			local level = AITile.GetSlope(node.tile) == AITile.SLOPE_FLAT
			foreach (step in [1, -1, size, -size]) {
				if (step != node.step && (crossed || !level || step == -node.step)) continue
				if (node.back != null && step == -node.back.step) continue // too sharp
				local next = node.tile + step
				if (!(next in closed) && AITile.IsBuildable(next) && this.CanClimb(next, step)) {
					add(next, step, node, node.cost + (step == node.step ? 2 : 3))
				} else if (step == node.step && !crossed && level && node.back != null) {
					local end = this.FindBridge(node.tile, step)
					if (end != null && !(end in closed)) add(end, step, node, node.cost + 6 * AIMap.DistanceManhattan(node.tile, end))
				}
			}
		}
		return null
	}

	/* Whether a track can go straight over a tile: on flat land, and on slopes that go up or down along it. */
	function CanClimb(tile, step)
	{
		local slope = AITile.GetSlope(tile)
		if (slope == AITile.SLOPE_FLAT) return true
		if (abs(step) == 1) return slope == AITile.SLOPE_NE || slope == AITile.SLOPE_SW
		return slope == AITile.SLOPE_NW || slope == AITile.SLOPE_SE
	}

	/* The other end of the shortest bridge from a tile, or null. */
	function FindBridge(start, step)
	{
		local trying = AITestMode()
		for (local length = 3; length < 10; length++) {
			local end = start + (length - 1) * step
			if (!AITile.IsBuildable(end) || AITile.GetSlope(end) != AITile.SLOPE_FLAT) continue
			local types = AIBridgeList_Length(length)
			if (!types.IsEmpty() && AIBridge.BuildBridge(AIVehicle.VT_RAIL, types.Begin(), start, end)) return end
		}
		return null
	}

	function Trace(from, node, to)
	{
		local way = []
		for (local i = 0; i < THROAT; i++) way.append(to.platform + i * to.out)
		for (; node != null; node = node.back) way.append(node.tile)
		for (local i = THROAT - 1; i >= 0; i--) way.append(from.platform + i * from.out)
		way.reverse()
		return way
	}

	/* The platforms, and how the second one joins the line behind the signals. */
	function BuildStation(site)
	{
		local out = site.out
		local side = site.side
		local north = out > 0 ? site.platform - (PLATFORM - 1) * out : site.platform
		local direction = side == 1 ? AIRail.RAILTRACK_NW_SE : AIRail.RAILTRACK_NE_SW
		if (!AIRail.BuildRailStation(north, direction, 2, PLATFORM, AIStation.STATION_NEW)) return false
		local signal = site.platform + out
		local joint = signal + out
		return AIRail.BuildRail(site.platform, signal, joint + out) &&
			AIRail.BuildRail(site.platform + side, signal + side, joint + side) &&
			AIRail.BuildRail(signal + side, joint + side, joint) &&
			AIRail.BuildRail(joint + side, joint, joint + out) &&
			AIRail.BuildSignal(signal, site.platform, AIRail.SIGNALTYPE_PBS) &&
			AIRail.BuildSignal(signal + side, site.platform + side, AIRail.SIGNALTYPE_PBS)
	}

	function BuildTrack(way)
	{
		local ramp = false // whether a bridge ends here
		for (local i = THROAT; i < way.len() - THROAT; i++) {
			local length = AIMap.DistanceManhattan(way[i], way[i + 1]) + 1
			if (length > 2) {
				if (!AIBridge.BuildBridge(AIVehicle.VT_RAIL, AIBridgeList_Length(length).Begin(), way[i], way[i + 1])) return false
			} else if (!ramp && !AIRail.BuildRail(way[i - 1], way[i], way[i + 1])) {
				return false
			}
			ramp = length > 2
		}
		return true
	}

	/* A depot beside a straight piece of the line. */
	function BuildDepot(way)
	{
		local size = AIMap.GetMapSizeX()
		for (local i = THROAT + 1; i < way.len() - THROAT - 1; i++) {
			local front = way[i]
			local step = way[i + 1] - front
			if (front - way[i - 1] != step || AIMap.DistanceManhattan(front, way[i + 1]) > 1) continue
			if (AITile.GetSlope(front) != AITile.SLOPE_FLAT) continue
			local side = abs(step) == 1 ? size : 1
			foreach (tile in [front + side, front - side]) {
				if (!AITile.IsBuildable(tile) || !AIRail.BuildRailDepot(tile, front)) continue
				if (AIRail.BuildRail(tile, front, way[i + 1]) && AIRail.BuildRail(tile, front, way[i - 1])) return tile
				AITile.DemolishTile(tile)
			}
		}
		return null
	}

	/* The strongest engine that isn't too dear, with wagons for the cargo. */
	function BuyTrain(depot, cargo)
	{
		local engine = null
		local wagon = null
		foreach (type, _ in AIEngineList(AIVehicle.VT_RAIL)) {
			if (!AIEngine.HasPowerOnRail(type, AIRail.GetCurrentRailType()) && !AIEngine.IsWagon(type)) continue
			if (!AIEngine.CanRunOnRail(type, AIRail.GetCurrentRailType())) continue
			if (AIEngine.IsWagon(type)) {
				if (AIEngine.GetCargoType(type) == cargo) wagon = type
			} else if (AIEngine.CanPullCargo(type, cargo) && AIEngine.GetPrice(type) < this.fleet.GetMoney() / 3) {
				if (engine == null || AIEngine.GetPower(type) > AIEngine.GetPower(engine)) engine = type
			}
		}
		if (engine == null || wagon == null) return null
		local train = AIVehicle.BuildVehicle(depot, engine)
		if (!AIVehicle.IsValidVehicle(train)) return null
		for (local i = 0; i < WAGONS; i++) {
			local another = AIVehicle.BuildVehicle(depot, wagon)
			if (!AIVehicle.IsValidVehicle(another)) break
			AIVehicle.MoveWagon(another, 0, train, AIVehicle.GetNumWagons(train) - 1)
		}
		return train
	}
}
