/**
 * The tables of high scores, and their file.
 *
 * The file holds the tables of the difficulty levels in order; each entry is the length of its name and the name, the
 * score in two bytes with the low one first, and two blanks.
 */
#include "company/highscore.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/league.h"
#include "command/acting.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "settings/game_settings.h"
#include "text/control_codes.h"
#include "text/strings_func.h"

HighScore _highscore_table[HIGHSCORE_TABLE_NETWORK + 1][NUM_HIGHSCORES];

namespace {

constexpr size_t MAX_NAME_BYTES = 100;     ///< with the ending zero
constexpr size_t SCORE_BYTES = 4;          ///< with the two blanks
constexpr size_t MAX_FILE_BYTES = 1 << 16; ///< much more than all entries take; what follows them is ignored

constexpr StringID _endgame_perf_titles[] = {
	TXT_LEAGUE_FINAL_TITLE_1,
	TXT_LEAGUE_FINAL_TITLE_1,
	TXT_LEAGUE_FINAL_TITLE_1,
	TXT_LEAGUE_FINAL_TITLE_1,
	TXT_LEAGUE_FINAL_TITLE_1,
	TXT_LEAGUE_FINAL_TITLE_2,
	TXT_LEAGUE_FINAL_TITLE_2,
	TXT_LEAGUE_FINAL_TITLE_3,
	TXT_LEAGUE_FINAL_TITLE_3,
	TXT_LEAGUE_FINAL_TITLE_4,
	TXT_LEAGUE_FINAL_TITLE_4,
	TXT_LEAGUE_FINAL_TITLE_5,
	TXT_LEAGUE_FINAL_TITLE_5,
	TXT_LEAGUE_FINAL_TITLE_6,
	TXT_LEAGUE_FINAL_TITLE_6,
	TXT_LEAGUE_FINAL_TITLE_7,
};

int GetScore(const Company *c) { return c->history[0].performance; }

/** The best company comes first. */
bool HighScoreSorter(const Company *a, const Company *b) { return GetScore(a) > GetScore(b); }

HighScore MakeEntry(const Company *c)
{
	HighScore entry{
		.company = GetString(TXT_LEAGUE_HIGHSCORE_NAME, {c->index, c->index}),
		.title = EndGameGetPerformanceTitleFromValue(static_cast<unsigned>(GetScore(c))),
		.score = static_cast<uint16_t>(GetScore(c)),
	};
	Utf8TrimString(entry.company, MAX_NAME_BYTES);
	return entry;
}

/** Names begin with the code for large letters; nothing else in the file is a code. */
std::string CleanName(std::string_view name)
{
	std::string clean;
	WChar first = 0;
	if (!name.empty()) {
		const size_t length = Utf8Decode(&first, name);
		if (first == SCC_LARGEFONT) {
			Utf8Append(clean, first);
			name.remove_prefix(length);
		}
	}
	clean += str_validate(name);
	Utf8TrimString(clean, MAX_NAME_BYTES);
	return clean;
}

/** Takes the next entry off the file; nothing when it ends too early. */
std::optional<HighScore> ReadEntry(std::string_view &file)
{
	if (file.empty()) return std::nullopt;
	const size_t length = static_cast<uint8_t>(file[0]);
	if (length > MAX_NAME_BYTES || file.size() < 1 + length + SCORE_BYTES) return std::nullopt;

	const std::string_view score = file.substr(1 + length, SCORE_BYTES);
	const unsigned value = static_cast<uint8_t>(score[0]) | static_cast<uint8_t>(score[1]) << 8;
	HighScore entry{
		.company = CleanName(file.substr(1, length)),
		.title = EndGameGetPerformanceTitleFromValue(value),
		.score = static_cast<uint16_t>(value),
	};
	file.remove_prefix(1 + length + SCORE_BYTES);
	return entry;
}

} // namespace

StringID EndGameGetPerformanceTitleFromValue(unsigned value)
{
	return _endgame_perf_titles[std::min<size_t>(value / POINTS_PER_TITLE, std::size(_endgame_perf_titles) - 1)];
}

int SaveHighScoreValue(const Company *c)
{
	if (CheatHasBeenUsed()) return -1;

	auto &table = _highscore_table[_settings_game.difficulty.diff_level];
	const auto place = std::find_if(
		std::begin(table), std::end(table), [&](const HighScore &entry) { return entry.score <= GetScore(c); });
	if (place == std::end(table)) return -1;

	std::move_backward(place, std::end(table) - 1, std::end(table));
	*place = MakeEntry(c);
	SaveToHighScore(); // the player may now switch the handheld off, and never leave the program
	return static_cast<int>(place - std::begin(table));
}

int SaveHighScoreValueNetwork()
{
	std::vector<const Company *> companies;
	for (const Company *c : Company::Iterate()) companies.push_back(c);
	std::stable_sort(companies.begin(), companies.end(), HighScoreSorter);
	if (companies.size() > NUM_HIGHSCORES) companies.resize(NUM_HIGHSCORES);

	auto &table = _highscore_table[HIGHSCORE_TABLE_NETWORK];
	std::fill(std::begin(table), std::end(table), HighScore());
	int own_place = -1;
	for (size_t i = 0; i < companies.size(); i++) {
		table[i] = MakeEntry(companies[i]);
		if (companies[i]->index == _local_company) own_place = static_cast<int>(i);
	}
	return own_place;
}

void LoadFromHighScore()
{
	for (auto &table : _highscore_table) std::fill(std::begin(table), std::end(table), HighScore());

	const std::optional<std::vector<uint8_t>> bytes = ReadFileToMem(_highscore_file, MAX_FILE_BYTES);
	if (!bytes.has_value()) {
		std::error_code no_file;
		const bool holds_something = std::filesystem::file_size(_highscore_file, no_file) > 0 && !no_file;
		if (!holds_something) return;
		ShowInfoF("Cannot read '%s', so no high scores are saved over it", _highscore_file.c_str());
		_highscore_file.clear();
		return;
	}

	std::string_view file(reinterpret_cast<const char *>(bytes->data()), bytes->size());
	for (int level = 0; level < HIGHSCORE_TABLE_NETWORK; level++) {
		for (HighScore &entry : _highscore_table[level]) {
			std::optional<HighScore> read = ReadEntry(file);
			if (!read.has_value()) {
				DEBUG(misc, 1, "Highscore corrupted");
				return;
			}
			entry = std::move(*read);
		}
	}
}

void SaveToHighScore()
{
	if (_highscore_file.empty()) return;
	std::string file;
	for (int level = 0; level < HIGHSCORE_TABLE_NETWORK; level++) {
		for (const HighScore &entry : _highscore_table[level]) {
			file += static_cast<char>(entry.company.size());
			file += entry.company;
			file += static_cast<char>(entry.score & 0xFF);
			file += static_cast<char>(entry.score >> 8);
			file += "  ";
		}
	}
	if (!FioReplaceFile(_highscore_file, file)) DEBUG(misc, 1, "Could not save highscore.");
}
