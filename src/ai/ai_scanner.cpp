/*
 * Finds the installed scripts and libraries, and chooses among them by name, version or chance.
 * `RescanAIDir` empties the lists and goes through the folders; `ScanScript` reads each candidate,
 * or takes over the result of the last scan if its files are unchanged, and `Register` enters it
 * under a key of name and version. `FindInfo`, `SelectRandomAI`, `FindLibrary` and `HasAI` only
 * look at these lists, so they know what the last scan has found. The order of scanning matters,
 * because the first of two equal scripts wins.
 */
#include "ai/ai_scanner.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>

#include "ai/script_convert.h"
#include "base/log.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "files/file_digest.h"
#include "files/file_scanner.h"
#include "files/tar.h"
#include "network/content_type.h"
#include "network/network_func.h"

namespace {

std::string Lower(std::string text)
{
	strtolower(text);
	return text;
}

// Letter case doesn't count: "Foo" with version 3 becomes "foo.3". Whoever looks up a key must
// build it here too.
std::string KeyOf(const std::string &name, int32_t version) { return Lower(name) + '.' + std::to_string(version); }

std::string KeyOf(const AIInfo &info) { return KeyOf(info.name, info.version); }
std::string KeyOf(const AILibrary &library)
{
	return KeyOf(library.category + '.' + library.instance_name, library.version);
}

/** Whether a download is called like a later one: 1.10 comes after 1.9, and 1.9.1 too. */
bool HasLaterName(const std::string &a, const std::string &b)
{
	// The extension has to go before the comparison. Otherwise "1.9.1.tar" and "1.9.tar" would
	// differ first at "1" against "t", and 1.9.1 would come out as the earlier one.
	const auto without_extension = [](const std::string &path) {
		return path.ends_with(".tar") ? path.substr(0, path.size() - 4) : path;
	};
	return strverscmp(without_extension(a).c_str(), without_extension(b).c_str()) > 0;
}

/** A file's size and the time of its last change, as bytes that are only compared. */
std::string StateOf(const std::string &path)
{
	struct stat info;
	// A file that can't be examined has an empty state, which `FindFolderInArchive` treats like an
	// archive that it hasn't seen yet.
	if (stat(path.c_str(), &info) != 0) return "";
	const int64_t numbers[] = {info.st_size, info.st_mtim.tv_sec, info.st_mtim.tv_nsec};
	return path + std::string(reinterpret_cast<const char *>(numbers), sizeof(numbers));
}

/** A script's files; a description may be made of several. */
class ScriptFiles : public FileScanner {
public:
	explicit ScriptFiles(const std::string &folder, bool with_folders) { this->Scan(".nut", folder, with_folders); }

	bool AddFile(const std::string &filename, size_t) override
	{
		this->names.push_back(filename);
		return true;
	}

	std::vector<std::string> names;
};

/**
 * What tells a script from any other that has its name. The order of its files doesn't count.
 */
Md5Digest DigestOf(const ScriptFileInfo &info)
{
	std::vector<std::string> files;
	// Goes up from the main script until a known archive is reached: from "/a/b.tar/c/main.nut"
	// over "/a/b.tar/c" to "/a/b.tar". If it gets to the root instead, the script lies in a plain
	// folder.
	std::filesystem::path archive = info.main_script_path;
	while (archive.has_relative_path() && !_tar_list.contains(archive)) archive = archive.parent_path();
	if (archive.has_relative_path()) {
		for (const std::string &name : FioTarFileNames(archive)) {
			if (FileExtension(name) == ".nut") files.push_back(archive / name);
		}
	} else {
		files = ScriptFiles(DirectoryOf(info.main_script_path), true).names;
	}

	Md5Digest digest{};
	for (const std::string &file : files) {
		const std::optional<Md5Digest> of_file = CalcFileMD5(file, DATA_DIR);
		// Exclusive or gives the same result in whatever order the files come. A file whose digest
		// can't be had is left out.
		if (of_file) std::ranges::transform(digest, *of_file, digest.begin(), std::bit_xor());
	}
	return digest;
}

/** The letters of a short name as the number that the content service knows. */
uint32_t UniqueIdOf(const ScriptFileInfo &info)
{
	uint32_t id = 0;
	for (size_t i = 0; i < std::min<size_t>(4, info.short_name.size()); i++) {
		// The first letter goes to the lowest byte: "AB" gives 0x41 | 0x42 << 8 = 0x4241. Letters
		// from 0x80 on are negative as signed char, so they also set all the bits above their own
		// byte.
		id |= static_cast<uint32_t>(static_cast<signed char>(info.short_name[i])) << (i * 8);
	}
	return id;
}

template <class List>
bool HasScript(const List &list, const ContentInfo &content, bool md5sum)
{
	return std::ranges::any_of(list, [&](const auto &entry) {
		const ScriptFileInfo &info = *entry.second;
		// The digest comes last because it reads all of the script's files; that is done only for
		// an entry whose id fits.
		return UniqueIdOf(info) == content.unique_id && (!md5sum || DigestOf(info) == content.md5sum);
	});
}

/** Of two with the same name and version the first counts. */
template <class List, class Info>
bool Register(List &list, const Info &info, const char *kind, bool is_new)
{
	// `ScanScript` offers each result to both lists, so a null here is normal: it is a script of
	// the other kind, or one that couldn't be read.
	if (info == nullptr) return false;
	const auto [place, added] = list.try_emplace(KeyOf(*info), info);
	// The clash is reported only if the later script is new or changed, not again at each scan.
	if (!added && is_new) {
		DEBUG(ai, 0, "Registering two %s with the same name and version", kind);
		DEBUG(ai, 0, "  1: %s", place->second->main_script_path.c_str());
		DEBUG(ai, 0, "  2: %s", info->main_script_path.c_str());
		DEBUG(ai, 0, "The first is taking precedence.");
	}
	return added;
}

} // namespace

