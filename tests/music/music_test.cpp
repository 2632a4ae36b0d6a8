/**
 * Songs: which one comes next, and the program that plays them.
 */
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <sstream>
#include <thread>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "base/random_func.h"
#include "files/fileio.h"
#include "files/ini.h"
#include "gfx/base_media.h"
#include "music/music_driver.h"
#include "music/playlist.h"
#include "pack/description.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "support/temp_directory.h"

namespace {

std::vector<std::string> _played; ///< names of the songs' files
// Set by PlaySong and cleared by StopSong. Frames clears it too, which stands for a song that has
// come to its end; nothing else ends one, so a song lasts until the test says so.
bool _is_playing = false;

// Plays nothing, but notes what it was asked to play. What it knows lies in the two variables
// above and not in the object, so that tests can read and change it without a pointer to the
// driver; the fixture has to empty the list before each test.
class MusicDriver_Test : public MusicDriver {
public:
	const char *Start(const DriverParams &) override { return nullptr; }
	void Stop() override {}
	void PlaySong(const std::string &filename) override
	{
		// Keeps what follows the last slash, so a path that ends in "gm/old_0" becomes "old_0".
		// Without a slash, rfind gives npos, npos + 1 is 0, and the whole name is kept.
		_played.push_back(filename.substr(filename.rfind('/') + 1));
		_is_playing = true;
	}
	void StopSong() override { _is_playing = false; }
	bool IsSongPlaying() override { return _is_playing; }
	void SetVolume(uint8_t) override {}
	const char *GetName() const override { return "test"; }
};

// The object declared with the class is built before main, so the driver is known by the name
// "test" when SetUp selects it.
class FMusicDriver_Test : public MusicDriverFactory<FMusicDriver_Test> {
public:
	FMusicDriver_Test() : MusicDriverFactory("test", 0) {}
	const char *GetDescription() override { return "Remembers songs"; }
	std::unique_ptr<Driver> CreateInstance() override { return std::make_unique<MusicDriver_Test>(); }
} iFMusicDriver_Test;

/** Ten songs with gaps between them: 1, 2 to 4, 12 to 14, 22 to 24. */
class Playlists : public testing::Test {
protected:
	// The search path has to be set before Install, which writes the set there and then looks for
	// sets. The list of played songs is emptied last, so each test begins without names from the
	// one before it.
	void SetUp() override
	{
		_searchpaths[SP_BINARY_DIR] = this->dir.path;
		this->Install("songs", "SONG");

		DriverFactoryBase::SelectDriver("test", Driver::DRIVER_MUSIC);
		StopMusic();
		_game_mode = GM_NORMAL;
		_played.clear();
	}

	// Describes a set of 31 songs, the theme and ten of each style, but writes files only for the
	// theme and the first three of each style. Songs are numbered in this order from 1: the theme
	// is 1, old_0 is 2, new_0 is 12 and ezy_0 is 22. The numbers in the tests rest on it.
	void Install(const std::string &name, const std::string &short_name)
	{
		pack::SetDescription set{.name = name, .short_name = short_name, .description = "-"};
		const auto add = [&](const std::string &role, bool is_there) {
			// A song without a file still takes its place in the list, with an empty file name and
			// title. That is what makes the gaps: old_3 to old_9 hold the numbers 5 to 11, and
			// new_0 stays at 12.
			set.files.push_back({role, is_there ? role : "", is_there ? "Song " + role : ""});
			if (is_there) this->dir.Write("gm/" + role, role);
		};
		add("theme", true);
		for (const std::string style : {"old_", "new_", "ezy_"}) {
			for (int i = 0; i < 10; i++) add(style + std::to_string(i), i < 3);
		}
		ASSERT_TRUE(pack::WriteDescription(set, this->dir.path + "gm", name + ".qbm"));
		BaseMusic::FindSets();
		ASSERT_TRUE(BaseMusic::SetSet(name));
	}

	// Lets so many songs play to their end. The first MusicLoop may start a song, the second one
	// must leave it alone, or the list of played songs would have a name too many. Afterwards the
	// last song has ended and the next one has not begun; it takes another MusicLoop to start it.
	static void Frames(int songs)
	{
		for (int i = 0; i < songs; i++) {
			MusicLoop();
			MusicLoop();
			_is_playing = false;
		}
	}

	// Leaves the list empty, so each expectation is about the songs since the last call only.
	static std::vector<std::string> TakePlayed() { return std::exchange(_played, {}); }

	TempDirectory dir;
};

using Names = std::vector<std::string>;

} // namespace

