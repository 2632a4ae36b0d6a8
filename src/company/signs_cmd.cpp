/** Putting signs on the map, and changing what they say. */
#include <string_view>

#include "catalogue/texts/error.h"
#include "catalogue/texts/viewport.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "command/rename.h"
#include "company/sign.h"
#include "grid/landscape.h"
#include "text/strings_func.h"
#include "viewport/viewport_type.h"
#include "window/window_func.h"

// Places, renames and removes signs by command, and keeps their labels in step with the map. Both
// commands check first and touch the pool only with DCF_EXECUTE, so a test run gives its verdict
// without a trace. A new place or text is followed by UpdateVirtCoord, and the sign list is told
// to rebuild or to sort.
SignID _new_sign_id;

Sign::~Sign()
{
	if (!CleaningPool()) DeleteRenameSignWindow(this->index);
}

void Sign::UpdateVirtCoord()
{
	constexpr int LABEL_HEIGHT = 6; ///< above the ground
	const Point anchor = RemapCoords(this->x, this->y, this->z);
	// The label's text takes the sign's index as parameter, so this has to precede UpdatePosition.
	SetDParam(0, this->index);
	this->sign.UpdatePosition(anchor.x, anchor.y - LABEL_HEIGHT, TXT_VIEWPORT_SIGN);
}

void UpdateAllSignVirtCoords()
{
	for (Sign *sign : Sign::Iterate()) sign->UpdateVirtCoord();
}

void InitializeSigns() { _sign_pool.CleanPool(); }

CommandCost CmdPlaceSign(TileIndex tile, DoCommandFlag flags, const NewName &wish)
{
	if (!Sign::CanAllocateItem()) return CommandCost(TXT_ERROR_TOO_MANY_SIGNS);
	const CommandCost allowed = CheckNameLength(wish.name);

	if (allowed.Succeeded() && (flags & DCF_EXECUTE)) {
		Sign *sign = Sign::Create(_current_company);
		sign->x = static_cast<int32_t>(TileX(tile) * TILE_SIZE);
		sign->y = static_cast<int32_t>(TileY(tile) * TILE_SIZE);
		// Needs x and y, which are set just before.
		sign->z = static_cast<uint8_t>(GetSlopeZ(sign->x, sign->y));
		sign->name = wish.name;
		sign->UpdateVirtCoord();
		InvalidateWindowData(WCL_SIGN_LIST, 0, LIST_REBUILD);
		_new_sign_id = sign->index;
	}
	return allowed;
}

/** Changes a sign, whoever put it there; without a text it is taken away. */
CommandCost CmdRenameSign(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Sign *sign = Sign::GetIfValid(wish.thing);
	if (sign == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckNameLength(wish.name);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	if (wish.name.empty()) {
		// Must come before Destroy, as the label's place is held in the sign itself.
		sign->sign.MarkDirty();
		sign->Destroy();
		InvalidateWindowData(WCL_SIGN_LIST, 0, LIST_REBUILD);
	} else {
		sign->name = wish.name;
		sign->owner = _current_company;
		sign->UpdateVirtCoord();
		// The list still holds the same signs; only their order can have changed.
		InvalidateWindowData(WCL_SIGN_LIST, 0, LIST_SORT);
	}
	return CommandCost();
}
