/**
 * House tiles, and the town that houses, roads and statues belong to.
 *
 * Bytes: m1 random bits; m2 the town; m3 bit 7 completed, 6 the type's highest bit, 5 the animation's highest, 0-4
 * triggers of add-ons; m4 the type; m5 of building sites bits 0-2 counter and 3-4 stage, else the age in years; m6 bits
 * 2-7 animation, or height of the lift; m7 countdown of add-ons, or bit 0 the lift moves, and 1-3 the floor it goes to.
 */
#pragma once

#include "grid/tile_map.h"
#include "town/town_type.h"

constexpr unsigned TOWN_HOUSE_COMPLETED = 3; ///< the last building stage

/** The town of a house, a road that is no depot (INVALID_TOWN for none), or a statue. */
inline TownID GetTownIndex(TileIndex tile) { return _m[tile].m2; }
inline void SetTownIndex(TileIndex tile, TownID town) { _m[tile].m2 = town; }

/** The type that was built; `GetHouseType` looks up what an add-on has put in its place. */
inline HouseID GetCleanHouseType(TileIndex tile) { return _m[tile].m4 | GB(_m[tile].m3, 6, 1) << 8; }
inline void SetHouseType(TileIndex tile, HouseID house)
{
	_m[tile].m4 = GB(house, 0, 8);
	SB(_m[tile].m3, 6, 1, GB(house, 8, 1));
}

inline bool IsHouseCompleted(TileIndex tile) { return HasBit(_m[tile].m3, 7); }
inline void SetHouseCompleted(TileIndex tile, bool completed) { SB(_m[tile].m3, 7, 1, completed); }

/** 0 to 3. */
inline unsigned GetHouseBuildingStage(TileIndex tile)
{
	return IsHouseCompleted(tile) ? TOWN_HOUSE_COMPLETED : GB(_m[tile].m5, 3, 2);
}
/** Steps within the stage, 0 to 7; 0 for a completed house. */
inline unsigned GetHouseConstructionTick(TileIndex tile) { return IsHouseCompleted(tile) ? 0 : GB(_m[tile].m5, 0, 3); }
/** Builds on; after the last step the house is completed, and its age has to be reset. */
inline void IncHouseConstructionTick(TileIndex tile)
{
	SB(_m[tile].m5, 0, 5, GB(_m[tile].m5, 0, 5) + 1);
	if (GB(_m[tile].m5, 3, 2) == TOWN_HOUSE_COMPLETED) SetHouseCompleted(tile, true);
}

/** Years since a house was completed; stops at 255. */
inline uint8_t GetHouseAge(TileIndex tile) { return IsHouseCompleted(tile) ? _m[tile].m5 : 0; }
inline void ResetHouseAge(TileIndex tile) { _m[tile].m5 = 0; }
inline void IncrementHouseAge(TileIndex tile)
{
	if (IsHouseCompleted(tile) && _m[tile].m5 < 0xFF) _m[tile].m5++;
}

/* What add-ons keep in a house. */
inline uint8_t GetHouseRandomBits(TileIndex tile) { return _m[tile].m1; }
inline void SetHouseRandomBits(TileIndex tile, uint8_t bits) { _m[tile].m1 = bits; }
inline unsigned GetHouseTriggers(TileIndex tile) { return GB(_m[tile].m3, 0, 5); }
inline void SetHouseTriggers(TileIndex tile, unsigned triggers) { SB(_m[tile].m3, 0, 5, triggers); }
inline uint8_t GetHouseProcessingTime(TileIndex tile) { return _me[tile].m7; }
inline void SetHouseProcessingTime(TileIndex tile, uint8_t time) { _me[tile].m7 = time; }
inline unsigned GetHouseAnimationFrame(TileIndex tile) { return GB(_m[tile].m6, 2, 6) | GB(_m[tile].m3, 5, 1) << 6; }
inline void SetHouseAnimationFrame(TileIndex tile, unsigned frame)
{
	SB(_m[tile].m6, 2, 6, GB(frame, 0, 6));
	SB(_m[tile].m3, 5, 1, GB(frame, 6, 1));
}

/* The lift of the built-in office towers: six steps to each of its seven floors. */
inline unsigned GetLiftPosition(TileIndex tile) { return GB(_m[tile].m6, 2, 6); }
inline void SetLiftPosition(TileIndex tile, unsigned position) { SB(_m[tile].m6, 2, 6, position); }
inline bool LiftHasDestination(TileIndex tile) { return HasBit(_me[tile].m7, 0); }
inline unsigned GetLiftDestination(TileIndex tile) { return GB(_me[tile].m7, 1, 3); }
inline void SetLiftDestination(TileIndex tile, unsigned floor) { SB(_me[tile].m7, 0, 4, floor << 1 | 1); }
inline void HaltLift(TileIndex tile) { SB(_me[tile].m7, 0, 4, 0); }

/** One tile of a house; with the last stage it is completed. */
inline void MakeHouseTile(TileIndex tile, TownID town, unsigned counter, unsigned stage, HouseID house,
	uint8_t random_bits, uint8_t processing_time)
{
	const bool completed = stage == TOWN_HOUSE_COMPLETED;
	MakeTile(tile, MP_HOUSE, random_bits,
		{.m2 = town, .m5 = static_cast<uint8_t>(completed ? 0 : stage << 3 | counter), .m7 = processing_time});
	SetHouseType(tile, house);
	SetHouseCompleted(tile, completed);
}
