/** What runs in the processes of a network game: see support/network_game.h. */
#include <fcntl.h>
#include <poll.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "base/driver.h"
#include "base/log.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "gfx/gfx_func.h"
#include "gui/console/console_func.h"
#include "gui/console/console_internal.h"
#include "network/network_func.h"
#include "network/server.h"
#include "play/random_manager.h"
#include "saveload/state_hash.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/screen.h"

namespace {

/** Frames as packets tell them, and so as all have them: they begin again at 0. */
uint32_t GetFrame() { return static_cast<uint32_t>(_frame_counter); }
bool HasReached(uint32_t frame) { return static_cast<int32_t>(GetFrame() - frame) >= 0; }

/**
 * In which frame everybody is, as they tell in a file that they share: what they tell the server comes too seldom.
 * Invariant: the server gets no further ahead of a player than he can be late without being dropped, however little
 * of a busy machine he gets.
 */
class Frames {
public:
	Frames()
	{
		const int file = open(std::getenv("QUARVEX_FRAMES"), O_RDWR);
		void *memory = mmap(nullptr, sizeof(*this->of_client), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
		if (memory == MAP_FAILED) usererror("there is no file for the players' frames");
		this->of_client = static_cast<std::array<Place, 256> *>(memory);
		close(file);
	}

	/** A player tells where he is. */
	void Tell(bool is_new)
	{
		Place &place = this->Of(_network_own_client_id);
		place.frame = GetFrame();
		if (!is_new) place.looks++;
	}
	void Forget()
	{
		for (Place &place : *this->of_client) place.frame = 0;
	}

	/** Waits until a player is near, has gone, or can't come. Who never tells where he is has to say something. */
	void WaitFor(const NetworkClientSocket *client)
	{
		constexpr uint32_t NEAR = 30;
		constexpr uint32_t IN_VAIN = 5000;
		constexpr int STOPPED = 200'000; // tenths of a millisecond
		Place &place = this->Of(client->client_id);
		const auto left_in = this->left.find(client->client_id);
		const auto is_near = [&] {
			return place.frame != 0 ? !HasReached(place.frame + NEAR + 1) : _frame_counter <= NEAR;
		};
		const auto is_heard = [&] {
			pollfd state = {client->sock, static_cast<short>(place.frame == 0 ? POLLIN : POLLRDHUP), 0};
			return poll(&state, 1, 0) != 0;
		};
		if (is_near() || (left_in != this->left.end() && left_in->second == place.frame)) return;
		place.looks = 0;
		for (int i = 0; i < STOPPED && place.looks < IN_VAIN; i++) {
			if (is_near() || is_heard()) return;
			usleep(100);
		}
		this->left[client->client_id] = place.frame;
	}

private:
	struct Place {
		std::atomic<uint32_t> frame; ///< 0: he hasn't told any
		std::atomic<uint32_t> looks; ///< for news of the server, in vain
	};

	Place &Of(ClientID client) { return (*this->of_client)[client % 256]; }

	std::array<Place, 256> *of_client;
	std::map<ClientID, uint32_t> left; ///< the frame in which the server has gone on without somebody
};

class VideoDriver_Player : public VideoDriver {
public:
	const char *Start(const DriverParams &parameters) override
	{
		this->is_server = GetDriverParamBool(parameters, "server");
		_screen = {nullptr, 0, 0, 640, 480, 640, ZOOM_NORMAL};
		ScreenSizeChanged();
		return nullptr;
	}
	void Stop() override {}
	void MakeDirty(int, int, int, int) override {}
	bool ChangeResolution(int, int) override { return false; }
	bool ToggleFullscreen(bool) override { return false; }
	const char *GetName() const override { return "player"; }

