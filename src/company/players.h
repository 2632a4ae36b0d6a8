/**
 * Bell: a company is founded or closed, and somebody may play it.
 *
 * The computer players and the network answer these calls.
 */
#pragma once

#include <cstdint>
#include <string>

#include "grid/owner_type.h"

/* Computer players. */

/** Whether the game may get another one here: alone, or on a server that allows them. */
bool CanStartComputerPlayer();
/** Days until the next one starts. */
unsigned GetComputerPlayerStartDelay();
/** Gives a company its script. */
void StartComputerPlayer(CompanyID company);
void StopComputerPlayer(CompanyID company);

/* Players of a network game, by the number of their client. */

bool IsOwnNetworkClient(uint32_t client);
/**
 * A client has founded a company, or looks on (INVALID_COMPANY) because there is no room for one; he may have left
 * since he asked. The server tells everybody, opens the company to all, and has its president named after the client.
 */
void NetworkClientFoundedCompany(uint32_t client, CompanyID company);
/** Gives the local company a password; "*" takes it away. Returns the one that counts now, or nothing. */
std::string NetworkChangeCompanyPassword(const std::string &password);
/** This player plays another company now, or looks on. */
void NetworkFollowLocalCompany();
/** All who play a company look on from now. */
void NetworkClientsToSpectators(CompanyID company);
