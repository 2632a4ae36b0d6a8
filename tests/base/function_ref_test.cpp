/*
 * Calls a capturing lambda and a plain function through the same FunctionRef parameter and checks
 * argument, result and number of calls.
 */
#include "base/function_ref.h"

#include <gtest/gtest.h>

static int Twice(int value) { return 2 * value; }
static int CallWithThree(FunctionRef<int(int)> function) { return function(3); }

TEST(FunctionRef, CallsLambdasAndFunctions)
{
	int called = 0;
	EXPECT_EQ(CallWithThree([&called](int value) {
		called++;
		return value + 10;
	}),
		13);
	EXPECT_EQ(called, 1);
	EXPECT_EQ(CallWithThree(Twice), 6);
}
