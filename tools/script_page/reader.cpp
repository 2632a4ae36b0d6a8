/*
 * Gathers classes, methods and constants from headers with regular expressions instead of a C++
 * parser. For each file a Reader goes through the lines, collects the latest comment and attaches
 * it to the declaration that follows; finished pages and rows of events go into two lists that all
 * files share. When every file is read, AddEvents turns the rows into pages, for which the classes
 * they refer to must be there, and the pages are sorted.
 */
#include "script_page/reader.h"

#include <algorithm>
#include <fstream>
#include <regex>
#include <string_view>

namespace {

std::string Trim(const std::string &text)
{
	const size_t begin = text.find_first_not_of(" \t");
	return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(" \t") + 1 - begin);
}

void Append(std::string &text, const std::string &more)
{
	if (!text.empty() && !more.empty()) text += ' ';
	text += more;
}

/** What scripts call a C++ type. */
std::string TypeForScripts(const std::string &type)
{
	// The order of the tests decides: a vector of AITown is an array, not an AITown. A class
	// counts as an object only with " &" or ">" behind it, so `AITown &` gives AITown, while a
	// bare `AITown` ends as int like numbers do.
	std::smatch object;
	if (type == "void" || type == "bool") return type;
	if (type.find("ScrVM") != std::string::npos) return "...";
	if (type.find("std::string") != std::string::npos) return "string";
	if (type.find("std::vector") != std::string::npos) return "array";
	if (std::regex_search(type, object, std::regex(R"(\b(AI\w+)( &|>))"))) return object[1];
	return "int";
}

/** A row of the table of events: a class without a declaration of its own. */
struct EventRow {
	std::string type;
	std::string name;
	std::string comment;
	std::vector<std::string> members; ///< described in the class of all events of the game
};

/** Reads a header line by line. */
class Reader {
public:
	Reader(std::vector<ScriptClassPage> &classes, std::vector<EventRow> &events) : classes(classes), events(events) {}

	void Read(std::istream &in)
	{
		for (std::string line; std::getline(in, line);) {
			// Compared before trimming, so that only a brace at the left margin ends the class,
			// not that of something nested and indented.
			if (line == "};") this->current = nullptr;
			this->ReadLine(Trim(line));
		}
	}

private:
	void ReadLine(const std::string &line)
	{
		if (this->in_comment || line.starts_with("/**")) return this->ReadComment(line);
		// An empty line cuts a comment off from what comes after it, which then counts as having
		// none.
		if (line.empty() || line == "private:") this->comment.clear();
		if (this->in_enum) return this->ReadConstant(line);
		if (line.starts_with("enum ")) {
			this->in_enum = true;
			this->comment.clear();
			return;
		}
		if (line.starts_with("static constexpr ")) return this->ReadConstant(line);
		// The comment is kept until its declaration is complete, so further lines of a long
		// declaration pass here too.
		if (!this->comment.empty()) this->ReadDeclaration(line);
	}

	void ReadComment(const std::string &line)
	{
		static const std::regex frame(R"(^(/\*\*|\*/|\*) ?| ?\*/$)");
		Append(this->comment, Trim(std::regex_replace(line, frame, "")));
		this->in_comment = !line.ends_with("*/");
	}

	void ReadConstant(const std::string &line)
	{
		// `FOO = 1, ///< text` gives FOO and its text. A line that has only `///< more` names
		// nothing and extends the comment of the constant before it.
		static const std::regex row(R"(^(?:static constexpr \w+ )?(?:(\w+)[^/]*)?(?:///< (.*))?$)");
		std::smatch found;
		if (line.starts_with('}')) {
			this->in_enum = false;
		} else if (this->current != nullptr && std::regex_match(line, found, row)) {
			if (found[1].matched) this->current->constants.push_back({found[1], found[1], ""});
			if (!this->current->constants.empty()) Append(this->current->constants.back().comment, found[2]);
		}
	}

	void ReadDeclaration(const std::string &line)
	{
		static const std::regex opening(R"(^(?:class|struct) (\w+)(?: final)?(?: : public (\w+))? \{$)");
		static const std::regex function(
			R"(^(?:static |explicit |virtual )*(?:([^(]*?[ &*>]))?(\w+)\((.*?)\)( const)?( override)?( :.*)?( ?[;{].*)$)");
		static const std::regex event(R"(^EVENT\((\w+), (\w+), (.*)\)$)");
		// Lines are joined until one of the patterns fits. If none does, a semicolon or brace in
		// the latest line shows that the declaration is of no use here, and it is dropped.
		Append(this->declaration, line);
		std::smatch found;
		if (std::regex_match(this->declaration, found, opening)) {
			// The pointer into the vector holds while the class is open: the vector then grows
			// only by another opening, which sets the pointer anew. Functions add pages only
			// outside a class, and events have their own list.
			this->current = &this->classes.emplace_back(ScriptClassPage{found[1], found[2], this->comment, {}, {}});
		} else if (std::regex_match(this->declaration, found, function)) {
			this->AddFunction(Trim(found[1]), found[2], found[3]);
		} else if (std::regex_match(this->declaration, found, event)) {
			this->events.push_back({found[1], found[2], this->comment, NamesInBrackets(found[3])});
		} else if (line.find_first_of(";{") == std::string::npos) {
			return; // it goes on in the next line
		}
		this->declaration.clear();
		this->comment.clear();
	}

