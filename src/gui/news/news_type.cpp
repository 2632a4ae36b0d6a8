/** The table of all kinds of news, and the player's choices in the configuration file. */
#include "gui/news/news_type.h"

#include <algorithm>
#include <optional>

#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "files/ini.h"
#include "settings/groups.h"

// Indexed by NewsType, so the rows must keep the order of that enum. No row names a display, so
// each kind starts as NEWS_DISPLAY_FULL until LoadNewsDisplay changes it; that is why the table
// isn't const. The names are keys in the configuration file: with another name, the player's
// stored choice would no longer be found. The age is exclusive: advice is still shown when it is
// 150 days old, and passed over at 151.
std::array<NewsTypeData, NEWS_TYPE_END> _news_type_data{{
	/* name               age  sound                   description */
	{"arrival_player", 60, SND_APPLAUSE, TXT_NEWS_TYPE_ARRIVAL_OWN},
	{"arrival_other", 60, SND_APPLAUSE, TXT_NEWS_TYPE_ARRIVAL_OTHER},
	{"accident", 90, 0, TXT_NEWS_TYPE_ACCIDENT},
	{"company_info", 60, 0, TXT_NEWS_TYPE_COMPANY},
	{"open", 90, 0, TXT_NEWS_TYPE_OPENING},
	{"close", 90, 0, TXT_NEWS_TYPE_CLOSING},
	{"economy", 30, 0, TXT_NEWS_TYPE_ECONOMY},
	{"production_player", 30, 0, TXT_NEWS_TYPE_PRODUCTION_OWN},
	{"production_other", 30, 0, TXT_NEWS_TYPE_PRODUCTION_OTHER},
	{"production_nobody", 30, 0, TXT_NEWS_TYPE_PRODUCTION_NOBODY},
	{"advice", 150, 0, TXT_NEWS_TYPE_ADVICE},
	{"new_vehicles", 30, SND_NEW_VEHICLE_FANFARE, TXT_NEWS_TYPE_NEW_VEHICLES},
	{"acceptance", 90, 0, TXT_NEWS_TYPE_ACCEPTANCE},
	{"subsidies", 180, 0, TXT_NEWS_TYPE_SUBSIDIES},
	{"general", 60, 0, TXT_NEWS_TYPE_GENERAL},
}};

// The shading only dims a picture that is in colour; in news without NEWS_FLAG_IN_COLOUR the
// window makes the picture grey instead.
static constexpr NewsFlags DARK_PICTURE = NEWS_FLAG_NO_TRANSPARENCY | NEWS_FLAG_SHADED;

