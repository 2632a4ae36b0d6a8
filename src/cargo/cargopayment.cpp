/** What deliveries earn, who gets the cargo, and who the money. */
#include "cargo/cargopayment.h"

#include <algorithm>

#include "base/math_func.h"
#include "cargo/cargopacket.h"
#include "cargo/cargotype.h"
#include "cargo/floating_texts.h"
#include "cargo/subsidy.h"
#include "catalogue/sounds.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/infrastructure.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/station.h"
#include "town/town.h"
#include "vehicle/vehicle.h"

// Works out what a vehicle earns while it unloads, and books it at the end. CargoList::MoveTo
// calls PayTransfer for cargo that waits for another leg and PayFinalDelivery for cargo that has
// arrived, both for the cargo type in ct. They add to two sums: route_profit is real money for the
// company, visual_profit is the vehicle's own part after credits between legs. No money moves
// until the destructor books both, so a payment has to be destroyed before the company is paid.
CargoPaymentPool _cargo_payment_pool("CargoPayment");

std::vector<Industry *> _cargo_delivery_destinations;

/** What the cargo's add-on makes of it. */
static std::optional<uint16_t> AskAddonForIncome(
	const CargoSpec *cs, unsigned num_pieces, unsigned dist, uint8_t transit_days)
{
	// The caps keep a large value out of its neighbour's bits. 20 tiles, 100 pieces and 5 days
	// give 0x05640014.
	const uint32_t journey = std::min(dist, 0xFFFFu) | std::min(num_pieces, 0xFFu) << 16 | transit_days << 24;
	return GetCargoCallback(CBID_CARGO_PROFIT_CALC, 0, journey, cs);
}

/** Which part of the full pay is left after a journey, in 255ths. */
static int GetTimeFactor(const CargoSpec *cs, uint8_t transit_days)
{
	constexpr int FULL = 255;
	constexpr int LEAST = 31;
	// The second threshold counts from the first: with 10 and 20, a journey of 40 is 30 late and
	// 10 very late, which leaves 255 - 30 - 10 = 215.
	const int late = std::max(transit_days - cs->transit_days[0], 0);
	const int very_late = std::max(late - cs->transit_days[1], 0);
	return std::max(FULL - late - very_late, LEAST);
}

Money GetTransportedGoodsIncome(unsigned num_pieces, unsigned dist, uint8_t transit_days, CargoID cargo)
{
	const CargoSpec *cs = CargoSpec::Get(cargo);
	if (!cs->IsValid()) return 0;

	if (const std::optional<uint16_t> answer = AskAddonForIncome(cs, num_pieces, dist, transit_days)) {
		// Fifteen bits with a sign: 0x7FFF is 16383 - 16384 = -1. The distance is not multiplied
		// in below, as the add-on was told it; 8192 pays current_payment once for each piece.
		const int factor = GB(*answer, 0, 14) - (HasBit(*answer, 14) ? 1 << 14 : 0);
		return cs->current_payment * num_pieces * factor / (1 << 13);
	}
	// The shift comes last, to keep precision: a payment of 4096, 100 pieces, 20 tiles and a
	// factor of 255 make 996.
	return cs->current_payment * num_pieces * dist * GetTimeFactor(cs, transit_days) >> 21;
}

CargoPayment::CargoPayment(Vehicle *front) : front(front), current_station(front->last_station) {}

Money CargoPayment::PayTransfer(const CargoPacket *packet, unsigned count)
{
	const unsigned dist = DistanceManhattan(packet->loaded_at_tile, Station::Get(this->current_station)->sign_tile);
	const Money income = GetTransportedGoodsIncome(count, dist, packet->days_in_transit, this->ct);
	const Money share = income * _settings_game.economy.feeder_payment_share / 100;
	this->visual_profit += share;
	return share;
}

/** The place among an industry's inputs where it wants the cargo now; INDUSTRY_NUM_INPUTS when it does not. */
static size_t GetInputFor(Industry *ind, CargoID cargo)
{
	const size_t input = std::ranges::find(ind->accepted_cargo, cargo) - ind->accepted_cargo.begin();
	const IndustrySpec *spec = GetIndustrySpec(ind->type);
	if (input == INDUSTRY_NUM_INPUTS || !spec->addon.Answers(CBID_INDUSTRY_REFUSE_CARGO)) return input;

	const uint8_t grf_cargo = GetReverseCargoTranslation(cargo, spec->addon.file);
	const std::optional<uint16_t> answer =
		GetIndustryCallback(CBID_INDUSTRY_REFUSE_CARGO, 0, grf_cargo, ind, ind->type, ind->location.tile);
	// Only an answer of 0 refuses. No answer compares unequal to 0, so the cargo is taken.
	return answer == 0 ? INDUSTRY_NUM_INPUTS : input;
}

