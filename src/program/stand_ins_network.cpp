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

/* Searching for servers, and the chat over the windows. */

STAND_IN void NetworkAfterNewGRFScan() {}
STAND_IN void SortNetworkLanguages() {}
STAND_IN void NetworkInitChatMessage() {}
STAND_IN void NetworkChatMessageDailyLoop() {}
STAND_IN void NetworkDrawChatMessage() {}
STAND_IN void NetworkUndrawChatMessage() {}
STAND_IN void NetworkReInitChatBoxSize() {}
