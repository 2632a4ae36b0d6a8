/**
 * SDL, which the screen and the sound share.
 */
#pragma once

#include <cstdint>

/** Starts SDL, or further parts of it. Null when that worked, else the reason. Every call needs its SdlClose. */
const char *SdlOpen(uint32_t flags);
/** Why SDL failed; unlike its own text it stays when SDL is closed. */
const char *SdlReason();
void SdlClose(uint32_t flags);
