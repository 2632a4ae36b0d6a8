#include "video/frame.h"

bool _exit_game;
bool _fast_forward;
uint32_t _realtime_tick;
