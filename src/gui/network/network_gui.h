/** The windows of network games. */
#pragma once

#include "network/chat.h"
#include "network/content_type.h"

/** The servers that can be joined. */
void ShowNetworkGameWindow();
/** What can be downloaded of a type. */
void ShowNetworkContentListWindow(ContentType type);
/** Who plays. */
void ShowClientList();
/** The line to type to others. */
void ShowNetworkChatQueryWindow(DestType type, int dest);
