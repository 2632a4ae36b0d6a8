/**
 * Engines in rows, each with its picture and name.
 */
#include <algorithm>

#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/picture_room.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "window/draw.h"

/** Room for pictures left of the names. */
static int GetPictureWidth(VehicleType type)
{
	constexpr int TWO_HEADS = 60;
	constexpr int GAP = 8; // the middle of some pictures isn't in their middle
	return std::max(TWO_HEADS, GetPictureRoom(type).width) + GAP;
}

unsigned GetEngineListHeight(VehicleType type)
{
	return std::max(GetPictureRoom(type).height, GetCharacterHeight(FS_NORMAL) + 4);
}

void DrawEngineList(VehicleType type, int left, int right, int y, const std::vector<EngineID> &engines, int min,
	int max, EngineID selected, bool show_count, GroupID group)
{
	const int row_height = static_cast<int>(GetEngineListHeight(type));
	const PictureRoom &room = GetPictureRoom(type);
	const int width = GetPictureWidth(type);
	const bool rtl = IsRightToLeft();
	const int picture_x = rtl ? right - 1 - width / 2 : left - 1 + width / 2;
	const int text_left = rtl ? left + 2 : left + width;
	const int text_right = rtl ? right - width : right - 2;

	for (int row = min; row < max; row++, y += row_height) {
		const EngineID engine = engines[row];
		SetDParam(0, engine);
		const int text_top = y + (row_height - GetCharacterHeight(FS_NORMAL)) / 2;
		const TextColour colour = MarkRow(text_left - 1, text_right, text_top, engine == selected);
		DrawString(text_left, text_right, text_top, TXT_COMMON_NAME_OF_ENGINE, colour);

		const unsigned count = show_count ? GetGroupNumEngines(_local_company, group, engine) : 1;
		const PaletteID colours = count == 0 ? SPR_MAP_CRASHED : GetEnginePalette(engine, _local_company);
		DrawVehicleEngine(left, right, picture_x, y + (row_height - room.height) / 2 + room.ground, engine, colours);
		if (!show_count) continue;
		SetDParam(0, count);
		DrawString(text_left, text_right, text_top, TXT_COMMON_NUMBER_GROUPED, colour, ALIGN_RIGHT);
	}
}
