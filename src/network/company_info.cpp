/**
 * Companies as their server sees them: what it tells of them to those who look for one to play, and which of them it
 * closes because nobody does.
 */
#include <array>

#include "base/date_func.h"
#include "base/log.h"
#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "gui/console/console_func.h"
#include "gui/worldgen/genworld_gui.h"
#include "network/administration.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_count.h"
#include "worldgen/genworld.h"

/* What it tells. */

/** The place of a vehicle among the five kinds that are counted; that of nothing else. */
static size_t GetKind(const Vehicle *v)
{
	enum : size_t { TRAIN, LORRY, BUS, AIRCRAFT, SHIP };
	switch (v->type) {
		case VEH_TRAIN: return TRAIN;
		case VEH_ROAD: return RoadVehicle::From(v)->IsBus() ? BUS : LORRY;
		case VEH_AIRCRAFT: return AIRCRAFT;
		// Whatever isn't named above counts as a ship, so the caller has to sort out all that is
		// no vehicle of a company first.
		default: return SHIP;
	}
}

std::array<NetworkCompanyStats, MAX_COMPANIES> NetworkPopulateCompanyStats()
{
	std::array<NetworkCompanyStats, MAX_COMPANIES> stats;
	for (const Vehicle *v : Vehicle::Iterate()) {
		// The owner is checked before he serves as an index into `stats`.
		if (v->type < VEH_COMPANY_END && v->IsPrimaryVehicle() && Company::IsValidID(v->owner))
			stats[v->owner].num_vehicle[GetKind(v)]++;
	}

	constexpr std::array FACILITIES = {
		FACILITY_TRAIN, FACILITY_TRUCK_STOP, FACILITY_BUS_STOP, FACILITY_AIRPORT, FACILITY_DOCK};
	for (const Station *st : Station::Iterate()) {
		if (!Company::IsValidID(st->owner)) continue;
		// The place in `FACILITIES` is the place in `num_station`, in the same order as the kinds
		// of vehicles. A station counts once for each facility it has: one with trains and buses
		// adds to places 0 and 2.
		for (size_t i = 0; i < FACILITIES.size(); i++) {
			stats[st->owner].num_station[i] += (st->facilities & FACILITIES[i]) != 0;
		}
	}
	return stats;
}

NetworkCompanyInfo GetNetworkCompanyInfo(const Company *c, const NetworkCompanyStats &stats)
{
	NetworkCompanyInfo info{.company = static_cast<CompanyID>(c->index),
		.name = GetString(TXT_COMMON_NAME_OF_COMPANY, {c->index}),
		.inaugurated_year = c->founding_year,
		.company_value = c->history[0].company_value,
		.money = c->money,
		.performance = static_cast<uint16_t>(c->history[0].performance),
		.use_password = !_network_company_states[c->index].password.empty(),
		.stats = stats};
	// This has to follow the copy of `stats`, because the counting of vehicles and stations
	// doesn't fill it in.
	info.stats.ai = c->is_ai;

	const bool was_founded_last_year = c->founding_year == _cur_year - 1;
	Money expenses = 0;
	for (const Money &sum : c->expenses_by_year[was_founded_last_year ? 2 : 1]) expenses += sum;
	// The sums are kept as costs, so earnings are negative there: entries of 200 and -500 add up
	// to -300, which is an income of 300.
	info.income = -expenses;
	return info;
}

NetworkRecvStatus NetworkClientSocket::Receive(const ClientCompanyInfo &)
{
	std::array<std::string, MAX_COMPANIES> players;
	for (const NetworkClientInfo *client : NetworkClientInfo::Iterate()) {
		if (!Company::IsValidID(client->client_playas)) continue;
		std::string &names = players[client->client_playas];
		names += (names.empty() ? "" : ", ") + client->client_name;
	}

	const auto stats = NetworkPopulateCompanyStats();
	for (const Company *c : Company::Iterate()) {
		const std::string &names = players[c->index];
		this->Send_Packet(
			ServerCompanyInfo{GetNetworkCompanyInfo(c, stats[c->index]), names.empty() ? "<none>" : names});
	}
	// A packet without a company ends the list, so whoever asks gets an answer even when there are
	// no companies.
	this->Send_Packet(ServerCompanyInfo{});
	return NRS_OKAY;
}

/* What it closes. */

static bool HasVehicles(CompanyID company)
{
	unsigned counts[VEH_COMPANY_END];
	CountCompanyVehicles(company, counts);
	for (const unsigned count : counts) {
		if (count != 0) return true;
	}
	return false;
}

/** Closes a company that nobody has played for too long, or opens it to all. */
static void CleanUp(CompanyID company)
{
	const NetworkSettings &settings = _settings_client.network;
	CompanyNetworkState &state = _network_company_states[company];
	// A single player who is there at the monthly look starts the count anew, so only months in a
	// row add up.
	if (NetworkCompanyHasClients(company)) {
		state.months_empty = 0;
		return;
	}
	state.months_empty++;
	// A limit of 0 turns a rule off. The limit itself is still allowed: with 3, nothing happens at
	// counts 1 to 3, and the rule takes hold at 4.
	const auto is_over = [&](uint8_t months) { return months != 0 && state.months_empty > months; };
	const auto close = [company](const char *reason) {
		const ActAs same_as_before(_current_company); // the command leaves somebody else behind
		DoCommandP(0, CompanyControl{CCM_DELETE, company}, CMD_COMPANY_CTRL);
		IConsolePrintF(CC_DEFAULT, "Auto-cleaned company #%d with no %s", company + 1, reason);
	};

	// It returns at once, so that a company just closed isn't closed again by the rule about
	// vehicles.
	if (state.password.empty() && is_over(settings.autoclean_unprotected)) return close("password");
	if (!state.password.empty() && is_over(settings.autoclean_protected)) {
		// This clears the count of empty months along with the password. The company, now open,
		// gets the whole time of `autoclean_unprotected` before it is closed, and the rule below
		// can't take hold in the same month, as `is_over` reads the new count.
		state = {};
		IConsolePrintF(CC_DEFAULT, "Auto-removed protection from company #%d", company + 1);
		NetworkServerUpdateCompanyPassworded(company, false);
	}
	// This rule holds with or without a password. The vehicles are counted last, only when the
	// time is over.
	if (is_over(settings.autoclean_novehicles) && !HasVehicles(company)) close("vehicles");
}

void NetworkServerMonthlyLoop()
{
	if (!_settings_client.network.autoclean_companies) return;
	for (const Company *c : Company::Iterate()) {
		// No client plays for an AI, so its company would look abandoned.
		if (!c->is_ai) CleanUp(static_cast<CompanyID>(c->index));
	}
}

void NetworkServerYearlyLoop()
{
	const Year end = _settings_client.network.restart_game_year;
	// A year of 0 means that the game never restarts by itself. Otherwise it does so as soon as
	// the year is reached, or if it has already passed.
	if (end == 0 || _cur_year < end) return;
	DEBUG(net, 0, "Auto-restarting map. Year %d reached", _cur_year);
	StartNewGameWithoutGUI(GENERATE_NEW_SEED);
}
