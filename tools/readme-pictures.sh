#!/usr/bin/env bash
# Remakes the README's pictures in docs/pictures from those of the tour "features". Play it first:
#   build/dev/bin/tour features && tools/readme-pictures.sh [the folder of its pictures]
set -euo pipefail
root=$(dirname "$0")/..
from=${1:-$root/build/dev/pictures/features}

# shrink PICTURE NAME
shrink() {
  gst-launch-1.0 --quiet filesrc location="$from/$1.png" ! pngdec ! videoscale method=lanczos ! videoconvert ! \
    video/x-raw,format=I420,width=880,height=495 ! jpegenc quality=85 ! filesink location="$root/docs/pictures/$2.jpg"
}

shrink 03-measured-and-cut model
shrink 04-layout layout
shrink 05-guide guide
shrink 06-session session
