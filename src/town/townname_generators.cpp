/**
 * Makes town names of seeds, in the manner of many languages.
 *
 * Towns keep only the seed. So what a generator makes of a seed never changes, down to the bits that it looks at.
 */
#include "town/townname_generators.h"

#include <iterator>
#include <string_view>
#include <vector>

#include "base/string_func.h"
#include "text/names.h"
#include "town/townname_words.h"

namespace {

/** The choices that lie in a seed. */
struct Seed {
	/** One of n, by the 16 bits from `bit` on. */
	int Pick(int bit, int n) const
	{
		// Scales 16 bits to 0..n-1: for n = 20, the bits 0x8000 give 32768 * 20 >> 16 = 10. With
		// `bit` above 16 fewer bits are left, and the last choices are out of reach.
		return static_cast<int>((this->bits >> bit & 0xFFFF) * static_cast<uint32_t>(n) >> 16);
	}
	/** One of n, by the remainder. */
	int Mod(int bit, int n) const { return static_cast<int>((this->bits >> bit) % static_cast<uint32_t>(n)); }
	/** The bits under a mask. */
	int Bits(int bit, uint32_t mask) const { return static_cast<int>(this->bits >> bit & mask); }

	// The length of the list goes into the choice, so a word added, removed or moved gives
	// existing towns other names.
	template <size_t N>
	const char *PickWord(const char *const (&words)[N], int bit) const
	{
		return words[this->Pick(bit, N)];
	}
	/** A word or none: that many choices more give none. */
	template <size_t N>
	const char *MayPickWord(const char *const (&words)[N], int bit, int none) const
	{
		// With 10 words and none = 50, Pick gives 0..59: below 50 there is no word, and 50..59
		// become 0..9.
		const int i = this->Pick(bit, static_cast<int>(N) + none) - none;
		return i >= 0 ? words[i] : "";
	}
	// All bits from `bit` upwards go into the remainder, not just 16, so this can't be swapped for
	// PickWord.
	template <size_t N>
	const char *ModWord(const char *const (&words)[N], int bit) const
	{
		return words[this->Mod(bit, N)];
	}

	// Never used up: the choices read overlapping bits, so those within one name can depend on
	// each other.
	uint32_t bits;
};

void ReplaceWords(std::string_view find, std::string_view replace, std::string &name, size_t at)
{
	// Looks only at this one place. `at` may equal the length of the name but not exceed it, or
	// compare throws.
	if (name.compare(at, find.size(), find) == 0) name.replace(at, find.size(), replace);
}

/** Chance makes rude words; `word` is where the name begins behind its prefix. */
void ReplaceEnglishWords(std::string &name, size_t word, bool original)
{
	ReplaceWords("Cunt", "East", name, word);
	ReplaceWords("Slag", "Pits", name, word);
	ReplaceWords("Slut", "Edin", name, word);
	if (!original) ReplaceWords("Fart", "Boot", name, word);

	/* These are only hard to say. */
	ReplaceWords("Drar", "Quar", name, 0);
	// Place 0 is the start of the whole name, so behind a prefix these words stay.
	ReplaceWords("Dreh", "Bash", name, 0);
	ReplaceWords("Frar", "Shor", name, 0);
	ReplaceWords("Grar", "Aber", name, 0);
	ReplaceWords("Brar", "Over", name, 0);
	ReplaceWords("Wrar", original ? "Inve" : "Stan", name, 0);
}

std::string MakeEnglishOriginalTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_original_english_1, 0, 50);
	const size_t word = name.size();
	name += seed.PickWord(_name_original_english_2, 4);
	name += _name_original_english_3[seed.Bits(20, 7)];
	name += seed.PickWord(_name_original_english_4, 10);
	name += seed.PickWord(_name_original_english_5, 13);
	name += seed.MayPickWord(_name_original_english_6, 15, 60);
	// Ce and Ci become Ke and Ki. This comes before the replacements, which therefore see the K;
	// with a prefix, it is the prefix that is looked at.
	if (name[0] == 'C' && (name[1] == 'e' || name[1] == 'i')) name[0] = 'K';
	ReplaceEnglishWords(name, word, true);
	return name;
}

std::string MakeEnglishAdditionalTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_additional_english_prefix, 0, 50);
	const size_t word = name.size();
	if (seed.Pick(3, 20) >= 14) {
		name += seed.PickWord(_name_additional_english_1a, 6);
	} else {
		name += seed.PickWord(_name_additional_english_1b1, 6);
		name += seed.PickWord(_name_additional_english_1b2, 9);
		if (seed.Pick(11, 20) >= 4) {
			name += seed.PickWord(_name_additional_english_1b3a, 12);
		} else {
			name += seed.PickWord(_name_additional_english_1b3b, 12);
		}
	}
	name += seed.PickWord(_name_additional_english_2, 14);
	name += seed.MayPickWord(_name_additional_english_3, 15, 60);
	ReplaceEnglishWords(name, word, false);
	return name;
}

