/**
 * Who plays.
 */
#include "base/bitmath_func.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "network/administration.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "window/window_func.h"

// Finds clients and counts them by walking the pool of their infos. No count is stored, so each
// answer follows from client_playas at the time of the call. Whether a company has a password
// comes from a bit mask instead.
NetworkClientInfoPool _networkclientinfo_pool("NetworkClientInfo");

NetworkClientInfo::~NetworkClientInfo()
{
	if (!CleaningPool()) InvalidateWindowData(WCL_CHAT, DEST_CLIENT, this->client_id);
}

NetworkClientInfo *NetworkFindClientInfoFromClientID(ClientID client)
{
	for (NetworkClientInfo *player : NetworkClientInfo::Iterate()) {
		if (player->client_id == client) return player;
	}
	return nullptr;
}

bool IsOwnNetworkClient(uint32_t client) { return client == _network_own_client_id; }

void NetworkFollowLocalCompany()
{
	NetworkClientInfo *own = NetworkFindClientInfoFromClientID(CLIENT_ID_SERVER);
	// A player's pool may hold the host too, under the same CLIENT_ID_SERVER; without the first
	// test his entry would get this player's company.
	if (!_network_server || own == nullptr) return;
	own->client_playas = Company::IsValidID(_local_company) ? _local_company : COMPANY_SPECTATOR;
	NetworkUpdateClientInfo(CLIENT_ID_SERVER);
}

bool NetworkCompanyIsPassworded(CompanyID company)
{
	// The mask has 16 bits, so the range is tested before a bit is read.
	return company < MAX_COMPANIES && HasBit(_network_company_passworded, company);
}

/** All who play a company, or look on. */
static unsigned CountPlayers(CompanyID company)
{
	unsigned count = 0;
	for (const NetworkClientInfo *player : NetworkClientInfo::Iterate()) count += player->client_playas == company;
	return count;
}

bool NetworkCompanyHasClients(CompanyID company) { return CountPlayers(company) != 0; }

unsigned NetworkSpectatorCount()
{
	/* A server without a player has one in its lists; whoever has joined it can't tell him from a real one. */
	const bool is_host_real = _network_server && !_network_dedicated;
	unsigned count = 0;
	for (const NetworkClientInfo *player : NetworkClientInfo::Iterate()) {
		// On a dedicated server with two spectators this gives 2, not 3.
		const bool is_real = is_host_real || player->client_id != CLIENT_ID_SERVER;
		count += is_real && player->client_playas == COMPANY_SPECTATOR;
	}
	return count;
}

bool NetworkClientPreferTeamChat(const NetworkClientInfo *client)
{
	// The count includes the client himself, so more than 1 means that he has a teammate.
	return _settings_client.gui.prefer_teamchat && Company::IsValidID(client->client_playas) &&
		   CountPlayers(client->client_playas) > 1;
}
