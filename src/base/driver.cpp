/** Finding, starting and stopping drivers. */
#include "base/driver.h"

#include <cstdlib>
#include <cstring>

#include "base/log.h"
#include "base/string_func.h"

// Indexed by Driver::Type, so the order must be the same.
static constexpr const char *driver_type_name[Driver::DRIVER_END] = {"music", "sound", "video"};

// A factory with a higher priority would be neither probed nor listed, only found by name.
static constexpr int MAX_PRIORITY = 10;

std::unique_ptr<Driver> DriverFactoryBase::s_driver[Driver::DRIVER_END];

// The first match counts, and the result points into `parm`, so it lives no longer than that. For
// "ticks", "ticks=50" gives "50", while "ticksize=3" has the same beginning but neither ends nor
// has a '=' there, and is passed over.
const char *GetDriverParam(const DriverParams &parm, const char *name)
{
	const size_t length = std::strlen(name);
	for (const std::string &p : parm) {
		if (!p.starts_with(name)) continue;
		if (p.size() == length) return p.c_str() + length;
		if (p[length] == '=') return p.c_str() + length + 1;
	}
	return nullptr;
}

// The default is for a missing parameter only: one without a value, or with text that is no
// number, gives 0.
int GetDriverParamInt(const DriverParams &parm, const char *name, int def)
{
	const char *value = GetDriverParam(parm, name);
	return value != nullptr ? std::atoi(value) : def;
}

bool GetDriverParamBool(const DriverParams &parm, const char *name) { return GetDriverParam(parm, name) != nullptr; }

DriverFactoryBase::Drivers &DriverFactoryBase::GetDrivers()
{
	// Created by the first call, so factories can register during static initialization, whichever
	// source file comes first.
	static Drivers s_drivers;
	return s_drivers;
}

std::string DriverFactoryBase::RegistryKey(Driver::Type type, const std::string &name)
{
	// The type in front lets drivers of different types share a name. It also makes the map list
	// the drivers of one type by name.
	return GetDriverTypeName(type) + name;
}

const char *DriverFactoryBase::GetDriverTypeName(Driver::Type type) { return driver_type_name[type]; }

void DriverFactoryBase::RegisterDriver(const char *name, Driver::Type type, int priority)
{
	// When the name is taken, the earlier factory stays. This one keeps its empty name, by which
	// the destructor knows that the entry isn't its own.
	if (!GetDrivers().emplace(RegistryKey(type, name), this).second) return;
	this->name = name;
	this->type = type;
	this->priority = priority;
}

DriverFactoryBase::~DriverFactoryBase()
{
	if (!this->name.empty()) GetDrivers().erase(RegistryKey(this->type, this->name));
}

Driver *DriverFactoryBase::ProbeDrivers(Driver::Type type)
{
	const char *type_name = GetDriverTypeName(type);
	// Ends before 0, which leaves out drivers that must be asked for. Among equals the order of
	// the keys decides.
	for (int priority = MAX_PRIORITY; priority > 0; priority--) {
		for (const auto &[key, factory] : GetDrivers()) {
			if (factory->type != type || factory->priority != priority) continue;

			// A driver that fails to start is deleted at the end of its round; only a working one
			// replaces the active driver.
			std::unique_ptr<Driver> driver = factory->CreateInstance();
			const char *reason = driver->Start({});
			if (reason == nullptr) {
				DEBUG(driver, 1, "Successfully probed %s driver '%s'", type_name, factory->name.c_str());
				s_driver[type] = std::move(driver);
				return GetActiveDriver(type);
			}
			DEBUG(driver, 1, "Probing %s driver '%s' failed with error: %s", type_name, factory->name.c_str(), reason);
		}
	}
	usererror("Couldn't find any suitable %s driver", type_name);
}

Driver *DriverFactoryBase::SelectDriver(const std::string &name, Driver::Type type)
{
	if (name.empty()) return ProbeDrivers(type);

	const char *type_name = GetDriverTypeName(type);
	const size_t colon = name.find(':');
	const std::string driver_name = name.substr(0, colon);
	DriverParams parm;
	// Without a colon the whole text is the name and the loop is skipped. "null:ticks=50,x" has
	// its colon at 4 and its comma at 13, which gives "ticks=50" and then "x", where `end` becomes
	// npos and substr() takes the rest.
	for (size_t end = colon; end != std::string::npos;) {
		const size_t begin = end + 1;
		end = name.find(',', begin);
		parm.push_back(name.substr(begin, end - begin));
	}

	for (const auto &[key, factory] : GetDrivers()) {
		// Case doesn't matter here, but it does in the keys, so the map is walked instead of
		// searched.
		if (factory->type != type || !StrEqualsIgnoreCase(factory->name, driver_name)) continue;

		std::unique_ptr<Driver> driver = factory->CreateInstance();
		// Whoever names a driver gets that one or an error; no other is tried.
		if (const char *reason = driver->Start(parm)) {
			usererror("Unable to load driver '%s'. The error was: %s", factory->name.c_str(), reason);
		}
		DEBUG(driver, 1, "Successfully loaded %s driver '%s'", type_name, factory->name.c_str());
		s_driver[type] = std::move(driver);
		return GetActiveDriver(type);
	}
	usererror("No such %s driver: %s", type_name, driver_name.c_str());
}

void DriverFactoryBase::StopDrivers()
{
	// Stopped drivers stay in their slots, so GetActiveDriver() still returns them.
	for (std::unique_ptr<Driver> &driver : s_driver) {
		if (driver != nullptr) driver->Stop();
	}
}

void DriverFactoryBase::GetDriversInfo(std::string &text)
{
	for (int type = 0; type < Driver::DRIVER_END; type++) {
		text += str_fmt("List of %s drivers:\n", driver_type_name[type]);
		for (int priority = MAX_PRIORITY; priority >= 0; priority--) {
			for (const auto &[key, factory] : GetDrivers()) {
				if (factory->type != type || factory->priority != priority) continue;
				text += str_fmt("%18s: %s\n", factory->name.c_str(), factory->GetDescription());
			}
		}
		text += "\n";
	}
}
