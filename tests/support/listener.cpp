/**
 * The game plays at its usual pace, and the mixer gives the sound of each tick. Loudness is what ears have of it, by
 * ITU-R BS.1770.
 */
#include "support/listener.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <cstdio>
#include <stdexcept>
#include <vector>

#include "company/company_func.h"
#include "gfx/base_media.h"
#include "grid/landscape.h"
#include "grid/map.h"
#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "settings/misc_settings.h"
#include "sound/mixer.h"
#include "station/station.h"
#include "support/fresh_game.h"
#include "town/town.h"
#include "vehicle/vehicle.h"
#include "viewport/viewport_type.h"
#include "window/window.h"

namespace {

constexpr unsigned RATE = 48000; ///< for which the filters' numbers stand
// A tick lasts 30 ms, which makes 1440 frames; 33 of them are 990 ms or 47520 frames, so a second
// is slightly short here.
constexpr unsigned TICKS_IN_A_SECOND = 33;
constexpr unsigned FRAMES_IN_A_TICK = RATE * 30 / 1000;
constexpr int SECONDS = 60;
constexpr int LOUDEST = 16384; ///< that the mixer gives
constexpr int VIEW_WIDTH = 640;
constexpr int VIEW_HEIGHT = 480;

/** A filter of the second order. */
class Filter {
public:
	// The factors for the input come first, then those for the output; the output's own leading
	// factor is taken as 1 and left out.
	Filter(std::array<double, 3> in, std::array<double, 2> out) : in(in), out(out) {}

	// What past samples still add is carried in two sums. The first must be renewed while the
	// second still holds its old value. The bass filter, given 1 and then 0, returns 1 and then
	// about -0.00995. Samples must come in order and from one channel.
	double operator()(double x)
	{
		const double y = in[0] * x + this->first;
		this->first = in[1] * x - out[0] * y + this->second;
		this->second = in[2] * x - out[1] * y;
		return y;
	}

private:
	std::array<double, 3> in;
	std::array<double, 2> out;
	double first = 0;
	double second = 0;
};

// Weighs sound as BS.1770 does: one filter lifts the treble, the other takes away the deepest
// bass. The factors 1, -2 and 1 add up to nothing, so a constant offset fades out.
class Ear {
public:
	double operator()(double x) { return this->bass(this->treble(x)); }

private:
	Filter treble{{1.53512485958697, -2.69169618940638, 1.19839281085285}, {-1.69065929318241, 0.73248077421585}};
	Filter bass{{1, -2, 1}, {-1.99004745483398, 0.99007225036621}};
};

// The lower bound keeps the logarithm finite: silence gives about -120.7.
double ToLufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

struct Heard {
	std::vector<double> seconds; ///< the power of each
	int peak = 0;
	int clipped = 0; ///< samples
};

// Moves the game on by 60 x 33 = 1980 ticks. The ears last through all seconds, so their filters
// start from rest only once.
Heard Listen()
{
	Heard heard;
	std::array<Ear, 2> ears;
	std::vector<int16_t> samples(2 * FRAMES_IN_A_TICK);
	for (int second = 0; second < SECONDS; second++) {
		double power = 0;
		for (unsigned tick = 0; tick < TICKS_IN_A_SECOND; tick++) {
			// The tick comes before the mixing, so that sounds it starts can be in its own
			// samples.
			StateGameLoop();
			MxMixSamples(samples.data(), FRAMES_IN_A_TICK);
			for (size_t i = 0; i < samples.size(); i++) {
				const int sample = std::abs(samples[i]);
				heard.peak = std::max(heard.peak, sample);
				heard.clipped += sample >= LOUDEST;
				// Left and right alternate in the buffer, and each has its own ear, since a filter
				// remembers its channel.
				const double x = ears[i % 2](samples[i] / 32768.0);
				power += x * x;
			}
		}
		// Divided by frames, not samples, so the two channels add up: a power of 0.1 in each gives
		// 0.2.
		heard.seconds.push_back(power / (TICKS_IN_A_SECOND * FRAMES_IN_A_TICK));
	}
	return heard;
}

/** How many vehicles are seen there. */
int CountInSight(TileIndex tile, ZoomLevel zoom = ZOOM_NORMAL)
{
	const Point middle = RemapCoords(TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE, 0);
	int count = 0;
	for (const Vehicle *v : Vehicle::Iterate()) {
		const Point at = RemapCoords(v->x_pos, v->y_pos, v->z_pos);
		// Half the view on either side: 320 at zoom 0 and 2560 at zoom 3. Only primary vehicles
		// count, so a train is one, however many wagons it has.
		if (!v->IsPrimaryVehicle() || std::abs(at.x - middle.x) >= VIEW_WIDTH << zoom >> 1) continue;
		count += std::abs(at.y - middle.y) < VIEW_HEIGHT << zoom >> 1;
	}
	return count;
}

// Starting from -1 lets a station with no vehicle in sight still win over none at all.
// INVALID_TILE means that no station has this facility; of equals, the first is kept.
TileIndex FindBusiestStation(StationFacility facility)
{
	TileIndex busiest = INVALID_TILE;
	int most = -1;
	for (const Station *st : Station::Iterate()) {
		if ((st->facilities & facility) == 0 || CountInSight(st->sign_tile) <= most) continue;
		busiest = st->sign_tile;
		most = CountInSight(busiest);
	}
	return busiest;
}

TileIndex FindLargestTown()
{
	const Town *largest = nullptr;
	for (const Town *t : Town::Iterate()) {
		if (largest == nullptr || t->population > largest->population) largest = t;
	}
	return largest == nullptr ? INVALID_TILE : largest->centre_tile;
}

// Tries clear tiles on a grid of 16 only, as each count goes through all vehicles: a map of 256 x
// 256 has 225 such points. The result may still have vehicles in sight if no place is without.
TileIndex FindQuietMeadow()
{
	constexpr unsigned STEP = 16;
	TileIndex quietest = INVALID_TILE;
	int least = INT_MAX;
	for (unsigned y = STEP; y < MapSizeY(); y += STEP) {
		for (unsigned x = STEP; x < MapSizeX(); x += STEP) {
			const TileIndex tile = TileXY(x, y);
			if (!IsTileType(tile, MP_CLEAR) || CountInSight(tile) >= least) continue;
			quietest = tile;
			least = CountInSight(tile);
		}
	}
	return quietest;
}

// Moves the main window's view, because the game plays the sounds of a place by what a viewport
// shows. The window must exist by now.
void LookAt(TileIndex tile, ZoomLevel zoom)
{
	const Point middle =
		RemapCoords(TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE, static_cast<int>(GetTileZ(tile)));
	ViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
	vp.zoom = zoom;
	vp.virtual_width = VIEW_WIDTH << zoom;
	vp.virtual_height = VIEW_HEIGHT << zoom;
	vp.virtual_left = middle.x - vp.virtual_width / 2;
	vp.virtual_top = middle.y - vp.virtual_height / 2;
}

void Load(const std::string &file)
{
	if (SaveOrLoad(file, SL_LOAD, NO_DIRECTORY) != SL_OK) throw std::runtime_error(GetSaveLoadErrorString());
	SetLocalCompany(COMPANY_FIRST);
	MxInitialize(RATE); // nothing is left of what played before
}

} // namespace

