/**
 * The way of what players say, and of what the server tells of them.
 *
 * Whoever says something to somebody in particular sees his own line, too. The server's own player reads all lines as
 * the others do.
 */
#include "network/chat.h"

#include "base/log.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/network.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gui/console/console_func.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "text/strings_func.h"

// Carries a line of chat from whoever says it to the screens of those it is for. A player's line
// goes to the server as a `ClientChat`, is checked there and handed to `NetworkServerSendChat`,
// which picks the receivers; they get a `ServerChat`, and `Show` prints it on arrival. The
// server's own player gets no packet but a direct call of `Show`. An echo turns the meaning of
// `client_id` round: it then names who is addressed, and the speaker is the receiver himself.
static std::string GetNameOfGroup(CompanyID company)
{
	if (!Company::IsValidID(company)) return GetString(TXT_NETWORK_SPECTATORS);
	return GetString(TXT_COMMON_NAME_OF_COMPANY, {company});
}

/** Shows a line to this player; nothing when those whom it names have gone. */
static void Show(const ServerChat &line)
{
	const NetworkClientInfo *named = NetworkFindClientInfoFromClientID(line.client_id);
	const NetworkClientInfo *speaker = line.is_echo ? NetworkFindClientInfoFromClientID(_network_own_client_id) : named;
	if (named == nullptr || speaker == nullptr) return;

	const bool is_gift = line.action == NACT_GIVE_MONEY;
	// Without this, `GetNameOfGroup` would call those who got the money spectators, as it does for
	// any number without a company.
	if (line.is_echo && is_gift && !Company::IsValidID(named->client_playas)) return;
	const bool is_for_company = line.action == NACT_CHAT_COMPANY || is_gift;
	const std::string name = line.is_echo && is_for_company ? GetNameOfGroup(named->client_playas) : named->client_name;
	const auto colour = static_cast<ConsoleColour>(GetDrawStringCompanyColour(speaker->client_playas));
	NetworkTextMessage(line.action, colour, line.is_echo, name, line.text, line.data);
}

void NetworkServerSendChat(
	NetworkAction action, DestType type, int dest, const std::string &text, ClientID from, int64_t data)
{
	const auto send = [&](ClientID receiver, ClientID named, bool is_echo) {
		const ServerChat line{action, named, is_echo, text, data};
		if (receiver == CLIENT_ID_SERVER) return Show(line);
		NetworkClientSocket *client = NetworkFindClientStateFromClientID(receiver);
		// Who has gone, or isn't authorized yet, is passed over without an error.
		if (client != nullptr && client->status >= CLIENT_STATUS_AUTHORIZED) client->Send_Packet(line);
	};

	switch (type) {
		case DEST_CLIENT: {
			const auto receiver = static_cast<ClientID>(dest);
			send(receiver, from, false);
			// When player 5 writes to player 7, 7 gets a line that names 5, and 5 an echo that
			// names 7. Whoever writes to himself gets only the first.
			if (receiver != from) send(from, receiver, true);
			return;
		}

		case DEST_COMPANY: {
			ClientID member = INVALID_CLIENT_ID;
			bool has_heard_himself = false;
			for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
				if (client->client_playas != dest) continue;
				member = client->client_id;
				has_heard_himself |= member == from;
				send(member, from, false);
			}
			// The last member found stands for all, as `Show` looks up the company through a
			// player. When player 5 gives money to the company of 7 and 9, found in this order,
			// his echo names 9. With nobody there, he gets no echo.
			if (member != INVALID_CLIENT_ID && !has_heard_himself) send(from, member, true);
			return;
		}

		default:
			DEBUG(net, 0, "[server] received unknown chat destination type %d. Doing broadcast instead", type);
			[[fallthrough]];
		case DEST_ALL:
			NetworkSendToPlayers(ServerChat{action, from, false, text, data});
			Show({action, from, false, text, data});
			return;
	}
}

void NetworkClientSendChat(NetworkAction action, DestType type, int dest, const std::string &text, int64_t data)
{
	NetworkSendToServer(ClientChat{action, type, static_cast<uint32_t>(dest), text, data});
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientChat &packet)
{
	if (this->status < CLIENT_STATUS_AUTHORIZED) return this->SendError(NETERR_NOT_AUTHORIZED);
	switch (packet.action) {
		case NACT_GIVE_MONEY:
			if (!Company::IsValidID(this->Info()->client_playas)) return NRS_OKAY;
			break;
		case NACT_CHAT:
		case NACT_CHAT_COMPANY:
		case NACT_CHAT_CLIENT: break;
		default:
			IConsolePrintF(CC_ERROR, "WARNING: invalid chat action from client %u (IP: %s).", this->client_id,
				this->address.GetHostname().c_str());
			return this->SendError(NETERR_NOT_EXPECTED);
	}
	// The speaker is taken from the connection and not from the packet, so a player can't speak
	// under another's number.
	NetworkServerSendChat(
		packet.action, packet.dest_type, static_cast<int>(packet.dest), packet.text, this->client_id, packet.data);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerChat &packet)
{
	const bool has_echo =
		packet.action == NACT_CHAT_CLIENT || packet.action == NACT_CHAT_COMPANY || packet.action == NACT_GIVE_MONEY;
	if (packet.is_echo && !has_echo) return NRS_MALFORMED_PACKET;
	Show(packet);
	return NRS_OKAY;
}
