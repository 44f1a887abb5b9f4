# For ./run and ./test: installs what building needs, then builds with one line of progress.
# Sourced, from the project's folder.
set -euo pipefail

fail() {
  printf '\n%s\n' "$*" >&2
  exit 1
}

# The packages of tools/packages.txt that are missing, through apt.
install_packages() {
  local missing=() package sudo=()
  for package in $(grep -v '^#' tools/packages.txt); do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  command -v apt-get >/dev/null || fail "Please install: ${missing[*]}"
  if [ "$(id -u)" -ne 0 ]; then
    command -v sudo >/dev/null || fail "Installing packages needs root or sudo: ${missing[*]}"
    sudo=(sudo)
  fi
  local log; log=$(mktemp)
  echo "Installing ${#missing[@]} packages…"
  { "${sudo[@]}" apt-get update -q &&
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}"; } \
    >"$log" 2>&1 || { tail -20 "$log" >&2; fail "The packages could not be installed."; }
  rm -f "$log"
}

# build PRESET [target…]
build() {
  local preset=$1 log; shift
  log=$(mktemp)
  cmake --preset "$preset" >"$log" 2>&1 || { tail -30 "$log" >&2; fail "CMake could not set up the build."; }
  local start=$SECONDS last=''
  # A line that rewrites itself on a terminal; elsewhere one line at the end.
  if ! NINJA_STATUS='%f of %t  ' ninja -C "build/$preset" "$@" 2>&1 | tee "$log" | {
    while IFS= read -r line; do
      [[ $line =~ ^([0-9]+\ of\ [0-9]+) ]] || continue
      last=${BASH_REMATCH[1]}
      [ -t 1 ] && printf '\rBuilding: %s ' "$last"
    done
    [ -t 1 ] && [ -n "$last" ] && printf '\r\033[K'
    true
  }; then
    grep -vE '^([0-9]+ of [0-9]+  |: && |/usr/bin/cmake )' "$log" | cut -c1-400 | head -60 >&2
    fail "The build failed."
  fi
  rm -f "$log"
  [ $((SECONDS - start)) -lt 5 ] || echo "Built in $((SECONDS - start)) s."
}
