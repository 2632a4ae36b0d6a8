/**
 * The window with the saved games, and the list of files that it shows.
 */
#pragma once

#include "files/fios.h"
#include "gfx/gfx_type.h"

void ShowSaveLoadDialog(SaveLoadDialogMode mode);

/** `_fios_items` for somebody else than the window; afterwards that one lists its own files again. */
class BorrowedFileList {
public:
	explicit BorrowedFileList(SaveLoadDialogMode mode);
	~BorrowedFileList();
	BorrowedFileList(const BorrowedFileList &) = delete;
	BorrowedFileList &operator=(const BorrowedFileList &) = delete;
};

/** The colour in which lists show an entry; they are black. */
TextColour GetFiosColour(FiosType type);
