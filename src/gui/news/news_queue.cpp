/**
 * The news that are kept, and whose turn it is.
 *
 * A cursor goes from the oldest to the latest, one by one; what is behind it was shown or has grown old. Beside it the
 * player may look at any news again. Invariant: whoever is shown, in the window or in the status bar, is in the list.
 */
#include "gui/news/news_queue.h"

#include <iterator>

#include "base/date_func.h"
#include "catalogue/sounds.h"
#include "gui/main/statusbar_gui.h"
#include "gui/news/news_type.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "sound/sound_func.h"
#include "window/window.h"
#include "worldgen/reset.h"

NewsList _news;
int _news_window_ticks = 0;
const NewsItem *_statusbar_news_item = nullptr;

namespace {

constexpr size_t ALWAYS_KEPT = 30; ///< news, however old they are

const NewsList::const_iterator NONE = _news.end();
NewsList::const_iterator _current_news = NONE; ///< the last one whose turn it was
NewsList::const_iterator _forced_news = NONE;  ///< shown because the player wants to see it

void TellStatusBar(StatusBarMessage what) { InvalidateWindowData(WCL_STATUS_BAR, 0, what); }

bool IsNewsWindowOpen() { return FindWindowById(WCL_NEWS_WINDOW, 0) != nullptr; }

bool IsOlderThan(const NewsItem &item, int days) { return item.date < _date - days; }

void ShowCurrentNews()
{
	switch (GetNewsType(*_current_news).display) {
		case NEWS_DISPLAY_SUMMARIZED:
			if (_news_ticker_sound) SndPlayFx(SND_NEWS_TICKER);
			_statusbar_news_item = &*_current_news;
			TellStatusBar(SBI_SHOW_TICKER);
			break;
		case NEWS_DISPLAY_FULL: ShowNewspaper(*_current_news); break;
		default: TellStatusBar(SBI_SHOW_REMINDER); break;
	}
}

/** Takes off what is shown; the next news have their turn, unless they have become old. */
void MoveToNextItem()
{
	if (_statusbar_news_item != nullptr) TellStatusBar(SBI_NEWS_DELETED); // who only got a dot keeps it for its time
	_statusbar_news_item = nullptr;
	DeleteWindowById(WCL_NEWS_WINDOW, 0);
	_forced_news = NONE;
	if (FindWindowById(WCL_OSK, 0) != nullptr) return; // a paper would lie on the keys

	const auto next = _current_news == NONE ? _news.cbegin() : std::next(_current_news);
	if (next == NONE) return;
	_current_news = next;
	if (!IsOlderThan(*next, GetNewsType(*next).age)) ShowCurrentNews();
}

void DeleteNewsItem(NewsList::const_iterator item)
{
	const bool is_shown = item == _forced_news || item == _current_news;
	if (item == _current_news) _current_news = item == _news.cbegin() ? NONE : std::prev(item);

	NewsList deleted; // while something new is shown, this one must not come back
	deleted.splice(deleted.begin(), _news, item);
	if (is_shown) MoveToNextItem();
	InvalidateWindowData(WCL_MESSAGE_HISTORY, 0);
}

template <typename Condition>
void DeleteNewsIf(Condition condition)
{
	for (auto item = _news.cbegin(); item != NONE;) {
		const auto next = std::next(item);
		if (condition(*item)) DeleteNewsItem(item);
		item = next;
	}
}

bool IsAbout(const NewsItem &item, NewsReferenceType type, uint32_t subject)
{
	for (const NewsReference &reference : item.references) {
		if (reference.type == type && reference.ref == subject) return true;
	}
	return false;
}

void DeleteOldNews()
{
	for (auto item = _news.cbegin(); item != NONE && _news.size() > ALWAYS_KEPT;) {
		const auto next = std::next(item);
		if (IsOlderThan(*item, _settings_client.gui.news_message_timeout * GetNewsType(*item).age))
			DeleteNewsItem(item);
		item = next;
	}
}

} // namespace

/* The world tells. */

void AddNewsItem(StringID string, NewsSubtype subtype, NewsReference ref1, NewsReference ref2,
	std::shared_ptr<const CompanyNewsInformation> company)
{
	if (_game_mode == GM_MENU) return;

	NewsItem item{.string = string, .date = _date, .subtype = subtype, .flags = _news_subtype_data[subtype].flags};
	if (_cur_year >= _settings_client.gui.coloured_news_year) item.flags |= NEWS_FLAG_IN_COLOUR;
	item.references = {ref1, ref2};
	item.company = std::move(company);
	std::copy_n(_decode_parameters.begin(), item.params.size(), item.params.begin());
	_news.push_back(std::move(item));
	InvalidateWindowData(WCL_MESSAGE_HISTORY, 0);
}

void DeleteVehicleNews(VehicleID vehicle, StringID string)
{
	DeleteNewsIf([=](const NewsItem &item) {
		return IsAbout(item, NEWS_REF_VEHICLE, vehicle) && (string == INVALID_STRING_ID || item.string == string);
	});
}

void DeleteStationNews(StationID station)
{
	DeleteNewsIf([=](const NewsItem &item) { return IsAbout(item, NEWS_REF_STATION, station); });
}

void DeleteIndustryNews(IndustryID industry)
{
	DeleteNewsIf([=](const NewsItem &item) { return IsAbout(item, NEWS_REF_INDUSTRY, industry); });
}

void DeleteEngineNews()
{
	DeleteNewsIf([](const NewsItem &item) { return item.references[0].type == NEWS_REF_ENGINE; });
}

void ChangeVehicleNews(VehicleID from, VehicleID to)
{
	for (NewsItem &item : _news) {
		for (NewsReference &reference : item.references) {
			if (reference.type == NEWS_REF_VEHICLE && reference.ref == from) reference.ref = to;
		}
		if (item.subtype == NEWS_SUB_ADVICE && item.params[0].number == from) item.params[0].number = to;
	}
}

/* The player reads. */

void NewsLoop()
{
	if (_news.empty() || FindWindowById(WCL_STATUS_BAR, 0) == nullptr) return;

	static Month _last_clean_month = 0;
	if (_last_clean_month != _cur_month) {
		_last_clean_month = _cur_month;
		DeleteOldNews();
	}

	if (_forced_news != NONE || _current_news != NONE) {
		if (IsNewsTickerShown()) return;
		if (_news_window_ticks > 0 && --_news_window_ticks > 0 && IsNewsWindowOpen()) return;
	}
	MoveToNextItem();
}

void ShowNewsMessage(NewsList::const_iterator item)
{
	DeleteWindowById(WCL_NEWS_WINDOW, 0);
	_forced_news = item;
	if (item != NONE) ShowNewspaper(*item, true);
}

void ShowLastNewsMessage()
{
	if (_news.empty()) return;

	const auto first = _news.cbegin();
	if (_forced_news != NONE) {
		ShowNewsMessage(std::prev(_forced_news == first ? NONE : _forced_news));
	} else if (IsNewsWindowOpen() && _current_news != NONE && _current_news != first) {
		ShowNewsMessage(std::prev(_current_news));
	} else {
		ShowNewsMessage(_current_news);
	}
}

void NewsWindowClosed()
{
	_news_window_ticks = 0;
	_forced_news = NONE;
}

void InitNewsItemStructs()
{
	DeleteWindowById(WCL_NEWS_WINDOW, 0);
	_news.clear();
	_current_news = _forced_news = NONE;
	_statusbar_news_item = nullptr;
	_news_window_ticks = 0;
	InvalidateWindowData(WCL_MESSAGE_HISTORY, 0);
}
