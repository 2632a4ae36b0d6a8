/*
 * Stores values in an array of its own and in the shared _temp_store, then checks what
 * ClearStorageChanges leaves of them and what outlives the scope of a LocalQuestion.
 */
#include <gtest/gtest.h>

#include "newgrf/storage.h"

TEST(Storage, OnlyConfirmedValuesStay)
{
	PersistentStorageArray industry;
	industry.Store(3, 7);
	ClearStorageChanges(true);

	industry.Store(3, 8);
	industry.Store(15, 1);
	industry.Store(16, 1); // no such place
	_temp_store.Store(0x10F, 5);
	ClearStorageChanges(false);

	EXPECT_EQ(industry.Get(3), 7);
	EXPECT_EQ(industry.Get(15), 0);
	EXPECT_EQ(_temp_store.Get(0x10F), 0);
}

/* An industry may close within the command that its add-on was asked in. */
TEST(Storage, EndsWhileChanged)
{
	{
		PersistentStorageArray industry;
		industry.Store(0, 1);
	}
	// The array with the unconfirmed change has already been destroyed, so this call must no
	// longer reach it.
	ClearStorageChanges(false);
}

TEST(Storage, ForgetsWhatOneMachineAskedAlone)
{
	PersistentStorageArray industry;
	_temp_store.Store(5, 1);
	{
		const LocalQuestion question;
		_temp_store.Store(5, 2);
		_temp_store.Store(5, 3);
		{
			const LocalQuestion inner;
			_temp_store.Store(5, 4);
		}
		EXPECT_EQ(_temp_store.Get(5), 3);
		industry.Store(5, 2);
	}
	EXPECT_EQ(_temp_store.Get(5), 1);
	ClearStorageChanges(true);
	EXPECT_EQ(industry.Get(5), 0);
}
