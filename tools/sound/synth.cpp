/*
 * Builds sounds sample by sample: oscillators and a seeded noise source fill a buffer, filters and
 * envelopes reshape it, and mixing functions lay buffers over or after one another. Settings that
 * may change over time arrive as a Glide, which is read at each sample's relative place. Functions
 * keep no state between calls, so equal arguments give equal sounds. Finish comes last: it cuts
 * bass, fades the end, evens out loudness, bends peaks and converts to integers.
 */
#include "synth.h"

#include <algorithm>
#include <cmath>

namespace synth {

namespace {

constexpr double PI = 3.14159265358979323846;

size_t Length(double seconds) { return static_cast<size_t>(seconds * RATE + 0.5); }

double Place(size_t i, const Sound &sound)
{
	// The last sample lands exactly on 1; the lower bound of 1 avoids 0 / 0 for a sound of one
	// sample.
	return static_cast<double>(i) / static_cast<double>(std::max<size_t>(1, sound.size() - 1));
}

/** The sine of a turn between 0 and 1: two arches, each a parabola bent to fit. */
double Sine(double turn)
{
	const double x = turn < 0.5 ? turn : turn - 0.5;
	const double arch = 16 * x * (0.5 - x);
	// At a turn of 0.125, arch is 0.75 and bent about 0.708, where a true sine has 0.707.
	const double bent = arch * (0.775 + 0.225 * arch);
	return turn < 0.5 ? bent : -bent;
}

double WaveAt(Wave wave, double turn)
{
	switch (wave) {
		case Wave::SINE: return Sine(turn);
		case Wave::TRIANGLE: return turn < 0.5 ? 4 * turn - 1 : 3 - 4 * turn;
		case Wave::SAW: return 2 * turn - 1;
		case Wave::SQUARE: return turn < 0.5 ? 1 : -1;
		// The low part is -0.18 so that the wave nearly averages out: 0.15 * 1 - 0.85 * 0.18 is
		// about 0.
		case Wave::PULSE: return turn < 0.15 ? 1 : -0.18;
	}
	return 0;
}

/** How much of its way a one-pole filter goes in one step. */
double Step(double pitch)
{
	const double w = 2 * PI * std::clamp(pitch, 1.0, RATE * 0.45) / RATE;
	// Stays below 1 for every pitch, so the filter approaches its input without overshooting.
	return w / (1 + w);
}

/** Rounds off peaks, which nobody hears, so that several sounds at once fit into the stream. */
double Limit(double value)
{
	constexpr double BEND = 0.4, ROOM = 0.3;
	const double above = std::abs(value) - BEND;
	if (above <= 0) return value;
	// The curve leaves the straight part with slope 1, so there is no kink, and never reaches 0.7:
	// a value of 1 becomes 0.4 + 0.3 * 0.6 / 0.9 = 0.6.
	const double bent = BEND + ROOM * above / (above + ROOM);
	return value < 0 ? -bent : bent;
}

} // namespace

double Glide::At(double place) const
{
	if (this->points.size() == 1) return this->points[0];
	const double at = std::clamp(place, 0.0, 1.0) * static_cast<double>(this->points.size() - 1);
	// At place 1 this holds i back to the last pair, so that points[i + 1] exists. With points
	// 100, 200, 400 and place 0.75, at is 1.5 and the result 300.
	const size_t i = std::min(static_cast<size_t>(at), this->points.size() - 2);
	const double part = at - static_cast<double>(i);
	return this->points[i] * (1 - part) + this->points[i + 1] * part;
}

Sound Tone(Wave wave, double seconds, const Glide &pitch)
{
	Sound sound(Length(seconds));
	double turn = 0;
	for (size_t i = 0; i < sound.size(); i++) {
		sound[i] = static_cast<float>(WaveAt(wave, turn));
		turn += pitch.At(Place(i, sound)) / RATE;
		// Keeps only the fraction, as WaveAt expects a turn from 0 up to 1. Adding up turns lets
		// the pitch glide without jumps in the wave.
		turn -= static_cast<double>(static_cast<int64_t>(turn));
	}
	return sound;
}

Sound Noise(double seconds, uint32_t seed)
{
	Sound sound(Length(seconds));
	uint32_t state = seed * 2654435761u + 1;
	for (float &value : sound) {
		state = state * 1664525 + 1013904223;
		// The upper 24 bits give values from -1 to just below 1; the low bits of such a generator
		// repeat too soon.
		value = static_cast<float>(static_cast<double>(state >> 8) / 8388608.0 - 1);
	}
	return sound;
}

Sound Silence(double seconds) { return Sound(Length(seconds)); }

Sound LowPass(Sound sound, const Glide &pitch)
{
	double value = 0;
	for (size_t i = 0; i < sound.size(); i++) {
		value += (sound[i] - value) * Step(pitch.At(Place(i, sound)));
		sound[i] = static_cast<float>(value);
	}
	return sound;
}

Sound HighPass(const Sound &sound, const Glide &pitch)
{
	Sound result = LowPass(sound, pitch);
	for (size_t i = 0; i < sound.size(); i++) result[i] = sound[i] - result[i];
	return result;
}

Sound Resonate(Sound sound, const Glide &pitch, double sharpness)
{
	double low = 0, band = 0;
	for (size_t i = 0; i < sound.size(); i++) {
		// The cap keeps f below 0.9, because this feedback loop runs away when its steps are too
		// large.
		const double f = 2 * PI * std::clamp(pitch.At(Place(i, sound)), 10.0, RATE / 7.0) / RATE;
		const double high = sound[i] - low - band / sharpness;
		band += f * high;
		low += f * band;
		// At the peak, band grows to about sharpness times the input; dividing keeps the level
		// there alike for every sharpness.
		sound[i] = static_cast<float>(band / sharpness * 2);
	}
	return sound;
}

Sound Shape(Sound sound, const Glide &loudness)
{
	for (size_t i = 0; i < sound.size(); i++) sound[i] *= static_cast<float>(loudness.At(Place(i, sound)));
	return sound;
}

Sound Gain(Sound sound, double factor) { return Shape(std::move(sound), factor); }

// Fades by repeated multiplication and keeps the sound's length. The minimum of 10 samples keeps
// the factor positive for very short times.
Sound Decay(Sound sound, double seconds)
{
	// (1 - 6.9 / n) to the power of n is a thousandth.
	const double left = 1 - 6.9 / std::max(10.0, seconds * RATE);
	double loudness = 1;
	for (float &value : sound) {
		value *= static_cast<float>(loudness);
		loudness *= left;
	}
	return sound;
}

Sound Soften(Sound sound, double attack, double release)
{
	// Ramps are cut to the sound's length so that no index leaves it. A time of 0 skips its loop,
	// and with it the division.
	const size_t rise = std::min(Length(attack), sound.size()), fall = std::min(Length(release), sound.size());
	for (size_t i = 0; i < rise; i++) sound[i] *= static_cast<float>(i) / static_cast<float>(rise);
	for (size_t i = 0; i < fall; i++) sound[sound.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fall);
	return sound;
}

Sound Tremolo(Sound sound, const Glide &speed, double depth)
{
	double turn = 0;
	for (size_t i = 0; i < sound.size(); i++) {
		sound[i] *= static_cast<float>(1 - depth * (0.5 + 0.5 * Sine(turn)));
		turn += speed.At(Place(i, sound)) / RATE;
		turn -= static_cast<double>(static_cast<int64_t>(turn));
	}
	return sound;
}

Sound Distort(Sound sound, double drive)
{
	for (float &value : sound) {
		const double x = value * drive;
		value = static_cast<float>(x / (1 + std::abs(x)));
	}
	return sound;
}

void Mix(Sound &sound, const Sound &part, double at, double gain)
{
	const size_t start = Length(at);
	// Only ever lengthens, filling with silence. `part` must be another object than `sound`, since
	// resizing would change both.
	if (sound.size() < start + part.size()) sound.resize(start + part.size());
	for (size_t i = 0; i < part.size(); i++) sound[start + i] += static_cast<float>(part[i] * gain);
}

Sound Join(std::initializer_list<Sound> sounds)
{
	Sound result;
	for (const Sound &sound : sounds) result.insert(result.end(), sound.begin(), sound.end());
	return result;
}

Sound Echo(const Sound &sound, double delay, double gain, int times)
{
	Sound result = sound;
	double loudness = gain;
	for (int k = 1; k <= times; k++) {
		// Each repeat filters the original again, at 4000, 2000, 1333 Hz and so on, so later
		// echoes are duller as well as softer.
		Mix(result, LowPass(sound, 4000.0 / k), delay * k, loudness);
		loudness *= gain;
	}
	return result;
}

Sound Strike(double seconds, double pitch, std::span<const double> partials)
{
	Sound result = Silence(seconds);
	for (size_t k = 0; k < partials.size(); k++) {
		// The second partial gets 1 / 1.7, about 0.59, as both its loudness and its share of the
		// decay time.
		const double part = 1 / (1 + 0.7 * static_cast<double>(k));
		Mix(result, Decay(Tone(Wave::SINE, seconds, pitch * partials[k]), seconds * part), 0, part);
	}
	return Soften(result, 0.001);
}

Sound Repeat(const Sound &sound, int times, const Glide &step, const Glide &loudness)
{
	Sound result;
	double at = 0;
	for (int k = 0; k < times; k++) {
		const double place = times > 1 ? static_cast<double>(k) / (times - 1) : 0;
		Mix(result, sound, at, loudness.At(place));
		// Gaps add up: three times with steps from 0.2 to 0.1 start at 0, 0.2 and 0.35 seconds.
		at += step.At(place);
	}
	return result;
}

Sound Level(Sound sound, double loudness)
{
	constexpr double WINDOW = 0.05;
	const Sound heard = HighPass(HighPass(sound, 600), 600); // small loudspeakers play little else
	const size_t window = std::min(Length(WINDOW), sound.size());
	double sum = 0, strongest = 1e-6; // the greatest mean square of any moment
	for (size_t i = 0; i < heard.size(); i++) {
		sum += heard[i] * heard[i];
		// Drops the sample that leaves the window, so the sum covers the latest 0.05 seconds
		// without being recounted.
		if (i >= window) sum -= heard[i - window] * heard[i - window];
		strongest = std::max(strongest, sum / static_cast<double>(window));
	}
	// The gain goes to the unfiltered sound; `heard` serves only for measuring. The floor of 1e-6
	// limits the boost for near silence to 1000 times loudness.
	return Gain(std::move(sound), loudness / std::sqrt(strongest));
}

std::vector<int16_t> Finish(const Sound &sound, double strength)
{
	constexpr double LOUDNESS = 0.25;
	constexpr double BASS = 120; ///< below it, sounds are softer: small loudspeakers play none, and it adds up
	std::vector<int16_t> samples;
	// Fading follows the filter so that the end really reaches zero, and an attack of 0 leaves the
	// start sharp.
	for (float value : Level(Soften(HighPass(sound, BASS), 0, 0.01), strength * LOUDNESS)) {
		samples.push_back(static_cast<int16_t>(Limit(value) * 32767));
	}
	return samples;
}

} // namespace synth
