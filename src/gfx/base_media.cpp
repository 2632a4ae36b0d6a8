/** Reading the descriptions of base sets, and choosing among those found. */
#include "gfx/base_media.h"

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "base/string_func.h"
#include "files/file_digest.h"
#include "files/ini.h"
#include "gfx/addons.h"

/* What is particular to each kind. */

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

struct KindWords {
	const char *kind; ///< as messages call it
	const char *extension;
	bool in_archives;
};
template <class T>
constexpr KindWords WORDS = {};
template <>
constexpr KindWords WORDS<GraphicsSet> = {"graphics", ".qbg", true};
template <>
constexpr KindWords WORDS<SoundsSet> = {"sounds", ".qbs", true};
template <>
constexpr KindWords WORDS<MusicSet> = {"music", ".qbm", false};

/* Reading descriptions. */

/** A value that must be there; null, and a message, when it isn't. */
const std::string *GetMetadata(IniFile &ini, const char *key, const char *kind, const std::string &full_filename)
{
	const IniItem *item = ini.GetGroup("metadata").GetItem(key);
	if (item != nullptr && item->value.has_value() && !item->value->empty()) return &*item->value;
	DEBUG(grf, 0, "Base %sset detail loading: %s field missing.", kind, key);
	DEBUG(grf, 0, "  Is %s readable for the user running Quarvex?", full_filename.c_str());
	return nullptr;
}

std::string GetOrigin(IniFile &ini, const std::string &filename)
{
	IniGroup &origin = ini.GetGroup("origin");
	const IniItem *item = origin.GetItem(filename);
	if (item == nullptr) item = origin.GetItem("default");
	if (item != nullptr) return item->value.value_or("");
	DEBUG(grf, 1, "No origin warning message specified for: %s", filename.c_str());
	return "";
}

} // namespace

MD5File::ChecksumResult MD5File::CheckMD5(Subdirectory subdir) const
{
	const std::optional<Md5Digest> digest = CalcFileMD5(this->filename, subdir);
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
		if (!item.name.starts_with(TRANSLATED)) continue;
		this->description.emplace_back(item.name.substr(TRANSLATED.size()), item.value.value_or(""));
	}

	const std::string *letters = GetMetadata(ini, "shortname", kind, full_filename);
	if (letters == nullptr) return false;
	this->shortname = 0;
	for (size_t i = 0; i < std::min<size_t>(4, letters->size()); i++) {
		this->shortname |= static_cast<uint32_t>(static_cast<uint8_t>((*letters)[i])) << 8 * i;
	}

	const std::string *number = GetMetadata(ini, "version", kind, full_filename);
	if (number == nullptr) return false;
	this->version = static_cast<uint32_t>(std::strtol(number->c_str(), nullptr, 10));

	const IniItem *last_choice = ini.GetGroup("metadata").GetItem("fallback");
	this->fallback = last_choice != nullptr && last_choice->value != "0" && last_choice->value != "false";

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
	const bool unnamed = item != nullptr && (!item->value.has_value() || item->value->empty());
	if (item == nullptr || (unnamed && !allow_unnamed)) {
		DEBUG(grf, 0, "No %s file for: %s (in %s)", WORDS<T>.kind, file_names[i], source);
		return false;
	}
	if (unnamed) {
		file = {};
		this->files_present++;
		this->files_valid++;
		return true;
	}

	const std::string &filename = *item->value;
	if (!IsBelow(filename) || filename.find('\\') != std::string::npos) {
		DEBUG(grf, 0, "%s of %s does not lie beside it", filename.c_str(), source);
		return false;
	}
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
	file.filename = path + filename;
	file.origin_text = GetOrigin(ini, filename);

	const MD5File::ChecksumResult result = file.CheckMD5(SUBDIR);
	if (result != MD5File::CR_NO_FILE) this->files_present++;
	if (result == MD5File::CR_MATCH) this->files_valid++;
	return true;
}

bool GraphicsSet::FillSetDetails(IniFile &ini, const std::string &path, const std::string &full_filename)
{
	if (!BaseSet::FillSetDetails(ini, path, full_filename, false)) return false;
	const std::string *value = GetMetadata(ini, "palette", WORDS<GraphicsSet>.kind, full_filename);
	if (value == nullptr) return false;
	this->palette = (*value)[0] == 'D' || (*value)[0] == 'd' ? PAL_DOS : PAL_WINDOWS;
	return true;
}

