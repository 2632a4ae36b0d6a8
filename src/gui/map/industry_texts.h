/**
 * What windows tell of the cargo of industries, with what add-ons have to say about it.
 */
#pragma once

#include <array>
#include <string>

#include "cargo/cargo_type.h"
#include "industry/industry_type.h"
#include "newgrf/callbacks.h"

struct Industry;

/** Where a text is shown; add-ons get this number. */
enum CargoSuffixType : uint8_t {
	CST_FUND,
	CST_VIEW,
	CST_DIR,
};

/** An industry, or just its type. */
struct IndustryToDescribe {
	CargoSuffixType shown_in;
	IndustryType type;
	Industry *industry = nullptr;
};

using AcceptedCargo = std::array<CargoID, INDUSTRY_NUM_INPUTS>;
using ProducedCargo = std::array<CargoID, INDUSTRY_NUM_OUTPUTS>;

/** What an add-on puts behind the names of cargo: one text for each slot. */
std::array<std::string, INDUSTRY_NUM_INPUTS> GetAcceptedSuffixes(
	const IndustryToDescribe &what, const AcceptedCargo &cargo);
std::array<std::string, INDUSTRY_NUM_OUTPUTS> GetProducedSuffixes(
	const IndustryToDescribe &what, const ProducedCargo &cargo);

/** The line with all cargo that is accepted or produced. */
std::string GetAcceptedLine(const IndustryToDescribe &what, const AcceptedCargo &cargo);
std::string GetProducedLine(const IndustryToDescribe &what, const ProducedCargo &cargo);

/** The text that an add-on answers to a callback; empty when it has none. */
std::string GetAddonText(IndustryCallback callback, const IndustryToDescribe &what);
