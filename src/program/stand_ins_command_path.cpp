/**
 * Stand-ins for what a command meets on its way: towns that agree, no signals, and a player who is alone and sees
 * nothing.
 */
#include "command/outside.h"
#include "program/stand_in.h"
#include "rail/signal.h"
#include "town/town_func.h"

STAND_IN bool _networking = false;
STAND_IN bool _network_server = false;
STAND_IN void NetworkSend_Command(TileIndex, uint32_t, uint32_t, uint32_t, CommandCallback *, const char *, Owner) {}

STAND_IN void NetworkHandlePauseChange(PauseMode, PauseMode) {}

STAND_IN void SetTownRatingTestMode(bool) {}
STAND_IN void UpdateSignalsInBuffer() {}
STAND_IN void AddTrackToSignalBuffer(TileIndex, Track, Owner) {}
STAND_IN void AddSideToSignalBuffer(TileIndex, DiagDirection, Owner) {}
