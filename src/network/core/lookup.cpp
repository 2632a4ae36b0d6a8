/** Looking up names while the game goes on. */
#include "network/core/lookup.h"

#include <csignal>
#include <cstring>

#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/wait.h>

#include "base/os.h"

namespace {

/** An address on its way through the pipe, which never cuts so little in two. */
struct FoundAddress {
	socklen_t length;
	sockaddr_storage address;
};

/** All that the new process does. It is a copy of the game, and must not act as one whatever happens to it. */
[[noreturn]] void AskResolver(const NetworkAddress &address, int socktype, int answer)
{
	constexpr unsigned PATIENCE = 60; // seconds
	for (int signal = 1; signal < NSIG; signal++) std::signal(signal, SIG_DFL);
	alarm(PATIENCE);
	CloseOtherFiles(answer); // its doors would stay open, and players connected
	for (const NetworkAddress &found : address.Resolve(AF_UNSPEC, socktype, 0)) {
		FoundAddress told = {found.GetAddressLength(), {}};
		std::memcpy(&told.address, found.GetAddress(), told.length);
		if (write(answer, &told, sizeof(told)) < 0) break;
	}
	_exit(0);
}

} // namespace

NameLookup::NameLookup(const NetworkAddress &address, int socktype)
	: found(address.Resolve(AF_UNSPEC, socktype, AI_NUMERICHOST, false))
{
	if (!this->found.empty()) return;
	int ends[2];
	if (pipe2(ends, O_CLOEXEC) == 0) {
		this->answer = Socket(ends[0]);
		const Socket question(ends[1]);
		this->process = fork();
		if (this->process == 0) AskResolver(address, socktype, question.Get());
	}
	if (this->process == -1) this->found = address.Resolve(AF_UNSPEC, socktype, 0); // no room for it: the game waits
}

NameLookup::~NameLookup()
{
	if (this->process == -1) return;
	kill(this->process, SIGKILL);
	waitpid(this->process, nullptr, 0);
}

bool NameLookup::IsFinished(int wait)
{
	while (this->process != -1) {
		pollfd state = {this->answer.Get(), POLLIN, 0};
		if (poll(&state, 1, wait) <= 0) return false;
		FoundAddress told;
		if (read(this->answer.Get(), &told, sizeof(told)) == sizeof(told)) {
			this->found.emplace_back(reinterpret_cast<const sockaddr *>(&told.address), told.length);
		} else {
			waitpid(this->process, nullptr, 0);
			this->process = -1;
		}
	}
	return true;
}
