/** Towns, industries, depots and signs: where they are, what belongs to them, and what comes from them. */
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "company/company_base.h"
#include "company/sign.h"
#include "industry/industry.h"
#include "saveload/check.h"
#include "station/depot.h"
#include "town/town.h"

// Goes through the pools of towns, industries, depots, subsidies, cargo packets and signs, and
// refuses places off the map and numbers that name no existing object. CheckLoadedPlaces leads: it
// has towns and industries checked first, then does the other pools itself. Subsidies and cargo
// packets share one test of where cargo comes from or goes to. An empty cargo slot is sound for an
// industry, but a subsidy needs a real cargo.
static bool IsSoundCargo(CargoID cargo) { return cargo < NUM_CARGO || cargo == INVALID_CARGO; }

static void CheckTowns()
{
	for (const Town *t : Town::Iterate()) {
		Require(t->centre_tile < MapSize(), "Invalid place of a town");
		Require(t->road_layout < TL_END, "Invalid layout of a town");
		const CompanyID exclusive = t->exclusive_company;
		Require(exclusive == INVALID_COMPANY || Company::IsValidID(exclusive), "Invalid rights in a town");
	}
}

static void CheckIndustries()
{
	for (const Industry *i : Industry::Iterate()) {
		const TileArea &location = i->location;
		// The tile is tested before its coordinates are used. The far edge may touch the map's
		// border: on a map 256 wide, an industry 2 wide fits at x = 254, but not at 255.
		const bool is_on_map = location.tile < MapSize() && location.w > 0 && location.h > 0 &&
							   TileX(location.tile) + location.w <= MapSizeX() &&
							   TileY(location.tile) + location.h <= MapSizeY();
		Require(is_on_map, "Invalid place of an industry");
		Require(i->town != nullptr, "An industry without a town");
		Require(i->random_colour < COLOUR_END, "Invalid colour");
		Require(IsSoundOwner(i->owner) && IsSoundOwner(i->founder), "Invalid owner");
		for (const CargoID cargo : i->produced_cargo) Require(IsSoundCargo(cargo), "Invalid cargo");
		for (const CargoID cargo : i->accepted_cargo) Require(IsSoundCargo(cargo), "Invalid cargo");
	}
}

// Headquarters fail here, so a subsidy can't name them; cargo packets let them pass before they
// ask.
static bool IsSoundSource(SourceType type, SourceID source)
{
	return type == ST_TOWN ? Town::IsValidID(source) : type == ST_INDUSTRY && Industry::IsValidID(source);
}

void CheckLoadedPlaces()
{
	CheckTowns();
	CheckIndustries();
	for (const Depot *depot : Depot::Iterate()) {
		// The tile must be on the map before it is looked at. Asking the tile for its depot must
		// lead back to this one, so two records can't both claim one tile.
		const bool is_sound =
			depot->tile < MapSize() && IsSoundDepot(depot->tile) && Depot::GetByTile(depot->tile) == depot;
		Require(is_sound, "Invalid place of a depot");
		Require(depot->town == INVALID_TOWN || Town::IsValidID(depot->town), "Invalid town of a depot");
	}
	for (const Subsidy *s : Subsidy::Iterate()) {
		// The company is looked up only once the subsidy is awarded, as until then the field names
		// none.
		const bool is_sound = s->cargo_type < NUM_CARGO && IsSoundSource(s->src_type, s->src) &&
							  IsSoundSource(s->dst_type, s->dst) && (!s->IsAwarded() || Company::IsValidID(s->awarded));
		Require(is_sound, "Invalid subsidy");
	}
	for (const CargoPacket *packet : CargoPacket::Iterate()) {
		const SourceID source = packet->source_id;
		const bool is_nowhere = source == INVALID_SOURCE || packet->source_type == ST_HEADQUARTERS;
		Require(is_nowhere || IsSoundSource(packet->source_type, source), "Invalid source of cargo");
	}
	for (const Sign *sign : Sign::Iterate()) {
		Require(sign->owner == INVALID_OWNER || IsSoundOwner(sign->owner), "Invalid owner of a sign");
		// Signs are placed in steps finer than a tile, hence the factor. The sides are made signed
		// so that a negative position compares as negative.
		const int side_x = static_cast<int>(MapSizeX()) * TILE_SIZE;
		const int side_y = static_cast<int>(MapSizeY()) * TILE_SIZE;
		Require(sign->x >= 0 && sign->x < side_x && sign->y >= 0 && sign->y < side_y, "Invalid place of a sign");
	}
}
