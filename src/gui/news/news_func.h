/**
 * News.
 */
#pragma once

#include <array>
#include <memory>

#include "base/date_type.h"
#include "base/enum_type.h"
#include "command/news.h"
#include "text/strings_func.h"

constexpr size_t NUM_NEWS_PARAMETERS = 10;

enum NewsFlags : uint8_t {
	NEWS_FLAG_NONE = 0x00,
	NEWS_FLAG_IN_COLOUR = 0x01,
	NEWS_FLAG_NO_TRANSPARENCY = 0x02, ///< the picture shows everything
	NEWS_FLAG_SHADED = 0x04,          ///< a picture in colour is dark
};
DECLARE_ENUM_AS_BIT_SET(NewsFlags)

struct NewsItem {
	StringID string = 0;
	Date date = 0;
	NewsSubtype subtype = NEWS_SUB_GENERAL;
	NewsFlags flags = NEWS_FLAG_NONE;
	std::array<NewsReference, 2> references; ///< what they are about
	std::shared_ptr<const CompanyNewsInformation> company;
	std::array<StringParameter, NUM_NEWS_PARAMETERS> params;
};

extern const NewsItem *_statusbar_news_item; ///< what runs through the status bar; null: nothing

/** Once per tick: shows the next news when it is their turn. */
void NewsLoop();

/** Shows the last news again, and those before them when it is called again. */
void ShowLastNewsMessage();
void ShowMessageOptions();
void ShowMessageHistory();
