/**
 * Base sets: the pictures, sounds and songs that the game cannot do without.
 *
 * A set is a description file that lists data files with their digests. Broken sets are kept and reported, but chosen
 * only when the player asks for them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/md5.h"
#include "files/file_scanner.h"
#include "gfx/palette.h"

class IniFile;

/** A file of a set. */
struct MD5File {
	enum ChecksumResult : uint8_t {
		CR_MATCH,
		CR_MISMATCH,
		CR_NO_FILE,
	};

	std::string filename; ///< below the kind's folder; empty: the set does without it
	Md5Digest hash{};
	std::string origin_text; ///< where to get the file

	ChecksumResult CheckMD5(Subdirectory subdir) const;
};

template <class T, size_t NUM_FILES_, Subdirectory SUBDIR_>
struct BaseSet {
	static constexpr size_t NUM_FILES = NUM_FILES_;
	static constexpr Subdirectory SUBDIR = SUBDIR_;
	static const std::array<const char *, NUM_FILES> file_names; ///< keys of the description's group "files"

	std::string name;
	std::vector<std::pair<std::string, std::string>> description; ///< by language; the first is for all others
	uint32_t shortname = 0;
	uint32_t version = 0;
	bool fallback = false; ///< taken only when there is nothing better

	std::array<MD5File, NUM_FILES> files;
	size_t files_present = 0;
	size_t files_valid = 0;

	bool IsComplete() const { return this->files_present == NUM_FILES; }
	bool IsValid() const { return this->files_valid == NUM_FILES; }
	/** Tells this version from others: the XOR of what its files' digests should be. */
	Md5Digest GetDigest() const;

	/** Reads a description. `full_filename` tells where it lies, and `path` the last folders of that. */
	bool FillSetDetails(
		IniFile &ini, const std::string &path, const std::string &full_filename, bool allow_unnamed_files = true);

private:
	/** The same for one of its files. */
	bool FillFileDetails(
		size_t i, IniFile &ini, const std::string &path, const std::string &full_filename, bool allow_unnamed);
};

template <class T>
class BaseMedia : public FileScanner {
public:
	using Sets = std::vector<std::unique_ptr<T>>;

	bool AddFile(const std::string &filename, size_t basepath_length) override;

	static void FindSets();
	/** Chooses by name; an empty name takes the best complete set. */
	static bool SetSet(const std::string &name);
	static const T *GetUsedSet() { return used_set; }
	/** Sets that the player may choose: complete ones, and the one in use. */
	static int GetNumSets();
	static int GetIndexOfUsedSet();
	static const T *GetSet(int index);
	static const char *GetExtension();
	/** Adds a list for the help text. */
	static void GetSetsList(std::string &text);
	/** Whether a complete set is here; with `md5sum`, in exactly this version. */
	static bool HasSet(uint32_t shortname, const Md5Digest *md5sum = nullptr);

protected:
	static Sets available_sets;
	static Sets duplicate_sets; ///< what lost against another set of its name
	static T *used_set;

private:
	static bool DetermineBestSet();
};

struct GraphicsSet : BaseSet<GraphicsSet, 6, DATA_DIR> {
	enum File : uint8_t {
		GFT_BASE,
		GFT_LOGOS,
		GFT_ARCTIC,
		GFT_TROPICAL,
		GFT_TOYLAND,
		GFT_EXTRA,
	};
	PaletteType palette = PAL_DOS;

	bool FillSetDetails(IniFile &ini, const std::string &path, const std::string &full_filename);
};

struct SoundsSet : BaseSet<SoundsSet, 1, DATA_DIR> {};

struct MusicSet : BaseSet<MusicSet, 31, GM_DIR> {
	std::array<std::string, 31> song_name;
	std::array<uint8_t, 31> track_nr{};
	int num_available = 0;

	bool FillSetDetails(IniFile &ini, const std::string &path, const std::string &full_filename);
};

extern template class BaseMedia<GraphicsSet>;
extern template class BaseMedia<SoundsSet>;
extern template class BaseMedia<MusicSet>;

class BaseGraphics : public BaseMedia<GraphicsSet> {
public:
	/** Settles which arrangement of colours is in use. */
	static void DeterminePalette();
};
using BaseSounds = BaseMedia<SoundsSet>;
using BaseMusic = BaseMedia<MusicSet>;

/** Tells the player which files of the chosen sets are missing or broken. */
void CheckExternalFiles();

/** Loads all pictures again, for the climate of the running game. */
void GfxLoadSprites();
