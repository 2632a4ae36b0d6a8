/**
 * Files that are read byte by byte: pictures, sounds, add-ons.
 *
 * A slot keeps a file open under a small number. One slot is active at a time, and all reading continues there;
 * who changes between files calls `FioSeekToFile` first. Behind the end of a file there are zeros.
 */
#pragma once

#include <cstdint>
#include <string>

inline constexpr int MAX_FILE_SLOTS = 64;

/** Opens a file of the data folder and makes its slot the active one; the program ends when there is no such file. */
void FioOpenFile(int slot, const std::string &filename);
void FioCloseAll();

/** The name behind the last '/' with that '/', without extension and in lower case. */
const std::string &FioGetFilename(uint8_t slot);

/** Makes a slot active and continues at a position of its file. */
void FioSeekToFile(uint8_t slot, size_t pos);

/** Continues elsewhere in the active file; `mode` is SEEK_SET or SEEK_CUR. */
void FioSeekTo(size_t pos, int mode);
size_t FioGetPos();
/** How many bytes of the active file follow. */
size_t FioBytesLeft();

uint8_t FioReadByte();
uint16_t FioReadWord();
uint32_t FioReadDword();
void FioSkipBytes(int n);
void FioReadBlock(void *ptr, size_t size);
