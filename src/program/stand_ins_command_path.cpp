/**
 * Stand-ins for the path of a command and for the network: the player is alone, and no command arrives.
 */
#include "command/command_func.h"
#include "command/outside.h"
#include "program/stand_in.h"

STAND_IN Owner _current_company = COMPANY_SPECTATOR;
STAND_IN Owner _local_company = COMPANY_SPECTATOR;
STAND_IN bool _networking = false;
STAND_IN bool _network_server = false;

STAND_IN bool DoCommandP(TileIndex, uint32_t, uint32_t, uint32_t, CommandCallback *, const char *, bool) { return false; }
STAND_IN void NetworkSend_Command(TileIndex, uint32_t, uint32_t, uint32_t, CommandCallback *, const char *, Owner) {}
