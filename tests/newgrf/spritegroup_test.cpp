/** How answers are found in the graphs that add-ons bring. */
#include <gtest/gtest.h>

#include "cargo/cargotype.h"
#include "newgrf/callbacks.h"
#include "newgrf/spritegroup.h"

namespace {

// Builds small graphs of groups and checks which answers get through and where the walk gives up.
// Fork walks two groups one after the other, so rows of it can be deep, or grow twofold with each
// level when both lead to the same group. Variables have no value in this Resolver, so the results
// depend on the graph and the callback mask alone.
struct Resolver final : ResolverObject {
	Resolver() : ResolverObject(nullptr) {}
	std::optional<uint32_t> GetVariable(uint8_t, uint8_t) const override { return {}; }
};

/** Asks one group, and goes on to another one. */
struct Fork final : SpriteGroup {
	const SpriteGroup *asked = nullptr;
	const SpriteGroup *next = nullptr;

	Fork() : SpriteGroup(SGT_REAL) {}
	const SpriteGroup *Resolve(ResolverObject &object) const override
	{
		// The result is dropped; this walk only costs effort.
		object.Walk(this->asked);
		return object.Walk(this->next);
	}
};

/** The answer behind some groups in a row, each of which asks `asked`. */
std::optional<uint16_t> AskBehind(int groups, bool doubles)
{
	const SpriteGroup *root = SpriteGroup::Create<CallbackResultSpriteGroup>(0x1234);
	for (int i = 0; i < groups; i++) {
		Fork *fork = SpriteGroup::Create<Fork>();
		fork->next = root;
		if (doubles) fork->asked = root;
		root = fork;
	}
	FromAddon<> addon;
	addon.callback_mask = CBID_CARGO_PROFIT_CALC.mask;
	return Resolver().Ask(addon, root, CBID_CARGO_PROFIT_CALC, 0, 0);
}

} // namespace

TEST(SpriteGroups, AnswerWhatTheirThingWantsToHear)
{
	const SpriteGroup *root = SpriteGroup::Create<CallbackResultSpriteGroup>(0x1234);
	FromAddon<> addon;
	addon.callback_mask = CBID_VEHICLE_LOAD_AMOUNT.mask;
	EXPECT_EQ(Resolver().Ask(addon, root, CBID_VEHICLE_LOAD_AMOUNT, 0, 0), 0x34) << "only a byte counts";
	EXPECT_EQ(Resolver().Ask(addon, root, CBID_VEHICLE_32DAY, 0, 0), 0x1234);
	EXPECT_EQ(Resolver().Ask(addon, root, CBID_VEHICLE_LENGTH, 0, 0), std::nullopt);
	EXPECT_EQ(Resolver().Ask(addon, nullptr, CBID_VEHICLE_32DAY, 0, 0), std::nullopt);
}

TEST(SpriteGroups, ThatLeadTooFarHaveNoAnswer)
{
	// With the result at the end, 999 forks make a path of 1000 groups, and one more is too many.
	EXPECT_EQ(AskBehind(999, false), 0x1234);
	EXPECT_EQ(AskBehind(1000, false), std::nullopt);
	// Ten doubled forks take 2047 visits and still answer, so it isn't visits that are held to
	// 1000.
	EXPECT_EQ(AskBehind(10, true), 0x1234);
	EXPECT_EQ(AskBehind(40, true), std::nullopt) << "a million million groups";

	/* Each of 2^9 groups reads 250 times the same. */
	DeterministicSpriteGroup *reader = SpriteGroup::Create<DeterministicSpriteGroup>();
	reader->adjusts.resize(250, {.variable = 0x0C});
	const SpriteGroup *root = reader;
	for (int i = 0; i < 9; i++) {
		Fork *fork = SpriteGroup::Create<Fork>();
		fork->asked = fork->next = root;
		root = fork;
	}
	// 512 * 250 = 128000 reads are too many, while one level down 64000 are not.
	EXPECT_EQ(Resolver().Walk(root), nullptr);
	EXPECT_NE(Resolver().Walk(static_cast<const Fork *>(root)->next), nullptr);

	Fork *ring = SpriteGroup::Create<Fork>();
	ring->next = ring;
	EXPECT_EQ(Resolver().Walk(ring), nullptr);
}
