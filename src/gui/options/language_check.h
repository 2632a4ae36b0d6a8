/** Whether the letters at hand can show the language that was chosen. */
#pragma once

/**
 * Loads the fonts anew, and warns the player when letters are missing or the language is written from right to left.
 */
void CheckForMissingGlyphsInLoadedLanguagePack();
