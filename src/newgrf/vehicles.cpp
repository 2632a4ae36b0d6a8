/**
 * How add-ons draw vehicles and answer for them.
 *
 * A vehicle's groups are those for its cargo, or for wagons those that they have behind their engine. Invariant:
 * whoever draws or asks changes nothing of the vehicle; its random bits change by triggers alone.
 */
#include "newgrf/vehicles.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "newgrf/spritegroup.h"
#include "newgrf/storage.h"
#include "newgrf/vehicle_variables.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_stop.h"

namespace {

class VehicleResolver final : public ResolverObject {
public:
	/** Without a vehicle it is about the model. */
	VehicleResolver(const Engine *e, const Vehicle *self, const Vehicle *parent)
		: ResolverObject(e->addon.file), model(e), self(self), parent(parent)
	{
	}
	VehicleResolver(const Engine *e, const Vehicle *self)
		: VehicleResolver(e, self, self == nullptr ? nullptr : self->First())
	{
	}

	uint32_t GetRandomBits() const override
	{
		const Vehicle *v = this->GetPart();
		return v == nullptr ? 0 : v->random_bits;
	}
	uint32_t GetTriggers() const override
	{
		const Vehicle *v = this->GetPart();
		return v == nullptr ? 0 : v->pending_triggers;
	}
	void SetTriggers(int triggers) const override
	{
		const Vehicle *v = this->GetPart();
		if (v != nullptr) Vehicle::Get(v->index)->pending_triggers = static_cast<uint8_t>(triggers);
	}
	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		constexpr uint8_t DIRECTION = 0x9F;
		const Vehicle *v = this->GetPart();
		if (v == nullptr) return GetModelVariable(this->model, variable);
		if (IsLostBySaving(variable) && !this->IsForEyesAndEars()) return 0;
		if (variable == DIRECTION && this->in_window) return DIR_W;
		return VehicleGetVariable(v, variable, parameter);
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override;

	bool in_window = false; ///< seen from the side, wherever it heads

private:
	/** How far it has moved, and its latest picture: whoever joins a game finds other ones. */
	static bool IsLostBySaving(uint8_t variable) { return variable == 0x46 || variable == 0xA8 || variable == 0xA9; }
	bool IsForEyesAndEars() const
	{
		return this->callback.number == 0 || this->callback.number == CBID_VEHICLE_SOUND_EFFECT.number;
	}

	const Vehicle *GetPart() const;
	const Vehicle *GetRelativePart() const;

	const Engine *model;
	const Vehicle *self;
	const Vehicle *parent;
};

/** The part that the current group asks for; null when there is none. */
const Vehicle *VehicleResolver::GetPart() const
{
	switch (this->scope) {
		case VSG_SCOPE_SELF: return this->self;
		case VSG_SCOPE_PARENT: return this->parent;
		default: return this->self == nullptr ? nullptr : this->GetRelativePart();
	}
}

/** The first one of those before a part that are of its model, without a gap. */
const Vehicle *GetFirstOfModel(const Vehicle *v)
{
	while (v->Previous() != nullptr && v->Previous()->engine == v->engine) v = v->Previous();
	return v;
}

const Vehicle *VehicleResolver::GetRelativePart() const
{
	enum : uint8_t { FORWARD_FROM_SELF, BACKWARD_FROM_SELF, FROM_PARENT, FROM_FIRST_OF_MODEL };
	constexpr unsigned STEPS_REGISTER = 0x100;
	const uint32_t mode = GB(this->count, 6, 2);
	uint32_t steps = GB(this->count, 0, 4);
	if (steps == 0) steps = static_cast<uint32_t>(_temp_store.Get(STEPS_REGISTER));

	const Vehicle *v = this->self;
	if (mode == FROM_PARENT) v = this->parent;
	if (mode == FROM_FIRST_OF_MODEL) v = GetFirstOfModel(v);
	for (; v != nullptr && steps > 0; steps--) v = mode == BACKWARD_FROM_SELF ? v->Previous() : v->Next();
	return v;
}

/** A fuller vehicle gets a later group. */
const SpriteGroup *VehicleResolver::ResolveReal(const RealSpriteGroup &group) const
{
	if (this->self == nullptr) {
		const auto &groups = group.loading.empty() ? group.loaded : group.loading;
		return groups.empty() ? nullptr : groups.front();
	}
	const auto &groups = this->self->First()->current_order.IsType(OT_LOADING) ? group.loading : group.loaded;
	if (groups.empty()) return nullptr;
	const size_t capacity = std::max<size_t>(this->self->cargo_capacity, 1);
	return groups[std::min(groups.size() * this->self->cargo.Count() / capacity, groups.size() - 1)];
}

/** The looks that a part has only behind its front engine; null for none. A complete train knows them. */
const SpriteGroup *GetOverride(const Vehicle *v, bool is_complete)
{
	const Train *t = v->type == VEH_TRAIN ? static_cast<const Train *>(v) : nullptr;
	if (t != nullptr && is_complete) return t->override_group;
	const EngineID front_engine = t != nullptr          ? t->lead_engine_type
								  : v->type == VEH_ROAD ? static_cast<const RoadVehicle *>(v)->first_engine
														: INVALID_ENGINE;
	return GetWagonOverrideSpriteSet(v->engine, v->cargo_type, front_engine);
}

/** Where the way to pictures and answers begins; null for built-in vehicles. */
const SpriteGroup *GetVehicleSpriteGroup(const Engine *e, const Vehicle *v, bool is_complete = false)
{
	const SpriteGroup *override_group = v == nullptr ? nullptr : GetOverride(v, is_complete);
	if (override_group != nullptr) return override_group;
	const CargoID cargo = v == nullptr ? CT_PURCHASE : std::min(v->cargo_type, CT_DEFAULT);
	const SpriteGroup *root = e->addon.groups[cargo];
	return root != nullptr ? root : e->addon.groups[CT_DEFAULT];
}

/** Draws a part's random bits again, as far as its groups want it. Tells the number drawn; nothing without groups. */
std::optional<uint8_t> DoTriggerVehicle(Vehicle *v, VehicleTrigger trigger, std::optional<uint8_t> given_bits)
{
	const Engine *e = Engine::GetIfValid(v->engine);
	if (e == nullptr) return {};
	VehicleResolver object(e, v);
	object.callback = CBID_RANDOM_TRIGGER;
	object.trigger = trigger;
	if (object.Walk(GetVehicleSpriteGroup(e, v, true)) == nullptr) return {};

	const uint8_t drawn = static_cast<uint8_t>(Random());
	const uint8_t again = static_cast<uint8_t>(object.reseed);
	v->random_bits = (given_bits.value_or(drawn) & again) | (v->random_bits & ~again);
	return drawn;
}

} // namespace

