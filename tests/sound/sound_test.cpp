/**
 * Sounds from the sample file to the loudspeakers.
 */
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <thread>

#include <gtest/gtest.h>

#include "catalogue/sounds.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "grid/map.h"
#include "pack/description.h"
#include "pack/samples.h"
#include "settings/misc_settings.h"
#include "sound/mixer.h"
#include "sound/sound_driver.h"
#include "sound/sound_func.h"
#include "sound/sound_pool.h"
#include "sound/sound_set.h"
#include "support/paths.h"
#include "support/scenery.h"
#include "support/temp_directory.h"
#include "window/window.h"

namespace {

constexpr unsigned RATE = 11025;

// The mixer fills an array of these, and the SDL test copies recorded bytes into one, so a frame
// must stay two 16 bit samples, left before right, without padding.
struct Frame {
	int16_t left = 0;
	int16_t right = 0;

	bool operator==(const Frame &) const = default;
};

std::vector<Frame> Mix(unsigned count)
{
	std::vector<Frame> frames(count);
	MxMixSamples(frames.data(), count);
	return frames;
}

/** Plays 8 bit samples. */
bool Play(std::vector<int8_t> samples, unsigned rate, unsigned left, unsigned right)
{
	MixerChannel *mc = MxAllocateChannel();
	if (mc == nullptr) return false;
	// The size is taken before the zero is added and the vector moved away. The zero is no part of
	// the sound, but the mixer reaches it when it fills in behind the last sample, as -100 fades
	// to 0 in the first test.
	const unsigned size = static_cast<unsigned>(samples.size());
	samples.push_back(0);
	MxSetChannelRawSrc(mc, std::move(samples), size, rate, false);
	MxSetChannelVolume(mc, left, right);
	MxActivateChannel(mc);
	return true;
}

/** A view of the world that lies behind all windows. */
struct BackView {
	// Only the ViewPort part is copied; what WindowViewPort adds keeps its initial values. The
	// global then points into this object, so two views must not overlap: the first to go clears
	// the pointer for both.
	BackView(const ViewPort &vp)
	{
		this->window.viewport = std::make_unique<WindowViewPort>();
		static_cast<ViewPort &>(*this->window.viewport) = vp;
		_z_back_window = &this->window;
	}
	~BackView() { _z_back_window = nullptr; }

	Window window;
};

std::string Text(const std::vector<uint8_t> &bytes) { return {bytes.begin(), bytes.end()}; }

/** A game whose sounds come from a file of the test. */
class Sounds : public testing::Test {
protected:
	void SetUp() override
	{
		MxInitialize(RATE);
		_searchpaths[SP_BINARY_DIR] = this->dir.path;
		msf.effect_vol = 127;
	}

	// The files must be there before FindSets looks for them, and the set must be chosen before
	// its sounds are loaded. A failing ASSERT leaves only this method, and the calling test goes
	// on.
	void Use(const std::string &file)
	{
		this->dir.Write("data/test.cat", file);
		const pack::SetDescription set{
			.name = "test", .short_name = "TEST", .description = "-", .files = {{"samples", "test.cat", ""}}};
		ASSERT_TRUE(pack::WriteDescription(set, this->dir.path + "data", "test.qbs"));
		BaseSounds::FindSets();
		ASSERT_TRUE(BaseSounds::SetSet("test"));
		InitializeSound();
		InitializeSoundPool();
	}

	/** Every sound is a single, loudest sample. */
	void UseLoudSounds()
	{
		// At the mixer's own rate one sample lasts one frame, so Mix(1) uses a sound up and the
		// next is heard alone.
		const std::vector<pack::Sample> samples(pack::SAMPLE_COUNT, {"loud", RATE, {INT16_MAX}});
		this->Use(Text(pack::SampleFile(samples)));
	}

	TempDirectory dir;
};

} // namespace

TEST(Mixer, FillsInBetweenSamples)
{
	// Four frames fall on each sample: from 0 to 100 they rise by 25, from 100 to -100 they fall
	// by 50, and the thirteenth is silent. A volume of 256 leaves a sample as it is.
	MxInitialize(4 * RATE);
	ASSERT_TRUE(Play({0, 100, -100}, RATE, 256, 512));
	const std::vector<Frame> frames = Mix(13);
	const int left[] = {0, 25, 50, 75, 100, 50, 0, -50, -100, -75, -50, -25, 0};
	for (size_t i = 0; i < frames.size(); i++) {
		EXPECT_EQ(frames[i].left, left[i]) << i;
		EXPECT_EQ(frames[i].right, 2 * left[i]) << i;
	}
}

