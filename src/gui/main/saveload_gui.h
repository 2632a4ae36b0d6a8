/**
 * The window with the saved games.
 */
#pragma once

#include "files/fios.h"

extern SaveLoadDialogMode _saveload_mode; ///< of the window that was opened last

void ShowSaveLoadDialog(SaveLoadDialogMode mode);
