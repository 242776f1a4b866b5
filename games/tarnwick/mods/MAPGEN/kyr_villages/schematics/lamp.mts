# A lamp post.
# Drawn by `tools/buildings.py lamp`: change it there.
W kyr_core:wood
C kyr_core:cobble
t kyr_torches:torch byte 1
f kyr_fences:fence
E kyr_core:dirt_with_grass

layer 0
EEE
EEE
ECE
EEE

layer 1-3
...
...
.f.
...

layer 4
...
...
.W.
...

layer 5
...
...
.t.
...
