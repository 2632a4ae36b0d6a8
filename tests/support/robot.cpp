/*
 * Runs the real program inside a test and plays it by script. Play starts the program with a video
 * driver whose main loop hands over to the SDL driver and then calls the script with a Robot. The
 * script's calls either change the pointer's state directly or queue key events for the SDL
 * driver, and then let frames pass through Wait so that the game can react. FindFaults stands
 * apart: it walks the widgets of an open window and returns its complaints as text.
 */
#include "support/robot.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/string_func.h"
#include "catalogue/texts/osk.h"
#include "files/fileio.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gfx/screenshot.h"
#include "gfx/spritecache.h"
#include "network/server.h"
#include "program/quarvex.h"
#include "support/slow_network.h"
#include "text/strings_func.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/screen.h"

namespace {

// The factory creates the driver without arguments, so the script waits here from Play until
// PlayOnRealDisplay calls it.
std::function<void(Robot &)> _script;

/**
 * Those who play in other processes may have less of the machine than their server, which soon loses its patience: the
 * later they are, the longer each frame waits for them, minutes in all.
 */
void WaitForPlayers()
{
	constexpr int MICROSECONDS = 20;
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		// The wait grows with the square of the lag: 10 gives 2 milliseconds, 100 gives 200. A
		// client without lag costs nothing.
		const unsigned lag = NetworkCalculateLag(client);
		usleep(MICROSECONDS * lag * lag);
	}
}

} // namespace

/** Takes the place of the player: in its main loop the robot plays. */
class VideoDriver_Robot : public VideoDriver {
public:
	const char *Start(const DriverParams &) override
	{
		// The screen has a size and a pitch but no pixels, which is enough until the SDL driver
		// takes its place.
		_screen = {nullptr, 0, 0, 640, 480, 640, ZOOM_NORMAL};
		ScreenSizeChanged();
		return nullptr;
	}
	void Stop() override {}
	void MakeDirty(int, int, int, int) override {}
	void MainLoop() override { PlayOnRealDisplay(); }
	bool ChangeResolution(int, int) override { return false; }
	bool ToggleFullscreen(bool) override { return false; }
	const char *GetName() const override { return "robot"; }

private:
	/** The driver that players have takes over, and this one is gone. */
	static void PlayOnRealDisplay()
	{
		// This replaces the driver whose MainLoop is still running. The function is static, so
		// nothing after this line can reach into the old object.
		DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO);
		_left_button_down = _left_button_clicked = _right_button_down = false;
		/* Where tests run, somebody may have played: the robot's own folder comes first. */
		_searchpaths[SP_SHARED_DIR] = std::exchange(_searchpaths[SP_WORKING_DIR], "");
		Robot robot;
		robot.Wait();
		_script(robot);
	}
};

class FVideoDriver_Robot : public VideoDriverFactory<FVideoDriver_Robot> {
public:
	FVideoDriver_Robot() : VideoDriverFactory("robot", 0) {}
	const char *GetDescription() override { return "Plays by itself"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_Robot>(); }
};
// Its constructor runs before main and gives the factory the name that Play passes with -v.
static FVideoDriver_Robot iFVideoDriver_Robot;

void Robot::Play(const std::function<void(Robot &)> &script, std::vector<std::string> options)
{
	_script = script;
	GfxInitSpriteMem(); // another start of the program may have left pictures from files that are closed now
	const std::string own = testing::TempDir() + "quarvex.cfg"; // pictures of the screen go there, too
	// KeepPicture reads the screen as 32-bit pixels, so the blitter has to be one with 32 bits.
	std::vector<std::string> arguments = {
		"quarvex", "-x", "-c", own, "-s", "null", "-m", "null", "-v", "robot", "-b", "32bpp-anim"};
	arguments.insert(arguments.end(), options.begin(), options.end());
	std::vector<char *> argv;
	// The pointers lead into the strings themselves, hence the reference in the loop, and
	// arguments must not change from here on. The closing null pointer is not counted in the size
	// passed to kzo_main.
	for (std::string &argument : arguments) argv.push_back(argument.data());
	argv.push_back(nullptr);
	EXPECT_EQ(kzo_main(arguments.size(), argv.data()), 0);
}

