#include <gtest/gtest.h>

#include "program/run_program.h"

TEST(Program, PlaysANewGameWithoutAScreen)
{
	const ProgramRun run = RunProgram(HEADLESS + std::string("-v null:ticks=10000 -G 1 -g"));
	EXPECT_EQ(run.status, 0);
	EXPECT_EQ(run.output, "");
}
