#!/usr/bin/env bash
# Builds everything in content/ that programs make out of sources. The table "What is generated" in
# docs/adding-a-feature.md says which program makes what. In the game's folder:
#
#   tools/build-content.sh [TOOLS]     TOOLS is where the programs are, else build/everyday/tools
set -euo pipefail
tools=${1:-build/everyday/tools}

"$tools/build-sounds/build-sounds" &  # takes as long as all other builders together
sounds=$!
for builder in build-{tiles,coats,skins,effects,gifts,resources,blueprints,clues} icons/build-ui; do
  "$tools/$builder"
done
# These render icons of the content that the builders above have written.
for kind in blueprint fish kitchen mob vehicle weapon; do "$tools/build-$kind-icons"; done
"$tools/build-icons"
wait $sounds
