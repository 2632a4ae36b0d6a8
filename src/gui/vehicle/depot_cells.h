/**
 * The cells of a depot's window: which vehicle stands where, and what a click there means.
 *
 * Trains have a row each, and below them the chains of wagons without an engine; other vehicles stand in columns, too.
 * The cells hold numbers. Invariant: what they give out as a vehicle is in the depot now.
 */
#pragma once

#include <vector>

#include "base/geometry_type.h"
#include "grid/tile_type.h"
#include "vehicle/vehicle_type.h"

struct Train;
struct Vehicle;

enum class DepotAction { NONE, DRAG, SHOW, START_STOP };

/** What lies at a point. */
struct DepotSpot {
	DepotAction action = DepotAction::NONE;
	const Vehicle *vehicle = nullptr; ///< the first one of the cell; null in the empty row below all trains
	const Train *wagon = nullptr;     ///< the part of a train that is there; null behind its end
};

/** Which cells are seen. */
struct DepotView {
	int columns = 1;
	int rows = 0;
	int first_row = 0;
	int skip = 0; ///< pixels of trains that are left out at their fronts
};

class DepotCells {
public:
	DepotCells(VehicleType type, TileIndex depot) : type(type), depot(depot) {}

	/** Measures letters and flags; a language may bring others. */
	void Measure();
	int GetWidth() const;
	int GetHeight() const;
	/** What is left of a row of a width for the pictures of a train. */
	int GetRoomForTrain(int width) const { return width - this->header_width - this->count_width; }

	/** Looks which vehicles are in the depot. */
	void FindVehicles();
	bool IsEmpty() const { return this->engines.empty() && this->wagons.empty(); }
	int CountRows(int columns) const;
	int GetLongestTrain() const;

	void Draw(const Rect &r, const DepotView &view, VehicleID selected) const;
	/** The point is counted from the corner of cells that are `width` wide in all. */
	DepotSpot Find(Point pt, int width, const DepotView &view) const;

private:
	int GetHeaderTextTop() const;
	const Vehicle *GetVehicle(size_t cell) const;
	const Train *FindPart(const Train *train, int x) const;
	void DrawCell(const Vehicle *v, int left, int right, int y, int skip, VehicleID selected) const;
	void DrawHeader(const Vehicle *v, int left, int right, int y) const;
	void DrawTrainLength(const Train *train, int left, int right, int y) const;

	VehicleType type;
	TileIndex depot;
	std::vector<VehicleID> engines; ///< by unit number
	std::vector<VehicleID> wagons;  ///< the first ones of chains without an engine

	int count_width = 0;  ///< of the column with the lengths of trains
	int header_width = 0; ///< of unit number and flag
	int flag_width = 0;
	int flag_height = 0;
};
