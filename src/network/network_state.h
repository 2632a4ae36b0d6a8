/**
 * Where a network game stands.
 *
 * It runs in frames of one tick each. The server tells the others how far they may go, and every command is executed
 * in a frame that nobody has reached yet. Invariant: after the same frame, all have the same world.
 *
 * In packets the frames begin again at 0 after four years; here they never do.
 */
#pragma once

#include <cstdint>

extern uint64_t _frame_counter;     ///< frames that have run here since the server began its game
extern uint64_t _frame_counter_max; ///< the last one that anybody may run

/* For a player: what his server has told. */
extern uint64_t _frame_counter_server; ///< where it was
extern uint64_t _sync_frame;           ///< after this frame the worlds are compared; 0: no frame is told
extern uint32_t _sync_seed_1;          ///< the first state word of `_random` that this world must have then
extern bool _network_first_time;       ///< nothing was compared yet

/** What becomes of a connection after a packet. */
enum NetworkRecvStatus : uint8_t {
	NRS_OKAY,
	NRS_DESYNC, ///< this player's world is no longer the server's
	NRS_NEWGRF_MISMATCH,
	NRS_SAVEGAME, ///< the map can't be stored or loaded
	NRS_CONN_LOST,
	NRS_MALFORMED_PACKET,
	NRS_SERVER_ERROR, ///< the other side has ended it, or has told of an error
	NRS_SERVER_FULL,
	NRS_SERVER_BANNED,
	NRS_CLOSE_QUERY, ///< all that was asked is answered
};

/** This instance serves a game from now on, whose first frame is to come. */
void NetworkBeginServing();
/** The network game is over for this instance: it keeps nothing of it. */
void NetworkClose();
