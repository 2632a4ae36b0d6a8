/** The parts of a train, what they cost while they run, and how they sound. */
#include "catalogue/sounds.h"
#include "company/economy.h"
#include "newgrf/vehicles.h"
#include "sound/sound_func.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

// Walks a train by units, adds up its running cost and picks the sound it makes on departure. The
// cost goes through the parts by Next(), not by GetNextUnit(), so that both heads of a multiheaded
// engine count.
Train *Train::GetNextUnit() const
{
	const auto pass_articulated = [](Train *t) {
		while (t != nullptr && t->IsArticulatedPart()) t = t->Next();
		return t;
	};
	Train *t = pass_articulated(this->Next());
	return t != nullptr && t->IsRearDualheaded() ? pass_articulated(t->Next()) : t;
}

static Money GetRunningCostOfPart(const Train *u)
{
	const RailEngineInfo &rail = Engine::Get(u->engine)->rail;
	if (u->IsArticulatedPart() || rail.running_cost_price == NO_RUNNING_COST) return 0;
	const unsigned factor = GetVehicleProperty(u, PROP_TRAIN_RUNNING_COST_FACTOR, rail.running_cost);
	if (factor == 0) return 0;
	// Each head pays its share, rounded down: a factor of 101 gives 50 for each of the two.
	const unsigned heads = u->IsMultiheaded() ? 2 : 1;
	return GetPrice(static_cast<Price>(rail.running_cost_price), factor / heads, GetEngineGRF(u->engine));
}

Money Train::GetRunningCost() const
{
	Money cost = 0;
	for (const Train *u = this; u != nullptr; u = u->Next()) cost += GetRunningCostOfPart(u);
	return cost;
}

void Train::PlayLeaveStationSound() const
{
	// Indexed by engine_class, so the entries must keep the order of its values.
	static constexpr uint16_t _sounds[] = {SND_TRAIN_DEPART_STEAM, SND_TRAIN_DEPART_DIESEL, SND_TRAIN_DEPART_DIESEL,
		SND_TRAIN_DEPART_MONORAIL, SND_TRAIN_DEPART_MAGLEV};
	if (PlayVehicleSound(this, VSE_START)) return;
	SndPlayVehicleFx(_sounds[Engine::Get(this->engine)->rail.engine_class], this);
}
