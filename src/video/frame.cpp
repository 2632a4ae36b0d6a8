/** What the driver and the program tell each other between two frames. */
#include "video/frame.h"

#include <csignal>
#include <initializer_list>

bool _exit_game;
bool _fast_forward;
bool _dedicated_forks;
uint32_t _realtime_tick;

static volatile std::sig_atomic_t _end_signalled = 0;

void CatchEndSignals()
{
	const auto note = [](int) { _end_signalled = 1; };
	for (const int signal : {SIGTERM, SIGINT, SIGQUIT}) std::signal(signal, note);

	const bool outlives_terminal = std::signal(SIGHUP, note) == SIG_IGN;
	if (outlives_terminal) std::signal(SIGHUP, SIG_IGN);
}

bool IsEndSignalled() { return _end_signalled != 0; }
