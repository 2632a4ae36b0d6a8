/**
 * The colours of vehicles. `viewport/scene.h` asks for those in a view.
 */
#pragma once

#include <cstdint>

#include "gfx/sprite_type.h"
#include "grid/owner_type.h"
#include "vehicle/engine_type.h"

struct Livery;
struct Vehicle;

/** Which liveries a player sees. */
enum LiverySetting : uint8_t {
	LIT_NONE,
	LIT_COMPANY, ///< of the own company
	LIT_ALL,
};

const Livery *GetEngineLivery(
	EngineID engine, CompanyID company, EngineID parent_engine, const Vehicle *v, LiverySetting setting);
PaletteID GetVehiclePalette(const Vehicle *v);
/** Companies have changed their colours. */
void ResetVehicleColourMap();
