/*
 * Runs programs as child processes, talks with them through pipes, and can put a relay process
 * between two of them. HaveOwnNetwork has to come before the first of them, because children
 * inherit the network of their parent. What a child prints is collected only while somebody waits
 * in Await or Wait; Await then goes through it line by line, and `seen` marks how far it has come.
 * A Relay shares no memory with the test after its fork, so signals steer it.
 */
#include "support/network_game.h"

#include <fcntl.h>
#include <net/if.h>
#include <netinet/in.h>
#include <poll.h>
#include <sched.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdint>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <fstream>

bool HaveOwnNetwork()
{
	// Runs once in a process; later calls get the same answer.
	static const bool has_own = [] {
		/* The administrator stays one, who can become anybody in the tests that follow. */
		if (unshare(CLONE_NEWNET) != 0) {
			// Both ids are asked beforehand: in a new user namespace they read as overflow ids
			// until the maps are written.
			const std::string user = std::to_string(getuid());
			const std::string group = std::to_string(getgid());
			if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) return false;
			// Without privileges the kernel accepts a gid_map only after this.
			std::ofstream("/proc/self/setgroups") << "deny";
			std::ofstream("/proc/self/uid_map") << user + " " + user + " 1";
			std::ofstream("/proc/self/gid_map") << group + " " + group + " 1";
		}

		// In a new network namespace the loopback is down at first.
		ifreq loopback = {};
		std::ranges::copy(std::string("lo"), loopback.ifr_name);
		loopback.ifr_flags = IFF_UP;
		const int sock = socket(AF_INET, SOCK_DGRAM, 0);
		const bool is_up = ioctl(sock, SIOCSIFFLAGS, &loopback) == 0;
		close(sock);
		return is_up;
	}();
	return has_own;
}

/* Processes. */

/** Where all processes of a test tell their frames. */
static void ShareFrames()
{
	const std::filesystem::path file = std::filesystem::temp_directory_path() / "frames";
	// 2048 zero bytes, written only when there is no such file yet.
	if (!std::filesystem::exists(file)) std::ofstream(file) << std::string(256 * 2 * sizeof(uint32_t), '\0');
	setenv("QUARVEX_FRAMES", file.c_str(), 1);
}

GameProcess::GameProcess(
	const std::vector<std::string> &options, const std::string &tests, const std::string &home_to_copy)
{
	ShareFrames();
	if (!home_to_copy.empty()) {
		std::filesystem::copy(home_to_copy, this->home.path, std::filesystem::copy_options::recursive);
	}
	int to_it[2];
	int from_it[2];
	// No other child may inherit these ends, or Read would not notice that this one has closed its
	// output. The copies that dup2 makes below lack the flag and so last through execvp.
	if (pipe2(to_it, O_CLOEXEC) != 0 || pipe2(from_it, O_CLOEXEC) != 0) return;

	std::vector<std::string> words = {
		tests, "play", "-x", "-s", "null", "-m", "null", "-b", "null", "-c", this->home.path + "quarvex.cfg"};
	words.insert(words.end(), options.begin(), options.end());
	std::vector<char *> arguments;
	for (std::string &word : words) arguments.push_back(word.data());
	arguments.push_back(nullptr);

	this->pid = fork();
	if (this->pid == 0) {
		prctl(PR_SET_PDEATHSIG, SIGKILL);
		dup2(to_it[0], STDIN_FILENO);
		dup2(from_it[1], STDOUT_FILENO);
		dup2(from_it[1], STDERR_FILENO);
		setenv("HOME", this->home.path.c_str(), 1);
		execvp(arguments[0], arguments.data());
		_exit(127);
	}
	close(to_it[0]);
	// If the parent kept this end open itself, the output would never come to an end.
	close(from_it[1]);
	this->input = to_it[1];
	this->from_it = from_it[0];
}

GameProcess::~GameProcess()
{
	// SIGKILL also ends a process that SIGSTOP has halted, so that Wait can't hang on it.
	this->Signal(SIGKILL);
	this->Wait();
	close(this->input);
	close(this->from_it);
}

void GameProcess::Type(const std::string &line)
{
	const std::string typed = line + "\n";
	if (write(this->input, typed.data(), typed.size()) < 0) this->output += "(it doesn't listen any more)\n";
}

bool GameProcess::Read(int wait)
{
	pollfd state = {this->from_it, POLLIN, 0};
	// Time that runs out is no end, so the answer is true; only a closed pipe or a failed read
	// gives false. A wait of -1 has no limit.
	if (poll(&state, 1, wait) <= 0) return true;
	std::array<char, 4096> buffer;
	const ssize_t count = read(this->from_it, buffer.data(), buffer.size());
	if (count > 0) this->output.append(buffer.data(), count);
	return count > 0;
}

