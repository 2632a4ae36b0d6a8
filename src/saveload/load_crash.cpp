/*
 * Prepares an explanation for the case that loading a savegame crashes the program. While a
 * `LoadCrashGuard` lives, its handler stands in for those that were set for the signals. The text
 * and the flag for lacking add-ons are put together beforehand, so the handler only prints,
 * restores what was there before and raises the signal again. This state is static, so one guard
 * at a time can be in use: a second would save the first one's handler as the previous one.
 */
#include "saveload/load_crash.h"

#include <unistd.h>

#include <array>
#include <string>

#include "base/bitmath_func.h"
#include "base/md5.h"
#include "base/string_func.h"
#include "command/gamelog.h"
#include "newgrf/grf_config.h"
#include "saveload/saveload_func.h"

static constexpr std::array SIGNALS = {SIGSEGV, SIGABRT, SIGFPE};

/** What answered before; whole, because a report about a full stack needs a stack of its own. */
static std::array<struct sigaction, SIGNALS.size()> _previous;

static bool _saveload_crash_with_missing_newgrfs = false;
// Known before any crash; the handler copies it to the flag above, which thus stays false unless a
// crash has come.
static bool _lacks_newgrfs = false;
static std::string _explanation;

bool SaveloadCrashWithMissingNewGRFs() { return _saveload_crash_with_missing_newgrfs; }

static void ResetSignalHandlers()
{
	for (size_t i = 0; i < SIGNALS.size(); i++) sigaction(SIGNALS[i], &_previous[i], nullptr);
}

static void HandleSavegameLoadCrash(int signum)
{
	// Comes first, so that a second fault in this handler, as well as the signal raised at its
	// end, reaches the previous handler and not this one again.
	ResetSignalHandlers();
	_saveload_crash_with_missing_newgrfs = _lacks_newgrfs;
	if (write(STDERR_FILENO, _explanation.data(), _explanation.size()) < 0) _exit(1);
	raise(signum);
}

LoadCrashGuard::LoadCrashGuard()
{
	_saveload_crash_with_missing_newgrfs = false;
	// Fills the explanation before the handlers are set, so there is a text from the first signal
	// on.
	TellNewGRFs();
	struct sigaction action = {};
	action.sa_handler = HandleSavegameLoadCrash;
	// `SA_ONSTACK` uses the alternate stack, if one is set, since the normal one may be full.
	// `SA_NODEFER` leaves the signal unblocked, so `raise` takes effect inside the handler.
	action.sa_flags = SA_ONSTACK | SA_NODEFER;
	sigemptyset(&action.sa_mask);
	for (size_t i = 0; i < SIGNALS.size(); i++) sigaction(SIGNALS[i], &action, &_previous[i]);
}

LoadCrashGuard::~LoadCrashGuard() { ResetSignalHandlers(); }

/** The checksum that the game asked for, which the file that stands in doesn't have. */
static Md5Digest GetWantedChecksum(const GRFConfig &config)
{
	// Only the last action is looked at, and only if it is a load; otherwise the configuration's
	// own checksum is told.
	if (!_gamelog_action.empty() && _gamelog_action.back().type == GLAT_LOAD) {
		for (const LoggedChange &change : _gamelog_action.back().changes) {
			const auto *compatible = std::get_if<LoggedGRFCompatible>(&change);
			if (compatible != nullptr && compatible->ident.grfid == config.grfid) return compatible->ident.md5sum;
		}
	}
	return config.md5sum;
}

void LoadCrashGuard::TellNewGRFs()
{
	std::string lacking;
	for (const auto &config : _grfconfig) {
		// Shown with its bytes turned round: 0x04030201 appears as 01020304.
		const unsigned grfid = ByteSwap(config->grfid);
		if ((config->flags & GRF_FLAG_COMPATIBLE) != 0) {
			lacking +=
				str_fmt("NewGRF %08X (checksum %s) not found.\n  Loaded NewGRF \"%s\" with same GRF ID instead.\n",
					grfid, md5sumToString(GetWantedChecksum(*config)).c_str(), config->filename.c_str());
		} else if (config->status == GRF_STATUS_NOT_FOUND) {
			lacking += str_fmt("NewGRF %08X (%s) not found; checksum %s.\n", grfid, config->filename.c_str(),
				md5sumToString(config->md5sum).c_str());
		}
	}

	_lacks_newgrfs = !lacking.empty();
	// Assigned and not appended, so a later call replaces the earlier text.
	_explanation = "Loading your savegame caused Quarvex to crash.\n";
	if (_lacks_newgrfs) {
		_explanation += "This is most likely caused by a missing NewGRF or a NewGRF that\n"
						"has been loaded as replacement for a missing NewGRF. Quarvex\n"
						"cannot easily determine whether a replacement NewGRF is of a newer\n"
						"or older version.\n"
						"It will load a NewGRF with the same GRF ID as the missing NewGRF.\n"
						"This means that if the author makes incompatible NewGRFs with the\n"
						"same GRF ID Quarvex cannot magically do the right thing. In most\n"
						"cases Quarvex will load the savegame and not crash, but this is an\n"
						"exception.\n"
						"Please load the savegame with the appropriate NewGRFs installed.\n"
						"The missing/compatible NewGRFs are:\n" +
						lacking;
	} else {
		_explanation += "This is probably caused by a corruption in the savegame.\n"
						"Please file a bug report and attach this savegame.\n";
	}
}
