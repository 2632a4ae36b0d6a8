/** What the windows of stations, waypoints and buoys have in common. */
#include "gui/map/base_station_window.h"

#include "command/acting.h"
#include "company/company_base.h"
#include "gui/map/place_window.h"
#include "gui/vehicle/vehicle_gui.h"
#include "station/base_station.h"
#include "text/strings_func.h"
#include "window/query.h"

static constexpr uint16_t MAX_LENGTH_STATION_NAME_PIXELS = 180;

void BaseStationWindow::TakeOwnerOf(const BaseStation &st)
{
	// Without an owner the window keeps the one it had.
	if (st.owner != OWNER_NONE) this->owner = st.owner;
}

void BaseStationWindow::ShowPlace() const
{
	const BaseStation *st = BaseStation::GetIfValid(this->window_number);
	if (st != nullptr) GoToTile(st->sign_tile);
}

void BaseStationWindow::AskForName(StringID name, StringID caption)
{
	// The text in `name` takes the station's number from parameter 0, so it must be set first.
	SetDParam(0, this->window_number);
	ShowQueryString(name, caption, MAX_LENGTH_STATION_NAME_BYTES, MAX_LENGTH_STATION_NAME_PIXELS, this, CS_ALPHANUMERAL,
		QUERY_SHOW_DEFAULT);
}

CompanyID BaseStationWindow::GetCompanyOfCallers() const
{
	// The player may have no company either, so HasCallers has to test the result again.
	return Company::IsValidID(this->owner) ? this->owner : _local_company;
}

bool BaseStationWindow::HasCallers() const { return Company::IsValidID(this->GetCompanyOfCallers()); }

void BaseStationWindow::ShowCallers(VehicleType type)
{
	const CompanyID company = this->GetCompanyOfCallers();
	// The owner may have changed since the last list was opened. The old lists must go before
	// `callers_opened_by` is overwritten, since their numbers are made from it.
	if (company != this->callers_opened_by) this->CloseCallers();
	this->callers_opened_by = company;
	ShowVehicleListWindow(company, type, this->callers, this->window_number);
}

void BaseStationWindow::CloseCallers() const
{
	for (const VehicleType type : {VEH_TRAIN, VEH_ROAD, VEH_SHIP, VEH_AIRCRAFT}) {
		// Made of the same values as when the list was opened, or the list wouldn't be found.
		const int list = MakeVehicleListNumber(this->callers, type, this->callers_opened_by, this->window_number);
		DeleteWindowById(GetWindowClassForVehicleType(type), list, false);
	}
}

void BaseStationWindow::OnClose() { this->CloseCallers(); }
