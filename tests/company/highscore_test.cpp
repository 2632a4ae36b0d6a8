/** High scores find their place, and their file survives damage. */
#include "company/highscore.h"

#include <filesystem>
#include <fstream>

#include "base/string_func.h"
#include "catalogue/texts/league.h"
#include "company/cheat.h"
#include "files/fileio.h"
#include "settings/game_settings.h"
#include "support/company_world.h"
#include "text/control_codes.h"
#include "text/strings_func.h"

// Saves scores of newly founded companies and reads tables back from a file in the temporary
// directory. SetUp empties that file and loads it, so each test begins with an empty table. Write
// replaces the bytes of the file and loads them at once, which lets the tests feed in damaged
// data.
class HighScores : public CompanyWorld {
protected:
	void SetUp() override
	{
		CompanyWorld::SetUp();
		_highscore_file = testing::TempDir() + "hs.dat";
		this->Write("");
	}
	/** Starts with the tables of a file. */
	static void Write(const std::string &bytes)
	{
		// The stream is a temporary that closes at the end of this statement, so the bytes are in
		// the file before it is loaded.
		std::ofstream(_highscore_file, std::ios::binary) << bytes;
		LoadFromHighScore();
	}

	static Company *Found(int score)
	{
		Company *c = DoStartupNewCompany(false);
		c->history[0].performance = score;
		return c;
	}
};

TEST_F(HighScores, AreKept)
{
	const uint8_t level = _settings_game.difficulty.diff_level;
	EXPECT_EQ(SaveHighScoreValue(Found(500)), 0);
	EXPECT_EQ(SaveHighScoreValue(Found(400)), 1);
	// An equal score goes in front of the older one, which moves down to second place.
	EXPECT_EQ(SaveHighScoreValue(Found(500)), 0);
	// Reading again shows that the scores were written to the file, not just to the table.
	LoadFromHighScore();

	const HighScore &second = _highscore_table[level][1];
	EXPECT_EQ(second.score, 500);
	EXPECT_EQ(second.title, TXT_LEAGUE_FINAL_TITLE_3);
	const StringParameter names[] = {0, 0};
	EXPECT_EQ(second.company, GetStringWithArgs(TXT_LEAGUE_HIGHSCORE_NAME, names));

	_cheats.money.been_used = true;
	EXPECT_EQ(SaveHighScoreValue(Found(1000)), -1);
	_local_company = static_cast<CompanyID>(1);
	// The companies rank 1000, 500, 500, 400, so company 1 with its 400 gets place 3, counted from
	// 0. The cheat doesn't matter here.
	EXPECT_EQ(SaveHighScoreValueNetwork(), 3);
}

TEST_F(HighScores, ReadWhatIsGoodInAFile)
{
	std::string large;
	Utf8Append(large, SCC_LARGEFONT);
	const std::string name = large + "A" + large;
	// An entry is a length byte, the name, the score with its low byte first (01 02 is 0x201) and
	// two more bytes. The control code is kept at the start of the name, but becomes a question
	// mark further on.
	const std::string good = static_cast<char>(name.size()) + name + "\x01\x02  ";
	this->Write(good + "\x65" + std::string(0x65, 'x') + "\x01\x02  ");
	EXPECT_EQ(_highscore_table[0][0].company, large + "A?");
	EXPECT_EQ(_highscore_table[0][0].score, 0x201);
	EXPECT_TRUE(_highscore_table[0][1].company.empty());

	// The second entry breaks off after five bytes; it stays empty and the whole one before it is
	// kept.
	this->Write(good + good.substr(0, 5));
	EXPECT_EQ(_highscore_table[0][0].score, 0x201);
	EXPECT_EQ(_highscore_table[0][1].score, 0);

	this->Write(good + std::string(5'000, '\0')); // more than all entries take
	EXPECT_EQ(_highscore_table[0][0].score, 0x201);
}

/** Another player's, or on a disk that fails: the scores may be all there, and only this start can't see them. */
TEST_F(HighScores, StayInAFileThatCannotBeRead)
{
	constexpr size_t TOO_LONG = 70'000;
	const std::string file = _highscore_file;
	// Loading refuses a file of this length, and saving afterwards must leave it alone.
	this->Write(std::string(TOO_LONG, '\0'));
	SaveToHighScore();
	EXPECT_EQ(std::filesystem::file_size(file), TOO_LONG);
}
