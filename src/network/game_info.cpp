/** Writing and reading the record of a game in all its versions. */
#include "network/game_info.h"

#include "base/date_func.h"
#include "base/math_func.h"
#include "network/core/packet.h"
#include "network/game_packets.h"

/** Dates of the first versions are days since 1920. */
static void DescribeOldDate(PacketFields &fields, Date &date)
{
	uint16_t days = 0;
	fields.Numbers(days);
	// 16 bits reach as far as 65535 days, which is in the year 2099.
	date = DAYS_TILL_ORIGINAL_BASE_YEAR + days;
}

// One list of fields for all versions: the version comes first and decides which of the others
// follow. Their order is protocol.
void NetworkGameInfo::Describe(PacketFields &fields)
{
	constexpr uint8_t LANGUAGES = 36;

	fields.Numbers(this->info_version);
	// A newer version may have put anything in front, so not even the name could be found. The
	// other fields keep their values.
	if (this->info_version == 0 || this->info_version > VERSION) return;

	if (this->info_version >= 4) fields.List<uint8_t>(this->grf_list, MAX_NEWGRFS, DescribeAddOn);
	if (this->info_version >= 3) fields.Numbers(this->game_date, this->start_date);
	if (this->info_version >= 2) fields.Numbers(this->company_limit, this->company_count, this->spectator_limit);
	fields.Text(this->server_name, NETWORK_TITLE_LENGTH);
	fields.Text(this->revision, NETWORK_REVISION_LENGTH);
	fields.Numbers(this->language, this->has_password, this->client_limit, this->client_count, this->spectator_count);
	// The counterpart of the condition for version 3 above: each version has the dates once,
	// either in front or here.
	if (this->info_version <= 2) {
		DescribeOldDate(fields, this->game_date);
		DescribeOldDate(fields, this->start_date);
	}
	fields.Text(this->map_name, NETWORK_TITLE_LENGTH);
	fields.Numbers(this->map_width, this->map_height, this->landscape, this->is_dedicated);

	static const Date MAX_DATE = ConvertYMDToDate(MAX_YEAR, 11, 31);
	// The numbers may come from a stranger. Dates are brought into the range, an unknown language
	// becomes any, and an unknown landscape temperate.
	this->game_date = Clamp(this->game_date, 0, MAX_DATE);
	this->start_date = Clamp(this->start_date, 0, MAX_DATE);
	if (this->language >= LANGUAGES) this->language = 0;
	if (this->landscape >= CLIMATE_END) this->landscape = CLIMATE_TEMPERATE;
}

std::vector<GRFIdentifier> GetNewGRFsForPlayers()
{
	std::vector<GRFIdentifier> needed;
	for (const auto &config : _grfconfig) {
		// Add-ons beyond the 62nd are left out without a word.
		if (needed.size() == NetworkGameInfo::MAX_NEWGRFS) break;
		// Static ones are not told, and don't count towards the limit.
		if ((config->flags & GRF_FLAG_STATIC) == 0) needed.push_back(*config);
	}
	return needed;
}
