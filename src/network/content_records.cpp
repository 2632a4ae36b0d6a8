/** Keeping the records, and following what they need. */
#include "network/content_records.h"

#include <algorithm>
#include <utility>

/** Many times what any server has, and not much for the handheld. */
static constexpr size_t MAX_SIZE = 20'000'000;

/** The bytes that a record takes, or a little more. */
static size_t SizeOf(const ContentInfo &ci) { return 1000 + 60 * (ci.dependencies.size() + ci.tags.size()); }

ContentInfo *ContentRecords::Find(ContentID id) const
{
	const auto found = this->by_id.find(id);
	return found != this->by_id.end() ? found->second : nullptr;
}

const ContentInfo *ContentRecords::GetContent(ContentID id) const { return this->Find(id); }

const std::vector<ContentInfo *> &ContentRecords::ReverseLookupDependency(const ContentInfo &child) const
{
	// The result is a reference, so there has to be an empty list that outlives the call.
	static const std::vector<ContentInfo *> nobody;
	const auto found = this->needed_by.find(child.id);
	// A record from `Want` isn't in `by_id`, and its number may be that of another record.
	// Comparing the pointers keeps it from getting the other's parents.
	return found != this->needed_by.end() && this->Find(child.id) == &child ? found->second : nobody;
}

std::vector<const ContentInfo *> ContentRecords::ReverseLookupTreeDependency(const ContentInfo &child) const
{
	std::vector<const ContentInfo *> tree = {&child};
	std::unordered_set<const ContentInfo *> seen = {&child};
	// The list grows while it is walked, hence an index and not an iterator. With a library L, a
	// script S that needs it and a scenario W that needs S, it becomes L, S, W. `seen` ends
	// circles.
	for (size_t i = 0; i < tree.size(); i++) {
		for (const ContentInfo *parent : this->ReverseLookupDependency(*tree[i])) {
			if (seen.insert(parent).second) tree.push_back(parent);
		}
	}
	return tree;
}

/* Choosing. */

void ContentRecords::CheckDependencyState(const ContentInfo &ci)
{
	constexpr size_t MAX_UNKNOWN = 20'000; // a server may name others without end
	// A list instead of recursion, so that a long chain of needs doesn't use up the stack.
	std::vector<const ContentInfo *> to_visit = {&ci};
	while (!to_visit.empty()) {
		const ContentInfo &needs = *to_visit.back();
		to_visit.pop_back();
		for (const ContentID id : needs.dependencies) {
			ContentInfo *needed = this->Find(id);
			const bool is_new = needed == nullptr && this->asked_for.size() < MAX_UNKNOWN;
			// `asked_for` remembers the number until its record comes, `to_ask_for` only until
			// `TakeUnknown`. So a number that many things need is listed once.
			if (is_new && this->asked_for.insert(id).second) this->to_ask_for.push_back(id);
			// Only an unselected record is chosen and visited, and then it no longer is
			// unselected. That ends circles, and leaves alone what the player picked, what is
			// installed and what can't be had.
			if (needed == nullptr || needed->state != ContentInfo::STATE_UNSELECTED) continue;
			needed->state = ContentInfo::STATE_AUTOSELECTED;
			to_visit.push_back(needed);
		}
	}
}

void ContentRecords::RenewNeeds()
{
	// This has to be done for all records before the next loop starts; otherwise it would undo
	// what that has just chosen.
	for (ContentInfo &ci : this->infos) {
		if (ci.state == ContentInfo::STATE_AUTOSELECTED) ci.state = ContentInfo::STATE_UNSELECTED;
	}
	for (const ContentInfo &ci : this->infos) {
		if (ci.state == ContentInfo::STATE_SELECTED || ci.state == ContentInfo::STATE_PRESENT)
			this->CheckDependencyState(ci);
	}
}

void ContentRecords::Select(ContentID id)
{
	ContentInfo *ci = this->Find(id);
	// A record that is chosen because of another stays so and doesn't become the player's own
	// pick; it goes when nothing needs it any more.
	if (ci == nullptr || ci->state != ContentInfo::STATE_UNSELECTED) return;
	ci->state = ContentInfo::STATE_SELECTED;
	this->CheckDependencyState(*ci);
}

