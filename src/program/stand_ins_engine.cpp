/**
 * Stand-ins for engines: no new ones come, and none is replaced.
 */
#include "program/stand_in.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"

// Leaves engines and replacement lists as they are. Adding or removing a rule is refused, which
// fits the lookup: EngineReplacement answers INVALID_ENGINE for every engine and group.
STAND_IN void EnginesDailyLoop() {}
STAND_IN void EnginesMonthlyLoop() {}
STAND_IN void RemoveAllEngineReplacement(EngineRenewList *) {}
STAND_IN CommandCost AddEngineReplacement(EngineRenewList *, EngineID, EngineID, GroupID, DoCommandFlag)
{
	return CMD_ERROR;
}
STAND_IN CommandCost RemoveEngineReplacement(EngineRenewList *, EngineID, GroupID, DoCommandFlag) { return CMD_ERROR; }
STAND_IN EngineID EngineReplacement(EngineRenewList, EngineID, GroupID) { return INVALID_ENGINE; }
