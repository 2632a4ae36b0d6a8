/**
 * Stand-ins for network and computer players: everybody plays alone.
 */
#include "ai/ai.h"
#include "ai/ai_config.h"
#include "command/outside.h"
#include "network/chat.h"
#include "network/network_func.h"
#include "program/stand_in.h"
#include "worldgen/reset.h"

STAND_IN void NetworkStartUp() {}
STAND_IN void NetworkShutDown() {}
STAND_IN bool NetworkServerStart() { return false; }
STAND_IN void NetworkReboot() {}
STAND_IN void NetworkDisconnect(bool) {}
STAND_IN void NetworkClientConnectGame(
	const std::string &, uint16_t, CompanyID, const std::string &, const std::string &)
{
}
STAND_IN void NetworkAfterNewGRFScan() {}
STAND_IN void NetworkUDPGameLoop() {}
STAND_IN void NetworkGameLoop() {}
STAND_IN void NetworkChatMessageDailyLoop() {}
STAND_IN void NetworkServerMonthlyLoop() {}
STAND_IN void NetworkServerYearlyLoop() {}
STAND_IN void NetworkServerSendRcon(ClientID, ConsoleColour, const std::string &) {}
STAND_IN void NetworkStartDebugLog(const std::string &, uint16_t) {}
STAND_IN void NetworkInitChatMessage() {}

STAND_IN void InitializeAIs() {}
STAND_IN void AI::Initialize() {}
STAND_IN void AI::Uninitialize(bool) {}
STAND_IN void AI::GameLoop() {}
STAND_IN void AI::KillAll() {}
STAND_IN void AI::GetConsoleList(std::string &) {}
STAND_IN std::string AI::GetScriptName(CompanyID) { return ""; }
STAND_IN AIConfig::AIConfig(const AIConfig &) {}
