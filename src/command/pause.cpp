/** Whether the game stands still. */
#include "command/pause.h"

PauseMode _pause_mode;