// The clock moves by one frame's time for each frame, however long the machine takes, so scripts
// can count on frames rather than seconds. With 0 frames nothing happens.
void Robot::Wait(int frames)
{
	for (int i = 0; i < frames; i++) {
		_realtime_tick += MILLISECONDS_PER_FRAME;
		GameLoop();
		UpdateWindows();
		SlowNetwork::EndFrame();
		WaitForPlayers();
	}
}

void Robot::MoveTo(Point to)
{
	// The delta has to be taken before the position changes: from (100, 50) to (130, 40) it is
	// (30, -10).
	_cursor.delta = {to.x - _cursor.pos.x, to.y - _cursor.pos.y};
	_cursor.pos = to;
	_cursor.dirty = true;
	this->Wait();
}

void Robot::Press(Point at)
{
	// A frame passes with the pointer in place before the button goes down.
	this->MoveTo(at);
	_left_button_down = true;
	this->Wait(2); // the frame after a click hears of nothing else
}

void Robot::Release()
{
	// Both flags go back to what they were when the script began, so that the next Press starts
	// afresh.
	_left_button_down = _left_button_clicked = false;
	this->Wait(2);
}

void Robot::Click(Point at)
{
	this->Press(at);
	this->Release();
	_realtime_tick += 1000; // the next one is no double click
}

// A missing window or widget fails the test but doesn't end it: the caller gets no point, and both
// Click and DeviceClick then do nothing.
std::optional<Point> Robot::FindWidget(WindowClass cls, int number, int widget)
{
	const Window *w = FindWindowById(cls, number);
	const auto *nw = w != nullptr ? w->GetWidget<NWidgetBase>(widget) : nullptr;
	EXPECT_NE(nw, nullptr) << "no window " << cls << ", " << number << ", or no widget " << widget;
	return nw != nullptr ? std::optional(MiddleOf(w, nw)) : std::nullopt;
}

void Robot::Click(WindowClass cls, int number, int widget)
{
	if (const auto at = FindWidget(cls, number, widget)) this->Click(*at);
}

Point Robot::FindRow(WindowClass cls, int number, int list, int row)
{
	const Window *w = FindWindowById(cls, number);
	const auto *rows = w != nullptr ? w->GetWidget<NWidgetBase>(list) : nullptr;
	EXPECT_NE(rows, nullptr) << "no window " << cls << ", " << number << ", or no list " << list;
	if (rows == nullptr) return {};
	// Lists that resize in steps of more than a pixel have rows of that height, others the height
	// of a line of text. With w->top 100, r.top 14, rows of 10 and row 2, the point lies at y =
	// 100 + 14 + 5 + 20 = 139.
	const int height = rows->resize_y > 1 ? rows->resize_y : GetCharacterHeight(FS_NORMAL);
	const Rect r = rows->GetCurrentRect();
	return {w->left + r.left + 20, w->top + r.top + 5 + row * height};
}

void Robot::ClickRow(WindowClass cls, int number, int list, int row) { this->Click(FindRow(cls, number, list, row)); }

void Robot::Drag(Point from, Point to)
{
	this->Press(from);
	this->MoveTo(to);
	this->Release();
}

void Robot::Key(uint16_t keycode, char32_t character)
{
	// The keycode fills the upper 16 bits and the character the lower ones, so the character must
	// fit into 16 bits.
	HandleKeypress(static_cast<uint32_t>(keycode) << 16 | character);
	this->Wait();
}

void Robot::Type(const char *text)
{
	// Each char serves as keycode and as character, which suits plain ASCII: 'a' is 97 in both
	// halves.
	for (; *text != '\0'; text++) this->Key(*text, *text);
}

static void PushKeyEvent(SDLKey key, bool down)
{
	// All other fields are zero, so the event carries no modifiers. It only joins SDL's queue; the
	// driver has to fetch it before anything happens.
	SDL_Event event = {};
	event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
	event.key.keysym.sym = key;
	SDL_PushEvent(&event);
}