void ListenToGame(const std::string &file)
{
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	BaseSounds::FindSets();
	BaseSounds::SetSet("");
	msf.effect_vol = 127;
	// The places are chosen in this first copy of the game, so it must be loaded before the
	// searches below.
	Load(file);

	const TileIndex railway_station = FindBusiestStation(FACILITY_TRAIN);
	const struct {
		const char *name;
		TileIndex tile;
		ZoomLevel zoom = ZOOM_NORMAL;
	} places[] = {
		{"quiet meadow", FindQuietMeadow()},
		{"largest town", FindLargestTown()},
		{"railway station", railway_station},
		{"bus station", FindBusiestStation(FACILITY_BUS_STOP)},
		{"harbour", FindBusiestStation(FACILITY_DOCK)},
		{"airport", FindBusiestStation(FACILITY_AIRPORT)},
		{"farthest view", railway_station, ZOOM_OUT_8X},
	};
	std::printf("%-16s%9s%9s%9s%9s%9s%9s\n", "", "vehicles", "median", "loudest", "whole", "peak", "clipped");
	for (const auto &place : places) {
		if (place.tile == INVALID_TILE) continue;
		// Each place hears the game from the same saved moment, not from where the last one left
		// off.
		Load(file);
		LookAt(place.tile, place.zoom);
		// Counted before listening, which moves the vehicles on.
		const int vehicles = CountInSight(place.tile, place.zoom);
		Heard heard = Listen();
		double whole = 0;
		// Powers are averaged before they become LUFS; a mean of logarithms would give another
		// value.
		for (double power : heard.seconds) whole += power / SECONDS;
		// Once sorted, the last second is the loudest, and number 30 of 60 serves as the median,
		// the upper of the middle two.
		std::ranges::sort(heard.seconds);
		std::printf("%-16s%9d%9.1f%9.1f%9.1f%9d%9d\n", place.name, vehicles, ToLufs(heard.seconds[SECONDS / 2]),
			ToLufs(heard.seconds.back()), ToLufs(whole), heard.peak, heard.clipped);
	}
}
