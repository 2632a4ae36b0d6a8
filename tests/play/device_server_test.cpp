/** Friends meet, talk, share money and throw somebody out with nothing but the keys of the handheld. */
#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <functional>
#include <memory>
#include <sstream>

#include "catalogue/texts/menu.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gui/console/console_internal.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "network/network_func.h"
#include "network/network_gamelist.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/network_game.h"
#include "support/robot.h"

namespace {

/** The window's widget that shows a text. */
int FindWidget(WindowClass cls, int number, StringID text)
{
	// A window that isn't open gives an empty list and so -1, the same answer as for a text that
	// no widget shows. If several widgets show the text, the first one in nested_array counts.
	const Window *w = FindWindowById(cls, number);
	for (const NWidgetBase *widget : w != nullptr ? w->nested_array : std::vector<NWidgetBase *>()) {
		const auto *core = dynamic_cast<const NWidgetCore *>(widget);
		if (core != nullptr && core->data == text) return core->index;
	}
	return -1;
}

/** A player whose handheld runs the real program. */
struct DevicePlayer {
	// The path in log is ready before the constructor's body runs, as members are initialised
	// first.
	explicit DevicePlayer(Robot &robot) : robot(robot) { OpenConsoleLog(this->log); }

	Robot &robot;
	// The process number keeps host and guest apart in MeetAndTalk, where each makes his player
	// after the fork and so writes to a file of his own.
	const std::string log = testing::TempDir() + "heard by " + std::to_string(getpid());

	template <typename Condition>
	bool Await(Condition condition)
	{
		// Gives up after 20,000 rounds of at least a millisecond each, so after 20 seconds or
		// more. The condition is asked again and again, and once more at the end, so asking it
		// must change nothing.
		for (int i = 0; i < 20'000 && !condition(); i++) {
			this->robot.Wait();
			usleep(1000);
		}
		return condition();
	}

	/** Whether somebody says this. */
	bool Hears(const std::string &text)
	{
		// Flushing every output stream first brings what this process has logged so far into the
		// file. Each round reads the whole file anew, so words that were said before the call are
		// found, too.
		return this->Await([&] {
			std::fflush(nullptr);
			std::stringstream heard;
			heard << std::ifstream(this->log).rdbuf();
			return heard.str().find(text) != std::string::npos;
		});
	}

	// A text that isn't shown is passed on as widget -1. Where a button appears only after an
	// answer from the network, wait for it first, as JoinServer does.
	void Press(WindowClass cls, int number, StringID text)
	{
		this->robot.DeviceClick(cls, number, FindWidget(cls, number, text));
	}

	/** Holds the button down, which opens a menu, and lets go on one of its rows. */
	void ChooseFromMenu(Point at, WindowClass menu, int row, const std::function<void()> &meanwhile = nullptr)
	{
		// The menu exists only while the key is down, so it can be looked up only after the key is
		// held and the robot has waited.
		this->robot.DeviceMoveTo(at);
		this->robot.HoldDeviceKey(SDLK_LALT);
		this->robot.Wait();
		const Window *w = FindWindowById(menu, 0);
		ASSERT_NE(w, nullptr);
		// Runs while the menu is open and before a row is chosen. It must leave the menu open,
		// because its position is read again below.
		if (meanwhile) meanwhile();
		constexpr int ROW_HEIGHT = 10;
		// Rows count from 0: row 4 is pointed at 7 + 4 * 10 = 47 pixels below the window's top.
		this->robot.DeviceMoveTo({w->left + 20, w->top + 7 + row * ROW_HEIGHT});
		this->robot.ReleaseDeviceKey(SDLK_LALT);
		this->robot.Wait();
	}