/** The driver deals with what has happened before it looks whether the game is over. */
static void TellDriver(SDLKey key, bool down)
{
	PushKeyEvent(key, down);
	_exit_game = true;
	VideoDriver::Current()->MainLoop();
	// Left set, the flag would end the game that the script is still playing.
	_exit_game = false;
}

void Robot::HoldDeviceKey(SDLKey key)
{
	TellDriver(key, true);
	this->Wait();
}

void Robot::ReleaseDeviceKey(SDLKey key)
{
	TellDriver(key, false);
	this->Wait();
}

void Robot::DeviceKey(SDLKey key)
{
	// At least one frame passes while the key is down, unlike in TapDeviceKey.
	this->HoldDeviceKey(key);
	this->ReleaseDeviceKey(key);
}

void Robot::TapDeviceKey(SDLKey key, int strokes)
{
	using namespace widgets;
	static constexpr Widgets parts{Panel{MinSize{1, 1}}};
	static constexpr WindowDesc desc{.default_pos = WPOS_MANUAL, .cls = WCL_TOOLTIPS, .nwid_parts = parts};
	// A window of one pixel that counts mouse loops and ends the driver's main loop when its count
	// runs out. Until then it keeps _exit_game false.
	struct LastFrame : Window {
		explicit LastFrame(int frames) : frames_left(frames) { this->InitNested(desc); }
		void OnMouseLoop() override { _exit_game = --this->frames_left <= 0; }
		int frames_left;
	};

	// All strokes are queued before the driver looks at the first of them.
	for (int i = 0; i < strokes; i++) {
		PushKeyEvent(key, true);
		PushKeyEvent(key, false);
	}
	// One less than the number of events: a single stroke gets 1 frame, three strokes get 5.
	Window *end = OpenWindow<LastFrame>(2 * strokes - 1);
	VideoDriver::Current()->MainLoop();
	// The window has to go before more frames pass, since with its count used up it would set
	// _exit_game again.
	end->Close();
	_exit_game = false;
	this->Wait();
}

void Robot::DeviceMoveTo(Point to)
{
	// The division drops the remainder, so the pointer stops short of the target by less than one
	// stroke. The distance is passed by value and doesn't change while the pointer moves.
	const auto go = [this](int distance, int stroke, SDLKey back, SDLKey forth) {
		for (int i = std::abs(distance) / stroke; i > 0; i--) this->DeviceKey(distance < 0 ? back : forth);
	};
	const auto go_with = [&](int stroke) {
		go(to.x - _cursor.pos.x, stroke, SDLK_LEFT, SDLK_RIGHT);
		go(to.y - _cursor.pos.y, stroke, SDLK_UP, SDLK_DOWN);
	};
	// Long strokes of 16 pixels come first, with Shift held, then short ones of 6. Each round
	// measures from where the pointer is now: for a distance of 45, two long strokes leave 13, two
	// short ones leave 1. The pointer may end up to 5 pixels away in each direction, so targets
	// must be larger than that.
	this->HoldDeviceKey(SDLK_LSHIFT);
	go_with(16);
	this->ReleaseDeviceKey(SDLK_LSHIFT);
	go_with(6);
}

void Robot::DeviceClick(Point at) { this->DeviceDrag(at, at); }

void Robot::DeviceDrag(Point from, Point to)
{
	this->DeviceMoveTo(from);
	this->HoldDeviceKey(SDLK_LALT);
	this->Wait();
	// For a plain click there is nowhere to go, and DeviceMoveTo would press Shift even for no
	// distance, while Alt is still held.
	if (to.x != from.x || to.y != from.y) this->DeviceMoveTo(to);
	this->ReleaseDeviceKey(SDLK_LALT);
	this->Wait();
}

void Robot::DeviceClick(WindowClass cls, int number, int widget)
{
	if (const auto at = FindWidget(cls, number, widget)) this->DeviceClick(*at);
}

