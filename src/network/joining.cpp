/**
 * A player's way into the game of a server: from the first word to the running game, and why it may end before.
 */
#include <algorithm>
#include <cstdio>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "base/version.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "network/company_password.h"
#include "network/network_func.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "settings/client_settings.h"
#include "window/window_func.h"

// Joining is driven by the server: each Receive handles one of its packets, answers where an
// answer is due, and returns whether the connection goes on. NetworkClient_Connected starts it;
// add-ons, passwords, welcome and map follow, and LoadMap turns the downloaded savegame into the
// running game. The _network_join_ variables hold the player's choices and the progress. The
// temporary file in map exists only during a download, and has_game is set once the game has been
// loaded. Whatever ends the attempt with a message leaves its text in farewell.
static constexpr uint32_t MAX_MAP_SIZE = 256 << 20; // bytes

static void SetJoinStatus(JoinStatus status)
{
	_network_join_status = status;
	SetWindowDirty(WCL_NETWORK_STATUS, 0);
}

/** Ends the connection; the player reads why in the menu. */
static NetworkRecvStatus EndWith(StringID reason, NetworkRecvStatus status)
{
	// Closes nothing by itself: it leaves the text, and the caller has to return the status.
	_my_server->farewell = reason;
	return status;
}

/* The conversation, in its order. */

void NetworkClient_Connected()
{
	SetJoinStatus(JOIN_AUTHORIZING);
	// The language isn't given and stays 0. The company is only a wish until LoadMap has looked at
	// the game.
	NetworkSendToServer(ClientJoin{_quarvex_revision, _settings_client.network.client_name, _network_join_as});
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerCheckNewGRFs &packet)
{
	// The search goes on after the first miss, so that the log names every add-on that the player
	// has to get.
	bool has_all = true;
	for (const GRFIdentifier &wanted : packet.newgrfs) {
		// The checksum has to fit as well: the same add-on with other contents is of no use.
		if (FindGRFConfig(wanted.grfid, &wanted.md5sum) != nullptr) continue;
		// The bytes of the number are turned round for the log: 0x01020304 is shown as 04030201.
		DEBUG(grf, 0, "NewGRF %08X not found; checksum %s", ByteSwap(wanted.grfid),
			md5sumToString(wanted.md5sum).c_str());
		has_all = false;
	}
	if (!has_all) return EndWith(TXT_NETWORK_ERROR_NEWGRF_MISMATCH, NRS_NEWGRF_MISMATCH);
	this->Send_Packet(ClientNewGRFsChecked{});
	return NRS_OKAY;
}

/** Gives the password that the player has brought along, or asks him for it. */
static NetworkRecvStatus AnswerWith(const std::string &password, NetworkPasswordType type)
{
	// With an empty password the conversation rests until the player has typed one and
	// NetworkClientSendPassword is called. The connection stays up meanwhile, hence the same
	// status for both.
	if (password.empty()) {
		ShowNetworkNeedPassword(type);
	} else {
		NetworkClientSendPassword(type, password);
	}
	return NRS_OKAY;
}

void NetworkClientSendPassword(NetworkPasswordType type, const std::string &password)
{
	if (type == PASSWORD_GAME) _network_join_server_password = password; // for the server's next game, too
	// The game's password goes out as it was typed, the company's only as a hash. That hash
	// depends on seed and server, so SetGameOfCompanyPasswords has to come first.
	NetworkSendToServer(type == PASSWORD_GAME ? Packet(ClientGamePassword{password})
											  : Packet(ClientCompanyPassword{GenerateCompanyPasswordHash(password)}));
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerNeedGamePassword &)
{
	return AnswerWith(_network_join_server_password, PASSWORD_GAME);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerNeedCompanyPassword &packet)
{
	// Has to precede the answer, which may make the hash at once.
	SetGameOfCompanyPasswords(packet.game_seed, packet.server_id);
	return AnswerWith(_network_join_company_password, PASSWORD_COMPANY);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerWelcome &packet)
{
	_network_own_client_id = packet.client_id;
	// Whoever wasn't asked for a company password learns seed and server only here.
	SetGameOfCompanyPasswords(packet.game_seed, packet.server_id);
	this->Send_Packet(ClientGetMap::OfThisProgram());
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerWait &packet)
{
	_network_join_waiting = packet.waiting;
	SetJoinStatus(JOIN_WAITING);
	DEBUG(net, 1, "The server is currently busy sending the map to someone else, please wait...");
	DEBUG(net, 1, "There are %d clients in front of you", packet.waiting);
	return NRS_OKAY;
}

/* The map. */

NetworkRecvStatus NetworkServerSocket::Receive(const ServerMap &packet)
{
	// A start needs that no download is running, everything else that one is: a second start or a
	// piece without a start is malformed. Once the game is loaded, no map is accepted any more.
	if ((packet.kind == ServerMap::START) != (this->map == nullptr) || this->has_game) return NRS_MALFORMED_PACKET;
	switch (packet.kind) {
		case ServerMap::START: return this->BeginMap(packet);
		case ServerMap::PIECE: return this->AddToMap(packet);
		case ServerMap::END: return this->LoadMap();
		// A kind that isn't known here is skipped, as long as a download is running.
		default: return NRS_OKAY;
	}
}

