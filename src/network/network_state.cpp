/**
 * What everybody may know of the network, and what begins and ends with a network game.
 */
#include "network/network_state.h"

#include "command/acting.h"
#include "network/client.h"
#include "network/core/connecter.h"
#include "network/listeners.h"
#include "network/map_transfer.h"
#include "network/network_func.h"
#include "network/search.h"
#include "network/server.h"
#include "settings/client_settings.h"

// Holds what the network code shares as plain globals, and sets and clears it at both ends of a
// game. NetworkBeginServing makes this instance the server and enters it as its own first client.
// NetworkClose ends the game for a server and for a player alike: it drops connections, queued
// commands, maps and both pools, and puts the frame counters back to 0.
bool _network_available;
bool _networking;
bool _network_server;
bool _network_dedicated;
bool _is_network_server;
uint8_t _network_reconnect;
NetworkServerGameInfo _network_game_info;
ClientID _network_own_client_id = INVALID_CLIENT_ID;
uint64_t _frame_counter;
uint64_t _frame_counter_max;
uint64_t _frame_counter_server;
uint64_t _sync_frame;
uint32_t _sync_seed_1;
bool _network_first_time;
std::array<CompanyNetworkState, MAX_COMPANIES> _network_company_states;
std::map<std::string, NewcomersOfLine> _network_newcomers;
uint16_t _network_company_passworded;
CompanyID _network_join_as = COMPANY_SPECTATOR;
std::string _network_join_server_password;
std::string _network_join_company_password;
JoinStatus _network_join_status;
uint8_t _network_join_waiting;
uint32_t _network_join_bytes;
uint32_t _network_join_bytes_total;
uint8_t _network_server_max_companies;
uint8_t _network_server_max_spectators;
std::unique_ptr<NetworkServerSocket> _my_server;

void NetworkBeginServing()
{
	_networking = _network_server = true;
	_network_own_client_id = CLIENT_ID_SERVER;
	_network_company_states = {};
	_network_company_passworded = 0;
	_network_newcomers.clear();
	// A host who plays himself counts as one client; a dedicated server starts with 0, though it
	// gets an entry below as well.
	_network_game_info.client_count = _network_dedicated ? 0 : 1;

	NetworkClientInfo *own = NetworkClientInfo::Create(CLIENT_ID_SERVER);
	const std::string name = GetVisibleName(_settings_client.network.client_name);
	own->client_name = name.empty() ? "Server" : name;
	own->client_playas = _network_dedicated ? COMPANY_SPECTATOR : _local_company;
}

void NetworkClose()
{
	_networking = _network_server = false;
	_network_own_client_id = INVALID_CLIENT_ID;
	NetworkStopListening();
	NetworkUDPEndServing();
	TCPConnecter::KillAll();
	NetworkFreeLocalCommandQueue();
	NetworkForgetMaps();
	// A _sync_frame left over would disturb the next game: with 5000 here and _frame_counter at 0,
	// sync packets would be ignored until frame 5000.
	_frame_counter = _frame_counter_max = _frame_counter_server = _sync_frame = 0;
	_network_first_time = true;
	_my_server.reset();
	_networkclientsocket_pool.CleanPool();
	_networkclientinfo_pool.CleanPool();
}
