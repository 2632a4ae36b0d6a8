/**
 * The console's commands for computer players.
 */
#pragma once

#include "gui/console/console_internal.h"

IConsoleCmdProc ConListAI;
IConsoleCmdProc ConRescanAI;
IConsoleCmdProc ConStartAI;
IConsoleCmdProc ConStopAI;
IConsoleCmdProc ConReloadAI;
