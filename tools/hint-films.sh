#!/bin/bash
# Films what the hints speak of. In the game's folder, all of them or those that are named:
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
wait 2
hold J 0.1
wait 1'

# NAME "BEFORE" "IN EACH EIGHTH OF A SECOND" ["PICTURE NUMBER:COMMAND;..."] [EDITION]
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
  } | build/everyday/tools/walkthrough ${edition:+--edition "$edition"} > "$frames/log" 2>&1 ||
    { tail "$frames/log"; return 1; }
  montage "$frames/$name"-*.png -resize 384x216 -tile 4x4 -geometry +0+0 -quality 72 \
    "content/guides/hints/$name.jpg"
}

wanted=$*
film crafting $'have Wood 20\nhave Stone 20\nhave Iron 8\nhold H 0.1\nwait 0.6' 'wait 0.125' \
  '3:press workshop; 7:press Campfire; 11:press craftButton; 13:press craftButton'
film pets $'turn 0 -60\ngo -6 18 80\nwait 1.5\nplace -6 17 83 mobs/Dog/Dog\nwait 1' 'wait 0.125' \
  '2:hold C 0.05; 6:hold C 0.05; 10:hold C 0.05; 14:hold C 0.05'
film car $'go -6 18 80\nwait 1\ndrive vehicles/Car/Car\nwait 1\nhold W 0.8' 'hold W 0.125'
film clothes $'hold Escape 0.1\nwait 0.3\npress tabs/Clothes\nwait 0.6' 'wait 0.125'
film kitchen $'hold Escape 0.1\nwait 0.3\npress tabs/Modes\nwait 0.3\npress kitchen\nwait 4' 'wait 0.125'
film home $'put 1 14 79 2\ngo 3 15.6 75.6\nturn -740 90\nwait 1' 'wait 0.125' \
  '2:lay 3 15 79 1277; 5:lay 5 15 79 403; 8:lay 1 15 79 424; 11:lay 4 15 80 380'
film islands $'world new Islands islands\nworld enter Islands\nwait for screen is States.CutScenesState\nwait 1' 'wait 0.3'
film fly $'build 8 16 79 Cottage\nhold F 0.1\ngo -6 30 62\nturn 1420 -130\nwait 1' 'hold W 0.125'
film bow $'arm 2\nwait 0.5\ngo -6 18 80\nwait 1\ncreature Zombie -6 18 88\nwait 0.3' 'wait 0.125' \
  '2:hold MouseLeft 0.3; 9:hold MouseLeft 0.3' monster-nights
film night $'go -6 18 80\nwait 1\ndaytime 0.95\ncreature Zombie -6 18 88\ncreature Ghost -3 18 90\nwait 0.3' 'wait 0.125' '' monster-nights
