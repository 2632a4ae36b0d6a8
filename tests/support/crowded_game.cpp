/*
 * Builds a saved game in which add-ons and computer players are at work, and puts it into a home
 * folder with all the files it needs. UseTenAddOns() turns texts into add-on files and enters them
 * in the global `_grfconfig`. WriteCrowdedHome() loads the full game, swaps in those add-ons by a
 * reload, founds the rivals, plays a month, saves, and copies the folder. The order matters: the
 * rivals are founded and play with the add-ons already active.
 */
#include "support/crowded_game.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

#include "base/date_type.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "newgrf/reload.h"
#include "saveload/saveload_func.h"
#include "support/add_on.h"
#include "support/full_game.h"
#include "support/living_add_on.h"
#include "support/rivals.h"

/** Each takes part in another way in what happens; the living and the full one come before them. */
static constexpr const char *ADD_ONS[] = {
	R"(add_on "NAME" "Names of towns" ""
towns 0: bits 0 3 "North" "South" "East" "West", bits 3 3 "ham" "port" "ford" "ton")",
	R"(add_on "SNOW" "Winters" ""
global 0: snow_line [12 * 62 10 * 62 8 * 124 10 * 62 12])",
	R"(add_on "PAYS" "Cargo pays by distance and time" ""
cargo 0..8: callback_mask 0x03
choose cargo pays: callback_param2 & 0x3F + 50
use cargo 0..8: pays)",
	R"(add_on "LOAD" "Ships and aircraft load as they like" ""
ship 0..10: callback_mask 0x04
aircraft 0..40: callback_mask 0x04
choose ship likes: random_bits & 31 + 5
choose aircraft likes: 0xC0 & 31 + 5
choose ship loads: callback, 0x12 -> likes, else -> none
choose aircraft loads: callback, 0x12 -> likes, else -> none
use ship 0..10: loads
use aircraft 0..40: loads)",
	R"(add_on "FAST" "Each train has a speed of its own" ""
choose train speed: 0xC5 & 31 + 60
choose train property: callback_param1, 0x09 -> speed, else -> none
choose train answers: callback, 0x36 -> property, else -> none
use train 0..26: answers)",
	R"(add_on "MINE" "Industries remember how often they worked" ""
industry_tile 6..30: substitute 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30
	override 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30
	animation_info 0x0103, animation_triggers 0x1F
choose industry_tile stores parent: 0x7C(5) + 1
	keep value 5
	else -> none
use industry_tile 6..30: stores)",
	R"(add_on "MOOD" "Industries change every month" ""
industry 1..9: substitute 1 2 3 4 5 6 7 8 9, override 1 2 3 4 5 6 7 8 9, callback_mask 0x20
choose industry changes: 0x7C(1) + 1
	keep value 1
	umod value 3
	0 -> 3
	else -> 4
choose industry answers: callback, 0x35 -> changes, else -> none
use industry 1..9: answers)",
	R"(add_on "STOP" "Stations that move" ""
station 0: station_class "STOP", callback_mask 0x04, animation 7 1, animation_speed 1, animation_triggers 0x7F
choose station moves: random_bits & 7
choose station answers: callback, 0x140 -> 0xFE, 0x141 -> moves, else -> none
use station 0: answers)",
};

// Two add-ons come from elsewhere and eight from ADD_ONS, which makes ten. They are appended to
// `_grfconfig`, so entries that are there already stay in use before them.
void UseTenAddOns(const TempDirectory &folder)
{
	const auto use = [&folder](const std::string &text) {
		// The length of the list serves as the name: from an empty list the files are 0.grf to
		// 9.grf. It must be taken before the entry is added, and the file must be written before
		// FillGRFDetails() looks at it.
		const std::string name = std::to_string(_grfconfig.size()) + ".grf";
		folder.Write("data/" + name, MakeAddOn(text).bytes);
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>(name)).get(), false);
	};
	std::ifstream everything(std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt");
	use({std::istreambuf_iterator<char>(everything), {}});
	use(LivingAddOn());
	for (const char *add_on : ADD_ONS) use(add_on);
}

void WriteCrowdedHome(const std::string &home)
{
	// This folder gathers the add-ons and the saved game as well, and must last until the copy at
	// the end.
	const InstalledRivals rivals;
	LoadFullGame();
	UseTenAddOns(rivals);
	// The full game was loaded with its own list of add-ons; the new entries take effect only with
	// this reload.
	ReloadNewGRFData();
	InstalledRivals::Found(3);
	// No month is longer than 31 days, so at least one new month begins, whatever the date of the
	// full game. What happens monthly, as in the add-on "MOOD", thus happens at least once.
	for (int tick = 0; tick < 31 * DAY_TICKS; tick++) StateGameLoop();
	if (SaveOrLoad(rivals.path + "crowded.sav", SL_SAVE, NO_DIRECTORY) != SL_OK)
		throw std::runtime_error(GetSaveLoadErrorString());
	// The list is global and would otherwise be passed on to whatever this process plays next.
	_grfconfig.clear();

	const std::string folder = home + "/.local/share/quarvex";
	std::filesystem::create_directories(folder);
	// Existing files of the same name are replaced, so a home can be written again; others in it
	// are left alone.
	std::filesystem::copy(rivals.path, folder,
		std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
}
