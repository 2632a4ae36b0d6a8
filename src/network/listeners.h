/**
 * Where a server waits for players, and who is let in.
 */
#pragma once

#include "network/core/address.h"

extern SocketList _listensockets;

/** The addresses that the server's owner has named for it, or any; with this port. */
std::vector<NetworkAddress> GetBindAddresses(uint16_t port);
/** Listens at all of them; false when none works. */
bool NetworkListen();
void NetworkStopListening();
/** Lets in who waits there, or tells him why not. */
void NetworkAcceptClients(const Socket &listener);