TEST(Mixer, IsNeverTooLoudAndPlaysEightSounds)
{
	MxInitialize(RATE);
	for (int i = 0; i < 7; i++) ASSERT_TRUE(Play({127, 127}, RATE, 16256, 0));
	ASSERT_TRUE(Play({-100, 100}, RATE, 256, 16256));
	EXPECT_FALSE(Play({127}, RATE, 16256, 0));
	EXPECT_EQ(Mix(0).size(), 0u);
	// Each loud sound gives 127 * 16256 / 256, about 8064, so seven of them pass the limit of
	// 16384. The limit holds after every sound that is added: the eighth takes its 100 from 16384,
	// not from the full sum.
	EXPECT_EQ(Mix(3), std::vector<Frame>({{16384 - 100, -6350}, {16384, 6350}, {0, 0}}));
	EXPECT_TRUE(Play({1}, RATE, 0, 0)) << "the channels are free again";
	Mix(1);
}

TEST_F(Sounds, AreFoundInEveryKindOfSampleFile)
{
	const std::string wave = Text(pack::WaveFile({"", 22050, {1, 2, 3, 4, 5}}, 8));
	// The header has 12 bytes and the format chunk 8 + 16. Byte 4 of the format is the low byte of
	// its length, and 18 makes room for "xx". The endless length is 0xFFFFFFE0, or -32 as a signed
	// number, which leads backwards.
	const std::string header = wave.substr(0, 12), format = wave.substr(12, 24), data = wave.substr(36);
	std::string long_format = format;
	long_format[4] = 18;
	const std::string endless_format = format.substr(0, 4) + "\xE0\xFF\xFF\xFF" + format.substr(8);

	const struct {
		const char *what;
		uint32_t mark;
		std::string name, sound;
		uint32_t size;
		uint16_t rate;
	} cases[] = {
		{"a sound with a rate of its own", 584u | 1u << 31, "", wave, 5, 22050},
		{"the old format", 584, "bell", wave, 5, 11025},
		{"nothing but samples", 584, "Corrupt sound", "123456", 6, 11025},
		{"a table of another size", 592u | 1u << 31, "", wave, 0, 0},
		{"a longer description", 584u | 1u << 31, "", header + long_format + "xx" + data, 5, 22050},
		{"a chunk of another kind", 584u | 1u << 31, "", header + "LIST" + data, 0, 0},
		{"more samples than there are", 584u | 1u << 31, "", wave.substr(0, wave.size() - 1), 0, 22050},
		{"a description that leads back to itself", 584u | 1u << 31, "", header + endless_format + data, 0, 0},
	};
	for (const auto &c : cases) {
		pack::Record file;
		// An entry is an offset and a size, and all lead to the one sound behind the table. Only
		// the first offset carries bit 31; without it the same wave gets the rate 11025 instead of
		// its own. The size 6 counts for bare samples, while a wave brings its own length.
		for (size_t i = 0; i < pack::SAMPLE_COUNT; i++) file.Dword(i == 0 ? c.mark : 584).Dword(6);
		file.Byte(static_cast<int>(c.name.size())).Raw(c.name).Raw(c.sound);
		this->Use(Text(file.bytes));
		ASSERT_EQ(GetNumSounds(), pack::SAMPLE_COUNT);
		const SoundEntry *sound = GetSound(SND_CLICK);
		EXPECT_EQ(sound->file_size, c.size) << c.what;
		EXPECT_EQ(sound->rate, c.rate) << c.what;
		EXPECT_EQ(sound->volume, 80) << c.what;
	}
}

TEST_F(Sounds, ComeFromWhereTheyAreInTheView)
{
	this->UseLoudSounds();
	ViewPort vp;
	vp.virtual_left = 1000;
	vp.virtual_top = -200;
	vp.virtual_width = 640;
	vp.virtual_height = 480;

	const struct {
		Rect box;
		ZoomLevel zoom;
		Frame heard;
	} cases[] = {
		{{1310, 0, 1330, 10}, ZOOM_NORMAL, {8001, 8001}}, // 255/256 of the volume
		{{990, 0, 1010, 10}, ZOOM_NORMAL, {16002, 0}},
		{{1630, 0, 1660, 10}, ZOOM_NORMAL, {0, 16002}},
		{{1470, 0, 1490, 10}, ZOOM_NORMAL, {4000, 12001}},
		{{1310, 0, 1330, 10}, ZOOM_OUT_8X, {2730, 2730}},
		{{1640, 0, 1660, 10}, ZOOM_NORMAL, {0, 0}},
		{{1310, 280, 1330, 290}, ZOOM_NORMAL, {0, 0}},
	};
	// The middle of the box divides the sound: 1480 is 480 of 640 units into the view, so three
	// quarters go to the right. A box across a side edge is heard on that side alone, but one that
	// starts at the right edge, 1640, or the lower one, 280, is silent.
	for (const auto &c : cases) {
		vp.zoom = c.zoom;
		const BackView view(vp);
		SndPlayScreenCoordFx(SND_EXPLOSION, c.box);
		EXPECT_EQ(Mix(1)[0], c.heard) << c.box.left << ", " << c.box.top;
	}

	SndPlayFx(SND_EXPLOSION);
	EXPECT_EQ(Mix(1)[0], Frame({8064, 8064}));
	msf.effect_vol = 0;
	SndPlayFx(SND_EXPLOSION);
	EXPECT_EQ(Mix(1)[0], Frame());
	SndPlayFx(pack::SAMPLE_COUNT);
}

