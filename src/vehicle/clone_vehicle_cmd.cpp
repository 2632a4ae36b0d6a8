/**
 * Buying a vehicle like another one: its parts, what they carry, its group, its orders and a name that goes on
 * counting.
 *
 * Invariant: when something fails on the way, what was already bought is sold again.
 */
#include <set>
#include <string_view>

#include "base/string_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/rename.h"
#include "company/company_func.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"

namespace {

/** The next part that was bought on its own; a rear head comes with its front. */
const Vehicle *GetNextBought(const Vehicle *v)
{
	// Vehicles other than trains are bought in one piece, so the walk ends after the first.
	const Train *t = Train::From(v);
	return t == nullptr ? nullptr : t->GetNextUnit();
}

/** The next part that isn't articulated. Rear heads are among them: they carry cargo, too. */
const Vehicle *GetNextToRefit(const Vehicle *v)
{
	// Without trains there is just one unit; its articulated parts are walked within RefitUnit and
	// EstimateRefit's loop.
	if (v->type != VEH_TRAIN) return nullptr;
	do v = v->Next();
	while (v != nullptr && Train::From(v)->IsArticulatedPart());
	return v;
}

// One purchase, with the price adding up in `cost`. BuyParts comes first, since the other steps
// need `copy`. In a test nothing is built and `copy` stays null, so JoinGroup and TakeOverTheRest
// may be called in the execution only.
class Cloning {
public:
	Cloning(const Vehicle *original, TileIndex depot, DoCommandFlag flags)
		: original(original), depot(depot), flags(flags), cost(EXPENSES_NEW_VEHICLES)
	{
	}

	/** Buys all parts; the price, or why it failed. */
	CommandCost BuyParts()
	{
		for (const Vehicle *v = this->original; v != nullptr; v = GetNextBought(v)) {
			const CommandCost bought = this->BuyPart(v);
			if (bought.Failed()) {
				// Sells the parts already joined to the copy. In a test there are none, and this
				// does nothing.
				this->SellAll();
				return bought;
			}
			this->cost.AddCost(bought);
		}
		return this->cost;
	}

	/** Adds the price of the refits, and makes them. */
	CommandCost Refit()
	{
		if (this->IsTest()) {
			// A test has no new vehicle to refit, so the price is estimated from the original:
			// each part whose cargo isn't its engine's default one counts as a refit.
			for (const Vehicle *unit = this->original; unit != nullptr; unit = GetNextToRefit(unit)) {
				for (const Vehicle *v = unit; v != nullptr; v = GetNextArticulatedPart(v)) this->EstimateRefit(v);
			}
			return this->cost;
		}
		const Vehicle *unit = this->original;
		const Vehicle *new_unit = this->copy;
		// Walks both chains in step. If they differ in length, the surplus units are left as they
		// are.
		while (unit != nullptr && new_unit != nullptr) {
			this->RefitUnit(unit, new_unit);
			unit = GetNextToRefit(unit);
			new_unit = GetNextToRefit(new_unit);
		}
		return this->cost;
	}

	/** Group, orders and name. */
	void TakeOverTheRest(bool share_orders)
	{
		const OrdersToClone orders{this->copy->index, this->original->index, share_orders ? CO_SHARE : CO_COPY};
		DoCommand(0, orders, this->flags, CMD_CLONE_ORDER);
		// An unnamed original leaves its copy unnamed, and so does a name for which GetNextName
		// finds no successor.
		if (!this->original->name.empty()) this->copy->name = GetNextName(this->original->name);
	}
	void JoinGroup() const
	{
		DoCommand(0, VehicleToGroup{this->original->group, this->copy->index}, this->flags, CMD_ADD_VEHICLE_GROUP);
	}

	void SellAll()
	{
		// The order sells the front with all that hangs on it. Forgetting the copy makes a second
		// call harmless.
		if (this->copy != nullptr) this->Sell(this->copy);
		this->copy = nullptr;
	}

