/**
 * Files in tar archives, which open as if they stood on disk.
 *
 * The archives of the search paths are read once for what they hold. On a path an archive counts as a folder:
 * `/games/data/ships.tar/set/ferries.grf`. A file also opens by its name in the archive alone; when several archives
 * have that name, in the first of them. Names in archives are compared in lower case. Invariant: every indexed file
 * lies wholly inside its archive, and no name leads out of it.
 */
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "files/file_scanner.h"

struct TarFileListEntry {
	std::string tar_filename;
	size_t size = 0;
	size_t position = 0; ///< of the first byte in the archive
};

/** A directory that stands for another one of its archive. */
struct TarLink {
	std::string tar_filename;
	std::string dest; ///< with a '/' at its end; empty: all of the archive
};

/** Files by their name in the archive; those of the same name as their archives were indexed. */
using TarFileList = std::multimap<std::string, TarFileListEntry>;
extern TarFileList _tar_filelist;

struct TarListEntry {
	std::string first_dir; ///< with a '/' at its end; empty when it has none
	std::vector<TarFileList::const_iterator> files;
};
/** Archives by path. */
extern std::map<std::string, TarListEntry> _tar_list;

/** Links by name, like the files; their names end with '/'. */
extern std::multimap<std::string, TarLink> _tar_linklist;

class TarScanner : public FileScanner {
public:
	/** Indexes all archives of the search paths and tells how many there are. */
	static int DoScan();

	/** Indexes one archive; false when it is known already or is none. */
	bool AddFile(const std::string &filename, size_t basepath_length = 0) override;
};

/** Takes an archive that has changed or gone out of the index; `TarScanner::AddFile` can index it again. */
void ForgetTar(const std::string &tarname);

/** A file by its path, also one below a folder of the search paths, or by its name in an archive; null without it. */
const TarFileListEntry *FindTarFile(const std::string &filename, Subdirectory subdir);

/** Whether more than one archive has a file of this name. */
bool IsInSeveralTars(const std::string &name);

/** What an archive holds, by name, also when the game doesn't know it; nothing when it is damaged or none. */
std::optional<std::map<std::string, TarFileListEntry>> ListTar(const std::string &tarname);
/** Opens a file of an archive; the handle stands at its first byte, and `size` receives the file's length. */
FileHandle FioFOpenFileTar(const TarFileListEntry &entry, size_t *size = nullptr);

/** The first directory of an archive, or nothing. */
std::optional<std::string> FioTarFirstDir(const std::string &tarname);
/** The names of all files in an archive. */
std::vector<std::string> FioTarFileNames(const std::string &tarname);

/** Writes the files of an archive beside it. False when any of them could not be written. */
bool ExtractTar(const std::string &tarname);
