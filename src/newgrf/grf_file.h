/**
 * What a loaded add-on file has defined, and how its own numbers translate into the game's.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/enum_type.h"
#include "cargo/cargo_type.h"
#include "rail/rail_type.h"

struct HouseSpec;
struct IndustrySpec;
struct IndustryTileSpec;
struct SpriteGroup;
struct StationSpec;

constexpr size_t NUM_BASE_PRICES = 60;
constexpr int8_t INVALID_PRICE_MODIFIER = -9; ///< where a file does not change a price

/** The kinds of things that add-ons define, as their files number them. */
enum GrfSpecFeature : uint8_t {
	GSF_TRAINS,
	GSF_ROADVEHICLES,
	GSF_SHIPS,
	GSF_AIRCRAFT,
	GSF_STATIONS,
	GSF_CANALS,
	GSF_BRIDGES,
	GSF_HOUSES,
	GSF_GLOBALVAR,
	GSF_INDUSTRYTILES,
	GSF_INDUSTRIES,
	GSF_CARGOS,
	GSF_SOUNDFX,
	GSF_RAILTYPES = 0x10,
	GSF_END,
};

/** A place in a file that can be jumped to. */
struct GRFLabel {
	uint8_t label = 0;
	uint32_t line = 0;
	size_t position = 0;
};

struct GRFFile {
	std::string filename;
	bool is_base_grf = false;     ///< the program's own extra file
	bool windows_palette = false; ///< drawn for the other order of colours
	uint32_t grfid = 0;
	uint32_t sprite_base = 0;
	uint8_t grf_version = 0;

	/* The latest sprite sets, which groups refer to. */
	uint32_t set_first_sprite = 0;
	int set_count = 0;
	int set_size = 0;
	int set_feature = 0;
	std::vector<const SpriteGroup *> group_table; ///< by the file's number; null for undefined ones

	uint32_t sound_offset = 0; ///< the file's first sound; 0 for none

	/* By the file's numbers; null for undefined ones. */
	std::vector<std::unique_ptr<StationSpec>> stations;
	std::vector<std::unique_ptr<HouseSpec>> house_specs;
	std::vector<std::unique_ptr<IndustrySpec>> industry_specs;
	std::vector<std::unique_ptr<IndustryTileSpec>> industry_tile_specs;

	std::array<uint32_t, 128> param = {};
	uint32_t param_count = 0;
	std::vector<GRFLabel> labels;
	int jumps = 0; ///< made since the labels were found

	std::vector<CargoLabel> cargo_list;         ///< the cargos that the file's numbers mean
	std::array<uint8_t, NUM_CARGO> cargo_map{}; ///< the file's number of each cargo; 0xFF for none
	std::vector<uint32_t> railtype_list;        ///< labels of the rail types that the file's numbers mean
	std::array<RailType, RAILTYPE_END> railtype_map{};

	int train_info_y_offset = 0; ///< pixels by which trains are drawn lower in windows
	unsigned train_info_width = 29;

	uint32_t used_features = 0;                                   ///< a bit for each GrfSpecFeature
	std::array<int8_t, NUM_BASE_PRICES> price_base_multipliers{}; ///< as powers of two

	GRFFile();
	~GRFFile();

	/** A parameter; 0 when it is not set. */
	uint32_t GetParam(unsigned number) const { return number < this->param_count ? this->param[number] : 0; }
};

enum ShoreReplacement : uint8_t {
	SHORE_REPLACE_NONE,
	SHORE_REPLACE_ACTION_5, ///< all pictures of the coast are new
	SHORE_REPLACE_ACTION_A, ///< only the original ones
	SHORE_REPLACE_ONLY_NEW, ///< the extra file added those that the original ones lack
};

/** What the loaded add-ons change in the game as a whole. */
struct GRFLoadedFeatures {
	bool uses_2cc = false; ///< companies choose a second colour
	bool has_newhouses = false;
	bool has_newindustries = false;
	ShoreReplacement shore_replacement = SHORE_REPLACE_NONE;
};

extern GRFLoadedFeatures _loaded_newgrf_features;

/** Bits of `_misc_grf_features`. */
enum GrfMiscBit : uint8_t {
	GMB_DESERT_TREES_FIELDS = 0,
	GMB_DESERT_PAVED_ROADS = 1,
	GMB_TRAIN_WIDTH_32_PIXELS = 3,
};

extern uint8_t _misc_grf_features;

inline bool HasGrfMiscBit(GrfMiscBit bit) { return (_misc_grf_features >> bit & 1) != 0; }

/** What a file calls itself; empty for null. */
std::string GetAddonName(const GRFFile *file);

/** Loads the running game's add-ons; their pictures get the numbers from `load_index` on. */
void LoadNewGRF(unsigned load_index, unsigned file_index);
/** Looks for pictures that neither base set nor add-ons bring. */
void CheckForMissingSprites();

/** A file's number of a cargo to the game's, or INVALID_CARGO; with `usebit` always by the cargo's bit number. */
CargoID GetCargoTranslation(uint8_t cargo, const GRFFile *grffile, bool usebit = false);
uint8_t GetReverseCargoTranslation(CargoID cargo, const GRFFile *grffile);
uint8_t GetReverseRailTypeTranslation(RailType railtype, const GRFFile *grffile);
