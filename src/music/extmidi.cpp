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
#include <sys/wait.h>
#include <unistd.h>

#include "base/log.h"
#include "base/os.h"
#include "music/music_driver.h"

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr pid_t NOBODY = -1;
constexpr int NOT_STARTED = 127;   ///< how a process ends that could not become the player, as shells do it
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
	void DoPlay();
	void DoStop();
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
	this->DoStop();
}

bool MusicDriver_ExtMidi::IsSongPlaying()
{
	this->WatchPlayer();
	if (this->pid == NOBODY && !this->song.empty()) this->DoPlay();
	return this->useless || !this->song.empty() || (this->pid != NOBODY && !this->ending);
}

/** What the new process does until it is the player. The game's other threads are gone there, maybe with locks held. */
[[noreturn]] void BecomePlayer(const char *command, const char *song)
{
	const int nothing = open("/dev/null", O_RDWR);
	for (int fd = STDIN_FILENO; fd <= STDERR_FILENO; fd++) dup2(nothing, fd);
	CloseOtherFiles();
	execlp(command, "extmidi", song, nullptr);
	_exit(NOT_STARTED);
}

void MusicDriver_ExtMidi::DoPlay()
{
	this->pid = fork();
	if (this->pid == 0) BecomePlayer(this->command.c_str(), this->song.c_str());

	if (this->pid == NOBODY) this->GiveUp(std::strerror(errno));
	this->song.clear();
	this->ending = false;
	this->since = Clock::now();
}

void MusicDriver_ExtMidi::DoStop()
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
		if (!this->ending) return;
		if (time < STOP_PATIENCE) {
			kill(this->pid, SIGTERM); // the first one may have come before it was the player
			return;
		}
		DEBUG(driver, 0, "extmidi: gracefully stopping failed, trying the hard way");
		kill(this->pid, SIGKILL);
		this->since = Clock::now();
		return;
	}

	this->pid = NOBODY;
	if (this->ending) return;
	/* No song is that short: without a limit a player that can't play would be started in every frame. */
	if (time >= (status == 0 ? 1s : 5s)) return;
	const bool not_started = WIFEXITED(status) && WEXITSTATUS(status) == NOT_STARTED;
	this->GiveUp(not_started ? "it could not be started" : "it ended at once");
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
