/**
 * What whoever runs a server can find out about its players, and do about them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "grid/owner_type.h"
#include "network/chat.h"

/* Lists for the console. */

void NetworkPrintClients();
/** On a server: also how well everybody keeps up. */
void NetworkServerShowStatusToConsole();

/** The address from which somebody plays, to be banned; with IPv6 his whole network, where he has many more. */
std::string GetAddressToBan(const NetworkClientInfo *client);
unsigned NetworkSpectatorCount();
bool NetworkCompanyHasClients(CompanyID company);
bool NetworkCompanyIsPassworded(CompanyID company);
extern uint16_t _network_company_passworded; ///< a bit for each company

/** Trains, lorries, buses, aircraft and ships, and the stations for each. */
struct NetworkCompanyStats {
	std::array<uint16_t, 5> num_vehicle = {};
	std::array<uint16_t, 5> num_station = {};
	bool ai = false;
};
std::array<NetworkCompanyStats, MAX_COMPANIES> NetworkPopulateCompanyStats();

void NetworkServerKickClient(ClientID client);
/** Throws out all who play from an address or a range of them; with `ban` they stay out. Returns how many went. */
unsigned NetworkServerKickOrBanIP(const std::string &ip, bool ban);
/** Takes back the ban of an address or range, or of the player who has that address; false when there is none. */
bool NetworkServerUnbanIP(const std::string &ip);
/** False when there is no such player, or another one has that name. */
bool NetworkServerChangeClientName(ClientID client, const std::string &new_name);
/** Lets the server run a line of its console; its answers come back as lines. */
void NetworkClientSendRcon(const std::string &password, const std::string &command);