/* Finding sets. */

template <class T>
typename BaseMedia<T>::Sets BaseMedia<T>::available_sets;
template <class T>
typename BaseMedia<T>::Sets BaseMedia<T>::duplicate_sets;
template <class T>
T *BaseMedia<T>::used_set;

template <class T>
void BaseMedia<T>::FindSets()
{
	BaseMedia<T> scanner;
	scanner.Scan(GetExtension(), T::SUBDIR, WORDS<T>.in_archives);
}

template <class T>
const char *BaseMedia<T>::GetExtension()
{
	return WORDS<T>.extension;
}

template <class T>
bool BaseMedia<T>::AddFile(const std::string &filename, size_t basepath_length)
{
	const char *const kind = WORDS<T>.kind;
	DEBUG(grf, 1, "Checking %s for base %s set", filename.c_str(), kind);

	IniFile ini;
	std::string path = filename.substr(std::min(basepath_length, filename.size()));
	path.resize(path.rfind('/') + 1); // the folder alone; nothing without one
	std::unique_ptr<T> set = std::make_unique<T>();
	if (!ini.LoadFromDisk(filename, T::SUBDIR) || !set->FillSetDetails(ini, path, filename)) return false;

	const auto log = [kind](const char *what, const T &set, const char *why) {
		DEBUG(grf, 1, "%s %s (%u) as base %s set%s", what, set.name.c_str(), set.version, kind, why);
	};
	const auto duplicate = std::find_if(available_sets.begin(), available_sets.end(),
		[&set](const auto &other) { return other->name == set->name || other->shortname == set->shortname; });
	if (duplicate == available_sets.end()) {
		log("Adding", *set, "");
		available_sets.push_back(std::move(set));
		return true;
	}

	const T &old = **duplicate;
	const bool better =
		old.files_valid != set->files_valid ? old.files_valid < set->files_valid : old.version < set->version;
	if (better) {
		if (used_set == duplicate->get()) used_set = set.get();
		std::swap(*duplicate, set);
		log("Removing", *set, " (duplicate)");
		log("Adding", **duplicate, "");
	} else {
		log("Not adding", *set, " (duplicate)");
	}
	duplicate_sets.insert(duplicate_sets.begin(), std::move(set));
	return better;
}

/* Choosing. */

/** Among sets that are equally good, one that fits the player's palette. */
template <class T>
static bool FitsBetter(const T &, const T &)
{
	return false;
}
static bool FitsBetter(const GraphicsSet &set, const GraphicsSet &best)
{
	return best.palette != _use_palette && set.palette == _use_palette;
}

template <class T>
static bool IsBetter(const T &set, const T &best)
{
	if (best.fallback && !set.fallback) return true;
	if (best.files_valid != set.files_valid) return best.files_valid < set.files_valid;
	return (best.shortname == set.shortname && best.version < set.version) || FitsBetter(set, best);
}

template <class T>
bool BaseMedia<T>::DetermineBestSet()
{
	if (used_set != nullptr) return true;
	for (const std::unique_ptr<T> &set : available_sets) {
		if (set->IsComplete() && (used_set == nullptr || IsBetter(*set, *used_set))) used_set = set.get();
	}
	return used_set != nullptr;
}

template <class T>
bool BaseMedia<T>::SetSet(const std::string &name)
{
	if (name.empty()) {
		if (!DetermineBestSet()) return false;
	} else {
		const auto set = std::find_if(
			available_sets.begin(), available_sets.end(), [&name](const auto &other) { return other->name == name; });
		if (set == available_sets.end()) return false;
		used_set = set->get();
	}
	CheckExternalFiles();
	return true;
}

/* What the player sees of them. */

template <class T>
int BaseMedia<T>::GetNumSets()
{
	return static_cast<int>(std::count_if(available_sets.begin(), available_sets.end(),
		[](const auto &set) { return set->IsComplete() || set.get() == used_set; }));
}

