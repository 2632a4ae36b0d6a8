/**
 * The video driver of the device: keys in place of a mouse, and a picture of 640 x 480 on a display of half that size.
 *
 * The game draws into a surface that nobody sees. Where it has changed, four pixels each are averaged into one pixel of
 * the display, and no pixel twice in a frame. When the map scrolls, the display moves along, and only what is new at
 * its edge is averaged.
 */
#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

#include <SDL.h>

#include "base/log.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "gfx/blitter/factory.h"
#include "gfx/blitter/pixels.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "video/frame.h"
#include "video/sdl.h"
#include "video/video_driver.h"
#include "window/chat_overlay.h"
#include "window/keys.h"
#include "window/screen.h"
#include "window/window_system.h"

namespace {

constexpr int GAME_WIDTH = 640;
constexpr int GAME_HEIGHT = 480;
constexpr int DISPLAY_WIDTH = GAME_WIDTH / 2;
constexpr int DISPLAY_HEIGHT = GAME_HEIGHT / 2;
constexpr int DEPTH = 32; ///< bits of a pixel of both

/** Pixels of the display that are copied together, in a row; there is a bit for each such piece. */
constexpr int PIECE = DISPLAY_WIDTH / 32;

/** Pixels that the pointer moves with each stroke of an arrow key. */
constexpr int SLOW_MOUSE = 6;
constexpr int FAST_MOUSE = 16;

/** The sizes to choose from where the display takes any. */
constexpr Dimension _default_resolutions[] = {{640, 480}, {800, 600}, {1024, 768}, {1152, 864}, {1280, 800},
	{1280, 960}, {1280, 1024}, {1400, 1050}, {1600, 1200}, {1680, 1050}, {1920, 1200}};
constexpr size_t MAX_RESOLUTIONS = 32;

/**
 * Averages four pixels each of two rows; every channel is rounded down. This is most of what a frame costs, so red and
 * blue are added up together, and green is what they leave of the sum of all.
 */
[[gnu::optimize("O3")]] void AverageRows(uint32_t *dst, const uint32_t *upper, const uint32_t *lower, int width)
{
	constexpr uint32_t RED_BLUE = 0xFF00FF;
	constexpr uint32_t GREEN = 0x00FF00;
#pragma GCC unroll 5
	for (int x = 0; x < width; x++) {
		const uint32_t a = upper[x * 2], b = upper[x * 2 + 1], c = lower[x * 2], d = lower[x * 2 + 1];
		const uint32_t red_blue = (a & RED_BLUE) + (b & RED_BLUE) + (c & RED_BLUE) + (d & RED_BLUE);
		const uint32_t green = a + b + c + d - red_blue;
		dst[x] = (red_blue >> 2 & RED_BLUE) | (green >> 2 & GREEN);
	}
}

std::string NameOfDisplay()
{
	char name[30] = "";
	SDL_VideoDriverName(name, sizeof(name));
	return name;
}

/**
 * Without a display, SDL finds none, takes one that nobody sees, or draws in letters and hears no keys. That is only
 * right for whoever asks for it by name.
 */
const char *OpenDisplay()
{
	const bool is_named = std::getenv("SDL_VIDEODRIVER") != nullptr;
	if (!is_named) setenv("CACA_DRIVER", "null", 0); // else the letters are on the terminal already
	const char *reason = SdlOpen(SDL_INIT_VIDEO);
	constexpr std::string_view NO_DISPLAYS[] = {"", "aalib", "caca", "dummy", "offscreen"};
	if (!is_named && std::ranges::find(NO_DISPLAYS, NameOfDisplay()) != std::end(NO_DISPLAYS)) {
		SdlClose(SDL_INIT_VIDEO);
		usererror("There is no display to play on. Servers need none: -D starts one");
	}
	if (reason != nullptr) SdlClose(0);
	return reason;
}

/** New systems' SDL can show the small picture several times as large. A fifth of the desktop stays free. */
void EnlargeWindow()
{
	const SDL_VideoInfo &desktop = *SDL_GetVideoInfo();
	const int times = std::min(desktop.current_w * 4 / 5 / DISPLAY_WIDTH, desktop.current_h * 4 / 5 / DISPLAY_HEIGHT);
	setenv("SDL12COMPAT_WINDOW_SCALING", std::to_string(std::max(times, 1)).c_str(), 0);
}

class VideoDriver_SDL : public VideoDriver {
public:
	const char *Start(const DriverParams &parm) override;
	void Stop() override;
	void MakeDirty(int left, int top, int width, int height) override;
	bool ScrollDisplay(int left, int top, int width, int height, int dx, int dy) override;
	void ShowScreen() override { this->DrawSurfaceToScreen(); }
	void DoWindowFrame() override;
	void MainLoop() override;
	bool ChangeResolution(int w, int h) override;
	bool ToggleFullscreen(bool fullscreen) override;
	const char *GetName() const override { return "sdl"; }

private:
	static void GetVideoModes();
	bool CreateMainSurface();
	void CopyPieces(int row, uint32_t pieces);
	template <class Change>
	bool ChangeDisplay(Change change);
	void DrawSurfaceToScreen();

