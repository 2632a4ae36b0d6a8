/*
 * Keeps a script's items with their values, hands them out in a chosen order and removes, keeps or
 * revalues many at once. One container holds the items; a second, with value and item exchanged,
 * is built by GetOrder when an order by value is first needed, and then follows the changes until
 * it is dropped. A walk remembers the pair that comes next, so removals and new values must let it
 * step past the items concerned before the containers change, or end it. change_count rises with
 * calls that may alter the list, which lets Valuate notice a valuator that does so.
 */
#include "ai/api/ai_list.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "ai/ai_storage.h"
#include "ai/script_convert.h"
#include "base/log.h"
#include "base/math_func.h"
#include "script/scrvm.h"

namespace {

using Pair = SortedPairs::Pair;

constexpr ScriptMember ABSTRACT_LIST[] = {
	CONSTRUCTOR(AIAbstractList),
	CONSTANT(AIAbstractList, SORT_BY_VALUE),
	CONSTANT(AIAbstractList, SORT_BY_ITEM),
	CONSTANT(AIAbstractList, SORT_ASCENDING),
	CONSTANT(AIAbstractList, SORT_DESCENDING),
	METHOD(AIAbstractList, Clear),
	METHOD(AIAbstractList, HasItem),
	METHOD(AIAbstractList, Begin),
	METHOD(AIAbstractList, Next),
	METHOD(AIAbstractList, IsEmpty),
	METHOD(AIAbstractList, HasNext),
	METHOD(AIAbstractList, Count),
	METHOD(AIAbstractList, GetValue),
	METHOD(AIAbstractList, SetValue),
	METHOD(AIAbstractList, Sort),
	METHOD(AIAbstractList, AddList),
	METHOD(AIAbstractList, RemoveAboveValue),
	METHOD(AIAbstractList, RemoveBelowValue),
	METHOD(AIAbstractList, RemoveBetweenValue),
	METHOD(AIAbstractList, RemoveValue),
	METHOD(AIAbstractList, RemoveTop),
	METHOD(AIAbstractList, RemoveBottom),
	METHOD(AIAbstractList, RemoveList),
	METHOD(AIAbstractList, KeepAboveValue),
	METHOD(AIAbstractList, KeepBelowValue),
	METHOD(AIAbstractList, KeepBetweenValue),
	METHOD(AIAbstractList, KeepValue),
	METHOD(AIAbstractList, KeepTop),
	METHOD(AIAbstractList, KeepBottom),
	METHOD(AIAbstractList, KeepList),
	METHOD(AIAbstractList, _get),
	METHOD(AIAbstractList, _nexti),
	METHOD(AIAbstractList, Valuate),
};

constexpr ScriptMember LIST[] = {
	CONSTRUCTOR(AIList),
	METHOD(AIList, AddItem),
	METHOD(AIList, ChangeItem),
	METHOD(AIList, RemoveItem),
	METHOD(AIList, _set),
};

/** For a script that asks for the next item before the first one. */
void TellNotBegun(const char *method)
{
	_scr_account->Delay(AILogLine::DELAY);
	DEBUG(ai, 0, "%s() is invalid as Begin() is never called", method);
}

constexpr Pair Swapped(const Pair &pair) { return {pair.second, pair.first}; }

} // namespace

const ApiClass AIAbstractList::script_class("AIAbstractList", ABSTRACT_LIST);
const ApiClass AIList::script_class("AIList", LIST, &AIAbstractList::script_class);

/* ---- Items and values ---- */

void AIAbstractList::CheckRoomFor(size_t items)
{
	_scr_account->Charge(items);
	if (!_scr_account->CanTake(items * sizeof(Pair))) throw ScriptError{SCR_ERROR_MEMORY};
}

void AIAbstractList::AddItem(int32_t item)
{
	this->change_count++;
	if (this->HasItem(item)) return;
	this->items.Insert({item, 0});
	// An empty by_value stands for an order not built yet. A single pair put into it would make
	// GetOrder take it for the whole list, so it stays empty until it is built.
	if (!this->by_value.IsEmpty()) this->by_value.Insert({0, item});
}

