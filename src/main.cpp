/**
 * The way into the program.
 */
#include <csignal>
#include <ctime>

#include "base/random_func.h"
#include "program/crashlog.h"
#include "program/quarvex.h"

int main(int argc, char **argv)
{
	CrashLog::InitialiseCrashLog();
	SetRandomSeed(static_cast<uint32_t>(std::time(nullptr)));
	std::signal(SIGPIPE, SIG_IGN); // a player who leaves is no reason to end
	return kzo_main(argc, argv);
}
