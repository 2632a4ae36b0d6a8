/*
 * Fixes the bit layout of packed orders and vehicle list numbers by filling in fields and
 * comparing the whole number.
 */
#include <gtest/gtest.h>

#include "vehicle/order.h"
#include "vehicle/vehiclelist.h"

/* Savegames, commands and scripts hold these bits. */
TEST(Order, FieldsHaveTheirPlaces)
{
	Order station;
	station.type = OT_GOTO_STATION;
	station.dest = 0x1234;
	station.SetStopLocation(OSL_PLATFORM_FAR_END);
	station.SetNonStopType(ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
	station.SetLoadType(OLF_FULL_LOAD_ANY);
	station.SetUnloadType(OUF_TRANSFER);
	EXPECT_EQ(station.Pack(), 0x12343261u);

	Order jump;
	jump.type = OT_CONDITIONAL;
	jump.SetConditionComparator(OCC_MORE_EQUALS);
	jump.SetConditionVariable(OCV_AGE);
	// 2047 is the largest value that eleven bits hold. In 0x1FFF it fills the lower eleven, and
	// the variable remains above them as 3.
	jump.SetConditionValue(2047);
	jump.SetConditionSkipToOrder(7);
	EXPECT_EQ(jump.Pack(), 0x1FFF07A7u);
	EXPECT_TRUE(jump.IsType(OT_CONDITIONAL));
}

TEST(VehicleList, NumberNamesTheList)
{
	// 300 needs more than a byte and takes the upper half.
	const uint32_t list = MakeVehicleListNumber(VLK_WAYPOINT, VEH_SHIP, OWNER_NONE, 300);
	EXPECT_EQ(list, 300u << 16 | 0x1510);
	EXPECT_EQ(GetVehicleListKind(list), VLK_WAYPOINT);
	EXPECT_EQ(GetVehicleListType(list), VEH_SHIP);
	EXPECT_EQ(GetVehicleListOwner(list), OWNER_NONE);
	EXPECT_EQ(GetVehicleListID(list), 300);
}
