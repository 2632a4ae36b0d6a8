/**
 * What the content server has to offer, and what of it the player has chosen.
 *
 * Things need each other: a script its libraries, a scenario its add-ons. Invariant: whatever something chosen or
 * installed needs is chosen, too, as far as it is known and can be had; and nothing else is but what the player picked.
 */
#pragma once

#include <deque>
#include <map>
#include <tuple>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "network/content_type.h"

class ContentRecords {
public:
	/** In the order in which they came. Each keeps its place in memory until `Clear`. */
	const std::deque<ContentInfo> &Infos() const { return this->infos; }
	/** Null when it isn't known. */
	const ContentInfo *GetContent(ContentID id) const;
	/** Everything that needs it, directly or not, each once; itself comes first. */
	std::vector<const ContentInfo *> ReverseLookupTreeDependency(const ContentInfo &child) const;

	/* Choosing. What is installed, or can't be had, stays as it is. */

	void Select(ContentID id);
	/** What needs it goes with it. What something installed needs stays. */
	void Unselect(ContentID id);
	void ToggleSelectedState(const ContentInfo &ci);
	void SelectAll();
	/** All of which an older version is here. */
	void SelectUpgrade();
	void UnselectAll();

	/* What comes from the server. */

	void Clear();
	/** Adds a record, or renews the one of the same thing; null when it is of no use. */
	const ContentInfo *Receive(ContentInfo ci);
	/** Whether somebody wants to know of it, whatever type it has. */
	bool IsAskedFor(const ContentInfo &ci) const;
	/** Lists a thing that somebody misses and the server may have, unless it is known: without `exact` any version. */
	void Want(ContentInfo ci, bool exact);
	void SetPresent(ContentID id);
	/** Things that are needed, but not known; each is told once. */
	std::vector<ContentID> TakeUnknown();
	/** Those that are still unknown are told again. */
	void AskAgain();

private:
	using Identity = std::tuple<ContentType, uint32_t, Md5Digest>;
	static Identity IdentityOf(const ContentInfo &ci) { return {ci.type, ci.unique_id, ci.md5sum}; }

	ContentInfo *Find(ContentID id) const;
	/** The same thing in any version; null when there is none. */
	const ContentInfo *FindVersion(const ContentInfo &ci) const;
	/** Its direct parents. */
	const std::vector<ContentInfo *> &ReverseLookupDependency(const ContentInfo &child) const;
	void Register(ContentInfo &ci);
	void Unregister(ContentInfo &ci);
	void Renew(ContentInfo &known, ContentInfo ci);

	/** Chooses what it needs, and what that needs in turn. */
	void CheckDependencyState(const ContentInfo &ci);
	/** Finds out anew what is chosen because something needs it. */
	void RenewNeeds();

	std::deque<ContentInfo> infos;
	size_t size = 0; ///< in bytes, about
	std::map<Identity, ContentInfo *> by_identity;
	std::unordered_map<ContentID, ContentInfo *> by_id;
	std::unordered_map<ContentID, std::vector<ContentInfo *>> needed_by;
	std::unordered_set<ContentID> asked_for; ///< of the unknown ones
	std::vector<ContentID> to_ask_for;
};
