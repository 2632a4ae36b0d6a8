/**
 * The server's side of a network game: a connection for each player, from his first packet to the last.
 *
 * Each packet that a player may send has a `Receive`, which answers what becomes of the connection:
 *
 *     while (const std::optional<Packet> packet = client->Recv_Packet()) {
 *         const std::optional<NetworkRecvStatus> status = PacketsOfClients::Handle(
 *             *packet, [client](const auto &fields) { return client->Receive(fields); });
 *         if (status != NRS_OKAY) ... // refused, or nothing that a player says
 *     }
 *
 * Invariant: a connection that ends stays in its pool until the loop over all of them is over.
 */
#pragma once

#include <array>
#include <chrono>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/pool.h"
#include "network/command_queue.h"
#include "network/core/address.h"
#include "network/core/tcp_socket.h"
#include "network/game_packets.h"
#include "network/network_state.h"
#include "video/frame.h"

/** How far a player has come; he only goes forward. */
enum ClientStatus : uint8_t {
	CLIENT_STATUS_INACTIVE, ///< he has said nothing yet
	CLIENT_STATUS_NEWGRFS_CHECK,
	CLIENT_STATUS_AUTH_GAME,    ///< asked for the server's password
	CLIENT_STATUS_AUTH_COMPANY, ///< asked for his company's password
	CLIENT_STATUS_AUTHORIZED,
	CLIENT_STATUS_MAP_WAIT,   ///< somebody else gets the map
	CLIENT_STATUS_MAP,        ///< he gets the map; from here on, commands are kept for him
	CLIENT_STATUS_DONE_MAP,   ///< all of it has been sent
	CLIENT_STATUS_PRE_ACTIVE, ///< he has it, and catches up
	CLIENT_STATUS_ACTIVE,
};

struct Company;
struct NetworkClientSocket;
using NetworkClientSocketPool = Pool<NetworkClientSocket, uint8_t, 8, 256>;
extern NetworkClientSocketPool _networkclientsocket_pool;

struct NetworkClientSocket : NetworkClientSocketPool::PoolItem<&_networkclientsocket_pool>, NetworkTCPSocketHandler {
	NetworkClientSocket(int sock, ClientID client_id, const NetworkAddress &address = NetworkAddress())
		: NetworkTCPSocketHandler(sock), client_id(client_id), address(address)
	{
	}

	/** Who he is; null as soon as he has left. */
	NetworkClientInfo *Info() const { return NetworkFindClientInfoFromClientID(this->client_id); }
	/** Throws him out: he reads why, and so do the others when they know him. Whoever refuses a packet returns this. */
	NetworkRecvStatus SendError(NetworkErrorCode error);

	/* What players send. */
	NetworkRecvStatus Receive(const ClientJoin &packet);
	NetworkRecvStatus Receive(const ClientCompanyInfo &packet);
	NetworkRecvStatus Receive(const ClientNewGRFsChecked &packet);
	NetworkRecvStatus Receive(const ClientGamePassword &packet);
	NetworkRecvStatus Receive(const ClientCompanyPassword &packet);
	NetworkRecvStatus Receive(const ClientGetMap &packet);
	NetworkRecvStatus Receive(const ClientMapOk &packet);
	NetworkRecvStatus Receive(const ClientAck &packet);
	NetworkRecvStatus Receive(const ClientCommand &packet);
	NetworkRecvStatus Receive(const ClientChat &packet);
	NetworkRecvStatus Receive(const ClientRcon &packet);
	NetworkRecvStatus Receive(const ClientMove &packet);
	NetworkRecvStatus Receive(const ClientSetName &packet);
	NetworkRecvStatus Receive(const ClientSetPassword &packet);
	NetworkRecvStatus Receive(const ClientQuit &packet);
	NetworkRecvStatus Receive(const ClientError &packet);

	/** Whether he knows a password. */
	bool Knows(const std::string &password, const std::string &answer);
	/** After too many wrong passwords, his line isn't believed for a while. */
	bool IsBelieved() const;

	/** He goes, and everybody who knows him hears why; so nobody does twice. */
	void Leave(NetworkErrorCode error);

	/** Whether he is let in, but doesn't play yet. */
	bool IsJoining() const { return this->status >= CLIENT_STATUS_AUTHORIZED && this->status < CLIENT_STATUS_ACTIVE; }

	/** Remembers a company that he doesn't play any more: what he still does for it is on its way. */
	void NoteLostCompany();

