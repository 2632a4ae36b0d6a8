/**
 * Stand-ins for the windows of network games: nothing opens.
 */
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "program/stand_in.h"

STAND_IN void ShowNetworkGameWindow() {}
STAND_IN void ShowJoinStatusWindow() {}
STAND_IN void ShowNetworkNeedPassword(NetworkPasswordType type) { NetworkClientSendPassword(type, ""); }
STAND_IN bool AddCompanyToLobby(const ServerCompanyInfo &) { return false; }
STAND_IN void ShowNetworkContentListWindow(ContentType) {}
STAND_IN void ShowNetworkContentListWindow(std::vector<ContentInfo>) {}
