/** Downloads, from servers that do what they should and from others. */
#include "network/content.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

#include "ai/ai.h"
#include "command/outside.h"
#include "files/fios.h"
#include "files/tar.h"
#include "gfx/base_media.h"
#include "gui/console/console_func.h"
#include "network/core/http.h"
#include "newgrf/grf_config.h"
#include "settings/misc_settings.h"
#include "support/add_on.h"
#include "support/content_server.h"
#include "support/damages.h"
#include "support/installed_scripts.h"
#include "support/network_game.h"

namespace {

/** An archive with a set that is called "Good" and has one file. */
template <class Set>
std::vector<TarMember> SetFiles(const std::string &sum)
{
	// The text gives a name to the first file of the set only and leaves the others empty. The sum
	// goes in as the caller gives it, while A.bin holds "abc" in every case: the true MD5 makes a
	// set that can be used, another one a set that contradicts itself.
	std::string text = "[metadata]\nname = Good\nshortname = GOOD\nversion = 1\ndescription = For tests\n[files]\n";
	for (const char *file : Set::file_names) {
		text += std::string(file) + (file == Set::file_names[0] ? " = A.bin\n" : " =\n");
	}
	text += "[md5s]\nA.bin = " + sum + "\n[origin]\ndefault = nowhere\n[names]\nA.bin = A\n";
	return {
		{"good/", "", '5'}, {"good/A.bin", "abc"}, {std::string("good/good") + BaseMedia<Set>::GetExtension(), text}};
}

/** Trains that need wheels. */
class Downloads : public testing::Test {
protected:
	void SetUp() override
	{
		ScanNewGRFFiles(); // those of other tests have gone
		// The wheels are offered first, since the trains need their number as a dependency. The
		// server counts from 0, so the wheels are 0 and the trains 1.
		this->wheels = this->server.Offer(AddOnInfo("WHEL"), AddOnFiles("WHEL"));
		this->trains = this->server.Offer(AddOnInfo("TRAI", {this->wheels}), AddOnFiles("TRAI"));
	}

	/** Asks for the list, and downloads the trains with all they need. */
	bool Try()
	{
		// Ends the wait when no list can come any more: after a failed connection, a disconnection
		// in vain, or one that follows a request of this try.
		struct Line : ContentCallback {
			explicit Line(const std::vector<std::string> &heard) : heard(heard) {}
			void OnConnect(bool success) override { this->is_over |= !success; }
			/** That of an earlier try may only end now; then this one gets its own. */
			void OnDisconnect(bool in_vain) override { this->is_over |= in_vain || this->heard.size() > this->before; }

			const std::vector<std::string> &heard;
			const size_t before = heard.size();
			bool is_over = false;
		} line(this->server.content.heard);
		_network_content_client.AddCallback(&line);
		// With entries of an earlier try still in the list, the wait below could end before the
		// server has answered.
		_network_content_client.Clear();
		_network_content_client.RequestContentList(CONTENT_NEWGRF);
		EXPECT_TRUE(this->server.RunUntil([&] {
			return line.is_over || (_network_content_client.GetContent(this->wheels) != nullptr &&
									   _network_content_client.GetContent(this->trains) != nullptr);
		}));
		// The callback lives on the stack, so the client must let go of it before the method
		// returns.
		_network_content_client.RemoveCallback(&line);
		// Only the trains are chosen; the wheels have to follow because the trains depend on them.
		_network_content_client.Select(this->trains);
		return this->server.Download() && HasAddOn("TRAI") && HasAddOn("WHEL");
	}

	/** As if nothing had ever been downloaded. */
	void ForgetAll()
	{
		// The order counts: the client stops first, then the files go, then the lists of archives,
		// and the scan comes last, so that it finds none of them.
		_network_content_client.Close();
		this->server.Frame();
		for (const std::string &name : this->server.Installed()) std::filesystem::remove(this->server.home.path + name);
		_tar_list.clear();
		_tar_filelist.clear();
		ScanNewGRFFiles();
	}

	ContentServer server;
	ContentID wheels = 0;
	ContentID trains = 0;
};

} // namespace

