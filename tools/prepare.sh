# shellcheck shell=bash
# For ./play, ./test and the others: installs what is missing and builds, quietly unless something fails.

here=$PWD
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
script=$(readlink -f "$0")
cd "$root" || exit 1

# tell_usage: what the script's head says, and its `more_usage` where it has one.
tell_usage() {
  awk 'NR > 1 && !/^#/ { exit } NR > 1 { sub(/^# ?/, ""); print }' "$script"
  if declare -F more_usage >/dev/null; then more_usage; fi
}
if [[ " $* " =~ " "(-h|--help)" " ]]; then
  tell_usage
  exit
fi

export LC_ALL=C.UTF-8
# What people have besides, such as conda or an SDK, brings programs and libraries of its own; Debian's are meant.
export PATH=/usr/sbin:/usr/bin:/sbin:/bin:$PATH
unset LD_LIBRARY_PATH PKG_CONFIG_PATH CMAKE_TOOLCHAIN_FILE
# A proxy is for other machines; the practice server and the tests' are on this one.
export no_proxy=127.0.0.1,localhost,${no_proxy:-${NO_PROXY:-}}
# A service has no HOME, and a container's plain user may not write to his: then build/ has what ccache, npm and the
# kitchen keep there.
export HOME=${HOME-~}
[ -w "$HOME" ] || export XDG_CACHE_HOME=${XDG_CACHE_HOME:-$root/build/cache} npm_config_cache=$root/build/cache/npm
# ninja passes it on to compilers; jobs wait for each other instead of filling the memory.
jobs=$(awk -v cores="$(nproc)" '/MemAvailable/ { n = int($2 / 1500000); print n < 1 ? 1 : n < cores ? n : cores }' /proc/meminfo)
jobs=${JOBS:-$jobs}
# All commands share one build. BUILD=dev ./look ... takes the one that is quicker to make instead.
kind=${BUILD:-game}
built=build/$kind

fail() {
  printf '%s\n' "$@" >&2
  exit 1
}

# It is heard when the running step has ended.
trap 'fail "Stopped."' INT

# progress WHAT: reads what a long step prints and tells how far it is, by the counts of ninja and the kitchen
# ("[12/80]"), ctest ("12/80 Test") and apt ("pmstatus:"). A terminal gets one line that moves every second, a log a
# line every eight.
progress() {
  local line what=$1 percent='' now began=$SECONDS told=$((SECONDS + 1)) pause=8 from='' to='\n'
  [ -t 1 ] && pause=1 from='\r\e[K' to=''
  # Whoever still writes would be ended with it.
  trap 'cat >/dev/null' EXIT
  # Packages are not left half installed.
  trap 'what="$1, then stopping"' INT
  while IFS= read -r -t 1 line || (($? > 128)); do
    if [[ $line =~ ^\[?\ *([0-9]+)/([1-9][0-9]*)(\]|\ Test) ]]; then
      # A line that comes in two pieces may begin with a 0.
      percent="$((100 * 10#${BASH_REMATCH[1]} / BASH_REMATCH[2])) %, "
    elif [[ $line =~ ^(dl|pm)status:.*:([0-9]+)\.[0-9]+: ]]; then
      percent="${BASH_REMATCH[2]} %, "
      [ "${BASH_REMATCH[1]}" = pm ] || percent="fetching, $percent"
    elif [[ $line == "Waiting for cache lock"* ]]; then
      percent="another installation has to end first, "
    fi
    now="$what: $percent$((SECONDS - began)) s"
    # What is over at once is not worth a word.
    ((SECONDS >= told + pause)) || continue
    told=$SECONDS
    printf "$from%s$to" "$now"
  done
  ((told == began + 1)) || printf "$from%s\n" "$now"
}

# quietly WHAT COMMAND...: shows how far the command is, and its output only when it fails, from the first error on.
quietly() {
  local what=$1 log kept mistake='FAILED:|[Ee]rror: |CMake Error|kitchen: |Traceback|unmet dependencies|be REMOVED:|^E: '
  shift
  # A file without a name leaves nothing behind, however this ends.
  { log=$(mktemp) && exec {kept}<>"$log" && rm "$log" && echo >&"$kept"; } 2>/dev/null ||
    fail "Cannot write to ${TMPDIR:-/tmp}; it may be full."
  log=/dev/fd/$kept
  { trap exit INT; "$@" 2>&1 </dev/null && echo '[1/1]'; } | tee -i "$log" | progress "$what"
  if [ "${PIPESTATUS[0]}" = 0 ]; then
    exec {kept}>&-
    return
  fi
  if grep -qE "$mistake" "$log"; then
    sed -nE "/$mistake/,\$ p" "$log" | head -n 60 >&2
  else
    tail -n 30 "$log" >&2
  fi
  fail "" "$what did not work; the first error stands above."
}

