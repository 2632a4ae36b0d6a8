/**
 * Archives: what stands behind a record's procedure while it is saved, loaded, hashed or printed.
 *
 * Every record has one procedure for all of that. It names the record's parts in the order of the file, and the archive
 * decides the direction and the version:
 *
 *     static void SaveLoadCompany(Archive &archive, Company &c)
 *     {
 *         SlObject(archive, &c, _company_desc);
 *         for (EconomyQuarter &quarter : c.history) SlObject(archive, &quarter, _company_economy_desc);
 *     }
 *     static void PLYR(Archive &archive) { SlPool<Company>(archive, SaveLoadCompany); }
 *
 * Invariants: what a saving archive hears follows from the state alone. While loading, links between objects are empty;
 * they are set when all chunks are read, so a procedure never follows one.
 */
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <vector>

#include "base/log.h"
#include "base/strings_type.h"
#include "saveload/fields.h"
#include "saveload/savegame_version.h"

struct ChunkHandler;

/** Why a game can't be saved or loaded; thrown. */
struct SaveLoadError {
	StringID reason;
	std::string detail;
};

/** Gives up saving or loading. */
[[noreturn]] void SlError(StringID reason, std::string detail = {});
/** The file tells nonsense. */
[[noreturn]] void SlErrorCorrupt(std::string detail);

class Archive {
public:
	virtual ~Archive() = default;

	bool IsLoading() const { return this->is_loading; }
	/** Of the savegame: it decides which fields there are. */
	const SavegameVersion &Version() const { return this->version; }
	/** Whether it leaves out what each machine has for itself. */
	bool OnlyShared() const { return this->only_shared; }

	/** The fields of a smaller record follow; `number` tells several of one name apart, or is -1, as below. */
	virtual void Part(const char *name, int number) = 0;
	virtual void Field(const SaveLoad &row, void *address) = 0;
	/** A value, cut to what the type holds. */
	virtual void Number(const char *name, int number, FileType type, int64_t &value) = 0;
	virtual void Text(const char *name, std::string &text) = 0;
	/** Bytes that mean nothing, or are of no use here. */
	virtual void Gap(size_t bytes) = 0;
	/** Many bytes at once, as they lie in the file. */
	virtual void Bytes(std::span<uint8_t> bytes) = 0;

	/* While saving. */
	virtual void Chunk(const ChunkHandler &chunk) = 0;
	/** The next object of an array has this number. */
	virtual void SetArrayIndex(unsigned index) = 0;

	/* While loading. */
	/** The number of the next object of an array; nothing after the last one. */
	virtual std::optional<unsigned> IterateArray() = 0;
	/** What is left of the object, or of the chunk if it has no objects. */
	virtual size_t BytesLeft() const = 0;
	/** So many bytes of memory are about to be taken for a record; a file that wants too much is refused. */
	virtual void TakeMemory(size_t bytes) = 0;

protected:
	explicit Archive(bool is_loading, bool only_shared = false, const SavegameVersion &version = {})
		: is_loading(is_loading), only_shared(only_shared), version(version)
	{
	}

private:
	const bool is_loading;
	const bool only_shared;
	const SavegameVersion version;
};

/** Listens while a game is saved; a record's fields become single values. */
class SaveListener : public Archive {
public:
	void Part(const char *, int) override {}
	void Field(const SaveLoad &row, void *address) override;
	void Number(const char *name, int number, FileType type, int64_t &value) override = 0;
	/** An object's number plus one, or 0. */
	virtual void Reference(const char *name, int number, ReferenceKind kind, uint32_t value) = 0;
	void Gap(size_t) override {}
	void Bytes(std::span<uint8_t>) override {}

	std::optional<unsigned> IterateArray() final { return std::nullopt; }
	size_t BytesLeft() const final { return 0; }
	void TakeMemory(size_t) final {}

protected:
	explicit SaveListener(bool only_shared = false, const SavegameVersion &version = {})
		: Archive(false, only_shared, version)
	{
	}

private:
	template <class T>
	void List(const SaveLoad &row, const void *address);
};

/* What the procedures call. */

