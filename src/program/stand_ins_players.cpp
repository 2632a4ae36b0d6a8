/**
 * Stand-ins for computer players and the network: nobody else plays.
 */
#include "company/players.h"
#include "program/stand_in.h"

// Keeps the game to one player: no computer player may start, no client is known, and calls to
// start, stop or move somebody do nothing.
STAND_IN bool CanStartComputerPlayer() { return false; }
STAND_IN unsigned GetComputerPlayerStartDelay() { return 365; }
STAND_IN void StartComputerPlayer(CompanyID) {}
STAND_IN void StopComputerPlayer(CompanyID) {}

STAND_IN bool IsNetworkClient(uint32_t) { return false; }
STAND_IN bool IsOwnNetworkClient(uint32_t) { return false; }
STAND_IN void NetworkClientFoundedCompany(uint32_t, CompanyID) {}
// The password is dropped, neither stored nor sent.
STAND_IN std::string NetworkChangeCompanyPassword(const std::string &) { return {}; }
STAND_IN void NetworkClientsToSpectators(CompanyID) {}
