/**
 * The window with the saved games, and the list of files that it shows.
 */
#pragma once

#include <string>

#include "files/fios.h"
#include "gfx/gfx_type.h"

/** The name is the one to save under; empty: the usual one. */
void ShowSaveLoadDialog(SaveLoadDialogMode mode, const std::string &name = {});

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
