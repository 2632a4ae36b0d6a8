/**
 * Small texts under the pointer.
 */
#pragma once

#include <string>
#include <vector>

#include "base/geometry_type.h"
#include "base/strings_type.h"
#include "text/strings_func.h"

struct NWidgetCore;
struct Window;

/** Shows a text while the right button is held, or the left one; 0 takes it away. */
void GuiShowTooltips(StringID str, std::vector<StringParameter> params = {}, bool use_left_mouse_button = false);

/** What a widget tells of itself; its window sets the parameters, as for other texts. */
std::string GetTooltip(const Window &w, const NWidgetCore &nw);

/* Devices without a second button show tooltips while the pointer rests. */

/** Takes the text away when the pointer has moved or clicked, or its window has gone. */
void WatchRestOfPointer(bool has_clicked);
/**
 * The pointer is over a widget: when it has rested long enough, the widget tells what it does, and a list what had no
 * room in its row.
 */
void ExplainAtRest(const Window &w, const NWidgetCore &nw, Point pt);
