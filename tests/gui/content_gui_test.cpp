/** The windows in which players find add-ons and download them. */
#include <gtest/gtest.h>

#include <functional>

#include "gui/every_window.h"
#include "gui/network/network_gui.h"
#include "network/content.h"
#include "settings/misc_settings.h"
#include "support/content_server.h"
#include "support/robot.h"
#include "window/screen.h"

namespace {

constexpr int MENU_CONTENT = 14; ///< a button of the menu

// These are the window's own widget numbers, so they have to change with its layout: FILTER to
// LIST count from 0 to 4, and DOWNLOAD is set apart.
enum ListWidgets { FILTER, STATE, TYPE, NAME, LIST, DOWNLOAD = 12 };
constexpr int CONTENT_LIST = 1; ///< the window's number
constexpr int CANCEL = 1;       ///< of a download

// Gives null once the window is closed, which the tests use to see that it has gone.
Window *FindList() { return FindWindowById(WCL_NETWORK_WINDOW, CONTENT_LIST); }
Window *FindStatus() { return FindWindowById(WCL_NETWORK_STATUS, 0); }

/** One in each state; the first has all that can be told. */
void OpenList()
{
	// Repeated four times below, so that the description needs several lines.
	const std::string long_text = "Eleven express engines with their carriages, sleeping cars and mail vans. ";
	// Opened with an empty vector, the list is then filled by hand through Receive, as if a server
	// had answered.
	ShowNetworkContentListWindow(std::vector<ContentInfo>{});
	ContentInfo info = AddOnInfo("Wheels of the world");
	info.file_size = 20'000;
	_network_content_client.Receive(info);
	info = {.type = CONTENT_SCENARIO,
		.id = 1,
		.file_size = 1'234'567,
		.name = "Express trains of the north",
		.version = "1.2.3 beta",
		.url = "http://www.example.org/express-trains",
		.description = long_text + long_text + long_text + long_text,
		.unique_id = 1,
		.dependencies = {0},
		.tags = {"trains", "express", "north"},
		.upgrade = true};
	_network_content_client.Receive(info);
	for (const ContentInfo::State state : {ContentInfo::STATE_PRESENT, ContentInfo::STATE_UNSELECTED}) {
		// Id and unique id are derived from the state, so the two libraries stay separate entries
		// although they share a name.
		_network_content_client.Receive({.type = CONTENT_AI_LIBRARY,
			.id = 2u + state,
			.file_size = 100,
			.name = "\xEE\x82\x81Graph of {RED}roads",
			.unique_id = state,
			.state = state});
	}
	info = AddOnInfo("Lost wagons");
	info.state = ContentInfo::STATE_UNAVAILABLE;
	// The unavailable add-on goes in through Want, as something asked for, and not through Receive
	// like the others.
	_network_content_client.Want(info, true);
	_network_content_client.Select(1);
	// The list has to take in the new entries before the End key can move to the last of them.
	UpdateWindows();
	FindList()->OnKeyPress(0, WKC_END);
}

/** On its way, but nobody sends anything. */
void OpenStatus()
{
	OpenList();
	FindList()->OnClick({}, DOWNLOAD, 1);
	// With the connection closed nothing more arrives, so the window keeps the progress reported
	// below: 400,000 of 1,234,567 bytes, about a third.
	_network_content_client.Close();
	// A copy, so that the file name is set only for this report and the client's entry stays as it
	// is.
	ContentInfo info = *_network_content_client.GetContent(1);
	info.file_name = "Express_trains_of_the_north-1.2.3";
	dynamic_cast<ContentCallback *>(FindStatus())->OnDownloadProgress(info, 400'000);
}

/** With a server, from the menu on. */
void Play(const std::function<void(Robot &, ContentServer &)> &script)
{
	Robot::Play(
		[&script](Robot &robot) {
			ContentServer server;
			// The wheels are offered first because the trains need their id as a dependency.
			const ContentID wheels = server.Offer(AddOnInfo("WHEL"), AddOnFiles("WHEL"));
			server.Offer(AddOnInfo("TRAI", {wheels}), AddOnFiles("TRAI"));
			script(robot, server);
		},
		{});
}

/** The trains, whose wheels come with them; the list stands in the order of their names. */
void ChooseTrains(Robot &robot, ContentServer &server)
{
	// A failed ASSERT leaves only this function; the calling test would go on.
	ASSERT_TRUE(server.RunUntil([] { return _network_content_client.Infos().size() == 2; }));
	robot.Wait();
	// TRAI sorts before WHEL, so the trains are in row 0.
	const Point row = Robot::FindRow(WCL_NETWORK_WINDOW, CONTENT_LIST, LIST, 0);
	robot.DeviceClick({row.x - 10, row.y});
}

} // namespace

TRY_WINDOWS(Downloads, {"ContentList", OpenList, WCL_NETWORK_WINDOW, CONTENT_LIST},
	{"DownloadStatus", OpenStatus, WCL_NETWORK_STATUS});

TEST(ContentWindows, BringAnAddOnWithAllItNeeds)
{
	Play([](Robot &robot, ContentServer &server) {
		robot.DeviceClick(WCL_SELECT_GAME, 0, MENU_CONTENT);
		ChooseTrains(robot, server);
		robot.DeviceClick(WCL_NETWORK_WINDOW, CONTENT_LIST, DOWNLOAD);
		// Only the trains were chosen, so WHEL arrives purely as their dependency.
		ASSERT_TRUE(server.RunUntil([] { return HasAddOn("TRAI") && HasAddOn("WHEL"); }));
		ASSERT_NE(FindStatus(), nullptr) << "it tells that everything is here";
		robot.DeviceClick(WCL_NETWORK_STATUS, 0, CANCEL);
		EXPECT_EQ(FindStatus(), nullptr);
		EXPECT_EQ(server.Installed().size(), 2u);
		// What has been installed is no longer selected, and nothing is left to download.
		EXPECT_TRUE(FindList()->IsWidgetDisabled(DOWNLOAD));
	});
}

/** Whatever goes wrong, the player reads it, and what he has chosen can be fetched later. */
TEST(ContentWindows, TellWhatWentWrong)
{
	Play([](Robot &robot, ContentServer &server) {
		ShowNetworkContentListWindow(CONTENT_NEWGRF);
		ChooseTrains(robot, server);
		// Without the mirror the files have to come from the test's server, which is told to fail
		// in the next lines.
		_content_mirror.clear();
		server.content.damage = CutOff;
		server.content.hangs_up = true;
		robot.DeviceClick(WCL_NETWORK_WINDOW, CONTENT_LIST, DOWNLOAD);
		ASSERT_TRUE(server.RunUntil([] { return FindStatus() == nullptr; }));
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		// Closed here so that the check at the end of the test can only find a new message.
		DeleteWindowById(WCL_ERRMSG, 0);

		// The server isn't run between these two clicks, so the download is cancelled before
		// anything can arrive.
		robot.DeviceClick(WCL_NETWORK_WINDOW, CONTENT_LIST, DOWNLOAD);
		robot.DeviceClick(WCL_NETWORK_STATUS, 0, CANCEL);
		EXPECT_EQ(FindStatus(), nullptr);
		EXPECT_FALSE(HasAddOn("TRAI"));

		server.content.damage = nullptr;
		server.content.hangs_up = false;
		// Nothing is chosen again: the selection has outlived both the failure and the cancelling.
		robot.DeviceClick(WCL_NETWORK_WINDOW, CONTENT_LIST, DOWNLOAD);
		EXPECT_TRUE(server.RunUntil([] { return HasAddOn("TRAI") && HasAddOn("WHEL"); }));
		FindStatus()->Close();

		/* A server that hangs up hasn't said that it lacks something. */
		_network_content_client.Close();
		// Now the server hangs up without an answer. The list has to close, rather than stay open
		// and show LOST as unavailable.
		server.content.damage = FallSilent;
		server.content.hangs_up = true;
		ShowNetworkContentListWindow(std::vector<ContentInfo>{AddOnInfo("LOST")});
		EXPECT_TRUE(server.RunUntil([] { return FindList() == nullptr; }));

		_content_server.clear();
		// No connection can be made now, so the list closes by itself and a new error message
		// appears.
		ShowNetworkContentListWindow(CONTENT_NEWGRF);
		robot.Wait(2);
		EXPECT_EQ(FindList(), nullptr);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
	});
}

TEST(ContentWindows, FindNamesAndTagsInAnyCase)
{
	Robot::Play([](Robot &robot) {
		OpenList();
		// Empties the filter, types the word and returns the number of rows left. Without Ctrl+U
		// each word would be added to the one before.
		const auto count = [&robot](const char *word) {
			robot.Key(WKC_CTRL | 'U');
			robot.Type(word);
			return FindList()->vscroll.count;
		};
		// Upper case finds "Express trains of the north", and lower case in the next check finds
		// "Wheels of the world".
		EXPECT_EQ(count("NORTH"), 1);
		EXPECT_EQ(count("wheel"), 1);
		EXPECT_EQ(count("sleeping"), 0) << "descriptions don't count";
		// An empty filter shows all that OpenList has put in: the wheels, the scenario, two
		// libraries and the lost wagons.
		EXPECT_EQ(count(""), 5);
	});
}
