/**
 * Buttons that choose a company: two rows of them, whose widgets follow each other in the order of the companies.
 */
#pragma once

#include <memory>

#include "base/strings_type.h"

struct NWidgetBase;
struct Rect;
struct Window;

std::unique_ptr<NWidgetBase> MakeCompanyButtons(int first_widget, StringID tooltip, int *biggest_index);
/** Draws the company's icon on its button, unless nobody can press it. */
void DrawCompanyButton(const Window *w, const Rect &r, int first_widget, int widget);
