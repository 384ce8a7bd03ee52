# Sourced by run and test: installs the Debian packages that are missing and builds. Usage: prepare PRESET TARGET...
cd "$(dirname "${BASH_SOURCE[0]}")/.."
mkdir -p build

clang=
grep -qs '^12' /etc/debian_version && clang=-16  # that release's own clang is too old

packages=(
    "clang$clang" "libclang-rt$clang-dev" cmake ninja-build ccache lld pkg-config
    libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libdecor-0-plugin-1-cairo libepoxy-dev libegl1 libgles2 libgl1-mesa-dri
    libfreetype-dev libharfbuzz-dev libicu-dev fonts-noto-core fonts-noto-cjk librsvg2-dev libspng-dev
    libcurl4-openssl-dev libssl-dev libboost-dev protobuf-compiler libprotobuf-dev
    libmsgpack-cxx-dev libsqlite3-dev liblz4-dev zlib1g-dev nlohmann-json3-dev libfmt-dev
    libgtest-dev libgmock-dev libbenchmark-dev python3
)

install_missing() {
    if ! command -v apt-get >/dev/null; then  # CMake will name anything that is missing
        [ -f "build/${1:-}/build.ninja" ] ||
            echo "There is no apt-get, so please install the equivalents of these Debian packages: ${packages[*]}"
        return 0
    fi
    local missing=() package
    for package in "${packages[@]}"; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || { echo "Please install these packages as root, then try again."; exit 1; }
        as_root=(sudo)
    fi
    # A freshly started Debian can be busy with its own updates for minutes.
    while [[ $("${as_root[@]}" env LC_ALL=C apt-get update -q 2>&1 >/dev/null) == *"Could not get lock"* ]]; do sleep 5; done
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends \
        -o DPkg::Lock::Timeout=600 "${missing[@]}" >build/install.log 2>&1 || { tail -n 20 build/install.log; exit 1; }
}

prepare() {
    local preset=$1; shift
    # CMake, ninja, compilers, ccache or shells misread these; some would make every start compile everything again.
    local signs="#\$&'\"\`;:,|<>[]\\"
    [[ $PWD != *["$signs"]* ]] || { echo "Please move this folder: its path must not contain any of $signs"; exit 1; }
    install_missing "$preset"
    export HOME=~  # ccache refuses to run without it
    [ -w ~ ] || export CCACHE_DIR=${CCACHE_DIR:-$PWD/build/ccache}  # the user has no home
    # All checkouts share the compiled files of players' builds. Those of the others name their sources, so debuggers and
    # messages would lead to another checkout.
    [ "$preset" != release ] || export CCACHE_BASEDIR=${CCACHE_BASEDIR:-$(dirname "$PWD")}
    export CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros  # see cmake/Precompiled.cmake
    # A copied or renamed checkout would still use the sources in the old place.
    local made="build/$preset/build.ninja" sources
    sources=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
    [ "$sources" -ef . ] || rm -f "$made"
    # An upgrade of the system can bring other libraries. As their files may be older than the build, it wouldn't notice
    # them, but their packages have other names: libicu76 replaces libicu72. Without its log, ninja builds everything.
    local used="build/$preset.libraries" libraries
    libraries=$(dpkg-query -W -f '${Package} ${Depends}\n' "${packages[@]}" 2>/dev/null |
        sed -n '/^[^ ]*-dev /{s/ ([^)]*)//g;p}' || true)
    [ "$libraries" = "$(cat "$used" 2>/dev/null || echo "$libraries")" ] || rm -f "build/$preset/.ninja_log"
    echo "$libraries" >"$used"
    # The build notices changes in the CMake files, but not in the presets or the installed packages. With its old
    # cache, CMake wouldn't notice another compiler either.
    [ "$made" -nt CMakePresets.json ] && [ "$made" -nt /var/lib/dpkg/status ] ||
        { rm -f "build/$preset/CMakeCache.txt"; cmake --preset "$preset" >"build/$preset.log"; } ||
        { cat "build/$preset.log"; exit 1; }
    echo "Building ($preset)"
    # The first build takes minutes, so it shows its progress.
    local quiet=(--quiet)
    [ -t 1 ] && quiet=()
    NINJA_STATUS="%p " cmake --build --preset "$preset" --target "$@" -- "${quiet[@]}"
}
