/**
 * The console's commands for network games.
 */
#include "gui/console/network_cmds.h"

#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/livery.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/performance.h"
#include "company/players.h"
#include "network/administration.h"
#include "network/connection_string.h"
#include "network/core/address.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"

using Words = std::span<const std::string>;

namespace {

/** INVALID_CLIENT_ID when it is no number. */
ClientID ReadClient(const std::string &text) { return ParseDecimal(text).value_or(INVALID_CLIENT_ID); }

/** Null when there is no company of this number. */
const Company *ReadCompany(const std::string &text)
{
	// ParseCompany can also give values that are no company, such as COMPANY_SPECTATOR, so its
	// result still has to pass GetIfValid. Null therefore does not tell a spectator from a wrong
	// number; callers that accept spectators ask ParseCompany again.
	const std::optional<CompanyID> company = ParseCompany(text);
	return company.has_value() ? Company::GetIfValid(*company) : nullptr;
}

/* What ends a command. */

bool Say(const std::string &text, ConsoleColour colour = CC_DEFAULT)
{
	// The result is true whatever is printed, so a command can tell something and end in one
	// return statement.
	IConsolePrint(colour, text);
	return true;
}

// Returns true like Say, so an error that was told here counts as a handled command. Commands that
// want to end with false call IConsoleError themselves.
bool SayError(const std::string &text)
{
	IConsoleError(text);
	return true;
}

bool SayThatCompanyIsMissing(ConsoleColour colour)
{
	return Say(str_fmt("Company does not exist. Company-id must be between 1 and %d.", MAX_COMPANIES), colour);
}

/* Talking. */

bool Chat(DestType type, int dest, const std::string &text)
{
	// The action is found by adding the destination type to NACT_CHAT, so the chat actions must
	// follow NACT_CHAT in the same order as the values of DestType.
	const auto action = static_cast<NetworkAction>(NACT_CHAT + type);
	// A server hands out the message itself and names CLIENT_ID_SERVER as the sender; a client
	// passes it to the network without a sender.
	if (_network_server) {
		NetworkServerSendChat(action, type, dest, text, CLIENT_ID_SERVER);
	} else {
		NetworkClientSendChat(action, type, dest, text);
	}
	return true;
}

} // namespace

// Empty words ask for the help text. Otherwise argv[0] is the command's own name, so a single
// message makes a size of 2, and a message of several words has to be quoted to count as one.
bool ConSay(Words argv)
{
	if (argv.empty()) return Help("Chat to your fellow players in a multiplayer game. Usage: 'say \"<msg>\"'");
	return argv.size() == 2 && Chat(DEST_ALL, 0, argv[1]);
}

bool ConSayCompany(Words argv)
{
	if (argv.empty()) {
		return Help("Chat to a certain company in a multiplayer game. Usage: 'say_company <company-no> \"<msg>\"'",
			"CompanyNo is the company that plays as company <companyno>, 1 through max_companies");
	}
	if (argv.size() != 3) return false;
	const Company *company = ReadCompany(argv[1]);
	// The index is sent, which is one less than the number that players read: ConCompanies shows
	// index 1 as company 2.
	if (company != nullptr) return Chat(DEST_COMPANY, static_cast<int>(company->index), argv[2]);
	return Say(str_fmt("Unknown company. Company range is between 1 and %d.", MAX_COMPANIES));
}

bool ConSayClient(Words argv)
{
	if (argv.empty()) {
		return Help("Chat to a certain client in a multiplayer game. Usage: 'say_client <client-no> \"<msg>\"'",
			"For client-id's, see the command 'clients'");
	}
	return argv.size() == 3 && Chat(DEST_CLIENT, static_cast<int>(ReadClient(argv[1])), argv[2]);
}

/* Joining a game. */

