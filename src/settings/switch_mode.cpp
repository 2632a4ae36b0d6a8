/** The request that waits. */
#include "settings/switch_mode.h"

SwitchMode _switch_mode = SWITCH_NONE;
StringID _switch_mode_errorstr = INVALID_STRING_ID;
bool _switch_mode_to_servers;
bool _do_autosave;
