/**
 * Runs a script file and shows what it prints: run_script FILE [INSTRUCTIONS IN A SLICE]
 *
 * For writing the programs of the tests, and for measuring the engine without the game around it.
 */
#include <cstdarg>
#include <cstdlib>
#include <iostream>

#include "base/log.h"
#include "script/script_host.h"

/** All that the engine needs of the game. */
void error(const char *format, ...)
{
	va_list arguments;
	va_start(arguments, format);
	std::vfprintf(stderr, format, arguments);
	va_end(arguments);
	std::abort();
}

int main(int argc, char *argv[])
{
	if (argc < 2) {
		std::cerr << "usage: run_script FILE [INSTRUCTIONS IN A SLICE]\n";
		return 2;
	}
	ScriptHost host;
	const bool succeeded = host.RunScript(ReadFile(argv[1]), argc > 2 ? std::atoi(argv[2]) : -1);
	std::cout << host.printed;
	return succeeded ? 0 : 1;
}