TEST_F(Downloads, CanBeUsedAtOnce)
{
	this->server.home.Write("download-12.tmp", "of a program that was killed");
	EXPECT_TRUE(this->Try());
	EXPECT_EQ(this->server.Installed(), (std::vector<std::string>{"data/TRAI.tar", "data/WHEL.tar"}));
	// The test itself does not scan again after the download, so the client must have made the
	// add-on known.
	EXPECT_TRUE(FioCheckFileExists(FindGRFConfig(Letters("TRAI"))->filename));
	EXPECT_EQ(this->server.mirror.heard.size(), 3u) << "a list and two files";
	EXPECT_EQ(_network_content_client.GetContent(this->trains)->state, ContentInfo::STATE_PRESENT);
	EXPECT_EQ(_network_content_client.DownloadSelectedContent().files, 0u);
}

TEST_F(Downloads, SucceedAfterAnyFailure)
{
	// The address is read when the answer is made, not here, so each round sends the client to the
	// mirror that is set then.
	const ContentServer::Damage redirect = [](const std::string &) {
		return "HTTP/1.0 302 Found\r\nLocation: http://" + _content_mirror + "/0\r\n\r\n";
	};
	// A well-formed answer with the wrong content: whoever asks for the list or the trains gets
	// the archive of the wheels, with a length that fits it.
	const ContentServer::Damage other_file = [this](const std::string &) {
		const std::string &file = this->server.FileOf(this->wheels);
		return "HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(file.size()) + "\r\n\r\n" + file;
	};
	const ContentServer::Damage damages[] = {FallSilent, CutOff, Falsify, redirect, other_file};
	for (const bool with_mirror : {true, false}) {
		for (size_t i = 0; i < std::size(damages); i++) {
			for (const int good_answers : {0, 1, 2, 3}) {
				for (const bool hangs_up : {true, false}) {
					_content_mirror = with_mirror ? "127.0.0.1:" + std::to_string(this->server.mirror.port) : "";
					ContentServer::Door &door = with_mirror ? this->server.mirror : this->server.content;
					// When the door does not hang up, the client's patience has to end the wait,
					// so 20 ms keep the round short. The value is shared by all requests and goes
					// back to a minute before the second try, which could otherwise run out of
					// time.
					NetworkHTTPSocketHandler::patience = std::chrono::milliseconds(hangs_up ? 60'000 : 20);
					int answers = 0;
					// The first good_answers answers pass and all later ones are damaged: with 2,
					// those counted 0 and 1 are whole and the third is not. The function refers to
					// variables of this round, so it has to be taken away before they go.
					door.damage = [&](const std::string &answer) {
						return answers++ < good_answers ? answer : damages[i](answer);
					};
					door.hangs_up = hangs_up;
					// The result does not matter here: with enough good answers, or another way to
					// the files, even this try may succeed.
					this->Try();

					NetworkHTTPSocketHandler::patience = std::chrono::minutes(1);
					door.damage = nullptr;
					door.hangs_up = false;
					EXPECT_TRUE(this->Try()) << with_mirror << i << good_answers << hangs_up;
					EXPECT_EQ(this->server.Installed(), (std::vector<std::string>{"data/TRAI.tar", "data/WHEL.tar"}));

					this->ForgetAll();
				}
			}
		}
	}
}

TEST_F(Downloads, AreCountedOnceWhenTheyBeginAgain)
{
	struct : ContentCallback {
		void OnDownloadProgress(const ContentInfo &, uint32_t bytes) override { this->sum += bytes; }
		void OnDownloadEnd(bool) override { this->is_over = true; }
		uint64_t sum = 0;
		bool is_over = false;
	} progress;
	_network_content_client.RequestContentList(CONTENT_NEWGRF);
	ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 2; }));
	_network_content_client.SelectAll();
	_network_content_client.AddCallback(&progress);
	this->server.mirror.damage = [](const std::string &answer) {
		// The list is known by its end and passes whole; any other answer of the mirror is cut.
		return answer.ends_with("gz\n") ? answer : CutOff(answer);
	};
	this->server.mirror.hangs_up = true;
	const ContentDownload download = _network_content_client.DownloadSelectedContent();
	EXPECT_TRUE(this->server.RunUntil([&] { return progress.is_over; }));
	_network_content_client.RemoveCallback(&progress);
	// Without damage the mirror would be asked three times, for the list and the two files; here
	// it must see one visit less.
	EXPECT_EQ(this->server.mirror.visits, 2);
	// A file of 1000 bytes that is cut after 400 and begun again has to count as 1000 in the end,
	// not as 1400.
	EXPECT_EQ(progress.sum, download.bytes);
}

