/**
 * The colours and names of new companies.
 *
 * Every instance of a network game makes the same ones: the draws from the game's generator keep their number and
 * order.
 */
#include "company/new_company.h"

#include <algorithm>
#include <array>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/news.h"
#include "catalogue/texts/townname.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "company/company_news.h"
#include "gfx/gfx_func.h"
#include "text/generated_names.h"
#include "text/names.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

/** How much a colour is liked; the higher, the earlier it is taken. */
constexpr std::array<uint8_t, COLOUR_END> _colour_sort = {2, 2, 3, 2, 3, 2, 3, 2, 3, 2, 2, 2, 3, 1, 1, 1};

/** Colours that are easily taken for each other. */
constexpr Colours _similar_colour[COLOUR_END][2] = {
	{COLOUR_BLUE, COLOUR_LIGHT_BLUE},       // dark blue
	{COLOUR_GREEN, COLOUR_DARK_GREEN},      // pale green
	{INVALID_COLOUR, INVALID_COLOUR},       // pink
	{COLOUR_ORANGE, INVALID_COLOUR},        // yellow
	{INVALID_COLOUR, INVALID_COLOUR},       // red
	{COLOUR_DARK_BLUE, COLOUR_BLUE},        // light blue
	{COLOUR_PALE_GREEN, COLOUR_DARK_GREEN}, // green
	{COLOUR_PALE_GREEN, COLOUR_GREEN},      // dark green
	{COLOUR_DARK_BLUE, COLOUR_LIGHT_BLUE},  // blue
	{COLOUR_BROWN, COLOUR_ORANGE},          // cream
	{COLOUR_PURPLE, INVALID_COLOUR},        // mauve
	{COLOUR_MAUVE, INVALID_COLOUR},         // purple
	{COLOUR_YELLOW, COLOUR_CREAM},          // orange
	{COLOUR_CREAM, INVALID_COLOUR},         // brown
	{COLOUR_WHITE, INVALID_COLOUR},         // grey
	{COLOUR_GREY, INVALID_COLOUR},          // white
};

std::string GetPresidentName(const Company *c)
{
	if (!c->custom_president_name.empty()) return c->custom_president_name;
	return GetSpecialNameString(c->president_name_id, c->president_name_seed);
}

// Compares the generator and seed, not the text, and refuses names that are too long.
bool IsCompanyNameFree(StringID name_id, uint32_t seed)
{
	for (const Company *c : Company::Iterate()) {
		if (c->name_id == name_id && c->name_seed == seed) return false;
	}
	return GetSpecialNameString(name_id, seed).size() < MAX_LENGTH_COMPANY_NAME_BYTES;
}

bool HasGeneratedName(const Town *t)
{
	// Names that were typed in, or that come from another source than the built-in generators,
	// have no matching company name.
	return t->custom_name.empty() && t->name_grfid == 0 && t->name_style >= TXT_TOWNNAME_GENERATED &&
		   t->name_style < TXT_TOWNNAME_GENERATED + TOWN_NAME_GENERATORS;
}

/** Calls a company after a town, or else after its president. */
void ChooseCompanyName(Company *c, const Town *t)
{
	if (t != nullptr && HasGeneratedName(t)) {
		// The two lists of texts run in parallel: the third town name generator gives the third
		// company text, and with the same seed the company gets the name of the town.
		const StringID name_id = t->name_style - TXT_TOWNNAME_GENERATED + TXT_COMPANY_GENERATED_NAME_TOWN;
		if (IsCompanyNameFree(name_id, t->name_seed)) {
			c->name_id = name_id;
			c->name_seed = t->name_seed;
			return;
		}
	}

	// The president's own seed gives the company his surname. A president without a generated name
	// has no seed to share, so seeds are drawn until one is free.
	uint32_t seed = c->president_name_seed;
	if (c->president_name_id != TXT_COMPANY_GENERATED_PRESIDENT_NAME) {
		do seed = Random();
		while (!IsCompanyNameFree(TXT_COMPANY_GENERATED_NAME_SURNAME, seed));
	}
	c->name_id = TXT_COMPANY_GENERATED_NAME_SURNAME;
	c->name_seed = seed;
}

} // namespace

// Shuffles all colours, sorts them by liking, strikes out those in use, moves similar ones to the
// end, and takes the first that is left.
Colours GenerateCompanyColour()
{
	std::array<Colours, COLOUR_END> colours;
	for (uint8_t i = 0; i < COLOUR_END; i++) colours[i] = static_cast<Colours>(i);
	for (int i = 0; i < 100; i++) {
		// One draw gives both places, four bits each, which fits 16 colours exactly. A low byte of
		// 0x3A swaps places 10 and 3.
		const uint32_t r = Random();
		std::swap(colours[GB(r, 0, 4)], colours[GB(r, 4, 4)]);
	}
	// Has to be stable: colours that are liked equally keep their shuffled order, and all
	// instances get the same result.
	std::stable_sort(
		colours.begin(), colours.end(), [](Colours a, Colours b) { return _colour_sort[a] > _colour_sort[b]; });

	for (const Company *c : Company::Iterate()) {
		// Struck out in place, so the array keeps its length.
		std::replace(colours.begin(), colours.end(), c->colour, INVALID_COLOUR);
		for (Colours similar : _similar_colour[c->colour]) {
			const auto place = std::find(colours.begin(), colours.end(), similar);
			// Similar colours go behind even the least liked ones, but can still be taken. A blue
			// company sends dark blue and then light blue to the end. INVALID_COLOUR is no colour
			// to move, though the search may find it in a struck place.
			if (similar != INVALID_COLOUR && place != colours.end()) std::rotate(place, place + 1, colours.end());
		}
	}
	// A company strikes out one colour at most, so one is left while there are fewer companies
	// than colours.
	return *std::find_if(colours.begin(), colours.end(), [](Colours colour) { return colour != INVALID_COLOUR; });
}

void GeneratePresidentName(Company *c)
{
	// Compares the texts, because a typed name can equal a generated one. The company itself is
	// left out, or it would clash with the name just tried.
	const auto is_free = [c](const std::string &name) {
		for (const Company *other : Company::Iterate()) {
			if (other != c && GetPresidentName(other) == name) return false;
		}
		return true;
	};

	c->president_name_id = TXT_COMPANY_GENERATED_PRESIDENT_NAME;
	std::string name;
	// The number of draws varies with the names in use, which are the same in all instances.
	do {
		c->president_name_seed = Random();
		name = GetSpecialNameString(c->president_name_id, c->president_name_seed);
	} while (name.size() >= MAX_LENGTH_PRESIDENT_NAME_BYTES || !is_free(name));
}

void GenerateCompanyName(Company *c)
{
	// Null when there is no town; the company is then named after its president, and the news uses
	// a text without a town.
	const Town *t = ClosestTownFromTile(c->last_build_tile, NO_DISTANCE_LIMIT);
	ChooseCompanyName(c, t);
	MarkWholeScreenDirty();

	if (c->is_ai) {
		if (t != nullptr) SetDParam(3, t->index);
		AddCompanyNews(NEWS_SUB_COMPANY_NEW, TXT_NEWS_COMPANY_NEW_TITLE,
			t != nullptr ? TXT_NEWS_COMPANY_NEW : TXT_NEWS_COMPANY_NEW_NOWHERE, c, nullptr,
			{NEWS_REF_TILE, c->last_build_tile});
	}
	// Sent for people's companies too, unlike the news.
	BroadcastScriptEvent({.type = AI_ET_COMPANY_NEW, .company = c->index}, c->index);
}