	void PollEvents();
	static void TurnWheel(int button);
	void HandleKey(SDLKey key, bool down);
	void HandleButton(bool down);
	void AwaitRelease();
	void ReleaseButton();
	void EndShortStroke();
	void MoveCursor(int dx, int dy);
	void DoFrame();
	void PassPaletteOn();

	SDL_Surface *_sdl_screen = nullptr;     ///< what the game draws into
	SDL_Surface *_sdl_screen_act = nullptr; ///< the display, which belongs to SDL

	std::array<uint32_t, DISPLAY_HEIGHT> dirty_pieces{}; ///< of each row, the leftmost in bit 0
	bool is_dirty = false;                               ///< whether there are any

	int _mouse_speed = SLOW_MOUSE;
	bool _space_pressed = false;     ///< the arrow keys scroll the map
	bool button_release_due = false; ///< once the press has been dealt with
	int palette_frames = 0;          ///< since colours were last passed on
};

void VideoDriver_SDL::GetVideoModes()
{
	_resolutions.clear();
	SDL_Rect **modes = SDL_ListModes(nullptr, SDL_FULLSCREEN);
	if (modes == nullptr) usererror("sdl: no modes available");

	if (modes == reinterpret_cast<SDL_Rect **>(-1)) { // any size will do
		for (const Dimension &size : _default_resolutions) {
			if (SDL_VideoModeOK(size.width, size.height, 8, SDL_FULLSCREEN) != 0) _resolutions.push_back(size);
		}
		return;
	}

	for (; *modes != nullptr && _resolutions.size() < MAX_RESOLUTIONS; modes++) {
		const Dimension size = {(*modes)->w, (*modes)->h};
		if (std::find(_resolutions.begin(), _resolutions.end(), size) == _resolutions.end())
			_resolutions.push_back(size);
	}
	SortResolutions();
}

bool VideoDriver_SDL::CreateMainSurface()
{
	DEBUG(driver, 1, "SDL: using mode %ux%ux%d", GAME_WIDTH, GAME_HEIGHT, DEPTH);

	/* The old surface stays until there is a new one, because the game goes on drawing when this fails. */
	SDL_Surface *display = SDL_SetVideoMode(DISPLAY_WIDTH, DISPLAY_HEIGHT, DEPTH, _fullscreen ? SDL_FULLSCREEN : 0);
	SDL_Surface *screen = nullptr;
	if (display != nullptr) {
		this->_sdl_screen_act = display;
		const SDL_PixelFormat *format = display->format;
		screen = SDL_CreateRGBSurface(
			SDL_SWSURFACE, GAME_WIDTH, GAME_HEIGHT, DEPTH, format->Rmask, format->Gmask, format->Bmask, format->Amask);
	}
	if (screen == nullptr) {
		DEBUG(driver, 0, "SDL: Couldn't allocate a window to draw on");
		return false;
	}
	if (this->_sdl_screen != nullptr) SDL_FreeSurface(this->_sdl_screen);
	this->_sdl_screen = screen;
	this->dirty_pieces = {};
	this->is_dirty = false;

	_screen.dst = screen->pixels;
	_screen.width = screen->w;
	_screen.height = screen->h;
	_screen.pitch = screen->pitch / (DEPTH / 8);
	BlitterFactoryBase::CurrentBlitter()->PostResize();

	SDL_ShowCursor(SDL_DISABLE);
	GameSizeChanged();
	return true;
}

const char *VideoDriver_SDL::Start(const DriverParams &)
{
	const int depth = BlitterFactoryBase::CurrentBlitter()->GetScreenDepth();
	if (depth != DEPTH) usererror("Can't use a blitter that blits %d bpp for normal visuals", depth);

	setenv("SDL_GRAB_KEYBOARD", "1", 0);              // else new systems' SDL only grabs the mouse
	setenv("SDL12COMPAT_SCALE_METHOD", "nearest", 0); // else it blurs what it enlarges
	if (const char *reason = OpenDisplay()) return reason;

	SDL_WM_SetCaption("Quarvex", "Quarvex");
	EnlargeWindow();
	GetVideoModes();
	if (!this->CreateMainSurface()) {
		const char *reason = SdlReason();
		SdlClose(SDL_INIT_VIDEO);
		return reason;
	}

	DEBUG(driver, 1, "SDL: using driver '%s'", NameOfDisplay().c_str());

	_cursor.pos = {GAME_WIDTH / 2, GAME_HEIGHT / 2}; // where players look for it
	MarkWholeScreenDirty();
	SDL_EnableKeyRepeat(500, MILLISECONDS_PER_FRAME);
	return nullptr;
}

void VideoDriver_SDL::Stop()
{
	_screen.dst = nullptr;
	SDL_FreeSurface(this->_sdl_screen);
	this->_sdl_screen = nullptr;
	SdlClose(SDL_INIT_VIDEO);
}

bool VideoDriver_SDL::ChangeResolution(int, int) { return this->CreateMainSurface(); }

/** Whoever holds the button repeats its stroke, and SDL loses what it has no room for: in the end, the release. */
void VideoDriver_SDL::AwaitRelease()
{
	const auto drop_strokes = [] {
		SDL_Event event;
		SDL_PumpEvents();
		while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_KEYDOWNMASK | SDL_MOUSEMOTIONMASK) > 0) {}
	};
	for (drop_strokes(); SDL_GetKeyState(nullptr)[SDLK_LALT] != 0; drop_strokes()) SDL_Delay(1);
	this->HandleKey(SDLK_LALT, false);
}