// Whole names need only bits 0..15, so seeds that differ only above those give the same name.
std::string MakeFrenchTownName(uint32_t bits) { return Seed{bits}.PickWord(_name_french_real, 0); }
std::string MakeSpanishTownName(uint32_t bits) { return Seed{bits}.PickWord(_name_spanish_real, 0); }
std::string MakeSlovakTownName(uint32_t bits) { return Seed{bits}.PickWord(_name_slovak_real, 0); }
std::string MakeRomanianTownName(uint32_t bits) { return Seed{bits}.PickWord(_name_romanian_real, 0); }
std::string MakeSwissTownName(uint32_t bits) { return Seed{bits}.PickWord(_name_swiss_real, 0); }

std::string MakeGermanTownName(uint32_t bits)
{
	constexpr int REAL_NAMES = std::size(_name_german_real);
	const Seed seed{bits};
	const int derivation = seed.Pick(7, 28);

	std::string name;
	// 2 of 28 cases have a word in front and one, 24, has a river behind, so a name never has
	// both.
	if (derivation == 12 || derivation == 19) name += seed.PickWord(_name_german_pre, 2);

	// One choice across both lists, as if they were joined: index REAL_NAMES is the first of
	// _name_german_1, whose words need an ending as well.
	const int i = seed.Pick(3, REAL_NAMES + std::size(_name_german_1));
	if (i < REAL_NAMES) {
		name += _name_german_real[i];
	} else {
		name += _name_german_1[i - REAL_NAMES];
		name += _name_german_2[seed.Bits(17, 15)];
	}

	if (derivation == 24) {
		constexpr int AN_DER = std::size(_name_german_4_an_der);
		const int river = seed.Pick(9, AN_DER + 1);
		// The index behind the last river stands for the Main, which takes "am" and not "an der".
		// The literal becomes a std::string first, as it can't be added to a plain pointer.
		name += river == AN_DER ? std::string(" am Main") : std::string(" an der ") + _name_german_4_an_der[river];
	}
	return name;
}

std::string MakeSillyTownName(uint32_t bits)
{
	const Seed seed{bits};
	return std::string(seed.PickWord(_name_silly_1, 0)) + seed.PickWord(_name_silly_2, 16);
}

std::string MakeSwedishTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_swedish_1, 0, 50);
	if (seed.Pick(4, 5) >= 3) {
		name += seed.PickWord(_name_swedish_2, 7);
	} else {
		name += seed.PickWord(_name_swedish_2a, 7);
		name += seed.PickWord(_name_swedish_2b, 10);
		name += seed.PickWord(_name_swedish_2c, 13);
	}
	// The five highest bits give 0..31, so the list needs 32 endings.
	return name + _name_swedish_3[seed.Bits(27, 31)];
}

std::string MakeDutchTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_dutch_1, 0, 50);
	if (seed.Pick(6, 9) >= 5) {
		name += seed.PickWord(_name_dutch_2, 9);
	} else {
		name += seed.PickWord(_name_dutch_3, 9);
		name += seed.PickWord(_name_dutch_4, 12);
	}
	return name + seed.PickWord(_name_dutch_5, 15);
}

std::string MakeFinnishTownName(uint32_t bits)
{
	constexpr int FIRST_WORDS = std::size(_name_finnish_1);
	const Seed seed{bits};
	const int kind = seed.Pick(0, 15);
	// Of 15 kinds, 10..14 are whole names, 5..9 a bent word with la or lä, and 0..4 two words
	// joined.
	if (kind >= 10) return seed.PickWord(_name_finnish_real, 2);

	if (kind >= 5) {
		/* The ending follows the vowels of the word. */
		std::string name = seed.PickWord(_name_finnish_1, 0);
		// Must come before the ending: Nurmi would become Nurme, which has a u, and so Nurmela.
		// Without a, o or u the ending is lä.
		if (name.back() == 'i') name.back() = 'e';
		return name + (name.find_first_of("aouAOU") != std::string::npos ? "la" : "lä");
	}

	const int i = seed.Pick(2, FIRST_WORDS + std::size(_name_finnish_2));
	std::string name = i < FIRST_WORDS ? _name_finnish_1[i] : _name_finnish_2[i - FIRST_WORDS];
	return name + seed.PickWord(_name_finnish_3, 10);
}

