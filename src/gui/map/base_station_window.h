/**
 * What the windows of stations, waypoints and buoys have in common: they lead to the place, rename it, and list the
 * vehicles that call there.
 *
 * Invariant: the lists that were opened from such a window close with it, unless the player pinned them.
 */
#pragma once

#include "vehicle/vehiclelist.h"
#include "window/window.h"

struct BaseStation;

/** The window's number is that of the station. */
struct BaseStationWindow : Window {
	explicit BaseStationWindow(VehicleListKind callers) : callers(callers) {}

protected:
	/** The title bar has the colour of a company that owns the place. */
	void TakeOwnerOf(const BaseStation &st);
	/** In the main view, or with Ctrl in a new one. */
	void ShowPlace() const;
	/** `name` is the text with the present name. */
	void AskForName(StringID name, StringID caption);
	/** Those of the owner; where there is none, those of the player's company, if he has one. */
	bool HasCallers() const;
	void ShowCallers(VehicleType type);
	void OnClose() override;

private:
	CompanyID GetCompanyOfCallers() const;
	void CloseCallers() const;

	VehicleListKind callers;
	CompanyID callers_opened_by = INVALID_COMPANY; ///< a place without an owner has a list for each company
};
