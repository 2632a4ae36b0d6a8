/**
 * Stand-ins for the windows of companies: nothing opens.
 */
#include "command/clicked.h"
#include "gui/company/graph_gui.h"
#include "program/stand_in.h"

STAND_IN void ShowOperatingProfitGraph() {}
STAND_IN void ShowIncomeGraph() {}
STAND_IN void ShowDeliveredCargoGraph() {}
STAND_IN void ShowPerformanceHistoryGraph() {}
STAND_IN void ShowCompanyValueGraph() {}
STAND_IN void ShowCargoPaymentRates() {}
STAND_IN void ShowCompanyLeagueTable() {}
STAND_IN void ShowPerformanceRatingDetail() {}
