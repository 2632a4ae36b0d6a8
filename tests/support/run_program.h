/**
 * Runs the game itself, as a player or a server's owner does.
 */
#pragma once

#include <sys/wait.h>

#include <cstdio>
#include <string>

#include "support/paths.h"

struct ProgramRun {
	int status = -1; ///< as the shell tells it: 128 and the signal when one ended it
	std::string output;
};

/** A program's or file's name as a word of the shell. */
inline std::string Quoted(const std::string &path)
{
	std::string word = "'";
	for (const char c : path) word += c == '\'' ? "'\\''" : std::string(1, c);
	return word + "'";
}

/** Runs a line of the shell in the folder of the test run. Standard error comes with the output. */
inline ProgramRun RunShell(const std::string &command)
{
	ProgramRun run;
	FILE *pipe = popen(("{ cd \"$HOME\" && " + command + "; } 2>&1").c_str(), "r");
	if (pipe == nullptr) return run;
	char buffer[4096];
	while (const size_t length = std::fread(buffer, 1, sizeof(buffer), pipe)) run.output.append(buffer, length);
	run.status = WEXITSTATUS(pclose(pipe));
	return run;
}

/** `arguments` is written as in a shell. The player's files lie in the folder of the test run. */
inline ProgramRun RunProgram(const std::string &arguments, const char *program = PROGRAM)
{
	return RunShell(Quoted(program) + " -c \"$HOME/quarvex.cfg\" " + arguments);
}

/** Without screen and sound, and nothing is written at the end. */
inline constexpr char HEADLESS[] = "-x -s null -m null ";
