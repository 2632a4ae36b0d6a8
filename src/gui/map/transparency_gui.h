/** What the player wants to look through. */
#pragma once

void ShowTransparencyToolbar();
