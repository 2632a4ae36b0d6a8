/*
 * Computes sound effects from tones and noise instead of loading recordings. Small recipes such as
 * Horn, Engine or Rattle each build one kind of sound by filtering, shaping and mixing;
 * MakeEffects combines them into a table by sound number. With lays a part over a sound, and Then
 * does so after bringing both to one level. The seeds are fixed numbers, so scattered pieces fall
 * at the same moments on every run.
 */
#include "effects.h"

#include <array>

#include "catalogue/sounds.h"

using namespace synth;

namespace {

// Overtones of struck things, as parts of the lowest.
constexpr std::array BELL = {1.0, 2.0, 2.4, 3.0, 4.5, 5.3};
// Apart from the lowest, none of these is a whole multiple, which sets the sound apart from a
// string or a pipe: for a pitch of 1250 they stand at 3450, 6750 and 11125.
constexpr std::array BAR = {1.0, 2.76, 5.4, 8.9};
constexpr std::array WOOD = {1.0, 2.3, 3.9};
constexpr std::array SCRAP = {1.0, 1.47, 2.09, 2.56, 3.43, 4.79, 6.1};
constexpr std::array MUSIC_BOX = {1.0, 3.0, 6.2};

// Takes its first sound by value: Mix changes that copy in place, so the caller's sound stays as
// it was and calls can be nested in one expression.
Sound With(Sound sound, const Sound &part, double at = 0, double gain = 1)
{
	Mix(sound, part, at, gain);
	return sound;
}

// A falling tone under a shorter burst of dull noise: for a pitch of 70 the tone slides from 126
// over 70 to 56, and the noise is filtered at 420. `noise` is a gain and may be more than 1, for a
// blow that is mostly clatter.
Sound Thud(double seconds, double pitch, double noise = 0.5)
{
	Sound thud = Decay(Tone(Wave::SINE, seconds, {pitch * 1.8, pitch, pitch * 0.8}), seconds);
	Mix(thud, Decay(LowPass(Noise(seconds * 0.6, 3), pitch * 6), seconds * 0.5), 0, noise);
	return Soften(thud, 0.002);
}

/** A gust of noise around one pitch. */
Sound Gust(double seconds, const Glide &pitch, double width, const Glide &loudness, uint32_t seed = 1)
{
	return Soften(Shape(Resonate(Noise(seconds, seed), pitch, width), loudness), 0.01, 0.05);
}

Sound Puff(double seconds, double pitch)
{
	return Decay(Gust(seconds, {pitch, pitch * 0.6}, 1.2, {1, 0.7, 0.2}, 5), seconds);
}

/** Several pipes blown together, with a little breath. */
Sound Horn(double seconds, std::initializer_list<double> pitches, Wave wave = Wave::SAW, double brightness = 1800)
{
	Sound horn;
	// Each pipe is blown up to its pitch and sags at the end: 392 begins near 380 and closes near
	// 384.
	for (double pitch : pitches) Mix(horn, Tone(wave, seconds, {pitch * 0.97, pitch, pitch, pitch, pitch * 0.98}));
	Mix(horn, Noise(seconds, 7), 0, 0.05);
	// The filter opens and closes with the blowing: a brightness of 1800 goes from 1080 up to 1800
	// and back to 1260.
	return Soften(
		Shape(LowPass(horn, {brightness * 0.6, brightness, brightness, brightness * 0.7}), {0.8, 1, 0.9, 0.7}), 0.03,
		0.12);
}

Sound SteamWhistle(double seconds)
{
	Sound whistle = Horn(seconds, {587, 740, 880}, Wave::TRIANGLE, 3500);
	Mix(whistle, Gust(seconds, 2400, 2, {0.4, 1, 0.3}), 0, 0.25);
	return whistle;
}

/** A piston engine: a pulse for each stroke, through an exhaust pipe. */
Sound Engine(double seconds, const Glide &strokes, double pipe, const Glide &loudness)
{
	Sound engine = Tone(Wave::PULSE, seconds, strokes);
	// The same glide drives the pulses and the beating of the noise, so the exhaust keeps time
	// with the strokes when the engine changes speed.
	Mix(engine, Tremolo(LowPass(Noise(seconds, 9), 900), strokes, 0.9), 0, 0.35);
	Sound low = LowPass(engine, pipe);
	// Both resonances start from `engine`, not from `low`, which has lost much of what lies above
	// `pipe`. For a pipe of 210 they lie at 336 and 840.
	Mix(low, Resonate(engine, pipe * 1.6, 3), 0, 0.5);
	Mix(low, Resonate(engine, pipe * 4, 2), 0, 2); // what small loudspeakers can play
	// Distorted before the loudness is applied: the other way round, a quiet engine would also be
	// less rough.
	return Soften(Shape(Distort(low, 2), loudness), 0.02, 0.15);
}

Sound Starter(double seconds)
{
	return Soften(Tremolo(Resonate(Tone(Wave::SAW, seconds, {90, 110, 100}), 700, 2), 11, 0.8));
}

// `seed` picks the noise, so that splashes in different effects need not be alike. The pitch dips
// and comes back: 900 runs 1800, 900, 1170.
Sound Splash(double seconds, double pitch, uint32_t seed)
{
	return Decay(Gust(seconds, {pitch * 2, pitch, pitch * 1.3}, 1, {1, 0.6, 0.3}, seed), seconds);
}

/** A drop or bubble: a short tone that slides. */
Sound Drop(double seconds, double from, double to)
{
	return Soften(Decay(Tone(Wave::SINE, seconds, {from, to}), seconds), 0.004);
}

Sound Spring(double seconds, double pitch)
{
	return Decay(
		Tremolo(Tone(Wave::TRIANGLE, seconds, {pitch, pitch * 1.6, pitch * 0.9, pitch * 1.3}), {30, 12}, 0.8), seconds);
}

// Each note sounds for 1.8 times `length`, so it rings into the next. A pitch of 0 is a rest:
// nothing is mixed in, but the time moves on. Three notes of 0.13 begin at 0, 0.13 and 0.26, and
// the last ends at about 0.49.
Sound Notes(Wave wave, double length, std::initializer_list<double> pitches, double brightness = 3000)
{
	Sound notes;
	double at = 0;
	for (double pitch : pitches) {
		const double seconds = length * 1.8;
		if (pitch > 0) Mix(notes, Soften(Decay(LowPass(Tone(wave, seconds, pitch), brightness), seconds * 1.4)), at);
		at += length;
	}
	return notes;
}

/** Chattering of small parts, each blow a little different. */
Sound Rattle(double seconds, double speed, double pitch, std::span<const double> partials)
{
	Sound rattle;
	// Parts of a blow are dropped: 1.2 seconds at a speed of 17 give 20 blows, not 20.4.
	const int blows = static_cast<int>(seconds * speed);
	for (int k = 0; k < blows; k++) {
		const double strength = k % 2 == 0 ? 1 : 0.6;
		// k * 7 % 5 runs 0, 2, 4, 1, 3 and starts again, so neighbours differ in pitch without a
		// random number: the factors are 1, 1.14, 1.28, 1.07 and 1.21. Together with the two
		// strengths the pattern repeats after ten blows.
		Mix(rattle, Strike(0.12, pitch * (1 + 0.07 * (k * 7 % 5)), partials), k / speed, strength);
	}
	return Soften(rattle);
}

// Bright noise grows dull as its filter closes from 7000 to 500, over a deep tone that falls. The
// mix is distorted as a whole, which binds both into one blast.
Sound Explosion(double seconds)
{
	Sound blast = Decay(LowPass(Noise(seconds, 11), {7000, 3000, 1200, 500}), seconds);
	Mix(blast, Decay(Tone(Wave::SINE, seconds, {110, 45, 30}), seconds * 0.6), 0, 0.7);
	return Soften(Distort(blast, 3), 0.002, 0.1);
}

/** Pieces of something that broke, the last ones softer; each rings for `length`. */
Sound Debris(double seconds, double pitch, double length, std::span<const double> partials)
{
	Sound debris;
	uint32_t state = 17;
	for (double at = 0; at < seconds;) {
		// A simple generator that relies on 32-bit numbers wrapping around. The upper 16 bits are
		// used, because the lowest ones of such a sequence repeat soon; they give a chance from 0
		// to just below 1.
		state = state * 1664525 + 1013904223;
		const double chance = (state >> 16) / 65536.0;
		Mix(debris, Strike(length, pitch * (0.6 + chance), partials), at, (1 - at / seconds) * (0.3 + chance));
		// The fixed 0.02 keeps the pieces apart and the loop moving: the gaps lie between 0.02 and
		// 0.11 seconds.
		at += 0.02 + 0.09 * chance;
	}
	return debris;
}

/** Many short noises, each at its own moment: claps, sparks. */
Sound Patter(double seconds, double gap, double length, double pitch, const Glide &loudness)
{
	// The silence fixes the length of the result. The loop stops `length` before its end, so the
	// last noise still fits; if `seconds` is no longer than `length`, nothing is added.
	Sound patter = Silence(seconds);
	uint32_t state = 29;
	for (double at = 0; at < seconds - length;) {
		state = state * 1664525 + 1013904223;
		const double chance = (state >> 16) / 65536.0;
		const Sound one = Decay(Resonate(Noise(length, state), pitch * (0.7 + 0.6 * chance), 1.5), length);
		Mix(patter, one, at, loudness.At(at / seconds) * (0.3 + chance));
		// On average the step is `gap`: for 0.012 it lies between 0 and 0.024.
		at += gap * 2 * chance;
	}
	return patter;
}

/** Stones that roll and hit each other. */
Sound Gravel(double seconds, double pitch, const Glide &loudness)
{
	// Each noise lasts 0.02 seconds, but the next follows after 0.012 on average, so they run
	// together into one rumble.
	return Distort(Patter(seconds, 0.012, 0.02, pitch, loudness), 2);
}

/** Rubber that slips: a shriek that falls, with some breath. */
Sound Squeal(double seconds)
{
	Sound squeal = Resonate(Tone(Wave::SAW, seconds, {1250, 1080, 900}), 2200, 4);
	Mix(squeal, Resonate(Noise(seconds, 4), {2300, 1800}, 6), 0, 0.5);
	return Soften(Shape(squeal, {1, 0.8, 0.2}), 0.004, 0.08);
}

/** Wood under tension: it slips in jerks that come faster and faster. */
Sound Creak(double seconds)
{
	// Pulses as slow as 16 a second are heard one by one rather than as a tone. Both resonances
	// take the same jerks and therefore crack at the same moments.
	const Sound jerks = Tone(Wave::PULSE, seconds, {16, 26, 20, 45, 34, 80});
	return Soften(With(Resonate(jerks, {800, 1250, 1000}, 5), Resonate(jerks, {2100, 2600}, 4), 0, 0.5), 0.01, 0.04);
}

/** Many people who shout for joy, none of them in tune. */
Sound Cheer(double seconds)
{
	Sound cheer;
	double at = 0;
	for (double pitch : {196, 311, 247, 415, 277, 370, 220, 466}) {
		// Voices come in 0.05 seconds apart but end together, since each is shorter by its delay.
		// The eighth begins at 0.35, so `seconds` has to be more than that.
		const Sound voice = Tone(Wave::SAW, seconds - at, {pitch, pitch * 1.4, pitch * 1.25, pitch * 0.8});
		Mix(cheer, Soften(Shape(Resonate(voice, {600, 1000, 750}, 2), {0.3, 1, 0.6, 0.1}), 0.08, 0.2), at);
		at += 0.05;
	}
	return cheer;
}

// The time between chirps is itself a glide, so they do not tick evenly: a `step` of 0.13 shrinks
// to 0.104 and grows to 0.156.
Sound Chirps(int count, double from, double to, double step, double length = 0.07)
{
	return Repeat(Soften(Tone(Wave::SINE, length, {from, to, from * 0.9}), 0.01, 0.02), count,
		{step, step * 0.8, step * 1.2}, {0.5, 1, 0.7});
}

// Rushing air carries the sound. `whine` is the pitch of a tone above it, which is nearly gone at
// the end while the air still has half its loudness.
Sound JetRoar(double seconds, const Glide &whine)
{
	Sound jet = Gust(seconds, {300, 700, 900, 500}, 0.8, {0.1, 0.6, 1, 0.5});
	Mix(jet, Shape(Tone(Wave::TRIANGLE, seconds, whine), {0.2, 0.6, 0.3, 0.05}), 0, 0.35);
	return Soften(jet, 0.05, 0.3);
}

// The engine climbs to `top`, drops to 0.8 of it and climbs again, as when a gear is changed: 24
// and 46 give 24, 28.8, 46, 36.8 and 48.3.
Sound PullAway(double start, double top, double pipe, double seconds = 1.4)
{
	return Engine(seconds, {start, start * 1.2, top, top * 0.8, top * 1.05}, pipe, {0.5, 0.8, 1, 0.7, 0.4});
}

/** Two things after each other, the second as loud as the first if its gain is 1. */
Sound Then(const Sound &first, double at, const Sound &second, double gain = 1)
{
	// `at` counts from the beginning of the first sound, not from its end: a horn of 0.55 seconds
	// with `at` 0.45 still sounds for 0.1 seconds over the engine that follows.
	return With(Level(first), Level(second), at, gain);
}

} // namespace

