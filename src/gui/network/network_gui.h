/**
 * The windows of network games.
 */
#pragma once

#include <vector>

#include "network/chat.h"
#include "network/content_type.h"

struct Window;

/** The servers that can be joined. */
void ShowNetworkGameWindow();
/** What can be downloaded of a type. */
void ShowNetworkContentListWindow(ContentType type);
/** These things, as far as they can be downloaded. */
void ShowNetworkContentListWindow(std::vector<ContentInfo> wanted);
/** Who plays. */
void ShowClientList();
/** The line to type to others. */
void ShowNetworkChatQueryWindow(DestType type, int dest);
/** Asks for a password that keeps others out of the local company. */
void ShowNetworkCompanyPasswordWindow(Window *parent);