void Robot::DeviceType(WindowClass cls, int number, std::string_view text)
{
	// Numbers of widgets in the keyboard's window. The letter keys follow LETTERS in the order of
	// the layout text.
	enum { CONFIRM = 3, SPACE = 8, LETTERS = 11 };
	const Window *w = FindWindowById(cls, number);
	ASSERT_NE(w, nullptr) << "no window " << cls << ", " << number;
	this->DeviceClick(MiddleOf(w, w->nested_root->GetWidgetOfType(WGT_EDIT_BOX)));
	ASSERT_NE(FindWindowById(WCL_OSK, 0), nullptr);

	const std::string layout = GetString(TXT_OSK_LAYOUT_NORMAL);
	// The layout is UTF-8, so it is unpacked first: a key's number counts characters, not bytes.
	std::u32string keys;
	for (const char32_t c : Utf8View(layout)) keys += c;
	for (const char c : text) {
		// The character at position 10 of the layout is widget 21. The text may hold only spaces
		// and characters of the normal layout.
		this->DeviceClick(WCL_OSK, 0, c == ' ' ? SPACE : LETTERS + static_cast<int>(keys.find(c)));
	}
	KeepPicture("Typing on the screen");
	this->DeviceClick(WCL_OSK, 0, CONFIRM);
}

void Robot::KeepPicture(const std::string &name)
{
	const char *folder = std::getenv("QUARVEX_PICTURES");
	if (folder == nullptr) return;
	const auto pixel = [](int x, int y) { return static_cast<const uint32_t *>(_screen.dst)[y * _screen.pitch + x]; };
	/* Each pixel of the small picture is the average of a square, one colour after the other. */
	const auto average = [pixel](int x, int y) {
		uint32_t result = 0;
		// Three channels of 8 bits are averaged one by one, so that none carries into the next;
		// the top byte stays 0. Values 10, 20, 30 and 41 add up to 101 and give 25.
		for (int shift = 0; shift < 24; shift += 8) {
			uint32_t sum = 0;
			for (const auto &[dx, dy] : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}}) {
				sum += pixel(2 * x + dx, 2 * y + dy) >> shift & 0xFF;
			}
			result |= sum / 4 << shift;
		}
		return result;
	};
	const auto save = [](const std::string &path, int width, int height, auto colour) {
		// The PNG writer asks for n rows from y on. Its pitch counts pixels, as the index into
		// 32-bit values shows.
		const auto rows = [=](void *buf, unsigned y, unsigned pitch, unsigned n) {
			for (unsigned row = 0; row < n; row++) {
				for (int x = 0; x < width; x++) static_cast<uint32_t *>(buf)[row * pitch + x] = colour(x, y + row);
			}
		};
		EXPECT_TRUE(
			MakePNGImage(path, {rows, static_cast<unsigned>(width), static_cast<unsigned>(height), 32, _cur_palette}));
	};
	const std::string path = std::string(folder) + '/' + name;
	save(path + ".png", _screen.width, _screen.height, pixel);
	// Half of an odd size is rounded down, so average never reads past the last column or row.
	save(path + "-small.png", _screen.width / 2, _screen.height / 2, average);
}

Point Robot::MiddleOf(const Window *w, const NWidgetBase *widget)
{
	// The widget's rectangle is relative to its window, so the window's place is added.
	const Rect r = widget->GetCurrentRect();
	return {w->left + (r.left + r.right) / 2, w->top + (r.top + r.bottom) / 2};
}

