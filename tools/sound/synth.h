/**
 * A small synthesiser for sound effects.
 *
 * A sound is a row of numbers between about -1 and 1. Tones and noises are made, shaped and mixed by the functions
 * here; times are in seconds, pitches in hertz. Invariant: only + - * / touch the numbers, so that every machine makes
 * the same bytes.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace synth {

constexpr int RATE = 22050;

using Sound = std::vector<float>;

/** A value that glides over the length of a sound through points of equal distance. */
class Glide {
public:
	Glide(double value) : points{value} {}
	Glide(std::initializer_list<double> points) : points(points) {}

	/** At a place between 0, the start, and 1, the end. */
	double At(double place) const;

private:
	std::vector<double> points;
};

enum class Wave : uint8_t { SINE, TRIANGLE, SAW, SQUARE, PULSE };

Sound Tone(Wave wave, double seconds, const Glide &pitch);
Sound Noise(double seconds, uint32_t seed = 1);
Sound Silence(double seconds);

/** Filters of one pole, or of two with a peak at `pitch`; greater `sharpness` rings longer. */
Sound LowPass(Sound sound, const Glide &pitch);
Sound HighPass(const Sound &sound, const Glide &pitch);
Sound Resonate(Sound sound, const Glide &pitch, double sharpness);

/** Loudness over time. */
Sound Shape(Sound sound, const Glide &loudness);
Sound Gain(Sound sound, double factor);

/** Starts at once and dies away: a thousandth is left after `seconds`. */
Sound Decay(Sound sound, double seconds);

/** Rises and falls in a moment, without a click at either end. */
Sound Soften(Sound sound, double attack = 0.005, double release = 0.02);

/** Loudness that wavers: `depth` of it, so many times a second. */
Sound Tremolo(Sound sound, const Glide &speed, double depth);

/** Bends loud parts, which adds overtones. */
Sound Distort(Sound sound, double drive);

/** Lays `part` over `sound` from a moment on. */
void Mix(Sound &sound, const Sound &part, double at = 0, double gain = 1);

/** One after the other. */
Sound Join(std::initializer_list<Sound> sounds);

Sound Echo(const Sound &sound, double delay, double gain, int times);

/** A struck thing: partials of a pitch that die away, the higher the sooner. */
Sound Strike(double seconds, double pitch, std::span<const double> partials);

/** The same sound again and again, `step` apart at first and at last. */
Sound Repeat(const Sound &sound, int times, const Glide &step, const Glide &loudness = 1);

/** As loud in its strongest moment as every other sound of that loudness, in a small loudspeaker: it plays no bass. */
Sound Level(Sound sound, double loudness = 1);

/**
 * Ready to be played, as 16-bit numbers, without a click at the end and with little bass. The greatest strength is 1.
 */
std::vector<int16_t> Finish(const Sound &sound, double strength);

} // namespace synth
