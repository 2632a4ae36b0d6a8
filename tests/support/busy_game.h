/**
 * One busy game for everybody: companies on a map of 256 x 256 tiles that do all that the game offers.
 *
 * They build what the sources in `support/busy/` tell them to, some before the first tick and more as time goes on.
 * Invariant: they act by commands alone, and every build and machine plays the same game.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/date_type.h"
#include "base/random_func.h"
#include "grid/owner_type.h"

struct Business;

class BusyGame {
public:
	static constexpr int COMPANIES = 4;

	struct Options {
		unsigned map_side = 256;
		int companies = COMPANIES;
	};

	/** Makes the world, founds the companies and lets them build. */
	explicit BusyGame(const Options &options);
	BusyGame() : BusyGame(Options()) {}

	void Run(int ticks);
	/** Companies do nothing but enlarge their fleets each month, until a year begins. */
	void GrowUntil(Year year);
	/** Companies open lines of all kinds until together they have so many vehicles. */
	void OpenLinesFor(size_t vehicles);

	/** One company does a kind of thing that exists; false when it has no luck. */
	bool DoBusiness(CompanyID company, std::string_view name);

	/** How often companies did a kind of thing. */
	int CountDone(const Business *business) const { return this->done.at(business); }

private:
	void DoBusiness(const Business *business);
	bool DoBusiness(CompanyID company, const Business *business);

	std::map<const Business *, Randomizer> dice; ///< one for each, so that a new kind leaves the others as they are
	std::map<const Business *, int> done;
	size_t next_business = 0;
};