std::string MakePolishTownName(uint32_t bits)
{
	// Running totals split the range of i into four parts as long as the lists, so a gender is as
	// frequent as its nouns.
	constexpr int WHOLE = std::size(_name_polish_2_o);
	constexpr int MASCULINE = WHOLE + std::size(_name_polish_2_m);
	constexpr int FEMININE = MASCULINE + std::size(_name_polish_2_f);
	constexpr int NEUTER = FEMININE + std::size(_name_polish_2_n);

	const Seed seed{bits};
	const int i = seed.Pick(0, NEUTER);
	const int j = seed.Pick(2, 20);
	if (i < WHOLE) return seed.PickWord(_name_polish_2_o, 3);

	/* Adjectives before and behind the noun take its gender. */
	auto compose = [&](const auto &before, const auto &nouns, const auto &behind) {
		// Of 20 cases, 0..3 have the adjective in front, 4..15 behind and 16..19 none, so never
		// both.
		std::string name = j < 4 ? seed.PickWord(before, 5) : "";
		name += seed.PickWord(nouns, 7);
		if (j >= 4 && j < 16) name += seed.PickWord(behind, 10);
		return name;
	};
	if (i < MASCULINE) return compose(_name_polish_1_m, _name_polish_2_m, _name_polish_3_m);
	if (i < FEMININE) return compose(_name_polish_1_f, _name_polish_2_f, _name_polish_3_f);
	return compose(_name_polish_1_n, _name_polish_2_n, _name_polish_3_n);
}

/** The place of a Czech ending that suits a stem. */
const CzechNameSubst &ChooseCzechEnding(const Seed &seed, const CzechNameSubst &stem, int choose)
{
	// CZG_FREE takes any ending, CZG_NFREE any but a neuter one, and other stems only their own
	// gender.
	auto agrees = [&](const CzechNameSubst &ending) {
		if (stem.gender == CZG_FREE) return true;
		if (stem.gender == CZG_NFREE) return ending.gender != CZG_SNEUT && ending.gender != CZG_PNEUT;
		return ending.gender == stem.gender;
	};

	/* Endings stand in order of their genders: only the first run of those that agree counts. */
	std::vector<const CzechNameSubst *> candidates;
	bool begun = false;
	for (const CzechNameSubst &ending : _name_czech_subst_ending) {
		if (!agrees(ending)) {
			if (begun) break;
			continue;
		}
		begun = true;
		// An ending needs every bit of choose, but only one in common with stem.allow.
		if ((ending.choose & choose) == choose && (ending.allow & stem.allow) != 0) candidates.push_back(&ending);
	}
	// The tables must leave every stem at least one candidate, as a remainder by 0 is undefined.
	// The pointers lead into the table, so the reference outlives the vector.
	return *candidates[seed.Mod(16, static_cast<int>(candidates.size()))];
}

struct CzechNoun {
	std::string word;
	// For a composed noun this is the gender of the ending, as the stem's can be CZG_FREE or
	// CZG_NFREE.
	CzechGender gender;
	int choose; ///< what an adjective must suit
};

CzechNoun MakeCzechNoun(const Seed &seed)
{
	constexpr int CHOOSE_POSTFIX = 2;
	constexpr int CHOOSE_NO_POSTFIX = 4;
	constexpr int WHOLE_NOUNS = std::size(_name_czech_subst_full);
	constexpr int STEMS = std::size(_name_czech_subst_stem);
	constexpr int POSTFIXES = std::size(_name_czech_subst_postfix);

	// Each stem counts three times against a whole noun. With 100 nouns and 20 stems n is 0..159,
	// and 145 gives stem 45 % 20 = 5.
	const int n = seed.Mod(9, WHOLE_NOUNS + 3 * STEMS);
	if (n < WHOLE_NOUNS) {
		const CzechNameSubst &whole = _name_czech_subst_full[n];
		return {whole.name, whole.gender, whole.choose};
	}

	const CzechNameSubst &stem = _name_czech_subst_stem[(n - WHOLE_NOUNS) % STEMS];
	int choose = stem.choose;
	int postfix = seed.Mod(14, 2 * POSTFIXES);
	// The lower half of the range means a postfix, the upper half none, and the stem can force
	// either. With 10 postfixes, 14 is forced down to 4, or 4 up to 14.
	if (choose & CHOOSE_POSTFIX) postfix %= POSTFIXES;
	if (choose & CHOOSE_NO_POSTFIX) postfix += POSTFIXES;
	choose |= postfix < POSTFIXES ? CHOOSE_POSTFIX : CHOOSE_NO_POSTFIX;

	const CzechNameSubst &ending = ChooseCzechEnding(seed, stem, choose);
	std::string word = stem.name;
	if (postfix < POSTFIXES) {
		const char *between = _name_czech_subst_postfix[postfix];
		// Two parts with v as second byte would repeat themselves: ov before ovice would give
		// ovov, so the postfix is left out.
		if (between[1] != 'v' || ending.name[1] != 'v') word += between;
	}
	return {word + ending.name, ending.gender, choose};
}

