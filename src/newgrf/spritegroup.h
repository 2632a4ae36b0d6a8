/**
 * Sprite groups: the graphs by which add-ons choose pictures and answer callbacks.
 *
 * Whoever wants to know something about a thing makes a resolver for it, which walks from the thing's root group to the
 * last one. Groups on the way compute and choose by the resolver's variables; the last one holds the pictures or the
 * answer. Invariant: groups live from one loading of the add-ons to the next, and never change in between.
 */
#pragma once

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "gfx/sprite_type.h"
#include "newgrf/addon_type.h"

struct DrawTileSprites;
struct GRFFile;
struct PersistentStorageArray;
struct RealSpriteGroup;
class ResolverObject;
struct SpriteGroup;

using SpriteGroupID = uint32_t;
using SpriteGroupPool = Pool<SpriteGroup, SpriteGroupID, 1024, 1 << 30>;
extern SpriteGroupPool _spritegroup_pool;

/*
 * Things that look different by cargo have a root group for each; behind them stand those for no cargo in particular.
 */
constexpr uint8_t CT_DEFAULT = NUM_CARGO;
constexpr uint8_t CT_PURCHASE = NUM_CARGO + 1;   ///< for lists, without a vehicle or station
constexpr uint8_t CT_DEFAULT_NA = NUM_CARGO + 2; ///< stations: nothing waits that has a group

enum SpriteGroupType : uint8_t {
	SGT_REAL,
	SGT_DETERMINISTIC,
	SGT_RANDOMIZED,
	SGT_CALLBACK,
	SGT_RESULT,
	SGT_TILELAYOUT,
	SGT_INDUSTRY_PRODUCTION,
};

/** Whose variables and random bits a group looks at. */
enum VarSpriteGroupScope : uint8_t {
	VSG_SCOPE_SELF,
	VSG_SCOPE_PARENT,   ///< the front of a vehicle, the town of a house, the industry of a tile
	VSG_SCOPE_RELATIVE, ///< a part of the same vehicle, counted from this one
};

struct SpriteGroup : SpriteGroupPool::PoolItem<&_spritegroup_pool> {
	const SpriteGroupType type;

	explicit SpriteGroup(SpriteGroupType type) : type(type) {}
	virtual ~SpriteGroup() = default;

	/** The last group on the way, or null when it leads nowhere. Only ResolverObject::Walk calls it. */
	virtual const SpriteGroup *Resolve(ResolverObject &) const { return this; }
	/** The first picture; 0 for none. */
	virtual SpriteID GetResult() const { return 0; }
	virtual uint8_t GetNumResults() const { return 0; }
	virtual std::optional<uint16_t> GetCallbackResult() const { return {}; }
};

/** Pictures by how much is loaded; the resolver knows how to choose. */
struct RealSpriteGroup final : SpriteGroup {
	std::vector<const SpriteGroup *> loaded;
	std::vector<const SpriteGroup *> loading;

	RealSpriteGroup() : SpriteGroup(SGT_REAL) {}
	const SpriteGroup *Resolve(ResolverObject &object) const override;
};

enum DeterministicSpriteGroupSize : uint8_t {
	DSG_SIZE_BYTE,
	DSG_SIZE_WORD,
	DSG_SIZE_DWORD,
};

enum DeterministicSpriteGroupAdjustType : uint8_t {
	DSGA_TYPE_NONE,
	DSGA_TYPE_DIV,
	DSGA_TYPE_MOD,
	DSGA_TYPE_ADD, ///< only adds
};

