/**
 * The list of players, and what can be done about each of them.
 *
 * Players come and go while somebody looks at the list or chooses from the menu: both keep their numbers, and nothing
 * happens to anybody when the one that was meant has left.
 */
#include <algorithm>
#include <vector>

#include "catalogue/sprites.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/map/place_window.h"
#include "gui/network/network_gui.h"
#include "network/administration.h"
#include "settings/game_settings.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

/* The menu. */

struct PopupAction {
	StringID text;
	// Takes the record that was looked up again when the choice was made, not the one from when
	// the menu opened.
	void (*handler)(const NetworkClientInfo &client);
};

void ClientList_SpeakToClient(const NetworkClientInfo &client)
{
	ShowNetworkChatQueryWindow(DEST_CLIENT, client.client_id);
}
void ClientList_SpeakToCompany(const NetworkClientInfo &client)
{
	ShowNetworkChatQueryWindow(DEST_COMPANY, client.client_playas);
}
void ClientList_SpeakToAll(const NetworkClientInfo &) { ShowNetworkChatQueryWindow(DEST_ALL, 0); }
void ClientList_GiveMoney(const NetworkClientInfo &client) { ShowNetworkGiveMoneyWindow(client.client_playas); }
void ClientList_Kick(const NetworkClientInfo &client) { NetworkServerKickClient(client.client_id); }
void ClientList_Ban(const NetworkClientInfo &client) { NetworkServerKickOrBanIP(GetAddressToBan(&client), true); }

// The place of an action in this list is also its row in the menu, so the order here is what the
// player sees. Talking to all depends on no condition, so the list has at least one row. On a
// server, for another player with a company, with gifts allowed and a company of one's own, the
// rows are 0 private, 1 company, 2 all, 3 money, 4 kick and 5 ban.
std::vector<PopupAction> GetActions(const NetworkClientInfo &client)
{
	std::vector<PopupAction> actions;
	const bool is_other = client.client_id != _network_own_client_id;
	// False for spectators, who have no company but can still be spoken to as a group; so the line
	// for company chat asks for them separately.
	const bool has_company = Company::IsValidID(client.client_playas);
	if (is_other) actions.push_back({TXT_NETWORK_CLIENT_CHAT_PRIVATE, ClientList_SpeakToClient});
	if (has_company || client.client_playas == COMPANY_SPECTATOR) {
		actions.push_back({TXT_NETWORK_CLIENT_CHAT_COMPANY, ClientList_SpeakToCompany});
	}
	actions.push_back({TXT_NETWORK_CLIENT_CHAT_ALL, ClientList_SpeakToAll});
	// Money goes from one company to another, so both sides need a valid one, and the rules of the
	// game must allow it.
	if (is_other && has_company && Company::IsValidID(_local_company) && _settings_game.economy.give_money) {
		actions.push_back({TXT_NETWORK_CLIENT_GIVE_MONEY, ClientList_GiveMoney});
	}
	// Kicking and banning are for the one who runs the server, and not against himself.
	if (is_other && _network_server) {
		actions.push_back({TXT_NETWORK_CLIENT_KICK, ClientList_Kick});
		actions.push_back({TXT_NETWORK_CLIENT_BAN, ClientList_Ban});
	}
	return actions;
}

enum ClientListPopupWidgets { W_ACTIONS };

constexpr Widgets _nested_client_list_popup_widgets{
	Panel{W_ACTIONS, COLOUR_GREY, Rows{}, Resize{0, 0}},
};

constexpr WindowDesc _client_list_popup_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_POPUP_MENU,
	.nwid_parts = _nested_client_list_popup_widgets,
};

