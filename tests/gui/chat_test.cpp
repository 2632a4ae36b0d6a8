/** What players say to each other, and the windows for it. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/every_window.h"
#include "gui/main/main_gui.h"
#include "gui/map/signs_gui.h"
#include "gui/network/network_gui.h"
#include "network/administration.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "window/chat_overlay.h"
#include "window/querystring.h"
#include "window/screen.h"
#include "worldgen/reset.h"

namespace {

constexpr TextColour SOMEBODY = static_cast<TextColour>(TC_PALETTE_FLAG | 0x9A);

void Invite(ClientID id, const std::string &name, CompanyID company)
{
	// Only the client's entry is made, with no connection behind it, which is enough for windows
	// that list or address players.
	NetworkClientInfo *client = NetworkClientInfo::Create(id);
	client->client_name = name;
	client->client_playas = company;
}

void InvitePlayers()
{
	// Emptied first, so that the same client numbers can be created again when a test calls this a
	// second time.
	_networkclientinfo_pool.CleanPool();
	_network_own_client_id = CLIENT_ID_SERVER;
	Invite(CLIENT_ID_SERVER, "Ada", _local_company);
	Invite(7, "A name of 24 characters!", COMPANY_SPECTATOR);
	Invite(8, "Still joining", COMPANY_INACTIVE_CLIENT);
	Invite(9, "Bertha", _local_company);
}

void OpenClientList()
{
	InvitePlayers();
	ShowClientList();
}

void OpenMenuOfPlayer()
{
	OpenClientList();
	// Draws the list once before the click, since the row is looked up in what the window has laid
	// out.
	UpdateWindows();
	_network_server = _left_button_down = true; // as long as it is held
	FindWindowById(WCL_CLIENT_LIST, 0)->OnRowClick(0, 1, 1, 0);
	_network_server = false;
}

void OpenChatWithPlayer()
{
	InvitePlayers();
	ShowNetworkChatQueryWindow(DEST_CLIENT, 7);
}

void OpenCompanyPassword() { ShowNetworkCompanyPasswordWindow(nullptr); }

std::vector<uint32_t> TakeScreen()
{
	// The pointer is taken off before copying, so that two pictures do not differ merely because
	// of it. The copy covers the whole pitch of each row, which keeps index divided by pitch equal
	// to the row.
	UndrawMouseCursor();
	const uint32_t *pixels = static_cast<const uint32_t *>(_screen.dst);
	return {pixels, pixels + _screen.pitch * _screen.height};
}

void HoldStill(Robot &robot)
{
	// With neither animation nor game time running, a difference between two pictures comes from
	// what the test did.
	ClrBit(_display_opt, DO_FULL_ANIMATION);
	_pause_mode = PM_PAUSED_NORMAL;
	robot.Wait(10); // until the windows have lost their white borders
}

void PassDays(int days)
{
	// The game is paused, so the date is advanced by hand. The daily loop runs once for each day,
	// as messages grow old one day at a time.
	for (int i = 0; i < days; i++) {
		_date++;
		NetworkChatMessageDailyLoop();
	}
	MarkWholeScreenDirty();
}

/** From the rows of the screen that the chat changes. */
int CountLines(Robot &robot)
{
	// Compares the screen with and without the chat; the first pixel that differs lies in its top
	// row. On a screen 480 pixels high a first row of 437 gives (480 - 30 - 437) / 13 = 1 line,
	// and 411 gives 3. Equal pictures mean that no chat is shown.
	robot.Wait();
	const std::vector<uint32_t> with = TakeScreen();
	NetworkUndrawChatMessage();
	const std::vector<uint32_t> without = TakeScreen();
	const auto change = std::ranges::mismatch(with, without);
	if (change.in1 == with.end()) return 0;
	constexpr int LINE_HEIGHT = 13;
	const int first_row = static_cast<int>(change.in1 - with.begin()) / _screen.pitch;
	return (_screen.height - 30 - first_row) / LINE_HEIGHT;
}

} // namespace

TRY_WINDOWS(Players, {"ClientList", OpenClientList, WCL_CLIENT_LIST},
	{"ClientListMenu", OpenMenuOfPlayer, WCL_POPUP_MENU}, {"ChatLine", OpenChatWithPlayer, WCL_CHAT, DEST_CLIENT},
	{"CompanyPassword", OpenCompanyPassword, WCL_COMPANY_PASSWORD});

TEST(Chat, LeavesNothingOnTheScreen)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		ShowSignList();
		HoldStill(robot);
		Window *w = FindWindowById(WCL_SIGN_LIST, 0);
		WindowViewPort *view = FindWindowById(WCL_MAIN_WINDOW, 0)->viewport.get();
		Randomizer dice;
		// A fixed seed makes the same steps happen in each run, so the number of a failing step
		// can be used to find it again.
		dice.SetSeed(1);
		for (int i = 0; i < 60; i++) {
			// The last ten steps add no message, which gives those on the screen time to expire
			// before the final count of 0.
			if (i < 50 && dice.Next(3) == 0) NetworkAddChatMessage(SOMEBODY, 5, std::string(dice.Next(200), 'x'));
			if (dice.Next(2) == 0) PassDays(1);
			if (dice.Next(2) == 0) view->dest_scroll_x += static_cast<int>(dice.Next(60)) - 30;
			// Marked before and after the move, so that both the old and the new place are drawn
			// again.
			w->SetDirty();
			MoveWindow(w, dice.Next(300), dice.Next(400));
			w->SetDirty();
			if (dice.Next(2) == 0) robot.MoveTo({static_cast<int>(dice.Next(640)), static_cast<int>(dice.Next(480))});
			robot.Wait();
			// Up to here only the parts marked as changed were drawn. Drawing everything must give
			// the same picture, or a partial redraw has left something behind.
			const std::vector<uint32_t> seen = TakeScreen();
			MarkWholeScreenDirty();
			UpdateWindows();
			ASSERT_TRUE(TakeScreen() == seen) << "step " << i;
		}
		EXPECT_EQ(CountLines(robot), 0);
	});
}

