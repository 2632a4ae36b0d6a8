/** What runs in the processes of a network game: see support/network_game.h. */
#include <fcntl.h>
#include <poll.h>
#include <sys/mman.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "base/driver.h"
#include "base/log.h"
#include "base/random_func.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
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

/**
 * In which frame everybody is, as they tell in a file that they share: what they tell the server comes too seldom.
 * Invariant: the server gets no further ahead of a player than he can be late without being dropped.
 */
class Frames {
public:
	Frames()
	{
		const int file = open(std::getenv("QUARVEX_FRAMES"), O_RDWR);
		void *memory = mmap(nullptr, sizeof(*this->of_client), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
		if (memory == MAP_FAILED) usererror("there is no file for the players' frames");
		this->of_client = static_cast<std::array<std::atomic<uint32_t>, 256> *>(memory);
		close(file);
	}

	void Tell() { this->Of(_network_own_client_id) = _frame_counter; }
	void Forget()
	{
		for (std::atomic<uint32_t> &frame : *this->of_client) frame = 0;
	}

	/** Waits until a player is near, has gone, or has stopped. */
	void WaitFor(const NetworkClientSocket *client)
	{
		constexpr uint32_t NEAR = 30;
		constexpr int PATIENCE = 50'000; // tenths of a millisecond; on a busy machine, who is well can be this late
		const auto is_near = [&] { return this->Of(client->client_id) + NEAR >= _frame_counter; };
		const auto has_gone = [&] {
			pollfd state = {client->sock, POLLRDHUP, 0};
			return poll(&state, 1, 0) != 0;
		};
		uint32_t &stopped_in = this->stopped[client->client_id % 256];
		if (is_near() || this->Of(client->client_id) == stopped_in) return;
		for (int i = 0; i < PATIENCE && !is_near(); i++) {
			if (has_gone()) return;
			usleep(100);
		}
		if (!is_near()) stopped_in = this->Of(client->client_id);
	}

private:
	std::atomic<uint32_t> &Of(ClientID client) { return (*this->of_client)[client % 256]; }

	std::array<std::atomic<uint32_t>, 256> *of_client;
	std::array<uint32_t, 256> stopped = {}; ///< the frame in which somebody kept the server waiting too long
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
			UpdateWindows();
			if (_switch_mode == SWITCH_MENU && _switch_mode_errorstr != INVALID_STRING_ID) {
				std::printf("menu: %s\n", GetString(_switch_mode_errorstr).c_str());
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
			std::printf("frame: %u\n", _frame_counter);
		} else if (typed == "company") {
			std::printf("company: %d\n", _local_company + 1);
		} else if (typed == "state") {
			std::printf("state: %016" PRIx64 "\n", StateHash());
		} else if (typed == "stray") {
			Random();
		} else if (typed.starts_with("manage ")) {
			const int seed = std::atoi(typed.c_str() + 7);
			this->manager = seed == 0 ? std::nullopt : std::optional<RandomManager>(seed);
		} else {
			IConsoleCmdExec(typed);
		}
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
		constexpr int JOINING = 5000; // microseconds for a frame: who loads the map is slow, and nobody waits for him
		constexpr int NOTHING_NEW = 200;
		if (!_network_server) {
			this->frames.Tell();
			if (std::exchange(this->last_frame, _frame_counter) == _frame_counter) usleep(NOTHING_NEW);
			return;
		}
		bool is_joining = NetworkClientSocket::GetNumItems() == 0;
		for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
			is_joining |= client->status < CLIENT_STATUS_PRE_ACTIVE;
			if (client->status >= CLIENT_STATUS_PRE_ACTIVE) this->frames.WaitFor(client);
		}
		if (is_joining) usleep(JOINING);
	}

	Frames frames;
	bool is_server = false;
	std::string line;
	std::optional<RandomManager> manager;
	uint32_t last_frame = 0;
};

class FVideoDriver_Player : public VideoDriverFactory<FVideoDriver_Player> {
public:
	FVideoDriver_Player() : VideoDriverFactory("player", 0) {}
	const char *GetDescription() override { return "Somebody in a network game"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Player>(); }
} iFVideoDriver_Player;

} // namespace
