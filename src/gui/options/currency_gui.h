/** The player's own currency. */
#pragma once

struct Window;

/** Closes with the window that opened it. */
void ShowCustomCurrencyWindow(Window *parent);
