/** How a file of each kind is loaded. */
#include "files/file_to_load.h"

#include "files/fios.h"

// Turns an entry chosen from a list into a FileToLoad: name and title are taken over, while its
// type decides the mode, SL_INVALID for other types, and whether it is a scenario.
static SaveOrLoadMode GetLoadMode(FiosType type)
{
	switch (type) {
		case FIOS_TYPE_FILE:
		case FIOS_TYPE_SCENARIO: return SL_LOAD;
		case FIOS_TYPE_OLDFILE:
		case FIOS_TYPE_OLD_SCENARIO: return SL_OLD_LOAD;
		case FIOS_TYPE_PNG: return SL_PNG;
		case FIOS_TYPE_BMP: return SL_BMP;
		default: return SL_INVALID;
	}
}

FileToLoad GetFileToLoad(const FiosItem &item)
{
	const bool is_scenario = item.type == FIOS_TYPE_SCENARIO || item.type == FIOS_TYPE_OLD_SCENARIO;
	return {item.name, item.title, GetLoadMode(item.type), is_scenario};
}
