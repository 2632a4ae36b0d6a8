/**
 * What everybody may know of the network.
 */
#include "network/network_func.h"

bool _network_available;
bool _network_dedicated;
bool _is_network_server;
uint8_t _network_reconnect;
NetworkServerGameInfo _network_game_info;
