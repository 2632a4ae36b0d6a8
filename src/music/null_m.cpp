/**
 * The music driver for those who want no songs.
 */
#include "music/music_driver.h"

namespace {

// Accepts each request of a music driver and makes no sound, while its factory passes the name
// "null" and the number 1 to the base class and creates the driver when asked.
class MusicDriver_Null : public MusicDriver {
public:
	const char *Start(const DriverParams &) override { return nullptr; }
	void Stop() override {}
	void PlaySong(const std::string &) override {}
	void StopSong() override {}
	// With false, MusicLoop would take the song for ended and turn the queue at each call.
	bool IsSongPlaying() override { return true; }
	void SetVolume(uint8_t) override {}
	const char *GetName() const override { return "null"; }
};

class FMusicDriver_Null : public MusicDriverFactory<FMusicDriver_Null> {
public:
	FMusicDriver_Null() : MusicDriverFactory("null", 1) {}
	const char *GetDescription() override { return "Null Music Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<MusicDriver_Null>(); }
} iFMusicDriver_Null;

} // namespace
