/**
 * Panels with lines of text. A line that is too long goes on below, so that nothing is cut in any language.
 */
#pragma once

#include <span>
#include <string>

#include "base/geometry_type.h"

struct InfoLine {
	std::string text;
	int indent = 0; ///< pixels, from the side where reading begins
	int gap = 0;    ///< pixels above it
};

constexpr int INFO_MARGIN = 2; ///< pixels beside the lines; above and below there is one

/** The height that a panel of some width needs. */
int GetInfoHeight(std::span<const InfoLine> lines, int width);
/** Where a line begins, counted from the top of the panel. */
int GetInfoLineTop(std::span<const InfoLine> lines, size_t line, int width);
/** The width of a panel in which no line goes on below. */
int GetInfoWidth(std::span<const InfoLine> lines);
void DrawInfo(const Rect &panel, std::span<const InfoLine> lines);