# missing_packages LIST...: of several that a line names, any will do; the first is named when there is none.
missing_packages() {
  # The compiler's number stands in tools/packages.txt alone; elsewhere it is N. Any npm will do, and Debian's is large.
  dpkg-query -W -f='${db:Status-Status} ${Package}\n' |
    awk -v number="$(sed -n 's/^clang-//p' tools/packages.txt)" -v npm="$(command -v npm)" '
      BEGIN { if (npm) is_there["npm"] = 1 }
      FILENAME == "-" { if ($1 == "installed") is_there[$2] = 1; next }
      /^ *(#|$)/ { next }
      { sub(/-N/, "-" number); for (i = 1; i <= NF; i += 2) if ($i in is_there) next; print $1 }' - "$@"
}

# Another program may be reading them, as desktops do when they have started; apt only waits for those that install.
read_package_lists() {
  while grep -q ":$(stat -c %i /var/lib/apt/lists/lock) 0 EOF" /proc/locks; do
    echo "Waiting for cache lock"
    sleep 1
  done
  "$@" -o Acquire::Retries=0 update --error-on=any | tee "$answers"
}

# install_packages [LIST]: what the game needs, and what stands in the list besides.
install_packages() {
  local lists=(tools/packages.txt "$@") owner theirs
  mkdir -p build || exit
  read -r owner theirs < <(find build ! -user "$(id -u)" ! -writable -printf '%u %p\n' -quit)
  [ -z "$theirs" ] || fail "$theirs belongs to $owner, perhaps since a \"sudo ./play\". As root, run:" \
    "  chown -R $(id -u) ${root@Q}/build"
  command -v apt-get >/dev/null ||
    fail "This needs Debian's packages, and there is no apt-get here. The names are in ${lists[*]}."
  local missing as_root=()
  mapfile -t missing < <(missing_packages "${lists[@]}")
  [ ${#missing[@]} = 0 ] && return
  local by_hand="  apt-get update; apt-get install --no-install-recommends ${missing[*]}"
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "Some packages are missing, and installing them needs root. As root, run:" "$by_hand"
    echo "Some packages are missing; root is needed to install them: ${missing[*]}"
    # -v would want a password unless every rule does without.
    sudo true || fail "Without root, ask somebody to run:" "$by_hand"
    as_root=(sudo ${http_proxy:+--preserve-env=http_proxy,https_proxy,no_proxy})
  fi
  # A library from the backports, such as a graphics driver's, needs its development files from there too.
  {
    cat /etc/apt/preferences 2>/dev/null
    dpkg-query -W -f='${db:Status-Status} ${source:Version} src:${source:Package}\n' | awk '
      /^installed .*~bpo/ && !seen[$3]++ { names = names " " $3 }
      END { if (names) print "\n\nPackage:" names "\nPin: release n=*-backports\nPin-Priority: 990" }'
  } >build/preferences
  # Nothing of the player's is removed, and no file that he has changed is replaced. It speaks English, for it is read.
  # Where a source is silent, it would pause before each new try for each package.
  local apt=("${as_root[@]}" env DEBIAN_FRONTEND=noninteractive LANGUAGE= apt-get -q -y -o APT::Get::Remove=0
    -o Dpkg::Options::=--force-confold -o Dir::Etc::preferences="$root/build/preferences"
    -o APT::Install-Recommends=0 -o APT::Status-Fd=1 -o Dpkg::Lock::Timeout=300 -o Acquire::Retries::Delay=false)
  local answers
  answers=$(mktemp)
  # Other programs' sources and packages may be out of order. What counts is whether ours are there in the end.
  (trap exit INT; quietly "Reading Debian's package lists" read_package_lists "${apt[@]}") || {
    if grep -qE '^(Hit|Get):' "$answers"; then
      echo "It goes on with those that could be read."
    else
      echo "No package source has answered. It goes on with what was fetched before."
      # apt would wait for each package anew.
      apt+=(--no-download)
      by_hand+=$'\nonce a package source answers.'
    fi
  }
  rm "$answers"
  (trap exit INT; quietly "Installing packages" "${apt[@]}" install "${missing[@]}") || {
    [ -z "$(missing_packages "${lists[@]}")" ] || fail "Some packages are still missing. As root, run:" "$by_hand"
    echo "All that is needed here is there, though."
  }
}

# build KIND [TARGET...]: into build/KIND, and pictures and sounds for all. "game" is what players get, "dev" is built
# fastest, "asan" has the sanitizers, "fuzz" the fuzzers, "files" compiles each file by itself and takes no warning.
build() {
  local folder=build/$1 options=(-DCMAKE_BUILD_TYPE=RelWithDebInfo) home turn
  case $1 in
    dev) options=(-DCMAKE_BUILD_TYPE=Debug) ;;
    asan) options+=(-DSANITIZE=ON) ;;
    fuzz) options+=(-DFUZZ=ON) ;;
    files) options=(-DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG=-Werror -DWHOLE_ROOMS=OFF) ;;
  esac
  shift
  [[ $root != *\[* ]] || fail "There is a [ in the path of this folder, and cmake finds no sources there. Rename it."
  [[ $root != *[\'\&]* ]] ||
    echo "There is a ' or & in the path of this folder, so ninja may build everything anew each time. A plain name spares that."
  exec {turn}>"$folder.lock"
  flock -n "$turn" || { echo "Somebody else is building $folder; this waits for him."; flock "$turn"; }
  quietly "Making pictures and sounds" env JOBS="$jobs" python3 tools/kitchen
  # A build is full of paths and useless in a folder that was moved or copied since.
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)
  [ "${home:-.}" -ef . ] || rm -rf "$folder"
  # It also stays with the compiler that it was made for, and tools/packages.txt may name another since. One that could
  # not be set up stays with what was in the way. The next Debian has other libraries, in other places.
  [[ "$folder/CMakeCache.txt" -nt tools/packages.txt &&
    "$folder/build.ninja" -nt /var/lib/dpkg/info/base-files.list ]] || rm -rf "$folder"
  # Whoever has installed the tests' packages since gets the tests.
  if [ ! -f "$folder/build.ninja" ] || [ /var/lib/dpkg/status -nt "$folder/build.ninja" ]; then
    quietly "Setting up the build" cmake -S . -B "$folder" -G Ninja "${options[@]}"
  fi
  quietly "Building $folder" cmake --build "$folder" -j "$jobs" ${1:+--target "$@"}
  exec {turn}>&-
}
