/**
 * Reading tar archives.
 */
#include "files/tar.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <numeric>
#include <utility>

#include "base/log.h"
#include "base/math_func.h"
#include "base/string_func.h"

std::map<std::string, std::string> _tar_list;
std::map<std::string, TarFileListEntry> _tar_filelist;
std::map<std::string, std::string> _tar_linklist;

namespace {

constexpr size_t BLOCK_SIZE = 512;

struct TarHeader {
	char name[100];
	char mode[8];
	char uid[8];
	char gid[8];
	char size[12]; ///< octal digits
	char mtime[12];
	char chksum[8];
	char typeflag;
	char linkname[100];
	char magic[6];
	char version[2];
	char uname[32];
	char gname[32];
	char devmajor[8];
	char devminor[8];
	char prefix[155]; ///< of the name
	char unused[12];
};
static_assert(sizeof(TarHeader) == BLOCK_SIZE);

enum TarType : char {
	TAR_FILE = '0',
	TAR_HARD_LINK = '1',
	TAR_SYMBOLIC_LINK = '2',
	TAR_DIRECTORY = '5',
};

struct TarEntry {
	std::string name; ///< in lower case
	char type = TAR_FILE;
	std::string link_target; ///< in lower case
	size_t size = 0;
	size_t position = 0;
};

/** What an archive holds. Of several entries with one name the first counts. */
struct TarContents {
	std::string first_dir;
	std::map<std::string, TarEntry> files;
	std::map<std::string, std::string> links; ///< to files and directories
	size_t linked_size = 0;                   ///< of all files that have more names, once for each of these
};

/** A field's text, which ends at a zero byte or fills the field. */
template <size_t N>
std::string Field(const char (&field)[N])
{
	return std::string(field, strnlen(field, N));
}

bool IsAllZero(const char *start, const char *end)
{
	return std::all_of(start, end, [](char c) { return c == 0; });
}

/** Where a link leads, as a name in the archive; nothing when it leads out of it. */
std::optional<std::string> ResolveLink(const TarEntry &entry)
{
	if (entry.link_target.starts_with('/')) {
		DEBUG(misc, 1, "Ignoring absolute link in tar: %s -> %s", entry.name.c_str(), entry.link_target.c_str());
		return std::nullopt;
	}

	std::string dest = DirectoryOf(entry.name);
	if (!dest.empty()) dest.pop_back();
	std::string_view rest = entry.link_target;
	while (!rest.empty()) {
		const size_t end = std::min(rest.find('/'), rest.size());
		const std::string_view part = rest.substr(0, end);
		rest.remove_prefix(std::min(end + 1, rest.size()));

		if (part.empty() || part == ".") continue;
		if (part == "..") {
			if (dest.empty()) {
				DEBUG(misc, 1, "Ignoring link pointing outside of data directory: %s -> %s", entry.name.c_str(),
					entry.link_target.c_str());
				return std::nullopt;
			}
			const size_t slash = dest.rfind('/');
			dest.resize(slash == std::string::npos ? 0 : slash);
		} else {
			if (!dest.empty()) dest += '/';
			dest += part;
		}
	}
	return dest;
}

void AddTwin(TarContents &contents, const std::string &name, const TarEntry &twin)
{
	contents.linked_size += twin.size;
	contents.files.emplace(name, twin);
}

void AddEntry(TarContents &contents, const TarEntry &entry)
{
	switch (entry.type) {
		case TAR_FILE: contents.files.emplace(entry.name, entry); break;

		case TAR_HARD_LINK: // names a file that came before
			if (const auto twin = contents.files.find(entry.link_target); twin != contents.files.end()) {
				AddTwin(contents, entry.name, twin->second);
				break;
			}
			[[fallthrough]];
		case TAR_SYMBOLIC_LINK:
			if (entry.link_target.empty()) break;
			if (const std::optional<std::string> dest = ResolveLink(entry)) contents.links.emplace(entry.name, *dest);
			break;

		case TAR_DIRECTORY:
			DEBUG(misc, 6, "Found dir in tar: %s", entry.name.c_str());
			if (contents.first_dir.empty()) contents.first_dir = entry.name;
			break;

		default: break;
	}
}

/** For archives that have no entries for their directories: the one with the shortest name. */
std::string GuessFirstDir(const TarContents &contents)
{
	std::string first;
	for (const auto &[name, entry] : contents.files) {
		const std::string dir = DirectoryOf(name);
		if (!dir.empty() && (first.empty() || dir.size() < first.size())) first = dir;
	}
	return first;
}

/** Reads an archive from header to header. False when it is damaged, no archive at all, or has too many names. */
bool ReadContents(const std::string &tarname, TarContents &contents, size_t max_names = SIZE_MAX)
{
	size_t archive_size = 0;
	const FileHandle file = FioFOpenFile(tarname, "rb", NO_DIRECTORY, &archive_size);
	if (file == nullptr) return false;

	TarHeader header;
	size_t pos = 0;
	while (std::fread(&header, 1, BLOCK_SIZE, file.get()) == BLOCK_SIZE) {
		pos += BLOCK_SIZE;
		const char *begin = reinterpret_cast<const char *>(&header);
		if (std::memcmp(header.magic, "ustar", 5) != 0 && !IsAllZero(header.magic, begin + BLOCK_SIZE)) return false;
		if (IsAllZero(begin, begin + BLOCK_SIZE)) continue;

		TarEntry entry;
		entry.name = Field(header.name);
		if (header.prefix[0] != '\0') entry.name = Field(header.prefix) + '/' + entry.name;
		strtolower(entry.name);
		if (header.typeflag != '\0') entry.type = header.typeflag;
		entry.link_target = Field(header.linkname);
		strtolower(entry.link_target);
		entry.size = std::strtoull(Field(header.size).c_str(), nullptr, 8);
		entry.position = pos;

		if (entry.size > archive_size - pos || contents.files.size() + contents.links.size() == max_names) return false;
		if (!IsBelow(entry.name)) {
			DEBUG(misc, 1, "Ignoring entry outside of its tar: %s", entry.name.c_str());
		} else if (!entry.name.empty()) {
			AddEntry(contents, entry);
		}

		pos += Align(entry.size, BLOCK_SIZE);
		if (std::fseek(file.get(), static_cast<long>(pos), SEEK_SET) != 0) return false;
	}
	for (const auto &[src, dest] : contents.links) {
		if (const auto twin = contents.files.find(dest); twin != contents.files.end()) {
			AddTwin(contents, src, twin->second);
		}
	}
	if (contents.first_dir.empty()) contents.first_dir = GuessFirstDir(contents);
	return true;
}

/** The same for an archive that a stranger made: a small one fills neither the memory nor the disk. */
bool ReadForeignContents(const std::string &tarname, TarContents &contents)
{
	constexpr size_t MAX_LINKED_SIZE = 256 << 20;
	constexpr size_t MAX_NAMES = 10'000;
	return ReadContents(tarname, contents, MAX_NAMES) && contents.linked_size <= MAX_LINKED_SIZE;
}

/** Puts an entry into a folder of its archive. False when there is no place for the name. */
bool PutInFolder(TarHeader &header, const std::string &folder)
{
	const auto put_before = [&folder](auto &field) {
		const std::string old = Field(field);
		std::ranges::fill(field, '\0');
		const std::string path = old.empty() ? folder : folder + '/' + old;
		return path.copy(field, sizeof(field)) == path.size();
	};
	if (!put_before(header.prefix)) return false;
	if (header.typeflag == TAR_HARD_LINK && !put_before(header.linkname)) return false;

	/* The oldest archives have no prefixes. */
	std::memcpy(header.magic, "ustar", sizeof(header.magic));
	std::memcpy(header.version, "00", sizeof(header.version));

	std::ranges::fill(header.chksum, ' ');
	const char *begin = reinterpret_cast<const char *>(&header);
	const unsigned sum = std::accumulate(begin, begin + BLOCK_SIZE, 0u, [](unsigned a, uint8_t b) { return a + b; });
	std::snprintf(header.chksum, sizeof(header.chksum), "%06o", sum);
	return true;
}

/** A file descriptor that closes itself. */
class Descriptor {
public:
	explicit Descriptor(int fd) : fd(fd) {}
	Descriptor(Descriptor &&other) noexcept : fd(std::exchange(other.fd, -1)) {}
	Descriptor &operator=(Descriptor &&other) noexcept
	{
		std::swap(this->fd, other.fd);
		return *this;
	}
	~Descriptor()
	{
		if (this->fd >= 0) close(this->fd);
	}

