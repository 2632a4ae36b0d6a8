/**
 * What players and their server say to each other.
 *
 * Server... goes to players, Client... to the server; the numbers are protocol. What a packet leads to is told where it
 * is received.
 */
#pragma once

#include "base/strings_type.h"
#include "grid/tile_type.h"
#include "network/administration.h"
#include "network/core/packet.h"
#include "newgrf/grf_config.h"

enum PacketGameType : uint8_t {
	PACKET_SERVER_FULL,
	PACKET_SERVER_BANNED,
	PACKET_CLIENT_JOIN,
	PACKET_SERVER_ERROR,
	PACKET_CLIENT_COMPANY_INFO,
	PACKET_SERVER_COMPANY_INFO,
	PACKET_SERVER_CLIENT_INFO,
	PACKET_SERVER_NEED_GAME_PASSWORD,
	PACKET_SERVER_NEED_COMPANY_PASSWORD,
	PACKET_CLIENT_GAME_PASSWORD,
	PACKET_CLIENT_COMPANY_PASSWORD,
	PACKET_SERVER_WELCOME,
	PACKET_CLIENT_GETMAP,
	PACKET_SERVER_WAIT,
	PACKET_SERVER_MAP,
	PACKET_CLIENT_MAP_OK,
	PACKET_SERVER_JOIN,
	PACKET_SERVER_FRAME,
	PACKET_SERVER_SYNC,
	PACKET_CLIENT_ACK,
	PACKET_CLIENT_COMMAND,
	PACKET_SERVER_COMMAND,
	PACKET_CLIENT_CHAT,
	PACKET_SERVER_CHAT,
	PACKET_CLIENT_SET_PASSWORD,
	PACKET_CLIENT_SET_NAME,
	PACKET_CLIENT_QUIT,
	PACKET_CLIENT_ERROR,
	PACKET_SERVER_QUIT,
	PACKET_SERVER_ERROR_QUIT,
	PACKET_SERVER_SHUTDOWN,
	PACKET_SERVER_NEWGAME,
	PACKET_SERVER_RCON,
	PACKET_CLIENT_RCON,
	PACKET_SERVER_CHECK_NEWGRFS,
	PACKET_CLIENT_NEWGRFS_CHECKED,
	PACKET_SERVER_MOVE,
	PACKET_CLIENT_MOVE,
	PACKET_SERVER_COMPANY_UPDATE,
	PACKET_SERVER_CONFIG_UPDATE,
	PACKET_END,
};

/* How long texts may be, in bytes. */
constexpr size_t NETWORK_REVISION_LENGTH = 14;
constexpr size_t NETWORK_TITLE_LENGTH = 79; ///< of the name of a server, or of its map
constexpr size_t NETWORK_NAME_LENGTH = 24;  ///< of a player
constexpr size_t NETWORK_COMPANY_NAME_LENGTH = 30;
constexpr size_t NETWORK_PLAYERS_LENGTH = 199; ///< the names of all who play a company
constexpr size_t NETWORK_PASSWORD_LENGTH = 32; ///< also of its hash
constexpr size_t NETWORK_SERVER_ID_LENGTH = 32;
constexpr size_t NETWORK_CHAT_LENGTH = 899;
constexpr size_t NETWORK_RCONCOMMAND_LENGTH = 499; ///< also of a line of the answer
constexpr size_t NETWORK_COMMAND_TEXT_LENGTH = 79;

/** Whether that program and this one play the same game. Only the beginning of a version goes over the network. */
bool IsNetworkCompatibleVersion(const std::string &other);

/** Why somebody is refused or leaves. */
enum NetworkErrorCode : uint8_t {
	NETERR_GENERAL,
	NETERR_DESYNC, ///< the player's world is no longer the server's
	NETERR_SAVEGAME_FAILED,
	NETERR_CONNECTION_LOST,
	/** What the other players hear when somebody goes for a wrong revision, or for one that begins with "not". */
	NETERR_ILLEGAL_PACKET,
	NETERR_NEWGRF_MISMATCH,
	NETERR_NOT_AUTHORIZED,
	NETERR_NOT_EXPECTED,
	NETERR_WRONG_REVISION,
	NETERR_NAME_IN_USE,
	NETERR_WRONG_PASSWORD,
	NETERR_COMPANY_MISMATCH,
	NETERR_KICKED,
	NETERR_CHEATER,
	NETERR_FULL,
	NETERR_END,
};
/** What the others read when somebody leaves for this reason. */
StringID GetNetworkErrorMsg(NetworkErrorCode error);

