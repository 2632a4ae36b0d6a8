/**
 * Files of scripts.
 *
 * Text comes in any of the encodings that editors write, and goes to the engine as UTF-8. Invariant: what a script
 * requires lies in the folder or archive that the game has loaded a script from.
 */
#include <algorithm>
#include <filesystem>

#include "ai/script_engine.h"
#include "base/log.h"
#include "base/string_func.h"
#include "files/fileio.h"
#include "script/scrstack.h"
#include "script/scrstdaux.h"

namespace {

constexpr size_t MAX_FILE_SIZE = 16 << 20;

constexpr std::string_view PRECOMPILED = "\xFA\xFA";
constexpr std::string_view UTF8_MARK = "\xEF\xBB\xBF";
constexpr std::string_view UTF16_LITTLE_ENDIAN_MARK = "\xFF\xFE";
constexpr std::string_view UTF16_BIG_ENDIAN_MARK = "\xFE\xFF";

std::optional<std::string> ReadScript(const std::string &path)
{
	size_t size = 0;
	const FileHandle file = FioFOpenFile(path, "rb", AI_DIR, &size);
	if (file == nullptr || size > MAX_FILE_SIZE) return std::nullopt;
	std::string bytes(size, '\0');
	if (std::fread(bytes.data(), 1, size, file.get()) != size) return std::nullopt;
	return bytes;
}

/** Broken characters become zeros. */
std::string Utf16ToUtf8(std::string_view bytes, bool big_endian)
{
	const auto unit = [&](size_t at) -> WChar {
		if (at + 1 >= bytes.size()) return 0;
		return static_cast<uint8_t>(bytes[at + !big_endian]) << 8 | static_cast<uint8_t>(bytes[at + big_endian]);
	};
	std::string text;
	for (size_t at = 0; at < bytes.size(); at += 2) {
		WChar c = unit(at);
		if ((c & 0xFC00) == 0xD800 && (unit(at + 2) & 0xFC00) == 0xDC00) {
			at += 2;
			c = 0x10000 + ((c & 0x3FF) << 10 | (unit(at) & 0x3FF));
		}
		Utf8Append(text, (c & 0xFFFFF800) == 0xD800 ? 0 : c);
	}
	return text;
}

std::string ToUtf8(std::string bytes)
{
	if (bytes.starts_with(UTF8_MARK)) return bytes.substr(UTF8_MARK.size());
	if (bytes.starts_with(UTF16_LITTLE_ENDIAN_MARK)) return Utf16ToUtf8(std::string_view(bytes).substr(2), false);
	if (bytes.starts_with(UTF16_BIG_ENDIAN_MARK)) return Utf16ToUtf8(std::string_view(bytes).substr(2), true);
	return bytes;
}

int32_t ReadBytes(void *pointer, void *buffer, int32_t size)
{
	std::string_view &rest = *static_cast<std::string_view *>(pointer);
	const size_t count = std::min<size_t>(size, rest.size());
	std::copy_n(rest.data(), count, static_cast<char *>(buffer));
	rest.remove_prefix(count);
	return static_cast<int32_t>(count);
}

} // namespace

/** For what is wrong before the compiler sees the text. */
bool ScriptEngine::RefuseFile(const std::string &path, const char *reason)
{
	ErrorPrintFunc(this->vm, "Error %s: %s", scrstd_shortensource(path.c_str()), reason);
	scr_throwerror(this->vm, reason);
	return false;
}

bool ScriptEngine::LoadFile(const std::string &path)
{
	std::optional<std::string> bytes = ReadScript(path);
	if (!bytes) return this->RefuseFile(path, "cannot open the file");
	if (bytes->starts_with(PRECOMPILED)) {
		std::string_view rest = *bytes;
		return scr_readclosure(this->vm, ReadBytes, &rest) == SCR_OK ||
			   this->RefuseFile(path, "Couldn't read bytecode");
	}
	if (bytes->starts_with(UTF8_MARK.substr(0, 2)) && !bytes->starts_with(UTF8_MARK)) {
		return this->RefuseFile(path, bytes->size() == 2 ? "I/O error" : "Unrecognized encoding");
	}

	const std::string text = ToUtf8(std::move(*bytes));
	if (const size_t broken = text.find('\0'); broken != std::string::npos) {
		const auto line = 1 + std::count(text.begin(), text.begin() + broken, '\n');
		return this->RefuseFile(path, str_fmt("broken character in line %d", static_cast<int>(line)).c_str());
	}
	return scr_compilebuffer(this->vm, text.data(), static_cast<int32_t>(text.size()), path.c_str(), true) == SCR_OK;
}

