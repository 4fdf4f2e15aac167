# Installs what is missing of the packages the game is built with. ./play and ./test source this
# file; a caller that needs more packages lists them in `packages` first.
packages+=(
  g++ cmake ninja-build ccache mold pkg-config
  libsdl2-dev libegl-dev libgles-dev libgl1-mesa-dri libegl-mesa0
  libbullet-dev libopenal-dev libvorbis-dev libfreetype-dev libharfbuzz-dev
  libunibreak-dev fonts-quicksand fonts-noto-cjk fonts-dejavu-core
  librecast-dev libsqlite3-dev zlib1g-dev libmd-dev libpugixml-dev rapidjson-dev libstb-dev libglm-dev
  libgtest-dev libbenchmark-dev
)

if ! command -v dpkg-query >/dev/null || ! command -v apt-get >/dev/null; then
  # Other systems than Debian: the packages have to be installed by hand.
  if ! command -v cmake >/dev/null || ! command -v ninja >/dev/null || ! pkg-config --exists sdl2 bullet; then
    echo "This system is not Debian. Install what these Debian packages hold, then start again:"
    printf '  %s\n' "${packages[@]}"
    exit 1
  fi
else
  missing=()
  for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing: ${missing[*]}"
    root=()
    if [ "$(id -u)" != 0 ]; then
      command -v sudo >/dev/null || {
        echo "This needs root. Run: apt-get install ${missing[*]}"
        exit 1
      }
      root=(sudo)
    fi
    # A newly installed system may be updating itself. Wait until the other program releases the lock.
    apt() {
      local output tries=60
      until output=$("${root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive \
        apt-get -qq -o DPkg::Lock::Timeout=600 "$@" 2>&1); do
        if [[ $output != *"Could not get lock"* ]] || ((--tries == 0)); then
          echo "$output" >&2
          return 1
        fi
        echo "Another program installs packages just now. Waiting for it."
        sleep 10
      done
    }
    apt update || true  # the old package lists may be enough
    apt install -y --no-install-recommends "${missing[@]}" || {
      echo "The packages could not be installed, for the reason above. Nothing was built."
      exit 1
    }
  fi
fi
