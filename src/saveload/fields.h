/**
 * Tables of fields: what is saved of each record.
 *
 * A table has a row for every field in every form in which some version of the game wrote it, in the order of the file.
 * Type and place in memory come from the record itself, so a row only tells the type in the file and the versions:
 *
 *     constexpr auto _depot_desc = FieldsOf<Depot>(
 *         FIELD(tile, U16, 0, 5),  // versions 0 to 5
 *         FIELD(tile, U32, 6),     // from version 6 on
 *         FIELD(town, U16));       // always
 *
 * Invariant: rows stay for ever, since old savegames are read by them. A field that goes gets a last version, and a new
 * one comes behind the others with its first version.
 */
#pragma once

#include <array>
#include <cstdint>
#include <list>
#include <span>
#include <string>
#include <type_traits>
#include <utility>

#include "base/money.h"
#include "settings/setting_desc.h"

struct CargoPacket;
struct EngineRenew;
struct Order;
struct OrderList;
struct RoadStop;
struct Town;
struct Vehicle;

/** How a field lies in savegames. Numbers have their highest byte first. */
enum class FileType : uint8_t {
	I8,
	U8,
	I16,
	U16,
	I32,
	U32,
	I64,
	U64,
	STRING_ID,     ///< 16 bits; texts of old versions had other numbers
	TEXT,          ///< its length and its bytes
	REFERENCE,     ///< an object's number plus one; 0 for none
	OLD_REFERENCE, ///< the same; the first versions saved a vehicle's plain number
	REFERENCES,    ///< a count and as many references
	GAP,           ///< bytes that mean nothing, or nothing any more
	MARK,          ///< a byte that tells the kind of record; who loads it has read it before
	INCLUDED,      ///< another table's fields
};

/** The bytes of a number or reference in savegames; 0 for what has no fixed length. */
constexpr int FileTypeSize(FileType type)
{
	switch (type) {
		case FileType::I8:
		case FileType::U8:
		case FileType::MARK: return 1;
		case FileType::I16:
		case FileType::U16:
		case FileType::STRING_ID: return 2;
		case FileType::I32:
		case FileType::U32:
		case FileType::REFERENCE:
		case FileType::OLD_REFERENCE: return 4;
		case FileType::I64:
		case FileType::U64: return 8;
		default: return 0;
	}
}

/** How a number lies in memory. */
enum class MemoryType : uint8_t {
	BOOL,
	I8,
	U8,
	I16,
	U16,
	I32,
	U32,
	I64,
	U64,
	NONE, ///< no number
};

/** The pool that a reference leads to. */
enum ReferenceKind : uint8_t {
	REF_ORDER,
	REF_VEHICLE,
	REF_TOWN,
	REF_ROADSTOP,
	REF_ENGINE_RENEW,
	REF_CARGO_PACKET,
	REF_ORDERLIST,
	REF_NONE,
};

constexpr ReferenceKind KindOfReference(const Order *) { return REF_ORDER; }
constexpr ReferenceKind KindOfReference(const Vehicle *) { return REF_VEHICLE; }
constexpr ReferenceKind KindOfReference(const Town *) { return REF_TOWN; }
constexpr ReferenceKind KindOfReference(const RoadStop *) { return REF_ROADSTOP; }
constexpr ReferenceKind KindOfReference(const EngineRenew *) { return REF_ENGINE_RENEW; }
constexpr ReferenceKind KindOfReference(const CargoPacket *) { return REF_CARGO_PACKET; }
constexpr ReferenceKind KindOfReference(const OrderList *) { return REF_ORDERLIST; }

constexpr uint16_t LAST_VERSION = 255; ///< of a row that still counts

struct SaveLoad;
using SaveLoadTable = std::span<const SaveLoad>;

/** One field. */
struct SaveLoad {
	const char *name; ///< for the readable dump
	FileType file;
	MemoryType memory = MemoryType::NONE;
	ReferenceKind reference = REF_NONE;
	bool is_local = false; ///< each machine has its own: it tells nothing of the game's state
	uint16_t count = 1;    ///< elements of an array; bytes of a gap; a mark's value
	uint16_t since = 0;
	uint16_t until = LAST_VERSION;
	void *(*address)(void *object) = nullptr; ///< where the (first) value is
	SaveLoadTable included = {};

	constexpr bool IsInVersion(int version) const { return this->since <= version && version <= this->until; }
};

