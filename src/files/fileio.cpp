/**
 * Where the program's files are.
 */
#include "files/fileio.h"

#include <fcntl.h>
#include <grp.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "base/log.h"
#include "base/string_func.h"
#include "files/tar.h"

namespace fs = std::filesystem;

std::array<std::string, NUM_SEARCHPATHS> _searchpaths;
const std::array<const char *, NUM_SUBDIRS> _subdirs = {
	"", "save/", "save/autosave/", "scenario/", "scenario/heightmap/", "gm/", "data/", "lang/", "ai/", "ai/library/"};

std::string _personal_dir;
std::string _config_file;
std::string _installed_config_file;
std::string _highscore_file;
std::string _log_file;

namespace {

constexpr const char *USUAL_INSTALLATION_DIR = "/usr/local/share/games/quarvex/";
constexpr const char *CONFIG_NAME = "quarvex.cfg";

/** Opens a file, but not a directory, which the C library would open for reading too. */
FileHandle OpenFile(const std::string &path, const char *mode)
{
	FileHandle file(std::fopen(path.c_str(), mode));
	struct stat info;
	if (file != nullptr && fstat(fileno(file.get()), &info) == 0 && S_ISDIR(info.st_mode)) file.reset();
	return file;
}

size_t FileSize(FILE *file)
{
	struct stat info;
	return fstat(fileno(file), &info) == 0 ? static_cast<size_t>(info.st_size) : 0;
}

/** A path whose part from `start` on is in lower case. */
std::string LowerFrom(const std::string &path, size_t start)
{
	std::string tail = path.substr(start);
	strtolower(tail);
	return path.substr(0, start) + tail;
}

std::string WorkingDirectory()
{
	std::error_code error;
	std::string path = fs::current_path(error).string();
	AppendPathSeparator(path);
	return path;
}

std::string ProgramDirectory()
{
	std::error_code error;
	return DirectoryOf(fs::read_symlink("/proc/self/exe", error).string());
}

/** The data of an installed program `PREFIX/bin/quarvex`. */
std::string InstallationDirectory()
{
	const fs::path prefix = fs::path(ProgramDirectory()).parent_path().parent_path();
	const std::string beside = (prefix / "share/games/quarvex/").string();
	std::error_code error;
	return fs::is_directory(beside, error) ? beside : USUAL_INSTALLATION_DIR;
}

/** Where the desktop keeps this player's data; empty without a home. */
std::string PlayerDataDirectory()
{
	const char *data = std::getenv("XDG_DATA_HOME");
	if (data != nullptr && data[0] == '/') return std::string(data) + "/quarvex/";
	const char *home = std::getenv("HOME");
	return home != nullptr && home[0] == '/' ? std::string(home) + "/.local/share/quarvex/" : "";
}

bool IsWritable(const std::string &directory) { return !directory.empty() && access(directory.c_str(), W_OK) == 0; }

void DetermineBasePaths()
{
	_searchpaths = {};
	_searchpaths[SP_WORKING_DIR] = WorkingDirectory();
	_searchpaths[SP_BINARY_DIR] = ProgramDirectory();
	_searchpaths[SP_INSTALLATION_DIR] = InstallationDirectory();
}

/** Whether only this player writes there. Many systems give each a group of his own, with his name. */
bool IsOfPlayerAlone(const std::string &path)
{
	struct stat info;
	if (stat(path.c_str(), &info) != 0 || info.st_uid != geteuid() || (info.st_mode & S_IWOTH) != 0) return false;
	if ((info.st_mode & S_IWGRP) == 0) return true;
	const passwd *player = getpwuid(info.st_uid);
	const group *group = getgrgid(info.st_gid);
	return player != nullptr && group != nullptr && std::string_view(player->pw_name) == group->gr_name &&
		   *group->gr_mem == nullptr;
}

/**
 * Whether a file of a search path may give orders: not when somebody else may have left it in the working directory.
 * What lies beside the program came with it, and memory cards show all files as everybody's.
 */
bool MayGiveOrders(const std::string &dir, const std::string &path)
{
	if (dir != _searchpaths[SP_WORKING_DIR] || dir == _searchpaths[SP_BINARY_DIR]) return true;
	if (IsOfPlayerAlone(dir) && IsOfPlayerAlone(DirectoryOf(path)) && IsOfPlayerAlone(path)) return true;
	ShowInfoF("'%s' is not used: others could have written it", path.c_str());
	return false;
}

/** The working directory as a place for a configuration, which names programs to be run; empty when it is none. */
std::string WorkingDirectoryOfPlayer()
{
	const std::string &dir = _searchpaths[SP_WORKING_DIR];
	const std::string config = dir + CONFIG_NAME;
	return !FileExists(config) || MayGiveOrders(dir, config) ? dir : "";
}

/** The directory of the player's configuration, saved games and all else that is written. */
std::string DeterminePersonalDirectory(const std::string &working_dir)
{
	std::string own = PlayerDataDirectory();
	for (const std::string &dir : {working_dir, _searchpaths[SP_BINARY_DIR], own}) {
		if (IsWritable(dir) && FileExists(dir + CONFIG_NAME)) return dir;
	}

	/* Only a program with its data beside it takes the player's files along. An installed one lies among others. */
	const std::string &program_dir = _searchpaths[SP_BINARY_DIR];
	const bool is_portable = IsWritable(program_dir) && FileExists(program_dir + _subdirs[DATA_DIR]);
	return is_portable || own.empty() ? program_dir : own;
}

/**
 * A configuration that was installed or lies on a medium that can't be written to. One that can't be read belongs to
 * somebody else, who has played here.
 */
std::string FindInstalledConfig(const std::string &working_dir)
{
	for (const std::string &dir : {working_dir, _searchpaths[SP_BINARY_DIR], _searchpaths[SP_INSTALLATION_DIR]}) {
		if (!dir.empty() && access((dir + CONFIG_NAME).c_str(), R_OK) == 0) return dir + CONFIG_NAME;
	}
	return "";
}

} // namespace

