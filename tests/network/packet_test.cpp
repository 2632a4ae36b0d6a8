/** What packets refuse, and what they set right. */
#include "network/core/packet.h"

#include <tuple>

#include <gtest/gtest.h>

namespace {

// Letter has a text, a list of texts and a number, and both tests send it through Packet: one
// looks at the texts that come out, the other at what is turned away. ReadLetter takes the fields
// as raw bytes, so that they can break the bounds.
struct Letter {
	static constexpr uint8_t TYPE = 5;
	std::string name;
	std::vector<std::string> lines;
	uint16_t end = 0;

	void Describe(PacketFields &fields)
	{
		fields.Text(this->name, 4);
		fields.List<uint8_t>(this->lines, 2,
			[](PacketFields &line_fields, std::string &line) { line_fields.Text(line, 9, SVS_ALLOW_NEWLINE); });
		fields.Numbers(this->end);
	}
};

/** Reads a letter from the bytes behind its type. */
std::optional<Letter> ReadLetter(const std::string &fields)
{
	std::vector<uint8_t> bytes = {static_cast<uint8_t>(fields.size() + PACKET_HEADER_SIZE), 0, Letter::TYPE};
	bytes.insert(bytes.end(), fields.begin(), fields.end());
	return Packet::FromBytes(bytes)->Read<Letter>();
}

} // namespace

TEST(Packets, KeepTextsWithinTheirBounds)
{
	// The bounds count bytes: ë takes two, so "Zoë" fills all four and the space is cut.
	const Packet written = Letter{"Zoë ä", {"a\nb"}, 7};
	// The length is given because of the zeros inside. U+E000 becomes a question mark, and the
	// seven bytes behind the number do no harm.
	const std::string read("too long\0\1a\nb\xEE\x82\x80z\0\7\0 and more", 27);
	for (const auto &[letter, name, line] : {
			 std::tuple{written.Read<Letter>(), "Zoë", "a\nb"},
			 std::tuple{ReadLetter(read), "too ", "a\nb?z"},
		 }) {
		ASSERT_TRUE(letter.has_value());
		EXPECT_EQ(letter->name, name);
		EXPECT_EQ(letter->lines, std::vector<std::string>{line});
		EXPECT_EQ(letter->end, 7);
	}
}

TEST(Packets, AreRefusedWhenTheyHoldMoreOrLessThanTheySay)
{
	using namespace std::string_literals;
	EXPECT_TRUE(ReadLetter("\0\2\0\0\0\0"s).has_value());
	EXPECT_FALSE(ReadLetter("\0\3\0\0\0\0\0"s).has_value()) << "too many lines";
	// The number at the end has one byte of its two.
	EXPECT_FALSE(ReadLetter("\0\2\0\0\0"s).has_value());
	EXPECT_FALSE(ReadLetter("").has_value());

	// In turn: nothing, less than a header, a size of 4 for three bytes, a size of 3 for four.
	for (const std::vector<uint8_t> &bytes : std::vector<std::vector<uint8_t>>{{}, {2, 0}, {4, 0, 5}, {3, 0, 5, 1}}) {
		EXPECT_FALSE(Packet::FromBytes(bytes).has_value());
	}
}
