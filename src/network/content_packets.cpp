/** The record of a thing, as it travels. */
#include "network/content_packets.h"

void ContentServerInfo::Describe(PacketFields &fields)
{
	constexpr size_t NAME_LENGTH = 31; // also of a tag
	constexpr size_t VERSION_LENGTH = 15;
	constexpr size_t URL_LENGTH = 95;
	constexpr size_t DESCRIPTION_LENGTH = 511;
	constexpr size_t MAX_COUNT = 255; // of what it needs, and of tags

	ContentInfo &ci = this->info;
	fields.Numbers(ci.type, ci.id, ci.file_size);
	fields.Text(ci.name, NAME_LENGTH);
	fields.Text(ci.version, VERSION_LENGTH);
	fields.Text(ci.url, URL_LENGTH);
	fields.Text(ci.description, DESCRIPTION_LENGTH, SVS_ALLOW_NEWLINE);
	fields.Numbers(ci.unique_id, ci.md5sum);
	fields.List<uint8_t>(ci.dependencies, MAX_COUNT, [](PacketFields &fields, ContentID &id) { fields.Numbers(id); });
	fields.List<uint8_t>(
		ci.tags, MAX_COUNT, [](PacketFields &fields, std::string &tag) { fields.Text(tag, NAME_LENGTH); });
}
