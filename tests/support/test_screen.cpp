/*
 * Gives tests a video driver that opens no display: it only collects the rectangles it is told to
 * show in one list, which TestScreen::Shown hands out and empties.
 */
#include "support/test_screen.h"

#include <utility>

namespace {

std::vector<Rect> _shown;

class VideoDriver_Test : public VideoDriver {
public:
	const char *Start(const DriverParams &) override { return nullptr; }
	void Stop() override {}
	void MakeDirty(int left, int top, int width, int height) override
	{
		// Width and height become right and bottom edges: 10, 20, 5, 5 is stored as 10, 20, 15,
		// 25.
		_shown.push_back({left, top, left + width, top + height});
	}
	void MainLoop() override {}
	bool ChangeResolution(int, int) override { return false; }
	bool ToggleFullscreen(bool) override { return false; }
	const char *GetName() const override { return "test"; }
};

class FVideoDriver_Test : public VideoDriverFactory<FVideoDriver_Test> {
public:
	FVideoDriver_Test() : VideoDriverFactory("test", 0) {}
	const char *GetDescription() override { return "Remembers what was shown"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Test>(); }
} iFVideoDriver_Test;

} // namespace

std::vector<Rect> TestScreen::Shown() { return std::exchange(_shown, {}); }
