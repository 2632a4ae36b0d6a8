/**
 * What a server does for its players, and its owner about them: names, companies to play, commands from afar, and the
 * way out.
 */
#include "network/administration.h"

#include <algorithm>
#include <span>
#include <string_view>
#include <utility>

#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/players.h"
#include "gui/console/command_line.h"
#include "gui/console/console_func.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/misc_settings.h"

/* Passwords. */

static constexpr uint32_t MAX_GUESSES = 20; // in a minute

bool NetworkClientSocket::IsBelieved() const
{
	// Wrong guesses are counted by address and not by connection, so whoever joins anew keeps his
	// count.
	return _network_newcomers[this->address.GetLine()].guesses.Count() < MAX_GUESSES;
}

// The order of the tests matters. Without a password everybody passes, even from an address that
// has used up its guesses. From such an address a right answer is refused like a wrong one, and
// only wrong answers that were really compared are counted.
bool NetworkClientSocket::Knows(const std::string &password, const std::string &answer)
{
	if (password.empty()) return true;
	if (!this->IsBelieved()) return false;
	if (answer == password) return true;

	Tally &guesses = _network_newcomers[this->address.GetLine()].guesses;
	guesses.Add(1, MINUTE);
	// The twentieth wrong guess gives one warning. Later ones are turned away by IsBelieved before
	// they are counted, so the line isn't repeated for each of them.
	if (guesses.Count() == MAX_GUESSES) {
		IConsolePrintF(CC_WARNING, "Too many wrong passwords from %s: for a minute, none is heard",
			this->address.GetHostname().c_str());
	}
	return false;
}

/** Whoever tries too often has to go. */
static NetworkRecvStatus NoteWrongPassword(NetworkClientSocket *client)
{
	constexpr uint8_t MAX_WRONG_PASSWORDS = 5;
	// Four wrong passwords pass without an error and the fifth ends in one. Passwords of companies
	// and of the remote console share this count, and a guess that Knows refused to hear adds to
	// it too.
	return ++client->wrong_passwords < MAX_WRONG_PASSWORDS ? NRS_OKAY : client->SendError(NETERR_WRONG_PASSWORD);
}

/* Names. */

std::string GetVisibleName(const std::string &name)
{
	struct Range {
		WChar first, last;
	};
	constexpr Range BLANKS[] = {{' ', ' '}, {0xA0, 0xA0}, {0x1680, 0x1680}, {0x2000, 0x200A}, {0x202F, 0x202F},
		{0x205F, 0x205F}, {0x2800, 0x2800}, {0x3000, 0x3000}};
	/* Control characters, hyphens and joiners that show only in certain words, marks of direction, fillers, and what
	 * chooses among forms of a letter. */
	constexpr Range INVISIBLE[] = {{0x7F, 0x9F}, {0xAD, 0xAD}, {0x34F, 0x34F}, {0x61C, 0x61C}, {0x115F, 0x1160},
		{0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F}, {0x3164, 0x3164},
		{0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A},
		{0xE0000, 0xE0FFF}};
	const auto is_in = [](WChar c, std::span<const Range> ranges) {
		return std::ranges::any_of(ranges, [c](const Range &range) { return c >= range.first && c <= range.last; });
	};

	std::string visible;
	// Counts bytes, and is moved on only after a whole character that isn't blank. Cutting there
	// at the end takes off the blanks behind the name and never splits a character.
	size_t end = 0; // of what isn't blank
	for (const WChar c : Utf8View(name)) {
		const bool is_blank = is_in(c, BLANKS);
		// Blanks in front are dropped, those within become plain spaces. A name of nothing but
		// blanks and invisible characters comes out empty, which the callers have to test for.
		if (is_in(c, INVISIBLE) || (is_blank && visible.empty())) continue;
		Utf8Append(visible, is_blank ? ' ' : c);
		if (!is_blank) end = visible.size();
	}
	visible.resize(end);
	return visible;
}

static bool IsNameTaken(const std::string &name)
{
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		if (client->client_name == name) return true;
	}
	return false;
}

