/**
 * What a set of songs tells besides its files: how the songs are called.
 */
#include <algorithm>

#include "base/log.h"
#include "base/string_func.h"
#include "files/ini.h"
#include "gfx/base_media.h"

/** The name of a song, which may stand there with its whole path or any end of it; null when it has none. */
static const std::string *FindSongName(IniGroup &names, std::string_view path)
{
	for (;;) {
		path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
		const IniItem *item = names.GetItem(path);
		if (item != nullptr && item->value.has_value() && !item->value->empty()) return &*item->value;
		const size_t slash = path.find('/');
		if (slash == std::string_view::npos) return nullptr;
		path.remove_prefix(slash);
	}
}

bool MusicSet::FillSetDetails(IniFile &ini, const std::string &path, const std::string &full_filename)
{
	if (!BaseSet::FillSetDetails(ini, path, full_filename)) return false;

	const auto names =
		std::find_if(ini.groups.begin(), ini.groups.end(), [](const IniGroup &group) { return group.name == "names"; });
	const bool has_names = names != ini.groups.end(); // songs without names are none

	constexpr size_t MAX_NAME_SIZE = 32; ///< with room for an end
	this->num_available = 0;
	for (size_t i = 0; i < NUM_FILES; i++) {
		this->song_name[i].clear();
		this->track_nr[i] = 0;
		const std::string &filename = this->files[i].filename;
		if (filename.empty() || !has_names) continue;

		const std::string *name = FindSongName(*names, filename);
		if (name == nullptr) {
			DEBUG(grf, 0, "Base music set song name missing: %s", filename.c_str());
			return false;
		}
		this->song_name[i] = *name;
		Utf8TrimString(this->song_name[i], MAX_NAME_SIZE);
		this->track_nr[i] = static_cast<uint8_t>(++this->num_available);
	}
	return true;
}