void ContentRecords::Unselect(ContentID id)
{
	ContentInfo *ci = this->Find(id);
	if (ci == nullptr || !ci->IsSelected()) return;

	// First collects all that would have to go, and changes nothing yet: one installed thing among
	// them calls the whole of it off.
	std::vector<ContentInfo *> to_go = {ci};
	std::unordered_set<const ContentInfo *> seen = {ci};
	for (size_t i = 0; i < to_go.size(); i++) {
		if (to_go[i]->state == ContentInfo::STATE_PRESENT) return;
		for (ContentInfo *parent : this->ReverseLookupDependency(*to_go[i])) {
			if (parent->IsSelected() && seen.insert(parent).second) to_go.push_back(parent);
		}
	}
	for (ContentInfo *gone : to_go) gone->state = ContentInfo::STATE_UNSELECTED;
	// What the gone ones needed may have lost its reason. If a script was the only one to need a
	// library, the library goes now, too.
	this->RenewNeeds();
}

void ContentRecords::ToggleSelectedState(const ContentInfo &ci)
{
	if (this->Find(ci.id) != &ci) return; // it has no number yet
	if (ci.IsSelected()) {
		this->Unselect(ci.id);
	} else {
		this->Select(ci.id);
	}
}

void ContentRecords::SelectAll()
{
	for (const ContentInfo &ci : this->infos) this->Select(ci.id);
}

void ContentRecords::SelectUpgrade()
{
	for (const ContentInfo &ci : this->infos) {
		if (ci.upgrade) this->Select(ci.id);
	}
}

void ContentRecords::UnselectAll()
{
	// Only the player's picks are undone here. `RenewNeeds` then drops what they needed, but
	// chooses again what installed things need.
	for (ContentInfo &ci : this->infos) {
		if (ci.state == ContentInfo::STATE_SELECTED) ci.state = ContentInfo::STATE_UNSELECTED;
	}
	this->RenewNeeds();
}

/* What comes from the server. */

void ContentRecords::Clear() { *this = {}; }

void ContentRecords::Register(ContentInfo &ci)
{
	// `emplace` leaves an existing entry as it is, so a record whose numbers change has to go
	// through `Unregister` first.
	this->by_identity.emplace(IdentityOf(ci), &ci);
	this->by_id.emplace(ci.id, &ci);
	this->asked_for.erase(ci.id);
	for (const ContentID id : ci.dependencies) {
		// The needed thing may still be unknown. Its parents are noted under its number all the
		// same, and `Receive` finds them when it comes.
		std::vector<ContentInfo *> &parents = this->needed_by[id];
		// The entries of one record come in one go, so looking at the last one is enough: needs of
		// 7 and 7 add a single parent.
		if (parents.empty() || parents.back() != &ci) parents.push_back(&ci); // it may name a thing twice
	}
}

void ContentRecords::Unregister(ContentInfo &ci)
{
	this->by_identity.erase(IdentityOf(ci));
	// The number may belong to another record when this one came from `Want`.
	if (this->Find(ci.id) == &ci) this->by_id.erase(ci.id);
	for (const ContentID id : ci.dependencies) {
		std::vector<ContentInfo *> &parents = this->needed_by[id];
		std::erase(parents, &ci);
		if (parents.empty()) this->needed_by.erase(id);
	}
}

void ContentRecords::Renew(ContentInfo &known, ContentInfo ci)
{
	// Being installed holds for one version only. When another version takes over the number, it
	// starts as not installed, whereas a choice is carried over.
	const bool is_installed = known.state == ContentInfo::STATE_PRESENT && IdentityOf(known) == IdentityOf(ci);
	const bool is_chosen = known.IsSelected() && known.state != ContentInfo::STATE_PRESENT;
	if (ci.name.empty()) ci.name = known.name;
	if (ci.state == ContentInfo::STATE_UNSELECTED && (is_installed || is_chosen)) ci.state = known.state;
	// Has to be found out before `ci` is moved from and `known` is overwritten.
	const bool is_as_before = known.id == ci.id && known.state == ci.state && known.dependencies == ci.dependencies;
	// Unregistering needs the old numbers and needs, registering the new ones. The record is
	// overwritten in place, so pointers to it stay good.
	this->Unregister(known);
	known = std::move(ci);
	this->Register(known);
	if (!is_as_before) this->RenewNeeds();
}

