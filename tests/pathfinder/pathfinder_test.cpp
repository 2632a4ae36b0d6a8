/*
 * Checks that the track layout version moves when land, a setting, an owner or the add-ons change
 * for real, and that the depot search range of a vehicle follows the pathfinder set for its type.
 */
#include "pathfinder/pathfinder.h"

#include "command/setting_cmd.h"
#include "newgrf/reload.h"
#include "settings/find_setting.h"
#include "support/land_world.h"

namespace {

using PathfinderDoor = LandWorld;

// The version is read anew before each change, so that no step can pass on the strength of the one
// before it. Commands that are merely tested must leave it alone.
TEST_F(PathfinderDoor, HearsOfWhateverMakesAWayLonger)
{
	int penalty = -1;
	GetSettingFromName("pf.zodi.rail_slope_penalty", &penalty);
	ASSERT_GE(penalty, 0);
	const TileIndex hill = TileXY(20, 20);
	const NewSettingValue dear_slopes{static_cast<uint32_t>(penalty), 500};

	uint32_t before = GetTrackLayoutVersion();
	ASSERT_TRUE(Test(CMD_TERRAFORM_LAND, hill, Raise(SLOPE_N)).Succeeded());
	ASSERT_TRUE(Test(CMD_CHANGE_SETTING, 0, dear_slopes).Succeeded());
	EXPECT_EQ(GetTrackLayoutVersion(), before) << "nothing was changed yet";

	ASSERT_TRUE(Do(CMD_TERRAFORM_LAND, hill, Raise(SLOPE_N)).Succeeded());
	EXPECT_NE(GetTrackLayoutVersion(), before) << "land";
	before = GetTrackLayoutVersion();
	ASSERT_TRUE(Do(CMD_CHANGE_SETTING, 0, dear_slopes).Succeeded());
	EXPECT_NE(GetTrackLayoutVersion(), before) << "a setting";
	before = GetTrackLayoutVersion();
	ChangeOwnershipOfCompanyItems(this->company->index, DoStartupNewCompany(false)->index);
	EXPECT_NE(GetTrackLayoutVersion(), before) << "a takeover";
	before = GetTrackLayoutVersion();
	ReloadNewGRFData();
	EXPECT_NE(GetTrackLayoutVersion(), before) << "add-ons";
}

TEST_F(PathfinderDoor, ServesVehiclesAsFarAsTheirPathfinderLooks)
{
	// Two different limits show by the answer which pathfinder was asked; the 1200 for ships
	// equals neither.
	_settings_game.pf.npf.maximum_go_to_depot_penalty = 3000;
	_settings_game.pf.zodi.maximum_go_to_depot_penalty = 4000;
	_settings_game.pf.pathfinder_for_trains = VPF_NPF;
	EXPECT_EQ(GetMaxServiceDepotCost(VEH_TRAIN), 3000u);
	EXPECT_EQ(GetMaxServiceDepotCost(VEH_ROAD), 4000u);
	EXPECT_EQ(GetMaxServiceDepotCost(VEH_SHIP), 1200u);
}

} // namespace
