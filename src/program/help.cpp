/**
 * What `quarvex -h` prints.
 */
#include <cstdio>
#include <string>

#include "ai/ai.h"
#include "base/driver.h"
#include "base/os.h"
#include "base/version.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "program/options.h"

// Gathers the help text in one string and prints it in one go. The fixed option lines come first;
// the lists of sets, drivers, blitters and AIs, to which "see below" points, are added by the
// classes that know them.
static constexpr char OPTION_LINES[] = "\n"
									   "\n"
									   "Command line options:\n"
									   "  -v drv              = Set video driver (see below)\n"
									   "  -s drv              = Set sound driver (see below) (param samples,hz)\n"
									   "  -m drv              = Set music driver (see below)\n"
									   "  -b drv              = Set the blitter to use (see below)\n"
									   "  -r res              = Set resolution (for instance 800x600)\n"
									   "  -h                  = Display this help text\n"
									   "  -t year             = Set starting year\n"
									   "  -d [[fac=]lvl[,...]]= Debug mode\n"
									   "  -e                  = Start Editor\n"
									   "  -g [savegame]       = Start new/save game immediately\n"
									   "  -G seed             = Set random seed\n"
									   "  -n [ip:port#company]= Start networkgame\n"
									   "  -p password         = Password to join server\n"
									   "  -P password         = Password to join company\n"
									   "  -D [ip][:port]      = Start dedicated server\n"
									   "  -l ip[:port]        = Redirect DEBUG()\n"
									   "  -f                  = Fork into the background (dedicated only)\n"
									   "  -i palette          = Force to use the DOS (0) or Windows (1) palette\n"
									   "                          (defines default setting when adding newgrfs)\n"
									   "                        Default value (2) lets Quarvex use the palette\n"
									   "                          specified in graphics set file (see below)\n"
									   "  -I graphics_set     = Force the graphics set (see below)\n"
									   "  -S sounds_set       = Force the sounds set (see below)\n"
									   "  -M music_set        = Force the music set (see below)\n"
									   "  -c config_file      = Use 'config_file' instead of 'quarvex.cfg'\n"
									   "  -x                  = Do not automatically save to config file on exit\n"
									   "\n";

// Returns to its caller after printing; ending the program is not done here.
void ShowHelp()
{
	// Starting with a std::string makes every + join text. The line break here and the two that
	// open OPTION_LINES leave two blank lines under the revision.
	std::string text = std::string("Quarvex ") + _quarvex_revision + "\n" + OPTION_LINES;
	// This call and those after it share the one string, so their order is the order in which the
	// lists are printed.
	BaseGraphics::GetSetsList(text);
	BaseSounds::GetSetsList(text);
	BaseMusic::GetSetsList(text);
	DriverFactoryBase::GetDriversInfo(text);
	BlitterFactoryBase::ListBlitters(text);

	// The list of AIs is fetched between Initialize and Uninitialize; keep the three calls
	// together and in this order.
	AI::Initialize();
	AI::GetConsoleList(text);
	AI::Uninitialize(true);

	// The converted string is a temporary that lives until puts returns, so its pointer must not
	// be kept. puts adds a final line break itself.
	std::puts(ForTerminal(text).c_str()); // it names sets that were downloaded
}
