/** A running game gets other add-ons: what was built and bought goes on. */
#include "newgrf/reload.h"

#include "company/company_base.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "saveload/saveload_func.h"
#include "support/add_on.h"
#include "support/busy/business.h"
#include "support/founder.h"
#include "support/generated_world.h"
#include "support/temp_directory.h"
#include "town/town.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr uint32_t RACK = LettersToNumber("RACK");
constexpr uint32_t TUBE = LettersToNumber("TUBE");
// No add-on here brings this label; track gets it when the add-on of its own rail type has gone.
constexpr uint32_t RAIL = LettersToNumber("RAIL");

class ChangedAddOns : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		// FillGRFDetails is given a bare file name, so the folder has to be a search path before
		// Use is called.
		_searchpaths[SP_AUTODOWNLOAD_DIR] = this->dir.path;
		// These calls set the order of _grfconfig: RACK is entry 0 and TUBE entry 1. Both are
		// listed before Generate makes the world.
		this->Use("RACK", 0);
		this->Use("TUBE", 1);
		ScanNewGRFFiles();
		Generate(GW_EMPTY);
		Town::Create(TileXY(50, 50));
		_current_company = _local_company = DoStartupNewCompany(false)->index;
	}
	// The list is global and would otherwise hand these add-ons on to the next test.
	void TearDown() override { _grfconfig.clear(); }

	/** An add-on with a rail type, on which one of the game's models runs from now on. */
	void Use(const std::string &label, EngineID model)
	{
		this->dir.Write("data/" + label + ".grf",
			MakeAddOn("add_on " + label + " \"\" \"\"\nrail_type 0: label " + label + "\nglobal 0: rail_type_table " +
					  label + "\ntrain " + std::to_string(model) + ": railtype 0, climates 15")
				.bytes);
		this->UseAgain(label);
	}
	static void UseAgain(const std::string &label)
	{
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>(label + ".grf")).get(), false);
	}

	/** A line with a train on it. */
	static VehicleID OpenLine(unsigned y, uint32_t label, EngineID model)
	{
		const RailType type = GetRailTypeByLabel(label);
		const TileIndex depot = TileXY(10, y);
		Must(CMD_BUILD_TRAIN_DEPOT, depot, {type, DIAGDIR_SW});
		// The depot stands at x 10 and the track covers x 11 to 40, so x 20, where GetLabel looks,
		// lies on it.
		Must(CMD_BUILD_RAILROAD_TRACK, depot + 1, {.end = depot + 30, .rail_type = type});
		Must(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{model}.Pack());
		Must(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{_new_vehicle_id}.Pack());
		return _new_vehicle_id;
	}

	static bool Runs(VehicleID vehicle)
	{
		const Train *train = Train::Get(vehicle);
		int moves = 0;
		// The line follows the x axis, so a move shows in x_pos. Counting ticks with a move, not
		// comparing both ends, also accepts a train that turned and came back.
		for (int tick = 0; tick < 300; tick++) {
			const int32_t before = train->x_pos;
			StateGameLoop();
			moves += train->x_pos != before;
		}
		return moves > 10;
	}

	static uint32_t GetLabel(unsigned y) { return GetRailTypeInfo(GetRailType(TileXY(20, y)))->label; }

	const TempDirectory dir;
};

} // namespace

TEST_F(ChangedAddOns, LeaveTracksAndTrainsAsTheyWere)
{
	const VehicleID on_rack = OpenLine(10, RACK, 0), in_tube = OpenLine(20, TUBE, 1);
	const auto expect = [&](uint32_t first, uint32_t second) {
		EXPECT_EQ(GetLabel(10), first);
		EXPECT_EQ(GetLabel(20), second);
		EXPECT_TRUE(Runs(on_rack));
		EXPECT_TRUE(Runs(in_tube));
	};
	expect(RACK, TUBE);

	std::swap(_grfconfig[0], _grfconfig[1]);
	ReloadNewGRFData();
	expect(RACK, TUBE);

	// After the swap the list is TUBE, RACK, so entry 1 is RACK. Its track becomes RAIL, and the
	// train has to go on there.
	_grfconfig.erase(_grfconfig.begin() + 1);
	ReloadNewGRFData();
	expect(RAIL, TUBE);
	const std::string file = this->dir.path + "game.sav";
	ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
	ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK);
	expect(RAIL, TUBE);

	/* The model needs its own rails again, and those have gone. */
	UseAgain("RACK");
	ReloadNewGRFData();
	EXPECT_FALSE(Runs(on_rack));
	// UseAgain put RACK at the end, so this removes it and the train can run on RAIL again.
	_grfconfig.pop_back();
	ReloadNewGRFData();
	expect(RAIL, TUBE);
}
