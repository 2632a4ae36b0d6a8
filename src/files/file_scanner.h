/**
 * Looking through folders for files of a kind.
 */
#pragma once

#include <string>

#include "files/fileio.h"

class FileScanner {
public:
	virtual ~FileScanner() = default;

	/**
	 * Offers every file of a folder in all search paths, and with `tars` every file in archives. Counts those taken.
	 */
	int Scan(const char *extension, Subdirectory subdir, bool tars = true, bool recursive = true);

	/** The same for one directory. Without an extension every file is offered. */
	int Scan(const char *extension, const std::string &directory, bool recursive = true);

	/**
	 * Called for each file with its path. `basepath_length` is the length of the directory, or of the archive, that was
	 * looked through. True when the file is taken.
	 */
	virtual bool AddFile(const std::string &filename, size_t basepath_length) = 0;
};
