/**
 * What stations, waypoints and buoys have in common: a place with a name, an owner and perhaps rail tiles.
 *
 * Invariant: the waypoint bit of the facilities tells which of the two classes an object is, from its first moment on.
 */
#pragma once

#include <string>
#include <vector>

#include "base/date_type.h"
#include "base/geometry_type.h"
#include "base/pool.h"
#include "command/command_type.h"
#include "grid/owner_type.h"
#include "grid/tilearea_type.h"
#include "station/station_type.h"
#include "viewport/viewport_sign.h"

struct BaseStation;
class ResolverObject;
struct StationSpec;
struct Town;
enum VehicleType : uint8_t;

using StationPool = Pool<BaseStation, StationID, 32, 64000>;
extern StationPool _station_pool;

/** The rectangle around a station's tiles, in tile coordinates. An empty one ends before it begins. */
struct StationRect : Rect {
	enum StationRectMode {
		ADD_TEST,  ///< only tell whether the station would stay within the allowed spread
		ADD_TRY,   ///< grow within the allowed spread
		ADD_FORCE, ///< grow
	};

	StationRect() : Rect{0, 0, -1, -1} {}

	bool IsEmpty() const { return this->left > this->right; }
	void MakeEmpty() { *this = StationRect(); }
	/** Whether a place is inside, or at most `distance` tiles outside. */
	bool PtInExtendedRect(int x, int y, int distance = 0) const;

	/** Refuses when the station would spread too far. */
	CommandCost BeforeAddTile(TileIndex tile, StationRectMode mode);
	/** The same for an area; without a text when the area alone is too large. */
	CommandCost BeforeAddRect(TileIndex tile, int w, int h, StationRectMode mode);
	/** Shrinks after the tile was removed; true when no tile is left. */
	bool AfterRemoveTile(const BaseStation *station, TileIndex tile);
	bool AfterRemoveRect(const BaseStation *station, TileIndex tile, int w, int h);

	/** Whether some tile in these bounds belongs to the station. */
	static bool ScanForStationTiles(StationID station, int left, int top, int right, int bottom);
};

/** A custom look that some tiles of the station use, by the add-on that defines it. */
struct StationSpecList {
	const StationSpec *spec = nullptr; ///< null while the add-on is missing
	uint32_t grfid = 0;                ///< 0 for a free entry
	uint8_t localidx = 0;              ///< the spec's number inside the add-on
};

struct BaseStation : StationPool::PoolItem<&_station_pool> {
	TileIndex sign_tile = INVALID_TILE; ///< where the label stands; distances to the station start here
	ViewportSign sign;
	uint8_t delete_counter = 0; ///< in use: ticks of the rating period; else the periods spent without facilities
	std::string custom_name;    ///< given by a player; empty for the default name
	StringID default_name = 0;
	Town *town = nullptr; ///< the default name is told by this town
	Owner owner = OWNER_NONE;
	StationFacility facilities = FACILITY_NONE;

	uint8_t spec_count = 0; ///< entries of `spec_list`
	/** Tiles name their custom look by the place in this list; entry 0 stands for the built-in one. */
	std::vector<StationSpecList> spec_list;

	Date build_date = 0;          ///< of the latest part
	uint16_t random_bits = 0;     ///< for custom looks
	uint8_t waiting_triggers = 0; ///< for custom looks
	uint8_t anim_triggers = 0;    ///< cache: what starts an animation of any look in `spec_list`

	TileArea train_area; ///< around the rail tiles of the station or waypoint
	StationRect rect;    ///< around all tiles

	BaseStation(TileIndex tile, StationFacility facilities) : sign_tile(tile), facilities(facilities) {}
	virtual ~BaseStation() = default;

	/** Whether a tile is one of this station's (or waypoint's) rail tiles. */
	virtual bool TileBelongsToRailStation(TileIndex tile) const = 0;
	/** A variable of the station for add-ons; *available becomes false when there is none of that number. */
	virtual uint32_t GetNewGRFVariable(
		const ResolverObject *object, uint8_t variable, uint8_t parameter, bool *available) const = 0;
	/** Moves the label and measures its text. */
	virtual void UpdateVirtCoord() = 0;
	/** The area around the tiles of one kind; its tile is INVALID_TILE when there are none. */
	virtual void GetTileArea(TileArea *area, StationType type) const = 0;
	/** The length of the platform through a tile. */
	virtual unsigned GetPlatformLength(TileIndex tile) const = 0;
	/** Tiles from this one to the platform's end in a direction, both counted. */
	virtual unsigned GetPlatformLength(TileIndex tile, DiagDirection dir) const = 0;

	bool IsInUse() const { return (this->facilities & FACILITY_IN_USE) != 0; }
	bool IsWaypoint() const { return (this->facilities & FACILITY_WAYPOINT) != 0; }

	/** Where on the screen of the whole world the label begins. */
	Point GetLabelPoint() const;
	/** Closes the window with the vehicles of a type that call here. */
	void DeleteVehicleListWindow(VehicleType type) const;

	/** The station or waypoint of a station tile. */
	static BaseStation *GetByTile(TileIndex tile);
	static void PostDestructor(size_t index);
};

/** Access by number to only one of the two kinds. */
template <class T, bool is_waypoint>
struct SpecializedStation : BaseStation {
	explicit SpecializedStation(TileIndex tile) : BaseStation(tile, is_waypoint ? FACILITY_WAYPOINT : FACILITY_NONE) {}

	static bool IsExpected(const BaseStation *st) { return st->IsWaypoint() == is_waypoint; }
	static bool IsValidID(size_t index) { return GetIfValid(index) != nullptr; }
	static T *Get(size_t index) { return static_cast<T *>(BaseStation::Get(index)); }
	static T *GetIfValid(size_t index) { return From(BaseStation::GetIfValid(index)); }
	/** The object of this kind that a station tile belongs to, or null. */
	static T *GetByTile(TileIndex tile) { return From(BaseStation::GetByTile(tile)); }
	/** The same object when it is of this kind, or null. */
	static T *From(BaseStation *st) { return st != nullptr && IsExpected(st) ? static_cast<T *>(st) : nullptr; }
	static const T *From(const BaseStation *st)
	{
		return st != nullptr && IsExpected(st) ? static_cast<const T *>(st) : nullptr;
	}

	static T *Create(TileIndex tile) { return _station_pool.Create<T>(tile); }
	static T *CreateAt(size_t index, TileIndex tile) { return _station_pool.CreateAt<T>(index, tile); }
	static StationPool::Range<T> Iterate(size_t from = 0) { return StationPool::Range<T>(&_station_pool, from); }
};
