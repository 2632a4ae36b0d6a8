/** Flat land with a town, two companies and all engines for sale. The first company does what lines of script tell. */
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "map/water.h"
#include "network/tick.h"
#include "newgrf/loader.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "station/port_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station_cmd.h"
#include "support/industry_world.h"
#include "support/script_line.h"
#include "vehicle/engine.h"

/**
 * A line, and what must become of it: its answer, then the name of the error that it leaves, then the turns for which
 * the script waited, as in "true", "false ERR_SITE_UNSUITABLE", "true (1)". A mistake stands for all of them.
 */
struct ScriptRow {
	std::string line;
	std::string outcome;
};

class ScriptWorld : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		this->rival = DoStartupNewCompany(false);
		this->rival->money = 100'000'000;
		SetupEngines();
		FinaliseRefitMasks();
		StartupEngines();
		SetCachedEngineCounts();
		for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;
		for (Company *c : Company::Iterate()) {
			c->road_types = ROADTYPES_ALL;
			c->rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC;
		}
		this->script.emplace(this->company->index);
	}

	/** Lets the script know a number by a name. */
	void Name(const std::string &name, int64_t number)
	{
		this->script->Run(name + " <- " + std::to_string(number) + "; return 0");
	}

	std::string Run(const std::string &line)
	{
		const ScriptOutcome outcome = this->script->Run(line);
		if (!outcome.mistake.empty()) return outcome.mistake;
		return outcome.answer + (outcome.error == "ERR_NONE" ? "" : ' ' + outcome.error) +
			   (outcome.turns == 0 ? "" : " (" + std::to_string(outcome.turns) + ')');
	}
	/** One after the other. */
	void Expect(std::initializer_list<ScriptRow> rows)
	{
		for (const auto &[line, outcome] : rows) EXPECT_EQ(this->Run(line), outcome) << line;
	}

	/** The tile of a depot that was built there, with its exit to the south-west. */
	static TileIndex BuildRailDepot(TileIndex tile)
	{
		EXPECT_TRUE(Do(CMD_BUILD_TRAIN_DEPOT, tile, TrainDepotToBuild{.exit = DIAGDIR_SW}).Succeeded());
		return tile;
	}
	static TileIndex BuildRoadDepot(TileIndex tile)
	{
		EXPECT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, tile, RoadDepotToBuild{.exit = DIAGDIR_SW}).Succeeded());
		return tile;
	}

	/** The tile of its hangar. */
	static TileIndex BuildAirport(TileIndex tile)
	{
		EXPECT_TRUE(Do(CMD_BUILD_AIRPORT, tile, AirportToBuild{}).Succeeded());
		return tile + ToTileIndexDiff(AirportSpec::Get(AIRPORT_COUNTRY)->depot_table.front());
	}

	static void Wait(int ticks)
	{
		while (ticks-- > 0) StateGameLoop();
	}

	Company *rival = nullptr;
	std::optional<ScriptLine> script;
};

/** The same with all that vehicles stop at, which scripts know by name. */
class ScriptWorldWithStops : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->town->custom_name = "Lowmarsh";
		this->BuildRailway();
		this->BuildStreet();
		this->Name("hangar", BuildAirport(TileXY(10, 40)));
		this->Name("apron", TileXY(10, 40));
		this->DigBay();
	}

private:
	static void Build(auto cmd, TileIndex tile, const auto &what)
	{
		const CommandCost cost = Do(cmd, tile, what);
		ASSERT_TRUE(cost.Succeeded()) << GetCommandName(cmd) << ' ' << cost.GetErrorMessage();
	}

	/** From the depot over a station to a waypoint. */
	void BuildRailway()
	{
		constexpr StationToJoin ALONE = {NEW_STATION, true};
		this->Name("rail_depot", BuildRailDepot(TileXY(10, 10)));
		this->Name("platform", TileXY(14, 10));
		this->Name("rail_waypoint", TileXY(17, 10));
		Build(CMD_BUILD_RAILROAD_TRACK, TileXY(11, 10), TrackLine{.end = TileXY(18, 10)});
		Build(CMD_BUILD_RAIL_STATION, TileXY(14, 10), RailStationToBuild{.length = 2, .join = ALONE});
		Build(CMD_BUILD_RAIL_WAYPOINT, TileXY(17, 10), WaypointToBuild{});
	}

	/** With a stop for buses, and one for lorries. */
	void BuildStreet()
	{
		constexpr StationToJoin ALONE = {NEW_STATION, true};
		this->Name("road_depot", BuildRoadDepot(TileXY(10, 20)));
		Build(CMD_BUILD_LONG_ROAD, TileXY(11, 20), RoadLine{.end = TileXY(20, 20)});
		for (const RoadStopType type : {ROADSTOP_BUS, ROADSTOP_TRUCK}) {
			const TileIndex tile = TileXY(type == ROADSTOP_BUS ? 14 : 17, 20);
			this->Name(type == ROADSTOP_BUS ? "bus_stop" : "lorry_stop", tile);
			Build(CMD_BUILD_ROAD_STOP, tile, RoadStopToBuild{.type = type, .drive_through = true, .join = ALONE});
		}
	}

	/** A square of the sea, seven tiles wide; `coast` is on the slope at its north-eastern side. */
	void DigBay()
	{
		for (const TileIndex corner : TileArea(TileXY(50, 30), 8, 8)) SetTileHeight(corner, 0);
		ConvertGroundTilesIntoWaterTiles();
		this->Name("coast", TileXY(49, 33));
		this->Name("south", TileDiffXY(0, 1));
	}
};
