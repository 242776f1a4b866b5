# The well.
# Drawn by `tools/buildings.py well`: change it there.
- air force
C kyr_core:cobble
s kyr_stairs:slab_wood
f kyr_fences:fence
E kyr_core:dirt_with_grass
w kyr_core:water_source

layer 0
EEEEEE
EEEEEE
ECCCCE
ECwwCE
ECwwCE
ECCCCE
EEEEEE
EEEEEE

layer 1
......
......
.CCCC.
.C--C.
.C--C.
.CCCC.
......
......

layer 2-3
......
......
.f..f.
......
......
.f..f.
......
......

layer 4
......
......
.ssss.
.ssss.
.ssss.
.ssss.
......
......
