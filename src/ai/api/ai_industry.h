#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "ai/api/ai_list.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"

/** Industries: what they make of what, and where they are. */
class AIIndustry : public AIObject {
public:
	static const ApiClass script_class;

	/** How many industries there are. */
	static int32_t GetIndustryCount();
	/** Whether there is such an industry. */
	static bool IsValidIndustry(IndustryID industry_id);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(IndustryID industry_id);
	/** Whether it accepts a cargo. */
	static bool IsCargoAccepted(IndustryID industry_id, CargoID cargo_id);
	/** How much of a cargo waits there to be made into something; -1 for one that it doesn't accept. */
	static int32_t GetStockpiledCargo(IndustryID industry_id, CargoID cargo_id);
	/** How much of a cargo it produced last month; -1 for one that it doesn't produce. */
	static int32_t GetLastMonthProduction(IndustryID industry_id, CargoID cargo_id);
	/** How much of that found a station and went there; -1 for a cargo that it doesn't produce. */
	static int32_t GetLastMonthTransported(IndustryID industry_id, CargoID cargo_id);
	/** The same in percent. */
	static int32_t GetLastMonthTransportedPercentage(IndustryID industry_id, CargoID cargo_id);
	/** Its northern tile, which may be empty; -1 when it isn't valid. */
	static TileIndex GetLocation(IndustryID industry_id);
	/** How many stations of all companies serve it; -1 when it isn't valid. */
	static int32_t GetAmountOfStationsAround(IndustryID industry_id);
	/** The tiles along both axes from `GetLocation` to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceManhattanToTile(IndustryID industry_id, TileIndex tile);
	/** The square of the straight distance from `GetLocation` to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceSquareToTile(IndustryID industry_id, TileIndex tile);
	/** Whether it stands in the water. */
	static bool IsBuiltOnWater(IndustryID industry_id);
	/** Whether helicopters can land there, at a station that belongs to nobody. */
	static bool HasHeliport(IndustryID industry_id);
	/** The tile of that station; -1 when there is none. */
	static TileIndex GetHeliportLocation(IndustryID industry_id);
	/** Whether ships can stop there, at the same station. */
	static bool HasDock(IndustryID industry_id);
	/** The tile of that station; -1 when there is none. */
	static TileIndex GetDockLocation(IndustryID industry_id);
	/** Its type; 64 when it isn't valid. */
	static IndustryType GetIndustryType(IndustryID industry_id);
};

/** Types of industries. `AIIndustryTypeList` lists those of this climate. */
class AIIndustryType : public AIObject {
public:
	static const ApiClass script_class;

	/** Whether there is such a type in this game. */
	static bool IsValidIndustryType(IndustryType industry_type);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(IndustryType industry_type);
	/** The cargos that it produces; null when it isn't valid. */
	static std::unique_ptr<AIList> GetProducedCargo(IndustryType industry_type);
	/** The cargos that it accepts; null when it isn't valid. */
	static std::unique_ptr<AIList> GetAcceptedCargo(IndustryType industry_type);
	/** Whether it produces without being brought anything, as mines and farms do. */
	static bool IsRawIndustry(IndustryType industry_type);
	/** Whether such an industry can come to produce more. */
	static bool ProductionCanIncrease(IndustryType industry_type);
	/** What it costs to build or to look for one now; -1 when it isn't valid, or nobody can. */
	static Money GetConstructionCost(IndustryType industry_type);
	/** Whether companies can build one where they like. Raw industries only in some games. */
	static bool CanBuildIndustry(IndustryType industry_type);
	/** Whether companies can pay for looking for a place. Only in some games, and only raw industries. */
	static bool CanProspectIndustry(IndustryType industry_type);
	/**
	 * Builds an industry from its northern tile on. Refused when `CanBuildIndustry` says no, and where such an industry
	 * can't stand: `ERR_SITE_UNSUITABLE` when it is too close to another one, or in the wrong place for its type.
	 */
	static bool BuildIndustry(IndustryType industry_type, TileIndex tile);
	/** Pays for looking for a place, found or not. Refused when `CanProspectIndustry` says no. */
	static bool ProspectIndustry(IndustryType industry_type);
	/** Whether such industries stand in the water. */
	static bool IsBuiltOnWater(IndustryType industry_type);
	/** Whether helicopters can land there. */
	static bool HasHeliport(IndustryType industry_type);
	/** Whether ships can stop there. */
	static bool HasDock(IndustryType industry_type);
};
