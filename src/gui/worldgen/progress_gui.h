/**
 * The window that shows how far a new world is.
 */
#pragma once

void ShowGenerateWorldProgress();
