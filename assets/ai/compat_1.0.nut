/* Runs before scripts that were written for version 1.0 of the game. They find all as they know it. */
