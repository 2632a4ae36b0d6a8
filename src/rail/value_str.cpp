/** The names of directions, tracks and signals. */
#include "rail/value_str.h"

#include <iterator>

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "grid/map.h"

// The place in each of these lists is the value of its enum, so the order must follow the enum.
static constexpr const char *SIGNAL_NAMES[] = {"NORMAL", "ENTRY", "EXIT", "COMBO", "PBS", "NOENTRY"};
static constexpr const char *DIAGDIR_NAMES[] = {"NE", "SE", "SW", "NW"};
static constexpr const char *TRACKDIR_NAMES[] = {
	"NE", "SE", "UE", "LE", "LS", "RS", "rne", "rse", "SW", "NW", "UW", "LW", "LN", "RN", "rsw", "rnw"};

/** `invalid` is the number that stands for none. */
template <size_t N>
static std::string NumberAndName(int value, const char *const (&names)[N], int invalid)
{
	// The list is tried before `invalid`. A SignalType is unsigned and never equals -1, so
	// SIGTYPE_END gives "6 (UNK)".
	const char *name = value < static_cast<int>(N) ? names[value] : value == invalid ? "INV" : "UNK";
	return str_fmt("%d (%s)", value, name);
}

std::string ValueStr(SignalType type) { return NumberAndName(type, SIGNAL_NAMES, -1); }
std::string ValueStr(DiagDirection dir) { return NumberAndName(dir, DIAGDIR_NAMES, INVALID_DIAGDIR); }
std::string ValueStr(Trackdir trackdir) { return NumberAndName(trackdir, TRACKDIR_NAMES, INVALID_TRACKDIR); }

std::string ValueStr(TrackdirBits trackdirs)
{
	// Must come before the loop, which would otherwise take the invalid value for a set of
	// trackdirs.
	if (trackdirs == INVALID_TRACKDIR_BIT) return str_fmt("%d (INV)", trackdirs);

	std::string names;
	// Lowest bit first: 257 has bits 0 and 8 and gives "257 (NE+SW)".
	for (const uint8_t trackdir : SetBits(trackdirs)) {
		if (!names.empty()) names += '+';
		names += TRACKDIR_NAMES[trackdir];
	}
	return str_fmt("%d (%s)", trackdirs, names.empty() ? "<none>" : names.c_str());
}

std::string TileStr(TileIndex tile) { return str_fmt("0x%04X (%d, %d)", tile, TileX(tile), TileY(tile)); }
