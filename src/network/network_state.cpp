/**
 * What everybody may know of the network, and what begins and ends with a network game.
 */
#include "network/network_state.h"

#include "command/command_func.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/settings_type.h"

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
NetworkClientSocketPool _networkclientsocket_pool("NetworkClientSocket");
std::unique_ptr<NetworkServerSocket> _my_server;

void NetworkBeginServing()
{
	_networking = _network_server = true;
	_network_own_client_id = CLIENT_ID_SERVER;
	_frame_counter = _frame_counter_max = 0;

	NetworkClientInfo *own = NetworkClientInfo::Create(CLIENT_ID_SERVER);
	own->client_name = _settings_client.network.client_name;
	own->client_playas = _network_dedicated ? COMPANY_SPECTATOR : _local_company;
}

void NetworkClose()
{
	_networking = _network_server = false;
	_network_own_client_id = INVALID_CLIENT_ID;
	NetworkFreeLocalCommandQueue();
	_my_server.reset();
	_networkclientsocket_pool.CleanPool();
	_networkclientinfo_pool.CleanPool();
}