/** Some desktops take the keyboard away meanwhile. Whoever still holds the button would press it again afterwards. */
bool VideoDriver_SDL::ToggleFullscreen(bool fullscreen)
{
	this->AwaitRelease();

	const bool before = _fullscreen;
	_fullscreen = fullscreen;
	GetVideoModes();
	if (!_resolutions.empty() && this->CreateMainSurface()) return true;
	_fullscreen = before;
	return false;
}

/* From the game's picture to the display. */

void VideoDriver_SDL::MakeDirty(int left, int top, int width, int height)
{
	/* The right and lower edges are those of the last pixels inside. */
	const int right = std::min(left + width, GAME_WIDTH) - 1;
	const int bottom = std::min(top + height, GAME_HEIGHT) - 1;
	left = std::max(left, 0);
	top = std::max(top, 0);
	if (left > right || top > bottom) return;

	const uint32_t pieces = ~uint32_t{0} << left / 2 / PIECE & ~uint32_t{0} >> (31 - right / 2 / PIECE);
	for (int row = top / 2; row <= bottom / 2; row++) this->dirty_pieces[row] |= pieces;
	this->is_dirty = true;
}

void VideoDriver_SDL::CopyPieces(int row, uint32_t pieces)
{
	const auto row_of = [](const SDL_Surface *surface, int row) {
		return reinterpret_cast<uint32_t *>(static_cast<uint8_t *>(surface->pixels) + row * surface->pitch);
	};
	uint32_t *dst = row_of(this->_sdl_screen_act, row);
	const uint32_t *upper = row_of(this->_sdl_screen, row * 2);
	const uint32_t *lower = row_of(this->_sdl_screen, row * 2 + 1);

	for (int piece = 0; pieces != 0;) { // neighbours are copied in one go
		const int skipped = std::countr_zero(pieces);
		pieces >>= skipped;
		piece += skipped;
		const int count = std::countr_one(pieces);
		const int x = piece * PIECE;
		AverageRows(dst + x, upper + x * 2, lower + x * 2, count * PIECE);
		pieces = count == 32 ? 0 : pieces >> count;
		piece += count;
	}
}

