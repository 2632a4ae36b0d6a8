/** Reading the command line. */
#include "program/options.h"

#include <cstdlib>
#include <cstring>

#include "base/date_type.h"
#include "base/log.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "files/fileio.h"
#include "files/fios.h"
#include "gfx/palette.h"
#include "network/connection_string.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "settings/setting_value.h"
#include "settings/switch_mode.h"
#include "video/frame.h"

// OptionReader splits the words into letters with arguments, and ParseOptions acts on them in a
// loop, so a later option can replace what an earlier one set. Results gather in a local Options
// for the caller, but debug levels, palette, configuration file, forking and the requested switch
// go straight to global state and stay even if a later letter fails. A bad port, company or
// palette ends the program through usererror, while an unknown letter or a lacking argument yields
// nothing. OverrideConfiguration runs later and reads _options, which the caller must have filled.
Options _options;

namespace {

/** One ':' after a letter: it needs an argument. Two: it may have one. */
constexpr char OPTIONS[] = "m:s:v:b:hD::n::ei::I:S:M:t:d::r:g::G:c:xl:p:P:f";

/** Takes the words of the command line apart into letters and their arguments. */
class OptionReader {
public:
	// Both are negative, so neither can be mistaken for a letter, which Next returns as its
	// character code.
	enum Result : int {
		END = -1,
		ERROR = -2,
	};

	OptionReader(int argc, char **argv) : words(argv + 1), end(argv + argc) {}

	char *argument = nullptr; ///< of the last letter

	/** The next letter. */
	int Next()
	{
		this->argument = nullptr;
		// Letters may share a word: "-xe" gives x, then e. A new word is fetched once the current
		// one is used up; arguments are gone by then, so it must begin with '-'.
		while (this->letters == nullptr || *this->letters == '\0') {
			if (this->words >= this->end) return END;
			char *word = *this->words++;
			if (*word != '-') return ERROR;
			this->letters = word + 1;
		}

		const char letter = *this->letters++;
		const char *option = letter == ':' ? nullptr : std::strchr(OPTIONS, letter);
		if (option == nullptr) return ERROR;
		if (option[1] != ':') return letter;

		// This stays within OPTIONS: option[1] is a ':', so at worst option[2] is the end mark.
		const bool optional = option[2] == ':';
		// "-t1950" and "-t 1950" both give 1950. A separate word with '-' is left as the next
		// option, so a negative number must be attached, as in "-G-5".
		if (*this->letters != '\0') {
			this->argument = this->letters;
		} else if (this->words < this->end && **this->words != '-') {
			this->argument = *this->words++;
		} else if (!optional) {
			return ERROR;
		}
		this->letters = nullptr;
		return letter;
	}

private:
	char **words;
	char **end;
	char *letters = nullptr; ///< what is left of the current word
};

/** A decimal number as it begins the text; 0 when there is none. The same on machines of all sizes. */
int64_t ToInteger(const char *text) { return std::strtoll(text, nullptr, 10); }

std::optional<Dimension> ParseResolution(const char *text)
{
	constexpr int MIN_SIDE = 64;
	const char *x = std::strchr(text, 'x');
	if (x == nullptr) {
		ShowInfoF("Invalid resolution '%s'", text);
		return std::nullopt;
	}
	const auto side = [](const char *number) {
		// Clamped in 64 bits before the cast: 20 becomes 64, 70000 becomes 65535, and an
		// unreadable side counts as 0 and becomes 64.
		return static_cast<uint32_t>(Clamp<int64_t>(ParseNumber(number).value_or(0), MIN_SIDE, UINT16_MAX));
	};
	return Dimension{side(text), side(x + 1)};
}

/** Takes a secret out of the command line, which everybody on this machine can read. */
std::string TakeSecret(char *argument)
{
	// The copy comes first, as argument points into argv itself and is overwritten there.
	std::string secret = argument;
	std::memset(argument, '*', secret.size());
	return secret;
}

void ChooseDedicatedServer(Options &options, const char *address)
{
	// A -v, -s, -m or -b after -D still replaces these; one before it is lost.
	options.musicdriver = options.sounddriver = options.blitter = "null";
	options.videodriver = "dedicated";
	options.dedicated = true;
	SetDebugString("net=6");

	if (address == nullptr) return;
	const ConnectionString parts = ParseConnectionString(address);
	if (!parts.host.empty()) options.dedicated_host = parts.host;
	options.dedicated_port = ReadPort(parts, options.dedicated_port);
}

void ChooseNetworkGame(Options &options, const char *connection)
{
	// A bare -n thus joins nothing, and undoes an earlier -n with an address.
	options.join_host.clear();
	if (connection == nullptr) return;
	const ConnectionString parts = ParseConnectionString(connection);
	options.join_host = parts.host.empty() ? "localhost" : parts.host;
	options.join_port = ReadPort(parts, NETWORK_DEFAULT_PORT);
	options.join_as = COMPANY_NEW_COMPANY;
	if (!parts.company) return;

	const std::optional<CompanyID> company = ParseCompany(*parts.company);
	if (!company) usererror("Invalid company number '%s'", parts.company->c_str());
	options.join_as = *company;
}

void ChooseGame(Options &options, const char *file)
{
	if (file == nullptr) {
		RequestSwitch({SWITCH_NEW_GAME});
		// "-G 5 -g" keeps 5, and a -G after -g overwrites the number drawn here.
		if (options.generation_seed == GENERATE_NEW_SEED) options.generation_seed = InteractiveRandom();
		return;
	}

	const bool is_predecessors = GetSavegameType(DIALOG_LOAD_GAME, file) == FIOS_TYPE_OLDFILE;
	const std::string title(FileNameOf(file)); // others may look for it among servers
	RequestSwitch({SWITCH_LOAD_GAME, {.name = file, .title = title, .mode = is_predecessors ? SL_OLD_LOAD : SL_LOAD}});
}

void ChoosePalette(const char *argument)
{
	// An empty text already fails against '0', so argument[1] is read only behind a real
	// character.
	if (argument == nullptr || argument[0] < '0' || argument[0] > '2' || argument[1] != '\0') {
		usererror("Valid value for '-i' is 0, 1 or 2");
	}
	_use_palette = static_cast<PaletteType>(argument[0] - '0');
}

} // namespace