// Tries the bare name first, then " #1" up to " #256". When all are taken it returns false, but by
// then the name has already been replaced by its visible form, or by "Player" if nothing was left
// of it.
bool NetworkFindName(std::string &name)
{
	constexpr int MAX_NUMBER = 256;
	name = GetVisibleName(name);
	if (name.empty()) name = "Player";
	std::string found = name;
	for (int i = 1; IsNameTaken(found); i++) {
		if (i > MAX_NUMBER) return false;
		const std::string number = str_fmt(" #%d", i);
		// Each try starts again from the bare name, so "Ann #1" is followed by "Ann #2" and not by
		// "Ann #1 #2".
		found = name;
		// The number takes its room from the name: " #7" costs 3 bytes and " #256" costs 5, so the
		// end that tells players apart is never cut off.
		Utf8TrimString(found, NETWORK_NAME_LENGTH + 1 - number.size());
		found += number;
	}
	name = found;
	return true;
}

/** Tells everybody a new name. */
static void Rename(NetworkClientInfo *client, const std::string &name, bool self_send = false)
{
	// The message needs the old name, so it has to go out before the new one is stored; the update
	// after that sends the stored one.
	NetworkTextMessage(NACT_NAME_CHANGE, CC_DEFAULT, self_send, client->client_name, name);
	client->client_name = name;
	NetworkUpdateClientInfo(client->client_id);
}

/** Gives somebody the name that he wants, with a number when others have it; false when there is none left. */
static bool TryToRename(NetworkClientInfo *client, std::string &name)
{
	// The old name is put back before Rename, which announces it. Somebody called "Ann #1" who
	// asks for "Ann" while another has it finds "Ann #1" again, and nobody is told anything.
	const std::string before = std::exchange(client->client_name, ""); // his own is free for him
	const bool is_found = NetworkFindName(name);
	client->client_name = before;
	if (is_found && name != before) Rename(client, name);
	return is_found;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientSetName &packet)
{
	if (this->status < CLIENT_STATUS_PRE_ACTIVE) return this->SendError(NETERR_NOT_EXPECTED);
	std::string name = packet.name;
	// When no number is free the player keeps his old name and gets no error.
	if (!name.empty()) TryToRename(this->Info(), name);
	return NRS_OKAY;
}

bool NetworkServerChangeClientName(ClientID id, const std::string &new_name)
{
	NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id);
	std::string name = GetVisibleName(new_name);
	// Cut before the comparison, so that the name tested is the one that would be stored. Unlike a
	// player's own wish, this one gets no number: a taken name is refused, even if the client
	// himself has it.
	Utf8TrimString(name, NETWORK_NAME_LENGTH + 1);
	if (client == nullptr || name.empty() || IsNameTaken(name)) return false;
	Rename(client, name, true);
	return true;
}

/** The player calls himself something else from now on. */
bool UpdateClientName(int32_t)
{
	// A reference to the setting itself: on a server TryToRename writes the name that it found,
	// perhaps with a number, back into it. A client only sends his wish and leaves the choice to
	// the server.
	std::string &name = _settings_client.network.client_name;
	NetworkClientInfo *own = NetworkFindClientInfoFromClientID(_network_own_client_id);
	if (own == nullptr || name.empty() || own->client_name == name) return true;
	if (_network_server) return TryToRename(own, name);
	NetworkSendToServer(ClientSetName{name});
	return true;
}

void NetworkUpdateClientInfo(ClientID id)
{
	const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id);
	if (client == nullptr || client->client_playas == COMPANY_INACTIVE_CLIENT) return;
	DEBUG(desync, 1, "client: %08x; %02x; %02x; %04x", static_cast<unsigned>(_date), _date_fract, client->client_playas,
		id);
	NetworkSendToPlayers(ServerClientInfo{id, client->client_playas, client->client_name});
}

/* Who plays which company. */