/** All fields of a record; a part of the element's main record has a name. */
void SlObject(Archive &archive, void *object, SaveLoadTable table, const char *part = nullptr, int number = -1);
/** Global variables. */
inline void SlGlobList(Archive &archive, SaveLoadTable table) { SlObject(archive, nullptr, table); }
/** A setting of the running game. */
void SlSetting(Archive &archive, const SettingDesc &row);

/** A single number that no table tells. */
template <class T>
void SlNumber(Archive &archive, const char *name, int number, FileType type, T &variable)
{
	int64_t value = static_cast<int64_t>(variable);
	archive.Number(name, number, type, value);
	if (archive.IsLoading()) variable = static_cast<T>(value);
}

/** Numbers up to the end of the object, or of the chunk. */
template <class T>
void SlNumbers(Archive &archive, const char *name, FileType type, std::vector<T> &numbers)
{
	if (archive.IsLoading()) {
		const size_t count = archive.BytesLeft() / FileTypeSize(type);
		archive.TakeMemory(count * sizeof(T));
		numbers.resize(count);
	}
	int place = 0;
	for (T &number : numbers) SlNumber(archive, name, place++, type, number);
}

/** Makes the object of a pool that an element is about. */
template <class T, class... Args>
T *SlCreate(Archive &archive, unsigned index, Args... args)
{
	archive.TakeMemory(sizeof(T));
	return T::CreateAt(index, args...);
}

/** All objects of a pool: `record` is the procedure of one, `make` finds or makes the one to be loaded. */
template <class T, std::invocable<Archive &, T &> Record>
void SlPool(Archive &archive, Record record, T *(*make)(Archive &archive, unsigned index) = SlCreate<T>)
{
	while (const std::optional<unsigned> index = archive.IterateArray()) record(archive, *make(archive, *index));
	if (archive.IsLoading()) return;
	for (T *object : T::Iterate()) {
		archive.SetArrayIndex(object->index);
		record(archive, *object);
	}
}
/** The same for objects that a single table describes. */
template <class T>
void SlPool(Archive &archive, SaveLoadTable table, T *(*make)(Archive &archive, unsigned index) = SlCreate<T>)
{
	SlPool<T>(
		archive, [table](Archive &to, T &object) { SlObject(to, &object, table); }, make);
}

/** The records of a list of fixed length, by their places; what a file has beyond its end is dropped. */
void SlRows(Archive &archive, auto &records, SaveLoadTable table)
{
	while (const std::optional<unsigned> index = archive.IterateArray()) {
		if (*index < std::size(records)) {
			SlObject(archive, &records[*index], table);
		} else {
			archive.Gap(archive.BytesLeft());
		}
	}
	if (archive.IsLoading()) return;
	unsigned place = 0;
	for (auto &record : records) {
		archive.SetArrayIndex(place++);
		SlObject(archive, &record, table);
	}
}
/** The records of a list that is as long as the file tells. */
template <class T>
void SlList(Archive &archive, std::vector<T> &records, SaveLoadTable table)
{
	if (!archive.IsLoading()) return SlRows(archive, records, table);
	records.clear();
	while (archive.IterateArray()) {
		archive.TakeMemory(sizeof(T));
		SlObject(archive, &records.emplace_back(), table);
	}
}

/** Calls a function with some value of the type. */
template <class F>
auto WithMemoryType(MemoryType type, F call)
{
	switch (type) {
		case MemoryType::BOOL: return call(bool{});
		case MemoryType::I8: return call(int8_t{});
		case MemoryType::U8: return call(uint8_t{});
		case MemoryType::I16: return call(int16_t{});
		case MemoryType::U16: return call(uint16_t{});
		case MemoryType::I32: return call(int32_t{});
		case MemoryType::U32: return call(uint32_t{});
		case MemoryType::I64: return call(int64_t{});
		case MemoryType::U64: return call(uint64_t{});
		case MemoryType::NONE: break;
	}
	NOT_REACHED();
}

/* Numbers in memory, whatever their type. */
int64_t ReadValue(const void *address, MemoryType type);
void WriteValue(void *address, MemoryType type, int64_t value);
int MemoryTypeSize(MemoryType type);

/** How a pointer to an object is saved: its number plus one, 0 for none. */
uint32_t ReferenceToInt(const void *object, ReferenceKind kind);
/** The object that a number means; refuses one that doesn't exist. */
void *IntToReference(uint32_t number, ReferenceKind kind);
