/**
 * Reading descriptions.
 *
 * An `info.nut` or `library.nut` is a script itself: it makes an object that answers questions, and registers it. Each
 * has globals of its own, so that none can harm another.
 */
#include "ai/ai_info.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "ai/script_convert.h"
#include "ai/script_data.h"
#include "ai/script_engine.h"
#include "base/log.h"
#include "base/string_func.h"
#include "script/scrstack.h"
#include "script/scrstring.h"

const AIConfigItem _start_date_config{
	.name = "start_date",
	.description = "The amount of days after the start of the last AI, this AI will start (give or take).",
	.min_value = 1,
	.max_value = 3600,
	.custom_value = 365,
	.easy_value = 730,
	.medium_value = 365,
	.hard_value = 182,
	.random_deviation = 60,
	.step_size = 30,
};

int32_t AIConfigItem::GetDefaultValue(int difficulty_level) const
{
	switch (difficulty_level) {
		case 0: return this->easy_value;
		case 1: return this->medium_value;
		case 2: return this->hard_value;
		// The level "custom" ends up here, and so does any number that isn't a level.
		default: return this->custom_value;
	}
}

int32_t AIConfigItem::Clamp(int64_t value) const
{
	// Limits the wrong way round still give one of the two: with a minimum of 5 and a maximum of
	// 2, 3 becomes 5 and 9 becomes 2. std::clamp would be undefined there. The 64-bit parameter
	// lets callers add first and clamp afterwards.
	if (value <= this->min_value) return this->min_value;
	return static_cast<int32_t>(std::min<int64_t>(value, this->max_value));
}

namespace {

constexpr size_t SHORT_NAME_LENGTH = 4;

/** A text that the script has written into a table, or as a name. */
std::string TextOf(const tagScrObject &value)
{
	if (value.type != SCRT_STRING) throw ScriptError{"a text is needed here"};
	return str_validate(value.String()->View());
}

/** What the class of an `info.nut` is derived from: takes the settings that it offers. */
class SettingsOffer : public AIObject {
public:
	int32_t AddSetting(ScrVM *v);
	int32_t AddLabels(ScrVM *v);