	void OpenListOfPlayers()
	{
		const Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		const auto *companies = toolbar->GetWidget<NWidgetBase>(WTB_COMPANIES);
		this->ChooseFromMenu(Robot::MiddleOf(toolbar, companies), WCL_DROPDOWN_MENU, 0);
		// ChooseForPlayer looks for its rows in this window, so it has to be open before anybody
		// is chosen.
		ASSERT_TRUE(this->Await([] { return FindWindowById(WCL_CLIENT_LIST, 0) != nullptr; }));
	}

	void ChooseForPlayer(int player, int row, const std::function<void()> &meanwhile = nullptr)
	{
		this->ChooseFromMenu(Robot::FindRow(WCL_CLIENT_LIST, 0, 0, player), WCL_POPUP_MENU, row, meanwhile);
	}
};

// Somebody who is connected but has no existing company isn't counted, so a guest counts only once
// he really has one.
int CountPlayers()
{
	int players = 0;
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		players += Company::IsValidID(client->client_playas);
	}
	return players;
}

/** From the menu to a game on a random map, with a password. */
void StartServer(DevicePlayer &host)
{
	_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
	host.Press(WCL_SELECT_GAME, 0, TXT_MENU_INTRO_MULTIPLAYER);
	host.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_START_SERVER);
	host.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_START_PASSWORD);
	host.robot.DeviceType(WCL_QUERY_STRING, 0, "cat 7");
	host.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_START_GAME);
	host.robot.DeviceClick(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE, GLW_GENERATE);
	// Whoever calls this may let guests in afterwards, as by then the server runs and the host has
	// his company.
	ASSERT_TRUE(host.Await([] { return _network_server && Company::IsValidID(_local_company); }));
}

/** From the menu to a company of his own. */
void JoinServer(DevicePlayer &guest)
{
	constexpr int SERVERS = 8;
	guest.Press(WCL_SELECT_GAME, 0, TXT_MENU_INTRO_MULTIPLAYER);
	guest.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_ADD_SERVER);
	guest.robot.DeviceType(WCL_QUERY_STRING, 0, "127.0.0.1");
	ASSERT_TRUE(guest.Await([] { return !_network_game_list.empty(); }));
	guest.robot.DeviceClick(Robot::FindRow(WCL_NETWORK_WINDOW, 0, SERVERS, 0));
	const auto can_press = [](StringID text) {
		const int button = FindWidget(WCL_NETWORK_WINDOW, 0, text);
		// The index is checked first, because -1 is no widget that could be asked whether it is
		// disabled.
		return button >= 0 && !FindWindowById(WCL_NETWORK_WINDOW, 0)->IsWidgetDisabled(button);
	};
	// Both buttons belong to the same window but appear one after the other, so each is awaited
	// until it is there and enabled.
	for (const StringID button : {TXT_NETWORK_JOIN_GAME, TXT_NETWORK_LOBBY_NEW_COMPANY}) {
		ASSERT_TRUE(guest.Await([&] { return can_press(button); }));
		guest.Press(WCL_NETWORK_WINDOW, 0, button);
	}
	// The query asks for the password, which must be the one that StartServer has typed.
	ASSERT_TRUE(guest.Await([] { return FindWindowById(WCL_QUERY_STRING, 0) != nullptr; }));
	guest.robot.DeviceType(WCL_QUERY_STRING, 0, "cat 7");
	ASSERT_TRUE(guest.Await([] { return _game_mode == GM_NORMAL && Company::IsValidID(_local_company); }));
}

class Devices : public testing::Test {
protected:
	void SetUp() override
	{
		if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	}
};

} // namespace

