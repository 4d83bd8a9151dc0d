# Sourced by ./play and ./test: what both need before they can build.

cd "$(dirname "${BASH_SOURCE[0]}")"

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
  ninja -C "$folder" --quiet "$@"
}

install $(cat packages.txt)
