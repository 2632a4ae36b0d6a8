/** Finding add-on files, and making the list that a game uses. */
#include "newgrf/grf_config.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "files/file_digest.h"
#include "files/file_scanner.h"
#include "gfx/addons.h"
#include "gfx/palette.h"
#include "newgrf/loader.h"

// Keeps the list of installed add-ons and the lists of chosen ones. A scan reads each file found
// and fills the first list; the others own separate copies, matched to installed files by number
// and MD5 sum. A new game's list is the next game's plus the static add-ons, while the list of a
// loaded game is checked against the installed files, so a scan has to come first.
GRFConfigList _all_grfs;
GRFConfigList _grfconfig;
GRFConfigList _grfconfig_newgame;
GRFConfigList _grfconfig_static;

namespace {

/** The first three bytes of the program's own extra file, "\xFFQV"; the last one is its version. */
constexpr uint32_t QUARVEX_GRAPHICS_BASE_GRF_ID = 0x5651FF;

/** Slots to look at one file alone; pictures and add-ons in use have others. */
constexpr unsigned CONFIG_SLOT = 0;
constexpr unsigned SAFETY_SLOT = 62;

class GRFFileScanner : public FileScanner {
public:
	bool AddFile(const std::string &filename, size_t basepath_length) override
	{
		auto config = std::make_unique<GRFConfig>(FioGetOwnName(filename, basepath_length, DATA_DIR));
		if (!FillGRFDetails(config.get(), false)) return false;
		// Works only after the details are filled in, as they bring the number and the sum. Other
		// versions of the same add-on have another sum and stay in the list.
		if (FindGRFConfig(config->grfid, &config->md5sum) != nullptr) return false; // the same file elsewhere
		_all_grfs.push_back(std::move(config));
		return true;
	}
};

const std::string &GetSortName(const GRFConfig &config) { return config.name.empty() ? config.filename : config.name; }

bool GRFSorter(const std::unique_ptr<GRFConfig> &a, const std::unique_ptr<GRFConfig> &b)
{
	return StrCompareIgnoreCase(GetSortName(*a), GetSortName(*b)) < 0;
}

} // namespace

// The mask drops the version in the highest byte, so 0x015651FF and 0x025651FF both match.
bool GRFConfig::IsQuarvexBaseGRF() const { return (this->grfid & 0xFFFFFF) == QUARVEX_GRAPHICS_BASE_GRF_ID; }

/* What is installed. */

/** Tells the archives of chosen add-ons whose names others have got, too: the next start may find those first. */
static void TellArchives(const GRFConfigList &chosen)
{
	for (const std::unique_ptr<GRFConfig> &config : chosen) {
		const GRFConfig *found = FindGRFConfig(config->grfid, &config->md5sum);
		// The slash makes whole names match: "a.grf" becomes "pack.tar/a.grf", but never
		// "pack.tar/ba.grf".
		if (found != nullptr && found->filename.ends_with('/' + config->filename)) config->filename = found->filename;
	}
}

void ScanNewGRFFiles()
{
	// Destroys the entries, so pointers that FindGRFConfig gave out before are dead from here on.
	_all_grfs.clear();
	DEBUG(grf, 1, "Scanning for NewGRFs");
	const int num = GRFFileScanner().Scan(".grf", DATA_DIR);
	DEBUG(grf, 1, "Scan complete, found %d files", num);
	// Entries with equal names keep the order in which they were found, and a search without a sum
	// takes the first that fits.
	std::stable_sort(_all_grfs.begin(), _all_grfs.end(), GRFSorter);
	TellArchives(_grfconfig_newgame);
	TellArchives(_grfconfig_static);
	NetworkAfterNewGRFScan();
}

static bool CalcGRFMD5Sum(GRFConfig *config)
{
	const std::optional<Md5Digest> digest = CalcFileMD5(config->filename, DATA_DIR);
	if (digest.has_value()) config->md5sum = *digest;
	return digest.has_value();
}

bool FillGRFDetails(GRFConfig *config, bool is_static)
{
	if (!FioCheckFileExists(config->filename)) {
		config->status = GRF_STATUS_NOT_FOUND;
		return false;
	}

	LoadNewGRFFile(config, CONFIG_SLOT, GRF_STAGE_FILE_SCAN);
	// The number is known only after the first reading. A file that left it at 0 can't be told
	// from others and is no use.
	if (config->grfid == 0 || config->grfid == 0xFFFFFFFF || config->IsQuarvexBaseGRF()) return false;
	if (is_static) {
		// Only static add-ons are read a second time, in a slot of their own; this pass decides
		// about the unsafe flag tested next.
		LoadNewGRFFile(config, SAFETY_SLOT, GRF_STAGE_SAFETY_SCAN);
		if ((config->flags & GRF_FLAG_UNSAFE) != 0) return false;
	}
	config->windows_palette = _use_palette == PAL_WINDOWS;
	// Comes last, so that rejected files needn't be read for their sum.
	return CalcGRFMD5Sum(config);
}

const GRFConfig *FindGRFConfig(uint32_t grfid, const Md5Digest *md5sum)
{
	for (const std::unique_ptr<GRFConfig> &config : _all_grfs) {
		if (config->grfid == grfid && (md5sum == nullptr || config->md5sum == *md5sum)) return config.get();
	}
	return nullptr;
}

