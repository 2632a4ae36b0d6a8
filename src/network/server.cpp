/**
 * The server's side of a connection: from the first packet over the passwords to the last one.
 */
#include "network/server.h"

#include <sys/socket.h>

#include <algorithm>
#include <cinttypes>
#include <optional>
#include <utility>

#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "base/version.h"
#include "catalogue/texts/network.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "gui/console/console_func.h"
#include "network/administration.h"
#include "network/game_info.h"
#include "network/map_transfer.h"
#include "network/network_func.h"
#include "newgrf/grf_config.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "window/window_func.h"

// Takes a connection from its first packet through passwords, map and catching up to play, and
// ends it when the player quits, errs or falls behind. Packets come in by
// NetworkServer_ReadPackets; those that cost others time, or carry a password, wait in `requests`,
// and the rest go straight to Obey, which calls the matching Receive. `status` is the thread
// through it: a Receive checks it, refuses what comes out of turn by SendError, and moves it on.
// NetworkServer_Tick then works off the waiting requests, drops who is too slow, and sends
// commands, frame and sync. Leaving destroys the NetworkClientInfo, so a second Leave finds none
// and does nothing.
NetworkClientSocketPool _networkclientsocket_pool("NetworkClientSocket");

// Connections that have quit are passed over, since they may stay in the pool for a while; the
// answer is null when nobody is left with this number.
NetworkClientSocket *NetworkFindClientStateFromClientID(ClientID id)
{
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->client_id == id && !client->HasClientQuit()) return client;
	}
	return nullptr;
}

/** The name that he has, or "Client #" and his number. */
static std::string NetworkGetClientName(const NetworkClientSocket *client)
{
	// Both cases occur in the log: the info is gone once he has left, and the name is empty until
	// his ClientJoin is accepted.
	const NetworkClientInfo *info = client->Info();
	return info == nullptr || info->client_name.empty() ? str_fmt("Client #%4u", client->client_id) : info->client_name;
}

void NetworkSendToPlayers(const Packet &packet, const NetworkClientSocket *but)
{
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client != but && client->status >= CLIENT_STATUS_AUTHORIZED) client->Send_Packet(packet);
	}
}

/* Leaving. */

void NetworkClientSocket::Leave(const Packet &news, StringID reason)
{
	NetworkClientInfo *info = this->Info();
	if (info == nullptr) return; // he has left already
	DEBUG(net, 1, "Closed client connection %u", this->client_id);
	// That is while he gets the map, has got it or catches up; one who still waits for it, or who
	// plays already, doesn't count here.
	if (this->status >= CLIENT_STATUS_MAP && this->status < CLIENT_STATUS_ACTIVE) NetworkDelayNextMap();
	// Mirrors Authorize: whoever didn't get so far was neither counted in `client_count` nor made
	// known to the others, so there is nothing to take back.
	if (this->status >= CLIENT_STATUS_AUTHORIZED) {
		NetworkTextMessage(NACT_LEAVE, CC_DEFAULT, false, info->client_name, "", reason);
		NetworkSendToPlayers(news, this);
		_network_game_info.client_count--;
	}
	// Must come after the message above, which still reads his name. From here on Info() is null,
	// which is what stops a second Leave at the top.
	info->Destroy();
	SetWindowDirty(WCL_CLIENT_LIST, 0);

	constexpr size_t MOST_LEFT_BEHIND = 100; // what he gave is still done, but he may come again and again
	// Keeps the oldest: of 250 waiting commands the first 100 stay, of 30 all 30. After SendError
	// there are none, as it clears them first.
	this->commands.resize(std::min(this->commands.size(), MOST_LEFT_BEHIND));

	// What is still queued, such as the ServerError from SendError, has to go out before the
	// connection is closed, hence the order of these calls.
	this->writable = true;
	this->Send_Packets();
	this->CloseConnection();
	shutdown(this->sock, SHUT_WR); // he hears it now, though commands of his may still wait here
}

void NetworkClientSocket::Leave(NetworkErrorCode error)
{
	this->Leave(ServerErrorQuit{this->client_id, error}, GetNetworkErrorMsg(error));
}