bool ConNetworkConnect(Words argv)
{
	if (argv.empty()) {
		return Help("Connect to a remote QVXD server and join the game. Usage: 'connect <ip>'",
			"IP can contain port and company: 'IP[:Port][#Company]', eg: '192.168.1.20:443#2'",
			"Company #255 is spectator all others are a certain company with Company 1 being #1");
	}
	if (argv.size() < 2) return false;

	const ConnectionString parts = ParseConnectionString(argv[1]);
	Say("Connecting to " + parts.host + "...");
	// Without a company in the address the player asks for a new one, whereas ConNetworkReconnect
	// starts from spectator.
	std::optional<CompanyID> join_as = COMPANY_NEW_COMPANY;
	if (parts.company) {
		Say("    company-no: " + *parts.company);
		join_as = ParseDecimal(*parts.company) == 0u ? COMPANY_SPECTATOR : ParseCompany(*parts.company);
		if (!join_as) return false;
	}
	std::optional<uint16_t> port = NETWORK_DEFAULT_PORT;
	if (parts.port) {
		Say("    port: " + *parts.port);
		port = ParsePort(*parts.port);
		// A port that cannot be read ends the command before anything is connected, rather than
		// falling back to the default port.
		if (!port) return SayError("There is no such port");
	}
	// Both optionals hold a value here: each starts with a default, and a failed parse has
	// returned above.
	NetworkClientConnectGame(parts.host, *port, *join_as);
	return true;
}

bool ConNetworkReconnect(Words argv)
{
	if (argv.empty()) {
		return Help("Reconnect to server to which you were connected last time. Usage: 'reconnect [<company>]'",
			"Company 255 is spectator (default, if not specified), 0 means creating new company.",
			"All others are a certain company with Company 1 being #1");
	}
	std::optional<CompanyID> join_as = COMPANY_SPECTATOR;
	// An optional without a value does not equal 0u, so text that is no number goes on to
	// ParseCompany, and when that fails too the command ends with false.
	if (argv.size() > 1) join_as = ParseDecimal(argv[1]) == 0u ? COMPANY_NEW_COMPANY : ParseCompany(argv[1]);
	if (!join_as) return false;

	const std::string host = _settings_client.network.last_host;
	const uint16_t port = _settings_client.network.last_port;
	// Only the host is tested, because the port alone says nothing about whether there is a server
	// to return to.
	if (host.empty()) return Say("No server for reconnecting.");
	Say(str_fmt("Reconnecting to %s:%d...", host.c_str(), port));
	NetworkClientConnectGame(host, port, *join_as);
	return true;
}

/* What there is to know. */

bool ConNetworkClients(Words argv)
{
	if (argv.empty()) {
		return Help("Get a list of connected clients including their ID, name, company-id, and IP. Usage: 'clients'");
	}
	NetworkPrintClients();
	return true;
}

bool ConStatus(Words argv)
{
	if (argv.empty()) return Help("List the status of all clients connected to the server. Usage 'status'");
	NetworkServerShowStatusToConsole();
	return true;
}

bool ConServerInfo(Words argv)
{
	if (argv.empty()) {
		return Help("List current and maximum client/company limits. Usage 'server_info'",
			"You can change these values by modifying settings 'network.max_clients', 'network.max_companies' and "
			"'network.max_spectators'");
	}
	const NetworkSettings &limits = _settings_client.network;
	// Counts and limits are padded to two places so that the three lines stay aligned, as in "
	// 3/25".
	Say(str_fmt("Current/maximum clients:    %2d/%2d", _network_game_info.client_count, limits.max_clients));
	Say(str_fmt("Current/maximum companies:  %2d/%2d", static_cast<int>(Company::GetNumItems()), limits.max_companies));
	return Say(str_fmt("Current/maximum spectators: %2u/%2d", NetworkSpectatorCount(), limits.max_spectators));
}

bool ConCompanies(Words argv)
{
	if (argv.empty()) {
		return Help("List the in-game details of all clients connected to the server. Usage 'companies'");
	}
	// The statistics of all companies are gathered once before the loop and then looked up by
	// company index.
	const auto stats = NetworkPopulateCompanyStats();
	for (const Company *c : Company::Iterate()) {
		// The name of a colour is found by adding its number to the first text, so the livery
		// texts must stand in the order of the colours.
		const std::string colour = GetString(TXT_LIVERY_COLOUR_DARK_BLUE + c->colour);
		const std::string name = GetString(TXT_COMMON_NAME_OF_COMPANY, {c->index});
		// The five kinds are bound by position. If the order in num_vehicle changed, this would
		// still compile but print the numbers under the wrong letters.
		const auto &[trains, lorries, buses, aircraft, ships] = stats[c->index].num_vehicle;
		// Lorries and buses share the R column, so 3 lorries and 2 buses print as R:5. The last
		// argument is only the prefix that turns "protected" into "unprotected". Money is cast to
		// long long because %lld demands exactly that type.
		Say(str_fmt("#:%d(%s) Company Name: '%s'  Year Founded: %d  Money: %lld  Loan: %lld  Value: %lld  "
					"(T:%d, R:%d, P:%d, S:%d) %sprotected",
				static_cast<int>(c->index) + 1, colour.c_str(), name.c_str(), c->founding_year,
				static_cast<long long>(c->money), static_cast<long long>(c->loan),
				static_cast<long long>(CalculateCompanyValue(c)), trains, lorries + buses, aircraft, ships,
				NetworkCompanyIsPassworded(static_cast<CompanyID>(c->index)) ? "" : "un"),
			CC_INFO);
	}
	return true;
}

