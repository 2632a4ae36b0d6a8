/**
 * What the program asks of the network: to be there, to serve, to join, and to keep all players in step.
 */
#pragma once

#include <cstdint>
#include <string>

#include "command/outside.h"
#include "company/players.h"
#include "grid/owner_type.h"

extern bool _network_available;    ///< there can be network games
extern bool _is_network_server;    ///< the next game is served
extern uint8_t _network_reconnect; ///< ticks until the server's next game is joined; 0: none is expected

struct NetworkServerGameInfo {
	std::string map_name;
	uint8_t client_count = 0;
	uint8_t followers = 0; ///< players of the game before, who come to this one
};
extern NetworkServerGameInfo _network_game_info;

constexpr uint16_t NETWORK_DEFAULT_PORT = 3979;
constexpr uint16_t NETWORK_DEFAULT_DEBUGLOG_PORT = 3982;

void NetworkStartUp();
void NetworkShutDown();

/** Serves the game that comes next; false when nobody could join. */
bool NetworkServerStart();
/** Ends serving a game with so many add-ons that nobody could be told of all. */
void NetworkCheckAddOns();
/** Tells the players that another game follows, and closes all connections. */
void NetworkReboot();
/** Leaves the network game, or ends it for all. */
void NetworkDisconnect();

/** Joins a game as a company, as COMPANY_SPECTATOR, or as COMPANY_NEW_COMPANY. */
void NetworkClientConnectGame(const std::string &host, uint16_t port, CompanyID join_as,
	const std::string &server_password = {}, const std::string &company_password = {});

/** Looks on at the next game of the server that was left last. It may have much to do before it opens. */
void NetworkFollowServer();

/** Asks a server which companies can be played; nothing happens when it doesn't answer. */
void NetworkTCPQueryServer(const std::string &host, uint16_t port);

/** Once per frame. */
void NetworkUDPGameLoop();
/** Once per frame of a network game: runs the ticks that are due. */
void NetworkGameLoop();

void NetworkChatMessageDailyLoop();
void NetworkServerMonthlyLoop();
void NetworkServerYearlyLoop();

/** From now on diagnostics go there. */
void NetworkStartDebugLog(const std::string &host, uint16_t port);