// Queues the reason for him first, because Leave sends out what is queued and then closes. Unlike
// a player who quits, he loses the commands that still wait. The result isn't NRS_OKAY, so Obey
// stops reading from him.
NetworkRecvStatus NetworkClientSocket::SendError(NetworkErrorCode error)
{
	const std::string reason = GetString(GetNetworkErrorMsg(error));
	DEBUG(net, 1, "'%s' made an error and has been disconnected. Reason: '%s'", NetworkGetClientName(this).c_str(),
		reason.c_str());
	this->Send_Packet(ServerError{error});
	this->commands.clear();
	// These three codes concern him alone; the others are told of an illegal packet instead, while
	// he himself gets the exact code.
	const bool is_protocol =
		error == NETERR_NOT_AUTHORIZED || error == NETERR_NOT_EXPECTED || error == NETERR_WRONG_REVISION;
	this->Leave(is_protocol ? NETERR_ILLEGAL_PACKET : error);
	return NRS_SERVER_ERROR;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientQuit &)
{
	// Takes the private Leave, so that the others get a ServerQuit and not the ServerErrorQuit
	// that goes with an error code.
	this->Leave(ServerQuit{this->client_id}, TXT_NETWORK_REASON_OWN_CHOICE);
	return NRS_CONN_LOST;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientError &packet)
{
	const std::string reason = GetString(GetNetworkErrorMsg(packet.error));
	DEBUG(net, 2, "'%s' reported an error and is closing its connection (%s)", NetworkGetClientName(this).c_str(),
		reason.c_str());
	this->Leave(packet.error);
	return NRS_CONN_LOST;
}

/* Joining, in the order of the conversation. */

/** Why nobody else can join as this; nothing when he can. */
static std::optional<NetworkErrorCode> FindObstacle(CompanyID join_as)
{
	// Asked twice, by ClientJoin and again by Authorize: `client_count` holds those who are
	// authorized, so several who join at once can pass the first time although there is room for
	// one.
	const NetworkSettings &limits = _settings_client.network;
	const auto is_full = [](bool full) { return full ? std::optional(NETERR_FULL) : std::nullopt; };
	if (_network_game_info.client_count >= limits.max_clients) return NETERR_FULL;
	if (join_as == COMPANY_NEW_COMPANY) return is_full(Company::GetNumItems() >= limits.max_companies);
	if (join_as == COMPANY_SPECTATOR) {
		const unsigned followers = _network_game_info.followers; // at first they look on, whatever they played before
		// With `max_spectators` at 2 and 8 followers, 8 may look on; once NetworkServer_Tick has
		// set `followers` to 0, the limit is 2 again.
		return is_full(NetworkSpectatorCount() >= std::max<unsigned>(limits.max_spectators, followers));
	}
	const Company *company = Company::GetIfValid(join_as);
	return company == nullptr || company->is_ai ? std::optional(NETERR_COMPANY_MISMATCH) : std::nullopt;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientJoin &packet)
{
	if (this->status != CLIENT_STATUS_INACTIVE) return this->SendError(NETERR_NOT_EXPECTED);
	if (!IsNetworkCompatibleVersion(packet.revision)) return this->SendError(NETERR_WRONG_REVISION);
	if (const auto obstacle = FindObstacle(packet.company)) return this->SendError(*obstacle);
	std::string name = packet.name;
	// Works on a copy, because the name may come back with a number added to make it differ from
	// the others.
	if (!NetworkFindName(name)) return this->SendError(NETERR_NAME_IN_USE);

	NetworkClientInfo *info = this->Info();
	info->client_name = name;
	info->client_lang = packet.language;
	// Remembered apart from `client_playas`, which is set in Authorize; until then he plays
	// nothing, and nobody is told of him.
	this->join_as = packet.company;
	this->status = CLIENT_STATUS_NEWGRFS_CHECK;
	DEBUG(desync, 1, "client: %08x; %02x; %02x; %04x", static_cast<unsigned>(_date), _date_fract, packet.company,
		info->index);

	// Without NewGRFs there is nothing to ask, so the server goes on as if he had answered. The
	// status has to be CLIENT_STATUS_NEWGRFS_CHECK by now, or that Receive would refuse him.
	if (_grfconfig.empty()) return this->Receive(ClientNewGRFsChecked{});
	this->Send_Packet(ServerCheckNewGRFs{GetNewGRFsForPlayers()});
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientNewGRFsChecked &)
{
	if (this->status != CLIENT_STATUS_NEWGRFS_CHECK) return this->SendError(NETERR_NOT_EXPECTED);
	// Without a server password CLIENT_STATUS_AUTH_GAME is skipped; if his company has none
	// either, he is authorized within this same call.
	if (_settings_client.network.server_password.empty()) return this->AskForCompanyPassword();
	this->status = CLIENT_STATUS_AUTH_GAME;
	this->Send_Packet(ServerNeedGamePassword{});
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientGamePassword &packet)
{
	if (this->status != CLIENT_STATUS_AUTH_GAME) return this->SendError(NETERR_NOT_EXPECTED);
	const std::string &password = _settings_client.network.server_password;
	if (!this->Knows(password, packet.password)) return this->SendError(NETERR_WRONG_PASSWORD);
	return this->AskForCompanyPassword();
}

