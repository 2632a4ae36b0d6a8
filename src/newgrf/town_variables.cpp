/** What add-ons can find out about a town, by the thing that stands in it. */
#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "newgrf/houses.h"
#include "settings/game_settings.h"
#include "town/town.h"

/** Numbers that take two variables, of which the first is given; the second one shows their upper byte. */
static std::optional<uint32_t> GetLongNumber(unsigned variable, const Town *t)
{
	constexpr unsigned ZONES = 0x94, RATINGS = 0x9E, COMPANIES = 8;
	if (variable >= ZONES && variable < ZONES + 2 * NUM_HOUSE_ZONES) {
		// Each zone has two variables: 0x94 and 0x95 belong to zone 0, 0x96 and 0x97 to zone 1.
		// Values too large for 16 bits are limited, not wrapped.
		return ClampToU16(t->zone_radius_sq[(variable - ZONES) / 2]);
	}
	// The same pairing by company, from 0x9E to 0xAD: 0xA2 is company 2.
	if (variable >= RATINGS && variable < RATINGS + 2 * COMPANIES) return t->ratings[(variable - RATINGS) / 2];

	switch (variable) {
		case 0x80: return t->centre_tile;
		case 0x82: return ClampToU16(t->population);
		case 0x92: return t->flags;
		case 0xBA: return ClampToU16(t->pass_produced);
		case 0xBC: return ClampToU16(t->mail_produced);
		case 0xBE: return ClampToU16(t->pass_moved);
		case 0xC0: return ClampToU16(t->mail_moved);
		case 0xC2: return ClampToU16(t->pass_produced_last_month);
		case 0xC4: return ClampToU16(t->mail_produced_last_month);
		case 0xC6: return ClampToU16(t->pass_moved_last_month);
		case 0xC8: return ClampToU16(t->mail_moved_last_month);
		case 0xCC: return t->food_received;
		case 0xCE: return t->water_received;
		case 0xD0: return t->food_received_last_month;
		case 0xD2: return t->water_received_last_month;
		default: return {};
	}
}

std::optional<uint32_t> TownGetVariable(uint8_t variable, uint8_t, const Town *t)
{
	constexpr uint32_t NO_CITIES = 2;
	// These must be found first. Odd ones among them, such as 0xB9 and 0xCB, are values of their
	// own and would otherwise pass for the upper byte of the number before them.
	switch (variable) {
		// Without larger towns in the settings the answer is 2 for every town; otherwise it tells
		// whether this one is a city.
		case 0x40: return _settings_game.economy.larger_towns == 0 ? NO_CITIES : t->is_city;
		case 0x41: return t->index;
		case 0x8A: return t->growth_countdown;
		case 0xAE: return t->rated_companies;
		case 0xB2: return t->statue_companies;
		case 0xB6: return ClampToU16(t->house_count);
		case 0xB9: return t->growth_interval;
		case 0xCA: return t->pass_moved_share;
		case 0xCB: return t->mail_moved_share;
		case 0xD4: return t->road_works_months;
		case 0xD5: return t->funding_months;
		default: break;
	}
	const bool is_upper_byte = variable % 2 == 1;
	// An odd variable asks for the even one below it: for a population of 0x1234, 0x82 gives all
	// of it and 0x83 gives 0x12.
	const std::optional<uint32_t> number = GetLongNumber(variable - is_upper_byte, t);
	// An unknown variable leaves a line in the log and returns nothing, not 0.
	if (!number.has_value()) DEBUG(grf, 1, "Unhandled town property 0x%X", variable);
	return number.has_value() && is_upper_byte ? GB(*number, 8, 8) : number;
}
