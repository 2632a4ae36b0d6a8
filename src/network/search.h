/**
 * What is said over UDP, where nobody needs a connection: players look for servers, and servers answer.
 */
#pragma once

class NetworkAddress;

/** Asks a server for its game; its answer goes into the list of servers. */
void NetworkUDPAskServer(const NetworkAddress &address);
