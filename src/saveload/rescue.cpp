/**
 * Rescues: what would have a savegame refused, though it can be put right without harm.
 *
 * Invariant: no running game needs one. Else who joins a server would have another world than the server.
 */
#include "industry/industry.h"
#include "map/clear_map.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "vehicle/vehicle.h"

/** Some farms left fields behind that still named them. */
void AbandonFieldsOfNobody()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_CLEAR) || GetRawClearGround(tile) != CLEAR_FIELDS) continue;
		if (!Industry::IsValidID(GetIndustryIndexOfField(tile))) SetIndustryIndexOfField(tile, INVALID_INDUSTRY);
	}
}

/** The vehicle asks its list for the next one. */
void DropLostCurrentOrder(Vehicle *v)
{
	if (!IsSoundCurrentOrder(v)) v->current_order.MakeDummy();
}