/* ---- Scanning ---- */

void AIScanner::RescanAIDir()
{
	// The last results move to `scan.before`, and `known` is filled anew. So scripts that are gone
	// from the disk drop out of it.
	Scan scan{std::exchange(this->known, {}), {}};
	this->info_list.clear();
	this->unique_info_list.clear();
	this->library_list.clear();
	this->faults.clear();
	this->ScanScriptDir(AI_DIR, scan);
	this->ScanScriptDir(AI_LIBRARY_DIR, scan);
}

void AIScanner::ScanScriptDir(Subdirectory subdir, Scan &scan)
{
	for (const std::string &folder : FioGetDirectories(subdir)) {
		std::vector<std::string> paths;
		std::error_code error;
		for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
			 entry.increment(error)) {
			const std::string name = entry->path().filename();
			if (!name.starts_with('.')) paths.push_back(folder + name);
		}
		// A directory is listed in no certain order. Sorting makes it certain which of two equal
		// scripts is registered first, and so wins.
		std::ranges::sort(paths);
		/* Of two downloads the later one has the later name: an update counts though its author kept the version. */
		if (folder == FioAppendDirectory(SP_AUTODOWNLOAD_DIR, subdir)) std::ranges::stable_sort(paths, HasLaterName);
		for (const std::string &path : paths) this->ScanScript(path, subdir, scan);
	}
}

/** The folder of a script in an archive: the first one, or else that with the shortest name. */
std::string AIScanner::FindFolderInArchive(const std::string &path, const std::string &info_file_name)
{
	/* It may have come or changed since the program's start. */
	const std::string archive = StateOf(path);
	const std::string indexed = std::exchange(this->archives[path], archive);
	// What is known of a changed archive has to be forgotten before it is added again, or files
	// that it no longer has could still be found.
	if (!indexed.empty() && indexed != archive) ForgetTar(path);
	TarScanner().AddFile(path);

	const std::string first = path + '/' + FioTarFirstDir(path).value_or("");
	if (FindTarFile(first + info_file_name, NO_DIRECTORY) != nullptr) return first;
	// Here the first folder has no description. The shortest path is the one nearest the top as a
	// rule; of two equally long the first stays. If there is none at all, the folder is the
	// archive itself, and `ScanScript` finds no description in it.
	std::optional<std::string> shortest;
	for (const std::string &name : FioTarFileNames(path)) {
		if (FileNameOf(name) == info_file_name && (!shortest || name.size() < shortest->size())) shortest = name;
	}
	return path + '/' + DirectoryOf(shortest.value_or(""));
}

void AIScanner::ScanScript(const std::string &path, Subdirectory subdir, Scan &scan)
{
	std::error_code error;
	const bool is_archive =
		StrEqualsIgnoreCase(FileExtension(path), ".tar") && std::filesystem::is_regular_file(path, error);
	const std::string info_file_name = subdir == AI_DIR ? "info.nut" : "library.nut";
	const std::string folder = is_archive ? this->FindFolderInArchive(path, info_file_name) : path + '/';
	const std::string info_script = folder + info_file_name;
	const std::string main_script_path = folder + "main.nut";
	// The state tells whether a script must be read again. It is made of the description's name
	// and the path, size and time of the archive, or of each script file that the scan of the
	// folder finds.
	std::string state = info_file_name;
	if (is_archive) {
		state += StateOf(path);
	} else {
		for (const std::string &file : ScriptFiles(folder, false).names) state += StateOf(file);
	}
	const auto old = scan.before.find(main_script_path);
	const bool is_new = old == scan.before.end() || old->second.state != state;
	const auto exists = [is_archive](const std::string &file) {
		return is_archive ? FioCheckFileExists(file, NO_DIRECTORY) : FileExists(file);
	};
	// Nothing is remembered for such a folder, so it is looked at again at the next scan.
	if (is_new && !exists(info_script)) return; // it isn't meant to be a script
	const auto read = [&] {
		// This fault is remembered like any other result. Adding the file changes the state, and
		// then the script is read.
		if (!exists(main_script_path)) return InstalledScript{.fault = "main.nut is missing"};
		return scan.reader.Read(info_script, main_script_path);
	};
	const InstalledScript script = is_new ? read() : old->second.script;
	// Failures are stored too. Otherwise a broken script would be new at each scan, and be read
	// and reported again.
	this->known[main_script_path] = {state, script};

	Register(this->library_list, script.library, "libraries", is_new);
	if (Register(this->info_list, script.ai, "AIs", is_new)) {
		AIInfoPtr &newest = this->unique_info_list[Lower(script.ai->name)];
		// Only a registered script can become the newest of its name, so the loser of two equal
		// ones never gets in here.
		if (newest == nullptr || newest->version < script.ai->version) newest = script.ai;
	}

	const bool is_registered = script.ai != nullptr || script.library != nullptr;
	const std::string fault =
		is_registered || !script.fault.empty() ? script.fault : "info.nut doesn't call RegisterAI";
	// Faults of libraries go no further than this; the list is about computer players.
	if (subdir != AI_DIR || fault.empty()) return;
	this->faults.push_back(std::string(FileNameOf(path)) + ": " + fault);
	// The list holds the faults of unchanged scripts as well, since each scan builds it from
	// nothing, but the log gets each one only when it is new.
	if (is_new) DEBUG(ai, 0, "%s", this->faults.back().c_str());
}

