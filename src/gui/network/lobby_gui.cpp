/**
 * The companies of a server's game, from which a player chooses before he joins.
 */
#include <array>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/network.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/network/network_gui.h"
#include "gui/network/server_info.h"
#include "network/game_packets.h"
#include "network/network_func.h"
#include "network/network_gamelist.h"
#include "settings/client_settings.h"
#include "window/choice_window.h"
#include "window/draw.h"

using namespace widgets;

namespace {

// Gathers what a server tells of its companies and connects the player to one of them, to a new
// one or as a spectator. ShowNetworkLobby opens the window and calls Ask, which empties the list
// and sends the queries; companies then arrive through AddCompanyToLobby, and news of the game
// through OnInvalidateData. The list holds the ids in the order in which they came, while the
// array companies holds the data by id. An id is therefore looked up in the array only once it has
// been told.
enum LobbyWidgets {
	W_SERVER,
	W_COMPANIES,
	W_SCROLLBAR,
	W_DETAILS,
	W_JOIN,
	W_NEW_COMPANY,
	W_SPECTATE,
	W_REFRESH,
	W_CANCEL,
};

constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};
constexpr Spacing PAIR{0, 3, 0};

constexpr Widgets _nested_network_lobby_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{TXT_NETWORK_LOBBY_CAPTION, TXT_COMMON_TIP_TITLE_BAR}},
	Panel{
		PlainText{W_SERVER, TXT_NETWORK_LOBBY_SERVER, WIDER, Padding{10, 10, 0, 10}},
		Spacer{MinSize{0, 3}},
		Row{
			Spacing{10, 0, 10},
			Column{
				Panel{COLOUR_WHITE, TextLines{1, 4}, MinSize{146, 0}, WIDE, WIDER},
				Matrix{W_COMPANIES, Rows{10}, Tip{TXT_NETWORK_LOBBY_TIP_COMPANIES}, MinSize{146, 0}, Fill{1, 1}},
			},
			VScrollbar{W_SCROLLBAR},
			Spacer{MinSize{5, 0}, Resize{0, 1}},
			Panel{W_DETAILS, MinSize{232, 0}, Fill{1, 1}, Resize{1, 1}},
		},
		Spacer{MinSize{0, 9}},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{10, 3, 10},
			COLOUR_WHITE,
			Column{
				NCF_EQUAL_SIZE,
				PAIR,
				PushTextButton{W_JOIN, TXT_NETWORK_LOBBY_JOIN_COMPANY, TXT_NETWORK_LOBBY_TIP_JOIN_COMPANY, WIDE, WIDER},
				PushTextButton{
					W_NEW_COMPANY, TXT_NETWORK_LOBBY_NEW_COMPANY, TXT_NETWORK_LOBBY_TIP_NEW_COMPANY, WIDE, WIDER},
			},
			Column{
				NCF_EQUAL_SIZE,
				PAIR,
				PushTextButton{W_SPECTATE, TXT_NETWORK_LOBBY_SPECTATE, TXT_NETWORK_LOBBY_TIP_SPECTATE, WIDE, WIDER},
				PushTextButton{W_REFRESH, TXT_NETWORK_REFRESH, TXT_NETWORK_TIP_REFRESH, WIDE, WIDER},
			},
			Column{
				NCF_EQUAL_SIZE,
				PAIR,
				PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, WIDE, WIDER},
				Spacer{Fill{1, 1}},
			},
		},
		Spacer{MinSize{0, 8}},
	},
};

constexpr WindowDesc _network_lobby_window_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_NETWORK_WINDOW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_network_lobby_widgets,
};

struct NetworkLobbyWindow : ChoiceWindow<std::vector<CompanyID>> {
	NetworkLobbyWindow(const WindowDesc &desc, const NetworkAddress &server) : server(server)
	{
		// Before InitNested, so that info already has the server's name when the widgets ask for
		// their texts.
		this->OnInvalidateData(0);
		this->InitNested(desc);
	}

