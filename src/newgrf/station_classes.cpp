/** The classes of station looks, and finding a look in them. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/station.h"
#include "newgrf/grf_file.h"
#include "newgrf/station_spec.h"

// Keeps the table of station classes and finds looks in it, by class and place or by an add-on's
// id and its own number. An id of 0 marks a free entry. ResetStationClasses fills the first
// entries and AllocateStationClass takes the next free one, so the used ones stand without gaps
// and the first free place is their count. Looks are kept as pointers, in the order in which they
// were added.
std::array<StationClass, STAT_CLASS_MAX> _station_classes;

void ResetStationClasses()
{
	_station_classes.fill({.name = TXT_COMMON_EMPTY});
	// The null takes place 0, so looks from add-ons start at 1 in this class and the next.
	_station_classes[STAT_CLASS_DFLT] = {LettersToNumber("DFLT"), TXT_STATION_CLASS_DEFAULT, {nullptr}};
	_station_classes[STAT_CLASS_WAYP] = {LettersToNumber("WAYP"), TXT_STATION_CLASS_WAYPOINTS, {nullptr}};
}

StationClassID AllocateStationClass(uint32_t label)
{
	for (StationClassID sclass = STAT_CLASS_DFLT; sclass < STAT_CLASS_MAX; ++sclass) {
		uint32_t &id = _station_classes[sclass].id;
		// A label can't stand behind the first free entry, so claiming that one never makes a
		// duplicate.
		if (id == 0) id = label;
		if (id == label) return sclass;
	}
	DEBUG(grf, 2, "StationClassAllocate: already allocated %d classes, using default", STAT_CLASS_MAX);
	return STAT_CLASS_DFLT;
}

void SetStationClassName(StationClassID sclass, StringID name) { _station_classes[sclass].name = name; }
StringID GetStationClassName(StationClassID sclass) { return _station_classes[sclass].name; }

unsigned GetNumStationClasses()
{
	const auto free = std::ranges::find(_station_classes, 0U, &StationClass::id);
	return static_cast<unsigned>(free - _station_classes.begin());
}

unsigned GetNumCustomStations(StationClassID sclass)
{
	return static_cast<unsigned>(_station_classes[sclass].spec.size());
}

void SetCustomStationSpec(StationSpec *statspec)
{
	// Keeps a look from standing twice in its class when it is handed in again.
	if (statspec->allocated) return;
	_station_classes[statspec->sclass].spec.push_back(statspec);
	statspec->allocated = true;
}

const StationSpec *GetCustomStationSpec(StationClassID sclass, unsigned station)
{
	const std::vector<StationSpec *> &specs = _station_classes[sclass].spec;
	return station < specs.size() ? specs[station] : nullptr;
}

const StationSpec *GetCustomStationSpecByGrf(uint32_t grfid, uint8_t local_id, int *index)
{
	for (const StationClass &sclass : _station_classes) {
		for (size_t i = 0; i < sclass.spec.size(); i++) {
			const StationSpec *spec = sclass.spec[i];
			// The null test must come first, as the built-in entries have no add-on to read.
			if (spec == nullptr || spec->addon.file->grfid != grfid || spec->addon.local_id != local_id) continue;
			if (index != nullptr) *index = static_cast<int>(i);
			return spec;
		}
	}
	return nullptr;
}