std::optional<uint16_t> GetVehicleCallbackParent(VehicleCallback callback, uint32_t param1, uint32_t param2,
	EngineID engine, const Vehicle *v, const Vehicle *parent)
{
	const Engine *e = Engine::GetIfValid(engine);
	if (e == nullptr || e->addon.file == nullptr || !e->addon.Answers(callback)) return {};
	const SpriteGroup *root = GetVehicleSpriteGroup(e, v);
	return root == nullptr ? std::nullopt : VehicleResolver(e, v, parent).Ask(e->addon, root, callback, param1, param2);
}

std::optional<uint16_t> GetVehicleCallback(
	VehicleCallback callback, uint32_t param1, uint32_t param2, EngineID engine, const Vehicle *v)
{
	return GetVehicleCallbackParent(callback, param1, param2, engine, v, v == nullptr ? nullptr : v->First());
}

unsigned GetEngineProperty(EngineID engine, PropertyID property, unsigned orig_value)
{
	return GetVehicleCallback(CBID_VEHICLE_MODIFY_PROPERTY, property, 0, engine, nullptr).value_or(orig_value);
}

unsigned GetVehicleProperty(const Vehicle *v, PropertyID property, unsigned orig_value)
{
	return GetVehicleCallback(CBID_VEHICLE_MODIFY_PROPERTY, property, 0, v->engine, v).value_or(orig_value);
}

SpriteID GetCustomEngineSprite(EngineID engine, const Vehicle *v, Direction direction)
{
	const LocalQuestion question; // after loading, vehicles are drawn anew at other times
	const Engine *e = Engine::Get(engine);
	const SpriteGroup *pictures = VehicleResolver(e, v).Walk(GetVehicleSpriteGroup(e, v, true));
	if (pictures == nullptr || pictures->GetNumResults() == 0) return 0;
	return pictures->GetResult() + direction % pictures->GetNumResults();
}

SpriteID GetRotorOverrideSprite(EngineID engine, const Aircraft *v, bool info_view)
{
	const LocalQuestion question;
	/* A helicopter's rotor is what it looks like behind itself. */
	VehicleResolver object(Engine::Get(engine), v);
	object.in_window = info_view;
	const SpriteGroup *pictures = object.Walk(GetWagonOverrideSpriteSet(engine, CT_DEFAULT, engine));
	if (pictures == nullptr || pictures->GetNumResults() == 0) return 0;
	if (v == nullptr || info_view) return pictures->GetResult();
	return pictures->GetResult() + v->Next()->Next()->state % pictures->GetNumResults();
}

void ForgetVariables(Vehicle *v)
{
	for (; v != nullptr; v = v->Next()) v->grf_cache_valid = 0;
}

void TriggerVehicle(Vehicle *v, VehicleTrigger trigger)
{
	if (trigger == VEHICLE_TRIGGER_DEPOT) VehicleEnteredDepotThisTick(v);
	ForgetVariables(v);

	/* The other parts hear of it as long as they have groups. In a depot each draws bits of its own. */
	const std::optional<uint8_t> drawn = DoTriggerVehicle(v, trigger, {});
	const bool is_new_cargo = trigger == VEHICLE_TRIGGER_NEW_CARGO;
	const bool concerns_all = is_new_cargo || trigger == VEHICLE_TRIGGER_DEPOT || trigger == VEHICLE_TRIGGER_EMPTY;
	if (drawn.has_value() && concerns_all) {
		const VehicleTrigger others = is_new_cargo ? VEHICLE_TRIGGER_ANY_NEW_CARGO : trigger;
		const std::optional<uint8_t> bits = trigger == VEHICLE_TRIGGER_DEPOT ? std::nullopt : drawn;
		Vehicle *part = is_new_cargo ? v->First() : v->Next();
		while (part != nullptr && DoTriggerVehicle(part, others, bits).has_value()) part = part->Next();
	}
	ForgetVariables(v);
}