	int fd;
};

/** Creates a file below a directory, and the directories between. A link on the way is never followed. */
FileHandle CreateBelow(const std::string &directory, std::string_view name)
{
	constexpr int AS_FOLDER = O_RDONLY | O_DIRECTORY | O_CLOEXEC;
	Descriptor dir(open(directory.c_str(), AS_FOLDER));
	for (size_t slash; (slash = name.find('/')) != std::string_view::npos; name.remove_prefix(slash + 1)) {
		const std::string part(name.substr(0, slash));
		if (part.empty() || part == ".") continue;
		mkdirat(dir.fd, part.c_str(), 0755);
		dir = Descriptor(openat(dir.fd, part.c_str(), AS_FOLDER | O_NOFOLLOW));
		if (dir.fd < 0) return nullptr;
	}

	const std::string file(name);
	unlinkat(dir.fd, file.c_str(), 0);
	const int fd = openat(dir.fd, file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW | O_CLOEXEC, 0644);
	return FileHandle(fd < 0 ? nullptr : fdopen(fd, "wb"));
}

/** Returns how many bytes are missing in the end. */
size_t CopyEntry(FILE *archive, const TarEntry &entry, FILE *target)
{
	size_t left = entry.size;
	if (std::fseek(archive, static_cast<long>(entry.position), SEEK_SET) != 0) return left;
	char buffer[4096];
	while (left > 0) {
		const size_t read = std::fread(buffer, 1, std::min(left, sizeof(buffer)), archive);
		if (read == 0 || std::fwrite(buffer, 1, read, target) != read) return left;
		left -= read;
	}
	return std::fflush(target) == 0 ? 0 : entry.size;
}

} // namespace

