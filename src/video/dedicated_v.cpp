/**
 * The video driver of servers: nobody sees the picture, and commands are typed at the terminal.
 */
#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include <sys/select.h>
#include <unistd.h>

#include "base/log.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/screen.h"

namespace {

constexpr size_t MAX_LINE_LENGTH = 1023;

// Counts on a steady clock, so setting the system's time does no harm. The 32 bits start again
// from 0 after about 49.7 days, which MainLoop has to allow for.
uint32_t GetTime()
{
	using namespace std::chrono;
	return static_cast<uint32_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

class VideoDriver_Dedicated : public VideoDriver {
public:
	const char *Start(const DriverParams &) override
	{
		Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
		_screen.width = _screen.pitch = _cur_resolution.width;
		_screen.height = _cur_resolution.height;
		// The product is made in size_t, so that a large screen doesn't overflow an int: 640 by
		// 480 at 32 bits takes 1228800 bytes. A depth of 0 needs no memory and leaves `dst` null.
		this->_dedicated_video_mem.resize(
			static_cast<size_t>(_screen.width) * _screen.height * blitter->GetScreenDepth() / 8);
		_screen.dst = this->_dedicated_video_mem.empty() ? nullptr : this->_dedicated_video_mem.data();
		ScreenSizeChanged();
		blitter->PostResize();

		DEBUG(driver, 1, "Loading dedicated server");
		return nullptr;
	}

	void Stop() override
	{
		// Cleared first, so that the screen never points to memory that has been given up.
		_screen.dst = nullptr;
		this->_dedicated_video_mem.clear();
	}

	void MakeDirty(int, int, int, int) override {}
	bool ChangeResolution(int, int) override { return false; }
	bool ToggleFullscreen(bool) override { return false; }
	const char *GetName() const override { return "dedicated"; }

	void MainLoop() override
	{
		// Comes before the start of the server, so that a signal during a long load is noted and
		// handled in the first pass below.
		CatchEndSignals();

		if (!StartDedicatedServer()) {
			DEBUG(net, 0, "Dedicated server could not be started, aborting");
			return;
		}

		uint32_t last_pass = GetTime();
		uint32_t next_frame = last_pass + MILLISECONDS_PER_FRAME;
		while (!_exit_game) {
			if (IsEndSignalled()) {
				HandleEndSignal();
				return;
			}
			InteractiveRandom();
			if (!_dedicated_forks) this->DedicatedHandleKeyInput();

			const uint32_t now = GetTime();
			// Unsigned subtraction stays right when the clock starts again: from 4294967290 to 4
			// is 10.
			_realtime_tick += now - last_pass;
			// The second test catches the clock's new start, after which `now` could stay below
			// `next_frame` for weeks.
			if (now >= next_frame || now < last_pass) {
				// Counted from now, so late frames are not made up for: one due at 60 that runs at
				// 95 puts the next at 125.
				next_frame = now + MILLISECONDS_PER_FRAME;
				GameLoop();
				UpdateWindows();
			}
			last_pass = now;
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
	}

private:
	/** Runs the lines that have been typed, without waiting for any. */
	void DedicatedHandleKeyInput()
	{
		// At the end of input select would report it as readable in each pass, with nothing to
		// read.
		if (this->input_ended) return;
		fd_set readable;
		FD_ZERO(&readable);
		FD_SET(STDIN_FILENO, &readable);
		timeval no_time = {0, 1};
		if (select(STDIN_FILENO + 1, &readable, nullptr, nullptr, &no_time) <= 0) return;

		char buffer[MAX_LINE_LENGTH];
		const ssize_t count = read(STDIN_FILENO, buffer, sizeof(buffer));
		// 0 is the end of input and -1 an error; after either, nothing more is read.
		this->input_ended = count <= 0;
		// One read may bring several lines or part of one. Lines after a command that ends the
		// program are dropped.
		for (ssize_t i = 0; i < count && !_exit_game; i++) {
			if (buffer[i] != '\n') this->input_line += buffer[i];
			// A line that is too long runs in pieces: 1030 characters become 1023 and then 7.
			if (buffer[i] == '\n' || this->input_line.size() == MAX_LINE_LENGTH) this->RunTypedLine();
		}
		if (this->input_ended && !this->input_line.empty()) this->RunTypedLine(); // the last one may lack its end
	}

	void RunTypedLine()
	{
		// Without a '\r', find gives npos and the whole line is taken.
		const std::string line = this->input_line.substr(0, this->input_line.find('\r'));
		this->input_line.clear();
		HandleServerInput(str_validate(line).c_str());
	}

	std::vector<uint8_t> _dedicated_video_mem;
	std::string input_line; ///< typed so far
	bool input_ended = false;
};

class FVideoDriver_Dedicated : public VideoDriverFactory<FVideoDriver_Dedicated> {
public:
	FVideoDriver_Dedicated() : VideoDriverFactory("dedicated", 0) {}
	const char *GetDescription() override { return "Dedicated Video Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Dedicated>(); }
} iFVideoDriver_Dedicated;

} // namespace