TEST(Chat, KeepsTheNewestLines)
{
	Robot::Play([](Robot &robot) {
		HoldStill(robot);
		const auto say = [](int lines, int days) {
			std::string text = "x";
			for (int i = 1; i < lines; i++) text += "\nx";
			NetworkAddChatMessage(SOMEBODY, days, text);
		};
		const int most = _settings_client.gui.network_chat_box_height;
		say(1, 10);
		// A message for 10 days is still there after the tenth day and goes with the eleventh.
		PassDays(10);
		EXPECT_EQ(CountLines(robot), 1);
		PassDays(1);
		EXPECT_EQ(CountLines(robot), 0);

		say(most, 10);
		EXPECT_EQ(CountLines(robot), 0) << "too long";
		// Together these have two lines more than the box holds, so just one line of the older
		// message remains. It was said for 20 days and outlives the newer one, hence 1 after 11
		// days.
		say(3, 20);
		say(most - 1, 10);
		EXPECT_EQ(CountLines(robot), most);
		PassDays(11);
		EXPECT_EQ(CountLines(robot), 1);
		NetworkInitChatMessage();
		EXPECT_EQ(CountLines(robot), 0);
	});
}

TEST(ChatLine, CompletesNames)
{
	Robot::Play([](Robot &robot) {
		InvitePlayers();
		Invite(10, "Bert", COMPANY_SPECTATOR);
		ShowNetworkChatQueryWindow(DEST_ALL, 0);
		// A reference to the window's own text, so it follows each key; the lambda below returns a
		// copy of it.
		const std::string &text = static_cast<QueryStringBaseWindow *>(FindWindowById(WCL_CHAT, 0))->text_buffer.text;
		const auto complete = [&] {
			robot.Key(WKC_TAB);
			return text;
		};
		robot.Type("bE");
		// Case does not matter, and Bertha comes before Bert because she was invited first.
		// Further tabs go through the other matches until the typed text is back, then the round
		// begins again.
		EXPECT_EQ(complete(), "Bertha: ");
		EXPECT_EQ(complete(), "Bert: ");
		while (complete() != "bE") ASSERT_NE(text, "Bertha: ") << "after the last town it is as it was typed";
		EXPECT_EQ(complete(), "Bertha: ");
		robot.Type("and ad");
		// Only the last word is completed, and the colon is added only to a name at the start of
		// the line.
		EXPECT_EQ(complete(), "Bertha: and Ada");
	});
}

TEST(ChatLine, ClosesWhenNobodyWouldReadIt)
{
	Robot::Play([](Robot &) {
		OpenChatWithPlayer();
		// Another player leaves first, to show that the window closes for its own addressee and
		// not for just anybody.
		NetworkFindClientInfoFromClientID(9)->Destroy();
		EXPECT_NE(FindWindowById(WCL_CHAT, DEST_CLIENT), nullptr);
		NetworkFindClientInfoFromClientID(7)->Destroy();
		EXPECT_EQ(FindWindowById(WCL_CHAT, DEST_CLIENT), nullptr);

		Company *friends = DoStartupNewCompany(false);
		Company *others = DoStartupNewCompany(false);
		ShowNetworkChatQueryWindow(DEST_COMPANY, friends->index);
		ShowNetworkGiveMoneyWindow(friends->index);
		// The same check as with the players: the end of a company that is not addressed leaves
		// both windows open.
		others->Destroy();
		EXPECT_NE(FindWindowById(WCL_CHAT, DEST_COMPANY), nullptr);
		EXPECT_NE(FindWindowById(WCL_QUERY_STRING, 0), nullptr);
		friends->Destroy();
		EXPECT_EQ(FindWindowById(WCL_CHAT, DEST_COMPANY), nullptr);
		EXPECT_EQ(FindWindowById(WCL_QUERY_STRING, 0), nullptr) << "how much money they shall get";
	});
}

TEST(CompanyPassword, IsForTheCompanyThatThePlayerLedWhenHeWasAsked)
{
	Robot::Play([](Robot &robot) {
		const CompanyID own = _local_company;
		const CompanyID other = DoStartupNewCompany(false)->index;
		// The other company comes first because the password of the player's own company stays
		// once it is set, and the check that it has none would then fail.
		for (const CompanyID led : {other, own}) {
			SetLocalCompany(own);
			ShowNetworkCompanyPasswordWindow(nullptr);
			robot.Type("secret");
			SetLocalCompany(led); // somebody has moved him
			// Set only while the answer is given, so that it is handled as on a server and takes
			// effect in this very process.
			_network_server = true;
			robot.Key(WKC_RETURN);
			_network_server = false;
			EXPECT_FALSE(NetworkCompanyIsPassworded(other));
			EXPECT_EQ(NetworkCompanyIsPassworded(own), led == own);
		}
	});
}
