/** Small languages for tests, made as the build makes the real ones. */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "support/paths.h"
#include "text/language.h"
#include "tools/catalogue/pack.h"

/** A folder for language packs that goes with its test; English is spoken again then. */
class LanguageFolder {
public:
	LanguageFolder() : english_folder(std::string(BUILD_DIR) + "/lang"), folder(testing::TempDir() + "languages/")
	{
		std::filesystem::remove_all(this->folder);
		std::filesystem::create_directories(this->folder);
	}
	~LanguageFolder()
	{
		std::filesystem::remove_all(this->folder);
		_dynlang.current_file = "english.lng";
		InitializeLanguagePacks({&this->english_folder, 1});
	}

	void Write(const std::string &name, const std::string &bytes) const
	{
		std::ofstream(this->folder + name, std::ios::binary) << bytes;
	}

	/** Packs a language whose file has these lines; English lends the texts that it lacks. */
	std::string Pack(const std::string &lines) const
	{
		this->Write("test.txt", lines);
		return catalogue::MakeLanguagePack(
			this->texts, this->english, catalogue::LanguageFile(this->folder + "test.txt"));
	}

	/** Speaks a language with these lines. */
	void Speak(const std::string &lines) const
	{
		this->Write("test.lng", this->Pack("language : Test\nnative name : Test\nlocale : xx_XX\n" + lines));
		_dynlang.current_file = "test.lng";
		InitializeLanguagePacks({&this->folder, 1});
	}

	const std::string english_folder;
	const std::string folder;
	const catalogue::TextCatalogue texts{std::string(SOURCE_DIR) + "/assets/texts.txt"};
	const catalogue::LanguageFile english = catalogue::ReadEnglish(std::string(SOURCE_DIR) + "/assets");
};
