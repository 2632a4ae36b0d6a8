/**
 * Files that are read byte by byte.
 */
#include "files/slots.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <utility>

#include "base/log.h"
#include "base/string_func.h"
#include "files/fileio.h"

namespace {

struct Slot {
	FileHandle file;
	size_t end = 0; ///< of the file, which may lie in an archive
	std::string shortname;
};

// One buffer serves all slots. Bytes from `next` to `end` are loaded but not yet handed out, and
// `pos` must stay the file offset that belongs to `end`; the position a caller sees is `pos` minus
// the unread bytes.
struct SlotReader {
	std::array<Slot, MAX_FILE_SLOTS> slots;
	FILE *active = nullptr;
	size_t active_end = 0;
	size_t pos = 0; ///< in the file, of the buffer's end
	std::array<uint8_t, 4096> buffer{};
	const uint8_t *next = buffer.data();
	const uint8_t *end = buffer.data();

	void Empty() { this->next = this->end = this->buffer.data(); }

	/** Whether the buffer holds a position, or ends there. */
	bool Holds(size_t position) const
	{
		// Counts consumed bytes too, so a short step back needs no disk access. With `pos` 5096
		// and 4096 bytes loaded, offsets 1000 to 5096 are held; an empty buffer holds `pos` alone.
		const size_t size = static_cast<size_t>(this->end - this->buffer.data());
		return position <= this->pos && position + size >= this->pos;
	}

	/** Reads what is there from `pos` on; behind a file in an archive comes another one, which is none of it. */
	size_t Read(void *ptr, size_t size)
	{
		if (this->active == nullptr || this->pos >= this->active_end) return 0;
		const size_t read = std::fread(ptr, 1, std::min(size, this->active_end - this->pos), this->active);
		this->pos += read;
		return read;
	}

	bool Refill()
	{
		const size_t size = this->Read(this->buffer.data(), this->buffer.size());
		this->next = this->buffer.data();
		this->end = this->next + size;
		return size > 0;
	}
};

SlotReader _fio;

} // namespace

void FioOpenFile(int slot, const std::string &filename)
{
	size_t size = 0;
	FileHandle file = FioFOpenFile(filename, "rb", DATA_DIR, &size);
	if (file == nullptr) usererror("Cannot open file '%s'", filename.c_str());

	Slot &opened = _fio.slots[slot];
	// The assignment below gives up the slot's old file, so `active` must not keep pointing at it.
	// Null also makes `FioSeekToFile` see a change and drop the old bytes.
	if (opened.file.get() == _fio.active) _fio.active = nullptr;
	opened.file = std::move(file);
	std::setvbuf(opened.file.get(), nullptr, _IONBF, 0); // there is a buffer here
	const size_t slash = filename.rfind('/');
	// "data/Ships.grf" becomes "/ships"; a name without '/' is kept from its first letter.
	opened.shortname = filename.substr(slash == std::string::npos ? 0 : slash);
	opened.shortname.resize(opened.shortname.size() - FileExtension(opened.shortname).size());
	strtolower(opened.shortname);

	// Positions count from the start of the file on disk, even inside an archive: an entry of 100
	// bytes at 1536 ends at 1636.
	const size_t start = static_cast<size_t>(std::ftell(opened.file.get()));
	opened.end = start + size;
	FioSeekToFile(static_cast<uint8_t>(slot), start);
}

void FioCloseAll()
{
	_fio.active = nullptr;
	_fio.Empty();
	for (Slot &slot : _fio.slots) slot = {};
}

const std::string &FioGetFilename(uint8_t slot) { return _fio.slots[slot].shortname; }

void FioSeekToFile(uint8_t slot, size_t pos)
{
	const Slot &wanted = _fio.slots[slot];
	if (_fio.active != wanted.file.get()) {
		_fio.active = wanted.file.get();
		_fio.Empty();
		// The emptied buffer still holds `pos` itself, so an old value equal to the target would
		// skip the `fseek`.
		_fio.pos = SIZE_MAX; // wherever another reader has left it
	}
	_fio.active_end = wanted.end;
	FioSeekTo(pos, SEEK_SET);
}

void FioSeekTo(size_t pos, int mode)
{
	if (mode == SEEK_CUR) pos += FioGetPos();
	if (_fio.Holds(pos)) {
		// With `pos` 5096 and a target of 5000, `next` lands 96 bytes before `end`.
		_fio.next = _fio.end - (_fio.pos - pos);
		return;
	}
	_fio.pos = pos;
	_fio.Empty();
	if (_fio.active != nullptr) std::fseek(_fio.active, static_cast<long>(_fio.pos), SEEK_SET);
}

size_t FioGetPos() { return _fio.pos - static_cast<size_t>(_fio.end - _fio.next); }

size_t FioBytesLeft()
{
	const size_t pos = FioGetPos();
	return _fio.active != nullptr && pos < _fio.active_end ? _fio.active_end - pos : 0;
}

uint8_t FioReadByte()
{
	// At the end of the file the position stays where it is, however many zeros are read.
	if (_fio.next == _fio.end && !_fio.Refill()) return 0;
	return *_fio.next++;
}

uint16_t FioReadWord()
{
	if (_fio.end - _fio.next >= 2) { // nearly always
		const uint8_t *const word = std::exchange(_fio.next, _fio.next + 2);
		return static_cast<uint16_t>(word[0] | word[1] << 8);
	}
	// The word may straddle two buffer fills. The low byte is read in a statement of its own
	// because the operands of `|` have no fixed order.
	const uint8_t low = FioReadByte();
	return static_cast<uint16_t>(low | FioReadByte() << 8);
}

uint32_t FioReadDword()
{
	const uint16_t low = FioReadWord();
	return low | static_cast<uint32_t>(FioReadWord()) << 16;
}

void FioSkipBytes(int n)
{
	if (n <= _fio.end - _fio.next) {
		_fio.next += n;
	} else {
		FioSeekTo(static_cast<size_t>(n), SEEK_CUR);
	}
}

void FioReadBlock(void *ptr, size_t size)
{
	uint8_t *to = static_cast<uint8_t *>(ptr);
	const size_t buffered = std::min<size_t>(size, _fio.end - _fio.next);
	to = std::copy_n(_fio.next, buffered, to);
	_fio.next += buffered;
	size -= buffered;
	if (size == 0) return;

	// The rest goes straight to the caller and moves `pos`, so bytes left in the buffer would be
	// taken for those of other offsets.
	_fio.Empty();
	const size_t read = _fio.Read(to, size);
	std::fill_n(to + read, size - read, 0);
}