/** The hash that opens the company that somebody wants to play; empty when it is open. */
static std::string GetCompanyPassword(CompanyID company)
{
	// A spectator and one who wants a new company have no valid company here, so they get the
	// empty string and aren't asked.
	return Company::IsValidID(company) ? _network_company_states[company].password : "";
}

NetworkRecvStatus NetworkClientSocket::AskForCompanyPassword()
{
	if (GetCompanyPassword(this->join_as).empty()) return this->Authorize();
	this->status = CLIENT_STATUS_AUTH_COMPANY;
	this->Send_Packet(
		ServerNeedCompanyPassword{_settings_game.game_creation.generation_seed, _settings_client.network.network_id});
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientCompanyPassword &packet)
{
	if (this->status != CLIENT_STATUS_AUTH_COMPANY) return this->SendError(NETERR_NOT_EXPECTED);
	// The hash is looked up anew rather than kept from the question, so what counts is the
	// company's password at the time of his answer.
	if (!this->Knows(GetCompanyPassword(this->join_as), packet.hash)) return this->SendError(NETERR_WRONG_PASSWORD);
	return this->Authorize();
}

static ServerClientInfo Describe(const NetworkClientInfo &info)
{
	return {info.client_id, info.client_playas, info.client_name};
}

NetworkRecvStatus NetworkClientSocket::Authorize()
{
	/* Others may have come, and companies gone, since he asked. */
	if (const auto obstacle = FindObstacle(this->join_as)) return this->SendError(*obstacle);

	NetworkClientInfo *info = this->Info();
	// `company` is set along with `client_playas`, so that NoteLostCompany doesn't take his entry
	// for the loss of a company.
	info->client_playas = this->company = this->join_as;
	if (Company::IsValidID(info->client_playas)) _network_company_states[info->client_playas].months_empty = 0;
	// Status and count change together, after the last refusal: Leave lowers `client_count` for
	// whoever has reached this status.
	this->status = CLIENT_STATUS_AUTHORIZED;
	_network_game_info.client_count++;
	SetWindowDirty(WCL_CLIENT_LIST, 0);

	this->Send_Packet(ServerWelcome{
		this->client_id, _settings_game.game_creation.generation_seed, _settings_client.network.network_id});
	// Those who are still on their way in have COMPANY_INACTIVE_CLIENT and are left out; he hears
	// of them when they are authorized, by the same broadcast that tells of him below.
	for (const NetworkClientInfo *other : NetworkClientInfo::Iterate()) {
		if (other != info && other->client_playas != COMPANY_INACTIVE_CLIENT) this->Send_Packet(Describe(*other));
	}
	NetworkSendToPlayers(Describe(*info), this);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientGetMap &packet)
{
	// Too early and too late get different codes: before he is authorized it is
	// NETERR_NOT_AUTHORIZED, while a second request, or one with another NewGRF version, is
	// NETERR_NOT_EXPECTED.
	if (this->status < CLIENT_STATUS_AUTHORIZED) return this->SendError(NETERR_NOT_AUTHORIZED);
	if (this->status > CLIENT_STATUS_AUTHORIZED ||
		packet.newgrf_version != ClientGetMap::OfThisProgram().newgrf_version)
		return this->SendError(NETERR_NOT_EXPECTED);

	this->status = CLIENT_STATUS_MAP_WAIT; // after the next frame it may be his turn
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientMapOk &)
{
	if (this->status != CLIENT_STATUS_DONE_MAP) return this->SendError(NETERR_NOT_EXPECTED);
	const NetworkClientInfo *info = this->Info();
	NetworkTextMessage(NACT_JOIN, CC_DEFAULT, false, info->client_name, "", this->client_id);

	this->status = CLIENT_STATUS_PRE_ACTIVE;
	// Has to be taken before `last_frame` is overwritten below. If he was last in frame 1000 and
	// it is 1600 now, he missed 600, and IsInTime gives him `max_join_time` + 600 to catch up.
	this->missed_frames = _frame_counter - this->last_frame;
	// What has gathered for him goes out before the frame and the sync, in the same order as in
	// NetworkServer_Tick.
	NetworkHandleCommandQueue(this);
	this->Send_Packet(ServerFrame{_frame_counter, _frame_counter_max});
	this->Send_Packet(ServerSync{_frame_counter, _sync_seed_1});
	this->last_frame = this->last_frame_server = _frame_counter;

	// Nobody is excepted, so he gets his own description and his own ServerJoin, too.
	NetworkSendToPlayers(Describe(*info));
	NetworkSendToPlayers(ServerJoin{this->client_id});
	const NetworkSettings &limits = _settings_client.network;
	this->Send_Packet(ServerConfigUpdate{limits.max_companies, limits.max_spectators});
	this->Send_Packet(ServerCompanyUpdate{_network_company_passworded});
	return NRS_OKAY;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientAck &packet)
{
	if (this->status < CLIENT_STATUS_AUTHORIZED) return this->SendError(NETERR_NOT_AUTHORIZED);
	// A frame that the server hasn't reached can't be acknowledged. This also keeps `last_frame`
	// from passing `last_frame_server`, whose unsigned difference NetworkCalculateLag takes.
	if (this->status < CLIENT_STATUS_PRE_ACTIVE || packet.frame > _frame_counter)
		return this->SendError(NETERR_NOT_EXPECTED);

	if (this->status == CLIENT_STATUS_PRE_ACTIVE) {
		// With a DAY_TICKS of 74, say, and the server in frame 1000, he becomes active from frame
		// 926 on. Until then `last_frame_server` stays as ClientMapOk set it, so his lag grows
		// towards the limit for joining.
		if (packet.frame + DAY_TICKS < _frame_counter) return NRS_OKAY; // he still catches up
		this->status = CLIENT_STATUS_ACTIVE;
		IConsoleCmdExec("exec scripts/on_server_connect.scr 0");
	}
	this->last_frame = packet.frame;
	this->last_frame_server = _frame_counter;
	// Having passed the frame of the loss, he knows of it, and a command for the old company is no
	// longer excused.
	if (packet.frame > this->company_lost_in) this->lost_companies.clear();
	return NRS_OKAY;
}

