# build.sh: what ./play, ./test and ./bench share. Installs what is missing and builds the given program.
cd -P "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

packages="g++ cmake ninja-build ccache mold libsqlite3-dev libzstd-dev libssl-dev libpng-dev libcurl4-openssl-dev libedit-dev"

# The packages that this machine lacks.
missing_packages() {
  local package
  for package in $packages; do
    dpkg-query -W -f '${db:Status-Status}\n' "$package" 2>/dev/null | grep -qx installed || printf '%s ' "$package"
  done
}

install_missing() {
  command -v dpkg-query >/dev/null || { echo "This isn't a Debian machine. Install what these packages hold, then build with cmake: $packages" >&2; exit 1; }
  local missing sudo=""
  missing=$(missing_packages)
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "Missing: $missing- ask an administrator for: apt-get install $missing" >&2; exit 1; }
    sudo="sudo"
  fi
  echo "Installing $missing" >&2
  { $sudo apt-get update -qq && $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing; } >&2 ||
    { echo "These packages could not be installed: $missing" >&2; exit 1; }
}

show_trouble() { grep -vE '^\[[0-9]+/[0-9]+\] (Building|Linking)' "$1/output" >&2; }

# announce PROGRAM: what the first build says, since it takes a while.
announce() {
  local processor_minutes=6
  [ "$1" = tests ] && processor_minutes=12
  local minutes=$((processor_minutes / $(nproc) + 1))
  echo "Building the games for the first time. That takes about $minutes minute(s) on this machine; later starts are quick." >&2
}

# build FOLDER PROGRAM [CMAKE OPTION ...]: quiet while all goes well. With WARNINGS=errors a warning ends it.
build() {
  local folder=$1 program=$2 stamp turn
  shift 2
  [ -x "$folder/$program" ] && [ ! -w "$folder" ] && return  # another user has built it, and it can be played
  mkdir -p "$folder"
  exec {turn}> "$folder/turn"  # two builds at once would write over each other's files
  flock -w 3 "$turn" || { echo "Another start is building here; this one waits for it." >&2; flock "$turn"; }
  # What was built elsewhere, before the project was moved or copied, belongs to that place.
  [ ! -e "$folder/CMakeCache.txt" ] || grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" ||
    find "$folder" -mindepth 1 ! -name turn -delete
  stamp="$folder/configured"
  if [ "$(cat "$stamp" 2>/dev/null)" != "$packages $*" ]; then
    install_missing
    cmake -S . -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER_LAUNCHER=ccache -DCMAKE_EXE_LINKER_FLAGS=-fuse-ld=mold "$@" > "$folder.log" 2>&1 ||
      { cat "$folder.log" >&2; rm -f "$folder.log"; exit 1; }
    rm -f "$folder.log"
    printf '%s\n' "$packages $*" > "$stamp"
  fi
  [ -e "$folder/.ninja_log" ] || announce "$program"
  # A precompiled header that is still there while its successor is made would be read: each folder then gets one of its
  # own, and nothing that includes it comes from the cache.
  (cd "$folder" && ninja -n "$program" 2>/dev/null | sed -n 's|.* \(CMakeFiles/[^ ]*\.gch\)$|\1|p' | xargs -r rm -f) ||
    true  # the build itself says what is wrong
  export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
  if [ -t 2 ]; then
    ninja -C "$folder" "$program" >&2 || exit 1
  else
    ninja -C "$folder" "$program" > "$folder/output" 2>&1 || { show_trouble "$folder"; exit 1; }
    if [ "$WARNINGS" = errors ] && grep 'warning:' "$folder/output" | grep -qv '^/usr/include/c++/'; then  # g++ 12 is wrong about its own strings
      show_trouble "$folder"
      exit 1
    fi
  fi
  exec {turn}>&-
}