template <class T>
int BaseMedia<T>::GetIndexOfUsedSet()
{
	int index = 0;
	for (const std::unique_ptr<T> &set : available_sets) {
		if (set.get() == used_set) return index;
		if (set->IsComplete()) index++;
	}
	return -1;
}

template <class T>
const T *BaseMedia<T>::GetSet(int index)
{
	int left = index;
	for (const std::unique_ptr<T> &set : available_sets) {
		if (!set->IsComplete() && set.get() != used_set) continue;
		if (left-- == 0) return set.get();
	}
	error("Base%s::GetSet(): index %d out of range", WORDS<T>.kind, index);
}

template <class T>
void BaseMedia<T>::GetSetsList(std::string &text)
{
	text += str_fmt("List of %s sets:\n", WORDS<T>.kind);
	for (const std::unique_ptr<T> &set : available_sets) {
		text += str_fmt("%18s: %s", set->name.c_str(), set->description[0].second.c_str());
		const int missing = static_cast<int>(T::NUM_FILES - set->files_present);
		const int invalid = static_cast<int>(T::NUM_FILES - set->files_valid);
		if (missing > 0) {
			text += str_fmt(" (unuseable: %i missing file%s)", missing, missing == 1 ? "" : "s");
		} else if (invalid > 0) {
			text += str_fmt(" (%i corrupt file%s)", invalid, invalid == 1 ? "" : "s");
		}
		text += '\n';
	}
	text += '\n';
}

template <class T>
bool BaseMedia<T>::HasSet(uint32_t shortname, const Md5Digest *md5sum)
{
	const auto is_it = [shortname, md5sum](const std::unique_ptr<T> &set) {
		if (set->shortname != shortname || !set->IsComplete()) return false;
		Md5Digest all{};
		for (const MD5File &file : set->files) {
			for (size_t i = 0; i < all.size(); i++) all[i] ^= file.hash[i];
		}
		return md5sum == nullptr || all == *md5sum;
	};
	return std::any_of(available_sets.begin(), available_sets.end(), is_it) ||
		   std::any_of(duplicate_sets.begin(), duplicate_sets.end(), is_it);
}

template class BaseMedia<GraphicsSet>;
template class BaseMedia<SoundsSet>;
template class BaseMedia<MusicSet>;
template struct BaseSet<GraphicsSet, 6, DATA_DIR>;
template struct BaseSet<SoundsSet, 1, DATA_DIR>;
template struct BaseSet<MusicSet, 31, GM_DIR>;

/** Tells which files of a set are no good. */
template <class T>
static void WarnOfBrokenFiles(const T &set, const char *kind)
{
	if (set.IsValid()) return;
	std::string text = str_fmt(
		"Trying to load %s set '%s', but it is incomplete. The game will probably not run correctly until you properly "
		"install this set or select another one. See section 4.1 of readme.txt.\n\nThe following files are corrupted "
		"or missing:\n",
		kind, set.name.c_str());
	for (const MD5File &file : set.files) {
		if (file.filename.empty()) continue;
		const MD5File::ChecksumResult result = file.CheckMD5(T::SUBDIR);
		if (result == MD5File::CR_MATCH) continue;
		text += str_fmt("\t%s is %s (%s)\n", file.filename.c_str(),
			result == MD5File::CR_MISMATCH ? "corrupt" : "missing", file.origin_text.c_str());
	}
	ShowInfoF("%s", text.c_str());
}

void CheckExternalFiles()
{
	const GraphicsSet *graphics = BaseGraphics::GetUsedSet();
	const SoundsSet *sounds = BaseSounds::GetUsedSet();
	if (graphics == nullptr || sounds == nullptr) return;

	BaseGraphics::DeterminePalette();
	DEBUG(grf, 1, "Using the %s base graphics set with the %s palette", graphics->name.c_str(),
		_use_palette == PAL_DOS ? "DOS" : "Windows");
	WarnOfBrokenFiles(*graphics, "graphics");
	WarnOfBrokenFiles(*sounds, "sound");
}

void BaseGraphics::DeterminePalette()
{
	if (_use_palette >= PAL_AUTODETECT) _use_palette = GetUsedSet()->palette;
	SetPaletteRemap();
	UpdateNewGRFConfigPalette();
}
