/**
 * Bell: everything is reset for a new map, or making it was given up. Windows, network, computer players and the
 * program itself answer.
 */
#pragma once

/* The program. */

/** The running game gets the settings that were made for the next one. */
void MakeNewgameSettingsLive();
/** Shows at once what `RequestSwitch` was asked for. */
void CarryOutSwitch();

/* The windows: what they remember of the old map goes. */

void InitNewsItemStructs();
void InitializeRailGui();
void InitializeRoadGui();
void InitializeAirportGui();
void InitializeDockGui();
void InitializeStationGui();
void InitializeAIGui();

/** The toolbar begins with the kind of rails that the player prefers and his company has. */
void ChooseDefaultRailType();

/** Opens the window with the map, and the menu or the toolbars around it. */
void SetupColoursAndInitialWindow();
/** Tells what an add-on had to say while it was loaded. */
void ShowNewGRFError();
/** Shows what a script had to say before it died, if one did. */
void ShowAIDebugWindowIfAIError();

/* Network and computer players. */

void NetworkInitChatMessage();
/** All scripts end, and the installed ones are looked up again. */
void InitializeAIs();