/* Commands. */

void NetworkClientSocket::NoteLostCompany()
{
	// Compares what he plays now with what was seen last, and so notices a change whoever made it.
	// It has to run often enough to see each one: the tick calls it, and so does ClientCommand
	// before it judges a command.
	const CompanyID now = this->Info()->client_playas;
	if (now == this->company) return;
	this->lost_companies.push_back(std::exchange(this->company, now));
	this->company_lost_in = _frame_counter;
}

/** The player for whom a command founds a company, if it does. */
static std::optional<uint32_t> GetFounder(const CommandContainer &command)
{
	const auto control = ReadCommand(command, CMD_COMPANY_CTRL);
	if (!control.has_value() || control->mode != CCM_FOUND_FOR_CLIENT) return std::nullopt;
	return control->subject;
}

/** Founds a company for a player, unless there is no room, or one is on its way to him. */
static void FoundCompanyFor(NetworkClientSocket *client)
{
	// Foundings that still wait in the queue count as companies. With a maximum of 8, 7 companies
	// and one founding for somebody else make 8, and he is refused.
	size_t companies = Company::GetNumItems();
	for (const CommandPacket &waiting : _local_command_queue) {
		const std::optional<uint32_t> founder = GetFounder(waiting);
		// A second request while his first is under way is dropped without an answer.
		if (founder == client->client_id) return;
		companies += founder.has_value();
	}
	if (companies < _settings_client.network.max_companies) {
		const CompanyControl control{CCM_FOUND_FOR_CLIENT, client->client_id};
		return NetworkDistributeCommand({MakeCommand(0, control, CMD_COMPANY_CTRL), COMPANY_SPECTATOR}, client);
	}
	NetworkServerSendChat(NACT_SERVER_MESSAGE, DEST_CLIENT, static_cast<int>(client->client_id),
		"cannot create new company, server full", CLIENT_ID_SERVER);
	// A spectator is where he should be already, so the move is merely reported to him; one who
	// came for a new company has to be made a spectator.
	if (client->Info()->client_playas == COMPANY_SPECTATOR) {
		client->Send_Packet(ServerMove{client->client_id, COMPANY_SPECTATOR}); // he waits for an answer, too
	} else {
		NetworkServerDoMove(client->client_id, COMPANY_SPECTATOR);
	}
}