const ContentInfo *ContentRecords::Receive(ContentInfo ci)
{
	const auto same_thing = this->by_identity.find(IdentityOf(ci));
	ContentInfo *same_number = this->Find(ci.id); // another version may have taken its place
	ContentInfo *known = same_thing != this->by_identity.end() ? same_thing->second : same_number;
	// The number is taken by a different thing, and `by_id` can lead to only one of them.
	if (same_number != nullptr && same_number != known) return nullptr;

	// The old size is part of the sum already, so this can't fall below zero. A record with 2
	// needs and 3 tags counts 1300; in place of one with none it adds 300.
	const size_t new_size = this->size + SizeOf(ci) - (known != nullptr ? SizeOf(*known) : 0);
	if (new_size > MAX_SIZE || (known == nullptr && ci.file_size == 0)) return nullptr;
	this->size = new_size;

	// A known thing without a file stays listed as unavailable; an unknown one was refused above.
	if (ci.state == ContentInfo::STATE_UNSELECTED && ci.file_size == 0) ci.state = ContentInfo::STATE_UNAVAILABLE;
	if (known != nullptr) {
		this->Renew(*known, std::move(ci));
		return known;
	}
	ContentInfo &added = this->infos.emplace_back(std::move(ci));
	this->Register(added);
	const auto is_selected = [](const ContentInfo *parent) { return parent->IsSelected(); };
	// A chosen parent may have come before what it needs; then the choice is made up for here.
	if (added.state == ContentInfo::STATE_UNSELECTED &&
		std::ranges::any_of(this->ReverseLookupDependency(added), is_selected)) {
		added.state = ContentInfo::STATE_AUTOSELECTED;
	}
	if (added.IsSelected()) this->CheckDependencyState(added);
	return &added;
}

const ContentInfo *ContentRecords::FindVersion(const ContentInfo &ci) const
{
	// The versions of a thing stand side by side, sorted by digest. The search may end at the next
	// thing instead, hence the comparison below.
	const auto found = this->by_identity.lower_bound({ci.type, ci.unique_id, {}});
	if (found == this->by_identity.end()) return nullptr;
	const ContentInfo *version = found->second;
	return version->type == ci.type && version->unique_id == ci.unique_id ? version : nullptr;
}

bool ContentRecords::IsAskedFor(const ContentInfo &ci) const
{
	return this->asked_for.contains(ci.id) || this->FindVersion(ci) != nullptr;
}

void ContentRecords::Want(ContentInfo ci, bool exact)
{
	if (exact ? this->by_identity.contains(IdentityOf(ci)) : this->FindVersion(ci) != nullptr) return;
	ContentInfo &added = this->infos.emplace_back(std::move(ci));
	// Counted here, because `Receive` takes it off again when it renews the record.
	this->size += SizeOf(added);
	// It isn't entered in `by_id`, so `Find` doesn't give it. That comes when `Receive` gets a
	// record of the same identity and renews this one.
	this->by_identity.emplace(IdentityOf(added), &added);
}

void ContentRecords::SetPresent(ContentID id)
{
	// From now on `Unselect` refuses whatever would take this record with it, so what it needs
	// stays chosen.
	if (ContentInfo *ci = this->Find(id)) ci->state = ContentInfo::STATE_PRESENT;
}

std::vector<ContentID> ContentRecords::TakeUnknown() { return std::exchange(this->to_ask_for, {}); }

void ContentRecords::AskAgain()
{
	// Both are emptied before the needs are followed: a number still in `asked_for` would not be
	// listed again.
	this->to_ask_for.clear();
	this->asked_for.clear();
	this->RenewNeeds();
}
