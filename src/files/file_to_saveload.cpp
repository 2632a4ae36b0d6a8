/** The chosen file, and how a file of its kind is loaded. */
#include "files/file_to_saveload.h"

// Holds the file chosen for the next load or save. SetFiosType sets only its kind and mode; name
// and title are left to the caller.
FileToSaveLoad _file_to_saveload;

void SetFiosType(FiosType type)
{
	switch (type) {
		case FIOS_TYPE_FILE:
		case FIOS_TYPE_OLDFILE: _file_to_saveload.type = FILE_SAVEGAME; break;
		case FIOS_TYPE_SCENARIO:
		case FIOS_TYPE_OLD_SCENARIO: _file_to_saveload.type = FILE_SCENARIO; break;
		case FIOS_TYPE_PNG:
		case FIOS_TYPE_BMP: _file_to_saveload.type = FILE_HEIGHTMAP; break;
		default: _file_to_saveload.type = FILE_OTHER; break;
	}
	// A second switch, since modes group the types differently: an old scenario shares its mode
	// with an old savegame.
	switch (type) {
		case FIOS_TYPE_FILE:
		case FIOS_TYPE_SCENARIO: _file_to_saveload.mode = SL_LOAD; break;
		case FIOS_TYPE_OLDFILE:
		case FIOS_TYPE_OLD_SCENARIO: _file_to_saveload.mode = SL_OLD_LOAD; break;
		case FIOS_TYPE_PNG: _file_to_saveload.mode = SL_PNG; break;
		case FIOS_TYPE_BMP: _file_to_saveload.mode = SL_BMP; break;
		default: _file_to_saveload.mode = SL_INVALID; break;
	}
}
