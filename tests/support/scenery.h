/**
 * A small world with something of everything, and pictures of it that are drawn with the game's own graphics.
 */
#pragma once

#include <string>
#include <vector>

#include "base/function_ref.h"
#include "grid/direction_type.h"
#include "rail/rail_map.h"
#include "town/town_type.h"
#include "viewport/viewport_type.h"

/** Makes the map anew, 64 x 64 tiles: hills, coasts, woods and fields. */
void MakeScenery();

/** A valley with a river, and bridges of all types along an axis over it. */
void MakeValleyWithBridges(Axis axis);

/** Flat land at a height, in levels. */
void MakeFlatLand(unsigned height);
/** Flat land at a height with rows of all slopes; SlopeAt() finds them. */
void MakeFieldOfSlopes(unsigned rows, unsigned height);
constexpr unsigned NUM_SLOPES = 18;
TileIndex SlopeAt(unsigned number, unsigned row);

/** Flat land with streets, tramways, crossings and depots of all looks. */
void MakeFieldOfRoads();
/** Roads on all slopes that carry them. */
void MakeSlopesWithRoads(bool with_trams);

/** Flat land with all houses of a climate, from the first stone to the last. */
void MakeFieldOfHouses(unsigned climate);
/** A town in the middle of the map, between two hills. */
void MakeGrownTown(TownLayout layout, uint32_t houses);

/** Flat land with tracks, signals, fences and depots of all looks. */
void MakeFieldOfRails();
/** Tracks on all slopes that carry them; with water for a ground, by the sea. */
void MakeSlopesWithRails(RailGroundType ground, RailType rt);

/** Flat land with stations, stops, airports, docks and waypoints of all looks. */
void MakeFieldOfStations();
/** Parts of stations on all slopes that carry them. */
void MakeSlopesWithStations();

/** Flat land with trains of all models of a climate, in all directions. */
void MakeFieldOfTrains(unsigned climate);

/** The sea with all built-in ships in all directions, and some in depots. */
void MakeSeaWithShips();

/** Aircraft of the climate's models in the air, in all directions. */
void MakeSkyWithAircraft(unsigned climate);
/** Four airports between which aircraft have flown for some days. */
void MakeAirportsAtWork(int days);

/** All layouts of the industries of the climate, on flat land at a stage of building, 0 to 3. */
void MakeFieldOfIndustries(unsigned stage);
/** Shows all of them in a frame of their animation. */
void SetAnimationOfIndustries(unsigned frame);

/** Colours, row by row. */
struct Picture {
	int width = 0;
	int height = 0;
	std::vector<uint32_t> pixels;

	bool operator==(const Picture &) const = default;
};

/** All of the map. */
ViewPort WholeMap(ZoomLevel zoom = ZOOM_NORMAL);
/** Keeps what somebody draws at once, as on a screen of this size. */
Picture DrawPicture(int width, int height, FunctionRef<void()> draw);
/** Draws a view into a picture of its own, in blocks that are at most so wide and high. */
Picture DrawView(const ViewPort &vp, int block_width, int block_height);
/** Writes a picture into the folder that QUARVEX_PICTURES names, if there is one. */
void KeepPicture(const Picture &picture, const std::string &name);
