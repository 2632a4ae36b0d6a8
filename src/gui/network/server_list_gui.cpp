/**
 * The servers that a player can join.
 *
 * The window shows a copy of the list, which it takes again when something has changed there: servers come, answer and
 * go at any time. What is chosen is known by its address.
 */
#include <algorithm>

#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/climate.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/osk.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/network/network_gui.h"
#include "gui/network/server_columns.h"
#include "gui/network/server_info.h"
#include "gui/network/server_row.h"
#include "gui/options/newgrf_gui.h"
#include "network/game_packets.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/query.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

// Lets the player pick a server, look at its details and go on to its lobby. A change in the
// network's list merely marks the copy here as old; the next OnPaint takes it again through
// TakeServers, sorts it and sets the buttons by what is chosen. The chosen and the last server are
// copies of rows, not places in the list, so they outlast sorting and rebuilding. The player's
// name, the kind of connection and the last server live in _settings_client.network, which the
// window reads and writes directly.
enum ServerListWidgets {
	W_CONNECTION,
	W_PLAYER_NAME,
	W_NAME,
	W_CLIENTS,
	W_MAP_SIZE,
	W_DATE,
	W_YEARS,
	W_MARKS,
	W_SERVERS,
	W_SCROLLBAR,
	W_LAST_SERVER,
	W_DETAILS,
	W_NEWGRF_PLANES,
	W_NEWGRF,
	W_JOIN,
	W_REFRESH,
	W_FIND,
	W_ADD,
	W_START,
	W_CANCEL,
};

constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};

/* The columns. */

constexpr Widgets _columns{
	COLOUR_WHITE,
	SortButton{W_NAME, TXT_NETWORK_COLUMN_NAME, TXT_NETWORK_TIP_COLUMN_NAME},
	SortButton{W_CLIENTS, TXT_NETWORK_COLUMN_CLIENTS, TXT_NETWORK_TIP_COLUMN_CLIENTS},
	SortButton{W_MAP_SIZE, TXT_NETWORK_COLUMN_MAP_SIZE, TXT_NETWORK_TIP_COLUMN_MAP_SIZE},
	SortButton{W_DATE, TXT_NETWORK_COLUMN_DATE, TXT_NETWORK_TIP_COLUMN_DATE},
	SortButton{W_YEARS, TXT_NETWORK_COLUMN_YEARS, TXT_NETWORK_TIP_COLUMN_YEARS},
	SortButton{W_MARKS, TXT_COMMON_EMPTY, TXT_NETWORK_TIP_COLUMN_ICONS, MinSize{40, 12}},
};

// A header of its own kind takes the place of a plain row, so that columns can be hidden. It
// treats its first and last child specially, so the name has to stay first in _columns and the
// marks last.
std::unique_ptr<NWidgetBase> MakeResizableHeader(int *biggest_index)
{
	return MakeNWidgets(_columns, biggest_index, std::make_unique<NWidgetServerListHeader>());
}

