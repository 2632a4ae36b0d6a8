/** The script engine from inside, for tests of its parts. */
#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string_view>

#include "script/scrmem.h"
#include "script/scrstate.h"
#include "script/scrstring.h"
#include "script/scrvm.h"

/** An engine without a virtual machine. When it is closed, every byte must have come back. */
class ScrEngine : public testing::Test {
protected:
	ScrEngine() : state(ScrNew<ScrSharedState>(0)), scope(std::in_place, state->_account) { state->Init(); }
	~ScrEngine() override
	{
		scope.reset();
		ScrDelete(state);
		EXPECT_EQ(ScrMemoryInUse(), before);
	}

	/** Gives the engine its main machine. */
	ScrVM *CreateMachine()
	{
		ScrVM *vm = ScrVM::Create(state);
		state->_root_vm = vm;
		return vm;
	}

	ScrObjectPtr Text(std::string_view text) { return ScrString::Create(state, text); }

	const size_t before = ScrMemoryInUse();
	ScrSharedState *state;
	std::optional<ScrAccountScope> scope;
};
