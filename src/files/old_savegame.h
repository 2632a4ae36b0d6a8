/**
 * Bell: a list of files needs the title that the predecessor's saved games hold. The savegame loader answers.
 */
#pragma once

#include <string>

/** The title, or nothing when the file holds none. */
std::string GetOldSaveGameName(const std::string &path);
