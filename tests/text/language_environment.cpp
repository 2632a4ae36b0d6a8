/** Every test finds the game speaking English, as players do. */
#include <gtest/gtest.h>

#include "support/paths.h"
#include "text/language.h"

class LanguageEnvironment : public testing::Environment {
	void SetUp() override
	{
		const std::string folder = std::string(BUILD_DIR) + "/lang";
		_dynlang.current_file = "english.lng";
		InitializeLanguagePacks({&folder, 1});
	}
};

static testing::Environment *const _language = testing::AddGlobalTestEnvironment(new LanguageEnvironment);
