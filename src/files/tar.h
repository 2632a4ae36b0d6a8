/**
 * Files in tar archives, which open as if they stood on disk.
 *
 * The archives of the search paths are read once for what they hold. Names in archives are compared in lower case; the
 * first archive that names a file keeps the name. Invariant: every indexed file lies wholly inside its archive.
 */
#pragma once

#include <map>
#include <optional>
#include <string>

#include "files/file_scanner.h"

struct TarFileListEntry {
	std::string tar_filename;
	size_t size = 0;
	size_t position = 0; ///< of the first byte in the archive
};

/** Archives by path, with the name of their first directory, or nothing. */
extern std::map<std::string, std::string> _tar_list;
/** Files by their name in the archive. */
extern std::map<std::string, TarFileListEntry> _tar_filelist;
/** Directories that stand for others; both names end with '/', or the other one is empty. */
extern std::map<std::string, std::string> _tar_linklist;

class TarScanner : public FileScanner {
public:
	/** Indexes all archives of the search paths and tells how many there are. */
	static int DoScan();

	/** Indexes one archive; false when it is known already or is none. */
	bool AddFile(const std::string &filename, size_t basepath_length = 0) override;
};

/** Takes an archive that has changed or gone out of the index; `TarScanner::AddFile` can index it again. */
void ForgetTar(const std::string &tarname);

/** Opens a file by its name in an archive; the handle stands at its first byte. */
FileHandle FioFOpenFileTar(const std::string &filename, size_t *size);

/** What an archive holds, by name, also when the game doesn't know it; nothing when it is damaged or none. */
std::optional<std::map<std::string, TarFileListEntry>> ListTar(const std::string &tarname);
/** Opens a file of an archive; the handle stands at its first byte. */
FileHandle OpenTarEntry(const TarFileListEntry &entry);

/** Puts an archive's files into a folder inside it. False when a name gets too long, or it can't be written. */
bool PutTarInFolder(const std::string &tarname, const std::string &folder);

/** Gives a file or directory in archives a second name. */
void FioTarAddLink(const std::string &src, const std::string &dest);

/** The first directory of an archive, or nothing. */
std::optional<std::string> FioTarFirstDir(const std::string &tarname);

/** Writes the files of an archive with a directory beside it. False when any of them could not be written. */
bool ExtractTar(const std::string &tarname);
