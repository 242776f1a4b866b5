# A tavern with tables and a counter.
# Drawn by `tools/buildings.py tavern`: change it there.
- air force
L kyr_core:tree
W kyr_core:wood
C kyr_core:cobble
g panes:pane_natural_flat
x panes:pane_natural_flat byte 1
D kyr_doors:wooden_door_b_1 byte 0
d kyr_doors:wooden_door_t_1 byte 0
B kyr_beds:bed_red_bottom byte 0
b kyr_beds:bed_red_top byte 0
c kyr_chests:chest byte 2
u kyr_torches:torch_wall byte 4
s kyr_stairs:slab_wood
S kyr_smoker:smoker byte 2
K kyr_barrels:barrel_closed byte 1
f kyr_fences:fence

layer 0
LCCCCCCCCCCL
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
CCCCCCCCCCCC
LCCCCCCCCCCL
............

layer 1
LWWWWWWWWWWL
Wc--KKKS--bW
W--WWWWWW-BW
W----------W
W-f------f-W
W----------W
W-f------f-W
W----------W
LWWWWDWWWWWL
............

layer 2
LWgWWgWWgWWL
W----------W
W----------W
x----------x
W-s------s-W
W----------W
x-s------s-x
W----------W
LWWWWdWWWWWL
............

layer 3
LWWWWWWWWWWL
W-----u----W
W----------W
W----------W
W----------W
W----------W
W----------W
W----------W
LWWWWWWWWWWL
............

layer 4-5
LWWWWWWWWWWL
W----------W
W----------W
W----------W
W----------W
W----------W
W----------W
W----------W
LWWWWWWWWWWL
............

layer 6
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
WWWWWWWWWWWW
............

layer 7
............
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
.WWWWWWWWWW.
............
............

layer 8
............
............
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
..WWWWWWWW..
............
............
............

layer 9
............
............
............
...WWWWWW...
...WWWWWW...
...WWWWWW...
............
............
............
............