TEST_F(Downloads, LeaveNothingWhenTheyAreEnded)
{
	for (const bool with_mirror : {true, false}) {
		if (!with_mirror) _content_mirror.clear();
		ContentServer::Door &door = with_mirror ? this->server.mirror : this->server.content;
		_network_content_client.Clear();
		_network_content_client.RequestContentList(CONTENT_NEWGRF);
		ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 2; }));
		_network_content_client.Select(this->wheels);
		door.damage = [](const std::string &answer) { return answer.ends_with("gz\n") ? answer : CutOff(answer); };
		_network_content_client.DownloadSelectedContent();
		// As soon as anything of the file lies on the disk, the download is stopped.
		ASSERT_TRUE(this->server.RunUntil([this] { return !this->server.Installed().empty(); }));
		_network_content_client.Close();
		this->server.Frame();
		EXPECT_EQ(this->server.Installed(), std::vector<std::string>{});
		door.damage = nullptr;
	}
}

TEST_F(Downloads, AreRefusedWhenTheyAreNotWhatWasAnnounced)
{
	const auto add_on = AddOnFiles("EVIL");
	// Each change makes the announcement and the file disagree, or spoils the archive. In the last
	// one file_size sinks by 10 first and the file is cut to the new value, so 2048 becomes 2038
	// for both: the sizes agree and only the end of the archive is missing.
	const struct {
		const char *name;
		std::function<void(ContentInfo &, std::string &)> change;
	} cases[] = {
		{"another sum", [](ContentInfo &info, std::string &) { info.md5sum[3]++; }},
		{"longer", [](ContentInfo &info, std::string &) { info.file_size--; }},
		{"shorter", [](ContentInfo &info, std::string &) { info.file_size++; }},
		{"no archive", [](ContentInfo &info, std::string &file) { file = std::string(info.file_size, 'x'); }},
		{"cut", [](ContentInfo &info, std::string &file) { file.resize(info.file_size -= 10); }},
	};
	for (const auto &c : cases) {
		for (const bool with_mirror : {true, false}) {
			if (!with_mirror) _content_mirror.clear();
			const ContentID evil = this->server.Offer(AddOnInfo("EVIL"), add_on);
			c.change(this->server.InfoOf(evil), this->server.FileOf(evil));
			_network_content_client.Clear();
			_network_content_client.RequestContentList(CONTENT_NEWGRF);
			ASSERT_TRUE(this->server.RunUntil([=] { return _network_content_client.GetContent(evil) != nullptr; }));
			_network_content_client.Select(evil);
			EXPECT_FALSE(this->server.Download()) << c.name;
			EXPECT_EQ(this->server.Installed(), std::vector<std::string>{}) << c.name;
			this->server.InfoOf(evil).type = CONTENT_HEIGHTMAP; // not offered any more
		}
	}
}

TEST_F(Downloads, KeepToTheirFolderAndReplaceNothing)
{
	const TempDirectory outside;
	// A slash, a blank, a line break and a dot in front become '_': "../../TRAI" turns into
	// "_._.._TRAI", where the later dots stay. The second "TRAI" finds its name taken and gets
	// "TRAI_2".
	for (const char *name : {"../../TRAI", ".TRAI", "TRAI", "TRAI", "a b\nc", ""}) {
		this->server.InfoOf(this->wheels).name = name;
		_network_content_client.Clear();
		_content_mirror.clear();
		_network_content_client.RequestContentList(CONTENT_NEWGRF);
		ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 2; }));
		_network_content_client.Select(this->wheels);
		EXPECT_TRUE(this->server.Download()) << name;
		_all_grfs.clear(); // it is wanted again
	}
	EXPECT_EQ(this->server.Installed(), (std::vector<std::string>{"data/TRAI.tar", "data/TRAI_2.tar",
											"data/_._.._TRAI.tar", "data/_.tar", "data/_TRAI.tar", "data/a_b_c.tar"}));
}

