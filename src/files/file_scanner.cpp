/**
 * Looking through folders for files of a kind.
 */
#include "files/file_scanner.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <vector>

#include "base/string_func.h"
#include "files/tar.h"

namespace fs = std::filesystem;

namespace {

// Finds files by extension in directories and archives, and offers each to the AddFile of a
// derived scanner. The Scan for a subdirectory sends each of its folders through the other Scan,
// then goes through the members of the known archives. DirectoryWalk handles one directory: Visit
// takes the sorted names and calls Enter for a directory among them, which calls Visit again. The
// numbers of files taken are added up on the way back.
bool HasExtension(const std::string &filename, const char *extension)
{
	return extension == nullptr || StrEqualsIgnoreCase(FileExtension(filename), extension);
}

/** The names in a directory, in an order that does not depend on the disk. */
std::vector<std::string> SortedNames(const std::string &path)
{
	std::vector<std::string> names;
	std::error_code error;
	// A directory that can't be opened gives no names, and an error halfway ends the loop with
	// those found so far.
	for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
		names.push_back(entry->path().filename().string());
	}
	std::sort(names.begin(), names.end());
	return names;
}

class DirectoryWalk {
public:
	DirectoryWalk(FileScanner &scanner, const char *extension, size_t basepath_length, bool recursive)
		: scanner(scanner), extension(extension), basepath_length(basepath_length), recursive(recursive)
	{
	}

	int Visit(const std::string &path)
	{
		int taken = 0;
		for (const std::string &name : SortedNames(path)) {
			const std::string candidate = path + name;
			struct stat info;
			// Follows links, so a link to a directory counts as one, and a link that leads nowhere
			// is skipped.
			if (stat(candidate.c_str(), &info) != 0) continue;

			if (S_ISDIR(info.st_mode)) {
				if (this->recursive) taken += this->Enter(candidate + '/', {info.st_dev, info.st_ino});
			} else if (S_ISREG(info.st_mode) && HasExtension(candidate, this->extension)) {
				if (this->scanner.AddFile(candidate, this->basepath_length)) taken++;
			}
		}
		return taken;
	}

private:
	using Identity = std::pair<dev_t, ino_t>;

	/** Visits a directory unless a link leads back to one that is being visited. */
	int Enter(const std::string &path, Identity directory)
	{
		if (std::find(this->visiting.begin(), this->visiting.end(), directory) != this->visiting.end()) return 0;
		this->visiting.push_back(directory);
		const int taken = this->Visit(path);
		this->visiting.pop_back();
		return taken;
	}

	FileScanner &scanner;
	const char *extension;
	size_t basepath_length;
	bool recursive;
	// The directories that Enter has begun and not yet finished, outermost first. One that is
	// finished is taken off, so another link may lead to it again.
	std::vector<Identity> visiting;
};

} // namespace

int FileScanner::Scan(const char *extension, Subdirectory subdir, bool tars, bool recursive)
{
	int taken = 0;
	for (const std::string &directory : FioGetDirectories(subdir)) {
		taken += this->Scan(extension, directory, recursive);
	}
	if (!tars) return taken;

	for (const auto &[name, entry] : _tar_filelist) {
		if (!HasExtension(name, extension)) continue;
		const std::string archive = entry.tar_filename + '/';
		// The length includes the slash: for "x.tar/" it is 6, and what follows is the member's
		// own name.
		if (this->AddFile(archive + name, archive.size())) taken++;
	}
	return taken;
}

int FileScanner::Scan(const char *extension, const std::string &directory, bool recursive)
{
	std::string path = directory;
	// Comes before the length is taken, so that "/data" counts 6 and names can be appended
	// directly. An empty path stays empty and is not searched.
	AppendPathSeparator(path);
	return path.empty() ? 0 : DirectoryWalk(*this, extension, path.size(), recursive).Visit(path);
}
