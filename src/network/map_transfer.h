/**
 * The map on its way to those who join: one after the other gets the game as it is when his turn comes.
 */
#pragma once

struct NetworkClientSocket;

/** He waits for the map, and gets it at once when nobody else does. */
void NetworkWaitForMap(NetworkClientSocket *client);
/** It is the next one's turn when the last one has got all of it, or has gone. */
void NetworkServeNextMap();
/** Sends more of the map to him who gets it, as soon as he has taken what was sent. */
void NetworkSendMap(NetworkClientSocket *client);
