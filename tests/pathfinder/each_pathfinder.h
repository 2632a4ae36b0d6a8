/** Tests that hold for every pathfinder that serves all vehicles. */
#pragma once

#include <gtest/gtest.h>

#include "pathfinder/pathfinder.h"
#include "settings/game_settings.h"

template <class World>
class OfEachPathfinder : public World, public testing::WithParamInterface<PathfinderChoice> {
protected:
	void SetUp() override
	{
		World::SetUp();
		auto &pf = _settings_game.pf;
		pf.pathfinder_for_trains = pf.pathfinder_for_roadvehs = pf.pathfinder_for_ships = this->GetParam();
		pf.npf.npf_rail_slope_penalty = 0; // or ramps on flat land would count, also beside the way
	}

	/** What the way to the nearest depot costs: the general pathfinder tells it, the fast one only keeps to a limit. */
	template <class VehicleT>
	void ExpectCostToDepot(
		NearestDepotResult (*find)(const VehicleT *, uint32_t), const VehicleT *v, uint32_t cost) const
	{
		const NearestDepotResult in_reach = find(v, cost);
		EXPECT_NE(in_reach.tile, INVALID_TILE) << v->tile << ", cost " << cost;
		EXPECT_EQ(in_reach.best_length, this->GetParam() == VPF_NPF ? cost : cost / 2) << v->tile;
		EXPECT_EQ(in_reach.tile, find(v, 0).tile) << "the same of equal ones as without a limit";
		EXPECT_EQ(find(v, cost - 1).tile, INVALID_TILE) << v->tile << ", cost " << cost;
	}
};

inline const auto EACH_PATHFINDER = testing::Values(VPF_NPF, VPF_ZODI);
