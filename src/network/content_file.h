/**
 * A file that is being downloaded: it is unpacked as it comes, checked, and put where the game finds it.
 *
 * Invariant: until all of it is here and is what its record says, it has no name under which anybody would look for it,
 * and it goes with its owner.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include <zlib.h>

#include "base/strings_type.h"
#include "files/fileio.h"
#include "network/content_type.h"

class ContentFile {
public:
	/** `name` comes from outside; it tells how the file will be called. */
	ContentFile(const ContentInfo &ci, const std::string &name);
	~ContentFile();
	ContentFile(const ContentFile &) = delete;
	ContentFile &operator=(const ContentFile &) = delete;

	/** Deletes what programs left that were killed during a download. */
	static void RemoveLeftovers();

	/** The next bytes, as they are sent. */
	void Append(std::span<const uint8_t> bytes);
	/** That was all: from now on the file can be used, unless there is a fault. */
	void Install();

	/** The record, with the file's name. */
	const ContentInfo &Info() const { return this->info; }
	uint64_t Received() const { return this->received; }
	/** What the player should know; 0 as long as all is well. */
	StringID Fault() const { return this->fault; }

private:
	void Unpack(std::span<const uint8_t> bytes);
	/** A path for it in its folder that nothing else has, without extension. */
	std::string FindFreePath() const;
	bool PutInPlace() const;

	ContentInfo info;
	TemporaryFile unpacked;
	z_stream stream = {};
	bool is_complete = false; ///< the stream has come to its end
	uint64_t received = 0;    ///< bytes, as they are sent
	uint64_t written = 0;
	StringID fault = 0;
};
