/**
 * The way into the program.
 */
#include <csignal>
#include <ctime>

#include <fcntl.h>
#include <unistd.h>

#include "base/random_func.h"
#include "program/crashlog.h"
#include "program/quarvex.h"

/** Whoever starts the program may have closed them, and then the next files would be read and written in their place.
 */
static void OpenStandardStreams()
{
	int file = STDIN_FILENO;
	while (file >= 0 && file <= STDERR_FILENO) file = open("/dev/null", O_RDWR);
	close(file);
}

int main(int argc, char **argv)
{
	OpenStandardStreams();
	CrashLog::InitialiseCrashLog();
	SetRandomSeed(static_cast<uint32_t>(std::time(nullptr)));
	std::signal(SIGPIPE, SIG_IGN); // a player who leaves is no reason to end
	return kzo_main(argc, argv);
}