TEST_F(Playlists, SongsFollowEachOther)
{
	// Song 5 is old_3, which has no file, and 200 is beyond the 31 songs of the set.
	// InitializeMusic has to drop both and move 13 up behind 24. Entries that aren't given here
	// are 0, which ends a playlist.
	msf.custom_1 = {24, 5, 200, 13};
	msf.custom_2.fill(2); // a broken configuration: without an end
	InitializeMusic();
	EXPECT_EQ(msf.custom_1, Playlist({24, 13}));
	EXPECT_EQ(msf.custom_2.back(), 0);
	EXPECT_EQ(*_playlists[PLAYLIST_ALL], Playlist({1, 2, 3, 4, 12, 13, 14, 22, 23, 24}));

	SelectPlaylist(PLAYLIST_OLD_STYLE);
	SelectSongToPlay();
	// The list has three songs, so the fourth one is the first again.
	Frames(4);
	EXPECT_EQ(TakePlayed(), Names({"old_0", "old_1", "old_2", "old_0"}));

	// This starts old_1, the one after the old_0 that ended last. From there one step back gives
	// old_0 and one step forward old_1 again, which is song 3.
	MusicLoop();
	PlayPreviousSong();
	MusicLoop();
	PlayNextSong();
	MusicLoop();
	EXPECT_EQ(TakePlayed(), Names({"old_1", "old_0", "old_1"}));
	EXPECT_EQ(_music_wnd_cursong, 3);

	msf.playing = false;
	MusicLoop();
	EXPECT_FALSE(_is_playing);
	EXPECT_EQ(_music_wnd_cursong, 0);

	SelectPlaylist(PLAYLIST_CUSTOM_1);
	// Song 24 of this playlist is ezy_2. Its file vanishes after the set was read, so the player
	// finds out only when it wants to play it. It must pass over it, which leaves song 13, new_1,
	// to follow itself.
	std::filesystem::remove(this->dir.path + "gm/ezy_2");
	SelectSongToPlay();
	msf.playing = true;
	Frames(2);
	EXPECT_EQ(TakePlayed(), Names({"new_1", "new_1"}));

	SelectPlaylist(PLAYLIST_CUSTOM_2);
	// Songs 2, 3 and 12 are old_0, old_1 and new_0. Frames(1) plays the first to its end, and the
	// MusicLoop after it starts the second.
	msf.custom_2 = {2, 3, 12};
	StopMusic();
	SelectSongToPlay();
	Frames(1);
	MusicLoop();
	msf.custom_2 = {2, 3, 12, 13}; // the player adds a song while the second one plays
	// Choosing again while old_1 plays must neither start it anew nor lose the place in the list.
	// The first of the three rounds below ends old_1, the others play new_0 and the added new_1,
	// so old_1 is noted once.
	SelectSongToPlay();
	Frames(3);
	EXPECT_EQ(TakePlayed(), Names({"old_0", "old_1", "new_0", "new_1"}));

	MusicLoop();
	// An empty list doesn't cut off the song that plays. Only the wish for a next one finds
	// nothing, and then the music is switched off.
	msf.custom_2 = {};
	SelectSongToPlay();
	MusicLoop();
	EXPECT_TRUE(_is_playing) << "the song goes on";
	PlayNextSong();
	MusicLoop();
	EXPECT_FALSE(_is_playing);
	EXPECT_FALSE(msf.playing) << "there is nothing to play";
}

TEST_F(Playlists, HaveTheSongsOfTheirSetThoughOthersAreCalledLikeThem)
{
	const TempDirectory other;
	// Install writes the name of each song into its file, so this one has the name of the set's
	// theme but other contents.
	other.Write("gm/theme", "hides the set's own");
	// Has to come before Install, which searches the paths for sets.
	_searchpaths[SP_PERSONAL_DIR] = other.path;
	this->Install("hidden", "HIDE");
	EXPECT_TRUE(BaseMusic::GetUsedSet()->IsValid());
	_game_mode = GM_MENU;
	InitializeMusic();
	SelectSongToPlay();
	Frames(1);
	EXPECT_EQ(TakePlayed(), Names({"theme"}));
	// The search paths outlive this test but the directory doesn't, so later tests must not find
	// it there.
	_searchpaths[SP_PERSONAL_DIR].clear();
}

