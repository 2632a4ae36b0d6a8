/**
 * News come one after the other, and never outlive what they are about.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "base/date_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/company_news.h"
#include "files/ini.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/console/console_func.h"
#include "gui/every_window.h"
#include "gui/main/statusbar_gui.h"
#include "gui/news/news_queue.h"
#include "gui/news/news_type.h"
#include "settings/groups.h"
#include "support/robot.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "worldgen/reset.h"

namespace {

// Checks how news queue up, rise, close, age and vanish with their subject. The tests put items
// into _news and then let the robot's waiting drive the game, which opens a window for the item
// whose turn it is; OpenNews calls NewsLoop and OnTick itself instead. The queue and the display
// settings are global, so the tests that count or show news begin with InitNewsItemStructs.
// Closing a window leaves its item in _news, so whether a window is open and how many items there
// are get checked apart.
constexpr int CLOSE = 2;   ///< the cross of a newspaper
constexpr int MESSAGE = 7; ///< its text

/** Adds news about a station, which are told apart by its number. */
void Add(StationID station) { AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY, {NEWS_REF_STATION, station}); }

bool IsOpen() { return FindWindowById(WCL_NEWS_WINDOW, 0) != nullptr; }

/** News whose turn it is, and whose window has risen. */
template <NewsSubtype SUBTYPE>
void OpenNews()
{
	// Starts from an empty queue, so that the item added below is the one whose window opens.
	InitNewsItemStructs();
	auto company = std::make_shared<CompanyNewsInformation>();
	company->FillData(Company::Get(_local_company));
	SetDParam(0, TXT_NEWS_COMPANY_TROUBLE_TITLE);
	SetDParam(1, TXT_NEWS_COMPANY_TROUBLE);
	SetDParamStr(2, company->company_name);
	// This text goes with the three parameters set above: a title, a message and the company's
	// name. They have to be in place before AddNewsItem is called.
	StringID text = TXT_NEWS_COMPANY_ONE_LINE;
	if (SUBTYPE == NEWS_SUB_ECONOMY) text = TXT_NEWS_ECONOMY_EURO;
	if (SUBTYPE == NEWS_SUB_ACCIDENT) {
		text = TXT_NEWS_CRASH_TRAINS;
		// The text about the crash takes a number where the company's text takes its title, so
		// parameter 0 is replaced.
		SetDParam(0, 42);
	}
	if (SUBTYPE == NEWS_SUB_ACCEPTANCE) text = TXT_COMMON_TIP_SORT_ORDER;
	// Everything is about a tile, except new vehicles, which need an engine as their subject.
	NewsReference subject = {NEWS_REF_TILE, TileXY(30, 30)};
	if (SUBTYPE == NEWS_SUB_NEW_VEHICLES) subject = {NEWS_REF_ENGINE, 0};
	AddNewsItem(text, SUBTYPE, subject, {}, company);
	NewsLoop();
	// The window moves a little with each tick. As many ticks as the screen has rows are enough
	// for the whole way, even at one pixel a tick.
	for (int i = 0; i < _screen.height; i++) FindWindowById(WCL_NEWS_WINDOW, 0)->OnTick();
}

void OpenMessageHistory()
{
	// The remainder picks the recession for 0, 3, 6 and so on up to 18, which gives 7 of these and
	// 13 of the other text.
	for (int i = 0; i < 20; i++) {
		AddNewsItem(i % 3 == 0 ? TXT_NEWS_ECONOMY_RECESSION : TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY);
	}
	_news_type_data[NEWS_TYPE_ECONOMY].display = NEWS_DISPLAY_OFF;
	ShowMessageHistory();
}

} // namespace

TRY_WINDOWS(News, {"Newspaper", OpenNews<NEWS_SUB_ECONOMY>, WCL_NEWS_WINDOW},
	{"NewspaperWithPicture", OpenNews<NEWS_SUB_ACCIDENT>, WCL_NEWS_WINDOW},
	{"NewspaperAboutCompany", OpenNews<NEWS_SUB_COMPANY_TROUBLE>, WCL_NEWS_WINDOW},
	{"NewspaperAboutVehicle", OpenNews<NEWS_SUB_NEW_VEHICLES>, WCL_NEWS_WINDOW},
	{"SmallNews", OpenNews<NEWS_SUB_ACCEPTANCE>, WCL_NEWS_WINDOW},
	{"MessageHistory", OpenMessageHistory, WCL_MESSAGE_HISTORY},
	{"MessageOptions", ShowMessageOptions, WCL_OPTIONS_DIALOG});

