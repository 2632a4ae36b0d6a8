/**
 * Stand-ins for the windows of companies: nothing opens.
 */
#include "gui/company/graph_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowCompanyLeagueTable() {}
STAND_IN void ShowPerformanceRatingDetail() {}
