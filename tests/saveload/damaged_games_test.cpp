/**
 * Savegames come from strangers: whatever byte of a sound file has changed, it is refused, or what comes of it is a
 * game that lives on.
 */
#include <array>
#include <map>
#include <string_view>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "command/pause.h"
#include "company/company_func.h"
#include "network/tick.h"
#include "saveload/chunk.h"
#include "saveload/container.h"
#include "saveload/save_archive.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "settings/game_settings.h"
#include "support/complete_game.h"
#include "support/curious_player.h"
#include "support/damages.h"
#include "support/old_savegame.h"
#include "support/paths.h"
#include "support/predecessor_game.h"
#include "support/scenery.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "support/test_screen.h"

namespace {

/** Where the bytes of each chunk lie in a savegame that isn't packed. */
struct ChunkPlace {
	std::string name;
	// Counted from the start of the payload, not of the file; the end is one past the last byte.
	size_t begin;
	size_t end;
};

/** What comes of a damaged file. */
enum Outcome { REFUSED = 10, ACCEPTED, CANT_BE_LOADED_AGAIN, LOST_RUNNING_GAME };

// Save makes a sound file and notes where its chunks lie. The tests damage a copy of a file and
// hand it to Play, which tells what became of it as an Outcome.
class DamagedGames : public testing::Test {
protected:
	// Saves the chunks one by one, so that the size of the payload before and after each gives its
	// place. Packing with "none" keeps the bytes where they were, which the places rely on.
	void Save()
	{
		Payload payload;
		SaveArchive archive(payload);
		for (const ChunkTable *table : _chunk_handlers) {
			for (const ChunkHandler &chunk : *table) {
				const size_t begin = payload.Size();
				archive.Save({&chunk, 1});
				// A chunk that wrote nothing has no byte to change and is left out, so that every
				// place has at least one position to draw.
				if (payload.Size() > begin) this->places.push_back({chunk.id.ToText(), begin, payload.Size()});
			}
		}
		archive.End();
		this->sound = PackSavegame(std::move(payload), "none");
	}

	/** Loads the game with another byte in one of its chunks. */
	Outcome Play(const ChunkPlace &place, size_t position, uint8_t change) const
	{
		// The file has this many bytes before the payload. For a chunk that begins at 100,
		// position 5 is byte 113 of the file.
		constexpr size_t HEAD = 8;
		std::string changed = this->sound;
		// With any change but 0, this always gives a different byte; 0 would leave the file sound.
		changed[HEAD + place.begin + position] ^= static_cast<char>(change);
		return this->Play(changed, place.name);
	}

	/** Loads a file, looks at what comes of it, and plays it for a month. */
	Outcome Play(const std::string &file, const std::string &damage, SaveOrLoadMode mode = SL_LOAD) const
	{
		constexpr int MONTH = 31 * DAY_TICKS;
		const TestScreen screen("8bpp-optimized", 640, 480);
		// Taken before loading, to prove afterwards that a refused file left the running game as
		// it was.
		const uint64_t running = StateHash();
		Payload kept = KeepGame();
		const SaveOrLoadResult result = SaveOrLoad(this->home.Write("odd.sav", file), mode, NO_DIRECTORY);
		if (result != SL_OK) {
			// After SL_ERROR the running game must still be there untouched. After any other
			// failure it may be gone and is brought back from the kept copy first. Either way its
			// hash has to be the same as before.
			const bool runs = result == SL_ERROR || BringBackGame(kept);
			return runs && StateHash() == running ? REFUSED : LOST_RUNNING_GAME;
		}
		// The loaded game may be paused, and then the month below would hardly try anything.
		_pause_mode = PM_UNPAUSED;
		const ViewPort map = WholeMap(ZOOM_OUT_8X);
		// Drawing the whole map and looking at everything reads values that the game loop alone
		// may never touch.
		DrawView(map, map.width, map.height);
		SetLocalCompany(COMPANY_FIRST);
		LookAtEverything();
		for (int tick = 0; tick < MONTH; tick++) StateGameLoop();
		const std::string fault = FindFault();
		// Written to stderr, because the tests run this in a process of its own, from which they
		// get back only the outcome's number.
		if (!fault.empty()) std::fprintf(stderr, "%s: %s\n", damage.c_str(), fault.c_str());
		return fault.empty() ? ACCEPTED : CANT_BE_LOADED_AGAIN;
	}