TEST_F(Playlists, TheTitleScreenRepeatsItsSong)
{
	_game_mode = GM_MENU;
	// With a fixed seed the mixed order is the same in each run, so the comparison with the plain
	// order below can't fail by chance.
	_interactive_random.SetSeed(1);
	msf.shuffle = true;
	InitializeMusic();
	SelectSongToPlay();
	Frames(3);
	EXPECT_EQ(TakePlayed(), Names({"theme", "theme", "theme"}));

	_game_mode = GM_NORMAL; // where songs are mixed as soon as the title song has ended
	// The set has ten songs. Eleven rounds less the first, which is dropped below, leave ten
	// names: one full turn through the mixed list.
	Frames(11);
	Names played = TakePlayed();
	played.erase(played.begin());
	// This is the plain order as it would go on after the theme: songs 2 to 4, 12 to 14, 22 to 24,
	// and then 1.
	EXPECT_NE(
		played, Names({"old_0", "old_1", "old_2", "new_0", "new_1", "new_2", "ezy_0", "ezy_1", "ezy_2", "theme"}));
	// std::unique only finds equal names that are neighbours, so they have to be sorted first. It
	// returns the end if there were none.
	std::sort(played.begin(), played.end());
	EXPECT_EQ(std::unique(played.begin(), played.end()), played.end()) << "each song once";
}

TEST(MusicSet, NamesItsSongs)
{
	const std::string digest = " = 00000000000000000000000000000000\n";
	const std::string head = "[metadata]\nname = a\ndescription = b\nshortname = c\nversion = 1\n"
							 "[md5s]\nsongs/t.mid" +
							 digest + "new.mid" + digest + "[files]\ntheme = songs/t.mid\n";
	std::string files;
	for (const char *style : {"old_", "new_", "ezy_"}) {
		for (int i = 0; i < 10; i++) files += style + std::to_string(i) + " =\n";
	}
	// The theme has index 0, the old style 1 to 10 and the new style 11 to 20, so new_4 has index
	// 15. Here indices count from 0, while the numbers in playlists count from 1. Only the theme
	// and this song have a file.
	files.replace(files.find("new_4 ="), 7, "new_4 = new.mid");

	// A title may be found under more than one form of the file's name. In the first case the
	// longer "songs/t.mid" wins over "t.mid"; in the second the longest one is empty, so "t.mid"
	// counts, and its 34 characters are cut to 31. Names without one for new.mid make the set
	// refused. Without any names it is taken, but has no songs.
	const struct {
		const char *names;
		bool taken;
		std::string theme;
		int songs;
	} cases[] = {
		{"[names]\nt.mid = Short\nsongs/t.mid = Long\nnew.mid = New\n", true, "Long", 2},
		{"[names]\nset/songs/t.mid =\nt.mid = 1234567890123456789012345678901234\nnew.mid = New\n", true,
			"1234567890123456789012345678901", 2},
		{"[names]\nt.mid = Title\n", false, "", 0},
		{"", true, "", 0},
	};
	const TempDirectory dir;
	for (const auto &c : cases) {
		IniFile ini;
		ASSERT_TRUE(ini.LoadFromDisk(dir.Write("set.qbm", head + files + c.names)));
		MusicSet set;
		EXPECT_EQ(set.FillSetDetails(ini, "set/", "set/set.qbm"), c.taken) << c.names;
		if (!c.taken) continue;
		EXPECT_EQ(set.song_name[0], c.theme) << c.names;
		EXPECT_EQ(set.num_available, c.songs) << c.names;
		// Available songs are numbered without gaps: the theme is 1 and new_4 is 2, as many as
		// there are. In the case without names both sides are 0. Index 1 is old_0, which has no
		// file and so no number.
		EXPECT_EQ(set.track_nr[15], c.songs) << c.names;
		EXPECT_EQ(set.track_nr[1], 0) << c.names;
	}
}

/* The program that plays songs. */

