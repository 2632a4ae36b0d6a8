/**
 * The log of the game on the console.
 */
#pragma once

void GamelogPrintConsole();
