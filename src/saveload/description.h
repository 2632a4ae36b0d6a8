/**
 * What more than one source of this room needs, and the tables by which tests write old savegames.
 */
#pragma once

#include "saveload/fields.h"

class Archive;
class OverrideManagerBase;

SaveLoadTable GetOrderDescription();
SaveLoadTable GetBaseStationDescription();
SaveLoadTable GetGoodsDesc();

/** The chunk of a manager's numbers. */
void SlMapping(Archive &archive, OverrideManagerBase &manager);