NetworkRecvStatus NetworkServerSocket::BeginMap(const ServerMap &packet)
{
	// Refused before a file is made; the limit is 268435456 bytes.
	if (packet.size == 0 || packet.size > MAX_MAP_SIZE) return NRS_MALFORMED_PACKET;
	this->map = std::make_unique<TemporaryFile>("network_client", AUTOSAVE_DIR);
	if (this->map->file == nullptr) return EndWith(TXT_NETWORK_ERROR_MAP, NRS_SAVEGAME);

	// The frame is taken as it was told, not completed from the old counter. From here on the
	// counter is what DescribeFrame measures later frames against.
	_frame_counter = _frame_counter_max = _frame_counter_server = packet.frame;
	_network_join_bytes = 0;
	_network_join_bytes_total = packet.size;
	SetJoinStatus(JOIN_DOWNLOADING);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::AddToMap(const ServerMap &packet)
{
	const size_t size = packet.piece.size();
	// Compares with what is still missing, which can't be negative since no piece gets past this
	// check. With 900 of 1000 bytes here, a piece of 100 is accepted and one of 101 is not.
	if (size > _network_join_bytes_total - _network_join_bytes) return NRS_MALFORMED_PACKET;
	// Fewer bytes written than given means that the file can't be completed, for example on a full
	// disk.
	if (std::fwrite(packet.piece.data(), 1, size, this->map->file.get()) != size)
		return EndWith(TXT_NETWORK_ERROR_MAP, NRS_SAVEGAME);
	_network_join_bytes += size;
	SetWindowDirty(WCL_NETWORK_STATUS, 0);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::LoadMap()
{
	SetJoinStatus(JOIN_PROCESSING);
	// The savegame is read by its path, so what is still in the buffer has to be in the file
	// before. If that fails, loading isn't tried.
	const bool is_written = std::fflush(this->map->file.get()) == 0;
	const bool is_loaded = is_written && LoadGameOfServer(this->map->path);
	// The file is given up whether or not loading has worked.
	this->map.reset();
	if (!is_loaded) return EndWith(TXT_NETWORK_ERROR_MAP, NRS_SAVEGAME);
	this->has_game = true;
	this->Send_Packet(ClientMapOk{});

	// Can't be asked earlier, since the companies come with the savegame.
	const bool is_playing = Company::IsValidID(_network_join_as);
	SetLocalCompany(is_playing ? _network_join_as : COMPANY_SPECTATOR);
	// Done for those who have their company, and for those who only want to watch. Anybody else,
	// also one whose company isn't in the loaded game, watches for now and asks the server for a
	// new one.
	if (is_playing || _network_join_as == COMPANY_SPECTATOR) return NRS_OKAY;

	SetJoinStatus(JOIN_REGISTERING);
	ShowJoinStatusWindow();
	NetworkSend_Command(CompanyControl{CCM_FOUND_FOR_CLIENT}, CMD_COMPANY_CTRL, _local_company);
	return NRS_OKAY;
}

/* Looking at the companies before. */

void NetworkClient_AskForCompanies()
{
	SetJoinStatus(JOIN_COMPANY_INFO);
	NetworkSendToServer(ClientCompanyInfo{});
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerCompanyInfo &packet)
{
	// The list ends with a packet without a company. A company number out of range ends it too,
	// and so does a lobby that doesn't take the entry. The order matters: the number can be looked
	// at only when there is a company.
	const bool goes_on =
		packet.company.has_value() && packet.company->company < MAX_COMPANIES && AddCompanyToLobby(packet);
	return goes_on ? NRS_OKAY : NRS_CLOSE_QUERY;
}

/* The end, during the game too. */

static NetworkRecvStatus EndByServer(StringID reason, NetworkRecvStatus status)
{
	// The window shows the progress of joining, which is over now.
	DeleteWindowById(WCL_NETWORK_STATUS, 0);
	return EndWith(reason, status);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerFull &)
{
	return EndByServer(TXT_NETWORK_ERROR_SERVER_FULL, NRS_SERVER_FULL);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerBanned &)
{
	return EndByServer(TXT_NETWORK_ERROR_BANNED, NRS_SERVER_BANNED);
}

/** What a player reads whom the server has thrown out. */
static StringID GetTextOfRefusal(NetworkErrorCode error)
{
	switch (error) {
		// These three say that the server didn't expect what this program has sent, which tells a
		// player no more than that the two don't understand each other.
		case NETERR_NOT_AUTHORIZED:
		case NETERR_NOT_EXPECTED:
		case NETERR_COMPANY_MISMATCH: return TXT_NETWORK_ERROR_PROTOCOL;
		case NETERR_WRONG_REVISION: return TXT_NETWORK_ERROR_OTHER_VERSION;
		case NETERR_WRONG_PASSWORD: return TXT_NETWORK_ERROR_PASSWORD;
		case NETERR_KICKED: return TXT_NETWORK_ERROR_KICKED;
		case NETERR_CHEATER: return TXT_NETWORK_ERROR_CHEATING;
		case NETERR_FULL: return TXT_NETWORK_ERROR_SERVER_FULL;
		// Also for codes that are not in the list, since the server can send any byte.
		default: return TXT_NETWORK_ERROR_CONNECTION_LOST;
	}
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerError &packet)
{
	return EndByServer(GetTextOfRefusal(packet.error), NRS_SERVER_ERROR);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerShutdown &)
{
	// Shares its status with a refusal and a restart; only the text tells them apart.
	return EndByServer(TXT_NETWORK_ERROR_SERVER_CLOSED, NRS_SERVER_ERROR);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerNewGame &)
{
	/* Not all come back at once. */
	constexpr int MAX_DELAY = 10;
	// The delay follows from the company: company 0 gets 1, company 4 gets 5, and from company 9
	// on it is 10. The sum is made as an int, so a high company number can't wrap round to 0
	// before the limit applies.
	_network_reconnect = static_cast<uint8_t>(std::min(_local_company + 1, MAX_DELAY));
	return EndByServer(TXT_NETWORK_ERROR_SERVER_RESTARTS, NRS_SERVER_ERROR);
}
