/* Runs before scripts that were written for version 0.7 of the game. They find all as they know it. */
