/** Commands of a network game, from whoever gives them to the frame in which they are executed. */
#include "network/command_queue.h"

#include <string>

#include "company/sign.h"
#include "network/network_func.h"
#include "network/network_state.h"
#include "support/company_world.h"

namespace {

std::string _answers;

void NoteAnswer(const CommandCost &result, TileIndex tile, uint32_t, uint32_t)
{
	_answers += std::to_string(tile) + (result.Succeeded() ? " done " : " refused ");
}

} // namespace

using CommandQueue = CompanyAndRival;

TEST_F(CommandQueue, WaitsForTheFrameThatNobodyHadReached)
{
	DoCommandP(1, 0, 0, CMD_PLACE_SIGN);
	_settings_client.network.frame_freq = 3;
	NetworkBeginServing();
	NetworkGameLoop();
	ASSERT_EQ(_frame_counter_max, 4u);

	_answers.clear();
	DoCommandP(7, 0, 0, CMD_PLACE_SIGN, NoteAnswer);
	for (const char *name : {"", "too late"}) DoCommandP(5, 0, 0, CMD_RENAME_SIGN, NoteAnswer, name); // "" removes it
	while (_frame_counter < 4) NetworkGameLoop();
	EXPECT_EQ(_answers, "");
	NetworkGameLoop();
	EXPECT_EQ(_answers, "7 done 5 done 5 refused ");
	EXPECT_EQ(_current_company, this->company->index);
}

TEST_F(CommandQueue, KnowsThatItMissedAFrame)
{
	NetworkBeginServing();
	_frame_counter = 10;
	_local_command_queue.push_back({{.tile = 7, .cmd = CMD_PLACE_SIGN}, this->company->index, 9});
	EXPECT_FALSE(NetworkExecuteLocalCommandQueue());
	EXPECT_EQ(Sign::GetNumItems(), 0u);
}
