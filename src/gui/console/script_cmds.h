/**
 * The console's commands for scripts and for its log.
 */
#pragma once

#include "gui/console/console_internal.h"

IConsoleCmdProc ConExec;
IConsoleCmdProc ConReturn;
IConsoleCmdProc ConScript;
