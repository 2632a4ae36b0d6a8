/** Town names: a seed means the same name for ever, since towns keep nothing else. */
#include <gtest/gtest.h>

#include "catalogue/texts/townname.h"
#include "text/strings_func.h"
#include "town/townname_generators.h"

TEST(TownNames, SeedsKeepTheirNames)
{
	const char *const names[_nb_orig_names] = {
		"Findborough",
		"Loches",
		"Enzau",
		"Frandingborough",
		"Trujillo",
		"Galoshbury",
		"Strinninge",
		"Boerenlo",
		"Koivula",
		"Czarny Dąb",
		"Nováky",
		"Hasselgard",
		"Kaposvár",
		"Oberndorf",
		"Oltenița",
		"Mělník",
		"Genève",
		"Hvedeborg",
		"Yenipınar",
		"Lecce",
		"Reus",
	};
	for (int i = 0; i < _nb_orig_names; i++) {
		EXPECT_EQ(GetString(static_cast<StringID>(TXT_TOWNNAME_GENERATED + i), {0x12345678}), names[i]);
	}

	const struct {
		int generator;
		uint32_t seed;
		const char *name;
	} cases[] = {
		{0, 0, "Invenville"}, {3, 0, "Stanningville"},
		{0, 48098575, "Great Edinfield"}, // the rude word stood behind the prefix
		{0, 0x0F04963A, "Fartston"},      // only the other English generator minds this one
		{15, 16523, "Králův Milanec"},    // the adjective follows its noun
	};
	for (const auto &c : cases) EXPECT_EQ(_town_name_generators[c.generator](c.seed), c.name);
}