/** An adjective in the gender of its noun. */
std::string BendCzechAdjective(const CzechNameAdj &adjective, CzechGender gender)
{
	std::string word = adjective.name;
	if (gender == CZG_SMASC && adjective.pattern == CZP_PRIVL) {
		word.resize(word.size() - 3); // Králova, Králův
		return word + "ův";
	}
	// The last letter makes way for the ending of the pattern. An accented one takes two bytes, so
	// resizing by one could leave half a letter.
	Utf8TrimString(word, word.size());
	return word + _name_czech_patmod[gender][adjective.pattern];
}

std::string MakeCzechTownName(uint32_t bits)
{
	constexpr int ADJECTIVES = std::size(_name_czech_adj);

	const Seed seed{bits};
	if (seed.Mod(0, 4) == 0) return seed.ModWord(_name_czech_real, 4);

	const int kind = seed.Bits(2, 31);
	// Of 32 kinds, 0..11 may get an adjective, 12..16 get a suffix and 17..31 stand alone.
	const bool do_prefix = kind < 12;
	const bool do_suffix = kind >= 12 && kind <= 16;

	const CzechNoun noun = MakeCzechNoun(seed);
	std::string name;
	// Twelve remainders in a row share an adjective: 30 / 12 is adjective 2. A plain remainder by
	// ADJECTIVES would choose others.
	const CzechNameAdj &adjective = _name_czech_adj[seed.Mod(5, 12 * ADJECTIVES) / 12];
	// An adjective that lacks any of the noun's bits is dropped, not replaced by another, so the
	// name then has no prefix.
	if (do_prefix && (adjective.choose & noun.choose) == noun.choose)
		name = BendCzechAdjective(adjective, noun.gender) + " ";
	name += noun.word;
	if (do_suffix) name += std::string(" ") + seed.ModWord(_name_czech_suffix, 7);
	return name;
}

std::string MakeNorwegianTownName(uint32_t bits)
{
	const Seed seed{bits};
	if (seed.Pick(0, 15) < 3) return seed.PickWord(_name_norwegian_real, 4);
	return std::string(seed.PickWord(_name_norwegian_1, 4)) + seed.PickWord(_name_norwegian_2, 11);
}

std::string MakeHungarianTownName(uint32_t bits)
{
	const Seed seed{bits};
	if (seed.Pick(12, 15) < 3) return seed.PickWord(_name_hungarian_real, 0);

	std::string name;
	// An index behind the end of the list means no word, so a longer list would make the word more
	// frequent.
	if (const int i = seed.Pick(3, 15); i < static_cast<int>(std::size(_name_hungarian_1)))
		name += _name_hungarian_1[i];
	name += seed.PickWord(_name_hungarian_2, 3);
	name += _name_hungarian_3[seed.Bits(18, 15)];
	if (const int i = seed.Pick(10, 15); i < static_cast<int>(std::size(_name_hungarian_4)))
		name += _name_hungarian_4[i];
	return name;
}

std::string MakeAustrianTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_austrian_a1, 0, 15);
	const int kind = seed.Pick(4, 6);
	const int place = seed.Pick(1, 6);

	bool river, mountain;
	if (kind == 2 || kind == 3) {
		name += _name_austrian_a5[seed.Bits(22, 1)];
		name += seed.PickWord(_name_austrian_a6, 9);
		// Here place 0 leaves the name bare; for the other kinds, 0 and 1 do. river and mountain
		// are never both true.
		river = place >= 3;
		mountain = place == 1 || place == 2;
	} else {
		if (kind >= 4) {
			name += seed.PickWord(_name_austrian_a2, 7);
			name += _name_austrian_a3[seed.Bits(25, 15)];
		} else {
			name += seed.PickWord(_name_austrian_a4, 7);
		}
		river = place >= 4;
		mountain = place == 2 || place == 3;
	}

	if (river) {
		name += _name_austrian_f1[seed.Bits(19, 1)];
		name += seed.PickWord(_name_austrian_f2, 5);
	} else if (mountain) {
		name += " am ";
		name += seed.PickWord(_name_austrian_b2, 5);
	}
	return name;
}