/* Joining, in the order of the conversation. */

using ServerFull = Signal<PACKET_SERVER_FULL>;
using ServerBanned = Signal<PACKET_SERVER_BANNED>;

struct ClientJoin {
	static constexpr uint8_t TYPE = PACKET_CLIENT_JOIN;
	std::string revision;
	std::string name;
	CompanyID company = COMPANY_SPECTATOR; ///< or COMPANY_NEW_COMPANY
	uint8_t language = 0;

	void Describe(PacketFields &fields);
};

/** The add-ons of the game; the player must have all of them. */
struct ServerCheckNewGRFs {
	static constexpr uint8_t TYPE = PACKET_SERVER_CHECK_NEWGRFS;
	static constexpr size_t MAX_COUNT = 72;
	std::vector<GRFIdentifier> newgrfs;

	void Describe(PacketFields &fields);
};
using ClientNewGRFsChecked = Signal<PACKET_CLIENT_NEWGRFS_CHECKED>;

using ServerNeedGamePassword = Signal<PACKET_SERVER_NEED_GAME_PASSWORD>;
struct ClientGamePassword {
	static constexpr uint8_t TYPE = PACKET_CLIENT_GAME_PASSWORD;
	std::string password;

	void Describe(PacketFields &fields) { fields.Text(this->password, NETWORK_PASSWORD_LENGTH); }
};

/** Seed and server go into the hash of a company's password. */
struct ServerNeedCompanyPassword {
	static constexpr uint8_t TYPE = PACKET_SERVER_NEED_COMPANY_PASSWORD;
	uint32_t game_seed = 0;
	std::string server_id;

	void Describe(PacketFields &fields);
};
struct ClientCompanyPassword {
	static constexpr uint8_t TYPE = PACKET_CLIENT_COMPANY_PASSWORD;
	std::string hash; ///< empty: no password

	void Describe(PacketFields &fields) { fields.Text(this->hash, NETWORK_PASSWORD_LENGTH); }
};

struct ServerWelcome {
	static constexpr uint8_t TYPE = PACKET_SERVER_WELCOME;
	ClientID client_id = INVALID_CLIENT_ID; ///< whom it is for
	uint32_t game_seed = 0;
	std::string server_id;

	void Describe(PacketFields &fields);
};

struct ClientGetMap {
	static constexpr uint8_t TYPE = PACKET_CLIENT_GETMAP;
	std::optional<uint32_t> newgrf_version; ///< only from certain programs

	/** As this program says it. */
	static ClientGetMap OfThisProgram();

	void Describe(PacketFields &fields) { fields.OptionalNumber(this->newgrf_version); }
};
struct ServerWait {
	static constexpr uint8_t TYPE = PACKET_SERVER_WAIT;
	uint8_t waiting = 0; ///< players who wait for the map, with whom it is for

	void Describe(PacketFields &fields) { fields.Numbers(this->waiting); }
};

/** The map comes as a savegame, in pieces. */
struct ServerMap {
	static constexpr uint8_t TYPE = PACKET_SERVER_MAP;
	enum Kind : uint8_t { START, PIECE, END };
	static constexpr size_t MAX_PIECE_SIZE = MAX_PACKET_FIELDS_SIZE - sizeof(Kind);

	Kind kind = END;
	uint32_t frame = 0;         ///< at the start: in which it was saved, as packets tell it
	uint32_t size = 0;          ///< at the start: bytes of all pieces
	std::vector<uint8_t> piece; ///< of any length up to the maximum

	void Describe(PacketFields &fields);
};
using ClientMapOk = Signal<PACKET_CLIENT_MAP_OK>;

/* Playing. */

struct ServerFrame {
	static constexpr uint8_t TYPE = PACKET_SERVER_FRAME;
	uint64_t frame = 0;     ///< in which the server is
	uint64_t frame_max = 0; ///< the last that anybody may run