	void AddFunction(const std::string &type, const std::string &name, const std::string &parameters)
	{
		static const std::regex parameter(R"((?:const )?([\w:<>]+(?: [&*])?) ?(\w+)?(?:, |$))");
		std::vector<std::pair<std::string, std::string>> list;
		for (std::sregex_iterator p(parameters.begin(), parameters.end(), parameter), end; p != end; ++p) {
			if (!p->str(1).empty()) list.emplace_back(TypeForScripts(p->str(1)), p->str(2));
		}

		if (this->current == nullptr) { // a list that fills itself
			if (!name.starts_with("AI") || list.empty()) return;
			// The first parameter is the list to fill, so its type becomes the parent and scripts
			// don't pass it: `AITownList(AIList &list, int kind)` gives a page AITownList with the
			// parent AIList and the constructor `AITownList(int kind)`.
			ScriptClassPage page{name, list.front().first, this->comment, {}, {}};
			list.erase(list.begin());
			page.methods.push_back({"constructor", name + Form(list), ""});
			this->classes.push_back(std::move(page));
		} else if (name == this->current->name) {
			this->current->methods.push_back({"constructor", name + Form(list), this->comment});
		} else {
			this->current->methods.push_back({name, TypeForScripts(type) + ' ' + name + Form(list), this->comment});
		}
	}

	static std::vector<std::string> NamesInBrackets(const std::string &text)
	{
		static const std::regex name(R"(\((\w+)\))");
		std::vector<std::string> names;
		for (std::sregex_iterator n(text.begin(), text.end(), name), end; n != end; ++n) names.push_back(n->str(1));
		return names;
	}

	static std::string Form(const std::vector<std::pair<std::string, std::string>> &parameters)
	{
		std::string form;
		for (const auto &[type, name] : parameters) {
			form += (form.empty() ? "" : ", ") + type;
			if (type != "...") form += ' ' + name;
		}
		return '(' + form + ')';
	}

	std::vector<ScriptClassPage> &classes;
	std::vector<EventRow> &events;
	// Null outside a class; constants found there are left out.
	ScriptClassPage *current = nullptr;
	std::string comment;
	// What has been read of a declaration that isn't complete yet.
	std::string declaration;
	bool in_comment = false;
	bool in_enum = false;
};

void CopyEntry(const std::vector<ScriptEntry> &from, std::vector<ScriptEntry> &to, const std::string &name)
{
	// A name that isn't found is passed over, because the caller looks for each member among
	// constants and methods alike.
	const auto entry = std::ranges::find(from, name, &ScriptEntry::name);
	if (entry != from.end()) to.push_back(*entry);
}

/** Makes the pages of the events, whose types are constants of the class that they all share. */
void AddEvents(std::vector<ScriptClassPage> &classes, const std::vector<EventRow> &events)
{
	// From here on there must be pages of AIGameEvent and AIEvent, as both are used without a
	// test. The first is taken out of the list: its members appear only on the pages of the events
	// that name them.
	if (events.empty()) return;
	const auto of_game = std::ranges::find(classes, "AIGameEvent", &ScriptClassPage::name);
	const ScriptClassPage described = std::move(*of_game);
	classes.erase(of_game);
	for (const EventRow &event : events) {
		ScriptClassPage page{event.name, "AIEvent", event.comment, {}, {}};
		page.methods.push_back({"Convert", event.name + " Convert(AIEvent event)",
			"The event as one of this class. It must have the type `" + event.type + "`."});
		for (const std::string &name : event.members) {
			CopyEntry(described.constants, page.constants, name);
			CopyEntry(described.methods, page.methods, name);
		}
		// Searched again for each event, since adding a page may move all others in memory. For
		// the same reason the constant is added before the page.
		const auto shared = std::ranges::find(classes, page.parent, &ScriptClassPage::name);
		shared->constants.push_back({event.type, event.type, event.comment});
		classes.push_back(std::move(page));
	}
}

} // namespace

std::vector<ScriptClassPage> ReadScriptClasses(const std::filesystem::path &folder)
{
	std::vector<ScriptClassPage> classes;
	std::vector<EventRow> events;
	// The order in which a folder lists its files is not defined. Hence events wait until all
	// classes are known, and sorting makes the result independent of that order.
	for (const auto &entry : std::filesystem::directory_iterator(folder)) {
		if (entry.path().extension() == ".cpp") continue;
		std::ifstream in(entry.path());
		Reader(classes, events).Read(in);
	}
	AddEvents(classes, events);
	std::sort(classes.begin(), classes.end(), [](const auto &a, const auto &b) { return a.name < b.name; });
	return classes;
}