TEST_F(Sounds, OfTilesAtTheEdgeComeFromTheTileBeside)
{
	this->UseLoudSounds();
	MakeScenery();
	const BackView view(WholeMap());
	const auto hear = [](TileIndex tile) {
		SndPlayTileFx(SND_EXPLOSION, tile);
		return Mix(1)[0];
	};
	// A greater x lies further to the left in the view, a greater y further to the right.
	EXPECT_GT(hear(TileXY(50, 10)).left, hear(TileXY(10, 50)).left);
	EXPECT_EQ(hear(TileXY(MapMaxX(), 10)), hear(TileXY(MapMaxX() - 1, 10)));
	EXPECT_NE(hear(TileXY(0, 0)), Frame());
}

/** SDL writes into a file what it would play: a click, then an explosion at the left edge of the view. */
TEST(SDLSound, RecordsWhereSoundsComeFrom)
{
	const TempDirectory dir;
	const std::string record = dir.path + "sound.raw";
	setenv("SDL_AUDIODRIVER", "disk", 1);
	setenv("SDL_DISKAUDIOFILE", record.c_str(), 1);
	setenv("SDL_DISKAUDIODELAY", "1", 1);

	_searchpaths[SP_BINARY_DIR] = std::string(BUILD_DIR) + "/";
	msf.effect_vol = 127;
	BaseSounds::FindSets();
	ASSERT_TRUE(BaseSounds::SetSet("Quarvex"));
	InitializeSound();
	InitializeSoundPool();
	ASSERT_STREQ(DriverFactoryBase::SelectDriver("", Driver::DRIVER_SOUND)->GetName(), "sdl");

	// Time is counted in recorded bytes, 44100 * 4 for a second, and not by the clock. Only a
	// growing file ends the wait, so the driver must be running.
	const auto wait = [&record](double seconds) {
		constexpr int BYTES_IN_A_SECOND = 44100 * sizeof(Frame);
		const auto end = std::filesystem::file_size(record) + static_cast<uintmax_t>(seconds * BYTES_IN_A_SECOND);
		while (std::filesystem::file_size(record) < end) std::this_thread::sleep_for(std::chrono::milliseconds(1));
	};
	ViewPort vp;
	vp.virtual_width = vp.virtual_height = 640;
	const BackView view(vp);
	SndPlayFx(SND_CLICK);
	wait(0.5);
	SndPlayScreenCoordFx(SND_EXPLOSION, {-10, 100, 10, 120});
	wait(1);
	SoundDriver::Current()->Stop();

	const std::string bytes = dir.Read("sound.raw");
	std::vector<Frame> frames(bytes.size() / sizeof(Frame));
	std::memcpy(frames.data(), bytes.data(), frames.size() * sizeof(Frame));
	const auto is_right = [](const Frame &f) { return f.right != 0; };
	// The explosion is on the left alone, so the last frame with anything on the right ends the
	// click, and base() is the place behind it. An explosion that reached the right would fall
	// into the first part and fail the comparison there.
	const auto click_end = std::find_if(frames.rbegin(), frames.rend(), is_right).base();
	int loudest_click = 0, loudest_explosion = 0;
	for (auto f = frames.begin(); f != click_end; ++f) {
		ASSERT_EQ(f->left, f->right) << "the click isn't in the middle";
		loudest_click = std::max<int>(loudest_click, std::abs(f->left));
	}
	for (auto f = click_end; f != frames.end(); ++f)
		loudest_explosion = std::max<int>(loudest_explosion, std::abs(f->left));
	EXPECT_GT(loudest_click, 500);
	EXPECT_GT(loudest_explosion, loudest_click);
	RecordProperty("click", loudest_click);
	RecordProperty("explosion", loudest_explosion);
}

TEST(SDLSound, WithoutADeviceThereIsSilence)
{
	setenv("SDL_AUDIODRIVER", "disk", 1);
	setenv("SDL_DISKAUDIOFILE", "/no such folder/sound.raw", 1);
	EXPECT_STREQ(DriverFactoryBase::SelectDriver("", Driver::DRIVER_SOUND)->GetName(), "null");
	for (const char *name : {"sdl", "sdl:hz=0", "sdl:samples=0"}) {
		// A driver asked for by name ends the program when it fails, so EXPECT_EXIT runs this in a
		// process of its own. The empty name above falls back to the null driver instead.
		EXPECT_EXIT(DriverFactoryBase::SelectDriver(name, Driver::DRIVER_SOUND), testing::ExitedWithCode(1),
			"Unable to load driver 'sdl'");
	}
}