// Sorts a command into one of three fates: it is queued in `commands`, quietly dropped when he
// couldn't know better, or costs him the connection. A founding is the exception, as it is handed
// to FoundCompanyFor at once. The order of the checks matters, as the earlier ones excuse what the
// later ones punish.
NetworkRecvStatus NetworkClientSocket::Receive(const ClientCommand &packet)
{
	if (this->status < CLIENT_STATUS_DONE_MAP) return this->SendError(NETERR_NOT_EXPECTED);
	const unsigned id = this->client_id;
	const char *const ip = this->address.GetHostname().c_str();

	CommandPacket command;
	// Null means that the command was unpacked; otherwise it is the text that says what was wrong
	// with it.
	if (const char *fault = UnpackCommand(packet.command, command); fault != nullptr) {
		IConsolePrintF(CC_ERROR, "WARNING: %s from client %u (IP: %s).", fault, id, ip);
		return this->SendError(NETERR_NOT_EXPECTED);
	}
	const CommandFlags flags = GetCommandFlags(command.cmd);
	if (flags & CMDF_SERVER) {
		IConsolePrintF(CC_ERROR, "WARNING: server only command from: client %u (IP: %s), kicking...", id, ip);
		return this->SendError(NETERR_KICKED);
	}

	// Brings `company` and `lost_companies` up to date first; a change since the last tick would
	// otherwise look like a command for somebody else's company.
	this->NoteLostCompany();
	const bool is_his =
		command.company == this->company || (this->company == COMPANY_NEW_COMPANY && GetFounder(command).has_value());
	// Say he loses company 2 in frame 500. A command for it is ignored until he acknowledges frame
	// 501 or later; after that it throws him out. This stands before the check for a valid
	// company, since the lost one may no longer exist.
	if (!is_his && std::ranges::count(this->lost_companies, command.company) != 0) return NRS_OKAY; // he doesn't know
	if (!(flags & CMDF_SPECTATOR) && !Company::IsValidID(command.company)) {
		IConsolePrintF(CC_ERROR, "WARNING: spectator issueing command from client %u (IP: %s), kicking...", id, ip);
		return this->SendError(NETERR_KICKED);
	}
	if (!is_his) {
		IConsolePrintF(CC_ERROR, "WARNING: client %u (IP: %s) tried to execute a command as company %d, kicking...", id,
			ip, command.company + 1);
		return this->SendError(NETERR_COMPANY_MISMATCH);
	}

	// Of company control, players may ask for a founding and nothing else. Whichever client the
	// command names, the company is founded for the sender, because FoundCompanyFor makes a
	// command of its own.
	if ((command.cmd & CMDW_NUMBER_MASK) == CMD_COMPANY_CTRL) {
		if (!GetFounder(command).has_value() || command.company != COMPANY_SPECTATOR)
			return this->SendError(NETERR_CHEATER);
		FoundCompanyFor(this);
		return NRS_OKAY;
	}
	constexpr size_t MAX_WAITING = 5000;
	if (this->commands.size() == MAX_WAITING) {
		IConsolePrintF(
			CC_ERROR, "WARNING: client %u (IP: %s) gives more commands than can be executed, kicking...", id, ip);
		return this->SendError(NETERR_KICKED);
	}
	this->commands.push_back(std::move(command));
	return NRS_OKAY;
}

