/** The windows of signs. */
#pragma once

struct Sign;

void ShowSignList();
/** Lets the player change a sign. */
void ShowRenameSignWindow(const Sign *sign);