std::string DirectoryOf(const std::string &path) { return path.substr(0, path.rfind('/') + 1); }

bool IsBelow(std::string_view filename)
{
	if (filename.starts_with('/')) return false;
	while (!filename.empty()) {
		const size_t end = std::min(filename.find('/'), filename.size());
		if (filename.substr(0, end) == "..") return false;
		filename.remove_prefix(std::min(end + 1, filename.size()));
	}
	return true;
}

void AppendPathSeparator(std::string &path)
{
	if (!path.empty() && path.back() != '/') path += '/';
}

std::string BuildWithFullPath(const std::string &dir)
{
	std::string path = dir.starts_with('/') ? dir : WorkingDirectory() + dir;
	AppendPathSeparator(path);
	return path;
}

void FioCreateDirectory(const std::string &name)
{
	std::error_code error;
	fs::create_directories(name, error);
}

bool FileExists(const std::string &path) { return access(path.c_str(), F_OK) == 0; }

/** Whether the working directory is searched for files of any name; not when the program was started from "/". */
static bool DoScanWorkingDirectory()
{
	const std::string &working = _searchpaths[SP_WORKING_DIR];
	return !working.empty() && working != "/" && working != _searchpaths[SP_PERSONAL_DIR];
}

void DeterminePaths()
{
	DetermineBasePaths();

	/* A file named by the player is exactly that file, and what belongs to it lies beside it. */
	if (_config_file.empty()) {
		const std::string working_dir = WorkingDirectoryOfPlayer();
		_personal_dir = DeterminePersonalDirectory(working_dir);
		_config_file = _personal_dir + CONFIG_NAME;
		_installed_config_file = FindInstalledConfig(working_dir);
	} else {
		_personal_dir = DirectoryOf(_config_file);
	}
	_highscore_file = _personal_dir + "hs.dat";
	_log_file = _personal_dir + "quarvex.log";

	const std::string personal = BuildWithFullPath(_personal_dir);
	const auto is_personal = [&personal](const std::string &path) {
		std::error_code error;
		return path == personal || fs::equivalent(path, personal, error);
	};
	if (!personal.empty()) FioCreateDirectory(personal);
	if (std::none_of(_searchpaths.begin(), _searchpaths.end(), is_personal)) _searchpaths[SP_PERSONAL_DIR] = personal;
	_searchpaths[SP_AUTODOWNLOAD_DIR] = personal + "content_download/";

	for (int sp = 0; sp < NUM_SEARCHPATHS; sp++) {
		if (_searchpaths[sp].empty() || (sp == SP_WORKING_DIR && !DoScanWorkingDirectory())) continue;
		DEBUG(misc, 4, "%s added as search path", _searchpaths[sp].c_str());
	}
	DEBUG(misc, 3, "%s found as personal directory", _personal_dir.c_str());

	for (Subdirectory subdir : {SAVE_DIR, AUTOSAVE_DIR, SCENARIO_DIR, HEIGHTMAP_DIR, AI_DIR}) {
		FioCreateDirectory(personal + _subdirs[subdir]);
	}
	for (Subdirectory subdir : {SCENARIO_DIR, HEIGHTMAP_DIR, DATA_DIR, AI_DIR, AI_LIBRARY_DIR, GM_DIR}) {
		FioCreateDirectory(FioAppendDirectory(SP_AUTODOWNLOAD_DIR, subdir));
	}

	TarScanner::DoScan();
}