	void Describe(PacketFields &fields);
};
/** What the first state word of `_random` has to be after a frame. */
struct ServerSync {
	static constexpr uint8_t TYPE = PACKET_SERVER_SYNC;
	uint64_t frame = 0;
	uint32_t seed = 0;

	void Describe(PacketFields &fields);
};
struct ClientAck {
	static constexpr uint8_t TYPE = PACKET_CLIENT_ACK;
	uint64_t frame = 0; ///< in which the player is

	void Describe(PacketFields &fields);
};

/** A command on its way. */
struct CommandRecord {
	CompanyID company = COMPANY_SPECTATOR;
	uint32_t cmd = 0;
	uint32_t p1 = 0;
	uint32_t p2 = 0;
	TileIndex tile = 0;
	std::string text;
	uint8_t callback = 0; ///< its place in `_callback_table`

	void Describe(PacketFields &fields);
};
struct ClientCommand {
	static constexpr uint8_t TYPE = PACKET_CLIENT_COMMAND;
	CommandRecord command;

	void Describe(PacketFields &fields) { this->command.Describe(fields); }
};
struct ServerCommand {
	static constexpr uint8_t TYPE = PACKET_SERVER_COMMAND;
	CommandRecord command;
	uint64_t frame = 0;  ///< in which everybody executes it
	bool my_cmd = false; ///< given by whom it is for

	void Describe(PacketFields &fields);
};

struct ClientChat {
	static constexpr uint8_t TYPE = PACKET_CLIENT_CHAT;
	NetworkAction action = NACT_CHAT;
	DestType dest_type = DEST_ALL;
	uint32_t dest = 0; ///< a company or a client
	std::string text;
	int64_t data = 0; ///< the money that was given

	void Describe(PacketFields &fields);
};
struct ServerChat {
	static constexpr uint8_t TYPE = PACKET_SERVER_CHAT;
	NetworkAction action = NACT_CHAT;
	ClientID client_id = INVALID_CLIENT_ID; ///< who said it; in an echo: who has heard it
	bool is_echo = false;                   ///< for the one who said it
	std::string text;
	int64_t data = 0;

	void Describe(PacketFields &fields);
};

/** Runs a line of the server's console. */
struct ClientRcon {
	static constexpr uint8_t TYPE = PACKET_CLIENT_RCON;
	std::string password;
	std::string command;

	void Describe(PacketFields &fields);
};
struct ServerRcon {
	static constexpr uint8_t TYPE = PACKET_SERVER_RCON;
	uint16_t colour = 0; ///< a ConsoleColour
	std::string line;

	void Describe(PacketFields &fields);
};

/* Players, their names and companies. */

struct ServerClientInfo {
	static constexpr uint8_t TYPE = PACKET_SERVER_CLIENT_INFO;
	ClientID client_id = INVALID_CLIENT_ID;
	CompanyID company = COMPANY_SPECTATOR;
	std::string name;

	void Describe(PacketFields &fields);
};
struct ServerJoin {
	static constexpr uint8_t TYPE = PACKET_SERVER_JOIN;
	ClientID client_id = INVALID_CLIENT_ID;

	void Describe(PacketFields &fields) { fields.Numbers(this->client_id); }
};
struct ClientSetName {
	static constexpr uint8_t TYPE = PACKET_CLIENT_SET_NAME;
	std::string name;

	void Describe(PacketFields &fields) { fields.Text(this->name, NETWORK_NAME_LENGTH); }
};

struct ClientMove {
	static constexpr uint8_t TYPE = PACKET_CLIENT_MOVE;
	CompanyID company = COMPANY_SPECTATOR;
	std::string password_hash; ///< may be missing

	void Describe(PacketFields &fields);
};
struct ServerMove {
	static constexpr uint8_t TYPE = PACKET_SERVER_MOVE;
	ClientID client_id = INVALID_CLIENT_ID;
	CompanyID company = COMPANY_SPECTATOR;

	void Describe(PacketFields &fields) { fields.Numbers(this->client_id, this->company); }
};

