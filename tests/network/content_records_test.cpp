/** Choosing things that need each other. */
#include "network/content_records.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

namespace {

using State = ContentInfo::State;

// The size is 1 because a record without a size is refused, as a test below shows. The unique id
// equals the id, so two things are only taken for the same one when a test wants it.
ContentInfo Thing(ContentID id, std::vector<ContentID> needs = {}, State state = ContentInfo::STATE_UNSELECTED)
{
	return {.type = CONTENT_NEWGRF,
		.id = id,
		.file_size = 1,
		.unique_id = id,
		.dependencies = std::move(needs),
		.state = state};
}

std::string States(const ContentRecords &records)
{
	std::string states;
	// One letter for each record, in the order of the list: unselected, selected, selected for
	// another one, present, unavailable. The letters follow the order of the states' numbers, so a
	// change there needs one here.
	for (const ContentInfo &ci : records.Infos()) states += "-+apx"[ci.state];
	return states;
}

/** All that needs a thing, or is needed by one, through what is selected. */
std::set<ContentID> Reach(const ContentRecords &records, std::set<ContentID> reached, bool up)
{
	// Goes over all records until a round adds nothing. The set only grows and there are finitely
	// many ids, so this ends in circles too.
	for (size_t before = 0; before != reached.size();) {
		before = reached.size();
		for (const ContentInfo &ci : records.Infos()) {
			// What isn't selected passes no need on, neither up nor down.
			if (!ci.IsSelected()) continue;
			for (const ContentID needed : ci.dependencies) {
				if (up && reached.contains(needed)) reached.insert(ci.id);
				if (!up && reached.contains(ci.id)) reached.insert(needed);
			}
		}
	}
	return reached;
}

// Checks the rule of all choices: selected is what the player picked or has installed and what
// these need, directly or through others, and nothing else.
void ExpectGoodChoice(const ContentRecords &records)
{
	std::set<ContentID> picked;
	for (const ContentInfo &ci : records.Infos()) {
		// Things that were selected for others are left out, as they have to be justified by a
		// pick. Two that only need each other would otherwise keep each other selected for ever.
		if (ci.state == ContentInfo::STATE_SELECTED || ci.state == ContentInfo::STATE_PRESENT) picked.insert(ci.id);
	}
	const std::set<ContentID> wanted = Reach(records, picked, false);
	for (const ContentInfo &ci : records.Infos()) {
		if (ci.state == ContentInfo::STATE_UNAVAILABLE) continue;
		ASSERT_EQ(ci.IsSelected(), wanted.contains(ci.id)) << ci.id << " of " << States(records);
	}
}

} // namespace

TEST(ContentChoice, BringsWhatIsNeeded)
{
	ContentRecords records;
	records.Receive(Thing(1, {2}));
	records.Receive(Thing(2, {4}));
	records.Receive(Thing(3, {2}));
	// 1 needs 2, and 2 needs 4, which nobody has told of yet. So 2 is selected along with 1, and 4
	// is reported as unknown, but only once, even when 3 asks for 2 as well.
	records.Select(1);
	EXPECT_EQ(States(records), "+a-");
	EXPECT_EQ(records.TakeUnknown(), std::vector<ContentID>{4});
	records.Select(3);
	EXPECT_EQ(records.TakeUnknown(), std::vector<ContentID>{}) << "it was asked for";
	records.Receive(Thing(4));
	// The new record is selected as soon as it arrives, since 2 was waiting for it.
	EXPECT_EQ(States(records), "+a+a");

	records.Unselect(1);
	EXPECT_EQ(States(records), "-a+a") << "the other one needs it still";
	// Giving up a thing that others need gives up those others: 2 needs 4, 3 needs 2, and all go.
	records.Unselect(4);
	EXPECT_EQ(States(records), "----") << "nothing works without it";
	records.SelectAll();
	records.UnselectAll();
	EXPECT_EQ(States(records), "----");
}

TEST(ContentChoice, LeavesWhatIsInstalled)
{
	ContentRecords records;
	records.Receive(Thing(1, {2}, ContentInfo::STATE_PRESENT));
	records.Receive(Thing(2));
	// What is installed counts as a pick that can't be taken back, so 2, which it needs, can't be
	// given up either.
	EXPECT_EQ(States(records), "pa");
	for (const ContentID id : {1, 2}) records.Unselect(id);
	records.UnselectAll();
	EXPECT_EQ(States(records), "pa");
}

