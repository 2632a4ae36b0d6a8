/**
 * The line to type to other players, above the status bar.
 */
#include <algorithm>
#include <optional>
#include <string>

#include "base/string_func.h"
#include "catalogue/texts/chat.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/osk.h"
#include "command/outside.h"
#include "gfx/gfx_func.h"
#include "gui/network/network_gui.h"
#include "network/game_packets.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/draw.h"
#include "window/osk.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

// Lets the player type a line to everybody, to a company or to one player, and sends it when it is
// confirmed. Tab completes the last word to the name of a player or a town: NetworkChatWindow
// keeps a NameCompletion from one Tab to the next, and other input discards it. The news window is
// told the height of this line when it opens and 0 when it closes. Sending closes the window, even
// if the text was empty and nothing went out.
enum ChatWidgets {
	W_CLOSE,
	W_BACKGROUND,
	W_DESTINATION,
	W_TEXT,
	W_SEND,
};

constexpr Widgets _nested_chat_window_widgets{
	COLOUR_GREY,
	Row{
		CloseBox{W_CLOSE},
		Panel{
			W_BACKGROUND,
			Row{
				Empty{W_DESTINATION, MinSize{62, 12}, Padding{1, 0, 1, 0}},
				EditBox{W_TEXT, TXT_OSK_CHAT_CAPTION, MinSize{100, 12}, Padding{1, 0, 1, 0}, Resize{1, 0}},
				PushTextButton{W_SEND, TXT_CHAT_SEND, MinSize{62, 12}, Padding{1, 0, 1, 0}},
			},
		},
	},
};

constexpr WindowDesc _chat_window_desc{
	.default_pos = WPOS_MANUAL,
	.default_width = 640,
	.default_height = 14,
	.cls = WCL_CHAT,
	.nwid_parts = _nested_chat_window_widgets,
};

void SendChat(const std::string &text, DestType type, int dest)
{
	if (text.empty()) return;
	// Relies on the chat actions standing in the same order as the values of DestType, beginning
	// at NACT_CHAT.
	const auto action = static_cast<NetworkAction>(NACT_CHAT + type);
	// The server speaks under its own client number; a client gives none.
	if (_network_server) {
		NetworkServerSendChat(action, type, dest, text, CLIENT_ID_SERVER);
	} else {
		NetworkClientSendChat(action, type, dest, text);
	}
}

/** Finds names that begin with what was typed: first those of players, then those of towns. */
class NameCompletion {
public:
	/** The last word of the text is the beginning of a name. */
	explicit NameCompletion(const std::string &typed) : typed(typed)
	{
		// "hello Jo" is split into "hello " and "Jo". Without a space the whole text is the word.
		// After a space at the end the word is empty, and any name that isn't empty fits.
		const size_t space = typed.rfind(' ');
		if (space == std::string::npos) {
			this->word = typed;
		} else {
			this->before = typed.substr(0, space + 1);
			this->word = typed.substr(space + 1);
		}
	}

	/** The text with the next name; none after the last one. */
	std::optional<std::string> GetNext()
	{
		const std::optional<std::string> name = this->FindNext();
		if (!name.has_value()) return std::nullopt;
		// A name at the very beginning addresses somebody and gets a colon: "Jo" becomes "John: ",
		// but "hello Jo" becomes "hello John".
		return this->before.empty() ? *name + ": " : this->before + *name;
	}

	// The whole text, to be restored after the last name. As it is const, a NameCompletion can't
	// be assigned, which is why the window uses emplace() and reset().
	const std::string typed;

private:
	// Players and towns share one counter; towns begin where the numbers of players end.
	static constexpr size_t FIRST_TOWN = NetworkClientInfoPool::MAX_SIZE;

	std::optional<std::string> FindNext()
	{
		for (const NetworkClientInfo *client : NetworkClientInfo::Iterate(this->next)) {
			// Moved on before the comparison, so that the next call begins behind a name that was
			// found.
			this->next = client->index + 1;
			if (this->IsBeginningOf(client->client_name)) return client->client_name;
		}
		// Goes over to the towns when the players are through, and keeps its place if it was among
		// the towns already. Were FIRST_TOWN 100, finding town 7 would leave 108, and the next
		// search would begin at town 8.
		this->next = std::max(this->next, FIRST_TOWN);
		for (const Town *town : Town::Iterate(this->next - FIRST_TOWN)) {
			this->next = FIRST_TOWN + town->index + 1;
			const std::string name = GetString(TXT_COMMON_NAME_OF_TOWN, {town->index});
			if (this->IsBeginningOf(name)) return name;
		}
		return std::nullopt;
	}

	bool IsBeginningOf(const std::string &name) const
	{
		// The name must be longer than the word, as there is nothing to complete otherwise. Case
		// doesn't matter, and the result has the spelling of the name.
		return name.size() > this->word.size() &&
			   StrCompareIgnoreCase(name.substr(0, this->word.size()), this->word) == 0;
	}