// Called with the outcome of a founding; INVALID_COMPANY means that it failed, and leaves him a
// spectator. The company's state is cleared even when he has gone meanwhile, so that the password
// and the empty months of an earlier company with this number don't pass to the new one.
void NetworkClientFoundedCompany(uint32_t id, CompanyID company)
{
	if (company != INVALID_COMPANY) {
		_network_company_states[company] = {};
		NetworkServerUpdateCompanyPassworded(company, false);
	}
	NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id);
	if (client == nullptr) return; // he has left since he asked

	const CompanyID before = std::exchange(client->client_playas, company);
	if (company == INVALID_COMPANY) client->client_playas = COMPANY_SPECTATOR;
	NetworkUpdateClientInfo(id);
	if (company == INVALID_COMPANY) return;
	NetworkSend_Command(NewName{.name = client->client_name}, CMD_RENAME_PRESIDENT, company);
	// `before` is needed because `client_playas` has changed by now. One who joined for a new
	// company had COMPANY_NEW_COMPANY here, so no such message is sent for him.
	if (before == COMPANY_SPECTATOR) {
		NetworkServerSendChat(NACT_NEW_COMPANY, DEST_ALL, 0, "", id, company + 1);
	}
}

/* The server's tick. */

unsigned NetworkCalculateLag(const NetworkClientSocket *client)
{
	// Adds how far behind he was at his last sign to how overdue the next one is. With DAY_TICKS
	// 74 and `frame_freq` 0, say: he told of frame 1000 in frame 1010, so the next sign is due by
	// 1084; in frame 1100 his lag is 10 + 16 = 26. Before it is due the second part is 0, which
	// also avoids an unsigned wrap.
	const uint64_t next_sign = client->last_frame_server + DAY_TICKS + _settings_client.network.frame_freq;
	const uint64_t late = _frame_counter > next_sign ? _frame_counter - next_sign : 0;
	return static_cast<unsigned>(client->last_frame_server - client->last_frame + late);
}

/** Whether the server still waits for him; else he goes, and its owner reads why. */
static bool IsInTime(NetworkClientSocket *client)
{
	constexpr unsigned MAX_DAYS_BEHIND = 4;
	constexpr unsigned MAX_TICKS_TO_BEGIN = MAX_DAYS_BEHIND * DAY_TICKS;
	constexpr unsigned MAX_TICKS_TO_GO_ON = 2 * MINUTE; // to type a password, to load a large map on a slow device
	constexpr unsigned MAX_TICKS_OF_PROGRAM = MINUTE;   // to ask for the map and to take it, which needs nobody's hands
	const unsigned lag = NetworkCalculateLag(client);
	const unsigned days = lag / DAY_TICKS;

	switch (client->status) {
		case CLIENT_STATUS_ACTIVE:
			if (days >= MAX_DAYS_BEHIND) {
				IConsolePrintF(CC_ERROR,
					"Client #%u is dropped because the client did not respond for more than 4 game-days",
					client->client_id);
				return false;
			}
			// `lag_test` keeps the warning to one for each slow stretch: it is set while he is a
			// day or more behind, and cleared once he is less.
			if (days > 0 && !client->lag_test) {
				IConsolePrintF(CC_WARNING,
					"[%" PRIu64 "] Client #%u is slow, try increasing *net_frame_freq to a higher value!",
					_frame_counter, client->client_id);
			}
			client->lag_test = days > 0;
			return true;

		case CLIENT_STATUS_PRE_ACTIVE:
			if (lag <= _settings_client.network.max_join_time + client->missed_frames) return true;
			IConsolePrintF(CC_ERROR, "Client #%u is dropped because it took longer than %d ticks for him to join",
				client->client_id, _settings_client.network.max_join_time);
			return false;

		case CLIENT_STATUS_INACTIVE:
			// Both frames date from the start of the connection, and the lag starts to grow a day
			// and `frame_freq` later, so he really has five days and `frame_freq`.
			if (lag <= MAX_TICKS_TO_BEGIN) return true;
			IConsolePrintF(CC_ERROR,
				"Client #%u is dropped because it took longer than %u ticks to start the joining process",
				client->client_id, MAX_TICKS_TO_BEGIN);
			return false;

		// Waiting for others isn't his fault, so his time is renewed in each tick, and his
		// patience starts afresh when his turn comes.
		case CLIENT_STATUS_MAP_WAIT: client->last_sign = _frame_counter; return true;

		case CLIENT_STATUS_MAP:
		case CLIENT_STATUS_DONE_MAP: NetworkNoteTakenMap(client); [[fallthrough]];

		default: {
			// DONE_MAP isn't among these although it falls through from above: loading the map may
			// take him the longer time, as typing a password may.
			const bool is_program = client->status == CLIENT_STATUS_AUTHORIZED || client->status == CLIENT_STATUS_MAP;
			const unsigned patience = is_program ? MAX_TICKS_OF_PROGRAM : MAX_TICKS_TO_GO_ON;
			if (_frame_counter - client->last_sign <= patience) return true;
			IConsolePrintF(CC_ERROR, "Client #%u is dropped because it joins too slowly", client->client_id);
			return false;
		}
	}
}