/** The same for a file that the script requires. It may do so in a loop, and compiling costs it nothing. */
bool ScriptEngine::LoadOnce(const std::string &path)
{
	if (const auto known = this->required.find(path); known != this->required.end()) {
		scr_pushobject(this->vm, known->second);
		return true;
	}
	if (!this->LoadFile(path)) return false;
	tagScrObject function;
	scr_getstackobj(this->vm, -1, &function);
	scr_addref(this->vm, &function);
	this->required.emplace(path, function);
	return true;
}

/** `this` is the value on top of the stack. */
bool ScriptEngine::RunFile(const std::string &path, bool is_required)
{
	const int32_t top = scr_gettop(this->vm);
	bool succeeded = is_required ? this->LoadOnce(path) : this->LoadFile(path);
	if (succeeded) {
		scr_push(this->vm, -2);
		succeeded = scr_call(this->vm, 1, false, true, SCRIPT_START_BUDGET) == SCR_OK;
	}
	if (!succeeded) DEBUG(misc, 0, "[script] Failed to compile '%s'", path.c_str());
	/* A suspended machine still needs what lies there. */
	if (!this->IsSuspended()) scr_settop(this->vm, top);
	return succeeded;
}

bool ScriptEngine::LoadScript(const std::string &path, bool use_root)
{
	this->folders.push_back(DirectoryOf(path));
	return use_root ? this->RunOwnScript(path) : this->RunFile(path);
}

bool ScriptEngine::RunOwnScript(const std::string &path)
{
	scr_pushroottable(this->vm);
	const bool succeeded = this->RunFile(path);
	if (!this->IsSuspended()) scr_poptop(this->vm);
	return succeeded;
}

bool ScriptEngine::RunOwnText(const std::string &text, const char *name)
{
	if (scr_compilebuffer(this->vm, text.data(), static_cast<int32_t>(text.size()), name, true) != SCR_OK) return false;
	scr_pushroottable(this->vm);
	const bool succeeded = scr_call(this->vm, 1, false, true, -1) == SCR_OK;
	scr_poptop(this->vm);
	return succeeded;
}

/** The path of a file that `source` requires; empty when it leads out of the folder that `source` came with. */
std::string ScriptEngine::FindRequired(const std::string &source, const std::string &file) const
{
	const std::string path = std::filesystem::path(DirectoryOf(source) + file).lexically_normal();
	const bool allowed = std::any_of(this->folders.begin(), this->folders.end(), [&](const std::string &folder) {
		return source.starts_with(folder) && path.starts_with(folder) && IsBelow(path.substr(folder.size()));
	});
	return allowed ? path : "";
}

/** Runs another file of the script. */
int32_t ScriptEngine::Require(ScrVM *v)
{
	const char *file;
	if (scr_getstring(v, 2, &file) != SCR_OK) return SCR_ERROR;
	ScrStackLevel caller;
	if (scr_stackinfos(v, 1, &caller) != SCR_OK || caller.source_name == nullptr) {
		DEBUG(misc, 0, "[script] Couldn't detect the script-name of the 'require'-caller; this should never happen!");
		return SCR_ERROR;
	}
	ScriptEngine &engine = Of(v);
	const std::string path = engine.FindRequired(caller.source_name, file);
	if (path.empty()) return scr_throwerror(v, "a script can't require files outside its folder");
	scr_pushroottable(v);
	return engine.RunFile(path, true) ? 0 : SCR_ERROR;
}
