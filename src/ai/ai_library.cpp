/**
 * `import(library, class_name, version)`, by which a script gets a class of an installed library.
 */
#include "ai/ai_library.h"

#include "ai/ai.h"
#include "ai/ai_storage.h"
#include "ai/script_convert.h"
#include "ai/script_engine.h"

namespace {

/** Runs a library; its definitions become members of a class that nobody else sees. */
tagScrObject LoadLibrary(ScrVM *v, const AILibrary &info, const std::string &library)
{
	scr_newclass(v, false);
	if (!ScriptEngine::Of(v).LoadScript(info.main_script_path, false)) {
		throw ScriptError{
			str_fmt("there was a compile error when importing '%s' version %d", library.c_str(), info.version)};
	}
	tagScrObject members;
	scr_getstackobj(v, -1, &members);
	scr_addref(v, &members);
	scr_poptop(v);
	return members;
}

/** Pushes the class that the library is there for. */
void PushLibraryClass(ScrVM *v, const std::string &library, int32_t version)
{
	const AILibraryPtr info = AI::FindLibrary(library, version);
	std::map<std::string, tagScrObject> &loaded = AIObject::GetStorage().libraries;
	const auto known = loaded.find(info->main_script_path);
	const tagScrObject members = known != loaded.end() ? known->second : LoadLibrary(v, *info, library);
	loaded.emplace(info->main_script_path, members);

	scr_pushobject(v, members);
	scr_pushstring(v, info->instance_name.c_str());
	if (scr_get(v, -2) != SCR_OK) {
		throw ScriptError{str_fmt("unable to find class '%s' in the library '%s' version %d",
			info->instance_name.c_str(), library.c_str(), version)};
	}
}

} // namespace

int32_t ImportLibrary(ScrVM *v)
{
	try {
		const std::string class_name = ScrConvert::GetText(v, 3);
		PushLibraryClass(v, ScrConvert::GetText(v, 2), ScrConvert::GetInteger(v, 4));
		if (class_name.empty()) return 1;

		scr_pushstring(v, class_name.c_str());
		scr_push(v, -2);
		scr_newclass(v, true);
		return scr_newslot(v, 1, false) == SCR_OK ? 1 : SCR_ERROR;
	} catch (const ScriptError &error) {
		return ScrConvert::Fail(v, error);
	}
}
