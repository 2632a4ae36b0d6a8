/**
 * The windows of network games.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "gfx/gfx_type.h"
#include "network/chat.h"
#include "network/content_type.h"

class NetworkAddress;
struct ServerCompanyInfo;
struct Window;
enum NetworkPasswordType : uint8_t;

constexpr uint8_t HEADING_COLOUR = 157; ///< dark blue

/** The servers that can be joined. */
void ShowNetworkGameWindow();
/** The companies of a server, of which the player chooses one. */
void ShowNetworkLobby(const NetworkAddress &server);
/** What the player's own server shall be like. */
void ShowNetworkStartServerWindow();
/** How far this player has come on his way into a game. */
void ShowJoinStatusWindow();
/** Asks for a password that the server wants to know: `NetworkClientSendPassword`. */
void ShowNetworkNeedPassword(NetworkPasswordType type);
/** A company that can be joined; false when nobody chooses one any more. */
bool AddCompanyToLobby(const ServerCompanyInfo &company);
/** What can be downloaded of a type. */
void ShowNetworkContentListWindow(ContentType type);
/** These things, as far as they can be downloaded. */
void ShowNetworkContentListWindow(std::vector<ContentInfo> wanted);
/** Who plays. */
void ShowClientList();
/** What somebody says, or what happens, lies over the windows for some days of the game. */
void NetworkAddChatMessage(TextColour colour, uint8_t days, const std::string &text);
/** The line to type to others. */
void ShowNetworkChatQueryWindow(DestType type, int dest);
/** Asks for a password that keeps others out of the local company. */
void ShowNetworkCompanyPasswordWindow(Window *parent);
