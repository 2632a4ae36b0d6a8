/**
 * What differs between kinds of downloads: their place, how they are told apart, and who has to know of new ones.
 */
#pragma once

#include <map>
#include <string>

#include "files/tar.h"
#include "network/content_type.h"

struct ContentKind {
	/** The files of an archive, by name. */
	using Files = std::map<std::string, TarFileListEntry>;

	Subdirectory folder;
	/** Whether it is installed, with `exact` in this very version. */
	bool (*is_installed)(const ContentInfo &ci, bool exact);
	/** Whether it is what an archive holds. Nothing of the archive is run for that. */
	bool (*is_in)(const Files &files, const ContentInfo &ci);
	/** Makes the lists of what is installed anew, and tells the windows. */
	void (*renew)();
};

/** Of a valid type. */
const ContentKind &GetContentKind(ContentType type);
