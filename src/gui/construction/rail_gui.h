/**
 * The tools that lay rails.
 */
#pragma once

/** Chooses the kind of rails that the toolbar begins with. */
void ChooseDefaultRailType();
