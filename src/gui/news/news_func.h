/**
 * News.
 */
#pragma once

#include <array>

#include "base/date_type.h"
#include "command/notice.h"
#include "text/strings_func.h"

constexpr size_t NUM_NEWS_PARAMETERS = 10;

struct NewsItem {
	StringID string = 0;
	Date date = 0;
	NewsSubtype subtype = NEWS_SUB_GENERAL;
	std::array<StringParameter, NUM_NEWS_PARAMETERS> params;
};

extern const NewsItem *_statusbar_news_item; ///< what runs through the status bar; null: nothing

/** Once per tick: shows the next news when it is their turn. */
void NewsLoop();

/** Shows the last news again, and those before them when it is called again. */
void ShowLastNewsMessage();
void ShowMessageOptions();
void ShowMessageHistory();