/** It opens below the pointer while the button is held; where that is released, the choice is made. */
struct NetworkClientListPopupWindow : Window {
	NetworkClientListPopupWindow(Window *list, const NetworkClientInfo &client)
		: client(client.client_id), actions(GetActions(client))
	{
		this->parent = list;
		// The actions are already there, since the initialiser list has filled them; both this
		// count and the size asked for in InitNested depend on them.
		this->vscroll.SetCount(this->actions.size());
		this->InitNested(_client_list_popup_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
	}

	/** Where there is no room below the pointer, it opens above, and not below it: nobody is banned by a mere click. */
	Point OnInitialPosition(const WindowDesc &, int width, int height, int) override
	{
		constexpr int DISTANCE = 4;
		// Say the pointer is at y 500, the menu is 62 high and the main view ends at 540: 562 is
		// too far down, so the menu opens at 500 - 62 - 4 = 434. It then ends 4 pixels above the
		// pointer, which touches no row until it is moved.
		const bool has_room = this->open_at.y + height <= GetMainViewBottom();
		// Near the right edge the menu is moved to the left until it fits on the screen.
		return {std::min(this->open_at.x, _screen.width - width),
			has_room ? this->open_at.y : this->open_at.y - height - DISTANCE};
	}

	void UpdateWidgetSize(int, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		for (const PopupAction &action : this->actions) MakeRoomFor(size, {4, 2}, action.text);
		// One row for each action, and 2 pixels more for the border; the count must be the same as
		// that given to vscroll.
		size->height = this->actions.size() * resize->height + 2;
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		DrawString(r, this->actions[row].text, MarkRow(r, row == this->highlighted_action));
	}

	void OnMouseLoop() override
	{
		// Runs again and again while the menu is open. As long as the button is down only the mark
		// follows the pointer; the first run that finds it released makes the choice and closes
		// the menu.
		const int row = this->GetRowAtPointer();
		if (!_left_button_down) {
			this->Choose(row);
		} else if (row >= 0 && row != this->highlighted_action) {
			this->highlighted_action = row;
			this->SetDirty();
		}
	}

private:
	int GetRowAtPointer() const
	{
		// A pointer that has not moved since the opening means the first row, even if the menu had
		// to open above it. This agrees with the mark, which starts at 0, so a quick click does
		// the first action, which is a way to chat.
		if (_cursor.pos == this->open_at) return 0;
		const int y = _cursor.pos.y - this->top;
		// Only the height of the pointer counts, because x is given as 0. Above the window there
		// is no row; on its topmost pixel, y is raised from 0 to 1 to get past the border.
		return y < 0 ? -1 : this->GetRowAt(W_ACTIONS, {0, std::max(y, 1)});
	}

	void Choose(int row)
	{
		this->Close();
		// The player may have left since the menu opened. Then nothing is found under his number
		// and the choice is dropped.
		const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(this->client);
		if (client != nullptr && row >= 0) this->actions[row].handler(*client);
	}

	// A number and not a pointer, as the record can vanish while the menu is open.
	const ClientID client;
	// Fixed at the opening, so that a row keeps its meaning under the pointer even if companies or
	// settings change meanwhile.
	const std::vector<PopupAction> actions;
	// Where the button was pressed. The window is placed by it, and GetRowAtPointer compares with
	// it to see whether the pointer has moved.
	const Point open_at = _cursor.pos;
	int highlighted_action = 0;
};

/* The list. */

enum ClientListWidgets { W_LIST };

constexpr Widgets _nested_client_list_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_NETWORK_CLIENTS_CAPTION}, StickyBox{}},
	Panel{W_LIST, Rows{}, MinSize{250, 0}, Resize{0, 0}},
};

constexpr WindowDesc _client_list_desc{
	.cls = WCL_CLIENT_LIST,
	.nwid_parts = _nested_client_list_widgets,
};

/** Without those who are still joining. */
std::vector<ClientID> GetPlayers()
{
	std::vector<ClientID> players;
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		// The numbers are collected, not the records, so the result may be kept after somebody has
		// left.
		if (client->client_playas != COMPANY_INACTIVE_CLIENT) players.push_back(client->client_id);
	}
	return players;
}

