#!/bin/bash
# Records the short films that illustrate the game's hints. Run it in the game's folder, for all films or
# for the named ones:
#   tools/hint-films.sh [NAME...]
# A film is a sheet of 16 pictures, an eighth of a second apart: content/guides/hints/NAME.jpg.

frames=$(mktemp -d)
trap 'rm -r "$frames"' EXIT

begin='size 768 432
remember hasShownMultiPageTutorial 1
remember guides.firstSteps 2
wait for screen is States.TitleState
press startButton
wait for screen is States.ChangeClothesState
press applyButton
wait for screen is States.ChangePetState
press applyButton
skip
wait 1
hold W 0.1
wait 2.2
hold J 0.1
wait 1'

# Records one film. The arguments are its name, the commands before the first picture, the commands before
# each picture, additional commands as "PICTURE-NUMBER:COMMAND; ...", and the edition.
film() {
  local name=$1 before=$2 step=$3 cues=$4 edition=$5 i
  [ -n "$wanted" ] && [[ " $wanted " != *" $name "* ]] && return
  {
    echo "$begin"
    echo "$before"
    for i in $(seq -w 1 16); do
      tr ';' '\n' <<< "$cues" | sed -n "s/^ *$((10#$i))://p"
      echo "$step"
      echo "picture $frames/$name-$i.png"
    done
  } | ${WALKTHROUGH:-build/everyday/tools/walkthrough} ${edition:+--edition "$edition"} > "$frames/log" 2>&1 ||
    { tail "$frames/log"; return 1; }
  montage "$frames/$name"-*.png -resize 384x216 -tile 4x4 -geometry +0+0 -quality 72 \
    "content/guides/hints/$name.jpg"
}

wanted=$*
film crafting $'have Wood 20\nhave Stone 20\nhave Iron 8\nhold H 0.1\nwait 0.6' 'wait 0.125' \
  '3:press workshop; 7:press Campfire; 11:press craftButton; 13:press craftButton'
film pets $'go -6 18 80\nwait 1\nplace -4.9 17.5 82 mobs/Dog/Dog\nwait 0.4' 'wait 0.125' \
  '2:hold C 0.05; 5:hold C 0.05; 8:hold C 0.05; 11:hold C 0.05'
film car $'go -6 18 80\nwait 1\ndrive vehicles/Car/Car\nwait 1\nhold W 0.8' 'hold W 0.125'
film clothes $'hold Escape 0.1\nwait 0.3\npress tabs/Clothes\nwait 0.6' 'wait 0.125' \
  '2:click 431 370; 3:click 431 252; 5:click 464 137; 7:click 532 370; 9:click 565 252; 11:click 565 137; 13:click 397 370; 14:click 397 252; 15:click 397 137'
film kitchen $'hold Escape 0.1\nwait 0.3\npress tabs/Modes\nwait 0.3\npress kitchen\nwait 4\nkitchen-day\nwait 5' 'wait 0.3' \
  '3:cook pizza.base; 9:cook pizza.oven'
film home "go -6 18 80
wait 1
dig -3 17 77 7 5 9
$(for z in {77..85}; do
    for x in {-3..2}; do echo "put $x 16 $z 22"; done
    for y in {17..19}; do echo "put 3 $y $z 22"; done
  done)
wait 0.5" 'wait 0.125' \
  '2:lay 1 17 84 402; 5:lay 0 17 78 403; 8:lay 2 17 82 424; 11:lay 2 17 78 424'
film islands $'world new Islands islands\nworld enter Islands\nwait for screen is States.CutScenesState\nwait 1' 'wait 0.3'
film fly $'hold F 0.1\ngo -6 27 82\nwait 0.5' 'hold W 0.25'
night=$'press done\nwait 0.5\ngo -6 18 80\nwait 1\ndaytime 0.95\ncreature Zombie -4 18 87'
film weapon "$night" 'wait 0.125' '2:hold MouseLeft 0.3; 9:hold MouseLeft 0.3' monster-nights
film night "$night"$'\ncreature Ghost -8 18 89\nwait 0.3' 'wait 0.125' '' monster-nights
