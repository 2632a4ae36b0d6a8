/**
 * A directory that goes with its contents at the end of a test.
 */
#pragma once

#include <stdlib.h>
#include <unistd.h>

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <span>
#include <string>

class TempDirectory {
public:
	TempDirectory()
	{
		std::string name = std::filesystem::temp_directory_path() / "quarvex-XXXXXX";
		this->path = std::string(mkdtemp(name.data())) + '/';
	}
	~TempDirectory() { std::filesystem::remove_all(this->path); }
	TempDirectory(const TempDirectory &) = delete;
	TempDirectory &operator=(const TempDirectory &) = delete;

	/** Writes a file, with the directories that it needs, and tells its path. */
	std::string Write(const std::string &name, const std::string &text) const
	{
		const std::filesystem::path file = this->path + name;
		std::filesystem::create_directories(file.parent_path());
		std::ofstream(file, std::ios::binary) << text;
		return file;
	}

	std::string Write(const std::string &name, std::span<const uint8_t> bytes) const
	{
		return this->Write(name, std::string(bytes.begin(), bytes.end()));
	}

	std::string Read(const std::string &name) const
	{
		std::ifstream file(this->path + name, std::ios::binary);
		return {std::istreambuf_iterator<char>(file), {}};
	}

	/** For a process of its own: it goes on here, and not as the administrator, who may write everything. */
	void EnterAsNobody() const
	{
		constexpr uid_t NOBODY = 65'534;
		constexpr int NOT_POSSIBLE = 127;
		std::filesystem::permissions(this->path, std::filesystem::perms(0777));
		std::filesystem::current_path(this->path); // as long as it may: folders above can be closed to others
		if (getuid() == 0 && setuid(NOBODY) != 0) _exit(NOT_POSSIBLE);
	}

	std::string path; ///< with a '/' at its end
};