// Indexed by NewsSubtype, in the order of the names at the right. Several subtypes may share a
// type, and with it the player's choice: the four about companies are switched together.
// AddNewsItem copies the flags into the item and may add the colour there.
const std::array<NewsSubtypeData, NEWS_SUB_END> _news_subtype_data{{
	{NEWS_TYPE_ARRIVAL_PLAYER, DARK_PICTURE, NEWS_STYLE_THIN},     // NEWS_SUB_ARRIVAL_OWN
	{NEWS_TYPE_ARRIVAL_OTHER, DARK_PICTURE, NEWS_STYLE_THIN},      // NEWS_SUB_ARRIVAL_OTHER
	{NEWS_TYPE_ACCIDENT, DARK_PICTURE, NEWS_STYLE_THIN},           // NEWS_SUB_ACCIDENT
	{NEWS_TYPE_COMPANY_INFO, NEWS_FLAG_NONE, NEWS_STYLE_COMPANY},  // NEWS_SUB_COMPANY_TROUBLE
	{NEWS_TYPE_COMPANY_INFO, NEWS_FLAG_NONE, NEWS_STYLE_COMPANY},  // NEWS_SUB_COMPANY_MERGER
	{NEWS_TYPE_COMPANY_INFO, NEWS_FLAG_NONE, NEWS_STYLE_COMPANY},  // NEWS_SUB_COMPANY_BANKRUPT
	{NEWS_TYPE_COMPANY_INFO, NEWS_FLAG_NONE, NEWS_STYLE_COMPANY},  // NEWS_SUB_COMPANY_NEW
	{NEWS_TYPE_OPEN, DARK_PICTURE, NEWS_STYLE_THIN},               // NEWS_SUB_INDUSTRY_OPEN
	{NEWS_TYPE_CLOSE, DARK_PICTURE, NEWS_STYLE_THIN},              // NEWS_SUB_INDUSTRY_CLOSE
	{NEWS_TYPE_ECONOMY, NEWS_FLAG_NONE, NEWS_STYLE_NORMAL},        // NEWS_SUB_ECONOMY
	{NEWS_TYPE_PRODUCTION_PLAYER, DARK_PICTURE, NEWS_STYLE_THIN},  // NEWS_SUB_PRODUCTION_OWN
	{NEWS_TYPE_PRODUCTION_OTHER, DARK_PICTURE, NEWS_STYLE_THIN},   // NEWS_SUB_PRODUCTION_OTHER
	{NEWS_TYPE_PRODUCTION_NOBODY, DARK_PICTURE, NEWS_STYLE_THIN},  // NEWS_SUB_PRODUCTION_NOBODY
	{NEWS_TYPE_ADVICE, NEWS_FLAG_IN_COLOUR, NEWS_STYLE_SMALL},     // NEWS_SUB_ADVICE
	{NEWS_TYPE_NEW_VEHICLES, NEWS_FLAG_NONE, NEWS_STYLE_VEHICLE},  // NEWS_SUB_NEW_VEHICLES
	{NEWS_TYPE_ACCEPTANCE, NEWS_FLAG_IN_COLOUR, NEWS_STYLE_SMALL}, // NEWS_SUB_ACCEPTANCE
	{NEWS_TYPE_SUBSIDIES, NEWS_FLAG_NONE, NEWS_STYLE_NORMAL},      // NEWS_SUB_SUBSIDIES
	{NEWS_TYPE_GENERAL, NEWS_FLAG_NONE, NEWS_STYLE_NORMAL},        // NEWS_SUB_GENERAL
}};

/* The configuration file. */

static constexpr const char *GROUP = "news_display";
// Indexed by NewsDisplay, for reading and for writing.
static constexpr const char *DISPLAY_NAMES[NEWS_DISPLAY_END] = {"off", "summarized", "full"};

// Gives nothing for an unknown or empty text, so that the caller can tell it from "off", which is
// a valid choice.
static std::optional<NewsDisplay> ReadDisplay(const std::string &value)
{
	for (int display = 0; display < NEWS_DISPLAY_END; display++) {
		if (StrEqualsIgnoreCase(value, DISPLAY_NAMES[display])) return static_cast<NewsDisplay>(display);
	}
	return std::nullopt;
}

// Kinds without a key keep the display they have. The keys work in the order of the file: an
// "open" after "openclose" overrides it for that one kind.
void LoadNewsDisplay(IniFile &ini)
{
	for (const IniItem &item : ini.GetGroup(GROUP).items) {
		const std::string value = item.value.value_or("");
		const std::optional<NewsDisplay> display = ReadDisplay(value);

		/* Old files have one key for both. */
		if (StrEqualsIgnoreCase(item.name, "openclose")) {
			// An unreadable value turns both off, while under the other keys it leaves the display
			// as it was.
			_news_type_data[NEWS_TYPE_OPEN].display = _news_type_data[NEWS_TYPE_CLOSE].display =
				display.value_or(NEWS_DISPLAY_OFF);
			continue;
		}

		const auto type = std::find_if(_news_type_data.begin(), _news_type_data.end(),
			[&](const NewsTypeData &data) { return StrEqualsIgnoreCase(item.name, data.name); });
		if (type == _news_type_data.end()) {
			DEBUG(misc, 0, "Invalid display option: %s", item.name.c_str());
		} else if (value.empty()) {
			// Asked before the next case, as an empty value has no display either and would be
			// reported as invalid.
			DEBUG(misc, 0, "Empty display value for newstype %s", item.name.c_str());
		} else if (!display.has_value()) {
			DEBUG(misc, 0, "Invalid display value for newstype %s: %s", item.name.c_str(), value.c_str());
		} else {
			type->display = *display;
		}
	}
}

void SaveNewsDisplay(IniFile &ini)
{
	IniGroup &group = ini.GetGroup(GROUP);
	for (const NewsTypeData &type : _news_type_data) {
		// Each kind is written under its own name, opening and closing separately.
		group.GetItem(type.name, true)->SetValue(DISPLAY_NAMES[type.display]);
	}
}
