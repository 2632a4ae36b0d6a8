/** Connections that are being made, while the game goes on. */
#include "network/core/connecter.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include <poll.h>

#include "base/log.h"

// Owns the started connecters and moves them on whenever CheckCallbacks runs. A connecter has its
// address looked up, then tries what was found one at a time until one connects or none is left.
// Whether `sock` is open at the end decides between OnConnect and OnFailure.
static std::vector<std::unique_ptr<TCPConnecter>> _tcp_connecters;

void TCPConnecter::Start(std::unique_ptr<TCPConnecter> connecter, int delay)
{
	connecter->delay = delay;
	_tcp_connecters.push_back(std::move(connecter));
}

void TCPConnecter::KillAll() { _tcp_connecters.clear(); }

void TCPConnecter::CheckCallbacks()
{
	for (size_t i = 0; i < _tcp_connecters.size();) {
		TCPConnecter &next = *_tcp_connecters[i];
		// With a delay of 2, two calls only count down, and the third begins the lookup.
		if (next.delay > 0 ? next.delay-- > 0 : !next.IsFinished()) {
			i++;
			continue;
		}
		/* It may start others, or kill all. */
		std::swap(_tcp_connecters[i], _tcp_connecters.back());
		// It leaves the list before its callback, so KillAll called from there can't destroy it.
		// The one swapped into its place is looked at next, as i stays.
		const std::unique_ptr<TCPConnecter> connecter = std::move(_tcp_connecters.back());
		_tcp_connecters.pop_back();
		if (connecter->sock.IsOpen()) {
			connecter->OnConnect(connecter->TakeSocket());
		} else {
			connecter->OnFailure();
		}
	}
}

void TCPConnecter::TryNext()
{
	this->sock = Socket();
	while (!this->sock.IsOpen() && !this->to_try.empty()) {
		this->tried = this->to_try.back();
		this->to_try.pop_back();
		DEBUG(net, 1, "Connecting to %s", this->tried.GetAddressAsString().c_str());
		this->sock = this->tried.Connect();
	}
}

bool TCPConnecter::IsFinished(int wait)
{
	if (!this->has_begun) {
		this->has_begun = true;
		this->lookup.emplace(this->address, SOCK_STREAM);
	}
	if (this->lookup.has_value()) {
		if (!this->lookup->IsFinished(wait)) return false;
		this->to_try = std::move(this->lookup->found);
		this->lookup.reset();
		// TryNext takes from the back, so the resolver's first choice has to stand there.
		std::ranges::reverse(this->to_try);
		this->TryNext();
	}

	while (this->sock.IsOpen()) {
		pollfd state = {this->sock.Get(), POLLOUT, 0};
		// A refused connection ends the poll too; only SO_ERROR tells it from a made one.
		if (poll(&state, 1, wait) <= 0) return false;
		int fault = 0;
		socklen_t length = sizeof(fault);
		getsockopt(this->sock.Get(), SOL_SOCKET, SO_ERROR, &fault, &length);
		if (fault == 0) {
			DEBUG(net, 1, "[tcp] connected to %s", this->tried.GetAddressAsString().c_str());
			return true;
		}
		DEBUG(net, 1, "[tcp] could not connect to %s: %s", this->tried.GetAddressAsString().c_str(), strerror(fault));
		this->TryNext();
	}
	return true;
}
