/**
 * The built-in looks of station tiles as lists of pictures.
 *
 * Rail looks come in pairs, by the axis in their lowest bit. Platforms and shelters stand on both sides of the way, so
 * that vehicles are drawn between them.
 */
#include <span>

#include "catalogue/sprites.h"
#include "station/airport_draw.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "viewport/sprite_layout.h"

namespace {

// The flat rail and road pictures come with the y axis first, while the tables of looks below put
// the x axis first; these names keep the two orders from being mixed up.
constexpr SpriteID TRACK_Y = SPR_RAIL_FLAT;
constexpr SpriteID TRACK_X = SPR_RAIL_FLAT + 1;
constexpr SpriteID ROAD_ALONG_Y = SPR_ROAD_PAVED;
constexpr SpriteID ROAD_ALONG_X = SPR_ROAD_PAVED + 1;

/** In the owner's colours. */
constexpr PalSpriteID Owned(SpriteID sprite) { return {sprite | SPRITE_MODIFIER_RECOLOUR, 0}; }
// The numbers follow the order of the pictures, not the axis or the side: the plain pair for the x
// axis is 1 and 3, that for the y axis 2 and 0.
constexpr PalSpriteID Platform(unsigned number) { return Owned(SPR_RAIL_PLATFORM + number); }

// Closes each list, even the empty one of oil rigs, so that a list can be walked without knowing
// its length.
constexpr DrawTileSeqItem THE_END = {DrawTileSeqItem::END};

// The numbers are the corner of the item's box (x, y, height), then its size along x, y and
// upwards. Platforms are 5 wide and begin at 0 and 11, which leaves 5 to 10 of the tile's 16 units
// free for the train between them.
constexpr DrawTileSeqItem RearOfTrackX(PalSpriteID image) { return {0, 0, 0, 16, 5, 2, image}; }
constexpr DrawTileSeqItem FrontOfTrackX(PalSpriteID image) { return {0, 11, 0, 16, 5, 2, image}; }
constexpr DrawTileSeqItem RearOfTrackY(PalSpriteID image) { return {0, 0, 0, 5, 16, 2, image}; }
constexpr DrawTileSeqItem FrontOfTrackY(PalSpriteID image) { return {11, 0, 0, 5, 16, 2, image}; }

/* A roof above the trains, and the glass in it. */
constexpr DrawTileSeqItem Roof(unsigned part) { return {0, 0, 16, 16, 16, 10, Owned(SPR_RAIL_ROOF + part)}; }
// CHILD stands where other items give their height, and the box is empty: the glass belongs to the
// item before it, so it has to follow its roof directly, with the same part number.
constexpr DrawTileSeqItem Glass(unsigned part)
{
	const PalSpriteID tint = {(SPR_RAIL_ROOF_GLASS + part) | SPRITE_MODIFIER_TRANSPARENT, SPR_MAP_TRANSPARENT};
	return {0, 0, DrawTileSeqItem::CHILD, 0, 0, 0, tint};
}

/* Platforms: plain, with a waiting room, and with the rear and the front half of a roof. */
constexpr DrawTileSeqItem _plain_x[] = {RearOfTrackX(Platform(1)), FrontOfTrackX(Platform(3)), THE_END};
constexpr DrawTileSeqItem _plain_y[] = {RearOfTrackY(Platform(2)), FrontOfTrackY(Platform(0)), THE_END};
constexpr DrawTileSeqItem _building_x[] = {RearOfTrackX(Platform(4)), FrontOfTrackX(Platform(3)), THE_END};
constexpr DrawTileSeqItem _building_y[] = {RearOfTrackY(Platform(5)), FrontOfTrackY(Platform(0)), THE_END};
// The rear platform is written out because its box is 7 high here instead of the 2 that
// RearOfTrackX gives. Roof parts 0 and 1 are the rear half for x and y, 2 and 3 the front half.
constexpr DrawTileSeqItem _roof_rear_x[] = {
	{0, 0, 0, 16, 5, 7, Platform(7)}, FrontOfTrackX(Platform(3)), Roof(0), Glass(0), THE_END};
constexpr DrawTileSeqItem _roof_rear_y[] = {
	RearOfTrackY(Platform(8)), FrontOfTrackY(Platform(0)), Roof(1), Glass(1), THE_END};
constexpr DrawTileSeqItem _roof_front_x[] = {
	RearOfTrackX(Platform(1)), FrontOfTrackX(Platform(9)), Roof(2), Glass(2), THE_END};
constexpr DrawTileSeqItem _roof_front_y[] = {
	RearOfTrackY(Platform(2)), FrontOfTrackY(Platform(6)), Roof(3), Glass(3), THE_END};

// The place in this table is the tile's look, and MakeRailStation puts the axis into its lowest
// bit, so each x look must stay at an even place with its y partner right behind. Look 4 is the
// rear roof along x, 5 the same along y.
constexpr DrawTileSprites _rail[] = {
	{{TRACK_X, 0}, _plain_x},
	{{TRACK_Y, 0}, _plain_y},
	{{TRACK_X, 0}, _building_x},
	{{TRACK_Y, 0}, _building_y},
	{{TRACK_X, 0}, _roof_rear_x},
	{{TRACK_Y, 0}, _roof_rear_y},
	{{TRACK_X, 0}, _roof_front_x},
	{{TRACK_Y, 0}, _roof_front_y},
};

/* Bays: a side wall, the back and the far side, by the entrance. */
constexpr DrawTileSeqItem _truck_NE[] = {{0, 15, 0, 13, 1, 10, Owned(SPR_LORRY_BAYS_SIDE)},
	{13, 0, 0, 3, 16, 10, Owned(SPR_LORRY_BAYS_BACK)}, {2, 0, 0, 11, 1, 10, Owned(SPR_LORRY_BAYS_FAR_SIDE)}, THE_END};
// The walls leave the side of the entrance open: here the back fills y 0 to 2 and the others stand
// at x 15 and x 0, so vehicles come in from high y. The picture offsets 0 to 3 run NE, SE, SW, NW.
constexpr DrawTileSeqItem _truck_SE[] = {{15, 3, 0, 1, 13, 10, Owned(SPR_LORRY_BAYS_SIDE + 1)},
	{0, 0, 0, 16, 3, 10, Owned(SPR_LORRY_BAYS_BACK + 1)}, {0, 3, 0, 1, 11, 10, Owned(SPR_LORRY_BAYS_FAR_SIDE + 1)},
	THE_END};
constexpr DrawTileSeqItem _truck_SW[] = {{3, 0, 0, 13, 1, 10, Owned(SPR_LORRY_BAYS_SIDE + 2)},
	{0, 0, 0, 3, 16, 10, Owned(SPR_LORRY_BAYS_BACK + 2)}, {3, 15, 0, 11, 1, 10, Owned(SPR_LORRY_BAYS_FAR_SIDE + 2)},
	THE_END};
constexpr DrawTileSeqItem _truck_NW[] = {{0, 0, 0, 1, 13, 10, Owned(SPR_LORRY_BAYS_SIDE + 3)},
	{0, 13, 0, 16, 3, 10, Owned(SPR_LORRY_BAYS_BACK + 3)}, {15, 2, 0, 1, 11, 10, Owned(SPR_LORRY_BAYS_FAR_SIDE + 3)},
	THE_END};
// Against the lorry bays the two walls change places, and the far side is 3 thick instead of 1:
// for NE the side wall is at y 0 and the far one at y 13 to 15.
constexpr DrawTileSeqItem _bus_NE[] = {{2, 0, 0, 11, 1, 10, Owned(SPR_BUS_BAYS_SIDE)},
	{13, 0, 0, 3, 16, 10, Owned(SPR_BUS_BAYS_BACK)}, {0, 13, 0, 13, 3, 10, Owned(SPR_BUS_BAYS_FAR_SIDE)}, THE_END};
constexpr DrawTileSeqItem _bus_SE[] = {{0, 3, 0, 1, 11, 10, Owned(SPR_BUS_BAYS_SIDE + 1)},
	{0, 0, 0, 16, 3, 10, Owned(SPR_BUS_BAYS_BACK + 1)}, {13, 3, 0, 3, 13, 10, Owned(SPR_BUS_BAYS_FAR_SIDE + 1)},
	THE_END};
constexpr DrawTileSeqItem _bus_SW[] = {{3, 15, 0, 11, 1, 10, Owned(SPR_BUS_BAYS_SIDE + 2)},
	{0, 0, 0, 3, 16, 10, Owned(SPR_BUS_BAYS_BACK + 2)}, {3, 0, 0, 13, 3, 10, Owned(SPR_BUS_BAYS_FAR_SIDE + 2)},
	THE_END};
constexpr DrawTileSeqItem _bus_NW[] = {{15, 2, 0, 1, 11, 10, Owned(SPR_BUS_BAYS_SIDE + 3)},
	{0, 13, 0, 16, 3, 10, Owned(SPR_BUS_BAYS_BACK + 3)}, {0, 0, 0, 3, 13, 10, Owned(SPR_BUS_BAYS_FAR_SIDE + 3)},
	THE_END};

/* Drive-through stops: a shelter on each side of the road. */
constexpr DrawTileSeqItem _truck_x[] = {
	{0, 0, 0, 16, 3, 16, Owned(SPR_LORRY_SHELTER + 2)}, {0, 13, 0, 16, 3, 16, Owned(SPR_LORRY_SHELTER + 3)}, THE_END};
// Shelter pictures 0 and 1 belong to the y axis, 2 and 3 to the x axis. At 3 units on each side
// they leave 10 for the road.
constexpr DrawTileSeqItem _truck_y[] = {
	{13, 0, 0, 3, 16, 16, Owned(SPR_LORRY_SHELTER)}, {0, 0, 0, 3, 16, 16, Owned(SPR_LORRY_SHELTER + 1)}, THE_END};
constexpr DrawTileSeqItem _bus_x[] = {
	{0, 0, 0, 16, 3, 16, Owned(SPR_BUS_SHELTER + 2)}, {0, 13, 0, 16, 3, 16, Owned(SPR_BUS_SHELTER + 3)}, THE_END};
constexpr DrawTileSeqItem _bus_y[] = {
	{13, 0, 0, 3, 16, 16, Owned(SPR_BUS_SHELTER)}, {0, 0, 0, 3, 16, 16, Owned(SPR_BUS_SHELTER + 1)}, THE_END};

// The first four places are the direction of a bay's entrance, as MakeRoadStop stores it; from
// GFX_DRIVE_THROUGH_STOP on, the axis is added, so 4 is x and 5 is y. A new look in between would
// shift what IsDriveThroughStopTile and GetRoadStopDir read.
constexpr DrawTileSprites _truck[] = {
	{Owned(SPR_LORRY_BAYS_GROUND), _truck_NE},
	{Owned(SPR_LORRY_BAYS_GROUND + 1), _truck_SE},
	{Owned(SPR_LORRY_BAYS_GROUND + 2), _truck_SW},
	{Owned(SPR_LORRY_BAYS_GROUND + 3), _truck_NW},
	{{ROAD_ALONG_X, 0}, _truck_x},
	{{ROAD_ALONG_Y, 0}, _truck_y},
};
constexpr DrawTileSprites _bus[] = {
	{Owned(SPR_BUS_BAYS_GROUND), _bus_NE},
	{Owned(SPR_BUS_BAYS_GROUND + 1), _bus_SE},
	{Owned(SPR_BUS_BAYS_GROUND + 2), _bus_SW},
	{Owned(SPR_BUS_BAYS_GROUND + 3), _bus_NW},
	{{ROAD_ALONG_X, 0}, _bus_x},
	{{ROAD_ALONG_Y, 0}, _bus_y},
};

/* On the water. */
constexpr DrawTileSeqItem _nothing[] = {THE_END};
constexpr DrawTileSprites _oilrig[] = {{{SPR_WATER, 0}, _nothing}};

// Docks stand in the middle of the tile: 4 units free, 8 of dock, 4 free.
constexpr DrawTileSeqItem AlongX(SpriteID sprite) { return {0, 4, 0, 16, 8, 8, {sprite, 0}}; }
constexpr DrawTileSeqItem AlongY(SpriteID sprite) { return {4, 0, 0, 8, 16, 8, {sprite, 0}}; }
constexpr DrawTileSeqItem _dock_NE[] = {AlongX(SPR_DOCK_LAND), THE_END};
constexpr DrawTileSeqItem _dock_SE[] = {AlongY(SPR_DOCK_LAND + 1), THE_END};
constexpr DrawTileSeqItem _dock_SW[] = {AlongX(SPR_DOCK_LAND + 2), THE_END};
constexpr DrawTileSeqItem _dock_NW[] = {AlongY(SPR_DOCK_LAND + 3), THE_END};
constexpr DrawTileSeqItem _pier_x[] = {AlongX(SPR_DOCK_PIER), THE_END};
constexpr DrawTileSeqItem _pier_y[] = {AlongY(SPR_DOCK_PIER + 1), THE_END};
/** The shore behind a landing stage, in the run of slopes. */
constexpr SpriteID Shore(Slope tileh) { return SPR_SHORE + tileh; }
// Land tiles use the direction towards the water as their look, water tiles GFX_DOCK_WATER_PART
// plus the axis. A dock facing SW thus has look 2 on the shore and 4 in the water. The slope named
// is the opposite side, since the land rises away from the water.
constexpr DrawTileSprites _dock[] = {
	{{Shore(SLOPE_SW), 0}, _dock_NE},
	{{Shore(SLOPE_NW), 0}, _dock_SE},
	{{Shore(SLOPE_NE), 0}, _dock_SW},
	{{Shore(SLOPE_SE), 0}, _dock_NW},
	{{SPR_WATER, 0}, _pier_x},
	{{SPR_WATER, 0}, _pier_y},
};

constexpr DrawTileSeqItem _buoy_floating[] = {{4, -1, 0, 0, 0, 0, {SPR_BUOY, 0}}, THE_END};
constexpr DrawTileSprites _buoy[] = {{{SPR_WATER, 0}, _buoy_floating}};

// As wide as platforms, so the track stays free in the same way, but 23 high.
constexpr DrawTileSeqItem _waypoint_x[] = {
	{0, 0, 0, 16, 5, 23, Owned(SPR_WAYPOINT)}, {0, 11, 0, 16, 5, 23, Owned(SPR_WAYPOINT + 1)}, THE_END};
constexpr DrawTileSeqItem _waypoint_y[] = {
	{0, 0, 0, 5, 16, 23, Owned(SPR_WAYPOINT + 2)}, {11, 0, 0, 5, 16, 23, Owned(SPR_WAYPOINT + 3)}, THE_END};
constexpr DrawTileSprites _waypoint[] = {{{TRACK_X, 0}, _waypoint_x}, {{TRACK_Y, 0}, _waypoint_y}};

// Gives the length along with the table, which the caller needs to check the look. Airports must
// be sorted out before, since the default would hand them the waypoints' looks.
std::span<const DrawTileSprites> GetLooks(StationType type)
{
	switch (type) {
		case STATION_RAIL: return _rail;
		case STATION_TRUCK: return _truck;
		case STATION_BUS: return _bus;
		case STATION_OILRIG: return _oilrig;
		case STATION_DOCK: return _dock;
		case STATION_BUOY: return _buoy;
		default: return _waypoint;
	}
}

} // namespace

// The result points into constant tables for all but airports, whose looks are found elsewhere by
// the same number.
const DrawTileSprites *GetStationTileLayout(StationType type, uint8_t gfx)
{
	if (type == STATION_AIRPORT) return GetAirportTileLayout(gfx, 0);

	/* Add-ons number their own looks; without them the axis is all that counts. */
	constexpr uint8_t AXIS_MASK = 1;
	const std::span<const DrawTileSprites> looks = GetLooks(type);
	// A rail look of 13 lies past the 8 built-in ones and becomes 13 & 1 = 1, the plain platform
	// along y.
	if (gfx >= looks.size()) gfx &= AXIS_MASK;
	// Tables with a single look, such as that of buoys, have no place 1 either, so an odd number
	// falls back to 0 there.
	return &looks[gfx < looks.size() ? gfx : 0];
}
