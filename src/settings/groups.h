/**
 * Bell: the configuration file is read or written, and rooms with groups of their own take part.
 *
 * Reading comes after the settings themselves, in this order; writing likewise.
 */
#pragma once

class IniFile;

/* The add-ons of new games: groups "newgrf" and "newgrf-static". */
void LoadGRFGroups(IniFile &ini);
void SaveGRFGroups(IniFile &ini);

/* How each kind of news is shown: group "news_display". */
void LoadNewsDisplay(IniFile &ini);
void SaveNewsDisplay(IniFile &ini);

/* The computer players of new games: group "ai_players". */
void LoadAIPlayers(IniFile &ini);
void SaveAIPlayers(IniFile &ini);
