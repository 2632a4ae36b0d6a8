/**
 * Signs that scripts put up, and with them how every action runs: checks, refusals, test mode, waiting.
 */
#include "company/sign.h"

#include <optional>

#include "command/rename.h"
#include "grid/tile_map.h"
#include "support/company_world.h"
#include "support/script_line.h"
#include "support/slow_network.h"

namespace {

// The longest name that is accepted; one more letter is refused.
const std::string LETTERS_30(30, 'x');
const std::string LETTERS_31(31, 'x');

// Runs script lines for one company while `other` plays the rival. The tests check what a line
// answers, and in part also the signs themselves, since in test mode an answer of success doesn't
// mean that anything has changed.
class ScriptSigns : public CompanyAndRival {
protected:
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		this->script.emplace(this->company->index);
	}

	/** The answer and the error. */
	std::string Run(const std::string &line)
	{
		// A line that breaks off has no useful answer, so its message stands alone. Otherwise
		// answer and error are joined, as in "0 ERR_NONE".
		const ScriptOutcome outcome = this->script->Run(line);
		return outcome.mistake.empty() ? outcome.answer + ' ' + outcome.error : outcome.mistake;
	}

	// Filled in SetUp, because the company's index is not known before the base class has made the
	// company.
	std::optional<ScriptLine> script;
};

TEST_F(ScriptSigns, ArePutUpReadChangedAndTakenAway)
{
	EXPECT_EQ(Run("AISign.BuildSign(70, \"first\")"), "0 ERR_NONE");
	// The <- keeps the number in a slot that later lines can use; a local would be gone after this
	// one.
	EXPECT_EQ(Run("sign <- AISign.BuildSign(71, \"here\"); return sign"), "1 ERR_NONE");
	EXPECT_EQ(Sign::Get(1)->name, "here");
	EXPECT_EQ(Sign::Get(1)->owner, this->company->index);
	EXPECT_EQ(Run("AISign.GetLocation(sign) + AISign.GetName(sign)"), "71here ERR_NONE");
	EXPECT_EQ(Run("AISign.SetName(sign, " + std::string("\"") + LETTERS_30 + "\")"), "true ERR_NONE");
	EXPECT_EQ(Run("AISign.GetName(sign)"), LETTERS_30 + " ERR_NONE");
	EXPECT_EQ(Run("AISign.RemoveSign(sign)"), "true ERR_NONE");
	EXPECT_EQ(Run("AISign.IsValidSign(sign)"), "false ERR_NONE");
	EXPECT_EQ(Run("AISign.GetName(sign)"), "null ERR_NONE");
}

TEST_F(ScriptSigns, AreRefusedForAReason)
{
	// This gets number 0 and the rival's sign number 1, which the cases below rely on.
	Run("AISign.BuildSign(70, \"mine\")");
	Sign::Create(this->other->index)->name = "theirs";
	MakeVoid(63);
	// The sign of another company is treated as if it didn't exist: changing it fails as a
	// precondition, and its location is -1 without an error.
	const std::pair<std::string, const char *> cases[] = {
		{"AISign.BuildSign(70, \"" + LETTERS_31 + "\")", "65535 ERR_PRECONDITION_STRING_TOO_LONG"},
		{"AISign.BuildSign(70, \"\")", "65535 ERR_PRECONDITION_FAILED"},
		{"AISign.BuildSign(70, null)", "65535 ERR_PRECONDITION_FAILED"},
		{"AISign.BuildSign(63, \"on the border\")", "65535 ERR_PRECONDITION_FAILED"},
		{"AISign.BuildSign(-1, \"nowhere\")", "65535 ERR_PRECONDITION_FAILED"},
		{"AISign.SetName(0, null)", "false ERR_PRECONDITION_FAILED"},
		{"AISign.SetName(1, \"stolen\")", "false ERR_PRECONDITION_FAILED"},
		{"AISign.RemoveSign(1)", "false ERR_PRECONDITION_FAILED"},
		{"AISign.GetLocation(1)", "-1 ERR_NONE"},
	};
	for (const auto &[line, expected] : cases) EXPECT_EQ(Run(line), expected) << line;

	while (Sign::CanAllocateItem()) Sign::Create();
	// This comes last, as the signs stay full from here on.
	EXPECT_EQ(Run("AISign.BuildSign(70, \"one more\")"), "65535 ERR_SIGN_TOO_MANY_SIGNS");
}

TEST_F(ScriptSigns, StayAwayInTestMode)
{
	// The mode lasts as long as its object, and the slot keeps it for the next lines. The answer
	// is the number that the sign would get.
	EXPECT_EQ(Run("mode <- AITestMode(); return AISign.BuildSign(70, \"perhaps\")"), "0 ERR_NONE");
	// The inner mode builds for real until exec is cleared. The removal then runs in test mode
	// again and succeeds without touching the sign.
	EXPECT_EQ(Run("local exec = AIExecMode(); AISign.BuildSign(70, \"now\"); exec = null; return "
				  "AISign.RemoveSign(0)"),
		"true ERR_NONE");
	EXPECT_TRUE(Sign::IsValidID(0)) << "the test mode counts again";
	EXPECT_EQ(Run("mode <- null; return AISign.RemoveSign(0)"), "true ERR_NONE");
	EXPECT_FALSE(Sign::IsValidID(0));
	// Modes must end in the reverse order of their making, but here the outer one goes first.
	EXPECT_EQ(Run("outer <- AITestMode(); inner <- AITestMode(); outer <- null; return 1"),
		"AITestmode object was removed while it was not the latest AI*Mode object created.");
}

TEST_F(ScriptSigns, ComeLaterOverANetwork)
{
	const SlowNetwork network(5);
	// The script has to wait for each command in turn. The last element is 1, so the first sign
	// had taken 0 by then.
	EXPECT_EQ(Run("[AISign.BuildSign(70, \"a\"), AISign.BuildSign(71, \"b\")].top()"), "1 ERR_NONE");

	/* Somebody else takes the last place while the command is on its way. */
	while (Sign::CanAllocateItem()) Sign::Create();
	// One place is free when the script gives its command, so the refusal can't come before the
	// command is carried out.
	Sign::Get(0)->Destroy();
	_current_company = this->other->index;
	// Sent before the script's own command, it arrives first and takes that place.
	DoCommandP(72, NewName{.name = "first"}, CMD_PLACE_SIGN);
	EXPECT_EQ(Run("AISign.BuildSign(70, \"late\")"), "65535 ERR_SIGN_TOO_MANY_SIGNS");
}

TEST_F(ScriptSigns, AreForTheScriptAloneToPutUp)
{
	constexpr const char *REFUSED = "You are not allowed to execute any DoCommand (even indirect) in your constructor, "
									"Save(), Load(), and any valuator.";
	// The comparison is called from within sort, where a command is refused even though the script
	// may otherwise give some.
	EXPECT_EQ(Run("[1, 2].sort(function(a, b) { return AISign.BuildSign(70, \"sorted\"); })"), REFUSED);
	this->script->storage.allow_do_command = false;
	EXPECT_EQ(Run("AISign.BuildSign(70, \"forbidden\")"), REFUSED);
}

} // namespace
