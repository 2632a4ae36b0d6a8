# What a machine needs to build, play and check the game. Sourced by `play` and `check`.
#
# Each need is looked up where the build will look for it, so that a machine that has everything, however it got
# there, is never touched. What is missing comes from the packages of Debian or Ubuntu, in one go.

missing=()

need_command() { # COMMAND PACKAGE...
	command -v "$1" > /dev/null || missing+=("${@:2}")
}

need_library() { # PKG_CONFIG_NAME PACKAGE...
	pkg-config --exists "$1" 2> /dev/null || missing+=("${@:2}")
}

need_file() { # PATH PACKAGE...
	[ -e "$1" ] || missing+=("${@:2}")
}

needs_of_build() {
	need_command c++ g++
	need_command cmake cmake
	need_command ninja ninja-build
	need_command pkg-config pkg-config
	need_library sdl libsdl1.2-dev
	need_library zlib zlib1g-dev
	need_library libpng libpng-dev
	need_library freetype2 libfreetype-dev
}

# The player and the instruments that its configuration asks for.
needs_of_music() {
	need_command timidity timidity fluid-soundfont-gm
}

# SDL 1.2 shows the game's small picture as it is, and its successor enlarges it. Where both exist, that one lies apart.
needs_of_desktop() {
	pkg-config --atleast-version 1.2.50 sdl 2> /dev/null || need_file /usr/lib/*/sdl12-compat libsdl1.2-compat
}

needs_of_tests() {
	need_library gtest_main libgtest-dev
	need_file /usr/share/fonts/truetype/dejavu/DejaVuSans.ttf fonts-dejavu-core
	if grep -qs bookworm /etc/os-release; then need_command clang-format-14 clang-format-14; fi
}

needs_of_device() {
	need_command mipsel-linux-gnu-g++ g++-mipsel-linux-gnu
	need_command qemu-mipsel-static qemu-user-static
}

install_missing() {
	[ ${#missing[@]} -eq 0 ] && return
	if ! command -v apt-get > /dev/null; then
		echo "Please install these first (names of Debian's packages): ${missing[*]}" >&2
		return 1
	fi
	local root=()
	if [ "$(id -u)" -ne 0 ]; then
		command -v sudo > /dev/null || { echo "Please install as root: ${missing[*]}" >&2; return 1; }
		root=(sudo)
	fi
	echo "Installing ${missing[*]}"
	"${root[@]}" apt-get -qq update < /dev/null || echo "Some package lists are old; going on with them." >&2
	"${root[@]}" env DEBIAN_FRONTEND=noninteractive \
		apt-get -qq -y --no-install-recommends install "${missing[@]}" < /dev/null > /dev/null || return 1
	missing=()
}