int TarScanner::DoScan()
{
	DEBUG(misc, 1, "Scanning for tars");
	TarScanner scanner;
	int found = 0;
	for (Subdirectory subdir : {DATA_DIR, AI_DIR, AI_LIBRARY_DIR, SCENARIO_DIR}) {
		found += scanner.Scan(".tar", subdir, false);
	}
	DEBUG(misc, 1, "Scan complete, found %d files", found);
	return found;
}

bool TarScanner::AddFile(const std::string &filename, size_t)
{
	if (_tar_list.contains(filename) || !FileExists(filename)) return false;
	TarContents contents;
	const bool complete = ReadContents(filename, contents);
	_tar_list[filename] = contents.first_dir;

	int added = 0;
	for (const auto &[name, entry] : contents.files) {
		if (entry.size == 0) continue;
		DEBUG(misc, 6, "Found file in tar: %s (%zu bytes, %zu offset)", name.c_str(), entry.size, entry.position);
		if (_tar_filelist.insert({name, {filename, entry.size, entry.position}}).second) added++;
	}
	if (!complete) {
		DEBUG(misc, 0, "The file '%s' isn't a valid tar-file", filename.c_str());
		return false;
	}

	DEBUG(misc, 1, "Found tar '%s' with %d new files", filename.c_str(), added);
	for (const auto &[src, dest] : contents.links) {
		DEBUG(misc, 6, "Found link in tar: %s -> %s", src.c_str(), dest.c_str());
		FioTarAddLink(src, dest);
	}
	return true;
}

void ForgetTar(const std::string &tarname)
{
	_tar_list.erase(tarname);
	std::erase_if(_tar_filelist, [&](const auto &file) { return file.second.tar_filename == tarname; });
}

