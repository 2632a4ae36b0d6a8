/** catalogue: makes constants and language packs from the catalogues in assets/. */
#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/catalogue/headers.h"
#include "tools/catalogue/pack.h"

int main(int argc, char **argv)
{
	try {
		// The program's own name counts in `argc`, so two arguments follow the command here and
		// three below.
		if (argc == 4 && std::string_view(argv[1]) == "headers") {
			catalogue::WriteHeaders(argv[2], argv[3]);
			return 0;
		}
		if (argc == 5 && std::string_view(argv[1]) == "language") {
			catalogue::WriteLanguagePack(argv[2], argv[3], argv[4]);
			return 0;
		}
	} catch (const std::exception &fault) {
		// A slip in a catalogue ends here with status 1, so a build stops; a wrong call gives 2.
		fprintf(stderr, "%s\n", fault.what());
		return 1;
	}
	fputs("usage: catalogue headers ASSETS FOLDER\n"
		  "       catalogue language ASSETS LANGUAGE-FILE PACK\n",
		stderr);
	return 2;
}
