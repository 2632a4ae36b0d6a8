/**
 * Open windows tell the truth, whatever changes below them.
 */
#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "base/date_func.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/setting_cmd.h"
#include "company/economy.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/building_site.h"
#include "gui/console/setting_console.h"
#include "gui/garage.h"
#include "gui/map/industry_gui.h"
#include "gui/options/cheat_gui.h"
#include "gui/options/newgrf_picker.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "gui/vehicle_site.h"
#include "newgrf/grf_config.h"
#include "newgrf/reload.h"
#include "settings/climate_type.h"
#include "settings/find_setting.h"
#include "settings/game_settings.h"
#include "station/port_cmd.h"
#include "station/station_map.h"
#include "support/add_on_game.h"
#include "vehicle/engine.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehiclelist.h"
#include "window/sortlist.h"

namespace {

/** A window that is open while something happens. */
class Witness {
public:
	// The window must be open already: it is found by class and number each time, and nothing here
	// opens it.
	Witness(Robot &robot, WindowClass cls, int number) : robot(robot), cls(cls), number(number)
	{
		this->robot.Wait(5); // until its border is no longer white
	}
	// All windows that aren't vital go with the witness, so a later one needs its window opened
	// again. A witness without a name closes them at the end of its own statement.
	~Witness() { DeleteAllNonVitalWindows(); }

	/** It shows the change at once, and nothing that would be gone if it were drawn anew. */
	void Sees(const char *what, const std::function<void()> &change)
	{
		this->robot.MoveTo({639, 300}); // out of the picture
		const Picture before = this->GetPicture();
		change();
		this->robot.Wait(2);
		const Picture after = this->GetPicture();
		EXPECT_FALSE(after == before) << what;

		// The pointer is part of the same pixels, so it is taken away before everything is drawn
		// again. If the full drawing equals the picture from the window's own repaints, nothing
		// stale was left and nothing missed.
		UndrawMouseCursor();
		MarkWholeScreenDirty();
		DrawDirtyBlocks();
		EXPECT_TRUE(this->GetPicture() == after) << what;
	}

private:
	using Picture = std::vector<uint32_t>;

	Picture GetPicture() const
	{
		const Window *w = FindWindowById(this->cls, this->number);
		const auto *pixels = static_cast<const uint32_t *>(_screen.dst);
		Picture picture;
		for (int y = w->top; y < w->top + w->height; y++) {
			// Pixels are 32 bits wide and pitch counts pixels, not bytes. A window that grows or
			// shrinks gives another number of pixels, and so an unequal picture.
			const uint32_t *row = pixels + y * _screen.pitch + w->left;
			picture.insert(picture.end(), row, row + w->width);
		}
		return picture;
	}

	Robot &robot;
	WindowClass cls;
	int number;
};

void Set(const char *setting, int value) { IConsoleSetSetting(setting, value); }

} // namespace

TEST(HonestWindows, ShowVehiclesAsTheyAre)
{
	PlayOnBuildingSite([](Robot &robot) {
		constexpr EngineID CARRIAGE = 27;
		constexpr int OPTIONS = 2;
		// The bit for mail lets the refit command below be accepted.
		Engine::Get(CARRIAGE)->info.refit_mask = 1 << CARGO_MAIL;
		const Garage garage(VEH_TRAIN);
		Vehicle *train = garage.Buy();
		ShowVehicleRefitWindow(train, INVALID_VEH_ORDER_ID, nullptr);
		{
			Witness refit(robot, WCL_VEHICLE_REFIT, train->index);
			refit.Sees("a carriage that can be refitted", [&] {
				const TrainPartToMove carriage{.part = garage.Buy(CARRIAGE)->index, .behind = train->Last()->index};
				DoCommandP(0, carriage, CMD_MOVE_RAIL_VEHICLE);
			});
			robot.ClickRow(WCL_VEHICLE_REFIT, train->index, OPTIONS, 0);
			refit.Sees("a partner has refitted it", [&] {
				DoCommandP(
					train->tile, VehicleRefit{.vehicle = train->index, .cargo = CARGO_MAIL}, CMD_REFIT_RAIL_VEHICLE);
			});
			refit.Sees("the train starts", [&] {
				DoCommandP(0, VehicleToStartStop{train->index, false}, CMD_START_STOP_VEHICLE);
			});
		}

		// Both garages build on the same tile, so the site must be cleared before the second. The
		// train is not to be used after that.
		ClearBuildingSite();
		const Garage buses(VEH_ROAD);
		buses.Buy();
		ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, VEH_ROAD);
		Witness(robot, WCL_REPLACE_VEHICLE, VEH_ROAD).Sees("three buses", [&] {
			buses.Buy();
			buses.Buy();
		});
		ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, VEH_TRAIN);
		Witness(robot, WCL_REPLACE_VEHICLE, VEH_TRAIN).Sees("trains keep their length", [] {
			const auto row = static_cast<uint32_t>(GetCompanySettingIndex("company.renew_keep_length"));
			DoCommandP(0, NewSettingValue{row, 1}, CMD_CHANGE_COMPANY_SETTING); // it may come late
		});
	});
}

