/**
 * Network games of real programs on the loopback, each process with a home of its own.
 *
 *     HaveOwnNetwork();
 *     GameProcess server({"-v", "player:server", "-g", "game.sav"});
 *     GameProcess player({"-v", "player", "-n", "127.0.0.1#255"});
 *     server.Await("active");
 *     player.Type("say hello");
 *     EXPECT_NE(server.Await("hello"), "");
 *
 * They show nothing, and wait for nobody but the slowest player: the server runs its next frame when he is near. What
 * is typed goes to the console, and all that it prints can be awaited. They understand some words more:
 *
 *     frame        prints "frame: " and in which one it is
 *     reach N      prints "reach: " and in which one it is, as soon as that is N or later, and no command waits
 *     skip_to N    counts its frames from N on, before anybody joins
 *     company      prints "company: " and which one it plays, as players count them
 *     state        prints "state: " and the hash of the game
 *     describe     writes the game as a text into state.txt of its home
 *     manage N     gives random commands from now on, as a RandomManager with this seed; 0 ends it
 *     stray        has other random numbers than the others from now on
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "support/paths.h"
#include "support/temp_directory.h"

/** From now on this process and those that it starts have a loopback of their own, where all ports are free. */
bool HaveOwnNetwork();

class GameProcess {
public:
	/** Starts the program with these options. `tests` is the test program of some build; its home begins as a copy. */
	explicit GameProcess(const std::vector<std::string> &options, const std::string &tests = TESTS,
		const std::string &home_to_copy = {});
	/** Ends it as the system would. */
	~GameProcess();
	GameProcess(const GameProcess &) = delete;
	GameProcess &operator=(const GameProcess &) = delete;

	void Type(const std::string &line);
	/** The next line with this text that it prints; empty when none comes for long, or it ends. */
	std::string Await(const std::string &text, std::chrono::seconds patience = std::chrono::seconds(180));
	/** Types a word, and returns what follows it and ": " in the answer; empty when none comes. */
	std::string Ask(const std::string &word);
	/** Sends it a signal: SIGSTOP, SIGCONT, SIGKILL. */
	void Signal(int signal);
	/** Waits for its end; its exit status, or minus the signal that has ended it. */
	int Wait();
	/** All that it has printed so far, for whoever looks into a failure. */
	const std::string &Output() const { return this->output; }

	const TempDirectory home;

private:
	/** Reads what is there, or waits for some milliseconds; false when nothing more can come. */
	bool Read(int wait);

	int pid = -1;
	int input = -1;
	int from_it = -1;
	std::string output;
	size_t seen = 0; ///< up to here it was awaited
};

/** Passes on a connection to a port: late, in pieces, or not at all. */
class Relay {
public:
	Relay(uint16_t from, uint16_t to, std::chrono::milliseconds delay, size_t piece = SIZE_MAX);
	~Relay();
	Relay(const Relay &) = delete;
	Relay &operator=(const Relay &) = delete;

	/** Passes nothing on from now on, and tells nobody. */
	void FallSilent();

private:
	int pid;
};
