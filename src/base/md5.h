/**
 * The MD5 message digest (RFC 1321): identifies files by what they hold.
 *
 * Invariant: the digest depends on the bytes alone, not on how they were cut into pieces.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string_view>

using Md5Digest = std::array<uint8_t, 16>;

/** Reads 32 hexadecimal digits; what stands behind them doesn't matter. */
std::optional<Md5Digest> ParseMd5(std::string_view text);

class Md5 {
public:
	/** Adds bytes. */
	void Append(const void *data, size_t nbytes);

	/** Completes the digest; nothing may be appended afterwards. */
	void Finish(uint8_t digest[16]);
	Md5Digest Finish();

private:
	void Process(const uint8_t block[64]);

	uint64_t length = 0; ///< bytes so far
	std::array<uint32_t, 4> state = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
	std::array<uint8_t, 64> buffer{};
};