	// GetSettings of the script fills this by AddSetting; ReadAI copies it afterwards.
	std::vector<AIConfigItem> items{_start_date_config};
};

struct NumberOfSetting {
	std::string_view name;
	int32_t AIConfigItem::*field;
};
// "flags" isn't among them because its field is an enumeration and needs a cast.
constexpr NumberOfSetting NUMBERS_OF_SETTING[] = {
	{"min_value", &AIConfigItem::min_value},
	{"max_value", &AIConfigItem::max_value},
	{"custom_value", &AIConfigItem::custom_value},
	{"easy_value", &AIConfigItem::easy_value},
	{"medium_value", &AIConfigItem::medium_value},
	{"hard_value", &AIConfigItem::hard_value},
	{"random_deviation", &AIConfigItem::random_deviation},
	{"step_size", &AIConfigItem::step_size},
};

/** The settings' text has its own use for these. */
std::string NameOfSetting(const tagScrObject &value)
{
	// "a=b,c" becomes "a_b_c". AddSetting and AddLabels both come through here, so a script may
	// use its own spelling in both.
	std::string name = TextOf(value);
	std::ranges::replace(name, '=', '_');
	std::ranges::replace(name, ',', '_');
	return name;
}

void SetProperty(AIConfigItem &item, const std::string &property, const tagScrObject &value)
{
	if (property == "name") {
		item.name = NameOfSetting(value);
	} else if (property == "description") {
		item.description = TextOf(value);
	} else {
		const auto number = std::ranges::find(NUMBERS_OF_SETTING, property, &NumberOfSetting::name);
		const bool is_number = number != std::end(NUMBERS_OF_SETTING);
		// An unknown property is reported before a wrong type, so a misspelt name isn't mistaken
		// for a bad value.
		if (!is_number && property != "flags") throw ScriptError{"unknown setting property '" + property + "'"};
		if (value.type != SCRT_INTEGER) throw ScriptError{"setting property '" + property + "' must be an integer"};
		if (is_number) {
			item.*number->field = value.Integer();
		} else {
			item.flags = static_cast<AIConfigFlags>(value.Integer());
		}
	}
}

int32_t SettingsOffer::AddSetting(ScrVM *v)
{
	// The script's arguments count from 2.
	if (scr_gettype(v, 2) != SCRT_TABLE) throw ScriptError{"AddSetting needs a table"};
	// Filled on the side and added only at the end, so a table with a mistake leaves the list as
	// it was.
	AIConfigItem item;
	std::set<std::string> seen;
	ForEachSlot(*ScrValueAt(v, 2).Table(), [&](const tagScrObject &key, const tagScrObject &value) {
		const std::string property = TextOf(key);
		SetProperty(item, property, value);
		seen.insert(property);
	});

	// Optional properties are taken out of `seen`, so that what is left can be compared with the
	// required ones.
	const bool has_deviation = seen.erase("random_deviation") != 0;
	// AICONFIG_RANDOM already draws from the whole range, and ChangeAI would add the deviation on
	// top of that.
	if (has_deviation && (item.flags & AICONFIG_RANDOM) != 0) {
		throw ScriptError{"Setting both random_deviation and AICONFIG_RANDOM is not allowed"};
	}
	seen.erase("step_size");
	std::set<std::string> needed{
		"name", "description", "easy_value", "medium_value", "hard_value", "custom_value", "flags"};
	// Booleans keep the limits 0 and 1 that a new AIConfigItem has.
	if ((item.flags & AICONFIG_BOOLEAN) == 0) needed.insert({"min_value", "max_value"});
	// The sets must be equal, so a boolean that does give a minimum or maximum is refused as well.
	if (seen != needed) {
		throw ScriptError{"please define all properties of a setting (min/max not allowed for booleans)"};
	}
	this->items.push_back(item);
	return 0;
}

/** A key is the value behind any letter: `{_1 = "few", _2 = "many"}`. */
int32_t SettingsOffer::AddLabels(ScrVM *v)
{
	if (scr_gettype(v, 3) != SCRT_TABLE) throw ScriptError{"AddLabels needs a name and a table"};
	const std::string name = NameOfSetting(ScrValueAt(v, 2));
	// Searched from the back: of two settings by the same name, the one added last gets the
	// labels.
	const auto item = std::find_if(
		this->items.rbegin(), this->items.rend(), [&](const AIConfigItem &item) { return item.name == name; });
	if (item == this->items.rend()) {
		throw ScriptError{"Trying to add labels for non-defined setting '" + name + "'"};
	}
	if (!item->labels.empty()) throw ScriptError{"the setting '" + name + "' has labels already"};
	ForEachSlot(*ScrValueAt(v, 3).Table(), [&](const tagScrObject &key, const tagScrObject &label) {
		const std::string number = TextOf(key);
		// Skips the first letter, so "_2" labels the value 2. An empty key has nothing to skip and
		// counts as 0, as does one without digits. If two keys give the same number, the first one
		// visited stays.
		item->labels.emplace(number.empty() ? 0 : std::atoi(number.c_str() + 1), TextOf(label));
	});
	return 0;
}

constexpr ScriptMember INFO_MEMBERS[] = {
	CONSTRUCTOR(SettingsOffer),
	METHOD(SettingsOffer, AddSetting),
	METHOD(SettingsOffer, AddLabels),
	ScriptMember::Constant("AICONFIG_NONE", AICONFIG_NONE),
	ScriptMember::Constant("AICONFIG_RANDOM", AICONFIG_RANDOM),
	ScriptMember::Constant("AICONFIG_BOOLEAN", AICONFIG_BOOLEAN),
	ScriptMember::Constant("AICONFIG_INGAME", AICONFIG_INGAME),
};
constexpr ScriptClass INFO_CLASS{"AIInfo", INFO_MEMBERS};
// Libraries offer no settings, so their base class has no members.
constexpr ScriptClass LIBRARY_CLASS{"AILibrary", {}};

} // namespace

