#!/bin/bash
# Builds the castle of the world shop, with its village and railway, and packs it for the shop. Run it in the
# game's folder after changing it. Worlds that players have bought already stay as they are.
#   tools/castle-world.sh
set -euo pipefail

package=editions/world-shop/packages
land=$(mktemp -d)
trap 'rm -r "$land"' EXIT
files=$land/PregeneratedWorld_shop/shop.castle
mkdir -p "$files"

echo 22163 > "$files/seed.txt"
echo 0 16.26 -6 0 > "$files/start.txt"
cat > "$files/animals.json" <<'END'
[{"name": "Horse", "weight": 2, "spawn_count_from": 2, "spawn_count_to": 4},
 {"name": "Dog", "weight": 1, "spawn_count_from": 1, "spawn_count_to": 2},
 {"name": "Cat", "weight": 2, "spawn_count_from": 2, "spawn_count_to": 3},
 {"name": "Sheep", "weight": 2},
 {"name": "Fish", "weight": 4, "spawn_count_from": 3, "spawn_count_to": 6}]
END
cat > "$files/gameplayObjects.txt" <<'END'
{"resources": [
  {"id": 3, "position": {"x": 3, "y": 17, "z": 66}}, {"id": 3, "position": {"x": -3, "y": 17, "z": 66}},
  {"id": 27, "position": {"x": -3, "y": 23, "z": 66}}, {"id": 28, "position": {"x": 3, "y": 23, "z": 66}},
  {"id": 5, "position": {"x": 10, "y": 17, "z": 56}}, {"id": 30, "position": {"x": -10, "y": 17, "z": 56}}]}
END

# Paves the ground from the first to the second corner: X Z X Z.
pave() {
  local x z
  for x in $(seq "$1" "$3"); do
    for z in $(seq "$2" "$4"); do printf 'put %d 16 %d 0\nput %d 15 %d 74\n' "$x" "$z" "$x" "$z"; done
  done
}
# Lays rails from the first to the second point: X Z X Z.
rails() {
  local x z
  for x in $(seq "$1" "$3"); do
    for z in $(seq "$2" "$4"); do echo "lay $x 16 $z 350"; done
  done
}

{
  cat <<'END'
size 320 180
remember hasShownMultiPageTutorial 1
remember guides.firstSteps 2
wait for screen is States.TitleState
press startButton
wait 0.2
press shop.castle
wait 0.2
press rightButton
wait for screen is States.ChangeClothesState
press applyButton
wait for screen is States.ChangePetState
press applyButton
skip
wait 1
hold F 0.1

go 0.5 40 20
wait 3
build -22 15 4 Market
build -24 15 24 Cottage
build 8 15 22 Bakery
build 22 15 24 Windmill
END
  pave -1 -3 1 45    # from the player's start to the castle's gate
  pave -6 10 -2 11   # to the market
  pave -14 24 -2 25  # to the cottage
  pave 2 22 7 23     # to the bakery
  pave 18 22 29 23   # and on to the windmill
  # The railway runs around everything, and its train waits near the player's start.
  rails -38 1 38 1
  rails -38 2 -38 40
  rails 38 2 38 40
  echo 'put 6 17 1 663'

  cat <<'END'
go 0.5 40 56
wait 3
build -24 15 34 Cottage
build -11 15 37 Garden
build 6 15 37 Garden
build -15 15 46 Castle
put 0 16 55 623
build -34 15 52 Stable
build 24 15 56 "Wizard tower"
END
  pave -14 34 -2 35   # to the cottage
  pave -28 44 -2 45   # towards the stable
  pave -28 46 -27 51
  pave 2 44 28 45     # towards the wizard's tower
  pave 28 46 28 55
  rails -38 41 -38 80
  rails 38 41 38 80
  rails -37 80 37 80

  cat <<END
go 0 16.26 -6
wait 2
world pack $package/castle-world.txt
hold V 0.1
go -12 26 10
turn 100 60
wait 3
size 1266 714
wait 0.1
world picture $package/castle.png
END
} > "$land/walk"
"${WALKTHROUGH:-build/everyday/tools/walkthrough}" --edition world-shop --content "$land" "$land/walk"
