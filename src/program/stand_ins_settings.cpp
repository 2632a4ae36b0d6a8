/**
 * Answers to the settings' bells by rooms that are not there yet.
 *
 * Each goes when its room brings its own.
 */
#include "settings/changed.h"

bool RedrawScreen(int32_t)
{
	return true;
}

bool MaxNoAIsChange(int32_t)
{
	return true;
}

bool DifficultyChange(int32_t)
{
	return true;
}

bool DifficultyNoiseChange(int32_t)
{
	return true;
}

bool DifficultyReset(int32_t)
{
	return true;
}

bool CheckRoadSide(int32_t)
{
	return true;
}

bool TrainAccelerationModelChanged(int32_t)
{
	return true;
}

bool TrainSlopeSteepnessChanged(int32_t)
{
	return true;
}

bool UpdateConsists(int32_t)
{
	return true;
}

bool SettingsDisableElrail(int32_t)
{
	return true;
}

bool ChangeDynamicEngines(int32_t)
{
	return true;
}

bool CheckFreeformEdges(int32_t)
{
	return true;
}

bool TownFoundingChanged(int32_t)
{
	return true;
}

bool PopulationInLabelActive(int32_t)
{
	return true;
}

bool StationCatchmentChanged(int32_t)
{
	return true;
}

bool InvalidateStationBuildWindow(int32_t)
{
	return true;
}

bool InvalidateTownViewWindow(int32_t)
{
	return true;
}

bool DeleteSelectStationWindow(int32_t)
{
	return true;
}

bool InvalidateBuildIndustryWindow(int32_t)
{
	return true;
}

bool InvalidateVehTimetableWindow(int32_t)
{
	return true;
}

bool InvalidateDetailsWindow(int32_t)
{
	return true;
}

bool v_PositionMainToolbar(int32_t)
{
	return true;
}

bool RedrawSmallmap(int32_t)
{
	return true;
}

bool CloseSignalGUI(int32_t)
{
	return true;
}

bool DragSignalsDensityChanged(int32_t)
{
	return true;
}

bool ResetSignalVariant(int32_t)
{
	return true;
}

bool UpdateClientName(int32_t)
{
	return true;
}

bool UpdateClientConfigValues(int32_t)
{
	return true;
}

bool CheckInterval(int32_t)
{
	return true;
}
