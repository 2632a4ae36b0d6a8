/** Finding base sets, and choosing among those found. */
#include "gfx/base_media.h"

#include <algorithm>

#include "base/log.h"
#include "base/string_func.h"
#include "files/ini.h"
#include "gfx/addons.h"
#include "gfx/base_set_words.h"

// Keeps, for each kind of base set, the sets that were found and the one in use. FindSets scans
// for description files, and AddFile reads each and sorts the result into available_sets or
// duplicate_sets. SetSet then picks among the available ones, by name or by merit, and has
// CheckExternalFiles settle the palette and report broken files. The two vectors own the sets,
// while used_set only points at one of them, so code that replaces a set has to keep that pointer
// right.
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
	// Cuts off the base path: for "/data/abc/x.qbg" and a length of 6, "abc/x.qbg" remains, and
	// the next line shortens it to "abc/". The min keeps substr from throwing when the length
	// exceeds the name.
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
	// The number of valid files counts before the version: version 3 with 5 valid files loses to
	// version 2 with 6. On a full tie the set found first stays.
	const bool better =
		old.files_valid != set->files_valid ? old.files_valid < set->files_valid : old.version < set->version;
	if (better) {
		// Has to happen before the swap, while `set` still holds the newcomer. Afterwards `set`
		// owns the old one, which would leave used_set pointing at a duplicate.
		if (used_set == duplicate->get()) used_set = set.get();
		std::swap(*duplicate, set);
		log("Removing", *set, " (duplicate)");
		log("Adding", **duplicate, "");
	} else {
		log("Not adding", *set, " (duplicate)");
	}
	// The loser is kept rather than freed, because HasSet searches the duplicates as well.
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
// Being no template, this overload is preferred for graphics sets; the other kinds get the one
// above. It is true only if `best` does not fit, so among several that fit the first one stays.
static bool FitsBetter(const GraphicsSet &set, const GraphicsSet &best)
{
	return best.palette != _use_palette && set.palette == _use_palette;
}

template <class T>
static bool IsBetter(const T &set, const T &best)
{
	// A regular set replaces a fallback even if it has fewer valid files. Versions are compared
	// only between sets of one shortname, and the palette comes last.
	if (best.fallback && !set.fallback) return true;
	if (best.files_valid != set.files_valid) return best.files_valid < set.files_valid;
	return (best.shortname == set.shortname && best.version < set.version) || FitsBetter(set, best);
}

template <class T>
bool BaseMedia<T>::DetermineBestSet()
{
	// A choice made earlier stands, so an empty name does not replace a set that is already in
	// use.
	if (used_set != nullptr) return true;
	for (const std::unique_ptr<T> &set : available_sets) {
		// The test for null must come before IsBetter, which dereferences used_set.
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
		// An unknown name leaves used_set as it was. Completeness is not asked for here, so a
		// broken set can be chosen by name.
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
		// Tested before counting, so that the set in use has an index even when it is incomplete.
		// This has to agree with the order in GetSet.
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
		// Counts down over selectable sets only: with a complete, an unused incomplete and another
		// complete set, index 1 gives the third.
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
		// A missing file is not valid either, so missing ones are reported first; the corrupt
		// count is given only when all files are present and is then exact.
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
		return md5sum == nullptr || set->GetDigest() == *md5sum;
	};
	// A version that lost to a better one still counts as being here.
	return std::any_of(available_sets.begin(), available_sets.end(), is_it) ||
		   std::any_of(duplicate_sets.begin(), duplicate_sets.end(), is_it);
}

// The member templates are defined in this file alone, so each kind needs its instantiation here,
// matching the extern declarations in the header.
template class BaseMedia<GraphicsSet>;
template class BaseMedia<SoundsSet>;
template class BaseMedia<MusicSet>;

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
		// The set keeps only counts, so each file is checked again to learn which ones are at
		// fault.
		const MD5File::ChecksumResult result = file.CheckMD5(T::SUBDIR);
		if (result == MD5File::CR_MATCH) continue;
		text += str_fmt("  %s is %s (%s)\n", file.filename.c_str(),
			result == MD5File::CR_MISMATCH ? "corrupt" : "missing", file.origin_text.c_str());
	}
	ShowInfoF("%s", text.c_str());
}

void CheckExternalFiles()
{
	const GraphicsSet *graphics = BaseGraphics::GetUsedSet();
	const SoundsSet *sounds = BaseSounds::GetUsedSet();
	// Nothing is reported until both graphics and sounds are chosen; the call after the second
	// choice does the work.
	if (graphics == nullptr || sounds == nullptr) return;

	BaseGraphics::DeterminePalette();
	DEBUG(grf, 1, "Using the %s base graphics set with the %s palette", graphics->name.c_str(),
		_use_palette == PAL_DOS ? "DOS" : "Windows");
	WarnOfBrokenFiles(*graphics, "graphics");
	WarnOfBrokenFiles(*sounds, "sound");
}

void BaseGraphics::DeterminePalette()
{
	// A value below PAL_AUTODETECT is kept. Otherwise a graphics set must be in use, since the
	// pointer is not tested here; CheckExternalFiles makes sure of that.
	if (_use_palette >= PAL_AUTODETECT) _use_palette = GetUsedSet()->palette;
	SetPaletteRemap();
	UpdateNewGRFConfigPalette();
}
