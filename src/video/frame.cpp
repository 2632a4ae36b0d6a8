/** What the driver and the program tell each other between two frames. */
#include "video/frame.h"

bool _exit_game;
bool _fast_forward;
bool _dedicated_forks;
uint32_t _realtime_tick;