TEST(News, ComeOneAfterTheOther)
{
	Robot::Play([](Robot &robot) {
		InitNewsItemStructs();
		for (const StationID station : {1, 2}) Add(station);
		robot.Wait();
		// This pointer holds only until the window is closed below; from there on the window is
		// looked up anew.
		const Window *w = FindWindowById(WCL_NEWS_WINDOW, 0);
		ASSERT_NE(w, nullptr);

		// At rest the lower edge of the newspaper touches the status bar.
		const int rest = FindWindowById(WCL_STATUS_BAR, 0)->top - w->height;
		// It comes up from row 480 by 4 pixels at a time. With a rest of 300 that makes 180 / 4 +
		// 1 = 46 steps, where the one added covers a remainder.
		robot.Wait((480 - rest) / 4 + 1);
		EXPECT_EQ(w->top, rest);
		// Asks which window lies under the middle of the newspaper, as a real click would. For a
		// while after it has risen this is not the newspaper, so that a click meant for something
		// else doesn't hit it.
		const auto is_clicked = [w] { return FindWindowFromPt(w->left + w->width / 2, w->top + w->height / 2) == w; };
		EXPECT_FALSE(is_clicked()) << "just now there was something else";
		robot.Press({20, 240});
		// These 30 steps don't count while the button is down; after the release another 30 are
		// needed.
		robot.Wait(30);
		EXPECT_FALSE(is_clicked()) << "he is in the middle of a drag";
		robot.Release();
		robot.Wait(30);
		EXPECT_TRUE(is_clicked());
		InvalidateWindowData(WCL_NEWS_WINDOW, 0, 14); // a chat begins
		EXPECT_EQ(w->top, rest - 14);
		// The value is the whole height to keep free, not a change to it, so 0 brings the window
		// back to its rest.
		InvalidateWindowData(WCL_NEWS_WINDOW, 0, 0);
		EXPECT_EQ(w->top, rest);

		robot.Click(WCL_NEWS_WINDOW, 0, CLOSE);
		robot.Wait();
		EXPECT_TRUE(IsOpen()) << "the next ones don't wait";
		// Long enough for the second newspaper to rise, stay and go by itself. Both items remain
		// in the queue.
		robot.Wait(560);
		EXPECT_FALSE(IsOpen());
		EXPECT_EQ(_news.size(), 2u);

		ShowLastNewsMessage();
		robot.Wait((480 - rest) / 4 + 1);
		robot.Click(WCL_NEWS_WINDOW, 0, CLOSE);
		EXPECT_FALSE(IsOpen()) << "the player has called for this one";

		/* A key closes them alone: who is about to build keeps his tools. */
		Add(3);
		robot.Wait(2);
		ASSERT_TRUE(IsOpen());
		// Another window is opened to show that the key takes away the news and nothing else.
		ShowMessageOptions();
		robot.DeviceKey(SDLK_BACKSPACE);
		EXPECT_FALSE(IsOpen());
		EXPECT_NE(FindWindowById(WCL_OPTIONS_DIALOG, 0), nullptr);

		/* In the status bar, as a line or only as a dot. */
		_news_type_data[NEWS_TYPE_ECONOMY].display = NEWS_DISPLAY_SUMMARIZED;
		Add(4);
		robot.Wait(2);
		// Summarized news go to the ticker, and no newspaper opens.
		EXPECT_TRUE(IsNewsTickerShown());
		EXPECT_FALSE(IsOpen());
	});
}

/** Whoever reads them with dynamite in his hand must not blow up what they tell of. */
TEST(News, HavePicturesOnWhichNoToolWorks)
{
	Robot::Play([](Robot &robot) {
		OpenNews<NEWS_SUB_ACCIDENT>();
		const Window *w = FindWindowById(WCL_NEWS_WINDOW, 0);
		SetObjectToPlace(0, 0, HLS_AREA, WCL_MAIN_WINDOW, 0);
		robot.MoveTo({w->left + w->width / 2, w->top - 20});
		// The tool must mark something beside the newspaper first, or the check inside it would
		// prove nothing.
		EXPECT_TRUE(IsAnythingMarked());
		robot.MoveTo({w->left + w->width / 2, w->top + w->height - 20});
		EXPECT_FALSE(IsAnythingMarked());
	});
}