/** Authors may call the files of a new version as before, and savegames need the old one; others steal the names. */
TEST_F(Downloads, LeaveThingsOfTheSameNamesUsable)
{
	ASSERT_TRUE(this->Try());
	for (const std::string &name : this->server.Installed()) std::filesystem::remove(this->server.home.path + name);

	const InstalledScripts others;
	// The name goes into the bytes of the add-on, but folder and file are called TRAI whatever it
	// is, so that all of them have the same path within their archives.
	const auto add_on = [](const std::string &name, const std::string &text) {
		const AddOn file = MakeAddOn("add_on \"" + name + "\" \"" + name + "\" \"" + text + "\"");
		return std::vector<TarMember>{{"TRAI/", "", '5'}, {"TRAI/TRAI.grf", {file.bytes.begin(), file.bytes.end()}}};
	};
	this->server.home.Write("data/trai/trai.grf", add_on("TRAI", "Unpacked by hand")[1].text);
	ScanNewGRFFiles();
	this->server.Offer(AddOnInfo("TRAI"), add_on("TRAI", "Faster"));
	this->server.Offer(AddOnInfo("EVIL"), add_on("EVIL", "Not what it seems"));
	for (const int version : {1, 2, 3}) {
		this->server.Offer({.type = CONTENT_AI, .name = "Sleeper", .unique_id = Letters("TEST")},
			{{"sleeper/", "", '5'}, {"sleeper/main.nut", "class Sleeper extends AIController {}"},
				{"sleeper/info.nut", InstalledScripts::MakeInfo("Sleeper", version)}});
	}
	const auto ask = [this] {
		_network_content_client.Clear();
		_network_content_client.RequestContentList(CONTENT_ALL_TYPES);
		// Two from SetUp, two more NewGRFs and three versions of the AI make 7.
		ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 7; }));
	};
	ask();
	// Runs from 6 down to 0, since the number is lowered between the test and the body. So version
	// 3 of the AI comes before 2 and 1, and must still be the one that is found in the end.
	for (ContentID id = 7; id-- > 0;) {
		_network_content_client.Select(id);
		EXPECT_TRUE(this->server.Download()) << id;
	}

	// First with what the downloads have made known, then with the lists emptied and filled again
	// from the disk, as after a new start.
	for (const bool is_restarted : {false, true}) {
		if (is_restarted) {
			_tar_list.clear();
			_tar_filelist.clear();
			_tar_linklist.clear();
			TarScanner::DoScan();
			ScanNewGRFFiles();
			AI::Rescan();
		}
		ask();
		for (const ContentInfo &ci : _network_content_client.Infos()) {
			EXPECT_EQ(ci.state, ContentInfo::STATE_PRESENT) << ci.name << ci.id << is_restarted;
		}
		EXPECT_EQ(AI::FindInfo("Sleeper", -1, false)->version, 3);
	}
}

TEST_F(Downloads, CountWhenTheyComeLaterThoughAScriptHasKeptItsVersion)
{
	const InstalledScripts others;
	// Goes into main.nut as 0 to 3, so that even the two offers of the same name differ in
	// content.
	int what = 0;
	// All have the same unique ID, and version 1 in their info. Sorted as text, "Sleeper-1.10"
	// would stand before "Sleeper-1.9", yet each has to be found once it has come.
	for (const std::string name : {"Sleeper-1.9", "Sleeper-1.9", "Sleeper-1.10", "Sleeper-1.10.1"}) {
		const std::string folder = name == "Sleeper-1.9" ? "sleeper/" : ""; // not all authors make one
		const ContentID id = this->server.Offer({.type = CONTENT_AI, .name = name, .unique_id = Letters("TEST")},
			{{folder + "main.nut", "class Sleeper extends AIController {} //" + std::to_string(what++)},
				{folder + "info.nut", InstalledScripts::MakeInfo("Sleeper", 1)}});
		_network_content_client.RequestContentList(CONTENT_AI);
		ASSERT_TRUE(this->server.RunUntil([=] { return _network_content_client.GetContent(id) != nullptr; }));
		_network_content_client.Select(id);
		EXPECT_TRUE(this->server.Download());
		EXPECT_TRUE(AI::HasAI(this->server.InfoOf(id), true)) << name;
	}
}