/** How a step joins the value with the result so far; what add-ons compute is cut to the group's size. */
enum DeterministicSpriteGroupAdjustOperation : uint8_t {
	DSGA_OP_ADD,
	DSGA_OP_SUB,
	DSGA_OP_SMIN, ///< with signs, as all that begin with S
	DSGA_OP_SMAX,
	DSGA_OP_UMIN, ///< without signs, as all that begin with U
	DSGA_OP_UMAX,
	DSGA_OP_SDIV,
	DSGA_OP_SMOD,
	DSGA_OP_UDIV,
	DSGA_OP_UMOD,
	DSGA_OP_MUL,
	DSGA_OP_AND,
	DSGA_OP_OR,
	DSGA_OP_XOR,
	DSGA_OP_STO,  ///< stores the result in a temporary register
	DSGA_OP_RST,  ///< takes the value
	DSGA_OP_STOP, ///< stores the result for good
	DSGA_OP_ROR,
	DSGA_OP_SCMP, ///< 0, 1 or 2: less, equal, more
	DSGA_OP_UCMP,
	DSGA_OP_END,
};

constexpr uint8_t VAR_SUBROUTINE = 0x7E; ///< no variable: another group is asked

/** One step of a computation: a variable is cut to size, and joined with what there is. */
struct DeterministicSpriteGroupAdjust {
	DeterministicSpriteGroupAdjustOperation operation = DSGA_OP_ADD;
	DeterministicSpriteGroupAdjustType type = DSGA_TYPE_NONE;
	uint8_t variable = 0;
	uint8_t parameter = 0;
	uint8_t shift_num = 0;
	uint32_t and_mask = 0;
	uint32_t add_val = 0;                    ///< with its sign, whatever the group's size
	uint32_t divmod_val = 0;                 ///< never 0 where it is needed
	const SpriteGroup *subroutine = nullptr; ///< its answer is the variable
};

/** The way on for results from `low` to `high`. */
struct DeterministicSpriteGroupRange {
	const SpriteGroup *group = nullptr;
	uint32_t low = 0;
	uint32_t high = 0;
};

/** Computes a number and chooses by it; without ranges the number is the answer. */
struct DeterministicSpriteGroup final : SpriteGroup {
	VarSpriteGroupScope var_scope = VSG_SCOPE_SELF;
	DeterministicSpriteGroupSize size = DSG_SIZE_BYTE;
	std::vector<DeterministicSpriteGroupAdjust> adjusts;
	std::vector<DeterministicSpriteGroupRange> ranges;
	const SpriteGroup *default_group = nullptr;

	DeterministicSpriteGroup() : SpriteGroup(SGT_DETERMINISTIC) {}
	const SpriteGroup *Resolve(ResolverObject &object) const override;
};

enum RandomizedSpriteGroupCompareMode : uint8_t {
	RSG_CMP_ANY, ///< one of the triggers is enough to draw the bits again
	RSG_CMP_ALL,
};

/** Chooses by random bits. */
struct RandomizedSpriteGroup final : SpriteGroup {
	VarSpriteGroupScope var_scope = VSG_SCOPE_SELF;
	RandomizedSpriteGroupCompareMode cmp_mode = RSG_CMP_ANY;
	uint8_t triggers = 0;
	uint8_t count = 0; ///< for VSG_SCOPE_RELATIVE
	uint8_t lowest_randbit = 0;
	std::vector<const SpriteGroup *> groups; ///< a power of two of them; else some are never chosen

	RandomizedSpriteGroup() : SpriteGroup(SGT_RANDOMIZED) {}
	const SpriteGroup *Resolve(ResolverObject &object) const override;
};

struct CallbackResultSpriteGroup final : SpriteGroup {
	std::optional<uint16_t> callback_result; ///< of 15 bits

	explicit CallbackResultSpriteGroup(std::optional<uint16_t> result)
		: SpriteGroup(SGT_CALLBACK), callback_result(result)
	{
	}
	std::optional<uint16_t> GetCallbackResult() const override { return this->callback_result; }
};

/** Pictures in a row. */
struct ResultSpriteGroup final : SpriteGroup {
	SpriteID sprite;
	uint8_t num_sprites;

	ResultSpriteGroup(SpriteID sprite, uint8_t num_sprites)
		: SpriteGroup(SGT_RESULT), sprite(sprite), num_sprites(num_sprites)
	{
	}
	SpriteID GetResult() const override { return this->sprite; }
	uint8_t GetNumResults() const override { return this->num_sprites; }
};

