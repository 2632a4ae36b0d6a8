/** Whether trains still fit together after add-ons may have changed the length of their parts. */
#include <algorithm>
#include <cstdlib>

#include "catalogue/texts/train.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "rail/rail_func.h"
#include "text/strings_func.h"
#include "vehicle/train/train.h"
#include "window/error.h"

/** Whether the next part is as far behind as it should be. */
static bool IsNextInPlace(const Train *u)
{
	const Train *next = u->Next();
	if (u->track_bits == TRACK_BIT_DEPOT) return true;
	if (next->track_bits == TRACK_BIT_DEPOT) return TicksToLeaveDepot(u) > 0;
	return std::max(std::abs(u->x_pos - next->x_pos), std::abs(u->y_pos - next->y_pos)) == u->part_length;
}

static bool FitsTogether(const Train *front)
{
	for (const Train *u = front; u->Next() != nullptr; u = u->Next()) {
		if (!IsNextInPlace(u)) return false;
	}
	return true;
}

void CheckTrainsLengths()
{
	for (const Train *front : Train::Iterate()) {
		if (!front->IsFrontEngine() || front->IsCrashed() || FitsTogether(front)) continue;
		SetDParam(0, front->unit_number);
		SetDParam(1, front->owner);
		ShowErrorMessage(TXT_TRAIN_ERROR_INVALID_LENGTH, INVALID_STRING_ID, 0, 0, true);
		/* This may be part of another command, or of a tick: who acts there goes on to do so. */
		if (!_networking) DoCommand(0, PauseChange{PM_PAUSED_ERROR, true}, DCF_EXECUTE, CMD_PAUSE);
	}
}