constexpr Widgets _nested_network_game_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{TXT_NETWORK_SERVERS_CAPTION, TXT_COMMON_TIP_TITLE_BAR}},
	Panel{
		Spacing{10, 7, 0},
		Row{
			Spacing{10, 7, 10},
			Label{TXT_NETWORK_CONNECTION},
			Dropdown{W_CONNECTION, TXT_COMMON_ANY_TEXT_BLACK, TXT_NETWORK_TIP_CONNECTION},
			Spacer{WIDE, WIDER},
			Label{TXT_NETWORK_PLAYER_NAME},
			EditBox{W_PLAYER_NAME, TXT_OSK_PLAYER_NAME_CAPTION, TXT_NETWORK_TIP_PLAYER_NAME, MinSize{151, 12}},
		},
		Row{
			Spacing{10, 7, 10},
			Column{
				Row{
					Column{
						Subtree{MakeResizableHeader},
						Matrix{W_SERVERS, Rows{10, TXT_NETWORK_SERVERS_NONE}, Tip{TXT_NETWORK_TIP_SERVER_ROWS}},
					},
					VScrollbar{W_SCROLLBAR},
				},
				Spacer{MinSize{0, 7}, WIDE, WIDER},
				PlainText{TXT_NETWORK_LAST_SERVER, WIDE, WIDER},
				Row{Spacing{0, 0, 12}, Panel{W_LAST_SERVER, Tip{TXT_NETWORK_TIP_LAST_SERVER}, WIDE, WIDER}},
			},
			Panel{
				Spacing{5, 5, 5},
				Empty{W_DETAILS, MinSize{190, 155}, Fill{0, 1}, Resize{0, 1}},
				Row{
					NCF_EQUAL_SIZE,
					Spacing{5, 5, 5},
					COLOUR_WHITE,
					Spacer{WIDE},
					Planes{
						W_NEWGRF_PLANES,
						PushTextButton{W_NEWGRF, TXT_MENU_INTRO_NEWGRF, WIDE},
						Spacer{WIDE},
					},
				},
				Row{
					NCF_EQUAL_SIZE,
					Spacing{5, 5, 5},
					COLOUR_WHITE,
					PushTextButton{W_JOIN, TXT_NETWORK_JOIN_GAME, WIDE},
					PushTextButton{W_REFRESH, TXT_NETWORK_REFRESH, TXT_NETWORK_TIP_REFRESH, WIDE},
				},
			},
		},
		Row{
			Column{
				Row{
					NCF_EQUAL_SIZE,
					Spacing{10, 7, 4},
					COLOUR_WHITE,
					PushTextButton{W_FIND, TXT_NETWORK_FIND_SERVERS, TXT_NETWORK_TIP_FIND_SERVERS, WIDE, WIDER},
					PushTextButton{W_ADD, TXT_NETWORK_ADD_SERVER, TXT_NETWORK_TIP_ADD_SERVER, WIDE, WIDER},
					PushTextButton{W_START, TXT_NETWORK_START_SERVER, TXT_NETWORK_TIP_START_SERVER, WIDE, WIDER},
					PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, WIDE, WIDER},
				},
				Spacer{MinSize{0, 6}, WIDE, WIDER},
			},
			Column{Spacer{Fill{0, 1}}, ResizeBox{}},
		},
	},
};

constexpr WindowDesc _network_game_window_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 1000,
	.default_height = 730,
	.cls = WCL_NETWORK_WINDOW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_network_game_widgets,
};

// The place in this array is the value of lan_internet: 0 stands for the local network, and W_FIND
// then searches there instead of asking the master server. SetStringParameters adds the same value
// to the first text, so both orders have to agree.
constexpr StringID _lan_internet_types_dropdown[] = {
	TXT_NETWORK_CONNECTION_LAN, TXT_NETWORK_CONNECTION_INTERNET, INVALID_STRING_ID};

// The criterion is counted from the first column: W_MARKS - W_NAME is 5, the sixth one. The
// columns in ServerListWidgets must therefore stay together and in order.
ListSorting _last_sorting{false, W_MARKS - W_NAME};

struct NetworkGameWindow : ChoiceWindow<GUIList<ServerRow>, QueryStringBaseWindow> {
	explicit NetworkGameWindow(const WindowDesc &desc) : ChoiceWindow(NETWORK_NAME_LENGTH + 1)
	{
		constexpr int MAX_NAME_WIDTH = 120;
		InitializeTextBuffer(
			&this->text_buffer, _settings_client.network.client_name, NETWORK_NAME_LENGTH + 1, MAX_NAME_WIDTH);
		this->sorted_list = &this->list;
		this->list.SetSorterTable(GetServerCriteria(), _last_sorting);
		// ChooseLastServer may return without taking the servers; this request then makes the
		// first OnPaint do it.
		this->list.RequestRebuild();
		this->InitNested(desc);
		this->SetFocusedWidget(W_PLAYER_NAME);
		this->ChooseLastServer(); // there must be room for rows, or it can't be scrolled to
	}

