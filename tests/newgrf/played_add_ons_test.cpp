/** Add-ons come from strangers: whatever stands in them, what they sell can be bought, and what they show looked at. */
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>

#include "company/company_base.h"
#include "company/company_func.h"
#include "map/water.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "support/add_on.h"
#include "support/curious_player.h"
#include "support/damages.h"
#include "support/generated_world.h"
#include "support/scenery.h"
#include "support/temp_directory.h"
#include "support/test_screen.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** What comes of a world with an add-on; other numbers tell how the program ended. */
enum Outcome { PLAYED = 10, PLAYED_WITHOUT_IT, OFF_WITHOUT_REASON };

class PlayedAddOns : public GeneratedWorld {
protected:
	/** On the first tile where it can stand. */
	static TileIndex BuildSomewhere(auto cmd, const auto &what)
	{
		TileIndex tile = 0;
		while (tile < MapSize() && DoCommand(tile, what, DCF_EXECUTE, cmd).Failed()) tile++;
		return tile;
	}

	/** Buys a vehicle of each model, and sends it off. */
	static void BuyEverything(VehicleType type, auto cmd, TileIndex depot)
	{
		for (Engine *e : Engine::Iterate()) {
			if (e->type != type) continue;
			e->available_to = EVERY_COMPANY;
			if (DoCommand(depot, VehicleToBuild{e->index}, DCF_EXECUTE, cmd).Failed()) continue;
			DoCommand(0, VehicleToStartStop{_new_vehicle_id}, DCF_EXECUTE, CMD_START_STOP_VEHICLE);
		}
	}

	static void FoundCompany()
	{
		Company *company = DoStartupNewCompany(false);
		company->money = 100'000'000;
		SetLocalCompany(company->index);
		const ActAs player(company->index);
		BuyEverything(VEH_TRAIN, CMD_BUILD_RAIL_VEHICLE, BuildSomewhere(CMD_BUILD_TRAIN_DEPOT, TrainDepotToBuild{}));
		BuyEverything(VEH_ROAD, CMD_BUILD_ROAD_VEH, BuildSomewhere(CMD_BUILD_ROAD_DEPOT, RoadDepotToBuild{}));
		BuyEverything(VEH_SHIP, CMD_BUILD_SHIP, BuildSomewhere(CMD_BUILD_SHIP_DEPOT, ShipDepotToBuild{AXIS_X}));
	}

	/** Makes a world, buys and sees all there is, and plays for a month. */
	Outcome Play(const AddOn &file) const
	{
		constexpr int MONTH = 31 * DAY_TICKS;
		const TestScreen screen("8bpp-optimized", 640, 480);
		this->dir.Write("data/odd.grf", file.bytes);
		const GRFConfig &config = *_grfconfig.emplace_back(std::make_unique<GRFConfig>("odd.grf"));
		FillGRFDetails(_grfconfig.back().get(), false);
		Generate();
		FoundCompany();
		const ViewPort map = WholeMap(ZOOM_OUT_8X);
		DrawView(map, map.width, map.height);
		LookAtEverything();
		for (int tick = 0; tick < MONTH; tick++) StateGameLoop();
		if (config.status == GRF_STATUS_ACTIVATED) return PLAYED;
		return config.error.has_value() ? PLAYED_WITHOUT_IT : OFF_WITHOUT_REASON;
	}

	const TempDirectory dir;
};

} // namespace

TEST_F(PlayedAddOns, CanBeBoughtAndLookedAtHoweverDamaged)
{
	_searchpaths[SP_WORKING_DIR] = this->dir.path;
	std::ifstream everything(std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt");
	const AddOn whole = MakeAddOn(std::string(std::istreambuf_iterator<char>(everything), {}));
	const DamagesToTry damages(20);
	for (int number = damages.first; number < damages.End(); number++) {
		const int outcome = PlayInOwnProcess([&] { return this->Play(whole.Damaged(number)); });
		EXPECT_TRUE(outcome == PLAYED || outcome == PLAYED_WITHOUT_IT)
			<< "damage " << number << " ends with " << outcome;
	}
}
