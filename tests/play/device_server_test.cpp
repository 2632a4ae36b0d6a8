/** Somebody serves a game with nothing but the keys of the handheld, talks to his friends, and throws one out. */
#include <gtest/gtest.h>

#include <unistd.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <functional>
#include <memory>
#include <sstream>

#include "catalogue/texts.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gui/console/console_internal.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/network/network_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "network/network_func.h"
#include "settings/settings_type.h"
#include "support/network_game.h"
#include "support/robot.h"
#include "text/strings_func.h"

namespace {

/** The window's widget that shows a text. */
int FindWidget(WindowClass cls, int number, StringID text)
{
	const Window *w = FindWindowById(cls, number);
	for (const NWidgetBase *widget : w != nullptr ? w->nested_array : std::vector<NWidgetBase *>()) {
		const auto *core = dynamic_cast<const NWidgetCore *>(widget);
		if (core != nullptr && core->data == text) return core->index;
	}
	return -1;
}

/** A player whose handheld runs the real program. */
struct DevicePlayer {
	Robot &robot;

	template <typename Condition>
	bool Await(Condition condition)
	{
		for (int i = 0; i < 20'000 && !condition(); i++) {
			this->robot.Wait();
			usleep(1000);
		}
		return condition();
	}

	void Press(WindowClass cls, int number, StringID text)
	{
		this->robot.DeviceClick(cls, number, FindWidget(cls, number, text));
	}

	/** On the keyboard on the screen, which opens when the box is pressed. */
	void Type(WindowClass cls, int number, const std::string &text)
	{
		constexpr int SPACE = 8;
		constexpr int LETTERS = 11;
		const Window *w = FindWindowById(cls, number);
		ASSERT_NE(w, nullptr);
		this->robot.DeviceClick(Robot::MiddleOf(w, w->nested_root->GetWidgetOfType(WGT_EDIT_BOX)));
		const std::u32string keys = U"`1234567890-=£qwertyuiop[]asdfghjkl;'#@zxcvbnm,./?";
		for (const char c : text) {
			this->robot.DeviceClick(WCL_OSK, 0, c == ' ' ? SPACE : LETTERS + static_cast<int>(keys.find(c)));
		}
		this->Press(WCL_OSK, 0, TXT_COMMON_OK);
	}

	/** Holds the button down, which opens a menu, and lets go on one of its rows. */
	void ChooseFromMenu(
		Point at, WindowClass menu, int row, const std::function<void()> &meanwhile = [] {})
	{
		this->robot.DeviceMoveTo(at);
		this->robot.HoldDeviceKey(SDLK_LALT);
		this->robot.Wait();
		const Window *w = FindWindowById(menu, 0);
		ASSERT_NE(w, nullptr);
		meanwhile();
		constexpr int ROW_HEIGHT = 10;
		this->robot.DeviceMoveTo({w->left + 20, w->top + 7 + row * ROW_HEIGHT});
		this->robot.ReleaseDeviceKey(SDLK_LALT);
		this->robot.Wait();
	}
	void ChooseForPlayer(
		int player, int row, const std::function<void()> &meanwhile = [] {})
	{
		this->ChooseFromMenu(Robot::FindRow(WCL_CLIENT_LIST, 0, 0, player), WCL_POPUP_MENU, row, meanwhile);
	}
};

int CountPlayers()
{
	int players = 0;
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		players += Company::IsValidID(client->client_playas);
	}
	return players;
}

} // namespace

TEST(DeviceServer, IsStartedAndKeptInOrderByItsPlayer)
{
	if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	const auto serve = [](Robot &robot) {
		DevicePlayer host{robot};
		_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
		ShowNetworkStartServerWindow();
		host.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_START_PASSWORD);
		host.Type(WCL_QUERY_STRING, 0, "cat 7");
		host.Press(WCL_NETWORK_WINDOW, 0, TXT_NETWORK_START_GAME);
		robot.DeviceClick(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE, GLW_GENERATE);
		ASSERT_TRUE(host.Await([] { return _network_server && Company::IsValidID(_local_company); }));
		Company::Get(_local_company)->money += 1000; // what is lent can't be given away

		constexpr int FRIENDS = 3;
		std::array<std::unique_ptr<GameProcess>, FRIENDS> friends;
		for (int i = 0; i < FRIENDS; i++) {
			friends[i] = std::make_unique<GameProcess>(
				std::vector<std::string>{"-v", "player", "-n", "127.0.0.1", "-p", "cat 7"});
			ASSERT_TRUE(host.Await([i] { return CountPlayers() == i + 2; })) << friends[i]->Output();
		}

		const std::string log = testing::TempDir() + "heard";
		OpenConsoleLog(log);
		friends[0]->Type("say \"hello {RED} all\"");
		EXPECT_TRUE(host.Await([&log] {
			std::fflush(nullptr);
			std::stringstream heard;
			heard << std::ifstream(log).rdbuf();
			return heard.str().find("hello {RED} all") != std::string::npos;
		}));
		Robot::KeepPicture("device, chat");

		const Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
		host.ChooseFromMenu(
			Robot::MiddleOf(toolbar, toolbar->GetWidget<NWidgetBase>(WTB_COMPANIES)), WCL_DROPDOWN_MENU, 0);
		ASSERT_TRUE(host.Await([] { return FindWindowById(WCL_CLIENT_LIST, 0) != nullptr; }));
		host.ChooseForPlayer(1, 0);
		host.Type(WCL_CHAT, DEST_CLIENT, "come here");
		EXPECT_NE(friends[0]->Await("come here"), "") << friends[0]->Output();

		enum { MONEY = 3, KICK = 4 }; // rows of the menu
		const Company *other = Company::Get(2);
		const Money before = other->money;
		host.ChooseForPlayer(2, MONEY);
		host.Type(WCL_QUERY_STRING, 0, "700");
		EXPECT_TRUE(host.Await([=] { return other->money == before + 700; }));

		/* Whoever follows in the list is safe when another one leaves just now. */
		host.ChooseForPlayer(2, KICK, [&] {
			friends[0].reset();
			EXPECT_TRUE(host.Await([] { return CountPlayers() == FRIENDS; }));
		});
		EXPECT_NE(friends[1]->Await("menu: "), "") << friends[1]->Output();
		EXPECT_TRUE(host.Await([] { return CountPlayers() == FRIENDS - 1; }));
		EXPECT_EQ(NetworkClientInfo::Get(FRIENDS)->client_name, "Player #2");
	};
	Robot::Play(serve, {});
}