namespace fields {

/** A row before it knows its record; `Get` finds the field in one. */
template <class Get>
struct Unbound {
	SaveLoad row;
	Get get;
};

template <class T>
constexpr MemoryType MemoryTypeOf()
{
	if constexpr (std::is_same_v<T, bool>) {
		return MemoryType::BOOL;
	} else if constexpr (std::is_same_v<T, Money>) {
		return MemoryType::I64;
	} else if constexpr (std::is_enum_v<T>) {
		return MemoryTypeOf<std::underlying_type_t<T>>();
	} else {
		static_assert(std::is_integral_v<T>, "only numbers, texts and references can be saved");
		constexpr int SIZE_CLASS = sizeof(T) == 8 ? 3 : sizeof(T) / 2;
		return static_cast<MemoryType>(
			static_cast<int>(MemoryType::I8) + 2 * SIZE_CLASS + (std::is_unsigned_v<T> ? 1 : 0));
	}
}

/** Arrays, also arrays of arrays, by their first element and the number of all. */
template <class T>
struct Elements {
	using Type = T;
	static constexpr unsigned COUNT = 1;
	static void *First(T &value) { return &value; }
};
template <class T, size_t N>
struct Elements<T[N]> {
	using Type = typename Elements<T>::Type;
	static constexpr unsigned COUNT = N * Elements<T>::COUNT;
	static void *First(T (&values)[N]) { return Elements<T>::First(values[0]); }
};
template <class T, size_t N>
struct Elements<std::array<T, N>> {
	using Type = typename Elements<T>::Type;
	static constexpr unsigned COUNT = N * Elements<T>::COUNT;
	static void *First(std::array<T, N> &values) { return Elements<T>::First(values[0]); }
};

template <class T>
inline constexpr bool IS_LIST = false;
template <class T>
inline constexpr bool IS_LIST<std::list<T>> = true;

/** Gives a row what the type of its field tells, and refuses a type in the file that does not fit it. */
template <class Record, class Base, class Get>
constexpr SaveLoad Bind(Unbound<Get> field)
{
	using Field = std::remove_reference_t<std::invoke_result_t<Get, Record *>>;
	SaveLoad row = field.row;
	row.address = [](void *object) {
		return Elements<Field>::First(Get{}(static_cast<Record *>(static_cast<Base *>(object))));
	};

	bool fits;
	if constexpr (std::is_same_v<Field, std::string>) {
		fits = row.file == FileType::TEXT || row.file == FileType::STRING_ID;
		row.count = 1;
	} else if constexpr (std::is_pointer_v<Field>) {
		fits = row.file == FileType::REFERENCE || row.file == FileType::OLD_REFERENCE;
		row.reference = KindOfReference(Field{});
		row.count = 1;
	} else if constexpr (IS_LIST<Field>) {
		fits = row.file == FileType::REFERENCES;
		row.reference = KindOfReference(typename Field::value_type{});
		row.count = 1;
	} else {
		fits = row.file <= FileType::STRING_ID && row.count <= Elements<Field>::COUNT;
		row.memory = MemoryTypeOf<typename Elements<Field>::Type>();
		if (row.count == 0) row.count = Elements<Field>::COUNT;
	}
	if (!fits) throw "the type in the file does not fit the field";
	return row;
}

template <class Record, class Base>
constexpr SaveLoad Bind(SaveLoad row)
{
	return row;
}

template <class Get>
constexpr Unbound<Get> Row(
	const char *name, Get get, FileType file, uint16_t since = 0, uint16_t until = LAST_VERSION, uint16_t count = 0)
{
	return {{.name = name, .file = file, .count = count, .since = since, .until = until}, get};
}

template <class Get>
constexpr Unbound<Get> Local(Unbound<Get> field)
{
	field.row.is_local = true;
	return field;
}

} // namespace fields

/** A table for a record. `Base` is the type by which objects are handed on, where that is not the record itself. */
template <class Record, class Base = Record, class... Rows>
constexpr std::array<SaveLoad, sizeof...(Rows)> FieldsOf(Rows... rows)
{
	return {fields::Bind<Record, Base>(rows)...};
}

/** The record of tables that describe global variables. */
struct Globals {};

/* Rows. Behind the type in the file: the first and the last version, where there are others. */
#define FIELD(path, ...)                                                                                               \
	fields::Row(                                                                                                       \
		#path, [](auto *object) -> auto & { return object->path; }, __VA_ARGS__)
/** Only the first elements of an array. */
#define FIRST_OF(path, number, file, since, until)                                                                     \
	fields::Row(                                                                                                       \
		#path, [](auto *object) -> auto & { return object->path; }, file, since, until, number)
/** A field that a function finds. */
#define FIELD_BY(function, name, ...)                                                                                  \
	fields::Row(                                                                                                       \
		name, [](auto *object) -> auto & { return function(object); }, __VA_ARGS__)
/** A global variable. */
#define GLOBAL(variable, ...)                                                                                          \
	fields::Row(                                                                                                       \
		#variable, [](auto *) -> auto & { return variable; }, __VA_ARGS__)
/** Another row whose value each machine has for itself. */
#define LOCAL(row) fields::Local(row)

/** Bytes without a meaning. */
constexpr SaveLoad SKIPPED(uint16_t bytes, uint16_t since = 0, uint16_t until = LAST_VERSION)
{
	return {.name = "", .file = FileType::GAP, .count = bytes, .since = since, .until = until};
}
/** The byte that tells what kind of record follows. */
constexpr SaveLoad KIND(uint8_t value) { return {.name = "kind", .file = FileType::MARK, .count = value}; }
constexpr SaveLoad INCLUDE(SaveLoadTable table) { return {.name = "", .file = FileType::INCLUDED, .included = table}; }