	/** The server has told news, or is no longer in the list; then the old ones stay. */
	void OnInvalidateData(int) override
	{
		// A copy is taken, so the window doesn't depend on how long the entry stays in the list.
		if (const NetworkGameList *told = NetworkGameListFind(this->server)) this->info = told->info;
	}

	void AddCompany(const ServerCompanyInfo &told)
	{
		const CompanyID company = told.company->company;
		this->companies[company] = told;
		// A company that is told again gets new data but no second row. The data is stored before
		// the id is listed, because DrawRow goes from the list to the array.
		if (std::ranges::find(this->list, company) == this->list.end()) this->list.push_back(company);
		this->UpdateList();
		this->SetDirty();
	}

	/** Asks the server for everything; what is known of its companies is forgotten. */
	void Ask()
	{
		// The array keeps its old entries until they are told anew, so an id that was listed
		// before still leads to data.
		this->list.clear();
		this->UpdateList();
		NetworkTCPQueryServer(this->server.GetHostname(), this->server.GetPort());
		NetworkUDPQueryServer(this->server);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_SERVER) SetDParamStr(0, this->info.server_name);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		// Four pixels more than the text, which DrawRow puts in the middle.
		if (widget == W_COMPANIES) resize->height = GetCharacterHeight(FS_NORMAL) + 4;
		// DrawWidget takes one line and 28 pixels of this for the heading; 12 lines and 2 pixels
		// remain for the ten entries of GetCompanyInfo, so two of them may need a second line.
		if (widget == W_DETAILS) size->height = 13 * GetCharacterHeight(FS_NORMAL) + 30;
	}

	void OnPaint() override
	{
		// Set at each painting, because the choice, the data of a company and the counts of the
		// server can all have changed since the last one.
		this->SetWidgetDisabledState(W_JOIN, !this->CanJoinCompany());
		this->SetWidgetDisabledState(W_NEW_COMPANY, this->info.company_count >= this->info.company_limit);
		this->SetWidgetDisabledState(W_SPECTATE, this->info.spectator_count >= this->info.spectator_limit);
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		constexpr int DOT_SIZE = 8;
		const NetworkCompanyInfo &company = *this->companies[this->list[row]].company;
		const int text_height = GetCharacterHeight(FS_NORMAL);
		// In a row 4 pixels higher than the text, this moves the top down by 2; the mark, the
		// signs and the name all start from there.
		r.top += (r.Height() - text_height) / 2;
		const TextColour colour = MarkRow(r, this->list[row] == this->chosen);
		// The first piece cut off is the outermost, so the dot stands at the end of the row and
		// the padlock before it. Room for the padlock is taken even when there is none, which
		// keeps the names equally wide.
		const int dot_x = SharpColumn(r.TakeEnd(DOT_SIZE, 2).left);
		const int lock_x = SharpColumn(r.TakeEnd(DOT_SIZE, 2).left);
		// An income of zero still counts as good and gets the green dot.
		DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + (company.income < 0 ? COLOUR_RED : COLOUR_GREEN), dot_x,
			SharpRow(r.top + (text_height - DOT_SIZE) / 2));
		if (company.use_password) DrawSprite(SPR_PADLOCK, 0, lock_x, SharpRow(r.top));
		SetDParamStr(0, company.name);
		DrawString(r, TXT_COMMON_RAW_TEXT, colour);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_DETAILS) return;
		// With a line of 10 pixels the entries start 38 below the top, and the heading is filled
		// down to 33.
		const int below = r.top + GetCharacterHeight(FS_NORMAL) + 28;
		GfxFillRect(r.left + 1, r.top + 1, r.right - 1, below - 5, HEADING_COLOUR);
		DrawString(r.left + 2, r.right - 2, r.top + 12, TXT_NETWORK_LOBBY_COMPANY_INFO,
			GetReadableColour(HEADING_COLOUR), ALIGN_CENTRE);
		if (this->chosen) DrawInfo({r.left, below, r.right, r.bottom}, this->GetCompanyInfo());
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_COMPANIES: this->Choose(std::nullopt); break; // below the last one
			// The same way as a double click on a row, with the same check.
			case W_JOIN: this->OnDoubleClick(); break;
			case W_NEW_COMPANY: this->Join(COMPANY_NEW_COMPANY); break;
			case W_SPECTATE: this->Join(COMPANY_SPECTATOR); break;
			case W_REFRESH: this->Ask(); break;
			// This deletes the windows of the class WCL_NETWORK_WINDOW with number 0, and the
			// lobby is one, so nothing here may use the window afterwards.
			case W_CANCEL: ShowNetworkGameWindow(); break;
			default: break;
		}
	}

