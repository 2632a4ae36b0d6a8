/**
 * What the rail tools begin with in a game: the rail type that the player prefers and his company has, and signals as
 * the settings tell.
 */
#include <algorithm>
#include <array>

#include "command/acting.h"
#include "company/company_base.h"
#include "gfx/gfx_func.h"
#include "gui/construction/rail_tools.h"
#include "gui/main/toolbar_gui.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "worldgen/reset.h"

namespace {

enum DefaultRailType : uint8_t {
	DRT_FIRST,
	DRT_BEST,
	DRT_MOST_USED,
};

/** INVALID_RAILTYPE when the company has none. */
RailType GetFirstRailType()
{
	for (RailType rt = RAILTYPE_RAIL; rt < RAILTYPE_END; ++rt) {
		if (HasRailtypeAvail(_local_company, rt)) return rt;
	}
	return INVALID_RAILTYPE;
}

/** By everybody; of equal ones the last. */
RailType GetMostUsedRailType()
{
	std::array<unsigned, RAILTYPE_END> tiles{};
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const RailType rt = GetTileRailType(tile);
		if (rt < RAILTYPE_END) tiles[rt]++;
	}
	const auto most = std::max_element(tiles.rbegin(), tiles.rend());
	return *most != 0 ? static_cast<RailType>(tiles.rend() - most - 1) : GetFirstRailType();
}

RailType GetPreferredRailType()
{
	switch (_settings_client.gui.default_rail_type) {
		case DRT_BEST: return GetBestRailtype(_local_company);
		case DRT_MOST_USED: return GetMostUsedRailType();
		default: return GetFirstRailType();
	}
}

void UseRailType(RailType railtype)
{
	_last_built_railtype = _cur_railtype = railtype;
	ModifyRailType(railtype);
}

} // namespace

void InitializeRailGui() { _build_depot_direction = DIAGDIR_NW; }

void ChooseDefaultRailType()
{
	if (Company::IsValidID(_local_company)) {
		const RailType preferred = GetPreferredRailType();
		if (preferred != INVALID_RAILTYPE) {
			UseRailType(preferred);
		} else if (GetRailTypeInfo(_cur_railtype)->label == 0) {
			UseRailType(RAILTYPE_RAIL); // that of another game's add-on
		}
	}

	_cur_signal_type = _default_signal_type[_settings_client.gui.default_signal_type];
	_convert_signal_button = false;
	ResetSignalVariant(0);
}

void ReinitGuiAfterToggleElrail(bool disable)
{
	if (disable && _last_built_railtype == RAILTYPE_ELECTRIC) UseRailType(RAILTYPE_RAIL);
	MarkWholeScreenDirty();
}