void AIAbstractList::RemoveItem(int32_t item)
{
	this->change_count++;
	if (!this->HasItem(item)) return;
	// Must come before the erasing: Step looks for the neighbour of this item's pair in the order.
	this->StepPast(item);
	const Pair pair = *this->items.Find(item);
	this->items.Erase(pair);
	if (!this->by_value.IsEmpty()) this->by_value.Erase(Swapped(pair));
}

bool AIAbstractList::SetValue(int32_t item, int32_t value)
{
	this->change_count++;
	if (!this->HasItem(item)) return false;
	this->StepPast(item);
	// GetValue still reads the old value from items here, and by_value needs it to find the pair
	// to erase. That is why items changes last.
	if (!this->by_value.IsEmpty()) {
		this->by_value.Erase({this->GetValue(item), item});
		this->by_value.Insert({value, item});
	}
	this->items.Change(item, value);
	return true;
}

void AIAbstractList::Clear()
{
	this->change_count++;
	this->items.Clear();
	this->by_value.Clear();
	this->finished = true;
}

bool AIAbstractList::HasItem(int32_t item) { return this->items.Find(item) != nullptr; }
bool AIAbstractList::IsEmpty() { return this->items.IsEmpty(); }
int32_t AIAbstractList::Count() { return static_cast<int32_t>(this->items.GetSize()); }

int32_t AIAbstractList::GetValue(int32_t item)
{
	const Pair *pair = this->items.Find(item);
	return pair != nullptr ? pair->second : 0;
}

int32_t AIAbstractList::_get(ScrVM *v)
{
	if (scr_gettype(v, 2) != SCRT_INTEGER) return SCR_ERROR;
	const int32_t item = ScrConvert::GetInteger(v, 2);
	return this->HasItem(item) ? ScrConvert::PushInteger(v, this->GetValue(item)) : SCR_ERROR;
}

/* ---- The order, and the walk ---- */

void AIAbstractList::Sort(int32_t sorter, bool ascending)
{
	this->change_count++;
	if (sorter != SORT_BY_VALUE && sorter != SORT_BY_ITEM) return;
	if (sorter == this->sorter && ascending == this->ascending) return;
	this->sorter = static_cast<SorterType>(sorter);
	// by_value can stay when only the direction turns: it is ascending in either case, and Begin
	// and Step read it from the other end.
	this->ascending = ascending;
	this->EndWalk();
}

/** An item with its value as it stands in the order, and the other way round. */
Pair AIAbstractList::Turned(const Pair &pair) const { return this->sorter == SORT_BY_ITEM ? pair : Swapped(pair); }

/** Ascending, whatever the list's direction. */
const SortedPairs &AIAbstractList::GetOrder()
{
	if (this->sorter == SORT_BY_ITEM) return this->items;
	if (this->by_value.IsEmpty()) {
		CheckRoomFor(this->items.GetSize());
		if (!this->by_value.AssignExchanged(this->items)) throw ScriptError{SCR_ERROR_MEMORY};
	}
	return this->by_value;
}

int32_t AIAbstractList::Begin()
{
	this->begun = true;
	if (this->items.IsEmpty()) return 0;
	const SortedPairs &order = this->GetOrder();
	// Turned undoes itself: here it makes item and value out of a pair of the order, and in Step
	// it leads back to the order.
	this->next = this->Turned(*order.At(this->ascending ? 0 : order.GetSize() - 1));
	this->finished = this->at_end = false;
	return this->Next();
}

int32_t AIAbstractList::Next()
{
	if (!this->begun) TellNotBegun("Next");
	if (!this->IsWalking()) return 0;
	const int32_t item = this->next.first;
	this->Step();
	return item;
}

bool AIAbstractList::HasNext()
{
	if (!this->begun) TellNotBegun("HasNext");
	return this->IsWalking();
}

