/**
 * Makes savegames of the predecessor from texts that people can read.
 *
 *     const PredecessorGame game = MakePredecessorGame(R"(
 *         game KZO "The north coast": date 1950-03-01
 *         tile 10x20..14x20: type rail, owner 0, m5 1      # a railway of company 0 along the x axis
 *         town 3: centre_tile 40x40, name "Bad Oldesloe"
 *         company 0: name "Coast Lines", money 123456
 *         train 0..1: owner 0, engine 0 27                 # two parts, with an engine for each
 *     )");
 *     home.Write("old.sav", game.Pack());
 *
 * Statements and their words are like those of `add_on.h`. A statement is about one thing, or several in a row: then it
 * gives one value to all of them, or one to each. More than one value for a single thing fill an array. What isn't told
 * is 0; the land is flat, empty and at the level of the sea. Fields are called as in the game, and all are listed in
 * `predecessor_game.cpp`. Their values are those of the game, too: dates like 1950-12-31, years, tiles like 40x30,
 * towns and orders by their numbers. A name is a string, or the number that a text had then.
 *
 * `game` comes first; its fields may also follow later, in a statement without a title. KZQ in place of KZO makes a
 * game of the first version. The patch pack has room for more vehicles, and tells what else it knows in chunks; its
 * later versions mark their files:
 *
 *     game KZO "With patches" times 3                      # 2,550 vehicles
 *     game KZO "With patches" times 2 marked
 *     chunk 3: dword 0x02051234, word 7, 1 2 3             # its data; plain numbers are bytes
 *
 * Whoever wants a broken file changes `image`, or what `Pack` has made.
 */
#pragma once

#include <string>
#include <string_view>

struct PredecessorGame {
	bool is_kzq = false;
	std::string title;
	std::string image; ///< the memory of its program

	/** The file. Its title gets as much room as there is. */
	std::string Pack() const;
};

PredecessorGame MakePredecessorGame(std::string_view text);

/**
 * A small world in which all goes on: two towns, and eight companies with a line of their own each, as told in
 * `predecessor/`. `game` says which program wrote it, like "game KZO \"North\" times 3".
 */
PredecessorGame MakeEightCompanies(const std::string &game);
/** Puts them into a folder to be played, as each program wrote them. */
void WriteEightCompanies(const std::string &folder);
