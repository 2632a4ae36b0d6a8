/**
 * What the content server has to offer, and what of it the player has chosen.
 *
 * Things need each other: a script its libraries, a scenario its add-ons. Invariant: of all that is chosen or
 * installed, whatever it needs is chosen, too, as far as it is known and can be had; and nothing else is chosen but
 * what the player picked himself.
 */
#pragma once

#include <deque>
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

private:
	std::deque<ContentInfo> infos;
};
