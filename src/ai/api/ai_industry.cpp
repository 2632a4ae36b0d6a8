/*
 * Tells a script about industries and their types, and lets it have new ones built. For a single
 * industry, amounts of cargo come from FindAmount, and questions about its nature go on to
 * AIIndustryType by way of GetIndustryType. For types, FindSpec is the gate: a type that this game
 * lacks gives null there, which the methods turn into false, null or -1. IsOffered decides whether
 * a type may be built or prospected, and BuildIndustry and ProspectIndustry depend on it before
 * they send their command.
 */
#include "ai/api/ai_industry.h"

#include <algorithm>

#include "ai/api/ai_map.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/percent.h"
#include "base/random_func.h"
#include "catalogue/texts/common.h"
#include "command/command_func.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industrytype.h"
#include "newgrf/industries.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "text/strings_func.h"

namespace {

constexpr ScriptMember INDUSTRY[] = {
	CONSTRUCTOR(AIIndustry),
	METHOD(AIIndustry, GetIndustryCount),
	METHOD(AIIndustry, IsValidIndustry),
	METHOD(AIIndustry, GetName),
	METHOD(AIIndustry, IsCargoAccepted),
	METHOD(AIIndustry, GetStockpiledCargo),
	METHOD(AIIndustry, GetLastMonthProduction),
	METHOD(AIIndustry, GetLastMonthTransported),
	METHOD(AIIndustry, GetLastMonthTransportedPercentage),
	METHOD(AIIndustry, GetLocation),
	METHOD(AIIndustry, GetAmountOfStationsAround),
	METHOD(AIIndustry, GetDistanceManhattanToTile),
	METHOD(AIIndustry, GetDistanceSquareToTile),
	METHOD(AIIndustry, IsBuiltOnWater),
	METHOD(AIIndustry, HasHeliport),
	METHOD(AIIndustry, GetHeliportLocation),
	METHOD(AIIndustry, HasDock),
	METHOD(AIIndustry, GetDockLocation),
	METHOD(AIIndustry, GetIndustryType),
};

constexpr ScriptMember INDUSTRY_TYPE[] = {
	CONSTRUCTOR(AIIndustryType),
	METHOD(AIIndustryType, IsValidIndustryType),
	METHOD(AIIndustryType, GetName),
	METHOD(AIIndustryType, GetProducedCargo),
	METHOD(AIIndustryType, GetAcceptedCargo),
	METHOD(AIIndustryType, IsRawIndustry),
	METHOD(AIIndustryType, ProductionCanIncrease),
	METHOD(AIIndustryType, GetConstructionCost),
	METHOD(AIIndustryType, CanBuildIndustry),
	METHOD(AIIndustryType, CanProspectIndustry),
	METHOD(AIIndustryType, BuildIndustry),
	METHOD(AIIndustryType, ProspectIndustry),
	METHOD(AIIndustryType, IsBuiltOnWater),
	METHOD(AIIndustryType, HasHeliport),
	METHOD(AIIndustryType, HasDock),
};

/** What an industry knows of one of its cargos; nothing when there is no such industry, or the cargo isn't its own. */
template <size_t N, class T>
std::optional<int32_t> FindAmount(
	IndustryID industry, CargoID cargo, std::array<CargoID, N> Industry::*cargos, std::array<T, N> Industry::*amounts)
{
	const Industry *i = Industry::GetIfValid(industry);
	// The cargo is checked before the search, so that a number unknown to this game can't match a
	// slot.
	if (i == nullptr || KnownCargo(cargo) == nullptr) return std::nullopt;
	const auto place = std::ranges::find(i->*cargos, cargo);
	if (place == (i->*cargos).end()) return std::nullopt;
	// Both arrays use the same slots: a cargo found in slot 1 of produced_cargo has its output in
	// slot 1 of last_month_production.
	return (i->*amounts)[place - (i->*cargos).begin()];
}

/** Null for types that this game doesn't have. */
const IndustrySpec *FindSpec(IndustryType type)
{
	// The range is tested first, so that GetIndustrySpec is asked only for numbers below
	// NUM_INDUSTRYTYPES.
	return type < NUM_INDUSTRYTYPES && GetIndustrySpec(type)->enabled ? GetIndustrySpec(type) : nullptr;
}

bool Behaves(IndustryType type, IndustryBehaviour behaviour)
{
	const IndustrySpec *spec = FindSpec(type);
	return spec != nullptr && (spec->behaviour & behaviour) != 0;
}

/** Whether companies can come by industries of a type: those that aren't raw by building, the others by a rule. */
bool IsOffered(IndustryType type, RawIndustryRule rule)
{
	const IndustrySpec *spec = FindSpec(type);
	if (spec == nullptr || !spec->CanBeBuilt()) return false;
	if (!CheckIfCallBackAllowsAvailability(type, IACT_USERCREATION)) return false;
	// Types that aren't raw can be built whatever the setting says, but not prospected.
	if (!spec->IsRawIndustry()) return rule == RAW_AS_OTHERS;
	// With the setting at RAW_BY_PROSPECTING, a raw type gives false to CanBuildIndustry, which
	// asks with RAW_AS_OTHERS, and true to CanProspectIndustry. With RAW_FORBIDDEN both get false.
	return _settings_game.construction.raw_industry_construction == rule;
}

std::unique_ptr<AIList> MakeList(std::span<const CargoID> cargos)
{
	auto list = std::make_unique<AIList>();
	for (CargoID cargo : cargos) {
		// Slots without a cargo hold INVALID_CARGO and must not become items of the list.
		if (cargo != INVALID_CARGO) list->AddItem(cargo, 0);
	}
	return list;
}

} // namespace