/** Opens a file as it is called, or in lower case. Writing takes the first search path that has the folder. */
static FileHandle OpenOnDisk(const std::string &filename, const char *mode, Subdirectory subdir)
{
	const auto open_in = [mode](const std::string &folder, const std::string &name) {
		FileHandle file = OpenFile(folder + name, mode);
		return file != nullptr ? std::move(file) : OpenFile(LowerFrom(folder + name, folder.size()), mode);
	};
	if (subdir == NO_DIRECTORY) return open_in("", filename);
	for (const std::string &path : _searchpaths) {
		if (path.empty()) continue;
		if (FileHandle file = open_in(path, _subdirs[subdir] + filename)) return file;
	}
	return nullptr;
}

FileHandle FioFOpenFile(const std::string &filename, const char *mode, Subdirectory subdir, size_t *size)
{
	FileHandle file = OpenOnDisk(filename, mode, subdir);
	if (file == nullptr && mode[0] == 'r') {
		if (const TarFileListEntry *entry = FindTarFile(filename, subdir)) return FioFOpenFileTar(*entry, size);
	}
	if (file == nullptr) file = OpenOnDisk(filename, mode, NO_DIRECTORY); // a path of its own
	if (file != nullptr && size != nullptr) *size = FileSize(file.get());
	return file;
}

bool FioCheckFileExists(const std::string &filename, Subdirectory subdir)
{
	return FioFOpenFile(filename, "rb", subdir) != nullptr;
}

std::string FioAppendDirectory(Searchpath sp, Subdirectory subdir) { return _searchpaths[sp] + _subdirs[subdir]; }

std::string FioGetFullPath(Searchpath sp, Subdirectory subdir, const std::string &filename)
{
	return FioAppendDirectory(sp, subdir) + filename;
}

/** A file or directory of a search path: as it is called, or in lower case. */
static std::optional<std::string> FindIn(const std::string &path, const std::string &filename)
{
	if (path.empty()) return std::nullopt;
	const std::string candidate = path + filename;
	if (FileExists(candidate)) return candidate;
	if (std::ranges::none_of(filename, [](char c) { return c >= 'A' && c <= 'Z'; })) return std::nullopt;
	const std::string lowered = LowerFrom(candidate, path.size());
	return FileExists(lowered) ? std::optional(lowered) : std::nullopt;
}

std::optional<std::string> FioFindFullPath(Subdirectory subdir, const std::string &filename)
{
	const std::string name = _subdirs[subdir] + filename;
	for (const std::string &path : _searchpaths) {
		if (const auto found = FindIn(path, name)) return found;
	}
	return filename.starts_with('/') && FileExists(filename) ? std::optional(filename) : std::nullopt;
}

std::optional<std::string> FioFindOrders(const std::string &filename)
{
	for (const std::string &path : _searchpaths) {
		const auto found = FindIn(path, filename);
		if (found.has_value() && MayGiveOrders(path, *found)) return found;
	}
	return std::nullopt;
}

std::string FioGetOwnName(const std::string &path, size_t basepath_length, Subdirectory subdir)
{
	const std::string name = path.substr(basepath_length);
	const std::optional<std::string> on_disk = FioFindFullPath(subdir, name);
	if (FileExists(path)) return on_disk.value_or(path) == path ? name : path;

	const TarFileListEntry *const in_archive = FindTarFile(path, NO_DIRECTORY);
	if (in_archive == nullptr || (!on_disk.has_value() && !IsInSeveralTars(name))) return name;
	for (const std::string &folder : FioGetDirectories(subdir)) {
		if (!path.starts_with(folder)) continue;
		const std::string with_archive = path.substr(folder.size());
		if (FindTarFile(with_archive, subdir) == in_archive) return with_archive;
	}
	return path;
}

