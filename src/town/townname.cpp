/** What towns are called, and how a new one gets a name that is free. */
#include "town/townname.h"

#include "base/random_func.h"
#include "catalogue/texts/townname.h"
#include "newgrf/townnames.h"
#include "settings/game_settings.h"
#include "text/names.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/townname_generators.h"

/** After so many names that are taken, a town stays without one, and is not founded. */
static constexpr int MAX_TRIES = 1000;

TownNameParams::TownNameParams(const Town *t) : grfid(t->name_grfid), type(t->name_style)
{
	// A town whose add-on is gone gets a name of the first built-in style from the same seed,
	// rather than none.
	if (this->grfid != 0 && !HasGRFTownName(this->grfid)) *this = TownNameParams(0, TXT_TOWNNAME_GENERATED);
}

TownNameParams TownNameParams::FromSetting(unsigned town_name)
{
	if (town_name < _nb_orig_names) return {0, static_cast<uint16_t>(TXT_TOWNNAME_GENERATED + town_name)};
	// Add-on styles are counted on behind the built-in ones: with 21 of those, setting 23 is
	// add-on style 2.
	const int style = static_cast<int>(town_name) - _nb_orig_names;
	return {GetGRFTownNameId(style), GetGRFTownNameType(style)};
}

std::string GetTownName(const TownNameParams &params, uint32_t seed)
{
	if (params.grfid != 0) return GRFTownNameGenerate(params.grfid, params.type, seed);
	return GetString(params.type, {seed});
}

std::string GetTownName(const Town *t) { return GetTownName(TownNameParams(t), t->name_seed); }

/** The name under which players know a town. */
static std::string GetShownName(const Town *t) { return t->custom_name.empty() ? GetTownName(t) : t->custom_name; }

Naming GetTownNaming(uint32_t town)
{
	const Town *t = Town::GetIfValid(town);
	if (t == nullptr) return {};
	return {.given = GetShownName(t)};
}

// Counts bytes, not letters: ä takes two.
static bool FitsTownName(const std::string &name) { return name.size() < MAX_LENGTH_TOWN_NAME_BYTES; }

bool VerifyTownName(uint32_t seed, const TownNameParams &params)
{
	const std::string name = GetTownName(params, seed);
	if (!FitsTownName(name)) return false;
	for (const Town *t : Town::Iterate()) {
		// Custom names count too, so a generated name is not free if a player has given it to
		// another town.
		if (GetShownName(t) == name) return false;
	}
	return true;
}

FreeTownNames::FreeTownNames() : params(TownNameParams::FromSetting(_settings_game.game_creation.town_name))
{
	// Read once: whoever founds a town afterwards must call Take, or Find can offer its name
	// again.
	for (const Town *t : Town::Iterate()) this->taken.insert(GetShownName(t));
}

std::optional<uint32_t> FreeTownNames::Find() const
{
	for (int i = 0; i < MAX_TRIES; i++) {
		// InteractiveRandom leaves the game's own random sequence alone, however many tries it
		// takes.
		const uint32_t seed = InteractiveRandom();
		const std::string name = GetTownName(this->params, seed);
		if (FitsTownName(name) && !this->taken.contains(name)) return seed;
	}
	return std::nullopt;
}

// Makes the names of all towns for a single search, so founding many is cheaper with one
// FreeTownNames.
std::optional<uint32_t> GenerateTownName() { return FreeTownNames().Find(); }