void AIAbstractList::Step()
{
	// At the end, next is left as it was. With items 5 and 7 in ascending order, the call that
	// gives 7 finds nothing after it and sets at_end, so HasNext is still true. One more call
	// gives 7 again and sets finished, and HasNext turns false.
	if (this->at_end) {
		this->finished = true;
		return;
	}
	const SortedPairs &order = this->GetOrder();
	const Pair here = this->Turned(this->next);
	const Pair *following = this->ascending ? order.After(here) : order.Before(here);
	if (following != nullptr) {
		this->next = this->Turned(*following);
	} else {
		this->at_end = true;
	}
}

/** An item is about to leave its place. */
void AIAbstractList::StepPast(int32_t item)
{
	if (this->IsWalking() && this->next.first == item) this->Step();
}

void AIAbstractList::EndWalk()
{
	this->begun = false;
	this->finished = true;
}

int32_t AIAbstractList::_nexti(ScrVM *v)
{
	// Null as the previous index means that foreach starts. The step has to come before HasNext,
	// which speaks of the item just fetched.
	const bool first = scr_gettype(v, 2) == SCRT_NULL;
	const int32_t item = first ? this->Begin() : this->Next();
	return this->HasNext() ? ScrConvert::PushInteger(v, item) : ScrConvert::PushNull(v);
}

/* ---- Many items at once ---- */

void AIAbstractList::AddList(AIAbstractList &list)
{
	// A list added to itself keeps its contents. During a walk the loop below runs all the same,
	// because setting the values anew makes the walk step past items.
	if (&list == this) {
		this->change_count++;
		_scr_account->Charge(this->items.GetSize());
		if (!this->IsWalking()) return;
	} else {
		CheckRoomFor(list.items.GetSize());
	}
	if (this->items.IsEmpty() && this->finished) {
		this->change_count++;
		this->items = list.items; // in their order, which no walk has to follow
		return;
	}
	// AddItem leaves an item alone that is there already, so SetValue must follow: 1 with value 5,
	// given a list where 1 has 9, ends with 9.
	list.items.ForEach([this](const Pair &pair) {
		this->AddItem(pair.first);
		this->SetValue(pair.first, pair.second);
	});
}

template <class Condition>
void AIAbstractList::RemoveIf(const Condition &condition)
{
	this->change_count++;
	_scr_account->Charge(this->items.GetSize());
	this->StepPastAll(condition);
	this->DropAll(condition);
}

/** Whether the walk waits at an item that goes. At the end, that may be gone already, or have another value. */
template <class Condition>
bool AIAbstractList::WaitsAt(const Condition &condition) const
{
	if (!this->IsWalking()) return false;
	const Pair *item = this->at_end ? this->items.Find(this->next.first) : &this->next;
	return item != nullptr && condition(*item);
}

/** The walk steps past them as if they went one by one, and so no further than to the end. */
template <class Condition>
void AIAbstractList::StepPastAll(const Condition &condition)
{
	// Without this bound, a walk that has just reached the end would take one more step and
	// finish, and HasNext would deny the item that the script was given last.
	const bool was_at_end = this->at_end;
	while (this->at_end == was_at_end && this->WaitsAt(condition)) this->Step();
}

template <class Condition>
void AIAbstractList::DropAll(const Condition &condition)
{
	this->items.EraseIf(condition);
	// The conditions expect the item first. Both containers lose the same items, so by_value stays
	// complete or empty.
	this->by_value.EraseIf([&](const Pair &pair) { return condition(Swapped(pair)); });
}

void AIAbstractList::RemoveAboveValue(int32_t value)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second > value; });
}

void AIAbstractList::RemoveBelowValue(int32_t value)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second < value; });
}

void AIAbstractList::RemoveBetweenValue(int32_t start, int32_t end)
{
	this->RemoveIf([=](const Pair &pair) { return start < pair.second && pair.second < end; });
}