	Vehicle *copy = nullptr; ///< the new front

private:
	bool IsTest() const { return (this->flags & DCF_EXECUTE) == 0; }

	void Sell(const Vehicle *v) const
	{
		const VehicleToSell order{.vehicle = v->index, .with_rest = true};
		DoCommand(this->depot, order, this->flags, _veh_sell_proc_table[v->type]);
	}

	CommandCost BuyPart(const Vehicle *v)
	{
		/* Further engines of a train need no unit number, and so no room within the company's limit. */
		DoCommandFlag how = this->flags;
		if (!this->IsTest() && !v->IsPrimaryVehicle()) how |= DCF_REPLACING;
		const VehicleToBuild order{.engine = v->engine, .leave_wagons = true};
		const CommandCost bought = DoCommand(this->depot, order, how, _veh_build_proc_table[v->type]);
		// A test ends here with the price: no part exists, and `_new_vehicle_id` doesn't tell of
		// one.
		if (bought.Failed() || this->IsTest()) return bought;

		// Must be read before the next purchase, which puts its own vehicle there.
		Vehicle *part = Vehicle::Get(_new_vehicle_id);
		// Takes over the flipped flag and no other flag of the original.
		if (Train *t = Train::From(part)) t->rail_flags |= Train::From(v)->rail_flags & TF_FLIPPED;
		if (this->copy == nullptr) {
			this->copy = part;
			part->service_interval = v->service_interval;
		} else {
			const CommandCost attached = this->Attach(part);
			// `last` and `copy` don't know the part yet. Attach has sold it itself, because
			// SellAll couldn't reach it through the copy; BuyParts then sells the rest.
			if (attached.Failed()) return attached;
		}
		this->last = part;
		return bought;
	}

	CommandCost Attach(const Vehicle *part) const
	{
		// Puts the part behind the one bought before it, which keeps the original's order.
		const TrainPartToMove order{.part = part->index, .behind = this->last->index, .with_rest = true};
		const CommandCost attached = DoCommand(0, order, this->flags, CMD_MOVE_RAIL_VEHICLE);
		if (attached.Failed()) this->Sell(part);
		return attached;
	}

	void EstimateRefit(const Vehicle *v)
	{
		const Engine *e = Engine::Get(v->engine);
		if (!e->CanCarryCargo() || e->info.cargo_type == INVALID_CARGO || e->info.cargo_type == v->cargo_type) return;
		this->cost.AddCost(GetRefitCost(v->engine));
	}

	void RefitUnit(const Vehicle *part, const Vehicle *new_part)
	{
		while (part != nullptr && new_part != nullptr) {
			// Looks both up again by their index, because the refit works on vehicles that aren't
			// const while the walks are.
			this->RefitPart(Vehicle::Get(part->index), Vehicle::Get(new_part->index));
			part = GetNextArticulatedPart(part);
			new_part = GetNextArticulatedPart(new_part);
		}
	}

	void RefitPart(Vehicle *part, Vehicle *new_part)
	{
		const uint8_t subtype = GetBestFittingSubType(part, new_part);
		// Equal cargo alone isn't enough: the same cargo with another subtype still needs a refit.
		if (new_part->cargo_type == part->cargo_type && new_part->cargo_subtype == subtype) return;
		// `only_this` confines the order to one part, as RefitUnit goes through the parts one by
		// one and each may carry something else.
		const VehicleRefit order{
			.vehicle = new_part->index, .cargo = part->cargo_type, .subtype = subtype, .only_this = true};
		const CommandCost refitted = DoCommand(0, order, this->flags, _veh_refit_proc_table[part->type]);
		// A refit that fails costs nothing and doesn't stop the purchase; the part then keeps the
		// cargo it was built with.
		if (refitted.Succeeded()) this->cost.AddCost(refitted);
	}

