/**
 * Cargo types by number, amounts of each, and where cargo comes from.
 */
#pragma once

#include <cstddef>
#include <cstdint>

/** A slot of `CargoSpec::array`; which cargo it holds depends on the climate and the add-ons. */
using CargoID = uint8_t;

constexpr size_t NUM_CARGO = 32;
constexpr CargoID INVALID_CARGO = 255; ///< none

/** Slots that hold the same in every climate. */
constexpr CargoID CARGO_PASSENGERS = 0;
constexpr CargoID CARGO_MAIL = 2;
/** Slots that hold something else, or nothing, in some climates. */
constexpr CargoID CARGO_GOODS = 5;
constexpr CargoID CARGO_FOOD = 11;

/** A set of cargo types, one bit each. */
using CargoTypes = uint32_t;

/** A cargo's four letters; the first one is the highest byte. */
using CargoLabel = uint32_t;

/** An amount of each cargo. */
struct CargoArray {
	uint32_t amount[NUM_CARGO] = {};

	uint32_t &operator[](CargoID cargo) { return this->amount[cargo]; }
	uint32_t operator[](CargoID cargo) const { return this->amount[cargo]; }
};

constexpr uint32_t FULL_ACCEPTANCE = 8; ///< what tiles accept is counted in eighths

/** What cargo comes from, and where a subsidy begins and ends. */
enum SourceType : uint8_t {
	ST_INDUSTRY,
	ST_TOWN,
	ST_HEADQUARTERS,
};

/** An industry, a town or a company, by the type. */
using SourceID = uint16_t;

constexpr SourceID INVALID_SOURCE = 0xFFFF; ///< it is gone
