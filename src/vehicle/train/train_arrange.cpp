/** Putting trains in a depot together anew. */
#include "vehicle/train/train_arrange.h"

#include <utility>

#include "catalogue/texts/error.h"
#include "newgrf/texts.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_count.h"
#include "window/window_func.h"

namespace {

// Articulated parts stand right behind the vehicle they belong to; without any, the part itself is
// the last.
Train *GetLastOfVehicle(Train *part)
{
	while (part->Next() != nullptr && part->Next()->IsArticulatedPart()) part = part->Next();
	return part;
}

/* Chains. */

std::vector<Train *> GetParts(Train *head)
{
	// A null head gives an empty list, which Restore passes over.
	std::vector<Train *> parts;
	for (Train *u = head; u != nullptr; u = u->Next()) parts.push_back(u);
	return parts;
}

void Restore(const std::vector<Train *> &parts)
{
	if (parts.empty()) return;
	// The first part may hang behind another chain by now and has to be cut off there, or it would
	// not lead its own again.
	if (parts.front()->Previous() != nullptr) parts.front()->Previous()->SetNext(nullptr);
	for (size_t i = 0; i < parts.size(); i++) {
		Train *next = i + 1 < parts.size() ? parts[i + 1] : nullptr;
		if (parts[i]->Next() != next) parts[i]->SetNext(next);
	}
}

/** Takes a vehicle out of its train, alone or with all behind it. */
void RemoveFromConsist(Train *part, bool with_rest)
{
	Train *last = with_rest ? part->Last() : GetLastOfVehicle(part);
	// With the rest taken along nothing is behind, so the train simply ends before the part. A
	// part that leads its chain has no one before it to take over the rest, so it must let go of
	// it itself.
	Train *behind = last->Next();
	if (part->Previous() != nullptr) {
		part->Previous()->SetNext(behind);
	} else {
		last->SetNext(nullptr);
	}
}

void InsertInConsist(Train *chain, Train *behind)
{
	// The rest is hung on first, because the next step overwrites the only link to it. Putting X-Y
	// behind A in A-B links Y to B, then A to X: A-X-Y-B.
	if (behind->Next() != nullptr) chain->Last()->SetNext(behind->Next());
	behind->SetNext(chain);
}

/** Brings each rear head to its place, from wherever it is. */
void NormaliseDualHeads(Train *head)
{
	for (Train *u = head; u != nullptr; u = u->GetNextUnit()) {
		if (!u->IsMultiheaded() || !u->IsEngine()) continue;
		// A rear head belongs behind everything that follows its front head up to the next engine.
		// In F-R-W, with heads F and R and a wagon W, the search ends at W, and R moves behind it:
		// F-W-R.
		Train *last = u;
		while (last->Next() != nullptr && !last->Next()->IsEngine()) last = last->Next();
		if (last == u->partner_head) continue;
		RemoveFromConsist(u->partner_head, false);
		InsertInConsist(u->partner_head, last);
	}
}

/* Checks. */

bool IsCounted(const Train *part) { return !part->IsArticulatedPart() && !part->IsRearDualheaded(); }

bool IsTooLong(const Train *head)
{
	const int longest = _settings_game.vehicle.mammoth_trains ? 99 : 9;
	int vehicles = 0;
	// Stops at the first vehicle too many. Articulated parts and rear heads add nothing, so
	// without mammoth trains ten counted vehicles are refused, however many parts nine have.
	for (const Train *u = head; u != nullptr && vehicles <= longest; u = u->Next()) vehicles += IsCounted(u);
	return vehicles > longest;
}

/** Asks the engine's add-on whether it takes a vehicle that does not hang on the train yet. */
CommandCost AskForAttachment(Train *head, Train *part)
{
	constexpr uint16_t INCOMPATIBLE_RAILS = 0xFD; ///< higher answers allow it

	// The part may still name the engine that led it in its old train. The add-on must not see
	// that one, but it is put back afterwards, since the move may yet be undone.
	const EngineID lead = std::exchange(part->lead_engine_type, INVALID_ENGINE);
	ForgetVariables(head);
	ForgetVariables(part);
	const std::optional<uint16_t> answer =
		GetVehicleCallbackParent(CBID_TRAIN_ALLOW_WAGON_ATTACH, 0, 0, head->engine, part, head);
	// What was found out while the part stood alone must not be used once it hangs on the train.
	ForgetVariables(head);
	ForgetVariables(part);
	part->lead_engine_type = lead;

	if (!answer.has_value() || *answer > INCOMPATIBLE_RAILS) return CommandCost();
	if (answer == INCOMPATIBLE_RAILS) return CommandCost(TXT_ERROR_INCOMPATIBLE_RAIL_TYPES);
	// Any lower answer stands for a text of the add-on; if none is found, the part is allowed.
	const std::optional<StringID> reason = GetTextOfAnswer(GetEngineGRF(head->engine), answer);
	return reason.has_value() ? RefuseWithAddonText(*reason) : CommandCost();
}

/** Whether a train may have these parts. A refusal leaves it in pieces. */
CommandCost CheckTrainAttachment(Train *head)
{
	// A single vehicle or a chain led by a wagon needs no permission, and its length isn't limited
	// here either.
	if (head == nullptr || head->Next() == nullptr || !head->IsEngine()) return CommandCost();

	/* The add-on sees the train grow part by part. */
	const std::vector<Train *> parts = GetParts(head);
	// Cuts every link; the list keeps the order in which the parts are joined again.
	for (size_t i = parts.size() - 1; i > 0; i--) parts[i - 1]->SetNext(nullptr);
	for (size_t i = 1; i < parts.size(); i++) {
		// Articulated parts and rear heads are joined without a question.
		const CommandCost attached = IsCounted(parts[i]) ? AskForAttachment(head, parts[i]) : CommandCost();
		if (attached.Failed()) return attached;
		parts[i - 1]->SetNext(parts[i]);
	}
	return IsTooLong(head) ? CommandCost(TXT_ERROR_TRAIN_TOO_LONG) : CommandCost();
}

/** Tells all parts who leads them. Groups count their trains. */
void MarkHead(Train *head)
{
	for (Train *u = head; u != nullptr; u = u->Next()) {
		// Read before the bits are cleared, as the group's count depends on what the vehicle was:
		// one that stays in front is neither taken out nor counted again.
		const bool was_front = u->IsFrontEngine();
		const bool is_front = u == head && !u->IsWagon();
		if (was_front && !is_front) RemoveVehicleFromGroup(u);
		u->subtype &= ~(TS_FRONT | TS_FREE_WAGON);
		if (u == head) u->subtype |= is_front ? TS_FRONT : TS_FREE_WAGON;

		Group *group = Group::GetIfValid(u->group);
		if (!was_front && is_front && group != nullptr) group->num_vehicle++;
	}
}

void NormaliseTrainHead(Train *head)
{
	if (head == nullptr) return;
	const bool needs_number = head->IsFrontEngine() && head->unit_number == 0;
	// An engine that led a train before keeps its number; only one without any gets a new one.
	if (needs_number) head->unit_number = FreeUnitIDGenerator(VEH_TRAIN, head->owner).NextID();
	head->ConsistChanged(false); // add-ons may ask for the number
	UpdateTrainGroupID(head);
	if (!head->IsFrontEngine()) return;
	SetWindowDirty(WCL_VEHICLE_ORDERS, head->index);
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, head->index, VVW_REFIT);
}

} // namespace

