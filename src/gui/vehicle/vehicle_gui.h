/**
 * The windows with vehicles, and how vehicles are shown in them.
 *
 * Windows that open when the world is clicked are in `command/clicked.h`.
 */
#pragma once

#include <array>

#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "vehicle/group_type.h"
#include "vehicle/order_type.h"
#include "vehicle/vehicle_type.h"
#include "vehicle/vehiclelist.h"
#include "window/sortlist.h"

struct Vehicle;
struct Window;

/** Forgets how lists of vehicles were sorted. */
void InitializeGUI();

/* Lists. */

/** All of a company, in groups or not, as the player prefers. */
void ShowVehicleListWindow(CompanyID company, VehicleType type);
/** Those that share orders with a vehicle. */
void ShowVehicleListWindow(const Vehicle *v);
/** Those with an order to go to a station, waypoint or depot. */
void ShowVehicleListWindow(CompanyID company, VehicleType type, VehicleListKind kind, uint16_t id);
void ShowCompanyGroup(CompanyID company, VehicleType type);

/** The height of a row; a multiple of `divisor`. */
unsigned GetVehicleListHeight(VehicleType type, unsigned divisor = 1);
/** Sorts by unit numbers. */
void DepotSortList(VehicleList *list);

/* Other windows. */

/** Takes the place of its orders and timetable. */
void ShowVehicleDetailsWindow(const Vehicle *v);
/** Offers other cargos for an order, or with INVALID_VEH_ORDER_ID for now. */
void ShowVehicleRefitWindow(const Vehicle *v, VehicleOrderID order, Window *parent);
/** What can be bought: in a depot, or with INVALID_TILE only to look. */
void ShowBuildVehicleWindow(TileIndex tile, VehicleType type);
/** How such a window shows its list. */
struct EngineListChoice {
	ListSorting sorting;
	uint8_t cargo_filter = 0;
};
/** The last one of each type; the next one begins with it. */
extern std::array<EngineListChoice, VEH_COMPANY_END> _last_engine_list_choice;
/** Which engines replace others in a group. */
void ShowReplaceGroupVehicleWindow(GroupID group, VehicleType type);

/**
 * A vehicle that was clicked in a depot while another window's tool was in hand; INVALID_VEHICLE for none. Who takes it
 * forgets it here.
 */
extern VehicleID _place_clicked_vehicle;

/* Pictures: vehicles head for the side where texts begin. */

/** With a frame if it is `selection`; `skip` pixels of a train are left out at its front. */
void DrawVehicleImage(const Vehicle *v, int left, int right, int y, VehicleID selection, int skip);
Direction GetDirectionInWindows();
/** A vehicle's colours; a crashed one has none. */
PaletteID GetPaletteInWindows(const Vehicle *v);
