/**
 * Stand-ins for the windows of network games: nothing opens.
 */
#include "gui/network/network_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowNetworkContentListWindow(ContentType) {}
STAND_IN void ShowNetworkContentListWindow(std::vector<ContentInfo>) {}
