# Sourced by ./play and ./test: what both need before they can build.

cd "$(dirname "${BASH_SOURCE[0]}")"
export CCACHE_BASEDIR=$PWD  # so that another clone finds what this one has compiled

install() {
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'install ok' || missing+=("$package")
  done
  [ ${#missing[@]} = 0 ] && return
  echo "Installing: ${missing[*]}"
  local root=()
  [ "$(id -u)" = 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]}" >/dev/null
}

# build FOLDER "CMAKE OPTIONS" TARGET...
build() {
  local folder=$1 options=$2
  shift 2
  [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja $options >/dev/null
  ln -sf "$folder/compile_commands.json" .  # for editors
  if [ -t 1 ]; then
    ninja -C "$folder" "$@"  # tells on one line how far it is
  else
    NINJA_STATUS='%p ' ninja -C "$folder" "$@" | awk '
      /^(-- |ninja: (Entering|no work)|\[0\/)/ { next }
      /^ *[0-9]+% / { if (int($1 / 10) > tens) print "Built " (tens = int($1 / 10)) "0%"; fflush(); next }
      { print; fflush() }'
  fi
}

# Builds the client and packs the content beside it; what else is to be built follows the options.
game() {
  build "$@" client
  "$1/client" --pack "$1/content"
}

install $(cat packages.txt)
