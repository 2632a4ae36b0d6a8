/**
 * The base of all windows that choose a part of a station: they show its catchment area, and what lies there.
 */
#pragma once

#include "gui/construction/select_station.h"
#include "window/window.h"

struct StationPickerWindow : PickerWindowBase {
	using PickerWindowBase::PickerWindowBase;

	void OnTick() override { CheckRedrawStationCoverage(this); }

protected:
	/** Room between the lines that tell of the place below the pointer. */
	static constexpr int LINE_GAP = 2;

	/** Two buttons show the catchment area or don't; the one that does follows the other in number. */
	void InitCoverageButtons(int off_widget);
	/** False when it was another widget. */
	bool ClickCoverage(int widget);
	/** Marks as many tiles below the pointer, and perhaps the catchment area around them. */
	static void MarkStation(int w, int h, int radius);
	/**
	 * Tells what the place accepts and supplies, from `top` on, after the widgets were drawn. The panel around it grows
	 * and shrinks with the text, and the window with it.
	 */
	void DrawCoverage(int panel, int top, StationCoverageType type, int radius);
	int GetBottomOf(int widget) const { return this->GetWidget<NWidgetBase>(widget)->GetCurrentRect().bottom; }

	/** What was chosen has changed: a station that waits for its neighbour would be another one. */
	void AfterChoice();
	void OnClose() override;

private:
	int off_widget = -1;
};
