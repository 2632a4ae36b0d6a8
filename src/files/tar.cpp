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
#include <iterator>
#include <numeric>
#include <string_view>
#include <utility>

#include "base/log.h"
#include "base/math_func.h"
#include "base/string_func.h"

TarFileList _tar_filelist;
std::map<std::string, TarListEntry> _tar_list;
std::multimap<std::string, TarLink> _tar_linklist;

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

	/* What doesn't fit in the next header. */
	TAR_LONG_NAME = 'L',
	TAR_LONG_LINK = 'K',
	TAR_RECORDS = 'x', ///< lines "LENGTH KEY=VALUE"
};

struct TarEntry {
	std::string name; ///< in lower case, as all names here
	char type = TAR_FILE;
	std::string link_target;
	size_t size = 0;
	size_t position = 0;
};

/** What an archive holds. Of several entries with one name the first counts. */
struct TarContents {
	std::string first_dir;
	std::map<std::string, TarEntry> files;
	std::map<std::string, std::string> links; ///< to directories
	size_t linked_size = 0;                   ///< of all files that have more names, once for each of these
	size_t names = 0;                         ///< how many there are; long ones count as several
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

/** Whether a block describes an entry. Old archives have no magic, but perhaps numbers in its place or behind. */
bool IsHeader(const TarHeader &header)
{
	const char *begin = reinterpret_cast<const char *>(&header);
	const char *end = begin + BLOCK_SIZE;
	if (std::memcmp(header.magic, "ustar", 5) == 0 || IsAllZero(header.magic, end)) return true;

	const auto add = [](unsigned sum, char c) { return sum + static_cast<uint8_t>(c); };
	unsigned sum = std::accumulate(begin, std::begin(header.chksum), 0u, add);
	sum = std::accumulate(std::end(header.chksum), end, sum, add) + ' ' * sizeof(header.chksum);
	return sum == std::strtoul(Field(header.chksum).c_str(), nullptr, 8);
}

/** Where a path leads from a folder of an archive, without a '/' at the end; nothing when it leads out of it. */
std::optional<std::string> Follow(std::string folder, std::string_view path)
{
	if (path.starts_with('/')) return std::nullopt;
	while (!path.empty()) {
		const size_t end = std::min(path.find('/'), path.size());
		const std::string_view part = path.substr(0, end);
		path.remove_prefix(std::min(end + 1, path.size()));

		if (part.empty() || part == ".") continue;
		if (part == "..") {
			if (folder.empty()) return std::nullopt;
			const size_t slash = folder.rfind('/');
			folder.resize(slash == std::string::npos ? 0 : slash);
		} else {
			if (!folder.empty()) folder += '/';
			folder += part;
		}
	}
	return folder;
}

/** Where a link leads, as a name in the archive; nothing when it leads out of it. */
std::optional<std::string> ResolveLink(const TarEntry &entry)
{
	std::string folder = DirectoryOf(entry.name);
	if (!folder.empty()) folder.pop_back();
	const std::optional<std::string> dest = Follow(folder, entry.link_target);
	if (!dest.has_value()) {
		DEBUG(misc, 1,
			entry.link_target.starts_with('/') ? "Ignoring absolute link in tar: %s -> %s"
											   : "Ignoring link pointing outside of data directory: %s -> %s",
			entry.name.c_str(), entry.link_target.c_str());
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
			if (const auto twin = contents.files.find(Follow("", entry.link_target).value_or(""));
				twin != contents.files.end()) {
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
			if (contents.first_dir.empty()) contents.first_dir = entry.name + '/';
			break;

		default: break;
	}
}

/** Takes the names out of the records before an entry. */
void ReadRecords(std::string_view records, TarEntry &next)
{
	while (!records.empty()) {
		const size_t blank = std::min(records.find(' '), records.size());
		const size_t length = std::strtoull(std::string(records.substr(0, blank)).c_str(), nullptr, 10);
		if (length < blank + 2 || length > records.size()) return;
		const std::string_view record = records.substr(blank + 1, length - blank - 2); // without the end of the line
		const std::string_view value = record.substr(std::min(record.find('=') + 1, record.size()));
		if (record.starts_with("path=")) next.name = value;
		if (record.starts_with("linkpath=")) next.link_target = value;
		records.remove_prefix(length);
	}
}

/** Reads what stands before an entry for lack of room in its header. False when this is an entry itself. */
bool ReadLongNames(FILE *file, char type, size_t size, TarEntry &next)
{
	constexpr size_t MAX_SIZE = 1 << 20;
	if (type != TAR_LONG_NAME && type != TAR_LONG_LINK && type != TAR_RECORDS) return false;
	std::string text(std::min(size, MAX_SIZE), '\0');
	text.resize(std::fread(text.data(), 1, text.size(), file));
	if (type == TAR_LONG_NAME) next.name = text;
	if (type == TAR_LONG_LINK) next.link_target = text;
	if (type == TAR_RECORDS) ReadRecords(text, next);
	return true;
}

/** A name as it is compared. */
std::string PlainName(std::string name)
{
	name.resize(std::min(name.find('\0'), name.size()));
	std::ranges::replace(name, '\\', '/'); // packed on another system
	strtolower(name);
	return name;
}

/** Completes an entry, which may have got its names before, from its header. */
void ReadHeader(const TarHeader &header, TarEntry &entry)
{
	const bool has_prefix = header.prefix[0] != '\0' && std::memcmp(header.magic, "ustar", 6) == 0; // else times
	if (entry.name.empty()) entry.name = (has_prefix ? Field(header.prefix) + '/' : "") + Field(header.name);
	if (entry.link_target.empty()) entry.link_target = Field(header.linkname);
	entry.name = PlainName(std::move(entry.name));
	entry.link_target = PlainName(std::move(entry.link_target));
	if (header.typeflag != '\0') entry.type = header.typeflag;
	if (entry.type == TAR_FILE && entry.name.ends_with('/')) entry.type = TAR_DIRECTORY;
}

/** Reads an archive from header to header. False when it is damaged, no archive at all, or has too many names. */
bool ReadContents(const std::string &tarname, TarContents &contents, size_t max_names = SIZE_MAX)
{
	constexpr size_t USUAL_NAMES = 256; // letters of a name, and of that to which it leads
	size_t archive_size = 0;
	const FileHandle file = FioFOpenFile(tarname, "rb", NO_DIRECTORY, &archive_size);
	if (file == nullptr) return false;

	TarHeader header;
	TarEntry entry;
	size_t pos = 0;
	while (std::fread(&header, 1, BLOCK_SIZE, file.get()) == BLOCK_SIZE) {
		pos += BLOCK_SIZE;
		const char *begin = reinterpret_cast<const char *>(&header);
		if (!IsHeader(header)) return false;
		if (IsAllZero(begin, begin + BLOCK_SIZE)) continue;

		const size_t size = std::strtoull(Field(header.size).c_str(), nullptr, 8);
		if (size > archive_size - pos) return false;
		if (!ReadLongNames(file.get(), header.typeflag, size, entry)) {
			ReadHeader(header, entry);
			entry.size = size;
			entry.position = pos;
			if (entry.type != TAR_DIRECTORY) {
				contents.names += 1 + (entry.name.size() + entry.link_target.size()) / USUAL_NAMES;
			}
			if (contents.names > max_names) return false;

			const std::optional<std::string> name = Follow("", entry.name);
			if (!name.has_value()) DEBUG(misc, 1, "Ignoring entry outside of its tar: %s", entry.name.c_str());
			entry.name = name.value_or("");
			if (!entry.name.empty()) AddEntry(contents, entry);
			entry = {};
		}

		pos += Align(size, BLOCK_SIZE);
		if (std::fseek(file.get(), static_cast<long>(pos), SEEK_SET) != 0) return false;
	}
	std::erase_if(contents.links, [&contents](const auto &link) {
		const auto twin = contents.files.find(link.second);
		if (twin == contents.files.end()) return false;
		AddTwin(contents, link.first, twin->second);
		return true;
	});
	return true;
}

/** The same for an archive that a stranger made: a small one fills neither the memory nor the disk. */
bool ReadForeignContents(const std::string &tarname, TarContents &contents)
{
	constexpr size_t MAX_LINKED_SIZE = 256 << 20;
	constexpr size_t MAX_NAMES = 10'000;
	return ReadContents(tarname, contents, MAX_NAMES) && contents.linked_size <= MAX_LINKED_SIZE;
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

/** The first file of a name; with `tar`, in that archive alone. */
const TarFileListEntry *FindNamed(const std::string &name, const std::string *tar)
{
	for (auto [file, end] = _tar_filelist.equal_range(name); file != end; ++file) {
		if (tar == nullptr || file->second.tar_filename == *tar) return &file->second;
	}
	return nullptr;
}

/** The same, also through a link. */
const TarFileListEntry *FindLinked(const std::string &filename, const std::string *tar)
{
	const std::string name = PlainName(filename);
	const TarFileListEntry *found = FindNamed(name, tar);
	for (const auto &[src, link] : _tar_linklist) {
		if (found != nullptr) break; // no archive's link hides the files of others
		if (!name.starts_with(src) || (tar != nullptr && link.tar_filename != *tar)) continue;
		found = FindNamed(link.dest + name.substr(src.size()), &link.tar_filename);
	}
	return found;
}

/** A file by a path on which its archive stands like a folder. */
const TarFileListEntry *FindByPath(const std::string &path)
{
	for (size_t slash = path.find('/'); slash != std::string::npos; slash = path.find('/', slash + 1)) {
		const std::string folder = path.substr(0, slash);
		if (!StrEqualsIgnoreCase(FileExtension(folder), ".tar")) continue;
		const auto tar = _tar_list.find(folder);
		if (tar != _tar_list.end()) return FindLinked(path.substr(slash + 1), &tar->first);
	}
	return nullptr;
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
	TarListEntry &tar = _tar_list[filename];
	tar.first_dir = contents.first_dir;
	for (const auto &[name, entry] : contents.files) {
		if (entry.size == 0) continue;
		DEBUG(misc, 6, "Found file in tar: %s (%zu bytes, %zu offset)", name.c_str(), entry.size, entry.position);
		tar.files.push_back(_tar_filelist.insert({name, {filename, entry.size, entry.position}}));
	}
	if (!complete) {
		DEBUG(misc, 0, "The file '%s' isn't a valid tar-file", filename.c_str());
		return false;
	}

	DEBUG(misc, 1, "Found tar '%s' with %zu new files", filename.c_str(), tar.files.size());
	for (const auto &[src, dest] : contents.links) {
		DEBUG(misc, 6, "Found link in tar: %s -> %s", src.c_str(), dest.c_str());
		_tar_linklist.insert({src + '/', {filename, dest.empty() ? "" : dest + '/'}});
	}
	return true;
}

void ForgetTar(const std::string &tarname)
{
	const auto tar = _tar_list.find(tarname);
	if (tar == _tar_list.end()) return;
	for (const auto &file : tar->second.files) _tar_filelist.erase(file);
	std::erase_if(_tar_linklist, [&tarname](const auto &link) { return link.second.tar_filename == tarname; });
	_tar_list.erase(tar);
}

const TarFileListEntry *FindTarFile(const std::string &filename, Subdirectory subdir)
{
	const TarFileListEntry *found = FindByPath(filename);
	for (const std::string &path : _searchpaths) {
		if (found != nullptr || subdir == NO_DIRECTORY) break;
		if (!path.empty()) found = FindByPath(path + _subdirs[subdir] + filename);
	}
	return found != nullptr ? found : FindLinked(filename, nullptr);
}

bool IsInSeveralTars(const std::string &name) { return _tar_filelist.count(PlainName(name)) > 1; }

FileHandle FioFOpenFileTar(const TarFileListEntry &entry, size_t *size)
{
	if (size != nullptr) *size = entry.size;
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

std::optional<std::string> FioTarFirstDir(const std::string &tarname)
{
	const auto tar = _tar_list.find(tarname);
	if (tar == _tar_list.end() || tar->second.first_dir.empty()) return std::nullopt;
	return tar->second.first_dir;
}

std::vector<std::string> FioTarFileNames(const std::string &tarname)
{
	std::vector<std::string> names;
	const auto tar = _tar_list.find(tarname);
	if (tar == _tar_list.end()) return names;
	for (const auto &file : tar->second.files) names.push_back(file->first);
	return names;
}

bool ExtractTar(const std::string &tarname)
{
	const std::string directory = DirectoryOf(tarname);
	const FileHandle archive(std::fopen(tarname.c_str(), "rb"));
	TarContents contents;
	if (directory.empty() || archive == nullptr || !ReadForeignContents(tarname, contents)) return false;

	/* On disk there are no links: what had two names becomes two files. */
	DEBUG(misc, 8, "Extracting %s to directory %s", tarname.c_str(), directory.c_str());
	for (const auto &[name, entry] : contents.files) {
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
