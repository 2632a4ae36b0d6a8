/**
 * What scripts remember when a game is saved and loaded, and what becomes of their commands on a network.
 */
#include "ai/ai_config.h"
#include "ai/ai_instance.h"
#include "ai/script_data.h"
#include "base/date_func.h"
#include "company/company_commands.h"
#include "company/sign.h"
#include "program/calendar.h"
#include "saveload/chunks.h"
#include "saveload/saveload_func.h"
#include "support/company_world.h"
#include "support/generated_world.h"
#include "support/installed_scripts.h"
#include "support/slow_network.h"
#include "town/town.h"

namespace {

/** Counts the months in nested tables, and takes from loaded data only what looks right. */
constexpr const char *COUNTS_MONTHS = R"(
	years = null;
	total = 0;
	constructor() { this.years = {}; }
	function Save() { return {years = this.years, total = this.total}; }
	function Load(version, data)
	{
		if ("total" in data && typeof data.total == "integer") this.total = data.total;
		if (!("years" in data) || typeof data.years != "table") return;
		foreach (year, months in data.years) if (typeof months == "array") this.years[year] <- months;
	}
	function Start()
	{
		while (true) {
			local date = AIDate.GetCurrentDate();
			local year = "in " + AIDate.GetYear(date);
			if (!(year in this.years)) this.years[year] <- [];
			if (this.years[year].len() < AIDate.GetMonth(date)) {
				this.years[year].append({month = AIDate.GetMonth(date), number = this.total++});
				local told = "";
				foreach (name, months in this.years) foreach (m in months) told += " " + m.month + "/" + m.number;
				AILog.Info(told);
			}
			Sleep(3);
		}
	}
)";

// Plays games with the script Months, which tells after each new month all months counted so far.
// Its text therefore shows whether the saved tables came back whole, and a test can compare a year
// with loads in between to one without.
class SavedScripts : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		this->scripts.Add("Months", COUNTS_MONTHS);
		// This changes the settings for new games, so it has to come before StartGame.
		_settings_newgame.difficulty.competitor_speed = 4;
		this->StartGame();
	}

	// Also called in the middle of a test, to play a second game from the same beginning.
	void StartGame()
	{
		Generate(GW_EMPTY);
		Town::Create(TileXY(20, 20));
		// The slot must name its script before the company is founded, as the new company starts
		// with what is configured there.
		AIConfig::GetConfig(COMPANY_FIRST, SETTING_SOURCE_GAME).ChangeAI("Months");
		DoStartupNewCompany(true);
	}

	/** What the script says in a year, which is saved and loaded so many times. */
	std::string PlayYear(int saves)
	{
		const std::string file = this->scripts.path + "game.sav";
		std::string told;
		// Adds the whole log, so it must be called once for each stretch between loads. The
		// storage is looked up anew each time, and no pointer to it is kept across a load.
		const auto listen = [&told] {
			for (const AILogLine &line : AIStorage::Find(COMPANY_FIRST)->log) {
				if (line.type == AILogType::INFO) told += line.text + '\n';
			}
		};
		constexpr int TICKS = DAYS_IN_YEAR * DAY_TICKS;
		// Counting from 1 puts the first save after a full interval and not at the very start.
		for (int tick = 1; tick <= TICKS; tick++) {
			IncreaseDate();
			AI::GameLoop();
			// Testing for zero saves first avoids a division by zero. The interval is rounded
			// down, so a count that doesn't divide the year may give more saves than asked: 10
			// ticks and 4 saves would make an interval of 2 and thus 5 saves.
			if (saves == 0 || tick % (TICKS / saves) != 0) continue;
			// The log has to be read before the load, which puts another game in place of this
			// one.
			listen();
			// EXPECT is needed here, since ASSERT works only in functions that return nothing.
			EXPECT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
			EXPECT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK);
		}
		listen();
		return told;
	}

	InstalledScripts scripts;
};

TEST_F(SavedScripts, CountOnAfterEachLoad)
{
	const std::string in_one_piece = PlayYear(0);
	// Numbers start at 0, so month 11 has number 10 and month 12 has 11. Without this check, two
	// empty texts would also pass as equal below.
	EXPECT_NE(in_one_piece.find("11/10 12/11\n"), std::string::npos) << in_one_piece;
	StartGame();
	EXPECT_EQ(PlayYear(10), in_one_piece);
}