/* Who plays what. */

bool ConJoinCompany(Words argv)
{
	if (argv.empty()) {
		return Help("Request joining another company. Usage: join <company-id> [<password>]",
			"For valid company-id see company list, use 255 for spectator");
	}
	// Calling itself without words prints the help, so too few words end the same way as a request
	// for help.
	if (argv.size() < 2) return ConJoinCompany({});

	const Company *company = ReadCompany(argv[1]);
	// Spectator is only assumed here when there is no company; the next line turns away numbers
	// that mean neither a company nor spectators.
	const CompanyID index = company == nullptr ? COMPANY_SPECTATOR : static_cast<CompanyID>(company->index);
	if (company == nullptr && ParseCompany(argv[1]) != COMPANY_SPECTATOR) return SayThatCompanyIsMissing(CC_ERROR);
	const NetworkClientInfo *own = NetworkFindClientInfoFromClientID(_network_own_client_id);
	// This covers a missing entry for the own client too, and it must come before the pointer is
	// used for the comparison.
	if (own == nullptr || own->client_playas == index) return SayError("You are already there!");
	// From here on a null company means spectators, since wrong numbers have returned above. They
	// have a limit of their own and no password.
	if (company == nullptr && NetworkMaxSpectatorsReached()) {
		return SayError("Cannot join spectators, maximum number of spectators reached.");
	}
	if (company != nullptr && company->is_ai) return SayError("Cannot join AI company.");
	// The test for null comes first, so NetworkCompanyIsPassworded is not asked about
	// COMPANY_SPECTATOR.
	const bool is_locked = company != nullptr && NetworkCompanyIsPassworded(index);
	if (is_locked && argv.size() < 3) {
		return Say(str_fmt("Company %d requires a password to join.", index + 1), CC_ERROR);
	}

	// A server moves its own client directly, while a client can only request the move and sends
	// the password along.
	if (_network_server) {
		NetworkServerDoMove(CLIENT_ID_SERVER, index);
	} else {
		// argv[2] exists when it is read: a locked company without a third word has returned
		// above.
		NetworkClientRequestMove(index, is_locked ? argv[2] : "");
	}
	return true;
}

bool ConMoveClient(Words argv)
{
	if (argv.empty()) {
		return Help("Move a client to another company. Usage: move <client-id> <company-id>",
			"For valid client-id see 'clients', for valid company-id see 'companies', use 255 for moving to "
			"spectators");
	}
	// As in ConJoinCompany, too few words lead to the help text.
	if (argv.size() < 3) return ConMoveClient({});

	const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(ReadClient(argv[1]));
	const Company *company = ReadCompany(argv[2]);
	// Spectator is assumed for a missing company, and the check of argv[2] below refuses it unless
	// spectators were really asked for.
	const CompanyID index = company == nullptr ? COMPANY_SPECTATOR : static_cast<CompanyID>(company->index);
	if (client == nullptr) return SayError("Invalid client-id, check the command 'clients' for valid client-id's.");
	if (company != nullptr && company->is_ai) return SayError("You cannot move clients to AI companies.");
	if (company == nullptr && ParseCompany(argv[2]) != COMPANY_SPECTATOR) return SayThatCompanyIsMissing(CC_ERROR);
	// Only a dedicated server keeps its own client in place. Where the host plays too, it can be
	// moved like the other clients.
	if (client->client_id == CLIENT_ID_SERVER && _network_dedicated) {
		return SayError("Silly boy, you cannot move the server!");
	}
	if (client->client_playas == index) return SayError("You cannot move someone to where he/she already is!");
	NetworkServerDoMove(client->client_id, index);
	return true;
}

