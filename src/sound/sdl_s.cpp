/**
 * The sound driver for everybody: SDL asks for samples on a thread of its own whenever it needs more.
 */
#include <SDL.h>

#include "sound/mixer.h"
#include "sound/sound_driver.h"
#include "video/sdl.h"

namespace {

void fill_sound_buffer(void *, uint8_t *stream, int len)
{
	constexpr int FRAME_SIZE = 4;
	MxMixSamples(stream, static_cast<unsigned>(len / FRAME_SIZE));
}

class SoundDriver_SDL : public SoundDriver {
public:
	const char *Start(const DriverParams &parm) override;
	void Stop() override;
	const char *GetName() const override { return "sdl"; }
};

const char *SoundDriver_SDL::Start(const DriverParams &parm)
{
	const int rate = GetDriverParamInt(parm, "hz", 44100);
	const int frames = GetDriverParamInt(parm, "samples", 1024);
	if (rate <= 0) return "'hz' must be a number above 0";
	if (frames <= 0 || frames > UINT16_MAX) return "'samples' must be a number from 1 to 65535";

	if (const char *reason = SdlOpen(SDL_INIT_AUDIO)) {
		SdlClose(0);
		return reason;
	}

	SDL_AudioSpec spec = {};
	spec.freq = rate;
	spec.format = AUDIO_S16SYS;
	spec.channels = 2;
	spec.samples = static_cast<uint16_t>(frames);
	spec.callback = fill_sound_buffer;

	MxInitialize(static_cast<unsigned>(rate));
	/* Nobody asks what the device does in truth, so SDL converts where it differs. */
	if (SDL_OpenAudio(&spec, nullptr) != 0) {
		const char *reason = SdlReason();
		SdlClose(SDL_INIT_AUDIO);
		return reason;
	}
	SDL_PauseAudio(0);
	return nullptr;
}

void SoundDriver_SDL::Stop()
{
	SDL_CloseAudio();
	SdlClose(SDL_INIT_AUDIO);
}

class FSoundDriver_SDL : public SoundDriverFactory<FSoundDriver_SDL> {
public:
	FSoundDriver_SDL() : SoundDriverFactory("sdl", 5) {}
	const char *GetDescription() override { return "SDL Sound Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<SoundDriver_SDL>(); }
} iFSoundDriver_SDL;

} // namespace