/** Shares units out to the industries around, but not to the one that they come from; returns how many were taken. */
static unsigned DeliverGoodsToIndustries(const Station *st, CargoID cargo, unsigned count, SourceID source)
{
	unsigned left = count;
	for (Industry *ind : st->industries_near) {
		if (left == 0) break;
		if (ind->index == source) continue;
		const size_t input = GetInputFor(ind, cargo);
		if (input == INDUSTRY_NUM_INPUTS) continue;

		if (std::ranges::find(_cargo_delivery_destinations, ind) == _cargo_delivery_destinations.end()) {
			_cargo_delivery_destinations.push_back(ind);
		}
		// An input holds up to 65535 units: with 65500 waiting and 100 left, 35 go in and 65
		// remain for the next industry.
		const unsigned amount = std::min(left, 0xFFFFu - ind->incoming_waiting[input]);
		ind->incoming_waiting[input] += amount;
		left -= amount;
	}
	return count - left;
}

/** Towns in deserts and on snow count what they need. */
static void FeedTown(Town *t, TownEffect effect, unsigned amount)
{
	if (effect == TE_FOOD) t->food_received = ClampToU16(int64_t{t->food_received} + amount);
	if (effect == TE_WATER) t->water_received = ClampToU16(int64_t{t->water_received} + amount);
}

static Money AddSubsidy(Money profit)
{
	const uint8_t multiplier = _settings_game.difficulty.subsidy_multiplier;
	// A profit of 1000 becomes 1500 at multiplier 0, 2000 at 1 and 3000 at 2.
	return multiplier == 0 ? profit + (profit >> 1) : profit * (multiplier + 1);
}

void CargoPayment::PayFinalDelivery(const CargoPacket *packet, unsigned count)
{
	Company *company = Company::Get(this->front->owner);
	const Station *st = Station::Get(this->current_station);

	// Industries, towns and companies are numbered separately; cargo from town 5 must not pass
	// over industry 5.
	const SourceID own_industry = packet->source_type == ST_INDUSTRY ? packet->source_id : INVALID_SOURCE;
	unsigned accepted = DeliverGoodsToIndustries(st, this->ct, count, own_industry);
	// The industries have had their part by now; where the station takes this cargo anyway, all
	// units are paid.
	if (HasBit(st->always_accepted, this->ct)) accepted = count;

	company->cur_quarter.delivered_cargo += accepted;
	if (accepted > 0) SetBit(company->cargo_types, this->ct);
	FeedTown(st->town, CargoSpec::Get(this->ct)->town_effect, accepted);

	const unsigned dist = DistanceManhattan(packet->source_tile, st->sign_tile);
	Money profit = GetTransportedGoodsIncome(accepted, dist, packet->days_in_transit, this->ct);
	if (CheckSubsidised(this->ct, company->index, packet->source_type, packet->source_id, st)) {
		profit = AddSubsidy(profit);
	}
	this->route_profit += profit;
	// A delivery worth 1000 with 300 credited earlier brings the company 1000 and this vehicle
	// 700. The vehicle's part can be negative.
	this->visual_profit += profit - packet->feeder_share;
}

/** The player sees and hears what a vehicle has earned. */
static void ShowProfit(const Vehicle *front, Money route_profit, Money visual_profit)
{
	const int z = front->z_pos + EARNINGS_ABOVE_VEHICLE;
	if (route_profit == 0) {
		ShowFeederIncomeAnimation(front->x_pos, front->y_pos, z, visual_profit);
		return;
	}
	if (front->owner == _local_company && !PlayVehicleSound(front, VSE_LOAD_UNLOAD)) {
		SndPlayVehicleFx(SND_CASH, front);
	}
	if (visual_profit != 0) ShowCostOrIncomeAnimation(front->x_pos, front->y_pos, z, -visual_profit);
}

CargoPayment::~CargoPayment()
{
	// While the whole pool is being emptied, nothing is booked and front is not touched.
	if (CleaningPool()) return;
	this->front->cargo_payment = nullptr;
	if (this->visual_profit == 0 && this->route_profit == 0) return;

	// SubtractMoneyFromCompany is not told whose money it is, so this object has to live until
	// after that call.
	const ActAs owner(this->front->owner);
	SubtractMoneyFromCompany(CommandCost(this->front->GetExpenseType(true), -this->route_profit));
	this->front->profit_this_year += this->visual_profit * 256;
	ShowProfit(this->front, this->route_profit, this->visual_profit);
}
