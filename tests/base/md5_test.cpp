/*
 * Compares MD5 sums with known ones, feeding each text in pieces of several sizes, as the cuts
 * must not change the sum.
 */
#include "base/md5.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "base/string_func.h"

namespace {

std::string Sum(const std::string &text, size_t piece)
{
	Md5 md5;
	// The last piece may be shorter. An empty text goes to Finish without any Append.
	for (size_t i = 0; i < text.size(); i += piece) md5.Append(text.data() + i, std::min(piece, text.size() - i));
	std::string hex;
	for (uint8_t byte : md5.Finish()) hex += str_fmt("%02x", byte);
	return hex;
}

} // namespace

TEST(Md5, KnowsItsSumsHoweverTheTextIsCut)
{
	// Padding needs 9 bytes of a 64-byte block: 55 letters just fit, 56 need a second block.
	const struct {
		std::string text;
		const char *sum;
	} cases[] = {
		{"", "d41d8cd98f00b204e9800998ecf8427e"},
		{"abc", "900150983cd24fb0d6963f7d28e17f72"},
		{std::string(55, 'a'), "ef1772b6dff9a122358552954ad0df65"},
		{std::string(56, 'a'), "3b0c8ac703f828b04c6c197006d17218"},
		{std::string(63, 'a'), "b06521f39153d618550606be297466d5"},
		{std::string(64, 'a'), "014842d480b571495a4a0363793f7367"},
		{std::string(65, 'a'), "c743a45e0d2e6a95cb859adae0248435"},
	};
	for (const auto &[text, sum] : cases) {
		for (size_t piece : {1, 7, 64, 1000}) EXPECT_EQ(Sum(text, piece), sum) << text.size() << " in " << piece;
	}
}