void AIAbstractList::RemoveValue(int32_t value)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second == value; });
}

void AIAbstractList::KeepAboveValue(int32_t value)
{
	// The Keep methods hand over the opposite of what they keep, so the limit itself goes:
	// KeepAboveValue(10) removes 10 and keeps 11.
	this->RemoveIf([=](const Pair &pair) { return pair.second <= value; });
}

void AIAbstractList::KeepBelowValue(int32_t value)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second >= value; });
}

void AIAbstractList::KeepBetweenValue(int32_t start, int32_t end)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second <= start || end <= pair.second; });
}

void AIAbstractList::KeepValue(int32_t value)
{
	this->RemoveIf([=](const Pair &pair) { return pair.second != value; });
}

void AIAbstractList::RemoveList(AIAbstractList &list)
{
	if (&list == this) return this->Clear();
	this->RemoveIf([&](const Pair &pair) { return list.HasItem(pair.first); });
}

void AIAbstractList::KeepList(AIAbstractList &list)
{
	this->change_count++;
	if (&list != this) this->RemoveIf([&](const Pair &pair) { return !list.HasItem(pair.first); });
}

/** Removes what stands before a place of the ascending order, or all the rest from the end on. */
void AIAbstractList::Cut(int64_t place, bool remove_before)
{
	/* Parts of a list. A script that takes the best from a long queue pays for few alone, and loses no time. */
	constexpr int64_t FEW = 8;
	constexpr int64_t VERY_FEW = 50;

	const SortedPairs &order = this->GetOrder();
	place = Clamp<int64_t>(place, 0, this->Count());
	const int64_t removed = remove_before ? place : this->Count() - place;
	// With 1000 items, removing 10 is charged as 10 and done one by one, as 10 is below both 125
	// and 20. Removing 100 is charged as 100 but filters the whole list, and removing 200 is
	// charged as 1000.
	_scr_account->Charge(removed < this->Count() / FEW ? removed : this->Count());
	this->change_count++;
	if (removed < this->Count() / VERY_FEW) {
		for (int64_t i = 0; i < removed; i++) {
			this->RemoveItem(this->Turned(*order.At(remove_before ? 0 : order.GetSize() - 1)).first);
		}
		return;
	}
	const Pair *first_behind = order.At(static_cast<size_t>(place));
	// A copy, because goes still compares with it while DropAll erases pairs. Equal values are
	// told apart by item: with the pairs (10, 1), (20, 2) and (20, 3) in ascending order,
	// RemoveTop(2) cuts at (20, 3), so only one item with value 20 goes.
	const std::optional<Pair> cut = first_behind != nullptr ? std::optional(*first_behind) : std::nullopt;
	const auto goes = [&](const Pair &pair) { return (!cut || this->Turned(pair) < *cut) == remove_before; };
	if (remove_before) {
		this->StepPastAll(goes);
	} else if (this->WaitsAt(goes)) {
		/* Nothing follows any more when its turn comes. */
		(this->at_end ? this->finished : this->at_end) = true;
	}
	this->DropAll(goes);
}

/* Lists in descending order give up their walk. */
void AIAbstractList::RemoveTop(int32_t count)
{
	if (!this->ascending) this->EndWalk();
	// The top of a descending list is the end of the ascending order: with 10 items and a count of
	// 3, place is 7 and the three greatest go. The difference takes 64 bits because a very
	// negative count would overflow 32.
	this->Cut(this->ascending ? count : int64_t{this->Count()} - count, this->ascending);
}

void AIAbstractList::RemoveBottom(int32_t count)
{
	if (!this->ascending) this->EndWalk();
	this->Cut(this->ascending ? int64_t{this->Count()} - count : count, !this->ascending);
}

// Keeping some means removing the rest from the other end. With 5 items, KeepTop(8) asks to remove
// -3, which Cut turns into none; a negative count keeps nothing.
void AIAbstractList::KeepTop(int32_t count) { this->RemoveBottom(this->Count() - std::max(count, 0)); }
void AIAbstractList::KeepBottom(int32_t count) { this->RemoveTop(this->Count() - std::max(count, 0)); }