TEST(News, GoWithWhatTheyAreAbout)
{
	Robot::Play([](Robot &robot) {
		InitNewsItemStructs();
		// Station 1 gets the open window, while 2 and 3 wait.
		for (const StationID station : {1, 2, 3}) Add(station);
		robot.Wait();
		DeleteStationNews(1); // whose window is open: the next ones follow
		EXPECT_TRUE(IsOpen());

		/* The player looks at the last news before their turn, and just then their station goes. */
		ShowNewsMessage(std::prev(_news.cend()));
		// Takes away the item that is on show and also the last of the queue, so neither the
		// window nor the place in the queue may go on pointing to it. Only the item of station 2
		// is left.
		DeleteStationNews(3);
		robot.Wait(2);
		EXPECT_EQ(_news.size(), 1u);
		DeleteStationNews(2);
		robot.Wait(2);
		EXPECT_FALSE(IsOpen());
		EXPECT_TRUE(_news.empty());
		// With an empty queue there is no last message, and nothing may open.
		ShowLastNewsMessage();
		EXPECT_FALSE(IsOpen());

		AddVehicleNewsItem(TXT_NEWS_ADVICE_OLD, NEWS_SUB_GENERAL, 7);
		AddVehicleNewsItem(TXT_NEWS_ADVICE_VERY_OLD, NEWS_SUB_GENERAL, 7);
		// With a text given, only the item with that text goes, and the other one about vehicle 7
		// stays.
		DeleteVehicleNews(7, TXT_NEWS_ADVICE_OLD);
		EXPECT_EQ(_news.size(), 1u);
		// The remaining item now belongs to vehicle 8. INVALID_STRING_ID stands for any text, yet
		// deleting for 7 finds nothing, and only deleting for 8 empties the queue.
		ChangeVehicleNews(7, 8);
		DeleteVehicleNews(7, INVALID_STRING_ID);
		EXPECT_EQ(_news.size(), 1u);
		DeleteVehicleNews(8, INVALID_STRING_ID);
		EXPECT_TRUE(_news.empty());

		AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_NEW_VEHICLES, {NEWS_REF_ENGINE, 0});
		// Changing this setting has to take the news about engine 0 along.
		IConsoleCmdExec("setting vehicle.dynamic_engines 0");
		EXPECT_TRUE(_news.empty());
	});
}

TEST(News, AreBlackAlsoWhereTheyTellWhySomethingFailed)
{
	Robot::Play([](Robot &robot) {
		InitNewsItemStructs();
		AddNewsItem(TXT_ERROR_REPLACE_MONEY_LIMIT, NEWS_SUB_ADVICE, {NEWS_REF_TILE, TileXY(30, 30)});
		robot.Wait(100);
		const Window *w = FindWindowById(WCL_NEWS_WINDOW, 0);
		ASSERT_NE(w, nullptr);
		// The rectangle counts from the window's corner, so the window's own position is added
		// below. Its right and bottom edges belong to it, hence the <= and the + 1.
		const Rect r = w->GetWidget<NWidgetBase>(MESSAGE)->GetCurrentRect();
		for (int y = w->top + r.top; y <= w->top + r.bottom; y++) {
			const uint32_t *row = static_cast<const uint32_t *>(_screen.dst) + y * _screen.pitch + w->left;
			// The highest byte is no part of the colour and is masked out.
			const auto is_white = [](uint32_t pixel) { return (pixel & 0xFFFFFF) == 0xFCFCFC; };
			EXPECT_TRUE(std::none_of(row + r.left, row + r.right + 1, is_white)) << "row " << y;
		}
	});
}

TEST(News, OldOnesGoButForThirty)
{
	Robot::Play([](Robot &robot) {
		InitNewsItemStructs();
		for (StationID station = 0; station < 40; station++) Add(station);
		// All 40 get older than the sixty days, and then the front one is made younger again. Ten
		// of the other 39 go, which leaves 30, and station 0 is still in front.
		for (NewsItem &item : _news) item.date = _date - 61;
		_news.front().date = _date - 59; // is news for thirty days, and kept for sixty
		// The old news go when a month begins. December is 11 and becomes (11 + 1) % 12 = 0; at
		// the end (0 + 11) % 12 = 11 puts it back.
		_cur_month = (_cur_month + 1) % 12;
		robot.Wait(2);
		EXPECT_EQ(_news.size(), 30u);
		EXPECT_EQ(_news.front().references[0].ref, 0u);
		EXPECT_FALSE(IsOpen()) << "nobody sees old news";
		_cur_month = (_cur_month + 11) % 12;
	});
}

TEST(News, DisplayIsReadAndWritten)
{
	IniFile ini;
	IniGroup &group = ini.GetGroup("news_display");
	// Upper and lower case make no difference, neither in the name nor in the value.
	group.GetItem("Accident", true)->SetValue("SUMMARIZED");
	// One entry sets two types, the opening and the closing.
	group.GetItem("openclose", true)->SetValue("off");
	// A word that is not known leads to the full display.
	group.GetItem("economy", true)->SetValue("loud");
	LoadNewsDisplay(ini);
	EXPECT_EQ(_news_type_data[NEWS_TYPE_ACCIDENT].display, NEWS_DISPLAY_SUMMARIZED);
	EXPECT_EQ(_news_type_data[NEWS_TYPE_OPEN].display, NEWS_DISPLAY_OFF);
	EXPECT_EQ(_news_type_data[NEWS_TYPE_CLOSE].display, NEWS_DISPLAY_OFF);
	EXPECT_EQ(_news_type_data[NEWS_TYPE_ECONOMY].display, NEWS_DISPLAY_FULL);

	IniFile written;
	SaveNewsDisplay(written);
	// Each type is written, also those that were not in the file that was read.
	EXPECT_EQ(written.GetGroup("news_display").items.size(), static_cast<size_t>(NEWS_TYPE_END));
	EXPECT_EQ(written.GetGroup("news_display").GetItem("accident")->value, "summarized");
	EXPECT_EQ(written.GetGroup("news_display").GetItem("subsidies")->value, "full");
}
