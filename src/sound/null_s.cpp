/**
 * The sound driver for those who want silence.
 */
#include "sound/sound_driver.h"

namespace {

// Registers a driver named "null" with priority 1 as soon as the static factory object is
// constructed. Its Start returns null, which means success, and nothing here ever asks the mixer
// for samples.
class SoundDriver_Null : public SoundDriver {
public:
	const char *Start(const DriverParams &) override { return nullptr; }
	void Stop() override {}
	const char *GetName() const override { return "null"; }
};

class FSoundDriver_Null : public SoundDriverFactory<FSoundDriver_Null> {
public:
	FSoundDriver_Null() : SoundDriverFactory("null", 1) {}
	const char *GetDescription() override { return "Null Sound Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<SoundDriver_Null>(); }
} iFSoundDriver_Null;

} // namespace
