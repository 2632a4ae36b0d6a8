/** Printing the log of the game. */
#include "gui/console/gamelog_console.h"

#include "command/gamelog.h"
#include "gui/console/console_func.h"

void GamelogPrintConsole()
{
	GamelogPrint([](const std::string &line) { IConsolePrint(CC_WARNING, line); });
}