TEST_F(SavedScripts, StartWithAnyData)
{
	// A year of play fills the nested tables, so that there is varied data to damage.
	PlayYear(0);
	const std::vector<uint8_t> data = GetScriptData(COMPANY_FIRST);
	EXPECT_GT(data.size(), 100u);
	for (size_t i = 0; i < data.size(); i++) {
		// These flip the lowest bit, the highest bit and all bits: a byte 0x05 becomes 0x04, 0x85
		// and 0xFA.
		for (const uint8_t change : {0x01, 0x80, 0xFF}) {
			std::vector<uint8_t> damaged = data;
			damaged[i] ^= change;
			// A new start for each change keeps earlier damage out of this round.
			AIInstance *script = AI::StartNew(COMPANY_FIRST, false);
			script->Load(1, damaged);
			// Read before the script has had its turn. Whether the first byte is zero must survive
			// the loading, also when the damage itself made it zero.
			EXPECT_EQ(GetScriptData(COMPANY_FIRST)[0] != 0, damaged[0] != 0);
			script->GameLoop();
			EXPECT_FALSE(script->HasDied()) << "byte " << i;
		}
	}
}

TEST_F(SavedScripts, GetBackWhatLiesDeepest)
{
	// Save wraps an empty table 24 times, which makes 25 levels. Load starts at 1 and adds one for
	// each "t" it finds, so 24 steps lead to 25.
	this->scripts.Add("Deep", R"(
		depth = 1;
		function Save() { local t = {}; for (local i = 1; i < 25; i++) t = {t = t}; return t }
		function Load(version, data) { for (; "t" in data; data = data.t) this.depth++ }
		function Start() { AILog.Info("levels: " + this.depth); while (true) Sleep(1) }
	)");
	// The script was added after the game had started, so the list of scripts has to be read again
	// before the name can be configured.
	AI::Rescan();
	AIConfig::GetConfig(COMPANY_FIRST, SETTING_SOURCE_GAME).ChangeAI("Deep");
	AI::StartNew(COMPANY_FIRST, false)->GameLoop();
	const std::vector<uint8_t> data = GetScriptData(COMPANY_FIRST);
	AIInstance *script = AI::StartNew(COMPANY_FIRST, false);
	script->Load(1, data);
	script->GameLoop();
	EXPECT_EQ(AIStorage::Find(COMPANY_FIRST)->log.back().text, "levels: 25");
}

class ScriptsOnANetwork : public CompanyAndRival {
protected:
	InstalledScripts scripts;
};

TEST_F(ScriptsOnANetwork, HearOfALateRefusalAndMayGoMeanwhile)
{
	// The loop has no Sleep: on a network, BuildSign itself makes the script wait.
	this->scripts.Add("Signs", "function Start() { while (true) AILog.Info(AISign.BuildSign(70, \"a\") + \" \" + "
							   "AIError.GetLastErrorString()) }");
	AI::Initialize();
	_settings_game.difficulty.competitor_speed = 4;
	const CompanyID company = this->other->index;
	this->other->is_ai = true;
	AIConfig::GetConfig(company).ChangeAI("Signs");
	AI::StartNew(company, false);

	const SlowNetwork network(5);
	// Three steps are fewer than the delay of 5, so the first command is still on its way.
	SlowNetwork::Run(3);
	// The test would prove nothing if no command were under way, so it stops here in that case.
	ASSERT_TRUE(AIStorage::Find(company)->awaited);
	while (Sign::CanAllocateItem()) Sign::Create();
	SlowNetwork::Run(10);
	EXPECT_EQ(AIStorage::Find(company)->log.back().text, "65535 ERR_SIGN_TOO_MANY_SIGNS");
	// Two free places let signs be built again, so that the commands below aren't all refused.
	Sign::Get(0)->Destroy();
	Sign::Get(1)->Destroy();

	/* It is closed and founded again while a command is on its way. */
	for (int i = 0; i < 10; i++) {
		// The growing pause from 0 to 9 steps moves the closing to different moments of a
		// command's journey. The new company has the same number, so a late answer to the old
		// script could reach the new one.
		SlowNetwork::Run(i);
		DoCommandP(0, CompanyControl{CCM_DELETE, company}, CMD_COMPANY_CTRL);
		DoCommandP(0, CompanyControl{CCM_FOUND_FOR_AI, company}, CMD_COMPANY_CTRL);
	}
	SlowNetwork::Run(20);
	EXPECT_FALSE(AI::GetInstance(company)->HasDied());
}

} // namespace
