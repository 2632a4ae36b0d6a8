/** What all windows have in common that choose a part of a station. */
#include "gui/construction/station_picker.h"

#include "catalogue/sounds.h"
#include "settings/client_settings.h"
#include "sound/sound_func.h"
#include "viewport/tilehighlight.h"

// Keeps the coverage buttons, the marked tiles and the text about the surroundings in step for
// windows that choose station parts. A window calls `InitCoverageButtons` first, as
// `ClickCoverage` recognises its two buttons by the number stored there. Whether the area is shown
// is a client setting, so it is common to these windows and outlasts them.
void StationPickerWindow::InitCoverageButtons(int off_widget)
{
	const bool shown = _settings_client.gui.station_show_coverage;
	this->off_widget = off_widget;
	this->SetWidgetLoweredState(off_widget, !shown);
	this->SetWidgetLoweredState(off_widget + 1, shown);
}

bool StationPickerWindow::ClickCoverage(int widget)
{
	if (widget != this->off_widget && widget != this->off_widget + 1) return false;
	_settings_client.gui.station_show_coverage = widget != this->off_widget;
	this->InitCoverageButtons(this->off_widget);
	SndPlayFx(SND_CLICK);
	this->SetDirty();
	return true;
}

void StationPickerWindow::MarkStation(int w, int h, int radius)
{
	SetTileSelectSize(w, h);
	// The margin goes on both sides: radius 4 moves the start by -4 and adds 8 to each dimension.
	if (_settings_client.gui.station_show_coverage) SetTileSelectBigSize(-radius, -radius, 2 * radius, 2 * radius);
}

void StationPickerWindow::DrawCoverage(int panel, int top, StationCoverageType type, int radius)
{
	const auto *around = this->GetWidget<NWidgetBase>(panel);
	const Rect inside = around->GetCurrentRect();
	const int left = inside.left + 2;
	const int right = inside.right - 2;
	int y = DrawStationCoverageAreaText(left, right, top, type, radius, false) + LINE_GAP;
	y = DrawStationCoverageAreaText(left, right, y, type, radius, true) + LINE_GAP;

	// `y` is the first row below the text. With the panel's bottom at 99 and `y` at 112, the
	// window grows by 12; with `y` at 90 it shrinks by 10, but only while the panel is above its
	// smallest height.
	const int missing = y - (inside.bottom + 1);
	if (missing > 0 || (missing < 0 && around->current_height > around->smallest_height)) {
		ResizeWindow(this, 0, missing);
	}
}

void StationPickerWindow::AfterChoice()
{
	SndPlayFx(SND_CLICK);
	this->SetDirty();
	DeleteWindowById(WCL_SELECT_STATION, 0);
}

void StationPickerWindow::OnClose()
{
	DeleteWindowById(WCL_SELECT_STATION, 0);
	this->PickerWindowBase::OnClose();
}