	void MainLoop() override
	{
		if (this->is_server) {
			this->frames.Forget();
			if (!StartDedicatedServer()) return;
		} else {
			OpenConsoleLog("/dev/stdout"); // where a server prints by itself
		}
		while (!_exit_game) {
			this->ObeyLines();
			this->GiveCommands();
			GameLoop();
			if (this->awaited != 0 && HasReached(this->awaited) && !DoCommandsWait()) {
				std::printf("reach: %u\n", GetFrame());
				this->awaited = 0;
			}
			UpdateWindows();
			if (RequestedSwitch().message != INVALID_STRING_ID) {
				std::printf("menu: %s\n", GetString(RequestedSwitch().message).c_str());
			}
			std::fflush(nullptr);
			this->WaitForOthers();
		}
	}

private:
	void ObeyLines()
	{
		pollfd state = {STDIN_FILENO, POLLIN, 0};
		while (poll(&state, 1, 0) > 0) {
			char letter;
			if (read(STDIN_FILENO, &letter, 1) <= 0) return;
			if (letter != '\n') {
				this->line += letter;
				continue;
			}
			Obey(std::exchange(this->line, {}));
		}
	}

	void Obey(const std::string &typed)
	{
		if (typed == "frame") {
			std::printf("frame: %u\n", GetFrame());
		} else if (typed.starts_with("reach ")) {
			this->awaited = static_cast<uint32_t>(std::strtoul(typed.c_str() + 6, nullptr, 10));
		} else if (typed.starts_with("skip_to ")) {
			_frame_counter = _frame_counter_max = std::strtoul(typed.c_str() + 8, nullptr, 10);
		} else if (typed == "company") {
			std::printf("company: %d\n", _local_company + 1);
		} else if (typed == "state") {
			std::printf("state: %016" PRIx64 "\n", StateHash());
		} else if (typed == "describe") {
			std::ofstream text(_personal_dir + "state.txt");
			DumpState(text);
			text.close();
			std::puts("describe: done");
		} else if (typed == "stray") {
			_random.state[0]++; // after a draw too many, both games soon have the same numbers again
		} else if (typed.starts_with("manage ")) {
			const int seed = std::atoi(typed.c_str() + 7);
			this->manager = seed == 0 ? std::nullopt : std::optional<RandomManager>(seed);
		} else {
			IConsoleCmdExec(typed);
		}
	}

	/** Whether players have given something whose turn has still to come. */
	static bool DoCommandsWait()
	{
		for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
			if (!client->commands.empty()) return true;
		}
		return false;
	}

	void GiveCommands()
	{
		if (this->manager.has_value() && Company::IsValidID(_local_company) && !IsGamePaused()) {
			this->manager->Decide(_local_company);
		}
	}

	/** A server waits for its players, and a player for his server. */
	void WaitForOthers()
	{
		constexpr int BEGINNING = 30'000; // microseconds for a frame, as in play: the server soon loses its patience
		constexpr int JOINING = 10'000;   // who loads the map is slow, and nobody waits for him
		constexpr int NOTHING_NEW = 200;
		if (!_network_server) {
			const bool is_new = std::exchange(this->last_frame, GetFrame()) != GetFrame();
			this->frames.Tell(is_new);
			if (!is_new) usleep(NOTHING_NEW);
			return;
		}
		int pause = NetworkClientSocket::GetNumItems() == 0 ? JOINING : 0;
		for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
			if (client->status >= CLIENT_STATUS_PRE_ACTIVE) {
				this->frames.WaitFor(client);
			} else {
				pause = std::max(pause, client->status == CLIENT_STATUS_INACTIVE ? BEGINNING : JOINING);
			}
		}
		usleep(pause);
	}

	Frames frames;
	bool is_server = false;
	std::string line;
	std::optional<RandomManager> manager;
	uint32_t last_frame = 0;
	uint32_t awaited = 0; ///< the frame that somebody waits for
};

class FVideoDriver_Player : public VideoDriverFactory<FVideoDriver_Player> {
public:
	FVideoDriver_Player() : VideoDriverFactory("player", 0) {}
	const char *GetDescription() override { return "Somebody in a network game"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Player>(); }
} iFVideoDriver_Player;

} // namespace