std::vector<std::string> FioGetDirectories(Subdirectory subdir)
{
	std::vector<std::string> directories;
	for (int sp = 0; sp < NUM_SEARCHPATHS; sp++) {
		if (_searchpaths[sp].empty() || (sp == SP_WORKING_DIR && !DoScanWorkingDirectory())) continue;
		const std::string directory = _searchpaths[sp] + _subdirs[subdir];
		/* The program may be started where it lies. */
		if (std::ranges::find(directories, directory) == directories.end()) directories.push_back(directory);
	}
	return directories;
}

std::optional<std::string> FioFindFolderToWrite(Subdirectory subdir)
{
	for (const std::string &path : _searchpaths) {
		if (!path.empty() && IsWritable(path + _subdirs[subdir])) return path + _subdirs[subdir];
	}
	return std::nullopt;
}

std::string FioGetDirectory(Subdirectory subdir)
{
	if (const auto folder = FioFindFolderToWrite(subdir)) return *folder;
	return FioFindFullPath(subdir, "").value_or(_personal_dir);
}

TemporaryFile::TemporaryFile(const std::string &name, Subdirectory subdir)
	: TemporaryFile(FioGetDirectory(subdir) + name)
{
}

TemporaryFile::TemporaryFile(const std::string &beginning)
	: path(beginning + "-" + std::to_string(getpid()) + ".tmp"), file(std::fopen(this->path.c_str(), "w+b"))
{
}

TemporaryFile::~TemporaryFile() { unlink(this->path.c_str()); }

void SanitizeFilename(std::string &name)
{
	for (char &c : name) {
		if (std::string_view("\"*/:<>?\\|").find(c) != std::string_view::npos) c = '_';
	}
}

std::optional<std::vector<uint8_t>> ReadFileToMem(const std::string &filename, size_t max_size)
{
	const FileHandle file = OpenFile(filename, "rb");
	if (file == nullptr) return std::nullopt;

	const size_t size = FileSize(file.get());
	if (size == 0 || size > max_size) return std::nullopt;

	std::vector<uint8_t> data(size);
	if (std::fread(data.data(), 1, size, file.get()) != size) return std::nullopt;
	return data;
}

std::string_view FileNameOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }

std::string_view FileExtension(std::string_view filename)
{
	const size_t dot = filename.rfind('.');
	if (dot == std::string_view::npos || filename.find('/', dot) != std::string_view::npos) return "";
	return filename.substr(dot);
}

/** Writes a whole file to the disk itself; false leaves the reason in errno. */
static bool WriteDurably(const std::string &path, std::string_view text)
{
	unlink(path.c_str());
	const int fd = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
	if (fd < 0) return false;

	bool good = true;
	while (good && !text.empty()) {
		const ssize_t written = write(fd, text.data(), text.size());
		if (written > 0) text.remove_prefix(static_cast<size_t>(written));
		good = written > 0 || errno == EINTR;
	}
	good = good && fdatasync(fd) == 0;

	const int reason = errno;
	if (close(fd) != 0) return false;
	errno = reason;
	return good;
}

/** The file that a path stands for, also one that isn't there yet: where its link leads, and the next one. */
static std::string FollowLinks(std::string path)
{
	constexpr int MAX_LINKS = 40; // as many as the system follows
	for (int links = 0; links < MAX_LINKS; links++) {
		std::error_code no_link;
		const std::string target = fs::read_symlink(path, no_link).string();
		if (no_link) break;
		path = target.starts_with('/') ? target : DirectoryOf(path) + target;
	}
	return path;
}

bool FioReplaceFile(const std::string &filename, std::string_view content)
{
	const std::string path = FollowLinks(filename);
	if (FileExists(path) && access(path.c_str(), W_OK) != 0) return false; // though another could take its place
	const std::string fresh = path + ".new";

	/* Two games that replace the same file do so one after the other: else one renames what the other still writes. */
	const int folder = open((DirectoryOf(path) + ".").c_str(), O_RDONLY | O_CLOEXEC);
	while (flock(folder, LOCK_EX) != 0 && errno == EINTR) {}
	const bool good = WriteDurably(fresh, content) && std::rename(fresh.c_str(), path.c_str()) == 0;

	const int reason = errno;
	if (!good) unlink(fresh.c_str());
	if (folder >= 0) close(folder); // the next one may go on
	errno = reason;
	return good;
}
