/**
 * The map on its way to those who join: one after the other gets the game as it is when his turn comes.
 */
#pragma once

struct NetworkClientSocket;

/** After each frame: it is the next one's turn when the last one has got all of the map, has gone, or is slow. */
void NetworkServeNextMap();
/**
 * Somebody has let the game be saved for himself, and has left before he played. That is work for the server, so the
 * next one waits ten times as long as it took.
 */
void NetworkDelayNextMap();
/** Whether all who wait for the map have to wait longer. */
bool IsNextMapDelayed();
/** All of that ends with the game. */
void NetworkForgetMaps();
/** Sends more of the map to him who gets it, as soon as he has taken what was sent. */
void NetworkSendMap(NetworkClientSocket *client);
/** Who takes the map gets on with joining, if he isn't so slow that the others wait for him in vain. */
void NetworkNoteTakenMap(NetworkClientSocket *client);
