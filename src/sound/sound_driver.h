/**
 * The sound driver: it takes mixed samples to the loudspeaker.
 */
#pragma once

#include "base/driver.h"

class SoundDriver : public Driver {
public:
	/** Once per frame. */
	virtual void MainLoop() {}

	static SoundDriver *Current()
	{
		return static_cast<SoundDriver *>(DriverFactoryBase::GetActiveDriver(Driver::DRIVER_SOUND));
	}
};

class SoundDriverFactoryBase : public DriverFactoryBase {};

template <class T>
class SoundDriverFactory : public SoundDriverFactoryBase {
public:
	SoundDriverFactory(const char *name, int priority) { this->RegisterDriver(name, Driver::DRIVER_SOUND, priority); }
};
