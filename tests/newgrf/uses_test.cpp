/** Things use the groups that their add-on gives them. */
#include <gtest/gtest.h>

#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "industry/industrytype.h"
#include "newgrf/infrastructure.h"
#include "newgrf/spritegroup.h"
#include "newgrf/station_spec.h"
#include "newgrf/vehicles.h"
#include "support/add_on_game.h"
#include "town/house.h"
#include "vehicle/engine.h"
#include "viewport/sprite_layout.h"

namespace {

// Knows no variables, which is enough for groups that answer with a fixed value.
struct Resolver final : ResolverObject {
	Resolver() : ResolverObject(nullptr) {}
	std::optional<uint32_t> GetVariable(uint8_t, uint8_t) const override { return {}; }
};

/** What a group answers; 0 for none. */
int Answer(const SpriteGroup *group)
{
	// Walk leads to the group at the end, or to null if there is none. Since 0 stands for no
	// answer, the groups of the tests answer 1 to 3.
	const SpriteGroup *last = Resolver().Walk(group);
	return last != nullptr ? last->GetCallbackResult().value_or(0) : 0;
}

constexpr CargoID PASSENGERS = 0;
constexpr CargoID COAL = 1;

} // namespace

TEST(GroupsOfAddOns, AreUsedByTheirThings)
{
	const AddOnGame game;
	game.Use(R"(
		add_on TEST "Groups" ""
		station 0: station_class TEST
		choose train one: value 1
		choose train two: value 2
		choose train three: value 3
		use train 0..1: one, 0 -> two, purchase -> three
		use train 27 behind: one, 0 -> two
		use station 0: one, 0 -> two, no_cargo -> three
		use canal 2 200: one
		use cargo 1: two
		use rail_type 0 9: one, 3 -> two, 99 -> three
		use canal 3: @99
		use house 5: one
	)");
	game.Load();
	// Canal 200, cargo 99 and set @99 do not exist, but such uses are passed over and do not
	// disable the file.
	EXPECT_EQ(_grfconfig[0]->status, GRF_STATUS_ACTIVATED);

	const auto get_engine = [](uint16_t id) { return GetNewEngineID(_grf_files[0].get(), VEH_TRAIN, id); };
	const Engine *train = Engine::Get(get_engine(1));
	EXPECT_EQ(Answer(train->addon.groups[CT_DEFAULT]), 1);
	EXPECT_EQ(Answer(train->addon.groups[PASSENGERS]), 2);
	EXPECT_EQ(Answer(train->addon.groups[CT_PURCHASE]), 3);
	// The entry for coal itself stays empty. Taking the default instead is up to whoever looks for
	// a group.
	EXPECT_EQ(Answer(train->addon.groups[COAL]), 0);
	EXPECT_EQ(GetEngineGRF(train->index), _grf_files[0].get());

	const EngineID wagon = get_engine(27);
	// The wagons "behind" belong to the engines of the last use before, trains 0 and 1. Coal has
	// no set of its own there and gets the default, one, while passengers get two.
	EXPECT_EQ(Answer(GetWagonOverrideSpriteSet(wagon, COAL, get_engine(0))), 1);
	EXPECT_EQ(Answer(GetWagonOverrideSpriteSet(wagon, PASSENGERS, train->index)), 2);
	// Wagon 27 is not among those engines, so nothing is overridden behind it.
	EXPECT_EQ(GetWagonOverrideSpriteSet(wagon, COAL, wagon), nullptr);
	// What is used behind an engine must not become the wagon's own group.
	EXPECT_EQ(Answer(Engine::Get(wagon)->addon.groups[CT_DEFAULT]), 0);

	// Two classes exist without the add-on, so the new one has number 2.
	ASSERT_EQ(GetNumStationClasses(), 3u);
	const StationSpec *station = GetCustomStationSpec(static_cast<StationClassID>(2), 0);
	ASSERT_NE(station, nullptr);
	EXPECT_EQ(Answer(station->addon.groups[CT_DEFAULT]), 1);
	EXPECT_EQ(Answer(station->addon.groups[PASSENGERS]), 2);
	EXPECT_EQ(Answer(station->addon.groups[CT_DEFAULT_NA]), 3);

	EXPECT_EQ(Answer(_water_feature[CF_DIKES].addon.groups[0]), 1);
	// Canal 3 was given set @99, which does not exist, and so it has no group.
	EXPECT_EQ(Answer(_water_feature[CF_ICON].addon.groups[0]), 0);
	EXPECT_EQ(Answer(CargoSpec::Get(COAL)->addon.groups[0]), 2);
	EXPECT_EQ(Answer(_railtypes[RAILTYPE_RAIL].sprite_groups[3]), 2);
	EXPECT_EQ(Answer(_railtypes[RAILTYPE_RAIL].sprite_groups[2]), 0);
}

