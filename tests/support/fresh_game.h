/** The game as it is when the program starts. */
#pragma once

/** Forgets whatever was there: the world, files and pictures, what was pressed and spoken. */
void StartAfresh();
/** All settings have their defaults. */
void ForgetSettings();
