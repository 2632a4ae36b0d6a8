/** The steps of the digest, as the standard describes them. */
#include "base/md5.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <utility>

namespace {

/** 2^32 times the absolute sine of 1, 2, 3 ... */
constexpr uint32_t SINES[64] = {
	0xd76aa478,
	0xe8c7b756,
	0x242070db,
	0xc1bdceee,
	0xf57c0faf,
	0x4787c62a,
	0xa8304613,
	0xfd469501,
	0x698098d8,
	0x8b44f7af,
	0xffff5bb1,
	0x895cd7be,
	0x6b901122,
	0xfd987193,
	0xa679438e,
	0x49b40821,
	0xf61e2562,
	0xc040b340,
	0x265e5a51,
	0xe9b6c7aa,
	0xd62f105d,
	0x02441453,
	0xd8a1e681,
	0xe7d3fbc8,
	0x21e1cde6,
	0xc33707d6,
	0xf4d50d87,
	0x455a14ed,
	0xa9e3e905,
	0xfcefa3f8,
	0x676f02d9,
	0x8d2a4c8a,
	0xfffa3942,
	0x8771f681,
	0x6d9d6122,
	0xfde5380c,
	0xa4beea44,
	0x4bdecfa9,
	0xf6bb4b60,
	0xbebfbc70,
	0x289b7ec6,
	0xeaa127fa,
	0xd4ef3085,
	0x04881d05,
	0xd9d4d039,
	0xe6db99e5,
	0x1fa27cf8,
	0xc4ac5665,
	0xf4292244,
	0x432aff97,
	0xab9423a7,
	0xfc93a039,
	0x655b59c3,
	0x8f0ccc92,
	0xffeff47d,
	0x85845dd1,
	0x6fa87e4f,
	0xfe2ce6e0,
	0xa3014314,
	0x4e0811a1,
	0xf7537e82,
	0xbd3af235,
	0x2ad7d2bb,
	0xeb86d391,
};

// Left rotations: the row is the round, the column the step within its group of four. Step 17
// takes row 1, column 1, so 9.
constexpr int ROTATIONS[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

uint32_t ReadLittleEndian(const uint8_t *bytes)
{
	// memcpy, because the bytes may lie at an address that isn't aligned for a word.
	if constexpr (std::endian::native == std::endian::little) {
		uint32_t word;
		std::memcpy(&word, bytes, sizeof(word));
		return word;
	}
	// The cast keeps a top byte of 0x80 or more from being shifted into the sign bit of an int.
	return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
}

/**
 * Step i of 64. Every step is a function of its own, so that its numbers stand in the code, and the state stays in
 * registers: the parts of the state don't move on, their names do.
 */
template <int i>
[[gnu::always_inline]] inline void Step(uint32_t (&state)[4], const uint32_t (&word)[16])
{
	constexpr int ROUND = i / 16;
	// Step 0 changes state[0], step 1 state[3], step 2 state[2]. Counting down from 64 keeps the
	// index from going negative.
	uint32_t &a = state[(64 - i) % 4];
	const uint32_t b = state[(65 - i) % 4];
	const uint32_t c = state[(66 - i) % 4];
	const uint32_t d = state[(67 - i) % 4];

	if constexpr (ROUND == 0) {
		// Takes the bit of c where b has a 1, and that of d where it has a 0.
		a += (d ^ (b & (c ^ d))) + word[i];
	} else if constexpr (ROUND == 1) {
		// The same choice, made by d between b and c. The words come in another order: step 16
		// takes word 1, step 17 word 6.
		a += (c ^ (d & (b ^ c))) + word[(5 * i + 1) % 16];
	} else if constexpr (ROUND == 2) {
		a += (b ^ c ^ d) + word[(3 * i + 5) % 16];
	} else {
		a += (c ^ (b | ~d)) + word[7 * i % 16];
	}
	a = b + std::rotl(a + SINES[i], ROTATIONS[ROUND][i % 4]);
}

// The comma fold runs the steps strictly from left to right, which they need, as each works on
// what the last one left.
template <int... i>
[[gnu::always_inline]] inline void AllSteps(
	uint32_t (&state)[4], const uint32_t (&word)[16], std::integer_sequence<int, i...>)
{
	(Step<i>(state, word), ...);
}

int ReadHexDigit(char c)
{
	if (c >= '0' && c <= '9') return c - '0';
	if (c >= 'a' && c <= 'f') return c - 'a' + 10;
	if (c >= 'A' && c <= 'F') return c - 'A' + 10;
	return -1;
}

} // namespace

std::optional<Md5Digest> ParseMd5(std::string_view text)
{
	Md5Digest digest;
	// Checked first, so that the loop can't read past the end of a short text.
	if (text.size() < 2 * digest.size()) return std::nullopt;
	for (size_t i = 0; i < digest.size(); i++) {
		const int high = ReadHexDigit(text[2 * i]), low = ReadHexDigit(text[2 * i + 1]);
		if (high < 0 || low < 0) return std::nullopt;
		digest[i] = static_cast<uint8_t>(high << 4 | low);
	}
	return digest;
}

void Md5::Process(const uint8_t block[64])
{
	uint32_t word[16];
	for (int i = 0; i < 16; i++) word[i] = ReadLittleEndian(block + 4 * i);

	uint32_t next[4];
	// The steps work on a copy, because the old state is added to their result at the end.
	std::copy_n(this->state.begin(), 4, next);
	AllSteps(next, word, std::make_integer_sequence<int, 64>());
	for (int i = 0; i < 4; i++) this->state[i] += next[i];
}

void Md5::Append(const void *data, size_t nbytes)
{
	const uint8_t *bytes = static_cast<const uint8_t *>(data);
	while (nbytes > 0) {
		// The fill of the buffer follows from length alone. With 36 bytes waiting, 30 more are
		// split: 28 complete the block and are processed, 2 start the next.
		const size_t filled = this->length % 64;
		const size_t part = std::min(nbytes, 64 - filled);
		if (part == 64) {
			this->Process(bytes);
		} else {
			std::memcpy(this->buffer.data() + filled, bytes, part);
			if (filled + part == 64) this->Process(this->buffer.data());
		}
		this->length += part;
		bytes += part;
		nbytes -= part;
	}
}

void Md5::Finish(uint8_t digest[16])
{
	static constexpr uint8_t PADDING[64] = {0x80};
	// Taken before the padding, which Append counts into length as well.
	const uint64_t bits = this->length * 8;
	// Pads until 8 bytes are missing from a full block, with at least one byte: 55 bytes get 1,
	// but 56 get 64, since the length no longer fits into their block.
	this->Append(PADDING, 1 + (119 - this->length % 64) % 64);
	uint8_t length_bytes[8];
	for (int i = 0; i < 8; i++) length_bytes[i] = static_cast<uint8_t>(bits >> 8 * i);
	// Fills the last block exactly, so Append processes it and the state is final when it is read
	// below.
	this->Append(length_bytes, 8);
	for (int i = 0; i < 16; i++) digest[i] = static_cast<uint8_t>(this->state[i / 4] >> 8 * (i % 4));
}

Md5Digest Md5::Finish()
{
	Md5Digest digest;
	this->Finish(digest.data());
	return digest;
}
