#!/bin/sh
# Runs a compiler command after its precompiled header, if it makes one, is out of the way.
for argument; do
  case $argument in *.gch) rm -f "$argument" ;; esac
done
exec "$@"
