/** What a player may do against the rules. */
#pragma once

void ShowCheatWindow();
