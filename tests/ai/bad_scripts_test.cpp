/**
 * Scripts that do what they must not. Each ends alone and says why; its company and the game go on.
 */
#include "ai/ai_instance.h"
#include "support/company_world.h"
#include "support/temp_directory.h"

namespace {

// Runs small faulty scripts one at a time and compares how each of them ends with the words
// expected for it. Play writes a source to disk, drives an AIInstance with it through loading,
// turns, a save and a garbage collection, and boils the log down to one string. The test holds a
// table of sources and expected strings, most of the sources put together by small lambdas that
// wrap a line in the class a script needs. The cases share one company and one folder, so the
// state of the company is checked after each of them.
constexpr int TURNS = 200;

class BadScripts : public CompanyAndRival {
protected:
	/** Lets a script play for some turns, of which one is saved; its last words, behind "alive" if it still plays. */
	std::string Play(const std::string &source)
	{
		AIInfo info;
		info.main_script_path = this->folder.Write("ai/bad/main.nut", source);
		info.instance_name = "Bad";
		AIInstance script(this->company->index, std::make_shared<AIInfo>(info));
		const std::vector<uint8_t> data{1, 3, 255};
		// Handed over before the first turn. The cases whose Load function loops for ever or
		// builds a sign depend on it, since they fail nowhere else.
		script.Load(1, data);
		// The loop doesn't stop when the script dies, so a dead instance must also bear further
		// calls of GameLoop, Save and CollectGarbage.
		for (int turn = 0; turn < TURNS; turn++) {
			script.GameLoop();
			// The result is dropped here; what counts is whether the script survives its own Save
			// function. By this turn it must still be playing, or the cases for saving would test
			// nothing.
			if (turn == 10) script.Save();
			if (turn == 20) script.CollectGarbage();
		}
		// A dead script has to save exactly one zero byte, although it was given other data by
		// Load. For a living one the first half of the condition is enough.
		EXPECT_TRUE(!script.HasDied() || script.Save() == std::vector<uint8_t>{0}) << "not even what it has loaded";

		std::string last;
		// Later lines overwrite what earlier ones left, so the last line that matches decides.
		for (const AILogLine &line : AIStorage::Find(this->company->index)->log) {
			const std::string mistake = "Your script made an error: ";
			if (line.text.starts_with(mistake)) last = line.text.substr(mistake.size());
			if (line.type == AILogType::ERROR) last = line.text;
			if (line.type == AILogType::ENGINE && line.text.starts_with("Error ")) {
				// Keeps only what follows the last colon and blank: "Error a: b: c" becomes "c".
				// Expected words that contain a colon and a blank themselves can therefore not
				// come from this branch.
				last = line.text.substr(line.text.rfind(": ") + 2);
			}
		}
		// A script that still plays and has logged no mistake gives "alive " with its blank at the
		// end, just as the table spells it.
		return (script.HasDied() ? "" : "alive ") + last;
	}