TEST(ContentChoice, SurvivesNewRecords)
{
	ContentRecords records;
	ContentInfo missing = Thing(0);
	missing.unique_id = 7;
	missing.state = ContentInfo::STATE_UNAVAILABLE;
	missing.name = "Missing";
	missing.file_size = 0;
	// A thing known only by its unique id 7, as something that is missing. It has no id of the
	// server yet.
	records.Want(missing, true);
	EXPECT_EQ(States(records), "x");

	ContentInfo found = Thing(7);
	// Has the same unique id, so it replaces the missing one instead of standing beside it.
	records.Receive(found);
	EXPECT_EQ(States(records), "-");
	records.Select(7);
	found.version = "2";
	const ContentInfo *renewed = records.Receive(found);
	// The record is renewed where it lies. Pointers to it stay good, and so does the player's
	// choice.
	EXPECT_EQ(renewed, &records.Infos().front());
	EXPECT_EQ(renewed->name, "Missing") << "a name stays when the server tells none";
	EXPECT_EQ(renewed->version, "2");
	EXPECT_EQ(States(records), "+");

	ContentInfo empty = Thing(8);
	empty.file_size = 0;
	EXPECT_EQ(records.Receive(empty), nullptr);
	ContentInfo next_version = found;
	// The same id with another checksum is a new version, which takes over the place of the old
	// one.
	next_version.md5sum = {1};
	EXPECT_EQ(records.Receive(next_version), renewed) << "it has taken the other one's place";
	EXPECT_EQ(records.Infos().size(), 1u);
}

TEST(ContentChoice, IsAmongNoMoreThanTheHandheldHolds)
{
	ContentRecords records;
	for (ContentID id = 0; id < 5000; id++) records.Receive(Thing(id));
	EXPECT_EQ(records.Infos().size(), 5000u);
	// Taken as they are, these would be 20,000 * 255 = 5,100,000 needs, all of them of a thing for
	// itself. Less than a tenth of that may be kept.
	for (ContentID id = 0; id < 20'000; id++) records.Receive(Thing(id, std::vector<ContentID>(255, id)));
	size_t needs = 0;
	for (const ContentInfo &ci : records.Infos()) needs += ci.dependencies.size();
	EXPECT_LT(needs, 500'000u);
}

TEST(ContentChoice, EndsInCircles)
{
	// A fixed seed, so each run plays the same games and a failure can be repeated.
	std::mt19937 dice(1);
	const auto roll = [&dice](uint32_t sides) { return static_cast<ContentID>(dice() % sides); };
	for (int game = 0; game < 100; game++) {
		const ContentID count = 2 + roll(30);
		ContentRecords records;
		for (int turn = 0; turn < 200; turn++) {
			const ContentID id = roll(count);
			const ContentInfo *known = records.GetContent(id);
			if (known == nullptr || roll(10) == 0) {
				ContentInfo thing = Thing(id);
				// Up to three needs among all ids of the game, so a thing may need itself, one
				// that needs it in turn, or one that has no record yet.
				for (ContentID i = roll(4); i > 0; i--) thing.dependencies.push_back(roll(count));
				if (roll(10) == 0) thing.state = ContentInfo::STATE_PRESENT;
				records.Receive(thing);
			} else if (known->IsSelected()) {
				// Has to be found before Unselect, since Reach only follows what is selected.
				const std::set<ContentID> parents = Reach(records, {id}, true);
				// Everything that needs this thing is given up with it, unless one of them, or the
				// thing itself, is installed. Then it must stay.
				const bool is_needed = std::ranges::any_of(parents,
					[&](ContentID parent) { return records.GetContent(parent)->state == ContentInfo::STATE_PRESENT; });
				records.Unselect(id);
				ASSERT_EQ(known->IsSelected(), is_needed) << id << " of " << States(records);
			} else {
				records.ToggleSelectedState(*known);
				ASSERT_TRUE(known->IsSelected());
			}
			// The rule has to hold after each single turn and not just at the end of a game.
			ExpectGoodChoice(records);
		}
	}
}