/* ---- Choosing ---- */

AIInfoPtr AIScanner::FindInfo(const std::string &name, int32_t version, bool force_exact_match) const
{
	std::string wanted = Lower(name);
	if (version == -1) {
		// The whole name is tried before a version is split off, so a script whose own name has a
		// dot in it is found as well.
		const auto newest = this->unique_info_list.find(wanted);
		if (newest != this->unique_info_list.end()) return newest->second;
		const size_t dot = wanted.rfind('.');
		if (dot == std::string::npos) return nullptr;
		// The name may carry its version: "foo.12" becomes "foo" and 12. Text after the dot that
		// isn't a number counts as version 0.
		version = std::atoi(wanted.c_str() + dot + 1);
		wanted.resize(dot);
	}
	// Without an exact match the search goes on below, so the caller may get another version even
	// if it asked for this one.
	if (force_exact_match) {
		const auto exact = this->info_list.find(KeyOf(wanted, version));
		if (exact != this->info_list.end()) return exact->second;
	}

	AIInfoPtr best;
	for (const auto &[key, info] : this->info_list) {
		// A version fits if it can load what the wanted one has saved. With 12 wanted, and 13 and
		// 15 both able to load from 12, the result is 15.
		if (!StrEqualsIgnoreCase(info->name, wanted) || !info->CanLoadFromVersion(version)) continue;
		if (best == nullptr || best->version < info->version) best = info;
	}
	return best;
}

AIInfoPtr AIScanner::SelectRandomAI() const
{
	std::vector<AIInfoPtr> candidates;
	for (const auto &[name, info] : this->unique_info_list) {
		if (info->use_as_random_ai) candidates.push_back(info);
	}
	// Callers get a script in any case: the dummy stands in when no installed one lets itself be
	// chosen by chance.
	if (candidates.empty()) {
		DEBUG(ai, 0, "No suitable AI found, loading 'dummy' AI.");
		return GetDummyAIInfo();
	}
	/* The other players of a network game don't know what is installed here. */
	Randomizer &random = _networking ? _interactive_random : _random;
	// `Next` must not be asked for one of zero, which the check for an empty list above rules out.
	return candidates[random.Next(static_cast<uint32_t>(candidates.size()))];
}

AILibraryPtr AIScanner::FindLibrary(const std::string &library, int32_t version) const
{
	// Unlike `FindInfo` this takes no other version in place of the wanted one. The search below
	// only serves the error text, and the function never returns null.
	const auto exact = this->library_list.find(KeyOf(library, version));
	if (exact != this->library_list.end()) return exact->second;

	const std::string wanted = Lower(library);
	AILibraryPtr newest;
	for (const auto &[key, other] : this->library_list) {
		if (Lower(other->category + '.' + other->instance_name) != wanted) continue;
		if (newest == nullptr || newest->version < other->version) newest = other;
	}
	if (newest == nullptr) throw ScriptError{"couldn't find library '" + library + "'"};
	throw ScriptError{str_fmt("couldn't find library '%s' version %d. The latest version available is %d",
		library.c_str(), version, newest->version)};
}

/* ---- Telling ---- */

std::string AIScanner::GetAIConsoleList() const
{
	std::string text = "List of AIs:\n";
	for (const auto &[key, info] : this->info_list) {
		text += str_fmt("%10s (v%d): %s\n", info->name.c_str(), info->version, info->description.c_str());
	}
	return text + '\n';
}

bool AIScanner::HasAI(const ContentInfo &content, bool md5sum) const
{
	// Content of any other type is looked for among the libraries.
	return content.type == CONTENT_AI ? HasScript(this->info_list, content, md5sum)
									  : HasScript(this->library_list, content, md5sum);
}
