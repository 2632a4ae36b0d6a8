/**
 * The players of a network game, and what they tell each other. The numbers go over the network.
 */
#pragma once

#include <cstdint>
#include <string>

#include "base/date_type.h"
#include "base/pool.h"
#include "grid/owner_type.h"

using ClientID = uint32_t;
constexpr ClientID INVALID_CLIENT_ID = 0;
constexpr ClientID CLIENT_ID_SERVER = 1;          ///< the server's own player
constexpr CompanyID COMPANY_INACTIVE_CLIENT{253}; ///< of a player who hasn't said yet what he plays

/** What a line of chat tells. */
enum NetworkAction : uint8_t {
	NACT_JOIN,
	NACT_LEAVE,
	NACT_SERVER_MESSAGE,
	NACT_CHAT, ///< this and the next two in the order of DestType
	NACT_CHAT_COMPANY,
	NACT_CHAT_CLIENT,
	NACT_GIVE_MONEY,
	NACT_NAME_CHANGE,
	NACT_TO_SPECTATORS,
	NACT_JOIN_COMPANY,
	NACT_NEW_COMPANY,
};

/** Whom it is for. */
enum DestType : uint8_t {
	DEST_ALL,
	DEST_COMPANY,
	DEST_CLIENT,
};

struct NetworkClientInfo;
using NetworkClientInfoPool = Pool<NetworkClientInfo, uint8_t, 8, 256>;
extern NetworkClientInfoPool _networkclientinfo_pool;

/** A player: on a server each who is connected, and its own; elsewhere those that the server has told of. */
struct NetworkClientInfo : NetworkClientInfoPool::PoolItem<&_networkclientinfo_pool> {
	explicit NetworkClientInfo(ClientID client_id) : client_id(client_id) {}
	/** Nobody can write to him any longer. */
	~NetworkClientInfo();

	const ClientID client_id;
	std::string client_name;
	uint8_t client_lang = 0;
	CompanyID client_playas = COMPANY_INACTIVE_CLIENT;
	Date join_date = 0;
};

extern ClientID _network_own_client_id;

enum ConsoleColour : uint16_t;
/**
 * Tells this player what has happened, or what somebody says: on the console and over the windows. `name` is who did
 * it; with `self_send` it is this player, and `name` who hears it. `data` is what the text needs besides: a reason
 * (text id), a company (counted from 1), money, or a client.
 */
void NetworkTextMessage(NetworkAction action, ConsoleColour colour, bool self_send, const std::string &name,
	const std::string &text = {}, int64_t data = 0);

/** Null when there is no such player. */
NetworkClientInfo *NetworkFindClientInfoFromClientID(ClientID client);
/** Whether a player talks to his own company first, when he has somebody there. */
bool NetworkClientPreferTeamChat(const NetworkClientInfo *client);

void NetworkServerSendChat(
	NetworkAction action, DestType type, int dest, const std::string &text, ClientID from, int64_t data = 0);
void NetworkClientSendChat(NetworkAction action, DestType type, int dest, const std::string &text, int64_t data = 0);

bool NetworkMaxCompaniesReached();
bool NetworkMaxSpectatorsReached();
/** Moves a player to another company or to the spectators; on the server. */
void NetworkServerDoMove(ClientID client, CompanyID company);
/** Asks the server for that. */
void NetworkClientRequestMove(CompanyID company, const std::string &password);

/** Sends a line of the server's console to a player who commands the server from afar. */
void NetworkServerSendRcon(ClientID client, ConsoleColour colour, const std::string &text);
