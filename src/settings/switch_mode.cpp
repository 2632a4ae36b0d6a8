/** The request that waits. */
#include "settings/switch_mode.h"

#include <utility>

// Keeps one request in place, so a reference to it shows later ones.
static GameSwitch _requested;
bool _do_autosave;

void RequestSwitch(GameSwitch wanted) { _requested = std::move(wanted); }
const GameSwitch &RequestedSwitch() { return _requested; }
