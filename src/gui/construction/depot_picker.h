/** The window that turns new depots on land. */
#pragma once

#include "base/strings_type.h"
#include "grid/direction_type.h"
#include "grid/track_type.h"

struct ConstructionToolbar;

struct DepotPicker {
	TransportType transport;
	StringID caption;
	StringID tip;
	DiagDirection &exit; ///< the side on which new depots open
	void (*draw)(int x, int y, DiagDirection exit);
};

void ShowDepotPicker(ConstructionToolbar *toolbar, const DepotPicker &picker);
