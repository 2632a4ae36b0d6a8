/**
 * What is particular to each kind of base set.
 */
#pragma once

#include "gfx/base_media.h"

struct KindWords {
	const char *kind; ///< as messages call it
	const char *extension;
	bool in_archives;
};
template <class T>
inline constexpr KindWords WORDS = {};
template <>
inline constexpr KindWords WORDS<GraphicsSet> = {"graphics", ".qbg", true};
template <>
inline constexpr KindWords WORDS<SoundsSet> = {"sounds", ".qbs", true};
template <>
inline constexpr KindWords WORDS<MusicSet> = {"music", ".qbm", false};