/* ---- Valuators ---- */

namespace {

/** A script can't give commands as long as this exists. */
struct NoCommands {
	NoCommands() : allowed(std::exchange(this->storage.allow_do_command, false)) {}
	~NoCommands() { this->storage.allow_do_command = this->allowed; }

	// Must be declared before allowed, since members are initialised in this order and allowed
	// reads from storage. The former setting is put back rather than plain true, so a valuation
	// inside another one doesn't lift the ban too early.
	AIStorage &storage = AIObject::GetStorage();
	const bool allowed;
};

} // namespace

int32_t AIAbstractList::Valuate(ScrVM *v)
{
	constexpr int32_t COST = 5; // instructions for each item, besides the valuator's own

	this->change_count++;
	const int32_t top = scr_gettop(v);
	if (top < 2) {
		throw ScriptError{"You need to give a least a Valuator as parameter to AIAbstractList::Valuate"};
	}
	if (scr_gettype(v, 2) != SCRT_CLOSURE && scr_gettype(v, 2) != SCRT_NATIVECLOSURE) {
		throw ScriptError{"parameter 1 has an invalid type (expected function)"};
	}

	const NoCommands no_commands;
	this->by_value.Clear(); // it is made anew when all values are known
	scr_push(v, 2);
	const auto valuate = [&](int32_t item, int32_t &value) {
		// Taken anew for each item, because SetValue further down raises the count itself.
		const uint32_t change_count_before = this->change_count;
		scr_pushroottable(v);
		scr_pushinteger(v, item);
		for (int32_t argument = 3; argument <= top; argument++) scr_push(v, argument);
		// top is also the number of parameters: for Valuate(f, tile) it is 3, and the root table,
		// the item and the tile are passed.
		if (scr_call(v, top, true, true, -1) != SCR_OK) return false;

		const tagScrObjectType type = scr_gettype(v, -1);
		if (type != SCRT_INTEGER && type != SCRT_BOOL) {
			throw ScriptError{"return value of valuator is not valid (not integer/bool)"};
		}
		if (this->change_count != change_count_before) {
			throw ScriptError{"modifying valuated list outside of valuator function"};
		}
		const int32_t answer = type == SCRT_BOOL ? ScrConvert::GetBool(v, -1) : ScrConvert::GetInteger(v, -1);
		// Begin doesn't count as a change, so a valuator may have started a walk or had by_value
		// built. Then the value must go through SetValue, which looks after both; otherwise it can
		// be written in place.
		if (this->IsWalking() || !this->by_value.IsEmpty()) {
			this->SetValue(item, answer);
		} else {
			value = answer;
		}
		scr_settop(v, top + 1); // the arguments are still there when a script that waits is saved
		scr_decreaseops(v, COST);
		return v->Spend(0); // a function of the game may take long with each of a million items
	};
	return this->items.ChangeEach(valuate) ? 0 : SCR_ERROR;
}

/* ---- Lists that scripts fill ---- */

void AIList::AddItem(int32_t item, int32_t value)
{
	// Qualified because AIList's own AddItem hides the inherited one.
	this->AIAbstractList::AddItem(item);
	this->SetValue(item, value);
}

void AIList::ChangeItem(int32_t item, int32_t value) { this->SetValue(item, value); }
void AIList::RemoveItem(int32_t item) { this->AIAbstractList::RemoveItem(item); }

int32_t AIList::_set(ScrVM *v)
{
	if (scr_gettype(v, 2) != SCRT_INTEGER) return SCR_ERROR;
	if (scr_gettype(v, 3) != SCRT_INTEGER) throw ScriptError{"you can only assign integers to this list"};
	this->AddItem(ScrConvert::GetInteger(v, 2), ScrConvert::GetInteger(v, 3));
	return 0;
}