protected:
	void OnDoubleClick() override
	{
		// Checked here too, since a double click on a row doesn't pass the button that OnPaint
		// disables.
		if (this->CanJoinCompany()) this->Join(*this->chosen);
	}

private:
	// The choice is tested first, as it is the index into the array. A company that a computer
	// player runs can't be joined.
	bool CanJoinCompany() const { return this->chosen && !this->companies[*this->chosen].company->stats.ai; }

	void Join(CompanyID company) const
	{
		NetworkClientConnectGame(this->server.GetHostname(), this->server.GetPort(), company);
	}

	// Needs a choice; DrawWidget asks for that before it calls this.
	std::vector<InfoLine> GetCompanyInfo() const
	{
		const ServerCompanyInfo &told = this->companies[*this->chosen];
		const NetworkCompanyInfo &company = *told.company;
		// Turns the five counts of an array into the five parameters of one text.
		const auto count = [](StringID text, const std::array<uint16_t, 5> &n) {
			return TellInfo(text, n[0], n[1], n[2], n[3], n[4]);
		};
		return {
			TellPlayersAndCompanies(this->info),
			TellInfo(TXT_NETWORK_LOBBY_NAME, company.name),
			TellInfo(TXT_NETWORK_LOBBY_FOUNDED, company.inaugurated_year),
			TellInfo(TXT_NETWORK_LOBBY_VALUE, company.company_value),
			TellInfo(TXT_NETWORK_LOBBY_MONEY, company.money),
			TellInfo(TXT_NETWORK_LOBBY_INCOME, company.income),
			TellInfo(TXT_NETWORK_LOBBY_PERFORMANCE, company.performance),
			count(TXT_NETWORK_LOBBY_VEHICLES, company.stats.num_vehicle),
			count(TXT_NETWORK_LOBBY_STATIONS, company.stats.num_station),
			TellInfo(TXT_NETWORK_LOBBY_PLAYERS, told.players),
		};
	}

	const NetworkAddress server;
	NetworkGameInfo info;
	std::array<ServerCompanyInfo, MAX_COMPANIES> companies; ///< those in the list are told
};

} // namespace

void ShowNetworkLobby(const NetworkAddress &server)
{
	// Noted as soon as the lobby opens, not when the player joins; the list of servers offers this
	// address as the last one the next time it opens.
	_settings_client.network.last_host = server.GetHostname();
	_settings_client.network.last_port = server.GetPort();
	// The address is used after this, so it must not belong to the window that is deleted. The
	// list of servers passes a temporary one for that reason to hold.
	DeleteWindowById(WCL_NETWORK_WINDOW, 0);
	OpenWindow<NetworkLobbyWindow>(_network_lobby_window_desc, server)->Ask();
}

bool AddCompanyToLobby(const ServerCompanyInfo &company)
{
	// The list of servers has the same class and number, so the type decides whether a lobby is
	// open. If not, false tells the caller that nobody is waiting for companies.
	auto *lobby = dynamic_cast<NetworkLobbyWindow *>(FindWindowById(WCL_NETWORK_WINDOW, 0));
	if (lobby != nullptr) lobby->AddCompany(company);
	return lobby != nullptr;
}