/** A part that carries nothing needs no line. */
TEST(HonestWindows, FitALongBusAfterARefit)
{
	PlayOnBuildingSite([](Robot &) {
		constexpr EngineID BUS = 116;
		const AddOnGame game;
		// Callback 0x16 asks for the parts: 1 is answered at the first question and 0xFF ends the
		// list, so the bus gets one further part, BUS + 1. Callback 0x15 sets the capacity after a
		// refit to 0, which leaves both without a load.
		game.Use(R"(
			add_on TEST "Buses" ""
			road_vehicle 0: callback_mask 0x18
			choose road_vehicle parts: callback_param1, 1 -> 1, else -> 0xFF
			choose road_vehicle answer: callback, 0x15 -> 0, 0x16 -> parts, else -> none
			use road_vehicle 0: answer
		)");
		_settings_game.vehicle.dynamic_engines = false; // it changes the bus that is there
		ReloadNewGRFData();
		const Garage garage(VEH_ROAD);
		// Loading add-ons sets the engines up anew, so the masks are written after it, and the
		// garage, which puts the engines on sale, is built after it too.
		for (const EngineID part : {BUS, EngineID{BUS + 1}}) Engine::Get(part)->info.refit_mask = 1 << CARGO_MAIL;
		const Vehicle *bus = garage.Buy(BUS);
		ASSERT_TRUE(bus->HasArticulatedPart());
		ShowVehicleDetailsWindow(bus);
		const Window *details = FindWindowById(WCL_VEHICLE_DETAILS, bus->index);
		// The height is copied, for details points to the window itself, which shrinks.
		const int height = details->height;
		DoCommandP(bus->tile, VehicleRefit{.vehicle = bus->index, .cargo = CARGO_MAIL}, CMD_REFIT_ROAD_VEH);
		EXPECT_EQ(bus->cargo_capacity, 0);
		EXPECT_LT(details->height, height);
	});
}

TEST(HonestWindows, ShowWhichOrderAnAircraftFollows)
{
	PlayOnBuildingSite([](Robot &robot) {
		vehicle_site::Build();
		const TileIndex second = vehicle_site::At(20, 20);
		const AirportToBuild airport{.join = {NEW_STATION, true}};
		ASSERT_TRUE(DoCommandP(second, airport, CMD_BUILD_AIRPORT).Succeeded());
		Vehicle *aircraft = Vehicle::Get(vehicle_site::Buy(VEH_AIRCRAFT));
		for (const TileIndex tile : {vehicle_site::AIRPORT, second}) {
			Order order;
			order.MakeGoToStation(GetStationIndex(tile));
			order.SetStopLocation(OSL_PLATFORM_FAR_END);
			vehicle_site::AddOrder(aircraft->index, order);
		}
		ShowVehicleListWindow(_local_company, VEH_AIRCRAFT, VLK_COMPANY, _local_company);
		Witness list(
			robot, WCL_AIRCRAFT_LIST, MakeVehicleListNumber(VLK_COMPANY, VEH_AIRCRAFT, _local_company, _local_company));
		list.Sees("the next order", [&] { aircraft->IncrementOrderIndex(); });
	});
}

