/**
 * The numbers of the widgets in the windows that make new worlds, and the forms of those with many.
 */
#pragma once

struct WindowDesc;

/** World generation, and the same on a heightmap. */
enum GenerateLandscapeWidgets {
	GLW_TEMPERATE,
	GLW_ARCTIC,
	GLW_TROPICAL,
	GLW_TOYLAND,
	GLW_MAPSIZE_X,
	GLW_MAPSIZE_Y,
	GLW_TOWNS,
	GLW_INDUSTRIES,
	GLW_SEED,
	GLW_RANDOM_SEED,
	GLW_GENERATE,
	GLW_YEAR_DOWN,
	GLW_YEAR,
	GLW_YEAR_UP,
	GLW_SNOW_DOWN,
	GLW_SNOW,
	GLW_SNOW_UP,
	GLW_TREES,
	GLW_LAND_GENERATOR,
	GLW_HEIGHTMAP_TITLE,
	GLW_HEIGHTMAP_TITLE_END, ///< so far to the right the title may reach
	GLW_HEIGHTMAP_SIZE,
	GLW_HEIGHTMAP_ROTATION,
	GLW_TERRAIN,
	GLW_SEA,
	GLW_SMOOTHNESS,
	GLW_VARIETY,
	GLW_BORDERS,
	GLW_BORDER_NW,
	GLW_BORDER_NE,
	GLW_BORDER_SE,
	GLW_BORDER_SW,
};

extern const WindowDesc _generate_landscape_desc;
extern const WindowDesc _heightmap_load_desc;

/** A new scenario. */
enum CreateScenarioWidgets {
	CSW_TEMPERATE,
	CSW_ARCTIC,
	CSW_TROPICAL,
	CSW_TOYLAND,
	CSW_FLAT,
	CSW_RANDOM,
	CSW_MAPSIZE_X,
	CSW_MAPSIZE_Y,
	CSW_YEAR_DOWN,
	CSW_YEAR,
	CSW_YEAR_UP,
	CSW_HEIGHT_DOWN,
	CSW_HEIGHT,
	CSW_HEIGHT_UP,
};

/** What tells how far a world is. */
enum GenerationProgressWidgets {
	GPW_BAR,
	GPW_STEP,
	GPW_ABORT,
};
