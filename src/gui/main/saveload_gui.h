/**
 * The window with the saved games, and the list of files that it shows.
 */
#pragma once

#include "files/fios.h"
#include "gfx/gfx_type.h"

extern SaveLoadDialogMode _saveload_mode; ///< what the list of files is for

void ShowSaveLoadDialog(SaveLoadDialogMode mode);

/** Lists the files for `_saveload_mode`. */
void BuildFileList();
/** The colour in which lists show an entry; they are black. */
TextColour GetFiosColour(FiosType type);