/** Asks what is playing until the answer is the expected one, for some seconds at most. */
static bool PollUntil(const auto &condition)
{
	for (int i = 0; i < 10'000; i++) {
		// The driver learns that its player has ended when it is asked, so waiting for the
		// condition alone could go on in vain.
		MusicDriver::Current()->IsSongPlaying();
		if (condition()) return true;
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	return false;
}

TEST(ExternalPlayer, GetsTheSongAndNothingElse)
{
	const TempDirectory dir;
	// The script goes to its own directory, so that its notes land where the test reads them. It
	// writes the open descriptors before the song, so once "songs" has text, "fds" is complete.
	// The exec keeps the process number, so the number it noted is still that of the sleeping
	// player.
	const std::string player = dir.Write("player", "#!/bin/sh\n"
												   "cd \"${0%/*}\"\n"
												   "ls /proc/$$/fd | tr '\\n' ' ' >fds\n"
												   "echo \"$$ $# $1\" >>songs\n"
												   "exec sleep 100\n");
	std::filesystem::permissions(player, std::filesystem::perms::owner_all);
	const std::string path = std::string(getenv("PATH"));
	// The command names the player without a directory, so it has to be found through PATH. The
	// old value is put back at the end, as other tests share this process.
	setenv("PATH", (dir.path + ":" + path).c_str(), 1);
	// F_DUPFD gives the lowest free number from 100 on, and the copy isn't closed by exec. It
	// would show up in the player's list unless the driver keeps it from him.
	const int open_file = fcntl(STDIN_FILENO, F_DUPFD, 100); // a number that the shell doesn't use for itself

	MusicDriver &driver =
		*static_cast<MusicDriver *>(DriverFactoryBase::SelectDriver("extmidi:cmd=player", Driver::DRIVER_MUSIC));
	EXPECT_FALSE(driver.IsSongPlaying());
	driver.PlaySong("a song; exit");
	// The second song is asked for before anybody polls the driver, and the first line the player
	// writes must be about this one. A shell would take the ";" and the "&" for its own; the name
	// has to arrive whole, as one argument.
	driver.PlaySong("a song & more");
	EXPECT_TRUE(driver.IsSongPlaying());
	ASSERT_TRUE(PollUntil([&dir] { return !dir.Read("songs").empty(); }));

	int pid = 0, arguments = 0;
	std::string song;
	std::istringstream line(dir.Read("songs"));
	// std::ws skips the blank after the count, so getline takes the name from its first character
	// on, with the blanks inside it.
	line >> pid >> arguments >> std::ws;
	std::getline(line, song);
	EXPECT_EQ(arguments, 1);
	EXPECT_EQ(song, std::filesystem::current_path().string() + "/a song & more");
	const std::string descriptors = dir.Read("fds");
	EXPECT_EQ(descriptors.find(std::to_string(open_file)), std::string::npos) << descriptors;

	kill(pid, SIGSTOP); // once it has stopped, it can't end yet
	siginfo_t stopped;
	// Waits until the player really has stopped. WNOWAIT leaves this news in place, so the test
	// takes nothing away that the driver may wait for.
	ASSERT_EQ(waitid(P_PID, pid, &stopped, WSTOPPED | WNOWAIT), 0);
	driver.StopSong();
	EXPECT_FALSE(driver.IsSongPlaying());
	// Signal 0 is not delivered; it only tells whether the process exists. The player still does,
	// so StopSong returned without waiting for its end.
	EXPECT_EQ(kill(pid, 0), 0) << "nobody waits for the player";
	kill(pid, SIGCONT);
	// A process that has ended still exists for kill until its parent has waited for it. So this
	// comes true only when the driver, asked again and again by PollUntil, has collected the
	// player.
	EXPECT_TRUE(PollUntil([pid] { return kill(pid, 0) != 0; }));

	driver.PlaySong("the last one");
	EXPECT_TRUE(driver.IsSongPlaying());
	driver.Stop();
	EXPECT_FALSE(driver.IsSongPlaying());
	close(open_file);
	setenv("PATH", path.c_str(), 1);
}

TEST(ExternalPlayer, ThatDoesNotPlayIsStartedOnce)
{
	const auto has_ended = [] { // and the driver knows it
		siginfo_t player;
		// With WNOHANG this returns 0 both while a child runs and when an ended one is still to be
		// collected. It fails only when no child is left, that is, after the driver has collected
		// it. WNOWAIT keeps the test from doing that itself.
		return waitid(P_ALL, 0, &player, WEXITED | WNOHANG | WNOWAIT) != 0;
	};
	const TempDirectory dir;
	const std::string broken = dir.Write("broken", "#!/bin/sh\necho started >>\"${0%/*}/starts\"\nexit 1\n");
	std::filesystem::permissions(broken, std::filesystem::perms::owner_all);

	// The first command can't be started at all, the second one starts and fails at once. The
	// driver has to treat them alike.
	for (const std::string &command : {dir.path + "missing", broken}) {
		MusicDriver &driver = *static_cast<MusicDriver *>(
			DriverFactoryBase::SelectDriver("extmidi:cmd=" + command, Driver::DRIVER_MUSIC));
		testing::internal::CaptureStderr();
		for (int song = 0; song < 2; song++) {
			driver.PlaySong("song");
			EXPECT_TRUE(PollUntil(has_ended));
			for (int frame = 0; frame < 5; frame++) {
				// If the driver said no here, the music loop would go on to the next song in each
				// frame and start a process for each of them.
				EXPECT_TRUE(driver.IsSongPlaying()) << "nobody shall look for another song";
			}
		}
		const std::string said = testing::internal::GetCapturedStderr();
		const size_t first = said.find("there is no music");
		EXPECT_NE(first, std::string::npos) << said;
		// Two songs failed within the captured output, but the complaint is made only once.
		EXPECT_EQ(said.find("there is no music", first + 1), std::string::npos) << said;
		driver.StopSong();
		EXPECT_FALSE(driver.IsSongPlaying());
		driver.Stop();
	}
	EXPECT_EQ(dir.Read("starts"), "started\nstarted\n") << "once for each song that was asked for";
}
