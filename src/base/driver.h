/**
 * Drivers: the back-ends for screen, sound and music, found by name.
 *
 * Each driver has one static factory object, which registers itself before the program starts. One driver of each type
 * is active.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

/** What stands behind the driver's name: "name" or "name=value" each. */
using DriverParams = std::vector<std::string>;

/** The value of a parameter, empty when it has none; null when it isn't there. */
const char *GetDriverParam(const DriverParams &parm, const char *name);
int GetDriverParamInt(const DriverParams &parm, const char *name, int def);
bool GetDriverParamBool(const DriverParams &parm, const char *name);

class Driver {
public:
	enum Type {
		DRIVER_MUSIC,
		DRIVER_SOUND,
		DRIVER_VIDEO,
		DRIVER_END,
	};

	/** Null when it works, else the reason why it doesn't. */
	virtual const char *Start(const DriverParams &parm) = 0;
	virtual void Stop() = 0;
	virtual ~Driver() = default;
	virtual const char *GetName() const = 0;
};

class DriverFactoryBase {
public:
	/** By type name and driver name. */
	using Drivers = std::map<std::string, DriverFactoryBase *>;

	virtual ~DriverFactoryBase();
	virtual const char *GetDescription() = 0;
	virtual std::unique_ptr<Driver> CreateInstance() = 0;

	/**
	 * Starts a driver and makes it the active one. The name may bring parameters ("null:ticks=50"); without a name
	 * every driver is tried that has a priority. The program ends when there is none.
	 */
	static Driver *SelectDriver(const std::string &name, Driver::Type type);
	/** Stops the active drivers, video last. */
	static void StopDrivers();

	/** Adds a list for the help text. */
	static void GetDriversInfo(std::string &text);
	static Driver *GetActiveDriver(Driver::Type type) { return s_driver[type].get(); }
	static const char *GetDriverTypeName(Driver::Type type);

protected:
	/** Drivers of a higher priority, up to 10, are tried first; those of priority 0 must be asked for. */
	void RegisterDriver(const char *name, Driver::Type type, int priority);

private:
	/** The first driver that starts, those of the highest priority first. */
	static Driver *ProbeDrivers(Driver::Type type);
	static Drivers &GetDrivers();
	static std::string RegistryKey(Driver::Type type, const std::string &name);

	static std::unique_ptr<Driver> s_driver[Driver::DRIVER_END];

	Driver::Type type = Driver::DRIVER_END;
	std::string name;
	int priority = 0;
};
