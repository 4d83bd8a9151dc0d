# Sourced by ./play and ./test: what both need before they can build.

cd "$(dirname "${BASH_SOURCE[0]}")"
export CCACHE_BASEDIR=$PWD  # so that another clone finds what this one has compiled

install() {
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f '${db:Status-Status}\n' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  echo "Installing: ${missing[*]}"
  local root=()
  [ "$(id -u)" = 0 ] || root=(sudo)
  "${root[@]}" sh -c '
    # The machine may just be updating itself. And one of its sources may have gone: the others will do.
    while lslocks -no PATH | grep -qx /var/lib/apt/lists/lock; do sleep 1; done
    apt-get update -qq
    DEBIAN_FRONTEND=noninteractive apt-get install -y -qq -o DPkg::Lock::Timeout=600 "$@" >/dev/null
  ' sh "${missing[@]}"
}

# build FOLDER "CMAKE OPTIONS" TARGET...
build() {
  local folder=$1 options=$2 home
  shift 2
  # What was copied or moved along with the project would still build the old place.
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
  [[ -f $folder/build.ninja && $home -ef . ]] || cmake --fresh -S . -B "$folder" -G Ninja $options >/dev/null
  ln -sf "$folder/compile_commands.json" .  # for editors
  if [ -t 1 ]; then
    ninja -C "$folder" "$@"  # tells on one line how far it is
  else
    local line tens=0
    NINJA_STATUS='%p ' ninja -C "$folder" "$@" | while IFS= read -r line; do
      if [[ $line =~ ^\ *([0-9]*)[0-9]%\  ]]; then
        [ "${BASH_REMATCH[1]:-0}" -le $tens ] || echo "Built $((tens = BASH_REMATCH[1]))0%"
      elif [[ ! $line =~ ^(-- |ninja: (Entering|no work)|\[0/) ]]; then
        printf '%s\n' "$line"
      fi
    done
  fi
}

# Builds the client and packs the content beside it; what else is to be built follows the options.
game() (
  mkdir -p build
  exec {lock}>build/lock  # two calls at once would write the same files
  flock -n $lock || { echo "Waiting for the other call"; flock $lock; }
  build "$@" client
  "$1/client" --pack "$1/content"
)

install $(cat packages.txt)
