/**
 * Writes chunks as old versions did.
 *
 * The procedures of `saveload/` tell the running game, which stays as it is, by the rows of the old version. On the way
 * to the file each number becomes what it was then (`values.cpp`). Chunks that had another form have a procedure of
 * their own (`chunks.cpp`).
 */
#pragma once

#include <optional>

#include "saveload/save_archive.h"
#include "support/old/tiles.h"
#include "support/old_savegame.h"
#include "vehicle/order.h"

class OldArchive final : public SaveListener {
public:
	OldArchive(const SavegameVersion &version, const ChangeField &change);

	/** The type and body of a chunk. */
	std::string Write(const ChunkHandler &chunk);

	void Part(const char *name, int number) override;
	void Field(const SaveLoad &row, void *address) override;
	void Number(const char *name, int number, FileType type, int64_t &value) override;
	void Text(const char *name, std::string &text) override;
	void Reference(const char *name, int number, ReferenceKind kind, uint32_t value) override;
	void Gap(size_t bytes) override { this->to->Gap(bytes); }
	void Bytes(std::span<uint8_t> bytes) override { this->to->Bytes(bytes); }
	void Chunk(const ChunkHandler &chunk) override;
	void SetArrayIndex(unsigned index) override;

	/** The number that a name had in the chunk of names; 0 for none. */
	uint16_t NameNumber(const std::string &name);

	const std::vector<OldTile> tiles;
	std::vector<std::string> names;

private:
	void PutNumber(FileType type, int64_t value);

	const ChangeField &change;
	SaveArchive *to = nullptr;
	OldField field;
	FileType row_type = FileType::GAP;
};

/** What a field held then: `field.value` is today's value. */
void TurnValueBack(OldField &field, OldArchive &archive);

/** A chunk that had a form of its own; null for those that are told by the same procedure as today. */
const ChunkHandler *FindOldChunk(ChunkID id, const SavegameVersion &version);

/* Waypoints on rails were no stations, and had numbers of their own. */
bool IsOldWaypoint(StationID station);
uint16_t GetOldWaypointNumber(StationID station);

/** Before version 5.2 the orders of all vehicles stood in one row. */
uint16_t GetOldOrderPlace(OrderID order);

/** An order as it was told then. */
struct OldOrder {
	uint8_t type = 0;
	uint8_t flags = 0;
	uint16_t dest = 0;
};
OldOrder TurnOrderBack(const Order &order, VehicleType vehicle, const SavegameVersion &version);
