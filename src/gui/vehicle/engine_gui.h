/**
 * What all windows that offer engines share.
 */
#pragma once

#include <optional>

#include "base/strings_type.h"
#include "gfx/gfx_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"
#include "window/row.h"

struct Engine;

/** Draws an engine's picture with its middle at a point, cut at both sides. */
void DrawVehicleEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);

/** A text that tells an engine's price, speed, power and capacity; its parameters are set with it. */
StringID GetEngineInfoString(EngineID engine);
/** What a new vehicle carries with all its parts, of all cargos together. */
unsigned GetTotalCapacityOfArticulatedParts(EngineID engine);

/* Lists. */

unsigned GetEngineListHeight(VehicleType type);
/** With a group, the row tells how many vehicles that has. */
void DrawEngineRow(
	VehicleType type, RowRect r, EngineID engine, bool selected, std::optional<GroupID> group = std::nullopt);

/* What a buyer wants to know; both return the line below the last text. */

int DrawVehiclePurchaseInfo(int left, int right, int y, EngineID engine);
int ShowRefitOptionsList(int left, int right, int y, EngineID engine);
/** The least width in which the lines with capacities aren't cut. */
unsigned GetPurchaseInfoWidth(VehicleType type);