	const TempDirectory folder;
};

constexpr const char *NO_COMMAND = "You are not allowed to execute any DoCommand (even indirect) in your constructor, "
								   "Save(), Load(), and any valuator.";
constexpr const char *NO_SLEEP =
	"You are not allowed to call Sleep in your constructor, Save(), Load(), and any valuator.";
constexpr const char *TOO_LONG = "too many instructions without a chance to suspend";
constexpr const char *NO_SUCH_MODE =
	"AITestmode object was removed while it was not the latest AI*Mode object created.";

TEST_F(BadScripts, EndAloneAndSayWhy)
{
	// The file has to exist, so that "../secret.nut" is refused for its place and not because it
	// is missing, which gives other words.
	this->folder.Write("ai/secret.nut", "");
	// Never returns, since a script whose Start returns ends with a message of its own, which
	// would hide the one a case is about.
	const std::string PLAY = "function Start() { while (true) Sleep(5) }";
	// The class must be called Bad like the instance_name in Play; the case with the class Good
	// shows what happens otherwise.
	const auto class_with = [](const std::string &members) {
		return "class Bad extends AIController {" + members + "}";
	};
	const auto starting = [&](const std::string &line) { return class_with("function Start() { " + line + " }"); };
	// Runs the line within a valuator, where the script can't be suspended. The list `one` has a
	// single item, so the function is called once; `land` has 60 * 60 = 3600 tiles with both
	// corners counted, which makes each operation on it costly. It is passed as an argument
	// because a Squirrel function doesn't see the locals around it.
	const auto valuating = [&](const std::string &line) {
		return starting("local land = AITileList(); land.AddRectangle(AIMap.GetTileIndex(1, 1), AIMap.GetTileIndex(60, "
						"60)); local one = AIList(); one.AddItem(0, 0); one.Valuate(function(i, land) { " +
						line + "; return 0 }, land); while (true) Sleep(1)");
	};
	const auto saving = [&](const std::string &line) { return class_with("function Save() { " + line + " }" + PLAY); };

	// Where a script may be suspended, an endless loop is no mistake: in Start it stays alive, in
	// a sort callback it dies. The table for the 4 MB limit is wrapped 24 times, so it is 25 deep
	// and passes the limit for nesting. In memory it is only 25 tables, but each level refers
	// twice to the one below, so written out it is 2^25 - 1, about 33 million. Text that doubles
	// for ever meets the memory limit first with pointers of 4 bytes, else the limit for the
	// length of a string.
	const std::pair<std::string, std::string> cases[] = {
		/* For ever. */
		{"while (true) {}", "This AI took too long to load script. AI is not started."},
		{class_with("constructor() { while (true) {} }" + PLAY),
			"This AI took too long to initialize. AI is not started."},
		{class_with("function Load(version, data) { while (true) {} }" + PLAY),
			"This AI took too long in the Load function. AI is not started."},
		{starting("while (true) {}"), "alive "},
		{starting("[1, 2].sort(function(a, b) { while (true) {} })"), TOO_LONG},
		{saving("while (true) {}"), TOO_LONG},

		/* Few instructions that take long, where nobody can suspend the script. */
		{valuating("while (true) land.Valuate(AIMap.GetTileX)"), TOO_LONG},
		{valuating("while (true) land.AddList(land)"), TOO_LONG},
		{valuating("for (local i = 0; i < 1000; i++) { local l = AIList(); l.AddList(land); l.KeepTop(9) }"), TOO_LONG},
		{valuating("local a = array(400000); for (local i = 0; i < 99; i++) a.slice(0)"), TOO_LONG},
		{valuating("for (local i = 0; i < 100000; i++) print(i)"), TOO_LONG},
		{valuating("for (local i = 0; i < 100000; i++) try land.Valuate() catch (e) {}"), TOO_LONG},

		/* Too much. */
		{"function f() { return f() + 1 } f()", "too many nested calls"},
		{"local a = " + std::string(1000, '(') + "1" + std::string(1000, ')'), "source nested too deeply"},
		{starting("local a = []; while (true) a.append(array(100000))"), "the script uses too much memory"},
		{starting("local text = \"greedy\"; while (true) text += text"),
			sizeof(void *) == 4 ? "the script uses too much memory" : "string too long"},

		/* Where it isn't allowed. */
		{class_with("constructor() { Sleep(1) }" + PLAY), NO_SLEEP},
		{class_with("constructor() { try { Sleep(1) } catch (e) { Sleep(1) } }" + PLAY), NO_SLEEP},
		{class_with("function Load(version, data) { AISign.BuildSign(70, \"loaded\") }" + PLAY), NO_COMMAND},
		{starting("[1, 2].sort(function(a, b) { AIController.Sleep(1) })"), NO_SLEEP},
		{saving("Sleep(1)"), NO_SLEEP},
		{saving("AISign.BuildSign(70, \"saved\"); return {}"), NO_COMMAND},
		{"notifyallexceptions(false); try { AISign.BuildSign(70, \"here\") } catch (e) {}", NO_COMMAND},

		/* What can be saved, and what can't. */
		{saving("local l = AIList(); l.AddItem(1, 0); l.AddItem(2, 0); l.Valuate(AIMap.GetTileX); return {x = l[2]}"),
			"alive "},
		{saving("return 5"), "Save function should return a table."},
		{saving("return {a = 1.5}"), "You tried to save an unsupported type. No data saved."},
		{saving("return {a = this}"), "You tried to save an unsupported type. No data saved."},
		{saving("return {[Save] = 1}"), "You tried to save an unsupported type. No data saved."},
		{saving("local t = {}; t.t <- t; return t"), "Savedata can only be nested to 25 deep. No data saved."},
		{saving("local t = \"x\"; while (t.len() < 254) t += \"x\"; return {t = t}"),
			"Maximum string length is 254 chars. No data saved."},
		{saving("local t = {}; for (local i = 0; i < 24; i++) t = {a = t, b = t}; return t"),
			"Savedata can only have 4 MB. No data saved."},
		{saving("return missing"), "the index 'missing' does not exist"},

		/* Files. */
		{"require(\"../secret.nut\")", "a script can't require files outside its folder"},
		{"require(\"/etc/passwd\")", "cannot open the file"},
		{"require(\"missing.nut\")", "cannot open the file"},
		{"import(\"graph.missing\", \"\", 3)", "couldn't find library 'graph.missing'"},
		{"class Bad extends AIController { function", "expected 'IDENTIFIER'"},
		{"\xFA\xFA\x01\x02", "Couldn't read bytecode"},
		{"class Good extends AIController {}", "The script has no class 'Bad'."},

		/* Modes. */
		{starting("local a = AITestMode(); local b = AITestMode(); a = null; while (true) Sleep(1)"), NO_SUCH_MODE},
		{starting("local a = {m = AITestMode()}; a.a <- a; local b = AITestMode(); a = null; while (true) Sleep(1)"),
			NO_SUCH_MODE},

		/* And at last. */
		{starting("throw {}"), "unknown error"},
		{starting("return"), "The script has ended: its function 'Start' has returned."},
		{starting("Sleep(1)"), "The script has ended: its function 'Start' has returned."},
		{class_with(""), "The script has no function 'Start'."},
	};
	for (const auto &[source, last_words] : cases) {
		// The source is cut for the message, as the one with nested brackets alone has 2011
		// characters. A case that fails doesn't keep the later ones from running.
		EXPECT_EQ(Play(source), last_words) << source.substr(0, 200);
		EXPECT_TRUE(Company::IsValidID(this->company->index));
		// Whatever way the script ended, even in the middle of a callback, the current company
		// must be the one from before.
		EXPECT_EQ(_current_company, this->company->index);
	}
}

} // namespace
