/**
 * Engines in a few words and a picture, for news and offers.
 */
#include <iterator>
#include <numeric>

#include "base/log.h"
#include "catalogue/texts/engine.h"
#include "gui/vehicle/engine_gui.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

/** Sets two parameters: a cargo, and how much of it there is room for. */
void SetCapacityParams(size_t first, const Engine &e, unsigned capacity)
{
	// A capacity of zero gives INVALID_CARGO instead of the engine's cargo type, so an engine
	// without room doesn't name a cargo.
	SetDParam(first, capacity != 0 ? e.info.cargo_type : INVALID_CARGO);
	SetDParam(first + 1, capacity);
}

// The capacity takes parameters 5 and 6, so the tractive effort comes at 7. It is set only where
// the text that shows it is returned.
StringID GetTrainInfoString(const Engine &e)
{
	SetDParam(0, e.GetCost());
	SetDParam(1, e.GetDisplayWeight());
	SetDParam(2, e.GetDisplayMaxSpeed());
	SetDParam(3, e.GetPower());
	SetDParam(4, e.GetRunningCost());
	SetCapacityParams(5, e, GetTotalCapacityOfArticulatedParts(e.index));
	if (!HasTractiveEffort(e.rail.railtype)) return TXT_ENGINE_INFO_TRAIN;
	SetDParam(7, e.GetDisplayMaxTractiveEffort());
	return TXT_ENGINE_INFO_TRAIN_WITH_FORCE;
}

// The callers count the capacity, as road vehicles need the sum of their parts and ships don't. It
// fills parameters 2 and 3, so the running cost follows at 4.
StringID GetGeneralInfoString(const Engine &e, unsigned capacity)
{
	SetDParam(0, e.GetCost());
	SetDParam(1, e.GetDisplayMaxSpeed());
	SetCapacityParams(2, e, capacity);
	SetDParam(4, e.GetRunningCost());
	return TXT_ENGINE_INFO_GENERAL;
}

StringID GetAircraftInfoString(const Engine &e)
{
	uint16_t mail = 0;
	const unsigned passengers = e.GetDisplayDefaultCapacity(&mail);
	// Without mail the general text will do. With mail, its cargo and amount take parameters 4 and
	// 5, which moves the running cost from 4 to 6.
	if (mail == 0) return GetGeneralInfoString(e, passengers);
	SetDParam(0, e.GetCost());
	SetDParam(1, e.GetDisplayMaxSpeed());
	SetCapacityParams(2, e, passengers);
	SetDParam(4, CARGO_MAIL);
	SetDParam(5, mail);
	SetDParam(6, e.GetRunningCost());
	return TXT_ENGINE_INFO_AIRCRAFT;
}

} // namespace

// Adds up the amounts of the different cargos: 40 of one and 20 of another give 60. Which cargo
// had which share is lost.
unsigned GetTotalCapacityOfArticulatedParts(EngineID engine)
{
	const CargoArray capacity = GetCapacityOfArticulatedParts(engine);
	return std::accumulate(std::begin(capacity.amount), std::end(capacity.amount), 0u);
}

// The returned text reads the parameters set here, so draw or measure it before another SetDParam
// overwrites them.
StringID GetEngineInfoString(EngineID engine)
{
	const Engine &e = *Engine::Get(engine);
	switch (e.type) {
		case VEH_TRAIN: return GetTrainInfoString(e);
		case VEH_ROAD: return GetGeneralInfoString(e, GetTotalCapacityOfArticulatedParts(engine));
		case VEH_SHIP: return GetGeneralInfoString(e, e.GetDisplayDefaultCapacity());
		case VEH_AIRCRAFT: return GetAircraftInfoString(e);
		default: NOT_REACHED();
	}
}

void DrawVehicleEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal)
{
	switch (Engine::Get(engine)->type) {
		case VEH_TRAIN: return DrawTrainEngine(left, right, preferred_x, y, engine, pal);
		case VEH_ROAD: return DrawRoadVehEngine(left, right, preferred_x, y, engine, pal);
		case VEH_SHIP: return DrawShipEngine(left, right, preferred_x, y, engine, pal);
		case VEH_AIRCRAFT: return DrawAircraftEngine(left, right, preferred_x, y, engine, pal);
		default: NOT_REACHED();
	}
}
