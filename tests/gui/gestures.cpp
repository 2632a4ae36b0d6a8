/*
 * Plays a table of mouse gestures twice on a cleared building site and checks that both runs do
 * the same work. The first run goes through a network that delays commands, and after each gesture
 * the commands sent are compared with those in the table. The second run is played alone. Each run
 * ends with a text of the construction costs and the tiles built on, and these two texts must be
 * equal.
 */
#include "gui/gestures.h"

#include "base/string_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "rail/rail_map.h"
#include "support/slow_network.h"
#include "window/screen.h"
#include "window/window.h"

namespace {

constexpr unsigned DELAY = 10;

void HoldCtrl(bool held)
{
	_ctrl_pressed = held;
	HandleCtrlChanged();
}

/** Chooses in the window that asks how to go on. */
void ClickRow(Robot &robot, int row)
{
	constexpr struct {
		WindowClass cls;
		int list;
	} questions[] = {{WCL_SELECT_STATION, 1}, {WCL_BUILD_BRIDGE, 3}};
	for (const auto &[cls, widget] : questions) {
		const Window *w = FindWindowByClass(cls);
		if (w == nullptr) continue;
		robot.ClickRow(cls, w->window_number, widget, row);
		return;
	}
	ADD_FAILURE() << "nobody asks for a station or a bridge";
}

void Do(Robot &robot, const Gesture &gesture)
{
	gesture.open();
	robot.Click(gesture.cls, gesture.number, gesture.button);
	if (gesture.mode == REMOVING) robot.Click(gesture.cls, gesture.number, gesture.remove_button);
	robot.MoveTo(gesture.from.OnScreen());
	if (gesture.mode == WITH_CTRL) HoldCtrl(true);
	robot.Drag(gesture.from.OnScreen(), gesture.to.OnScreen());
	if (gesture.mode == WITH_CTRL) HoldCtrl(false);
	if (gesture.chosen_row >= 0) ClickRow(robot, gesture.chosen_row);
}

std::string Describe(int number, TileIndex tile, uint32_t p1, uint32_t p2)
{
	return str_fmt("%s at %u, %u: %#x, %#x\n", GetCommandName(number), TileX(tile), TileY(tile), p1, p2);
}

std::string Describe(const std::vector<CommandPacket> &sent)
{
	std::string text;
	// The flags beside the command's number are masked off, since the tables give only numbers.
	for (const CommandPacket &c : sent) text += Describe(c.cmd & CMDW_NUMBER_MASK, c.tile, c.p1, c.p2);
	return text;
}

std::string Describe(const std::array<ExpectedCommand, 4> &commands)
{
	std::string text;
	for (const ExpectedCommand &c : commands) {
		if (c.number >= 0) text += Describe(c.number, c.tile, c.p1, c.p2);
	}
	return text;
}

/** All that was built, and what it cost. */
std::string DescribeWork()
{
	const Company *builder = Company::Get(_local_company);
	const Money paid = builder->expenses_by_year[0][EXPENSES_CONSTRUCTION];
	std::string text = str_fmt("paid %lld\n", static_cast<long long>(paid));
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const TileType type = GetTileType(tile);
		// Grass and trees change with time, and the run in the network lasts longer, so they would
		// make the two texts differ.
		if (type == MP_CLEAR || type == MP_TREES || type == MP_VOID) continue;
		const Tile &t = _m[tile];
		const unsigned rail_type = GetTileRailType(tile);
		const unsigned owner = type == MP_INDUSTRY ? OWNER_NONE : GetTileOwner(tile); // its site grows with time
		text += str_fmt("%u, %u: type %u, owner %u, m2 %x, m5 %x, rail type %u\n", TileX(tile), TileY(tile), type,
			owner, t.m2, t.m5, rail_type);
	}
	return text;
}

std::string PlayInNetwork(Robot &robot, std::span<const Gesture> gestures, void (*distract)())
{
	ClearBuildingSite();
	for (const Gesture &gesture : gestures) {
		// The slow network lasts for one gesture, and the sent commands are taken before it goes,
		// so each gesture is compared with its own row.
		const SlowNetwork network(DELAY);
		Do(robot, gesture);
		distract();
		// 30 ticks leave room for a command that comes back after 10 and the further ones that it
		// sends, which need 10 more.
		robot.Wait(3 * DELAY); // some answers lead to further commands
		EXPECT_EQ(Describe(SlowNetwork::TakeSent()), Describe(gesture.commands)) << gesture.name;
	}
	return DescribeWork();
}

std::string PlayAlone(Robot &robot, std::span<const Gesture> gestures)
{
	ClearBuildingSite();
	for (const Gesture &gesture : gestures) Do(robot, gesture);
	Robot::KeepPicture(gestures.front().name);
	return DescribeWork();
}

} // namespace

void TryGestures(std::span<const Gesture> gestures, void (*distract)())
{
	PlayOnBuildingSite([=](Robot &robot) {
		const std::string in_network = PlayInNetwork(robot, gestures, distract);
		EXPECT_EQ(in_network, PlayAlone(robot, gestures));
		EXPECT_FALSE(in_network.empty());
	});
}