void NetworkServerDoMove(ClientID id, CompanyID company)
{
	NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id);
	// A move to the company that he already plays ends here too, so it isn't announced twice.
	if (client == nullptr || client->client_playas == company || client->client_playas == COMPANY_INACTIVE_CLIENT)
		return;
	// The server's own player isn't moved by a packet as the others are, and a dedicated server
	// has no such player to move.
	if (id == CLIENT_ID_SERVER) {
		if (_network_dedicated) return;
		SetLocalCompany(company); // which tells everybody
	} else {
		// Has to be set before NetworkUpdateClientInfo, which reads the company from here and
		// sends it to everybody.
		client->client_playas = company;
		NetworkFindClientStateFromClientID(id)->Send_Packet(ServerMove{id, company});
		NetworkUpdateClientInfo(id);
	}
	const NetworkAction action = company != COMPANY_SPECTATOR ? NACT_JOIN_COMPANY : NACT_TO_SPECTATORS;
	NetworkServerSendChat(action, DEST_ALL, 0, "", id, company + 1);
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientMove &packet)
{
	if (this->status < CLIENT_STATUS_AUTHORIZED) return this->SendError(NETERR_NOT_AUTHORIZED);
	// Watching needs no password. A company that doesn't exist or belongs to an AI is passed over
	// without an error, and the player stays where he is.
	if (packet.company != COMPANY_SPECTATOR) {
		const Company *company = Company::GetIfValid(packet.company);
		if (company == nullptr || company->is_ai) return NRS_OKAY;
		const std::string &password = _network_company_states[packet.company].password;
		if (!this->Knows(password, packet.password_hash)) {
			DEBUG(net, 2, "[move] wrong password from client-id #%u for company #%d", this->client_id,
				packet.company + 1);
			return NoteWrongPassword(this);
		}
	}
	NetworkServerDoMove(this->client_id, packet.company);
	return NRS_OKAY;
}

void NetworkClientsToSpectators(CompanyID company)
{
	for (NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		if (client->client_playas != company) continue;
		NetworkTextMessage(NACT_TO_SPECTATORS, CC_DEFAULT, false, client->client_name);
		client->client_playas = COMPANY_SPECTATOR;
	}
	if (company == _local_company) SetLocalCompany(COMPANY_SPECTATOR);

	if (!_network_server) return;
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		// Commands that still wait in the name of this company would otherwise outlast the moment
		// when its players left it.
		std::erase_if(client->commands, [company](const CommandPacket &command) { return command.company == company; });
	}
	// Clears the password with the rest, so that a later company of the same number doesn't
	// inherit it.
	_network_company_states[company] = {};
	NetworkServerUpdateCompanyPassworded(company, false);
}

/* How many may play. */

/** The limits here, or those of the server that this player has joined. */
static ServerConfigUpdate GetLimits()
{
	const NetworkSettings &own = _settings_client.network;
	return FollowsServer() ? ServerConfigUpdate{_network_server_max_companies, _network_server_max_spectators}
						   : ServerConfigUpdate{own.max_companies, own.max_spectators};
}

// The limit itself counts as reached: with 8 allowed, the eighth company closes the door.
bool NetworkMaxCompaniesReached() { return Company::GetNumItems() >= GetLimits().max_companies; }
bool NetworkMaxSpectatorsReached() { return NetworkSpectatorCount() >= GetLimits().max_spectators; }

bool UpdateClientConfigValues(int32_t)
{
	if (_network_server) NetworkSendToPlayers(GetLimits());
	return true;
}

/* Commands from afar. */

NetworkRecvStatus NetworkClientSocket::Receive(const ClientRcon &packet)
{
	if (this->status < CLIENT_STATUS_AUTHORIZED) return this->SendError(NETERR_NOT_AUTHORIZED);
	const std::string &password = _settings_client.network.rcon_password;
	// No password means that nobody may send commands. This has to come before Knows, which lets
	// everybody pass when the password is empty.
	if (password.empty()) return NRS_OKAY;
	if (!this->Knows(password, packet.password)) {
		DEBUG(net, 0, "[rcon] wrong password from client-id %u", this->client_id);
		return NoteWrongPassword(this);
	}

	DEBUG(net, 0, "[rcon] client-id %u executed: '%s'", this->client_id, HidePasswords(packet.command).c_str());
	// Lives until the method returns, so the line runs for the server's own company and not for
	// that of the sender.
	const ActAs own_player(_local_company);
	_redirect_console_to_client = this->client_id;
	IConsoleCmdExec(packet.command);
	// Has to be reset before anything else is printed, or later lines of the console would go to
	// this client as well.
	_redirect_console_to_client = INVALID_CLIENT_ID;
	// The command may have thrown out the very client who sent it, and the caller has to learn
	// that the connection is gone.
	return this->HasClientQuit() ? NRS_CONN_LOST : NRS_OKAY;
}

void NetworkServerSendRcon(ClientID id, ConsoleColour colour, const std::string &text)
{
	NetworkClientSocket *client = NetworkFindClientStateFromClientID(id);
	if (client == nullptr) return;
	std::string rest = text;
	// Runs at least once, so an empty line is sent as well. A long text goes out in pieces, and
	// the rest loses just the bytes of the piece sent, so nothing is lost or doubled where a cut
	// falls.
	do {
		std::string piece = rest;
		Utf8TrimString(piece, NETWORK_RCONCOMMAND_LENGTH + 1);
		client->Send_Packet(ServerRcon{colour, piece});
		rest.erase(0, piece.size());
	} while (!rest.empty());
}

