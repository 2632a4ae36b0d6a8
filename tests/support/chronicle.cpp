/*
 * Plays a game tick by tick and prints a table with one row for each new year. TellYears notes at
 * the start of each month where the running vehicles are; at the new year TellYear compares those
 * places with the present ones to count vehicles that stand still.
 */
#include "support/chronicle.h"

#include <cstdio>
#include <map>
#include <utility>

#include <malloc.h>

#include "base/date_func.h"
#include "industry/industry.h"
#include "town/town.h"
#include "vehicle/train/train.h"
#include "window/window_system.h"

namespace {

/** What the program has allocated and not given back. The system has given it more. */
size_t GetHeapInUse()
{
	const struct mallinfo2 heap = mallinfo2();
	// glibc counts large blocks that it maps one by one in hblkhd, apart from those in uordblks.
	return heap.uordblks + heap.hblkhd;
}

using Place = std::pair<int, int>;

std::map<VehicleID, Place> GetPlaces()
{
	std::map<VehicleID, Place> places;
	for (const Vehicle *v : Vehicle::Iterate()) {
		// Vehicles stopped in a depot stand there on purpose, so they appear in no column of the
		// table.
		if (v->IsPrimaryVehicle() && !v->IsStoppedInDepot()) places[v->index] = {v->x_pos, v->y_pos};
	}
	return places;
}

void TellYear(const std::map<VehicleID, Place> &month_ago)
{
	constexpr int MIB = 1 << 20;
	constexpr int THOUSAND = 1000;
	std::map<VehicleType, int> vehicles;
	std::map<VehicleType, Money> profits;
	int losing = 0;
	int lost = 0;
	int standing = 0;
	for (const auto &[id, place] : GetPlaces()) {
		const Vehicle *v = Vehicle::Get(id);
		vehicles[v->type]++;
		profits[v->type] += v->GetDisplayProfitLastYear();
		losing += v->profit_last_year < 0;
		lost += v->type == VEH_TRAIN && (Train::From(v)->rail_flags & TF_LOST) != 0;
		const auto before = month_ago.find(id);
		// A vehicle that has no place from a month ago, such as a new one, doesn't count as
		// standing.
		standing += before != month_ago.end() && before->second == place;
	}
	unsigned people = 0;
	for (const Town *t : Town::Iterate()) people += t->population;
	std::printf("%4d %8.2f", _cur_year, static_cast<double>(GetHeapInUse()) / MIB);
	for (VehicleType type : {VEH_TRAIN, VEH_ROAD, VEH_SHIP, VEH_AIRCRAFT})
		std::printf(" %4d %7lld", vehicles[type], static_cast<long long>(profits[type] / THOUSAND));
	std::printf(" %6d %4d %8d %7u %10zu\n", losing, lost, standing, people, Industry::GetNumItems());
	std::fflush(stdout);
}

} // namespace

void TellYears(const std::function<void()> &play_tick, int years)
{
	std::puts("year heap/MiB rail  profit road  profit ship  profit  air  profit"
			  " losing lost standing  people industries");
	std::map<VehicleID, Place> month_ago;
	// Begun in 1950 for 10 years, this ends with the tick that opens 1960, whose row is still
	// written.
	for (const Year end = _cur_year + years; _cur_year < end;) {
		play_tick();
		if (_date_fract != 0) continue;
		const YearMonthDay today = ConvertDateToYMD(_date);
		if (today.day != 1) continue;
		FreeClosedWindows(); // old news; nobody draws here
		// Months count from 0, so this is January. The row must come before the places are
		// replaced, or every vehicle would seem to stand still.
		if (today.month == 0) TellYear(month_ago);
		month_ago = GetPlaces();
	}
}
