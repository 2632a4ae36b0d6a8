/**
 * The network from the program's start to its end, and the ways into a game and out of it.
 */
#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "base/log.h"
#include "base/md5.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "catalogue/texts/network.h"
#include "command/outside.h"
#include "gui/console/console_func.h"
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "network/content.h"
#include "network/core/connecter.h"
#include "network/core/http.h"
#include "network/game_info.h"
#include "network/listeners.h"
#include "network/network_func.h"
#include "network/search.h"
#include "network/server.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "window/error.h"
#include "window/window_func.h"

// Brings the network up and down, and moves the program between serving a game, joining one and
// playing alone. Serving, joining and querying need _network_available, which NetworkStartUp sets
// and NetworkShutDown clears. All three first go through NetworkDisconnect, so that old peers hear
// a farewell before their connections close. An outgoing game connection is a ServerConnecter
// handed to TCPConnecter::Start; its outcome comes later, in OnConnect or OnFailure.
static std::string MakeServerId()
{
	const std::string text = std::to_string(Random()) + "Quarvex server";
	Md5 digest;
	digest.Append(text.data(), text.size());
	std::string id = md5sumToString(digest.Finish());
	strtolower(id);
	return id;
}

void NetworkStartUp()
{
	DEBUG(net, 3, "[core] starting network...");
	_network_available = true;
	_network_dedicated = false;
	_network_game_info = {};
	setenv("RES_OPTIONS", "timeout:2 attempts:1", 0); // unless told otherwise: the game waits while names are looked up
	// Taken by reference, so that a new ID lands in the settings themselves; one that is already
	// there stays.
	std::string &id = _settings_client.network.network_id;
	if (id.empty()) id = MakeServerId();
	NetworkClose();
	DEBUG(net, 3, "[core] network online, multiplayer available");
	_broadcast_list = NetworkFindBroadcastIPs();
}

// Disconnects before it clears the flag; from then on, calls to serve, join or query return at
// once.
void NetworkShutDown()
{
	NetworkDisconnect();
	DEBUG(net, 3, "[core] shutting down network");
	_network_available = false;
}

/* Leaving. */

/** The last that they hear from this instance. */
static void SayGoodbye(const Packet &packet)
{
	const auto say = [&packet](NetworkTCPSocketHandler &to) {
		to.Send_Packet(packet);
		// Set by hand, because the callers close the connections right afterwards and no later
		// round could send what is still queued.
		to.writable = true;
		to.Send_Packets();
	};
	// Reaches whichever side exists: the clients, the server, or nobody when there is neither.
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) say(*client);
	if (_my_server != nullptr) say(*_my_server);
}

void NetworkDisconnect()
{
	SayGoodbye(_network_server ? Packet(ServerShutdown{}) : Packet(ClientQuit{}));
	if (_network_server) _network_game_info.followers = 0;
	NetworkUDPRemoveAdvertise();
	NetworkClose();
}

// Unlike NetworkDisconnect, this announces a new game instead of an end, and leaves the
// advertising alone.
void NetworkReboot()
{
	SayGoodbye(ServerNewGame{});
	NetworkServerGameInfo &info = _network_game_info;
	// With 3 followers noted and 5 clients the count becomes 5; with 5 noted and 2 clients it
	// stays 5.
	info.followers = std::max(info.followers, info.client_count); // some may still be on their way to this game
	NetworkClose();
}

/* Serving. */

bool NetworkServerStart()
{
	if (!_network_available) return false;
	// The pre scripts run before any socket is opened, the on scripts once serving has begun.
	IConsoleCmdExec("exec scripts/pre_server.scr 0");
	if (_network_dedicated) IConsoleCmdExec("exec scripts/pre_dedicated.scr 0");

	NetworkDisconnect();
	_network_reconnect = 0;
	// The earlier connections are closed by now, so a failure here leaves the program with none.
	if (!NetworkListen()) {
		DEBUG(net, 0, "[server] could not start network: %s", "Could not create listening socket");
		return false;
	}

	NetworkBeginServing();
	if (_settings_client.network.server_name.empty()) _settings_client.network.server_name = "Unnamed Server";
	IConsoleCmdExec("exec scripts/on_server.scr 0");
	if (_network_dedicated) IConsoleCmdExec("exec scripts/on_dedicated.scr 0");
	NetworkUDPBeginServing();
	if (!_network_dedicated) KeepConfig(); // what was chosen in the window
	return true;
}

void NetworkCheckAddOns()
{
	constexpr int MAX_ADDONS = NetworkGameInfo::MAX_NEWGRFS;
	// Static add-ons don't count towards the limit. Exactly MAX_ADDONS shared ones still pass.
	const auto is_shared = [](const auto &config) { return (config->flags & GRF_FLAG_STATIC) == 0; };
	if (std::ranges::count_if(_grfconfig, is_shared) <= MAX_ADDONS) return;
	DEBUG(net, 0, "[server] a game with more than %d add-ons can't be served", MAX_ADDONS);
	NetworkDisconnect();
	ShowErrorMessage(TXT_NETWORK_ERROR_SERVER_START, TXT_NETWORK_ERROR_TOO_MANY_ADDONS, 0, 0, true);
}

/* Joining. */

