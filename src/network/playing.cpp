/**
 * What a player's game hears while it runs: how far it may go, and who else plays.
 */
#include <cinttypes>

#include "base/date_func.h"
#include "base/log.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_type.h"
#include "gui/console/console_func.h"
#include "network/administration.h"
#include "network/client.h"
#include "network/company_password.h"
#include "window/window_func.h"

// Takes in what the server sends during a game, and sends it the player's requests. Frame and sync
// packets are refused before there is a game; they set the globals that say how far this world may
// run and when it is compared. Client infos fill the pool that the join and quit packets look
// names up in, so a join without an earlier info goes unannounced. Requests change nothing here
// and are dropped silently if there is no connection.
void NetworkSendToServer(const Packet &packet)
{
	if (_my_server != nullptr) _my_server->Send_Packet(packet);
}

/* Frames. */

NetworkRecvStatus NetworkServerSocket::Receive(const ServerFrame &packet)
{
	if (!this->has_game) return NRS_MALFORMED_PACKET;
	_frame_counter_server = packet.frame;
	_frame_counter_max = packet.frame_max;
	DEBUG(net, 5, "Received FRAME %" PRIu64, packet.frame);

	/* Once a day the server hears that all is well, as soon as that is known. */
	if (_network_first_time || this->next_ack >= _frame_counter) return NRS_OKAY;
	// An ACK at frame 1000 sets this to 1000 + DAY_TICKS, and the next goes out with the first
	// FRAME packet that arrives after the counter has passed it.
	this->next_ack = _frame_counter + DAY_TICKS;
	DEBUG(net, 4, "Sent ACK at %" PRIu64, _frame_counter);
	this->Send_Packet(ClientAck{_frame_counter});
	return NRS_OKAY;
}

// Keeps one frame to compare at a time. With _sync_frame at 500 and _frame_counter at 480, a
// packet for frame 600 is dropped; from frame 500 on, the next packet replaces the old values.
NetworkRecvStatus NetworkServerSocket::Receive(const ServerSync &packet)
{
	if (!this->has_game) return NRS_MALFORMED_PACKET;
	if (_sync_frame > _frame_counter) return NRS_OKAY; // who is behind compares at the first of them
	_sync_frame = packet.frame;
	_sync_seed_1 = packet.seed;
	return NRS_OKAY;
}

/* Players. */

static void PlayAs(CompanyID company)
{
	if (!Company::IsValidID(company)) company = COMPANY_SPECTATOR;
	if (company != _local_company) SetLocalCompany(company);
}

// Adds a client or updates him. A new name is announced if the company stayed the same; a change
// of both goes without a message.
NetworkRecvStatus NetworkServerSocket::Receive(const ServerClientInfo &packet)
{
	SetWindowDirty(WCL_CLIENT_LIST, 0);
	NetworkClientInfo *client = NetworkFindClientInfoFromClientID(packet.client_id);
	if (client == nullptr) {
		if (!NetworkClientInfo::CanAllocateItem()) return NRS_MALFORMED_PACKET;
		client = NetworkClientInfo::Create(packet.client_id);
	} else if (client->client_playas == packet.company && client->client_name != packet.name) {
		// This has to come before the fields are overwritten, since it needs the old name.
		NetworkTextMessage(NACT_NAME_CHANGE, CC_DEFAULT, false, client->client_name, packet.name);
	}
	client->client_playas = packet.company;
	client->client_name = packet.name;
	if (this->has_game && packet.client_id == _network_own_client_id) PlayAs(packet.company);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerMove &packet)
{
	if (packet.client_id == INVALID_CLIENT_ID) {
		DEBUG(net, 0, "[move] received invalid client index = 0");
		return NRS_MALFORMED_PACKET;
	}
	// Moves of others are no error, but they leave client_playas alone; that field changes with
	// ServerClientInfo.
	if (!this->has_game || packet.client_id != _network_own_client_id) return NRS_OKAY;
	DeleteWindowById(WCL_NETWORK_STATUS, 0); // he may have waited for a company of his own
	PlayAs(packet.company);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerJoin &packet)
{
	const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(packet.client_id);
	if (client != nullptr) NetworkTextMessage(NACT_JOIN, CC_DEFAULT, false, client->client_name);
	SetWindowDirty(WCL_CLIENT_LIST, 0);
	return NRS_OKAY;
}

// An unknown id is logged and the connection goes on.
static NetworkRecvStatus SayGoodbyeTo(ClientID id, StringID reason)
{
	if (NetworkClientInfo *client = NetworkFindClientInfoFromClientID(id)) {
		// The message reads the name from the entry, so it comes before Destroy.
		NetworkTextMessage(NACT_LEAVE, CC_DEFAULT, false, client->client_name, "", reason);
		client->Destroy();
	} else {
		DEBUG(net, 0, "Unknown client (%u) is leaving the game", id);
	}
	SetWindowDirty(WCL_CLIENT_LIST, 0);
	return NRS_OKAY;
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerQuit &packet)
{
	return SayGoodbyeTo(packet.client_id, TXT_NETWORK_REASON_OWN_CHOICE);
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerErrorQuit &packet)
{
	return SayGoodbyeTo(packet.client_id, GetNetworkErrorMsg(packet.error));
}

// The player stays where he is until the server answers with a packet that names his new company.
void NetworkClientRequestMove(CompanyID company, const std::string &password)
{
	NetworkSendToServer(ClientMove{company, GenerateCompanyPasswordHash(password)});
}

/* The server itself. */

NetworkRecvStatus NetworkServerSocket::Receive(const ServerConfigUpdate &packet)
{
	_network_server_max_companies = packet.max_companies;
	_network_server_max_spectators = packet.max_spectators;
	return NRS_OKAY;
}

void NetworkClientSendRcon(const std::string &password, const std::string &command)
{
	NetworkSendToServer(ClientRcon{password, command});
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerRcon &packet)
{
	// A palette colour may have any low byte, so only the bits above it are compared with the
	// flag.
	const bool is_colour = packet.colour < TC_END || (packet.colour & ~0xFF) == TC_PALETTE_FLAG;
	IConsolePrint(is_colour ? static_cast<ConsoleColour>(packet.colour) : CC_DEFAULT, packet.line);
	return NRS_OKAY;
}
