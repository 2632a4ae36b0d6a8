/** A game with add-ons that tests write as text. */
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "files/fileio.h"
#include "gfx/set_layout.h"
#include "newgrf/grf_config.h"
#include "newgrf/loader.h"
#include "support/add_on.h"
#include "support/temp_directory.h"

class AddOnGame {
public:
	AddOnGame() { _searchpaths[SP_BINARY_DIR] = this->dir.path; }
	/** The files go with the test, so the game forgets them. */
	~AddOnGame() { _grfconfig.clear(); }

	/** Puts an add-on behind those that the game uses. */
	GRFConfig &Use(const AddOn &file) const
	{
		const std::string name = std::to_string(_grfconfig.size()) + ".grf";
		this->dir.Write("data/" + name, file.bytes);
		GRFConfig &config = *_grfconfig.emplace_back(std::make_unique<GRFConfig>(name));
		FillGRFDetails(&config, false);
		return config;
	}
	GRFConfig &Use(std::string_view text) const { return this->Use(MakeAddOn(text)); }

	/** Loads them all, as when a game begins. */
	static void Load()
	{
		constexpr int FIRST_SLOT = 4; // behind the base graphics
		LoadNewGRF(ADD_ON_START, FIRST_SLOT);
	}

	const TempDirectory dir;
};
