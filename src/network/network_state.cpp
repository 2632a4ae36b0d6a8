/**
 * What everybody may know of the network, and what begins and ends with a network game.
 */
#include "network/network_state.h"

#include "network/chat.h"
#include "network/command_queue.h"
#include "network/network_func.h"

bool _network_available;
bool _networking;
bool _network_server;
bool _network_dedicated;
bool _is_network_server;
uint8_t _network_reconnect;
NetworkServerGameInfo _network_game_info;
ClientID _network_own_client_id = INVALID_CLIENT_ID;
uint32_t _frame_counter;
uint32_t _frame_counter_max;

void NetworkBeginServing()
{
	_networking = _network_server = true;
	_network_own_client_id = CLIENT_ID_SERVER;
	_frame_counter = _frame_counter_max = 0;
}

void NetworkClose()
{
	_networking = _network_server = false;
	_network_own_client_id = INVALID_CLIENT_ID;
	NetworkFreeLocalCommandQueue();
}
