/**
 * What happens besides when the program writes to its log, or ends because something went wrong.
 */
#include "base/log.h"
#include "files/fileio.h"
#include "program/crashlog.h"
#include "settings/client_settings.h"
#include "video/video_driver.h"

bool AreLogLinesDated() { return _settings_client.gui.show_date_in_logs; }

FILE *OpenDesyncLog() { return FioFOpenFile("commands-out.log", "wb", AUTOSAVE_DIR).release(); }

void NoteFatalError(const char *message) { CrashLog::SetErrorMessage(message); }

void GiveBackScreen()
{
	if (VideoDriver::Current() != nullptr) VideoDriver::Current()->Stop();
}
