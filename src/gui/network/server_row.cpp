/** Comparing servers. */
#include "gui/network/server_row.h"

#include <strings.h>

#include <array>
#include <utility>

#include "catalogue/texts/common.h"
#include "catalogue/texts/network.h"

// Tells what stands in the way of joining a listed server, and provides the orders by which the
// list can be sorted. GetState reports the first hurdle that applies, so another version hides
// missing NewGRFs, and these hide a full server. The sorters pass ties on: years fall back on the
// date, date and map size on the clients, clients and the allowed order on the name, where the
// chain ends.
StringID ServerRow::GetState() const
{
	if (!this->version_ok) return TXT_NETWORK_STATE_OTHER_VERSION;
	if (!this->joinable) return TXT_NETWORK_STATE_NEWGRF_MISSING;
	if (this->IsFull()) return TXT_NETWORK_STATE_FULL;
	return this->info.has_password ? TXT_NETWORK_STATE_PASSWORD : 0;
}

namespace {

/** By the first of some values that differs, then by another order. */
template <typename Values>
int Compare(
	const ServerRow &a, const ServerRow &b, Values get_values, int (*otherwise)(const ServerRow &, const ServerRow &))
{
	const auto order = get_values(a) <=> get_values(b);
	if (order == 0) return otherwise(a, b);
	return order < 0 ? -1 : 1;
}

int NGameNameSorter(const ServerRow &a, const ServerRow &b)
{
	return strcasecmp(a.info.server_name.c_str(), b.info.server_name.c_str());
}

int NGameClientSorter(const ServerRow &a, const ServerRow &b)
{
	return Compare(
		a, b, [](const ServerRow &s) { return std::pair(s.info.client_count, s.info.client_limit); }, NGameNameSorter);
}

int NGameMapSizeSorter(const ServerRow &a, const ServerRow &b)
{
	const auto get_size = [](const ServerRow &s) {
		// The area decides, then the width: 256 x 512 and 512 x 256 both make 131072, so the
		// narrower map comes first. That product needs more than 16 bits, hence the wider type
		// before multiplying.
		return std::pair(uint32_t{s.info.map_width} * s.info.map_height, s.info.map_width);
	};
	return Compare(a, b, get_size, NGameClientSorter);
}

int NGameDateSorter(const ServerRow &a, const ServerRow &b)
{
	return Compare(
		a, b, [](const ServerRow &s) { return s.info.game_date; }, NGameClientSorter);
}

int NGameYearsSorter(const ServerRow &a, const ServerRow &b)
{
	return Compare(
		a, b, [](const ServerRow &s) { return s.info.game_date - s.info.start_date; }, NGameDateSorter);
}

/** The easier one can join it, the further in front. */
int NGameAllowedSorter(const ServerRow &a, const ServerRow &b)
{
	const auto get_hurdles = [](const ServerRow &s) {
		// False sorts before true and earlier entries weigh more, so a server without a revision
		// comes behind one that merely asks for a password.
		return std::array{s.info.revision.empty(), !s.version_ok, !s.joinable, s.info.has_password};
	};
	return Compare(a, b, get_hurdles, NGameNameSorter);
}

constexpr SortCriterion<ServerRow> _criteria[] = {
	{TXT_NETWORK_COLUMN_NAME, NGameNameSorter},
	{TXT_NETWORK_COLUMN_CLIENTS, NGameClientSorter},
	{TXT_NETWORK_COLUMN_MAP_SIZE, NGameMapSizeSorter},
	{TXT_NETWORK_COLUMN_DATE, NGameDateSorter},
	{TXT_NETWORK_COLUMN_YEARS, NGameYearsSorter},
	{TXT_COMMON_EMPTY, NGameAllowedSorter},
};

} // namespace

std::span<const SortCriterion<ServerRow>> GetServerCriteria() { return _criteria; }