	/** Servers have come, gone or answered. */
	void OnInvalidateData(int) override { this->list.RequestRebuild(); }

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CONNECTION) SetDParam(0, TXT_NETWORK_CONNECTION_LAN + _settings_client.network.lan_internet);
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		constexpr int MOST_CLIENTS = 255;
		constexpr int MOST_COMPANIES = 15;
		constexpr int LONGEST_SIDE = 2048;
		constexpr int LAST_YEAR = 99999;
		const uint32_t row_height = GetCharacterHeight(FS_NORMAL) + 4;
		switch (widget) {
			case W_CONNECTION: MakeRoomFor(size, padding, _lan_internet_types_dropdown); break;
			case W_CLIENTS:
				// The widest numbers, in the order in which DrawServer passes them: two for
				// clients, then two for companies.
				for (int i = 0; i < 4; i++) SetDParam(i, i < 2 ? MOST_CLIENTS : MOST_COMPANIES);
				MakeRoomFor(size, padding, TXT_NETWORK_SERVER_COUNTS);
				break;
			case W_MAP_SIZE:
				for (int i = 0; i < 2; i++) SetDParam(i, LONGEST_SIDE);
				MakeRoomFor(size, padding, TXT_NETWORK_SERVER_MAP_SIZE);
				break;
			// The date column shows just a year, so one number is measured for both.
			case W_DATE:
			case W_YEARS:
				SetDParam(0, LAST_YEAR);
				MakeRoomFor(size, padding, TXT_COMMON_PLAIN_NUMBER);
				break;
			case W_SERVERS: resize->height = row_height; break;
			// As high as a row of the list, since DrawServer draws both.
			case W_LAST_SERVER: size->height = row_height; break;
			// DrawDetails takes three lines and 24 pixels for the heading, which leaves ten lines
			// and 4 pixels for its eight entries and the state.
			case W_DETAILS: size->height = 13 * GetCharacterHeight(FS_NORMAL) + 28; break;
			default: break;
		}
	}

	void OnPaint() override
	{
		// However many changes came since the last painting, the servers are copied once. This has
		// to precede the buttons below, because it may bring news of the chosen server, too.
		if (this->list.IsRebuildRequested()) this->TakeServers();
		this->list.Sort();
		this->SetWidgetDisabledState(W_REFRESH, !this->chosen);
		this->SetWidgetDisabledState(W_JOIN, !this->chosen || !this->chosen->CanBeJoined());
		const bool has_add_ons = this->chosen && this->chosen->online && !this->chosen->info.grf_list.empty();
		// The second plane is an empty space of the same kind of width, so nothing moves when the
		// button goes. OnClick reads the choice for this button without a check and relies on its
		// being hidden when nothing is chosen.
		this->GetWidget<NWidgetStacked>(W_NEWGRF_PLANES)->SetDisplayedPlane(has_add_ons ? 0 : 1);
		this->DrawWidgets();
		this->DrawEditBox(W_PLAYER_NAME);
	}

	void DrawRow(RowRect r, int, int row) const override { this->DrawServer(r, this->list[row]); }

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_LAST_SERVER && this->last_server) this->DrawServer(RowRect::Inside(r), *this->last_server);
		if (widget == W_DETAILS) this->DrawDetails(r);
	}

	/** Rows may have moved since the first of two clicks. */
	void OnRowClick(int, int row, int click_count, int) override
	{
		// Compared before Choose overwrites the old choice. If the list was sorted anew between
		// two clicks, the second hits another server, which is then chosen but not opened.
		const bool is_same = this->chosen == this->list[row];
		this->Choose(this->list[row]);
		if (click_count > 1 && is_same) this->OnDoubleClick();
	}

	void OnClick(Point, int widget, int click_count) override
	{
		NetworkSettings &settings = _settings_client.network;
		switch (widget) {
			case W_CONNECTION:
				ShowDropDownMenu(this, _lan_internet_types_dropdown, settings.lan_internet, W_CONNECTION);
				break;
			case W_SERVERS: this->Choose(std::nullopt); break; // below the last one
			case W_LAST_SERVER:
				this->ChooseLastServer();
				// ChooseLastServer may find no server, so last_server can still be empty here.
				if (click_count > 1 && this->last_server) this->OnDoubleClick();
				break;
			case W_NEWGRF:
				shown_add_ons = GetNewGRFsOfServer(this->chosen->info);
				ShowNewGRFSettings(false, false, false, shown_add_ons);
				break;
			case W_JOIN: this->OnDoubleClick(); break;
			case W_REFRESH: NetworkUDPQueryServer(NetworkAddress(this->chosen->address)); break;
			case W_FIND:
				if (settings.lan_internet == 0) {
					NetworkUDPSearchGame();
				} else {
					NetworkUDPQueryMasterServer();
				}
				break;
			case W_ADD: {
				constexpr int ADDRESS_SIZE = 80;
				// The query starts with the address from the settings; what the player makes of it
				// comes to OnQueryTextFinished.
				SetDParamStr(0, settings.connect_to_ip);
				ShowQueryString(TXT_COMMON_RAW_TEXT, TXT_NETWORK_ADD_SERVER_CAPTION, ADDRESS_SIZE, 0, this,
					CS_ALPHANUMERAL, QUERY_REPORT_UNCHANGED);
				break;
			}
			case W_START: ShowNetworkStartServerWindow(); break;
			case W_CANCEL: this->Close(); break;
			default: break;
		}
	}

	/** What is chosen stays in view. */
	void OnSortingChanged() override
	{
		// Sorted before scrolling, since the place of the chosen row is known only then.
		this->list.Sort();
		this->ScrollToChoice();
		this->SetDirty();
	}

	void OnDropdownSelect(int, int value) override
	{
		// This starts no search; the value takes effect when the player presses W_FIND.
		_settings_client.network.lan_internet = static_cast<uint8_t>(value);
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &address) override
	{
		if (address && !address->empty()) NetworkAddServer(*address);
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// While the player types his name, this key belongs to the edit box and must not remove a
		// server.
		if (keycode == WKC_DELETE && this->chosen && !this->HasEditBoxFocus(this, W_PLAYER_NAME)) {
			NetworkGameListRemoveItem(NetworkAddress(this->chosen->address));
			return ES_HANDLED;
		}
		// The edit box gets the key first, so that the name taken afterwards includes it. The
		// setting follows the typing and needs no confirmation.
		const EventState state = this->ChoiceWindow::OnKeyPress(key, keycode);
		this->TakePlayerName();
		return state;
	}

	void OnOSKInput(int) override { this->TakePlayerName(); }

