/**
 * The password that keeps other players out of this player's company.
 */
#include "catalogue/texts/common.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/osk.h"
#include "command/acting.h"
#include "company/players.h"
#include "gui/network/network_gui.h"
#include "network/game_packets.h"
#include "settings/client_settings.h"
#include "window/osk.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

enum CompanyPasswordWidgets {
	W_BACKGROUND,
	W_LABEL,
	W_PASSWORD,
	W_KEEP,
	W_CANCEL,
	W_CONFIRM,
};

// The button to keep the password is a plain TextButton, which stays down until it is clicked
// again, while the two at the bottom are pushed for a moment. OnClick and Confirm rely on that
// difference.
constexpr Widgets _nested_network_company_password_window_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_COMPANY_PASSWORD_CAPTION}},
	Panel{
		W_BACKGROUND,
		Column{
			Spacing{5, 5, 5},
			Row{
				Spacing{5, 5, 5},
				PlainText{W_LABEL, TXT_COMPANY_PASSWORD_LABEL},
				EditBox{W_PASSWORD, TXT_OSK_COMPANY_PASSWORD_CAPTION, MinSize{194, 12}},
			},
			Row{
				Spacing{5, 0, 5},
				Spacer{Fill{1, 0}},
				TextButton{W_KEEP, TXT_COMPANY_PASSWORD_KEEP, TXT_COMPANY_PASSWORD_TIP_KEEP, MinSize{194, 12}},
			},
		},
	},
	Row{
		NCF_EQUAL_SIZE,
		PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, TXT_COMPANY_PASSWORD_TIP_CANCEL, Fill{1, 0}},
		PushTextButton{W_CONFIRM, TXT_COMMON_OK, TXT_COMPANY_PASSWORD_TIP_OK, Fill{1, 0}},
	},
};

constexpr WindowDesc _network_company_password_window_desc{
	.cls = WCL_COMPANY_PASSWORD,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_network_company_password_window_widgets,
};

struct NetworkCompanyPasswordWindow : QueryStringBaseWindow {
	explicit NetworkCompanyPasswordWindow(Window *parent) : QueryStringBaseWindow(NETWORK_PASSWORD_LENGTH + 1)
	{
		this->parent = parent;
		// Set before the window is laid out, so that the text is already marked as secret when the
		// box is first drawn.
		this->text_buffer.is_secret = true;
		this->InitNested(_network_company_password_window_desc);
		// The player can type at once, without clicking into the box.
		this->SetFocusedWidget(W_PASSWORD);
	}

	void OnPaint() override
	{
		this->DrawWidgets();
		// Comes after the widgets, since the text lies on top of the box that they draw.
		this->DrawEditBox(W_PASSWORD);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_KEEP:
				// Nothing is stored yet. The lowered button is itself the memory of this wish,
				// which Confirm reads; cancelling therefore leaves the settings as they were.
				this->SetWidgetLoweredState(W_KEEP, !this->IsWidgetLowered(W_KEEP));
				this->SetWidgetDirty(W_KEEP);
				break;
			case W_CANCEL: this->Close(); break;
			case W_CONFIRM: this->Confirm(); break;
			default: break;
		}
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		EventState state = ES_NOT_HANDLED;
		// The box takes the key first and writes into state whether it was used. Its answer tells
		// whether the key meant more than typing: confirming and cancelling do the same as the two
		// buttons.
		switch (this->HandleEditBoxKey(W_PASSWORD, key, keycode, state)) {
			case EBK_CONFIRM: this->Confirm(); break;
			case EBK_CANCEL: this->Close(); break;
			case EBK_EDITING:
			case EBK_NOT_FOCUSED: break;
		}
		return state;
	}

	// The keyboard on the screen is given the same two buttons, so its ends lead to OnClick here.
	void OnOpenOSKWindow(int widget) override { ShowOnScreenKeyboard(this, widget, W_CANCEL, W_CONFIRM); }

private:
	// Both the button and the key end here. An empty text is not treated apart: it is sent, and
	// kept if wished, like any other.
	void Confirm()
	{
		if (this->company != _local_company) return this->Close(); // the player leads another one by now
		const std::string &password = this->text_buffer.text;
		// Without the wish, an earlier default stays as it is; it is not erased.
		if (this->IsWidgetLowered(W_KEEP)) _settings_client.network.default_company_pass = password;
		// The password is a reference into the text buffer of this window, so it is used up before
		// the window closes.
		NetworkChangeCompanyPassword(password);
		this->Close();
	}

	// Taken when the window opens and not changed after that, so that Confirm can notice a change
	// of company and send nothing to the wrong one.
	const CompanyID company = _local_company; ///< whose password it is
};

} // namespace

void ShowNetworkCompanyPasswordWindow(Window *parent)
{
	// A window that is still open may have been meant for another company. The new one begins with
	// the present company and an empty box.
	DeleteWindowById(WCL_COMPANY_PASSWORD, 0);
	OpenWindow<NetworkCompanyPasswordWindow>(parent);
}