bool ConResetCompany(Words argv)
{
	if (argv.empty()) {
		return Help("Remove an idle company from the game. Usage: 'reset_company <company-id>'",
			"For company-id's, see the list of companies from the dropdown menu. Company 1 is 1, etc.");
	}
	if (argv.size() != 2) return false;

	const Company *company = ReadCompany(argv[1]);
	if (company == nullptr) return SayThatCompanyIsMissing(CC_ERROR);
	if (company->is_ai) return SayError("Company is owned by an AI.");
	const auto index = static_cast<CompanyID>(company->index);
	// A host that plays is recognised by _local_company and gets a message of its own. On a
	// dedicated server that variable is left out of the decision.
	if (!_network_dedicated && index == _local_company) {
		return SayError("Cannot remove company: the server is connected to that company.");
	}
	// The company must be without clients before it is removed, or they would be left playing a
	// company that is gone. Unlike the refusals above, this one ends with false.
	if (NetworkCompanyHasClients(index)) {
		IConsoleError("Cannot remove company: a client is connected to that company.");
		return false;
	}
	// The removal is a command like the pause in SetPause and concerns no place on the map, hence
	// tile 0.
	DoCommandP(0, CompanyControl{CCM_DELETE, index}, CMD_COMPANY_CTRL);
	return Say("Company deleted.");
}

bool ConCompanyPassword(Words argv)
{
	if (argv.empty()) {
		return Help("Change the password of your company. Usage: 'company_pw \"<password>\"'",
			"Use \"*\" to disable the password.");
	}
	if (argv.size() != 2) return false;
	// A spectator's _local_company is no valid company, so there is nothing that a password could
	// be set for.
	if (!Company::IsValidID(_local_company)) {
		IConsoleError("You have to own a company to make use of this command.");
		return false;
	}
	// The returned string decides which message is printed: when it is empty, the company has no
	// password any more, which is what the help promises for "*".
	const bool is_locked = !NetworkChangeCompanyPassword(argv[1]).empty();
	return Say(is_locked ? "Company password changed" : "Company password cleared", CC_WARNING);
}

bool ConClientNickChange(Words argv)
{
	// Any wrong number of words prints the help here, not only empty words as in the other
	// commands.
	if (argv.size() != 3) {
		return Help("Change the nickname of a connected client. Usage: 'client_name <client-id> <new-name>'",
			"For client-id's, see the command 'clients'");
	}
	const ClientID client = ReadClient(argv[1]);
	// This is asked before the lookup, so the host is pointed to the other command and is not
	// renamed here.
	if (client == CLIENT_ID_SERVER) return SayError("Please use the command 'name' to change your own name!");
	if (NetworkFindClientInfoFromClientID(client) == nullptr) return SayError("Invalid client");
	if (!NetworkServerChangeClientName(client, argv[2])) return SayError("Cannot give a client a duplicate name");
	return true;
}

/* The server's owner. */

bool ConRcon(Words argv)
{
	if (argv.empty()) {
		return Help("Remote control the server from another client. Usage: 'rcon <password> <command>'",
			"Remember to enclose the command in quotes, otherwise only the first parameter is sent");
	}
	if (argv.size() < 3) return false;
	// On the server the command runs at once in its own console and argv[1] is not used. The
	// password still has to be typed, because the command is expected in argv[2].
	if (_network_server) {
		IConsoleCmdExec(argv[2]);
	} else {
		NetworkClientSendRcon(argv[1], argv[2]);
	}
	return true;
}