namespace {

/** Every widget that is seen and holds no others. */
void CollectLeaves(const NWidgetBase *widget, std::vector<const NWidgetCore *> &leaves)
{
	if (widget->current_width == 0 || widget->current_height == 0) return;
	// Stacked widgets come before the other containers because only the plane on display counts. A
	// background without a child falls through and is a leaf itself.
	if (const auto *stacked = dynamic_cast<const NWidgetStacked *>(widget)) {
		if (!stacked->IsHidden()) CollectLeaves(stacked->children.at(stacked->displayed_plane).get(), leaves);
	} else if (const auto *container = dynamic_cast<const NWidgetContainer *>(widget)) {
		for (const auto &child : container->children) CollectLeaves(child.get(), leaves);
	} else if (const auto *background = dynamic_cast<const NWidgetBackground *>(widget);
			   background != nullptr && background->child != nullptr) {
		CollectLeaves(background->child.get(), leaves);
	} else if (const auto *core = dynamic_cast<const NWidgetCore *>(widget)) {
		leaves.push_back(core);
	}
}

/** The room that a widget's frame takes beside its text; less than 0: it shows no text. */
int GetTextPadding(WidgetType type)
{
	switch (WithoutPush(type)) {
		case WGT_LABEL:
		case WGT_PLAIN_TEXT: return 0;
		case WGT_CAPTION:
		case WGT_TEXT_BTN:
		case WGT_TEXT_TWIN_BTN: return 4;
		case WGT_DROPDOWN:
		case WGT_DROPDOWN_BTN: return 16;
		default: return -1;
	}
}

std::string Describe(const NWidgetCore *widget)
{
	return str_fmt("widget %d of type %d at %u, %u (%u x %u)", widget->index, widget->type, widget->pos_x,
		widget->pos_y, widget->current_width, widget->current_height);
}

bool Overlap(const Rect &a, const Rect &b)
{
	// Both edges belong to a rectangle: 0 to 9 and 9 to 20 overlap, 0 to 9 and 10 to 20 don't.
	return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

void CheckText(const Window *w, const NWidgetCore *widget, std::vector<std::string> &faults)
{
	const int padding = GetTextPadding(widget->type);
	const StringID string = static_cast<StringID>(widget->data);
	if (padding < 0 || string == 0) return;
	// The parameters have to be set before GetString, which puts them into the text. Widgets with
	// a negative index have no number to ask for.
	if (widget->index >= 0) w->SetStringParameters(widget->index);
	const std::string text = GetString(string);
	const Dimension size = GetStringBoundingBox(text);
	// A text 50 pixels wide needs a dropdown of at least 66. The height gets no padding.
	if (size.width + padding > widget->current_width || size.height > widget->current_height) {
		faults.push_back(Describe(widget) + " cuts its text: " + DropControlCodes(text));
	}
}

void CheckWheel(Window *w, const std::vector<const NWidgetCore *> &leaves, std::vector<std::string> &faults)
{
	for (const NWidgetCore *bar : leaves) {
		const Scrollbar *scrollbar = bar->FindScrollbar(w, false);
		if (scrollbar == nullptr) continue;
		// A bar is served when some other leaf leads to the same scrollbar.
		const bool has_list = std::any_of(leaves.begin(), leaves.end(),
			[&](const NWidgetCore *leaf) { return leaf != bar && leaf->FindScrollbar(w, true) == scrollbar; });
		if (!has_list) faults.push_back("the mouse wheel turns no list of " + Describe(bar));
	}
}

} // namespace

std::vector<std::string> FindFaults(Window *w)
{
	std::vector<std::string> faults;
	if (w->left < 0 || w->top < 0 || w->left + w->width > _screen.width || w->top + w->height > _screen.height) {
		faults.push_back(
			str_fmt("the window leaves the screen: %d, %d (%d x %d)", w->left, w->top, w->width, w->height));
	}

	std::vector<const NWidgetCore *> leaves;
	CollectLeaves(w->nested_root.get(), leaves);
	// The last column and row are inside, hence the -1, unlike the window's own check above, which
	// compares sizes.
	const Rect whole{0, 0, w->width - 1, w->height - 1};
	for (size_t i = 0; i < leaves.size(); i++) {
		const Rect r = leaves[i]->GetCurrentRect();
		if (r.left < 0 || r.top < 0 || r.right > whole.right || r.bottom > whole.bottom) {
			faults.push_back(Describe(leaves[i]) + " leaves the window");
		}
		// Looking only at earlier leaves reports each pair once and no widget against itself.
		for (size_t k = 0; k < i; k++) {
			if (!Overlap(r, leaves[k]->GetCurrentRect())) continue;
			faults.push_back(Describe(leaves[i]) + " overlaps " + Describe(leaves[k]));
		}
		CheckText(w, leaves[i], faults);
	}
	CheckWheel(w, leaves, faults);
	return faults;
}
