/** Starting SDL once for all that use it, and ending it with the last of them. */
#include "video/sdl.h"

#include <cstdlib>
#include <string>

#include <SDL.h>

static unsigned _sdl_usage; ///< calls of SdlOpen without their SdlClose

const char *SdlReason()
{
	static std::string reason;
	reason = SDL_GetError();
	return reason.c_str();
}

const char *SdlOpen(uint32_t flags)
{
	int result = 0;
	if (_sdl_usage++ == 0) {
		result = SDL_Init(flags | SDL_INIT_NOPARACHUTE);
		std::atexit(SDL_Quit); // gives the screen back when the program gives up while it starts
	} else if (flags != 0) {
		result = SDL_InitSubSystem(flags);
	}
	return result == -1 ? SdlReason() : nullptr;
}

void SdlClose(uint32_t flags)
{
	if (flags != 0) SDL_QuitSubSystem(flags);
	if (--_sdl_usage == 0) SDL_Quit();
}
