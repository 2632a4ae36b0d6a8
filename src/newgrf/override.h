/**
 * Which houses, industries and industry tiles of add-ons stand at which number, and which built-in ones they replace.
 */
#pragma once

#include <cstdint>
#include <vector>

/** A number's owner. It lasts when its add-on is missing, and then the substitute stands there. */
struct EntityIDMapping {
	uint32_t grfid = 0; ///< 0 for a free number
	uint8_t local = 0;  ///< the add-on's own number
	uint8_t substitute = 0;

	bool operator==(const EntityIDMapping &) const = default;
};

class OverrideManagerBase {
public:
	/** Numbers below `builtin_count` are built in; `none_id` answers that there is none. */
	OverrideManagerBase(uint16_t builtin_count, uint16_t slot_count, uint16_t none_id);
	virtual ~OverrideManagerBase() = default;

	void ResetMapping();
	void ResetOverride();
	/** An add-on's thing takes the place of a built-in one, unless another's already does. */
	void Add(uint8_t local_id, uint32_t grfid, unsigned entity_type);

	virtual uint16_t AddEntityID(uint8_t local_id, uint32_t grfid, uint8_t substitute_id);
	virtual uint16_t GetID(uint8_t local_id, uint32_t grfid) const;
	/** A free number has none: a damaged savegame may say anything there. */
	uint16_t GetSubstituteID(uint16_t entity_id) const
	{
		const EntityIDMapping &slot = this->slots[entity_id];
		return slot.grfid != 0 ? slot.substitute : 0;
	}

	std::vector<uint16_t> override_local; ///< by built-in number
	std::vector<uint32_t> override_grf;
	uint16_t builtin_count;
	uint16_t slot_count;
	uint16_t none_id;
	std::vector<EntityIDMapping> slots; ///< by number; saved

protected:
	virtual bool CheckValidNewID(uint16_t) const { return true; }
};

struct HouseSpec;
struct IndustrySpec;
struct IndustryTileSpec;

class HouseOverrideManager final : public OverrideManagerBase {
public:
	using OverrideManagerBase::OverrideManagerBase;
	void SetEntitySpec(const HouseSpec *spec);
};

class IndustryOverrideManager final : public OverrideManagerBase {
public:
	using OverrideManagerBase::OverrideManagerBase;
	uint16_t AddEntityID(uint8_t local_id, uint32_t grfid, uint8_t substitute_id) override;
	uint16_t GetID(uint8_t local_id, uint32_t grfid) const override;
	void SetEntitySpec(IndustrySpec *spec);
};

class IndustryTileOverrideManager final : public OverrideManagerBase {
public:
	using OverrideManagerBase::OverrideManagerBase;
	void SetEntitySpec(const IndustryTileSpec *spec);

protected:
	bool CheckValidNewID(uint16_t id) const override { return id != 0xFF; }
};

extern HouseOverrideManager _house_mngr;
extern IndustryOverrideManager _industry_mngr;
extern IndustryTileOverrideManager _industile_mngr;

/** All numbers for add-ons are free. */
void ResetOverrideMappings();
