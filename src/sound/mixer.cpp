/** Mixing the active channels, each at its own rate, volume and place. */
#include "sound/mixer.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>

#include "base/math_func.h"

// Turns up to eight sounds into one stereo stream. A channel is allocated, given samples and
// volume, and activated last; MxMixSamples then adds it to each buffer until its frames run out,
// and clears the flag. That flag alone tells which thread may touch the channel. Step and length
// depend on the play rate, so MxInitialize comes first.
static constexpr int FRACTION_BITS = 16;
static constexpr uint32_t WHOLE_SAMPLE = 1 << FRACTION_BITS;

struct MixerChannel {
	std::atomic<bool> active = false;
	std::vector<int8_t> data; ///< kept until the channel is needed again: the audio thread frees nothing
	uint32_t position = 0;    ///< in samples
	uint32_t fraction = 0;    ///< of a sample, in 1/65536
	uint32_t step = 0;        ///< samples for each frame, in 1/65536
	uint32_t frames_left = 0;
	int32_t volume_left = 0;
	int32_t volume_right = 0;
	bool is16bit = false;
};

static std::array<MixerChannel, 8> _channels;
static uint32_t _play_rate = 11025;
static uint32_t _max_size = UINT32_MAX; ///< so many samples times the rate fit into 32 bits

void MxInitialize(unsigned rate)
{
	_play_rate = rate;
	_max_size = UINT32_MAX / rate;
	for (MixerChannel &mc : _channels) mc.active = false; // what waits there is for another rate
}

// Reserves nothing: until the channel is activated, another call returns the same one.
MixerChannel *MxAllocateChannel()
{
	for (MixerChannel &mc : _channels) {
		if (mc.active.load(std::memory_order_acquire)) continue;
		mc.data = {};
		return &mc;
	}
	return nullptr;
}

void MxSetChannelRawSrc(MixerChannel *mc, std::vector<int8_t> data, unsigned size, unsigned rate, bool is16bit)
{
	mc->data = std::move(data);
	mc->position = 0;
	mc->fraction = 0;
	// At 11025 samples and 44100 frames a second this is 16384, a quarter of a sample. The rate
	// must be below 65536 to survive the shift.
	mc->step = (rate << FRACTION_BITS) / _play_rate;
	mc->is16bit = is16bit;

	uint32_t samples = is16bit ? size / 2 : size;
	// Halves both until the product below fits into 32 bits. The rate is rounded up, so the sound
	// ends slightly early and doesn't run past its data: at 44100 frames a second, 200000 samples
	// at 22050 become 50000 at 5514, thus 399891 frames instead of 400000.
	while (samples >= _max_size) {
		samples /= 2;
		rate = rate / 2 + 1;
	}
	mc->frames_left = samples * _play_rate / rate;
}

void MxSetChannelVolume(MixerChannel *mc, unsigned left, unsigned right)
{
	mc->volume_left = static_cast<int32_t>(left);
	mc->volume_right = static_cast<int32_t>(right);
}

void MxActivateChannel(MixerChannel *mc) { mc->active.store(true, std::memory_order_release); }

/** Adds to a sample of the stream, which leaves room above for the ear. */
static void AddSaturated(int16_t &sample, int32_t value)
{
	constexpr int32_t LOUDEST = 16384;
	sample = static_cast<int16_t>(Clamp(sample + value, -LOUDEST, LOUDEST));
}

template <class Sample>
static void MixChannel(MixerChannel &mc, int16_t *frame, uint32_t frames)
{
	constexpr int SAMPLE_BITS = 8 * sizeof(Sample);
	const auto sample_at = [data = mc.data.data()](uint32_t position) -> int32_t {
		Sample sample;
		std::memcpy(&sample, data + position * sizeof(Sample), sizeof(Sample));
		return sample;
	};

	for (const int16_t *end = frame + 2 * frames; frame != end; frame += 2) {
		int32_t sample = sample_at(mc.position);
		if (mc.step == WHOLE_SAMPLE) {
			mc.position++;
		} else {
			const int32_t fraction = static_cast<int32_t>(mc.fraction);
			const int32_t next = sample_at(mc.position + 1);
			// The weights add up to 65536, so 16 bit samples still fit; a quarter of the way from
			// 0 to 100 gives 25.
			sample = (sample * (static_cast<int32_t>(WHOLE_SAMPLE) - fraction) + next * fraction) >> FRACTION_BITS;
			mc.fraction += mc.step;
			mc.position += mc.fraction >> FRACTION_BITS;
			mc.fraction %= WHOLE_SAMPLE;
		}
		// Shifting by the sample's width makes both kinds equally loud: at volume 32768, 100 in 8
		// bits and 25600 in 16 bits each give 12800.
		AddSaturated(frame[0], sample * mc.volume_left >> SAMPLE_BITS);
		AddSaturated(frame[1], sample * mc.volume_right >> SAMPLE_BITS);
	}
}

void MxMixSamples(void *buffer, unsigned samples)
{
	int16_t *const frames = static_cast<int16_t *>(buffer);
	std::fill_n(frames, 2 * samples, int16_t{0});

	for (MixerChannel &mc : _channels) {
		if (!mc.active.load(std::memory_order_acquire)) continue;
		const uint32_t count = std::min<uint32_t>(mc.frames_left, samples);
		(mc.is16bit ? MixChannel<int16_t> : MixChannel<int8_t>)(mc, frames, count);
		mc.frames_left -= count;
		// Comes last, as the game may refill the channel once it sees this.
		if (mc.frames_left == 0) mc.active.store(false, std::memory_order_release);
	}
}
