/**
 * Kinds of news: how long they are news, what is heard with them, and how the player wants to see them.
 */
#pragma once

#include <array>
#include <cstdint>

#include "gui/news/news_func.h"

enum NewsType : uint8_t {
	NEWS_TYPE_ARRIVAL_PLAYER,
	NEWS_TYPE_ARRIVAL_OTHER,
	NEWS_TYPE_ACCIDENT,
	NEWS_TYPE_COMPANY_INFO,
	NEWS_TYPE_OPEN,
	NEWS_TYPE_CLOSE,
	NEWS_TYPE_ECONOMY,
	NEWS_TYPE_PRODUCTION_PLAYER,
	NEWS_TYPE_PRODUCTION_OTHER,
	NEWS_TYPE_PRODUCTION_NOBODY,
	NEWS_TYPE_ADVICE,
	NEWS_TYPE_NEW_VEHICLES,
	NEWS_TYPE_ACCEPTANCE,
	NEWS_TYPE_SUBSIDIES,
	NEWS_TYPE_GENERAL,
	NEWS_TYPE_END,
};

enum NewsDisplay : uint8_t {
	NEWS_DISPLAY_OFF,        ///< a dot in the status bar
	NEWS_DISPLAY_SUMMARIZED, ///< a line that runs through the status bar
	NEWS_DISPLAY_FULL,       ///< a window
	NEWS_DISPLAY_END,
};

struct NewsTypeData {
	const char *name; ///< in the configuration file
	uint8_t age;      ///< days; who is older is never shown by itself
	uint16_t sound;   ///< of the window; 0: none
	StringID description;
	NewsDisplay display = NEWS_DISPLAY_FULL;
};
extern std::array<NewsTypeData, NEWS_TYPE_END> _news_type_data;

/** What the window looks like. */
enum NewsStyle : uint8_t {
	NEWS_STYLE_NORMAL,
	NEWS_STYLE_THIN, ///< with a picture of the place
	NEWS_STYLE_COMPANY,
	NEWS_STYLE_VEHICLE,
	NEWS_STYLE_SMALL, ///< no newspaper
	NEWS_STYLE_END,
};

struct NewsSubtypeData {
	NewsType type;
	NewsFlags flags;
	NewsStyle style;
};
extern const std::array<NewsSubtypeData, NEWS_SUB_END> _news_subtype_data;

inline NewsTypeData &GetNewsType(const NewsItem &item)
{
	return _news_type_data[_news_subtype_data[item.subtype].type];
}