/** Throws out who is meant by a number or an address; with `ban` nobody comes back from there. */
static bool ConKickOrBan(std::string argument, bool ban)
{
	// A dot or a colon marks an address; everything else is read as a client number. So "7" means
	// client 7, and a word without either sign becomes INVALID_CLIENT_ID.
	if (argument.find_first_of(".:") == std::string::npos) {
		const ClientID id = ReadClient(argument);
		if (id == CLIENT_ID_SERVER) {
			return Say(str_fmt("ERROR: Silly boy, you can not %s yourself!", ban ? "ban" : "kick"), CC_ERROR);
		}
		const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id);
		if (client == nullptr) return SayError("Invalid client");
		// A kick by number ends here and concerns just this client, while a ban goes on with the
		// address.
		if (!ban) {
			NetworkServerKickClient(id);
			return true;
		}
		// From here a ban by number is treated like a typed address, so other clients that match
		// this address are affected as well.
		argument = GetAddressToBan(client);
	}

	// Only a ban has to be a numeric address or netmask, because it is kept in the list. A kick
	// with other text passes on and may simply find nobody.
	if (ban && !NetworkAddress::IsNetmask(argument)) return SayError("Only numeric addresses can be banned");
	const unsigned count = NetworkServerKickOrBanIP(argument, ban);
	// The verbs are put together with "ed": "Bann" gives "Banned" and "Kick" gives "Kicked". A
	// count of 0 is no failure for a ban, since the address is listed for later.
	if (count != 0) return Say(str_fmt("%sed %u client(s)", ban ? "Bann" : "Kick", count));
	return Say(ban ? "Client not online, address added to banlist" : "Client not found");
}

bool ConKick(Words argv)
{
	if (argv.empty()) {
		return Help("Kick a client from a network game. Usage: 'kick <ip | client-id>'",
			"For client-id's, see the command 'clients'");
	}
	return argv.size() == 2 && ConKickOrBan(argv[1], false);
}

bool ConBan(Words argv)
{
	if (argv.empty()) {
		return Help("Ban a client from a network game. Usage: 'ban <ip | client-id>'",
			"For client-id's, see the command 'clients'",
			"If the client is no longer online, you can still ban his/her IP");
	}
	return argv.size() == 2 && ConKickOrBan(argv[1], true);
}

bool ConUnBan(Words argv)
{
	if (argv.empty()) {
		return Help("Unban a client from a network game. Usage: 'unban <ip | client-id>'",
			"For a list of banned IP's, see the command 'banlist'");
	}
	if (argv.size() != 2) return false;

	// Text that is no number becomes 0, which is no position because positions start at 1.
	const size_t position = ParseDecimal(argv[1]).value_or(0);
	// With three entries "2" picks the second one, at index 1, while "7" is outside the list and
	// is taken as the address itself.
	const bool is_position = position >= 1 && position <= _network_ban_list.size();
	// This is a copy, so it stays valid whatever unbanning does to the list.
	const std::string ip = is_position ? _network_ban_list[position - 1] : argv[1];
	return Say(NetworkServerUnbanIP(ip) ? "IP unbanned." : "IP not in ban-list.");
}

bool ConBanList(Words argv)
{
	if (argv.empty()) return Help("List the IP's of banned clients: Usage 'banlist'");
	Say("Banlist: ");
	// These positions count from 1 and are what ConUnBan accepts. They shift when an earlier entry
	// is removed, so an old printout may point to another address.
	int position = 0;
	for (const std::string &ban : _network_ban_list) Say(str_fmt("  %d) %s", ++position, ban.c_str()));
	return true;
}

/** The game stops, or goes on. All players read it then. */
static bool SetPause(bool pause)
{
	// Only the PM_PAUSED_NORMAL reason is set or cleared; other reasons for a pause are separate
	// bits and are not named in this command.
	DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, pause}, CMD_PAUSE);
	return true;
}

bool ConPauseGame(Words argv)
{
	if (argv.empty()) return Help("Pause a network game. Usage: 'pause'");
	// _pause_mode is a set of bits, so a game that stands still for another reason can still be
	// paused by hand on top of that.
	return _pause_mode & PM_PAUSED_NORMAL ? Say("Game is already paused.") : SetPause(true);
}

bool ConUnPauseGame(Words argv)
{
	if (argv.empty()) return Help("Unpause a network game. Usage: 'unpause'");
	// The pause by hand is looked at first, so it can be lifted even while another reason holds.
	// The game then goes on only when no other bit remains.
	if (_pause_mode & PM_PAUSED_NORMAL) return SetPause(false);
	if (_pause_mode & PM_PAUSED_ERROR) return Say("Game is in error state and cannot be unpaused via console.");
	// What is left is either no pause at all or an automatic one, which ends through its own
	// settings and not through this command.
	return Say(_pause_mode == PM_UNPAUSED
				   ? "Game is already unpaused."
				   : "Game cannot be unpaused manually; disable pause_on_join/min_active_clients.");
}
