/**
 * Lists of add-ons in the configuration file.
 */
#include "newgrf/grf_presets.h"

#include <algorithm>

#include "base/log.h"
#include "files/fileio.h"
#include "settings/config_file.h"
#include "settings/groups.h"
#include "settings/setting_value.h"

namespace {

constexpr std::string_view PRESET_PREFIX = "preset-";

// Only meaningful after FillGRFDetails has failed, since the status and flags it reads say why.
// The first match wins, so a missing file is reported as such whatever its flags are.
const char *WhyUnusable(const GRFConfig &config)
{
	if (config.status == GRF_STATUS_NOT_FOUND) return "not found";
	if ((config.flags & GRF_FLAG_UNSAFE) != 0) return "unsafe for static use";
	if ((config.flags & GRF_FLAG_SYSTEM) != 0) return "system NewGRF";
	return "unknown";
}

} // namespace

bool SetGRFParameters(GRFConfig &config, std::string_view text)
{
	// Stays separate from num_params until the whole text is read, so a failure leaves num_params
	// at 0 even though some of param may be overwritten.
	uint8_t count = 0;
	config.num_params = 0;
	while (!text.empty()) {
		size_t end = 0;
		const std::optional<int64_t> value = ParseNumber(text, &end);
		// The limit is tested only once another number has been found, so exactly MAX_GRF_PARAMS
		// numbers still pass.
		if (!value.has_value() || count == MAX_GRF_PARAMS) return false;
		if (end < text.size() && text[end] != ' ' && text[end] != ',') return false;
		// Negative numbers wrap to 32 bits: -3 is kept as 0xFFFFFFFD.
		config.param[count++] = static_cast<uint32_t>(*value);
		if (text.substr(end) == ",") return false; // the next number is missing
		// Skips the number and one separator. At the end of the text there is no separator: for
		// "12", end is 2 and the size 2, so min keeps the count from running past it.
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	config.num_params = count;
	return true;
}

/** The add-ons of a group that are installed; the player hears of those that are not. */
static GRFConfigList GRFLoadConfig(IniFile &ini, const std::string &group, bool is_static)
{
	GRFConfigList list;
	for (const IniItem &item : ini.GetGroup(group).items) {
		const char *name = item.name.c_str();
		auto config = std::make_unique<GRFConfig>(item.name);
		if (!SetGRFParameters(*config, item.value.value_or(""))) {
			// A bad list costs the add-on its parameters, not its place: half-read values are
			// wiped and loading goes on.
			config->param = {};
			ShowInfoF("ini: error in array '%s'", name);
		}

		if (!FillGRFDetails(config.get(), is_static)) {
			ShowInfoF("ini: ignoring invalid NewGRF '%s': %s", name, WhyUnusable(*config));
			continue;
		}
		// The first add-on with a grfid keeps its place and later ones are dropped.
		const auto same = std::find_if(
			list.begin(), list.end(), [&](const std::unique_ptr<GRFConfig> &c) { return c->grfid == config->grfid; });
		if (same != list.end()) {
			ShowInfoF("ini: ignoring  NewGRF '%s': duplicate GRF ID with '%s'", name, (*same)->filename.c_str());
			continue;
		}

		if (is_static) config->flags |= GRF_FLAG_STATIC;
		list.push_back(std::move(config));
	}
	return list;
}

static void GRFSaveConfig(IniFile &ini, const std::string &group, const GRFConfigList &list)
{
	// A copy, because the group is removed next to drop add-ons that left the list, and the
	// player's comments must be carried over to the new items by file name.
	IniGroup before = ini.GetGroup(group);
	ini.RemoveGroup(group);
	IniGroup &saved = ini.GetGroup(group);
	saved.comment = before.comment;
	for (const std::unique_ptr<GRFConfig> &config : list) {
		IniItem &item = *saved.GetItem(config->filename, true);
		if (const IniItem *old = before.GetItem(config->filename)) item.comment = old->comment;
		const std::string parameters = GRFBuildParamList(*config);
		item.SetValue(parameters.empty() ? std::nullopt : std::optional<std::string>(parameters));
	}
}

void LoadGRFGroups(IniFile &ini)
{
	_grfconfig_newgame = GRFLoadConfig(ini, "newgrf", false);
	_grfconfig_static = GRFLoadConfig(ini, "newgrf-static", true);
}

void SaveGRFGroups(IniFile &ini)
{
	GRFSaveConfig(ini, "newgrf", _grfconfig_newgame);
	GRFSaveConfig(ini, "newgrf-static", _grfconfig_static);
}

std::vector<std::string> GetGRFPresetList()
{
	std::vector<std::string> names;
	const std::optional<IniFile> ini = IniLoadConfig();
	if (!ini.has_value()) return names;
	for (const IniGroup &group : ini->groups) {
		if (group.name.starts_with(PRESET_PREFIX)) names.push_back(group.name.substr(PRESET_PREFIX.size()));
	}
	return names;
}

GRFConfigList LoadGRFPresetFromConfig(const std::string &name)
{
	std::optional<IniFile> ini = IniLoadConfig();
	return ini.has_value() ? GRFLoadConfig(*ini, std::string(PRESET_PREFIX) + name, false) : GRFConfigList();
}

bool SaveGRFPresetToConfig(const std::string &name, const GRFConfigList &list)
{
	// Reads the whole file first, because SaveToDisk writes this object back: the other groups
	// must be in it to survive.
	std::optional<IniFile> ini = IniLoadConfig();
	if (!ini.has_value()) return false;
	GRFSaveConfig(*ini, std::string(PRESET_PREFIX) + name, list);
	return ini->SaveToDisk(_config_file);
}

bool DeleteGRFPresetFromConfig(const std::string &name)
{
	std::optional<IniFile> ini = IniLoadConfig();
	if (!ini.has_value()) return false;
	ini->RemoveGroup(std::string(PRESET_PREFIX) + name);
	return ini->SaveToDisk(_config_file);
}
