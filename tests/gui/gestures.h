/**
 * What players do with construction tools, as tables: a tool, a place or a way on the map, and the commands that must
 * follow. Each toolbar has its own table:
 *
 *     constexpr Gesture _gestures[] = {
 *         {"track along x", OpenRailToolbar, WCL_BUILD_TOOLBAR, 0, 2, {34, 34}, {38, 34}, PLAIN,
 *             {{CMD_BUILD_RAILROAD_TRACK, At(34, 34), At(38, 34), 0x00}}},
 *     };
 *     TEST(RailTools, GiveTheRightCommands) { TryGestures(_gestures); }
 */
#pragma once

#include <array>
#include <span>

#include "command/command_type.h"
#include "gui/building_site.h"
#include "window/window_type.h"

/** A tile of the building site. */
constexpr TileIndex At(unsigned x, unsigned y) { return y * 64 + x; }

struct ExpectedCommand {
	int number = -1; ///< -1: none
	TileIndex tile = 0;
	uint32_t p1 = 0;
	uint32_t p2 = 0;
};

enum GestureMode {
	PLAIN,
	WITH_CTRL, ///< held from when the tool is in hand until the pointer's button is released
	REMOVING,  ///< after a click at the toolbar's button for that
};

struct Gesture {
	const char *name;
	void (*open)(); ///< the toolbar, and what must be there before
	WindowClass cls;
	int number;
	int button;
	Spot from;
	Spot to;
	GestureMode mode;
	std::array<ExpectedCommand, 4> commands;
	int chosen_row = -1; ///< in the window that asks which station a new part joins, or which bridge is wanted
	int remove_button = -1;
};

/**
 * Carries the gestures out, one after the other on the same land. First their commands are compared; they come back ten
 * ticks later, when `distract` has given the player other tools. Then all is done again alone: the map and the
 * costs must be the same.
 */
void TryGestures(std::span<const Gesture> gestures, void (*distract)());
