/**
 * What identifies a file's bytes.
 *
 * Pictures, sounds and add-ons are megabytes, and all are checked at each start. So the digests are kept from one start
 * to the next, and a file is only read again when its place, its size or the time of its last change is another.
 */
#pragma once

#include <optional>
#include <string>

#include "base/md5.h"
#include "files/fileio.h"

/** Nothing when the file can't be opened. */
std::optional<Md5Digest> CalcFileMD5(const std::string &filename, Subdirectory subdir);

/** Of so many bytes from where a file stands. */
Md5Digest CalcMD5(FILE *file, size_t size);

/** Writes down the digests that were asked for since the program's start, when there are new ones. */
void KeepDigests();
