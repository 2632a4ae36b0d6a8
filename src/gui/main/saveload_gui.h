/**
 * The window with the saved games, and the list of files that it shows.
 */
#pragma once

#include "files/fios.h"
#include "gfx/gfx_type.h"

extern SaveLoadDialogMode _saveload_mode; ///< what the list of files is for

void ShowSaveLoadDialog(SaveLoadDialogMode mode);

/** `_fios_items` for somebody else than the window; afterwards that one gets its own files back. */
class BorrowedFileList {
public:
	explicit BorrowedFileList(SaveLoadDialogMode mode);
	~BorrowedFileList();
	BorrowedFileList(const BorrowedFileList &) = delete;
	BorrowedFileList &operator=(const BorrowedFileList &) = delete;

	SaveLoadDialogMode mode_afterwards;
};

/** The colour in which lists show an entry; they are black. */
TextColour GetFiosColour(FiosType type);