TEST_F(Downloads, FromAMirrorAreNotTriedWithoutEnd)
{
	// The mirror repeats its list a thousand times and falsifies every file it sends. Trying each
	// line would take far too many requests; the files must come from the content server instead,
	// after at most three requests to the mirror.
	this->server.mirror.damage = [](const std::string &answer) {
		const size_t list = answer.find("\r\n\r\n") + 4;
		if (!answer.ends_with("gz\n")) return Falsify(answer);
		std::string lines;
		for (int i = 0; i < 1000; i++) lines += answer.substr(list);
		return "HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(lines.size()) + "\r\n\r\n" + lines;
	};
	EXPECT_TRUE(this->Try());
	EXPECT_LE(this->server.mirror.heard.size(), 3u);
}

TEST(DownloadedThings, AreKnownByTheirKind)
{
	ContentServer server;
	InstalledScripts others;
	AI::Initialize();
	const std::string maths = InstalledScripts::Describe("Maths", 1);
	const ContentID library = server.Offer({.type = CONTENT_AI_LIBRARY, .name = "Maths", .unique_id = Letters("TEST")},
		{{"maths/", "", '5'}, {"maths/main.nut", "class Maths {}"},
			{"maths/library.nut", "class Info extends AILibrary { " + maths +
									  "function GetCategory() { return \"tests\" } }\nRegisterLibrary(Info())"}});
	server.Offer({.type = CONTENT_AI, .name = "Sleeper", .unique_id = Letters("TEST"), .dependencies = {library}},
		{{"sleeper/main.nut", "class Sleeper extends AIController { function Start() {} }"},
			{"sleeper/parts/one.nut", "one <- 1"}, {"sleeper/info.nut", InstalledScripts::MakeInfo("Sleeper", 1)}});
	server.Offer({.type = CONTENT_SCENARIO, .name = "Isle", .unique_id = 12},
		{{"isle/", "", '5'}, {"isle/isle.scn", "waves"}, {"isle/isle.scn.id", "12"}});
	const std::string sum = "900150983cd24fb0d6963f7d28e17f72"; // of "abc"
	const ContentInfo set = {.unique_id = Letters("GOOD"), .md5sum = *ParseMd5(sum)};
	for (const ContentType type : {CONTENT_BASE_SOUNDS, CONTENT_BASE_MUSIC}) {
		ContentInfo info = set;
		info.type = type;
		info.name = "Good";
		server.Offer(info, type == CONTENT_BASE_MUSIC ? SetFiles<MusicSet>(sum) : SetFiles<SoundsSet>(sum));
	}

	_network_content_client.RequestContentList(CONTENT_ALL_TYPES);
	ASSERT_TRUE(server.RunUntil([] { return _network_content_client.Infos().size() == 5; }));
	EXPECT_EQ(server.content.heard.size(), 8u);
	_network_content_client.SelectAll();
	EXPECT_TRUE(server.Download());
	EXPECT_NE(AI::FindInfo("Sleeper", -1, false), nullptr);
	EXPECT_NE(AI::FindLibrary("tests.Maths", 1), nullptr);
	EXPECT_TRUE(HasScenario(12));
	EXPECT_TRUE(BaseSounds::SetSet("Good"));
	EXPECT_TRUE(BaseMusic::SetSet("Good"));
	// Each kind has its own place. Only the music is unpacked, with its names in small letters;
	// the others stay archives.
	EXPECT_EQ(server.Installed(), (std::vector<std::string>{"ai/Sleeper.tar", "ai/library/Maths.tar", "data/Good.tar",
									  "gm/good/good/a.bin", "gm/good/good/good.qbm", "scenario/Isle.tar"}));

	/* Now that they are here, the server's list says so. */
	_network_content_client.Clear();
	_network_content_client.RequestContentList(CONTENT_ALL_TYPES);
	ASSERT_TRUE(server.RunUntil([] { return _network_content_client.Infos().size() == 5; }));
	for (const ContentInfo &ci : _network_content_client.Infos()) {
		EXPECT_EQ(ci.state, ContentInfo::STATE_PRESENT) << ci.name;
	}
}

TEST(DownloadedThings, AreRefusedWithoutTheFilesThatTheyDescribe)
{
	ContentServer server;
	// 32 digits make a sum that can be parsed, but not that of "abc". Announcement and description
	// agree with each other, and only A.bin itself shows that they are wrong.
	const std::string other_sum(32, '1');
	server.Offer(
		{.type = CONTENT_BASE_SOUNDS, .name = "Good", .unique_id = Letters("GOOD"), .md5sum = *ParseMd5(other_sum)},
		SetFiles<SoundsSet>(other_sum));
	_network_content_client.RequestContentList(CONTENT_BASE_SOUNDS);
	ASSERT_TRUE(server.RunUntil([] { return _network_content_client.Infos().size() == 1; }));
	_network_content_client.SelectAll();
	EXPECT_FALSE(server.Download());
	EXPECT_EQ(server.Installed(), std::vector<std::string>{});
}

