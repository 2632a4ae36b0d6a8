/**
 * Replacing engines and wagons of a train.
 *
 * All new vehicles are bought first. Then the train is put together anew behind its front: engines, then wagons. What
 * can't stay is sold. Invariant: after a test the old vehicles stand in their old order, and no new one is left.
 */
#include <vector>

#include "base/math_func.h"
#include "catalogue/texts/error.h"
#include "command/command_type.h"
#include "vehicle/replacement.h"
#include "vehicle/train/train.h"

namespace {

class TrainReplacement {
public:
	TrainReplacement(Train *front, DoCommandFlag flags, bool keep_length)
		: flags(flags),
		  keep_length(keep_length),
		  longest(Align<unsigned>(front->consist_length, TILE_SIZE)),
		  head(front)
	{
		for (Train *u = front; u != nullptr; u = u->GetNextUnit()) this->units.push_back({.old = u});
	}

	CommandCost Run()
	{
		const CommandCost bought = this->BuyAll();
		this->cost.AddCost(bought);
		if (bought.Succeeded()) {
			if (this->units[0].replacement != nullptr) this->head = this->units[0].replacement;
			this->cost.AddCost(this->Assemble());
			if (this->cost.Succeeded()) this->SellOld();
			if (this->IsTest()) this->PutOldTrainBack();
		}
		if (this->IsTest()) this->SellNew();
		return this->cost;
	}

	Train *GetHead() const { return this->head; }
	bool HasBought() const { return this->has_bought; }

private:
	struct Unit {
		Train *old = nullptr;
		Train *replacement = nullptr;
		Money price = 0;

		Train *Successor() const { return this->replacement != nullptr ? this->replacement : this->old; }
	};

	bool IsTest() const { return (this->flags & DCF_EXECUTE) == 0; }

	CommandCost BuyAll()
	{
		CommandCost total;
		for (Unit &unit : this->units) {
			Vehicle *v;
			const CommandCost bought = BuildReplacementVehicle(unit.old, &v, true);
			if (bought.Failed()) return bought;
			unit.replacement = Train::From(v);
			unit.price = bought.GetCost();
			total.AddCost(bought);
			this->has_bought |= v != nullptr;
		}
		return total;
	}

	CommandCost Assemble()
	{
		if (this->units.size() > 1) MoveVehicle(this->units[1].old, nullptr, DCF_REPLACE_NOW, true);
		const CommandCost engines = this->AttachEngines();
		if (engines.Failed()) return engines;
		if (this->IsTooLong()) {
			return CommandCost(TXT_ERROR_TRAIN_TOO_LONG_AFTER_REPLACING, {this->units[0].old->index});
		}
		const CommandCost wagons = this->AttachWagons();
		if (wagons.Failed()) return wagons;
		if (this->keep_length) this->SellWhatDoesNotFit();
		return CopyHeadSpecificThings(this->units[0].old, this->head, this->flags);
	}

	bool IsTooLong() const { return this->keep_length && this->head->consist_length > this->longest; }

	/** From the back, as each one comes directly behind the front. */
	CommandCost AttachEngines()
	{
		for (size_t i = this->units.size() - 1; i > 0; i--) {
			const Unit &unit = this->units[i];
			if (unit.Successor()->IsWagon()) continue;
			/* An engine left in front of others would need a number, for which there may be no room. */
			if (unit.replacement != nullptr) MoveVehicle(unit.old, nullptr, DCF_REPLACE_NOW, false);
			const CommandCost attached = this->AttachEngine(unit.Successor());
			if (attached.Failed()) return attached;
		}
		return CommandCost();
	}

	CommandCost AttachEngine(const Train *engine) const
	{
		const CommandCost attached = MoveVehicle(engine, this->head, DCF_EXECUTE, false);
		if (attached.Succeeded()) return attached;
		/* Perhaps an add-on only refuses what is left behind, which won't stay a train. */
		MoveVehicle(engine, nullptr, DCF_REPLACE_NOW, false);
		return MoveVehicle(engine, this->head, DCF_EXECUTE, false);
	}

	/** From the back, each one behind the engine that it followed, as long as there is room. */
	CommandCost AttachWagons()
	{
		for (size_t i = this->units.size() - 1; i > 0; i--) {
			const Train *wagon = this->units[i].Successor();
			if (!wagon->IsWagon()) continue;
			const CommandCost attached = MoveVehicle(wagon, this->FindEngineBefore(i), DCF_EXECUTE, false);
			if (attached.Failed()) return attached;
			if (!this->IsTooLong()) continue;
			MoveVehicle(wagon, nullptr, DCF_REPLACE_NOW, false);
			break;
		}
		return CommandCost();
	}

	const Train *FindEngineBefore(size_t i) const
	{
		while (--i > 0) {
			if (!this->units[i].Successor()->IsWagon()) return this->units[i].Successor();
		}
		return this->head;
	}

	void SellWhatDoesNotFit()
	{
		for (Unit &unit : this->units) {
			if (unit.replacement == nullptr || unit.replacement->First() == this->head) continue;
			SellReplacedVehicle(unit.replacement, DCF_EXECUTE);
			unit.replacement = nullptr;
			this->cost.AddCost(-unit.price);
		}
	}

	void SellOld()
	{
		for (const Unit &unit : this->units) {
			if (unit.old->First() == this->head) continue;
			if (!this->IsTest()) TransferCargo(unit.old, this->head, true);
			this->cost.AddCost(SellReplacedVehicle(unit.old, this->flags | DCF_REPLACING));
		}
	}

	void PutOldTrainBack()
	{
		const Train *front = this->units[0].old;
		if (const Train *second = front->GetNextUnit()) MoveVehicle(second, nullptr, DCF_REPLACE_NOW, true);
		for (size_t i = this->units.size() - 1; i > 0; i--) {
			MoveVehicle(this->units[i].old, front, DCF_REPLACE_NOW, false);
		}
	}

	/** One by one: the add-on of the first engine might refuse those that are still behind it. */
	void SellNew()
	{
		for (const Unit &unit : this->units) {
			if (unit.replacement == nullptr) continue;
			MoveVehicle(unit.replacement, nullptr, DCF_REPLACE_NOW, false);
			SellReplacedVehicle(unit.replacement, DCF_EXECUTE);
		}
	}

	const DoCommandFlag flags;
	const bool keep_length;
	const unsigned longest; ///< in sixteenths of a tile, up to a whole one
	std::vector<Unit> units;
	Train *head;
	CommandCost cost{EXPENSES_NEW_VEHICLES};
	bool has_bought = false;
};

} // namespace

CommandCost ReplaceTrain(Train **front, DoCommandFlag flags, bool keep_length, bool *nothing_to_do)
{
	TrainReplacement replacement(*front, flags, keep_length);
	const CommandCost cost = replacement.Run();
	if (replacement.HasBought()) *nothing_to_do = false;
	if (cost.Succeeded() && (flags & DCF_EXECUTE) != 0) *front = replacement.GetHead();
	return cost;
}
