/** What things of the world are called in texts, with and without a name from a player. */
#include <gtest/gtest.h>

#include <set>

#include "catalogue/texts/cargo.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/townname.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/townname.h"

// Without a custom name a town is called what style and seed give, so the seed alone decides here.
static Town *FoundTown(uint32_t seed)
{
	Town *t = Town::Create();
	t->name_style = TXT_TOWNNAME_GENERATED;
	t->name_seed = seed;
	return t;
}

TEST(Names, PlacesAreNamedAfterTheirTown)
{
	Town *town = FoundTown(0);
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_TOWN, {town->index}), "Invenville");

	town->custom_name = "Home";
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_TOWN, {town->index}), "Home");
	// There is no station with this number, and the text says so instead of failing.
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_STATION, {5}), "Unknown station");

	Industry *industry = Industry::Create();
	industry->town = town;
	industry->type = 3;
	_industry_specs[3].name_text = TXT_CARGO_COAL;
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_INDUSTRY, {industry->index}), "Home Coal");
	industry->town = nullptr;
	// Only the town's part is left out; the space before the kind of industry stays.
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_INDUSTRY, {industry->index}), " Coal");
}

TEST(Names, NewTownsGetFreeNames)
{
	_settings_game.game_creation.town_name = 1; // 70 names
	std::set<std::string> names;
	// Each round founds a town that uses up its name, so the loop ends when no free one is left.
	for (std::optional<uint32_t> seed; (seed = GenerateTownName()).has_value();) {
		const TownNameParams params = TownNameParams::FromSetting(1);
		EXPECT_TRUE(VerifyTownName(*seed, params));
		Town *t = FoundTown(*seed);
		// FoundTown sets another style; the name is only taken once the town has the style that
		// its seed was drawn for.
		t->name_style = params.type;
		EXPECT_FALSE(VerifyTownName(*seed, params));
		EXPECT_TRUE(names.insert(GetTownName(t)).second);
	}
	// All names of the style were given out, each of them once.
	EXPECT_EQ(names.size(), 70u);
}
