/**
 * What actions cost, done or only tried. They clear land here, which always has a price.
 */
#include "ai/script_convert.h"
#include "grid/tile_map.h"
#include "support/company_world.h"
#include "support/script_line.h"

namespace {

// Clears land from a script in test mode, then for real, then under two nested accountings, and
// compares costs, turns and the company's money. Land isn't part of the script interface: the test
// adds it to the engine, and its Clear only passes a command on.
class Land : public AIObject {
public:
	static bool Clear(TileIndex tile) { return DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR); }
};

constexpr ScriptMember LAND[] = {METHOD(Land, Clear)};
constexpr ScriptClass LAND_CLASS{"Land", LAND};

class ScriptModes : public CompanyAndRival {};

TEST_F(ScriptModes, TellWhatActionsCostOrWouldCost)
{
	ScriptLine script(this->company->index);
	script.engine.AddClass(LAND_CLASS);
	const Money before = this->company->money;

	// The global `mode` keeps the test mode alive after this line has run; setting it to null in
	// the next one ends it.
	const ScriptOutcome tried = script.Run("mode <- AITestMode(); return Land.Clear(70)");
	EXPECT_EQ(tried.answer, "true");
	EXPECT_GT(tried.cost, 0);
	EXPECT_EQ(tried.turns, 0);
	EXPECT_EQ(this->company->money, before);

	const ScriptOutcome done = script.Run("mode <- null; return Land.Clear(70)");
	EXPECT_EQ(done.answer, "true");
	EXPECT_EQ(done.cost, tried.cost);
	EXPECT_EQ(done.turns, 1);
	EXPECT_EQ(this->company->money, before - done.cost);

	/* What an inner accounting counts, the outer one doesn't. */
	const std::string price = std::to_string(static_cast<int64_t>(done.cost));
	// Other tiles than 70, which is already cleared. At a price of 600 the answer would be "1200
	// 600".
	EXPECT_EQ(script
				  .Run("local outer = AIAccounting(); Land.Clear(71);"
					   "local inner = AIAccounting(); Land.Clear(72); Land.Clear(73); local costs = inner.GetCosts();"
					   "inner = null; return costs + \" \" + outer.GetCosts()")
				  .answer,
		std::to_string(2 * static_cast<int64_t>(done.cost)) + ' ' + price);
}

} // namespace