/** Does what a packet asks for; false when it was his last one. */
static bool Obey(NetworkClientSocket *client, const Packet &packet)
{
	const ClientStatus before = client->status;
	const std::optional<NetworkRecvStatus> status =
		PacketsOfClients::Handle(packet, [client](const auto &fields) { return client->Receive(fields); });
	// Getting to another status is what counts as a sign of progress; a packet that leaves it as
	// it is doesn't buy him more time in IsInTime.
	if (client->status != before) client->last_sign = _frame_counter;
	if (status == NRS_OKAY) return true;
	if (!status.has_value()) DEBUG(net, 0, "[server] received invalid packet type %d", packet.Type());
	client->Leave(NETERR_CONNECTION_LOST); // unless he has left already
	return false;
}

/** For how many frames others are busy with what a packet asks of them; 0: it asks nothing. */
static uint32_t GetBurden(const Packet &packet)
{
	constexpr uint32_t A_LINE = 16; // half a second
	switch (packet.Type()) {
		// Without a server password a join can lead straight to Authorize, which tells everybody;
		// with one, the password stands in between.
		case PACKET_CLIENT_JOIN: return _settings_client.network.server_password.empty() ? A_LINE : 0;
		case PACKET_CLIENT_CHAT:
		case PACKET_CLIENT_MOVE:
		case PACKET_CLIENT_SET_NAME:
		case PACKET_CLIENT_SET_PASSWORD: return A_LINE;      // everybody is told
		case PACKET_CLIENT_COMPANY_INFO: return 10 * A_LINE; // the server counts all vehicles
		default: return 0;
	}
}

/** Whether somebody says a password. */
static bool HasPassword(const Packet &packet)
{
	const std::optional<ClientMove> move = packet.Read<ClientMove>();
	// A move without a password isn't held back by wrong guesses, though it still counts as a
	// burden.
	if (move.has_value()) return !move->password_hash.empty();
	return packet.Type() == PACKET_CLIENT_GAME_PASSWORD || packet.Type() == PACKET_CLIENT_COMPANY_PASSWORD ||
		   packet.Type() == PACKET_CLIENT_RCON;
}

/**
 * Does what somebody asks of others, as far as they can bear it now; false when he has to go. Until he plays, all from
 * his line count together. A password waits until his line is believed again.
 */
