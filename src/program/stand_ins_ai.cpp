/**
 * Stand-ins for computer players: nobody plays, and nobody hears what happens.
 */
#include "ai/ai.h"
#include "ai/ai_config.h"
#include "company/players.h"
#include "program/stand_in.h"
#include "settings/changed.h"
#include "settings/groups.h"
#include "worldgen/reset.h"

// Start-up, shutdown and settings code can call these in any order, since they keep no state:
// actions do nothing, and questions get an empty, negative or fixed answer.
STAND_IN void InitializeAIs() {}
STAND_IN void AI::Initialize() {}
STAND_IN void AI::Uninitialize(bool) {}
STAND_IN void AI::GameLoop() {}
STAND_IN void AI::KillAll() {}
STAND_IN void AI::GetConsoleList(std::string &) {}
// Returned by reference, so the empty list is static and outlives the call.
STAND_IN const AI::InfoList &AI::GetInfoList()
{
	static const InfoList none;
	return none;
}
STAND_IN std::string AI::GetScriptName(CompanyID) { return ""; }
STAND_IN AIConfig::AIConfig(const AIConfig &) {}

STAND_IN bool CanStartComputerPlayer() { return false; }
STAND_IN unsigned GetComputerPlayerStartDelay() { return 365; }
STAND_IN void StartComputerPlayer(CompanyID) {}
STAND_IN void StopComputerPlayer(CompanyID) {}
// The value still goes through DifficultyChange, whose verdict is passed on.
STAND_IN bool MaxNoAIsChange(int32_t value) { return DifficultyChange(value); }
STAND_IN void LoadAIPlayers(IniFile &) {}
STAND_IN void SaveAIPlayers(IniFile &) {}
