/** The kinds, a row for each; what an archive holds is found out as the search for installed things does it. */
#include "network/content_kinds.h"

#include <algorithm>
#include <functional>
#include <string_view>

#include "ai/ai.h"
#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "files/file_digest.h"
#include "files/fios.h"
#include "files/ini.h"
#include "gfx/base_media.h"
#include "gui/options/newgrf_gui.h"
#include "newgrf/grf_config.h"
#include "window/window_func.h"

namespace {

using Files = ContentKind::Files;

// The entry's size goes along to the summing, so the sum covers as many bytes as the archive's
// list gives for this file.
Md5Digest DigestOf(const TarFileListEntry &entry)
{
	const FileHandle file = FioFOpenFileTar(entry);
	return file != nullptr ? CalcMD5(file.get(), entry.size) : Md5Digest{};
}

/* Base sets. */

template <class Set>
bool HasBaseSet(const ContentInfo &ci, bool exact)
{
	return BaseMedia<Set>::HasSet(ci.unique_id, exact ? &ci.md5sum : nullptr);
}

/** Whether an archive holds the files that a description names. */
template <class Set>
bool IsWhole(const Set &set, const Files &files)
{
	// One missing or altered file is enough to refuse the set. The names go to lower case first,
	// because the lookup in `files` is exact to the letter.
	return std::ranges::all_of(set.files, [&files](const MD5File &file) {
		std::string name = file.filename;
		strtolower(name);
		const auto entry = files.find(name);
		// An empty name stands for a file that the set does without, so it passes whatever the
		// lookup gave.
		return name.empty() || (entry != files.end() && DigestOf(entry->second) == file.hash);
	});
}

// Tries each file with the set's extension as a description. It has to name the right set and
// digest, and the archive has to hold the files it lists.
template <class Set>
bool IsBaseSet(const Files &files, const ContentInfo &ci)
{
	// 65536 bytes. The size is the archive's own claim and decides how much memory is taken below,
	// so larger entries are passed over before that.
	constexpr size_t MAX_DESCRIPTION_SIZE = 1 << 16;
	return std::ranges::any_of(files, [&files, &ci](const auto &named) {
		const auto &[name, entry] = named;
		if (FileExtension(name) != BaseMedia<Set>::GetExtension() || entry.size > MAX_DESCRIPTION_SIZE) return false;
		const FileHandle file = FioFOpenFileTar(entry);
		std::string text(entry.size, '\0');
		if (file == nullptr || std::fread(text.data(), 1, text.size(), file.get()) != text.size()) return false;

		IniFile ini;
		ini.Parse(text);
		Set set;
		if (!set.FillSetDetails(ini, DirectoryOf(name), name)) return false;
		// `IsWhole` stands last because it sums the files one by one; a description of another set
		// never gets that far.
		return set.shortname == ci.unique_id && set.GetDigest() == ci.md5sum && IsWhole(set, files);
	});
}

template <class Set>
void RenewBaseSets()
{
	BaseMedia<Set>::FindSets();
	SetWindowDirty(WCL_OPTIONS_DIALOG, 0);
}

/* Add-ons. */

bool HasNewGRF(const ContentInfo &ci, bool exact)
{
	// The record has the number's bytes in the opposite order from the add-on list: 0x44440101 is
	// looked up as 0x01014444.
	return FindGRFConfig(ByteSwap(ci.unique_id), exact ? &ci.md5sum : nullptr) != nullptr;
}

bool IsNewGRF(const Files &files, const ContentInfo &ci)
{
	return std::ranges::any_of(files, [&ci](const auto &named) {
		return FileExtension(named.first) == ".grf" && DigestOf(named.second) == ci.md5sum;
	});
}

void RenewNewGRFs()
{
	ScanNewGRFFiles();
	InvalidateWindowClassesData(WCL_SAVELOAD);
	InvalidateWindowData(WCL_OPTIONS_DIALOG, 0, NEWGRF_WAS_DOWNLOADED);
}

/* Scripts. */

bool IsScript(const Files &files, const ContentInfo &ci)
{
	// The digests of the scripts are joined by exclusive or, so the order of the files doesn't
	// matter: first bytes 0x5A and 0x0F give 0x55. Names don't count.
	Md5Digest all{};
	for (const auto &[name, entry] : files) {
		if (FileExtension(name) != ".nut" || entry.size == 0) continue;
		std::ranges::transform(all, DigestOf(entry), all.begin(), std::bit_xor());
	}
	return all == ci.md5sum;
}

void RenewScripts()
{
	AI::Rescan();
	InvalidateWindowClassesData(WCL_AI_DEBUG);
}

/* Worlds. */

bool HasWorld(const ContentInfo &ci, bool exact) { return exact ? HasScenario(ci.md5sum) : HasScenario(ci.unique_id); }

/** The file beside a world tells its number. */
bool IsWorld(const Files &files, const ContentInfo &ci)
{
	// A world "alps.scn" counts only with "alps.scn.id" beside it. That is looked up first, which
	// spares summing the other files.
	return std::ranges::any_of(files,
		[&](const auto &named) { return files.contains(named.first + ".id") && DigestOf(named.second) == ci.md5sum; });
}

void RenewWorlds()
{
	ScanScenarios();
	InvalidateWindowData(WCL_SAVELOAD, 0);
}

// The order is that of `ContentType`, as the type is the index: CONTENT_SCENARIO is 5 and finds
// row 4, counted from 0.
constexpr ContentKind KINDS[] = {
	/* folder, is it installed?, is it in an archive?, find out anew */
	{DATA_DIR, HasBaseSet<GraphicsSet>, IsBaseSet<GraphicsSet>, RenewBaseSets<GraphicsSet>},
	{DATA_DIR, HasNewGRF, IsNewGRF, RenewNewGRFs},
	{AI_DIR, AI::HasAI, IsScript, RenewScripts},
	{AI_LIBRARY_DIR, AI::HasAI, IsScript, RenewScripts},
	{SCENARIO_DIR, HasWorld, IsWorld, RenewWorlds},
	{HEIGHTMAP_DIR, HasWorld, IsWorld, RenewWorlds},
	{DATA_DIR, HasBaseSet<SoundsSet>, IsBaseSet<SoundsSet>, RenewBaseSets<SoundsSet>},
	{GM_DIR, HasBaseSet<MusicSet>, IsBaseSet<MusicSet>, RenewBaseSets<MusicSet>},
};
// 9 - 1 = 8 rows. This notices a missing row, but not two that have changed places.
static_assert(std::size(KINDS) == CONTENT_ALL_TYPES - CONTENT_BASE_GRAPHICS);

} // namespace

// The type has to be from 1 to 8, the range that `ContentInfo::IsValid` accepts; it isn't checked
// here.
const ContentKind &GetContentKind(ContentType type) { return KINDS[type - CONTENT_BASE_GRAPHICS]; }