	TempDirectory home;
	std::string sound;
	std::vector<ChunkPlace> places;
};

TEST_F(DamagedGames, CantBringTheGameDown)
{
	PlayCompleteGame();
	this->Save();
	const bool is_emulated = std::string_view(PROGRAM).ends_with(".sh"); // and slow
	const int of_each_chunk = is_emulated ? 2 : 5;
	// The number of damages grows with the number of chunks, so that a new chunk gets its share.
	const DamagesToTry damages(of_each_chunk * static_cast<int>(this->places.size()));

	_debug_sl_level = _debug_misc_level = -1;
	std::map<std::string, int> accepted;
	for (int number = damages.first; number < damages.End(); number++) {
		// Takes the chunks in turn, so that damages with consecutive numbers hit different ones.
		const ChunkPlace &place = this->places[number % this->places.size()];
		Randomizer random;
		// The number of a damage is its seed, so any one can be repeated alone. This holds only
		// while the position is drawn before the change.
		random.SetSeed(number);
		const size_t position = random.Next(static_cast<uint32_t>(place.end - place.begin));
		// From 1 to 255, so that the byte really becomes another one.
		const auto change = static_cast<uint8_t>(1 + random.Next(255));
		// A crash ends only that process and is told by its number, and the game in this one stays
		// as it was for the next damage.
		const int outcome = PlayInOwnProcess([&] { return this->Play(place, position, change); });
		EXPECT_TRUE(outcome == REFUSED || outcome == ACCEPTED)
			<< "damage " << number << ": " << place.name << " " << position << " ^ " << int{change} << " ends with "
			<< outcome;
		if (outcome == ACCEPTED) accepted[place.name]++;
	}
	// A loader that refused everything would pass the checks above. So once there are two damages
	// for each chunk, more than half of the chunks must have had one that was accepted: with 60
	// chunks, that is 31 of them after 120 damages.
	const bool are_enough = damages.count >= 2 * std::ssize(this->places);
	EXPECT_TRUE(!are_enough || accepted.size() > this->places.size() / 2);
}

/** Damages a file of an old version, and says how. */
std::string Damage(OldChunks &chunks, SavegameVersion &version, unsigned chunk, Randomizer &random)
{
	OldChunk &victim = chunks[chunk % chunks.size()];
	OldChunk &other = chunks[random.Next(static_cast<uint32_t>(chunks.size()))];
	// Copied, because erasing or adding a chunk below can leave the reference to the victim
	// pointing nowhere.
	const std::string name = victim.id;
	// Half of the twelve numbers damage the structure of the file, the other half fall through to
	// changing a single byte.
	switch (random.Next(12)) {
		case 0: chunks.erase(chunks.begin() + chunk % chunks.size()); return name + " is missing";
		case 1: chunks.push_back(victim); return name + " comes twice";
		case 2: std::swap(victim.body, other.body); return name + " is " + other.id;
		case 3: victim.body[0] = static_cast<char>(random.Next(4)); return name + " is of another type";
		// The new size is below the old one, so at least one byte is lost.
		case 4: victim.body.resize(random.Next(static_cast<uint32_t>(victim.body.size()))); return name + " ends";
		// The chunks stay as they were made, so they are read by the rules of a version they
		// weren't written for.
		case 5: version.major = static_cast<uint16_t>(random.Next(SAVEGAME_VERSION)); return "another version";
		default: break;
	}
	const uint32_t position = random.Next(static_cast<uint32_t>(victim.body.size()));
	victim.body[position] ^= static_cast<char>(1 + random.Next(255));
	return name + " has another byte at " + std::to_string(position);
}

TEST_F(DamagedGames, OfOldVersionsCantBringTheGameDown)
{
	constexpr uint16_t VERSIONS[] = {124, 99, 92, 67, 41, 23, 6};
	_settings_newgame.construction.freeform_edges = false;
	PlayCompleteGame();
	std::vector<OldChunks> games;
	// Made once for each version, in the order of VERSIONS, since the same index later picks both
	// the game and its version.
	for (const uint16_t version : VERSIONS) games.push_back(MakeOldChunks({.major = version}));

	const bool is_emulated = std::string_view(PROGRAM).ends_with(".sh"); // and slow
	const DamagesToTry damages(is_emulated ? 30 : 150);
	_debug_sl_level = _debug_misc_level = -1;
	int accepted = 0;
	for (int number = damages.first; number < damages.End(); number++) {
		Randomizer random;
		random.SetSeed(number);
		// A copy, as Damage changes the chunks in place and the sound ones are needed again.
		OldChunks chunks = games[number % games.size()];
		SavegameVersion version = {.major = VERSIONS[number % games.size()]};
		const std::string damage = std::to_string(version.major) + ": " + Damage(chunks, version, number, random);
		const std::string file = PackOldChunks(chunks, version, "none");
		const int outcome = PlayInOwnProcess([&] { return this->Play(file, damage); });
		EXPECT_TRUE(outcome == REFUSED || outcome == ACCEPTED)
			<< "damage " << number << ": " << damage << " ends with " << outcome;
		accepted += outcome == ACCEPTED;
	}
	// With few damages, chance decides how many are accepted, so the share is checked only from
	// 100 on: of 150, at least 16 must be.
	EXPECT_TRUE(damages.count < 100 || accepted > damages.count / 10) << accepted;
}

/** Gives a byte another value, and says which. */
std::string ChangeByte(std::string &bytes, size_t position, Randomizer &random)
{
	// The ends of the ranges of signed and unsigned bytes, where counts and indices go wrong most
	// easily. Half of the changes take one of these, the others any value.
	constexpr char EXTREMES[] = {0, 1, 0x7F, -0x80, -1};
	const bool is_extreme = random.Next(2) == 0;
	bytes[position] = is_extreme ? EXTREMES[random.Next(std::size(EXTREMES))] : static_cast<char>(random.Next(256));
	// The byte is shown as a signed number, so 0xFF reads as -1.
	return " " + std::to_string(position) + "=" + std::to_string(bytes[position]);
}

/** Damages a game of the predecessor, and says how; returns the file. */
std::string PackDamaged(PredecessorGame game, Randomizer &random, std::string &damage)
{
	const auto place_in = [&random](
							  const std::string &bytes) { return random.Next(static_cast<uint32_t>(bytes.size())); };
	std::string file = game.Pack();
	// Two of the twelve numbers damage the packed file. The others change the image and pack it
	// again, so that the packing is sound and the damage gets as far as the code that reads the
	// game.
	switch (random.Next(12)) {
		case 0:
			file.resize(place_in(file));
			damage = "ends at " + std::to_string(file.size());
			return file;
		case 1: damage = "packed byte" + ChangeByte(file, place_in(file), random); return file;
		default: break;
	}
	damage = "bytes";
	// One to three bytes change, so that damages can also act together.
	for (unsigned changes = 1 + random.Next(3); changes > 0; changes--) {
		uint32_t position = place_in(game.image);
		while (game.image[position] == 0 && random.Next(10) > 0) position = place_in(game.image); // hardly in use
		// A zero byte is passed over nine times out of ten, so most changes hit bytes that hold
		// something, but the zeros still get their turn.
		damage += ChangeByte(game.image, position, random);
	}
	return game.Pack();
}

TEST_F(DamagedGames, OfThePredecessorCantBringTheGameDown)
{
	const std::array<PredecessorGame, 3> games = {MakeEightCompanies(R"(game KZO "Old")"),
		MakeEightCompanies(R"(game KZO "Patched" times 2 marked)"), MakeEightCompanies(R"(game KZQ "First")")};
	PlayCompleteGame();
	const bool is_emulated = std::string_view(PROGRAM).ends_with(".sh"); // and slow
	const DamagesToTry damages(is_emulated ? 30 : 200);
	_debug_sl_level = _debug_misc_level = _debug_oldloader_level = _debug_ai_level = -1;
	int accepted = 0;
	for (int number = damages.first; number < damages.End(); number++) {
		Randomizer random;
		random.SetSeed(number);
		const PredecessorGame &game = games[number % games.size()];
		std::string damage;
		const std::string file = PackDamaged(game, random, damage);
		// These files have a format of their own, so they need the mode for old games instead of
		// the default one.
		const int outcome = PlayInOwnProcess([&] { return this->Play(file, damage, SL_OLD_LOAD); });
		EXPECT_TRUE(outcome == REFUSED || outcome == ACCEPTED)
			<< "damage " << number << ": " << game.title << " " << damage << " ends with " << outcome;
		accepted += outcome == ACCEPTED;
	}
	EXPECT_TRUE(damages.count < 100 || accepted > damages.count / 10) << accepted;
}

} // namespace
