/** The windows of signs. */
#pragma once

struct Sign;

/** Lets the player change a sign. */
void ShowRenameSignWindow(const Sign *sign);