std::map<uint16_t, Sound> MakeEffects()
{
	const Sound clank = Strike(0.35, 620, SCRAP);
	const Sound hammer = With(Strike(0.3, 1250, BAR), Thud(0.1, 160), 0, 0.7);
	// The short cry of the rooster, who gives it twice before his long one.
	const Sound cry = Shape(Resonate(Tone(Wave::SAW, 0.28, {440, 680, 600}), {1400, 2200, 1600}, 4), {0.2, 1, 0.3});

	// Nested calls read from the inside out, and every `at` counts from the beginning of the sound
	// it is laid over: in the first entry the thud begins at 0, the splash at 0.05 and the drop at
	// 0.55. A gain in With applies to the parts as they are, in Then to levelled ones, so equal
	// numbers do not mean equal loudness. Each sound number may stand here only once, as the map
	// keeps a single entry for it.
	return {
		// Building
		{SND_WATER_WORKS, With(With(Thud(0.4, 70), Splash(0.9, 900, 2), 0.05, 1.2), Drop(0.12, 500, 1100), 0.55, 0.25)},
		{SND_CONSTRUCTION_LAND,
			Then(Engine(0.9, {28, 36, 30}, 260, {0.6, 0.5, 0.3}), 0.3, Gravel(0.8, 1700, {0.3, 1, 0.5, 0.1}))},
		{SND_CONSTRUCTION_RAIL, Repeat(hammer, 3, {0.22, 0.2}, {0.8, 1})},
		{SND_CONSTRUCTION_BRIDGE,
			With(With(Strike(0.9, 520, SCRAP), Thud(0.4, 90), 0, 0.7), Strike(0.8, 690, SCRAP), 0.3, 0.8)},
		{SND_ROAD_WORKS,
			Repeat(With(Thud(0.06, 150, 2.5), Strike(0.04, 1300, SCRAP), 0, 0.7), 24, 0.045, {0.7, 1, 1, 0.6})},
		{SND_EXPLOSION, Then(Explosion(1.5), 0.35,
							With(Debris(1.2, 420, 0.06, WOOD), Gravel(1.2, 900, {0.6, 1, 0.3, 0}), 0, 0.6), 0.6)},

		// Trains
		{SND_TRAIN_DEPART_STEAM, Then(SteamWhistle(0.5), 0.55, Repeat(Puff(0.34, 420), 4, {0.42, 0.3}, {1, 0.7}))},
		{SND_STEAM_WHISTLE_TUNNEL, Echo(SteamWhistle(0.34), 0.42, 0.5, 3)},
		{SND_TRAIN_DEPART_DIESEL, Then(Horn(0.55, {277, 349, 415}), 0.45, PullAway(24, 46, 210, 1.5), 0.8)},
		{SND_TRAIN_DEPART_MONORAIL,
			Soften(Shape(LowPass(Tone(Wave::SAW, 1.5, {140, 300, 620, 900}), 1600), {0.4, 1, 0.6, 0.1}), 0.05, 0.3)},
		{SND_TRAIN_DEPART_MAGLEV,
			Soften(With(Shape(Tone(Wave::SINE, 1.6, {180, 320, 660, 1000}), {0.4, 1, 0.7, 0.1}),
					   Shape(Tone(Wave::TRIANGLE, 1.6, {271, 482, 992, 1504}), {0.2, 0.6, 0.5, 0.1}), 0, 0.5),
				0.1, 0.4)},
		{SND_BREAKDOWN_TRAIN_SHIP,
			Then(Soften(Tremolo(Resonate(Distort(Tone(Wave::SAW, 0.9, {160, 120, 68}), 3), 900, 1), {18, 7}, 0.8)),
				0.75, Gust(0.8, {3000, 1800}, 0.8, {1, 0.5, 0.1}))},
		{SND_TRAIN_COLLISION, With(With(Explosion(1.3), Debris(1.8, 520, 0.6, SCRAP), 0.1, 0.9),
								  Gust(1.3, {2600, 1500}, 6, {0.3, 1, 0.1}), 0.2, 0.3)},
		{SND_LEVEL_CROSSING, Repeat(Strike(0.5, 880, BELL), 5, 0.26)},

		// Road vehicles
		{SND_BUS_START, Then(Starter(0.3), 0.28, PullAway(30, 52, 330, 1.0))},
		{SND_BUS_START_PULL, PullAway(32, 62, 300, 1.5)},
		{SND_BUS_START_PULL_HORN, Then(PullAway(32, 62, 300, 1.5), 0.1, Horn(0.16, {392, 494}), 1.4)},
		{SND_BUS_MODERN, Then(Gust(0.35, {4200, 3000}, 0.8, {1, 0.4, 0}), 0.25, PullAway(38, 70, 240, 1.4))},
		{SND_LORRY_START, Then(Starter(0.25), 0.22, PullAway(24, 48, 230, 1.4))},
		{SND_LORRY_START_HEAVY, PullAway(16, 34, 170, 1.9)},
		{SND_LORRY_MODERN, Then(Gust(0.25, 3800, 0.8, {0.8, 0}), 0.15, PullAway(28, 58, 190, 1.5))},
		{SND_LORRY_HORN, Then(Horn(0.5, {233, 294}, Wave::SAW, 2000), 0.4, PullAway(24, 44, 220, 1.1), 0.8)},
		{SND_TRAM_BELL, Then(Repeat(Strike(0.6, 1175, BELL), 2, 0.18), 0.35, PullAway(50, 90, 500, 1.0), 0.6)},
		{SND_BREAKDOWN_ROAD, Then(Repeat(Thud(0.12, 220, 1.6), 5, {0.11, 0.2}, {1, 0.5}), 0.7,
								 Engine(0.7, {36, 20, 9}, 320, {1, 0.7, 0.1}))},
		{SND_TOY_CAR_START, With(Rattle(0.5, 26, 900, WOOD), Notes(Wave::SQUARE, 0.07, {523, 659}, 1800), 0.45, 0.5)},
		{SND_TOY_TRUCK_START, With(Rattle(0.7, 18, 520, WOOD), Notes(Wave::SQUARE, 0.09, {262, 392}, 1500), 0.6, 0.6)},
		{SND_BREAKDOWN_ROAD_TOY, Soften(Spring(0.9, 520))},
		{SND_BREAKDOWN_TOY, Soften(Tone(Wave::TRIANGLE, 0.9, {880, 900, 620, 640, 330}), 0.02, 0.2)},

		// Ships
		{SND_SHIP_HORN, Horn(1.3, {117, 147, 175}, Wave::SAW, 3500)},
		{SND_FERRY_HORN,
			Join({Horn(0.3, {233, 294}, Wave::SAW, 2500), Silence(0.08), Horn(0.55, {233, 294}, Wave::SAW, 2500)})},
		{SND_TOY_SHIP, Join({Horn(0.16, {523, 784}, Wave::SQUARE, 1800), Silence(0.05),
						   Horn(0.26, {523, 784}, Wave::SQUARE, 1800)})},
		{SND_HOVERCRAFT, Soften(With(Tremolo(Gust(1.6, {250, 600, 900}, 0.7, {0.2, 1, 0.7}), {5, 16}, 0.7),
									Engine(1.6, {40, 80, 95}, 300, {0.3, 0.7, 0.5}), 0, 0.5),
							 0.05, 0.4)},

		// Aircraft
		{SND_PLANE_PROPELLER, Engine(1.8, {22, 60, 110, 125}, 420, {0.4, 0.8, 1, 0.4})},
		{SND_PLANE_JET, JetRoar(1.9, {700, 2200, 2600, 2000})},
		{SND_PLANE_SUPERSONIC, Then(JetRoar(1.6, {900, 3000, 3400}), 1.3, Echo(Explosion(0.5), 0.12, 0.5, 2), 1.4)},
		{SND_HELICOPTER, With(Repeat(With(Thud(0.09, 120), Puff(0.1, 900), 0, 1.2), 19, {0.16, 0.07}, {0.4, 1, 0.8}),
							 Engine(1.8, {50, 80, 90}, 350, 0.5), 0, 0.15)},
		{SND_TYRES_ON_RUNWAY, With(Squeal(0.28), Squeal(0.2), 0.32, 0.7)},
		{SND_TOY_PLANE,
			With(Soften(Shape(Tremolo(LowPass(Tone(Wave::SQUARE, 1.2, {420, 900, 1050}), 2500), {16, 38, 42}, 0.9),
					 {0.5, 1, 0.4})),
				Rattle(1.1, 24, 1300, WOOD), 0, 0.5)},
		{SND_TOY_JET,
			With(Gust(1.1, {1500, 3000, 1200}, 1, {1, 0.7, 0.1}), Tone(Wave::SINE, 0.9, {400, 1500}), 0, 0.12)},
		{SND_TOY_HELICOPTER, Rattle(1.2, 17, 700, WOOD)},

		// Industries
		{SND_FACTORY_MACHINES,
			Repeat(With(With(Thud(0.12, 130), clank, 0.08, 0.4), Strike(0.1, 1150, SCRAP), 0.16, 0.25), 6, 0.23)},
		{SND_MINE_WINDING_GEAR,
			With(With(Repeat(Strike(0.12, 760, SCRAP), 12, {0.19, 0.08}, {0.5, 1}), Creak(1.2), 0, 1),
				Strike(0.5, 1480, BELL), 0, 0.6)},
		{SND_POWER_STATION_CRACKLE, Soften(With(Distort(Patter(0.8, 0.025, 0.012, 3000, {1, 0.4, 1, 0.6}), 8),
										Distort(Tone(Wave::SAW, 0.8, 100), 3), 0, 0.08))},
		{SND_SAWMILL, Soften(With(Gust(1.2, {2900, 2300, 3100}, 5, {0.4, 1, 1, 0.2}),
								 Tone(Wave::SAW, 1.2, {420, 330, 440}), 0, 0.12),
						  0.01, 0.1)},
		{SND_CHAINSAW, Engine(1.3, {70, 130, 120, 135, 60}, 1300, {0.6, 1, 1, 0.5})},
		{SND_TREE_FALLS,
			Then(Creak(0.75), 0.6,
				With(Gust(0.7, {500, 1800, 900}, 0.8, {0.1, 1, 0.2}), Debris(0.3, 700, 0.05, WOOD), 0, 0.4))},
		{SND_TREE_LANDS, With(Thud(0.6, 55, 1), Gust(0.7, {1600, 700}, 0.8, {1, 0.3, 0}), 0.02, 0.7)},
		{SND_SUGAR_MINE_A, With(Thud(0.25, 120), Strike(0.3, 980, MUSIC_BOX), 0, 0.5)},
		{SND_SUGAR_MINE_B, With(Thud(0.25, 160), Strike(0.3, 1310, MUSIC_BOX), 0, 0.5)},
		{SND_TOFFEE_HAMMER, With(Thud(0.2, 190, 0.8), Strike(0.3, 640, WOOD), 0, 0.8)},
		{SND_PLASTIC_FOUNTAIN,
			Repeat(With(Drop(0.2, 360, 840), Splash(0.25, 900, 6), 0, 0.4), 4, {0.16, 0.24}, {1, 0.6})},
		{SND_TOY_PRESS_FALLS, Soften(Tone(Wave::TRIANGLE, 0.45, {1200, 300}), 0.01, 0.05)},
		{SND_TOY_PRESS_HITS,
			With(With(Thud(0.3, 130, 1), Strike(0.2, 700, WOOD), 0, 0.6), Spring(0.4, 900), 0.05, 0.5)},
		{SND_TOY_ON_BELT, Notes(Wave::SQUARE, 0.06, {659, 784, 1047}, 2200)},
		{SND_BUBBLE_RELEASED, Drop(0.3, 400, 1300)},
		{SND_BUBBLE_BURSTS,
			With(Drop(0.08, 1300, 500), Soften(HighPass(Decay(Noise(0.05, 2), 0.05), 2000), 0.001), 0, 0.5)},
		{SND_BUBBLE_CAUGHT, With(Drop(0.35, 900, 200), Gust(0.35, {600, 2400}, 2, {0.2, 1}), 0, 0.4)},

		// Land and animals
		{SND_FARM_COW, Soften(Shape(Resonate(Tone(Wave::SAW, 1.1, {105, 130, 125, 98}), {350, 650, 700, 400}, 3),
								  {0.3, 1, 0.9, 0.2}),
						   0.08, 0.2)},
		{SND_FARM_SHEEP,
			Soften(Tremolo(Resonate(Tone(Wave::SAW, 0.7, {300, 330, 290}), {900, 1300, 1000}, 3), 9, 0.7), 0.03, 0.15)},
		{SND_FARM_ROOSTER,
			Join({cry, Silence(0.04), cry, Silence(0.03),
				Soften(Shape(Resonate(Tone(Wave::SAW, 0.7, {660, 1040, 960, 600}), {1800, 3000, 2700, 1800}, 4),
						   {0.4, 1, 0.8, 0.1}),
					0.02, 0.1)})},
		{SND_WIND, Gust(2.0, {400, 650, 420, 560, 380}, 4, {0.2, 1, 0.5, 0.8, 0.1})},
		{SND_WIND_STRONG, Gust(2.2, {500, 1000, 620, 1150, 500}, 3.5, {0.3, 1, 0.6, 1, 0.1}, 8)},
		{SND_RAINFOREST_1, With(Chirps(5, 2400, 3600, 0.13), Chirps(3, 1700, 2300, 0.22, 0.14), 0.75, 0.7)},
		{SND_RAINFOREST_2, Repeat(Soften(Shape(Resonate(Tone(Wave::SAW, 0.16, {380, 620}), 900, 3), {0.3, 1, 0.2})), 7,
							   {0.24, 0.13}, {0.4, 1})},
		{SND_RAINFOREST_3,
			With(Soften(Tremolo(Tone(Wave::SINE, 1.4, {3900, 4050, 3900}), {24, 28, 24}, 1), 0.2, 0.3),
				Repeat(Soften(Tremolo(Tone(Wave::SINE, 0.2, 5200), 55, 1)), 3, {0.42, 0.36}), 0.15, 0.7)},
		{SND_RAINFOREST_4, Repeat(Soften(Tremolo(Resonate(Tone(Wave::PULSE, 0.2, {130, 160}), 600, 4), 38, 0.8)), 4,
							   {0.34, 0.27}, {0.7, 1})},

		// The interface
		{SND_CLICK, Soften(With(Decay(LowPass(Noise(0.03, 4), 2600), 0.025),
							   Decay(Tone(Wave::SINE, 0.04, {700, 420}), 0.035), 0, 0.8),
						0.001)},
		{SND_CASH, With(With(Strike(0.7, 1976, BELL), Rattle(0.16, 40, 1500, BAR), 0, 0.3), Strike(0.6, 2637, BELL),
					   0.12, 0.8)},
		{SND_NEWS_TICKER, Rattle(0.75, 20, 1700, WOOD)},
		{SND_APPLAUSE,
			Soften(With(Distort(Patter(1.9, 0.008, 0.018, 1500, {0.2, 1, 0.9, 0.2}), 4), Level(Cheer(1.6)), 0, 0.1),
				0.02, 0.5)},
		{SND_NEW_VEHICLE_FANFARE,
			Then(Notes(Wave::SAW, 0.13, {392, 523, 659}, 2400), 0.4, Horn(0.7, {523, 659, 784}, Wave::SAW, 2400))},
		{SND_YEAR_GOOD, Then(Notes(Wave::TRIANGLE, 0.12, {523, 659, 784}, 5000), 0.36,
							Shape(Horn(1.1, {523, 659, 784, 1047}, Wave::TRIANGLE, 5000), {1, 0.7, 0.3}))},
		{SND_YEAR_BAD, With(Notes(Wave::SAW, 0.28, {392, 370, 349}, 1100),
						   Tremolo(Horn(0.8, {311}, Wave::SAW, 1100), {5, 7}, 0.5), 0.84, 0.6)},
	};
}
