/**
 * What the news windows share: the news that are kept, and the one that is shown.
 */
#pragma once

#include <list>

#include "gui/news/news_func.h"

using NewsList = std::list<NewsItem>;

extern NewsList _news;         ///< the oldest first
extern int _news_window_ticks; ///< until the open window gives way to the next news

/** Shows news at the player's wish, however he wants to see their kind. */
void ShowNewsMessage(NewsList::const_iterator item);
/** The window has closed: the next news needn't wait. */
void NewsWindowClosed();

/** Opens the window of news, which come by themselves or at the player's wish. */
void ShowNewspaper(const NewsItem &item, bool is_wished = false);
