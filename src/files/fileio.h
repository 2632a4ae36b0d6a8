/**
 * Where the program's files are.
 *
 * A file is asked for by its name and the kind of folder it belongs to. It is looked for in every search path in turn,
 * then inside the known tar archives. Games are saved into the first folder for them that can be written to; all else
 * that the program writes goes to the personal directory, which is a search path too.
 */
#pragma once

#include <array>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/** Directories in which files are looked for, in this order. */
enum Searchpath : uint8_t {
	SP_WORKING_DIR,
	SP_PERSONAL_DIR, ///< only when the personal directory is none of the others
	SP_SHARED_DIR,   ///< not used
	SP_BINARY_DIR,
	SP_INSTALLATION_DIR,
	SP_APPLICATION_BUNDLE_DIR, ///< not used
	SP_AUTODOWNLOAD_DIR,       ///< what players get from the content service
	NUM_SEARCHPATHS,
};

/** The folders of a search path. */
enum Subdirectory : uint8_t {
	BASE_DIR,
	SAVE_DIR,
	AUTOSAVE_DIR,
	SCENARIO_DIR,
	HEIGHTMAP_DIR,
	GM_DIR, ///< music
	DATA_DIR,
	LANG_DIR,
	AI_DIR,
	AI_LIBRARY_DIR,
	NUM_SUBDIRS,
	NO_DIRECTORY = 11, ///< the name is a path of its own
};

struct FileCloser {
	void operator()(FILE *f) const { std::fclose(f); }
};
using FileHandle = std::unique_ptr<FILE, FileCloser>;

/** The search paths, each with a '/' at its end; an empty one is not used. */
extern std::array<std::string, NUM_SEARCHPATHS> _searchpaths;
extern const std::array<const char *, NUM_SUBDIRS> _subdirs;

extern std::string _personal_dir; ///< with a '/' at its end; empty: the working directory
extern std::string _config_file;
extern std::string _installed_config_file; ///< the first configuration of new players; empty: none
extern std::string _highscore_file;        ///< empty: high scores aren't kept
extern std::string _log_file;

/** Finds the search paths, the personal directory and the files in it, and makes its folders. */
void DeterminePaths();

/**
 * Opens a file of a folder. `size` receives its length; a file in a tar archive starts at the handle's position.
 * Writing takes the first search path that has the folder.
 */
FileHandle FioFOpenFile(
	const std::string &filename, const char *mode = "rb", Subdirectory subdir = DATA_DIR, size_t *size = nullptr);

/** Whether a file can be read. */
bool FioCheckFileExists(const std::string &filename, Subdirectory subdir = DATA_DIR);

/** Whether there is a file or directory of this path. */
bool FileExists(const std::string &path);

/** The path of a file of a folder in the first search path that has it. A whole path stays as it is. */
std::optional<std::string> FioFindFullPath(Subdirectory subdir, const std::string &filename);

/** The same for a file whose lines are obeyed: one that others could have left where the game starts doesn't count. */
std::optional<std::string> FioFindOrders(const std::string &filename);

/**
 * What to call a file that a scanner was offered, so that it opens in its kind of folder: by its name below the
 * directory or archive that was looked through. When others have that name, by a longer one, which tells its archive.
 */
std::string FioGetOwnName(const std::string &path, size_t basepath_length, Subdirectory subdir);

/** The folder where new files of a kind go: that of the first search path where they can be written. */
std::optional<std::string> FioFindFolderToWrite(Subdirectory subdir);

/** The same, where lists begin; else the first one that can only be read, or the personal directory. */
std::string FioGetDirectory(Subdirectory subdir);

/** A folder in all search paths that are looked through for files of any name, each once. */
std::vector<std::string> FioGetDirectories(Subdirectory subdir);

/** A folder of a search path. */
std::string FioAppendDirectory(Searchpath sp, Subdirectory subdir);
std::string FioGetFullPath(Searchpath sp, Subdirectory subdir, const std::string &filename);

/** Makes a directory with those above it. */
void FioCreateDirectory(const std::string &name);

/** A path up to its last '/'; empty when it has none. */
std::string DirectoryOf(const std::string &path);

/** Whether a file name from outside leads to a place below the folder that it is looked for in. */
bool IsBelow(std::string_view filename);

/** Puts a '/' behind a path that has none; an empty path stays. */
void AppendPathSeparator(std::string &path);

/** An absolute path with a '/' at its end. */
std::string BuildWithFullPath(const std::string &dir);

/** Replaces what file names cannot hold. */
void SanitizeFilename(std::string &name);

/** A whole file, unless it is longer than `max_size`, empty or not to be read. */
std::optional<std::vector<uint8_t>> ReadFileToMem(const std::string &filename, size_t max_size);

/**
 * Writes a whole file in place of the old one, which stays when that fails or when it is protected from writing;
 * `errno` tells why. Links stay links.
 */
bool FioReplaceFile(const std::string &filename, std::string_view content);

/**
 * A file for a while, to be written and read; it goes with its owner. Programs that share a home have one each of a
 * name.
 */
class TemporaryFile {
public:
	TemporaryFile(const std::string &name, Subdirectory subdir);
	/** One whose path begins like this. */
	explicit TemporaryFile(const std::string &beginning);
	~TemporaryFile();
	TemporaryFile(const TemporaryFile &) = delete;
	TemporaryFile &operator=(const TemporaryFile &) = delete;

	const std::string path;
	FileHandle file; ///< null when it can't be written
};

/** The part behind the last '/'. */
std::string_view FileNameOf(std::string_view path);
/** The letters from the last '.' on, in the part behind the last '/'; empty when there is none. */
std::string_view FileExtension(std::string_view filename);
