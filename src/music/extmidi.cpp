/**
 * The music driver that has songs played by another program.
 *
 * The player gets the path of a song, plays it and ends. Invariant: at most one player runs, and nobody waits for it:
 * the next song begins when the frame after the player's end asks what is playing.
 */
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstring>
#include <filesystem>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/log.h"
#include "base/os.h"
#include "music/music_driver.h"

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr pid_t NOBODY = -1;
constexpr auto STOP_PATIENCE = 5s; ///< then the player is killed

class MusicDriver_ExtMidi : public MusicDriver {
public:
	const char *Start(const DriverParams &parm) override;
	void Stop() override;
	void PlaySong(const std::string &filename) override;
	void StopSong() override;
	bool IsSongPlaying() override;
	void SetVolume(uint8_t) override { DEBUG(driver, 1, "extmidi: set volume not implemented"); }
	const char *GetName() const override { return "extmidi"; }

private:
	void StartPlayer();
	void AskPlayerToEnd();
	void WatchPlayer();
	void GiveUp(const char *reason);

	std::string command;
	std::string song; ///< begins as soon as nobody plays; empty: none
	pid_t pid = NOBODY;
	bool ending = false;     ///< the player was asked to end
	Clock::time_point since; ///< when the player was started or, later, asked to end
	bool useless = false;    ///< the player doesn't play; songs are silent until somebody asks for another one
	bool complained = false;
};

const char *MusicDriver_ExtMidi::Start(const DriverParams &parm)
{
	const char *chosen = GetDriverParam(parm, "cmd");
	this->command = chosen != nullptr && *chosen != '\0' ? chosen : "timidity";
	return nullptr;
}

void MusicDriver_ExtMidi::Stop()
{
	constexpr int ATTEMPTS = 50, PAUSE = 10; // half a second, for nobody could kill it later
	this->StopSong();
	for (int i = 0; i < ATTEMPTS && this->pid != NOBODY; i++) {
		CSleep(PAUSE);
		this->WatchPlayer();
	}
	if (this->pid == NOBODY) return;
	kill(this->pid, SIGKILL);
	waitpid(this->pid, nullptr, 0);
	this->pid = NOBODY;
}

void MusicDriver_ExtMidi::PlaySong(const std::string &filename)
{
	this->StopSong();
	std::error_code error;
	this->song = std::filesystem::absolute(filename, error).string();
}

void MusicDriver_ExtMidi::StopSong()
{
	this->song.clear();
	this->useless = false;
	this->AskPlayerToEnd();
}

bool MusicDriver_ExtMidi::IsSongPlaying()
{
	this->WatchPlayer();
	if (this->pid == NOBODY && !this->song.empty()) this->StartPlayer();
	return this->useless || !this->song.empty() || (this->pid != NOBODY && !this->ending);
}

void MusicDriver_ExtMidi::StartPlayer()
{
	posix_spawn_file_actions_t files;
	posix_spawn_file_actions_init(&files);
	posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDWR, 0);
	posix_spawn_file_actions_adddup2(&files, STDIN_FILENO, STDOUT_FILENO);
	posix_spawn_file_actions_adddup2(&files, STDIN_FILENO, STDERR_FILENO);
	posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);

	char name[] = "extmidi";
	char *const arguments[] = {name, this->song.data(), nullptr};
	const int error = posix_spawnp(&this->pid, this->command.c_str(), &files, nullptr, arguments, environ);
	posix_spawn_file_actions_destroy(&files);

	this->song.clear();
	this->ending = false;
	this->since = Clock::now();
	if (error != 0) {
		this->pid = NOBODY;
		this->GiveUp(std::strerror(error));
	}
}

void MusicDriver_ExtMidi::AskPlayerToEnd()
{
	if (this->pid == NOBODY || this->ending) return;
	kill(this->pid, SIGTERM);
	this->ending = true;
	this->since = Clock::now();
}

void MusicDriver_ExtMidi::WatchPlayer()
{
	if (this->pid == NOBODY) return;
	const auto time = Clock::now() - this->since;
	int status = 0;
	if (waitpid(this->pid, &status, WNOHANG) == 0) {
		if (!this->ending || time < STOP_PATIENCE) return;
		DEBUG(driver, 0, "extmidi: gracefully stopping failed, trying the hard way");
		kill(this->pid, SIGKILL);
		this->since = Clock::now();
		return;
	}

	this->pid = NOBODY;
	if (this->ending) return;
	/* No song is that short: without a limit a player that can't play would be started in every frame. */
	if (time < (status == 0 ? 1s : 5s)) this->GiveUp("it ended at once");
}

void MusicDriver_ExtMidi::GiveUp(const char *reason)
{
	this->useless = true;
	if (this->complained) return;
	this->complained = true;
	DEBUG(driver, 0, "extmidi: there is no music, because '%s' doesn't play: %s", this->command.c_str(), reason);
}

class FMusicDriver_ExtMidi : public MusicDriverFactory<FMusicDriver_ExtMidi> {
public:
	FMusicDriver_ExtMidi() : MusicDriverFactory("extmidi", 3) {}
	const char *GetDescription() override { return "External MIDI Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<MusicDriver_ExtMidi>(); }
} iFMusicDriver_ExtMidi;

} // namespace
