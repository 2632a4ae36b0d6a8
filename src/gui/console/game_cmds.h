/**
 * The console's commands for the running game.
 */
#pragma once

#include "gui/console/console_internal.h"

IConsoleCmdProc ConExit;
IConsoleCmdProc ConPart;
IConsoleCmdProc ConNewGame;
IConsoleCmdProc ConRestart;
IConsoleCmdProc ConGetSeed;
IConsoleCmdProc ConGetDate;
IConsoleCmdProc ConResetEngines;
IConsoleCmdProc ConScrollToTile;
IConsoleCmdProc ConScreenShot;