TEST(ContentServers, ThatAreNotThereAreMissedAtOnce)
{
	struct : ContentCallback {
		void OnConnect(bool success) override { this->answer = success ? "there" : "gone"; }
		std::string answer;
	} callback;
	_network_content_client.AddCallback(&callback);
	_network_content_client.RequestContentList(CONTENT_ALL_TYPES);
	// The request itself reports nothing yet; the result of the connection comes with the next
	// SendReceive.
	EXPECT_EQ(callback.answer, "");
	_network_content_client.SendReceive();
	EXPECT_EQ(callback.answer, "gone");
	_network_content_client.RemoveCallback(&callback);
}

TEST_F(Downloads, CanBeTypedOnTheConsole)
{
	IConsoleInit();
	_network_dedicated = true;
	testing::internal::CaptureStdout();
	IConsoleCmdExec("content update newgrf");
	ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 2; }));
	// The first line lacks a number and must be answered with a hint. The second selects the
	// trains, and the wheels then show up as "Dep Selected" in the state.
	for (const char *line : {"content select", "content select 1", "content state", "content download"}) {
		IConsoleCmdExec(line);
	}
	ASSERT_TRUE(this->server.RunUntil([] { return HasAddOn("TRAI"); }));
	this->server.Offer(AddOnInfo("EVIL"), {{"evil.grf", "x"}});
	this->server.FileOf(2).back()++;
	IConsoleCmdExec("content update newgrf");
	ASSERT_TRUE(this->server.RunUntil([] { return _network_content_client.Infos().size() == 3; }));
	IConsoleCmdExec("content select all");
	EXPECT_FALSE(this->server.Download());
	const std::string printed = testing::internal::GetCapturedStdout();
	for (const char *line :
		{"Content server connection established", "You must enter the id.", "0, NewGRF, Dep Selected, WHEL",
			"1, NewGRF, Selected, TRAI", "Downloading 2 file(s) (", "Completed download of 1"}) {
		EXPECT_NE(printed.find(line), std::string::npos) << line << " in " << printed;
	}
}

/** QUARVEX_DAMAGES tells how many answers are tried. */
TEST_F(Downloads, SurviveAnyAnswer)
{
	if (!HaveOwnNetwork()) GTEST_SKIP() << "this system gives nobody a network of his own";
	const DamagesToTry damages(300);
	const std::string mirror = _content_mirror;
	for (int number = damages.first; number < damages.End(); number++) {
		// The number is the seed, so a round that fails can be had again with the same dice.
		std::mt19937 dice(number);
		_content_mirror = number % 2 == 0 ? mirror : "";
		const auto damage = [&dice](std::string answer) {
			// An empty answer is left alone, as the remainders below would divide by zero. Of the
			// others, one in four is hit on average.
			if (answer.empty() || dice() % 4 != 0) return answer;
			switch (dice() % 3) {
				case 0: answer.resize(dice() % answer.size()); break;
				case 1:
					// Changes 1 to 8 places: a remainder of 3 gives i = 3, 2, 1 and 0. The same
					// place may be hit twice.
					for (int i = dice() % 8; i >= 0; i--) answer[dice() % answer.size()] = static_cast<char>(dice());
					break;
				default:
					for (char &byte : answer) byte = static_cast<char>(dice());
					break;
			}
			return answer;
		};
		this->server.mirror.damage = this->server.content.damage = damage;
		this->server.mirror.hangs_up = this->server.content.hangs_up = true;
		// No result is expected here; the client only has to come back from it and work again
		// later.
		this->Try();
		this->ForgetAll();
	}
	// The last function refers to dice that have gone with the loop, so it must be taken away
	// before the next try.
	this->server.mirror.damage = this->server.content.damage = nullptr;
	this->server.mirror.hangs_up = this->server.content.hangs_up = false;
	EXPECT_TRUE(this->Try());
	EXPECT_EQ(this->server.Installed(), (std::vector<std::string>{"data/TRAI.tar", "data/WHEL.tar"}));
}
