#!/usr/bin/env bash
# Plays the real program in a window of a virtual X server, with keys and mouse from xdotool. The
# game's log tells which screen is open.
#
#   tests/real_window.sh GAME           plays, saves, and changes to another game from the title
#   tests/real_window.sh GAME EDITION   starts that edition up to its first playable screen
set -euo pipefail
game=$1 edition=${2:-}
folder=$(mktemp -d)
log=$folder/log
export XDG_DATA_HOME=$folder LC_ALL=C ALSOFT_DRIVERS=null SDL_VIDEODRIVER=x11
# In a sanitizer build, the leak check would report what D-Bus and the GL driver keep until the end.
export ASAN_OPTIONS=detect_leaks=0
unset WAYLAND_DISPLAY
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$folder"' EXIT

fail() {
  echo "$1. The game's log:"
  cat "$log"
  exit 1
}

# Waits until the log has the text, and repeats the given command meanwhile, since a screen takes no
# input while it opens.
await() {
  local text=$1 deadline=$((SECONDS + 240))
  shift
  until grep -qE "$text" "$log"; do
    kill -0 "$pid" 2>/dev/null || fail "The game ended before \"$text\""
    ((SECONDS < deadline)) || fail "The game never got to \"$text\""
    "$@"
    sleep 1
  done
}

# There is no window manager that would give the window the focus.
focus() { xdotool search --onlyvisible --name Pebblewick windowfocus %@ 2>/dev/null || true; }
press() { focus && xdotool keydown "$1" sleep 0.1 keyup "$1"; }
click() { focus && xdotool mousemove "$1" "$2" sleep 0.1 mousedown 1 sleep 0.1 mouseup 1; }

start() {
  : >"$log"
  "$game" "$@" 2>>"$log" &
  pid=$!
  await "Push States.TitleState"
}

# SDL reports this signal as it reports the window's close button.
close() {
  kill -TERM "$pid"
  wait "$pid" || fail "The game ended with status $?"
  ! grep -qE '^(error|assert|exception): ' "$log" || fail "The game logged an error"
}

Xvfb -displayfd 3 -screen 0 1280x720x24 -nolisten tcp -noreset 3>"$folder/display" 2>"$log" &
pid=$!
until [ -s "$folder/display" ]; do
  kill -0 "$pid" 2>/dev/null || fail "Xvfb didn't start"
  sleep 0.1
done
export DISPLAY=:$(<"$folder/display")

if [ -n "$edition" ]; then
  start --edition "$edition"
  await "PlayMode|Push States.(CookingGameplayState|WorldShopState)" press Return
  sleep 3
  close
  exit
fi

start
await "Push States.CutScenesState" press Return  # "Play", then the looks and the pet
close
grep -q "World saved successfully" "$log" || fail "Closing the window saved nothing"
grep -qa "pellmor.world1" "$folder/Pebblewick/store.db" || fail "The store has no world"

start
await "PlayMode pellmor.world1" press Return
sleep 3
close
! grep -q "Push States.ChangeClothesState" "$log" || fail "The game took the player for a new one"

start
: >"$log"
await "Initializing ModelManager" click 140 210  # the first card on the title
await "Push States.TitleState"
close
compgen -G "$folder/Pebblewick-*/store.db" >/dev/null || fail "No other game was started"