std::string GameProcess::Await(const std::string &text, std::chrono::seconds patience)
{
	const auto end = std::chrono::steady_clock::now() + patience;
	for (bool goes_on = true;;) {
		// Lines passed over are gone for later calls, so texts must be awaited in the order in
		// which they are printed. Of "one\ntw" only "one" is looked at; "tw" stays until its line
		// is complete.
		for (size_t line_end; (line_end = this->output.find('\n', this->seen)) != std::string::npos;) {
			const std::string line = this->output.substr(this->seen, line_end - this->seen);
			this->seen = line_end + 1;
			if (line.find(text) != std::string::npos) return line;
		}
		if (!goes_on || std::chrono::steady_clock::now() > end) return "";
		goes_on = this->Read(100);
	}
}

std::string GameProcess::Ask(const std::string &word)
{
	this->Type(word);
	// For "reach 500" this waits for "reach: ", without the number.
	const std::string line = this->Await(word.substr(0, word.find(' ')) + ": ");
	return line.empty() ? "" : line.substr(line.find(": ") + 2);
}

void GameProcess::Signal(int signal)
{
	// With a pid of -1, kill would reach all processes that the user may signal.
	if (this->pid > 0) kill(this->pid, signal);
}

int GameProcess::Wait()
{
	if (this->pid <= 0) return 0;
	// The output is read to its end before waitpid, since a child that writes into a full pipe
	// would block and never exit.
	while (this->Read(-1)) {}
	int status = 0;
	waitpid(this->pid, &status, 0);
	this->pid = -1;
	// An exit status of 3 gives 3, and an end by SIGKILL gives -9.
	return WIFSIGNALED(status) ? -WTERMSIG(status) : WEXITSTATUS(status);
}

/* The relay: a process of its own, so that it works while the test waits. */

namespace {

using Clock = std::chrono::steady_clock;

volatile sig_atomic_t _is_silent;

/** One direction of a connection. */
class Line {
public:
	Line(int from, int to, std::chrono::milliseconds delay, size_t piece)
		: from(from), to(to), delay(delay), piece(piece)
	{
	}

	/** False when one of the ends has closed. */
	bool PassOn()
	{
		// Nothing is read, sent or closed while silent, so both ends still see an open connection.
		if (_is_silent) return true;
		std::array<char, 65536> buffer;
		const ssize_t count = recv(this->from, buffer.data(), buffer.size(), MSG_DONTWAIT);
		if (count == 0 || (count < 0 && errno != EAGAIN)) this->has_ended = true;
		// 10 bytes in pieces of 4 become 4, 4 and 2. A piece must be at least 1, or this would not
		// get on.
		for (ssize_t at = 0; at < count;) {
			const size_t length = std::min(this->piece, static_cast<size_t>(count - at));
			this->waiting.push_back({Clock::now() + this->delay, {buffer.data() + at, length}});
			at += length;
		}
		while (!this->waiting.empty() && this->waiting.front().due <= Clock::now()) {
			std::string &bytes = this->waiting.front().bytes;
			const ssize_t sent = send(this->to, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
			if (sent < 0) return errno == EAGAIN;
			// What the socket didn't take stays in front, which keeps the bytes in order.
			bytes.erase(0, sent);
			if (!bytes.empty()) break;
			this->waiting.pop_front();
		}
		return !this->has_ended || !this->waiting.empty();
	}

private:
	struct Late {
		Clock::time_point due;
		std::string bytes;
	};

	const int from;
	const int to;
	const std::chrono::milliseconds delay;
	const size_t piece;
	std::deque<Late> waiting;
	bool has_ended = false;
};

sockaddr_in Loopback(uint16_t port)
{
	sockaddr_in address = {};
	address.sin_family = AF_INET;
	address.sin_port = htons(port);
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	return address;
}

[[noreturn]] void PassOn(int listener, uint16_t port, std::chrono::milliseconds delay, size_t piece)
{
	signal(SIGUSR1, [](int) { _is_silent = 1; });
	// One connection is served, and somebody must listen at `port` by the time it comes.
	const int here = accept(listener, nullptr, nullptr);
	const int there = socket(AF_INET, SOCK_STREAM, 0);
	const sockaddr_in address = Loopback(port);
	if (connect(there, reinterpret_cast<const sockaddr *>(&address), sizeof(address)) != 0) _exit(1);
	Line up(here, there, delay, piece);
	Line down(there, here, delay, piece);
	while (up.PassOn() && down.PassOn()) usleep(1000);
	_exit(0);
}

} // namespace

Relay::Relay(uint16_t from, uint16_t to, std::chrono::milliseconds delay, size_t piece)
{
	const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
	const sockaddr_in address = Loopback(from);
	const int on = 1;
	setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
	bind(listener, reinterpret_cast<const sockaddr *>(&address), sizeof(address));
	listen(listener, 1);
	// Listening has begun before the fork, so a client can connect as soon as the constructor is
	// done.
	this->pid = fork();
	if (this->pid == 0) {
		prctl(PR_SET_PDEATHSIG, SIGKILL);
		PassOn(listener, to, delay, piece);
	}
	close(listener);
}

Relay::~Relay()
{
	kill(this->pid, SIGKILL);
	waitpid(this->pid, nullptr, 0);
}

void Relay::FallSilent() { kill(this->pid, SIGUSR1); }
