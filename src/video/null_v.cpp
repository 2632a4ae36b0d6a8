/**
 * The video driver of unattended runs: a number of ticks, as fast as possible, and nothing to see.
 */
#include "base/log.h"
#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/screen.h"

namespace {

// Start takes the tick count and gives `_screen` a size but no pixels, and MainLoop then runs that
// many rounds and returns. The count is all that passes between the two, so Start must come first.
// The static factory object at the end registers the driver by name.
class VideoDriver_Null : public VideoDriver {
public:
	const char *Start(const DriverParams &parm) override
	{
		this->ticks = GetDriverParamInt(parm, "ticks", 1000);

		// There is no memory behind the screen, so nothing may draw through this pointer.
		_screen.dst = nullptr;
		// The pitch counts pixels, not bytes; rows have no padding.
		_screen.width = _screen.pitch = _cur_resolution.width;
		_screen.height = _cur_resolution.height;
		ScreenSizeChanged();

		DEBUG(misc, 1, "Forcing blitter 'null'...");
		BlitterFactoryBase::ChooseBlitter("null");
		return nullptr;
	}

	void Stop() override {}
	void MakeDirty(int, int, int, int) override {}

	void MainLoop() override
	{
		// No clock is read, so only the count ends this: 5 gives five rounds, 0 or less none.
		for (int i = 0; i < this->ticks; i++) {
			GameLoop();
			UpdateWindows();
		}
	}

	bool ChangeResolution(int, int) override { return false; }
	bool ToggleFullscreen(bool) override { return false; }
	const char *GetName() const override { return "null"; }

private:
	int ticks = 0;
};

class FVideoDriver_Null : public VideoDriverFactory<FVideoDriver_Null> {
public:
	FVideoDriver_Null() : VideoDriverFactory("null", 0) {}
	const char *GetDescription() override { return "Null Video Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Null>(); }
} iFVideoDriver_Null;

} // namespace