/* The way out. */

static constexpr std::string_view RANGE_OF_PLAYER = "/64"; // with IPv6 he has all of it

void NetworkServerKickClient(ClientID id)
{
	NetworkClientSocket *client = NetworkFindClientStateFromClientID(id);
	if (client != nullptr) client->SendError(NETERR_KICKED);
}

unsigned NetworkServerKickOrBanIP(const std::string &ip, bool ban)
{
	if (ban && std::ranges::count(_network_ban_list, ip) == 0) {
		_network_ban_list.push_back(ip);
		KeepConfig();
	}
	unsigned count = 0;
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		// Here the text may be one address or a range, so a single call can throw out several
		// players.
		if (!client->address.IsInNetmask(ip)) continue;
		client->commands.clear(); // also of somebody who has left already
		if (client->HasClientQuit()) continue;
		client->SendError(NETERR_KICKED);
		count++;
	}
	return count;
}

bool NetworkServerUnbanIP(const std::string &ip)
{
	std::vector<std::string> &bans = _network_ban_list;
	// An entry with just this text goes first. Only when there is none is the text taken as the
	// address of a player, and the ban of his network is looked for.
	auto found = std::ranges::find(bans, ip);
	if (found == bans.end() && NetworkAddress::IsNetmask(ip)) {
		const auto is_of_player = [address = NetworkAddress(ip)](const std::string &ban) {
			// Only ranges of the size that GetAddressToBan makes are lifted this way. A wider
			// range stays until it is named itself.
			return ban.ends_with(RANGE_OF_PLAYER) && address.IsInNetmask(ban);
		};
		found = std::ranges::find_if(bans, is_of_player);
	}
	if (found == bans.end()) return false;
	// Swapping with the last entry saves moving the others, at the price of their order; if the
	// entry is the last one, the swap changes nothing.
	std::swap(*found, bans.back());
	bans.pop_back();
	KeepConfig();
	return true;
}

/* Lists. */

static std::string GetClientIP(const NetworkClientInfo *client)
{
	const NetworkClientSocket *socket = NetworkFindClientStateFromClientID(client->client_id);
	return socket == nullptr ? "" : socket->address.GetHostname();
}

std::string GetAddressToBan(const NetworkClientInfo *client)
{
	const std::string ip = GetClientIP(client);
	const bool is_local = ip.starts_with("fe80:") || ip.starts_with("fd"); // a whole LAN begins so
	// Only IPv6 addresses contain a colon. IPv4 and local addresses stay as they are, and so does
	// the empty text for somebody without a connection.
	return ip.find(':') != std::string::npos && !is_local ? ip + std::string(RANGE_OF_PLAYER) : ip;
}

/** As people count companies; other numbers stay. */
static int GetShownCompany(const NetworkClientInfo *client)
{
	// Company 0 is shown as 1, while the number for spectators, which is no valid company, is
	// printed unchanged.
	return client->client_playas + (Company::IsValidID(client->client_playas) ? 1 : 0);
}

void NetworkPrintClients()
{
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		IConsolePrintF(CC_INFO, "Client #%1u  name: '%s'  company: %1d  IP: %s", client->client_id,
			client->client_name.c_str(), GetShownCompany(client), GetClientIP(client).c_str());
	}
}

void NetworkServerShowStatusToConsole()
{
	// Indexed by the status of a client, so the texts have to keep the order of those values, and
	// a new status needs its text at the same place.
	constexpr const char *STATUS_TEXTS[] = {"inactive", "checking NewGRFs", "authorizing (server password)",
		"authorizing (company password)", "authorized", "waiting", "loading map", "map done", "ready", "active"};
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->HasClientQuit()) continue;
		IConsolePrintF(CC_INFO, "Client #%1u  name: '%s'  status: '%s'  frame-lag: %3u  company: %1d  IP: %s",
			client->client_id, client->Info()->client_name.c_str(), STATUS_TEXTS[client->status],
			NetworkCalculateLag(client), GetShownCompany(client->Info()), client->address.GetHostname().c_str());
	}
}
