/**
 * Bell: the next frame is due, or somebody wants to leave. The video driver rings it, the program answers.
 */
#pragma once

#include <cstdint>

constexpr uint32_t MILLISECONDS_PER_FRAME = 30;

extern bool _exit_game;         ///< the main loop ends
extern bool _fast_forward;      ///< frames follow each other without waiting
extern bool _dedicated_forks;   ///< a server in the background, without a terminal
extern uint32_t _realtime_tick; ///< milliseconds of all frames since this map was made or loaded

/** One frame: input, the game's tick, sound. */
void GameLoop();

/** The player has closed the program's window. */
void HandleExitGameRequest();

/** Saves what the program's end takes with it, if the player has chosen that; false when it would be lost. */
bool SaveBeforeExit();

/** Whether the game stands still. */
bool IsGamePaused();

/** Whether a world is being made, which goes on between frames. */
bool IsGeneratingWorld();

/** A server without a screen has started: it loads or makes its game. False when it isn't on the network afterwards. */
bool StartDedicatedServer();

/** A line typed at a server's terminal. */
void HandleServerInput(const char *line);

/**
 * From now on signals that tell the program to end, such as that of Ctrl-C, are only noted. They come at any moment, so
 * the main loop does the rest.
 */
void CatchEndSignals();
bool IsEndSignalled();

/** The program was told to end: it does so without a question, and saves likewise. */
void HandleEndSignal();
