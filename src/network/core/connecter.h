/**
 * Connections that are being made, while the game goes on.
 *
 *     class GameConnecter : public TCPConnecter {
 *         using TCPConnecter::TCPConnecter;
 *         void OnConnect(Socket socket) override { ... }
 *         void OnFailure() override { ... }
 *     };
 *     TCPConnecter::Start(std::make_unique<GameConnecter>(address));
 *
 * Invariant: each ends with one of the two calls, in a later frame, unless nobody wants it any more.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "network/core/lookup.h"

class TCPConnecter {
public:
	explicit TCPConnecter(NetworkAddress address) : address(std::move(address)) {}
	virtual ~TCPConnecter() = default;
	TCPConnecter(const TCPConnecter &) = delete;
	TCPConnecter &operator=(const TCPConnecter &) = delete;

	/** It begins after so many frames. */
	static void Start(std::unique_ptr<TCPConnecter> connecter, int delay = 0);
	/** Once per frame: tells those whose connection has come or failed. */
	static void CheckCallbacks();
	/** Nobody wants any of them. */
	static void KillAll();

	/** Whether it is decided; waits so many milliseconds for it. */
	bool IsFinished(int wait = 0);
	/** The connection, once it is finished; closed when nobody answers. */
	Socket TakeSocket() { return std::move(this->sock); }

protected:
	virtual void OnConnect(Socket) {}
	virtual void OnFailure() {}

	const NetworkAddress address;

private:
	/** Begins with the next of the addresses that takes it. */
	void TryNext();

	std::optional<NameLookup> lookup;   ///< while the address is looked up
	std::vector<NetworkAddress> to_try; ///< the next one is the last
	NetworkAddress tried;
	Socket sock;
	bool has_begun = false;
	int delay = 0; ///< frames until it begins
};
