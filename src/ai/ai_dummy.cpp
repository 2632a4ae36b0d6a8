/**
 * The script that plays when none is installed: it tells what to do about that, and ends.
 */
#include <sstream>

#include "ai/ai_scanner.h"
#include "catalogue/texts/ai.h"
#include "text/strings_func.h"

static AIInfoPtr DescribeDummy()
{
	AIInfo info;
	info.main_script_path = "%_dummy"; // no file
	info.author = "Quarvex";
	info.name = info.instance_name = "DummyAI";
	info.short_name = "DUMM";
	info.description = "A Dummy AI that is loaded when your ai/ dir is empty";
	info.date = "2008-07-26";
	info.version = 1;
	info.api_version = "1.0";
	return std::make_shared<AIInfo>(std::move(info));
}

const AIInfoPtr &GetDummyAIInfo()
{
	// There must be just one such object, as AIInstance recognises the dummy by comparing
	// pointers.
	static const AIInfoPtr info = DescribeDummy();
	return info;
}

// Writes the source of a script that logs each line of the message and of the faults by a call of
// its own.
std::string MakeDummyAI(const std::vector<std::string> &faults)
{
	std::string script = "class DummyAI extends AIController {\n  function Start()\n  {\n";
	std::string text = GetString(TXT_AI_DUMMY_MESSAGE);
	for (const std::string &fault : faults) text += '\n' + fault;
	std::istringstream message(text);
	for (std::string line; std::getline(message, line);) {
		script += "    AILog.Error(\"";
		for (const char c : line) {
			// A fault may quote names or paths. Unescaped, a quotation mark would end the literal
			// early and the script wouldn't compile: `"a"` becomes `\"a\"`.
			if (c == '"' || c == '\\') script += '\\';
			script += c;
		}
		script += "\");\n";
	}
	return script + "  }\n}\n";
}
