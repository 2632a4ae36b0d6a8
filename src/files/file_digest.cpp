/** Computing digests, and the list of those that are known: in each line a digest, and what file it belongs to. */
#include "files/file_digest.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <map>
#include <string_view>

#include "base/string_func.h"

namespace {

// Finds a file's digest in a list kept in the personal directory, or else by reading the file.
// CalcFileMD5 opens the file, has Describe put its state into words, and looks these up in
// Known(), which reads the list at its first call; _personal_dir has to be set by then. New
// digests stay in memory until KeepDigests writes them.
constexpr size_t MAX_LIST_BYTES = 1 << 20;
constexpr size_t DIGEST_DIGITS = 32;

/** A file may change again before its clock has moved on. */
constexpr time_t SECONDS_TO_SETTLE = 3;

struct KnownDigest {
	Md5Digest digest;
	bool wanted; ///< since the program's start
};
using KnownDigests = std::map<std::string, KnownDigest, std::less<>>;

bool _has_new_digests;

std::string GetListName() { return _personal_dir + "digests.txt"; }

KnownDigests ReadList()
{
	KnownDigests known;
	const std::optional<std::vector<uint8_t>> bytes = ReadFileToMem(GetListName(), MAX_LIST_BYTES);
	if (!bytes.has_value()) return known;
	std::string_view list(reinterpret_cast<const char *>(bytes->data()), bytes->size());
	while (!list.empty()) {
		const std::string_view line = list.substr(0, list.find('\n'));
		// The last line may lack its line feed; the minimum then keeps the cut within the text.
		list.remove_prefix(std::min(line.size() + 1, list.size()));
		const std::optional<Md5Digest> digest = ParseMd5(line);
		// The key is all that follows the digits, with the blank that Describe puts first, so it
		// equals a fresh description. Entries start as unwanted, and are dropped at the next
		// writing unless somebody asks for them.
		if (digest.has_value()) known[std::string(line.substr(DIGEST_DIGITS))] = {*digest, false};
	}
	return known;
}

KnownDigests &Known()
{
	static KnownDigests known = ReadList();
	return known;
}

/** What changes with a file's bytes; empty when that isn't sure. */
std::string Describe(FILE *file, size_t size, const std::string &filename, Subdirectory subdir)
{
	struct stat info;
	// A line feed in the name would split the entry in the list.
	if (fstat(fileno(file), &info) != 0 || filename.find('\n') != std::string::npos) return "";
	if (std::abs(std::time(nullptr) - info.st_mtime) < SECONDS_TO_SETTLE) return "";
	// The position is part of it, so that two stretches of the same file are told apart.
	return str_fmt(" %lld.%09ld %ld+%zu %d/", static_cast<long long>(info.st_mtim.tv_sec),
			   static_cast<long>(info.st_mtim.tv_nsec), std::ftell(file), size, subdir) +
		   filename;
}

} // namespace

Md5Digest CalcMD5(FILE *file, size_t size)
{
	Md5 md5;
	uint8_t buffer[4096];
	while (size > 0) {
		const size_t read = std::fread(buffer, 1, std::min(size, sizeof(buffer)), file);
		// A file that ends early gives the digest of what could be read.
		if (read == 0) break;
		md5.Append(buffer, read);
		size -= read;
	}
	return md5.Finish();
}

std::optional<Md5Digest> CalcFileMD5(const std::string &filename, Subdirectory subdir)
{
	size_t size;
	const FileHandle file = FioFOpenFile(filename, "rb", subdir, &size);
	if (file == nullptr) return std::nullopt;

	// Has to come before CalcMD5, whose reading moves the position that is described.
	const std::string description = Describe(file.get(), size, filename, subdir);
	if (description.empty()) return CalcMD5(file.get(), size);
	const auto known = Known().find(description);
	if (known != Known().end()) {
		known->second.wanted = true;
		return known->second.digest;
	}
	_has_new_digests = true;
	const Md5Digest digest = CalcMD5(file.get(), size);
	Known()[description] = {digest, true};
	return digest;
}

void KeepDigests()
{
	// When all digests were known the list stays as it is, with its unwanted entries.
	if (!_has_new_digests) return;
	_has_new_digests = false;
	std::string list;
	for (const auto &[description, known] : Known()) {
		if (known.wanted) list += md5sumToString(known.digest) + description + '\n';
	}
	FioReplaceFile(GetListName(), list); // without it, the next start takes longer
}
