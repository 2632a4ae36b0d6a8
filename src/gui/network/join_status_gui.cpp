/**
 * A player's way into a game: how far he has come, and the passwords that he is asked for.
 */
#include <algorithm>

#include "catalogue/texts/common.h"
#include "catalogue/texts/network.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/network/network_gui.h"
#include "network/client.h"
#include "network/network_func.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows how far the joining of a game has come, as the network code notes it in the _network_join
// variables, which are read anew at each drawing. The window itself keeps just the kind of
// password that was asked for last. ShowNetworkNeedPassword opens a query over it, whose answer
// comes back in OnQueryTextFinished and goes to the server. Giving no password leads to
// ReturnToServers, as the disconnect button does, and that requests another mode instead of ending
// the connection on the spot.
enum JoinStatusWidgets { W_STATUS, W_DISCONNECT };

constexpr Widgets _nested_network_join_status_window_widgets{
	COLOUR_GREY,
	Caption{TXT_NETWORK_JOIN_CAPTION, TXT_COMMON_TIP_TITLE_BAR},
	Panel{
		Empty{W_STATUS, TextLines{2, 25}, Fill{1, 0}},
		Row{
			Spacer{MinSize{75, 0}, Fill{1, 0}},
			PushTextButton{W_DISCONNECT, COLOUR_WHITE, TXT_NETWORK_JOIN_DISCONNECT, MinSize{101, 12}},
			Spacer{MinSize{75, 0}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 4}},
	},
};

constexpr WindowDesc _network_join_status_window_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_NETWORK_STATUS,
	.flags = WDFL_MODAL,
	.nwid_parts = _nested_network_join_status_window_widgets,
};

/** In the middle of what a server says its connection can't be ended; the change of what is shown ends it. */
void ReturnToServers()
{
	if (RequestedSwitch().mode != SWITCH_NONE) return; // the player is on his way back already
	RequestSwitch({.mode = SWITCH_MENU, .shows_servers = true});
}

struct NetworkJoinStatusWindow : Window {
	explicit NetworkJoinStatusWindow(const WindowDesc &desc)
	{
		// The list of servers and the lobby share this class and number, so whichever of them is
		// open becomes the parent.
		this->parent = FindWindowById(WCL_NETWORK_WINDOW, 0);
		this->InitNested(desc);
	}

	void AskForPassword(NetworkPasswordType type)
	{
		// Indexed by type, so the captions have to stand in the order of NetworkPasswordType, and
		// a further kind of password needs one here.
		const StringID captions[] = {TXT_NETWORK_SERVER_PASSWORD_CAPTION, TXT_NETWORK_COMPANY_PASSWORD_CAPTION};
		ShowQueryString(
			TXT_COMMON_EMPTY, captions[type], NETWORK_PASSWORD_LENGTH + 1, 0, this, CS_ALPHANUMERAL, QUERY_SECRET);
		// The answer comes later and doesn't say which password it is, so the kind is kept for
		// OnQueryTextFinished.
		this->asked_password = type;
	}

	void OnQueryTextFinished(const std::optional<std::string> &password) override
	{
		// No value and an empty text are treated alike: nothing is sent, and the player goes back
		// to the servers.
		if (password && !password->empty()) {
			NetworkClientSendPassword(this->asked_password, *password);
		} else {
			ReturnToServers();
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_STATUS) return;
		constexpr int MARGIN = 13;
		constexpr int MOST_PLAYERS = 255;
		constexpr int MANY_BYTES = 10'000'000;
		const Dimension padding{MARGIN, 0};
		// The texts have to follow each other in the order of the statuses, because the status is
		// added to the first one, here and in DrawWidget. Room is made for all of them, so that
		// the window needn't grow on the way.
		for (int status = JOIN_CONNECTING; status <= JOIN_COMPANY_INFO; status++) {
			MakeRoomFor(size, padding, TXT_NETWORK_JOIN_CONNECTING + status);
		}
		SetDParam(0, MOST_PLAYERS);
		MakeRoomFor(size, padding, TXT_NETWORK_JOIN_QUEUE);
		for (int i = 0; i < 2; i++) SetDParam(i, MANY_BYTES);
		MakeRoomFor(size, padding, TXT_NETWORK_JOIN_PROGRESS);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_STATUS) return;
		constexpr int MARGIN = 20;
		// With a width of 240 and 57 percent, 200 * 57 / 100 gives a bar of 114 pixels.
		const int bar = (r.Width() - 2 * MARGIN) * GetProgress() / 100;
		DrawFrameRect(RowRect({r.left + MARGIN, r.top + 5, r.right - MARGIN, r.top + 15}).TakeStart(bar), COLOUR_MAUVE);

		int y = r.top + MARGIN;
		const auto draw = [&](StringID text) { DrawString(r.left + 2, r.right - 2, y, text, TC_KEEP, ALIGN_CENTRE); };
		draw(TXT_NETWORK_JOIN_CONNECTING + _network_join_status);
		y += GetCharacterHeight(FS_NORMAL);
		if (_network_join_status == JOIN_WAITING) {
			SetDParam(0, _network_join_waiting);
			draw(TXT_NETWORK_JOIN_QUEUE);
		} else if (_network_join_status == JOIN_DOWNLOADING) {
			SetDParam(0, _network_join_bytes);
			SetDParam(1, _network_join_bytes_total);
			draw(TXT_NETWORK_JOIN_PROGRESS);
		}
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget != W_DISCONNECT) return;
		NetworkDisconnect(); // also from a server that hasn't answered yet
		ReturnToServers();
	}

private:
	/** In percent. */
	static int GetProgress()
	{
		constexpr int CONNECTED = 10;
		constexpr int LET_IN = 15;
		// These steps have no measure of their own and stand at fixed values; the others, such as
		// the download of the map, go on to the bytes below.
		switch (_network_join_status) {
			case JOIN_CONNECTING:
			case JOIN_AUTHORIZING:
			case JOIN_COMPANY_INFO: return CONNECTED;
			case JOIN_WAITING: return LET_IN;
			default: break;
		}
		// The total may still be zero; the bar then waits where the download begins, and nothing
		// is divided by zero.
		if (_network_join_bytes_total == 0) return LET_IN;
		// The bytes fill what is left above 15 percent: 500 of 1000 give 15 + 500 * 85 / 1000 =
		// 57. In 32 bits the product would overflow from about 50 million bytes on.
		return LET_IN + static_cast<int>(uint64_t{_network_join_bytes} * (100 - LET_IN) / _network_join_bytes_total);
	}

	NetworkPasswordType asked_password = PASSWORD_GAME;
};

} // namespace

void ShowJoinStatusWindow()
{
	DeleteWindowById(WCL_NETWORK_STATUS, 0); // that of a download ends it
	OpenWindow<NetworkJoinStatusWindow>(_network_join_status_window_desc);
}

void ShowNetworkNeedPassword(NetworkPasswordType type)
{
	// The window of a download has the same class and number. The cast yields null for it, as for
	// no window at all, and ShowJoinStatusWindow then replaces it.
	const auto find = [] { return dynamic_cast<NetworkJoinStatusWindow *>(FindWindowById(WCL_NETWORK_STATUS, 0)); };
	if (find() == nullptr) ShowJoinStatusWindow(); // the player has closed it
	// Searched again, since the window may have been opened just now.
	find()->AskForPassword(type);
}
