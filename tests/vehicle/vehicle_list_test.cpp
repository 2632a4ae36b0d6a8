/** Lists of vehicles, in depots and elsewhere, and who is found under the pointer. */
#include "vehicle/vehiclelist.h"

#include "settings/changed.h"
#include "settings/client_settings.h"
#include "support/vehicle_world.h"
#include "vehicle/engine.h"
#include "vehicle/livery.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "viewport/scene.h"

namespace {

using VehicleLists = VehicleWorld;

TEST_F(VehicleLists, KnowWagonsFromTrainsInADepot)
{
	// All parts share the tile of the depot, so only their track bits tell who is inside.
	const auto make = [](uint8_t subtype, TrackBits where) {
		Train *t = Train::Create();
		t->subtype = subtype;
		t->track_bits = where;
		t->tile = TileXY(5, 5);
		return t;
	};
	Train *locomotive = make(TS_FRONT | TS_ENGINE | TS_MULTIHEADED, TRACK_BIT_DEPOT);
	// The rear head hangs on the locomotive and belongs to its train; it must not turn up among
	// the free wagons.
	locomotive->SetNext(make(TS_MULTIHEADED, TRACK_BIT_DEPOT));
	make(TS_FRONT | TS_ENGINE, TRACK_BIT_X); // still outside
	Train *wagons[] = {make(TS_WAGON | TS_FREE_WAGON, TRACK_BIT_DEPOT), make(TS_WAGON, TRACK_BIT_DEPOT),
		make(TS_WAGON, TRACK_BIT_DEPOT)};
	wagons[0]->SetNext(wagons[1]);
	wagons[1]->SetNext(wagons[2]);

	VehicleList engines;
	VehicleList free;
	// A row of wagons is listed by its first one only.
	BuildDepotVehicleList(VEH_TRAIN, TileXY(5, 5), &engines, &free);
	EXPECT_EQ(engines, (VehicleList{locomotive}));
	EXPECT_EQ(free, (VehicleList{wagons[0]}));
	// Now each wagon is listed for itself. The same list serves for both kinds, with engines
	// before wagons, and its old contents are gone: the locomotive is there only once.
	BuildDepotVehicleList(VEH_TRAIN, TileXY(5, 5), &engines, &engines, true);
	EXPECT_EQ(engines, (VehicleList{locomotive, wagons[0], wagons[1], wagons[2]}));
}

TEST_F(VehicleLists, HoldThoseOfACompanyAGroupOrOneOrder)
{
	Ship *ships[4];
	for (Ship *&ship : ships) {
		ship = Ship::Create();
		ship->owner = this->company->index;
	}
	// The second ship is foreign, the third is in group 3, and the fourth shares the orders of the
	// third without being in its group.
	ships[1]->owner = this->other->index;
	ships[2]->group = 3;
	ships[3]->AddToShared(ships[2]);

	VehicleList list;
	const auto list_of = [this, &list](VehicleListKind kind, uint32_t id) {
		return GenerateVehicleSortList(&list, VEH_SHIP, this->company->index, id, kind);
	};
	EXPECT_TRUE(list_of(VLK_COMPANY, 0));
	EXPECT_EQ(list, (VehicleList{ships[0], ships[2], ships[3]}));
	EXPECT_TRUE(list_of(VLK_GROUP, 3));
	EXPECT_EQ(list, (VehicleList{ships[2]}));
	// The list begins at the ship that is named and goes on to those behind it. The fourth is last
	// in its chain, so it is alone.
	EXPECT_TRUE(list_of(VLK_SHARED, ships[3]->index));
	EXPECT_EQ(list, (VehicleList{ships[3]}));
	// No vehicle has this index, and the next line asks for a kind that doesn't exist. Both are
	// refused, and nothing of the earlier lists is left.
	EXPECT_FALSE(list_of(VLK_SHARED, 1000));
	EXPECT_FALSE(list_of(static_cast<VehicleListKind>(0x600), 0));
	EXPECT_TRUE(list.empty());
}

TEST_F(VehicleLists, LeaveTheNearestToTheClick)
{
	Ship *ships[2] = {Ship::Create(), Ship::Create()};
	for (Ship *ship : ships) PlaceAt(ship, TileXY(5, 5));
	ships[1]->x_pos -= 2; // four pixels to the right, two up
	VehicleMove(ships[1], false);

	ViewPort vp;
	vp.width = vp.height = 100;
	// Puts the picture of the first ship 20 pixels from the left and top edges. A click at 24 is
	// four pixels inside it, which is just where the picture of the second one begins.
	vp.virtual_left = GetPictureBoxNow(ships[0]).left - 20;
	vp.virtual_top = GetPictureBoxNow(ships[0]).top - 20;
	EXPECT_EQ(CheckClickOnVehicle(&vp, 24, 24), ships[0]);
	// Both pictures cover this point, as the last check shows: with the second ship hidden, the
	// same click finds the first. Until then the nearer one wins.
	EXPECT_EQ(CheckClickOnVehicle(&vp, 29, 24), ships[1]);
	EXPECT_EQ(CheckClickOnVehicle(&vp, 50, 24), nullptr);
	// Outside the viewport, nothing is looked for.
	EXPECT_EQ(CheckClickOnVehicle(&vp, -1, 24), nullptr);
	ships[1]->status |= VS_HIDDEN;
	EXPECT_EQ(CheckClickOnVehicle(&vp, 29, 24), ships[0]);
}

TEST_F(VehicleLists, ShowTheColoursOfTheirGroup)
{
	Engine *e = Engine::Create();
	e->type = VEH_ROAD;
	e->info.cargo_type = 1;
	RoadVehicle *lorry = RoadVehicle::Create();
	lorry->engine = e->index;
	lorry->cargo_type = 1;
	lorry->owner = this->other->index;

	auto &liveries = this->other->liveries;
	// The two liveries differ in both colours, so that the result tells which one was used.
	liveries[LS_DEFAULT] = {true, COLOUR_RED, COLOUR_RED};
	liveries[LS_TRUCK] = {true, COLOUR_WHITE, COLOUR_PINK};
	// The palette is remembered once it was asked for, so it has to be forgotten to see a change.
	const auto colours = [lorry] {
		ResetVehicleColourMap();
		return GetVehiclePalette(lorry);
	};
	EXPECT_EQ(colours(), SPR_MAP_COMPANY + COLOUR_WHITE);
	e->info.extra_flags = EF_USES_2CC;
	// With two colours the second counts sixteenfold, which gives each pair a number of its own.
	EXPECT_EQ(colours(), SPR_MAP_TWO_COLOURS + COLOUR_WHITE + COLOUR_PINK * 16);
	_settings_client.gui.liveries = LIT_COMPANY;
	// Has to forget the remembered palettes itself, which is why the next lines ask without a
	// reset.
	LiveriesShownChanged(LIT_COMPANY);
	EXPECT_EQ(GetVehiclePalette(lorry), SPR_MAP_TWO_COLOURS + COLOUR_RED + COLOUR_RED * 16);
	// Changed behind the back of the remembered palette, which therefore still shows red.
	liveries[LS_DEFAULT].colour1 = COLOUR_BLUE;
	EXPECT_EQ(GetVehiclePalette(lorry), SPR_MAP_TWO_COLOURS + COLOUR_RED + COLOUR_RED * 16);
}

} // namespace
