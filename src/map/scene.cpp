/**
 * What stands in the world, for the views: labels to draw and to click, and the vehicles that views follow.
 */
#include "viewport/scene.h"

#include "base/bitmath_func.h"
#include "base/log.h"
#include "catalogue/texts/viewport.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "company/company_base.h"
#include "company/sign.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "station/base_station.h"
#include "station/station_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/vehicle.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

/** From this zoom level on labels are names and nothing more. */
static constexpr ZoomLevel SHORT_LABELS = ZOOM_OUT_4X;

// The check keeps _company_colours from being read for an owner that is no valid company; such
// labels are grey.
static Colours GetLabelColour(Owner owner) { return Company::IsValidID(owner) ? _company_colours[owner] : COLOUR_GREY; }

/* Towns. */

void ViewportAddTownNames(DrawPixelInfo *dpi)
{
	if (!HasBit(_display_opt, DO_SHOW_TOWN_NAMES) || _game_mode == GM_MENU) return;
	// The population is handed over with either text, so the setting only chooses the string.
	const StringID text = _settings_client.gui.population_in_label ? TXT_VIEWPORT_TOWN_POPULATION : TXT_VIEWPORT_TOWN;
	for (const Town *t : Town::Iterate()) {
		ViewportAddString(dpi, SHORT_LABELS, &t->label, text, TXT_VIEWPORT_TOWN_SMALL, TXT_VIEWPORT_TOWN_SMALL_SHADOW,
			t->index, t->population);
	}
}

bool CheckClickOnTown(const ViewPort *vp, int x, int y)
{
	if (!HasBit(_display_opt, DO_SHOW_TOWN_NAMES)) return false;
	for (const Town *t : Town::Iterate()) {
		// Where labels overlap, the first town in the order of iteration gets the click, and only
		// its window opens.
		if (!CheckClickOnViewportSign(vp, x, y, &t->label)) continue;
		ShowTownViewWindow(t->index);
		return true;
	}
	return false;
}

/* Stations and waypoints. */

static bool IsNameShown(const BaseStation *st)
{
	// Waypoints and stations share one pool but have separate display options, so the kind has to
	// be asked for each of them.
	return HasBit(_display_opt, st->IsWaypoint() ? DO_SHOW_WAYPOINT_NAMES : DO_SHOW_STATION_NAMES);
}

/** From farthest away names would hide the land: only buoys and the player's own stations keep theirs. */
static bool IsMarkFromAfar(const BaseStation *st)
{
	// A waypoint counts as a buoy when nobody owns it. The result is true for what loses its name,
	// such as a competitor's station. Drawing and the click test both pass it on, so that they
	// agree on the form of the label.
	const bool is_buoy = st->IsWaypoint() && st->owner == OWNER_NONE;
	return st->owner != _local_company && !is_buoy;
}

void ViewportAddStationNames(DrawPixelInfo *dpi)
{
	if (_game_mode == GM_MENU) return;
	const LabelRows rows = GetLabelRows(dpi); // there are hundreds of stations, and hardly any is in the picture
	for (const BaseStation *st : BaseStation::Iterate()) {
		// The test for rows comes first, so that what lies elsewhere is dropped before its
		// options, colour and text are looked at.
		if (!rows.Have(st->sign) || !IsNameShown(st)) continue;
		/* What is left of a station when its last part is gone belongs to nobody, whoever had it. */
		const bool in_use = (st->facilities & ~FACILITY_WAYPOINT) != 0;
		const bool waypoint = st->IsWaypoint();
		// The waypoint bit alone does not count as a part in use: when only that is left, the
		// label turns grey even if a company is still noted as the owner.
		ViewportAddString(dpi, SHORT_LABELS, &st->sign, waypoint ? TXT_VIEWPORT_WAYPOINT : TXT_VIEWPORT_STATION,
			waypoint ? TXT_VIEWPORT_WAYPOINT_SMALL : TXT_VIEWPORT_STATION_SMALL, 0, st->index, st->facilities,
			in_use ? GetLabelColour(st->owner) : COLOUR_GREY, IsMarkFromAfar(st));
	}
}

const BaseStation *GetStationOfName(const ViewPort *vp, int x, int y)
{
	// Invisible signs take the names of stations and waypoints out of reach of clicks too.
	if (IsInvisibilitySet(TO_SIGNS)) return nullptr;
	for (const BaseStation *st : BaseStation::Iterate()) {
		if (IsNameShown(st) && CheckClickOnViewportSign(vp, x, y, &st->sign, IsMarkFromAfar(st))) return st;
	}
	return nullptr;
}

bool CheckClickOnStation(const ViewPort *vp, int x, int y)
{
	const BaseStation *st = GetStationOfName(vp, x, y);
	if (st == nullptr) return false;
	// The search returns either kind, and each has its own window.
	if (st->IsWaypoint()) {
		ShowWaypointWindow(st->index);
	} else {
		ShowStationViewWindow(st->index);
	}
	return true;
}

/* Signs. */

static bool AreSignsShown() { return HasBit(_display_opt, DO_SHOW_SIGNS) && !IsInvisibilitySet(TO_SIGNS); }

void ViewportAddSigns(DrawPixelInfo *dpi)
{
	if (!AreSignsShown()) return;
	// Transparency changes only the small text; the one for near views stays the same.
	const StringID small = IsTransparencySet(TO_SIGNS) ? TXT_VIEWPORT_SIGN_SMALL_TRANSPARENT : TXT_VIEWPORT_SIGN_SMALL;
	for (const Sign *si : Sign::Iterate()) {
		ViewportAddString(
			dpi, SHORT_LABELS, &si->sign, TXT_VIEWPORT_SIGN, small, 0, si->index, 0, GetLabelColour(si->owner));
	}
}

bool CheckClickOnSign(const ViewPort *vp, int x, int y)
{
	// Spectators see signs, but for them a click is reported as no hit.
	if (!AreSignsShown() || _local_company == COMPANY_SPECTATOR) return false;
	for (const Sign *si : Sign::Iterate()) {
		if (!CheckClickOnViewportSign(vp, x, y, &si->sign)) continue;
		HandleClickOnSign(si);
		return true;
	}
	return false;
}

// Drawing and click tests read the places stored with each label, so whatever shifts labels
// everywhere has to renew all three kinds.
void UpdateAllVirtCoords()
{
	UpdateAllStationVirtCoords();
	UpdateAllSignVirtCoords();
	UpdateAllTownVirtCoords();
}

/* Vehicles. */

void HandleClickOnVehicle(Vehicle *v)
{
	DEBUG(misc, 2, "Vehicle %d (index %d) at %p", v->unit_number, v->index, static_cast<void *>(v));
	// Types from VEH_COMPANY_END on are only logged. A click on any part of a train opens the
	// window of its first vehicle.
	if (v->type < VEH_COMPANY_END) ShowVehicleViewWindow(v->First()->index);
}

// When the index belongs to no vehicle, the result is false and *x, *y and *z keep their old
// values, so check it before using them.
bool GetVehiclePosition(uint16_t vehicle, int *x, int *y, int *z)
{
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	if (v == nullptr) return false;
	*x = v->x_pos;
	*y = v->y_pos;
	*z = v->z_pos;
	return true;
}
