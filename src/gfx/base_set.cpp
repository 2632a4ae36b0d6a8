/** Reading the descriptions of base sets, and looking whether their files are there and whole. */
#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "base/string_func.h"
#include "files/file_digest.h"
#include "files/ini.h"
#include "gfx/base_set_words.h"

// Turns a description into a filled set. FillSetDetails reads the metadata, then has
// FillFileDetails look at one data file after another, compare it with its listed digest and count
// it as present or valid. A required entry that is missing or malformed makes the reading fail,
// whereas an absent or altered data file only lowers the counts, so that a broken set can still be
// listed. These names give the order of the `files` array, so for graphics they must stay in step
// with the enumeration in GraphicsSet.
template <>
const std::array<const char *, 6> BaseSet<GraphicsSet, 6, DATA_DIR>::file_names = {
	"base", "logos", "arctic", "tropical", "toyland", "extra"};

template <>
const std::array<const char *, 1> BaseSet<SoundsSet, 1, DATA_DIR>::file_names = {"samples"};

template <>
const std::array<const char *, 31> BaseSet<MusicSet, 31, GM_DIR>::file_names = {"theme", "old_0", "old_1", "old_2",
	"old_3", "old_4", "old_5", "old_6", "old_7", "old_8", "old_9", "new_0", "new_1", "new_2", "new_3", "new_4", "new_5",
	"new_6", "new_7", "new_8", "new_9", "ezy_0", "ezy_1", "ezy_2", "ezy_3", "ezy_4", "ezy_5", "ezy_6", "ezy_7", "ezy_8",
	"ezy_9"};

namespace {

/** A value that must be there; null, and a message, when it isn't. */
const std::string *GetMetadata(IniFile &ini, const char *key, const char *kind, const std::string &full_filename)
{
	const IniItem *item = ini.GetGroup("metadata").GetItem(key);
	// The result points into the item and is no copy, so it must not outlive `ini`.
	if (item != nullptr && item->value.has_value() && !item->value->empty()) return &*item->value;
	DEBUG(grf, 0, "Base %sset detail loading: %s field missing.", kind, key);
	DEBUG(grf, 0, "  Is %s readable for the user running Quarvex?", full_filename.c_str());
	return nullptr;
}

std::string GetOrigin(IniFile &ini, const std::string &filename)
{
	IniGroup &origin = ini.GetGroup("origin");
	const IniItem *item = origin.GetItem(filename);
	// The default serves only files without an entry of their own; an entry without a value gives
	// an empty text.
	if (item == nullptr) item = origin.GetItem("default");
	if (item != nullptr) return item->value.value_or("");
	DEBUG(grf, 1, "No origin warning message specified for: %s", filename.c_str());
	return "";
}

} // namespace

MD5File::ChecksumResult MD5File::CheckMD5(Subdirectory subdir) const
{
	const std::optional<Md5Digest> digest = CalcFileMD5(this->filename, subdir);
	// Whatever keeps the digest from being calculated counts as an absent file.
	if (!digest.has_value()) return CR_NO_FILE;
	return *digest == this->hash ? CR_MATCH : CR_MISMATCH;
}

template <class T, size_t NUM_FILES, Subdirectory SUBDIR>
bool BaseSet<T, NUM_FILES, SUBDIR>::FillSetDetails(
	IniFile &ini, const std::string &path, const std::string &full_filename, bool allow_unnamed_files)
{
	const char *const kind = WORDS<T>.kind;

	const std::string *name = GetMetadata(ini, "name", kind, full_filename);
	if (name == nullptr) return false;
	this->name = *name;

	const std::string *text = GetMetadata(ini, "description", kind, full_filename);
	if (text == nullptr) return false;
	this->description = {{"", *text}};
	constexpr std::string_view TRANSLATED = "description.";
	for (const IniItem &item : ini.GetGroup("metadata").items) {
		// "description.de" becomes the language "de". The plain "description" lacks the dot, so it
		// is not added a second time.
		if (!item.name.starts_with(TRANSLATED)) continue;
		this->description.emplace_back(item.name.substr(TRANSLATED.size()), item.value.value_or(""));
	}

	const std::string *letters = GetMetadata(ini, "shortname", kind, full_filename);
	if (letters == nullptr) return false;
	this->shortname = 0;
	for (size_t i = 0; i < std::min<size_t>(4, letters->size()); i++) {
		// The first letter goes into the lowest byte: "ABCD" gives 0x44434241, and "AB" gives
		// 0x4241. The inner cast keeps letters above 127 from being sign-extended over the other
		// bytes.
		this->shortname |= static_cast<uint32_t>(static_cast<uint8_t>((*letters)[i])) << 8 * i;
	}

	const std::string *number = GetMetadata(ini, "version", kind, full_filename);
	if (number == nullptr) return false;
	// Reading stops at the first character that is no digit: "12b" gives 12, and a text without a
	// number gives 0.
	this->version = static_cast<uint32_t>(std::strtol(number->c_str(), nullptr, 10));

	const IniItem *last_choice = ini.GetGroup("metadata").GetItem("fallback");
	// The key alone is enough: an absent value differs from both strings, so it counts as true.
	this->fallback = last_choice != nullptr && last_choice->value != "0" && last_choice->value != "false";

	// FillFileDetails only adds to these, so they have to start from zero.
	this->files_present = 0;
	this->files_valid = 0;
	for (size_t i = 0; i < NUM_FILES; i++) {
		if (!this->FillFileDetails(i, ini, path, full_filename, allow_unnamed_files)) return false;
	}
	return true;
}

