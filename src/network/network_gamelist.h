/**
 * The servers that this player knows of: those that a search has found, and those that he has added himself. These are
 * there again after the next start.
 *
 * Invariant: an address stands in the list once. Rows come, go and move at any time, so whoever remembers a server
 * keeps its address:
 *
 *     const NetworkGameList *server = NetworkGameListFind(this->chosen);
 *     if (server != nullptr && server->online) ...
 *
 * Whenever something changes here, `OnInvalidateData` of the window WCL_NETWORK_WINDOW 0 is called.
 */
#pragma once

#include "network/core/address.h"
#include "network/game_info.h"

/** A server. */
struct NetworkGameList {
	NetworkAddress address;
	NetworkGameInfo info;    ///< as it was told last; before, only a name, which is the address
	bool online = false;     ///< it has answered
	bool manual = false;     ///< the player has added it
	bool version_ok = false; ///< it runs the same program as this player
	bool joinable = false;   ///< and he has all add-ons of its game
	uint8_t query_count = 0; ///< times that its turn to be asked has come
};
extern std::vector<NetworkGameList> _network_game_list;

/** Null when it isn't there. */
const NetworkGameList *NetworkGameListFind(const NetworkAddress &address);
/** Finds it, or adds it and asks it from time to time; null when that is no server's address. */
NetworkGameList *NetworkGameListAddItem(const NetworkAddress &address);
void NetworkGameListRemoveItem(const NetworkAddress &address);
/** A server has told of its game. */
void NetworkGameListTell(const NetworkAddress &address, const NetworkGameInfo &info);
/** Once per frame: asks again those whose turn it is. */
void NetworkGameListRequery();

/** The add-ons of a server's game, to be shown: as they are installed here, or known by name, or only by number. */
GRFConfigList GetNewGRFsOfServer(const NetworkGameInfo &info);

/* Servers that have been asked appear, or tell their news, as soon as they answer. */

/** Asks all servers in the local network; again after ten seconds at the earliest. */
void NetworkUDPSearchGame();
/** Asks the master server which servers there are, and these; or tells the player that it can't be reached. */
void NetworkUDPQueryMasterServer();
/** Asks one server, which the list gets if it isn't there. */
void NetworkUDPQueryServer(const NetworkAddress &address);
/** Does that for an address that the player has typed, and keeps it for him. */
void NetworkAddServer(const std::string &typed);
/** Brings back those that he has added before the program's start. */
void NetworkAddStoredServers();
