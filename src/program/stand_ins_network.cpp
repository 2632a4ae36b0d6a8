/**
 * Stand-ins for the network: everybody plays alone.
 */
#include "command/outside.h"
#include "company/players.h"
#include "network/administration.h"
#include "network/chat.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "program/stand_in.h"
#include "settings/changed.h"
#include "text/names.h"
#include "window/chat_overlay.h"
#include "window/outside.h"
#include "worldgen/reset.h"

/* What a server does for its players besides. */

STAND_IN void NetworkServerMonthlyLoop() {}
STAND_IN void NetworkServerYearlyLoop() {}
STAND_IN void NetworkServerSendRcon(ClientID, ConsoleColour, const std::string &) {}
STAND_IN void NetworkServerSendChat(NetworkAction, DestType, int, const std::string &, ClientID, int64_t) {}
STAND_IN void NetworkServerDoMove(ClientID, CompanyID) {}
STAND_IN bool NetworkFindName(std::string &) { return true; }
STAND_IN void NetworkUpdateClientInfo(ClientID) {}
STAND_IN void NetworkServerUpdateCompanyPassworded(CompanyID, bool) {}
STAND_IN bool UpdateClientConfigValues(int32_t) { return true; }

#define RECEIVE(side, packet)                                                                                          \
	STAND_IN NetworkRecvStatus side::Receive(const packet &) { return NRS_OKAY; }

RECEIVE(NetworkClientSocket, ClientCompanyInfo)
RECEIVE(NetworkClientSocket, ClientChat)
RECEIVE(NetworkClientSocket, ClientRcon)
RECEIVE(NetworkClientSocket, ClientMove)
RECEIVE(NetworkClientSocket, ClientSetName)
RECEIVE(NetworkClientSocket, ClientSetPassword)

/* The player's side. */

STAND_IN void NetworkClient_Connected() {}
STAND_IN std::string NetworkChangeCompanyPassword(const std::string &) { return {}; }
STAND_IN void NetworkClientsToSpectators(CompanyID) {}
STAND_IN void NetworkClientSendChat(NetworkAction, DestType, int, const std::string &, int64_t) {}
STAND_IN bool NetworkMaxCompaniesReached() { return false; }
STAND_IN bool NetworkMaxSpectatorsReached() { return false; }
STAND_IN void NetworkClientRequestMove(CompanyID, const std::string &) {}
STAND_IN bool UpdateClientName(int32_t) { return true; }

RECEIVE(NetworkServerSocket, ServerFull)
RECEIVE(NetworkServerSocket, ServerBanned)
RECEIVE(NetworkServerSocket, ServerCompanyInfo)
RECEIVE(NetworkServerSocket, ServerCheckNewGRFs)
RECEIVE(NetworkServerSocket, ServerNeedGamePassword)
RECEIVE(NetworkServerSocket, ServerNeedCompanyPassword)
RECEIVE(NetworkServerSocket, ServerWelcome)
RECEIVE(NetworkServerSocket, ServerWait)
RECEIVE(NetworkServerSocket, ServerMap)
RECEIVE(NetworkServerSocket, ServerFrame)
RECEIVE(NetworkServerSocket, ServerSync)
RECEIVE(NetworkServerSocket, ServerChat)
RECEIVE(NetworkServerSocket, ServerRcon)
RECEIVE(NetworkServerSocket, ServerClientInfo)
RECEIVE(NetworkServerSocket, ServerJoin)
RECEIVE(NetworkServerSocket, ServerMove)
RECEIVE(NetworkServerSocket, ServerCompanyUpdate)
RECEIVE(NetworkServerSocket, ServerConfigUpdate)
RECEIVE(NetworkServerSocket, ServerQuit)
RECEIVE(NetworkServerSocket, ServerErrorQuit)
RECEIVE(NetworkServerSocket, ServerError)
RECEIVE(NetworkServerSocket, ServerShutdown)
RECEIVE(NetworkServerSocket, ServerNewGame)

/* Searching for servers, and the chat over the windows. */

STAND_IN void NetworkAfterNewGRFScan() {}
STAND_IN void SortNetworkLanguages() {}
STAND_IN void NetworkInitChatMessage() {}
STAND_IN void NetworkChatMessageDailyLoop() {}
STAND_IN void NetworkDrawChatMessage() {}
STAND_IN void NetworkUndrawChatMessage() {}
STAND_IN void NetworkReInitChatBoxSize() {}
