/**
 * All icons by name: grids from assets/icons, and icons put together from grids and strips of track.
 *
 * A grid's name may end with "plain" (it gets no outline) or "on" (a part that is laid over another picture).
 */
#pragma once

#include <map>
#include <string>

#include "picture.h"

namespace art {

class Icons {
public:
	Icons();

	/** A finished icon; fails when there is none of that name. */
	const Picture &Get(const std::string &name) const { return this->icons.at(name); }

	/** A grid as it was written, without outline. */
	const Picture &Grid(const std::string &name) const { return this->grids.at(name); }

	/** The mouse pointer with an icon at its lower right; a wide icon shows its left part. */
	Picture Cursor(const Picture &icon) const;

private:
	void AddTracks();

	std::map<std::string, Picture> grids;
	std::map<std::string, Picture> icons;
};

} // namespace art
