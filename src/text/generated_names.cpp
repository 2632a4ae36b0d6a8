/**
 * Names that the program makes up: companies and their presidents.
 *
 * A name is kept as a seed, so the tables' order is part of every saved game.
 */
#include "text/generated_names.h"

#include <iterator>

#include "catalogue/texts/company.h"
#include "settings/game_rules.h"
#include "text/names.h"

namespace {

// Makes names out of a seed; GetSpecialNameString picks the way by the number of the text.
// Initials and surnames each take a byte of the seed of their own, scaled by Choose, while comic
// names use the low 16 bits as a plain index. Company and president read the surname from the same
// byte, so one seed gives both the same surname while the climate stays the same.
constexpr const char *_silly_company_names[] = {
	"Bloggs Brothers",
	"Tiny Transport Ltd.",
	"Express Travel",
	"Comfy-Coach & Co.",
	"Crush & Bump Ltd.",
	"Broken & Late Ltd.",
	"Sam Speedy & Son",
	"Supersonic Travel",
	"Mike's Motors",
	"Lightning International",
	"Pannik & Loozit Ltd.",
	"Inter-City Transport",
	"Getout & Pushit Ltd.",
};

// Choose scales by the length of the table, so even a name added at the end changes what old seeds
// give.
constexpr const char *_surname_list[] = {"Adams", "Allan", "Baker", "Bigwig", "Black", "Bloggs", "Brown", "Campbell",
	"Gordon", "Hamilton", "Hawthorn", "Higgins", "Green", "Gribble", "Jones", "McAlpine", "MacDonald", "McIntosh",
	"Muir", "Murphy", "Nelson", "O'Donnell", "Parker", "Phillips", "Pilkington", "Quigley", "Sharkey", "Thomson",
	"Watkins"};

/** Toyland's people. */
constexpr const char *_silly_surname_list[] = {"Grumpy", "Dozy", "Speedy", "Nosey", "Dribble", "Mushroom", "Cabbage",
	"Sniffle", "Fishy", "Swindle", "Sneaky", "Nutkins"};

constexpr char _initial_name_letters[] = {
	'A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'I', 'J', 'K', 'L', 'M', 'N', 'P', 'R', 'S', 'T', 'W'};

constexpr size_t SECOND_INITIAL_CHOICES = 54; ///< more than letters: most people have one initial

/** Chooses by one byte of the seed. */
size_t Choose(uint32_t seed, int shift, size_t choices) { return (seed >> shift & 0xFF) * choices >> 8; }

std::string MakeSurname(uint32_t seed)
{
	if (GetClimate() == CLIMATE_TOYLAND) {
		return _silly_surname_list[Choose(seed, 16, std::size(_silly_surname_list))];
	}
	// With 29 surnames a byte of 0x80 gives 128 * 29 >> 8 = 14, Jones; 0xFF gives 28, the last.
	return _surname_list[Choose(seed, 16, std::size(_surname_list))];
}

std::string MakePresidentName(uint32_t seed)
{
	std::string name(1, _initial_name_letters[Choose(seed, 0, std::size(_initial_name_letters))]);
	name += ". ";
	const size_t second = Choose(seed, 8, SECOND_INITIAL_CHOICES);
	// Byte 90 gives 18, the last letter, and 91 gives 19, which means no second initial.
	if (second < std::size(_initial_name_letters)) {
		name += _initial_name_letters[second];
		name += ". ";
	}
	return name + MakeSurname(seed);
}

} // namespace

std::string GetSpecialNameString(StringID string, uint32_t seed)
{
	if (string == TXT_COMPANY_GENERATED_NAME_COMIC) {
		// Not scaled: 2 is Express Travel, and from 13 on the name is empty.
		const size_t number = seed & 0xFFFF;
		return number < std::size(_silly_company_names) ? _silly_company_names[number] : "";
	}
	if (string == TXT_COMPANY_GENERATED_NAME_SURNAME) return MakeSurname(seed) + " & Co.";
	if (string == TXT_COMPANY_GENERATED_PRESIDENT_NAME) return MakePresidentName(seed);
	// The distance from the first of these texts is the number of the town name generator.
	if (string >= TXT_COMPANY_GENERATED_NAME_TOWN && string < TXT_COMPANY_GENERATED_NAME_TOWN + TOWN_NAME_GENERATORS) {
		return GenerateTownNameString(string - TXT_COMPANY_GENERATED_NAME_TOWN, seed) + " Transport";
	}
	return "";
}