static bool ObeyRequests(NetworkClientSocket *client)
{
	constexpr uint32_t BEARABLE = 160;          // frames
	constexpr uint32_t BEARABLE_OF_LINE = 1000; // a whole school may come at once
	constexpr size_t MAX_WAITING = 100;
	constexpr size_t MAX_OF_STRANGER = 20; // there may be hundreds of them, and memory for kilobytes of each
	while (!client->requests.empty()) {
		// Waits at the front, so whatever he sent after it waits as well, and the order is kept.
		if (HasPassword(client->requests.front()) && !client->IsBelieved()) break;
		// Company info costs the server's time but tells nobody anything, so it goes on his own
		// account even before he plays.
		const bool is_for_all = client->requests.front().Type() != PACKET_CLIENT_COMPANY_INFO;
		const bool is_shared = is_for_all && client->status < CLIENT_STATUS_PRE_ACTIVE;
		NewcomersOfLine &line = _network_newcomers[client->address.GetLine()];
		uint64_t &until = is_shared ? line.burdens_until : client->burdens_until;
		// Tested before the new burden is added. In frame 1000, ten chat lines of 16 bring a
		// player's account to 1160, and the eleventh waits until frame 1001; a single question for
		// company info fills it as well.
		if (until >= _frame_counter + (is_shared ? BEARABLE_OF_LINE : BEARABLE)) break;
		const Packet packet = std::move(client->requests.front());
		client->requests.pop_front();
		// Counts from now at the earliest, so that quiet time isn't saved up for a later flood.
		until = std::max(until, _frame_counter) + GetBurden(packet);
		if (!Obey(client, packet)) return false;
	}
	// Reached when the queue is empty or its front has to wait; a stranger is thrown out with 21
	// left over, the others with 101.
	const bool is_stranger = client->status < CLIENT_STATUS_AUTHORIZED;
	if (client->requests.size() <= (is_stranger ? MAX_OF_STRANGER : MAX_WAITING)) return true;
	IConsolePrintF(CC_ERROR, "WARNING: client %u (IP: %s) floods the others, kicking...", client->client_id,
		client->address.GetHostname().c_str());
	client->SendError(NETERR_KICKED);
	return false;
}

void NetworkServer_Tick(bool send_frame)
{
	static uint64_t _last_sync_frame;
	if (_last_sync_frame > _frame_counter) _last_sync_frame = 0; // another game
	const bool send_sync = _frame_counter >= _last_sync_frame + _settings_client.network.sync_freq;
	if (send_sync) _last_sync_frame = _frame_counter;

	constexpr uint32_t TIME_TO_FOLLOW = 2 * MINUTE; // somebody may have to type a password
	// After the first two minutes of frames, FindObstacle applies the plain limit for spectators
	// again.
	if (_frame_counter >= TIME_TO_FOLLOW) _network_game_info.followers = 0;

	// An entry goes when its tallies have run out and its burdens are over, as a fresh one would
	// say the same. ObeyRequests makes entries just by looking them up, so the map would otherwise
	// keep growing.
	std::erase_if(_network_newcomers, [](const auto &entry) {
		const NewcomersOfLine &line = entry.second;
		const uint32_t counted = line.visits.Count() + line.pauses.Count() + line.guesses.Count();
		return counted == 0 && line.burdens_until <= _frame_counter;
	});
	const Packet frame = ServerFrame{_frame_counter, _frame_counter_max};
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->HasClientQuit()) continue;
		// Done before his requests, which may change his company again; each loss is thus noted.
		client->NoteLostCompany();
		if (!ObeyRequests(client)) continue;
		if (!IsInTime(client)) {
			client->Leave(NETERR_CONNECTION_LOST);
			continue;
		}
		if (client->status < CLIENT_STATUS_PRE_ACTIVE) continue;
		// His commands go before the frame and the sync, so that he has them by the time he hears
		// of this frame.
		NetworkHandleCommandQueue(client);
		if (send_frame) client->Send_Packet(frame);
		if (send_sync) client->Send_Packet(ServerSync{_frame_counter, _sync_seed_1});
	}
	NetworkServeNextMap();
}

void NetworkServer_ReadPackets(NetworkClientSocket *client)
{
	// Bounds what one player can make the server do in one call; what is left is read next time.
	constexpr int MAX_PACKETS_PER_TICK = 100;
	for (int i = 0; i < MAX_PACKETS_PER_TICK; i++) {
		const std::optional<Packet> packet = client->Recv_Packet();
		if (!packet.has_value()) break;
		// Until he is let in, one waiting request holds back what follows, or his later packets
		// would meet a status that he hasn't reached yet. Quitting is exempt and takes effect at
		// once.
		const bool waits_to_join = client->status < CLIENT_STATUS_AUTHORIZED && !client->requests.empty();
		const bool is_request = GetBurden(*packet) != 0 || HasPassword(*packet) ||
								(waits_to_join && packet->Type() != PACKET_CLIENT_QUIT); // in their order
		if (is_request) client->requests.push_back(*packet);
		if (!(is_request ? ObeyRequests(client) : Obey(client, *packet))) return;
	}
	if (client->HasClientQuit() || client->TakesNothing()) client->Leave(NETERR_CONNECTION_LOST);
}