std::string *FindUnknownGRFName(uint32_t grfid, const Md5Digest &md5sum, bool create)
{
	constexpr size_t MAX_COUNT = 10'000; // strangers tell of as many as they like
	static std::map<std::pair<uint32_t, Md5Digest>, std::string> unknown_grfs;
	const auto known = unknown_grfs.find({grfid, md5sum});
	if (known != unknown_grfs.end()) return &known->second;
	if (!create) return nullptr;
	// Forgets all names at once, which ends every pointer handed out earlier. Below the limit a
	// new entry leaves the others where they are, as a map doesn't move its elements.
	if (unknown_grfs.size() >= MAX_COUNT) unknown_grfs.clear();
	return &(unknown_grfs[{grfid, md5sum}] = UNKNOWN_GRF_NAME);
}

/* Lists. */

GRFConfig *GetGRFConfig(uint32_t grfid, uint32_t mask)
{
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		// Only differing bits inside the mask count: with 0xFFFFFF, 0x015651FF finds 0x025651FF,
		// since they differ by 0x03000000.
		if (((config->grfid ^ grfid) & mask) == 0) return config.get();
	}
	return nullptr;
}

static std::unique_ptr<GRFConfig> DuplicateGRFConfig(const GRFConfig &config)
{
	auto copy = std::make_unique<GRFConfig>(config);
	// With this flag IsGoodGRFConfigList would skip the entry; without it the copy gets the name
	// and sum of the installed file.
	copy->flags &= ~GRF_FLAG_COPY;
	return copy;
}

void CopyGRFConfigList(GRFConfigList &dst, const GRFConfigList &src, bool init_only)
{
	// Built aside and moved in at the end, so `dst` may be the same list as `src`.
	GRFConfigList copies;
	for (const std::unique_ptr<GRFConfig> &config : src) {
		copies.push_back(DuplicateGRFConfig(*config));
		GRFConfigFlags &flags = copies.back()->flags;
		flags = init_only ? flags | GRF_FLAG_INIT_ONLY : flags & ~GRF_FLAG_INIT_ONLY;
	}
	dst = std::move(copies);
}

void RemoveDuplicatesFromGRFConfigList(GRFConfigList &list)
{
	for (size_t i = 0; i < list.size(); i++) {
		// The first entry of a number stays, whatever the versions: 5, 7, 5, 9 becomes 5, 7, 9.
		// The size is read anew each round because the list shrinks.
		const auto later = std::remove_if(list.begin() + i + 1, list.end(),
			[first = list[i]->grfid](const std::unique_ptr<GRFConfig> &config) { return config->grfid == first; });
		list.erase(later, list.end());
	}
}

void AppendToGRFConfigList(GRFConfigList &list, std::unique_ptr<GRFConfig> config)
{
	list.push_back(std::move(config));
	// When the number is in the list already, the new entry is the one that goes, and it is
	// destroyed here.
	RemoveDuplicatesFromGRFConfigList(list);
}

void AppendStaticGRFConfigs(GRFConfigList &list)
{
	GRFConfigList copies;
	CopyGRFConfigList(copies, _grfconfig_static, false);
	// They go behind the others, so an add-on that was chosen for the game wins over a static one
	// with the same number.
	std::move(copies.begin(), copies.end(), std::back_inserter(list));
	RemoveDuplicatesFromGRFConfigList(list);
}

void ResetGRFConfig(bool defaults)
{
	CopyGRFConfigList(_grfconfig, _grfconfig_newgame, !defaults);
	AppendStaticGRFConfigs(_grfconfig);
}

GRFListMatch IsGoodGRFConfigList()
{
	GRFListMatch result = GRF_LIST_ALL_GOOD;
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		// The exact version is tried first; only without it does any version with the same number
		// do.
		const GRFConfig *found = FindGRFConfig(config->grfid, &config->md5sum);
		if (found == nullptr) {
			const auto tell = [&config](int level, const char *what) {
				DEBUG(grf, level, "NewGRF %08X (%s) not found; checksum %s%s", ByteSwap(config->grfid),
					config->filename.c_str(), md5sumToString(config->md5sum).c_str(), what);
			};
			found = FindGRFConfig(config->grfid);
			if (found == nullptr) {
				tell(0, "");
				GamelogGRFRemove(config->grfid);
				config->status = GRF_STATUS_NOT_FOUND;
				result = GRF_LIST_NOT_FOUND;
				continue;
			}
			tell(1, ". Compatibility mode on");
			config->flags |= GRF_FLAG_COMPATIBLE;
			GamelogGRFCompatible(*found);
			// A missing add-on outweighs a replaced one, whichever comes first in the list.
			if (result != GRF_LIST_NOT_FOUND) result = GRF_LIST_COMPATIBLE;
		}

		DEBUG(grf, 1, "Loading GRF %08X from %s", ByteSwap(found->grfid), found->filename.c_str());
		if ((config->flags & GRF_FLAG_COPY) != 0) continue;
		config->filename = found->filename;
		// From here on the entry names the version that is really used, so the message about the
		// missing one has to be written before.
		config->md5sum = found->md5sum;
		if (config->name.empty()) config->name = found->name;
		if (config->info.empty()) config->info = found->info;
		config->error.reset();
	}
	return result;
}

void UpdateNewGRFConfigPalette()
{
	for (const GRFConfigList *list : {&_grfconfig_newgame, &_grfconfig_static}) {
		for (const std::unique_ptr<GRFConfig> &config : *list) config->windows_palette = _use_palette == PAL_WINDOWS;
	}
}

std::string GRFBuildParamList(const GRFConfig &config)
{
	std::string text;
	for (int i = 0; i < config.num_params; i++) {
		if (i > 0) text += ' ';
		// Parameters are shown signed: 5 and 0xFFFFFFFF give "5 -1". Without parameters the text
		// is empty.
		text += std::to_string(static_cast<int32_t>(config.param[i]));
	}
	return text;
}
