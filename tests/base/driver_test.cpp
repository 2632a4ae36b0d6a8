/**
 * Drivers are found by name, with their parameters.
 */
#include <gtest/gtest.h>

#include "gfx/blitter/factory.h"
#include "video/video_driver.h"

namespace {

// Start leaves a copy here, which lets the test see how the text was split after the driver has
// been selected.
DriverParams _params;

class SoundDriver_Fussy : public Driver {
public:
	const char *Start(const DriverParams &parm) override
	{
		_params = parm;
		// A text is the reason for failing, and null means that the driver has started.
		return parm.empty() ? "no parameters" : nullptr;
	}
	void Stop() override {}
	const char *GetName() const override { return "fussy"; }
};

class FSoundDriver_Fussy : public DriverFactoryBase {
public:
	// Runs when the global object below is constructed, so the driver can be found before the
	// first test begins.
	FSoundDriver_Fussy() { this->RegisterDriver("fussy", Driver::DRIVER_SOUND, 10); }
	const char *GetDescription() override { return "Wants parameters"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<SoundDriver_Fussy>(); }
} iFSoundDriver_Fussy;

} // namespace

TEST(Drivers, GetTheirParameters)
{
	// The name is matched without regard to case. Commas split the rest, and an empty piece is
	// kept.
	EXPECT_STREQ(DriverFactoryBase::SelectDriver("FUSSY:hz=50,,loud,hzz=3", Driver::DRIVER_SOUND)->GetName(), "fussy");
	EXPECT_EQ(_params, DriverParams({"hz=50", "", "loud", "hzz=3"}));
	EXPECT_EQ(GetDriverParamInt(_params, "hz", 7), 50);
	// Names must match whole: "h" finds neither "hz" nor "hzz" and gets the default.
	EXPECT_EQ(GetDriverParamInt(_params, "h", 7), 7);
	EXPECT_TRUE(GetDriverParamBool(_params, "loud"));
	EXPECT_FALSE(GetDriverParamBool(_params, "lou"));
}

TEST(Drivers, WithoutAScreenNothingIsDrawn)
{
	// With no ticks to run, MainLoop returns at once.
	EXPECT_STREQ(DriverFactoryBase::SelectDriver("null:ticks=0", Driver::DRIVER_VIDEO)->GetName(), "null");
	EXPECT_EQ(BlitterFactoryBase::CurrentBlitter()->GetScreenDepth(), 0);
	VideoDriver::Current()->MainLoop();
	// Runs in a child process, since an unknown driver ends the program.
	EXPECT_EXIT(DriverFactoryBase::SelectDriver("cinema", Driver::DRIVER_VIDEO), testing::ExitedWithCode(1),
		"No such video driver: cinema");

	std::string list;
	DriverFactoryBase::GetDriversInfo(list);
	EXPECT_NE(list.find("               sdl: SDL Video Driver\n         dedicated: Dedicated Video Driver\n"
						"              null: Null Video Driver\n"),
		std::string::npos);
}