// Goes back without testing for null, so each articulated part must have a vehicle before it.
Train *GetFirstOfVehicle(Train *part)
{
	while (part->IsArticulatedPart()) part = part->Previous();
	return part;
}

// Moves within one train leave the destination null, so that the train isn't backed up and checked
// twice. The backups must be taken before the first Move.
TrainArrangement::TrainArrangement(Train *source, Train *destination)
	: source(source),
	  destination(destination == source ? nullptr : destination),
	  old_source(source),
	  old_destination(this->destination),
	  backups{GetParts(source), GetParts(this->destination)}
{
}

TrainArrangement::~TrainArrangement()
{
	// After Keep there is nothing left to restore; without it every move is undone here, also
	// after a refusal that left a train in pieces.
	for (const std::vector<Train *> &parts : this->backups) Restore(parts);
}

void TrainArrangement::Move(Train *part, Train *behind, bool with_rest)
{
	if (behind == nullptr) this->destination = part;
	// Must come before the part is taken out, while its links still lead to the next unit.
	if (part == this->source) this->source = with_rest ? nullptr : part->GetNextUnit();

	RemoveFromConsist(part, with_rest);
	if (behind != nullptr) InsertInConsist(part, GetLastOfVehicle(behind));
	// Rear heads follow at the end. If a front head alone is moved from F-R, the source is already
	// null, and the destination fetches R from where it was left.
	NormaliseDualHeads(this->source);
	NormaliseDualHeads(this->destination);
}

CommandCost TrainArrangement::Check(bool check_limit) const
{
	for (Train *head : {this->source, this->destination}) {
		const CommandCost attached = CheckTrainAttachment(head);
		if (attached.Failed()) return attached;
	}
	const auto count = [](const Train *head) { return head != nullptr && head->IsEngine() ? 1 : 0; };
	// Only chains led by an engine count. Splitting one train into two gives 2 - 1 = 1 and needs a
	// number; joining two gives -1 and needs none, so it works at the limit, too.
	const int more =
		count(this->source) + count(this->destination) - count(this->old_source) - count(this->old_destination);
	const bool needs_number = check_limit && more > 0;
	if (needs_number && GetFreeUnitNumber(VEH_TRAIN) > _settings_game.vehicle.max_trains) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	return CommandCost();
}

// Call it only after Check has succeeded: from here on the destructor restores nothing, and
// MarkHead changes subtypes and group counts, which the backups don't hold.
void TrainArrangement::Keep()
{
	this->backups.clear();
	MarkHead(this->source);
	MarkHead(this->destination);
}

// Comes after Keep, because NormaliseTrainHead relies on the front bits that MarkHead sets.
void TrainArrangement::Finish() const
{
	NormaliseTrainHead(this->source);
	NormaliseTrainHead(this->destination);
	// The old source is used for the tile, since the present one is null when the whole train has
	// been moved.
	InvalidateWindowData(WCL_VEHICLE_DEPOT, this->old_source->tile);
	InvalidateWindowClassesData(WCL_TRAINS_LIST);
}
