/**
 * The tools that change land, and the areas that all construction toolbars drag.
 */
#pragma once

#include <cstdint>

struct Drag;
struct Window;

/** Opens the landscaping toolbar; with `link` beside a construction toolbar. Null when nothing was opened. */
Window *ShowTerraformToolbar(Window *link = nullptr);
/** A key for one of its tools, wherever it was pressed. */
void ShowTerraformToolbarWithTool(char32_t key, uint16_t keycode);

void ShowEditorTerraformToolbar();
void ShowEditorTerraformToolbarWithTool(char32_t key, uint16_t keycode);

/* What tools do with an area. */
void DemolishArea(const Drag &area);
void LowerArea(const Drag &area);
void RaiseArea(const Drag &area);
void LevelArea(const Drag &area);
/* Only in the scenario editor. */
void CreateDesert(const Drag &area);
void CreateRocks(const Drag &area);