/** A building on a tile. */
struct TileLayoutSpriteGroup final : SpriteGroup {
	uint8_t num_building_stages = 1;
	std::shared_ptr<const DrawTileSprites> dts;

	TileLayoutSpriteGroup() : SpriteGroup(SGT_TILELAYOUT) {}
};

/** What an industry makes of its cargo; from version 1 on the numbers are registers that hold the amounts. */
struct IndustryProductionSpriteGroup final : SpriteGroup {
	uint8_t version = 0;
	int16_t subtract_input[3] = {};
	uint16_t add_output[2] = {};
	uint8_t again = 0; ///< ask once more

	IndustryProductionSpriteGroup() : SpriteGroup(SGT_INDUSTRY_PRODUCTION) {}
};

/**
 * What is asked, and about what. Each kind of thing derives its own, which knows the thing and its variables.
 *
 *     std::optional<uint16_t> GetCargoCallback(CargoCallback callback, uint32_t param1, uint32_t param2, ...)
 *     {
 *         CargoResolver object(cs);
 *         return object.Ask(cs->addon, cs->addon.groups[0], callback, param1, param2);
 *     }
 *
 * Groups come from files that may lead round or double at each step, so the resolver counts a whole walk, with all that
 * groups ask on their way. One that goes too far leads nowhere.
 */
class ResolverObject {
public:
	Callback callback; ///< no number: pictures are wanted
	uint32_t callback_param1 = 0;
	uint32_t callback_param2 = 0;

	uint8_t trigger = 0;     ///< what happened, when random bits may be drawn again
	uint32_t last_value = 0; ///< result of the latest computation
	uint32_t reseed = 0;     ///< the random bits that should be drawn again
	VarSpriteGroupScope scope = VSG_SCOPE_SELF;
	uint8_t count = 0; ///< for VSG_SCOPE_RELATIVE

	PersistentStorageArray *psa = nullptr; ///< what may be stored for good
	const GRFFile *file;                   ///< whose groups they are; may be null

	explicit ResolverObject(const GRFFile *file) : file(file) {}
	virtual ~ResolverObject() = default;

	virtual uint32_t GetRandomBits() const { return 0; }
	virtual uint32_t GetTriggers() const { return 0; }
	virtual void SetTriggers(int) const {}
	/** Nothing when there is no such variable. */
	virtual std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const = 0;
	virtual const SpriteGroup *ResolveReal(const RealSpriteGroup &) const { return nullptr; }

	/** Goes on from a group, which may be null, to the last one on the way; null when it leads nowhere. */
	const SpriteGroup *Walk(const SpriteGroup *group);

	/** What a group reads on the way counts, too: it may be hundreds of variables. */
	void CountReads(size_t variables) { this->steps += static_cast<unsigned>(variables); }

	/** Whether the walk led nowhere for that reason. */
	bool HasGoneTooFar() const { return this->steps > MAX_STEPS; }

	/** Lets the next walk go as far again; returns how many steps were made since the last time. */
	unsigned BeginNewWalk() { return std::exchange(this->steps, 0); }

	/** Asks a thing, by the group that fits; nothing when it doesn't want to hear the question. */
	template <size_t GROUPS>
	std::optional<uint16_t> Ask(const FromAddon<GROUPS> &addon, const SpriteGroup *root, const Callback &question,
		uint32_t param1, uint32_t param2)
	{
		if (!addon.Answers(question)) return {};
		this->callback = question;
		this->callback_param1 = param1;
		this->callback_param2 = param2;
		return this->GetAnswer(root);
	}

private:
	static constexpr unsigned MAX_STEPS = 100'000;
	static constexpr unsigned MAX_DEPTH = 1'000;

	std::optional<uint16_t> GetAnswer(const SpriteGroup *root);

	unsigned steps = 0; ///< groups and what they read; more than MAX_STEPS: the walk has gone too far
	unsigned depth = 0;
};
