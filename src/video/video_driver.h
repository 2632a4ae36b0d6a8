/**
 * The video driver: it owns the screen, reads the keys and runs the program frame by frame.
 */
#pragma once

#include "base/driver.h"

class VideoDriver : public Driver {
public:
	/** A part of `_screen` has changed and must be shown. */
	virtual void MakeDirty(int left, int top, int width, int height) = 0;
	/**
	 * A part of `_screen` is about to move inside itself, as blitters move it. True when the display has moved it as
	 * well; else what receives moved pixels must be marked.
	 */
	virtual bool ScrollDisplay(int, int, int, int, int, int) { return false; }
	/** Shows what has been drawn, ahead of work that takes longer than a frame. */
	virtual void ShowScreen() {}
	/** A frame in the middle of such work: the windows hear the player and are drawn, and the game waits. */
	virtual void DoWindowFrame() {}
	/** Runs until the program ends. */
	virtual void MainLoop() = 0;
	virtual bool ChangeResolution(int w, int h) = 0;
	virtual bool ToggleFullscreen(bool fullscreen) = 0;

	/** The active one; null before it has started. */
	static VideoDriver *Current()
	{
		return static_cast<VideoDriver *>(DriverFactoryBase::GetActiveDriver(Driver::DRIVER_VIDEO));
	}
};

class VideoDriverFactoryBase : public DriverFactoryBase {};

template <class T>
class VideoDriverFactory : public VideoDriverFactoryBase {
public:
	VideoDriverFactory(const char *name, int priority) { this->RegisterDriver(name, Driver::DRIVER_VIDEO, priority); }
};