namespace {

using Clock = std::chrono::steady_clock;

/** Knocks at a server's door, and has something to say when it opens. Until `patience` ends it knocks again. */
class ServerConnecter : public TCPConnecter {
public:
	// The default patience lies before any real time, so the first failure is also the last.
	ServerConnecter(const std::string &host, uint16_t port, void (*say)(), void (*give_up)(),
		Clock::time_point patience = Clock::time_point::min())
		: TCPConnecter(NetworkAddress(host, port)), say(say), give_up(give_up), patience(patience)
	{
	}

private:
	// The connection is stored before say() runs, so that say() finds it in place. Release hands
	// the socket's ownership to _my_server.
	void OnConnect(Socket socket) override
	{
		_networking = true;
		_my_server = std::make_unique<NetworkServerSocket>(socket.Release());
		this->say();
	}

	void OnFailure() override
	{
		constexpr int PAUSE = 100; // frames: three seconds
		// Time is only checked after a failure. One that comes a second before patience ends still
		// leads to another knock, and if that fails too, it gives up.
		if (Clock::now() >= this->patience) return this->give_up();
		// A new connecter takes over. Patience is a point in time and not a span, so passing it on
		// doesn't prolong the wait.
		TCPConnecter::Start(std::make_unique<ServerConnecter>(this->address.GetHostname(), this->address.GetPort(),
								this->say, this->give_up, this->patience),
			PAUSE);
	}

	void (*const say)();
	void (*const give_up)();
	const Clock::time_point patience;
};

void BeginToJoin()
{
	IConsoleCmdExec("exec scripts/on_client.scr 0");
	NetworkClient_Connected();
}

/** Whoever plays alone goes on. */
void TellThatNobodyAnswers()
{
	// In the menu the message travels with the switch; in a game only the status window goes, and
	// play continues.
	if (_game_mode == GM_MENU) {
		RequestSwitch({.mode = SWITCH_MENU, .message = TXT_NETWORK_ERROR_NO_CONNECTION});
	} else {
		DeleteWindowById(WCL_NETWORK_STATUS, 0);
		ShowErrorMessage(TXT_NETWORK_ERROR_NO_CONNECTION, INVALID_STRING_ID, 0, 0);
	}
}

void JoinServer(const std::string &host, uint16_t port, CompanyID join_as, const std::string &server_password,
	const std::string &company_password, Clock::time_point patience)
{
	if (!_network_available || port == 0) return;
	// NetworkFollowServer passes references to these same globals, so the arguments may be the
	// variables assigned here. Clearing one of them first would empty its argument too.
	_settings_client.network.last_host = host;
	_settings_client.network.last_port = port;
	_network_join_as = join_as;
	_network_join_server_password = server_password;
	_network_join_company_password = company_password;
	_network_join_status = JOIN_CONNECTING;

	// Worked out, and saved, before NetworkDisconnect ends the connections. A game that follows a
	// server isn't his own and gets no autosave.
	const bool leaves_own_game = _game_mode == GM_NORMAL && !FollowsServer();
	if (leaves_own_game) DoAutosave(); // whatever comes of joining, he finds it again
	NetworkDisconnect();
	_network_reconnect = 0;
	ShowJoinStatusWindow();
	TCPConnecter::Start(std::make_unique<ServerConnecter>(host, port, BeginToJoin, TellThatNobodyAnswers, patience));
}

} // namespace

// Tries once, where NetworkFollowServer keeps knocking.
void NetworkClientConnectGame(const std::string &host, uint16_t port, CompanyID join_as,
	const std::string &server_password, const std::string &company_password)
{
	JoinServer(host, port, join_as, server_password, company_password, Clock::time_point::min());
}

// Comes back as a spectator, with the server password of the last join and no company password. If
// each knock fails at once, about 40 fit into the two minutes.
void NetworkFollowServer()
{
	constexpr std::chrono::minutes TIME_TO_FOLLOW(2); // as long the server keeps his place
	const NetworkSettings &last = _settings_client.network;
	JoinServer(last.last_host, last.last_port, COMPANY_SPECTATOR, _network_join_server_password, "",
		Clock::now() + TIME_TO_FOLLOW);
}

void NetworkTCPQueryServer(const std::string &host, uint16_t port)
{
	if (!_network_available) return;
	NetworkDisconnect();
	// No autosave and no status window here; when nobody answers, the query just ends.
	TCPConnecter::Start(
		std::make_unique<ServerConnecter>(host, port, NetworkClient_AskForCompanies, [] { NetworkDisconnect(); }));
}

void NetworkUDPGameLoop()
{
	_network_content_client.SendReceive();
	TCPConnecter::CheckCallbacks();
	NetworkHTTPSocketHandler::HTTPReceive();
	// Whoever doesn't serve listens for servers, connected or not.
	if (_network_server) {
		NetworkUDPHearPlayers();
	} else {
		NetworkUDPHearServers();
	}
}

void NetworkStartDebugLog(const std::string &host, uint16_t port)
{
	constexpr int PATIENCE = 5000; // milliseconds
	DEBUG(net, 0, "Redirecting DEBUG() to %s:%d", host.c_str(), port);
	TCPConnecter connecter(NetworkAddress(host, port));
	// Waits right here, unlike joining. Running out of time gives an empty Socket, so one test
	// covers every failure.
	Socket socket = connecter.IsFinished(PATIENCE) ? connecter.TakeSocket() : Socket();
	if (!socket.IsOpen()) {
		DEBUG(net, 0, "Failed to open socket for redirection DEBUG()");
		return;
	}
	// Released, because the socket must outlive this function.
	_debug_socket = socket.Release();
	DEBUG(net, 0, "DEBUG() is now redirected");
}
