/**
 * The way into the program.
 */
int main() { return 0; }
