/**
 * Stand-ins for the window that starts a server.
 */
#include "program/stand_in.h"
#include "text/names.h"

STAND_IN void SortNetworkLanguages() {}
