/**
 * The music driver: it plays one song after the other.
 */
#pragma once

#include <cstdint>
#include <string>

#include "base/driver.h"

/* Lets the game play songs through whichever music driver is active, while a factory template
   registers each driver by name and priority. */
class MusicDriver : public Driver {
public:
	virtual void PlaySong(const std::string &filename) = 0;
	virtual void StopSong() = 0;
	virtual bool IsSongPlaying() = 0;
	virtual void SetVolume(uint8_t vol) = 0;

	static MusicDriver *Current()
	{
		/* The cast is unchecked: whatever is registered as DRIVER_MUSIC must create a MusicDriver. */
		return static_cast<MusicDriver *>(DriverFactoryBase::GetActiveDriver(Driver::DRIVER_MUSIC));
	}
};

class MusicDriverFactoryBase : public DriverFactoryBase {};

template <class T>
class MusicDriverFactory : public MusicDriverFactoryBase {
public:
	MusicDriverFactory(const char *name, int priority) { this->RegisterDriver(name, Driver::DRIVER_MUSIC, priority); }
};
