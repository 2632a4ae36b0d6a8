/** catalogue: makes constants from the catalogues in assets/. */
#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/catalogue/headers.h"

int main(int argc, char **argv)
{
	try {
		if (argc == 4 && std::string_view(argv[1]) == "headers") {
			catalogue::WriteHeaders(argv[2], argv[3]);
			return 0;
		}
	} catch (const std::exception &fault) {
		fprintf(stderr, "%s\n", fault.what());
		return 1;
	}
	fputs("usage: catalogue headers ASSETS FOLDER\n", stderr);
	return 2;
}
