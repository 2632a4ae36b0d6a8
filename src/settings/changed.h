/**
 * Bell: a setting has changed, and the rooms that depend on it must know.
 *
 * Each function is called with the new value, which is already in place. False puts the old value back.
 */
#pragma once

#include <cstdint>

bool RedrawScreen(int32_t value);

/* Difficulty. */
bool MaxNoAIsChange(int32_t value);
bool DifficultyChange(int32_t value);
bool DifficultyNoiseChange(int32_t value);
bool DifficultyReset(int32_t value);

/* Vehicles. */
bool LiveriesShownChanged(int32_t value);
bool CheckRoadSide(int32_t value);
bool TrainAccelerationModelChanged(int32_t value);
bool TrainSlopeSteepnessChanged(int32_t value);
bool UpdateConsists(int32_t value);
bool SettingsDisableElrail(int32_t value);
bool ChangeDynamicEngines(int32_t value);

/* Land, towns, stations, industries. */
bool CheckFreeformEdges(int32_t value);
bool TownFoundingChanged(int32_t value);
bool PopulationInLabelActive(int32_t value);
bool StationCatchmentChanged(int32_t value);

/* Windows. */
bool InvalidateStationBuildWindow(int32_t value);
bool InvalidateTownViewWindow(int32_t value);
bool DeleteSelectStationWindow(int32_t value);
bool InvalidateBuildIndustryWindow(int32_t value);
bool InvalidateVehTimetableWindow(int32_t value);
bool InvalidateDetailsWindow(int32_t value);
bool v_PositionMainToolbar(int32_t value);
bool RedrawSmallmap(int32_t value);
bool CloseSignalGUI(int32_t value);
bool DragSignalsDensityChanged(int32_t value);
bool ResetSignalVariant(int32_t value);

/* Network. */
bool UpdateClientName(int32_t value);
bool UpdateClientConfigValues(int32_t value);
bool UpdateServerPassword(int32_t value);
bool UpdateRconPassword(int32_t value);

/* Companies. */
bool CheckInterval(int32_t value);

/** A setting that all players of a network game share may have changed: remembered with the game. */
void RecordSettingChange(const char *key, int32_t old_value, int32_t new_value);

/** A setting has another value: that, or what follows from it, may be seen anywhere. */
void RedrawSettingsWindows();

/** Electric rails were switched off (or on again): the rail toolbar offers what is left. */
void ReinitGuiAfterToggleElrail(bool disable);