const ApiClass AIIndustry::script_class("AIIndustry", INDUSTRY);
const ApiClass AIIndustryType::script_class("AIIndustryType", INDUSTRY_TYPE);

/* ---- Industries ---- */

int32_t AIIndustry::GetIndustryCount() { return static_cast<int32_t>(Industry::GetNumItems()); }
bool AIIndustry::IsValidIndustry(IndustryID industry_id) { return Industry::IsValidID(industry_id); }

std::optional<std::string> AIIndustry::GetName(IndustryID industry_id)
{
	if (!IsValidIndustry(industry_id)) return std::nullopt;
	return GetString(TXT_COMMON_NAME_OF_INDUSTRY, {industry_id});
}

bool AIIndustry::IsCargoAccepted(IndustryID industry_id, CargoID cargo_id)
{
	// An empty stock is 0 and still means that the cargo is accepted; only -1 means that it isn't.
	return GetStockpiledCargo(industry_id, cargo_id) >= 0;
}

int32_t AIIndustry::GetStockpiledCargo(IndustryID industry_id, CargoID cargo_id)
{
	return FindAmount(industry_id, cargo_id, &Industry::accepted_cargo, &Industry::incoming_waiting).value_or(-1);
}

int32_t AIIndustry::GetLastMonthProduction(IndustryID industry_id, CargoID cargo_id)
{
	return FindAmount(industry_id, cargo_id, &Industry::produced_cargo, &Industry::last_month_production).value_or(-1);
}

int32_t AIIndustry::GetLastMonthTransported(IndustryID industry_id, CargoID cargo_id)
{
	return FindAmount(industry_id, cargo_id, &Industry::produced_cargo, &Industry::last_month_transported).value_or(-1);
}

int32_t AIIndustry::GetLastMonthTransportedPercentage(IndustryID industry_id, CargoID cargo_id)
{
	const std::optional<int32_t> share =
		FindAmount(industry_id, cargo_id, &Industry::produced_cargo, &Industry::last_month_transported_share);
	// The optional is kept up to here because a -1 cast to uint8_t would become 255 and look like
	// a real share.
	return share ? ToPercent(static_cast<uint8_t>(*share)) : -1;
}

TileIndex AIIndustry::GetLocation(IndustryID industry_id)
{
	const Industry *i = Industry::GetIfValid(industry_id);
	return i != nullptr ? i->location.tile : INVALID_TILE;
}

int32_t AIIndustry::GetAmountOfStationsAround(IndustryID industry_id)
{
	const Industry *i = Industry::GetIfValid(industry_id);
	if (i == nullptr) return -1;
	StationList stations;
	// The search goes out from the whole area of the industry, not only from the tile that
	// GetLocation gives.
	FindStationsAroundTiles(i->location, &stations);
	return static_cast<int32_t>(stations.size());
}

int32_t AIIndustry::GetDistanceManhattanToTile(IndustryID industry_id, TileIndex tile)
{
	// For an industry that isn't valid, GetLocation gives INVALID_TILE, and the answer is then up
	// to AIMap.
	return AIMap::DistanceManhattan(tile, GetLocation(industry_id));
}

int32_t AIIndustry::GetDistanceSquareToTile(IndustryID industry_id, TileIndex tile)
{
	return AIMap::DistanceSquare(tile, GetLocation(industry_id));
}

IndustryType AIIndustry::GetIndustryType(IndustryID industry_id)
{
	const Industry *i = Industry::GetIfValid(industry_id);
	return i != nullptr ? i->type : INVALID_INDUSTRYTYPE;
}

bool AIIndustry::IsBuiltOnWater(IndustryID industry_id)
{
	// An industry that isn't valid has INVALID_INDUSTRYTYPE, for which FindSpec finds nothing, so
	// the answer is false.
	return AIIndustryType::IsBuiltOnWater(GetIndustryType(industry_id));
}

