/**
 * Rules by which companies replace old engines by new ones.
 *
 * A company's rules are a chain that its record begins. Invariant: a chain has at most one rule for an engine and
 * group.
 */
#pragma once

#include "base/pool.h"
#include "command/command_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"

struct Company;
struct EngineRenew;
struct Vehicle;

using EngineRenewID = uint16_t;
using EngineRenewPool = Pool<EngineRenew, EngineRenewID, 16, 64000>;
extern EngineRenewPool _enginerenew_pool;

struct EngineRenew : EngineRenewPool::PoolItem<&_enginerenew_pool> {
	EngineID from_engine = INVALID_ENGINE;
	EngineID to_engine = INVALID_ENGINE;
	EngineRenew *next = nullptr;
	GroupID group = ALL_GROUP;

	EngineRenew() = default;
	EngineRenew(EngineID from, EngineID to, GroupID group) : from_engine(from), to_engine(to), group(group) {}
};

/** The first rule of a company's chain; `Company::engine_renewals`. */
using EngineRenewList = EngineRenew *;

void InitializeEngineRenews();
CommandCost AddEngineReplacement(EngineRenewList *list, EngineID from, EngineID to, GroupID group, DoCommandFlag flags);
CommandCost RemoveEngineReplacement(EngineRenewList *list, EngineID engine, GroupID group, DoCommandFlag flags);
void RemoveAllEngineReplacement(EngineRenewList *list);
/** What replaces an engine in a group: its own rule, or the company's where it applies; else INVALID_ENGINE. */
EngineID EngineReplacement(EngineRenewList list, EngineID engine, GroupID group);

/** Whether a company may replace one engine by the other. */
bool CheckAutoreplaceValidity(EngineID from, EngineID to, CompanyID company);
/** What a vehicle becomes at its next stay in a depot, or INVALID_ENGINE. */
EngineID GetNewEngineType(const Vehicle *v, const Company *c);
