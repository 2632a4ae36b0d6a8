/** Companies tell by rules what replaces old engines. */
#include "support/company_world.h"
#include "vehicle/autoreplace.h"
#include "vehicle/group.h"

namespace {

using ReplacementRules = CompanyAndRival;

TEST_F(ReplacementRules, HoldForAGroupOrForAll)
{
	const GroupID plain = Group::Create(this->company->index)->index;
	Group *protected_group = Group::Create(this->company->index);
	protected_group->replace_protection = true;
	const GroupID guarded = protected_group->index;
	// No group has this number. A lookup for it must find nothing and not fall back to the rule
	// for all groups.
	const GroupID gone = 77;

	EngineRenewList &rules = this->company->engine_renewals;
	const auto add = [&](EngineID from, EngineID to, GroupID group) {
		EXPECT_TRUE(AddEngineReplacement(&rules, from, to, group, DCF_NONE).Succeeded());
		EXPECT_TRUE(AddEngineReplacement(&rules, from, to, group, DCF_EXECUTE).Succeeded());
	};
	add(1, 10, ALL_GROUP);
	add(2, 20, guarded);
	add(2, 21, plain);
	add(3, 30, DEFAULT_GROUP);
	add(2, 22, plain); // instead of 21
	// Five calls leave four rules: the second rule for engine 2 in the plain group overwrites the
	// first one's target instead of joining it.
	EXPECT_EQ(EngineRenew::GetNumItems(), 4u);

	// A group's own rule counts first and holds even under protection (2 in guarded gives 20).
	// Otherwise the rule for all groups applies, unless the group is protected (1 in guarded gives
	// nothing). A rule for the default group is no fallback for others, as 3 in plain shows.
	const struct {
		EngineID engine;
		GroupID group;
		EngineID replacement;
	} cases[] = {
		{1, ALL_GROUP, 10},
		{1, DEFAULT_GROUP, 10},
		{1, plain, 10},
		{1, guarded, INVALID_ENGINE},
		{1, gone, INVALID_ENGINE},
		{2, guarded, 20},
		{2, plain, 22},
		{2, DEFAULT_GROUP, INVALID_ENGINE},
		{3, DEFAULT_GROUP, 30},
		{3, plain, INVALID_ENGINE},
	};
	for (const auto &c : cases) {
		EXPECT_EQ(EngineReplacement(rules, c.engine, c.group), c.replacement) << c.engine << " in " << c.group;
	}

	// Removal needs a rule for exactly this group; those of the two other groups don't count.
	EXPECT_TRUE(RemoveEngineReplacement(&rules, 2, DEFAULT_GROUP, DCF_EXECUTE).Failed());
	EXPECT_TRUE(RemoveEngineReplacement(&rules, 2, guarded, DCF_NONE).Succeeded());
	// The removal before was only a test, so the rule must still answer.
	EXPECT_EQ(EngineReplacement(rules, 2, guarded), 20);
	EXPECT_TRUE(RemoveEngineReplacement(&rules, 2, guarded, DCF_EXECUTE).Succeeded());
	EXPECT_EQ(EngineReplacement(rules, 2, guarded), INVALID_ENGINE);
	EXPECT_EQ(EngineReplacement(rules, 1, plain), 10);

	RemoveAllEngineReplacement(&rules);
	EXPECT_EQ(rules, nullptr);
	EXPECT_EQ(EngineRenew::GetNumItems(), 0u);
}

} // namespace
