/**
 * What the windows with a list of vehicles share: the list, how it is sorted, and its rows.
 *
 * The list holds numbers. Invariant: when a vehicle goes, all lists of its type are told, and find their vehicles again
 * before they are drawn or sorted.
 */
#pragma once

#include "vehicle/vehicle_type.h"
#include "vehicle/vehiclelist.h"
#include "window/sortlist.h"
#include "window/window.h"

struct BaseVehicleListWindow : Window {
protected:
	explicit BaseVehicleListWindow(VehicleType type);

	/** Finds the vehicles again, if that was requested. */
	void BuildVehicleList(Owner owner, uint16_t index, VehicleListKind kind);
	void SortVehicleList();
	void DrawVehicle(RowRect r, int row, VehicleID selected = INVALID_VEHICLE) const;
	/** The vehicle in a row; null when it is gone since the last paint. */
	const Vehicle *GetListedVehicle(int row) const;

	/** Sorts again from time to time; values change all the time. */
	void SortNowAndThen();
	/** A ListMessage. */
	void OnInvalidateData(int data) override;

	/* The buttons below the list. */

	static constexpr int SPACE_BETWEEN_TEXTS = 10; ///< the small display doesn't show where a button ends

	void CloseDropdownOf(int widget);
	void StartOrStopAll(VehicleListKind kind, uint16_t id, bool start) const;
	void SendAllToDepot(VehicleListKind kind, uint16_t id, bool only_service) const;

	GUIList<VehicleID> vehicle_list;
	VehicleType vtype;
	uint8_t number_digits = 2; ///< room for unit numbers
};