// Reads descriptions one after the other in the same virtual machine. LoadScript runs the file,
// which calls RegisterAI or RegisterLibrary; that asks the registered object for its details and
// leaves the result in `found`. These members belong to the description being read and are reset
// for each.
class InfoEngine : public ScriptEngine {
public:
	InfoEngine() : ScriptEngine([this](bool is_error, const char *text) { this->Tell(is_error, text); })
	{
		this->AddClass(INFO_CLASS);
		this->AddClass(LIBRARY_CLASS);
		this->AddMethod("RegisterAI", Register<&InfoEngine::ReadAI>, ".x");
		this->AddMethod("RegisterLibrary", Register<&InfoEngine::ReadLibrary>, ".x");
		// Keeps the globals as they are once all classes and methods have been added; what was
		// added later would be missing from the copies. The reference keeps them alive while a
		// copy takes their place.
		scr_pushroottable(this->GetVM());
		scr_getstackobj(this->GetVM(), -1, &this->globals);
		scr_addref(this->GetVM(), &this->globals);
		scr_poptop(this->GetVM());
	}

	InstalledScript Read(const std::string &info_script, const std::string &main_script_path)
	{
		this->found = {};
		this->first_error.clear();
		this->main_script_path = main_script_path;
		scr_pushobject(this->GetVM(), this->globals);
		// The copy becomes the root table and is taken off the stack by that; the pop below
		// removes the original. What a description defines lands in its copy.
		scr_clone(this->GetVM(), -1);
		scr_setroottable(this->GetVM());
		scr_poptop(this->GetVM());
		if (!this->LoadScript(info_script)) this->CrashOccurred();
		// A description has to finish in one go. One that has used up its operations is ended with
		// an error instead of being resumed.
		if (this->IsSuspended()) {
			this->ResumeError("the description takes too long");
			this->CrashOccurred();
		}
		// A script that fails after it has registered counts as faulty too, and what it registered
		// is dropped.
		return this->HasScriptCrashed() ? InstalledScript{.fault = this->first_error} : this->found;
	}

private:
	/** What the script prints is for its author, errors are for whoever has installed it. */
	void Tell(bool is_error, const char *text)
	{
		std::string line = str_validate(text, SVS_ALLOW_NEWLINE);
		while (line.ends_with('\n')) line.pop_back();
		if (line.empty()) return;
		// Only the first error becomes the fault that players read; calls and variables that
		// follow go just to the log.
		if (is_error && this->first_error.empty()) {
			constexpr std::string_view OPENING = "Your script made an error: ";
			// "Your script made an error: x" is kept as "x".
			this->first_error = line.substr(line.starts_with(OPENING) ? OPENING.size() : 0);
		}
		DEBUG(ai, is_error ? 0 : 2, "%s", line.c_str());
	}

	// Makes a function that the virtual machine can call out of a reading method.
	template <auto read>
	static int32_t Register(ScrVM *v)
	{
		InfoEngine &engine = static_cast<InfoEngine &>(Of(v));
		// Stored before the reading, because all questions below go to this object.
		scr_getstackobj(v, 2, &engine.object);
		try {
			(engine.*read)();
		} catch (const ScriptError &error) {
			// Turns the exception into an error of the script, at the place where it registers.
			return ScrConvert::Fail(v, error);
		}
		return 0;
	}