std::string MakeDanishTownName(uint32_t bits)
{
	const Seed seed{bits};
	std::string name = seed.MayPickWord(_name_danish_1, 0, 50);
	name += seed.PickWord(_name_danish_2, 7);
	return name + seed.PickWord(_name_danish_3, 16);
}

std::string MakeTurkishTownName(uint32_t bits)
{
	const Seed seed{bits};
	// Of 5 kinds, 3 and 4 are whole names, and 1 and 2 are prefix and suffix. Kind 0 has a middle
	// part instead, with a suffix behind it in one case of seven.
	const int kind = seed.Mod(0, 5);
	if (kind >= 3) return seed.ModWord(_name_turkish_real, 4);

	std::string name = _name_turkish_prefix[seed.Bits(2, 15)];
	if (kind > 0) return name + seed.ModWord(_name_turkish_suffix, 4);
	name += seed.ModWord(_name_turkish_middle, 4);
	if (seed.Mod(0, 7) == 0) name += seed.ModWord(_name_turkish_suffix, 10);
	return name;
}

std::string MakeItalianTownName(uint32_t bits)
{
	const Seed seed{bits};
	if (seed.Mod(0, 6) == 0) return seed.ModWord(_name_italian_real, 4);

	std::string name;
	if (seed.Bits(0, 7) == 0) name += seed.ModWord(_name_italian_pref, 11);
	// One bit chooses both the list of nouns and, below, the ending from mascul_femin_italian, so
	// that they agree.
	const int feminine = seed.Bits(15, 1);
	name += feminine ? seed.ModWord(_name_italian_1f, 4) : seed.ModWord(_name_italian_1m, 4);
	if (seed.Mod(3, 3) == 0) {
		name += seed.ModWord(_name_italian_2, 11);
		name += mascul_femin_italian[feminine];
	} else {
		name += seed.ModWord(_name_italian_2i, 16);
	}
	// Bits 15 and 16 must both be 0 to go on. Bit 15 is also the gender, so only masculine names
	// get a river or another addition.
	if (seed.Bits(15, 3) != 0) return name;

	if (seed.Bits(0, 0x20) != 0) {
		name += _name_italian_river1[seed.Bits(4, 3)];
		return name + seed.ModWord(_name_italian_river2, 16);
	}
	return name + seed.ModWord(_name_italian_3, 4);
}

std::string MakeCatalanTownName(uint32_t bits)
{
	const Seed seed{bits};
	if (seed.Mod(0, 3) == 0) return seed.ModWord(_name_catalan_real, 4);

	std::string name;
	if (seed.Bits(0, 1) == 0) name += seed.ModWord(_name_catalan_pref, 11);
	if (seed.Bits(15, 1) == 0) {
		name += seed.ModWord(_name_catalan_1m, 4);
		name += _name_catalan_2m[seed.Bits(11, 7)];
	} else {
		name += _name_catalan_1f[seed.Bits(4, 7)];
		name += _name_catalan_2f[seed.Bits(11, 7)];
	}
	// Only a remainder of 0, one in five, adds something more; bit 5 then chooses between the two
	// lists.
	if (seed.Mod(15, 5) != 0) return name;
	return name + (seed.Bits(0, 0x20) == 0 ? seed.ModWord(_name_catalan_3, 4) : seed.ModWord(_name_catalan_river1, 4));
}

} // namespace

// GenerateTownNameString finds a generator by its place and doesn't test the index, which must be
// below _nb_orig_names. Moving an entry would give its towns names of another style.
TownNameGenerator *const _town_name_generators[_nb_orig_names] = {
	MakeEnglishOriginalTownName,
	MakeFrenchTownName,
	MakeGermanTownName,
	MakeEnglishAdditionalTownName,
	MakeSpanishTownName,
	MakeSillyTownName,
	MakeSwedishTownName,
	MakeDutchTownName,
	MakeFinnishTownName,
	MakePolishTownName,
	MakeSlovakTownName,
	MakeNorwegianTownName,
	MakeHungarianTownName,
	MakeAustrianTownName,
	MakeRomanianTownName,
	MakeCzechTownName,
	MakeSwissTownName,
	MakeDanishTownName,
	MakeTurkishTownName,
	MakeItalianTownName,
	MakeCatalanTownName,
};

std::string GenerateTownNameString(size_t generator, uint32_t seed) { return _town_name_generators[generator](seed); }