template <class T, size_t NUM_FILES, Subdirectory SUBDIR>
bool BaseSet<T, NUM_FILES, SUBDIR>::FillFileDetails(
	size_t i, IniFile &ini, const std::string &path, const std::string &full_filename, bool allow_unnamed)
{
	const char *const source = full_filename.c_str();
	MD5File &file = this->files[i];
	const IniItem *item = ini.GetGroup("files").GetItem(file_names[i]);
	// A key without a value means that the set does without this file, unlike a key that isn't
	// there at all, which is an error.
	const bool unnamed = item != nullptr && (!item->value.has_value() || item->value->empty());
	if (item == nullptr || (unnamed && !allow_unnamed)) {
		DEBUG(grf, 0, "No %s file for: %s (in %s)", WORDS<T>.kind, file_names[i], source);
		return false;
	}
	if (unnamed) {
		// Counted as present and valid so that both totals can still reach NUM_FILES: a music set
		// that names 20 files and leaves 11 empty gets to 31. The cleared hash is all zeros and so
		// does not change the XOR in GetDigest.
		file = {};
		this->files_present++;
		this->files_valid++;
		return true;
	}

	const std::string &filename = *item->value;
	// The name is appended to the description's folder further down, so it has to stay within that
	// folder.
	if (!IsBelow(filename) || filename.find('\\') != std::string::npos) {
		DEBUG(grf, 0, "%s of %s does not lie beside it", filename.c_str(), source);
		return false;
	}
	// Digests are listed under the file's name as the description writes it, not under its key in
	// "files".
	const IniItem *sum = ini.GetGroup("md5s").GetItem(filename);
	if (sum == nullptr || !sum->value.has_value()) {
		DEBUG(grf, 0, "No MD5 checksum specified for: %s (in %s)", filename.c_str(), source);
		return false;
	}
	const std::optional<Md5Digest> digest = ParseMd5(*sum->value);
	if (!digest.has_value()) {
		DEBUG(grf, 0, "Malformed MD5 checksum specified for: %s (in %s)", filename.c_str(), source);
		return false;
	}
	file.hash = *digest;
	const std::string folder = DirectoryOf(full_filename);
	// `path` is the tail of the folder, so the difference is the length of the base path: for
	// "/data/abc/" and "abc/" it is 10 - 4 = 6.
	file.filename = FioGetOwnName(folder + filename, folder.size() - path.size(), SUBDIR);
	file.origin_text = GetOrigin(ini, filename);

	const MD5File::ChecksumResult result = file.CheckMD5(SUBDIR);
	// A file with the wrong digest adds to the first count only, which makes a set complete but
	// not valid.
	if (result != MD5File::CR_NO_FILE) this->files_present++;
	if (result == MD5File::CR_MATCH) this->files_valid++;
	return true;
}

template <class T, size_t NUM_FILES, Subdirectory SUBDIR>
Md5Digest BaseSet<T, NUM_FILES, SUBDIR>::GetDigest() const
{
	Md5Digest all{};
	for (const MD5File &file : this->files) {
		// Uses the listed digests, so damaged files on disk do not change the result, and neither
		// does the order of the files.
		for (size_t i = 0; i < all.size(); i++) all[i] ^= file.hash[i];
	}
	return all;
}

bool GraphicsSet::FillSetDetails(IniFile &ini, const std::string &path, const std::string &full_filename)
{
	// Passes false because a graphics set must name all of its files. The call is qualified
	// because this function hides the one in the base.
	if (!BaseSet::FillSetDetails(ini, path, full_filename, false)) return false;
	const std::string *value = GetMetadata(ini, "palette", WORDS<GraphicsSet>.kind, full_filename);
	if (value == nullptr) return false;
	// Only the first letter matters, and anything but a D means Windows. GetMetadata refuses empty
	// values, so there is a first letter.
	this->palette = (*value)[0] == 'D' || (*value)[0] == 'd' ? PAL_DOS : PAL_WINDOWS;
	return true;
}

template struct BaseSet<GraphicsSet, 6, DATA_DIR>;
template struct BaseSet<SoundsSet, 1, DATA_DIR>;
template struct BaseSet<MusicSet, 31, GM_DIR>;