	/** "Express 07" is followed by "Express 08", and "Express" by "Express 2"; empty when too many are taken. */
	static std::string GetNextName(const std::string &name)
	{
		constexpr size_t MOST_DIGITS = 9; ///< more don't fit into a number
		constexpr int TRIES = 1000;
		// In "Express 07" the last other character is the space at 7, so the digits begin at 8 and
		// the width is 2. A name of digits only has no such character, and its number begins at 0.
		const size_t last_other = name.find_last_not_of("0123456789");
		const size_t digits_at = last_other == std::string::npos ? 0 : last_other + 1;
		const int width = static_cast<int>(name.size() - digits_at);
		// Nine digits leave room for the tries, too: 999999999 plus 1000 is still within a 32-bit
		// int.
		if (static_cast<size_t>(width) > MOST_DIGITS) return {};

		const std::string base = width == 0 ? name + ' ' : name.substr(0, digits_at);
		const int first = width == 0 ? 2 : std::stoi(name.substr(digits_at)) + 1;
		// Collected once, so that up to 1000 tries don't each go through all vehicles. The views
		// point into the vehicles' names, which don't change meanwhile.
		std::set<std::string_view> taken;
		for (const Vehicle *v : Vehicle::Iterate()) {
			if (!v->name.empty()) taken.insert(v->name);
		}
		for (int number = first; number < first + TRIES; number++) {
			// Zeros fill up to the old width, and longer numbers simply grow: 07 gives 08, but 99
			// gives 100. Width 0 means no filling.
			const std::string next = base + str_fmt("%0*d", width, number);
			// Numbers only get longer from here, so no later try could fit.
			if (next.size() > MAX_NAME_LENGTH) return {};
			if (!taken.contains(next)) return next;
		}
		return {};
	}

	const Vehicle *original;
	TileIndex depot;
	DoCommandFlag flags;
	CommandCost cost;
	const Vehicle *last = nullptr; ///< the part bought last
};

bool CanBeCloned(const Vehicle *v)
{
	constexpr uint16_t CRASH_IS_OVER = 4400;
	// The null check has to come first. Parts within a chain can't be cloned on their own, nor can
	// vehicles of other companies.
	if (v == nullptr || v->owner != _current_company || !v->IsPrimaryVehicle()) return false;
	const Train *t = Train::From(v);
	// A train is refused once its count has reached the limit; vehicles of other types aren't
	// asked about crashes here.
	return t == nullptr || t->crash_ticks < CRASH_IS_OVER;
}

} // namespace

CommandCost CmdCloneVehicle(TileIndex tile, DoCommandFlag flags, const VehicleToClone &order)
{
	const Vehicle *original = Vehicle::GetIfValid(order.vehicle);
	if (!CanBeCloned(original)) return CMD_ERROR;
	const bool execute = (flags & DCF_EXECUTE) != 0;
	// Counts the whole chain beforehand, articulated parts included. The execution leaves this out
	// and relies on BuyParts, which takes back everything if a purchase fails.
	if (!execute && !Vehicle::CanAllocateItem(CountVehiclesInChain(original))) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	// Copied orders need room for each order and for a list to hold them; shared ones need
	// neither.
	const bool has_room = Order::CanAllocateItem(original->GetNumOrders()) && OrderList::CanAllocateItem();
	if (!order.share_orders && !has_room) return CommandCost(TXT_ERROR_NO_ROOM_FOR_ORDERS);

	Cloning cloning(original, tile, flags);
	const CommandCost bought = cloning.BuyParts();
	if (bought.Failed()) return bought;
	if (execute) {
		// Buying has left the number of the last part here; callers are to find the new front.
		_new_vehicle_id = cloning.copy->index;
		cloning.JoinGroup();
	}
	// Includes the price of the parts, as BuyParts and Refit add to the same sum.
	CommandCost total = cloning.Refit();
	if (execute) cloning.TakeOverTheRest(order.share_orders);

	// The sum of parts and refits is known only now. In the execution the copy already exists by
	// then and is sold again if the company can't pay.
	const CommandCost affordable = CheckCompanyHasMoney(total);
	if (affordable.Succeeded()) return total;
	if (execute) cloning.SellAll();
	return affordable;
}
