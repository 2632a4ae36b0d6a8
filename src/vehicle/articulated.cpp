/**
 * Articulated vehicles.
 *
 * The add-on names the engine of one part after the other. What a model will be able to carry is told the same way as
 * it is built, without building anything.
 */
#include "vehicle/articulated.h"

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/newgrf.h"
#include "newgrf/vehicles.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"

namespace {

// The limit counts the parts behind the front, so with the front itself a vehicle has at most 100
// members.
constexpr unsigned MAX_ARTICULATED_PARTS = 99;
constexpr CargoTypes ALL_CARGOS = 0xFFFFFFFF;

// Asks the type first: engines other than trains and road vehicles never get as far as the
// add-on's callback.
bool HasArticulatedCallback(const Engine *e)
{
	const bool may_have_parts = e->type == VEH_TRAIN || e->type == VEH_ROAD;
	return may_have_parts && e->addon.Answers(CBID_VEHICLE_ARTIC_ENGINE);
}

struct ArticulatedPart {
	EngineID engine = INVALID_ENGINE; ///< none: there are no more parts
	bool mirrored = false;
};

/** Part `index`, counted from 1. Without a vehicle the add-on is asked for a model in the shop. */
ArticulatedPart GetNextArticPart(unsigned index, EngineID front_engine, const Vehicle *front)
{
	// An add-on that gives no answer at all ends the list just like one that answers 0xFF, because
	// `value_or` turns the first case into the second.
	constexpr uint16_t NO_MORE_PARTS = 0xFF;
	const uint16_t answer =
		GetVehicleCallback(CBID_VEHICLE_ARTIC_ENGINE, index, 0, front_engine, front).value_or(NO_MORE_PARTS);
	if (answer == NO_MORE_PARTS) return {};
	const VehicleType type = Engine::Get(front_engine)->type;
	// The low seven bits are the engine's number within the add-on, bit 7 tells whether the part
	// is mirrored. An answer of 0x85 thus means number 5, mirrored. 0xFF has been caught above, so
	// number 127 can only be had unmirrored.
	return {GetNewEngineID(GetEngineGRF(front_engine), type, GB(answer, 0, 7)), HasBit(answer, 7)};
}

/** The engines of all parts of a model, its own one first. */
std::vector<const Engine *> GetEnginesOfParts(EngineID engine, const Vehicle *front = nullptr)
{
	const Engine *e = Engine::Get(engine);
	// The model itself is always in the list, so it is never empty and callers may subtract one
	// from its size to get the number of parts.
	std::vector<const Engine *> engines = {e};
	if (!HasArticulatedCallback(e)) return engines;
	for (unsigned i = 1; i <= MAX_ARTICULATED_PARTS; i++) {
		const ArticulatedPart part = GetNextArticPart(i, engine, front);
		if (part.engine == INVALID_ENGINE) break;
		engines.push_back(Engine::Get(part.engine));
	}
	return engines;
}

bool HasDefaultCargo(const Engine *e) { return e->CanCarryCargo() && e->info.cargo_type != INVALID_CARGO; }

/** Cargos that some part can carry, and that all can which can be refitted at all. */
struct RefitMasks {
	// Both masks start with the value that changes nothing: no cargo for the union, all cargos for
	// the intersection. A model without any part for cargo therefore ends with an empty `in_some`
	// but a full `in_all`.
	CargoTypes in_some = 0;
	CargoTypes in_all = ALL_CARGOS;

	void Add(const Engine *e, bool include_initial)
	{
		// Parts that hold nothing must not narrow the intersection, so they leave both masks
		// alone.
		if (!HasDefaultCargo(e) || e->GetDisplayDefaultCapacity() == 0) return;
		CargoTypes mask = e->info.refit_mask;
		// The cargo a part is built with need not be in its refit mask. The range check keeps the
		// bit within the mask.
		if (include_initial && e->info.cargo_type < NUM_CARGO) SetBit(mask, e->info.cargo_type);
		this->in_some |= mask;
		// A part that can't be refitted has an empty mask, which would wipe out the intersection.
		// Masks 0b0011, 0 and 0b0110 give 0b0111 for `in_some` and 0b0010 for `in_all`.
		if (mask != 0) this->in_all &= mask;
	}