TEST(GroupsOfAddOns, EndWithPicturesLayoutsOrAmounts)
{
	const AddOnGame game;
	game.Use(R"(
		add_on TEST "Groups" ""
		sprites train: empty = 4x4 red * 3, full = 4x4 blue * 3
		look train wagon: empty full, loading full
		use train 0: wagon
		house 0: substitute 4
		sprites house: brick = 4x4 red * 2, wood = 4x4 blue * 2
		layout house hut: ground 1420 transparent, building wood recolour 775 at 1 2 3 size 4 5 6, joined 9 at 7 8
		use house 0: hut
		layout house hut: ground @7
		house 1: substitute 4
		use house 1: hut
		industry 0: substitute 4
		production mine: takes 1 0 -1, makes 5 2, again 1
		use industry 0: mine
	)");
	game.Load();
	const GRFFile &file = *_grf_files[0];
	// The cast gives null for a group of another kind, so each one is asserted before it is read.
	const auto *wagon = dynamic_cast<const RealSpriteGroup *>(
		Engine::Get(GetNewEngineID(&file, VEH_TRAIN, 0))->addon.groups[CT_DEFAULT]);
	ASSERT_NE(wagon, nullptr);
	ASSERT_EQ(wagon->loaded.size(), 2u);
	ASSERT_EQ(wagon->loading.size(), 1u);
	EXPECT_EQ(wagon->loaded[0]->GetResult(), ADD_ON_START);
	// The sprites are numbered in the order of the file: "empty" takes the first three, so "full"
	// begins at 3.
	EXPECT_EQ(wagon->loaded[1]->GetResult(), ADD_ON_START + 3);
	EXPECT_EQ(wagon->loading[0]->GetNumResults(), 3);

	const auto *hut = dynamic_cast<const TileLayoutSpriteGroup *>(file.house_specs[0]->addon.groups[0]);
	ASSERT_NE(hut, nullptr);
	EXPECT_EQ(hut->num_building_stages, 2);
	EXPECT_EQ(hut->dts->ground, (PalSpriteID{1420 | SPRITE_MODIFIER_TRANSPARENT, 0}));
	const DrawTileSeqItem *parts = hut->dts->seq;
	// The trains' six sprites and the two of "brick" come before "wood".
	constexpr SpriteID WOOD = ADD_ON_START + 6 + 2;
	EXPECT_EQ(parts[0].image, (PalSpriteID{WOOD | SPRITE_MODIFIER_CUSTOM | SPRITE_MODIFIER_RECOLOUR, 775}));
	EXPECT_EQ(parts[0].size_z, 6);
	// A joined part hangs on the building before it and has no box of its own, just an offset,
	// here 7 and 8.
	EXPECT_FALSE(parts[1].IsParentSprite());
	EXPECT_EQ(parts[1].delta_y, 8);
	EXPECT_TRUE(parts[2].IsTerminator());

	// House 1 is used after "hut" was defined again, so it gets the second layout, while house 0
	// keeps the first.
	const auto *broken = dynamic_cast<const TileLayoutSpriteGroup *>(file.house_specs[1]->addon.groups[0]);
	ASSERT_NE(broken, nullptr);
	EXPECT_EQ(broken->dts->ground, (PalSpriteID{SPR_QUERY, 0})) << "there is no such set";

	const auto *mine = dynamic_cast<const IndustryProductionSpriteGroup *>(file.industry_specs[0]->addon.groups[0]);
	ASSERT_NE(mine, nullptr);
	EXPECT_EQ(mine->subtract_input[2], -1);
	EXPECT_EQ(mine->add_output[1], 2);
	EXPECT_EQ(mine->again, 1);
}

/** What a file says of wagons must not depend on the game before. */
TEST(GroupsOfAddOns, AreForgottenBeforeTheNextGame)
{
	const AddOnGame game;
	game.Use("add_on TEST \"\" \"\"\nchoose train one: value 1\nuse train 0: one");
	game.Load();
	_grfconfig.clear();
	// Uses wagons "behind" without naming engines before. If the train 0 of the first game were
	// remembered, it would get an override here.
	game.Use("add_on NEXT \"\" \"\"\nchoose train one: value 1\nuse train 27 behind: one");
	game.Load();
	// The file that gave train 0 its group is no longer used either, so that group must be gone as
	// well.
	for (const Engine *e : Engine::Iterate()) {
		EXPECT_TRUE(e->overrides.empty());
		EXPECT_EQ(e->addon.groups[CT_DEFAULT], nullptr);
	}
}