TEST(HonestWindows, ShowWhatFollowsFromSettings)
{
	PlayOnBuildingSite([](Robot &robot) {
		const Garage garage(VEH_TRAIN);
		const Vehicle *train = garage.Buy();
		ShowBuildVehicleWindow(garage.depot, VEH_TRAIN);
		{
			Witness models(robot, WCL_BUILD_VEHICLE, static_cast<int>(garage.depot));
			// The settings stay changed from one check to the next. Each must get a value that it
			// doesn't have yet, or the picture would stay the same and the check fail.
			models.Sees("tractive effort", [] { Set("vehicle.train_acceleration_model", 1); });
			models.Sees("a longer life", [] { Set("vehicle.extend_vehicle_life", 10); });
			models.Sees("electric engines on these rails", [] { Set("vehicle.disable_elrails", 1); });
		}
		ShowOrdersWindow(train);
		{
			Witness orders(robot, WCL_VEHICLE_ORDERS, train->index);
			// Both directions are tried, and timetables must be on at the beginning.
			orders.Sees("no timetables", [] { Set("order.timetabling", 0); });
			orders.Sees("timetables", [] { Set("order.timetabling", 1); });
		}
		// The status bar is there from the start, so nobody opens it.
		Witness(robot, WCL_STATUS_BAR, 0).Sees("a short date", [] { Set("gui.status_long_date", 0); });
	});
}

TEST(HonestWindows, ShowPricesDatesAndFiles)
{
	PlayOnBuildingSite([](Robot &robot) {
		constexpr EngineID NEW_MODEL = 0;
		const auto inflate = [] {
			// Prices are worked out from the inflation, so they must be computed again after it.
			// It is applied twice, which makes the factor 9 in all.
			_economy.price_inflation *= 3;
			RecomputePrices();
		};
		ShowBuildIndustryWindow();
		Witness(robot, WCL_BUILD_INDUSTRY, 0).Sees("inflation", inflate);
		ShowEnginePreviewWindow(NEW_MODEL);
		Witness(robot, WCL_ENGINE_PREVIEW, NEW_MODEL).Sees("inflation", inflate);
		ShowBuildIndustryWindow();
		const Window *industries = FindWindowById(WCL_BUILD_INDUSTRY, 0);
		const int count = industries->vscroll.count;
		_settings_game.game_creation.landscape = CLIMATE_TOYLAND; // as the cheat does
		ReloadNewGRFData();
		EXPECT_NE(industries->vscroll.count, count) << "toys need fewer factories";
		ShowCheatWindow();
		// The next tick completes the day, so the date changes within the two ticks that Sees
		// waits.
		Witness(robot, WCL_CHEATS, 0).Sees("a new day", [] { _date_fract = DAY_TICKS - 1; });
		ShowNewGRFPicker(nullptr, _grfconfig);
		Witness(robot, WCL_SAVELOAD, 0).Sees("a downloaded add-on", [] {
			_all_grfs.push_back(std::make_unique<GRFConfig>("new.grf"));
			InvalidateWindowClassesData(WCL_SAVELOAD);
		});
	});
}

/** Another language has other names. */
TEST(HonestWindows, SortListsByTheNamesThatTheyShow)
{
	PlayOnBuildingSite([](Robot &) {
		constexpr int CRITERION = 2;
		constexpr int BY_NAME = 5;
		ShowBuildVehicleWindow(Garage(VEH_SHIP).depot, VEH_SHIP);
		Window *w = FindWindowByClass(WCL_BUILD_VEHICLE);
		w->HandleDropdownSelect(CRITERION, BY_NAME);
		w->OnPaint();
		// The cast isn't checked, so its types must be those with which the window made its list.
		const auto &models = static_cast<const GUIList<EngineID, CargoID> &>(*w->sorted_list);
		const EngineID first = models.front();
		// The model at the front gets a name that sorts last. ReInitAllWindows stands for the
		// change of language, and the new order is looked at after the next OnPaint.
		Engine::Get(first)->name = "Z";
		ReInitAllWindows();
		w->OnPaint();
		EXPECT_EQ(models.back(), first);
	});
}
