/**
 * An engine in a row of a list, with its picture and name.
 */
#include <algorithm>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/picture_room.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "window/draw.h"

/** Room for pictures left of the names. */
static int GetPictureWidth(VehicleType type)
{
	// Pictures get at least this much. A room 40 wide still gives 60 + 8 = 68.
	constexpr int TWO_HEADS = 60;
	constexpr int GAP = 8; // the middle of some pictures isn't in their middle
	return std::max(TWO_HEADS, GetPictureRoom(type).width) + GAP;
}

unsigned GetEngineListHeight(VehicleType type)
{
	// The higher of picture and text decides: with a font 10 high, a row is never lower than 14.
	return std::max(GetPictureRoom(type).height, GetCharacterHeight(FS_NORMAL) + 4);
}

void DrawEngineRow(VehicleType type, RowRect r, EngineID engine, bool selected, std::optional<GroupID> group)
{
	const int width = GetPictureWidth(type);
	const int text_top = r.top + 1 + (r.Height() - GetCharacterHeight(FS_NORMAL)) / 2;
	RowRect text = r;
	// TakeStart cuts the picture's part off the text's rectangle, so the name begins behind it.
	// With a width of 68, the picture's middle is at the row's left + 33.
	const int picture_x = text.TakeStart(width).left - 1 + width / 2;
	text.TakeEnd(2);
	text.top = text_top;
	const TextColour colour = MarkRow(text.left - 1, text.right, text.top, selected);
	SetDParam(0, engine);
	DrawString(text, TXT_COMMON_NAME_OF_ENGINE, colour);

	const PictureRoom &room = GetPictureRoom(type);
	// Without a group the count of 1 just keeps the company's colours; an engine the group has
	// none of gets the crashed palette.
	const unsigned count = group ? GetGroupNumEngines(_local_company, *group, engine) : 1;
	const PaletteID colours = count == 0 ? SPR_MAP_CRASHED : GetEnginePalette(engine, _local_company);
	const int picture_y = r.top + 1 + (r.Height() - room.height) / 2 + room.ground;
	DrawVehicleEngine(r.left, r.right, picture_x, picture_y, engine, colours);
	if (!group) return;
	// This overwrites the engine in parameter 0, so the name has to be drawn before.
	SetDParam(0, count);
	DrawString(text, TXT_COMMON_NUMBER_GROUPED, colour, ALIGN_RIGHT);
}