TEST_F(Devices, MeetAndTalk)
{
	// Made before the fork so that both processes share it. The guest's read blocks until the host
	// writes a byte, which he does after StartServer.
	int is_served[2];
	ASSERT_EQ(pipe(is_served), 0);
	const pid_t guest = fork();
	if (guest == 0) {
		char sign;
		EXPECT_EQ(read(is_served[0], &sign, 1), 1);
		const auto join = [](Robot &robot) {
			DevicePlayer player(robot);
			JoinServer(player);
			player.OpenListOfPlayers();
			player.ChooseForPlayer(0, 0);
			player.robot.DeviceType(WCL_CHAT, DEST_CLIENT, "who is there");
			EXPECT_TRUE(player.Hears("it is me"));
		};
		Robot::Play(join, {});
		// _exit doesn't flush the streams, so that is done before. The guest must not return into
		// the test runner; his failures reach the parent only as an exit status other than 0.
		std::fflush(nullptr);
		_exit(HasFailure());
	}

	const auto serve = [&is_served](Robot &robot) {
		DevicePlayer player(robot);
		StartServer(player);
		EXPECT_EQ(write(is_served[1], "!", 1), 1);
		EXPECT_TRUE(player.Hears("who is there"));
		player.OpenListOfPlayers();
		player.ChooseForPlayer(1, 0);
		player.robot.DeviceType(WCL_CHAT, DEST_CLIENT, "it is me");
		// One player is the host alone. Waiting for that keeps the server running until the guest
		// has heard the answer and gone.
		EXPECT_TRUE(player.Await([] { return CountPlayers() == 1; }));
	};
	Robot::Play(serve, {});
	int status;
	EXPECT_EQ(waitpid(guest, &status, 0), guest);
	EXPECT_EQ(status, 0);
}

TEST_F(Devices, ServeAndKeepOrder)
{
	const auto serve = [](Robot &robot) {
		DevicePlayer host(robot);
		StartServer(host);
		Company::Get(_local_company)->money += 1'000'000; // what is lent can't be given away

		constexpr int FRIENDS = 3;
		std::array<std::unique_ptr<GameProcess>, FRIENDS> friends;
		for (int i = 0; i < FRIENDS; i++) {
			friends[i] = std::make_unique<GameProcess>(
				std::vector<std::string>{"-v", "player", "-n", "127.0.0.1", "-p", "cat 7"});
			// The host counts as well, so friend 0 makes two players and friend 2 makes four. As
			// they come one by one, friends[i] stands in row i + 1 of the list, on which the steps
			// below rely.
			ASSERT_TRUE(host.Await([i] { return CountPlayers() == i + 2; })) << friends[i]->Output();
		}

		friends[0]->Type("say \"hello {RED} all\"");
		EXPECT_TRUE(host.Hears("hello {RED} all"));
		Robot::KeepPicture("device, chat");

		host.OpenListOfPlayers();
		host.ChooseForPlayer(1, 0);
		host.robot.DeviceType(WCL_CHAT, DEST_CLIENT, "come here");
		EXPECT_NE(friends[0]->Await("come here"), "") << friends[0]->Output();

		enum { MONEY = 3, KICK = 4 }; // rows of the menu
		// The company of friends[1], who is row 2 of the list.
		const Company *other = Company::Get(2);
		const Money before = other->money;
		host.ChooseForPlayer(2, MONEY);
		host.robot.DeviceType(WCL_QUERY_STRING, 0, "90000");
		EXPECT_TRUE(host.Await([=] { return other->money > before + 80'000; })) << "less what a month costs";

		/* Whoever follows in the list is safe when another one leaves just now. */
		host.ChooseForPlayer(2, KICK, [&] {
			// The menu was opened for friends[1] in row 2. When friends[0] goes, the rows below
			// him move up, yet the command must still hit friends[1]. Four players become three
			// here, and two after the kick.
			friends[0].reset();
			EXPECT_TRUE(host.Await([] { return CountPlayers() == FRIENDS; }));
		});
		EXPECT_NE(friends[1]->Await("menu: "), "") << friends[1]->Output();
		EXPECT_TRUE(host.Await([] { return CountPlayers() == FRIENDS - 1; }));
		// Besides the host only friends[2], the last to come, may be left.
		EXPECT_EQ(NetworkClientInfo::Get(FRIENDS)->client_name, "Player #2");
	};
	Robot::Play(serve, {});
}