	bool operator==(const RefitMasks &) const = default;
};

RefitMasks GetRefitMasks(EngineID engine, bool include_initial)
{
	RefitMasks masks;
	for (const Engine *e : GetEnginesOfParts(engine)) masks.Add(e, include_initial);
	return masks;
}

// Sets only what is particular to road vehicles. The part isn't linked to the front yet;
// AddArticulatedParts does that, and FillPart sets what both types share.
Vehicle *CreateRoadPart(const RoadVehicle *front)
{
	RoadVehicle *part = RoadVehicle::Create();
	part->first_engine = front->engine;
	part->road_type = front->road_type;
	part->compatible_road_types = front->compatible_road_types;
	part->part_length = FULL_PART_LENGTH;
	part->drive_state = RVS_IN_DEPOT;
	part->subtype = RVST_ARTICULATED_PART;
	return part;
}

// Counterpart of CreateRoadPart; the track and rail type come from the front, as the part stands
// where the front does.
Vehicle *CreateTrainPart(const Train *front)
{
	Train *part = Train::Create();
	part->lead_engine_type = front->engine;
	part->track_bits = front->track_bits;
	part->rail_type = front->rail_type;
	part->subtype = TS_ARTICULATED_PART;
	return part;
}

void FillPart(Vehicle *part, const Vehicle *front, const ArticulatedPart &what)
{
	const Engine *e = Engine::Get(what.engine);
	const bool is_train = e->type == VEH_TRAIN;
	part->engine = what.engine;
	// The flag counts as 0 or 1, so a mirrored part takes the set after the engine's own: 41
	// instead of 40.
	part->sprite_set = (is_train ? e->rail.sprite_index : e->road.sprite_index) + what.mirrored;
	// A part that can't carry anything keeps the front's cargo type, so that the field is filled
	// in either case; its capacity isn't touched.
	part->cargo_type = front->cargo_type;
	if (e->CanCarryCargo()) {
		part->cargo_type = e->info.cargo_type;
		part->cargo_capacity = is_train ? e->rail.capacity : e->road.capacity;
	}

	part->direction = front->direction;
	part->owner = front->owner;
	part->tile = front->tile;
	part->x_pos = front->x_pos;
	part->y_pos = front->y_pos;
	part->z_pos = front->z_pos;
	part->build_year = front->build_year;
	// Parts take over the front's status except for the stopped bit, which is left to the front.
	part->status = front->status & ~VS_STOPPED;
	part->image = SPR_QUERY;
	part->random_bits = VehicleRandomBits();
	// Comes last, since it needs the position and image set above.
	VehicleMove(part, false);
}

} // namespace

// Looks at the direct successor only. The walk thus ends at the next wagon or engine of a train,
// even if that has articulated parts of its own.
const Vehicle *GetNextArticulatedPart(const Vehicle *v)
{
	const Vehicle *next = v->Next();
	if (const Train *t = Train::From(next)) return t->IsArticulatedPart() ? next : nullptr;
	if (const RoadVehicle *rv = RoadVehicle::From(next)) return rv->IsArticulatedPart() ? next : nullptr;
	return nullptr;
}

bool Vehicle::HasArticulatedPart() const { return GetNextArticulatedPart(this) != nullptr; }

void AddArticulatedParts(Vehicle *first)
{
	if (!HasArticulatedCallback(Engine::Get(first->engine))) return;
	Vehicle *last = first;
	for (unsigned i = 1; i <= MAX_ARTICULATED_PARTS; i++) {
		// Unlike in the shop, the add-on is asked with the real front. Earlier parts are already
		// linked and filled at this point, so it can be asked about the chain as built so far.
		const ArticulatedPart what = GetNextArticPart(i, first->engine, first);
		// When the pool is full the vehicle stays shorter; the parts built until then remain, and
		// nothing is reported from here.
		if (what.engine == INVALID_ENGINE || !Vehicle::CanAllocateItem()) return;

		const Train *t = Train::From(first);
		// HasArticulatedCallback lets only trains and road vehicles through, so what isn't a train
		// here is a road vehicle.
		Vehicle *part = t != nullptr ? CreateTrainPart(t) : CreateRoadPart(RoadVehicle::From(first));
		last->SetNext(part);
		last = part;
		FillPart(part, first, what);
	}
}

