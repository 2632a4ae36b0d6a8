/**
 * The buttons of both toolbars. Their arrangements name them by number.
 */
#pragma once

enum MainToolbarWidgets {
	WTB_PAUSE,
	WTB_FAST_FORWARD,
	WTB_SETTINGS,
	WTB_SAVE,
	WTB_MAP,
	WTB_TOWNS,
	WTB_SUBSIDIES,
	WTB_STATIONS,
	WTB_FINANCES,
	WTB_COMPANIES,
	WTB_GRAPHS,
	WTB_LEAGUE,
	WTB_INDUSTRIES,
	WTB_TRAINS, ///< this and the next three in the order of vehicle types
	WTB_ROAD_VEHICLES,
	WTB_SHIPS,
	WTB_AIRCRAFT,
	WTB_ZOOM_IN,
	WTB_ZOOM_OUT,
	WTB_RAIL,
	WTB_ROAD,
	WTB_WATER,
	WTB_AIR,
	WTB_LANDSCAPING,
	WTB_MUSIC,
	WTB_MESSAGES,
	WTB_HELP,
	WTB_SWITCH,
	TOOLBAR_WIDGETS,
};

/** Those of the scenario editor that aren't the same. */
enum ScenarioToolbarWidgets {
	WSC_NAME_PANEL = 4,
	WSC_DATE,
	WSC_YEAR_BACK,
	WSC_YEAR_FORWARD,
	WSC_MAP,
	WSC_ZOOM_IN,
	WSC_ZOOM_OUT,
	WSC_LAND,
	WSC_TOWNS,
	WSC_INDUSTRIES,
	WSC_ROADS,
	WSC_WATER,
	WSC_TREES,
	WSC_SIGN,
	WSC_DATE_PANEL,
};