	void ReadAI()
	{
		const auto *offer = dynamic_cast<const SettingsOffer *>(ScrConvert::GetObject(this->GetVM(), 2));
		// The cast also gives null for an instance of some other class, such as one derived from
		// AILibrary.
		if (offer == nullptr) throw ScriptError{"Pass an instance of a child class of AIInfo to RegisterAI"};

		AIInfo info;
		this->ReadCommon(info);
		// The script calls AddSetting in here, so the list may only be copied afterwards. Without
		// the method it has just the start setting.
		if (this->Has("GetSettings") && !this->CallMethod(this->object, "GetSettings", -1)) {
			throw ScriptError{"GetSettings failed"};
		}
		info.config_items = offer->items;
		// Without an answer, only data of the very same version is taken over. Version 4 with an
		// answer of 2 takes 2 to 4.
		info.min_version_to_load = this->Has("MinVersionToLoad") ? this->AskNumber("MinVersionToLoad") : info.version;
		if (this->Has("UseAsRandomAI")) {
			info.use_as_random_ai = Need("UseAsRandomAI", this->CallBoolMethod(this->object, "UseAsRandomAI", -1));
		}
		if (this->Has("GetAPIVersion")) info.api_version = this->AskText("GetAPIVersion");
		// The version also becomes part of the file name of the compatibility script, so only
		// these two can pass.
		if (info.api_version != "0.7" && info.api_version != "1.0") {
			throw ScriptError{str_fmt("Loading info.nut from (%s.%d): GetAPIVersion returned invalid version",
				info.name.c_str(), info.version)};
		}
		// Counted in bytes, so four letters outside ASCII are too long.
		if (info.short_name.size() != SHORT_NAME_LENGTH) {
			throw ScriptError{"The AI '" + info.name +
							  "' returned a string from GetShortName() which is not four characters. "
							  "Unable to load the AI."};
		}
		// Set as the last step: whatever throws above leaves `found` empty.
		this->found.ai = std::make_shared<AIInfo>(std::move(info));
	}

	void ReadLibrary()
	{
		AILibrary library;
		this->ReadCommon(library);
		this->CheckMethod("GetCategory");
		library.category = this->AskText("GetCategory");
		this->found.library = std::make_shared<AILibrary>(std::move(library));
	}

	void ReadCommon(ScriptFileInfo &info)
	{
		// All are checked before the first is called, so a missing method is reported by its name.
		for (const char *method :
			{"GetAuthor", "GetName", "GetShortName", "GetDescription", "GetVersion", "GetDate", "CreateInstance"}) {
			this->CheckMethod(method);
		}
		info.main_script_path = this->main_script_path;
		info.author = this->AskText("GetAuthor");
		info.name = this->AskText("GetName");
		std::ranges::replace(info.name, '"', '\''); // the configuration file and the console stand it in quotes
		info.short_name = this->AskText("GetShortName");
		info.description = this->AskText("GetDescription");
		info.date = this->AskText("GetDate");
		info.version = this->AskNumber("GetVersion");
		// The answer is the name of a class; AIInstance makes the object from it.
		info.instance_name = this->AskText("CreateInstance");
		if (this->Has("GetURL")) info.url = this->AskText("GetURL");
	}

	bool Has(const char *method) { return this->MethodExists(this->object, method); }

	void CheckMethod(const char *method)
	{
		if (!this->Has(method)) {
			throw ScriptError{str_fmt("your info.nut/library.nut doesn't have the method '%s'", method)};
		}
	}

	// Unwraps the answer to a question, or turns a missing one into an error that names the
	// method.
	template <class T>
	static T Need(const char *method, const std::optional<T> &answer)
	{
		if (!answer) throw ScriptError{str_fmt("the method '%s' gives back something else than it should", method)};
		return *answer;
	}

	std::string AskText(const char *method)
	{
		return str_validate(Need(method, this->CallStringMethod(this->object, method, -1)));
	}

	int32_t AskNumber(const char *method) { return Need(method, this->CallIntegerMethod(this->object, method, -1)); }

	tagScrObject globals; ///< as each description finds them
	std::string main_script_path;
	tagScrObject object; ///< what is being registered
	InstalledScript found;
	std::string first_error;
};

// Both are defined here because the header only declares InfoEngine, and unique_ptr needs the
// whole class to destroy it.
InfoReader::InfoReader() = default;
InfoReader::~InfoReader() = default;

InstalledScript InfoReader::Read(const std::string &info_script, const std::string &main_script_path)
{
	if (this->engine == nullptr) this->engine = std::make_unique<InfoEngine>();
	const InstalledScript found = this->engine->Read(info_script, main_script_path);
	// An engine whose script has crashed isn't used again; the next description gets a new one.
	// The result is a copy and doesn't depend on it.
	if (this->engine->HasScriptCrashed()) this->engine.reset();
	return found;
}