	std::string before; ///< with the space between them
	std::string word;
	size_t next = 0; ///< where the search goes on: a player's number, or FIRST_TOWN and that of a town
};

struct NetworkChatWindow : QueryStringBaseWindow {
	NetworkChatWindow(DestType type, int dest)
		: QueryStringBaseWindow(NETWORK_CHAT_LENGTH + 1), dest_type(type), dest_id(dest)
	{
		this->InitNested(_chat_window_desc, type);
		this->SetFocusedWidget(W_TEXT);
		// Comes after InitNested(), which gives the window its height.
		InvalidateWindowData(WCL_NEWS_WINDOW, 0, this->height); // it lies above this line
	}

	Point OnInitialPosition(const WindowDesc &desc, int width, int height, int) override
	{
		// Centred, and directly above the status bar. On a screen 1000 wide, a line of 640 begins
		// at (1000 - 640) / 2 = 180.
		return {(_screen.width - std::max<int>(width, desc.default_width)) / 2,
			_screen.height - height - GetWindowHeight(WCL_STATUS_BAR)};
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget == W_DESTINATION) MakeRoomFor(size, {4, 2}, this->GetCaption());
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_DESTINATION) DrawString(RowRect::Inside(r), this->GetCaption(), TC_BLACK, ALIGN_RIGHT);
	}

	void OnPaint() override
	{
		this->DrawWidgets();
		this->DrawEditBox(W_TEXT);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_SEND) this->Send();
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// Tab is caught before the edit box sees it.
		if (keycode == WKC_TAB) {
			this->ChatTabCompletion();
			return ES_HANDLED;
		}
		// After any other key the next Tab starts from the text as it is then, not from what was
		// typed earlier.
		this->completion.reset();
		EventState state = ES_NOT_HANDLED;
		switch (this->HandleEditBoxKey(W_TEXT, key, keycode, state)) {
			case EBK_CONFIRM: this->Send(); break;
			case EBK_CANCEL: this->Close(); break;
			case EBK_EDITING:
			case EBK_NOT_FOCUSED: break;
		}
		// A local value, so nothing of the window is needed after Send() or Close().
		return state;
	}

	void OnOSKInput(int) override { this->completion.reset(); }
	void OnOpenOSKWindow(int widget) override { ShowOnScreenKeyboard(this, widget, W_CLOSE, W_SEND); }

	/** Whoever would read it is gone. */
	void OnInvalidateData(int dest) override
	{
		if (dest == this->dest_id) this->Close();
	}

protected:
	void OnClose() override { InvalidateWindowData(WCL_NEWS_WINDOW, 0, 0); }

private:
	/** Also sets its parameters. */
	StringID GetCaption() const
	{
		// Indexed by dest_type, so the order must be that of DestType: all, company, client.
		constexpr StringID chat_captions[] = {TXT_CHAT_TO_ALL, TXT_CHAT_TO_COMPANY, TXT_CHAT_TO_PLAYER};
		if (this->dest_type == DEST_CLIENT) {
			const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(this->dest_id);
			// The player may have left, in which case the name is empty.
			SetDParamStr(0, client != nullptr ? client->client_name : "");
		}
		return chat_captions[this->dest_type];
	}

	void Send()
	{
		// Sent before closing, since the text belongs to the window.
		SendChat(this->text_buffer.text, this->dest_type, this->dest_id);
		this->Close();
	}

	/** Completes the last word to a name, and with each further call to another one; at last it is as it was typed. */
	void ChatTabCompletion()
	{
		// The first Tab keeps the typed text and the later ones go on from there. With the players
		// John and Joan, "Jo" becomes "John: ", then "Joan: ", then "Jo" again if no town fits,
		// and after that it starts over.
		if (!this->completion.has_value()) this->completion.emplace(this->text_buffer.text);
		const std::optional<std::string> completed = this->completion->GetNext();
		this->text_buffer.text = completed.value_or(this->completion->typed);
		// Has to wait until the typed text has been copied back from it.
		if (!completed.has_value()) this->completion.reset();
		// The text was replaced without the edit box, so the sizes kept in the buffer must be
		// brought up to date.
		UpdateTextBufferSize(&this->text_buffer);
		SetTextDirty(this, W_TEXT);
	}

	const DestType dest_type;
	const int dest_id; ///< a company or a player
	std::optional<NameCompletion> completion;
};

} // namespace

void ShowNetworkChatQueryWindow(DestType type, int dest)
{
	// There is one chat line at a time. The old one goes first, so that the 0 it reports to the
	// news window on closing doesn't follow the height of the new one.
	DeleteWindowByClass(WCL_CHAT);
	OpenWindow<NetworkChatWindow>(type, dest);
}