// One station serves helicopters and ships, so both questions have the same answer.
bool AIIndustry::HasHeliport(IndustryID industry_id) { return HasDock(industry_id); }
bool AIIndustry::HasDock(IndustryID industry_id) { return AIIndustryType::HasDock(GetIndustryType(industry_id)); }
TileIndex AIIndustry::GetHeliportLocation(IndustryID industry_id) { return GetDockLocation(industry_id); }

TileIndex AIIndustry::GetDockLocation(IndustryID industry_id)
{
	// This also turns away industries that aren't valid, so Get below is only called for one that
	// exists.
	if (!HasDock(industry_id)) return INVALID_TILE;
	for (TileIndex tile : Industry::Get(industry_id)->location) {
		// Not every tile of the area need be part of the station; the first one that is gives the
		// location.
		if (IsOilRigTile(tile)) return tile;
	}
	return INVALID_TILE;
}

/* ---- Their types ---- */

bool AIIndustryType::IsValidIndustryType(IndustryType industry_type) { return FindSpec(industry_type) != nullptr; }

std::optional<std::string> AIIndustryType::GetName(IndustryType industry_type)
{
	const IndustrySpec *spec = FindSpec(industry_type);
	if (spec == nullptr) return std::nullopt;
	return GetString(spec->name_text);
}

std::unique_ptr<AIList> AIIndustryType::GetProducedCargo(IndustryType industry_type)
{
	const IndustrySpec *spec = FindSpec(industry_type);
	// A type that produces nothing gives an empty list; null is kept for types that this game
	// doesn't have.
	return spec != nullptr ? MakeList(spec->produced_cargo) : nullptr;
}

std::unique_ptr<AIList> AIIndustryType::GetAcceptedCargo(IndustryType industry_type)
{
	const IndustrySpec *spec = FindSpec(industry_type);
	return spec != nullptr ? MakeList(spec->accepted_cargo) : nullptr;
}

bool AIIndustryType::IsRawIndustry(IndustryType industry_type)
{
	const IndustrySpec *spec = FindSpec(industry_type);
	return spec != nullptr && spec->IsRawIndustry();
}

bool AIIndustryType::ProductionCanIncrease(IndustryType industry_type)
{
	const bool temperate = GetClimate() == CLIMATE_TEMPERATE;
	// The flag counts only in the temperate climate: a type that has it gives false there and true
	// in the others, and a type without it gives true everywhere.
	return IsValidIndustryType(industry_type) && !(temperate && Behaves(industry_type, INDUSTRYBEH_DONT_INCR_PROD));
}

bool AIIndustryType::IsBuiltOnWater(IndustryType industry_type)
{
	return Behaves(industry_type, INDUSTRYBEH_BUILT_ONWATER);
}
bool AIIndustryType::HasHeliport(IndustryType industry_type) { return HasDock(industry_type); }
bool AIIndustryType::HasDock(IndustryType industry_type)
{
	return Behaves(industry_type, INDUSTRYBEH_AI_AIRSHIP_ROUTES);
}

Money AIIndustryType::GetConstructionCost(IndustryType industry_type)
{
	const IndustrySpec *spec = FindSpec(industry_type);
	const bool raw_allowed = _settings_game.construction.raw_industry_construction != RAW_FORBIDDEN;
	// Only RAW_FORBIDDEN takes the cost away from raw types. With RAW_BY_PROSPECTING they still
	// have one, though CanBuildIndustry refuses them.
	return spec != nullptr && (raw_allowed || !spec->IsRawIndustry()) ? spec->GetConstructionCost() : Money(-1);
}

bool AIIndustryType::CanBuildIndustry(IndustryType industry_type) { return IsOffered(industry_type, RAW_AS_OTHERS); }
bool AIIndustryType::CanProspectIndustry(IndustryType industry_type)
{
	return IsOffered(industry_type, RAW_BY_PROSPECTING);
}

bool AIIndustryType::BuildIndustry(IndustryType industry_type, TileIndex tile)
{
	// This must come before the layouts are counted, since the spec is read there without another
	// look at the type.
	if (!Require(CanBuildIndustry(industry_type) && IsValidTile(tile))) return false;
	const uint32_t seed = InteractiveRandom();
	const auto layouts = static_cast<uint32_t>(GetIndustrySpec(industry_type)->layouts.size());
	// One layout is drawn at random: of 4, one from 0 to 3. Layout and seed are both settled here
	// and travel in the command.
	const IndustryToBuild wish = {industry_type, static_cast<uint8_t>(InteractiveRandomRange(layouts)), seed};
	return DoCommand(tile, wish, CMD_BUILD_INDUSTRY);
}

bool AIIndustryType::ProspectIndustry(IndustryType industry_type)
{
	if (!Require(CanProspectIndustry(industry_type))) return false;
	// No place or layout is chosen here, so both are 0, and only the seed is drawn.
	return DoCommand(0, IndustryToBuild{industry_type, 0, InteractiveRandom()}, CMD_BUILD_INDUSTRY);
}
