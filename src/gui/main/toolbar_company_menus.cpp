/**
 * Menus with a row for each company: its windows, its stations and finances, and its vehicles.
 */
#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/menu.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/station_gui.h"
#include "gui/network/network_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "network/network_func.h"
#include "vehicle/vehicle.h"
#include "window/window.h"

namespace {

/** A company, in grey when the menu has nothing to show of it. */
struct DropDownListCompanyItem : DropDownListItem {
	// The company's number becomes the entry's value, which the menu hands back when the row is
	// chosen.
	DropDownListCompanyItem(CompanyID company, bool shaded)
		: DropDownListItem(company), icon_width(GetSpriteSize(SPR_COMPANY_ICON).width), shaded(shaded)
	{
	}

	int icon_width;
	bool shaded;

	// Grey rows can be chosen too: the shade only tells that there is nothing to show.
	bool Selectable() const override { return true; }

	int Width() const override
	{
		// String parameters are shared by all texts, so they are set anew before each measuring
		// and drawing.
		this->SetParameters();
		return GetStringBoundingBox(TXT_COMPANY_NAME_AND_NUMBER).width + this->icon_width + 3;
	}

	void Draw(int left, int right, int top, int, bool sel, Colours) const override
	{
		constexpr int ICON_HEIGHT = 10;
		const CompanyID company = static_cast<CompanyID>(this->value);
		// The company may have ended while the menu was open; its row is then left blank.
		if (!Company::IsValidID(company)) return;

		RowRect row({left + 2, top, right - 2, top});
		// Centres the icon on the line of text: with characters 18 pixels high it begins 4 pixels
		// lower than the text's first row, at top + 5.
		const int icon_y = top + 1 + (GetCharacterHeight(FS_NORMAL) - ICON_HEIGHT) / 2;
		DrawCompanyIcon(company, row.TakeStart(this->icon_width + 1, 2).left, icon_y);
		this->SetParameters();
		DrawString(row, TXT_COMPANY_NAME_AND_NUMBER, this->shaded ? TC_GREY : sel ? TC_WHITE : TC_BLACK);
	}

private:
	void SetParameters() const
	{
		SetDParam(0, this->value);
		SetDParam(1, this->value);
	}
};

/* Entries above the companies, in network games. */
constexpr int CTMN_CLIENT_LIST = -1;
// These values are negative to keep clear of the companies' numbers, which begin at 0.
constexpr int CTMN_NEW_COMPANY = -2;
constexpr int CTMN_SPECTATE = -3;
constexpr int NO_COMPANY_SELECTED = -1;

constexpr int COMPANY_MENU_WIDTH = 240;

/** A menu of all companies; those in `grey` have nothing to show. */
void PopupMainCompanyToolbMenu(Window *w, int button, CompanyMask grey)
{
	DropDownList list;
	const auto add = [&list](StringID string, int value, bool disabled) {
		list.push_back(std::make_unique<DropDownListStringItem>(string, value, disabled));
	};

	const bool spectator = _local_company == COMPANY_SPECTATOR;
	// Only MenuClickCompany understands the extra entries. The handlers of the other menus take
	// each index for a company, so their menus must not contain them.
	if (button == WTB_COMPANIES && _networking) {
		add(TXT_MENU_COMPANY_PLAYERS, CTMN_CLIENT_LIST, false);
		if (spectator) {
			// The entry stays visible but can't be chosen when the limit is reached; the one for
			// spectators below works alike.
			add(TXT_MENU_COMPANY_NEW, CTMN_NEW_COMPANY, NetworkMaxCompaniesReached());
		} else {
			add(TXT_MENU_COMPANY_SPECTATE, CTMN_SPECTATE, NetworkMaxSpectatorsReached());
		}
	}
	for (const Company *c : Company::Iterate()) {
		list.push_back(std::make_unique<DropDownListCompanyItem>(c->index, HasBit(grey, c->index)));
	}
	PopupMenu(w, button, std::move(list), spectator ? NO_COMPANY_SELECTED : _local_company, COMPANY_MENU_WIDTH);
}

void FoundCompanyOfOwn()
{
	// The server gives the command itself and names its own client; a client sends it to the
	// server and leaves the id out.
	if (_network_server) {
		DoCommandP(0, CompanyControl{CCM_FOUND_FOR_CLIENT, _network_own_client_id}, CMD_COMPANY_CTRL);
	} else {
		NetworkSend_Command(CompanyControl{CCM_FOUND_FOR_CLIENT}, CMD_COMPANY_CTRL, _local_company);
	}
}

void BecomeSpectator()
{
	if (_network_server) {
		// The server moves itself at once and then redraws everything, whereas a client can only
		// ask to be moved.
		NetworkServerDoMove(CLIENT_ID_SERVER, COMPANY_SPECTATOR);
		MarkWholeScreenDirty();
	} else {
		NetworkClientRequestMove(COMPANY_SPECTATOR, "");
	}
}

// Counts on the vehicle buttons standing in the order of VehicleType from WTB_TRAINS on: the
// button after it gives type 1.
VehicleType GetTypeOfButton(int button) { return static_cast<VehicleType>(button - WTB_TRAINS); }

} // namespace

// An empty mask, so no company is grey.
void ToolbarCompaniesClick(Window *w, int button) { PopupMainCompanyToolbMenu(w, button, 0); }

void ToolbarVehicleClick(Window *w, int button)
{
	// Starts with every company grey and clears the bit of each owner found: one train of company
	// 2 clears bit 2, and its row is drawn in black. Vehicles that aren't primary, such as wagons,
	// don't count.
	CompanyMask without = static_cast<CompanyMask>(~0u);
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type == GetTypeOfButton(button) && v->IsPrimaryVehicle()) ClrBit(without, v->owner);
	}
	PopupMainCompanyToolbMenu(w, button, without);
}

void MenuClickCompany(int, int index)
{
	switch (index) {
		case CTMN_CLIENT_LIST: ShowClientList(); break;
		case CTMN_NEW_COMPANY: FoundCompanyOfOwn(); break;
		case CTMN_SPECTATE: BecomeSpectator(); break;
		// What is left is the number of a company.
		default: ShowCompany(static_cast<CompanyID>(index)); break;
	}
}

void MenuClickStations(int, int index) { ShowCompanyStations(static_cast<CompanyID>(index)); }
void MenuClickFinances(int, int index) { ShowCompanyFinances(static_cast<CompanyID>(index)); }
void MenuClickVehicles(int button, int index)
{
	ShowVehicleListWindow(static_cast<CompanyID>(index), GetTypeOfButton(button));
}