protected:
	/** Goes to the chosen server. */
	void OnDoubleClick() override
	{
		// The address is passed as a temporary object, because ShowNetworkLobby deletes this
		// window and with it the chosen row.
		if (this->chosen && this->chosen->CanBeJoined()) ShowNetworkLobby(NetworkAddress(this->chosen->address));
	}

private:
	// Leaves the list unsorted; both callers sort it afterwards.
	void TakeServers()
	{
		this->list.assign(_network_game_list.begin(), _network_game_list.end());
		this->list.MarkRebuilt();
		this->UpdateList();
		// Rows are found again by their address, so a server that has answered since replaces its
		// older copy. For one that is no longer listed, this loop leaves the old copy as it is.
		for (std::optional<ServerRow> *kept : {&this->chosen, &this->last_server}) {
			const auto news = *kept ? std::ranges::find(this->list, **kept) : this->list.end();
			if (news != this->list.end()) *kept = *news;
		}
	}

	void ChooseLastServer()
	{
		const NetworkSettings &settings = _settings_client.network;
		// The last server is put into the list so that it can be chosen there like the others.
		// Without an entry nothing is chosen, and last_server stays as it was.
		const NetworkGameList *server = NetworkGameListAddItem(NetworkAddress(settings.last_host, settings.last_port));
		if (server == nullptr) return;
		this->last_server.emplace(*server);
		// The copy has to be taken after the server was added and sorted before it is scrolled to,
		// or its row would be missing or in another place.
		this->TakeServers();
		this->list.Sort();
		this->Choose(this->last_server);
		this->ScrollToChoice();
	}

	void TakePlayerName()
	{
		const std::string &typed = this->text_buffer.text;
		// An empty name, or one that starts with a space, is kept as "Player" in the settings,
		// while the edit box still shows what was typed. The test for empty comes first because
		// front() needs a character.
		_settings_client.network.client_name = typed.empty() || typed.front() == ' ' ? "Player" : typed;
	}

	/** The part of a row below one of the buttons; nothing when that isn't shown. */
	std::optional<Rect> GetCell(const Rect &row, int column) const
	{
		// The header gives hidden columns no width, and this is how their cells are left out of
		// the rows.
		const auto *button = this->GetWidget<NWidgetBase>(column);
		if (button->current_width == 0) return std::nullopt;
		const Rect r = button->GetCurrentRect();
		// Two pixels inside the button and never beyond the row: a button from 100 to 199 and a
		// row from 0 to 180 give 102 to 180. The row of the last server is cut by the same
		// columns.
		return Rect{std::max(r.left + 2, row.left), row.top, std::min(r.right - 2, row.right), row.bottom};
	}

	void DrawServer(const Rect &row, const ServerRow &server) const
	{
		const NetworkGameInfo &info = server.info;
		const int text_height = GetCharacterHeight(FS_NORMAL);
		const int top = row.top + (row.Height() - text_height) / 2;
		// Without a choice this comparison is false, so no row is marked.
		const TextColour colour = MarkRow(row.left, row.right, top, server == this->chosen);
		const auto draw = [&](int column, StringAlignment align, StringID text, auto... parameters) {
			const std::optional<Rect> cell = this->GetCell(row, column);
			if (!cell) return;
			// The names come from other people's servers, and control codes in them would act on
			// the drawing instead of being shown.
			const std::string shown = DropControlCodes(TellInfo(text, parameters...).text);
			DrawString(cell->left, cell->right, top, shown, colour, align);
		};

		draw(W_NAME, ALIGN_LEFT, TXT_COMMON_RAW_TEXT, info.server_name);
		// A server that hasn't answered has nothing more to tell than its name.
		if (!server.online) return;
		const Year year = ConvertDateToYMD(info.game_date).year;
		draw(W_CLIENTS, ALIGN_CENTRE, TXT_NETWORK_SERVER_COUNTS, info.client_count, info.client_limit,
			info.company_count, info.company_limit);
		draw(W_MAP_SIZE, ALIGN_CENTRE, TXT_NETWORK_SERVER_MAP_SIZE, info.map_width, info.map_height);
		draw(W_DATE, ALIGN_CENTRE, TXT_COMMON_PLAIN_NUMBER, year);
		// How many years the game has run: begun in 1950 and now in 1985, it shows 35.
		draw(W_YEARS, ALIGN_CENTRE, TXT_COMMON_PLAIN_NUMBER, year - ConvertDateToYMD(info.start_date).year);

		constexpr int PICTURE_HEIGHT = 10;
		// Read without a check, because the header gives its last column the smallest width it
		// needs even when others are hidden.
		RowRect marks(*this->GetCell(row, W_MARKS));
		const int y = SharpRow(top + (text_height - PICTURE_HEIGHT) / 2);
		// Room for the padlock is taken whether it is drawn or not, so dots and flags stand below
		// each other. The three pieces need 35 pixels; GetCell leaves 36 of a column of 40.
		const int lock_x = SharpColumn(marks.TakeStart(10).left);
		const int dot_x = SharpColumn(marks.TakeStart(10).left);
		const int flag_x = SharpColumn(marks.TakeStart(15).left);
		if (info.has_password) DrawSprite(SPR_PADLOCK, 0, lock_x, y);
		// Yellow means that the version fits but something else keeps the player out; with another
		// version the dot is red.
		const Colours fits = server.joinable ? COLOUR_GREEN : server.version_ok ? COLOUR_YELLOW : COLOUR_RED;
		DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + fits, dot_x, y + 2);
		DrawSprite(SPR_FLAGS + info.language, 0, flag_x, y);
	}

	void DrawDetails(const Rect &r) const
	{
		const int line = GetCharacterHeight(FS_NORMAL);
		// With a line of 10 pixels, the title stands at 6, the server's name at 20 and the map's
		// name at 34; the heading is filled to 49, and the details start at 54.
		const int below = r.top + 3 * line + 24;
		GfxFillRect(r.left + 1, r.top + 1, r.right - 1, below - 5, HEADING_COLOUR);
		const TextColour readable = GetReadableColour(HEADING_COLOUR);
		const auto draw = [&r](int y, StringID text, TextColour colour) {
			DrawString(r.left + 2, r.right - 2, y, text, colour, ALIGN_CENTRE);
		};
		// With nothing chosen, the title takes the middle line, where the server's name would
		// stand.
		if (!this->chosen) return draw(r.top + line + 10, TXT_NETWORK_SERVER_INFO, readable);

		const NetworkGameInfo &info = this->chosen->info;
		const auto draw_name = [&draw](int y, const std::string &name, TextColour colour) {
			SetDParamStr(0, name);
			draw(y, TXT_COMMON_RAW_TEXT, colour);
		};
		draw_name(r.top + line + 10, info.server_name, TC_ORANGE);
		if (!this->chosen->online) return draw(below, TXT_NETWORK_STATE_OFFLINE, TC_BLACK);
		draw(r.top + 6, TXT_NETWORK_SERVER_INFO, readable);
		draw_name(r.top + 2 * line + 14, info.map_name, readable);

		std::vector<InfoLine> lines{
			TellPlayersAndCompanies(info),
			TellInfo(TXT_NETWORK_INFO_LANGUAGE, TXT_NETWORK_LANGUAGE_ANY + info.language),
			TellInfo(TXT_NETWORK_INFO_LANDSCAPE, TXT_CLIMATE_TEMPERATE + info.landscape),
			TellInfo(TXT_NETWORK_INFO_MAP_SIZE, info.map_width, info.map_height),
			TellInfo(TXT_NETWORK_INFO_VERSION, info.revision),
			TellInfo(TXT_NETWORK_INFO_ADDRESS, this->chosen->address.GetAddressAsString()),
			TellInfo(TXT_NETWORK_INFO_START_DATE, info.start_date),
			TellInfo(TXT_NETWORK_INFO_CURRENT_DATE, info.game_date),
		};
		// A state of zero means that there is nothing to add, and the line is left out.
		if (const StringID state = this->chosen->GetState()) lines.push_back({GetString(state), 0, 2});
		DrawInfo({r.left, below, r.right, r.bottom}, lines);
	}

	static inline GRFConfigList shown_add_ons; ///< their window may stay longer than this one
	std::optional<ServerRow> last_server;      ///< where the player was last
};

} // namespace

void ShowNetworkGameWindow()
{
	// The lobby has this class and number as well, so going back from it closes it here.
	DeleteWindowById(WCL_NETWORK_WINDOW, 0);
	// Before the window opens, because its constructor already copies the list.
	NetworkAddStoredServers();
	OpenWindow<NetworkGameWindow>(_network_game_window_desc);
}
