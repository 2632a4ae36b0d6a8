/**
 * The program from its start to its end.
 */
#pragma once

/** Does what the command line says; returns the exit status. */
int kzo_main(int argc, char **argv);
