/** The window that tells what this program is. */
#pragma once

void ShowAboutWindow();