void FioTarAddLink(const std::string &src, const std::string &dest)
{
	std::string from = src;
	std::string to = dest;
	strtolower(from);
	strtolower(to);

	if (const auto file = _tar_filelist.find(to); file != _tar_filelist.end()) {
		_tar_filelist.emplace(from, file->second);
		return;
	}
	AppendPathSeparator(from);
	AppendPathSeparator(to);
	_tar_linklist.emplace(from, to);
}

FileHandle FioFOpenFileTar(const std::string &filename, size_t *size)
{
	std::string name = filename;
	strtolower(name);
	auto entry = _tar_filelist.find(name);
	for (const auto &[src, dest] : _tar_linklist) {
		if (entry != _tar_filelist.end()) break; // no archive's link hides the files of others
		if (name.starts_with(src)) entry = _tar_filelist.find(dest + name.substr(src.size()));
	}
	if (entry == _tar_filelist.end()) return nullptr;

	FileHandle file = OpenTarEntry(entry->second);
	if (file != nullptr && size != nullptr) *size = entry->second.size;
	return file;
}

FileHandle OpenTarEntry(const TarFileListEntry &entry)
{
	FileHandle file(std::fopen(entry.tar_filename.c_str(), "rb"));
	if (file == nullptr || std::fseek(file.get(), static_cast<long>(entry.position), SEEK_SET) != 0) return nullptr;
	return file;
}

std::optional<std::map<std::string, TarFileListEntry>> ListTar(const std::string &tarname)
{
	TarContents contents;
	if (!ReadForeignContents(tarname, contents)) return std::nullopt;
	std::map<std::string, TarFileListEntry> files;
	for (const auto &[name, entry] : contents.files) files[name] = {tarname, entry.size, entry.position};
	return files;
}

bool PutTarInFolder(const std::string &tarname, const std::string &folder)
{
	const FileHandle file(std::fopen(tarname.c_str(), "r+b"));
	if (file == nullptr) return false;
	TarHeader header;
	for (long pos = 0; std::fread(&header, 1, BLOCK_SIZE, file.get()) == BLOCK_SIZE;) {
		const char *begin = reinterpret_cast<const char *>(&header);
		const size_t size = std::strtoull(Field(header.size).c_str(), nullptr, 8);
		if (!IsAllZero(begin, begin + BLOCK_SIZE)) {
			const bool good = PutInFolder(header, folder) && std::fseek(file.get(), pos, SEEK_SET) == 0;
			if (!good || std::fwrite(&header, 1, BLOCK_SIZE, file.get()) != BLOCK_SIZE) return false;
		}
		pos += static_cast<long>(BLOCK_SIZE + Align(size, BLOCK_SIZE));
		if (std::fseek(file.get(), pos, SEEK_SET) != 0) return false;
	}
	return std::fflush(file.get()) == 0;
}

std::optional<std::string> FioTarFirstDir(const std::string &tarname)
{
	const auto tar = _tar_list.find(tarname);
	if (tar == _tar_list.end() || tar->second.empty()) return std::nullopt;
	return tar->second;
}

bool ExtractTar(const std::string &tarname)
{
	const std::string directory = DirectoryOf(tarname);
	const FileHandle archive(std::fopen(tarname.c_str(), "rb"));
	TarContents contents;
	if (directory.empty() || archive == nullptr || !ReadForeignContents(tarname, contents)) return false;
	if (contents.first_dir.empty()) return false;

	/* On disk there are no links: what had two names becomes two files. */
	DEBUG(misc, 8, "Extracting %s to directory %s", tarname.c_str(), directory.c_str());
	for (const auto &[name, entry] : contents.files) {
		if (name.ends_with('/')) continue;
		DEBUG(misc, 9, "  extracting %s", name.c_str());
		const FileHandle target = CreateBelow(directory, name);
		if (target == nullptr) {
			DEBUG(misc, 6, "Extracting %s failed; could not open %s", name.c_str(), (directory + name).c_str());
			return false;
		}
		const size_t missing = CopyEntry(archive.get(), entry, target.get());
		if (missing > 0) {
			DEBUG(misc, 6, "Extracting %s failed; still %zu bytes to copy", name.c_str(), missing);
			return false;
		}
	}
	DEBUG(misc, 9, "  extraction successful");
	return true;
}
