#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "town/town_type.h"

/** Towns: how large they are, what they think of companies, and what one can pay them for. */
class AITown : public AIObject {
public:
	static const ApiClass script_class;

	/** What `PerformTownAction` does. Each of them costs more than the one before. */
	enum TownAction : int32_t {
		TOWN_ACTION_ADVERTISE_SMALL,  ///< better ratings at the company's stations nearby, for a while
		TOWN_ACTION_ADVERTISE_MEDIUM, ///< the same in a wider area
		TOWN_ACTION_ADVERTISE_LARGE,  ///< the same in the widest area
		TOWN_ACTION_ROAD_REBUILD,   ///< the town's roads are dug up for some months, which slows down vehicles on them
		TOWN_ACTION_BUILD_STATUE,   ///< better ratings at the company's stations in the town, for good
		TOWN_ACTION_FUND_BUILDINGS, ///< the town grows fast for some months
		TOWN_ACTION_BUY_RIGHTS,     ///< no other company gets passengers or cargo here for a year
		TOWN_ACTION_BRIBE,          ///< the town likes the company better, or much less if the bribe is found out
	};

	/** What a town thinks of a company, the worst first. */
	enum TownRating : int32_t {
		TOWN_RATING_NONE, ///< the company has never done anything there
		TOWN_RATING_APPALLING,
		TOWN_RATING_VERY_POOR,
		TOWN_RATING_POOR,
		TOWN_RATING_MEDIOCRE,
		TOWN_RATING_GOOD,
		TOWN_RATING_VERY_GOOD,
		TOWN_RATING_EXCELLENT,
		TOWN_RATING_OUTSTANDING,
		TOWN_RATING_INVALID = -1,
	};

	/** How a town lays its roads. */
	enum RoadLayout : int32_t {
		ROAD_LAYOUT_ORIGINAL,     ///< as it comes
		ROAD_LAYOUT_BETTER_ROADS, ///< as it comes, but with fewer roads side by side
		ROAD_LAYOUT_2x2,          ///< in squares with two tiles between roads
		ROAD_LAYOUT_3x3,          ///< in squares with three tiles between roads
		ROAD_LAYOUT_INVALID = -1,
	};

	/** How many towns there are. */
	static int32_t GetTownCount();
	/** Whether there is such a town. */
	static bool IsValidTown(TownID town_id);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(TownID town_id);
	/** How many people live there; -1 when it isn't valid, as in all that follows. */
	static int32_t GetPopulation(TownID town_id);
	/** How many houses it has. */
	static int32_t GetHouseCount(TownID town_id);
	/** The tile in its centre. */
	static TileIndex GetLocation(TownID town_id);
	/** How many passengers wanted to leave last month, or how much mail; -1 for any other cargo. */
	static int32_t GetLastMonthProduction(TownID town_id, CargoID cargo_id);
	/** How many of them found a station and went there. */
	static int32_t GetLastMonthTransported(TownID town_id, CargoID cargo_id);
	/** The same in percent. */
	static int32_t GetLastMonthTransportedPercentage(TownID town_id, CargoID cargo_id);
	/** The tiles along both axes from its centre to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceManhattanToTile(TownID town_id, TileIndex tile);
	/** The square of the straight distance from its centre to a tile; -1 when one of them isn't valid. */
	static int32_t GetDistanceSquareToTile(TownID town_id, TileIndex tile);
	/** Whether a tile lies in the outskirts of the town or closer, where it builds houses. */
	static bool IsWithinTownInfluence(TownID town_id, TileIndex tile);
	/** Whether it has a statue of the company. */
	static bool HasStatue(TownID town_id);
	/** For how many more months its roads are dug up. */
	static int32_t GetRoadReworkDuration(TownID town_id);
	/** The company that alone is served there; -1 when there is none. */
	static int32_t GetExclusiveRightsCompany(TownID town_id);
	/** For how many more months it is. */
	static int32_t GetExclusiveRightsDuration(TownID town_id);
	/** Whether the company may do something there now, and can pay for it: one of the `TOWN_ACTION_` constants. */
	static bool IsActionAvailable(TownID town_id, int32_t town_action);
	/** Does it, and pays. Refused when `IsActionAvailable` says no. */
	static bool PerformTownAction(TownID town_id, int32_t town_action);
	/**
	 * What it thinks of a company: one of the `TOWN_RATING_` constants. From `TOWN_RATING_VERY_POOR` down it refuses
	 * new stations. Trees and good service make it better; what is demolished in the town makes it worse.
	 */
	static TownRating GetRating(TownID town_id, int32_t company_id);
	/**
	 * How many more airports it accepts. In games with the setting `economy.station_noise_level`, how much more noise
	 * of airports, as `AIAirport.GetNoiseLevelIncrease` tells it; less than 0 when it hears too much already.
	 */
	static int32_t GetAllowedNoise(TownID town_id);
	/** How it lays its roads: one of the `ROAD_LAYOUT_` constants. */
	static RoadLayout GetRoadLayout(TownID town_id);
};
