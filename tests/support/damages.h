/** Tests that damage files: which damages they try, and a process for each of them. */
#pragma once

#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

/** To try a single damage again, name its number in QUARVEX_FIRST_DAMAGE, with 1 in QUARVEX_DAMAGES. */
struct DamagesToTry {
	explicit DamagesToTry(int usual_count)
		: first(GetNumber("QUARVEX_FIRST_DAMAGE", 0)), count(GetNumber("QUARVEX_DAMAGES", usual_count))
	{
	}
	int End() const { return this->first + this->count; }

	int first;
	int count;

private:
	static int GetNumber(const char *variable, int otherwise)
	{
		const char *text = std::getenv(variable);
		return text != nullptr ? std::atoi(text) : otherwise;
	}
};

/**
 * Plays in a process of its own, so that all other damages are tried, too, when one ends it. Returns what `play` does,
 * or the negative number of the signal that ended it.
 */
template <class Play>
int PlayInOwnProcess(Play &&play)
{
	constexpr unsigned TOO_LONG = 600; // seconds
	const pid_t player = fork();
	if (player == 0) {
		alarm(TOO_LONG);
		_exit(play());
	}
	int status = 0;
	waitpid(player, &status, 0);
	return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}
