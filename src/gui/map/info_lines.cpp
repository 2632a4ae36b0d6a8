/** Panels with lines of text. */
#include "gui/map/info_lines.h"

#include <algorithm>

#include "catalogue/texts/common.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "window/row.h"

// Measures and draws lines of text that wrap within a panel. GetInfoHeight sums what GetLineHeight
// gives, GetInfoLineTop builds on that sum, and DrawInfo applies the same margins, indents and
// gaps; a change to one has to be made in the others, or clicks and heights no longer fit the
// text.
static int GetLineHeight(const InfoLine &line, int width)
{
	SetDParamComposed(0, line.text);
	return GetStringHeight(TXT_COMMON_RAW_TEXT, width - 2 * INFO_MARGIN - line.indent);
}

int GetInfoHeight(std::span<const InfoLine> lines, int width)
{
	int height = 2;
	for (const InfoLine &line : lines) height += line.gap + GetLineHeight(line, width);
	return height;
}

int GetInfoLineTop(std::span<const InfoLine> lines, size_t line, int width)
{
	return GetInfoHeight(lines.first(line), width) - 1 + lines[line].gap;
}

int GetInfoWidth(std::span<const InfoLine> lines)
{
	int width = 0;
	for (const InfoLine &line : lines) {
		width = std::max(width, line.indent + static_cast<int>(GetStringBoundingBox(line.text).width));
	}
	return width + 2 * INFO_MARGIN;
}

void DrawInfo(const Rect &panel, std::span<const InfoLine> lines)
{
	int y = panel.top + 1;
	for (const InfoLine &line : lines) {
		RowRect room({panel.left + INFO_MARGIN, panel.top, panel.right - INFO_MARGIN, panel.bottom});
		room.TakeStart(line.indent);
		SetDParamComposed(0, line.text);
		y = DrawStringMultiLine(room.left, room.right, y + line.gap, panel.bottom, TXT_COMMON_RAW_TEXT, TC_BLACK);
	}
}