struct NetworkClientListWindow : Window {
	NetworkClientListWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	void UpdateWidgetSize(int, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		constexpr uint32_t GAP = 2;
		// Wide enough for either of the two words, server or client, so that the column has the
		// same width in each row. DrawRow cuts the rows by this width and by that of the icon.
		this->kind_width = MeasureTexts(TXT_NETWORK_CLIENT_IS_SERVER, 2).width + GAP;
		this->icon_width = GetSpriteSize(SPR_COMPANY_ICON).width + GAP;
		uint32_t name_width = 100;
		// This goes over those who are still joining as well, though they get no row; their names
		// then fit already when they appear.
		for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
			name_width = std::max(name_width, GetStringBoundingBox(client->client_name).width);
		}
		size->width = std::max(size->width, this->kind_width + this->icon_width + name_width + 4);
		// Rows for those who are shown, and 2 pixels for the border. OnPaint relies on this to
		// compare the number of players with the rows that fit.
		size->height = GetPlayers().size() * resize->height + 2;
	}

	/** Whoever is chosen is whom the player sees. */
	void OnPaint() override
	{
		const std::vector<ClientID> present = GetPlayers();
		// Somebody has come or gone, so the window no longer has the right height. Asking for less
		// by its whole height brings it down to its smallest size, which UpdateWidgetSize works
		// out from the present players. Nothing is drawn this time, and the old players stay in
		// place with the old picture.
		if (static_cast<int>(present.size()) != this->vscroll.capacity) {
			GrowWindow(this, -this->height);
			return;
		}
		// Replaced just before the rows are drawn, so that a row in a later click or pointer
		// movement means the player who is seen there.
		this->players = present;
		this->vscroll.SetCount(this->players.size());
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		// Needs no test for null: OnPaint has taken these numbers from the present players right
		// before drawing.
		const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(this->players[row]);
		const TextColour colour = MarkRow(r, client->client_id == this->hovered);
		const bool is_server = client->client_id == CLIENT_ID_SERVER;
		DrawString(r.TakeStart(this->kind_width),
			is_server ? TXT_NETWORK_CLIENT_IS_SERVER : TXT_NETWORK_CLIENT_IS_CLIENT, colour);
		const Rect icon = r.TakeStart(this->icon_width);
		if (Company::IsValidID(client->client_playas)) {
			// Centres an icon of 10 pixels and puts it one lower: in a row 14 high it begins (14 -
			// 10) / 2 + 1 = 3 pixels below the top. Spectators have no valid company, and their
			// place stays empty.
			DrawCompanyIcon(client->client_playas, icon.left, icon.top + (r.Height() - 10) / 2 + 1);
		}
		DrawString(r, client->client_name, colour);
	}

	void OnMouseOver(Point pt, int widget) override
	{
		const int row = pt.y < 0 ? -1 : this->GetRowAt(widget, pt);
		// Leaving the rows gives the invalid number, which matches no player, so the mark goes
		// away by the same path as it comes.
		const ClientID client = row < 0 ? INVALID_CLIENT_ID : this->players[row];
		// The pointer moves often; the window is drawn anew only when it gets to another player.
		if (client == this->hovered) return;
		this->hovered = client;
		this->SetDirty();
	}

	void OnRowClick(int, int row, int, int) override
	{
		// The menu of an earlier click goes first, so that there is one at a time and it belongs
		// to the player clicked last.
		DeleteWindowById(WCL_POPUP_MENU, 0);
		const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(this->players[row]);
		// Whoever left after the last drawing gets no menu.
		if (client != nullptr) OpenWindow<NetworkClientListPopupWindow>(this, *client);
	}

private:
	std::vector<ClientID> players; ///< as they are drawn
	// Kept by number and not by row, so that the mark stays with the player when the rows above
	// him change.
	ClientID hovered = INVALID_CLIENT_ID;
	uint32_t kind_width = 0;
	uint32_t icon_width = 0;
};

} // namespace

void ShowClientList() { AllocateWindowDescFront<NetworkClientListWindow>(_client_list_desc, 0); }
