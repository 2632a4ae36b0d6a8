/**
 * Where a server waits for players, and who is let in.
 */
#pragma once

#include "network/core/address.h"

extern SocketList _listensockets;

/** Listens at all addresses that the server's owner has named, or at any; false when none of them works. */
bool NetworkListen();
void NetworkStopListening();
/** Lets in all who wait there, or tells them why not. */
void NetworkAcceptClients(const Socket &listener);
