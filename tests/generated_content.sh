#!/usr/bin/env bash
# Fails if a file in content/ isn't what its builder makes of its source now.
#
#   tests/generated_content.sh TOOLS
set -euo pipefail
tools=$(realpath "$1")
cd "$(dirname "$0")/.."
fresh=$(mktemp -d)
trap 'rm -rf "$fresh"' EXIT
cp -r --parents content tools tests/chatbot/typed "$fresh"
(cd "$fresh" && tools/build-content.sh "$tools") >"$fresh/log" 2>&1 || {
  cat "$fresh/log"
  exit 1
}
# Other versions of the software renderer draw a few pixels of the icons differently.
renderer=$(dpkg-query -W -f='${Version}' libgl1-mesa-dri 2>/dev/null || true)
ignored=()
[[ $renderer == 22.3.* ]] || ignored=(--exclude=icons.png)
diff -rq "${ignored[@]}" content "$fresh/content" || {
  echo "Run tools/build-content.sh, look at what has changed, and commit it."
  exit 1
}
