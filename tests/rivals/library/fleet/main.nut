/*
 * Looks after a company's vehicles and its loan:
 *
 *     import("company.Fleet", "Fleet", 1)
 *     local fleet = Fleet(12) // at most 12 vehicles on a line
 *     fleet.Begin("Wheels & Sons")
 *     fleet.Buy(depot, engine, cargo, [first_stop, second_stop], AIOrder.AIOF_NONE)
 *     while (true) {
 *         fleet.Care()
 *         // build more lines
 *         fleet.Rest(500)
 *     }
 *
 * The vehicles of a line share their orders, of which the last one leads to the depot where they are bought.
 */
class Fleet {
	static RESERVE = 30000 // money that is always left
	static TRIAL = 150 // days that the newest vehicle of a line has to show what it earns
	static NEAR = 20 // tiles between a ship and its depot

	most = null // vehicles on a line
	year = 0 // of the last report

	constructor(most) { this.most = most }

	function Begin(name)
	{
		AICompany.SetName(name)
		AICompany.SetAutoRenewStatus(true)
	}

	/* What the company can spend. */
	function GetMoney() { return AICompany.GetBankBalance(AICompany.COMPANY_SELF) - RESERVE }

	/* Of the engines that can carry a cargo the one that brings most in the same time; null when there is none. */
	function ChooseEngine(engines, cargo)
	{
		local best = null
		local most = 0
		foreach (engine, _ in engines) {
			if (AIEngine.GetCargoType(engine) != cargo && !AIEngine.CanRefitCargo(engine, cargo)) continue
			local brings = AIEngine.GetCapacity(engine) * AIEngine.GetMaxSpeed(engine)
			if (brings <= most || AIEngine.GetPrice(engine) > GetMoney()) continue
			most = brings
			best = engine
		}
		return best
	}

	/* The first vehicle of a line, which loads at the first stop as the flags say; null when it can't be bought. */
	function Buy(depot, engine, cargo, stops, loading)
	{
		local vehicle = AIVehicle.BuildVehicle(depot, engine)
		if (!AIVehicle.IsValidVehicle(vehicle)) return null
		if (AIEngine.GetCargoType(engine) != cargo) AIVehicle.RefitVehicle(vehicle, cargo)
		return Send(vehicle, depot, stops, loading) ? vehicle : null
	}

	function Send(vehicle, depot, stops, loading)
	{
		foreach (i, stop in stops) {
			if (!AIOrder.AppendOrder(vehicle, stop, i == 0 ? loading : AIOrder.AIOF_NONE)) return false
		}
		return AIOrder.AppendOrder(vehicle, depot, AIOrder.AIOF_SERVICE_IF_NEEDED) && AIVehicle.StartStopVehicle(vehicle)
	}

	/* Sells and buys vehicles. From now on there is as much money as the bank lends. */
	function Care()
	{
		AICompany.SetLoanAmount(AICompany.GetMaxLoanAmount())
		this.Report()
		this.SellLosers()
		foreach (vehicle, _ in AIVehicleList()) {
			local line = AIVehicleList_SharedOrders(vehicle)
			if (line.Begin() == vehicle && line.Count() < this.most && this.IsWanted(line)) Add(vehicle)
		}
	}

	/* Pays back what isn't needed, and waits. */
	function Rest(ticks)
	{
		local needed = AICompany.GetLoanAmount() - this.GetMoney()
		AICompany.SetMinimumLoanAmount(needed > 0 ? needed : 0)
		AIController.Sleep(ticks)
	}

	/* One more like this, with the same orders. */
	function Add(vehicle)
	{
		local depot = AIOrder.GetOrderDestination(vehicle, AIOrder.GetOrderCount(vehicle) - 1)
		if (this.GetMoney() < AIEngine.GetPrice(AIVehicle.GetEngineType(vehicle))) return false
		local another = AIVehicle.CloneVehicle(depot, vehicle, true)
		return AIVehicle.IsValidVehicle(another) && AIVehicle.StartStopVehicle(another)
	}

	/* Whether some vehicles have had time to show what they earn, and earn well. */
	function IsProven(vehicles)
	{
		foreach (vehicle, _ in vehicles) {
			local profit = AIVehicle.GetProfitThisYear(vehicle) + AIVehicle.GetProfitLastYear(vehicle)
			if (AIVehicle.GetAge(vehicle) < TRIAL || profit < AIVehicle.GetRunningCost(vehicle)) return false
		}
		return true
	}

	/* Whether a line is proven, and more waits at its first stop than one of its vehicles can take. */
	function IsWanted(line)
	{
		if (!this.IsProven(line)) return false
		local vehicle = line.Begin()
		local stop = AIStation.GetStationID(AIOrder.GetOrderDestination(vehicle, 0))
		foreach (cargo, _ in AICargoList()) {
			local room = AIVehicle.GetCapacity(vehicle, cargo)
			if (room > 0) return AIStation.GetCargoWaiting(stop, cargo) > room
		}
		return false
	}

	/* Says once a year how things go. */
	function Report()
	{
		local year = AIDate.GetYear(AIDate.GetCurrentDate())
		if (year == this.year) return
		this.year = year
		local vehicles = AIVehicleList()
		local profit = 0
		foreach (vehicle, _ in vehicles) profit += AIVehicle.GetProfitLastYear(vehicle)
		AILog.Info("Begins " + year + " with " + vehicles.Count() + " vehicles, which have earned " + profit + ", and " +
			this.GetMoney() + " to spend")
	}

	/* Who has lost money for a whole year goes to a depot, and is sold there. */
	function SellLosers()
	{
		foreach (vehicle, _ in AIVehicleList()) {
			if (AIVehicle.GetAge(vehicle) < 2 * 365 || AIVehicle.GetProfitLastYear(vehicle) >= 0) continue
			if (AIVehicle.IsStoppedInDepot(vehicle)) AIVehicle.SellVehicle(vehicle)
			else if (AIOrder.IsCurrentOrderPartOfOrderList(vehicle) && this.IsDepotInReach(vehicle))
				AIVehicle.SendVehicleToDepot(vehicle)
		}
	}

	/* Ships get lost on a long way without buoys, but their orders lead them past their depot. */
	function IsDepotInReach(vehicle)
	{
		if (AIVehicle.GetVehicleType(vehicle) != AIVehicle.VT_WATER) return true
		local depot = AIOrder.GetOrderDestination(vehicle, AIOrder.GetOrderCount(vehicle) - 1)
		return AIMap.DistanceManhattan(AIVehicle.GetLocation(vehicle), depot) <= NEAR
	}
}
