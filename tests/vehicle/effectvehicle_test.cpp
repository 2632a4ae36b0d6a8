/** Smoke and sparks vanish by themselves. */
#include "vehicle/effectvehicle.h"

#include "grid/tile_map.h"
#include "support/vehicle_world.h"

namespace {

class Effects : public VehicleWorld {
protected:
	/** Ticks until it is gone. */
	static unsigned GetLifetime(EffectVehicle *v)
	{
		// Counting begins at 1 because the last call, which returns false, also takes a tick but
		// doesn't reach the increment. A result of 0 means that it never ended.
		unsigned ticks = 1;
		for (; v->Tick(); ticks++) {
			if (ticks > 100'000) return 0;
		}
		return ticks;
	}
};

TEST_F(Effects, LastAsLongAsTheirPictures)
{
	const struct {
		EffectVehicleType type;
		unsigned ticks;
	} rows[] = {
		{EV_CHIMNEY_SMOKE, 0}, // nothing below it smokes
		{EV_STEAM_SMOKE, 72},
		{EV_DIESEL_SMOKE, 41},
		{EV_ELECTRIC_SPARK, 17},
		{EV_SMOKE, 72},
		{EV_EXPLOSION_LARGE, 64},
		{EV_BREAKDOWN_SMOKE, 100},
		{EV_EXPLOSION_SMALL, 48},
		{EV_BULLDOZER, 928},
	};
	for (const auto &row : rows) {
		EffectVehicle *v = CreateEffectVehicle(100, 100, 0, row.type);
		// Breakdown smoke lasts as many ticks as this state says, so 100 gives 100. The others
		// start from their first picture.
		v->animation_state = row.type == EV_BREAKDOWN_SMOKE ? 100 : 0;
		// Chimney smoke without a chimney below goes when its progress has run out, so the zero in
		// the table is never compared.
		const unsigned expected = row.type == EV_CHIMNEY_SMOKE ? v->progress + 1 : row.ticks;
		EXPECT_EQ(GetLifetime(v), expected) << int{row.type};
	}
	EXPECT_EQ(Vehicle::GetNumItems(), 0u);
}

TEST_F(Effects, BubblesFloatAwayOrAreCaught)
{
	for (uint8_t floats : {0, 1}) {
		EffectVehicle *v = CreateEffectVehicle(100, 100, 0, EV_BUBBLE);
		v->animation_substate = floats;
		int height = 0;
		unsigned ticks = 1;
		// The height is noted while the bubble exists, as it can't be read after the last tick.
		for (; v->Tick(); ticks++) height = v->z_pos;
		EXPECT_LE(height, 190);
		if (floats == 0) {
			// 86 steps of 4 ticks make 344.
			EXPECT_EQ(ticks, (2 + 1 + 77 + 5 + 1) * 4u);
		}
	}
}

/** A game can be saved then, and must load. */
TEST_F(Effects, BubblesFloatOverTheEdgeOfTheMap)
{
	EffectVehicle *v = CreateEffectVehicle(3, 3, 0, EV_BUBBLE);
	v->sprite_set = 2; // to the north-east
	bool has_left = false;
	do {
		// Checked before each tick, so also while the bubble is beyond the edge with a negative x.
		ASSERT_TRUE(v->IsSound());
		has_left = has_left || v->x_pos < 0;
	} while (v->Tick());
	EXPECT_TRUE(has_left);
}

TEST_F(Effects, ArentCreatedWithoutRoom)
{
	while (Vehicle::CanAllocateItem()) Vehicle::Create();
	// With a full pool the effect is simply left out, and callers get null.
	EXPECT_EQ(CreateEffectVehicle(0, 0, 0, EV_SMOKE), nullptr);
}

} // namespace
