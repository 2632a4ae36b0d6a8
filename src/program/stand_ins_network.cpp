/**
 * Stand-ins for the search for servers, and for the chat over the windows.
 */
#include "command/outside.h"
#include "network/network_func.h"
#include "program/stand_in.h"
#include "text/names.h"
#include "window/chat_overlay.h"
#include "window/outside.h"
#include "worldgen/reset.h"

STAND_IN void SortNetworkLanguages() {}
STAND_IN void NetworkInitChatMessage() {}
STAND_IN void NetworkChatMessageDailyLoop() {}
STAND_IN void NetworkDrawChatMessage() {}
STAND_IN void NetworkUndrawChatMessage() {}
STAND_IN void NetworkReInitChatBoxSize() {}