/** Copies all that has changed and lets `change` do more with the display; false when it can't be written to now. */
template <class Change>
bool VideoDriver_SDL::ChangeDisplay(Change change)
{
	if (this->_sdl_screen == nullptr) return false; // a world can still be made when the screen is gone
	if (SDL_MUSTLOCK(this->_sdl_screen_act) && SDL_LockSurface(this->_sdl_screen_act) != 0) return false;
	for (int row = 0; row < DISPLAY_HEIGHT; row++) this->CopyPieces(row, std::exchange(this->dirty_pieces[row], 0));
	change();
	if (SDL_MUSTLOCK(this->_sdl_screen_act)) SDL_UnlockSurface(this->_sdl_screen_act);
	return true;
}

bool VideoDriver_SDL::ScrollDisplay(int left, int top, int width, int height, int dx, int dy)
{
	if (((left | top | width | height | dx | dy) & 1) != 0) return false; // other pixels would be averaged together
	for (int *length : {&left, &top, &width, &height, &dx, &dy}) *length /= 2; // from the surface to the display
	return this->ChangeDisplay([&] {
		ScrollPixels(static_cast<uint32_t *>(this->_sdl_screen_act->pixels), this->_sdl_screen_act->pitch / (DEPTH / 8),
			left, top, width, height, dx, dy);
		this->is_dirty = true;
	});
}

void VideoDriver_SDL::DrawSurfaceToScreen()
{
	if (!this->is_dirty || !this->ChangeDisplay([] {})) return; // it is tried again
	this->is_dirty = false;
	SDL_Flip(this->_sdl_screen_act);
}

/* Keys. */

void VideoDriver_SDL::MoveCursor(int dx, int dy)
{
	if (this->_space_pressed) return;
	_cursor.pos.x = Clamp(_cursor.pos.x + dx * this->_mouse_speed, 0, GAME_WIDTH);
	_cursor.pos.y = Clamp(_cursor.pos.y + dy * this->_mouse_speed, 0, GAME_HEIGHT);
	_cursor.dirty = true;
}

void VideoDriver_SDL::ReleaseButton()
{
	_left_button_down = _left_button_clicked = false;
	this->button_release_due = false;
}

/** A stroke that no frame has dealt with is a click, too: the button stays down until one has. */
void VideoDriver_SDL::HandleButton(bool down)
{
	if (down) {
		_left_button_down = true;
	} else if (_left_button_down && !_left_button_clicked) {
		this->button_release_due = true;
	} else {
		this->ReleaseButton();
	}
}

void VideoDriver_SDL::EndShortStroke()
{
	if (this->button_release_due && _left_button_clicked) this->ReleaseButton();
}

void VideoDriver_SDL::HandleKey(SDLKey key, bool down)
{
	switch (key) {
		case SDLK_LALT:
			SDL_WM_GrabInput(down ? SDL_GRAB_ON : SDL_GRAB_OFF); // desktops take Alt with other keys for themselves
			this->HandleButton(down);
			return;
		case SDLK_SPACE: this->_space_pressed = down; return;
		case SDLK_TAB: _shift_pressed = down; return;
		case SDLK_LSHIFT: this->_mouse_speed = down ? FAST_MOUSE : SLOW_MOUSE; return;
		default: break;
	}
	if (!down) return;

	switch (key) {
		case SDLK_LEFT: this->MoveCursor(-1, 0); break;
		case SDLK_RIGHT: this->MoveCursor(1, 0); break;
		case SDLK_UP: this->MoveCursor(0, -1); break;
		case SDLK_DOWN: this->MoveCursor(0, 1); break;
		case SDLK_BACKSPACE: HandleKeypress(WKC_DELETE << 16); break;
		case SDLK_RETURN: HandleKeypress(WKC_F1 << 16); break;
		case SDLK_ESCAPE: HandleKeypress(WKC_ESC << 16); break;
		default: break;
	}
}

