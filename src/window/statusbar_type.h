/**
 * What others tell the status bar.
 */
#pragma once

/** For `InvalidateWindowData(WCL_STATUS_BAR, 0, ...)`. */
enum StatusBarMessage {
	SBI_SAVELOAD_START,
	SBI_SAVELOAD_FINISH,
	SBI_SHOW_TICKER,   ///< `_statusbar_news_item` runs through
	SBI_SHOW_REMINDER, ///< there are news that aren't shown
	SBI_NEWS_DELETED,  ///< nothing to tell any longer
};
