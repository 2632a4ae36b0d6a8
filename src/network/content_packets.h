/**
 * What the game and the content server say to each other.
 *
 * Client... goes to the server, Server... to the game; the numbers are protocol.
 */
#pragma once

#include "network/content_type.h"
#include "network/core/packet.h"

enum PacketContentType : uint8_t {
	PACKET_CONTENT_CLIENT_INFO_LIST,
	PACKET_CONTENT_CLIENT_INFO_ID,
	PACKET_CONTENT_CLIENT_INFO_EXTID,
	PACKET_CONTENT_CLIENT_INFO_EXTID_MD5,
	PACKET_CONTENT_SERVER_INFO,
	PACKET_CONTENT_CLIENT_CONTENT,
	PACKET_CONTENT_SERVER_CONTENT,
	PACKET_CONTENT_END,
};

/** Tell me of all that there is of a type. */
struct ContentClientInfoList {
	static constexpr uint8_t TYPE = PACKET_CONTENT_CLIENT_INFO_LIST;
	ContentType type = CONTENT_ALL_TYPES;
	uint32_t newgrf_version = 0; ///< of this program

	void Describe(PacketFields &fields) { fields.Numbers(this->type, this->newgrf_version); }
};

/** Numbers of things, as many as fit. */
template <uint8_t NUMBER>
struct ContentIDs {
	static constexpr uint8_t TYPE = NUMBER;
	static constexpr size_t MAX_COUNT = (MAX_PACKET_FIELDS_SIZE - sizeof(uint16_t)) / sizeof(ContentID);
	std::vector<ContentID> ids;

	void Describe(PacketFields &fields)
	{
		fields.List<uint16_t>(this->ids, MAX_COUNT, [](PacketFields &fields, ContentID &id) { fields.Numbers(id); });
	}
};
/** Tell me of these. */
using ContentClientInfoID = ContentIDs<PACKET_CONTENT_CLIENT_INFO_ID>;
/** Send me these. */
using ContentClientContent = ContentIDs<PACKET_CONTENT_CLIENT_CONTENT>;

/** Tell me of these things, whatever their numbers are; with MD5 sums, of these very versions. */
template <uint8_t NUMBER, bool EXACT>
struct ContentThings {
	static constexpr uint8_t TYPE = NUMBER;
	static constexpr size_t MAX_COUNT = EXACT ? 69 : 255; ///< as many as fit, or can be counted
	std::vector<ContentInfo> things;

	void Describe(PacketFields &fields)
	{
		fields.List<uint8_t>(this->things, MAX_COUNT, [](PacketFields &fields, ContentInfo &thing) {
			fields.Numbers(thing.type, thing.unique_id);
			if constexpr (EXACT) fields.Numbers(thing.md5sum);
		});
	}
};
using ContentClientInfoExtID = ContentThings<PACKET_CONTENT_CLIENT_INFO_EXTID, false>;
using ContentClientInfoExtIDMD5 = ContentThings<PACKET_CONTENT_CLIENT_INFO_EXTID_MD5, true>;

/** There is this. */
struct ContentServerInfo {
	static constexpr uint8_t TYPE = PACKET_CONTENT_SERVER_INFO;
	ContentInfo info;

	void Describe(PacketFields &fields);
};

/** Here comes a file. */
struct ContentServerFile {
	static constexpr uint8_t TYPE = PACKET_CONTENT_SERVER_CONTENT;
	static constexpr size_t FILE_NAME_LENGTH = 47;
	ContentType type = CONTENT_ALL_TYPES;
	ContentID id = 0;
	uint32_t file_size = 0;
	std::string file_name;

	void Describe(PacketFields &fields)
	{
		fields.Numbers(this->type, this->id, this->file_size);
		fields.Text(this->file_name, FILE_NAME_LENGTH);
	}
};

/** More of it; nothing more when it is complete. This has the same number. */
struct ContentServerData {
	static constexpr uint8_t TYPE = PACKET_CONTENT_SERVER_CONTENT;
	std::vector<uint8_t> bytes;

	void Describe(PacketFields &fields) { fields.Rest(this->bytes); }
};