/** Only a PC has one. Lists go on by steps, and the map by as many pixels as the player likes. */
void VideoDriver_SDL::TurnWheel(int button)
{
	constexpr int PIXELS = 8;
	constexpr int TO_THE_LEFT = SDL_BUTTON_WHEELDOWN + 1;
	constexpr int TO_THE_RIGHT = SDL_BUTTON_WHEELDOWN + 2;
	const int way = PIXELS * _settings_client.gui.scrollwheel_multiplier;
	switch (button) {
		case SDL_BUTTON_WHEELUP:
			_cursor.wheel--;
			_cursor.wheel_v -= way;
			break;
		case SDL_BUTTON_WHEELDOWN:
			_cursor.wheel++;
			_cursor.wheel_v += way;
			break;
		case TO_THE_LEFT: _cursor.wheel_h -= way; break;
		case TO_THE_RIGHT: _cursor.wheel_h += way; break;
		default: break;
	}
}

void VideoDriver_SDL::PollEvents()
{
	SDL_Event event;
	while (!this->button_release_due && SDL_PollEvent(&event) == 1) { // or the pointer leaves what was clicked
		switch (event.type) {
			case SDL_KEYDOWN: this->HandleKey(event.key.keysym.sym, true); break;
			case SDL_KEYUP: this->HandleKey(event.key.keysym.sym, false); break;
			case SDL_MOUSEBUTTONDOWN: TurnWheel(event.button.button); break;
			case SDL_QUIT: HandleExitGameRequest(); break;
			default: break;
		}
	}
}

/* The main loop. */

/** Colours cycle on every fourth frame. */
void VideoDriver_SDL::PassPaletteOn()
{
	if (++this->palette_frames < 5) return;
	this->palette_frames = 1;
	if (_pal_count_dirty == 0) return;

	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	if (blitter->UsePaletteAnimation() == PAL_ANIM_BLITTER) blitter->PaletteAnimate(_pal_first_dirty, _pal_count_dirty);
	_pal_count_dirty = 0;
}

void VideoDriver_SDL::DoFrame()
{
	const bool ctrl_was_pressed = _ctrl_pressed;
	_ctrl_pressed = (SDL_GetModState() & KMOD_CTRL) != 0;

	const Uint8 *keys = SDL_GetKeyState(nullptr);
	_dirkeys = 0;
	if (keys[SDLK_SPACE] != 0) {
		if (keys[SDLK_LEFT] != 0) _dirkeys |= DIRKEY_LEFT;
		if (keys[SDLK_UP] != 0) _dirkeys |= DIRKEY_UP;
		if (keys[SDLK_RIGHT] != 0) _dirkeys |= DIRKEY_RIGHT;
		if (keys[SDLK_DOWN] != 0) _dirkeys |= DIRKEY_DOWN;
	}
	if (_ctrl_pressed != ctrl_was_pressed) HandleCtrlChanged();

	GameLoop();
	this->EndShortStroke();
	UpdateWindows();
	this->PassPaletteOn();
}

void VideoDriver_SDL::DoWindowFrame()
{
	this->PollEvents();
	InputLoop();
	this->EndShortStroke();
	UpdateWindows();
	this->DrawSurfaceToScreen();
}

void VideoDriver_SDL::MainLoop()
{
	CatchEndSignals();
	DEBUG(driver, 1, "SDL: using no threads");
	uint32_t last_pass = SDL_GetTicks();
	uint32_t last_frame = last_pass;
	uint32_t next_frame = last_pass + MILLISECONDS_PER_FRAME;

	for (;;) {
		InteractiveRandom(); // so that what players see doesn't repeat itself

		this->PollEvents();
		if (_exit_game) return;
		if (IsEndSignalled()) {
			HandleEndSignal();
			return;
		}

		const uint32_t now = SDL_GetTicks();
		const bool clock_wrapped = now < last_pass;
		if (now >= next_frame || (_fast_forward && !IsGamePaused()) || clock_wrapped) {
			_realtime_tick += now - last_frame;
			last_frame = now;
			next_frame = now + MILLISECONDS_PER_FRAME;
			this->DoFrame();
		} else {
			SDL_Delay(1);
			NetworkDrawChatMessage();
			DrawMouseCursor();
		}
		this->DrawSurfaceToScreen();
		last_pass = now;
	}
}

class FVideoDriver_SDL : public VideoDriverFactory<FVideoDriver_SDL> {
public:
	FVideoDriver_SDL() : VideoDriverFactory("sdl", 5) {}
	const char *GetDescription() override { return "SDL Video Driver"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<VideoDriver_SDL>(); }
} iFVideoDriver_SDL;

} // namespace