uint16_t ReadPort(const ConnectionString &address, uint16_t usual_port)
{
	if (!address.port) return usual_port;
	const std::optional<uint16_t> port = ParsePort(*address.port);
	if (!port) usererror("Invalid port '%s'", address.port->c_str());
	return *port;
}

std::optional<Options> ParseOptions(int argc, char **argv)
{
	Options options;
	OptionReader reader(argc, argv);
	for (int letter; (letter = reader.Next()) != OptionReader::END;) {
		char *argument = reader.argument;
		switch (letter) {
			case 'I': options.graphics_set = argument; break;
			case 'S': options.sounds_set = argument; break;
			case 'M': options.music_set = argument; break;
			case 'm': options.musicdriver = argument; break;
			case 's': options.sounddriver = argument; break;
			case 'v': options.videodriver = argument; break;
			case 'b': options.blitter = argument; break;
			case 'D': ChooseDedicatedServer(options, argument); break;
			case 'f': _dedicated_forks = true; break;
			case 'n': ChooseNetworkGame(options, argument); break;
			case 'l': options.debuglog_conn = argument; break;
			case 'p': options.join_server_password = TakeSecret(argument); break;
			case 'P': options.join_company_password = TakeSecret(argument); break;
			case 'r':
				if (const auto resolution = ParseResolution(argument)) options.resolution = resolution;
				break;
			// The limits apply before the value is narrowed to 32 bits, so a huge year ends at
			// MAX_YEAR instead of wrapping.
			case 't': options.startyear = Clamp<int64_t>(ToInteger(argument), MIN_YEAR, MAX_YEAR); break;
			case 'd':
				if (argument != nullptr) SetDebugString(argument);
				break;
			case 'e': RequestSwitch({SWITCH_EDITOR}); break;
			case 'i': ChoosePalette(argument); break;
			case 'g': ChooseGame(options, argument); break;
			// Only the low 32 bits are kept: 4294967297 becomes 1.
			case 'G': options.generation_seed = static_cast<uint32_t>(ToInteger(argument)); break;
			case 'c': _config_file = argument; break;
			case 'x': options.save_config = false; break;
			default: return std::nullopt;
		}
	}
	return options;
}

void OverrideConfiguration()
{
	// The one host replaces the whole list; an empty host or port 0 leaves the configured value.
	if (!_options.dedicated_host.empty()) _network_bind_list = {_options.dedicated_host};
	if (_options.dedicated_port != 0) _settings_client.network.server_port = _options.dedicated_port;
}
