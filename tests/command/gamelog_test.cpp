/**
 * The log of a game.
 */
#include "command/gamelog.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "base/version.h"
#include "settings/changed.h"
#include "settings/game_mode.h"
#include "settings/setting_desc.h"

namespace {

// Records events in the game's log and checks the printed text, the first value of a setting and
// the comparison of two lists of add-ons. GamelogMode and its like need an open action between
// GamelogStartAction and GamelogStopAction, while RecordSettingChange, GamelogGRFBugReverse and
// GamelogEmergency manage without one. The log is shared state, so the tests reset it before they
// use it and again at the end. PrintLog joins the printed lines into one string.
std::string PrintLog()
{
	std::string log;
	GamelogPrint([&log](const std::string &line) { log += line + "\n"; });
	return log;
}

/** A list of add-ons, named by a letter each. */
GRFConfigList MakeList(std::string_view names)
{
	GRFConfigList list;
	for (const char name : names) {
		auto config = std::make_unique<GRFConfig>();
		// The letter's code serves as the number, and Compare turns it back into the letter.
		config->grfid = name;
		config->status = GRF_STATUS_ACTIVATED;
		list.push_back(std::move(config));
	}
	return list;
}

/** The changes between two lists, as "+A" (added), "-A" (removed) and "A<1" or "A>1" (moved). */
std::string Compare(std::string_view before, std::string_view now)
{
	// Changes of an earlier comparison must not remain in the log, and without an open action the
	// update would not be recorded.
	GamelogReset();
	GamelogStartAction(GLAT_GRF);
	GamelogGRFUpdate(MakeList(before), MakeList(now));
	GamelogStopAction();

	std::string changes;
	for (const LoggedAction &action : _gamelog_action) {
		for (const LoggedChange &change : action.changes) {
			if (!changes.empty()) changes += ' ';
			if (const auto *added = std::get_if<LoggedGRFAdd>(&change)) {
				changes += std::string("+") + static_cast<char>(added->ident.grfid);
			} else if (const auto *removed = std::get_if<LoggedGRFRemove>(&change)) {
				changes += std::string("-") + static_cast<char>(removed->grfid);
			} else if (const auto *moved = std::get_if<LoggedGRFMove>(&change)) {
				changes += static_cast<char>(moved->grfid);
				// A negative offset leads towards the front: Z going from place 2 to place 0 is
				// Z<2.
				changes += (moved->offset < 0 ? "<" : ">") + std::to_string(std::abs(moved->offset));
			}
		}
	}
	return changes;
}

} // namespace

TEST(Gamelog, TellsWhatHappened)
{
	GamelogReset();
	GamelogMode(); // outside an action, nothing is logged
	EXPECT_EQ(PrintLog(), "---- gamelog start ----\n---- gamelog end ----\n");

	GamelogStartAction(GLAT_START);
	GamelogRevision();
	GamelogMode();
	GamelogStopAction();
	GamelogStartAction(GLAT_LOAD);
	// Revision and mode are still those logged at the start, so these two calls add no line.
	GamelogTestRevision();
	GamelogTestMode();
	// The version is printed in parts: 0x12 is 18, then come 3 and 4, and 0x5678 is 22136.
	GamelogOldver(SGT_KZOP2, 0x12345678);
	GamelogStopAction();
	RecordSettingChange("economy.inflation", 1, 0);
	EXPECT_TRUE(GamelogGRFBugReverse(0x01020304, 7));
	// The same bug of the same add-on is logged once, and the result tells whether it was new.
	EXPECT_FALSE(GamelogGRFBugReverse(0x01020304, 7));
	EXPECT_FALSE(GamelogTestEmergency());
	GamelogEmergency();
	EXPECT_TRUE(GamelogTestEmergency());

	// The add-on's number appears with its bytes reversed: 0x01020304 becomes 04030201.
	EXPECT_EQ(PrintLog(), std::string("---- gamelog start ----\n"
									  "Tick 0: new game started\n"
									  "     Revision text changed to ") +
							  _quarvex_revision + ", savegame version " + std::to_string(SAVEGAME_VERSION) +
							  ", not modified, _quarvex_newgrf_version = 0x1058531e\n"
							  "     New game mode: 0 landscape: 0\n"
							  "Tick 0: game loaded\n"
							  "     Conversion from KZOP savegame, new format, KZOP version 18.3.4.22136\n"
							  "Tick 0: settings changed\n"
							  "     Setting changed: economy.inflation : 1 -> 0\n"
							  "Tick 0: GRF bug triggered\n"
							  "     Rail vehicle changes length outside a depot: GRF ID 04030201, internal ID 0x7\n"
							  "Tick 0: emergency savegame\n"
							  "     \n"
							  "---- gamelog end ----\n");
	GamelogReset();
}

TEST(Gamelog, KnowsWithWhatTheGameBegan)
{
	GamelogReset();
	// Acts like loading a game in this mode. GamelogTestMode logs the mode only if it differs from
	// the last one logged.
	const auto enter = [](GameMode mode) {
		_game_mode = mode;
		GamelogStartAction(GLAT_LOAD);
		GamelogTestMode();
		GamelogStopAction();
	};
	constexpr const char *YEAR = "game_creation.starting_year";
	enter(GM_EDITOR);
	RecordSettingChange(YEAR, 1950, 1970);
	// The first value is the old one of the earliest change, so 1950 and not 1970.
	EXPECT_EQ(GamelogGetFirstValue(YEAR), 1950);
	enter(GM_NORMAL);
	EXPECT_EQ(GamelogGetFirstValue(YEAR), std::nullopt) << "what its author tried out doesn't count";
	RecordSettingChange(YEAR, 1970, 1980);
	// The mode is the same as before, so the search doesn't begin anew and 1970 stays the first
	// value.
	enter(GM_NORMAL);
	RecordSettingChange(YEAR, 1980, 1990);
	EXPECT_EQ(GamelogGetFirstValue(YEAR), 1970);
	EXPECT_EQ(GamelogGetFirstValue("difficulty.diff_level"), std::nullopt);
	GamelogReset();
}

TEST(Gamelog, ComparesListsOfAddOns)
{
	constexpr const char *cases[][3] = {
		{"AB", "AB", ""},
		{"AB", "BA", "A>1"},
		{"XYZ", "ZXY", "Z<2"},
		{"AB", "KB", "+K -A"},
		{"AB", "ABM", "+M"},
		{"AB", "", "-A -B"},
		{"", "AB", "+A +B"},
		{"ABC", "CDA", "A>2 -B +D"},
	};
	// From AB to BA both add-ons have changed places, but only A is reported as moved; likewise
	// one move of Z explains all of ZXY.
	for (const auto &[before, now, changes] : cases) EXPECT_EQ(Compare(before, now), changes) << before << " " << now;
	GamelogReset();
}
