/** Add-ons come from strangers: whatever stands in them, they load or are off, and what they brought can be shown. */
#include <cstdlib>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>

#include "catalogue/texts/newgrf.h"
#include "newgrf/spritegroup.h"
#include "newgrf/storage.h"
#include "newgrf/texts.h"
#include "newgrf/townnames.h"
#include "support/add_on_game.h"
#include "support/paths.h"
#include "text/strings_func.h"

namespace {

/** Reads whatever a player could come to see. */
void ReadAllTexts()
{
	// Texts may take values from this stack while they are put together, so it has to be in use
	// during the loop and released after it.
	PrepareTextRefStackUsage(12);
	constexpr unsigned MAX_TEXTS = 6144;
	for (unsigned text = TXT_NEWGRF_TEXT; text < TXT_NEWGRF_TEXT + MAX_TEXTS; text++) {
		if (!GetStringPtr(static_cast<StringID>(text)).empty()) GetString(static_cast<StringID>(text));
	}
	StopTextRefStackUsage();
	for (int style = 0; style < static_cast<int>(GetGRFTownNameList().size()); style++) {
		// No bits, a mixture and all bits: the outer two reach the first and the last choice of
		// each part of a name.
		for (const uint32_t seed : {0U, 0x12345678U, ~0U}) {
			GRFTownNameGenerate(GetGRFTownNameId(style), GetGRFTownNameType(style), seed);
		}
	}
}

/** Something that knows of itself whatever groups ask. */
struct AnyThing final : ResolverObject {
	using ResolverObject::ResolverObject;
	uint32_t GetRandomBits() const override { return 0x12345678; }
	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		// There is always an answer, so no group ends early because a variable is unknown. The
		// largest product, 255 * 255, fits easily.
		return variable * parameter;
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override
	{
		// A damaged file may leave a group without any sprites, and back() must not be called on
		// an empty list.
		return group.loaded.empty() ? nullptr : group.loaded.back();
	}
};

void AskAllGroups()
{
	for (const SpriteGroup *group : SpriteGroup::Iterate()) {
		for (const uint8_t trigger : {0, 1}) {
			// The file is looked up inside the loop, so nothing is asked of it when a copy was too
			// damaged to leave any groups.
			AnyThing object(_grf_files[0].get());
			object.trigger = trigger;
			object.Walk(group);
		}
	}
	// Groups can write to storage while they are walked; that must not carry over to the next
	// copy.
	ClearStorageChanges(false);
}

/** Many records that decide and tell, few that draw. */
constexpr const char *SMALL_FILE = R"(
add_on "TEST" "Small" "For tests"
set $0 = $0x83 add 3
set $1 = game 0x13
set $2 = $1 of "TEST"
reserve $3 = 3 cargo operation 0
reserve $4 = 2 sprites operation 0
label 1
set $5 = $5 add 1
skip 1 if $5 below 9 bytes 4
patch: 3 = $4 bytes 2, 1 = $5 bytes 1 added
replace: 16 = 2x2 red * 2
switch_off "NONE"
name train 0: english "Swift {word} {text}{9A}\x04\x02", german "Säge {dword}"
name ship 300: any "Barge"
text 0xD000: any "{81}\x00\xD0{81}\x01\xD0 twice{rotate}{drop}{money}{9A}\x03\x01\x02{text}"
text 0xD001: any "{81}\x00\xD0{81}\x00\xD0"
translate "TEST" 0xD001: "Other" "Third"
towns 0: bits 0 2 "North" "South" * 3
towns 1: style english "Coast", bits 4 1 @0 "East", bits 5 1 "ham" "port"
towns 0: bits 0 2 @1 @0 * 3
error notice: any "My own" "words" $1 $2
)";

} // namespace

/** QUARVEX_DAMAGES tells how many copies are tried of each file. */
TEST(DamagedAddOns, DoNoHarm)
{
	std::ifstream everything(std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt");
	const char *wanted = std::getenv("QUARVEX_DAMAGES");
	// Text that is no number counts as 0, and then no copy is tried.
	const uint32_t copies = wanted != nullptr ? static_cast<uint32_t>(std::atoi(wanted)) : 150;
	const AddOnGame game;
	for (const std::string &text :
		{std::string(SMALL_FILE), std::string(std::istreambuf_iterator<char>(everything), {})}) {
		const AddOn whole = MakeAddOn(text);
		// The seed alone decides the damage, so a copy that fails can be made again.
		for (uint32_t seed = 0; seed < copies; seed++) {
			_grfconfig.clear();
			const AddOn damaged = whole.Damaged(seed);
			// Every fourth copy is also cut short, ever later: of 150, number 0 keeps nothing and
			// number 76 about half. The product comes first, as seed / copies would be 0.
			game.Use(seed % 4 == 0 ? damaged.Cut(damaged.bytes.size() * seed / copies) : damaged);
			game.Load();
			// Nothing is compared here: the test passes when loading, reading and asking all come
			// to an end.
			ReadAllTexts();
			AskAllGroups();
		}
	}
}