unsigned CountArticulatedParts(EngineID engine, bool purchase_window)
{
	if (!HasArticulatedCallback(Engine::Get(engine)) || !Vehicle::CanAllocateItem()) return 0;
	if (purchase_window) return GetEnginesOfParts(engine).size() - 1;

	/* The add-on may want to know what the vehicle is that it gives parts to. */
	Vehicle *any = Vehicle::Create();
	// This vehicle lives only for the questions to the add-on and has nothing but its engine set.
	// It must be destroyed before returning, or it would stay in the pool.
	any->engine = engine;
	const unsigned count = GetEnginesOfParts(engine, any).size() - 1;
	any->Destroy();
	return count;
}

bool IsArticulatedVehicleRefittable(EngineID engine)
{
	for (const Engine *e : GetEnginesOfParts(engine)) {
		if (IsEngineRefittable(e->index)) return true;
	}
	return false;
}

// Adds up by cargo, over the front and its parts: two parts with 20 of the same cargo give 40. The
// range check protects the array index.
CargoArray GetCapacityOfArticulatedParts(EngineID engine)
{
	CargoArray capacity{};
	for (const Engine *e : GetEnginesOfParts(engine)) {
		if (HasDefaultCargo(e) && e->info.cargo_type < NUM_CARGO) {
			capacity[e->info.cargo_type] += e->GetDisplayDefaultCapacity();
		}
	}
	return capacity;
}

void GetArticulatedRefitMasks(
	EngineID engine, bool include_initial, CargoTypes *union_mask, CargoTypes *intersection_mask)
{
	const RefitMasks masks = GetRefitMasks(engine, include_initial);
	*union_mask = masks.in_some;
	*intersection_mask = masks.in_all;
}

CargoTypes GetUnionOfArticulatedRefitMasks(EngineID engine, bool include_initial)
{
	return GetRefitMasks(engine, include_initial).in_some;
}

CargoTypes GetIntersectionOfArticulatedRefitMasks(EngineID engine, bool include_initial)
{
	return GetRefitMasks(engine, include_initial).in_all;
}

bool IsArticulatedVehicleCarryingDifferentCargos(const Vehicle *v, CargoID *cargo_type)
{
	CargoID first_cargo = INVALID_CARGO;
	bool different = false;
	for (; v != nullptr && !different; v = GetNextArticulatedPart(v)) {
		// Parts without room don't count, whatever cargo type they have; FillPart gives them the
		// front's.
		if (v->cargo_capacity == 0 || v->cargo_type == INVALID_CARGO) continue;
		if (first_cargo == INVALID_CARGO) first_cargo = v->cargo_type;
		different = v->cargo_type != first_cargo;
	}
	// INVALID_CARGO stands both for several cargos and for none at all; the return value tells
	// these apart.
	if (cargo_type != nullptr) *cargo_type = different ? INVALID_CARGO : first_cargo;
	return different;
}

void CheckConsistencyOfArticulatedVehicle(const Vehicle *v)
{
	// What the model announces is asked without a vehicle, as in the shop; the loop below collects
	// the same from the parts really built.
	const CargoArray promised = GetCapacityOfArticulatedParts(v->engine);
	RefitMasks masks;
	bool surprising = false;
	for (const Vehicle *part = v; part != nullptr; part = GetNextArticulatedPart(part)) {
		masks.Add(Engine::Get(part->engine), true);
		// Only a cargo that wasn't announced at all is surprising. Where 20 were announced and a
		// part holds 30 of the same cargo, this check is content.
		if (part->cargo_type < NUM_CARGO) surprising |= part->cargo_capacity > 0 && promised[part->cargo_type] == 0;
	}
	// Both sides include the initial cargos; with different settings the masks could differ for a
	// faultless add-on.
	if (surprising || masks != GetRefitMasks(v->engine, true)) {
		ShowNewGrfVehicleError(v->engine, TXT_NEWGRF_FAULT, TXT_NEWGRF_FAULT_PURCHASE_LIST, GBUG_VEH_REFIT, false);
	}
}