	const ClientID client_id; ///< of his NetworkClientInfo, too
	const NetworkAddress address;
	ClientStatus status = CLIENT_STATUS_INACTIVE;
	uint8_t wrong_passwords = 0;                 ///< that he has tried since he is authorized
	uint64_t last_frame = _frame_counter;        ///< in which he was when he last told
	uint64_t last_frame_server = _frame_counter; ///< in which the server was then
	uint64_t last_sign = _frame_counter;         ///< in which the server was when he last got further with joining
	uint64_t missed_frames = 0;                  ///< while he took the map: he has so much longer to catch up
	bool lag_test = false;                       ///< the server's owner knows that he is slow
	uint8_t told_place = 0;                      ///< among those who wait for the map
	size_t map_taken = 0;                        ///< bytes that he had got when taking the map last counted
	size_t map_end = 0;                          ///< where it ends among these; SIZE_MAX: that isn't known yet
	std::deque<std::shared_ptr<const CommandPacket>> command_queue; ///< what he has yet to be sent

	/* What he wants of others waits when it is too much. */
	std::deque<CommandPacket> commands;        ///< that he has given, and whose turn will come
	std::chrono::nanoseconds rests_until = {}; ///< in the frames' time: his earlier commands are made good then
	std::deque<Packet> requests;               ///< of which everybody will be told
	uint64_t burdens_until = 0;                ///< the frame in which they have got over his earlier ones

private:
	void Leave(const Packet &news, StringID reason);
	NetworkRecvStatus AskForCompanyPassword();
	NetworkRecvStatus Authorize();

	CompanyID join_as = COMPANY_SPECTATOR;       ///< what he asked for; he plays it once he is authorized
	CompanyID company = COMPANY_INACTIVE_CLIENT; ///< what he played when that was last looked at
	std::vector<CompanyID> lost_companies;       ///< that he may not know to be lost
	uint64_t company_lost_in = 0;                ///< the frame of the last loss
};

NetworkClientSocket *NetworkFindClientStateFromClientID(ClientID client);
/** Sends it to everybody who is authorized: they hear who comes, goes and talks. */
void NetworkSendToPlayers(const Packet &packet, const NetworkClientSocket *but = nullptr);
/** Reads what a player has sent. */
void NetworkServer_ReadPackets(NetworkClientSocket *client);
/** After each frame: sends the players what they need for the next ones, and drops those who are too slow. */
void NetworkServer_Tick(bool send_frame);
/** How many frames he is behind. */
unsigned NetworkCalculateLag(const NetworkClientSocket *client);

/** What only the server knows of a company. */
struct CompanyNetworkState {
	std::string password;      ///< its hash; empty: everybody may play it
	uint16_t months_empty = 0; ///< since somebody played it
};
extern std::array<CompanyNetworkState, MAX_COMPANIES> _network_company_states;

constexpr uint32_t MINUTE = 60'000 / MILLISECONDS_PER_FRAME; ///< in frames

/** What is counted for some time, and then anew. */
class Tally {
public:
	uint32_t Count() const { return this->until > _frame_counter ? this->count : 0; }
	/** `frames` is how long it is counted. */
	void Add(uint32_t more, uint32_t frames)
	{
		this->count = this->Count() + more;
		if (this->until <= _frame_counter) this->until = _frame_counter + frames;
	}

private:
	uint32_t count = 0;
	uint64_t until = 0; ///< the frame in which all is forgotten
};

/** What a line has asked of everybody through those who didn't play: whoever comes again has no other account. */
struct NewcomersOfLine {
	uint64_t burdens_until = 0; ///< the frame in which others have got over their requests
	Tally visits;
	Tally pauses;  ///< for how many frames the game has waited for them
	Tally guesses; ///< their wrong passwords
};
extern std::map<std::string, NewcomersOfLine> _network_newcomers; ///< by line; "": all together

/** What others are told of a company. */
NetworkCompanyInfo GetNetworkCompanyInfo(const Company *c, const NetworkCompanyStats &stats);

/* What it does for its players besides running the game. */

/** A name as people see it: without invisible characters, and without blanks at its ends. */
std::string GetVisibleName(const std::string &name);
/** Makes a name differ from all others, also for the eye, by a number; false when there is none left. */
bool NetworkFindName(std::string &name);
/** Tells everybody who is authorized the name and the company of a player. */
void NetworkUpdateClientInfo(ClientID client);
/** Tells them that a company has got a password, or has none any more. */
void NetworkServerUpdateCompanyPassworded(CompanyID company, bool passworded);
