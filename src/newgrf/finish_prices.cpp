/**
 * What add-ons make of the base prices, after all are loaded.
 *
 * A file that brings vehicles of a kind sets their prices for itself alone; other prices it sets for the whole game.
 * Invariant: files whose engines another one takes over have the same prices as that one.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "company/economy.h"
#include "newgrf/file_numbers.h"
#include "newgrf/loader.h"

namespace {

constexpr uint32_t VEHICLE_FEATURES = 0x0F; ///< those that can have prices of their own

/** The file whose engines the given one takes over, by its place in the order of loading; -1 for none. */
int FindOverridden(const GRFFile &file)
{
	const auto other = _grf_id_overrides.find(file.grfid);
	if (other == _grf_id_overrides.end() || other->second == 0) return -1;
	const auto found = std::ranges::find(_grf_files, other->second, [](const auto &f) { return f->grfid; });
	return found != _grf_files.end() ? static_cast<int>(found - _grf_files.begin()) : -1;
}

/** Hands on the multipliers that are due, for all kinds of vehicles that either file brings. */
void ShareMultipliers(GRFFile &from, GRFFile &to, bool (*is_due)(int8_t ours, int8_t theirs))
{
	const uint32_t features = (from.used_features | to.used_features) & VEHICLE_FEATURES;
	from.used_features |= features;
	to.used_features |= features;
	for (int price = 0; price < BPR_END; price++) {
		const int8_t ours = from.price_base_multipliers[price];
		int8_t &theirs = to.price_base_multipliers[price];
		if (!HasBit(features, _price_base_specs[price].grf_feature) || ours == theirs || !is_due(ours, theirs))
			continue;
		theirs = ours;
		DEBUG(grf, 3, "Price base multiplier %d from '%s' propagated to '%s'", price, from.filename.c_str(),
			to.filename.c_str());
	}
}

bool IsSet(int8_t multiplier) { return multiplier != INVALID_PRICE_MODIFIER; }

/** Prices that came later into the predecessor's list follow older ones, unless a file sets them. */
void FillWithFallbacks(GRFFile &file)
{
	for (int price = 0; price < BPR_END; price++) {
		const Price fallback = _price_base_specs[price].fallback_price;
		int8_t &multiplier = file.price_base_multipliers[price];
		if (!IsSet(multiplier) && fallback != INVALID_PRICE) multiplier = file.price_base_multipliers[fallback];
	}
}

void ApplyMultipliers(GRFFile &file)
{
	const uint32_t features = file.used_features & VEHICLE_FEATURES;
	for (int price = 0; price < BPR_END; price++) {
		int8_t &multiplier = file.price_base_multipliers[price];
		const bool is_local = HasBit(features, _price_base_specs[price].grf_feature);
		if (IsSet(multiplier)) {
			DEBUG(grf, 3, "'%s' sets %s price base multiplier %d", file.filename.c_str(), is_local ? "local" : "global",
				price);
			if (is_local) continue;
			SetPriceBaseMultiplier(static_cast<Price>(price), multiplier);
		}
		multiplier = 0;
	}
}

} // namespace

void FinalisePriceBaseMultipliers()
{
	const int num_files = static_cast<int>(_grf_files.size());
	std::vector<int> overridden;
	for (const std::unique_ptr<GRFFile> &file : _grf_files) overridden.push_back(FindOverridden(*file));

	for (int i = 0; i < num_files; i++) {
		if (overridden[i] < 0 || overridden[i] >= i) continue;
		ShareMultipliers(*_grf_files[i], *_grf_files[overridden[i]], [](int8_t ours, int8_t) { return IsSet(ours); });
	}
	for (int i = num_files - 1; i >= 0; i--) {
		if (overridden[i] <= i) continue;
		ShareMultipliers(
			*_grf_files[i], *_grf_files[overridden[i]], [](int8_t, int8_t theirs) { return !IsSet(theirs); });
	}
	for (int i = 0; i < num_files; i++) {
		if (overridden[i] < 0) continue;
		ShareMultipliers(*_grf_files[overridden[i]], *_grf_files[i], [](int8_t, int8_t) { return true; });
	}

	for (const std::unique_ptr<GRFFile> &file : _grf_files) {
		FillWithFallbacks(*file);
		ApplyMultipliers(*file);
	}
}
