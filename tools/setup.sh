# Sourced by ./run and ./test: installs the packages that this machine lacks, then builds one preset.

packages=(clang-16 libclang-rt-16-dev cmake ninja-build pkg-config ccache mold
  libluajit-5.1-dev libbullet-dev nlohmann-json3-dev libpugixml-dev libcurl4-openssl-dev libcpp-httplib-dev
  libssl-dev libzip-dev libgtest-dev libbenchmark-dev)

install_packages() {
  local missing=()
  for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing ${missing[*]}"
  local sudo=
  [ "$(id -u)" -eq 0 ] || sudo=sudo
  $sudo apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get install -y -qq "${missing[@]}" >/dev/null
}

build() { # preset, targets
  local preset=$1
  shift
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >/dev/null
  cmake --build --preset "$preset" ${@:+--target "$@"}
}