/** For the company that the player plays. */
struct ClientSetPassword {
	static constexpr uint8_t TYPE = PACKET_CLIENT_SET_PASSWORD;
	std::string hash; ///< empty: everybody may play it

	void Describe(PacketFields &fields) { fields.Text(this->hash, NETWORK_PASSWORD_LENGTH); }
};
struct ServerCompanyUpdate {
	static constexpr uint8_t TYPE = PACKET_SERVER_COMPANY_UPDATE;
	uint16_t passworded = 0; ///< a bit for each company

	void Describe(PacketFields &fields) { fields.Numbers(this->passworded); }
};
struct ServerConfigUpdate {
	static constexpr uint8_t TYPE = PACKET_SERVER_CONFIG_UPDATE;
	uint8_t max_companies = 0;
	uint8_t max_spectators = 0;

	void Describe(PacketFields &fields) { fields.Numbers(this->max_companies, this->max_spectators); }
};

/** A company, for those who look for one to play; also told to those who look for a server. */
struct NetworkCompanyInfo {
	static constexpr uint8_t VERSION = 6;
	CompanyID company = INVALID_COMPANY;
	std::string name;
	Year inaugurated_year = 0;
	int64_t company_value = 0;
	int64_t money = 0;
	int64_t income = 0; ///< of a whole year
	uint16_t performance = 0;
	bool use_password = false;
	NetworkCompanyStats stats;

	void Describe(PacketFields &fields);
};
using ClientCompanyInfo = Signal<PACKET_CLIENT_COMPANY_INFO>;
/** One for each company, and one without after the last. */
struct ServerCompanyInfo {
	static constexpr uint8_t TYPE = PACKET_SERVER_COMPANY_INFO;
	std::optional<NetworkCompanyInfo> company; ///< also missing when another version comes
	std::string players;

	void Describe(PacketFields &fields);
};

/* Leaving. */

using ClientQuit = Signal<PACKET_CLIENT_QUIT>;
struct ClientError {
	static constexpr uint8_t TYPE = PACKET_CLIENT_ERROR;
	NetworkErrorCode error = NETERR_GENERAL;

	void Describe(PacketFields &fields) { fields.Numbers(this->error); }
};
/** The player is thrown out. */
struct ServerError {
	static constexpr uint8_t TYPE = PACKET_SERVER_ERROR;
	NetworkErrorCode error = NETERR_GENERAL;

	void Describe(PacketFields &fields) { fields.Numbers(this->error); }
};
struct ServerQuit {
	static constexpr uint8_t TYPE = PACKET_SERVER_QUIT;
	ClientID client_id = INVALID_CLIENT_ID;

	void Describe(PacketFields &fields) { fields.Numbers(this->client_id); }
};
struct ServerErrorQuit {
	static constexpr uint8_t TYPE = PACKET_SERVER_ERROR_QUIT;
	ClientID client_id = INVALID_CLIENT_ID;
	NetworkErrorCode error = NETERR_GENERAL;

	void Describe(PacketFields &fields) { fields.Numbers(this->client_id, this->error); }
};
using ServerShutdown = Signal<PACKET_SERVER_SHUTDOWN>;
using ServerNewGame = Signal<PACKET_SERVER_NEWGAME>;

/** What a server understands. */
using PacketsOfClients = PacketTypes<ClientJoin, ClientCompanyInfo, ClientGamePassword, ClientCompanyPassword,
	ClientGetMap, ClientMapOk, ClientAck, ClientCommand, ClientChat, ClientSetPassword, ClientSetName, ClientQuit,
	ClientError, ClientRcon, ClientNewGRFsChecked, ClientMove>;
/** What a player's game understands. */
using PacketsOfServers = PacketTypes<ServerFull, ServerBanned, ServerError, ServerCompanyInfo, ServerClientInfo,
	ServerNeedGamePassword, ServerNeedCompanyPassword, ServerWelcome, ServerWait, ServerMap, ServerJoin, ServerFrame,
	ServerSync, ServerCommand, ServerChat, ServerQuit, ServerErrorQuit, ServerShutdown, ServerNewGame, ServerRcon,
	ServerCheckNewGRFs, ServerMove, ServerCompanyUpdate, ServerConfigUpdate>;
