/**
 * The mixer: a few sounds at a time become one stream for the loudspeakers.
 *
 * The game fills a free channel and activates it last; from then on only the audio device's thread touches the channel,
 * until it has played its samples and gives it back by the same flag.
 */
#pragma once

#include <cstdint>
#include <vector>

struct MixerChannel;

/** Sets how many frames a second has. */
void MxInitialize(unsigned rate);

/** A channel to fill; null when all are playing. */
MixerChannel *MxAllocateChannel();
/** `size` bytes of signed samples, and in the buffer one more, to which the last one leads. */
void MxSetChannelRawSrc(MixerChannel *mc, std::vector<int8_t> data, unsigned size, unsigned rate, bool is16bit);
void MxSetChannelVolume(MixerChannel *mc, unsigned left, unsigned right);
void MxActivateChannel(MixerChannel *mc);

/** Fills a buffer with frames of two 16 bit samples, the left one first. */
void MxMixSamples(void *buffer, unsigned samples);
