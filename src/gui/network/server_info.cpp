/** What is told of a game. */
#include "gui/network/server_info.h"

#include "catalogue/texts/network.h"
#include "network/game_info.h"

InfoLine TellPlayersAndCompanies(const NetworkGameInfo &info)
{
	return TellInfo(
		TXT_NETWORK_INFO_CLIENTS, info.client_count, info.client_limit, info.company_count, info.company_limit);
}
