/** How vehicles come, go, and hang together. */
#include <vector>

#include "support/company_world.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_position.h"

namespace {

using VehicleParts = CompanyAndRival;

/** A front engine and wagons. */
std::vector<Train *> MakeTrain(unsigned length)
{
	// Each new part is hung behind the last one before it joins the list, so parts.back() is still
	// the one in front of it.
	std::vector<Train *> parts;
	for (unsigned i = 0; i < length; i++) {
		Train *t = Train::Create();
		t->subtype = i == 0 ? TS_FRONT | TS_ENGINE : TS_WAGON;
		if (i > 0) parts.back()->SetNext(t);
		parts.push_back(t);
	}
	return parts;
}

TEST_F(VehicleParts, KnowTheirFrontWhenChainsAreCutAndJoined)
{
	const std::vector<Train *> a = MakeTrain(3);
	const std::vector<Train *> b = MakeTrain(3);
	// Cuts two chains at once: a1 loses what was before it and leads the rest of its train, while
	// b0 stays behind alone.
	a[0]->SetNext(b[1]); // a0 b1 b2, a1 a2, b0
	const std::pair<Train *, Train *> fronts[] = {
		{a[0], a[0]}, {b[1], a[0]}, {b[2], a[0]}, {a[1], a[1]}, {a[2], a[1]}, {b[0], b[0]}};
	for (const auto &[part, front] : fronts) EXPECT_EQ(part->First(), front) << part->index;
	EXPECT_EQ(a[1]->Previous(), nullptr);
	EXPECT_EQ(b[0]->Next(), nullptr);
	EXPECT_EQ(b[1]->Previous(), a[0]);
	EXPECT_EQ(CountVehiclesInChain(a[0]), 3u);
}

TEST_F(VehicleParts, GoWithWhatHangsOnThem)
{
	// Destroying the second of four takes the third and fourth along. Only the front is left, and
	// it must not point to a part that is gone.
	const std::vector<Train *> train = MakeTrain(4);
	train[1]->Destroy();
	EXPECT_EQ(Vehicle::GetNumItems(), 1u);
	EXPECT_EQ(train[0]->Next(), nullptr);
}

/** A row of wagons can fill the whole pool. */
TEST_F(VehicleParts, GoInRowsOfAnyLength)
{
	// Hanging each wagon behind the last one avoids a walk through the row. A Destroy that called
	// itself for each part would be 60,001 calls deep here.
	Train *front = Train::Create();
	Train *last = front;
	for (unsigned i = 0; i < 60'000; i++) {
		Train *t = Train::Create();
		last->SetNext(t);
		last = t;
	}
	front->Destroy();
	EXPECT_EQ(Vehicle::GetNumItems(), 0u);
}

TEST_F(VehicleParts, ShareOrdersInAChain)
{
	Ship *ships[] = {Ship::Create(), Ship::Create(), Ship::Create()};
	// Who joins comes directly behind the ship it names, so the later one stands before the
	// earlier.
	ships[1]->AddToShared(ships[0]);
	ships[2]->AddToShared(ships[0]); // 0 2 1
	EXPECT_EQ(ships[0]->orders->num_vehicles, 3u);
	EXPECT_EQ(ships[2]->NextShared(), ships[1]);

	// When the first ship leaves, the next one takes its place, and the orders stay with the two
	// that are left.
	ships[0]->RemoveFromShared();
	EXPECT_EQ(ships[1]->FirstShared(), ships[2]);
	EXPECT_EQ(ships[1]->PreviousShared(), ships[2]);
	EXPECT_EQ(ships[2]->PreviousShared(), nullptr);
	EXPECT_EQ(ships[2]->orders->num_vehicles, 2u);
}

TEST_F(VehicleParts, GetTheLowestFreeNumber)
{
	EXPECT_EQ(GetFreeUnitNumber(VEH_SHIP), 1);
	for (uint16_t number : {1, 2, 4}) {
		Ship *ship = Ship::Create();
		ship->owner = this->company->index;
		ship->unit_number = number;
	}
	EXPECT_EQ(GetFreeUnitNumber(VEH_SHIP), 3);
	// Goes on from the last number it gave, although no ship is built with it: 3 is free, 4 is
	// taken, then come 5 and 6.
	FreeUnitIDGenerator numbers(VEH_SHIP, this->company->index);
	EXPECT_EQ(numbers.NextID(), 3);
	EXPECT_EQ(numbers.NextID(), 5);
	EXPECT_EQ(numbers.NextID(), 6);

	// Trains and ships are counted apart, and so are companies.
	EXPECT_EQ(GetFreeUnitNumber(VEH_TRAIN), 1);
	_current_company = this->other->index;
	EXPECT_EQ(GetFreeUnitNumber(VEH_SHIP), 1);

	_current_company = this->company->index;
	// Number 3 is still free, but three ships are all that are allowed, so there is none to give.
	_settings_game.vehicle.max_ships = 3;
	EXPECT_EQ(GetFreeUnitNumber(VEH_SHIP), 0xFFFF);
}

} // namespace
