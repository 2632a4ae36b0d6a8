/**
 * What the rest of the game asks of stations: to serve an area, to take cargo, to do their periodic work.
 */
#pragma once

#include <vector>

#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "grid/owner_type.h"
#include "grid/tilearea_type.h"
#include "station/station_type.h"

struct BaseStation;
struct DrawTileSprites;
struct Station;
enum RailType : uint8_t;
enum RoadType : uint8_t;

using StationList = std::vector<Station *>;

void InitializeStations();
/** The stations' work of each tick: ratings, acceptance, forgetting those without parts. */
void OnTick_Station();
void StationMonthlyLoop();

/** The tiles up to a distance from a rectangle, within the map. */
TileArea GetAreaAround(const TileArea &area, int radius);
/** What the tiles around a rectangle accept, in eighths; `always_accepted` receives the cargos taken in any amount. */
CargoArray GetAcceptanceAroundTiles(TileIndex tile, int w, int h, int radius, CargoTypes *always_accepted = nullptr);
/** How many tiles and industries around a rectangle produce each cargo. */
CargoArray GetProductionAroundTiles(TileIndex tile, int w, int h, int radius);
/** How many tiles around itself one part of a station serves; those of airports depend on their type. */
unsigned GetCatchmentRadius(StationFacility part);
/** Finds out what a station accepts; with `show_msg` its owner hears of changes. */
void UpdateStationAcceptance(Station *st, bool show_msg);

/** After an industry has come to an area, or gone: the stations that serve it look again for those near them. */
void UpdateIndustriesNear(const TileArea &area);

/** Adds the stations that serve an area, each once. */
void FindStationsAroundTiles(const TileArea &location, StationList *stations);

/** The stations that serve an area, searched when they are first asked for. */
class StationFinder {
public:
	explicit StationFinder(const TileArea &area) : area(area) {}
	const StationList *GetStations();

private:
	TileArea area; ///< cleared after the search
	StationList stations;
};

/** Shares a producer's cargo out to the best two stations; returns how much they took. */
unsigned MoveGoodsToStation(
	CargoID type, unsigned amount, SourceType source_type, SourceID source_id, const StationList *all_stations);
/** Changes the ratings of a company's stations near a tile. */
void ModifyStationRatingAround(TileIndex tile, Owner owner, int amount, unsigned radius);

/** Whether some vehicle of a company (or of any, with INVALID_COMPANY) has an order to go there. */
bool HasStationInUse(StationID station, CompanyID company);
/** Whether trains can run on from a platform's tile to another one in its row. */
bool IsSamePlatform(TileIndex tile, TileIndex start);
/** Whether a station tile is a hangar of its airport. */
bool IsHangar(TileIndex tile);

/** Finds the name for a new station from what lies around it. */
StringID GenerateStationName(Station *st, TileIndex tile, StationNaming name_class);
void UpdateAllStationVirtCoords();

/** Makes the station of an oil rig that was just finished. */
void BuildOilRig(TileIndex tile);
void DeleteOilRig(TileIndex tile);
/** Sums up again how much noise each town hears from airports. */
void UpdateAirportsNoise();
/** A station's airport is new: `airports` is 1, or it goes: -1. */
void CountAirportNoise(const Station *st, int airports);

/** A built-in station tile in a window; INVALID_RAILTYPE and INVALID_ROADTYPE for what the tile has not. */
void StationPickerDrawSprite(int x, int y, StationType type, RailType railtype, RoadType roadtype, int image);
const DrawTileSprites *GetStationTileLayout(StationType type, uint8_t gfx);
